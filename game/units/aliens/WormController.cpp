/*
 * Walks a larva to a spot picked by the `Overmind` and turns it into a spawner there. `Check` runs
 * every three seconds on the master: it first asks for a destination, then waits until the larva
 * is near and plants the nest. The choice and the burrowing are sent to all peers, so each copy
 * walks and plays the same, and another master can carry on. The larva itself is destroyed half a
 * second after it burrows.
 */
#include "game/units/aliens/WormController.h"

#include "engine/animation/Animator.h"
#include "engine/network/Network.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/strategist/Overmind.h"
#include "game/units/TalvecAIEventsManager.h"

namespace {

bool DrawsSelfDefense() {
    using enum AppSettings::Difficulty;
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    if (difficulty == Insane)
        return true;
    // The draw must exceed a bar that falls as the game gets harder, from 0.75 on easy to 0.35 on
    // hard, so self-defence becomes likelier.
    return dice->Float() > (difficulty == Easy     ? 0.75f
                            : difficulty == Normal ? 0.5f
                            : difficulty == Hard   ? 0.35f
                                                   : 1);
}

}  // namespace

void WormController::Describe(ClassOf<WormController>& it) {
    it.Field("burrowSound", &WormController::burrowSound);
    it.Field("sign", &WormController::sign);
    it.Remote("SetBestDestinationNetworked", &WormController::SetBestDestinationNetworked, From::Master);
    it.Remote("BurrowNetworked", &WormController::BurrowNetworked, From::Master);
}

void WormController::OnFirstFrame() {
    constexpr float CheckSeconds = 3;
    talvecComponent = object.Get<TalvecAISystem>();
    WarnOfIt();
    // The first check is made at once, as the repeated one starts only after three seconds.
    Check();
    Repeat(CheckSeconds, CheckSeconds, &WormController::Check);
}

void WormController::WarnOfIt() {
    const Ref<PlayerHUDController> hud = PlayerHUDController::Current();
    if (!hud || !GameControllerBase::IsRunning() || !SpawnerController::OfPresentStage())
        return;
    hud->ShowLarvaLeaves();
    sign->SetActive(true);
    talvecComponent->DeathEvent.Add(*this, [this] { sign->SetActive(false); });
}

void WormController::Check() {
    constexpr float NearEnough = 6;
    // `BurrowNetworked` sets `isPosessed`, so a larva that is already burrowing is not checked
    // again and plants no second nest.
    if (!network->Room().IsMaster() || !Overmind::instance || !GameControllerBase::IsRunning() ||
        talvecComponent->IsDead || talvecComponent->isPosessed || !talvecComponent->IsOn())
        return;
    if (!bestDestination)
        FindBestDestination();
    else if (Distance(bestDestination->transform.Position(), transform.Position()) < NearEnough)
        SpawnSpawner();
}

void WormController::FindBestDestination() {
    // With no answer `bestDestination` stays null, and the next check asks again.
    bestDestination = Overmind::instance->GetDestination(transform.Position());
    if (!bestDestination)
        return;
    const Ref<NetworkView> view = bestDestination->Get<NetworkView>();
    // An object can't be sent as it is, so its position goes along with its view's id, or 0 when
    // it has no view.
    Call(To::All, &WormController::SetBestDestinationNetworked, bestDestination->transform.Position(),
         view ? view->id : 0);
}

void WormController::SetBestDestinationNetworked(Vector3 destination, int viewId) {
    if (!IsPlausible(destination))
        return;
    TalvecAISystem& larva = *object.Get<TalvecAISystem>();
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    // From here on the larva neither flees nor fights, which would take it off its way.
    larva.canFleeOrAttack = false;
    larva.defaultTargetPosition = destination;
    larva.defaultTargetTransform = view ? Ref<SceneObject>(view->object) : nullptr;
    larva.TalvecEventsManagerComponent->SetDestinationPosition(destination);
    // The master already holds its choice. The others keep what the id led to, and if that is
    // null, they ask anew once they are master.
    if (!network->Room().IsMaster())
        bestDestination = larva.defaultTargetTransform;
}

void WormController::SpawnSpawner() {
    const Ref<SpawnerController> stage = SpawnerController::OfPresentStage();
    // Without a present stage, a nest is planted only in a mode against the hive.
    if (!stage && !ModeNow().isAgainstHive)
        return;
    // The spot may have been refused since it was chosen, so the larva is given another and crawls
    // on.
    if (!Overmind::instance->CanSpawnSpawner(transform.Position()))
        return FindBestDestination();
    // All in one frame, so that a master who leaves has planted all of it or nothing.
    AlienSpawner& nest =
        *network->Create("SK_ScaramarSpawner", transform.Position(), Quaternion::Identity, OwnedBy::Room)
             ->Get<AlienSpawner>();
    // A nest of a stage joins it. Only one without a stage draws for self-defence.
    if (stage)
        nest.JoinStage(stage->stage);
    else if (DrawsSelfDefense())
        nest.SetSpawnerInSelfDefenseMode();
    nest.SetSpawnerVisualState(0);
    nest.SetActiveSpawner();
    ++GameControllerBase::instance->waveManager->pendingSpawners;
    Call(To::All, &WormController::BurrowNetworked);
}

void WormController::BurrowNetworked() {
    constexpr float BurrowSeconds = 0.5f;
    TalvecAISystem& larva = *object.Get<TalvecAISystem>();
    larva.isPosessed = true;
    larva.AIAnimator->Trigger("Burrow");
    larva.m_AudioSource->PlayOnce(burrowSound);
    Repeat(BurrowSeconds, BurrowSeconds, &WormController::Vanish);
    SpawnerController::TellOfNewNest();
}

void WormController::Vanish() {
    // Each peer gets here by its own timer, but the object is the master's to remove for all.
    if (network->Room().IsMaster())
        network->Destroy(object);
}

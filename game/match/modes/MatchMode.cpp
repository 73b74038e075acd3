/*
 * Runs a match mode on each peer, from its first frame to the end. A mode that is not the chosen
 * one, or that the level does not suit, turns itself off; otherwise it begins and takes in
 * progress that came early. While the match runs, Play lets the master's Rule change the state and
 * then lets Follow act on each peer. Publish sends changed progress to the others and refreshes
 * this peer, and SetProgress applies it where it arrives.
 */
#include "game/match/modes/MatchMode.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/text/TimeSpan.h"
#include "game/actors/structures/WarpExtractorController.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAISystem.h"

void MatchMode::Describe(ClassOf<MatchMode>& it) {
    it.RunsAfter<WaveManager>();
    // It asks how long the end is worth seeing, and a ship, for one, is away after that.
    it.RunsAfter<MultiplayerScoreBoardController>();
    // Gates set their health on their first frame, which a hidden one would not have.
    it.RunsAfter<WarpExtractorController>();
    it.Field("stages", &MatchMode::stages);
    it.Field("prize", &MatchMode::prize);
    it.Remote("SetProgress", &MatchMode::SetProgress, From::Master, Kept::Latest);
}

bool MatchMode::CanBePlayed() const {
    const bool needsStages = TraitsOf(Type()).fewestBases > 0;
    // An empty list passes only for modes whose traits ask for no bases. Stages that are listed
    // must each have a base, even then.
    return (!stages.empty() || !needsStages) &&
           std::ranges::all_of(stages,
                               [](const Ref<StageConfig>& stage) { return stage && stage->mainBase; });
}

void MatchMode::OnFirstFrame() {
    if (ModeNow().mode != Type())
        return SetEnabled(false);
    if (!CanBePlayed()) {
        LogWarning("This level lacks the stages and bases that " + std::string(NameOf(Type())) + " needs");
        return SetEnabled(false);
    }
    played = *this;
    Begin();
    // Progress may have arrived before this frame, when SetProgress could only store it. It is
    // applied after Begin so that the starting values do not overwrite it, and as a copy, since
    // SetProgress assigns its argument to shared.
    if (shared)
        SetProgress(ValueList(*shared));
    else if (Decides() && !GameControllerBase::IsRunning())
        Refresh();
    GameControllerBase::instance->GameStarted.Add(*this, &MatchMode::Refresh);
    GameControllerBase::instance->GameEnded.Add(*this, &MatchMode::Refresh);
    network->MasterChanged.Add(*this, &MatchMode::Refresh);
}

void MatchMode::Play() {
    if (GameControllerBase::IsRunning() && Decides())
        Rule();
    // This is asked again because Rule may just have ended the match.
    if (GameControllerBase::IsRunning())
        Follow();
}

bool MatchMode::Decides() {
    return network->Client().IsInRoom() && network->Room().IsMaster() && !network->IsLoadingScene();
}

// ---- Progress

void MatchMode::Publish() {
    Share();
    Refresh();
}

void MatchMode::Share() {
    if (!Decides() || !network->Client().IsOnline())
        return;
    // Equal progress is not sent again, so Share can be called often. The last message is buffered
    // for those who join later.
    if (ValueList progress = Progress(); progress != shared) {
        shared = std::move(progress);
        Call(To::OthersBuffered, &MatchMode::SetProgress, *shared);
    }
}

void MatchMode::SetProgress(const ValueList& progress) {
    shared = progress;
    if (!IsPlayed())
        return;
    StateReader reader(progress, 0);
    TakeProgress(reader);
    Refresh();
}

int MatchMode::WriteSeconds(float seconds) {
    // Rounding up keeps a timer from reading 0 while some of it is left: 12.3 becomes 13, and a
    // negative one 0.
    return static_cast<int>(std::ceil(std::max(seconds, 0.0f)));
}

float MatchMode::ReadSeconds(StateReader& progress) {
    // It was sent as it had just gone below that second.
    constexpr int Longest = 100000;
    // A sent 13 is read as 12.99, which WriteSeconds turns into 13 again, so a peer that becomes
    // master does not skip a second.
    return std::max(static_cast<float>(std::min(progress.Read<int>(), Longest)) - 0.01f, 0.0f);
}

std::string MatchMode::AsClock(float seconds) {
    const TimeSpan span = TimeSpan::FromSeconds(std::max(seconds, 0.0f));
    return ClockText({span.Minutes(), span.Seconds()});
}

// ---- The level

void MatchMode::TakePrize() {
    // A call reaches all modes that the hub has.
    if (!IsPlayed())
        return;
    GameControllerBase::instance->Stats.AddGatheredResources(prize);
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance; rig && rig->HUD)
        rig->HUD->ShowPrize(prize);
}

void MatchMode::SendAliveEnemiesToPosition(Vector3 position) {
    for (const Ref<ZelvorActor>& enemy : GameControllerBase::instance->waveManager->aliveEnemies) {
        const Ref<TalvecAISystem> unit = enemy && !enemy->IsDead ? enemy->talvecRef : nullptr;
        // The exchange comes last, so units passed over for another reason keep their old target,
        // and one that already has this target gets no second order.
        if (!unit || unit->actorNameId == ZelvorActor::ActorNameId::Larva || unit->HasSwitchedTeam() ||
            std::exchange(unit->defaultTargetPosition, position) == position)
            continue;
        // A fighting unit is not called away; it only keeps the place as its new default target.
        if (!unit->IsInCombat())
            unit->TalvecEventsManagerComponent->SetDestinationPosition(position);
    }
}

Ref<SceneObject> PlaceBefore(SceneObject& base) {
    // A base without such a child is itself the place, so the result is never empty.
    const Ref<SceneObject> place = base.FindChild("Destination");
    return place ? place : Ref<SceneObject>(base);
}

/*
 * Waits three seconds after a solo level opens, then creates the listed units one by one behind
 * the in-game menu and tells each to follow. It all runs in one routine started in the first
 * frame, so frames pass between the steps and every `Ref` kept across a wait has to be tested
 * again.
 */
#include "game/match/Companions.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/PlayedLevel.h"

namespace {

/// In pairs, left and right behind the menu.
Vector3 PlaceOfCompanion(const Transform& menu, int index) {
    const float aside = index % 2 == 0 ? 2 : -2;
    // The halving drops the remainder: indices 0 and 1 stand 4 behind the menu, 2 and 3 stand 6
    // behind.
    const float behind = static_cast<float>(4 + index / 2 * 2);
    return menu.Position() + menu.Right().Flat() * aside - menu.Forward().Flat() * behind;
}

}  // namespace

void Companions::Describe(ClassOf<Companions>& it) {
    it.RunsAfter<GameControllerBase>();
}

void Companions::OnFirstFrame() {
    if (IsSinglePlayerMode() && !AppSettings::instance->IsPlayingInVersusMode())
        Start(SpawnCompanionUnits());
}

Routine Companions::SpawnCompanionUnits() {
    co_await Seconds(3);
    // It hides when the match begins.
    const auto menu = FindFirst<InGameMenuUIController>(Inactive::Include);
    const std::vector<std::string> kinds = AppSettings::instance->CompanionUnits;
    // The menu is tested on each turn, since it may go during the wait at the end of the last one.
    for (int index = 0; menu && index < std::ssize(kinds); ++index) {
        const Ref<SceneObject> unit =
            network->Create(kinds[index], PlaceOfCompanion(menu->transform, index), {});
        if (!unit)
            continue;
        // A gift takes no supply, and so brings none back.
        unit->Get<ZelvorActor>()->actorSupply = 0;
        network->Create("MaterializeSFX", unit->transform.Position(), {});
        if (SoundManager::instance)
            SoundManager::instance->PlayRespawn();
        co_await Seconds(1);
        if (unit)
            unit->Get<ControllableActor>()->FollowMe(false);
    }
}

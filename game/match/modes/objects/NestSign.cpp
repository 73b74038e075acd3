/*
 * Twice a second, looks for the wanted nest nearest to this player and hangs the sign 7 above it,
 * or hides the sign when there is none. OnFrame keeps the time, NearestNest goes through the
 * living actors, and IsWanted decides by the rules of the current mode which nests count.
 */
#include "game/match/modes/objects/NestSign.h"

#include <cmath>

#include "game/actors/LivingActors.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/strategist/Overmind.h"
#include "game/player/ZelvorPlayerController.h"

void NestSign::OnFrame() {
    constexpr float BetweenLooks = 0.5f, OverTheNest = 7;
    // The countdown begins at 0, so the first frame looks at once.
    if ((secondsToLook -= FrameTime()) > 0)
        return;
    secondsToLook = BetweenLooks;
    const Ref<AlienSpawner> nest = GameControllerBase::IsRunning() ? NearestNest() : nullptr;
    sign->SetActive(bool(nest));
    if (nest)
        sign->transform.SetPosition(nest->transform.Position() + Vector3::Up * OverTheNest);
}

bool NestSign::IsWanted(const AlienSpawner& nest) {
    if (ModeNow().isAgainstHive)
        return nest.spawnerIsEnabled && Overmind::instance && Overmind::instance->visibleNests;
    return SpawnerController::Counts(nest);
}

Ref<AlienSpawner> NestSign::NearestNest() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    Ref<AlienSpawner> nearest;
    float least = INFINITY;
    for (const Ref<ZelvorActor>& actor : livingActors->All()) {
        const Ref<AlienSpawner> nest = actor ? Cast<AlienSpawner>(*actor) : nullptr;
        if (!rig || !nest || !IsWanted(*nest))
            continue;
        // The comparison is strict: of two nests equally far away, the one listed first stays.
        if (const float distance = Distance(nest->transform.Position(), rig->transform.Position());
            distance < least) {
            least = distance;
            nearest = nest;
        }
    }
    return nearest;
}

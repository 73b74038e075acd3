/*
 * Decides anew four times a second whether the barrier of an exit is on, from the state of the
 * match, of its own ambush and of the next one. The result is kept in the barrier itself, which
 * IsClosed and FindClosed read.
 */
#include "game/world/generator/DungeonSeal.h"

#include "engine/objects/Find.h"
#include "game/actors/AskMatch.h"
#include "game/match/GameControllerBase.h"
#include "game/match/volumes/EndVolumeController.h"
#include "game/units/aliens/EnemyVolumeSpawner.h"

namespace {

constexpr float LookEvery = 0.25f;
/// Nobody is locked in with an alien that hides.
constexpr float LongestSiege = 90;

}  // namespace

void DungeonSeal::Describe(ClassOf<DungeonSeal>& it) {
    it.Field("barrier", &DungeonSeal::barrier);
}

Ref<DungeonSeal> DungeonSeal::FindClosed() {
    for (const Ref<DungeonSeal>& seal : FindAll<DungeonSeal>())
        if (seal->IsClosed())
            return seal;
    return nullptr;
}

void DungeonSeal::OnFirstFrame() {
    Repeat(0, LookEvery, &DungeonSeal::Look);
}

void DungeonSeal::Look() {
    // The count of pending units belongs to the whole match, so once the next ambush spawns, its
    // units must not close this door again.
    const bool isBesieged = GameControllerBase::IsRunning() && ambush && ambush->spawning &&
                            !(next && next->spawning) &&
                            GameControllerBase::instance->waveManager->pendingToKill > 0;
    // Adds up over all sieges and isn't reset: after 360 looks of a quarter second the door stays
    // open. Waiting for the start costs nothing.
    secondsClosed += isBesieged ? LookEvery : 0;
    // Else one could walk to the end first, and win with the start.
    barrier->SetActive(AskMatch::IsBeforeStart() || (isBesieged && secondsClosed < LongestSiege));
    // Comes after the barrier is set, since IsClosed reads it.
    if (end)
        end->isBarred = IsClosed();
}

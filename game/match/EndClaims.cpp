/*
 * Holds a guest's claim against this peer's own view: it finds the player's character by owner,
 * turns down a claim that names a winner, and then looks at the place for a victory or at the
 * lives for a defeat.
 */
#include "game/match/EndClaims.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/Lives.h"
#include "game/match/MatchScores.h"
#include "game/match/volumes/EndVolumeController.h"

namespace {

bool IsInEndVolume(const ZelvorCharacter& character) {
    // The master sees a guest a moment late, who may only have passed through.
    constexpr float Leeway = 2;
    return std::ranges::any_of(FindAll<EndVolumeController>(), [&](const Ref<EndVolumeController>& volume) {
        return volume->Holds(character.Avatar->transform.Position(), Leeway);
    });
}

}  // namespace

bool IsEndFounded(int player, bool victory, int winnerTeam) {
    const std::vector<Ref<ZelvorCharacter>> all = FindAll<ZelvorCharacter>();
    const auto found = std::ranges::find_if(
        all, [&](const Ref<ZelvorCharacter>& one) { return !one->isBot && one->ownerId == player; });
    // A player without a character here can't prove anything, so the claim fails.
    if (found == all.end() || winnerTeam != MatchScores::Undecided)
        return false;
    if (victory)
        return !(*found)->IsDead && IsInEndVolume(**found);
    return ModeNow().IsFreeForAll() && IsOutOfLives(**found);
}

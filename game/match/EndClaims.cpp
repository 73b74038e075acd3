#include "game/match/EndClaims.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/volumes/EndVolumeController.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

bool IsOutOfLives(const ZelvorCharacter& character, const RoomPlayer& player) {
    const int limit = GameControllerBase::instance->GetRespawnLimit(false);
    return character.IsDead && limit >= 0 && PlayerKeys::Deaths.Of(player).value_or(0) >= limit;
}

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
    const RoomPlayer* asker = network->Room().FindPlayer(player);
    if (found == all.end() || !asker)
        return false;
    const ZelvorCharacter& character = **found;
    if (victory && winnerTeam < 0)
        return IsInEndVolume(character);

    const auto livesOn = [&](const Ref<ZelvorCharacter>& one) {
        return one->teamId == character.teamId && !one->IsDead;
    };
    const bool isThatEnd = AppSettings::instance->IsPlayingInTeams()
                               ? winnerTeam == (character.teamId == 0 ? 1 : 0)
                               : winnerTeam < 0;
    return isThatEnd && IsOutOfLives(character, *asker) && std::ranges::none_of(all, livesOn);
}

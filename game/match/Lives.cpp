#include "game/match/Lives.h"

#include <map>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

int DeathsOf(const ZelvorCharacter& character) {
    if (character.isBot)
        return BotKeys::Deaths.Of(character.BotID).value_or(0);
    const RoomPlayer* player = network->Room().FindPlayer(character.ownerId);
    return player ? PlayerKeys::Deaths.Of(*player).value_or(0) : 0;
}

}  // namespace

bool IsOutOfLives(const ZelvorCharacter& character) {
    const int limit = GameControllerBase::instance->GetRespawnLimit(false);
    return character.IsDead && limit >= 0 && DeathsOf(character) >= limit;
}

std::optional<int> TeamWithoutLives() {
    std::map<int, bool> areOut;
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        areOut.try_emplace(character->teamId, true).first->second &= IsOutOfLives(*character);
    for (const auto& [team, isOut] : areOut)
        if (isOut)
            return team;
    return {};
}

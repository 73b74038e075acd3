/*
 * Weighs the deaths of characters against the respawn limit, to tell who stays dead, which teams
 * are finished and what a team has left. A limit below 0 means no end, so then nobody is ever out.
 */
#include "game/match/Lives.h"

#include <algorithm>
#include <map>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

int DeathsOf(const ZelvorCharacter& character) {
    // Bots have their deaths filed under `BotID`, players in their room entry. No entry counts as
    // 0.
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

std::vector<int> TeamsWithoutLives() {
    std::map<int, bool> areOut;
    // A team starts as out, and one member who isn't makes it false for good.
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        areOut.try_emplace(character->teamId, true).first->second &= IsOutOfLives(*character);
    std::vector<int> teams;
    for (const auto& [team, isOut] : areOut)
        if (isOut)
            teams.push_back(team);
    return teams;
}

int LivesOf(int team) {
    const int limit = GameControllerBase::instance->GetRespawnLimit(false);
    if (limit < 0)
        return limit;
    int lives = 0;
    // With a limit of 3, four deaths give 0, not -1, which would cost the mates a life.
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        if (character->teamId == team)
            lives += std::clamp(limit - DeathsOf(*character), 0, limit);
    return lives;
}

#include "game/match/modes/GameControllerSupremacy.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/vehicles_ai/BotController.h"

void GameControllerSupremacy::MoveBotToSpawnPos(const BotController& bot) const {
    const int team = bot.object.Get<ZelvorCharacter>()->teamId;
    const Transform& point = GameControllerBase::instance->SpawnPointsOf(team).at(0)->transform;
    bot.body->transform.SetRotation(Quaternion::Look(point.Forward().Flat()));
    bot.MoveBotToPosition(point.Position());
}

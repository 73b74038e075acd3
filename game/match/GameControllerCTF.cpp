/*
 * Describes the two bases as fields and moves a bot, its rotation reset, to a spawn point drawn by
 * dice from those of its side.
 */
#include "game/match/GameControllerCTF.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/vehicles_ai/BotController.h"

void GameControllerCTF::Describe(ClassOf<GameControllerCTF>& it) {
    it.Field("TeamABase", &GameControllerCTF::TeamABase);
    it.Field("TeamBBase", &GameControllerCTF::TeamBBase);
}

void GameControllerCTF::MoveBotToSpawnPos(const BotController& bot) const {
    // A death match knows no sides, so there every bot draws from the points of team 0, whatever
    // its own `teamId` says.
    const bool hasSides = AppSettings::instance->gameType != GameType::DeathMatch;
    const auto& points =
        GameControllerBase::instance->SpawnPointsOf(hasSides ? bot.object.Get<ZelvorCharacter>()->teamId : 0);
    const Ref<SceneObject> point = points.at(dice->Int(0, static_cast<int>(points.size()) - 1));
    bot.body->transform.SetRotation({});
    bot.MoveBotToPosition(point->transform.Position());
}

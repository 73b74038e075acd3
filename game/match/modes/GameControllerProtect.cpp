#include "game/match/modes/GameControllerProtect.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

void GameControllerProtect::Describe(ClassOf<GameControllerProtect>& it) {
    it.Inherits<StagedMode>();
    it.Field("isEscort", &GameControllerProtect::isEscort);
    it.Field("actorToProtect", &GameControllerProtect::actorToProtect);
}

Ref<GameControllerProtect> GameControllerProtect::Escort() {
    if (!GameControllerBase::instance || AppSettings::instance->gameType != GameType::Protect)
        return {};
    const auto protect = GameControllerBase::instance->object.Get<GameControllerProtect>();
    return protect && protect->isEscort ? protect : nullptr;
}

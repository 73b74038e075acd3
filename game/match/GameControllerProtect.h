#pragma once

#include "game/match/StagedMode.h"

/// The mode in which the players take something from stage to stage and keep it alive.
class GameControllerProtect : public StagedMode {
public:
    static void Describe(ClassOf<GameControllerProtect>& it) {
        it.Inherits<StagedMode>();
        it.Field("isEscort", &GameControllerProtect::isEscort);
    }

    /// It moves on while the waves come.
    bool isEscort = false;

    void NewtworkLoadStageConfig(int index, bool /*showWay*/) { LoadStage(index); }
};

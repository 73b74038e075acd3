#pragma once

#include "game/match/modes/StagedMode.h"

/// The mode in which the players fight their way from beacon to beacon, and out.
class GameControllerSurvival : public StagedMode {
public:
    static void Describe(ClassOf<GameControllerSurvival>& it) { it.Inherits<StagedMode>(); }

    /// The extraction ship has landed and opened.
    bool boardShip = false;

    void NewtworkLoadStageConfigSurvival(int index, bool /*showWay*/) { LoadStage(index); }
};

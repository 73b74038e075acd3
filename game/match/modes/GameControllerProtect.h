#pragma once

#include "game/match/modes/StagedMode.h"

/// The mode in which the players take something from stage to stage and keep it alive.
class GameControllerProtect : public StagedMode {
public:
    static void Describe(ClassOf<GameControllerProtect>& it);

    /// The hub's, while an escort is played; otherwise none.
    static Ref<GameControllerProtect> Escort();

    /// It moves on while the waves come.
    bool isEscort = false;
    Ref<SceneObject> actorToProtect;
    /// The escort rests between two stages.
    bool isAtCheckPoint = false;

    void NewtworkLoadStageConfig(int index, bool /*showWay*/) { LoadStage(index); }
};

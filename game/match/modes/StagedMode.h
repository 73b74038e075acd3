#pragma once

#include <vector>

#include "game/match/modes/StageConfig.h"

/// What the modes have in common that lead the players from stage to stage.
class StagedMode : public Component {
public:
    static void Describe(ClassOf<StagedMode>& it);

    // Set by the scene.
    std::vector<Ref<StageConfig>> stages;
    /// Where players stand when the match begins at its last stage.
    Ref<SceneObject> lastStagePlayerTransform;

    /// The index of the stage that is being played.
    int currentLevel = 0;

protected:
    /// On this peer.
    void LoadStage(int index);
};

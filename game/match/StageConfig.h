#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// One stage of a level that is played stage by stage.
class StageConfig : public Component {
public:
    static void Describe(ClassOf<StageConfig>& it) {
        it.Field("playerSpawnPoints", &StageConfig::playerSpawnPoints);
    }

    std::vector<Ref<SceneObject>> playerSpawnPoints;
};

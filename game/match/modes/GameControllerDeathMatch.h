#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Gives both kinds of deathmatch further places to come back at, which the sides share.
class GameControllerDeathMatch : public Component {
public:
    static void Describe(ClassOf<GameControllerDeathMatch>& it);

    /// Set by the scene or the map.
    std::vector<Ref<SceneObject>> playerSpawns;

private:
    void OnFirstFrame() override;
    void SetupSpawnPoints();
};

#pragma once

#include "engine/objects/SceneObject.h"

/// Marks a place where the enemies of one stage appear.
class EnemySpawnPoint : public Component {
public:
    static void Describe(ClassOf<EnemySpawnPoint>& it) { it.Field("stage", &EnemySpawnPoint::stage); }

    int stage = 0;
};

#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

/// Has the enemies of a level ready before they are needed. A level may go without: its waves then create them.
class EnemyPool : public Component {
public:
    static inline Instance<EnemyPool> instance;

    /// None when it has no enemies of that kind.
    virtual Ref<SceneObject> SpawnFromPool(const std::string& tag, Vector3 position, Quaternion rotation) = 0;
};

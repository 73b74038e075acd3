#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Fills pools when its scene starts, so that the first shots don't have to.
class SceneObjectSettings : public Component {
public:
    static void Describe(ClassOf<SceneObjectSettings>& it);

    struct PoolObject {
        Ref<SceneObject> original;
        int prepool = 0;
        /// Each copy runs for two frames first.
        bool delayDisable = false;

        static void Describe(ClassOf<PoolObject>& it);
    };
    std::vector<PoolObject> poolObjects;

private:
    void OnFirstFrame() override;
};

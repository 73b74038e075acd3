#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// Shows some things only while the eyes are near, and others only while they are far. It works in the modes
/// that have bases or sides, or when it is forced to. Kept for things that are dear only from near.
class LODProxy : public Component {
public:
    static void Describe(ClassOf<LODProxy>& it);

    /// Near, and far. One that has a `Group` stays active and is made invisible, so that it can't be pressed.
    std::vector<Ref<SceneObject>> objects, objectsInverse;
    Sound clipOnEnable, clipOnDisable;
    /// It shows from a metre less, and hides from a metre more.
    float distance = 10;
    bool forceEnable = false;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    bool hidden = false;
};

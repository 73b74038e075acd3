#pragma once

#include "engine/objects/SceneObject.h"

/// Has the `Planet` on its object lit from where a sun stands. Kept for scenes with a sun to be seen from
/// space.
class LightSource : public Component {
public:
    static void Describe(ClassOf<LightSource>& it);

    /// Shines along its forward axis. With none the planet stays as it is.
    Ref<SceneObject> sun;

private:
    void OnFrame() override;
};

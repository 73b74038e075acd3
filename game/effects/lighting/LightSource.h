#pragma once

#include "engine/objects/SceneObject.h"

/// Has the `Planet` on its object lit from where a sun stands.
class LightSource : public Component {
public:
    static void Describe(ClassOf<LightSource>& it);

    /// Shines along its forward axis. With none the planet stays as it is.
    Ref<SceneObject> sun;

private:
    void OnFrame() override;
};

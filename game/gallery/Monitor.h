#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Camera.h"

/// Shows what a camera sees on the shape of its object.
class Monitor : public Component {
public:
    static void Describe(ClassOf<Monitor>& it);

    Ref<Camera> camera;
    int width = 320, height = 180;

private:
    void OnCreated() override;
};

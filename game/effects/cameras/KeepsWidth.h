#pragma once

#include "engine/scenery/Camera.h"

/// For a camera before a wall of panels: a window that is narrower than 4:3 shows more above and below, and
/// not less at the sides.
class KeepsWidth : public Component {
public:
    static void Describe(ClassOf<KeepsWidth>&) {}

private:
    void OnCreated() override;
    void OnFrame() override;

    Ref<Camera> camera;
    float usualView = 0, widened = 1;
};

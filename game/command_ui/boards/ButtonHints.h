#pragma once

#include "engine/objects/SceneObject.h"

/// Names the few buttons that a newcomer with a headset needs, as they are on the controllers in the hands.
/// Its rows are "Key and job"s, and those without a button, or with one that does nothing here, are hidden.
class ButtonHints : public Component {
public:
    static void Describe(ClassOf<ButtonHints>&) {}

private:
    void OnLateFrame() override;
};

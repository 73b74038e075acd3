#pragma once

#include "engine/objects/SceneObject.h"

/// Hides its object once all others are there. Kept for things that others look for first.
class disableOnStart : public Component {
public:
    static void Describe(ClassOf<disableOnStart>&) {}

private:
    void OnFirstFrame() override { object.SetActive(false); }
};

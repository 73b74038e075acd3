#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// Lets the `Lamp` on its object flare up when it is switched on, and die away.
class Flash : public Component {
public:
    static void Describe(ClassOf<Flash>& it);

    float strength = 20;
    float seconds = 0.1f;

    void Play();

private:
    void OnEnabled() override { Play(); }
    void OnLateFrame() override;

    float left = 0;
};

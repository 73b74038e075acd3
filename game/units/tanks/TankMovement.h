#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Drives a unit as a tank is driven: the hull turns on the spot first, and never slides sideways.
class TankMovement : public Component {
public:
    static void Describe(ClassOf<TankMovement>&) {}

    /// Off, it stands where it is.
    bool movementEnabled = true;

private:
    void OnCreated() override;
    void OnFrame() override;

    Ref<TalvecAISystem> talvecComponent;
    /// As its template has them.
    float runSpeed = 0, walkSpeed = 0;
};

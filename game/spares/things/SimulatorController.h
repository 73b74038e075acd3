#pragma once

#include "engine/objects/SceneObject.h"

/// A stand for one weapon, which it fires without a hand and without end: to see how true it shoots. Kept for
/// who makes a gun.
class SimulatorController : public Component {
public:
    static void Describe(ClassOf<SimulatorController>& it);

    /// The weapon; it is clamped to this object.
    Ref<SceneObject> Gun;

    void Shoot();

private:
    void OnFirstFrame() override;
};

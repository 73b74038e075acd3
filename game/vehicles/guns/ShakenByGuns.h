#pragma once

#include "engine/maths/Rocking.h"
#include "engine/objects/SceneObject.h"

class TurretEffectsController;

/// Rocks its object with each shot of the guns on it, until that has come to rest: the hull for whoever sees
/// it fire, and the cabin for the gunner. Neither the gunner's eyes nor the aim move with it.
class ShakenByGuns : public Component {
public:
    static void Describe(ClassOf<ShakenByGuns>& it);

    // Set by the template.
    Ref<TurretEffectsController> guns;
    /// How fast a single shot tilts it, in degrees a second. One of many does a small part of that.
    float kick = 30;
    /// It is around the gunner, who would see any other part of the vehicle leave its place.
    bool isCabin = false;

private:
    void OnCreated() override;
    void OnFrame() override;

    void Shake();

    Rocking rocking;
    /// What is left of its shots in the rotation of its object.
    Quaternion tilt;
};

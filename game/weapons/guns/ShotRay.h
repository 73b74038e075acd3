#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"

class ZelvorActor;

/// The way of a bullet. It passes through whoever fires it, and through triggers that can't be hurt.
struct ShotRay {
    Vector3 origin, direction;
    float range = 0;
    LayerMask layers = AllLayers;
    Ref<ZelvorActor> shooter;
    /// The root of what carries the gun, such as the player's rig.
    Ref<SceneObject> carrier;

    std::optional<Hit> Cast() const;
    Vector3 End(const std::optional<Hit>& hit) const { return hit ? hit->point : origin + direction * range; }
    bool IsStoppedBy(const Collider& collider) const;
};

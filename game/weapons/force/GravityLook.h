#pragma once

#include "engine/objects/SceneObject.h"

class SoundSource;
class WorldLine;

/// What is seen and heard of a gravity gun, on every peer: a part of `GravityGunController`.
struct GravityLook {
    static void Describe(ClassOf<GravityLook>& it);

    /// The ray begins here, along the forward axis.
    Ref<SceneObject> pointerTransform;
    Ref<WorldLine> lineRenderer;
    /// At the end of the ray; and at the muzzle while a body is held.
    Ref<SceneObject> marker, glowEffectInstance;
    /// It spins about the barrel, and each child of it is a claw that opens about its own x axis.
    Ref<SceneObject> GravityFieldControllers;
    Ref<SoundSource> loopSound, startSound, endSound;
    /// A template.
    Ref<SceneObject> shootEffectPrefab;

    bool rayActive = false;

    void SetRayActive(bool active);
    /// Straight to a point, or bent toward a body that lags behind.
    void DrawRay(Vector3 target, bool isGrabbing) const;
    /// `force` is the speed that a hurl would have now.
    void MoveClaws(float seconds, float force);
    void ShowShot() const;

private:
    /// From 0, at rest, to 1.
    float opening = 0;
};

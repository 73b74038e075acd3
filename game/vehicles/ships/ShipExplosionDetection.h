#pragma once

#include "engine/objects/SceneObject.h"

/// The crash of a ship: it blows up, hurts what is near, and scorches the ground. Its owner decides.
class ShipExplosionDetection : public Component {
public:
    static void Describe(ClassOf<ShipExplosionDetection>& it);

    /// Actors that reach into this are hit, unless a shield is between.
    float activationRadius = 3;
    /// The damage falls to nothing at this distance.
    float blastRadius = 10;
    float damage = 50;
    float force = 500;
    /// Templates.
    Ref<SceneObject> explosionPrefab, explosionDecalPrefab;

    /// Once.
    void Explode();

private:
    void ExplodeVehicleNetworked();

    bool hasExploded = false;
};

#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Makes the particles on its object burn: each hurts the actor that it meets, and some leave a fire behind.
class FireCollisionDetection : public Component {
public:
    static void Describe(ClassOf<FireCollisionDetection>& it);

    // Set by the template.
    /// Of one particle.
    int damage = 10;
    /// A template with a `FireBurn`. An actor gets one at a time, and the land so many a burst.
    Ref<SceneObject> burnPrefab;
    int maxBurn = 5;

    void BeginBurst();

private:
    void OnCreated() override;

    void OnParticleCollision(SceneObject& other, Vector3 point, std::size_t particles);
    void Ignite(Ref<SceneObject> parent, Vector3 point);

    Ref<TalvecAISystem> talvecComponent;
    int instantiatedBurns = 0;
};

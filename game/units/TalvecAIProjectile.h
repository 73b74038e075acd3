#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;
struct Hit;

/// What a unit shoots or spits: flies straight ahead, past the shooter's own side, until it meets something.
/// Every peer has its own from `TalvecAIObjectPool`; only that of the shooter's owner hurts.
class TalvecAIProjectile : public Component {
public:
    static void Describe(ClassOf<TalvecAIProjectile>& it);

    // Set by the template.
    float speed = 25;
    float lifeSeconds = 4;
    Ref<SceneObject> impactEffect;

    void Launch(TalvecAISystem& shooter, int damage);

private:
    void OnFrame() override;

    void Burst(const Hit& hit);

    Ref<TalvecAISystem> shooter;
    int damage = 0;
    float age = 0;
    /// A blade has turned it away.
    bool isDeflected = false;
};

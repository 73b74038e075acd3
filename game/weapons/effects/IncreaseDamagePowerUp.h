#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Multiplies the damage of the gun beside it for a while, and may give its shots another look meanwhile.
class IncreaseDamagePowerUp : public Component {
public:
    static void Describe(ClassOf<IncreaseDamagePowerUp>& it);

    // Templates. Without the last two the gun keeps its own.
    Ref<SceneObject> muzzleGlow, powerUpTracer, newPrefab;

    bool isBeingApplied = false;

    /// A boost that is running ends first.
    void IncreaseDamage(int factor);
    void ReturnToDefaultState();

private:
    int multiplier = 1;
    // What the gun had before.
    Ref<SceneObject> defaultTracer;
    std::vector<Ref<SceneObject>> defaultFlashes;

    Ref<SceneObject> effect;
};

#pragma once

#include "engine/objects/SceneObject.h"

/// A small fire that a flame has left behind. It hurts the actor that it hangs on once a second, and goes out
/// by itself. Every peer has its own; only that of the instigator's owner hurts.
class FireBurn : public Component {
public:
    static void Describe(ClassOf<FireBurn>& it);

    /// Seconds that it has left.
    float time = 4;
    int damage = 1;
    /// The template of what it leaves on the ground below it; may be none.
    Ref<SceneObject> mark;
    /// Set by whoever has lit it.
    Ref<SceneObject> instigator;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Scorch();

    float damageTimer = 1;
};

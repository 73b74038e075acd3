#pragma once

#include "engine/objects/SceneObject.h"

/// Below something that players defend: a pulsing marker, seen through everything, for five seconds after
/// each hit on it. Only its own side sees that.
class MainObjectiveAttackAlert : public Component {
public:
    static void Describe(ClassOf<MainObjectiveAttackAlert>& it);

    /// Whether such a marker shows below this object.
    static bool CallsForHelp(const SceneObject& objective);

    Ref<SceneObject> uiRoot;
    /// Of the pulse: a share of its size, and radians a second.
    float amplitude = 0.1f, speed = 1;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    void DamageReceived();
    void HideDamageReceived();
};

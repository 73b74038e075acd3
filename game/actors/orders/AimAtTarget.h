#pragma once

#include "engine/objects/SceneObject.h"

class Drawn;
class LookAt;
class TalvecAISystem;

/// Turns the upper body of a unit that `HasAim`, with the gun in both its hands, toward what it fights.
class AimAtTarget : public Component {
public:
    static void Describe(ClassOf<AimAtTarget>& it);

    /// Set by the template. It is on only while it is needed, and the unit is seen.
    Ref<LookAt> aimComponent;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Ref<TalvecAISystem> talvecComponent;
    Ref<Drawn> model;
};

#pragma once

#include "engine/objects/SceneObject.h"

/// Marks the actor on its object as stunned, and takes itself off when that is over.
class StuntStateManager : public Component {
public:
    static void Describe(ClassOf<StuntStateManager>&) {}

    static constexpr float StunSeconds = 10;

    /// Also for one that is stunned already, whose time starts anew.
    void StartStunt(float seconds = StunSeconds);
    float SecondsLeft() const;

private:
    void OnDestroyed() override;

    Ref<SceneObject> marker, sparks;
    /// In game time.
    double until = 0;
};

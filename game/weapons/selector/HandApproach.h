#pragma once

#include "engine/objects/SceneObject.h"

class Shape;

/// Shows that a thing can be reached into: its backing swells, spins faster and lights up as one of the
/// player's hands comes near, and its icons turn.
class HandApproach : public Component {
public:
    static void Describe(ClassOf<HandApproach>& it);

    Ref<Shape> backgroundRotator;
    Ref<SceneObject> weaponIcons;
    /// A hand is there within so many metres, and away from twice as many.
    float maxDistance = 0.065f;
    Colour backColor{0.39f, 0.78f, 1, 0.28f};

    /// From 0 to 1.
    float Nearness() const;

private:
    void OnFrame() override;
};

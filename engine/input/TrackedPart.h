#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/input/TrackedPose.h"
#include "engine/objects/Component.h"

/// Lets its object follow the player's head or a hand. The parent is the room in which the player stands, its
/// place the middle of the floor. While nothing is tracked the object stays where others put it.
class TrackedPart : public Component {
public:
    static void Describe(ClassOf<TrackedPart>& it) { it.Field("part", &TrackedPart::part); }

    BodyPart part = BodyPart::Head;

    /// Goes to where the part was tracked last.
    void Follow();

private:
    /// What a scene does as it begins finds the player in place.
    void OnEnabled() override { Follow(); }
};

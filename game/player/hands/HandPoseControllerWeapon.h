#pragma once

#include "game/player/hands/HandPoseController.h"

/// Also lets the index finger follow the trigger, while the hand holds a gun.
class HandPoseControllerWeapon : public HandPoseController {
public:
    static void Describe(ClassOf<HandPoseControllerWeapon>& it);

    /// A gun's message: itself, the name of its pose, and whether it is being taken or let go.
    void CheckForTrigger(const ValueList& args);
};

#pragma once

#include "engine/objects/SceneObject.h"

class Doors;

/// Takes this player, and what they hold, from one floor straight to the other. Every peer has its own.
class ZelvorElevator : public Component {
public:
    static void Describe(ClassOf<ZelvorElevator>& it);

    // Set by the template or the scene. One floor is right above the other.
    Ref<SceneObject> ElevatorTopFloor, ElevatorBottomFloor;
    Ref<Doors> TopDoor, BottomDoor;

    void RequestElevatorTop();
    void RequestElevatorBottom();
    void GoUp() { Ride(*ElevatorBottomFloor, *BottomDoor, *ElevatorTopFloor, *TopDoor); }
    void GoDown() { Ride(*ElevatorTopFloor, *TopDoor, *ElevatorBottomFloor, *BottomDoor); }

private:
    static void Ride(const SceneObject& from, Doors& behind, const SceneObject& to, Doors& ahead);
};

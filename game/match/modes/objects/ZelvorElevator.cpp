/*
 * Moves this player between two floors in one step. The Request methods only open the door of
 * their floor; GoUp and GoDown lead to Ride, which checks that the player is in the cabin, moves
 * them, and then changes the doors over.
 */
#include "game/match/modes/objects/ZelvorElevator.h"

#include "game/foundation/sound/SoundManager.h"
#include "game/match/modes/objects/Doors.h"
#include "game/player/ZelvorPlayerController.h"

void ZelvorElevator::Describe(ClassOf<ZelvorElevator>& it) {
    it.Field("ElevatorTopFloor", &ZelvorElevator::ElevatorTopFloor);
    it.Field("ElevatorBottomFloor", &ZelvorElevator::ElevatorBottomFloor);
    it.Field("TopDoor", &ZelvorElevator::TopDoor);
    it.Field("BottomDoor", &ZelvorElevator::BottomDoor);
    it.Method("RequestElevatorTop", &ZelvorElevator::RequestElevatorTop);
    it.Method("RequestElevatorBottom", &ZelvorElevator::RequestElevatorBottom);
    it.Method("GoUp", &ZelvorElevator::GoUp);
    it.Method("GoDown", &ZelvorElevator::GoDown);
}

void ZelvorElevator::RequestElevatorTop() {
    TopDoor->OpenDoor();
}

void ZelvorElevator::RequestElevatorBottom() {
    BottomDoor->OpenDoor();
}

void ZelvorElevator::Ride(const SceneObject& from, Doors& behind, const SceneObject& to, Doors& ahead) {
    // Who reaches in from outside, or as a giant, stays where they are.
    constexpr float InTheCabin = 2;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 feet = rig.transform.Position();
    // Measured with height, so a ride from the floor where the player isn't does nothing, and the
    // doors stay as they are.
    if (rig.climbingEnabled || Distance(feet, from.transform.Position()) > InTheCabin)
        return;
    // Only the height changes: who stands 1 beside the middle comes out 1 beside it.
    rig.MovePlayerToPosition(feet + Vector3::Up * (to.transform.Position().y - from.transform.Position().y));
    SoundManager::instance->PlayTeleported();
    behind.CloseDoor();
    ahead.OpenDoor();
}

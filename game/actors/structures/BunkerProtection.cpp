/*
 * Every peer runs the door calls for itself, and obeys one only if its caller is within reach of
 * the door. Whoever enters later is told of an open door by the bunker's owner.
 */
#include "game/actors/structures/BunkerProtection.h"

#include "engine/network/Network.h"
#include "game/actors/MayCaller.h"
#include "game/actors/structures/TwoStateDoor.h"

void BunkerProtection::Describe(ClassOf<BunkerProtection>& it) {
    it.Field("door", &BunkerProtection::door);
    it.Remote("OpenDoorNetworked", &BunkerProtection::OpenDoorNetworked, From::Anyone);
    it.Remote("CloseDoorNetworked", &BunkerProtection::CloseDoorNetworked, From::Anyone);
}

void BunkerProtection::OnFirstFrame() {
    network->PlayerInScene.Add(*this, &BunkerProtection::TellNewcomer);
}

void BunkerProtection::TellNewcomer(int player) {
    // A door starts out closed, so only an open one needs telling; the test for ownership keeps
    // the other peers from sending the same call.
    if (IsMine() && door->isOpen)
        Call(Receivers::Player(player), &BunkerProtection::OpenDoorNetworked);
}

bool BunkerProtection::IsCallerAtDoor() const {
    constexpr float Doorstep = 12;
    return MayCaller::Reach(transform.Position(), Doorstep);
}

void BunkerProtection::OpenDoorNetworked() {
    if (IsCallerAtDoor())
        door->OpenDoor();
}

void BunkerProtection::CloseDoorNetworked() {
    if (IsCallerAtDoor())
        door->CloseDoor();
}

/*
 * Opening and closing go out as calls to all peers, and each peer moves its own door, so no
 * position has to be sent while it slides.
 */
#pragma once

#include "engine/objects/SceneObject.h"

class TwoStateDoor;

/// Keeps a bunker's door the same for all players.
class BunkerProtection : public Component {
public:
    static void Describe(ClassOf<BunkerProtection>& it);

    Ref<TwoStateDoor> door;

    void OpenDoorBase() { Call(To::All, &BunkerProtection::OpenDoorNetworked); }
    void CloseDoorBase() { Call(To::All, &BunkerProtection::CloseDoorNetworked); }

private:
    void OnFirstFrame() override;

    void TellNewcomer(int player);
    bool IsCallerAtDoor() const;
    void OpenDoorNetworked();
    void CloseDoorNetworked();
};

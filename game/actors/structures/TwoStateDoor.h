#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// A sliding door below a `BunkerProtection`.
class TwoStateDoor : public Component {
public:
    static void Describe(ClassOf<TwoStateDoor>& it);

    // Set by the template.
    /// The leaf, and its two places below its parent.
    Ref<SceneObject> doorComponent1;
    Vector3 openPosition1, closedPosition1;
    float duration = 0.8f;
    Sound openDoorEffect, closeDoorEffect;

    bool isOpen = false;

    /// For all players. Ignored for half a second after the door has begun to move.
    void ToggleDoor();
    // On this peer.
    void OpenDoor() { Slide(true); }
    void CloseDoor() { Slide(false); }

private:
    void Slide(bool open);
    void ActivateButton() { canDoAction = true; }

    bool canDoAction = true;
};

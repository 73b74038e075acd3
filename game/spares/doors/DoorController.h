#pragma once

#include "engine/objects/SceneObject.h"

/// A door that its animator opens. Kept for doors with more than leaves that slide.
class DoorController : public Component {
public:
    static void Describe(ClassOf<DoorController>& it);

    void OpenDoor();
    /// For its clip to call.
    void PlayAudio();
};

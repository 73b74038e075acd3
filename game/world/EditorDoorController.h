#pragma once

#include "engine/objects/SceneObject.h"

/// A door that a map's maker has placed.
class EditorDoorController : public Component {
public:
    static void Describe(ClassOf<EditorDoorController>& it) {
        it.Field("countDown", &EditorDoorController::countDown);
    }

    /// Seconds that it waits before it opens or closes; with 0 or less it moves at once.
    float countDown = 0;
};

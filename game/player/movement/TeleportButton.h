#pragma once

#include "engine/objects/SceneObject.h"

/// A button on the map that remembers whose snap point it leads to.
class TeleportButton : public Component {
public:
    static void Describe(ClassOf<TeleportButton>& it) {
        it.Field("thisStructure", &TeleportButton::thisStructure);
    }

    Ref<SceneObject> thisStructure;
};

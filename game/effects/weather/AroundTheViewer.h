#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps its object where the player's eyes are, unturned, so that a little weather fills a whole level.
class AroundTheViewer : public Component {
public:
    static void Describe(ClassOf<AroundTheViewer>& it);

    /// It stays on the ground below the eyes.
    bool isOnGround = false;

private:
    void OnFrame() override;
};

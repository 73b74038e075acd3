#pragma once

#include "engine/objects/SceneObject.h"

/// Turns its object's forward axis to the player, without tilting it. Kept for signs that stand in a level.
class AlignUIToPlayerController : public Component {
public:
    static void Describe(ClassOf<AlignUIToPlayerController>& it);

private:
    void OnLateFrame() override;
};

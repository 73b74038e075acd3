#pragma once

#include "engine/objects/SceneObject.h"

/// Turns its object's forward axis to the player, without tilting it.
class AlignUIToPlayerController : public Component {
public:
    static void Describe(ClassOf<AlignUIToPlayerController>& it);

private:
    void OnLateFrame() override;
};

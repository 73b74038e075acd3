#pragma once

#include "engine/objects/SceneObject.h"

/// Brings a small panel to the player when it is made, and again when they have looked elsewhere for a while:
/// within reach, and below the line of aim, so that nobody presses it by a shot. One that comes while another
/// is open goes under that.
class BelowAim : public Component {
public:
    static void Describe(ClassOf<BelowAim>&) {}

    /// There is a player to show it to, and neither a hint nor the loading screen is in the way.
    static bool HasRoom();

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    void Bring();
    bool IsInView() const;

    float secondsOutOfView = 0;
};

#pragma once

#include "engine/objects/SceneObject.h"

/// Now and then, calibrates anew for a player who has sat down or stood up; for who has chosen to play seated
/// as soon as they sit. In the world editor only once.
class PlayerAutoCalibrate : public Component {
public:
    static void Describe(ClassOf<PlayerAutoCalibrate>& it);

    // In seconds: until the first look, and between the later ones.
    float startCheckTime = 2;
    float counterLimit = 15;

private:
    void OnFirstFrame() override;
    void Check();
    void FollowSeated();
    /// The eyes are higher or lower than those of anybody who stands.
    bool IsAtOddHeight() const;

    /// When the seated were looked at last, so that nobody is measured on the way down.
    bool wasAtOddHeight = false;
};

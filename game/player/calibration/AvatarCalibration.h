#pragma once

#include "engine/objects/SceneObject.h"

/// Lifts or lowers the player's floor until its eyes are as high as those of the avatar on this object, and
/// saves that for later runs. So the tall, the small and the seated all see the world alike.
class AvatarCalibration : public Component {
public:
    static void Describe(ClassOf<AvatarCalibration>& it);

    /// Added to every result, in metres.
    float avatarOffset = 0;

    /// Measures a moment later, also while the match is paused. Nothing happens without a tracked head, nor
    /// while the player is a giant.
    void Calibrate();
    /// Gives the body its own size again. The saved height stays.
    void ResetCalibration() { transform.SetLocalScale(Vector3::One); }
    /// How far the player's head has come down since it was last measured or asked for, in metres.
    float CheckHeightDifference() const;

private:
    void OnCreated() override;
    static Routine CalibrateLater(Ref<AvatarCalibration> body);
    void CalibrateDelay();

    /// Of the eyes as the template has them.
    float standingHeight = 0;
};

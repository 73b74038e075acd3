#pragma once

#include "game/player/rig/RigItems.h"

/// Lets the player leave its body standing and look down on the field as a giant. In the world editor the
/// same switch hides the body instead, and the hands grab with a fine point. A part of
/// `ZelvorPlayerController`.
class RigTacticalView : public RigItems {
public:
    static void Describe(ClassOf<RigTacticalView>& it);

    /// While it is on.
    Ref<SceneObject> climberLeftController, climberRightController;
    /// Shows how far the giant may go; made for the first one.
    Ref<SceneObject> tacticalViewMovementLimits;
    /// A giant ducks under a roof.
    bool tacticalRaycast = true;

    /// Refused aboard a vehicle. On a flat screen the view from above stands in for the giant's.
    void SetEditorClimber(bool activate);
    /// From the head to the rig, along the ground. A rig at a point plus this has the head above the point.
    Vector3 GetPlayerDeltaPosition() const;
    void ToggleMovementLimitGrid(bool active);
    /// Lays a controller's model into the hand that is its parent.
    static void SetControllerOffset(Transform& controller);
    /// The body is left behind, and the rig is large.
    bool IsGiant() const { return climberRightController && !IsPrecisionMode(); }

protected:
    /// The giant stands behind this, wherever the body was.
    void MoveGiantsBody(Vector3 position, Quaternion rotation);

private:
    bool IsPrecisionMode() const;

    void Enter();
    void Leave();
    void Grow();
    void Shrink();
    void SetPrecisionMode(bool on);
    void StandBelow(Vector3 head);
    void LayAsideForPrecision();
    void TakeUpAfterPrecision();
    Ref<SceneObject> GiveController(VRInteractor& hand, const std::string& model);
    void DuckUnderRoof(Vector3 feet);
    void StepBehindBody();
    void ShowHeldItemToOthers(bool show) const;

    /// What the main hand gets back after precision mode; may be none.
    Ref<VRInteractableItem> laidAside;
    /// The points of the hands, while finer ones stand in for them.
    Ref<SceneObject> leftAnchorOffset, rightAnchorOffset;
    /// The height of the rig before it grew.
    float originalYPos = 0;
    /// From the origin of the body that was left to where the player stood, which may be anywhere in the
    /// room.
    Vector3 bodyOffset;
    bool wasJetPackDisabled = false;
};

#pragma once

#include <optional>

#include "game/vehicles/guns/GunHandle.h"

/// The two handles of a mounted gun, behind its pivot, which is this object. While both are held the gun
/// points from the middle between the hands through the pivot. Others see that by the `NetworkTransform`s of
/// the two parts that turn.
class GunHandles : public Component {
public:
    static void Describe(ClassOf<GunHandles>& it);

    // ---- Set by the template

    Ref<GunHandle> leftHandle, rightHandle;
    /// The first turns about its y axis. The second hangs on it, turns about its x axis, and points forward.
    Ref<SceneObject> horizontalRotationComp, verticalRotationComp;
    /// Hands that ask for so many degrees to a side, or more, leave the heading as it is.
    float yawLimit = 90;
    /// Who walks away from it lets go.
    bool slipsWhenFar = false;
    /// Arc and jet pack rest while the main hand holds a handle.
    bool groundsGunner = true;

    /// This player has taken a handle, or has let go of one.
    Event<> GripChanged;

    /// Those that this hand holds one of; may be none.
    static Ref<GunHandles> HeldBy(const VRInteractor& hand);

    bool IsHeldBy(const VRInteractor& hand) const;
    bool IsHeld() const { return isLeftGrabbed || isRightGrabbed; }
    bool IsHeldByBoth() const { return isLeftGrabbed && isRightGrabbed; }
    bool IsUsable() const { return !leftHandle->interactionDisabled; }
    /// Off, it also slips from the hands.
    void SetUsable(bool usable);
    void LetGo() const;
    /// Whether this player's hands slip off when the arc's button is held. If not, they have to let go first.
    static bool YieldToArc();
    /// That button is pressed now.
    bool IsArcAskedFor() const { return arcSeconds > 0; }

    Vector3 AimDirection() const { return verticalRotationComp->transform.Forward(); }
    /// What a shot from there would meet, or a point far away.
    Vector3 FirstSeen(Vector3 from, Vector3 direction) const;
    /// Where the hand on this handle has to be for the gun to point at the target, or as near as it can.
    Vector3 GripToward(const GunHandle& handle, Vector3 target) const;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void NoteGrip(bool& isGrabbed, bool grabs);
    void GroundGunner();
    void LetGoForArc();
    void Aim();
    /// Between both hands, as seen from here.
    Vector3 Hands() const;
    void SlipWhenFar(GunHandle& handle, float& heldSeconds) const;

    bool isLeftGrabbed = false, isRightGrabbed = false;
    float leftSeconds = 0, rightSeconds = 0, arcSeconds = 0;
    /// In degrees, while this player aims. Until the view is theirs, the owner's stream moves the parts too.
    float yaw = 0, pitch = 0;
    /// Real hands take the handles a little too high or too low, and the barrel is to stay level by that.
    float pitchOfGrip = 0;
    /// What the rig's `jetPackDisabled` was, while the gunner is grounded.
    std::optional<bool> wasJetPackDisabled;
};

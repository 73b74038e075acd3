#pragma once

#include "engine/network/Streamed.h"
#include "game/weapons/force/GravityLook.h"

class GravityGrabbable;
class VRGunHandler;
class VRGunSlide;

/// On the root of the gravity gun. While the trigger is held, its ray takes hold of a `GravityGrabbable` and
/// pulls it on a spring. One slide, or the wheel, sets the distance; letting go of the other one, or the
/// middle button, hurls. The holder's peer does all that; the others follow its stream.
class GravityGunController : public Component, public Streamed, public GravityLook {
public:
    static void Describe(ClassOf<GravityGunController>& it);

    enum class Mode { Grab, Disabled };

    Ref<VRGunHandler> gunHandler;
    Ref<VRGunSlide> fireSlider, distSlider;
    /// The spring and its damper. They are forces, so heavy things lag.
    float gravityPull = 10, dragForce = 3;
    /// The spring is never stretched further.
    float forceLimit = 35;
    float maxPointerRange = 100;
    /// Metres a second for each metre that the fire slide is pulled.
    float pullingMaxForce = 500;
    float rbMinDistance = 2;

    Mode mode = Mode::Disabled;
    /// What it holds.
    Ref<GravityGrabbable> held;

    // For all peers. Taking it and letting it go call these.
    void EnableTool();
    void DisableTool();
    /// The speed that a hurl would have now.
    float GetForce() const;

    void WriteState(ValueList& state) override;
    void ReadState(StateReader& state) override;

private:
    void OnCreated() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override { ResetGunState(); }

    void FollowTrigger();
    void FollowMouse();
    void Search();
    /// With a click, once for each that the ray comes to.
    void Refuse(Ref<GravityGrabbable> body);
    void GrabRb(GravityGrabbable& body);
    void FollowDistanceSlide();
    void Pull() const;
    bool HasLostHold() const;
    void SlideReleased();
    void Shoot(float force);
    void ResetGunState();
    void Forget();
    void TellNewcomer(int player);

    void EnableToolNetworked() { mode = Mode::Grab; }
    void DisableToolNetworked();
    void GrabObjectNetworked(int viewId);
    void UnGrabObjectNetworked() { held = nullptr; }
    void ShotNetworked() { ShowShot(); }

    float distanceToRb = 0, rbMaxDistance = 0;
    /// Seconds until the ray works again after a shot.
    float timeAfterShooting = 0;
    /// The trigger has been seen let go since the gun was taken.
    bool shoot = false;
    bool wasPulled = false;
    /// What the ray rests on in vain.
    Ref<GravityGrabbable> refused;
    /// Where the ray ends; and on the other peers, where the holder has the body.
    Vector3 rayEnd, bodyPlace;
};

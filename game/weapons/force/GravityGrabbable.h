#pragma once

#include <optional>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

class Agent;
class RigidBody;
class ZelvorActor;

/// Lets the shared unit or prop beside it be lifted, shoved and hurled. Meanwhile it is a loose body on every
/// peer and its mind rests. Whoever took it moves it, judges its impact and says where it has landed; when
/// that player leaves or says nothing, its owner does. What stays stranded is got rid of.
///
/// It is switched on only while the body is loose.
class GravityGrabbable : public Component, public ContactListener {
public:
    static void Describe(ClassOf<GravityGrabbable>& it);

    /// Factors on the spring and the damper of whatever holds it.
    float gravityPull = 1, dragForce = 1;
    /// Damage for each newton second of its first impact, to itself and to what it hits.
    float damageImpactMultiplier = 3;
    bool resetRotationOnRelease = true;
    /// It stays where it is. Structures and whatever has no body always do.
    bool unmovable = false;
    /// Off while it is grabbed; a movable unit's mind and agent need not be named.
    std::vector<Ref<Component>> componentsToDisable;

    /// From the grab until it stands again.
    bool isGrabbed = false;
    /// None for some that are `unmovable`.
    Ref<RigidBody> rb;

    /// Nobody holds it, it lives, is not too heavy, and in no leap of its own.
    bool CanBeGrabbed() const;
    /// What is big fights on, and nothing lifts it.
    bool IsTooHeavy() const;
    bool IsHeldBy(int player) const { return isHeld && holder == player; }

    // ---- For all peers. The instigator is credited with its impact.
    void Grab(Ref<SceneObject> instigator);
    /// Near the ground it stands at once; otherwise it falls.
    void Release();
    /// It flies until it hits something.
    void Hurl(Vector3 extraVelocity);
    /// Loose for a moment, with this push.
    void AddImpulse(Vector3 force, Ref<SceneObject> instigator);

private:
    void OnCreated() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    void OnTouch(const Contact& contact) override;
    void OnTouching(const Contact& contact) override;

    void GravityGrabNetworked(Vector3 velocity);
    void RestoreGravityGrabNetworked(Vector3 place, Vector3 velocity);
    void RestoreKinematicGrabNetworked(Vector3 place, Quaternion rotation);

    /// A hand has room for one.
    void TakeFromOtherHolds(int player) const;
    void Loosen(Vector3 velocity);
    void Fall();
    void Land(Vector3 place);
    void Stand(Vector3 place, Quaternion rotation);
    void Impact(float impulse, Ref<ZelvorActor> other);
    void KeepCorpseSolid();
    void TellNewcomer(int player);
    void CheckStranded();
    void GetRidOf();

    /// This peer decides what becomes of it.
    bool IsJudge() const;
    std::optional<Vector3> GroundWithin(float metres) const;
    Ref<SceneObject> FlyingRoot() const;
    Ref<SceneObject> Culprit() const;

    Ref<ZelvorActor> actor;
    Ref<Agent> navAgent;
    bool wasKinematic = false, wasGravityEnabled = false;
    std::vector<Ref<Component>> resting;
    std::vector<Ref<Collider>> solids;

    int holder = 0;
    Ref<SceneObject> thrower;
    bool isHeld = false;
    /// By a push, which ends by itself.
    bool isShoved = false;
    float secondsHeld = 0;
    /// It has been let go, and has not hit anything yet.
    bool justReleased = false;
    float secondsFalling = 0;
    Vector3 velocityBefore;
    Vector3 grabbedAt, posAfterGoingBackDown;
};

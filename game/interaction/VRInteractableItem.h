#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"
#include "game/interaction/VRInteractor.h"
#include "game/interaction/items/HoldSettings.h"
#include "game/interaction/items/HoverLook.h"

// The mocking library of the tests has a macro of this name, which would swallow the method below.
#undef ACTION

class Collider;
class RigidBody;
class SoundSource;

/// Whatever a hand can hover over, take, use and throw: the base of guns, magazines and widgets.
///
/// While it is held, `item` is a child of the rig, so it keeps up however fast the player travels. Its body
/// is steered toward the hand in each physics step, and stops at walls.
class VRInteractableItem : public Component, public HoldSettings, public HoverLook {
public:
    static void Describe(ClassOf<VRInteractableItem>& it);

    /// All that are on, in the order in which they came on.
    static inline PerGame<std::vector<Ref<VRInteractableItem>>> items;

    // Set by the template.
    /// What moves: this object or one above it.
    Ref<SceneObject> item;
    /// Its kind, such as a weapon's id; a number from 1000 on when it has none.
    std::string itemId;
    /// Off, hands take hold of it but it stays where it is.
    bool canBeHeld = true;
    bool interactionDisabled = false;
    /// It can be taken only while one of these is held.
    std::vector<Ref<VRInteractableItem>> parents;
    /// A hand within the bounds of one of these is in reach too.
    std::vector<Ref<Collider>> triggerColliders;
    /// Where the visible hands go, and how their fingers lie.
    Ref<SceneObject> leftHandIKAnchor, rightHandIKAnchor;
    std::string leftHandIKPoseName, rightHandIkPoseName;
    Sound enterHover, exitHover, pickupSound, dropSound, forceGrabSound;
    /// Made for the first sound unless set.
    Ref<SoundSource> audioSource;

    /// `heldBy` is the hand during both.
    Event<> pickupEvent, dropEvent;
    Event<> enableHoverEvent, disableHoverEvent;

    /// No other living item has it.
    std::string itemUID;
    Ref<VRInteractor> heldBy;
    bool activeHover = false;
    /// Grows while it is pulled in; below 0 it stands for `getFollowForce`.
    float currentFollowForce = -1;

    /// The body of `item`; none while that is frozen.
    Ref<RigidBody> selfBody() const;
    /// For `VREvent`: a list of this item alone.
    ValueList getSelfParam() { return {Ref<VRInteractableItem>(*this)}; }

    virtual bool CanInteract() const;
    virtual bool IsParentItemHeld() const;
    /// A place for the other hand on something that is held, and no thing of its own.
    virtual bool IsSecondGrip() const { return false; }

    // ---- Called by hands; others use `VRInteractor::TryPickup` and `Drop`.

    virtual bool Pickup(Ref<VRInteractor> hand);
    virtual void Drop(bool addControllerVelocity, Ref<VRInteractor> hand = nullptr);
    virtual void EnableHover(Ref<VRInteractor> hand = nullptr);
    virtual void DisableHover(Ref<VRInteractor> hand = nullptr);
    /// Goes along with what the hand has moved since the last physics step, so that it is never drawn late.
    void KeepUp();

    // ---- Actions. A class hears further ones by describing methods of their names.

    virtual void PICKUP_DROP(Ref<VRInteractor> hand);
    virtual void PICKUP_DROPReleased(Ref<VRInteractor> hand);
    virtual void PICKUP(Ref<VRInteractor> hand);
    virtual void PICKUPReleased(Ref<VRInteractor> hand) { PICKUP_DROPReleased(hand); }
    virtual void DROP(Ref<VRInteractor> hand) { hand->Drop(); }
    virtual void DROPReleased(Ref<VRInteractor> /*hand*/) {}
    virtual void ACTION(Ref<VRInteractor> hand);
    virtual void ACTIONReleased(Ref<VRInteractor> hand) { PICKUP_DROPReleased(hand); }

    // ---- Where it is held

    /// As seen from that hand's point.
    virtual Vector3 GetLocalHeldPosition(Ref<VRInteractor> hand);
    virtual Quaternion GetLocalHeldRotation(Ref<VRInteractor> hand);
    /// Where `item` belongs in that hand. The rotation is that for the holder, if there is one.
    virtual Vector3 GetControllerPosition(Ref<VRInteractor> hand);
    virtual Quaternion GetControllerRotation(Ref<VRInteractor> hand);
    /// The point of it that would lie in that hand.
    virtual Vector3 GetWorldHeldPosition(Ref<VRInteractor> hand);
    /// From where it is to where it belongs.
    virtual Vector3 GetHeldPositionDelta();
    virtual Quaternion GetHeldRotationDelta();
    static Vector3 GetLocalControllerPositionToParentTransform(Ref<VRInteractor> hand,
                                                               VRInteractableItem& item,
                                                               const Transform& parent);
    /// Puts the visible hand on it, or takes that off.
    virtual void CheckIK(bool pickingUp, Ref<VRInteractor> hand);

    /// Makes it free and usable again; pools call it.
    virtual void Reset();
    virtual void SetHolster(bool /*isHolstered*/) {}

    /// In the place of what it was playing.
    void PlaySound(const Sound& clip);
    void StopCurrentSound();

    // ---- For any object, with all below it

    /// Its own item, or the one that its trigger belongs to.
    static Ref<VRInteractableItem> GetItem(const SceneObject& target);
    /// Takes its body out of the physics, and the chosen colliders too.
    static void FreezeItem(SceneObject& item, bool all = false, bool triggers = false,
                           bool nonTriggers = false);
    /// Gives it back its body and colliders, but for those of parts that can't be used now.
    static void UnFreezeItem(SceneObject& item);
    static void HeldFreezeItem(SceneObject& item) { UnFreezeItem(item); }
    static std::vector<Ref<Collider>> GetCollidersOf(const SceneObject& item, bool all, bool triggers,
                                                     bool nonTriggers);
    static void ToggleColliders(const std::vector<Ref<Collider>>& colliders, bool on);
    static void DisableObjectColliders(SceneObject& item, bool all = false, bool triggers = false,
                                       bool nonTriggers = false);
    static void EnableObjectColliders(SceneObject& item, bool all = false, bool triggers = false,
                                      bool nonTriggers = false);

protected:
    // Derived classes that override these call them too.
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override { Init(); }
    void OnPhysicsStep() override { Step(); }
    void OnDisabled() override;

    virtual void Init();
    virtual void Step();
    /// Eases it into the hand.
    virtual Routine PickingUp(Ref<VRInteractor> hand);

    bool hasInitialized = false;
    bool isPickingUp = false;

private:
    struct Place {
        Vector3 position;
        Quaternion rotation;
    };
    struct Spring {
        Ref<VRInteractor> hand;
        Ref<Component> joint;
    };

    bool IsCarried() const;
    /// The multitool leaves the hand only when it is told to.
    bool StaysInHand() const { return itemId == "Multi"; }
    void CheckColliders() const;
    void PassThroughPlayer() const;
    void Steer(RigidBody& body);
    void Throw(VRInteractor& hand) const;
    void HangOn(VRInteractor& hand);
    void Unhang(Ref<VRInteractor> hand);
    /// The holder's point as seen from the parent of `item`.
    Place HandPlace() const;

    Place leftAnchorRest, rightAnchorRest;
    /// Where the hand was when the item last followed it.
    Place followed;
    std::vector<Spring> springs;
    RoutineHandle pull;
};

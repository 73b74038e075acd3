#pragma once

#include <optional>
#include <vector>

#include "game/interaction/VRInteractableItem.h"
#include "game/weapons/guns/GunSettings.h"
#include "game/weapons/parts/VRAttachmentReceiver.h"

/// A part that a hand can put on the gun in the other one: it snaps on when it is let go at its place, or is
/// pushed in along a track. On `VREvent` it sends "AttachmentAttached" and "AttachmentDetatched" with itself.
class VRAttachment : public VRInteractableItem {
public:
    static void Describe(ClassOf<VRAttachment>& it);

    /// A place that it fits, and what it changes about the gun from there.
    struct AttachmentPosition {
        int gunHandlerAttachmentId = 0, receiverAttachmentId = 0;
        /// The next five count only with this.
        bool useNewShootDirection = false;
        Vector3 newShootOrigin, newShootDirection;
        GunSettings::ShotMode newShotMode{};
        int newBulletsPerShot = 1;
        float newConeSize = 0;
        /// Without them the gun keeps its own.
        Sound newFireSound, newDryFireSound;
        bool useLaserSight = false;

        static void Describe(ClassOf<AttachmentPosition>& it);
    };
    std::vector<AttachmentPosition> attachmentRefs;
    bool slideAttachment = false;
    /// Let go on its track, it goes in by itself, in metres a second; otherwise it slides downhill.
    bool autoLoad = false;
    float autoLoadSpeed = 0.6f;
    /// While it is held, a copy of this part of it shows where it belongs, in these materials.
    Ref<SceneObject> highlight;
    MaterialAsset highlightMaterial, readyToAttachMaterial;
    Sound attachSound, detatchSound, slideAttachSound;
    Event<> attachEvent, detatchEvent;

    /// The one that it sits in or slides in.
    Ref<VRAttachmentReceiver> currentReceiver;
    bool attachedToGun = false;

    /// Null when it doesn't fit there.
    const AttachmentPosition* GetAttachmentPosition(const VRAttachmentReceiver& receiver) const;
    virtual void AttachToGunHandler(VRAttachmentReceiver& receiver, bool playSound = false);
    /// It shoots out of the gun, and falls.
    void Eject();
    /// A free place for it on the gun in the other hand than this; may be none.
    Ref<VRAttachmentReceiver> ReceiverFor(VRInteractor& hand) const;

    bool Pickup(Ref<VRInteractor> hand) override;
    void Drop(bool addControllerVelocity, Ref<VRInteractor> hand = nullptr) override;

protected:
    void OnCreated() override;
    void Step() override;
    void OnDestroyed() override;

    /// It no longer counts for the gun, but is still in it.
    virtual void DetatchFromGunHandler(VRAttachmentReceiver& receiver);
    /// It lies about, or it is in a hand or a gun.
    virtual void OnLoose(bool /*isLoose*/) {}

private:
    Ref<VRAttachmentReceiver> FindReceiver() const { return heldBy ? ReceiverFor(*heldBy) : nullptr; }
    bool IsAt(const VRAttachmentReceiver& receiver) const;
    void ShowHighlight(Ref<VRAttachmentReceiver> receiver);
    void Enter(VRAttachmentReceiver& receiver);
    void SlideAlongTrack();
    void Leave();
    /// From 0 at the entry to 1 in place, and beyond both.
    static float DepthOf(Vector3 point, const VRAttachmentReceiver& receiver);
    float DepthOfHand() const;

    AttachmentPosition gunBefore;
    Ref<SceneObject> highlightInstance;
    /// On its track, and how much deeper than the hand that is.
    float depth = 0, lead = 0;
};

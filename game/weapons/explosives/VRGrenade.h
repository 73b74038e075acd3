#pragma once

#include "game/interaction/VRInteractableItem.h"
#include "game/weapons/explosives/Charge.h"

class Bar;
class ZelvorCharacter;

/// A grenade, on the root of its object. Its ring comes off when the other hand pulls it, or when the trigger
/// is held for a while; from then on it bursts at its first contact. At a flat screen, letting go of the
/// trigger throws it, as soon as it is live. In a headset it flies as the grip comes up; but unless the
/// player has chosen to hold grips, a tap only takes it. Its owner's peer decides, and deals the blast, from
/// which no shield is cover.
class VRGrenade : public VRInteractableItem, public Charge {
public:
    static void Describe(ClassOf<VRGrenade>& it);

    // ---- Set by the template; a rocket has none of these parts
    /// What is seen of it is its first child.
    Ref<VRInteractableItem> ring;
    Ref<SceneObject> lever;
    /// Shown while the trigger arms it; and from when it is live.
    Ref<SceneObject> fuseIndicator, liveLook;
    Ref<Bar> radialBar;
    Sound armingSound;
    float screenThrowSpeed = 17;

    // ---- How it is
    /// Who holds it, or did last.
    Ref<ZelvorCharacter> launchedBy;
    /// It is live.
    bool ringDetached = false;
    bool leverEjected = false;

    void RingPulled();
    /// Lets the lever fly.
    void ArmGrenade();
    /// Only its owner's call counts, once.
    void Explode();

    bool Pickup(Ref<VRInteractor> hand) override;
    void Drop(bool addControllerVelocity, Ref<VRInteractor> hand = nullptr) override;
    void PICKUP_DROPReleased(Ref<VRInteractor> hand) override;
    void ACTION(Ref<VRInteractor> hand) override;
    void ACTIONReleased(Ref<VRInteractor> hand) override;

protected:
    void OnFrame() override;

    /// On the owner's peer: does its work, and has all call `Vanish`.
    virtual void Burst(Vector3 place);
    /// Shows the explosion in its place. False when it has gone off before.
    bool Vanish(Vector3 place);

private:
    void FollowRing();
    void FollowTrigger();
    void StopArming();
    void ThrowAhead(VRInteractor& hand);
    void ThrowOff(SceneObject& part, Vector3 push) const;
    bool IsHeldOnScreen() const;
    void RingOffNetworked();
    void ExplodeNetworked(Vector3 place) { Vanish(place); }

    double pickedUpAt = 0;
    float secondsArming = 0;
    /// The trigger, before it was live.
    bool isLetGo = false;
};

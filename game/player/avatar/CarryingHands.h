#pragma once

#include "engine/models/Rig.h"
#include "engine/objects/SceneObject.h"

class AvatarModel;
class WeaponNetManager;

/// The hands of who plays by mouse, as the others see them. Nobody tracks those: the player's own screen has
/// them always up and far ahead. So here the weapon is carried before the belly, where it sways with the
/// chest, and comes up to the shoulder when the player aims, shoots or does anything else with it; the other
/// hand loads it, and empty ones swing as the body walks. A headset's hands stay where they are.
class CarryingHands : public Component {
public:
    static void Describe(ClassOf<CarryingHands>& it);

    // ---- Set by the template

    /// Whose places travel.
    Ref<SceneObject> head, leftHand, rightHand;
    /// Children of the hands: what is held hangs on them, and the body reaches for them.
    Ref<SceneObject> leftGrip, rightGrip;

private:
    void OnFrame() override;

    /// None while its hands are as they are told.
    Ref<AvatarModel> CarryingBody() const;
    void FollowWeapon();
    bool HangsDown(const SceneObject& hand) const;
    /// The other hand is on the gun.
    bool Steadies() const;
    /// As a mouse player's does while there is nothing to aim at.
    bool IsAtReady() const;
    void Aim();
    void Place(const AvatarModel& body) const;
    /// Of the hand that has it.
    BonePlace WeaponPlace(const AvatarModel& body) const;

    Ref<WeaponNetManager> weapon;
    /// From 0 to 1.
    float raised = 1, leftSwing = 0, rightSwing = 0;
    float loading = 0, shouldered = 0;
    float secondsAimed = 0;
    /// In seconds, since that last began.
    float sinceLoading = 10, sinceDrawn = 10;
};

#include "game/player/avatar/CarryingHands.h"

#include <cmath>

#include "engine/animation/TrackedBody.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

/// How long a weapon stays up after a shot.
constexpr float SecondsUp = 2.5f;
// How quickly it comes up and goes down, as shares of the way a second.
constexpr float Raising = 7, Lowering = 2.2f;
/// For the way to the hip and back, when another weapon is taken.
constexpr float SecondsToReach = 0.12f, SecondsToDraw = 0.45f;

}  // namespace

void CarryingHands::Describe(ClassOf<CarryingHands>& it) {
    it.Field("head", &CarryingHands::head);
    it.Field("leftHand", &CarryingHands::leftHand);
    it.Field("rightHand", &CarryingHands::rightHand);
    it.Field("leftGrip", &CarryingHands::leftGrip);
    it.Field("rightGrip", &CarryingHands::rightGrip);
}

void CarryingHands::OnFrame() {
    if (object.Get<ZelvorCharacter>()->myPlayerController)
        return;
    sinceDrawn += FrameTime();
    FollowWeapon();
    const Ref<AvatarModel> body = CarryingBody();
    // On the player's own screen a drawn weapon comes up first, which is no aiming.
    const bool isHeldUp = sinceDrawn > SecondsToDraw && (!IsAtReady() || (weapon && weapon->hasBeam));
    const bool isUsed = weapon && (isHeldUp || weapon->use == WeaponNetManager::Use::Trigger);
    secondsAimed = std::max(secondsAimed - FrameTime(), isUsed ? SecondsUp / 2 : 0);
    const bool isUp = !body || !weapon || secondsAimed > 0;
    raised = Clamp01(raised + (isUp ? Raising : -Lowering) * FrameTime());
    const bool loads = body && weapon && weapon->use == WeaponNetManager::Use::Loading;
    sinceLoading = loads && loading <= 0 ? 0 : sinceLoading + FrameTime();
    loading = Clamp01(loading + (loads ? Raising : -Raising) * FrameTime());
    const bool isShouldered = body && weapon && Steadies();
    shouldered = Clamp01(shouldered + (isShouldered ? Raising : -Raising) * FrameTime());
    const auto swing = [&](float& share, const SceneObject& hand) {
        const bool swings = body && HangsDown(hand);
        share = Clamp01(share + (swings ? Lowering : -Raising) * FrameTime());
    };
    swing(leftSwing, *leftHand);
    swing(rightSwing, *rightHand);
    if (const Ref<SceneObject> worn = object.Get<VisualStatus>()->avatar)
        Place(*worn->Get<AvatarModel>());
}

Ref<AvatarModel> CarryingHands::CarryingBody() const {
    const ZelvorCharacter& character = *object.Get<ZelvorCharacter>();
    const Ref<SceneObject> body = object.Get<VisualStatus>()->avatar;
    if (!body || !body->Get<LocomotionAvatarController>()->isFps || character.ownerIsInTactical ||
        character.IsDead)
        return {};
    return body->Get<AvatarModel>();
}

void CarryingHands::FollowWeapon() {
    Ref<WeaponNetManager> held;
    for (const Ref<SceneObject>& thing : rightGrip->Children())
        if (const Ref<WeaponNetManager> found = thing->Get<WeaponNetManager>())
            held = found;
    if (held == weapon)
        return;
    if (weapon)
        weapon->AboutToShoot.Remove(*this, &CarryingHands::Aim);
    weapon = held;
    sinceDrawn = 0;
    if (weapon)
        weapon->AboutToShoot.Add(*this, &CarryingHands::Aim);
}

void CarryingHands::Aim() {
    // At once, since the shot leaves the barrel in this moment.
    secondsAimed = SecondsUp;
    sinceDrawn = SecondsToDraw;
    raised = 1;
    if (const Ref<AvatarModel> body = CarryingBody())
        Place(*body);
}

bool CarryingHands::HangsDown(const SceneObject& hand) const {
    constexpr float BelowEyes = 0.52f;
    return head->transform.Position().y - hand.transform.Position().y > BelowEyes;
}

bool CarryingHands::Steadies() const {
    constexpr float OnTheGun = 0.6f;
    return !HangsDown(*leftHand) &&
           Distance(leftHand->transform.Position(), rightHand->transform.Position()) < OnTheGun;
}

bool CarryingHands::IsAtReady() const {
    // Sights are before the eyes, and a hand that loads or throws turns away from where they look.
    constexpr float BesideSights = 0.12f, Turned = 12;
    const Transform& eyes = head->transform;
    const Transform& hand = rightHand->transform;
    return std::abs(eyes.PointToLocal(hand.Position()).x) > BesideSights &&
           Angle(eyes.Forward(), hand.Forward()) < Turned;
}

BonePlace CarryingHands::WeaponPlace(const AvatarModel& body) const {
    /// Metres from where a screen shows the hand to where the stock meets the shoulder.
    constexpr float ToShoulder = 0.17f;
    // From the chest bone.
    constexpr Vector3 Carried{0.13f, -0.13f, 0.31f}, Loaded{0.13f, 0.02f, 0.34f}, Hip{0.27f, -0.38f, 0.02f};
    const Quaternion low = Quaternion::Euler(24, -48, 0), canted = Quaternion::Euler(-28, -24, 24),
                     down = Quaternion::Euler(70, 0, 0);
    const Transform& chest = body.chest->transform;
    const Transform& hand = rightHand->transform;
    // Along the barrel, so that shots go where they were aimed.
    const BonePlace aimed{hand.Position() - hand.Forward() * (ToShoulder * Eased(Ease::Smooth, shouldered)),
                          hand.Rotation()},
        carried{chest.PointToWorld(Carried), chest.Rotation() * low},
        loaded{chest.PointToWorld(Loaded), chest.Rotation() * canted},
        stowed{chest.PointToWorld(Hip), chest.Rotation() * down};
    const BonePlace held =
        Blend(Blend(carried, aimed, Eased(Ease::Smooth, raised)), loaded, Eased(Ease::Smooth, loading));
    const float reaching = std::min(sinceDrawn / SecondsToReach,
                                    (SecondsToDraw - sinceDrawn) / (SecondsToDraw - SecondsToReach));
    return Blend(held, stowed, weapon && CarryingBody() ? Eased(Ease::Smooth, Clamp01(reaching)) : 0);
}

void CarryingHands::Place(const AvatarModel& body) const {
    const Transform& hand = rightHand->transform;
    const BonePlace gun = WeaponPlace(body);
    rightGrip->transform.SetPlace(gun.position, gun.rotation);

    // The other one goes along with the gun that it steadies, or fetches a magazine from the belt.
    constexpr float SecondsToFetch = 0.7f;
    constexpr Vector3 Belt{-0.2f, -0.3f, 0.1f};
    if (Steadies() && CarryingBody()) {
        const Vector3 between = hand.PointToLocal(leftHand->transform.Position());
        const Transform& chest = body.chest->transform;
        const BonePlace onTheGun{gun.position + gun.rotation * between,
                                 gun.rotation * hand.Rotation().Inverse() * leftHand->transform.Rotation()},
            atTheBelt{chest.PointToWorld(Belt), chest.Rotation() * Quaternion::Euler(60, 20, 0)};
        const float way = std::sin(Clamp01(sinceLoading / SecondsToFetch) * Pi);
        const BonePlace place = Blend(onTheGun, atTheBelt, way);
        leftGrip->transform.SetPlace(place.position, place.rotation);
    } else {
        leftGrip->transform.SetLocalPlace({}, {}, Vector3::One);
    }
    body.ik->left.weight = 1 - Eased(Ease::Smooth, leftSwing);
    body.ik->right.weight = weapon ? 1 : 1 - Eased(Ease::Smooth, rightSwing);
}

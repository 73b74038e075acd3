#include "game/player/flat/FlatHands.h"

#include <algorithm>
#include <numbers>

#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/physics/CapsuleMover.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/hands/HandController.h"
#include "game/vehicles/guns/GunHandles.h"
#include "game/weapons/carrying/HandMoves.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRSecondHeld.h"

namespace {

/// Before a wall the barrel would swing right across the view.
constexpr float NearestAim = 2, FarthestAim = 300;
/// How far a lowered weapon points down, and an empty hand, in degrees.
constexpr float LoweredPitch = 50, HangingPitch = 82;
constexpr float StepsAMetre = 0.42f;
constexpr Vector3 Sway{0.008f, 0.006f, 0};
/// Half the span of a glide.
constexpr float WingSpan = 1.1f;

/// The share of what is left that is made up in this frame, at a rate a second.
float EaseShare(float rate) {
    return 1 - std::exp(-rate * Game::Current()->clock.FrameTime());
}

Vector3 OnTheLeft(Vector3 place) {
    return {-place.x, place.y, place.z};
}

bool IsLongGun(const VRGunHandler& gun) {
    constexpr float BeyondBothFists = 0.15f;
    return gun.secondHeld && gun.secondHeld->GripPoint().z > BeyondBothFists;
}

Ref<VRGunHandler> GunIn(const VRInteractor& hand) {
    return hand.heldItem ? hand.heldItem->object.Get<VRGunHandler>() : nullptr;
}

}  // namespace

void FlatHands::Describe(ClassOf<FlatHands>& it) {
    it.RunsAfter<FPSController>();
    it.Field("readyPlace", &FlatHands::readyPlace);
    it.Field("shoulderedPlace", &FlatHands::shoulderedPlace);
    it.Field("loweredPlace", &FlatHands::loweredPlace);
    it.Field("sightedPlace", &FlatHands::sightedPlace);
    it.Field("asideShift", &FlatHands::asideShift);
    it.Field("drawSeconds", &FlatHands::drawSeconds);
}

void FlatHands::OnEnabled() {
    rig = object.GetAbove<ZelvorPlayerController>();
    controller = object.Get<FPSController>();
    lastPlace = rig->transform.Position();
    lastGaze = rig->centerEyeAnchor->transform.Forward();
}

void FlatHands::OnDisabled() {
    controller->playerCamera->heldNearness = 1;
    if (!rig->object.IsDying())
        rig->LeftHand->object.Get<HandController>()->Steady("");
}

void FlatHands::OnFrame() {
    FollowGait();
    FollowTarget();
    PlaceRightHand();
    PlaceLeftHand();
    ShowBeforeWalls();
}

void FlatHands::FollowGait() {
    constexpr float LagSeconds = 0.006f, LongestLag = 0.025f;
    const Transform& eyes = rig->centerEyeAnchor->transform;
    const float way =
        (rig->transform.Position() - std::exchange(lastPlace, rig->transform.Position())).Flat().Length();
    const Vector3 turn = eyes.DirectionToLocal(std::exchange(lastGaze, eyes.Forward()));
    if (FrameTime() <= 0)
        return;
    const bool steps = way > FrameTime() && !rig->isOnVehicle && !rig->isJumping &&
                       rig->object.Get<CapsuleMover>()->IsGrounded();
    stride += ((steps ? 1 : 0) - stride) * EaseShare(8);
    if (steps)
        walked = std::fmod(walked + way * StepsAMetre, 2.0f);
    lag = Blend(lag, MoveToward({}, Vector3{turn.x, turn.y, 0} * (LagSeconds / FrameTime()), LongestLag),
                EaseShare(12));
}

bool FlatHands::IsInTheWay(const Collider& collider) const {
    // Heavy things hang on the hand, and don't belong to the rig.
    const Ref<VRInteractableItem> held = rig->RightHand->heldItem;
    const Ref<SceneObject> carried = held && held->item ? held->item->Root() : nullptr;
    const Ref<SceneObject> top = collider.object.Root();
    const bool isOwn = top.Get() == &rig->object || top == carried ||
                       (rig->myCharacter && top.Get() == &rig->myCharacter->object);
    return !isOwn && (!collider.IsTrigger() || collider.object.Get<ITakeDamage>());
}

void FlatHands::FollowTarget() {
    if (!rig->RightHand->heldItem)
        return;
    const Camera::Ray ray = controller->AimRay();
    float distance = FarthestAim;
    for (const Hit& hit : physics->RayAll(ray.origin, ray.direction, FarthestAim))
        if (IsInTheWay(*hit.collider)) {
            distance = std::max(hit.distance, NearestAim);
            break;
        }
    nearness += (1 / distance - nearness) * EaseShare(20);
}

void FlatHands::ShowBeforeWalls() const {
    // Nothing is drawn at the very eye.
    constexpr float Nearest = 0.25f;
    // Around arm and barrel. What is seen of a wall may stand out from where it stops anybody.
    constexpr float Room = 0.35f;
    constexpr Vector3 Elbow{0.3f, -0.35f, 0.3f};
    Camera& camera = *controller->playerCamera;
    const VRInteractor& hand = *rig->RightHand;
    const Ref<VRGunHandler> gun = GunIn(hand);
    camera.held = {rig->object};
    for (const Ref<VRInteractor>& one : {rig->RightHand, rig->LeftHand})
        if (one->heldItem && one->heldItem->item)
            camera.held.push_back(one->heldItem->item->Root());
    // Fingers close around handles.
    const bool mayStick = !GunHandles::HeldBy(hand);
    const std::vector<Ref<Collider>> near =
        physics->InCapsule(camera.transform.PointToWorld(Elbow),
                           gun ? gun->Muzzle() : hand.transform.Position(), Room, LayersForRays);
    camera.heldNearness =
        mayStick && std::ranges::any_of(near, [&](const Ref<Collider>& one) { return IsInTheWay(*one); })
            ? Nearest
            : 1;
}

void FlatHands::PlaceRightHand() {
    const VRInteractor& hand = *rig->RightHand;
    const Ref<SceneObject> item = hand.heldItem ? hand.heldItem->item : nullptr;
    if (std::exchange(drawn, item) != item && item)
        raised = 0;
    // A gun that followed the mouse across a menu would swing through the whole view.
    // Behind the crosshair it stays, whatever that comes across.
    const bool isInMenu = controller->hasUIinFront || (controller->IsMouseFree() && controller->handsRest) ||
                          ((controller->IsMouseFree() || controller->hasPanelAhead) && rig->hoveringUI);
    // The loading screen stands behind the hands.
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    const bool isUp = (item || hand.vrInput->ActionPressed("TELEPORT")) && !rig->IsDead() && !isInMenu &&
                      !(loading && loading->IsVisible());
    raised = Clamp01(raised + (isUp ? 1.0f : -1.0f) * Game::Current()->clock.RealFrameTime() / drawSeconds);
    sighted += ((hand.vrInput->PadPressed() ? 1 : 0) - sighted) * EaseShare(16);
    aside += ((controller->hasPanelAhead ? 1 : 0) - aside) * EaseShare(8);

    const float phase = walked * std::numbers::pi_v<float>;
    const Vector3 bob = Sway.Scaled({std::sin(phase), std::cos(2 * phase), 0}) * stride;
    const float up = 1 - (1 - raised) * (1 - raised);
    const Ref<VRGunHandler> gun = GunIn(hand);
    const Vector3 ready =
        Blend((gun && IsLongGun(*gun) ? shoulderedPlace : readyPlace) + asideShift * aside + bob + lag,
              sightedPlace, sighted);

    // Hands that hang don't go up and down with the head.
    const Transform& eyes = rig->centerEyeAnchor->transform;
    const Vector3 place =
        Blend(eyes.Position() + rig->transform.DirectionToWorld(loweredPlace), eyes.PointToWorld(ready), up);
    const Camera::Ray ray = controller->AimRay();
    const Vector3 target = ray.origin + ray.direction.Normalized() / std::max(nearness, 1 / FarthestAim);
    Quaternion aim = Quaternion::Look(target - place, eyes.Up());
    // The barrel lies above the grip.
    if (gun)
        aim = Quaternion::Look(target - (place + aim.Up() * gun->shootOrigin.y), eyes.Up());
    // The arc starts off in the way that is looked, however slowly the hand comes up.
    const float aimed = item ? up : isUp ? 1 : 0;
    hand.transform.SetPlace(
        place, Slerp(rig->transform.Rotation() * Quaternion::Euler(item ? LoweredPitch : HangingPitch, 0, 0),
                     aim, aimed));
    if (const Ref<HandMoves> moves = hand.heldItem ? hand.heldItem->object.Get<HandMoves>() : nullptr) {
        const HandMoves::Pose pose = moves->Now();
        hand.transform.SetPlace(hand.transform.PointToWorld(pose.shift),
                                hand.transform.Rotation() * Quaternion::Euler(pose.turn));
    }
    if (hand.heldItem)
        hand.heldItem->KeepUp();
}

void FlatHands::PlaceLeftHand() {
    VRInteractor& hand = *rig->LeftHand;
    const Transform& eyes = rig->centerEyeAnchor->transform;
    const bool glides = rig->isJumping && input->Get("Jump").isHeld;
    const bool acts = (hand.heldItem && !hand.heldItem->IsSecondGrip()) || hand.vrInput->TriggerPressed();
    const Ref<VRGunHandler> gun = GunIn(*rig->RightHand);
    const Ref<VRSecondHeld> grip = gun && !acts && !glides ? gun->secondHeld : nullptr;
    hand.object.Get<HandController>()->Steady(grip ? grip->leftHandIKPoseName : "");
    if (grip)
        return Steady(*gun, *grip);
    if (hand.heldItem && hand.heldItem->IsSecondGrip())
        hand.Drop();
    if (glides)
        return hand.transform.SetPlace(
            rig->rightHandAnchor->transform.Position() - rig->transform.Right() * WingSpan, eyes.Rotation());

    leftRaised += ((acts ? 1 : 0) - leftRaised) * EaseShare(25);
    // The body draws back from who looks down at it, and its arm would stretch after the hand.
    constexpr Vector3 Beside{0, 0, -0.2f};
    const Vector3 hanging =
        eyes.Position() + rig->transform.DirectionToWorld(OnTheLeft(loweredPlace) + Beside);
    hand.transform.SetPlace(Blend(hanging, eyes.PointToWorld(OnTheLeft(readyPlace)), leftRaised),
                            acts ? eyes.Rotation() * (hand.heldItem || rig->isOnVehicle
                                                          ? Quaternion::Identity
                                                          : Quaternion::Look(Vector3::Up, Vector3::Right))
                                 : rig->transform.Rotation() * Quaternion::Euler(HangingPitch, 0, 0));
}

void FlatHands::Steady(const VRGunHandler& gun, VRSecondHeld& grip) const {
    VRInteractor& hand = *rig->LeftHand;
    const bool takesHold = gun.bothHandsRequired || rig->RightHand->vrInput->PadPressed();
    if (takesHold && !hand.heldItem) {
        hand.Hover(grip);
        hand.TryPickup();
    } else if (!takesHold) {
        hand.Drop();
    }
    // A hand that has hold of the gun leads it, and one that only rests on it goes along.
    const Transform& leader = hand.heldItem ? rig->RightHand->transform : gun.item->transform;
    hand.transform.SetPlace(leader.PointToWorld(grip.GripPoint()), leader.Rotation());
}

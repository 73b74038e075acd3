// How a `VRInteractableItem` comes into a hand, follows it and leaves it.

#include <algorithm>
#include <limits>

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SpringJoint.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRUtils.h"

namespace {

/// The follow force with which a pull begins, and the seconds that it may take for each metre.
constexpr float WeakestPull = 0.05f;
// A pull over 2 m ends after 0.5 seconds at the latest; then the full follow force applies.
constexpr float PullTimePerMetre = 0.25f;
/// What was let go of without any spin can still tumble so fast, in radians a second.
constexpr float LeastTumble = 7;

}  // namespace

// A hand that isn't ready changes nothing and gets false. Otherwise the item is measured against
// the hand, hung on a spring or pulled in, and the event is raised, perhaps while the pull still
// runs.
bool VRInteractableItem::Pickup(Ref<VRInteractor> hand) {
    if (!hand->CanGrabObjects() || !hand->IkInitialized())
        return false;
    // This has to be set before HandPlace and PickingUp, which both work with the holder.
    heldBy = hand;
    if (canBeHeld && item) {
        const Transform& anchor = hand->getControllerAnchorOffset()->transform;
        const Vector3 place = item->transform.Position();
        const bool isNear =
            overwriteInteractionDistance || Distance(anchor.Position(), place) < getInteractionDistance();
        if (getHoldType() == HoldType::PICKUP_POSITION) {
            // The place is saved as seen from the hand's anchor. From afar the offset is zero, but
            // the rotation is still the one it had.
            heldPosition = isNear ? anchor.PointToLocal(place) : Vector3::Zero;
            heldRotation = anchor.Rotation().Inverse() * item->transform.Rotation();
        }
        if (getHoldType() == HoldType::SPRING_JOINT) {
            HangOn(*hand);
        } else {
            // The parent comes first, because HandPlace measures the hand in the parent's space.
            // An earlier pull is stopped so that two don't set the follow force at once.
            item->SetParent(hand->GetVRRigRoot());
            followed = HandPlace();
            pull.Stop();
            pull = Start(PickingUp(hand));
            HeldFreezeItem(*item);
        }
        PassThroughPlayer();
        if (!isNear && SoundManager::instance)
            SoundManager::instance->PlayForcePull();
        PlaySound(isNear ? pickupSound : forceGrabSound);
    } else {
        // What isn't carried has no pull to wait for; PickingUp makes this call only after its
        // pull.
        CheckIK(true, hand);
    }
    // This comes after `isNear` was worked out from the old value. Only the item's own distance is
    // reset, not the shared one.
    interactionDistance = originalInteractionDistance;
    pickupEvent.Raise();
    return true;
}

void VRInteractableItem::PassThroughPlayer() const {
    const std::vector<Ref<Collider>> body = AskRig::BodyColliders();
    // The flags choose solid colliders only; triggers still notice the player's body.
    for (const Ref<Collider>& own : GetCollidersOf(*item, false, false, true))
        for (const Ref<Collider>& part : body)
            own->Ignore(*part);
}

// The hand is taken by value, since the routine goes on after Pickup has returned.
Routine VRInteractableItem::PickingUp(Ref<VRInteractor> hand) {
    // Nothing pulls it in a pause, so then it is in the hand at once.
    const bool isPulled = Game::Current()->clock.scale > 0;
    if (!isPulled)
        item->transform.SetPlace(GetControllerPosition(hand), GetControllerRotation(hand));
    const auto gap = [&] { return Distance(GetControllerPosition(hand), item->transform.Position()); };
    // At least 0.1 m avoids a division by zero below and leaves even the nearest grab 0.025
    // seconds.
    const float first = std::max(gap(), 0.1f);
    // Meanwhile Step doesn't check the break distance, which a pull from afar would exceed, and
    // KeepUp stays out.
    isPickingUp = true;
    currentFollowForce = WeakestPull;
    for (float time = FrameTime(); isPulled && currentFollowForce < 0.99f && time <= first * PullTimePerMetre;
         time += FrameTime()) {
        // From afar it sets off slowly, so that the eye can follow.
        const float done = 1 - gap() / first;
        // From 2 m away with a follow force of 1: at a gap of 1.6 m `done` is 0.2 and the share
        // 0.04, raised to 0.05. At 1.2 m `done` is 0.4 and counts in full.
        const float share = done < 0.3f && first > 1 ? 0.2f * done : done;
        currentFollowForce = getFollowForce() * std::max(share, WeakestPull);
        co_await NextFrame();
        // During the wait the hand may have vanished or the item may have changed hands; then
        // CheckIK is left out below.
        if (!hand || heldBy != hand)
            break;
    }
    isPickingUp = false;
    currentFollowForce = getFollowForce();
    if (hand && heldBy == hand)
        CheckIK(true, hand);
}

// What hangs on a spring is moved by its joint, so Step and KeepUp leave it alone.
bool VRInteractableItem::IsCarried() const {
    return item && heldBy && !interactionDisabled && getHoldType() != HoldType::SPRING_JOINT;
}

void VRInteractableItem::Step() {
    if (!IsCarried())
        return;
    const Vector3 handPoint = heldBy->getControllerAnchorOffset()->transform.Position();
    // This comes before the test of `canBeHeld`, so a hand also slips off things that can't be
    // carried. After Drop the holder may be gone, hence the return.
    if (getUseBreakDistance() && !isPickingUp &&
        Distance(handPoint, GetWorldHeldPosition(heldBy)) > getBreakDistance())
        return heldBy->Drop();
    if (!canBeHeld)
        return;
    // KeepUp then adds only what the hand has moved since this step.
    followed = HandPlace();
    if (const Ref<RigidBody> body = selfBody())
        Steer(*body);
    else
        item->transform.SetPlace(GetControllerPosition(heldBy), GetControllerRotation(heldBy));
}

void VRInteractableItem::Steer(RigidBody& body) {
    // A negative force means that none has been set yet.
    if (currentFollowForce < 0)
        currentFollowForce = getFollowForce();
    const float step = FrameTime();
    // Turning has a force of its own only if it differs from the item's `followForce`; otherwise a
    // weak pull also turns it weakly.
    const float turning = followRotationForce != followForce ? followRotationForce : currentFollowForce;
    const Vector3 spin = VRUtils::TurnOf(GetHeldRotationDelta()) * (turning * step * 100);
    // This speed covers the wanted share of the gap in one step: 0.1 m at a force of 0.5 and a
    // step of 0.02 seconds gives 2.5 m/s, so 0.05 m. In a jump the whole gap is closed, so that
    // the item isn't left behind.
    const Vector3 pace = GetHeldPositionDelta() * ((AskRig::IsJumping() ? 1 : currentFollowForce) / step);
    // A body turns about its centre of mass, which would swing the grip out of the hand.
    const Vector3 velocity = pace + Cross(spin, body.CentreOfMass() - item->transform.Position());
    // A limit would cut the spin short; Throw sets one again.
    body.maxTurnSpeed = std::numeric_limits<float>::max();
    // A step of no length would make the speed infinite or undefined, and the body then gets zero
    // instead.
    body.SetTurnVelocity(spin.IsFinite() ? spin : Vector3::Zero);
    body.SetVelocity(velocity.IsFinite() ? velocity : Vector3::Zero);
}

// In the parent's space, a move of the whole rig doesn't count as a move of the hand.
VRInteractableItem::Place VRInteractableItem::HandPlace() const {
    const Transform& anchor = heldBy->getControllerAnchorOffset()->transform;
    const Ref<SceneObject> parent = item->Parent();
    if (!parent)
        return {anchor.Position(), anchor.Rotation()};
    return {parent->transform.PointToLocal(anchor.Position()),
            parent->transform.Rotation().Inverse() * anchor.Rotation()};
}

// Carries the item along with the hand between steps, without going through the physics. A pull is
// left out, as the item should still lag behind then.
void VRInteractableItem::KeepUp() {
    if (!IsCarried() || !canBeHeld || isPickingUp)
        return;
    const Place now = HandPlace();
    const Place before = std::exchange(followed, now);
    if (IsNear(now.position, before.position) && now.rotation == before.rotation)
        return;
    const Quaternion turn = now.rotation * before.rotation.Inverse();
    Transform& moved = item->transform;
    // The item turns about the hand's old place and moves on to the new one. If the hand goes from
    // (0, 1, 0) to (0.1, 1, 0) without turning, an item at (0, 1, 0.2) comes to (0.1, 1, 0.2).
    // Normalizing keeps rounding errors from adding up.
    moved.SetLocalPlace(now.position + turn * (moved.LocalPosition() - before.position),
                        (turn * moved.LocalRotation()).Normalized(), moved.LocalScale());
}

void VRInteractableItem::Drop(bool addControllerVelocity, Ref<VRInteractor> hand) {
    pull.Stop();
    // A stopped pull doesn't reach its own last lines, so the flag and the force are reset here.
    if (std::exchange(isPickingUp, false))
        currentFollowForce = getFollowForce();
    Unhang(hand);
    if (canBeHeld && item) {
        item->SetParent(nullptr);
        if (getHoldType() != HoldType::SPRING_JOINT) {
            // Throw needs the body that this puts back, so it has to come after.
            UnFreezeItem(*item);
            if (hand && addControllerVelocity)
                Throw(*hand);
        }
        PlaySound(dropSound);
    }
    CheckIK(false, hand);
    dropEvent.Raise();
    // The holder stays set until the event is over. If other hands still have springs, the latest
    // of them becomes the holder.
    heldBy = springs.empty() ? nullptr : springs.back().hand;
}

void VRInteractableItem::Throw(VRInteractor& hand) const {
    const Ref<RigidBody> body = selfBody();
    if (!body)
        return;
    const Vector3 velocity = hand.Velocity(), spin = hand.AngularVelocity();
    // With a boost of 2, a hand at 1.5 m/s throws at 3, but one at 0.8 lets go at 0.8. The spin
    // isn't boosted.
    body->SetVelocity(velocity.Length() > 1 ? velocity * getThrowBoost() : velocity);
    body->SetTurnVelocity(spin);
    // The limit is never below the hand's own spin, which would otherwise be cut.
    body->maxTurnSpeed = std::max(spin.Length(), LeastTumble);
}

void VRInteractableItem::HangOn(VRInteractor& hand) {
    SceneObject& anchor = *hand.getControllerAnchorOffset();
    // A joint needs a body at its other end. It is kinematic and without gravity, so the item's
    // weight can't drag the hand's anchor away.
    const Ref<RigidBody> peg = anchor.Get<RigidBody>() ? anchor.Get<RigidBody>() : anchor.Add<RigidBody>();
    peg->SetKinematic(true);
    peg->useGravity = false;

    const Ref<SpringJoint> joint = item->Add<SpringJoint>();
    joint->other = peg;
    // The item hangs from the point where the hand was when it grabbed, not from its centre.
    joint->anchor = item->transform.PointToLocal(anchor.transform.Position());
    joint->hasOtherAnchor = true;
    joint->spring = getFollowForce() * 100;
    joint->damper = 100;
    springs.push_back({hand, joint});
}

void VRInteractableItem::Unhang(Ref<VRInteractor> hand) {
    const auto spring = std::ranges::find(springs, hand, &Spring::hand);
    // Other hold types have no spring for the hand, so Drop can call this for all of them.
    if (spring == springs.end())
        return;
    if (spring->joint)
        spring->joint->Destroy();
    if (const Ref<RigidBody> peg = hand ? hand->getControllerAnchorOffset()->Get<RigidBody>() : nullptr)
        peg->Destroy();
    springs.erase(spring);
}

// ---- Where it is held

Vector3 VRInteractableItem::GetLocalHeldPosition(Ref<VRInteractor> hand) {
    return linkedLeftAndRightHeldPositions || hand->IsLeftHand() ? heldPosition : heldPositionRightHand;
}

Quaternion VRInteractableItem::GetLocalHeldRotation(Ref<VRInteractor> hand) {
    return linkedLeftAndRightHeldPositions || hand->IsLeftHand() ? heldRotation : heldRotationRightHand;
}

Vector3 VRInteractableItem::GetControllerPosition(Ref<VRInteractor> hand) {
    return hand->getControllerAnchorOffset()->transform.PointToWorld(GetLocalHeldPosition(hand));
}

Quaternion VRInteractableItem::GetControllerRotation(Ref<VRInteractor> hand) {
    // While the item is held, its holder counts for the rotation, whichever hand is passed.
    const Ref<VRInteractor> holder = heldBy ? heldBy : hand;
    return holder->getControllerAnchorOffset()->transform.Rotation() * GetLocalHeldRotation(holder);
}

Vector3 VRInteractableItem::GetWorldHeldPosition(Ref<VRInteractor> hand) {
    if (!item)
        return Vector3::Zero;
    const Transform& body = item->transform;
    if (getHoldType() != HoldType::FIXED_POSITION)
        return body.Position();
    // This undoes the held offset, so for an item exactly in place it gives the hand's anchor and
    // a break distance of 0. Without rotation, an item at (0, 0, 1.1) with a held position of (0,
    // 0, 0.1) has its grip at (0, 0, 1).
    return body.Position() -
           body.Rotation() * (GetLocalHeldRotation(hand).Inverse() * GetLocalHeldPosition(hand));
}

Vector3 VRInteractableItem::GetHeldPositionDelta() {
    // There has to be a holder and an item; Step makes sure of both before it steers.
    return GetControllerPosition(heldBy) - item->transform.Position();
}

Quaternion VRInteractableItem::GetHeldRotationDelta() {
    // Multiplied in this order it is a turn in world space, as the body's turn velocity needs.
    return GetControllerRotation(heldBy) * item->transform.Rotation().Inverse();
}

Vector3 VRInteractableItem::GetLocalControllerPositionToParentTransform(Ref<VRInteractor> hand,
                                                                        VRInteractableItem& item,
                                                                        const Transform& parent) {
    // `item` is the parameter here, which hides the member of that name.
    return parent.PointToLocal(item.GetControllerPosition(hand));
}

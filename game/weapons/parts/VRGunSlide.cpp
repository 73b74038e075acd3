/*
 * Moves a gun's slide or bolt along its `stops`, with `travel` running from 0 at home to 1 fully
 * back. While a hand holds it, Step follows the hand and works the gun at the far end; otherwise
 * Step plays the motion that Swing or Release has set. MoveTo alone writes `travel` and the pose
 * together. `isPulled` marks a slide that is back, and `isShowing` a swing that is only for the
 * eye.
 */
#include "game/weapons/parts/VRGunSlide.h"

#include "engine/maths/Numbers.h"
#include "game/interaction/VRUtils.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

/// A hand is never exact: so much of the way counts as being at its end.
constexpr float SlidePlay = 0.15f;
constexpr int PulledPulse = 30;

}  // namespace

void VRGunSlide::Stop::Describe(ClassOf<Stop>& it) {
    it.Field("shift", &Stop::shift);
    it.Field("turn", &Stop::turn);
}

void VRGunSlide::Describe(ClassOf<VRGunSlide>& it) {
    it.Inherits<VRSecondHeld>();
    it.Field("stops", &VRGunSlide::stops);
    it.Field("useAsSecondHeld", &VRGunSlide::useAsSecondHeld);
    it.Field("animateSlide", &VRGunSlide::animateSlide);
    it.Field("slideAnimationTime", &VRGunSlide::slideAnimationTime);
    it.Field("rackTime", &VRGunSlide::rackTime);
    it.Field("slideSpring", &VRGunSlide::slideSpring);
    it.Field("lockSlideBack", &VRGunSlide::lockSlideBack);
    it.Field("onlyLockSlideWithMag", &VRGunSlide::onlyLockSlideWithMag);
}

void VRGunSlide::OnCreated() {
    VRSecondHeld::OnCreated();
    defaultPosition = transform.LocalPosition();
    defaultRotation = transform.LocalRotation();
}

bool VRGunSlide::readyToFire() const {
    // A slide that moves only for show doesn't hold up the next shot.
    return isShowing || travel < SlidePlay;
}

bool VRGunSlide::IsLocked() const {
    return lockSlideBack && gunHandler->weaponIsMine && !gunHandler->hasBullet &&
           (!onlyLockSlideWithMag || gunHandler->magazine);
}

void VRGunSlide::Shoot(bool hasBullet) {
    // After the last round it swings only if it can lock back.
    if (animateSlide && (hasBullet || lockSlideBack))
        Swing(slideAnimationTime);
}

void VRGunSlide::Rack() {
    Swing(rackTime);
}

void VRGunSlide::Swing(float seconds) {
    if (heldBy)
        return;
    motion = Motion::Back;
    swingTime = seconds;
    isShowing = true;
    isPulled = false;
}

// Only a slide that is away from home raises SlideReleased; one at rest there just loses its mark.
void VRGunSlide::Release() {
    isPulled = false;
    if (travel == 0)
        return;
    motion = Motion::Home;
    swingTime = slideAnimationTime;
    gunHandler->SlideReleased.Raise();
}

void VRGunSlide::DrawTo(float share) {
    motion = Motion::Rest;
    MoveTo(Clamp01(share));
}

bool VRGunSlide::Pickup(Ref<VRInteractor> hand) {
    if (!VRSecondHeld::Pickup(hand))
        return false;
    // Taking off the present shift makes the hand's first wanted place equal to where the slide
    // is, so it doesn't jump when grabbed half-way.
    handAtHome = HandPlace() - PlaceAt(travel).shift;
    motion = Motion::Rest;
    // One that was locked back has to feed the chamber without going forward first.
    isShowing = isPulled = false;
    return true;
}

void VRGunSlide::Drop(bool addControllerVelocity, Ref<VRInteractor> hand) {
    // It stays where it is left if it is locked back, or if it has no spring and the chamber is
    // empty.
    const bool stays = (isPulled && IsLocked()) || (!slideSpring && !gunHandler->hasBullet);
    if (!stays && travel > 0) {
        gunHandler->PlaySound(gunHandler->slideRelease);
        Release();
    }
    VRSecondHeld::Drop(addControllerVelocity, hand);
}

void VRGunSlide::Step() {
    if (heldBy)
        return FollowHand();
    if (motion == Motion::Rest)
        return;
    // The 2 gives each way half of `swingTime`: at 0.1 seconds and frames of 0.01, a step is 0.2,
    // so five frames back and five home. The lower bound prevents a division by zero, and a swing
    // time of 0 takes one frame each way.
    const float step = 2 * FrameTime() / std::max(swingTime, FrameTime());
    MoveTo(Clamp01(travel + (motion == Motion::Back ? step : -step)));
    if (motion == Motion::Back && travel == 1) {
        // The lock is looked at only at the far end, so a slide that needn't lock turns for home
        // at once.
        isPulled = IsLocked();
        motion = isPulled ? Motion::Rest : Motion::Home;
    } else if (travel == 0) {
        motion = Motion::Rest;
    }
    isShowing = isShowing && motion != Motion::Rest;
}

void VRGunSlide::FollowHand() {
    // Only the leg that it is on and the next ones count, so a bolt can't be pulled before it is lifted.
    const int legs = int(stops.size());
    const Vector3 wanted = HandPlace() - handAtHome;
    float nearest = std::numeric_limits<float>::max(), share = travel;
    for (int leg = 0; leg < legs; ++leg) {
        // With two legs, the first counts up to a travel of 0.575 and the second from 0.425, so
        // near the corner the hand can pass from one to the other.
        if (std::abs(travel * float(legs) - (float(leg) + 0.5f)) > 0.5f + SlidePlay)
            continue;
        const Vector3 start = StopAt(leg).shift, end = StopAt(leg + 1).shift;
        const Vector3 foot = VRUtils::ClosestPointOnLine(start, end, wanted);
        if (Distance(foot, wanted) < nearest) {
            nearest = Distance(foot, wanted);
            share = (float(leg) + VRUtils::TPositionBetweenPoints(start, end, foot)) / float(legs);
        }
    }
    MoveTo(share);

    // The mark is set above 0.85 and cleared below 0.5, so a hand trembling at the end works the
    // gun once and not again and again.
    if (travel < 0.5f) {
        if (std::exchange(isPulled, false))
            gunHandler->PlaySound(gunHandler->slideRelease);
    } else if (travel > 1 - SlidePlay && !std::exchange(isPulled, true)) {
        gunHandler->PlaySound(gunHandler->slidePulled);
        heldBy->TriggerHapticPulse(PulledPulse);
        // With `onlyLockSlideWithMag`, pulling a gun that has neither magazine nor round gives the
        // sound and the pulse only.
        if (!onlyLockSlideWithMag || gunHandler->magazine || gunHandler->hasBullet)
            gunHandler->SlidePulled();
    }
}

Vector3 VRGunSlide::HandPlace() const {
    // Seen from the hand that holds the gun, so that the gun's kick doesn't work the slide.
    const Ref<VRInteractor> main = gunHandler->heldBy;
    const Transform& weapon = gunHandler->item->transform;
    const Vector3 from = main ? main->getControllerAnchorOffset()->transform.Position() : weapon.Position();
    return weapon.VectorToLocal(heldBy->getControllerAnchorOffset()->transform.Position() - from);
}

VRGunSlide::Stop VRGunSlide::PlaceAt(float share) const {
    if (stops.empty())
        return {};
    const float along = share * float(stops.size());
    // At a share of 1 with two stops, `along` is 2; the leg is held at 1, and the blend of 1 gives
    // the last stop.
    const int leg = std::min(int(along), int(stops.size()) - 1);
    const Stop start = StopAt(leg), end = StopAt(leg + 1);
    return {Blend(start.shift, end.shift, along - float(leg)),
            Blend(start.turn, end.turn, along - float(leg))};
}

void VRGunSlide::MoveTo(float share) {
    travel = share;
    const Stop place = PlaceAt(share);
    transform.SetLocalPosition(defaultPosition + place.shift);
    transform.SetLocalRotation(defaultRotation * Quaternion::Euler(place.turn));
}

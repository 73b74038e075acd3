#include "game/player/avatar/LocomotionAvatarController.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/animation/TrackedBody.h"
#include "engine/maths/Numbers.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

// In metres a second. A gait is kept a little longer than it takes to begin it.
constexpr float WalksFrom = 0.8f, RunsFrom = 2.8f, KeptDownTo = 0.8f;
/// Anything faster is a teleport.
constexpr float FastestLegs = 20;
/// Beyond this many times its own pace a clip would look frantic, and feet slide instead.
constexpr float QuickestPace = 1.7f;
/// A clip is kept while the way is within so many degrees of its own.
constexpr float WidestLegTurn = 55;
// As rates a second.
constexpr float LazyTurn = 0.7f, BriskTurn = 12, GaitEasing = 10, DriveEasing = 8, FallEasing = 25;
/// A mouse holds no head still, which so bobs with its body.
constexpr float BobbingHeadWeight = 0.2f;
/// How much at ease the untracked parts of a body are below a head that is tracked.
constexpr float EaseOfTracked = 0.6f;
/// How soon the knees straighten again, as a rate a second, and how far they give at most, in metres.
constexpr float KneeSpring = 11, MostDip = 0.24f;
/// How far a blow leans the body, in metres a second squared, how far its knees give, in metres a second, and
/// how soon it is over, as a rate a second.
constexpr float Blow = 5, BlowToKnees = 1.2f, Recovery = 6;

float ShareAt(float rate, float seconds) {
    return 1 - std::exp(-rate * seconds);
}

/// The player's own body hangs on its rig, and not on its character.
Ref<ZelvorCharacter> WearerOf(const SceneObject& body) {
    const Ref<ZelvorPlayerController> rig = body.GetAbove<ZelvorPlayerController>();
    return rig ? rig->myCharacter : body.GetAbove<ZelvorCharacter>();
}

}  // namespace

void LocomotionAvatarController::Describe(ClassOf<LocomotionAvatarController>& it) {
    it.Field("Ik", &LocomotionAvatarController::Ik);
    it.Field("anim", &LocomotionAvatarController::anim);
    it.Field("walkSpeed", &LocomotionAvatarController::walkSpeed);
    it.Field("runSpeed", &LocomotionAvatarController::runSpeed);
    it.Field("isFps", &LocomotionAvatarController::isFps);
}

Vector3 LocomotionAvatarController::Momentum() const {
    return velocity - Vector3::Up * fall;
}

void LocomotionAvatarController::TeleportCompleted() {
    isSettled = false;
    Ik->Reset();
}

void LocomotionAvatarController::ResetAvatar() {
    TeleportCompleted();
    velocity = drive = jolt = {};
    fall = dip = dipSpeed = 0;
}

void LocomotionAvatarController::Flinch(Vector3 way) {
    jolt = way * Blow;
    dipSpeed = std::max(dipSpeed, BlowToKnees);
}

void LocomotionAvatarController::OnFirstFrame() {
    Delay(5, &LocomotionAvatarController::EnableIKLOD);
}

void LocomotionAvatarController::OnFrame() {
    if (!Ik->head || FrameTime() <= 0)
        return;
    Measure();
    const bool wasInTheAir = gait == Fly;
    ChooseGait();
    GiveAtTheKnees(wasInTheAir && gait != Fly);
    StretchInTheAir();
    ChooseDetail();
    const float stepping = gait == Stand ? 1 : 0;
    Ik->stepping += std::clamp(stepping - Ik->stepping, -5 * FrameTime(), 5 * FrameTime());
    Ik->headWeight = isFps ? BobbingHeadWeight : 1;
    jolt *= 1 - ShareAt(Recovery, FrameTime());
    Ik->drive = jolt + (isFps || gait != Stand ? drive : Vector3{});
    Ik->turnPace = isFps || gait != Stand ? BriskTurn : LazyTurn;
    Ik->nodsOnTheSpot = isFps;
    Ik->ease = isFps ? 1 : EaseOfTracked;
}

void LocomotionAvatarController::Measure() {
    const Vector3 place = Ik->head->transform.Position();
    const Vector3 way = (place - std::exchange(lastPlace, place)) / FrameTime();
    Vector3 now = way.Flat();
    if (!std::exchange(isSettled, true) || !(way.Length() < FastestLegs))
        return;
    fall += (-way.y - fall) * ShareAt(FallEasing, FrameTime());
    const Ref<ZelvorCharacter> wearer = WearerOf(object);
    if (wearer && wearer->isInVehicle)
        now = {};
    const Vector3 before = std::exchange(velocity, Blend(velocity, now, ShareAt(GaitEasing, FrameTime())));
    drive = Blend(drive, (velocity - before) / FrameTime(), ShareAt(DriveEasing, FrameTime()));
}

void LocomotionAvatarController::GiveAtTheKnees(bool hasLanded) {
    if (hasLanded)
        dipSpeed = std::max(fall, 0.0f);
    // Solved, not stepped: in long frames that would overshoot more and more.
    const float push = dipSpeed + KneeSpring * dip, rest = 1 - ShareAt(KneeSpring, FrameTime());
    dipSpeed = (dipSpeed - KneeSpring * push * FrameTime()) * rest;
    dip = std::clamp((dip + push * FrameTime()) * rest, 0.0f, MostDip);
    Ik->dip = dip;
}

void LocomotionAvatarController::StretchInTheAir() {
    // In metres a second.
    constexpr float Hovering = 0.8f, Falling = 3;
    constexpr float Most = 0.85f, Easing = 14;
    // Legs side by side would hang like a doll's.
    constexpr float StandingStride = 0.08f, RunningStride = 0.3f;
    const float goal = gait == Fly ? Most * Clamp01((std::abs(fall) - Hovering) / (Falling - Hovering)) : 0;
    Ik->legStretch = Blend(Ik->legStretch, goal, ShareAt(Easing, FrameTime()));
    Ik->stretchedStride = Blend(StandingStride, RunningStride, Clamp01(velocity.Length() / runSpeed));
}

void LocomotionAvatarController::ChooseGait() {
    const float speed = velocity.Length();
    const auto reaches = [&](Gait next, float from) {
        return speed > from * (gait >= next ? KeptDownTo : 1);
    };
    gait = IsInTheAir() ? Fly : reaches(Run, RunsFrom) ? Run : reaches(Walk, WalksFrom) ? Walk : Stand;

    const Vector3 way = Ik->Facing().Inverse() * velocity;
    const float degrees = std::atan2(way.x, way.z) * ToDegrees;
    const auto beside = [&] { return ::Repeat(degrees - 90.0f * float(direction) + 180, 360) - 180; };
    // Between two clips it is rather those that go forward and back.
    if (const float off = std::abs(degrees);
        std::abs(beside()) > (direction % 2 ? 90 - WidestLegTurn + 5 : WidestLegTurn))
        direction = off <= WidestLegTurn ? 0 : off >= 180 - WidestLegTurn ? 2 : degrees > 0 ? 1 : 3;
    const bool walks = gait >= Walk;
    Ik->legTurn = Blend(Ik->legTurn, walks ? beside() : 0, ShareAt(GaitEasing, FrameTime()));

    // As the turned legs have it.
    const Vector3 pace = Quaternion::Euler(0, 90.0f * float(direction), 0).Forward() * (walks ? speed : 0);
    anim->Set("SpeedX", pace.x);
    anim->Set("SpeedY", pace.z);
    anim->Set("Gait", gait + (walks ? direction : 0));
    const float quickness = speed / ((gait == Run ? runSpeed : walkSpeed) * Ik->StrideShare());
    anim->Set("Pace", std::min(quickness, QuickestPace));
}

bool LocomotionAvatarController::IsInTheAir() const {
    constexpr float Knee = 0.5f;
    const Ref<ZelvorCharacter> wearer = WearerOf(object);
    if (wearer && (wearer->jumping || wearer->isInVehicle))
        return !wearer->isInVehicle;
    const Vector3 feet = Ik->head->transform.Position().Flat() + Vector3::Up * transform.Position().y;
    // One who stands at an edge may have nothing below its head, but something below its feet.
    return !Ik->ground->Below(feet + Vector3::Up * Knee, 2 * Knee) &&
           !Ik->ground->Below(feet - Ik->Facing().Forward() * 0.3f + Vector3::Up * Knee, 2 * Knee);
}

void LocomotionAvatarController::ChooseDetail() const {
    const bool isSpared =
        IkLodEnabled && !object.Get<Drawn>()->IsSeen() && !object.GetAbove<ZelvorPlayerController>();
    Ik->detail = isSpared ? 2 : 0;
}

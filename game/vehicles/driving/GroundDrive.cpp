/*
 * Turns and moves a vehicle by its driver's sticks, then checks against AroundHull whether its
 * corners or posts forbid the result, and if so puts it back and tries to slip aside. Go is the
 * one way over the ground; Shift wraps it for small corrections that may be undone. StandOffWalls
 * pushes the corners out of walls afterwards and leaves in depth how far they were in, which
 * limits the next frame's turn and move. Pace and lean come from how the transform has moved, not
 * from the sticks, so they also work for peers who don't drive.
 */
#include "game/vehicles/driving/GroundDrive.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"
#include "engine/paths/Agent.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/driving/OtherHulls.h"
#include "game/vehicles/driving/Sticks.h"

namespace {

// Empty until ChooseSmoothTurn is called. From then on its value overrides the settings, false as
// well as true.
PerGame<std::optional<bool>> chosenSmoothTurn;
/// Slower than this, in metres a second, it stands.
constexpr float Creeping = 0.3f;

}  // namespace

void GroundDrive::Describe(ClassOf<GroundDrive>& it) {
    it.Field("speed", &GroundDrive::speed);
    it.Field("rotationSpeed", &GroundDrive::rotationSpeed);
    it.Field("snapAngle", &GroundDrive::snapAngle);
    it.Field("halfLength", &GroundDrive::halfLength);
    it.Field("halfWidth", &GroundDrive::halfWidth);
    it.Field("moveInAllDirections", &GroundDrive::moveInAllDirections);
    it.Field("byMainHand", &GroundDrive::byMainHand);
    it.Field("anim", &GroundDrive::anim);
    it.Field("hull", &GroundDrive::hull);
    it.Field("engine", &GroundDrive::engine);
}

void GroundDrive::ChooseSmoothTurn(bool smooth) {
    *chosenSmoothTurn = smooth;
}

bool GroundDrive::IsTurnSmooth() {
    const AppSettings& settings = *AppSettings::instance;
    return chosenSmoothTurn->value_or(settings.FPSMode || settings.turnMode == AppSettings::TurnMode::Smooth);
}

void GroundDrive::OnFirstFrame() {
    seats = object.Get<VehicleSeats>();
    // Without these, the first ShowPace would measure a way and a turn from the zero vector.
    lastPosition = transform.Position();
    lastForward = transform.Forward();
}

void GroundDrive::OnFrame() {
    // A step of a turn takes no time, and would be taken in a pause too.
    if (FrameTime() <= 0)
        return;
    const bool isDriven = seats->IsDrivenHere() && IsMine();
    if (isDriven) {
        const Sticks sticks = Sticks::Of(*seats->handles, byMainHand);
        Turn(sticks.turn.x);
        Move(sticks.move);
        StandOffWalls();
        barredWay.Follow(transform, PushedWay(Sticks::Push(sticks.move.y)), halfLength);
    }
    if (IsMine() && halfWidth > 0)
        LeaveOthers(isDriven);
    ShowPace();
    if (hull)
        LieOnGround();
}

Vector3 GroundDrive::PushedWay(float ahead) const {
    // With the stick at rest and a turn to the right barred, this points halfway between ahead and
    // right. With neither it is zero, which tells BarredWay that nobody pushes.
    if (ahead != 0 || barredTurn == 0)
        return transform.Forward() * ahead;
    // The nose swings to that side.
    return (transform.Forward() + transform.Right() * std::copysign(1.0f, barredTurn)).Normalized();
}

void GroundDrive::Turn(float lean) {
    const float side = Sticks::Push(lean);
    steps.Follow(lean, FrameTime());
    // A step that had no room stays due for as long as the stick asks for it, and the next one waits for it.
    const float due = std::exchange(barredTurn, 0.0f);
    if (side == 0)
        return;
    const bool isSmooth = IsTurnSmooth();
    // If a step of 20 degrees to the right was barred, a stick still held right tries those 20
    // again. Pushed left, the product is negative, so the old step is dropped and TurnSteps is
    // asked for a new one.
    const float turn = isSmooth         ? side * rotationSpeed * FrameTime()
                       : due * side > 0 ? due
                                        : steps.Due(side, snapAngle);
    if (turn == 0)
        return;
    // This refers to the live transform, so the same object measures before and after the turn.
    // The posts have to be gathered before it, since HasMetPosts compares with them.
    const AroundHull around = Around();
    const std::vector<Ref<Collider>> posts = around.Posts();
    const Quaternion before = transform.Rotation();
    transform.TurnInWorld(turn, Vector3::Up);
    const std::optional<Vector3> push = around.PushOfWalls();
    const bool hasRoom = push && !around.HasMetPosts(posts);
    // A whole step goes deep at once, and is made good afterwards.
    if (hasRoom && !(isSmooth && IsTooMuch(*push)))
        return;
    // Has to be measured while the hull is still turned, since that shows which corners are
    // hindered. It is zero where the turn only has to wait until StandOffWalls has made good the
    // last one.
    const Vector3 aside = hasRoom ? Vector3::Zero : around.RoomToTurn();
    transform.SetRotation(before);
    barredTurn = turn;
    steps.Wait();
    Shift(aside);
}

void GroundDrive::Move(Vector2 lean) {
    constexpr float DeadZone = 0.08f;
    const auto felt = [](float value) { return std::abs(value) < DeadZone ? 0 : value; };
    const Vector3 way{moveInAllDirections ? felt(lean.x) : 0, 0, felt(lean.y)};
    if (way == Vector3::Zero)
        return;
    const Vector3 direction = transform.DirectionToWorld(way.Normalized());
    const AroundHull around = Around();
    if (around.IsBlocked(direction))
        return Shift(around.SlipPast(direction));
    const Vector3 here = transform.Position();
    // Uses the way as it was felt, not the normalized direction of the probes, so half a push
    // gives half the speed.
    Go(transform.DirectionToWorld(way) * (speed * FrameTime()));
    if (const std::optional<Vector3> push = around.PushOfWalls(); push && IsTooMuch(*push)) {
        transform.SetPosition(here);
        Shift(around.SlipPast(direction));
    }
}

void GroundDrive::Go(Vector3 offset) {
    constexpr float RiseRate = 8;
    Agent& agent = *object.Get<Agent>();
    const Vector3 here = transform.Position();
    if (offset == Vector3::Zero)
        return;
    // The agent starts from the transform, whose height is blended and so may differ from where
    // the agent ended last time. Off the ground nothing moves at all.
    agent.SetPosition(here);
    if (!agent.IsOnGround())
        return;
    agent.Move(offset);
    // Baked ground has steps, which a rider would feel.
    const Vector3 there = agent.Position();
    // In a frame of 0.02 seconds it takes 0.16 of the difference in height, but the whole way
    // sideways.
    transform.SetPosition({there.x, Blend(here.y, there.y, Clamp01(RiseRate * FrameTime())), there.z});
}

void GroundDrive::Shift(Vector3 offset, bool intoTightness) {
    // In metres a second. The view goes with it.
    constexpr float Pace = 3;
    if (offset == Vector3::Zero)
        return;
    const Vector3 here = transform.Position();
    const AroundHull around = Around();
    const std::vector<Ref<Collider>> posts = around.Posts();
    // Where it is too tight already, it may stay so, or the vehicle could never work its way out.
    const bool mayBeTight = intoTightness || !around.PushOfWalls();
    Go(MoveToward(Vector3::Zero, offset, Pace * FrameTime()));
    if ((!mayBeTight && !around.PushOfWalls()) || around.HasMetPosts(posts))
        transform.SetPosition(here);
}

bool GroundDrive::IsTooMuch(Vector3 push) const {
    constexpr float Deep = 0.2f;
    // At a depth of 0.3 a push of 0.4 is too much and one of 0.25 is not. Up to a depth of 0.2
    // nothing is, so a first touch never blocks.
    return depth > Deep && push.Length() > depth;
}

void GroundDrive::StandOffWalls() {
    const Vector3 push = Around().PushOfWalls().value_or(Vector3::Zero);
    // Kept from before the shift: it is what was found, not what remains.
    depth = push.Length();
    // Between two things it comes to stand in their middle, and would else be stuck at the first.
    Shift(push, true);
}

void GroundDrive::LeaveOthers(bool isDriven) {
    const BoxCollider& box = *object.Get<BoxCollider>();
    const Vector3 way = WayOutOfCollectors(box) + (isDriven ? WayOutOfTanks(box) : Vector3::Zero);
    Go(MoveToward(Vector3::Zero, way, speed * FrameTime()));
}

void GroundDrive::ShowPace() {
    const float share = Clamp01(10 * FrameTime());
    const Vector3 way = transform.Position() - std::exchange(lastPosition, transform.Position());
    // Capped at the speed, so that being set down elsewhere doesn't show as a burst of pace.
    pace = Blend(pace, std::min(way.Length() / FrameTime(), speed), share);
    const Vector3 forward = transform.Forward();
    const float turned = SignedAngle(std::exchange(lastForward, forward), forward, Vector3::Up);
    turning = Blend(turning, turned / FrameTime(), share);
    if (anim) {
        // Sideways it steps as it does ahead.
        const bool backsUp = Dot(way, forward) < -0.5f * way.Length();
        anim->Set("walk", pace > Creeping);
        anim->Set("Speed", backsUp ? -pace : pace);
        anim->Set("Turn", turning);
    }
    if (!engine)
        return;
    engine->SetEnabled(bool(seats->Driver()));
    engine->pitch = Blend(0.5f, 0.85f, pace / speed);
}

void GroundDrive::LieOnGround() const {
    constexpr float Reach = 1.5f, Rate = 6;
    // One that stands keeps the lean it had.
    if (pace < Creeping)
        return;
    const std::optional<Hit> ground = physics->Ray(transform.Position() + Vector3::Up * Reach, -Vector3::Up,
                                                   2 * Reach, LayersNamed({"Ground"}), Triggers::Skip);
    // The normal is taken into the vehicle's own space because the hull's rotation is set locally.
    // Where the ray meets no ground, the hull levels out.
    const Quaternion lean =
        ground ? Quaternion::FromTo(Vector3::Up, transform.DirectionToLocal(ground->normal)) : Quaternion();
    hull->transform.SetLocalRotation(
        Blend(hull->transform.LocalRotation(), lean, Clamp01(Rate * FrameTime())));
}

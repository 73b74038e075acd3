#include "game/vehicles/driving/GroundDrive.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"
#include "engine/network/NetworkBody.h"
#include "engine/paths/Agent.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/driving/CollectorsWay.h"
#include "game/vehicles/driving/Sticks.h"

namespace {

PerGame<std::optional<bool>> chosenSmoothTurn;
/// Slower than this, in metres a second, it stands.
constexpr float Creeping = 0.3f;
/// What is lower doesn't reach the cockpit.
constexpr float Sill = 1.1f;

/// Whether it is so thin that it may stand between the rays of a vehicle, and stays where it is.
bool IsPost(const Collider& thing) {
    constexpr float Thin = 1.7f;
    const Vector3 size = thing.WorldBounds().Size();
    const Ref<RigidBody> body = thing.Body();
    // A loose thing is kinematic too for all who don't own it.
    const bool stays = !body || (body->IsKinematic() && !body->object.Get<NetworkBody>());
    return stays && std::max(size.x, size.z) < Thin && !thing.object.GetAbove<Agent>();
}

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
    lastPosition = transform.Position();
    lastForward = transform.Forward();
}

void GroundDrive::OnFrame() {
    // A step of a turn takes no time, and would be taken in a pause too.
    if (FrameTime() <= 0)
        return;
    if (seats->IsDrivenHere() && IsMine()) {
        const Sticks sticks = Sticks::Of(*seats->handles, byMainHand);
        Turn(sticks.turn.x);
        Move(sticks.move);
        StandOffWalls();
        barredWay.Follow(transform, PushedWay(Sticks::Push(sticks.move.y)), halfLength);
    }
    if (IsMine() && halfWidth > 0)
        Go(MoveToward(Vector3::Zero, WayOutOfCollectors(*object.Get<BoxCollider>()), speed * FrameTime()));
    ShowPace();
    if (hull)
        LieOnGround();
}

Vector3 GroundDrive::PushedWay(float ahead) const {
    if (ahead != 0 || barredTurn == 0)
        return transform.Forward() * ahead;
    // The nose swings to that side.
    return (transform.Forward() + transform.Right() * std::copysign(1.0f, barredTurn)).Normalized();
}

void GroundDrive::Turn(float lean) {
    // A worn stick never comes back to the very middle.
    constexpr float AtRest = 0.3f;
    const float side = Sticks::Push(lean);
    sinceStep += FrameTime();
    if (std::abs(lean) < AtRest)
        snapped = 0;
    // A step that had no room stays due for as long as the stick asks for it.
    const float due = std::exchange(barredTurn, 0.0f);
    if (side == 0)
        return;
    const bool isSmooth = IsTurnSmooth();
    const float turn = isSmooth ? side * rotationSpeed * FrameTime() : due * side > 0 ? due : StepNow(side);
    if (turn == 0)
        return;
    const std::vector<Ref<Collider>> posts = Posts();
    const Quaternion before = transform.Rotation();
    transform.TurnInWorld(turn, Vector3::Up);
    const std::optional<Vector3> push = PushOfWalls();
    const bool hasRoom = push && !HasPostsBeside(posts);
    // A step of a turn can't wait.
    if (hasRoom && !(isSmooth && IsTooMuch(*push)))
        return;
    const Vector3 aside =
        hasRoom ? Vector3::Zero : WayPast(transform.Forward()) + WayPast(-transform.Forward());
    transform.SetRotation(before);
    barredTurn = turn;
    Shift(aside);
}

float GroundDrive::StepNow(float side) {
    constexpr float ShareOfATap = 0.2f, SecondsATap = 0.25f, SecondsAStep = 0.4f;
    if (std::exchange(snapped, side) != side) {
        sinceStep = 0;
        isTap = true;
        return side * snapAngle * ShareOfATap;
    }
    if (isTap && sinceStep > SecondsATap) {
        isTap = false;
        return side * snapAngle * (1 - ShareOfATap);
    }
    if (sinceStep <= SecondsAStep)
        return 0;
    sinceStep = 0;
    return side * snapAngle;
}

void GroundDrive::Move(Vector2 lean) {
    constexpr float DeadZone = 0.08f;
    const auto felt = [](float value) { return std::abs(value) < DeadZone ? 0 : value; };
    const Vector3 way{moveInAllDirections ? felt(lean.x) : 0, 0, felt(lean.y)};
    if (way == Vector3::Zero)
        return;
    const Vector3 direction = transform.DirectionToWorld(way.Normalized());
    if (IsBlocked(direction))
        return SlipPast(direction);
    const Vector3 here = transform.Position();
    Go(transform.DirectionToWorld(way) * (speed * FrameTime()));
    if (const std::optional<Vector3> push = PushOfWalls(); push && IsTooMuch(*push)) {
        transform.SetPosition(here);
        SlipPast(direction);
    }
}

void GroundDrive::Go(Vector3 offset) {
    constexpr float RiseRate = 8;
    Agent& agent = *object.Get<Agent>();
    const Vector3 here = transform.Position();
    if (offset == Vector3::Zero)
        return;
    agent.SetPosition(here);
    if (!agent.IsOnGround())
        return;
    agent.Move(offset);
    // Baked ground has steps, which a rider would feel.
    const Vector3 there = agent.Position();
    transform.SetPosition({there.x, Blend(here.y, there.y, Clamp01(RiseRate * FrameTime())), there.z});
}

// Baked ground keeps only its middle away from them.
bool GroundDrive::IsBlocked(Vector3 direction) const {
    // What stands in its very middle was there before it, and must not hold it for ever.
    const auto isAtEnd = [&](const Ref<Collider>& post) {
        return Dot(post->WorldBounds().Centre() - transform.Position(), direction) > halfLength / 2;
    };
    return WallBefore(direction) || std::ranges::any_of(PostsBefore(direction), isAtEnd);
}

std::vector<Ref<Collider>> GroundDrive::PostsBefore(Vector3 direction) const {
    // Its sides may scrape along them. Also a vehicle that has no corners has a cabin.
    constexpr float Scrape = 0.2f, Cabin = 1, Headroom = 1;
    const Vector3 half{std::max(halfWidth - Scrape, Cabin), Headroom / 2, halfLength / 2};
    const Vector3 middle = transform.Position() + direction * half.z + Vector3::Up * (Sill + half.y);
    std::vector<Ref<Collider>> posts =
        physics->InBox(middle, half, Quaternion::Look(direction), LayersNamed({"Default"}), Triggers::Skip);
    std::erase_if(posts, [](const Ref<Collider>& thing) { return !IsPost(*thing); });
    return posts;
}

std::vector<Ref<Collider>> GroundDrive::Posts() const {
    std::vector<Ref<Collider>> posts = PostsBefore(transform.Forward());
    std::ranges::copy(PostsBefore(-transform.Forward()), std::back_inserter(posts));
    return posts;
}

bool GroundDrive::HasPostsBeside(const std::vector<Ref<Collider>>& known) const {
    return std::ranges::any_of(
        Posts(), [&](const Ref<Collider>& post) { return std::ranges::find(known, post) == known.end(); });
}

void GroundDrive::SlipPast(Vector3 direction) {
    const std::optional<Hit> wall = WallBefore(direction);
    if (halfWidth > 0 && (!wall || IsPost(*wall->collider)))
        Shift(WayPast(direction));
}

Vector3 GroundDrive::WayPast(Vector3 direction) const {
    bool left = WallBefore(direction, -halfWidth).has_value();
    bool right = WallBefore(direction, halfWidth).has_value();
    for (const Ref<Collider>& post : PostsBefore(direction))
        (transform.PointToLocal(post->WorldBounds().Centre()).x < 0 ? left : right) = true;
    return transform.Right() * float(left - right);
}

void GroundDrive::Shift(Vector3 offset) {
    // In metres a second. The view goes with it.
    constexpr float Pace = 3;
    if (offset == Vector3::Zero)
        return;
    const Vector3 here = transform.Position();
    const std::vector<Ref<Collider>> posts = Posts();
    const bool wasTight = !PushOfWalls();
    Go(MoveToward(Vector3::Zero, offset, Pace * FrameTime()));
    if ((!wasTight && !PushOfWalls()) || HasPostsBeside(posts))
        transform.SetPosition(here);
}

std::optional<Hit> GroundDrive::WallBefore(Vector3 direction, float aside) const {
    // The land may be driven up where it is steep, but what stands on it would come into the cockpit.
    constexpr float SteepLand = 0.5f, SteepThing = 0.85f;
    const LayerMask land = LayersNamed({"Ground"});
    const Vector3 from = transform.PointToWorld({aside, 0, 0}) + Vector3::Up * Sill;
    for (const Hit& hit : physics->RayAll(from, direction, halfLength,
                                          LayersNamed({"Default", "Ground", "Alive"}), Triggers::Skip))
        if (std::abs(hit.normal.y) < (LayerBit(hit.object->layer) & land ? SteepLand : SteepThing) &&
            !hit.object->GetAbove<Agent>())
            return hit;
    return std::nullopt;
}

std::optional<Vector3> GroundDrive::PushOfWalls() const {
    // More than a flat wall asks of a turn would be a leap.
    constexpr float Scratch = 0.05f, MostPush = 1;
    if (halfWidth == 0)
        return Vector3::Zero;
    std::vector<Vector3> pushes{Vector3::Zero};
    for (const Vector3 end : {transform.Forward(), -transform.Forward()})
        for (const float aside : {-halfWidth, halfWidth})
            if (const std::optional<Hit> wall = WallBefore(end, aside)) {
                const Vector3 off = wall->normal.Flat().Normalized();
                pushes.push_back(off * ((halfLength - wall->distance) * std::max(-Dot(end, off), 0.0f)));
            }
    const Vector3 push = *std::ranges::max_element(pushes, {}, &Vector3::Length);
    if (push.Length() > MostPush || std::ranges::any_of(pushes, [&](Vector3 other) {
            return Dot(other, push) < 0 && other.Length() > Scratch;
        }))
        return std::nullopt;
    return push;
}

bool GroundDrive::IsTooMuch(Vector3 push) const {
    constexpr float Deep = 0.2f;
    return depth > Deep && push.Length() > depth;
}

void GroundDrive::StandOffWalls() {
    const Vector3 push = PushOfWalls().value_or(Vector3::Zero);
    depth = push.Length();
    Shift(push);
}

void GroundDrive::ShowPace() {
    const float share = Clamp01(10 * FrameTime());
    const Vector3 way = transform.Position() - std::exchange(lastPosition, transform.Position());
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
    if (pace < Creeping)
        return;
    const std::optional<Hit> ground = physics->Ray(transform.Position() + Vector3::Up * Reach, -Vector3::Up,
                                                   2 * Reach, LayersNamed({"Ground"}), Triggers::Skip);
    const Quaternion lean =
        ground ? Quaternion::FromTo(Vector3::Up, transform.DirectionToLocal(ground->normal)) : Quaternion();
    hull->transform.SetLocalRotation(
        Blend(hull->transform.LocalRotation(), lean, Clamp01(Rate * FrameTime())));
}

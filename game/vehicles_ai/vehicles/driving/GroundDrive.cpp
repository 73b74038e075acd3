/*
 * Drives a ground vehicle by the sticks of whoever sits in it. Only the game that has the driver
 * and owns the vehicle turns and moves it. Pace, walking animation, engine sound and the lean of
 * the hull are taken from the change of place, so they also work in games that merely see it move.
 */
#include "game/vehicles_ai/vehicles/driving/GroundDrive.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"
#include "engine/paths/Agent.h"
#include "engine/physics/Physics.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/vehicles_ai/vehicles/VehicleSeats.h"
#include "game/vehicles_ai/vehicles/driving/Sticks.h"

namespace {

// Empty until somebody chooses; until then the settings decide.
PerGame<std::optional<bool>> chosenSmoothTurn;
/// Slower than this, in metres a second, it stands.
constexpr float Creeping = 0.3f;

}  // namespace

void GroundDrive::Describe(ClassOf<GroundDrive>& it) {
    it.Field("speed", &GroundDrive::speed);
    it.Field("rotationSpeed", &GroundDrive::rotationSpeed);
    it.Field("snapAngle", &GroundDrive::snapAngle);
    it.Field("halfLength", &GroundDrive::halfLength);
    it.Field("moveInAllDirections", &GroundDrive::moveInAllDirections);
    it.Field("byMainHand", &GroundDrive::byMainHand);
    it.Field("anim", &GroundDrive::anim);
    it.Field("hull", &GroundDrive::hull);
    it.Field("engine", &GroundDrive::engine);
}

void GroundDrive::ChooseSmoothTurn(bool smooth) {
    *chosenSmoothTurn = smooth;
}

// Needs the settings to exist, even when a choice has been made.
bool GroundDrive::IsTurnSmooth() {
    const AppSettings& settings = *AppSettings::instance;
    return chosenSmoothTurn->value_or(settings.FPSMode || settings.turnMode == AppSettings::TurnMode::Smooth);
}

void GroundDrive::OnFirstFrame() {
    seats = object.Get<VehicleSeats>();
    lastPosition = transform.Position();
}

void GroundDrive::OnFrame() {
    if (seats->IsDrivenHere() && IsMine()) {
        const Sticks sticks = Sticks::Of(*seats->handles, byMainHand);
        Turn(sticks.turn.x);
        Move(sticks.move);
    }
    // ShowPace divides by the frame time.
    if (FrameTime() > 0)
        ShowPace();
    if (hull)
        LieOnGround();
}

void GroundDrive::Turn(float lean) {
    constexpr float AtRest = 0.06f, SecondsAStep = 0.4f;
    const float side = Sticks::Push(lean);
    sinceStep += FrameTime();
    // A side counts as used until the stick comes to rest or 0.4 seconds have passed. Held to the
    // right with a snapAngle of 30, it steps at once and again after about 0.4 and 0.8 seconds, so
    // 90 degrees within the first second.
    if (std::abs(lean) < AtRest || sinceStep > SecondsAStep)
        snapped = 0;
    if (side == 0)
        return;
    if (IsTurnSmooth())
        transform.TurnInWorld(side * rotationSpeed * FrameTime(), Vector3::Up);
    else if (std::exchange(snapped, side) != side) {
        transform.TurnInWorld(side * snapAngle, Vector3::Up);
        sinceStep = 0;
    }
}

void GroundDrive::Move(Vector2 lean) {
    constexpr float DeadZone = 0.08f, RiseRate = 8;
    // Each axis has its own dead zone, so a slight slip sideways does not bend a straight drive.
    const auto felt = [](float value) { return std::abs(value) < DeadZone ? 0 : value; };
    const Vector3 way{moveInAllDirections ? felt(lean.x) : 0, 0, felt(lean.y)};
    Agent& agent = *object.Get<Agent>();
    const Vector3 here = transform.Position();
    if (way == Vector3::Zero || IsBlocked(transform.DirectionToWorld(way.Normalized())))
        return;
    // The agent is first put where the vehicle is, as its own place may be out of date, and then
    // asked whether that is on the ways.
    agent.SetPosition(here);
    if (!agent.IsOnGround())
        return;
    // The lean is not normalized, so half a push gives half the speed.
    agent.Move(transform.DirectionToWorld(way) * (speed * FrameTime()));
    // Baked ground has steps, which a rider would feel.
    const Vector3 there = agent.Position();
    // Sideways it follows at once, but in height only by a share: 0.4 of the difference at 20
    // frames a second.
    transform.SetPosition({there.x, Blend(here.y, there.y, Clamp01(RiseRate * FrameTime())), there.z});
}

// Baked ground keeps only its middle away from them.
bool GroundDrive::IsBlocked(Vector3 direction) const {
    constexpr float Height = 1.1f, Upright = 0.5f;
    const std::vector<Hit> hits =
        physics->RayAll(transform.Position() + Vector3::Up * Height, direction, halfLength,
                        LayersNamed({"Default", "Ground", "Alive"}), Triggers::Skip);
    return std::ranges::any_of(hits, [](const Hit& hit) {
        // Blocks at faces steeper than 60 degrees; a slope of 45 has a normal of 0.71 and is
        // driven up. Whoever has an agent does not block.
        return std::abs(hit.normal.y) < Upright && !hit.object->GetAbove<Agent>();
    });
}

void GroundDrive::ShowPace() {
    const float way = Distance(std::exchange(lastPosition, transform.Position()), transform.Position());
    // Capped at speed, so that being put elsewhere does not race the engine and the pitch stays
    // between 0.5 and 0.85.
    pace = Blend(pace, std::min(way / FrameTime(), speed), Clamp01(10 * FrameTime()));
    if (anim)
        anim->Set("walk", pace > Creeping);
    if (!engine)
        return;
    engine->SetEnabled(bool(seats->Driver()));
    engine->pitch = Blend(0.5f, 0.85f, pace / speed);
}

void GroundDrive::LieOnGround() const {
    constexpr float Reach = 1.5f, Rate = 6;
    // While it stands the hull keeps its lean, and no ray is cast.
    if (pace < Creeping)
        return;
    const std::optional<Hit> ground = physics->Ray(transform.Position() + Vector3::Up * Reach, -Vector3::Up,
                                                   2 * Reach, LayersNamed({"Ground"}), Triggers::Skip);
    // Without ground in reach it levels out.
    const Quaternion lean =
        ground ? Quaternion::FromTo(Vector3::Up, transform.DirectionToLocal(ground->normal)) : Quaternion();
    hull->transform.SetLocalRotation(
        Blend(hull->transform.LocalRotation(), lean, Clamp01(Rate * FrameTime())));
}

/*
 * Moves a ship in each frame in one of three ways: Fly for a driver at this peer, Plunge while
 * abandonedSeconds is 0 or more, and Settle where nobody drives. NoticeDriver decides between the
 * last two when the driver changes. The throttle and abandonedSeconds are streamed together, so
 * that another owner can carry on a fall from where it was. Fly turns the ship before GoForward
 * moves it, so the step follows the new heading.
 */
#include "game/vehicles/driving/FlightDrive.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/driving/GroundDrive.h"
#include "game/vehicles/driving/Sticks.h"
#include "game/vehicles/guns/GunHandles.h"
#include "game/vehicles/ships/RideableDropshipCollisionDetection.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"
#include "game/vehicles/ships/ShipExplosionDetection.h"

namespace {

/// Up to this throttle a ship hovers.
constexpr float HoverThrust = 0.1f;
constexpr float CoastingSeconds = 2;

}  // namespace

void FlightDrive::Describe(ClassOf<FlightDrive>& it) {
    it.Field("speed", &FlightDrive::speed);
    it.Field("thrustSensitvity", &FlightDrive::thrustSensitvity);
    it.Field("liftSpeed", &FlightDrive::liftSpeed);
    it.Field("rotationSpeed", &FlightDrive::rotationSpeed);
    it.Field("snapAngle", &FlightDrive::snapAngle);
    it.Field("rotVelocity", &FlightDrive::rotVelocity);
}

void FlightDrive::OnFirstFrame() {
    seats = object.Get<VehicleSeats>();
    probes = object.Get<RideableDropshipCollisionDetection>();
    effects = object.Get<RideableDropshipVFXController>();
    seats->DriverChanged.Add(*this, &FlightDrive::NoticeDriver);
    // So far up, a nose that points steeply still meets the wall.
    constexpr float BelowEdge = 15;
    // The lowest upper edge among the walls counts. Without a border the ceiling stays infinite
    // and limits nothing.
    if (const Ref<SceneObject> border = FindByName("Border"))
        for (const Ref<Collider>& wall : border->GetAll<Collider>())
            ceiling = std::min(ceiling, wall->WorldBounds().high.y - BelowEdge);
}

void FlightDrive::WriteState(ValueList& state) {
    state = {thrust, abandonedSeconds};
}

void FlightDrive::ReadState(StateReader& state) {
    const float throttle = state.Read<float>(), abandoned = state.Read<float>();
    // A NaN or an infinity in either value makes the sum one too, so a single test covers both,
    // and the old state is kept.
    if (!std::isfinite(throttle + abandoned))
        return;
    thrust = Clamp01(throttle);
    abandonedSeconds = abandoned;
}

void FlightDrive::NoticeDriver() {
    // Left at a throttle of 0.5, the count starts at 0 and the throttle stays for Plunge to use;
    // left at 0.1 or less, it is -1 and the throttle is cut. A driver who boards a ship that is
    // still flying also sets it to -1, which ends the plunge, but takes over the throttle.
    abandonedSeconds = !seats->Driver() && thrust > HoverThrust ? 0 : -1;
    if (!seats->Driver() && abandonedSeconds < 0)
        thrust = 0;
    pace = thrust * speed;
    dueTurn = 0;
}

void FlightDrive::OnFrame() {
    // Before it tilts, since eyes take a moment to shut.
    constexpr float SecondsBefore = 0.4f;
    if (object.Get<ZelvorActor>()->IsDead)
        return;
    // In a pause nothing falls, and its menu has to be seen.
    if (FrameTime() > 0 && abandonedSeconds > CoastingSeconds - SecondsBefore && seats->IsRigAboard())
        ZelvorPlayerController::instance->LookAway();
    // What comes before this concerns every peer whose player is aboard; from here on only the
    // owner moves the ship.
    if (!IsMine())
        return;
    // A stick would begin steps of a turn in a pause too.
    if (seats->IsDrivenHere() && FrameTime() > 0)
        Fly();
    else if (abandonedSeconds >= 0)
        Plunge();
    else if (!seats->Driver())
        Settle();
    if (const bool isUnderWay = thrust > HoverThrust; isUnderWay != effects->moving)
        isUnderWay ? effects->StartToMove() : effects->StopMovement();
}

// ---- With a driver

void FlightDrive::Fly() {
    constexpr float DeadZone = 0.1f;
    const Sticks sticks = Sticks::Of(*seats->handles);
    const bool isPlatform = AppSettings::instance->defaultFlyingMode == FlyingMode::flyingPlatform;
    dueTurn = isPlatform ? dueTurn : 0;
    if (isPlatform)
        SteerPlatform(sticks.turn);
    else if (seats->handles->IsHeldByBoth())
        transform.SetRotation(Slerp(transform.Rotation(), Quaternion::Look(seats->handles->AimDirection()),
                                    rotVelocity * FrameTime()));
    // The sensitivity counts for a physics step, so the division makes it a rate for a second. At
    // 0.05 a full push takes 20 such steps from 0 to 1, whatever the frame rate.
    if (std::abs(sticks.move.y) >= DeadZone)
        thrust = Clamp01(thrust + sticks.move.y * thrustSensitvity * FrameTime() / VRInteractor::PhysicsStep);
    // Its pilot reads how that went.
    if (AppSettings::instance->gameState == GameState::GameEnded)
        thrust = 0;
    GoForward();
    probes->KeepOffGround();
}

void FlightDrive::SteerPlatform(Vector2 stick) {
    Level(0.5f);
    Turn(stick.x);
    const float lift = Sticks::Push(stick.y);
    if (lift == 0)
        return;
    if (thrust < HoverThrust)
        effects->ElevateShip();
    if (lift > 0 ? probes->CanMoveUp() : probes->CanMoveDown())
        Go(Vector3::Up * (lift * liftSpeed * FrameTime()));
}

void FlightDrive::Turn(float lean) {
    constexpr float ThrottleRate = 0.01f / VRInteractor::PhysicsStep, StepRate = 150;
    const float side = Sticks::Push(lean), step = ThrottleRate * FrameTime();
    const bool isSmooth = GroundDrive::IsTurnSmooth();
    // At full lean this takes 100 physics steps to build up, and as long to run out after the
    // stick is released. In stepwise turning it is held at 0, so nothing is left over when the
    // setting changes.
    rotationThrottle = isSmooth ? MoveToward(rotationThrottle, side, step) : 0;
    steps.Follow(lean, FrameTime());
    // The pilot sits far before the pivot, and would leap aside if a step took no time.
    const float due = isSmooth ? 0 : dueTurn + steps.Due(side, snapAngle);
    // What this takes off is the turn of this frame. A step of 20 degrees is spread over 20 / 150,
    // or about 0.13 seconds.
    dueTurn = MoveToward(due, 0, StepRate * FrameTime());
    const float turn = isSmooth ? rotationThrottle * rotationSpeed * FrameTime() : due - dueTurn;
    if (turn != 0)
        transform.Turn({0, turn, 0});
}

void FlightDrive::GoForward() {
    constexpr float StoppingSeconds = 1 / 3.0f;
    const float braking = speed / StoppingSeconds;
    // Looks as far ahead as it takes to stop from the present pace. With a speed of 30 the braking
    // is 90, so full pace needs 30 * 30 / 180 = 5 metres.
    if (thrust > 0 && !probes->CanMoveForward(pace * pace / (2 * braking)))
        thrust = 0;
    // Only slowing down is gradual: a raised throttle takes effect at once, while a cut one lets
    // the pace run out within a third of a second.
    pace = std::max(thrust * speed, pace - braking * FrameTime());
    // What it has turned to may be nearer than that.
    if (pace <= 0 || (thrust <= 0 && !probes->CanMoveForward())) {
        pace = 0;
        return;
    }
    // One that creeps up has to come down, too.
    effects->ElevateShip();
    Go(transform.Forward() * (pace * FrameTime()));
}

void FlightDrive::Go(Vector3 way) {
    const Vector3 here = transform.Position();
    // A ship that is already above the ceiling isn't pulled down, it just can't climb; ways
    // downward pass unchanged.
    way.y = std::min(way.y, std::max(ceiling - here.y, 0.0f));
    transform.SetPosition(here + way);
}

/// Even from straight up or down, it takes no longer than so many seconds.
void FlightDrive::Level(float seconds) {
    // Keeps the heading and takes out pitch and roll, at 180 degrees a second for half a second
    // and at 45 for two.
    const Quaternion now = transform.Rotation(), upright = Quaternion::Euler(0, now.ToEuler().y, 0);
    if (Distance(now.Up(), Vector3::Up) > 1e-4f)
        transform.SetRotation(TurnToward(now, upright, 90 / seconds * FrameTime()));
}

// ---- Without

void FlightDrive::Settle() {
    Level(2);
    // One that has not been flown yet stands as it was put.
    if (!effects->enginesActivated)
        return;
    if (seats->IsDeserted() && probes->CanSettle())
        Go(-Vector3::Up * (liftSpeed * FrameTime()));
    probes->KeepOffGround();
}

void FlightDrive::Plunge() {
    constexpr float Shove = 10, NoseDownRate = 12, LongestFall = 15;
    abandonedSeconds += FrameTime();
    // Stays 0 for the two seconds of coasting. At 3.5 seconds it is 1.5, and gravity adds that
    // many seconds of its pull. The velocity is worked out anew in each frame, so nothing else has
    // to be kept for the fall.
    const float falling = std::max(abandonedSeconds - CoastingSeconds, 0.0f);
    Vector3 velocity = transform.Forward() * (thrust * speed);
    if (falling > 0) {
        velocity += transform.Forward() * Shove + physics->Gravity() * falling;
        transform.SetRotation(
            TurnToward(transform.Rotation(), Quaternion::Look(velocity), NoseDownRate * FrameTime()));
    }
    // Asked before the move, so the ship blows up short of what it would hit. The limit ends a
    // fall that meets nothing, 17 seconds after the driver left.
    if (probes->WouldStrike(velocity * FrameTime()) || falling > LongestFall)
        object.Get<ShipExplosionDetection>()->Explode();
    else
        transform.SetPosition(transform.Position() + velocity * FrameTime());
}

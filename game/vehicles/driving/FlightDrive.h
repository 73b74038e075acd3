#pragma once

#include <limits>

#include "engine/network/Streamed.h"
#include "engine/objects/SceneObject.h"
#include "game/vehicles/driving/TurnSteps.h"

class RideableDropshipCollisionDetection;
class RideableDropshipVFXController;
class VehicleSeats;

/// Flies a ship under a throttle that stays where it was put. As a platform it turns, lifts and sinks by the
/// second stick; as a spaceship it turns toward where its guns point. The driver's settings say which.
///
/// A ship that its driver leaves at speed flies on for two seconds and then falls; one that hovers levels
/// itself and sinks to where it can be boarded again. Whoever owns it sees to that, so all peers are told the
/// throttle.
class FlightDrive : public Component, public Streamed {
public:
    static void Describe(ClassOf<FlightDrive>& it);

    // ---- Set by the template; metres, seconds and degrees

    /// At full throttle.
    float speed = 1;
    /// By how much a stick that is pushed all the way moves the throttle in a physics step.
    float thrustSensitvity = 0.05f;
    float liftSpeed = 3;
    float rotationSpeed = 2;
    /// Of a step, for who turns in steps.
    float snapAngle = 20;
    /// The share of the way to the aim that a spaceship turns in a second.
    float rotVelocity = 0.5f;

    /// From 0 to 1.
    float thrust = 0;

    void WriteState(ValueList& state) override;
    void ReadState(StateReader& state) override;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void NoticeDriver();
    void Fly();
    void SteerPlatform(Vector2 stick);
    void Turn(float lean);
    void GoForward();
    /// Over the ground, and no higher than the ceiling.
    void Go(Vector3 way);
    void Level(float seconds);
    void Settle();
    void Plunge();

    Ref<VehicleSeats> seats;
    Ref<RideableDropshipCollisionDetection> probes;
    Ref<RideableDropshipVFXController> effects;
    /// Below the upper edge of the walls around the level, if it has any.
    float ceiling = std::numeric_limits<float>::infinity();
    /// In metres a second. It runs out where the throttle is cut.
    float pace = 0;
    /// From -1 to 1.
    float rotationThrottle = 0;
    TurnSteps steps;
    /// What is left of the present step, in degrees.
    float dueTurn = 0;
    /// Since its driver has left it at speed; below 0 otherwise.
    float abandonedSeconds = -1;
};

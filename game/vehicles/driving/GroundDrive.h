#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "game/vehicles/driving/AroundHull.h"
#include "game/vehicles/driving/BarredWay.h"
#include "game/vehicles/driving/TurnSteps.h"

class Animator;
class SoundSource;
class VehicleSeats;

/// Walks or rolls as its driver's sticks say, as far as the ground of its `Agent` goes and nothing would come
/// into its cabin, which stays level. It belongs beside the agent and the `VehicleSeats`.
class GroundDrive : public Component {
public:
    static void Describe(ClassOf<GroundDrive>& it);

    // ---- Set by the template; metres, seconds and degrees

    float speed = 1;
    float rotationSpeed = 2;
    /// Of a whole step: a mere tap turns by a part of it, so that one can aim.
    float snapAngle = 20;
    /// From its middle to its nose or tail, which stay out of walls.
    float halfLength = 2;
    /// The same to its sides, for a hull that turns.
    float halfWidth = 0;
    /// The stick also moves it sideways.
    bool moveInAllDirections = false;
    /// See `Sticks::Of`.
    bool byMainHand = false;
    // Each may be none.
    /// Is told "walk", "Speed", which is negative while it backs up, and "Turn" in degrees a second.
    Ref<Animator> anim;
    /// Lies along the slope.
    Ref<SceneObject> hull;
    /// Runs while there is a driver, and rises with the pace.
    Ref<SoundSource> engine;

    /// For all vehicles, until the game ends. Before that it is as the player turns on foot.
    static void ChooseSmoothTurn(bool smooth);
    static bool IsTurnSmooth();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    AroundHull Around() const { return {transform, halfLength, halfWidth}; }
    /// Where its nose would go, also by a turn that has no room.
    Vector3 PushedWay(float ahead) const;
    /// Moves aside first where something stands in the way of its corners.
    void Turn(float lean);
    void Move(Vector2 lean);
    /// As far as the ground lets it.
    void Go(Vector3 offset);
    /// Goes that way for this frame, unless it would come to stand at other posts or, where that isn't
    /// allowed, too tight.
    void Shift(Vector3 offset, bool intoTightness = false);
    /// A turn or a step that goes deeper into a wall waits until the last one has been made good.
    bool IsTooMuch(Vector3 push) const;
    void StandOffWalls();
    /// Collectors push it, parked or driven. Another tank only stops it, so that a parked one stays in place.
    void LeaveOthers(bool isDriven);
    void ShowPace();
    void LieOnGround() const;

    Ref<VehicleSeats> seats;
    TurnSteps steps;
    /// In degrees: what had no room in this frame.
    float barredTurn = 0;
    BarredWay barredWay;
    /// How deep its corners were in a wall.
    float depth = 0;
    Vector3 lastPosition, lastForward;
    float pace = 0, turning = 0;
};

#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"

/// Tells a ship whether it may go on, and puts its gear out near the ground. It looks anew at every question:
/// a ship that turns can face a cliff from one frame to the next. The ship's object is where its gear stands.
class RideableDropshipCollisionDetection : public Component {
public:
    static void Describe(ClassOf<RideableDropshipCollisionDetection>& it);

    /// Of the hull, seen from the ship's object.
    Vector3 centre{0, 2.5f, 0};
    /// From there to the tip of a wing.
    float halfSpan = 3;

    /// With so many metres more to stop in.
    bool CanMoveForward(float stoppingWay = 0) const;
    bool CanMoveUp() const;
    bool CanMoveDown() const;
    /// There is ground to stand on, however far below, and nobody is right under the hull.
    bool CanSettle() const;
    /// After a move: lifts it out of ground that rises, and sees to the gear.
    void KeepOffGround() const;
    /// Whether the hull would meet something on this way.
    bool WouldStrike(Vector3 way) const;

private:
    /// How far it is to the first thing that stops a ship.
    std::optional<float> Probe(Vector3 from, Vector3 direction, float length) const;
    /// Of its gear above the ground; none while that is far below.
    std::optional<float> Height() const;
};

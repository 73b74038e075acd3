#pragma once

#include <optional>

#include "engine/maths/HeavyTurn.h"
#include "engine/maths/Rocking.h"
#include "engine/objects/SceneObject.h"

class Drawn;
struct Hit;
class TalvecAISystem;

/// How a unit's model carries itself: its feet keep the pace at which it really moves, it takes a moment for
/// a turn that the unit has made at once, leans with the ground or into its flight, and a dead flyer drops.
/// None of it changes what the unit does.
class UnitGait : public Component {
public:
    static void Describe(ClassOf<UnitGait>& it);

    // Set by the template.
    /// A child of the unit, or of a flyer's "Root".
    Ref<Drawn> model;
    /// How much of a slope it follows: 0 stays upright, 1 lies on it.
    float leaning = 1;
    /// Of a large one: how far from its middle its feet stand, to the side and ahead.
    Vector2 stance;
    /// How fast its body can turn, in degrees a second: the heavier, the slower.
    float turnSpeed = 700;
    /// How fast its shots tilt it backward, in degrees a second.
    float shotKick = 0;

    /// What it fires pushes its hull that way; it rocks until it has come to rest.
    void Rock(Vector3 push, float degreesASecond);
    /// It hangs its head, or stands upright again.
    void Slump(bool isStunned) { slumped = isStunned ? 1.0f : 0.0f; }
    /// The unit has just been put that far aside: one sees the body hurry after it, unless it is too far for
    /// that.
    void CatchUp(Vector3 way);

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    /// Who is pushed turns to where he has to step. In degrees.
    float StepAside(Vector3 velocity);
    /// Toward so many degrees from the unit's own heading. In degrees, of this frame, as it is seen.
    float Turn(float goal);
    void StepAround(float turned);
    std::optional<Hit> GroundAt(Vector3 offset) const;
    /// How far it goes on toward there before it breaks off.
    float GroundToward(Vector3 offset) const;
    void KeepFromLedges(Vector3 ahead, Vector3 aside);
    void LookAtGround();
    void Stand();
    /// The dead lie on a slope, however upright they went.
    void LieDown();
    void StayBehind();
    void Bank(Vector3 velocity);
    void Drop();

    Ref<TalvecAISystem> unit;
    Vector3 lastPlace, lastForward;
    /// In degrees: how much the model has yet to turn, and how it leans, both seen from the unit.
    float twist = 0;
    Quaternion lean;
    /// In degrees: how far it has turned to where it is pushed.
    float aside = 0;
    /// By a shot, seen from the unit.
    Rocking tilt;
    float slumped = 0;
    /// In degrees a second: how fast it is seen to turn, smoothed for its clips.
    float turning = 0;
    HeavyTurn swing;
    /// On the spot: -1 to the left, 1 to the right.
    int side = 0;
    float pace = 0, fallingSpeed = 0;
    /// Of the ground below it, when it last looked: its normal, and how far it lies above the ways.
    Vector3 slope = Vector3::Up, shownSlope = Vector3::Up, probedAt = Vector3::One * 1e6f, probedAlong;
    float rise = 0;
    /// How far a large body stands beside its unit, so that no foot hangs over a ledge, and is seen to.
    Vector3 shift, shownShift;
};

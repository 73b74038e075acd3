/*
 * Poses the model under a unit, frame by frame, from how the unit has really moved. OnFrame
 * measures the speed, lets StepAside choose a heading and Turn bring the model toward it, and
 * feeds the animator. After that Stand fits a walker to the ground, or Bank tilts a flyer into its
 * flight. LookAtGround casts the rays and leaves slope, rise and shift behind; Stand shows them
 * smoothed. Death lays the model on its slope, and once the remains are left the component
 * switches itself off.
 */
#include "game/units/UnitGait.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"
#include "engine/paths/Agent.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Drawn.h"
#include "game/units/TalvecAISystem.h"

namespace {

/// How far the ground may lie above or below the ways.
constexpr float Reach = 0.6f;

}  // namespace

void UnitGait::Describe(ClassOf<UnitGait>& it) {
    it.Field("model", &UnitGait::model);
    it.Field("leaning", &UnitGait::leaning);
    it.Field("stance", &UnitGait::stance);
    it.Field("turnSpeed", &UnitGait::turnSpeed);
    it.Field("shotKick", &UnitGait::shotKick);
}

void UnitGait::OnFirstFrame() {
    unit = object.Get<TalvecAISystem>();
    lastPlace = transform.Position();
    lastForward = transform.Forward();
    unit->Stunned.Add(*this, &UnitGait::Slump);
    unit->DeathEvent.Add(*this, &UnitGait::LieDown);
    unit->RemainsLeft.Add(*this, &UnitGait::StayBehind);
    if (shotKick > 0)
        unit->OnAttackEvent.Add(*this, [this] { Rock(-transform.Forward(), shotKick); });
}

void UnitGait::OnFrame() {
    // What is faster than this was put there.
    constexpr float FastestPace = 30;
    // A frame without time would divide by zero below.
    if (FrameTime() <= 0)
        return;
    const Vector3 here = transform.Position();
    Vector3 velocity = (here - std::exchange(lastPlace, here)) / FrameTime();
    if (velocity.Length() > FastestPace)
        velocity = Vector3::Zero;
    pace = Blend(pace, velocity.Length(), 12 * FrameTime());
    const float goal = StepAside(velocity), turned = Turn(goal);
    // Who still faces elsewhere steps around before it strides out.
    constexpr float Aligned = 60;
    if (std::abs(twist - goal) > Aligned && !unit->flyingRoot)
        pace = 0;
    // The clips know the stride of the model as it was made. One that is shrunk to nothing takes no endless
    // speed.
    unit->AIAnimator->Set("Speed", std::min(FastestPace, pace / model->transform.LocalScale().z));

    if (!unit->flyingRoot)
        StepAround(turned);
    else if (unit->IsDead)
        Drop();
    // Twist, pace and fall go on unseen; just the ground rays and the pose are saved.
    if (!model->IsSeen())
        return;
    if (unit->flyingRoot)
        Bank(velocity);
    else
        Stand();
}

float UnitGait::StepAside(Vector3 velocity) {
    constexpr float Pushed = 0.5f, Steered = 0.3f, Backward = 135, TurnSpeed = 400;
    const bool isPushed = pace > Pushed && stance == Vector2() && !unit->flyingRoot && !unit->IsDead &&
                          !unit->IsInCombat() && unit->m_NavMeshAgent->DesiredVelocity().Length() < Steered;
    // Pushed 90 degrees to the right, it turns there in 90 / 400 = 0.225 seconds. Pushed 135
    // degrees or more from its heading, it faces ahead and steps backward.
    const float way = isPushed ? SignedAngle(transform.Forward(), velocity.Flat(), Vector3::Up) : 0;
    return aside = MoveToward(aside, std::abs(way) < Backward ? way : 0, TurnSpeed * FrameTime());
}

float UnitGait::Turn(float goal) {
    const Vector3 forward = transform.Forward();
    const float turned = SignedAngle(std::exchange(lastForward, forward), forward, Vector3::Up);
    // Who leaps or rolls turns by other rules.
    const float left = unit->IsOn() ? ::Repeat(twist - turned + 180, 360) - 180 : twist;
    twist = MoveToward(left, goal, swing.Go(std::abs(goal - left), turnSpeed, FrameTime()));
    return twist - left;
}

void UnitGait::StepAround(float turned) {
    constexpr float Standing = 0.5f, SlowestTurn = 25;
    turning = Blend(turning, turned / FrameTime(), 12 * FrameTime());
    unit->AIAnimator->Set("Turn", turning);
    // Walking, or turning slower than 25 degrees a second, counts as no turn on the spot. The two
    // flags are written when the side changes, not in each frame.
    const int now = pace > Standing || std::abs(turning) < SlowestTurn ? 0 : turning < 0 ? -1 : 1;
    if (std::exchange(side, now) == now)
        return;
    unit->AIAnimator->Set("Turn Left", now < 0);
    unit->AIAnimator->Set("Turn Right", now > 0);
}

std::optional<Hit> UnitGait::GroundAt(Vector3 offset) const {
    // The ray grows with the offset, so that ground rising or falling at 45 degrees is still
    // found. For a foot 2 away it starts 2.6 above and ends 2.6 below.
    const float reach = Reach + offset.Length();
    return physics->Ray(transform.Position() + offset + Vector3::Up * reach, -Vector3::Up, 2 * reach,
                        LayersNamed({"Ground"}), Triggers::Skip);
}

float UnitGait::GroundToward(Vector3 offset) const {
    constexpr float Even = 0.5f, Step = 0.5f, Break = 0.6f;
    const float length = offset.Length();
    float height = transform.Position().y;
    const std::optional<Hit> end = GroundAt(offset);
    if (end && std::abs(end->point.y - height) < Even)
        return length;
    // Walks outward in steps of 0.5 and compares each height with the one before, so a long slope
    // passes and a sudden drop doesn't. If the ground breaks at 1.5, the answer is 1. The last
    // step is cut to the full length.
    for (float far = Step; far < length + Step; far += Step) {
        const std::optional<Hit> ground = GroundAt(offset * (std::min(far, length) / length));
        if (!ground || height - ground->point.y > Break)
            return far - Step;
        height = ground->point.y;
    }
    return length;
}

void UnitGait::KeepFromLedges(Vector3 ahead, Vector3 aside) {
    constexpr float Farthest = 1.6f;
    Vector3 most, least;
    // Each corner pushes away from itself by the share of its way that has no ground. If both
    // right corners miss half, least.x is -0.5 and the pushes ahead and back cancel, so the body
    // moves half a stance to the left. Taking extremes keeps two corners on one side from counting
    // twice.
    for (const Vector2 side : {Vector2{1, 1}, Vector2{1, -1}, Vector2{-1, 1}, Vector2{-1, -1}}) {
        const float missing = 1 - GroundToward(ahead * side.y + aside * side.x) / (ahead + aside).Length();
        most = {std::max(most.x, -side.x * missing), 0, std::max(most.z, -side.y * missing)};
        least = {std::min(least.x, -side.x * missing), 0, std::min(least.z, -side.y * missing)};
    }
    const Vector3 back = most + least;
    shift = MoveToward({}, aside * back.x + ahead * back.z, Farthest);
}

void UnitGait::LookAtGround() {
    const Vector3 here = transform.Position();
    const std::optional<Hit> middle = GroundAt({});
    slope = middle ? Blend(Vector3::Up, middle->normal, leaning).Normalized() : Vector3::Up;
    rise = middle ? middle->point.y - here.y : 0;
    if (stance == Vector2())
        return;
    const Vector3 ahead = transform.Forward().Flat().Normalized() * stance.y,
                  aside = transform.Right().Flat().Normalized() * stance.x;
    KeepFromLedges(ahead, aside);
    std::vector<Vector3> feet;
    // The order matters: 0 and 1 are opposite corners, as are 3 and 2, and the cross product of
    // these diagonals has to point up.
    for (const Vector3 offset : {ahead + aside, -ahead - aside, ahead - aside, aside - ahead})
        if (const std::optional<Hit> ground = GroundAt(shift + offset))
            feet.push_back(ground->point - here - shift);
    // With a foot in the air there is no plane to trust, and what the middle gave stays.
    if (feet.size() < 4)
        return;
    const Vector3 plane = Cross(feet[0] - feet[1], feet[3] - feet[2]).Normalized();
    slope = Blend(Vector3::Up, plane, leaning).Normalized();
    // As high as the foot needs that would sink deepest.
    rise = -Reach;
    for (const Vector3 foot : feet)
        rise = std::max(rise, Dot(foot, slope) / slope.y);
}

void UnitGait::Rock(Vector3 push, float degreesASecond) {
    // The axis lies across the push. A shot's push backward, (0, 0, -1) here, gives (-1, 0, 0),
    // against the slump's tilt. Speeds add up if shots follow quickly.
    tilt.speed += Cross(Vector3::Up, transform.DirectionToLocal(push.Flat().Normalized())) * degreesASecond;
}

void UnitGait::CatchUp(Vector3 way) {
    constexpr float LongestStep = 3;
    // Has to be called after the unit was moved, as the model went along with it. This puts the
    // model back where it was seen, and Stand brings it home bit by bit.
    const Vector3 seen = model->transform.Position() - way.Flat();
    if (unit && !unit->flyingRoot && model->IsSeen() &&
        Distance(seen.Flat(), transform.Position().Flat()) < LongestStep)
        model->transform.SetPosition(seen);
}

void UnitGait::Stand() {
    constexpr float Stride = 0.7f, WideTurn = 20, SidewaysPace = 2, SlumpDegrees = 9;
    const bool hasTurned = stance != Vector2() && Angle(transform.Forward(), probedAlong) > WideTurn;
    // The rays are cast anew after 0.7 of way, or for a large body after a turn of 20 degrees.
    // probedAt starts far off, so the first call looks at once.
    if (hasTurned || Distance(transform.Position(), probedAt) > Stride) {
        probedAt = transform.Position();
        probedAlong = transform.Forward();
        LookAtGround();
    }
    const float share = 8 * FrameTime();
    shownSlope = Blend(shownSlope, slope, share).Normalized();
    lean = Quaternion::FromTo(Vector3::Up, transform.DirectionToLocal(shownSlope));
    Transform& body = model->transform;
    tilt.Go(Vector3::Right * (SlumpDegrees * slumped), FrameTime());
    // Read from the right: the model turns by its twist, rocks, then leans with the ground.
    const Quaternion turn = lean * Quaternion::Euler(tilt.offset) * Quaternion::Euler(0, twist, 0);
    shownShift = MoveToward(shownShift, shift, SidewaysPace * FrameTime());
    const Vector3 place = Vector3::Up * rise + transform.DirectionToLocal(shownShift);
    if (IsNear(body.LocalRotation(), turn) && Distance(body.LocalPosition(), place) < 0.005f)
        return;
    body.SetLocalPlace(Blend(body.LocalPosition(), place, share), turn, body.LocalScale());
}

void UnitGait::LieDown() {
    // Has to come first, as LookAtGround blends the slope by it.
    leaning = 1;
    LookAtGround();
}

void UnitGait::StayBehind() {
    // It may have fallen while nobody looked.
    shownSlope = slope;
    if (!unit->flyingRoot)
        Stand();
    SetEnabled(false);
}

void UnitGait::Bank(Vector3 velocity) {
    constexpr float DegreesPerSpeed = 3;
    // With leaning at 1, a speed of 5 ahead pitches it by 15 degrees, and 2 to the right rolls it
    // by -18. A dead one turns to the slope that LieDown found.
    const Vector3 own = transform.DirectionToLocal(velocity) * (DegreesPerSpeed * leaning);
    const Quaternion goal = unit->IsDead ? Quaternion::FromTo(Vector3::Up, transform.DirectionToLocal(slope))
                                         : Quaternion::Euler(own.z, 0, -3 * own.x);
    lean = Blend(lean, goal, 4 * FrameTime());
    model->transform.SetLocalRotation(lean * Quaternion::Euler(0, twist, 0));
}

void UnitGait::Drop() {
    constexpr float Gravity = 14, Belly = 0.3f;
    Transform& body = unit->flyingRoot->transform;
    fallingSpeed += Gravity * FrameTime();
    // From 7.3 it falls the 7 down to its belly's height in about a second, as 14 / 2 * 1 * 1 = 7.
    body.SetLocalPosition(Vector3::Up * std::max(body.LocalPosition().y - fallingSpeed * FrameTime(), Belly));
}

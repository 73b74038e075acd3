/*
 * Makes a unit's body fit the way it really moves. Each frame takes pace and turning from the
 * change of place and direction, not from orders, and hands them to the animator. Walkers lean
 * with the ground, flyers bank into their flight and sink when dead. What only concerns the look
 * of the model is skipped while it is not seen.
 */
#include "game/vehicles_ai/unit_ai/UnitGait.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Drawn.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

void UnitGait::Describe(ClassOf<UnitGait>& it) {
    it.Field("model", &UnitGait::model);
    it.Field("leaning", &UnitGait::leaning);
}

void UnitGait::OnFirstFrame() {
    unit = object.Get<TalvecAISystem>();
    lastPlace = transform.Position();
    lastForward = transform.Forward();
}

void UnitGait::OnFrame() {
    // What is faster than this was put there.
    constexpr float FastestPace = 30;
    // Avoids a division by zero; lastPlace stays, so the way counts in the next frame.
    if (FrameTime() <= 0)
        return;
    const Vector3 here = transform.Position();
    Vector3 velocity = (here - std::exchange(lastPlace, here)) / FrameTime();
    if (velocity.Length() > FastestPace)
        velocity = Vector3::Zero;
    pace = Blend(pace, velocity.Length(), 12 * FrameTime());
    // The clips know the stride of the model as it was made.
    unit->AIAnimator->Set("Speed", pace / model->transform.LocalScale().z);

    if (!unit->flyingRoot)
        StepAround();
    else if (unit->IsDead)
        Drop();
    if (!model->IsSeen())
        return;
    if (unit->flyingRoot)
        Bank(velocity);
    else
        Stand();
}

void UnitGait::StepAround() {
    constexpr float Standing = 0.5f, SlowestTurn = 25;
    const Vector3 forward = transform.Forward();
    const float turned = SignedAngle(std::exchange(lastForward, forward), forward, Vector3::Up);
    turning = Blend(turning, turned / FrameTime(), 12 * FrameTime());
    unit->AIAnimator->Set("Turn", turning);
    // Steps on the spot only when it stands and turns fast enough: 60 degrees a second gives 1 at
    // rest and 0 while walking.
    const int now = pace > Standing || std::abs(turning) < SlowestTurn ? 0 : turning < 0 ? -1 : 1;
    // The animator is told only when the side changes.
    if (std::exchange(side, now) == now)
        return;
    unit->AIAnimator->Set("Turn Left", now < 0);
    unit->AIAnimator->Set("Turn Right", now > 0);
}

void UnitGait::Stand() {
    constexpr int GroundLayer = 12;
    constexpr float Stride = 0.7f, Reach = 0.6f;
    const Vector3 here = transform.Position();
    // Casts a ray only after 0.7 m of way, so a unit that stands costs none.
    if (Distance(here, probedAt) > Stride) {
        probedAt = here;
        const std::optional<Hit> ground = physics->Ray(here + Vector3::Up * Reach, -Vector3::Up, 2 * Reach,
                                                       LayerBit(GroundLayer), Triggers::Skip);
        // With leaning at 0 it stays upright, with 1 it follows the ground fully.
        slope = ground ? Blend(Vector3::Up, ground->normal, leaning).Normalized() : Vector3::Up;
        rise = ground ? ground->point.y - here.y : 0;
    }
    Transform& body = model->transform;
    // The slope is kept in world space and converted each frame, so the lean stays right while the
    // unit turns.
    const Quaternion lean = Quaternion::FromTo(Vector3::Up, transform.DirectionToLocal(slope));
    const Vector3 foot = Vector3::Up * rise;
    if (IsNear(body.LocalRotation(), lean) && std::abs(body.LocalPosition().y - rise) < 0.005f)
        return;
    const float share = 8 * FrameTime();
    body.SetLocalPlace(Blend(body.LocalPosition(), foot, share), Blend(body.LocalRotation(), lean, share),
                       body.LocalScale());
}

void UnitGait::Bank(Vector3 velocity) {
    constexpr float DegreesPerSpeed = 3;
    // At 5 m/s ahead and leaning 1 the nose tips by 15 degrees; sideways counts three times as
    // much.
    const Vector3 own = transform.DirectionToLocal(velocity) * (DegreesPerSpeed * leaning);
    model->transform.SetLocalRotation(
        Blend(model->transform.LocalRotation(), Quaternion::Euler(own.z, 0, -3 * own.x), 4 * FrameTime()));
}

void UnitGait::Drop() {
    constexpr float Gravity = 14, Belly = 0.3f;
    Transform& body = unit->flyingRoot->transform;
    fallingSpeed += Gravity * FrameTime();
    // Height is measured from the unit's own origin, and the fall ends at 0.3 m.
    body.SetLocalPosition(Vector3::Up * std::max(body.LocalPosition().y - fallingSpeed * FrameTime(), Belly));
}

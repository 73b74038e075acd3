/*
 * Turns a creature's head to its enemy by fading the weight of a LookAt, and swings it during long
 * attacks. Each frame Follow chooses the target and places a gaze point that hangs under a pivot;
 * OnFrame then hands the target on and moves the weight. Without a unit, the preset target is
 * kept.
 */
#include "game/actors/orders/LookAtTargetInRange.h"

#include "engine/Game.h"
#include "engine/animation/LookAt.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Drawn.h"
#include "game/units/TalvecAISystem.h"

void LookAtTargetInRange::Describe(ClassOf<LookAtTargetInRange>& it) {
    it.Field("lookAtComponent", &LookAtTargetInRange::lookAtComponent);
    it.Field("talvecComponent", &LookAtTargetInRange::talvecComponent);
    it.Field("_target", &LookAtTargetInRange::_target);
    it.Field("targetFollower", &LookAtTargetInRange::targetFollower);
    it.Field("_speed", &LookAtTargetInRange::_speed);
    it.Field("amplitude", &LookAtTargetInRange::amplitude);
    it.Field("speed", &LookAtTargetInRange::speed);
    it.Field("timeToStartMovement", &LookAtTargetInRange::timeToStartMovement);
}

void LookAtTargetInRange::OnFirstFrame() {
    targetObject = CreateEmpty("Gaze", {.parent = targetFollower});
    model = lookAtComponent->object.Get<Drawn>();
    lookAtComponent->weight = 0;
}

void LookAtTargetInRange::OnFrame() {
    constexpr float SecondsToTurn = 0.4f;
    if (talvecComponent)
        Follow(*talvecComponent);
    // With no target the LookAt keeps its last one, so the head eases away from it while the
    // weight falls. A full change takes 0.4 seconds: a frame of 0.1 moves the weight by 0.25.
    if (_target)
        lookAtComponent->target = _target;
    lookAtComponent->weight =
        Clamp01(lookAtComponent->weight + (_target ? 1 : -1) * FrameTime() / SecondsToTurn);
    lookAtComponent->SetEnabled(lookAtComponent->weight > 0 && (!model || model->IsSeen()));
}

void LookAtTargetInRange::Follow(TalvecAISystem& unit) {
    const Ref<ZelvorActor> enemy = unit.GetCurrentTargetActor();
    _target = enemy ? targetObject : nullptr;
    if (!enemy)
        return;
    movementTimer = unit.Attacking ? movementTimer + FrameTime() : 0;
    const bool sweeps = unit.Attacking && movementTimer >= timeToStartMovement;

    const float swing = PingPong(static_cast<float>(Game::Current()->clock.Now()) * speed, 1);
    // The curve slows the swing at both ends: a swing of 0.25 becomes about 0.16, which puts yaw
    // near -69 degrees with an amplitude of 100.
    const float yaw = sweeps ? Blend(-amplitude, amplitude, swing * swing * (3 - 2 * swing)) : 0;
    Transform& pivot = targetFollower->transform;
    pivot.SetRotation(Blend(pivot.Rotation(), Quaternion::Euler(0, yaw, 0), FrameTime() * _speed));
    // During a sweep the point isn't placed on the enemy, so the turning pivot carries it along.
    if (sweeps)
        return;
    const bool hasHitPoint = unit.TargetTalvec && enemy->actorNameId != ZelvorActor::ActorNameId::BugBomb;
    targetObject->transform.SetPosition(hasHitPoint
                                            ? unit.TargetTalvec->HitPointTransform->transform.Position()
                                            : enemy->GetPreferredTargetPoint());
}

/*
 * Runs a guarding eye as a state machine that the master drives and every peer plays. OnFrame
 * counts the time in the present state; on the master, Decide compares it with the timers and
 * sends most steps to all as remote calls, which change the state through Enter. The round is
 * waking, charging, firing, cooldown and searching, and from there charging again or sleep. Firing
 * ends by a delayed StopShooting on each peer, not by Decide. Each frame MoveBody, Gaze and Burn
 * turn the state, isAwake and target into movement and beam.
 */
#include "game/actors/hive/AlienSentinel.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/effects/Particles.h"
#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/turrets/LineOfFire.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/units/Targets.h"

void AlienSentinel::Describe(ClassOf<AlienSentinel>& it) {
    it.Inherits<ZelvorStructure>();
    it.Field("damage", &AlienSentinel::damage);
    it.Field("detectionRadius", &AlienSentinel::detectionRadius);
    it.Field("detectionFrequency", &AlienSentinel::detectionFrequency);
    it.Field("chargingTimer", &AlienSentinel::chargingTimer);
    it.Field("cooldownTimer", &AlienSentinel::cooldownTimer);
    it.Field("awakeningTimer", &AlienSentinel::awakeningTimer);
    it.Field("backToSleepTimer", &AlienSentinel::backToSleepTimer);
    it.Field("goingBackToSleepTimer", &AlienSentinel::goingBackToSleepTimer);
    it.Field("regenValue", &AlienSentinel::regenValue);
    it.Field("regenTimer", &AlienSentinel::regenTimer);
    it.Field("turnSpeed", &AlienSentinel::turnSpeed);
    it.Field("sentinelBody", &AlienSentinel::sentinelBody);
    it.Field("sleepingTransform", &AlienSentinel::sleepingTransform);
    it.Field("awakenTransform", &AlienSentinel::awakenTransform);
    it.Field("sentinelColliders", &AlienSentinel::sentinelColliders);
    it.Field("sentinelHead", &AlienSentinel::sentinelHead);
    it.Field("sphereTransform", &AlienSentinel::sphereTransform);
    it.Field("fireFx", &AlienSentinel::fireFx);
    it.Field("burnFx", &AlienSentinel::burnFx);
    it.Field("chargingFx", &AlienSentinel::chargingFx);
    it.Field("risingSound", &AlienSentinel::risingSound);
    it.Field("chargingSound", &AlienSentinel::chargingSound);
    it.Field("firingSound", &AlienSentinel::firingSound);
    it.Field("rigidbodies", &AlienSentinel::rigidbodies);
    it.Field("rbDirection", &AlienSentinel::rbDirection);
    it.Remote("AwakenNetworked", &AlienSentinel::AwakenNetworked, From::Master);
    it.Remote("GoBackToSleepNetworked", &AlienSentinel::GoBackToSleepNetworked, From::Master);
    it.Remote("SetTargetDetected", &AlienSentinel::SetTargetDetected, From::Master);
    it.Remote("FireNetworked", &AlienSentinel::FireNetworked, From::Master);
}

void AlienSentinel::OnFirstFrame() {
    DeathEvent.Add(*this, &AlienSentinel::DespawnSentinel);
    Darken();
}

void AlienSentinel::TellNewcomer(int player) {
    ZelvorStructure::TellNewcomer(player);
    // A sleeping one needs no word, since a new copy starts asleep. An awake one rises at the
    // newcomer's and falls into step with the master's next call.
    if (isAwake && network->Room().IsMaster())
        Call(Receivers::Player(player), &AlienSentinel::AwakenNetworked);
}

Vector3 AlienSentinel::GetPreferredTargetPoint() {
    return isAwake ? sentinelHead->transform.Position() : ZelvorStructure::GetPreferredTargetPoint();
}

void AlienSentinel::OnFrame() {
    if (IsDead)
        return;
    if (AppSettings::instance && AppSettings::instance->gameState == GameState::GameEnded) {
        Darken();
        return;
    }
    // Counted on every peer, so that one that becomes the master in the middle of a state goes on
    // with the time already passed.
    stateSeconds += FrameTime();
    if (network->Room().IsMaster() && !AskMatch::IsBeforeStart())
        Decide();
    MoveBody();
    // The eye turns before the beam is cast, so that the beam follows this frame's gaze.
    Gaze();
    if (currentState == SentinelState::Firing)
        Burn();
}

// ---- The master

void AlienSentinel::Decide() {
    switch (currentState) {
        case SentinelState::Sleeping:
            return Sleep();
        case SentinelState::Awakening:
            // The target may have gone while the sentinel rose; then 0 is sent for its id, and it
            // charges all the same.
            if (stateSeconds >= awakeningTimer)
                Call(To::All, &AlienSentinel::SetTargetDetected, target ? target->id : 0);
            return;
        case SentinelState::Charging:
            // By default the first shot after waking takes 4 seconds to charge. With the target at
            // 10 metres the next ones take 4 * 0.2 = 0.8.
            if (stateSeconds >= chargingTimer * (shots > 0 ? Haste() : 1))
                Call(To::All, &AlienSentinel::FireNetworked);
            return;
        case SentinelState::Firing:
            return;
        case SentinelState::Cooldown:
            // The first shot is counted already when its cooldown runs, hence the 1 here: that
            // cooldown lasts the full 5 seconds, and later ones with a target at 10 metres last 1.
            if (stateSeconds >= cooldownTimer * (shots > 1 ? Haste() : 1))
                Enter(SentinelState::SearchingTarget);
            return;
        case SentinelState::SearchingTarget:
            return Search();
        case SentinelState::ToSleep:
            if (stateSeconds >= goingBackToSleepTimer)
                Enter(SentinelState::Sleeping);
            return;
    }
}

void AlienSentinel::Sleep() {
    if ((regenSeconds += FrameTime()) >= regenTimer) {
        regenSeconds = 0;
        if (CurrentHealth < StartingHealth)
            RestoreHealthToActor(regenValue);
    }
    if (FindsTarget())
        Call(To::All, &AlienSentinel::AwakenNetworked);
}

void AlienSentinel::Search() {
    if (FindsTarget())
        Call(To::All, &AlienSentinel::SetTargetDetected, target->id);
    else if (stateSeconds >= backToSleepTimer)
        Call(To::All, &AlienSentinel::GoBackToSleepNetworked);
}

bool AlienSentinel::FindsTarget() {
    // The frequency is in fact the seconds between two looks. Time counts only while this is
    // called, that is, asleep or searching.
    if ((searchSeconds += FrameTime()) < detectionFrequency)
        return false;
    searchSeconds = 0;
    SelectTarget();
    return bool(target);
}

void AlienSentinel::SelectTarget() {
    target = nullptr;
    const Vector3 eye = sphereTransform->transform.Position();
    for (const Ref<ZelvorActor>& other : livingActors->OthersWithin(teamId, eye, detectionRadius)) {
        if (other->isInvisible || other->isInVehicle || other->teamId == NoTeam ||
            other->actorType == ActorType::Reward)
            continue;
        const Vector3 way = AimPointOf(*other) - eye;
        const std::optional<Hit> hit = FirstInLineOfFire(eye, way.Normalized(), way.Length(), *this);
        // Nothing in the way counts as a clear line, and so does hitting the wanted actor first.
        // Each actor that passes replaces the one before, so the last of the list stays.
        if (!hit || Of(hit->collider->object) == other)
            target = other;
    }
}

float AlienSentinel::Haste() const {
    const float distance = target ? Distance(target->transform.Position(), transform.Position()) : INFINITY;
    return distance < 15 ? 0.2f : distance < 30 ? 0.5f : distance < 50 ? 0.8f : 1;
}

// ---- Every peer

void AlienSentinel::Enter(SentinelState state) {
    currentState = state;
    stateSeconds = 0;
    if (const Ref<Animator> lids = sentinelHead->Get<Animator>()) {
        lids->Set("Awake", state != SentinelState::Sleeping && state != SentinelState::ToSleep);
        lids->Set("Charging", state == SentinelState::Charging);
        lids->Set("Firing", state == SentinelState::Firing);
    }
}

void AlienSentinel::AwakenNetworked() {
    Enter(SentinelState::Awakening);
    object.Get<SoundSource>()->PlayOnce(risingSound);
    isAwake = true;
    shots = 0;
    // A call that arrives after the death must not bring the colliders back.
    for (const Ref<Collider>& collider : sentinelColliders)
        collider->SetEnabled(!IsDead);
}

void AlienSentinel::GoBackToSleepNetworked() {
    Enter(SentinelState::ToSleep);
    isAwake = false;
    target = nullptr;
    for (const Ref<Collider>& collider : sentinelColliders)
        collider->SetEnabled(false);
}

void AlienSentinel::SetTargetDetected(int viewId) {
    if (IsDead)
        return;
    Enter(SentinelState::Charging);
    target = Find(viewId);
    chargingFx->Play();
    object.Get<SoundSource>()->Play(chargingSound);
}

void AlienSentinel::FireNetworked() {
    constexpr float BeamSeconds = 0.4f;
    if (IsDead)
        return;
    Enter(SentinelState::Firing);
    ++shots;
    damagedActor = false;
    chargingFx->Stop();
    fireFx->SetActive(true);
    object.Get<SoundSource>()->Play(firingSound);
    Delay(BeamSeconds, &AlienSentinel::StopShooting);
}

void AlienSentinel::StopShooting() {
    Darken();
    // A later call from the master may have moved the state on within the 0.4 seconds; it must not
    // be pulled back into Cooldown.
    if (currentState == SentinelState::Firing)
        Enter(SentinelState::Cooldown);
}

void AlienSentinel::Darken() {
    chargingFx->Stop();
    fireFx->SetActive(false);
    burnFx->SetActive(false);
}

void AlienSentinel::DespawnSentinel() {
    Darken();
    // These go off before those of the parts go on below. A collider that belongs to both must end
    // up on, or its part would fall through the ground.
    for (const Ref<Collider>& collider : sentinelColliders)
        collider->SetEnabled(false);
    // Asleep they are in the ground.
    if (!isAwake)
        return;
    for (const Ref<RigidBody>& part : rigidbodies) {
        for (const Ref<Collider>& collider : part->object.GetAll<Collider>())
            collider->SetEnabled(true);
        part->SetKinematic(false);
    }
}

void AlienSentinel::OnFatalBlow(float impactForce, Vector3 point, Vector3 direction) {
    constexpr float Head = 0.9f, Leverage = 5, FastestThrow = 12;
    ZelvorStructure::OnFatalBlow(impactForce, point, direction);
    // What has no point of its own lands on the eye.
    if (rigidbodies.empty() || Distance(point, sentinelHead->transform.Position()) < Head) {
        sentinelHead->SetActive(false);
        return;
    }
    // An empty list has returned above, and must, since min needs at least one part.
    RigidBody& hitObject = *std::ranges::min(rigidbodies, {}, [&](const Ref<RigidBody>& part) {
        return Distance(part->transform.Position(), point);
    });
    // A force of 50 on a part of mass 10 gives 50 * 5 / 10 = 25 times rbDirection, by default 2.5
    // upward. A force of 500 would give 25, which the next line cuts to 12.
    const Vector3 velocity = rbDirection * (impactForce * Leverage / hitObject.Mass());
    hitObject.SetVelocity(MoveToward(Vector3::Zero, velocity, FastestThrow));
}

void AlienSentinel::MoveBody() {
    constexpr float Seconds = 1.5f;
    const Vector3 up = awakenTransform->transform.Position(), down = sleepingTransform->transform.Position();
    Transform& body = sentinelBody->transform;
    // The speed makes the whole way take 1.5 seconds whatever its length: 3 metres go at 2 metres
    // a second. The default awakeningTimer is as long, so that the eye is up when it starts to
    // charge.
    if (const Vector3 goal = isAwake ? up : down; !IsNear(body.Position(), goal))
        body.SetPosition(MoveToward(body.Position(), goal, Distance(up, down) / Seconds * FrameTime()));
}

void AlienSentinel::Gaze() {
    if (!isAwake || !target)
        return;
    Transform &body = sentinelBody->transform, &eye = sentinelHead->transform;
    const Vector3 way = BurningPoint() - eye.Position();
    const Quaternion gaze = TurnToward(eye.Rotation(), Quaternion::Look(way), turnSpeed * FrameTime());
    // The eye hangs on the body and is carried along when that turns, so its own rotation has to
    // be set after the body's.
    body.SetRotation(Quaternion::Look(gaze.Forward().Flat()));
    eye.SetRotation(gaze);
}

Vector3 AlienSentinel::BurningPoint() const {
    // A beam into the eyes is seen from its end, as a dot.
    constexpr float FromEyesToWaist = 0.7f;
    const Vector3 point = AimPointOf(*target);
    return target->actorType == ActorType::Player ? point - Vector3::Up * FromEyesToWaist : point;
}

void AlienSentinel::Burn() {
    constexpr float LongestBeam = 100, ImpactForce = 500;
    const Transform& eye = sentinelHead->transform;
    const std::optional<Hit> hit = FirstInLineOfFire(eye.Position(), eye.Forward(), LongestBeam, *this);
    // The beam inherits the scale of the eye, which is divided out here: a hit at 30 metres under
    // an eye of scale 2 needs 15.
    fireFx->transform.SetLocalScale({1, 1, (hit ? hit->distance : LongestBeam) / eye.WorldScale().z});
    burnFx->SetActive(hit.has_value());
    if (hit)
        burnFx->transform.SetPosition(hit->point);

    const Ref<ZelvorActor> victim = hit ? Of(hit->collider->object) : nullptr;
    // Every peer marks the shot as spent, though only the master hurts, so that one that becomes
    // the master during the beam does not hurt a second time. The mark waits for a victim: a beam
    // that misses at first can still hurt within its 0.4 seconds.
    if (victim && !std::exchange(damagedActor, true) && network->Room().IsMaster())
        victim->TakePointDamage(damage, DamageType::Plasma, eye.Forward(), *hit, ImpactForce, object, fireFx);
}

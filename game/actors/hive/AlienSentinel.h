#pragma once

#include <vector>

#include "game/actors/ZelvorStructure.h"

class Collider;
class Particles;
class RigidBody;
class SoundSource;

/// The eye that guards a nest. It sleeps in the ground and heals, rises when it sees an enemy, and burns that
/// with a beam: the nearer, the more often. The master decides; every peer shows it, and can go on from
/// there.
class AlienSentinel : public ZelvorStructure {
public:
    static void Describe(ClassOf<AlienSentinel>& it);

    enum class SentinelState { Charging, Firing, Cooldown, Sleeping, Awakening, ToSleep, SearchingTarget };

    // ---- Set by the template. Timers are seconds.

    int damage = 50;
    float detectionRadius = 5, detectionFrequency = 1;
    /// Against targets that are far away.
    float chargingTimer = 4, cooldownTimer = 5;
    float awakeningTimer = 1.5f, backToSleepTimer = 15, goingBackToSleepTimer = 2.5f;
    int regenValue = 2;
    float regenTimer = 1;
    /// Degrees a second at which its gaze follows.
    float turnSpeed = 70;

    /// What moves between the two places.
    Ref<SceneObject> sentinelBody, sleepingTransform, awakenTransform;
    /// On only while it is awake.
    std::vector<Ref<Collider>> sentinelColliders;
    /// The eye, on the body: the beam leaves along its forward.
    Ref<SceneObject> sentinelHead;
    /// From where it looks for enemies, also asleep.
    Ref<SceneObject> sphereTransform;
    /// Below the eye, one metre long.
    Ref<SceneObject> fireFx;
    /// Where the beam ends, while it burns.
    Ref<SceneObject> burnFx;
    Ref<Particles> chargingFx;
    Sound risingSound, chargingSound, firingSound;
    /// The parts of its body, which fall apart at its death.
    std::vector<Ref<RigidBody>> rigidbodies;
    /// Where the part that took the last hit is thrown, by the force of that hit.
    Vector3 rbDirection = Vector3::Up * 0.1f;

    // ---- In the match

    /// Only the master's comes to `Sleeping` and `SearchingTarget` by itself.
    SentinelState currentState = SentinelState::Sleeping;
    Ref<ZelvorActor> target;

    Vector3 GetPreferredTargetPoint() override;

protected:
    void TellNewcomer(int player) override;
    void OnFatalBlow(float impactForce, Vector3 point, Vector3 direction) override;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Decide();
    void Sleep();
    void Search();
    /// Once in a while it looks for a target; true when it has just found one.
    bool FindsTarget();
    void SelectTarget();
    /// The share of its times that it takes with a target so near.
    float Haste() const;
    void Enter(SentinelState state);

    void MoveBody();
    void Gaze();
    /// What the beam is to hit of the target.
    Vector3 BurningPoint() const;
    void Burn();
    void Darken();
    void DespawnSentinel();

    void AwakenNetworked();
    void GoBackToSleepNetworked();
    void SetTargetDetected(int viewId);
    void FireNetworked();
    void StopShooting();

    /// Seconds in its present state, since its last look around, and since it last healed.
    float stateSeconds = 0, searchSeconds = 0, regenSeconds = 0;
    /// Its first shot after waking takes the full times.
    int shots = 0;
    bool isAwake = false;
    /// This shot has hurt somebody already.
    bool damagedActor = false;
};

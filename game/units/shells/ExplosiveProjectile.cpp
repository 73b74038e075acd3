/*
 * Flies a shell along an arc and bursts it on impact, on damage or after twenty seconds. All three
 * go through `ExplodeBase`, where the master alone calls `Explode` on every peer. Each copy then
 * shows the blast, and the owner's copy also hurts the actors in reach, tells the shooter and
 * destroys the shell. `isArmed` lets this happen once.
 */
#include "game/units/shells/ExplosiveProjectile.h"

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/effects/Blast.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/units/shells/Lob.h"

void ExplosiveProjectile::Describe(ClassOf<ExplosiveProjectile>& it) {
    it.Field("damage", &ExplosiveProjectile::damage);
    it.Field("blastRadius", &ExplosiveProjectile::blastRadius);
    it.Field("activationRadius", &ExplosiveProjectile::activationRadius);
    it.Field("explosionPrefab", &ExplosiveProjectile::explosionPrefab);
    it.Field("explosionDecalPrefab", &ExplosiveProjectile::explosionDecalPrefab);
    it.Remote("Explode", &ExplosiveProjectile::Explode, From::Master);
}

void ExplosiveProjectile::OnNetworkCreated(const ValueList& data) {
    object.Get<ZelvorActor>()->DamageEvent.Add(*this, &ExplosiveProjectile::OnDamage);
    // The velocity is read from the creation data, so each copy starts on the same arc.
    velocity = StateReader(data, 0).ReadPlausible();
}

void ExplosiveProjectile::OnFrame() {
    constexpr float SecondsPastShooter = 0.2f, LongestFlight = 20;
    age += FrameTime();
    if (hasLanded || age > LongestFlight) {
        ExplodeBase();
        return;
    }
    const Vector3 fall = Vector3::Up * (-LobGravity * FrameTime());
    // Half of this frame's fall is added to get the mean velocity, which keeps the arc the same at
    // any frame rate. With a gravity of 10 and a frame of 0.1 s, a shell at rest drops 0.05 m.
    const Vector3 from = transform.Position(), step = (velocity + fall / 2) * FrameTime();
    velocity += fall;
    Vector3 to = from + step;
    for (const Hit& hit : physics->RayAll(from, step.Normalized(), step.Length())) {
        const Ref<ZelvorActor> met = ZelvorActor::Of(hit.collider->object);
        // The shell starts close to its shooter, so for the first 0.2 s it passes through them.
        const bool isShooter = met && instigator.Get() == &met->object && age < SecondsPastShooter;
        // The hit boxes of players are triggers too.
        const bool isPlayer = met && met->actorType == ZelvorActor::ActorType::Player;
        if (isShooter || (hit.collider->IsTrigger() && !isPlayer))
            continue;
        // It stops 0.1 off the surface, so the blast doesn't start inside what it hit. The burst
        // follows on the next frame.
        to = hit.point + hit.normal * 0.1f;
        hasLanded = true;
        break;
    }
    transform.SetPlace(to, Quaternion::Look(velocity));
}

void ExplosiveProjectile::OnDamage() {
    constexpr float OddsOfReward = 0.05f;
    // The reward is drawn only while the shell is armed, so damage after the burst brings none.
    if (isArmed && network->Room().IsMaster() && dice->Float() < OddsOfReward)
        network->Create("MineralsReward", transform.Position(), Quaternion::Identity, OwnedBy::Room);
    ExplodeBase();
}

void ExplosiveProjectile::ExplodeBase() {
    if (isArmed && network->Room().IsMaster())
        Call(To::All, &ExplosiveProjectile::Explode);
}

void ExplosiveProjectile::Explode() {
    // The call may come more than once, as a landed shell asks for it each frame. Only the first
    // finds it armed.
    if (!std::exchange(isArmed, false))
        return;
    ShowBlast();
    if (!IsMine())
        return;
    bool hasHit = false;
    // Reach is set by `activationRadius`; `blastRadius` only shapes the damage in `Affect`.
    const Blast blast(transform.Position(), activationRadius);
    for (const Ref<ZelvorActor>& actor : blast.Reached()) {
        // The shell is an actor too and would otherwise count as its own hit.
        if (!actor || &actor->object == &object || actor->actorType == ZelvorActor::ActorType::Reward)
            continue;
        hasHit = true;
        Affect(*actor);
    }
    if (const Ref<TalvecAISystem> shooter = instigator ? instigator->Get<TalvecAISystem>() : nullptr)
        shooter->ProjectileHasCollided(hasHit);
    network->Destroy(object);
}

void ExplosiveProjectile::Affect(ZelvorActor& actor) {
    constexpr float ImpactForce = 500;
    const float distance = Distance(Blast::BodyOf(actor), transform.Position());
    // Damage falls evenly with distance: with 200 and a radius of 10, an actor at 2.5 takes 150.
    // The clamp keeps it from going below zero past the radius.
    const int amount = Truncate(damage * Clamp01(1 - distance / blastRadius));
    // The shell of one who is gone speaks for itself.
    ArmourOf(actor).TakeDamage(amount, DamageType::Explosive, ImpactForce,
                               instigator ? instigator : Ref<SceneObject>(object), object);
}

void ExplosiveProjectile::ShowBlast() const {
    const Vector3 here = transform.Position();
    if (explosionPrefab)
        Create(*explosionPrefab, {.position = here});
    MarkGround(explosionDecalPrefab, here, 2);
}

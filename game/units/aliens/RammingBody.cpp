/*
 * Moves an alien by rigid body from `Launch` until `Settle` finds ground on the paths for it. In
 * between, contacts go two ways: actors are struck, and ground is reported through
 * `TouchedGround`, whose listeners decide when to settle. Copies are steered by `Follow` and
 * `ComeDownAt`. `Launch` must come first, since it sets the unit that the other steps use.
 */
#include "game/units/aliens/RammingBody.h"

#include <algorithm>

#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/physics/RigidBody.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitGait.h"
#include "game/units/UnitMovement.h"

void RammingBody::Launch(Vector3 impulse, Vector3 turns, int amount) {
    // The unit is looked up on the first launch only, so that `FallOn` is added to its death event
    // once.
    if (!unit) {
        unit = object.Get<TalvecAISystem>();
        unit->DeathEvent.Add(*this, &RammingBody::FallOn);
    }
    damage = amount;
    seconds = 0;
    struck.clear();
    solids = object.GetAll<Collider>();
    // Only colliders that are on now are kept, so `FallOn` can't switch on one that was off before
    // the leap.
    std::erase_if(solids, [](const Ref<Collider>& collider) { return !collider->IsOn(); });
    // An impulse straight up has no direction to face, so the present rotation stays.
    heading = impulse.Flat() == Vector3::Zero ? transform.Rotation() : Quaternion::Look(impulse.Flat());
    transform.SetRotation(heading);
    SetEnabled(true);

    unit->attacks->Cancel();
    unit->SetEnabled(false);
    unit->m_NavMeshAgent->SetEnabled(false);
    RigidBody& body = *object.Get<RigidBody>();
    body.SetKinematic(false);
    body.turns = turns;
    body.SetVelocity(Vector3::Zero);
    body.SetTurnVelocity(Vector3::Zero);
    body.AddForce(impulse, Push::Impulse);
}

bool RammingBody::Settle(Vector3 point, float within) {
    Agent& agent = *unit->m_NavMeshAgent;
    const std::optional<Vector3> ground = Paths::instance->NearestPoint(point, within, agent.kind);
    if (!ground || unit->IsDead)
        return false;
    // The middle is taken before the body is moved, as the gait needs the whole shift from there
    // to the ground.
    const Vector3 middle = Middle();
    SetEnabled(false);
    object.Get<RigidBody>()->SetKinematic(true);
    transform.SetPlace(*ground, heading);
    object.Get<UnitGait>()->CatchUp(*ground - middle);
    agent.SetEnabled(true);
    unit->SetEnabled(true);
    if (!unit->IsInCombat())
        unit->movement->Return();
    return true;
}

Vector3 RammingBody::Middle() const {
    // A ball has its feet anywhere.
    return solids.empty() ? transform.Position() : solids.front()->WorldBounds().Centre();
}

Vector3 RammingBody::Velocity() const {
    return object.Get<RigidBody>()->Velocity();
}

// Within two metres the gap is closed by speed: 1 m behind adds 5 m/s. Beyond that the copy is put
// in place and takes the whole velocity, the vertical part included.
void RammingBody::Follow(Vector3 place, Vector3 velocity) {
    constexpr float SharePerSecond = 5, TooFarToSteer = 2;
    const Vector3 way = (place - transform.Position()).Flat();
    const bool isFar = way.Length() > TooFarToSteer;
    if (isFar)
        PutAt(place);
    // It comes down by itself, so that it lands on its own ground.
    object.Get<RigidBody>()->SetVelocity(
        isFar ? velocity : velocity.Flat() + way * SharePerSecond + Vector3::Up * Velocity().y);
}

void RammingBody::PutAt(Vector3 place) {
    const Vector3 way = place - transform.Position();
    transform.SetPosition(place);
    object.Get<UnitGait>()->CatchUp(way);
}

void RammingBody::ComeDownAt(Vector3 place) {
    // The rest of a short way it runs.
    constexpr float ShortWay = 5;
    // This has the height of the landing place, so the distance measured next is a level one.
    const Vector3 below{transform.Position().x, place.y, transform.Position().z};
    if (Distance(below, place) < ShortWay)
        TouchedGround.Raise(below);
    // A listener may have settled it at the nearer point, which switches this off. Otherwise it is
    // moved to the exact place and reported again.
    if (!IsOn())
        return;
    PutAt(place);
    TouchedGround.Raise(place);
}

void RammingBody::FallOn() {
    // Death has taken its colliders, and it would sink through the ground.
    if (IsOn())
        for (const Ref<Collider>& collider : solids)
            collider->SetEnabled(true);
}

void RammingBody::OnTouch(const Contact& contact) {
    Strike(contact.other.object);
}

void RammingBody::OnEnter(const Contact& contact) {
    Strike(contact.other.object);
}

void RammingBody::OnTouching(const Contact& contact) {
    const LayerMask ground = LayersNamed({"Ground", "TeleportPoints"});
    if (ground & LayerBit(contact.other.object.layer) && !contact.points.empty())
        TouchedGround.Raise(contact.points.front().position);
}

// Both kinds of contact end here, and one body may have many parts, so `struck` holds the actors
// already hurt since the launch.
void RammingBody::Strike(SceneObject& part) {
    const Ref<ZelvorActor> victim = ZelvorActor::Of(part);
    if (!victim || victim == unit || unit->IsDead || !IsMine() || std::ranges::count(struck, victim) > 0)
        return;
    struck.push_back(victim);
    ArmourOf(*victim).TakeDamage(damage, DamageType::Melee, 1, object, object);
}

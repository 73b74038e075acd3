/*
 * Takes a unit or prop through three states that the peers share: held, falling and standing.
 * `Grab` or `AddImpulse` asks for the first, `Hurl` or `Release` for the second and `Land` for the
 * third, by remote calls whose handlers check the caller. `isGrabbed` spans the first two states
 * and `isHeld` only the first, while `justReleased` marks a fall that has not hit anything yet.
 * `OnFrame` and the contacts run the fall, and the peer for which `IsJudge` holds decides the
 * damage and the landing.
 */
#include "game/weapons/force/GravityGrabbable.h"

#include "engine/maths/Numbers.h"
#include "engine/network/Follower.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/MayCaller.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitMovement.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/WeaponLayers.h"

namespace {

/// Metres from walkable ground within which what is let go stands at once, and what still moves does.
constexpr float StandsWithin = 2, LandsWithin = 0.5f;
constexpr float RestingSpeed = 1.5f, FastestThrow = 200, SpeedLeftAfterImpact = 0.3f;
constexpr float SecondsOfAShove = 0.1f, SecondsOfAFlyersFall = 0.8f;
// The first serves twice: as the limit of a fall, and as the wait before `CheckStranded` where no
// walkable ground is near.
constexpr float SecondsOffTheGround = 10, SecondsStranded = 30;
/// Then a shove is over also where its end has not been heard of, and the owner lands what its holder leaves
/// in the air.
constexpr float LongestShove = 1, LongestFall = 15;
/// As far as the beam of the gravity gun, and a step.
constexpr float FarthestGrab = 110;
/// An energy pulse reaches a few metres, and both have moved on since.
constexpr float FarthestShove = 20, FastestShove = 30;
constexpr int FatalDamage = 5000;

}  // namespace

void GravityGrabbable::Describe(ClassOf<GravityGrabbable>& it) {
    it.Field("gravityPull", &GravityGrabbable::gravityPull);
    it.Field("dragForce", &GravityGrabbable::dragForce);
    it.Field("damageImpactMultiplier", &GravityGrabbable::damageImpactMultiplier);
    it.Field("resetRotationOnRelease", &GravityGrabbable::resetRotationOnRelease);
    it.Field("unmovable", &GravityGrabbable::unmovable);
    it.Field("componentsToDisable", &GravityGrabbable::componentsToDisable);
    // Whoever holds a thing need not own it, so these are open to anyone and the handlers check
    // the caller themselves.
    it.Remote("GravityGrabNetworked", &GravityGrabbable::GravityGrabNetworked, From::Anyone);
    it.Remote("RestoreGravityGrabNetworked", &GravityGrabbable::RestoreGravityGrabNetworked, From::Anyone);
    it.Remote("RestoreKinematicGrabNetworked", &GravityGrabbable::RestoreKinematicGrabNetworked,
              From::Anyone);
}

void GravityGrabbable::OnCreated() {
    SetEnabled(false);
    rb = object.Get<RigidBody>();
    actor = object.Get<ZelvorActor>();
    navAgent = object.Get<Agent>();
    // From here on, `rb` may be null only where `unmovable` is set, which is why the other methods
    // ask for that first.
    unmovable =
        unmovable || !rb || IsTooHeavy() || (actor && actor->actorType == ZelvorActor::ActorType::Structure);
    if (unmovable)
        return;
    wasKinematic = rb->IsKinematic();
    wasGravityEnabled = rb->useGravity;
    if (actor)
        actor->DeathEvent.Add(*this, &GravityGrabbable::KeepCorpseSolid);
}

bool GravityGrabbable::CanBeGrabbed() const {
    // An agent that is off without a grab belongs to a unit in a leap. During a grab it is off
    // because of the grab, so a falling unit may be caught again.
    const bool leaps = !isGrabbed && navAgent && !navAgent->IsEnabled();
    return !isHeld && !leaps && !IsTooHeavy() && !(actor && actor->IsDead);
}

bool GravityGrabbable::IsTooHeavy() const {
    return actor && actor->actorSize == ZelvorActor::ActorSize::Big;
}

// ---- What the holder asks for

void GravityGrabbable::Grab(Ref<SceneObject> instigator) {
    Call(To::All, &GravityGrabbable::GravityGrabNetworked, Vector3::Zero);
    // `GravityGrabNetworked` clears the thrower, so it is named after the call; set before, it
    // would be lost. Only this peer knows it.
    thrower = instigator;
}

void GravityGrabbable::AddImpulse(Vector3 force, Ref<SceneObject> instigator) {
    if (unmovable || !CanBeGrabbed())
        return;
    // Impulse over mass is speed: 25 newton seconds on 5 kg give 5 m/s. A force of zero would be
    // taken for a grab.
    Call(To::All, &GravityGrabbable::GravityGrabNetworked, force / rb->Mass());
    thrower = instigator;
    Delay(SecondsOfAShove, &GravityGrabbable::Release);
}

void GravityGrabbable::Release() {
    // This ends the hold first. The holder remains the judge of the fall and may therefore land it
    // at once. Something unmovable has landed already, and `isGrabbed` stops the rest.
    Hurl(Vector3::Zero);
    if (!isGrabbed || !IsJudge())
        return;
    if (const std::optional<Vector3> ground = GroundWithin(StandsWithin))
        Land(*ground);
}

void GravityGrabbable::Hurl(Vector3 extraVelocity) {
    if (!isHeld || !IsJudge())
        return;
    if (unmovable)
        return Land(transform.Position());
    // Place and velocity go along, so that the fall starts alike on all peers.
    Call(To::All, &GravityGrabbable::RestoreGravityGrabNetworked, transform.Position(),
         rb->Velocity() + extraVelocity);
}

void GravityGrabbable::Land(Vector3 place) {
    Call(To::All, &GravityGrabbable::RestoreKinematicGrabNetworked, place, transform.Rotation());
}

// ---- On every peer

void GravityGrabbable::GravityGrabNetworked(Vector3 velocity) {
    const int caller = network->Caller().player;
    // No velocity means a grab, some velocity a shove. Between two callers the lower number wins:
    // where 2 came first, 3 is refused, and where 3 came first, 2 takes over, so both orders end
    // with 2.
    const bool isShove = velocity != Vector3::Zero;
    // Two who reach for it at once hear of each other in opposite order, and must still agree.
    if (!IsPlausible(velocity) || (isHeld && holder < caller) || (actor && actor->IsDead) || IsTooHeavy() ||
        !MayCaller::Reach(transform.Position(), isShove ? FarthestShove : FarthestGrab))
        return;
    isShoved = isShove;
    if (!isShoved)
        TakeFromOtherHolds(caller);
    secondsHeld = 0;
    holder = caller;
    thrower = nullptr;
    isHeld = true;
    justReleased = false;
    // A check left from the last landing would otherwise judge it, and perhaps get rid of it,
    // while it is held.
    CancelDelays(&GravityGrabbable::CheckStranded);
    // Only for the first grab since it stood. One that is caught in its fall has its parts off
    // already; listing them again would find none enabled, and none would be switched on at the
    // landing.
    if (!std::exchange(isGrabbed, true)) {
        grabbedAt = transform.Position();
        resting = componentsToDisable;
        if (!unmovable)
            resting.insert(resting.end(), {navAgent, object.Get<TalvecAISystem>(), object.Get<Follower>()});
        // What was off before the grab is dropped from the list, so that landing doesn't switch it
        // on.
        std::erase_if(resting, [](const Ref<Component>& part) { return !part || !part->IsEnabled(); });
        for (const Ref<Component>& part : resting)
            part->SetEnabled(false);
        network->PlayerInScene.Add(*this, &GravityGrabbable::TellNewcomer);
        SetEnabled(true);
    }
    // 25 newton seconds on 0.5 kg would make 50 m/s, and are cut to 30 in the same direction.
    if (!unmovable)
        Loosen(MoveToward({}, velocity, FastestShove));
}

void GravityGrabbable::TakeFromOtherHolds(int player) const {
    for (const Ref<GravityGrabbable>& other : FindAll<GravityGrabbable>())
        if (other.Get() != this && other->IsHeldBy(player) && !other->isShoved)
            other->Fall();
}

void GravityGrabbable::Loosen(Vector3 velocity) {
    if (actor && actor->talvecRef)
        actor->talvecRef->attacks->Cancel();
    // The object moves up to the body that is seen, and the body to its middle, so that the
    // physics act where the flyer appears to be. `Stand` parts them again.
    if (const Ref<SceneObject> flyer = FlyingRoot()) {
        transform.SetPosition(flyer->transform.Position());
        flyer->transform.SetLocalPosition({});
    }
    // Remembered for `KeepCorpseSolid` and `Stand`, which switch just these on and off if it dies
    // meanwhile.
    solids = object.GetAllBelow<Collider>();
    std::erase_if(solids, [](const Ref<Collider>& solid) { return !solid->IsOn() || solid->IsTrigger(); });
    rb->SetKinematic(false);
    // Without gravity until `Fall`, also during a shove.
    rb->useGravity = false;
    rb->SetVelocity(velocity);
    rb->SetTurnVelocity({});
}

void GravityGrabbable::RestoreGravityGrabNetworked(Vector3 place, Vector3 velocity) {
    // Only the holder may let go, and only once: after `Fall` it is held by nobody, and a repeated
    // call is ignored.
    if (!IsHeldBy(network->Caller().player) || unmovable || !IsPlausible(place) || !IsPlausible(velocity))
        return;
    transform.SetPosition(place);
    rb->SetVelocity(MoveToward({}, velocity, FastestThrow));
    Fall();
}

void GravityGrabbable::Fall() {
    // `isGrabbed` and `holder` stay as they are: its parts rest until the landing, and `IsJudge`
    // still needs to know who threw it.
    isHeld = false;
    justReleased = true;
    secondsFalling = 0;
    if (unmovable)
        return;
    rb->useGravity = wasGravityEnabled;
    // A touch may come before the next physics step, and needs a speed to judge by.
    velocityBefore = rb->Velocity();
}

void GravityGrabbable::RestoreKinematicGrabNetworked(Vector3 place, Quaternion rotation) {
    const Sender caller = network->Caller();
    // The holder and the owner may land it, and anyone once the holder has left.
    const bool isOthers = caller.player != holder && !caller.isOwner && network->Player(holder);
    if (!isGrabbed || isOthers || !IsPlausible(place) || !std::isfinite(Dot(rotation, rotation)))
        return;
    isGrabbed = isHeld = justReleased = false;
    SetEnabled(false);
    network->PlayerInScene.Remove(*this, &GravityGrabbable::TellNewcomer);
    // Before the question of death, because a corpse must be put down, too. Its parts then stay
    // off.
    if (!unmovable)
        Stand(place, rotation.Normalized());
    if (actor && actor->IsDead)
        return;
    for (const Ref<Component>& part : resting)
        if (part)
            part->SetEnabled(true);
    if (unmovable || !navAgent)
        return;
    if (const Ref<TalvecAISystem> unit = object.Get<TalvecAISystem>(); unit && !unit->IsInCombat())
        unit->movement->Return();
    posAfterGoingBackDown = transform.Position();
    // Half a minute to walk away where walkable ground is within 2 m, ten seconds where it isn't.
    // Each peer waits, but only the owner acts.
    Delay(GroundWithin(StandsWithin) ? SecondsStranded : SecondsOffTheGround,
          &GravityGrabbable::CheckStranded);
}

void GravityGrabbable::Stand(Vector3 place, Quaternion rotation) {
    rb->useGravity = wasGravityEnabled;
    rb->SetKinematic(wasKinematic);
    // With `resetRotationOnRelease`, it keeps its heading and stands upright.
    transform.SetPlace(place,
                       resetRotationOnRelease ? Quaternion::Look(rotation.Forward().Flat()) : rotation);
    // A flyer's object belongs on the ground, below the body that is seen.
    if (const Ref<SceneObject> flyer = FlyingRoot()) {
        if (const auto below = physics->Ray(place, -Vector3::Up, 1000, LayerBit(WeaponLayers::Ground)))
            transform.SetPosition(below->point);
        // Last, because moving the object to the ground has taken the body below it along.
        flyer->transform.SetPlace(place, transform.Rotation());
    }
    // `KeepCorpseSolid` had switched these on for the fall, which is over.
    if (actor && actor->IsDead)
        for (const Ref<Collider>& solid : solids)
            if (solid)
                solid->SetEnabled(false);
}

void GravityGrabbable::KeepCorpseSolid() {
    if (!isGrabbed)
        return;
    // Death has taken its colliders, and it would sink through the ground.
    for (const Ref<Collider>& solid : solids)
        if (solid)
            solid->SetEnabled(true);
}

void GravityGrabbable::TellNewcomer(int player) {
    // While the holder is present, it is the judge, so the newcomer records the caller as the
    // right holder.
    if (isHeld && IsJudge())
        Call(Receivers::Player(player), &GravityGrabbable::GravityGrabNetworked, Vector3::Zero);
}

// ---- In flight

void GravityGrabbable::OnPhysicsStep() {
    // By the time `OnTouch` runs, the collision may have changed the velocity already; this keeps
    // the one from before.
    if (rb)
        velocityBefore = rb->Velocity();
}

void GravityGrabbable::OnFrame() {
    secondsHeld += FrameTime();
    // Each peer finds this out for itself, without a message, so nothing stays held by a player
    // who has left.
    if (isHeld && ((holder != 0 && !network->Player(holder)) || (isShoved && secondsHeld > LongestShove)))
        Fall();
    if (isHeld)
        return;
    secondsFalling += FrameTime();
    if (!IsJudge())
        return;
    // These don't wait for walkable ground: what can't move, a flyer after its short drop, and a
    // prop as soon as it has hit something or come to rest.
    if (unmovable || (FlyingRoot() && secondsFalling > SecondsOfAFlyersFall) || (!justReleased && !navAgent))
        return Land(transform.Position());
    // Before the first impact, ground doesn't count, or a low throw would end at once. Afterwards,
    // one that slides at 3 m/s must be within 0.5 m of it; at 1 m/s, 2 m will do.
    const bool isSlow = rb->Velocity().Length() < RestingSpeed;
    if (const auto ground = justReleased ? std::nullopt : GroundWithin(isSlow ? StandsWithin : LandsWithin))
        return Land(*ground);
    if (secondsFalling <= SecondsOffTheGround)
        return;
    // It lands first, so that `GroundWithin` asks from its final place. A prop has no agent and
    // may stay.
    Land(transform.Position());
    if (navAgent && !GroundWithin(StandsWithin))
        GetRidOf();
}

void GravityGrabbable::OnTouch(const Contact& contact) {
    if (!justReleased || contact.points.empty())
        return;
    // The first step of a touch may not have stopped it yet.
    const float head = -Dot(velocityBefore, contact.points.front().normal) * rb->Mass();
    Impact(std::max(contact.impulse.Length(), head), ZelvorActor::Of(contact.other.object));
}

void GravityGrabbable::OnTouching(const Contact&) {
    // It was let go on the ground, and has slid to rest without hitting anything.
    if (justReleased && rb->Velocity().Length() < RestingSpeed)
        justReleased = false;
}

void GravityGrabbable::Impact(float impulse, Ref<ZelvorActor> other) {
    justReleased = false;
    // Flesh doesn't glance off as a ball does.
    if (actor)
        rb->SetVelocity(rb->Velocity() * SpeedLeftAfterImpact);
    // At a multiplier of 3, 400 newton seconds make 1200 damage, and 0.3 make none. The slowdown
    // above happens on all peers, the damage only where the judge is.
    const int damage = Truncate(impulse * damageImpactMultiplier);
    if (!IsJudge() || damage <= 0)
        return;
    for (const Ref<ZelvorActor>& victim : {actor, other})
        if (victim && !victim->IsDead)
            victim->TakeDamage(damage, DamageType::Bullet, impulse, Culprit(), Culprit());
}

void GravityGrabbable::CheckStranded() {
    const Ref<TalvecAISystem> unit = object.Get<TalvecAISystem>();
    // In combat, or more than 2 m from where it landed, it evidently gets about and isn't cut off.
    const bool stands =
        !(unit && unit->IsInCombat()) && Distance(transform.Position(), posAfterGoingBackDown) < StandsWithin;
    // A guard that could walk back merely has no reason to.
    const bool isCutOff =
        stands && !Paths::instance->CanReach(transform.Position(), grabbedAt, navAgent->kind);
    if (IsMine() && navAgent->IsOn() && (isCutOff || !navAgent->IsOnGround()))
        GetRidOf();
}

void GravityGrabbable::GetRidOf() {
    // A prop is removed outright. An actor dies by damage instead, which credits the culprit.
    if (!actor)
        network->Destroy(object);
    else if (!actor->IsDead)
        actor->TakeDamage(FatalDamage, DamageType::Bullet, 10, Culprit(), Culprit());
}

// ---- Questions

bool GravityGrabbable::IsJudge() const {
    // The owner steps in when the holder has left, or when a fall outlasts 15 s; a holder that is
    // still there would have landed it after 10.
    if (!network->Player(holder) || (IsMine() && !isHeld && secondsFalling > LongestFall))
        return IsMine();
    return holder == network->Room().Me().number;
}

std::optional<Vector3> GravityGrabbable::GroundWithin(float metres) const {
    // Without an agent there is no kind of ground to ask for, so a prop never stands by this rule.
    if (!navAgent)
        return std::nullopt;
    return Paths::instance->NearestPoint(transform.Position(), metres, navAgent->kind);
}

Ref<SceneObject> GravityGrabbable::FlyingRoot() const {
    return actor && actor->talvecRef ? actor->talvecRef->flyingRoot : nullptr;
}

Ref<SceneObject> GravityGrabbable::Culprit() const {
    // Other peers than the thrower's go by the holder's number, and the thing itself is blamed
    // where no character is found.
    if (thrower)
        return thrower;
    const Ref<ZelvorCharacter> character = AskPlayer::CharacterOf(holder);
    return character ? character->object : object;
}

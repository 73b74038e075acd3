/*
 * Decides where a unit goes and keeps it from standing where it shouldn't. Out of a fight, Roam
 * picks one thing to do: make way, follow, wander, patrol or travel, mostly by giving the agent a
 * goal through HeadFor. Drive sets speed, turning and flight height, then nudges the unit away
 * from turrets, players, vehicles and buildings by moving the agent directly, without touching its
 * goal. It also counts how long a unit is held up near its goal; Follow, Patrol and Travel take
 * such a jam as reason enough to stop trying. CheckStanding ends units that have stood about for
 * too long.
 */
#include "game/units/UnitMovement.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/LinesOfSight.h"
#include "game/units/MatchForUnits.h"
#include "game/units/Outline.h"
#include "game/units/Targets.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitDefence.h"

void UnitMovement::OnCreated() {
    unit = object.Get<TalvecAISystem>();
    // CheckStanding measures from here, so a unit has to leave the place where it was made.
    lastLeft = transform.Position().Flat();
}

bool UnitMovement::IsMoving() const {
    // Those who stand in a crowd are always jostled a little.
    constexpr float Jostling = 0.6f;
    return unit->m_NavMeshAgent->Velocity().LengthSquared() > Jostling * Jostling;
}

// One without a path counts as arrived too. Who needs to know whether a goal can be reached at all
// has to ask for the path first, as Patrol and Travel do.
bool UnitMovement::HasArrived() const {
    Agent& agent = *unit->m_NavMeshAgent;
    return agent.IsOnGround() &&
           (!agent.HasPath() || agent.RemainingDistance() <= agent.stoppingDistance + 0.1f);
}

bool UnitMovement::HasBase() const {
    return unit->defaultTargetTransform || WavesHaveTarget();
}

// Can be called each frame, since a new path is asked for only when it is worth it. At 20 away the
// goal may shift by 1 before that happens, at 5 or nearer by 0.25.
void UnitMovement::HeadFor(Vector3 goal) {
    Agent& agent = *unit->m_NavMeshAgent;
    // The further off, the less a step of the goal matters.
    const float slack = std::max(0.25f, 0.05f * Distance(goal, transform.Position()));
    if (agent.HasPath() && agent.Destination() == givenGoal && Distance(goal, askedGoal) < slack)
        return;
    askedGoal = goal;
    agent.SetDestination(goal);
    // Read back, as the agent may settle on another point than the one asked for. If its
    // destination differs from this later, somebody else has sent it elsewhere, and the next call
    // sends it here again.
    givenGoal = agent.Destination();
}

bool UnitMovement::MakesDetour(Vector3 edge) {
    constexpr float NearTheCrowd = 8, Patience = 0.25f, Step = 1.8f;
    Agent& agent = *unit->m_NavMeshAgent;
    // True for as long as the detour lasts, so that the caller leaves the agent's goal alone.
    if ((detourSeconds -= FrameTime()) > 0 && agent.HasPath())
        return true;
    const Vector3 way = (edge - transform.Position()).Flat();
    // Blocked means near the crowd, still out of reach and not moving. A quarter of a second of
    // that without a break is needed, as one moment of motion sets the count back to 0.
    const bool isBlocked = way.Length() < NearTheCrowd && way.Length() > unit->AttackDistance && !IsMoving();
    blockedSeconds = isBlocked ? blockedSeconds + FrameTime() : 0;
    if (blockedSeconds < Patience)
        return false;
    blockedSeconds = 0;
    // At a RunSpeed of 6 this is 1.8 / 6 + 0.1 = 0.4 seconds. The floor of 1 keeps a slow or
    // standing kind from dividing by nearly nothing.
    detourSeconds = Step / std::max(unit->RunSpeed, 1.0f) + 0.1f;
    // Each keeps to one side, the same on all peers.
    const Vector3 aside = Cross(Vector3::Up, way.Normalized()) *
                          (Random(static_cast<std::uint64_t>(unit->id)).Float() < 0.5f ? Step : -Step);
    // The goal is less than 2 away, and with a longer stopping distance it would count as reached
    // at once.
    agent.stoppingDistance = 0;
    return agent.SetDestination(transform.Position() + aside + way.Normalized() * 0.5f);
}

bool UnitMovement::MakesWay() {
    constexpr float SecondsBetweenLooks = 0.3f, LongestWay = 4;
    constexpr int Patience = 2, PatienceWithPassers = 4;
    Agent& agent = *unit->m_NavMeshAgent;
    // A step aside ends when its time is up, its path is gone or it has arrived. The stopping
    // distance that was put by then comes back.
    if (IsMakingWay()) {
        if ((wayLeft -= FrameTime()) > 0 && agent.HasPath() && !HasArrived())
            return true;
        wayLeft = 0;
        agent.ResetPath();
        agent.stoppingDistance = keptDistance;
    }
    if (!makesWay || unit->actorType == ZelvorActor::ActorType::Alien || (untilLook -= FrameTime()) > 0)
        return false;
    untilLook = SecondsBetweenLooks;
    // Who only passes by is soon gone. In a fight one may go on before him, at his pace.
    const bool isPassing = IsMoving();
    // Who passes by outside a fight gets no place and starts counting anew. So the longer patience
    // below is for those who move while they fight.
    const std::optional<Vector3> place =
        isPassing && !unit->IsInCombat() ? std::nullopt : PlaceOutOfTheWay(*unit);
    timesInTheWay = place ? timesInTheWay + 1 : 0;
    // Looks are 0.3 seconds apart: one that stands gives way at the second in a row that finds it
    // in the way, one that moves at the fourth. A look without a place sets the count to 0, so
    // past this line there is a place to go to.
    if (timesInTheWay < (isPassing ? PatienceWithPassers : Patience))
        return false;
    timesInTheWay = 0;
    wayLeft = LongestWay;
    keptDistance = std::exchange(agent.stoppingDistance, 0.2f);
    return agent.SetDestination(*place);
}

bool UnitMovement::GivesRoom() {
    constexpr float Room = 4, Slack = 0.5f;
    Agent& agent = *unit->m_NavMeshAgent;
    const Ref<ZelvorActor> target = unit->GetCurrentTargetActor();
    if (agent.kind != "Large" || !target || target->actorType != ZelvorActor::ActorType::Player)
        return false;
    const Vector3 away = (transform.Position() - target->transform.Position()).Flat();
    // With a radius of 2 it wants 6 between itself and the player. At 5 it steps back, at 6.3 it
    // just stands, and beyond 6.5 it may come on. The slack between keeps it from going to and
    // fro.
    const float missing = agent.radius + Room - away.Length();
    if (missing < -Slack)
        return false;
    agent.ResetPath();
    if (missing > 0)
        agent.Move((away.Length() > 0.01f ? away : -transform.Forward().Flat()).Normalized() *
                   std::min(missing, unit->WalkSpeed * FrameTime()));
    return true;
}

void UnitMovement::SendToGround(Vector3 point) {
    constexpr float Within = 15;
    // If there is no ground for its kind within reach, it keeps the destination it has.
    if (const auto ground = Paths::instance->NearestPoint(point, Within, unit->m_NavMeshAgent->kind))
        unit->SetNewDestination(*ground);
}

void UnitMovement::Return() {
    Agent& agent = *unit->m_NavMeshAgent;
    const bool follows = unit->BehaviorRef == UnitTuning::CurrentBehavior::Companion;
    agent.stoppingDistance = follows ? unit->FollowingStoppingDistance : unit->StoppingDistance;
    // Ends a step aside for good; MakesWay would else put its kept stopping distance over the one
    // just set.
    jammedSeconds = wayLeft = 0;
    // The base goes first, then the leader, then the place where it started. A companion just
    // drops its path, as Follow gives it a new one, and one with waypoints is sent on by Patrol.
    if (unit->goToTheBase && HasBase()) {
        const Ref<SceneObject> base = unit->defaultTargetTransform;
        HeadFor(base ? base->transform.Position() : unit->defaultTargetPosition);
    } else if (follows && unit->CurrentFollowTarget) {
        agent.ResetPath();
    } else if (unit->WanderTypeRef != UnitTuning::WanderType::Waypoints) {
        HeadFor(unit->StartingDestination);
    }
}

// ---- Out of a fight

void UnitMovement::Roam() {
    using Behavior = UnitTuning::CurrentBehavior;
    const bool isCompanion = unit->BehaviorRef == Behavior::Companion;
    // While DeathDelayActive holds, a unit isn't free, yet it may make way, and a companion may
    // already follow again.
    const bool isFree = !unit->IsInCombat() && !unit->DeathDelayActive;
    if (!unit->m_NavMeshAgent->IsOnGround())
        return;
    // Its way may have been cut short by the death of its target.
    if ((isFree || unit->DeathDelayActive) && MakesWay())
        return;
    // Who has somebody to follow ends here even if it isn't free to do so now, and so doesn't
    // wander off on its own.
    if (unit->CurrentFollowTarget && (isCompanion || unit->BehaviorRef == Behavior::Pet)) {
        if (isFree || (isCompanion && unit->DeathDelayActive))
            Follow();
        return;
    }
    if (!isFree || (unit->goToTheBase && HasBase()))
        return;
    switch (unit->WanderTypeRef) {
        case UnitTuning::WanderType::Dynamic:
            return Wander();
        case UnitTuning::WanderType::Waypoints:
            return Patrol();
        case UnitTuning::WanderType::Destination:
            return Travel();
        case UnitTuning::WanderType::Stationary:
            return;
    }
}

void UnitMovement::Follow() {
    constexpr float RunningFrom = 7, HalfHull = 2.5f;
    const Ref<ZelvorCharacter> leader = unit->CurrentFollowTarget->Get<ZelvorCharacter>();
    const Vector3 goal =
        leader ? leader->GetFollowPosition() : unit->CurrentFollowTarget->transform.Position();
    const float distance = (goal - transform.Position()).Flat().Length();
    unit->CurrentMovementState =
        distance >= RunningFrom ? UnitTuning::MovementState::Run : UnitTuning::MovementState::Walk;
    // A leader in a vehicle is measured from its middle, so half a hull is added.
    const float room = unit->FollowingStoppingDistance + (leader && leader->isInVehicle ? HalfHull : 0);
    unit->m_NavMeshAgent->stoppingDistance = room;
    // Its post can wait while a player looks over it.
    const bool isTaken = !leader && distance < RunningFrom && IsPostTaken(goal);
    // crowdRadius remembers how near it came before it jammed. With a room of 2 and a jam at 3, it
    // stays until the goal is more than 5 away. Beyond 7 this is forgotten and it follows closely
    // again.
    if (distance > room + crowdRadius && !isTaken)
        HeadFor(goal);
    if (unit->CurrentFollowTarget->Get<ZelvorActor>() && !IsMoving() && HasArrived())
        LookOut(goal);
    if (distance > RunningFrom)
        crowdRadius = 0;
    else if (IsJammed())
        crowdRadius = distance;
}

bool UnitMovement::IsPostTaken(Vector3 post) {
    // Each has its own pace, so that those of a squad soon look in different frames.
    constexpr float LeastSeconds = 0.25f, MostSeconds = 0.35f;
    const Clock& clock = Game::Current()->clock;
    // A new post is looked at immediately. For the same one, the last answer holds for 0.25 to
    // 0.35 seconds.
    if (post != askedPost || clock.HasReached(nextAskAtPost)) {
        askedPost = post;
        nextAskAtPost =
            clock.Now() + Random(static_cast<std::uint64_t>(unit->id)).Float(LeastSeconds, MostSeconds);
        isPostTaken = StandsInTheWay(*unit, post);
    }
    return isPostTaken;
}

// One that went on staring at its leader would see no enemy come.
void UnitMovement::LookOut(Vector3 leader) {
    constexpr float WideEnough = 40, DegreesASecond = 110;
    const Vector3 away = (transform.Position() - leader).Flat();
    // It turns outward until it is within 40 degrees of facing away, and stops there. Nearer than
    // 1 to the leader, the direction would swing with each small step.
    if (unit->rotationEnabled && away.Length() > 1 && Angle(transform.Forward().Flat(), away) > WideEnough)
        transform.SetRotation(
            TurnToward(transform.Rotation(), Quaternion::Look(away), DegreesASecond * FrameTime()));
}

void UnitMovement::Wander() {
    // The point is drawn by the owner alone, since copies that drew for themselves would part.
    if (!IsMine() || !HasRested())
        return;
    const Vector2 offset = dice->InCircle() * static_cast<float>(unit->WanderRadius);
    // Around the place where it started, not where it stands, or it would drift off with each
    // walk.
    SendToGround(unit->StartingDestination + Vector3{offset.x, 0, offset.y});
}

void UnitMovement::Patrol() {
    const int count = static_cast<int>(unit->WaypointsList.size());
    if (count == 0)
        return;
    int& index = unit->WaypointIndex;
    // The list may have been changed or the index set from outside; clamped, it can be used as it
    // is.
    index = std::clamp(index, 0, count - 1);
    const auto goal = [&] { return unit->WaypointsList[static_cast<std::size_t>(index)]; };
    HeadFor(goal());
    // Still no path right after HeadFor means that the waypoint can't be reached.
    if (!unit->m_NavMeshAgent->HasPath()) {
        StayBecause("Waypoint #" + std::to_string(index));
        return;
    }
    // Here waypointStep counts the draws, so that each has another seed. For the other types it is
    // the direction, 1 or -1.
    if (unit->WaypointTypeRef == UnitTuning::WaypointType::Random) {
        // All copies draw the same.
        if (HasRested())
            index = Random(static_cast<std::uint64_t>(unit->id + ++waypointStep)).Int(0, count);
        return;
    }
    // A jam near the waypoint counts as reaching it, or a crowd around one would hold up the
    // patrol.
    if (!HasArrived() && !IsJammed())
        return;
    if (unit->WaypointTypeRef == UnitTuning::WaypointType::Loop)
        waypointStep = 1;
    else if (index + waypointStep < 0 || index + waypointStep >= count)
        waypointStep = -waypointStep;
    // Of three waypoints a loop goes from 2 to (2 + 1 + 3) % 3 = 0. Otherwise the step has just
    // been turned round, and 2 leads back to 1. Adding count keeps the sum from falling below 0.
    index = (index + waypointStep + count) % count;
}

void UnitMovement::Travel() {
    if (unit->AIReachedDestination)
        return;
    HeadFor(unit->SingleDestination);
    // The path is asked for first, as HasArrived is also true without one. All three ways out of
    // this, arrival, jam and no path, end the journey and raise the event once.
    if (!unit->m_NavMeshAgent->HasPath())
        StayBecause("Destination");
    else if (!HasArrived() && !IsJammed())
        return;
    unit->AIReachedDestination = true;
    unit->ReachedDestinationEvent.Raise();
}

bool UnitMovement::HasRested() {
    if (!HasArrived())
        return false;
    // A negative value means that no rest is drawn yet. Waits of 2 to 5 give 2, 3, 4 or 5, as the
    // upper end is left out. The timer runs only while it has arrived, and the one call that
    // returns true clears both for the next rest.
    if (restSeconds < 0)
        restSeconds = static_cast<float>(dice->Int(unit->MinimumWaitTime, unit->MaximumWaitTime + 1));
    unit->WaypointTimer += FrameTime();
    if (unit->WaypointTimer < restSeconds)
        return false;
    unit->WaypointTimer = 0;
    restSeconds = -1;
    return true;
}

void UnitMovement::StayBecause(const std::string& what) {
    // Roam does nothing for Stationary, so the warning isn't repeated each frame.
    unit->WanderTypeRef = UnitTuning::WanderType::Stationary;
    LogWarning("The AI ''" + object.Name() + "'s'' " + what +
               " is not reachable. The AI's Wander Type has been set to Stationary. Please check the " +
               what + " and make sure it is on the NavMesh and is reachable.");
}

// ---- At all times

void UnitMovement::Drive() {
    Agent& agent = *unit->m_NavMeshAgent;
    const bool backsUp = unit->defence && unit->defence->BackingUp;
    // Backing away is done at a walk, even by one that was running.
    const bool runs = !backsUp && (unit->evading || IsMakingWay() ||
                                   unit->CurrentMovementState == UnitTuning::MovementState::Run);
    agent.speed = unit->Attacking ? 0 : runs ? unit->RunSpeed : unit->WalkSpeed;

    const bool stands = backsUp || !IsMoving() || (unit->CurrentTarget && !unit->evading && HasArrived());
    // Just one of them may turn the unit: while it stands with a target the agent leaves that to
    // RotateAIStationary.
    agent.turnsObject = unit->rotationEnabled && !(stands && unit->CurrentTarget);
    if (stands)
        unit->RotateAIStationary();
    if (unit->flyingRoot)
        Fly();
    StandClear();
    KeepFromEyes();
    KeepFromCabins();
    KeepBodyClear();

    // A squad that is sent to one point can't all stand on it.
    constexpr float NearGoal = 6;
    // Held up means that it makes less than 0.4 of its speed toward where it wants to go: at a
    // speed of 5, less than 2. Sliding sideways along others doesn't count as headway.
    const bool isHeldUp = !unit->IsInCombat() && agent.HasPath() && !HasArrived() && !agent.IsStopped() &&
                          (agent.Destination() - transform.Position()).Length() < NearGoal &&
                          Dot(agent.Velocity(), agent.DesiredVelocity().Normalized()) < 0.4f * agent.speed;
    if (IsJammed())
        agent.ResetPath();
    // A full count is cleared one call after it was reached. In between, those who ask IsJammed
    // can still see it.
    jammedSeconds = isHeldUp && !IsJammed() ? jammedSeconds + FrameTime() : 0;
}

void UnitMovement::Fly() {
    constexpr float ClimbingSpeed = 4, DivingFrom = 12;
    const Vector3 here = transform.Position();
    float height = unit->PreferredFlightHeight;
    if (unit->CurrentTarget && Distance(unit->CurrentTarget->transform.Position().Flat(), here.Flat()) <
                                   std::max(DivingFrom, unit->AttackDistance)) {
        // One that bites goes to the height of a flyer it hunts, taken from its own ground,
        // because the body's place is local. Others go to the height for attacks. Climbing 8 takes
        // 2 seconds.
        const Ref<TalvecAISystem> other = unit->TargetTalvec;
        const bool meetsFlyer = other && other->flyingRoot && unit->IsMeleeOnly();
        height =
            meetsFlyer ? other->flyingRoot->transform.Position().y - here.y : unit->PreferredAttackHeight;
    }
    const Vector3 goal = Vector3::Up * std::clamp(height, 0.0f, unit->MaxFlightHeight);
    Transform& body = unit->flyingRoot->transform;
    if (!IsNear(body.LocalPosition(), goal))
        body.SetLocalPosition(MoveToward(body.LocalPosition(), goal, ClimbingSpeed * FrameTime()));
}

void UnitMovement::StandClear() {
    // Its jaws are about so far ahead of it. It still reaches the building from there.
    constexpr float ShareOfReach = 0.68f;
    const Ref<ZelvorActor> target = unit->GetCurrentTargetActor();
    const auto* turret = dynamic_cast<const ZelvorStructure*>(target.Get());
    if (!turret || turret->structureType != ZelvorStructure::StructureType::Turret ||
        unit->WeaponTypeRef != UnitTuning::WeaponType::Melee)
        return;
    const Vector3 here = transform.Position(), edge = unit->TargetOutline().NearestTo(here);
    // With an AttackDistance of 3 it wants 2.04 to the wall; at 1.5 it is moved by 0.54, no faster
    // than it runs.
    const float gap = (here - edge).Flat().Length(), missing = unit->AttackDistance * ShareOfReach - gap;
    if (missing <= 0)
        return;
    // On the outline itself there is no direction away from it, so the middle of the turret
    // serves.
    const Vector3 from = gap > 0.01f ? edge : target->transform.Position();
    unit->m_NavMeshAgent->Move((here - from).Flat().Normalized() *
                               std::min(missing, unit->RunSpeed * FrameTime()));
}

void UnitMovement::KeepFromEyes() {
    // It is pushed only from a little nearer than where it stops, or it would step to and fro.
    constexpr float Slack = 0.1f, BackingSpeed = 6;
    Agent& agent = *unit->m_NavMeshAgent;
    const Ref<ZelvorActor> target = unit->GetCurrentTargetActor();
    if (!target || target->actorType != ZelvorActor::ActorType::Player ||
        unit->WeaponTypeRef != UnitTuning::WeaponType::Melee || !agent.IsOnGround())
        return;
    const Vector3 away = (transform.Position() - target->transform.Position()).Flat();
    // With a StrikingGap of 1.2 and a gap of 0.8, 1.2 - 0.1 - 0.8 = 0.3 is missing. Slow ones are
    // still moved at up to 6, so that a player who walks into them doesn't end up inside.
    const float missing = unit->attacks->StrikingGap() - Slack - unit->attacks->Gap();
    if (missing > 0)
        agent.Move((away.Length() > 0.01f ? away : -transform.Forward().Flat()).Normalized() *
                   std::min(missing, std::max(unit->RunSpeed, BackingSpeed) * FrameTime()));
}

void UnitMovement::KeepFromCabins() {
    // Tracks run over small aliens that walk. Others that bite stay a little nearer than where they stop to
    // bite the hull, and those that shoot swing their arms too. The copies that a guest drives at have to run
    // ahead of their owner's.
    constexpr float Slack = 0.1f, Arms = 1, LongestHalfHull = 8, TwiceATanksPace = 16;
    Agent& agent = *unit->m_NavMeshAgent;
    const bool isLargeAlien =
        unit->actorType == ZelvorActor::ActorType::Alien && unit->actorSize != ZelvorActor::ActorSize::Small;
    if ((!unit->flyingRoot && !isLargeAlien) || !agent.IsOnGround())
        return;
    const bool bites = unit->WeaponTypeRef == UnitTuning::WeaponType::Melee;
    const float room = bites ? unit->attacks->StrikingGap() - Slack : agent.radius + Arms;
    const Vector3 here = transform.Position(), way = agent.DesiredVelocity().Flat().Normalized(),
                  right = Cross(Vector3::Up, way);
    // A parked one may leave no room beside it in a pass, and would bar the way for good. Who gets nowhere
    // then walks through it, as through others.
    constexpr float Patience = 3, Jostling = 0.5f;
    bool isHeld = false;
    for (const Ref<ZelvorActor>& vehicle : livingActors->Within(here, room + LongestHalfHull + Jostling)) {
        if (vehicle->actorType != ZelvorActor::ActorType::Vehicle || vehicle.Get() == unit.Get() ||
            std::abs(vehicle->transform.Position().y - here.y) > unit->AttackHeight)
            continue;
        const float missing = room - (Outline(vehicle->object).NearestTo(here) - here).Flat().Length();
        // The margin of 0.5 keeps it counted as held after a push has just moved it clear; without
        // that the seconds would start again and again.
        const bool isParked = way != Vector3::Zero && missing > -Jostling && IsDeserted(*vehicle);
        // Noted before the skip below, so that the count goes on while it walks through. Once no
        // parked vehicle is near, it falls to 0.
        isHeld |= isParked;
        if (missing <= 0 || (isParked && secondsHeld > Patience))
            continue;
        const Vector3 offset = (here - vehicle->transform.Position()).Flat();
        // The push is straight away from the vehicle. If that goes against its way, a sideways
        // part is added on the side where it already is: heading along (0, 0, 1) and pushed (0, 0,
        // -1), it gets (1, 0, -1).
        Vector3 push = (offset.Length() > 0.01f ? offset : -transform.Forward().Flat()).Normalized();
        // Past one that stands in its way, or it would walk on the spot.
        if (Dot(push, way) < 0)
            push += Dot(push, right) < 0 ? -right : right;
        agent.Move(push.Normalized() * std::min(missing, TwiceATanksPace * FrameTime()));
    }
    secondsHeld = isHeld ? secondsHeld + FrameTime() : 0;
}

void UnitMovement::KeepBodyClear() {
    constexpr float Overhang = 0.5f, RoomForEyes = 0.4f, LargestHalfBuilding = 5;
    Agent& agent = *unit->m_NavMeshAgent;
    if (agent.kind != "Large" || unit->actorType != ZelvorActor::ActorType::Alien)
        return;
    const Vector3 here = transform.Position(), way = agent.DesiredVelocity().Flat().Normalized();
    // Summed over all neighbours and made in one move, so that opposite ones cancel. What points
    // against its way is taken out: heading along (0, 0, 1), a push of (1, 0, -2) becomes (1, 0,
    // 0). One that stands is pushed in full.
    Vector3 push;
    for (const Ref<ZelvorActor>& other : livingActors->Within(here, agent.radius + LargestHalfBuilding)) {
        const bool isPlayer = other->actorType == ZelvorActor::ActorType::Player;
        if ((!isPlayer && other->actorType != ZelvorActor::ActorType::Structure) || other->isIndestructible)
            continue;
        const Vector3 edge = isPlayer ? other->transform.Position() : Outline(other->object).NearestTo(here);
        const Vector3 away = (here - edge).Flat();
        const float missing = agent.radius + Overhang + (isPlayer ? RoomForEyes : 0) - away.Length();
        if (missing > 0)
            push += away.Normalized() * missing;
    }
    // On its way it only keeps to the side: two buildings could else hold it up.
    push -= way * std::min(Dot(push, way), 0.0f);
    if (push != Vector3::Zero)
        agent.Move(MoveToward({}, push, unit->WalkSpeed * FrameTime()));
}

void UnitMovement::CheckStanding() {
    constexpr float Patience = 60, LeastWay = 5;
    // Steps to and fro, such as those of two that push each other, lead nowhere.
    const Vector3 here = transform.Position().Flat();
    // The mark moves along only after more than 5 in a straight line from it. One that paces 3 to
    // and fro keeps its old mark, and its seconds go on.
    if (Distance(here, lastLeft) > LeastWay) {
        lastLeft = here;
        RefreshStanding();
    }
    standingSeconds += FrameTime();
    // No wave waits for one that players have won over, and it may be told to stand guard.
    if (unit->isMindControlled)
        return RefreshStanding();
    if (standingSeconds < Patience || !unit->ExplodeIfNotMoving || !IsMine())
        return;
    // Cleared first, so that the next frame doesn't ask for its end again.
    RefreshStanding();
    unit->Perish(DamageType::Bullet, 10);
}

void UnitMovement::RefreshStanding() {
    // The mark stays where it is: this gives more time, but doesn't count as having moved.
    standingSeconds = 0;
}

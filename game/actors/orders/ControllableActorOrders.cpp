/*
 * Carries a player's order from the peer where it is given to each peer's copy of the unit. The
 * public methods check that orders are accepted and send a Network method to all; there the sender
 * is checked and the unit's AI is set up. Moves and posts then run on timers that OnFrame counts
 * down on each peer. A new order first clears what the last one left: BeginOrder drops a waiting
 * post, and EndMove gives back the fighting settings that NetworkMove took away.
 */
#include "engine/maths/Random.h"
#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableAbility.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/Targets.h"
#include "game/units/tanks/TankTurretController.h"

// ---- Giving orders

bool ControllableActor::Confirm() {
    if (acceptsOrders)
        PlayConfirmed();
    return acceptsOrders;
}

void ControllableActor::Move(Vector3 point) {
    if (!Confirm())
        return;
    ShowClick(point);
    Call(To::All, &ControllableActor::NetworkMove, point);
}

void ControllableActor::AttackMove(Vector3 point) {
    if (!Confirm())
        return;
    ShowClick(point);
    Call(To::All, &ControllableActor::NetworkSetDestination, point);
}

void ControllableActor::AttackEnemy(int actorId) {
    if (Confirm())
        Call(To::All, &ControllableActor::NetworkAttackEnemy, actorId);
}

void ControllableActor::AttackEnemyBase(Vector3 objective) {
    if (Confirm())
        Call(To::All, &ControllableActor::NetworkSetDestination, objective);
}

void ControllableActor::DefendArea(Vector3 point) {
    if (!Confirm())
        return;
    ShowClick(point);
    Call(To::All, &ControllableActor::NetworkDefendArea, point, true);
}

// Skips Confirm, so the unit takes up its first post without a voice and whether or not it accepts
// orders. With false it guards the place where it stands instead of moving there first.
void ControllableActor::InitialDefendArea() {
    Call(To::All, &ControllableActor::NetworkDefendArea, transform.Position(), false);
}

void ControllableActor::FollowMe(bool acknowledgeOrder) {
    if (const Ref<ZelvorCharacter> player = ZelvorCharacter::Local())
        FollowUnit(player->id, acknowledgeOrder);
}

void ControllableActor::FollowUnit(int id, bool acknowledgeOrder) {
    if (acknowledgeOrder ? Confirm() : acceptsOrders)
        Call(To::All, &ControllableActor::NetworkFollowMe, id);
}

void ControllableActor::SetWaypoints(Vector3 point) {
    constexpr float MarkerSeconds = 3;
    if (!Confirm())
        return;
    network->Create("DestinationSFX", point, Quaternion::Identity)->DestroyAfter(MarkerSeconds);
    Call(To::All, &ControllableActor::NetworkSetWaypoints, point);
}

void ControllableActor::ClearWaypoints() {
    if (acceptsOrders)
        Call(To::All, &ControllableActor::NetworkClearWaypoints);
}

void ControllableActor::BarrageMode(Vector3 point) {
    if (!Confirm())
        return;
    ShowClick(point);
    Call(To::All, &ControllableActor::NetworkBarrageMode, point);
}

void ControllableActor::StopBarrageMode() {
    if (Confirm())
        Call(To::All, &ControllableActor::NetworkStopBarrageMode);
}

void ControllableActor::UseSpecialAbility() {
    if (Confirm())
        Call(To::All, &ControllableActor::NetworkUseSpecialAbility);
}

// ---- Obeying, on every peer

bool ControllableActor::ObeysCaller() const {
    const Sender caller = network->Caller();
    // A commander in controlledById replaces the owner: with 2, a call from player 2 counts, and
    // the owner's doesn't unless the owner is player 2. With -1 the owner's call counts.
    return controlledById >= 0 ? caller.player == controlledById : caller.isOwner;
}

// Changes state even where it returns false for a dead unit, so callers test their own arguments
// first: a bad point or an unknown view then leaves the earlier order running.
bool ControllableActor::BeginOrder() {
    if (!ObeysCaller())
        return false;
    // An opening guard order that is still waiting would otherwise override this one later.
    CancelDelays(&ControllableActor::InitialDefendArea);
    secondsToPost = -1;
    hasHadOrder = true;
    Ordered.Raise();
    return talvecAI && !talvecAI->IsDead;
}

void ControllableActor::NetworkMove(Vector3 point) {
    if (!IsPlausible(point) || !BeginOrder())
        return;
    // From here OnFrame counts moveTimer down; when it runs out, or another order calls EndMove,
    // ReachedDestination undoes the settings below.
    ismoving = true;
    talvecAI->doesNotAttack = true;
    talvecAI->canFleeOrAttack = false;
    talvecEvents->ChangeBehavior(UnitTuning::CurrentBehavior::Passive);
    talvecEvents->ChangeConfidence(UnitTuning::ConfidenceType::Coward);
    talvecEvents->ChangeWanderType(UnitTuning::WanderType::Destination);
    talvecAI->TalvecBehaviorsComponent->DefaultState();
    talvecEvents->SetDestinationPosition(point);
}

void ControllableActor::NetworkSetDestination(Vector3 point) {
    if (!IsPlausible(point) || !BeginOrder())
        return;
    // Has to come before the new settings: it leaves a moving unit Stationary, which would
    // overwrite the Destination set below.
    EndMove();
    talvecEvents->ChangeBehavior(UnitTuning::CurrentBehavior::Aggressive);
    talvecEvents->ChangeWanderType(UnitTuning::WanderType::Destination);
    talvecAI->StartingMovementState = UnitTuning::MovementState::Run;
    talvecAI->TalvecBehaviorsComponent->DefaultState();
    talvecEvents->SetDestinationPosition(point);
}

void ControllableActor::NetworkAttackEnemy(int actorId) {
    const Ref<NetworkView> view = NetworkView::Find(actorId);
    if (!view || !BeginOrder())
        return;
    talvecAI->TalvecBehaviorsComponent->DefaultState();
    const Ref<ZelvorActor> enemy = view->object.Root()->Get<ZelvorActor>();
    if (!enemy)
        return;
    // A unit on the move is a coward, and would refuse.
    EndMove();
    talvecEvents->SetCombatTarget(enemy->actorType == ZelvorActor::ActorType::Player
                                      ? TargetObjectOf(*enemy)
                                      : Ref<SceneObject>(view->object));
    Fire();
    talvecAI->TalvecBehaviorsComponent->Attack();
}

// Puts the attack timer beyond the waits between attacks, so that the Attack call that follows
// needn't sit one out.
void ControllableActor::Fire() {
    constexpr float LongerThanAnyWait = 20;
    talvecAI->AttackTimer = LongerThanAnyWait;
}

void ControllableActor::NetworkDefendArea(Vector3 point, bool moveFirst) {
    constexpr float SecondsAfterMove = 0.2f;
    if (!IsPlausible(point) || !BeginOrder())
        return;
    if (!moveFirst) {
        StartDefendingArea(point);
        return;
    }
    // Passes through BeginOrder a second time, which sets secondsToPost to -1, so the post must be
    // stored after this call.
    NetworkMove(point);
    post = point;
    // moveTimer is what is left of the move, so guarding starts just after it: with 5 seconds
    // left, in 5.2.
    secondsToPost = moveTimer + SecondsAfterMove;
}

void ControllableActor::StartDefendingArea(Vector3 point) {
    EndMove();
    talvecAI->FollowingStoppingDistance = 1;
    talvecEvents->ChangeWanderType(UnitTuning::WanderType::Dynamic);
    talvecEvents->ChangeBehavior(UnitTuning::CurrentBehavior::Companion);
    talvecEvents->CompanionGuardPosition(point);
    // Only a unit without a living target goes back to its default state; one in a fight isn't
    // reset when it takes up its post.
    if (const Ref<ZelvorActor> enemy = talvecAI->GetCurrentTargetActor(); !enemy || enemy->IsDead)
        talvecAI->TalvecBehaviorsComponent->DefaultState();
}

void ControllableActor::NetworkFollowMe(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    if (!view || !BeginOrder())
        return;
    EndMove();
    talvecAI->FollowingStoppingDistance = 5;
    talvecEvents->ChangeWanderType(UnitTuning::WanderType::Dynamic);
    talvecEvents->ChangeBehavior(UnitTuning::CurrentBehavior::Companion);
    talvecEvents->SetFollowerTarget(view->object);
    talvecAI->TalvecBehaviorsComponent->DefaultState();
}

bool ControllableActor::IsFollowingMe() const {
    const Ref<ZelvorCharacter> player = ZelvorCharacter::Local();
    // On any other order it remembers whom it followed.
    return player && talvecAI && talvecAI->BehaviorRef == UnitTuning::CurrentBehavior::Companion &&
           talvecAI->CurrentFollowTarget.Get() == &player->object;
}

void ControllableActor::NetworkSetWaypoints(Vector3 point) {
    if (!IsPlausible(point) || !BeginOrder())
        return;
    EndMove();
    TalvecAISystem& unit = *talvecAI;
    unit.ClearTarget();
    talvecEvents->ChangeBehavior(UnitTuning::CurrentBehavior::Aggressive);
    unit.WanderTypeRef = UnitTuning::WanderType::Waypoints;
    unit.WaypointTypeRef = UnitTuning::WaypointType::Loop;
    unit.TalvecBehaviorsComponent->DefaultState();

    unit.WaypointsList.push_back(point);
    // Counted after the point is added, so each new point changes the seed: a unit with id 40 that
    // gets its third point draws from seed 43.
    const int count = static_cast<int>(unit.WaypointsList.size());
    // All copies draw the same.
    unit.WaypointIndex = Random(static_cast<std::uint64_t>(unit.id + count)).Int(0, count);
    unit.WaypointTimer = 0;
    unit.m_NavMeshAgent->ResetPath();
}

void ControllableActor::NetworkClearWaypoints() {
    // Not a new order, so BeginOrder is left out: Ordered isn't raised, and a post that is still
    // to be taken up stays.
    if (!talvecAI || !ObeysCaller())
        return;
    talvecAI->WaypointsList.clear();
    talvecEvents->ChangeWanderType(UnitTuning::WanderType::Dynamic);
}

void ControllableActor::NetworkBarrageMode(Vector3 point) {
    const Ref<TankTurretController> turret = object.Get<TankTurretController>();
    // The turret is tested before BeginOrder, so a unit without one keeps its earlier order.
    if (turret && IsPlausible(point) && BeginOrder())
        turret->BarrageMode(point);
}

void ControllableActor::NetworkStopBarrageMode() {
    const Ref<TankTurretController> turret = object.Get<TankTurretController>();
    if (turret && ObeysCaller())
        turret->StopBarrageMode();
}

void ControllableActor::NetworkUseSpecialAbility() {
    // The ability tells the others itself: if every peer used it, it would switch once for each.
    if (specialAbility && IsMine() && ObeysCaller())
        specialAbility->UseAbility();
}

// ---- Time

void ControllableActor::OnFrame() {
    if (ismoving && (moveTimer -= FrameTime()) <= 0)
        ReachedDestination();
    // The count falls below 0 once, so the post is taken up once; at -1 the first test fails and
    // nothing is counted. A unit that died on the way takes up none.
    if (secondsToPost >= 0 && (secondsToPost -= FrameTime()) < 0 && !talvecAI->IsDead)
        StartDefendingArea(post);
}

void ControllableActor::EndMove() {
    if (ismoving)
        ReachedDestination();
}

// Ends a move by time or by a new order, whether or not the unit has arrived. Refilling moveTimer
// gives the next move its full time. An order that wants another behaviour or wander type sets it
// after this.
void ControllableActor::ReachedDestination() {
    ismoving = false;
    moveTimer = movingTime;
    talvecAI->canFleeOrAttack = true;
    talvecAI->doesNotAttack = false;
    talvecEvents->ChangeConfidence(UnitTuning::ConfidenceType::Foolhardy);
    talvecEvents->ChangeBehavior(UnitTuning::CurrentBehavior::Aggressive);
    talvecEvents->ChangeWanderType(UnitTuning::WanderType::Stationary);
}

// ---- Newcomers

void ControllableActor::Welcome(int player) {
    // A unit with neither timer running has nothing to pass on. secondsToPost can run alone in the
    // short time between the end of a move and its post.
    if (ismoving || secondsToPost >= 0)
        Call(Receivers::Player(player), &ControllableActor::NetworkRunningOrder, ismoving, moveTimer, post,
             secondsToPost);
}

void ControllableActor::NetworkRunningOrder(bool isMoving, float moveLeft, Vector3 place,
                                            float secondsToPlace) {
    // One test covers both numbers: an infinity or NaN in either makes the sum non-finite, even
    // inf plus -inf, which is NaN.
    if (!talvecAI || !IsPlausible(place) || !std::isfinite(moveLeft + secondsToPlace))
        return;
    ismoving = isMoving;
    moveTimer = moveLeft;
    post = place;
    secondsToPost = secondsToPlace;
}

/*
 * Keeps the copies of a unit in step with its owner. WriteState sends place, velocity and target
 * now and then, and ReadState keeps them as the last word, from which both sides guess where the
 * unit is by now. FollowPlace turns the gap to that guess into a drift or a jump, and OnFrame
 * works the drift off and holds the copy on a leash. A player who joins late gets the rest through
 * Welcome and NetworkBriefing, which must handle their values in the same order.
 */
#include "game/units/UnitStream.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAIInitializer.h"
#include "game/units/Targets.h"
#include "game/units/UnitGait.h"
#include "game/units/UnitMovement.h"
#include "game/units/aliens/RammingBody.h"

namespace {

/// One state in so many goes out: five a second on the move, and two standing. All do in a leap, and while
/// the copies would guess wrong.
constexpr int StatesOnTheMove = 3, StatesAtRest = 7;
/// After so long, no call about the last change is on its way any more.
constexpr float SettlingSeconds = 1;
// Sent in place of a target's id, it tells the reader to leave the target alone; 0 means that
// there is none.
constexpr int Unsettled = -1;

/// The plain values of a briefing, in one list for both who writes and who reads it.
void VisitBriefing(TalvecAISystem& unit, const auto& visit) {
    // The comma fold visits the values from left to right, so writer and reader agree on the
    // order. A new value needs only its place in these lists.
    const auto all = [&](auto&... values) { (visit(values), ...); };
    all(unit.BehaviorRef, unit.StartingBehaviorRef, unit.ConfidenceRef, unit.StartingConfidenceRef,
        unit.doesNotAttack, unit.canFleeOrAttack, unit.isMindControlled, unit.CurrentFaction,
        unit.FactionRelations);
    all(unit.WanderTypeRef, unit.WaypointTypeRef, unit.WaypointsList, unit.WaypointIndex,
        unit.SingleDestination, unit.StartingDestination, unit.AIReachedDestination, unit.goToTheBase,
        unit.defaultTargetPosition);
    all(unit.CurrentMovementState, unit.StartingMovementState, unit.FollowingStoppingDistance);
    all(unit.damageBonus, unit.DetectionRadius, unit.StartingDetectionRadius, unit.RangedAttackDistance,
        unit.StartingChaseDistance, unit.ExplodeIfNotMoving);
}

bool IsSensible(const auto& value) {
    using T = std::decay_t<decltype(value)>;
    // Only vectors, floats and lists of vectors are checked; flags, whole numbers and enums pass
    // as they are.
    if constexpr (std::is_same_v<T, Vector3>)
        return IsPlausible(value);
    else if constexpr (std::is_same_v<T, float>)
        return IsPlausible({value, 0, 0});
    else if constexpr (std::is_same_v<T, std::vector<Vector3>>)
        return std::ranges::all_of(value, IsPlausible);
    else
        return true;
}

Ref<SceneObject> ObjectOfView(int id) {
    const Ref<NetworkView> view = NetworkView::Find(id);
    return view ? Ref<SceneObject>(view->object) : nullptr;
}

}  // namespace

void UnitStream::Describe(ClassOf<UnitStream>& it) {
    it.Remote("NetworkBriefing", &UnitStream::NetworkBriefing, From::Owner);
}

void UnitStream::OnCreated() {
    unit = object.Get<TalvecAISystem>();
    // Stays null for units that can't ram, so it is tested before each use.
    ram = object.Get<RammingBody>();
    // Or a wave would speak all at once.
    statesUntilNext = ViewIdOf(object) % StatesOnTheMove;
    unit->NewcomerArrived.Add(*this, &UnitStream::Welcome);
}

// ---- States

Vector3 UnitStream::Word::Guess() const {
    constexpr float LongestGuess = 0.35f;
    return place + velocity * std::min(age, LongestGuess);
}

void UnitStream::WriteState(ValueList& state) {
    constexpr float Surprise = 0.7f;
    const bool isRamming = ram && ram->IsOn();
    if (unit->IsDead || (!unit->m_NavMeshAgent->IsOn() && !isRamming))
        return;
    // The owner compares its place with what the copies guess. If its last word was 4 metres a
    // second, 0.3 seconds ago, they expect it 1.2 metres on; if it stopped after 0.4, the 0.8
    // between them sends a state at once.
    const bool isNews = !lastWord || Distance(lastWord->Guess(), transform.Position()) > Surprise;
    // From 3, the count skips two states and lets the third out.
    if (--statesUntilNext > 0 && !isNews)
        return;
    statesUntilNext = isRamming ? 1 : unit->movement->IsMoving() ? StatesOnTheMove : StatesAtRest;
    lastWord = {transform.Position(), isRamming ? ram->Velocity() : unit->m_NavMeshAgent->Velocity()};
    state = {lastWord->place, lastWord->velocity,
             unit->TargetAge() < SettlingSeconds ? Unsettled : ViewIdOf(unit->CurrentTarget)};
    // Written last, so a reader whose own ram is off can leave it unread.
    if (ram)
        state.emplace_back(isRamming);
}

void UnitStream::ReadState(StateReader& state) {
    const Vector3 place = state.ReadPlausible(), velocity = state.ReadPlausible();
    const int targetId = state.Read<int>();
    if (unit->IsDead)
        return;
    // The age takes in the time on the way: a word 0.1 seconds old at 5 metres a second puts the
    // unit half a metre further on.
    lastWord = {place, velocity,
                std::clamp(static_cast<float>(network->Client().Time() - state.time), 0.0f, 0.5f)};
    if (ram && ram->IsOn())
        FollowFlight(state.Read<bool>());
    if (unit->m_NavMeshAgent->IsOn())
        FollowPlace();
    // Both sides must have settled, or an old word could undo a change that this peer has just
    // made.
    if (targetId != Unsettled && unit->TargetAge() >= SettlingSeconds)
        FollowTarget(targetId);
}

// A flight that has lasted 0.1 seconds ignores a word 0.2 seconds old that knows nothing of it.
// The landing uses the place as sent, not the guess.
void UnitStream::FollowFlight(bool isOwnerRamming) {
    if (isOwnerRamming)
        ram->Follow(lastWord->Guess(), lastWord->velocity);
    // Unless the word is from before the start.
    else if (ram->Seconds() > lastWord->age)
        ram->ComeDownAt(lastWord->place);
}

void UnitStream::FollowPlace() {
    // Only a wall, or a crowd, keeps it off for so long in spite of its leash.
    constexpr float NearEnough = 0.3f, TooFarToRun = 8, Patience = 0.5f;
    Agent& agent = *unit->m_NavMeshAgent;
    // Gaps under NearEnough are ignored, those up to TooFarToRun are left to OnFrame as drift, and
    // larger or lasting ones are jumped.
    drift = (lastWord->Guess() - transform.Position()).Flat();
    const float apart = drift.Length();
    const bool mustJump = apart > TooFarToRun || secondsAstray > Patience;
    if (mustJump) {
        // The goal is taken before the warp and set again after it, so that the unit goes on with
        // its way.
        const std::optional<Vector3> goal =
            agent.HasPath() ? std::optional(agent.Destination()) : std::nullopt;
        const Vector3 before = transform.Position();
        if (agent.Warp(lastWord->Guess()) && goal)
            agent.SetDestination(*goal);
        // Measured after the warp, so the gait learns how far the unit really went.
        if (const Ref<UnitGait> gait = object.Get<UnitGait>())
            gait->CatchUp(transform.Position() - before);
    }
    if (mustJump || apart < NearEnough)
        drift = Vector3::Zero;
}

void UnitStream::OnFrame() {
    constexpr float SharePerSecond = 4, Silence = 1.5f;
    // The owner's word ages here too, which WriteState relies on. Once it is dropped, the leash
    // lets go and the owner's next state counts as news.
    if (lastWord && (lastWord->age += FrameTime()) > Silence)
        lastWord.reset();
    if (lastWord && unit->m_NavMeshAgent->IsOn())
        KeepOnLeash();
    if (drift == Vector3::Zero)
        return;
    // Each frame takes a share of what is left, a fifth at 0.05 seconds, so the copy slows as it
    // closes in. The cap of 1 keeps a frame longer than a quarter of a second from overshooting.
    const Vector3 step = drift * std::min(SharePerSecond * FrameTime(), 1.0f);
    unit->m_NavMeshAgent->Move(step);
    drift = drift.Length() < 0.05f ? Vector3::Zero : drift - step;
}

// A copy that is still running when the owner has stopped to shoot would be metres ahead by the next word.
void UnitStream::KeepOnLeash() {
    constexpr float Leash = 1.2f, FastestPull = 10, Astray = 2;
    const Vector3 way = (lastWord->Guess() - transform.Position()).Flat();
    // Counted before the return below, so that coming near sets it back to 0. FollowPlace reads it
    // at the next word.
    secondsAstray = way.Length() > Astray ? secondsAstray + FrameTime() : 0;
    if (way.Length() <= Leash || IsMine())
        return;
    // It pulls only to the end of the leash. At 1.5 metres and a frame of 0.02 seconds, 0.3 are
    // too much but only 0.2 are made up.
    const Vector3 pull = way.Normalized() * std::min(way.Length() - Leash, FastestPull * FrameTime());
    unit->m_NavMeshAgent->Move(pull);
    // What the pull has covered comes off the drift, or OnFrame would make up the same distance
    // twice.
    drift = MoveToward(drift, Vector3::Zero, pull.Length());
}

void UnitStream::FollowTarget(int targetId) {
    if (targetId == ViewIdOf(unit->CurrentTarget))
        return;
    // An id that isn't found here, or whose actor is dead, leaves the present target as it is.
    if (const Ref<ZelvorActor> target = ZelvorActor::Find(targetId); target && !target->IsDead)
        unit->TalvecDetectionComponent->SetDetectedTargetAttacker(*target);
    else if (targetId == 0)
        unit->TalvecBehaviorsComponent->DefaultState();
}

// ---- Newcomers

void UnitStream::Welcome(int player) {
    const std::optional<Vector3> post = unit->TalvecEventsManagerComponent->GuardedPosition();
    ValueList briefing{transform.Position(), transform.Rotation().ToEuler().y};
    VisitBriefing(*unit, [&](const auto& value) { briefing.emplace_back(value); });
    // The post is sent even when there is none, with a flag before it, so the values after it keep
    // their places.
    briefing.insert(briefing.end(),
                    {unit->RelationToPlayers(), ViewIdOf(unit->defaultTargetTransform),
                     ViewIdOf(unit->CurrentFollowTarget), post.has_value(), post.value_or(Vector3::Zero),
                     ViewIdOf(unit->CurrentTarget), unit->hasOrderedTarget});
    Call(Receivers::Player(player), &UnitStream::NetworkBriefing, briefing);
}

void UnitStream::NetworkBriefing(const ValueList& briefing) {
    StateReader reader(briefing, 0);
    const Vector3 place = reader.ReadPlausible();
    const float heading = reader.Read<float>();
    transform.SetPlace(place, Quaternion::Euler(0, std::isfinite(heading) ? heading : 0, 0));
    unit->m_NavMeshAgent->Warp(place);
    // Comes before the values are filled in, so that the briefing has the last word on them.
    unit->TalvecInitializerComponent->SkipBirth(*unit);
    VisitBriefing(*unit, [&]<class T>(T& value) {
        // A value that isn't sensible is still read, which keeps the rest in step; the unit then
        // keeps its own.
        if (T told = reader.Read<T>(); IsSensible(told))
            value = std::move(told);
    });
    // Not part of the briefing, so it is derived from the starting distance just read.
    unit->MaxChaseDistance = unit->StartingChaseDistance;
    unit->SetRelationToPlayers(reader.Read<UnitTuning::RelationType>());
    unit->defaultTargetTransform = ObjectOfView(reader.Read<int>());
    unit->CurrentFollowTarget = ObjectOfView(reader.Read<int>());

    TalvecAIEventsManager& orders = *unit->TalvecEventsManagerComponent;
    const bool guards = reader.Read<bool>();
    // Read whether or not the unit guards, or the target's id would be taken from the wrong place.
    if (const Vector3 post = reader.ReadPlausible(); guards)
        orders.CompanionGuardPosition(post);
    const Ref<ZelvorActor> target = ZelvorActor::Find(reader.Read<int>());
    const bool isOrdered = reader.Read<bool>();
    if (unit->IsDead)
        return;
    // The target comes last, when behaviour, relations and orders are already those of the owner.
    if (!target)
        unit->movement->Return();
    else if (isOrdered)
        orders.SetCombatTarget(TargetObjectOf(*target));
    else
        unit->TalvecDetectionComponent->SetDetectedTargetAttacker(*target);
}

/*
 * Takes the collector or the payload from one base to the next. As the master, RuleEscort counts,
 * rests and mends, and then looks whether the escort has arrived; an arrival empties
 * wayPointsTaken, so the next leg begins with a new choice. Choosing and walking are apart:
 * SendMinerToClosestWaypoint adds an index to wayPointsTaken and publishes it, and LeadCollector,
 * called through Refresh, turns the last index into a goal. FindActorToProtect has to run first,
 * since payload and collector decide which of the rest applies.
 */
#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/actors/minerals/MinerWayPoints.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/Comentator.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/objects/ZelvorPayload.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"
#include "game/world/WorldBuilder.h"

namespace {

/// Among the way points taken: none is left, so the collector heads for the base.
constexpr int NoWayPoint = -1;

/// In metres; none where there is no way.
std::optional<float> CostOfWalk(const Agent& walker, Vector3 goal) {
    const Vector3 start = walker.transform.Position();
    if (const auto* map = WorldBuilder::RulesOfMap(false); map && map->escortCalcDistanceVector3)
        return Distance(start, goal);
    const Path path = Paths::instance->Find(start, goal, walker.kind);
    return path.status == PathStatus::None ? std::nullopt : std::optional(path.Length());
}

}  // namespace

void GameControllerProtect::FindActorToProtect() {
    if (isEscort) {
        payload = FindFirst<ZelvorPayload>();
        collector = FindFirst<CollectorAI>();
        if (payload && collector && Decides())
            network->Destroy(collector->object);
        if (payload || collector)
            actorToProtect = payload ? payload->object : collector->object;
    }
    // Read anew from the actor: with a payload it becomes null, so the code for the collector
    // stays idle, and a plain match may get a collector here too.
    collector = actorToProtect ? actorToProtect->Get<CollectorAI>() : nullptr;
    hasActor = bool(actorToProtect);
    if (actorToProtect && Decides() && !GameControllerBase::IsRunning())
        BringActorToStart();
}

void GameControllerProtect::BringActorToStart() const {
    constexpr float BeforeThePlayers = 5;
    const std::vector<Ref<SceneObject>>& starts = stages[currentLevel]->playerSpawnPoints;
    // On a map the players don't begin at these.
    if (payload && !WorldBuilder::instance && !starts.empty())
        return payload->transform.SetPosition(
            starts.front()->transform.PointToWorld(Vector3::Forward * BeforeThePlayers) + Vector3::Up);
    // The first stage leaves the actor where the scene has put it; a match that begins at a later
    // one brings it before that stage's gate.
    if (currentLevel == 0)
        return;
    const Vector3 place = PlaceBefore(*BaseOf(currentLevel))->transform.Position();
    if (const Ref<Agent> agent = actorToProtect->Get<Agent>(); !agent || !agent->Warp(place))
        actorToProtect->transform.SetPosition(place + Vector3::Up);
}

void GameControllerProtect::BeginEscort() {
    constexpr float SecondsBetweenWaves = 180;
    GameControllerBase::instance->waveManager->waveInterval = SecondsBetweenWaves;
    EscortModeWarpgateHealthConfig();
    checkPointReached.Add(*this, &GameControllerProtect::RewardArrival);
    waitingForPlayers = !IsLastStage();
    if (payload)
        payload->countDownTimer = payload->stageTimer = static_cast<float>(GetPayloadBombTimer(false));
    if (!collector)
        return;
    // wayPointsTaken holds indices into this list and is published, so the peers have to gather
    // the same points in the same order. Inactive ones are taken in too, so that switching a point
    // off on one peer shifts no index.
    for (const Ref<MinerWayPoints>& point : FindAll<MinerWayPoints>(Inactive::Include))
        wayPoints.push_back(point->object);
    collector->isBeingEscorted = true;
    collector->WayPointReached.Add(*this, &GameControllerProtect::SendMinerToClosestWaypoint);
    if (escortSign)
        Create(*escortSign, {.parent = collector->object});
    TalvecAISystem& unit = *collector->object.Get<TalvecAISystem>();
    unit.WalkSpeed = static_cast<float>(GetEscortMinerSpeed(false));
    unit.ConfidenceRef = UnitTuning::ConfidenceType::Foolhardy;
}

bool GameControllerProtect::IsTravelling() const {
    return isEscort && waitingForPlayers && !IsLastStage() &&
           AppSettings::instance->gameState != GameState::WaitingToStart;
}

// On the way the waves come without end at a fixed interval, so no count of them can finish the
// stage. The last stage sets a fixed number, so that it can be won.
void GameControllerProtect::RefreshEscort() const {
    AppSettings& settings = *AppSettings::instance;
    GameControllerBase& hub = *GameControllerBase::instance;
    settings.waveTrigger = WaveTrigger::FixedInterval;
    settings.durationType = IsLastStage() ? DurationType::FixedWaves : DurationType::Endless;
    hub.announceWaves = IsLastStage();
    hub.waveManager->getClosestAttackGroup = !IsLastStage();
    if (payload && IsLastStage())
        payload->Deliver();
}

void GameControllerProtect::RuleEscort() {
    CountPayloadDown();
    RestAtCheckPoint();
    MendCollector();
    if (!IsTravelling() || !actorToProtect)
        return;
    // An empty list means that the leg has just begun. Later choices come from WayPointReached,
    // and as NoWayPoint is added too, this doesn't repeat when no point is left.
    if (collector && wayPointsTaken.empty())
        SendMinerToClosestWaypoint();
    if (!IsTimeToLook() || !HasEscortArrived())
        return;

    ReachCheckPoint();
    wayPointsTaken.clear();
    if (HoldsWaves() || IsLastStage())
        GameControllerBase::instance->waveManager->StopWaves();
    Publish();
    TellStage(false);
    TellCheckPoint();
}

void GameControllerProtect::MendCollector() {
    constexpr float ShareOfHealth = 0.5f;
    if (!collector || !isAtCheckPoint || !IsTimeToLook())
        return;
    ZelvorActor& actor = *actorToProtect->Get<ZelvorActor>();
    // One portion is given per look, and a rest has as many looks as ArrivalWatch fits into it. If
    // a rest took 30 seconds with a look each second, 1000 starting health would give 500 / 30,
    // rounded to 17, so 510 in all.
    const float portions = static_cast<float>(GetEscortCheckpointTime(false)) / ArrivalWatch;
    actor.RestoreHealthToActor(
        static_cast<int>(std::lround(ShareOfHealth * static_cast<float>(actor.StartingHealth) / portions)));
}

void GameControllerProtect::RewardArrival() {
    if (const Ref<ZelvorCharacter> me = ZelvorCharacter::Local())
        me->RestoreHealthToActor(me->StartingHealth);
    TakePrize();
}

bool GameControllerProtect::HasEscortArrived() const {
    // The gate's foot keeps off the collector, which stops short of that, and who carries the payload to its
    // side or back.
    constexpr float Near = 5, HalfFoot = 2.5f;
    // A payload has to come within 5 + 2.5 = 7.5 metres; a collector with a StoppingDistance of 3
    // has arrived within 8.
    const float reach =
        Near + (collector ? collector->object.Get<TalvecAISystem>()->StoppingDistance : HalfFoot);
    return Distance(actorToProtect->transform.Position(), BaseOf(currentLevel + 1)->transform.Position()) <
           reach;
}

// ---- The payload

bool GameControllerProtect::IsPayloadCounting() const {
    // It recharges at a check point, also where aliens still come.
    return payload && GameControllerBase::IsRunning() && !IsLastStage() && !isAtCheckPoint;
}

void GameControllerProtect::CountPayloadDown() {
    constexpr float CarriedOff = 10;
    constexpr int LastStageToLeaveEarly = 2;
    if (!payload)
        return;
    const bool isCarriedOff =
        isAtCheckPoint && currentLevel <= LastStageToLeaveEarly &&
        Distance(payload->transform.Position(), BaseOf(currentLevel)->transform.Position()) > CarriedOff;
    // Refilled in each frame that doesn't count, so a leg starts with the full time. The test
    // above ends a rest early at the bases 0 to 2, when the payload is more than 10 metres away;
    // from base 3 on, carrying it off changes nothing.
    if (!IsPayloadCounting())
        payload->countDownTimer = payload->stageTimer;
    else if ((payload->countDownTimer -= FrameTime()) <= 0)
        payload->Explode();
    if (isCarriedOff)
        InvokeStageConfig();
}

void GameControllerProtect::WarnOfPayload() {
    constexpr float Warnings[] = {30, 10};
    // Stored before the early return, so the value stays current during rests. A warning is due in
    // the frame that crosses its mark, as from 30.01 to 29.99, and a refill, which goes up, sets
    // off none.
    const float before = std::exchange(payloadsTime, payload->countDownTimer);
    if (!IsPayloadCounting())
        return;
    if (const Ref<Comentator> comentator = object.Get<Comentator>())
        comentator->TellTimeLeft(payloadsTime);
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const auto isDue = [&](float seconds) { return before > seconds && payloadsTime <= seconds; };
    if (rig && rig->HUD && std::ranges::any_of(Warnings, isDue))
        rig->HUD->ShowPayloadBurning();
}

// ---- The collector

void GameControllerProtect::SendMinerToClosestWaypoint() {
    if (!IsTravelling())
        return;
    // Points of other stages, points already taken and those without a way are passed over. Of two
    // ways of 40 and 25 metres the second is chosen, and once that point is reached the search
    // begins again from there.
    int closest = NoWayPoint;
    float least = INFINITY;
    for (int index = 0; index < std::ssize(wayPoints); ++index) {
        const Ref<SceneObject> point = wayPoints[index];
        if (!point || point->Get<MinerWayPoints>()->stage != currentLevel || Contains(wayPointsTaken, index))
            continue;
        const auto cost = CostOfWalk(*collector->object.Get<Agent>(), point->transform.Position());
        if (cost && *cost < least) {
            least = *cost;
            closest = index;
        }
    }
    wayPointsTaken.push_back(closest);
    Publish();
}

void GameControllerProtect::LeadCollector() {
    if (!collector || collector->object.Get<ZelvorActor>()->IsDead)
        return;
    const int index = IsTravelling() && !wayPointsTaken.empty() ? wayPointsTaken.back() : NoWayPoint;
    const Ref<SceneObject> point = index >= 0 && index < std::ssize(wayPoints) ? wayPoints[index] : nullptr;
    const Ref<SceneObject> goal = point ? point : BaseOf(ShownBase());
    // Refresh may come often, and a goal that is already set isn't given again. A null goal leaves
    // collectorsGoal as it was, because it is tested before the exchange.
    if (!goal || std::exchange(collectorsGoal, goal) == goal)
        return;
    collector->isFollowingWaypoints = bool(point);
    if (!point)
        return collector->ChangeDestinationTransforms(goal);
    collector->destination = point;
    collector->GoToDestination();
}

/*
 * Sends a mining unit back and forth between a mineral spot and an extractor by rewriting the
 * unit's way points. The master alone runs the timers and draws the next spot. It calls
 * ChangeDestination on all peers, which sets currentDest, spot and destination, and then
 * GoToDestination, which turns destination into a way. Each peer fits the unit's health to the
 * difficulty and nudges its own player aside. In an escort the mode may lead instead, and the
 * collector reports its arrival.
 */
#include "game/actors/minerals/CollectorAI.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/AskMatch.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/structures/WarpExtractorController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/UnitMovement.h"

void CollectorAI::Describe(ClassOf<CollectorAI>& it) {
    it.RunsAfter<TalvecAISystem>();
    it.Field("mineralTargetTransform", &CollectorAI::mineralTargetTransform);
    it.Field("extractorPosition", &CollectorAI::extractorPosition);
    it.Field("mineral", &CollectorAI::mineral);
    it.Field("timeToCollect", &CollectorAI::timeToCollect);
    it.Field("timeToGoBackCollecting", &CollectorAI::timeToGoBackCollecting);
    it.Remote("GoToDestination", &CollectorAI::GoToDestination, From::Master);
    it.Remote("ChangeDestination", &CollectorAI::ChangeDestination, From::Master);
}

void CollectorAI::OnCreated() {
    unit = object.Get<TalvecAISystem>();
    // Kept before FitHealth first overwrites StartingHealth, so that each later fit starts from
    // the template's value and factors don't multiply up.
    fullHealth = unit->StartingHealth;
    mineral->SetActive(false);
    network->PlayerInScene.Add(*this, &CollectorAI::TellNewcomer);
}

void CollectorAI::OnFirstFrame() {
    FitHealth();
    network->PlayerLeft.Add(*this, [this](const RoomPlayer&, Ending) { FitHealth(); });
    // The host may choose another difficulty until then.
    if (GameControllerBase::instance)
        GameControllerBase::instance->GameStarted.Add(*this, &CollectorAI::FitHealth);
    // Whoever has set a destination already, or an escort, decides the way; finding work here
    // would overwrite it.
    if (destination || GameControllerProtect::Escort())
        return;
    FindWork();
    ChangeDestinationTransforms(extractorPosition);
}

void CollectorAI::FitHealth() {
    constexpr int GentleHealth = 625, Invincible = 100'000'000;
    // More players face more attackers, but there is still one collector.
    const int swarms =
        GameControllerProtect::Escort() ? GameControllerBase::instance->waveManager->GetEnemyMultiplier() : 1;
    const int health = AppSettings::instance->invincible ? Invincible
                       : AskMatch::IsGentle()            ? GentleHealth * swarms
                                                         : fullHealth * swarms;
    // The same result twice changes nothing, so a game that starts anew doesn't touch the health.
    // A dead unit leaves before fittedHealth is updated.
    if (unit->IsDead || std::exchange(fittedHealth, health) == health)
        return;
    // The share has to be read before StartingHealth changes. A unit with 250 of 625 keeps its 40
    // percent and gets 200 of 500; the lower bound of 1 keeps rounding from killing it.
    const float left = unit->HealthShare() * static_cast<float>(health);
    unit->StartingHealth = health;
    unit->CurrentHealth = std::max(1, static_cast<int>(std::lround(left)));
    unit->ShareState();
}

void CollectorAI::FindWork() {
    if (mineralTargetTransform.empty())
        for (const Ref<MineralSource>& deposit : FindAll<MineralSource>())
            mineralTargetTransform.push_back(deposit->object);
    if (const Ref<WarpExtractorController> gate = FindFirst<WarpExtractorController>();
        gate && !extractorPosition)
        extractorPosition = gate->object;
}

void CollectorAI::ChangeDestinationTransforms(Ref<SceneObject> extractorTransform) {
    extractorPosition = extractorTransform;
    // A stage without spots, or a level outside the stages, leaves the present list. A negative
    // level becomes a huge number in the cast and so fails the test as well.
    if (const Ref<GameControllerProtect> mode = FindFirst<GameControllerProtect>();
        mode && std::size_t(mode->currentLevel) < mode->stages.size())
        if (const auto& spots = mode->stages[std::size_t(mode->currentLevel)]->mineralSpots; !spots.empty())
            mineralTargetTransform = spots;
    std::erase(mineralTargetTransform, nullptr);
    currentDest = CurrentDestination::Mineral;
    mineral->SetActive(false);
    // A draw that comes out the same on every peer.
    const int count = int(mineralTargetTransform.size());
    // The unit's id seeds the draw, so no message is needed; the same spot comes out where the
    // lists have the same order and length.
    spot = count > 0 ? Random(std::uint64_t(unit->id)).Int(0, count) : 0;
    destination = count > 0 ? mineralTargetTransform[std::size_t(spot)] : extractorPosition;
    GoToDestination();
}

void CollectorAI::GoToDestination() {
    if (isBeingEscorted && !isFollowingWaypoints)
        destination = extractorPosition;
    if (!destination)
        return;
    unit->WaypointsList = {destination->transform.Position()};
    unit->WaypointIndex = 0;
    unit->WaypointTimer = 0;
    unit->WanderTypeRef = UnitTuning::WanderType::Waypoints;
    unit->WaypointTypeRef = UnitTuning::WaypointType::Loop;
    unit->m_NavMeshAgent->ResetPath();
    // Until the match begins it waits; then the unit itself sets off.
    if (unit->MayAct())
        unit->movement->HeadFor(unit->WaypointsList.front());
}

void CollectorAI::GoToDestinationNetworked() {
    Call(To::All, &CollectorAI::GoToDestination);
}

void CollectorAI::ChangeDestinationNetworked() {
    using enum CurrentDestination;
    // The index is drawn even for the way to the extractor, where ChangeDestination only stores
    // it. Sending the target itself, not a toggle, gives peers the same state whatever they had
    // before.
    const int count = int(mineralTargetTransform.size());
    Call(To::All, &CollectorAI::ChangeDestination, count > 0 ? dice->Int(0, count) : 0,
         currentDest == Extractor ? Mineral : Extractor);
}

void CollectorAI::ChangeDestination(int index, CurrentDestination target) {
    const bool carries = target == CurrentDestination::Extractor;
    // Only the change from Extractor to Mineral counts as a delivery. A newcomer starts at
    // Mineral, so a briefing that says Mineral delivers nothing.
    const bool delivers = std::exchange(currentDest, target) == CurrentDestination::Extractor && !carries;
    mineral->SetActive(carries);
    spot = index;
    if (carries)
        destination = extractorPosition;
    else if (index >= 0 && std::size_t(index) < mineralTargetTransform.size())
        destination = mineralTargetTransform[std::size_t(index)];
    if (const auto gate =
            delivers && extractorPosition ? extractorPosition->GetBelow<WarpExtractorController>() : nullptr)
        gate->CallExtractor();
}

// Its way comes with the unit's own briefing.
void CollectorAI::TellNewcomer(int player) {
    FitHealth();
    if (network->Room().IsMaster() && player != network->Room().Me().number)
        Call(Receivers::Player(player), &CollectorAI::ChangeDestination, spot, currentDest);
}

void CollectorAI::OnFrame() {
    constexpr float AtWayPoint = 5;
    ShoveAside();
    unit->AIAnimator->Set("Gathering", currentDest == CurrentDestination::Mineral && !isBeingEscorted &&
                                           destination && unit->movement->HasArrived());
    if (!network->Room().IsMaster() || unit->IsDead || !unit->MayAct() || !destination)
        return;
    // Time in combat adds up over several fights until the next turn: 6 and then 4 seconds reach
    // the default 10.
    if (unit->IsInCombat()) {
        if ((timeWithoutCollecting += FrameTime()) >= timeToGoBackCollecting)
            TurnBack();
    } else if (!unit->m_NavMeshAgent->IsOnGround() || !unit->movement->HasArrived()) {
        return;
    } else if (!isFollowingWaypoints) {
        if ((timeCollecting += FrameTime()) >= timeToCollect)
            TurnBack();
    } else if (Distance(transform.Position(), destination->transform.Position()) < AtWayPoint) {
        WayPointReached.Raise();
    }
}

// Works in the collector's own space, with z pointing ahead. With a half width of 1 the reach is
// 1.5, so a player 0.2 off the middle has 1.3 to go, in steps of 3 times the frame time; taking
// the smaller of the two keeps the last step from overshooting. One exactly in the middle goes to
// the positive side.
void CollectorAI::ShoveAside() const {
    // In metres, and metres a second: it begins before the hull is there, and nobody is jolted.
    constexpr float Elbows = 0.5f, Ahead = 1.5f, Pace = 3;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig || unit->IsDead || rig->IsDead() || rig->isOnVehicle || rig->isJumping || rig->climbingEnabled)
        return;
    const BoxCollider& hull = *object.Get<BoxCollider>();
    const Vector3 reach = hull.Size() * 0.5f + Vector3{Elbows, 0, Elbows};
    const Vector3 off = transform.PointToLocal(RigTravel::Feet(*rig)) - hull.Centre();
    if (std::abs(off.x) > reach.x || std::abs(off.y) > 2 * reach.y || off.z < -reach.z ||
        off.z > reach.z + Ahead)
        return;
    const float way = std::min(reach.x - std::abs(off.x), Pace * FrameTime());
    RigTravel::Walk(*rig, transform.DirectionToWorld({off.x < 0 ? -way : way, 0, 0}).Flat());
}

// Both timers start anew. A collector that follows way points keeps its destination and only gets
// the way again. Otherwise the destination has to change first, because GoToDestination reads it.
void CollectorAI::TurnBack() {
    timeCollecting = timeWithoutCollecting = 0;
    if (!isFollowingWaypoints)
        ChangeDestinationNetworked();
    GoToDestinationNetworked();
}

#include "game/scripted/BaseWorks.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/actors/minerals/MineralExtractor.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Improvements.h"
#include "game/scripted/ScriptedPlayer.h"

namespace {

constexpr const char *Extractor = "MineralExtractor", *Gun = "Turret", *Armory = "Armory";
/// In metres: how near one goes to a building's place.
constexpr float ArmsReach = 9;
/// What stands so near belongs to a base.
constexpr float Yard = 35;

int CountOwn(ZelvorActor::ActorNameId kind, Vector3 around, float radius) {
    return static_cast<int>(std::ranges::count_if(
        livingActors->Within(around, radius),
        [&](const Ref<ZelvorActor>& actor) { return actor->actorNameId == kind && actor->IsOnLocalTeam(); }));
}

/// The players of this side. Each has minerals and supply of his own, so together they build as much more.
int CountBuilders() {
    const int team = GameControllerBase::MyTeam();
    const auto isFriend = [&](const auto& player) {
        return PlayerKeys::Team.Of(player.second).value_or(0) == team;
    };
    return std::max(1, static_cast<int>(std::ranges::count_if(network->Room().Players(), isFriend)));
}

/// What stands in one base is missing in the next, and before nests.
int GunsForEachBase() {
    // Where the players go from stage to stage, each gives the supply of the last one back.
    const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
    const std::size_t bases = mode ? mode->stages.size() + 1 : 1;
    return CountBuilders() * static_cast<int>(GameControllerBase::instance->GetMaxSupply(false)) /
           static_cast<int>(bases);
}

/// So many metres before the end of a way, and so many to its right.
Vector3 PointBeforeEnd(const Path& way, float before, float aside) {
    for (std::size_t corner = way.corners.size() - 1; corner > 0; --corner) {
        const Vector3 end = way.corners[corner], back = way.corners[corner - 1] - end;
        if (const float length = back.Length(); length >= before || corner == 1) {
            const Vector3 along = back.Normalized();
            return end + along * std::min(before, length) + Cross(along, Vector3::Up) * aside;
        } else {
            before -= length;
        }
    }
    return way.corners.back();
}

/// In metres, from a gun to where nobody can walk: leaves a way past it on every side, or hardly one.
constexpr float Ample = 3, Tight = 1.8f;

/// Level ground with nothing on it.
std::optional<Vector3> RoomAt(Vector3 point, float clearance) {
    constexpr float Above = 1, ForAGun = 3;
    const std::optional<Vector3> ground = Paths::instance->NearestPoint(point, Above);
    const bool hasRoom = ground && !Paths::instance->NearestEdge(*ground, clearance) &&
                         livingActors->Within(*ground, ForAGun).empty();
    return hasRoom ? ground : std::nullopt;
}

std::vector<Vector3> WhereEnemiesComeFrom() {
    // Whoever comes from the other gate matters more than a few aliens, whose ways to both gates may differ.
    if (ModeNow().isForRivalGate)
        return {Duty::Now({}).place};
    std::vector<Vector3> origins;
    for (const AttackGroup& lane : GameControllerBase::instance->waveManager->attackGroups)
        origins.push_back(lane.GetAveragePosition());
    return origins;
}

/// From the base outward, on each lane in turn, on either side of it.
std::vector<Vector3> PointsForGuns(Vector3 base) {
    constexpr int RowsForEach = 4;
    constexpr float FirstRow = 5, RowDepth = 4;
    std::vector<Path> ways;
    for (const Vector3 origin : WhereEnemiesComeFrom())
        if (Path way = Paths::instance->Find(origin, base); way.corners.size() > 1)
            ways.push_back(std::move(way));
    const int rows = CountBuilders() * RowsForEach;
    // The host and a friend begin on different sides, to be in nobody's way.
    const float side = CountBuilders() > 1 && !network->Room().IsMaster() ? -1 : 1;
    std::vector<Vector3> points;
    for (int row = 0; row < rows; ++row)
        for (const float aside : {3.0f, -3.0f, 6.5f, -6.5f, 10.0f, -10.0f})
            for (const Path& way : ways)
                points.push_back(
                    PointBeforeEnd(way, FirstRow + RowDepth * static_cast<float>(row), side * aside));
    return points;
}

bool IsEnemyNear(Vector3 place, float range = 14) {
    return std::ranges::any_of(Senses::Enemies(), [&](const Ref<SceneObject>& enemy) {
        return Distance(enemy->transform.Position(), place) < range;
    });
}

}  // namespace

bool BaseWorks::IsHomeSafe() const {
    // For what is left over one can build on the way.
    constexpr int EnoughGuns = 5;
    constexpr float Pocket = 800;
    const int guns = CountOwn(ZelvorActor::ActorNameId::Turret, Duty::AtHome().place, Yard);
    const float supplyLeft =
        GameControllerBase::instance->GetMaxSupply(false) - ZelvorPlayerController::instance->currentSupply;
    return guns >= GunsForEachBase() || supplyLeft < 1 || isHomeFull ||
           (guns >= CountBuilders() * EnoughGuns &&
            GameControllerBase::instance->availableResources() < Pocket);
}

std::optional<BaseWorks::Job> BaseWorks::Next(const Duty& duty) {
    using enum ZelvorActor::ActorNameId;
    // Two deposits pay for all the rest; the others lie where the enemy comes by.
    constexpr int SafeDeposits = 2, GunsForAnother = 4;
    if (Game::Current()->clock.Now() < looksAgainAt)
        return {};
    // Nobody looks for places all the time.
    looksAgainAt = Game::Current()->clock.Now() + pause;
    if (std::optional<Job> repair = Repair(duty))
        return repair;
    if (duty.kind != Duty::Kind::Defend)
        return CoverAdvance(duty);
    const int guns = CountOwn(Turret, duty.place, Yard);
    const int extractors = CountOwn(ZelvorActor::ActorNameId::Extractor, duty.place, 2 * Yard);
    if (extractors < CountBuilders() * SafeDeposits + guns / GunsForAnother && CanPay(::Extractor))
        if (const std::optional<Vector3> deposit = FindDeposit(duty.place))
            return Build(::Extractor, deposit);
    if (guns >= GunsForEachBase() || !CanPay(Gun))
        return Improve(duty);
    const std::optional<Vector3> place = FindGunPlace(duty.place);
    isHomeFull = !place;
    return Build(Gun, place);
}

std::optional<BaseWorks::Job> BaseWorks::CoverAdvance(const Duty& duty) const {
    // What is left over goes into more of them.
    constexpr float ForAnother = 400;
    const int gunsForAStop =
        CountBuilders() *
        (2 + static_cast<int>(GameControllerBase::instance->availableResources() / ForAnother));
    constexpr float BesideIt = 20, AtTheGates = 25;
    const bool isHeldUp = duty.kind == Duty::Kind::Destroy &&
                          (Distance(Senses::Feet(), duty.place) < duty.nearness + ArmsReach ||
                           IsEnemyNear(Senses::Feet(), AtTheGates));
    if (!isHeldUp || !CanPay(Gun) ||
        CountOwn(ZelvorActor::ActorNameId::Turret, Senses::Feet(), BesideIt) >= gunsForAStop)
        return {};
    return Build(Gun, FindSiegePlace(duty.place));
}

std::optional<BaseWorks::Job> BaseWorks::Repair(const Duty& duty) const {
    constexpr float Damaged = 0.5f, Worthwhile = 150;
    const Ref<ZelvorActor> actor = duty.thing ? duty.thing->Get<ZelvorActor>() : nullptr;
    const bool isNeeded = actor && !actor->IsDead && actor->IsOnLocalTeam() &&
                          actor->actorType == ZelvorActor::ActorType::Structure &&
                          actor->HealthShare() < Damaged;
    if (!isNeeded || GameControllerBase::instance->availableResources() < Worthwhile ||
        IsHopeless(duty.place))
        return {};
    return Job{"Repair", duty.place, duty.thing};
}

std::optional<BaseWorks::Job> BaseWorks::Improve(const Duty& duty) const {
    constexpr float Quiet = 45, ForResearch = 1000;
    if (IsEnemyNear(Senses::Feet(), Quiet) || IsEnemyNear(duty.place, Quiet))
        return {};
    // Rivals have their own.
    const bool hasArmory = CountOwn(ZelvorActor::ActorNameId::Armory, duty.place, INFINITY) > 0;
    if (GameControllerBase::instance->availableResources() > ForResearch && !hasArmory && CanPay(Armory))
        if (const std::optional<Job> job = Build(Armory, FindGunPlace(duty.place)))
            return job;
    const std::optional<Improvement> next = Improvement::Near(duty.place, Yard);
    if (!next || IsHopeless(next->thing->transform.Position()))
        return {};
    return Job{next->button, next->thing->transform.Position(), next->thing};
}

std::optional<BaseWorks::Job> BaseWorks::Build(const std::string& what, std::optional<Vector3> place) const {
    return place && CanPay(what) ? std::optional(Job{what, *place, {}}) : std::nullopt;
}

bool BaseWorks::CanPay(const std::string& what) const {
    const AppSettings& settings = *AppSettings::instance;
    const GameControllerBase& hub = *GameControllerBase::instance;
    const StructureData* row = settings.structuresConfig.FindByName(what);
    const auto ready = readyAt.find(what);
    return row && settings.IsStructureUnlocked(*row) && hub.availableResources() >= float(row->cost) &&
           ZelvorPlayerController::instance->currentSupply + row->supply <= hub.GetMaxSupply(false) &&
           (ready == readyAt.end() || Game::Current()->clock.Now() >= ready->second);
}

std::optional<Vector3> BaseWorks::FindDeposit(Vector3 base) const {
    constexpr float WithinCall = 60, Taken = 4;
    std::optional<Vector3> nearest;
    float least = WithinCall;
    const std::vector<Ref<MineralExtractor>> extractors = FindAll<MineralExtractor>();
    for (const Ref<MineralSource>& deposit : FindAll<MineralSource>()) {
        const Vector3 place = Senses::MiddleOf(deposit->object);
        const auto isOnIt = [&](const Ref<MineralExtractor>& one) {
            return Distance(one->transform.Position(), place) < Taken;
        };
        const Path way = Paths::instance->Find(base, place);
        if (way.Length() >= least || deposit->currentResources <= 0 || IsHopeless(place) ||
            std::ranges::any_of(extractors, isOnIt) || IsEnemyNear(place))
            continue;
        nearest = place;
        least = way.Length();
    }
    return nearest;
}

std::optional<Vector3> BaseWorks::FindGunPlace(Vector3 base) const {
    std::vector<Vector3> points = PointsForGuns(base);
    // A building also takes the shots that were meant for the gate behind it. If all stood in the same order,
    // half a metre of rock would decide for a whole level whose gate is covered.
    if (ModeNow().isForRivalGate)
        player.luck.Shuffle(points);
    const auto find = [&](float clearance) -> std::optional<Vector3> {
        for (const Vector3 point : points)
            if (const std::optional<Vector3> place = RoomAt(point, clearance); place && !IsHopeless(*place))
                return place;
        return {};
    };
    const std::optional<Vector3> place = find(Ample);
    // One player's guns have enough room.
    return place || CountBuilders() == 1 ? place : find(Tight);
}

std::optional<Vector3> BaseWorks::FindSiegePlace(Vector3 nest) const {
    // Ahead on the way, which may lead around rocks. A nest can also lie where no way begins.
    Path way = Paths::instance->Find(Senses::Feet(), nest);
    if (way.corners.size() < 2)
        return {};
    std::ranges::reverse(way.corners);
    for (const float aside : {0.0f, 3.0f, -3.0f, 6.0f, -6.0f})
        if (const std::optional<Vector3> place = RoomAt(PointBeforeEnd(way, 4, aside), Ample);
            place && !IsHopeless(*place))
            return place;
    return {};
}

bool BaseWorks::IsHopeless(Vector3 place) const {
    return std::ranges::any_of(hopeless, [&](Vector3 one) { return Distance(one, place) < 1; });
}

Routine BaseWorks::Do(Job job) {
    constexpr float Brief = 6;
    const float patience = std::exchange(player.patience, Brief);
    bool isDone = true;
    try {
        co_await Work(job);
    } catch (const std::runtime_error&) {
        isDone = false;
    }
    player.patience = patience;
    player.Stride(false);
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!isDone && !rig.IsDead())
        hopeless.push_back(job.place);
    // Also puts away what still waits for its place.
    if (rig.contextualUIOpen)
        co_await player.TapForHandMenu();
}

Routine BaseWorks::Work(Job job) {
    const auto nearness = [&] { return Distance(job.place, Senses::Feet()); };
    if (nearness() > ArmsReach) {
        player.patience *= 3;
        co_await player.WalkTo(job.place, ArmsReach);
        player.patience /= 3;
    }
    co_await player.LookAt(job.place);
    co_await player.TapForHandMenu();
    if (job.thing) {
        co_await player.Click(Senses::MiddleOf(*job.thing));
        co_await player.PressControl(job.what);
        co_return;
    }
    const StructureData& row = *AppSettings::instance->structuresConfig.FindByName(job.what);
    co_await player.PressControl(job.what + " card");
    co_await player.Click(job.place);
    co_await RealSeconds(0.3f);
    const auto isBuilt = [&](const Ref<ZelvorActor>& actor) { return actor->IsOnLocalTeam(); };
    if (std::ranges::none_of(livingActors->Within(job.place, 3), isBuilt))
        throw std::runtime_error("Nothing can be built here.");
    readyAt[job.what] = Game::Current()->clock.Now() + row.cooldown;
}

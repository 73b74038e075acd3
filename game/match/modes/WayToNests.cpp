/*
 * Works out what a player should do before a long way to the nests, and moves tanks to the base at
 * which a match resumes. FortifyFirst gives nothing as soon as distance, means or the number of
 * turrets rules its errand out. RideAtHand, RideTo and TakeTankAlong share the search in
 * RideToward, so they agree on the vehicle while nothing changes. No state is kept here between
 * calls. BringTanksTo hands tanks to ParkAt, which tries places through RoomToPark until one fits.
 */
#include "game/match/modes/WayToNests.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/minerals/MineralExtractor.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/Targets.h"
#include "game/vehicles/ZelvorVehicle.h"
#include "game/world/WorldBuilder.h"

namespace {

/// With so many turrets around it, a base stands for minutes without its players. Each match begins with the
/// minerals for them.
constexpr int EnoughTurrets = 2;

bool HasExtractorAtWork() {
    return std::ranges::any_of(FindAll<MineralExtractor>(), [](const Ref<MineralExtractor>& extractor) {
        return extractor->active && AskMatch::MinesForMe(*extractor->object.Get<ZelvorStructure>());
    });
}

// Needs the settings, the game controller and the player's controller to exist, and a "Turret" in
// the structures' table.
bool CanBuildTurrets() {
    const AppSettings& settings = *AppSettings::instance;
    const GameControllerBase& hub = *GameControllerBase::instance;
    const StructureData& turret = *settings.structuresConfig.FindByPrefabName("Turret");
    // Whoever has spent all and mines nothing would wait for minutes, and is better off at the nests.
    const bool canPayInTime =
        settings.UnlimitedResources || hub.availableResources() >= float(turret.cost) || HasExtractorAtWork();
    // The turret has to fit in whole: with 98 of 100 in use, one that takes 2 passes and one that
    // takes 3 doesn't.
    const bool hasSupply =
        ZelvorPlayerController::instance->currentSupply + turret.supply <= hub.GetMaxSupply(false);
    // A map without rules forbids nothing.
    const auto* const rules = WorldBuilder::RulesOfMap(false);
    return canPayInTime && hasSupply && (!rules || rules->AllowsUnit(turret.prefab));
}

int CountTurretsAt(Vector3 base) {
    // As far as its own crystals lie, beside which many build them.
    constexpr float Yard = 45;
    // Missile turrets only shoot at fliers, and most that come walk.
    const auto guardsIt = [](const Ref<ZelvorActor>& actor) {
        return actor->actorNameId == ZelvorActor::ActorNameId::Turret && actor->IsOnLocalTeam();
    };
    return static_cast<int>(std::ranges::count_if(livingActors->Within(base, Yard), guardsIt));
}

/// It doesn't hover where somebody has jumped out of it, high above all who would want it.
bool StandsReady(const ZelvorVehicle& ride) {
    constexpr float AboveGround = 10;
    return IsDeserted(ride) && Paths::instance->NearestPoint(ride.transform.Position(), AboveGround);
}

/// A ready one, and not so far away that one would better walk.
Ref<ZelvorVehicle> RideToward(Vector3 goal) {
    // With the goal 100 away, vehicles up to 50 from the player count, in whatever direction. One
    // straight behind costs at worst 50 back and 150 forward. Below 40 there is no search at all.
    constexpr float WorthARide = 40, WorthAWalk = 0.5f;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 feet = rig.transform.Position();
    const float way = Distance(feet, goal);
    if (rig.isOnVehicle || way < WorthARide)
        return nullptr;
    // Takes the first that fits in the order of the list, which need not be the nearest. Actors
    // that aren't vehicles drop out as the cast gives null.
    for (const Ref<ZelvorActor>& actor : livingActors->Within(feet, way * WorthAWalk)) {
        const Ref<ZelvorVehicle> ride = Cast<ZelvorVehicle>(*actor);
        if (ride && ride->vehicleType != ZelvorVehicle::VehicleType::Mech && StandsReady(*ride))
            return ride;
    }
    return nullptr;
}

bool Flies(const ZelvorVehicle& ride) {
    return ride.vehicleType == ZelvorVehicle::VehicleType::DropShip;
}

// The position is that of this moment, so an errand to a vehicle that moves has to be made anew.
// The words are a key for the localization.
MatchMode::Errand ErrandTo(const ZelvorVehicle& ride, const char* words) {
    return {ride.transform.Position(), LocalizationManager::GetText(words), true};
}

/// On ground to which it could have been driven, and out of the way of those who begin there.
std::optional<Vector3> RoomToPark(const ZelvorVehicle& tank, Vector3 place, Quaternion rotation,
                                  const StageConfig& stage) {
    constexpr float Nearby = 2, FromStarts = 7, AboveSlopes = 0.6f;
    const std::string& kind = tank.object.Get<Agent>()->kind;
    // Asks for the tank's own kind of agent, since ground that suits another may not suit it.
    const std::optional<Vector3> ground = Paths::instance->NearestPoint(place, Nearby, kind);
    if (!ground || std::ranges::any_of(stage.playerSpawnPoints, [&](const Ref<SceneObject>& start) {
            return Distance(start->transform.Position(), *ground) < FromStarts;
        }))
        return {};
    const Vector3 half = tank.object.Get<BoxCollider>()->Size() / 2;
    // Lifts the box so that its underside hangs 0.6 above the ground, or a slight slope would
    // count as an obstacle. A tank 3 high gets its middle at 1.5 + 0.6 = 2.1.
    const Vector3 middle = *ground + Vector3::Up * (half.y + AboveSlopes);
    // The search for a path starts where the tank stands now, so this must run before it is moved.
    // It is skipped where the box already hits something.
    const bool isFree = physics->InBox(middle, half, rotation, AllLayers, Triggers::Skip).empty() &&
                        Paths::instance->CanReach(tank.transform.Position(), *ground, kind);
    return isFree ? ground : std::nullopt;
}

// Swings the tank's old offset around the new base by 0, 15, -15, 30 and so on up to 180 degrees,
// and takes the first place with room. If there is none, the tank stays where it is.
void ParkAt(const StageConfig& stage, const Transform& oldBase, ZelvorVehicle& tank) {
    constexpr float Step = 15;
    const Transform& base = stage.mainBase->transform;
    const Vector3 offset = oldBase.PointToLocal(tank.transform.Position());
    // Keeps the tank's heading relative to its base: at 30 degrees beside a base that faces 0, it
    // ends at 120 beside one that faces 90.
    const Quaternion turned = base.Rotation() * oldBase.Rotation().Inverse() * tank.transform.Rotation();
    for (float angle = 0; angle <= 180; angle += Step)
        for (const float side : {angle, -angle}) {
            const Vector3 place = base.PointToWorld(Quaternion::Euler(0, side, 0) * offset);
            if (const std::optional<Vector3> room = RoomToPark(tank, place, turned, stage))
                return tank.transform.SetPlace(*room, turned);
        }
}

}  // namespace

bool IsAtHome(Vector3 base) {
    // More than the 45 within which turrets count, so that who builds at the edge of the yard is
    // still at home.
    constexpr float AtHome = 50;
    return Distance(ZelvorPlayerController::instance->transform.Position(), base) < AtHome;
}

std::optional<MatchMode::Errand> FortifyFirst(Vector3 base) {
    if (!IsAtHome(base) || !CanBuildTurrets())
        return {};
    const int count = CountTurretsAt(base);
    if (count >= EnoughTurrets)
        return {};
    // Who has built one too far away sees that it doesn't count.
    const std::string tally = std::to_string(count) + " / " + std::to_string(EnoughTurrets);
    // With one turret standing, the text ends in "1 / 2".
    return MatchMode::Errand{base, LocalizationManager::GetText("TurretsFirst") + "  " + tally, true};
}

Ref<SceneObject> RideAtHand(Vector3 nest) {
    const Ref<ZelvorVehicle> ride = RideToward(nest);
    return ride ? Ref<SceneObject>(ride->object) : nullptr;
}

std::optional<MatchMode::Errand> RideTo(Vector3 nest) {
    const Ref<ZelvorVehicle> ride = RideToward(nest);
    return ride ? std::optional(ErrandTo(*ride, Flies(*ride) ? "FlyToNests" : "DriveToNests")) : std::nullopt;
}

// Where the vehicle found is a ship there is no errand, as only one that drives is wanted at the
// next base.
std::optional<MatchMode::Errand> TakeTankAlong(Vector3 base) {
    const Ref<ZelvorVehicle> ride = RideToward(base);
    return ride && !Flies(*ride) ? std::optional(ErrandTo(*ride, "TakeTankAlong")) : std::nullopt;
}

// The stage has to be a valid index into the list, and each stage needs its main base.
void BringTanksTo(int stage, const std::vector<Ref<StageConfig>>& stages) {
    for (const Ref<ZelvorVehicle>& tank : FindAll<ZelvorVehicle>()) {
        const auto distance = [&](const Ref<StageConfig>& other) {
            return Distance(other->mainBase->transform.Position(), tank->transform.Position());
        };
        // A tank belongs to the stage whose main base is nearest to it. On resuming at stage 2,
        // tanks of 0 and 1 are moved and those of 2 and later stay. At stage 0 none moves.
        const auto nearest = std::ranges::min_element(stages, {}, distance);
        if (tank->vehicleType == ZelvorVehicle::VehicleType::Tank && nearest - stages.begin() < stage)
            ParkAt(*stages[stage], (*nearest)->mainBase->transform, *tank);
    }
}

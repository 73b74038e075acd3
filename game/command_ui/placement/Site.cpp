/*
 * Decides where a structure may stand. Settle draws an extractor's point to the foot of a deposit,
 * Judge tests a point aimed at with the tool, JudgeFromMap one chosen on the map, and Reason turns
 * the verdict into words. Both judges stop at the first rule that is broken, so the order of their
 * tests decides what the player reads. Nothing is kept between calls: ways, living actors and
 * match settings are read afresh each time.
 */
#include "game/command_ui/placement/Site.h"

#include <algorithm>

#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/minerals/MineralDetector.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/command_ui/placement/SpawnBlockedController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"

namespace Site {

namespace {

bool IsWalkable(Vector3 point) {
    // The ways are coarser than the ground, and lie a little above or below it.
    constexpr float Beside = 0.2f, Above = 0.6f;
    // Height and sideways offset are limited separately: a way 0.5 m above and 0.1 m aside is
    // accepted, one at the same height but 0.3 m aside is not.
    const std::optional<Vector3> nearest = Paths::instance->NearestPoint(point, Above);
    return nearest && (*nearest - point).Flat().Length() <= Beside;
}

float RoomFor(const StructureData& structure) {
    constexpr float UsualRoom = 0.8f;
    // Zero or less in the table means that the structure asks for no special distance.
    return structure.minEdgeDistance > 0 ? structure.minEdgeDistance : UsualRoom;
}

/// Inside a building, no shot would reach the loot.
bool CoversCrate(const StructureData& structure, Vector3 point) {
    // Added to the structure's own room: with the usual 0.8 m, a crate within 1.9 m of the point
    // is in the way.
    constexpr float ToItsCorners = 1.1f;
    return std::ranges::any_of(
        livingActors->Within(point, RoomFor(structure) + ToItsCorners),
        [](const Ref<ZelvorActor>& actor) { return actor->object.Get<DropshipParachute>() != nullptr; });
}

/// Its driver would be walled in.
bool CoversVehicle(const StructureData& structure, Vector3 point) {
    // Vehicles are larger than crates: with the usual 0.8 m, one within 3.8 m forbids the place.
    constexpr float HalfAHull = 3;
    return std::ranges::any_of(
        livingActors->Within(point, RoomFor(structure) + HalfAHull),
        [](const Ref<ZelvorActor>& actor) { return actor->actorType == ZelvorActor::ActorType::Vehicle; });
}

bool HasRoom(const StructureData& structure, const Hit& hit) {
    const float room = RoomFor(structure);
    // The search goes one metre past the needed room, so finding no edge means there is enough. An
    // edge exactly at that distance still refuses, and ground with the tag below is accepted
    // however close the edge is.
    const std::optional<GroundEdge> edge = Paths::instance->NearestEdge(hit.point, room + 1);
    return !edge || edge->distance > room || hit.collider->object.Tag() == "OverrideSpawnDistance";
}

bool IsWithinReach(const StructureData& structure, float distance) {
    // The versus range replaces the usual one only if it is set: with 30 and 0 in the table, 30
    // holds in versus too. A usual range of zero or less means no limit in either mode, whatever
    // the versus range says.
    const bool isVersus = AppSettings::instance->IsPlayingInVersusMode() && structure.maxSpawnRangePVP > 0;
    const float farthest = isVersus ? structure.maxSpawnRangePVP : structure.maxSpawnRange;
    return structure.maxSpawnRange <= 0 || distance <= farthest;
}

/// A giant reaches far, but builds only near its own body, a team-mate or a base.
bool IsNearOwnSide(Vector3 point) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    const Ref<SceneObject> body = ZelvorPlayerController::instance->LocalAvatar;
    const auto isFriendWithin = [&](const ZelvorActor& actor, float radius) {
        return actor.IsOnLocalTeam() && Distance(actor.transform.Position(), point) < radius;
    };
    // One of three is enough: the player's own body, a player of the local team, or an active,
    // living gate of that team. Each has its own distance, the ones that
    // TacticalSpawnLimitController draws as rings. Both lists may have empty places, hence the
    // checks.
    return (body && Distance(body->transform.Position(), point) <= hub.tacticalViewLocalPlayerSpanwDist) ||
           std::ranges::any_of(hub.players,
                               [&](const auto& player) {
                                   return player && isFriendWithin(*player, hub.tacticalViewPlayersSpanwDist);
                               }) ||
           std::ranges::any_of(hub.warpGates, [&](const auto& gate) {
               return gate && gate->object.IsActive() && !gate->IsDead &&
                      isFriendWithin(*gate, hub.tacticalViewWarpSpawnDist);
           });
}

}  // namespace

Vector3 Settle(const StructureData& structure, Vector3 point) {
    // From afar, one who aims at the foot of the crystals points at the ground some way before them.
    constexpr float BeforeADeposit = 4, FromItsMiddle = 1, ToItsFoot = 4;
    // Other structures, and extractors more than 4 m from a deposit, keep the point that was aimed
    // at.
    const Ref<MineralSource> deposit =
        structure.id == StructureData::ExtractorId ? MineralSource::Near(point, BeforeADeposit) : nullptr;
    if (!deposit)
        return point;
    const Vector3 crystals = deposit->transform.Position(), away = (point - crystals).Flat();
    // For crystals at x = 0 and a point at x = 3, the foot is at x = 1, at the height of the
    // crystals. A point within a metre is kept as it is, which also spares normalizing a vector of
    // no length.
    const Vector3 foot = away.Length() > FromItsMiddle ? crystals + away.Normalized() * FromItsMiddle : point;
    // The foot may lie inside the crystals' own obstacle, so the nearest way is taken instead; if
    // none is close, the aimed point stands.
    return Paths::instance->NearestPoint(foot, ToItsFoot).value_or(point);
}

Verdict Judge(const StructureData& structure, const SceneObject& ghost, const Hit& hit, Vector3 tool) {
    const float distance = Distance(tool, hit.point);
    // A giant's tool is high above all ground, and its rings show where it builds.
    const bool isGiant = ZelvorPlayerController::instance->climbingEnabled;
    // For a giant the distance from the tool plays no part in reach, though it still counts for
    // the least range at the end.
    const bool isWithinReach = isGiant ? IsNearOwnSide(hit.point) : IsWithinReach(structure, distance);
    const bool isExtractor = structure.id == StructureData::ExtractorId;
    // Some zones also end the ways.
    if (SpawnBlockedController::At(hit.point))
        return Verdict::InvalidPosition;
    // Off the ways, too great a distance is told before the wrong ground. On them it is tested
    // after room, so a far place beside an edge reads as having no room.
    if (!IsWalkable(hit.point)) {
        if (!isWithinReach)
            return Verdict::OutOfReach;
        // Open ground alone would not do for an extractor.
        return isExtractor ? Verdict::NoMinerals : Verdict::NoGround;
    }
    if (CoversCrate(structure, hit.point) || CoversVehicle(structure, hit.point))
        return Verdict::NoRoom;
    if (isExtractor) {
        // It goes where the minerals are, even at an edge.
        const auto detector = ghost.GetBelow<MineralDetector>();
        // The radius comes from the ghost's own detector; a ghost without one can be placed on no
        // deposit.
        if (!detector || !MineralSource::Near(hit.point, detector->radius))
            return Verdict::NoMinerals;
    } else if (!HasRoom(structure, hit)) {
        return Verdict::NoRoom;
    }
    if (!isWithinReach)
        return Verdict::OutOfReach;
    // A least range of zero can never refuse, since no distance is below it.
    return distance < structure.minSpawnRange ? Verdict::TooClose : Verdict::Good;
}

// No tool points here, so there is no distance to measure: reach goes by IsNearOwnSide for giants
// and others alike, and TooClose is never the answer.
Verdict JudgeFromMap(const StructureData& structure, const Hit& hit) {
    if (structure.id == StructureData::BeaconId)
        return Verdict::Good;
    // Refused before any look at the ground, so not even a point on a deposit will do.
    if (structure.id == StructureData::ExtractorId)
        return Verdict::OutOfReach;
    if (SpawnBlockedController::At(hit.point))
        return Verdict::InvalidPosition;
    if (!IsWalkable(hit.point))
        return Verdict::NoGround;
    if (!HasRoom(structure, hit) || CoversCrate(structure, hit.point) || CoversVehicle(structure, hit.point))
        return Verdict::NoRoom;
    return IsNearOwnSide(hit.point) ? Verdict::Good : Verdict::OutOfReach;
}

std::string Reason(Verdict verdict) {
    // In the order of Verdict, whose value is the index. A new verdict needs its key at the same
    // position in this list.
    constexpr const char* Keys[] = {"",
                                    "Out of reach",
                                    "Aim at open ground",
                                    "Too close",
                                    "Invalid position",
                                    "Invalid position: no room",
                                    "Build it on crystals"};
    return LocalizationManager::GetText(Keys[int(verdict)]);
}

}  // namespace Site

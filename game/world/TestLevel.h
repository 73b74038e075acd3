#pragma once

#include <gtest/gtest.h>

#include <map>

#include "engine/content/Content.h"
#include "engine/models/ModelFile.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Model.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/StageConfig.h"
#include "game/match/waves/SpawnPointRestrictions.h"

// What every level has to keep, written or generated. All act on the current game.

inline std::string ToldWithPlace(const SceneObject& object) {
    const Vector3 place = object.transform.Position();
    return object.Path() + " at " + std::to_string(int(place.x)) + ", " + std::to_string(int(place.z));
}

/// The hold of a ship is no ground for units, but players walk out over its ramp.
inline bool IsAboard(const SceneObject& place) {
    const auto floor = physics->Ray(place.transform.Position() + Vector3::Up, -Vector3::Up, 3);
    return floor && floor->object->GetAbove<LandedDropship>();
}

/// Where the players come to stand on the ground.
inline Vector3 StartOnFoot() {
    const SceneObject& start = *GameControllerBase::instance->playerSpawnLocationsA.at(0);
    return (IsAboard(start) ? *FindFirst<StageConfig>()->playerSpawnPoints.at(0) : start).transform.Position();
}

/// Whether a walker gets from there to the foot of the goal, which may be a building.
inline bool LeadsTo(Vector3 from, Vector3 goal, const std::string& kind = "") {
    for (const float radius : {0.0f, 3.0f, 6.0f})
        for (int turn = 0; turn < 360; turn += 45) {
            const Vector3 beside = goal + Quaternion::Euler(0, float(turn), 0) * Vector3{0, 0, radius};
            const std::optional<Vector3> foot = Paths::instance->NearestPoint(beside, 1.5f, kind);
            if (foot && Paths::instance->CanReach(from, *foot, kind))
                return true;
        }
    return false;
}

inline void ExpectWay(const SceneObject& from, const SceneObject& to, const std::string& kind = "") {
    const std::string who = kind.empty() ? "units" : "large units";
    const Vector3 place = from.transform.Position();
    if (!Paths::instance->NearestPoint(place, 0.8f, kind))
        ADD_FAILURE() << ToldWithPlace(from) << " is no ground for " << who;
    else if (!LeadsTo(place, to.transform.Position(), kind))
        ADD_FAILURE() << "No way for " << who << " from " << ToldWithPlace(from) << " to "
                      << ToldWithPlace(to);
}

inline void ExpectAttackersToArrive(const std::vector<AttackGroup>& groups, const Ref<SceneObject>& target) {
    for (const AttackGroup& group : groups)
        for (const Ref<SceneObject>& point : group.spawnPoint) {
            const SceneObject& goal = group.preferredTarget ? *group.preferredTarget : *target;
            ExpectWay(*point, goal);
            const Ref<SpawnPointRestrictions> rules = point->Get<SpawnPointRestrictions>();
            if (!rules || rules->IsEnemyAllowed("ArthromahreBoss") || rules->IsEnemyAllowed("Scorpion_Big") ||
                rules->IsEnemyAllowed("Arack"))
                ExpectWay(*point, goal, "Large");
        }
}

inline void ExpectStagesToBePlayable() {
    for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include)) {
        ASSERT_TRUE(stage->mainBase) << stage->Path();
        ExpectAttackersToArrive(stage->attackGroups, stage->mainBase);
        for (const auto* places : {&stage->playerSpawnPoints, &stage->dropPoints})
            for (const Ref<SceneObject>& place : *places)
                ExpectWay(*place, *stage->mainBase);
        for (const Ref<SceneObject>& place : stage->possibleSpawnerLocations)
            EXPECT_TRUE(
                LeadsTo(stage->playerSpawnPoints.at(0)->transform.Position(), place->transform.Position()))
                << "No way to " << ToldWithPlace(*place);
        for (const Ref<SceneObject>& deposit : stage->mineralSpots)
            EXPECT_TRUE(
                LeadsTo(stage->playerSpawnPoints.at(0)->transform.Position(), deposit->transform.Position()))
                << "No way to " << ToldWithPlace(*deposit);
    }
}

/// Walls keep those in who fly, and those who walk are stopped before by what they can see.
inline void ExpectNobodyToLeave(Vector2 size, bool isEdgeSeen = true) {
    const Vector3 start = StartOnFoot();
    const Vector3 half{size.x / 2 - 1.5f, 0, size.y / 2 - 1.5f};
    const Vector3 corners[] = {half, {half.x, 0, -half.z}, -half, {-half.x, 0, half.z}, half};
    for (int side = 0; side < 4; ++side) {
        const Vector3 along = corners[side + 1] - corners[side],
                      outward = Cross(along, Vector3::Up).Normalized();
        for (float gone = 0; gone < along.Length(); gone += 2) {
            const Vector3 place = corners[side] + along.Normalized() * gone;
            const std::string where = std::to_string(int(place.x)) + ", " + std::to_string(int(place.z));
            const auto ground =
                physics->Ray(place + Vector3::Up * 190, -Vector3::Up, 400, LayersNamed({"Ground"}));
            ASSERT_TRUE(ground) << "No ground at " << where;
            ASSERT_TRUE(physics->Ray(ground->point + Vector3::Up * 30, outward, 4, AllLayers, Triggers::Skip))
                << "No wall at " << where;
            const std::optional<Vector3> foot = Paths::instance->NearestPoint(ground->point, 0.5f);
            ASSERT_FALSE(isEdgeSeen && foot && Paths::instance->CanReach(start, *foot))
                << "One can walk up to the unseen wall at " << where;
        }
    }
}

/// Some corner of each of the holder's children lies in the ground, or on it.
inline void ExpectNoneToFloat(const SceneObject& holder) {
    constexpr float Tolerance = 0.12f, Above = 150;
    std::map<std::string, std::vector<Vector3>> lowestFirst;
    const auto touches = [&](const Ref<Model>& model) {
        std::vector<Vector3>& corners = lowestFirst[model->name.name];
        if (corners.empty()) {
            corners = ReadModelFile(Game::Current()->content.PathOf(model->name.File()), 1).positions;
            std::ranges::sort(corners, {}, &Vector3::y);
        }
        return std::ranges::any_of(corners, [&](Vector3 corner) {
            const Vector3 above = model->transform.World().Point(corner) + Vector3::Up * Above;
            return physics->Ray(above, -Vector3::Up, Above + Tolerance, LayersNamed({"Ground"})).has_value();
        });
    };
    for (const Ref<SceneObject>& prop : holder.Children()) {
        const std::vector<Ref<Model>> models = prop->GetAllBelow<Model>();
        EXPECT_TRUE(models.empty() || std::ranges::any_of(models, touches))
            << ToldWithPlace(*prop) << " floats";
    }
}

/// Of each rock or tree, that is of each child with a collider and one model, the whole foot lies in the
/// ground.
inline void ExpectNoneToOverhang(const SceneObject& holder) {
    constexpr float Foot = 0.4f, Tolerance = 2, Above = 150;
    std::map<std::string, std::vector<Vector3>> feet;
    for (const Ref<SceneObject>& prop : holder.Children()) {
        const std::vector<Ref<Model>> models = prop->GetAllBelow<Model>();
        if (models.size() != 1 || !prop->GetBelow<Collider>())
            continue;
        const Model& model = *models.front();
        std::vector<Vector3>& foot = feet[model.name.name];
        if (foot.empty()) {
            foot = ReadModelFile(Game::Current()->content.PathOf(model.name.File()), 1).positions;
            const float lowest = std::ranges::min(foot, {}, &Vector3::y).y;
            std::erase_if(foot, [&](Vector3 corner) { return corner.y > lowest + Foot; });
        }
        const auto hangs = [&](Vector3 corner) {
            const Vector3 place = model.transform.World().Point(corner);
            const auto ground =
                physics->Ray(place + Vector3::Up * Above, -Vector3::Up, 2 * Above, LayersNamed({"Ground"}));
            return ground && place.y - ground->point.y > Tolerance;
        };
        EXPECT_FALSE(std::ranges::any_of(foot, hangs)) << ToldWithPlace(*prop) << " overhangs the ground";
    }
}

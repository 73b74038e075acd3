/*
 * Probes a loaded level with rays and questions about paths, and reports what doesn't hold as test
 * failures that name the object and its place. Reachability rests on LeadsTo, which also tries the
 * surroundings of a goal. Checks of models read the corners from the model's file, keep them by
 * the model's name because many objects share one, and carry each corner into the world through
 * the transform of the placed model. Heights are then measured by rays from far above, against the
 * layer of the ground only. The helpers build nothing: colliders and paths have to be there before
 * they are called.
 */
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/content/Content.h"
#include "engine/models/ModelFile.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenery/Model.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/StageConfig.h"
#include "game/match/waves/SpawnPointRestrictions.h"

// What every level has to keep, written or generated. All act on the current game.

inline std::string ToldWithPlace(const SceneObject& object) {
    const Vector3 place = object.transform.Position();
    // Whole metres do for finding it. The cut goes toward zero, so -3.7 is told as -3.
    return object.Path() + " at " + std::to_string(int(place.x)) + ", " + std::to_string(int(place.z));
}

/// The hold of a ship is no ground for units, but players walk out over its ramp.
inline bool IsAboard(const SceneObject& place) {
    // Starts a metre above the place, so that a floor level with it is met, and ends 2 metres
    // below.
    const auto floor = physics->Ray(place.transform.Position() + Vector3::Up, -Vector3::Up, 3);
    return floor && floor->object->GetAbove<LandedDropship>();
}

/// Where the players come to stand on the ground.
inline Vector3 StartOnFoot() {
    const SceneObject& start = *GameControllerBase::instance->playerSpawnLocationsA.at(0);
    return (IsAboard(start) ? *FindFirst<StageConfig>()->playerSpawnPoints.at(0) : start)
        .transform.Position();
}

/// Whether a walker gets from there to the foot of the goal, which may be a building.
inline bool LeadsTo(Vector3 from, Vector3 goal, const std::string& kind = "") {
    // The middle of a building has no walkable ground near it, so rings of 3 and 6 metres around
    // it are tried as well. With the 1.5 metres allowed to the nearest ground, a goal counts as
    // reached from up to about 7.5 metres away.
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
    // Asked apart from the way, so that the failure tells whether the start itself is bad or only
    // the route from it.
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
            // A point without restrictions may send any kind, the large ones included.
            const auto maySend = [&](const char* kind) { return !rules || rules->IsEnemyAllowed(kind); };
            // One large kind that may appear here is enough to need a way for large units, on top
            // of the ordinary one that is always asked.
            if (std::ranges::any_of(std::array{"ArthromahreBoss", "Scorpion_Big", "Arack", "Reaver"},
                                    maySend))
                ExpectWay(*point, goal, "Large");
        }
}

inline void ExpectStagesToBePlayable() {
    for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include)) {
        // The base is dereferenced below. A stage without one ends the whole helper, so the stages
        // after it aren't looked at in that run.
        ASSERT_TRUE(stage->mainBase) << stage->Path();
        ExpectAttackersToArrive(stage->attackGroups, stage->mainBase);
        // These are asked from the place toward the base; spawners and deposits below are asked
        // from the first player spawn point.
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
    // The round is made 1.5 metres inside the edge: for a size of 200 by 100, at 98.5 and 48.5
    // from the origin.
    const Vector3 half{size.x / 2 - 1.5f, 0, size.y / 2 - 1.5f};
    // The first corner is repeated at the end, so that the fourth side has a corner to lead to.
    const Vector3 corners[] = {half, {half.x, 0, -half.z}, -half, {-half.x, 0, half.z}, half};
    for (int side = 0; side < 4; ++side) {
        // The order of the corners decides which way is out. On the first side, along points to
        // -z, and its cross product with up gives +x, which is away from the middle; corners in
        // the other order would search for the walls inside.
        const Vector3 along = corners[side + 1] - corners[side],
                      outward = Cross(along, Vector3::Up).Normalized();
        for (float gone = 0; gone < along.Length(); gone += 2) {
            const Vector3 place = corners[side] + along.Normalized() * gone;
            const std::string where = std::to_string(int(place.x)) + ", " + std::to_string(int(place.z));
            // Starts at 190 and ends at -210, so hills and hollows are both met.
            const auto ground =
                physics->Ray(place + Vector3::Up * 190, -Vector3::Up, 400, LayersNamed({"Ground"}));
            ASSERT_TRUE(ground) << "No ground at " << where;
            // Asked 30 metres above the ground, where only a flier gets. The wall may stand up to
            // 2.5 metres beyond the given size.
            ASSERT_TRUE(physics->Ray(ground->point + Vector3::Up * 30, outward, 4, AllLayers, Triggers::Skip))
                << "No wall at " << where;
            // Walkable ground at the edge is allowed as long as no way leads to it from the start.
            // With isEdgeSeen false, this part isn't asked at all.
            const std::optional<Vector3> foot = Paths::instance->NearestPoint(ground->point, 0.5f);
            ASSERT_FALSE(isEdgeSeen && foot && Paths::instance->CanReach(start, *foot))
                << "One can walk up to the unseen wall at " << where;
        }
    }
}

/// Some corner of each of the holder's children lies in the ground, or on it.
inline void ExpectNoneToFloat(const SceneObject& holder, Vector2 limits = {INFINITY, INFINITY}) {
    // The ray goes on 12 centimetres below the corner. For a corner at a height of 5 it runs from
    // 155 down to 4.88, so ground above the corner counts as touching too.
    constexpr float Tolerance = 0.12f, Above = 150;
    std::map<std::string, std::vector<Vector3>> lowestFirst;
    const auto touches = [&](const Ref<Model>& model) {
        std::vector<Vector3>& corners = lowestFirst[model->name.name];
        if (corners.empty()) {
            corners = ReadModelFile(Game::Current()->content.PathOf(model->name.File()), 1).positions;
            // Sorted by the model's own height, so for one that stands upright the corners
            // likeliest to touch come first and the search ends early.
            std::ranges::sort(corners, {}, &Vector3::y);
        }
        return std::ranges::any_of(corners, [&](Vector3 corner) {
            const Vector3 above = model->transform.World().Point(corner) + Vector3::Up * Above;
            return physics->Ray(above, -Vector3::Up, Above + Tolerance, LayersNamed({"Ground"})).has_value();
        });
    };
    for (const Ref<SceneObject>& prop : holder.Children()) {
        const Vector3 place = prop->transform.Position();
        // Children beyond the limits are left out; the default of infinity leaves out none.
        if (std::abs(place.x) > limits.x || std::abs(place.z) > limits.y)
            continue;
        const std::vector<Ref<Model>> models = prop->GetAllBelow<Model>();
        // A child without models passes, and one touching model is enough for a child with
        // several.
        EXPECT_TRUE(models.empty() || std::ranges::any_of(models, touches))
            << ToldWithPlace(*prop) << " floats";
    }
}

/// Of each rock, tree or building, that is of each child with a collider and a model that stands upright, the
/// whole foot lies in the ground.
inline void ExpectNoneToOverhang(const SceneObject& holder, float tolerance = 2) {
    constexpr float Foot = 0.4f, Above = 150;
    std::map<std::string, std::vector<Vector3>> feet;
    for (const Ref<SceneObject>& prop : holder.Children()) {
        const std::vector<Ref<Model>> models = prop->GetAllBelow<Model>();
        const bool hasOwn = bool(prop->Get<Model>());
        // A child with several models and none of its own has no single foot to measure, so it is
        // passed over, like one without a collider.
        if ((models.size() != 1 && !hasOwn) || !prop->GetBelow<Collider>())
            continue;
        const Model& model = hasOwn ? *prop->Get<Model>() : *models.front();
        if (model.transform.Up().y < 0)
            continue;
        std::vector<Vector3>& foot = feet[model.name.name];
        if (foot.empty()) {
            foot = ReadModelFile(Game::Current()->content.PathOf(model.name.File()), 1).positions;
            const float lowest = std::ranges::min(foot, {}, &Vector3::y).y;
            // Leaves the corners within 0.4 metres of the lowest one, by the model's own height.
            // The vector kept in the map is trimmed itself, so the next object with this model
            // finds it ready.
            std::erase_if(foot, [&](Vector3 corner) { return corner.y > lowest + Foot; });
        }
        const auto hangs = [&](Vector3 corner) {
            const Vector3 place = model.transform.World().Point(corner);
            const auto ground =
                physics->Ray(place + Vector3::Up * Above, -Vector3::Up, 2 * Above, LayersNamed({"Ground"}));
            // With a tolerance of 0.6, a corner at 10.5 over ground at 10 passes and one at 10.7
            // hangs. Where no ground is met, the corner doesn't count as hanging.
            return ground && place.y - ground->point.y > tolerance;
        };
        EXPECT_FALSE(std::ranges::any_of(foot, hangs)) << ToldWithPlace(*prop) << " overhangs the ground";
    }
}

/// What has no foundations is tilted to its slope: it neither hangs over that nor is buried at one end.
inline void ExpectFlatFeetToRest(const SceneObject& holder) {
    constexpr float Foot = 0.05f, Above = 150, Highest = 0.2f, Deepest = 0.4f;
    // The check is for these models alone; others below the holder are passed over.
    const std::set<std::string> flat{"barrier", "burnt_tank", "crate"};
    std::map<std::string, std::vector<Vector3>> feet;
    for (const Ref<Model>& model : holder.GetAllBelow<Model>()) {
        if (!flat.contains(model->name.name))
            continue;
        std::vector<Vector3>& foot = feet[model->name.name];
        if (foot.empty()) {
            foot = ReadModelFile(Game::Current()->content.PathOf(model->name.File()), 1).positions;
            const float lowest = std::ranges::min(foot, {}, &Vector3::y).y;
            std::erase_if(foot, [&](Vector3 corner) { return corner.y > lowest + Foot; });
        }
        // Both start beyond what a corner on real ground gives, so the first corner replaces them.
        float highest = -Above, deepest = Above;
        for (const Vector3 corner : foot) {
            const Vector3 place = model->transform.World().Point(corner);
            const auto ground =
                physics->Ray(place + Vector3::Up * Above, -Vector3::Up, 2 * Above, LayersNamed({"Ground"}));
            ASSERT_TRUE(ground) << ToldWithPlace(model->object) << " has no ground below";
            // A gap above the ground is positive, a buried corner negative. Gaps from -0.3 to 0.15
            // pass; 0.25 at one corner hangs, and -0.45 is buried.
            highest = std::max(highest, place.y - ground->point.y);
            deepest = std::min(deepest, place.y - ground->point.y);
        }
        EXPECT_LT(highest, Highest) << ToldWithPlace(model->object) << " hangs over its slope";
        EXPECT_GT(deepest, -Deepest) << ToldWithPlace(model->object) << " is buried at one end";
    }
}

/// Slabs and plates are only seen: feet, crates and turrets stand on the ground right below.
inline void ExpectPavementToBeFirm(const SceneObject& holder) {
    constexpr float Thick = 0.12f, Above = 150;
    const std::set<std::string> paved{"haul_road", "haul_road_worn", "landing_plate"};
    for (const Ref<Model>& model : holder.GetAllBelow<Model>()) {
        if (!paved.contains(model->name.name))
            continue;
        // Starts at 0, so a slab sunk into the ground can't fail here; only a gap below it counts.
        float deepest = 0;
        for (const Vector3 corner :
             ReadModelFile(Game::Current()->content.PathOf(model->name.File()), 1).positions) {
            // The corner's own height, asked below, tells slab from lamp, while the gap is
            // measured in the world. So a lamp needs ground beneath it as well, but its height
            // isn't taken for a hollow.
            const Vector3 place = model->transform.World().Point(corner);
            const auto ground =
                physics->Ray(place + Vector3::Up * Above, -Vector3::Up, 2 * Above, LayersNamed({"Ground"}));
            ASSERT_TRUE(ground) << ToldWithPlace(model->object) << " has no ground below";
            // Lamps stand on some.
            if (corner.y < Thick)
                deepest = std::max(deepest, place.y - ground->point.y);
        }
        EXPECT_LT(deepest, Thick) << ToldWithPlace(model->object) << " lies above a hollow";
    }
}

/// No plant sticks out of a wall, or out of a rock.
inline void ExpectNoneToGrowInWalls(const SceneObject& holder) {
    constexpr float Foot = 0.2f, Above = 150, Gap = 0.01f;
    const LayerMask walls = LayersNamed({"Default"});
    for (const Ref<SceneObject>& plant : holder.Children()) {
        const bool isTrunk = bool(plant->Get<RigidBody>());
        // A plant with a collider and no rigid body of its own would be met by the ray below and
        // reported as growing in itself.
        if (!isTrunk && plant->GetBelow<Collider>())
            continue;
        // On a slope it is sunk into the ground.
        const auto ground = physics->Ray(plant->transform.Position() + Vector3::Up * Above, -Vector3::Up,
                                         2 * Above, LayersNamed({"Ground"}));
        if (!ground)
            continue;
        const Vector3 foot = ground->point + Vector3::Up * Foot;
        // A ray up from inside a wall may leave it unnoticed, so this one only finds how much room
        // there is. The ray back down comes from outside and meets what the foot stands in.
        const auto roof = physics->Ray(foot, Vector3::Up, Above, walls, Triggers::Skip);
        // Ends a centimetre short of the roof, so that the roof isn't the first hit on the way
        // down: under one 5 metres up, the ray starts at 4.99. In the open it starts at 149.99.
        const float room = (roof ? roof->distance : Above) - Gap;
        for (const Hit& hit :
             physics->RayAll(foot + Vector3::Up * room, -Vector3::Up, room, walls, Triggers::Skip))
            EXPECT_TRUE(hit.object->Get<RigidBody>())
                << ToldWithPlace(*plant) << " grows in " << hit.object->Path();
    }
}

/// Places inside a model where it is as thick as a person's body, at chest height: one for each trunk or
/// rock.
inline std::vector<Vector3> ThickestOf(const Mesh& mesh, float height) {
    // A place has to be 0.13 to 0.26 metres from the outline, so what is thinner than 0.26 across
    // gives none. Places are sought on a grid of 6 centimetres, at most 6 metres from the model's
    // origin.
    constexpr float Thick = 0.13f, Step = 0.06f, Apart = 0.8f, Widest = 6;
    std::vector<std::pair<Vector3, Vector3>> outline;
    // The box starts inside out, so if nothing is cut at this height, the loops at the end don't
    // run and the result is empty.
    Vector3 low = Vector3::One * Widest, high = -low;
    for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3) {
        std::vector<Vector3> cut;
        for (std::size_t side = 0; side < 3; ++side) {
            const Vector3 from = mesh.positions[mesh.corners[i + side]],
                          to = mesh.positions[mesh.corners[i + (side + 1) % 3]];
            // Taken only if one end is above the height and the other isn't, so the heights differ
            // and the division holds. From 0.5 to 2 with a cut at 1, the point lies a third of the
            // way along.
            if ((from.y <= height) != (to.y <= height))
                cut.push_back(from + (to - from) * ((height - from.y) / (to.y - from.y)));
        }
        // A triangle is cut along two of its sides or along none.
        if (cut.size() != 2)
            continue;
        outline.emplace_back(cut[0], cut[1]);
        for (const Vector3 at : cut) {
            low = {std::min(low.x, at.x), height, std::min(low.z, at.z)};
            high = {std::max(high.x, at.x), height, std::max(high.z, at.z)};
        }
    }
    const auto isJustInside = [&](Vector3 place) {
        bool isInside = false;
        float nearest = Widest;
        for (const auto& [from, to] : outline) {
            const Vector3 side = to - from, way = place - from;
            // Counts the pieces of outline that a line from the place toward +x crosses: an odd
            // number means inside. Pieces whose ends lie on the same side in z are passed over, so
            // side.z isn't 0 in the division.
            if ((from.z <= place.z) != (to.z <= place.z) && way.x < side.x * way.z / side.z)
                isInside = !isInside;
            // The nearest point of the piece, not of the endless line through it. The tiny minimum
            // keeps a piece of no length from dividing by 0.
            const float share = std::clamp(Dot(way, side) / std::max(Dot(side, side), 1e-9f), 0.0f, 1.0f);
            nearest = std::min(nearest, (way - side * share).Length());
        }
        return isInside && nearest >= Thick && nearest < 2 * Thick;
    };
    std::vector<Vector3> found;
    for (float x = std::max(low.x, -Widest); x < std::min(high.x, Widest); x += Step)
        for (float z = std::max(low.z, -Widest); z < std::min(high.z, Widest); z += Step) {
            const Vector3 place{x, height, z};
            const auto isNear = [&](Vector3 other) { return (other - place).Length() < Apart; };
            // The distance to earlier finds is asked first, as it costs far less than going
            // through the outline.
            if (std::ranges::none_of(found, isNear) && isJustInside(place))
                found.push_back(place);
        }
    return found;
}

/// Nobody walks into a trunk, or shoots through it.
inline void ExpectThickThingsToBeSolid(const SceneObject& holder) {
    constexpr float Chest = 1, Aside = 1.6f;
    const Vector3 start = StartOnFoot();
    std::map<std::string, std::vector<Vector3>> thickest;
    std::set<std::string> told;
    for (const Ref<Model>& model : holder.GetAllBelow<Model>()) {
        const std::string& name = model->name.name;
        // A model that casts no shadow is taken for mere light, which nobody can bump into.
        const bool isOnlyLight = !model->castsShadows;
        if (isOnlyLight || model->object.Get<MeshCollider>() || told.contains(name))
            continue;
        // Thin models are remembered too, with an empty list, so their files are read only once.
        if (!thickest.contains(name))
            thickest[name] =
                ThickestOf(ReadModelFile(Game::Current()->content.PathOf(model->name.File()), 1), Chest);
        // Whether one can stand inside the model at this place: ground that can be reached lies
        // right below it, and nothing solid is met from any of eight sides.
        const auto isGhost = [&](Vector3 inside) {
            const Vector3 place = model->transform.World().Point(inside);
            const auto foot = Paths::instance->NearestPoint(place - Vector3::Up * Chest, 1);
            // Ways keep away from what is solid for them.
            if (!foot || (*foot - place).Flat().Length() > 0.1f || !Paths::instance->CanReach(start, *foot))
                return false;
            for (int turn = 0; turn < 360; turn += 45) {
                const Vector3 way = Quaternion::Euler(0, float(turn), 0) * Vector3::Forward;
                // Cast inward from 1.6 metres away, because a ray that starts inside a collider
                // may not report it. One hit from any side is enough to call the place solid.
                if (physics->Ray(place + way * Aside, -way, Aside,
                                 LayersNamed({"Default", "Ground", "Alive", "Minerals"}), Triggers::Skip))
                    return false;
            }
            return true;
        };
        if (std::ranges::any_of(thickest[name], isGhost)) {
            // One report for each model is enough, as all its copies share the shape; those that
            // follow are skipped above.
            told.insert(name);
            ADD_FAILURE() << ToldWithPlace(model->object) << " can be walked into";
        }
    }
}

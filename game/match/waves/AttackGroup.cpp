/*
 * Chooses where an enemy of a lane appears. Points that are gone or refuse the kind are dropped
 * first, then a big enemy looks for room or the dice decide. The rules of a point live in a
 * component on the point itself, so a rest given here holds for later picks too.
 */
#include "game/match/waves/AttackGroup.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/waves/SpawnPointRestrictions.h"
#include "game/match/waves/Wave.h"

namespace {

/// In metres.
constexpr float RoomOfBoss = 20;
/// A point that was used rests for so many gaps between enemies.
constexpr float GapsOfRest = 3;

// Adds the rules on first use. A point without a tag, or tagged "Untagged", then takes every kind.
Ref<SpawnPointRestrictions> RulesOf(SceneObject& point) {
    if (const Ref<SpawnPointRestrictions> rules = point.Get<SpawnPointRestrictions>())
        return rules;
    const Ref<SpawnPointRestrictions> rules = point.Add<SpawnPointRestrictions>();
    rules->allValid = point.Tag().empty() || point.Tag() == "Untagged";
    return rules;
}

bool TakesKind(SceneObject& point, const std::string& kind) {
    const Ref<SpawnPointRestrictions> rules = RulesOf(point);
    // The tag is turned into a list only while that list is empty, so kinds listed beforehand win
    // over the tag.
    if (!rules->allValid && rules->AllowedEnemies.empty())
        rules->BuildEnemyList(point.Tag());
    return rules->valid && rules->IsEnemyAllowed(kind);
}

bool HasRoomForBoss(const Ref<SceneObject>& point) {
    return std::ranges::none_of(FindAll<ZelvorActor>(), [&](const Ref<ZelvorActor>& actor) {
        return actor->actorSize == ZelvorActor::ActorSize::Big &&
               (actor->transform.Position() - point->transform.Position()).Length() < RoomOfBoss;
    });
}

}  // namespace

void AttackGroup::Describe(ClassOf<AttackGroup>& it) {
    it.Field("name", &AttackGroup::name);
    it.Field("spawnPoint", &AttackGroup::spawnPoint);
    it.Field("preferredTarget", &AttackGroup::preferredTarget);
    it.Field("hasSpawnPointRestrictions", &AttackGroup::hasSpawnPointRestrictions);
}

Ref<SceneObject> AttackGroup::GetRandomSpawnPoint(const std::string& enemyType, const Wave& wave,
                                                  ZelvorActor::ActorSize size) const {
    std::vector<Ref<SceneObject>> points = spawnPoint;
    std::erase_if(points, [&](const Ref<SceneObject>& point) {
        return !point || (hasSpawnPointRestrictions && !TakesKind(*point, enemyType));
    });
    if (points.empty())
        return {};
    // Takes the first point with no big actor within 20 m. If there is none, the enemy still
    // appears, at a random point.
    if (!hasSpawnPointRestrictions && size == ZelvorActor::ActorSize::Big)
        if (const auto free = std::ranges::find_if(points, HasRoomForBoss); free != points.end())
            return *free;

    const Ref<SceneObject> point = dice->Pick(points);
    // With 2 seconds between enemies the point rests for 6, which spreads an even wave over the
    // other points.
    if (hasSpawnPointRestrictions && wave.isEvenSpawn)
        RulesOf(*point)->TempDisable(GapsOfRest * wave.secondsBetweenEnemies);
    return point;
}

Vector3 AttackGroup::GetAveragePosition() const {
    Vector3 sum;
    float count = 0;
    for (const Ref<SceneObject>& point : spawnPoint)
        if (point) {
            sum += point->transform.Position();
            ++count;
        }
    // Guards against dividing by zero when the group has no living point.
    return count > 0 ? sum / count : sum;
}

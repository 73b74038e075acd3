#pragma once

#include <string>
#include <vector>

#include "game/actors/ZelvorActor.h"

struct Wave;

/// The points at which the enemies of one lane appear.
struct AttackGroup {
    std::string name;
    std::vector<Ref<SceneObject>> spawnPoint;
    /// Where its enemies go instead of the waves' target.
    Ref<SceneObject> preferredTarget;
    /// The tags or `SpawnPointRestrictions` of its points say who may use them.
    bool hasSpawnPointRestrictions = false;

    /// None when no point takes this kind now. The big ones keep away from each other.
    Ref<SceneObject> GetRandomSpawnPoint(const std::string& enemyType, const Wave& wave,
                                         ZelvorActor::ActorSize size) const;
    Vector3 GetAveragePosition() const;

    static void Describe(ClassOf<AttackGroup>& it);
};

#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// Stages the end of a Survival match: friends appear one by one, and a last swarm comes at them.
///
/// An operator's keys: P brings the friends, I the swarm, O the ship.
class SurvivalCinematicController : public Component {
public:
    static void Describe(ClassOf<SurvivalCinematicController>& it);

    struct Units {
        /// A template.
        std::string name;
        int numberToSpawn = 0;

        static void Describe(ClassOf<Units>& it) {
            it.Field("name", &Units::name);
            it.Field("numberToSpawn", &Units::numberToSpawn);
        }
    };

    /// Both are used up. The swarm makes for the third of the points.
    std::vector<Units> unitsToSpawn;
    std::vector<Ref<SceneObject>> spawnPoints;
    std::vector<Ref<SceneObject>> enemySpawnPoints;
    int numberOfUnitsToSpawn = 10;
    bool randomSpawnOrder = false;
    /// "Mech" comes only when so many other kinds are used up, or when this is on.
    int unitTypesBeforeMech = 2;
    bool spawnMech = false;
    /// Seconds from one to the next.
    float minSpawnTime = 0.3f, maxSpawnTime = 0.7f;
    /// The operator's keys work.
    bool externalControlEnabled = false;
    Ref<SceneObject> battleCenter;

    void SpawnFinalArmy() { Start(SpawnFinalArmyWithDelay()); }
    /// Only in a match.
    void SpawnFinalEnemyArmy() { Start(SpawnFinalEnemyArmyWithDelay()); }
    /// It ends early when no unit or point is left.
    Routine SpawnFinalArmyWithDelay();
    Routine SpawnFinalEnemyArmyWithDelay();

private:
    void OnCreated() override;
    void OnFrame() override;

    /// One that may come now, or null.
    Units* DrawKind();
    static void MaterializeStructure(const std::string& name, const Transform& spawnPoint);
    void BringShip() const;

    Ref<SceneObject> swarmsGoal;
    int unitTypesFinished = 0;
};

#pragma once

#include "engine/objects/Event.h"
#include "game/match/waves/AttackGroup.h"
#include "game/match/waves/Wave.h"
#include "game/match/waves/WaveBooks.h"

class TalvecAISystem;

/// Brings the enemies of a wave into the level and sends them on their way. It is the master who spawns. A
/// part of `WaveManager`.
class WaveSpawner : public WaveBooks {
public:
    static void Describe(ClassOf<WaveSpawner>& it);

    /// With so many alive, the rest of a wave waits.
    static constexpr std::size_t MostLivingEnemies = 300;

    // ---- Set by the scene, the map or the stage

    /// What comes from files and maps passes `WaveManager::LoadConfig`.
    std::vector<Wave> waves;
    std::vector<AttackGroup> attackGroups;
    /// Where the waves go. `WaveManager::SetWavesTarget` changes it.
    Ref<SceneObject> target;
    /// The share of a wave that comes with its main group.
    float mainAttackRatio = 0.75f;
    /// On the easy difficulties; on the others all run.
    float probOfRunningEnemy = 0.7f;
    /// Seconds from one wave to the next, and how many may live, where waves come by the clock.
    float waveInterval = 5;
    int maxAliveEnemies = 35;
    int maxBosses = 8;
    /// Above 0 it counts instead of the number of players.
    int enemyMultiplierOverride = 0;
    /// Kinds that the level's `EnemyPool` has come from there.
    bool useSpawnPool = false;

    struct Targets {
        Ref<SceneObject> target;
        float probability = 0;
    };
    /// Each enemy draws one of these instead of `target`.
    std::vector<Targets> possibleTargets;
    /// Enemies come with the groups near what is escorted.
    bool getClosestAttackGroup = false;

    // ---- On every peer

    /// Entries may read as none, or be dead, for the rest of a frame.
    std::vector<Ref<ZelvorActor>> aliveEnemies;
    Event<> BossSpawnedEvent;

    // As `CountAttackUnitTypes` has last found them.
    int attackUnits = 0, larvas = 0, totalAliveUnits = 0, aliveBosses = 0;
    void CountAttackUnitTypes();

    /// An empty one when there are no waves.
    const Wave& CurrentWave() const;
    /// How many times as large waves are: 1 to 3, by the number of players.
    int GetEnemyMultiplier() const;
    /// Players who fight each other may have done without aliens.
    static bool DoAliensCome();
    /// For a unit that finds nothing to fight.
    void GetNewTarget(TalvecAISystem& unit) const;

    // ---- As the master

    /// Bosses first, then the others, one after the other. With both overrides 0 or more, so many come, and
    /// they have been counted already.
    Routine SpawnWave(Wave wave, int enemiesOverride = -1, int bossesOverride = -1);
    bool IsSpawningWave() const { return enemiesLeftToSpawn + bossesLeftToSpawn > 0; }
    /// One of the present wave; without a point any is found. The caller counts it in `pendingToKill`.
    void SpawnEnemy(const std::string& enemyTag, Ref<SceneObject> point, const AttackGroup* attackGroup,
                    bool delayMoving);
    /// One of the two groups that are nearest without being near.
    int GetEscortAttackGroup(Vector3 actorPosition) const;

protected:
    /// Not all that were counted in `pendingToKill` will come.
    virtual void CheckCompleted() = 0;

private:
    /// Which group brings most of a wave.
    struct MainAttack {
        int group;
        float ratio;
    };

    bool MaySpawn() const;
    bool HasToWait() const;
    void AimAtPlayers();
    MainAttack PlanAttack(const Wave& wave) const;
    int OtherGroup(int group) const;
    int GroupOfNext(MainAttack attack, bool isBoss) const;
    Routine SpawnBosses(Wave wave, MainAttack attack, int count);
    Routine SpawnEnemies(Wave wave, MainAttack attack, int count);
    void SpawnCounted(const Wave& wave, const std::string& kind, int group, bool isBoss, bool delayMoving);
    bool Spawn(const Wave& wave, const std::string& kind, Ref<SceneObject> point, const AttackGroup* group,
               bool delayMoving);
    Ref<SceneObject> CreateEnemy(const std::string& kind, const Transform& point) const;
    Ref<SceneObject> GetSpawnPointFallback(const Wave& wave, const std::string& kind) const;
    Ref<SceneObject> DrawDestination(const AttackGroup* group);
    bool ShouldEnemyRun(const Wave& wave) const;

    void BossSpawnedNetwork() { BossSpawnedEvent.Raise(); }
};

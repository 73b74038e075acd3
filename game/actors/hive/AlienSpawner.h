#pragma once

#include <string>
#include <vector>

#include "game/actors/ZelvorStructure.h"

class WaveManager;

/// A nest of the aliens. It grows from a bud (level 0) to one that breeds (1) and one that also breeds
/// bosses, under a shield (2); on request it builds sentinels. The master decides all of it, but every peer
/// keeps the times of its growth and its end, so that the next master goes on with them.
class AlienSpawner : public ZelvorStructure {
public:
    static void Describe(ClassOf<AlienSpawner>& it);

    /// How far around it its own sentinels grow.
    static constexpr float SentinelRing = 5.5f;

    /// It breeds by the clock while a wave comes, or only to defend itself.
    enum class SpawnerMode { Independent, Slave };

    // ---- Set by the template, the scene or whoever plants it

    SpawnerMode mode = SpawnerMode::Independent;
    int spawnerLevel = 1;
    /// What is seen of it at each level: each has an animator and a `NestStage`.
    std::vector<Ref<SceneObject>> visualStates;
    std::vector<Ref<SceneObject>> spawnPositions;
    /// Unless this is empty, the only kinds of the wave that it breeds.
    std::vector<std::string> allowedEnemies;
    /// The stage of Protect from which on it breeds by the clock.
    int stageNum = 0;
    /// It breeds in bursts while it is being hit.
    bool selfDefense = false;
    /// Seconds until its first brood, and between corruptors.
    float spawnTimer = 6, corruptorTimer = 120;
    /// Between bosses lie so many of the wave's pauses between enemies.
    float bossesInterval = 3;
    /// So long one sees it burst, if that has won the match, before the end board covers it.
    float secondsToBurst = 0;

    // ---- To be read

    /// It has been switched on, and it breeds.
    bool spawnerIsEnabled = false, spawn = false;
    bool isBuildingSentinel = false;
    Ref<SceneObject> energyShieldActor;
    /// On the master, also outside of matches, where nothing comes of it.
    Event<> GaveBirth;

    // ---- As the master, for all

    void SetSpawnerVisualState(int state);
    void InitSpawnerL2() { SetSpawnerVisualState(2); }
    void SetActiveSpawner();
    void SetSpawnerInSelfDefenseMode();
    void ActivateSpawner();
    /// It heaves, and then breeds.
    void StartAnimation() { Call(To::All, &AlienSpawner::StartAnimationNetworked); }
    /// Makes one that was planted a nest of this stage of Protect.
    void JoinStage(int stage);
    /// One comes after a while. False when one is on its way already.
    bool BuildSentinels();

    // ---- On this peer

    void DeactivateSpawner() { spawn = false; }
    /// Its clip calls this at the moment of a birth. Only the master's copy breeds.
    void Spawn();
    /// For its level and the match's difficulty.
    bool HasEnoughSentinels() const;
    /// The living ones that stand around it.
    std::vector<Ref<ZelvorActor>> Sentinels(float within = SentinelRing + 1) const;
    /// Of twelve places around it, those that are on the ways and have nothing in between.
    std::vector<Vector3> GetEnemySpawnPositions(float radius) const;
    /// After the land around it has changed.
    void RefreshEnemySpawnPoints();

protected:
    void OnCreated() override;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    // Growth and death: AlienSpawner.cpp.
    void InitSpawner();
    bool IsAnyLevelSet() const;
    void GrowToSecondLevel();
    void ActivateSpawnerFirstLevel();
    /// No alien is born where rocks shut it in.
    void LeaveOutPockets();
    void SentinelReady();
    void OnDeath();
    void DespawnSpawner();
    void DestroySpawner();

    void SetSpawnerVisualStateNetworked(int state);
    void SetEnergyShieldActor(int viewId);
    void SetActiveSpawnerNetworked();
    void ActivateSpawnerNetworked();
    void JoinStageNetworked(int stage);
    void SetSpawnerInSelfDefenseModeNetWorked();

    // Broods: AlienSpawnerBroods.cpp.
    void BreedByTheClock(const WaveManager& waves);
    void DefendItself();
    void BreedCorruptors(WaveManager& waves);
    void StartAnimationNetworked();
    bool SpawnOneOf(std::vector<std::string> kinds);
    /// Large aliens would be stuck where only others have room.
    std::vector<Ref<SceneObject>> BirthplacesOf(const std::string& kind) const;
    void SpawnCorruptor(WaveManager& waves);
    void InitSpawnerEnemyAI(int actorId, Vector3 target, bool run, float chance);

    float counter = 0, corruptorCounter = 0;
    bool firstEnemySpawned = false;
    bool canSpawnBosses = false;
    float timeBetweenBosses = 0, bossesTimer = 0;
    bool justDamaged = false;
    float justDamagedTimer = 0, selfDefenseSpawnTimer = 0, senseThreatTimer = 0;
    int defensiveBroods = 0;
};

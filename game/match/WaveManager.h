#pragma once

#include "game/foundation/settings/GameModes.h"
#include "game/match/waves/WaveSpawner.h"

/// The director of a match's waves, beside its hub: when the next one comes, when it is beaten, and what
/// follows. The master decides; every peer has the same numbers, events and list of enemies.
///
/// It has the rest from its bases: `WaveBooks` (state, counters, countdowns), `WaveSpawner` (lanes, enemies)
/// and `WaveFiles`.
class WaveManager : public WaveSpawner, public WaveFiles {
public:
    static void Describe(ClassOf<WaveManager>& it);

    using Wave = ::Wave;
    using AttackGroup = ::AttackGroup;

    // ---- Set by the template, the scene or the map

    /// The templates that waves from files and maps may name.
    std::vector<std::string> enemyKinds;
    /// Their end counts like that of `target`.
    std::vector<Ref<SceneObject>> secondaryTargets;
    /// Seconds from the start to the first wave.
    float gameStartCoolDown = 5;
    int startOnWaveIndex = 0;
    /// Another component spawns, and says when a wave is over.
    bool externalSpawn = false;
    /// Templates; the first is what the killed may leave behind.
    std::vector<Ref<SceneObject>> rewards;
    float probOfKillReward = 0.25f;
    // Seconds between dropships: here, and on maps that don't say.
    float dropShipPeriod = 60;
    int defaultDropShipPeriod = 90;
    bool callEagle = false;
    float eaglePeriod = 10;

    /// Of a match that time ends.
    float totalDurationMins = 5;

    /// Takes those of its waves that can be played; without any, the present ones stay.
    void LoadConfig(const WaveManagerConfig& config);
    float GetDropShipPeriod(bool getDefault) const;

    // ---- On every peer

    /// From the start of the match to its end, also between waves.
    bool IsOn() const { return state != Spawnstate::WaitingToStart && state != Spawnstate::GameEnded; }
    /// Into this player's purse.
    void AddResources(int additional);

    Event<> GameStartingEvent, WaveStartedEvent, WaveClearedEvent, BossKilledEvent, DropshipRewardEvent;
    /// While `WaveClearedEvent` tells of the last nest, whose brood may live on.
    bool haveNestsFallen = false;
    /// With `WaveStartedEvent`, if the wave has aliens at all.
    Event<> AliensComeEvent;
    /// This player has killed an enemy.
    Event<> KilledByMe;
    /// On the master, when it is time for one.
    Event<> DropShipDue, EagleDue;

    // ---- Targets

    /// Its end loses Defense and Protect.
    void SetWavesTarget(Ref<SceneObject> newTarget);
    void SetMultipleWavesTarget(std::vector<Targets> newTargets) { possibleTargets = std::move(newTargets); }
    /// After `target` or `secondaryTargets` were set by hand.
    void RefreshTargetListeners();

    // ---- As the master

    /// Off while those come who are to drive the players on.
    bool leavesRewards = true;
    /// For those who start a wave themselves: `ResetEnemyCounters`, this, then `SpawnWave`.
    void SetGameSpawning();
    void WaveCompleted();
    /// Between two stages: no more come until the match is started again, and then from the first on.
    void StopWaves();
    /// In the middle of a match: the rest of the present wave stays away, and soon the first of `waves`
    /// begins.
    void BeginAnew();
    /// The players have taken it over, so the wave doesn't wait for its death.
    void AddCapturedEnemy(ZelvorActor& enemy);
    void RemoveCapturedEnemy(ZelvorActor& enemy);
    void AddAliveCorruptor(ZelvorActor& corruptor);
    int CountAliveCorruptors();
    /// With the last nest the stage ends. Every peer may tell.
    void OnAlienSpawnerDestroyed();
    void DestroyRemainingAliveEnemies();
    /// For the hub: goes on where the last master has stopped.
    void TakeOver();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void OnGameStarted();
    void OnGameEnded();
    void TargetDestroyed();

    void WaitForStart();
    void StartDueWave();
    void StartWave();
    void CountDown();
    void CheckCompleted() override;
    void CompleteLastWave();
    void RestBefore(int nextWave);
    void Tell(void (WaveManager::*news)());

    void CollectFallen();
    void EnemyDied(ZelvorActor& enemy);
    void SpawnKillReward(const ZelvorActor& enemy) const;

    void SetNetworkGameStarted();
    void SetNetworkGameSpawning();
    void SetNetworkGameWaveCompleted() { state = Spawnstate::WaveSpawnCompleted; }
    void SetNetworkGameCooldown();
    void SetNetworkLastWaveCompleted();
    void SetNetworkNestsFallen();
    void EnemyKilledNetwork(int killer);
    void BossKilledNetwork(int killer);

    int LastIndex() const { return static_cast<int>(waves.size()) - 1; }

    std::vector<Ref<ZelvorActor>> capturedEnemies, aliveCorruptors, watchedTargets;
};

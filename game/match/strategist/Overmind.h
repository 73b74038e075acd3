#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "game/match/waves/Wave.h"

class AlienSpawner;
class MineralSource;
class SpawnerController;
class WaveManager;
class ZelvorCharacter;

/// The strategist of the alien side (README.md). The master's decides; the others hold all that it needs.
class Overmind : public Component {
public:
    static void Describe(ClassOf<Overmind>& it);

    /// None outside of levels.
    static inline Instance<Overmind> instance;

    enum class Strategy { Defend, Expand, Attack, Distract };
    /// Levels of threat: the main nest is safe, lacks guards, or has a player near it.
    static constexpr int Safe = 1, Exposed = 2, Approached = 3;

    // ---- Set by the scene, the map or the stage. Periods and timers are seconds.

    int initialMinerals = 2000;
    /// What it earns in each cycle of its strategy, besides what its nests mine.
    int collectionRate = 2;
    int spawnerCost = 200, upgradeToL2Cost = 1200, sentinelCost = 300;
    float strategyPeriod = 5, attackPeriod = 30;
    /// Between two larvae.
    float spawnerCheckTimer = 60;
    /// Nests beside the main one at the start.
    int additionalSpawners = 0;
    /// With so many aliens alive it raises no more to defend itself, to attack, and to settle.
    int maxUnits = 25, maxAttackUnits = 20, maxLarvas = 10;
    /// In metres. Players who are nearer to the main nest threaten it.
    float threatLevelDistance = 100;
    /// The map shows all nests.
    bool visibleNests = false;
    /// Larvae don't return to a deposit that a nest has had.
    bool skipVisitedSpots = false;
    /// The share by which its attacks on the base grow with every minute, while all its nests stand.
    float attackGrowth = 0;
    bool allowedSentinels = true;
    /// Of each nest in Conquer once it is fully grown; 0 leaves them their own.
    int nestHealth = 0;
    /// Templates of aliens, one of which defends the last nest of Conquer. Without any, nobody does.
    std::vector<std::string> guardians;
    /// Where larvae go; without any, to deposits.
    std::vector<Ref<SceneObject>> possibleSpawnerDestinations;
    /// Where scouts come up soon after the start, one at each.
    std::vector<Ref<SceneObject>> scoutPoints;
    /// In the first minutes, while all nests stand, a few aliens try the base each time so many seconds have
    /// passed. 0 for never.
    float probePeriod = 0;
    /// What its waves are drawn from; without any, those of the director.
    std::vector<Wave> waveTemplates;

    // What a map has its own rules for, unless the default is asked for.
    int GetExtraSpawners(bool getDefault) const;
    float GetLarvaSpawnTimer(bool getDefault) const;
    int GetCollectionRate(bool getDefault) const;
    /// The share of a defending wave that goes for the gate instead.
    float GetGateProbability(bool getDefault) const;
    /// Attack periods that pass without an attack: from the least up to, but not, the most.
    int GetMinCycles(bool getDefault) const;
    int GetMaxCycles(bool getDefault) const;

    // ---- On every peer

    /// An emergency can take it below 0.
    int resources = 0;
    Strategy currentStrategy = Strategy::Defend;
    int currentThreatLevel = 0, cyclesToNewAttack = 0;
    float strategyTimer = 0;
    /// Its only nest is threatened: larvae come thrice as often, and settle whatever it costs.
    bool expansionEmergency = false;

    /// The living nests of Conquer, buds too.
    std::vector<Ref<AlienSpawner>> spawners;
    Ref<AlienSpawner> mainBase;
    /// Those below the second level, and the others.
    int countL1Spawners = 0, countL2Spawners = 0;

    void AddResources(int amount) { resources += amount; }
    /// A nest has woken.
    void SpawnerCreated(AlienSpawner& nest);
    /// Strikes fallen nests off the list, and has them paid for. At each death, since the last one ends the
    /// match.
    void WatchNests();
    void MineralSourcesCaptured(const std::vector<Ref<MineralSource>>& sources);

    /// What each frame does.
    void Think();

    // ---- As the master

    /// A bud has become a nest.
    void SpawnerReady(AlienSpawner& nest);
    void PlayerDied();
    /// Where a larva is to settle; none when it knows of no place.
    Ref<SceneObject> GetDestination(Vector3 larva);
    /// In Conquer a yes has paid for the nest.
    bool CanSpawnSpawner(Vector3 larva);

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override { Think(); }

    // Nests and the match: Overmind.cpp.
    void InitOvermind();
    void SpawnerDestroyed(Ref<AlienSpawner> nest);
    void SelectNewMainBase();
    void Rule();
    void MasterChanged();
    void ShareState();
    void SetHiveState(const ValueList& state);
    void Welcome(int player);
    void SetStageGoal(int stage, int nests);
    void DebugMessage(const std::string& text) const;

    // War: OvermindStrategy.cpp.
    void StrategyCycle();
    int CalcMainBaseThreatLevel() const;
    void DefendMainBase();
    void Fortify();
    void AttackCycle();
    void Probe();
    void Avenge(Vector3 place);
    /// Once a match, when all other nests have fallen; from then on there are no new ones.
    void MakeLastStand();
    bool CanRaiseAttackers() const;
    void LaunchAt(Ref<SceneObject> target, float strength = 1);
    void StartWave(float strength = 1);
    /// The strength of its defence: 1 with all the nests that it has had, and less with each that falls.
    /// After six minutes it tires, so that nobody besieges it for ever.
    float Vigour() const;
    /// The share of the most that it has had.
    float NestsLeft() const;
    void RefreshAttackGroups(std::size_t most = SIZE_MAX);
    /// The players' base; may be none.
    Ref<SceneObject> SelectTarget() const;
    /// Of the living, to the main nest; may be none.
    Ref<SceneObject> GetClosestEnemyPlayer() const;
    void SendAllAttackUnitsToBase();
    void SendAllAttackUnitsToPlayer();
    void SendAttackersNetworked(const std::vector<int>& attackers, int targetId);

    // Larvae: OvermindLarvae.cpp.
    void Expand();
    void ReplaceLostNests();
    int LarvaCap() const;
    float GetSpawnerCheckMultiplier() const;
    void SpawnWorm(std::vector<Ref<AlienSpawner>> mothers);
    void SendScouts();
    void Hatch(const std::string& kind, Ref<SceneObject> point);
    /// It has minerals, and no nest mines it.
    bool IsFree(const Ref<MineralSource>& spot) const;
    Ref<SceneObject> GetClosestUncontrolledMineralSpot(Vector3 position);
    bool ClosestMineralSpotsCaptured() const;
    void SurveyMineralSpots();

    Ref<WaveManager> wavemanager;
    /// A nest has woken, so having none is its end.
    bool hasBegun = false;
    bool hasMadeLastStand = false;
    float attackTimer = 0, spawnerCounter = 0, nextProbe = 0;
    /// For so long a stage has had fewer nests than it woke, and no larva has left to replace them.
    float secondsOfLack = 0;
    int cyclesInDefend = 2, mostNests = 0;
    float ratioL1L2Current = 0;
    std::vector<Ref<MineralSource>> mineralSpots, closestMineralSpots, visitedSpots;
    /// Where a nest has fallen that is being avenged.
    Ref<SceneObject> counterAttack;
};

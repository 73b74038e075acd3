#pragma once

#include "game/match/modes/StagedMode.h"

class AlienSpawner;
class CollectorAI;
class ZelvorPayload;

/// The mode in which the players go from base to base and keep something alive.
///
/// - Plainly they defend each base against its waves, and then walk to the next.
/// - In an **escort** the collector or the payload travels while the waves come, and rests at each base. Only
///   the last one is defended.
/// - With **dynamic levels** each stage is a scene of its own, which is laid on the end of the last.
class GameControllerProtect : public StagedMode {
public:
    static void Describe(ClassOf<GameControllerProtect>& it);

    /// The hub's, while an escort is played; otherwise none.
    static Ref<GameControllerProtect> Escort();

    // ---- Set by the scene or the map

    bool isEscort = false;
    /// Its end loses the match; may be none. An escort looks for the payload, or else the collector.
    Ref<SceneObject> actorToProtect;
    /// Metres a second.
    int escortMinerSpeed = 1;
    /// Seconds from one base to the next.
    int payloadBombTimer = 120;
    /// The template that goes with the collector, so that it is found from afar; may be none.
    Ref<SceneObject> escortSign;

    bool dynamicLevels = false;
    /// Names of scenes with a `StageConfig` and no views; its `mainBase` is the place for the gate. The first
    /// comes first, the others by lot.
    std::vector<std::string> levels;
    /// That of the last stage; may be empty.
    std::string finalLevel;
    int numStages = 0;

    // What a map has its own rules for, unless the default is asked for.
    int GetEscortMinerSpeed(bool getDefault) const;
    int GetPayloadBombTimer(bool getDefault) const;

    int CountStages() const override { return dynamicLevels ? numStages : StagedMode::CountStages(); }
    bool HoldsWaves() const override;
    float SecondsToSeeTheEnd() const override;
    std::string Task() const override;
    std::optional<Vector3> PlaceOfTask() const override;
    std::optional<Errand> Elsewhere() const override;
    std::string Countdown() const override;
    std::string WhyItEnded() const override;

    /// On this peer. The present stage again changes nothing.
    void NewtworkLoadStageConfig(int index, bool showWay) { LoadStage(index, showWay); }

private:
    GameType Type() const override { return GameType::Protect; }
    bool CanBePlayed() const override;
    void Begin() override;
    void Rule() override;
    void Follow() override;
    void Refresh() override;
    ValueList Progress() const override;
    void TakeProgress(StateReader& progress) override;
    int ShownBase() const override;
    void AimWaves() override;
    std::optional<WayToShow> WayNow() const override;
    void TellStage(bool showWay) override;

    /// What keeps the players from the nests: guns that the base still lacks, or something that is falling.
    std::optional<Errand> ErrandAtHome() const;
    void OnStageEnded();
    /// While its end is still to be seen.
    void AnnounceVictory();
    bool IsAnythingLost() const;
    bool IsBaseLost() const;
    /// The last stage of a rescue.
    bool IsAtLandingPads() const;
    /// The first wave there still goes for the base.
    bool MustGuardShips() const;
    bool CheckPlayersAtNextBase() const;
    void StartNextStage();

    // The escort: GameControllerProtectEscort.cpp.
    void FindActorToProtect();
    /// The payload is the first thing that the players see; the collector begins at its gate.
    void BringActorToStart() const;
    void BeginEscort();
    void RuleEscort();
    /// A whole rest gives it back half of its health.
    void MendCollector();
    /// On every peer: pays, and heals, since crates may have come down far from the way.
    void RewardArrival();
    void RefreshEscort() const;
    bool IsTravelling() const;
    bool HasEscortArrived() const;
    bool IsPayloadCounting() const;
    void CountPayloadDown();
    void WarnOfPayload();
    void SendMinerToClosestWaypoint();
    void LeadCollector();

    // Dynamic levels: GameControllerProtectSections.cpp.
    void AddSection();
    void NetworkLoadLevel(int level);
    void TakeSections(const std::vector<int>& theirLevels, const std::vector<int>& theirBases);

    Ref<CollectorAI> collector;
    Ref<ZelvorPayload> payload;
    /// There was one, so none is a loss.
    bool hasActor = false;
    /// The way leads to it until it has fallen; none while the players are needed at home.
    Ref<AlienSpawner> nestToFind;
    /// The way leads there first.
    Ref<SceneObject> rideToNest;
    /// The payload, as the drawn way knows it.
    bool wasCarried = false;
    /// The seconds on its clock in the last frame.
    float payloadsTime = 0;

    /// The level's `MinerWayPoints`, and the indices of those that the collector has been sent to on this
    /// leg. It follows the last, unless that is -1.
    std::vector<Ref<SceneObject>> wayPoints;
    std::vector<int> wayPointsTaken;
    Ref<SceneObject> collectorsGoal;

    /// For each dynamic stage so far: its index in `levels` or -1 for the final one, and the view of its
    /// gate.
    std::vector<int> sectionLevels, sectionBases;
};

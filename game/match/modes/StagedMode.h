#pragma once

#include "game/match/modes/MatchMode.h"

class DrawnWay;

/// What the modes have in common that lead the players from stage to stage: which stage is played, the rest
/// at a checkpoint, and the way to the next base.
class StagedMode : public MatchMode {
public:
    static void Describe(ClassOf<StagedMode>& it);

    // ---- Set by the template or the scene

    /// May be none.
    Ref<DrawnWay> way;
    /// Where the player and the in-game menu stand when a Custom match begins at the last stage. Without
    /// them, at its first starting place.
    Ref<SceneObject> lastStagePlayerTransform, lastStagePanelTransform;
    /// Seconds of rest at a checkpoint.
    int escortCheckpointTime = 30;
    bool escortCheckpointAllowEnemies = false;

    // What a map has its own rules for, unless the default is asked for.
    int GetEscortCheckpointTime(bool getDefault) const;
    bool GetEscortCheckpointAllowEnemies(bool getDefault) const;

    // ---- On every peer

    /// The index of the stage that is being played; at a checkpoint, of the one that has been reached.
    int currentLevel = 0;
    /// They are on their way to the next base.
    bool waitingForPlayers = false;
    bool isAtCheckPoint = false;
    float checkPointTimer = 0;

    Event<> checkPointReached;

    bool IsLastStage() const { return currentLevel >= CountStages() - 1; }
    virtual int CountStages() const { return static_cast<int>(stages.size()); }
    /// The end of the way that is drawn.
    std::optional<Errand> Elsewhere() const override;
    std::string GetCheckPointTImer() const { return AsClock(checkPointTimer); }
    /// Puts this player, and the menu before them, at the start of the present stage.
    void PositionPlayerAtCheckPoint() const;
    /// Nobody comes back to what was built there, and it would leave no room for anything at the next bases.
    void FreeSupplyOfStagesLeft() const;
    /// As the master: ends the rest at a checkpoint.
    void InvokeStageConfig();

protected:
    /// How often the master looks who has arrived, in seconds.
    static constexpr float ArrivalWatch = 0.7f;

    void Begin() override;
    void Refresh() override;
    ValueList Progress() const override;
    void TakeProgress(StateReader& progress) override;

    /// The index of the one base that is to be seen now; may be that of none.
    virtual int ShownBase() const = 0;
    /// Gives the director its target and the hub its objective.
    virtual void AimWaves() = 0;
    /// From where the way to the shown base is drawn; with `hasMarkers` it can be teleported along.
    struct WayToShow {
        Ref<SceneObject> walker;
        bool hasMarkers = false, hasSign = false;
        /// In the place of the shown base; may be none.
        Ref<SceneObject> goal;
    };
    /// None when no way is to be drawn.
    virtual std::optional<WayToShow> WayNow() const = 0;
    /// As the master: has all peers call `LoadStage`.
    virtual void TellStage(bool showWay) = 0;

    /// On this peer. With `showWay` the players are told to go on.
    void LoadStage(int index, bool showWay);
    /// None for an index beyond the stages.
    Ref<SceneObject> BaseOf(int index) const { return IsStage(index) ? stages[index]->mainBase : nullptr; }

    // ---- As the master

    bool IsTimeToLook();
    /// The next base has been reached: the rest there begins.
    void ReachCheckPoint();
    void RestAtCheckPoint();
    void TellCheckPoint() { Call(To::All, &StagedMode::NotifyCheckPointReached); }
    void EscortModeWarpgateHealthConfig() const;

private:
    void HandStageToMatch();
    void ShowPathIndicators() const;
    void NotifyCheckPointReached();
    void NotifyObjectiveChanged();

    // What `Refresh` has last seen to.
    int loadedLevel = -1;
    bool wasRunning = false;
    Ref<SceneObject> wayGoal;
    float counter = 0;
};

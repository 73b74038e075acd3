#pragma once

#include "game/match/modes/BasesMode.h"

class BotController;

/// The mode in which two teams fight for the gates of a level. Each gate earns its team a point a second; who
/// holds them all for ten seconds wins at once, and else who has more points when time is up.
class GameControllerSupremacy : public BasesMode {
public:
    static void Describe(ClassOf<GameControllerSupremacy>& it);

    /// In metres. Nobody comes back at a gate that has a rival so near.
    float contestedRadius = 25;

    /// Of the teams 0 and 1.
    int timeScoreTeam1 = 0, timeScoreTeam2 = 0;
    int ScoreOf(int team) const { return team == 0 ? timeScoreTeam1 : timeScoreTeam2; }
    std::optional<double> PointsOf(int side) const override { return ScoreOf(side); }

    int GetAllBasesTimer() const override { return 10; }
    std::string Task() const override;
    std::string WhyItEnded() const override;

    bool IsGateContested(const Transform& gate, int team) const override;

    // ---- As the master

    /// To the first spawn point of its team, facing as that does.
    void MoveBotToSpawnPos(const BotController& bot) const;

private:
    GameType Type() const override { return GameType::Supremacy; }
    void Begin() override;
    void Rule() override;
    void Follow() override;
    void Refresh() override;
    ValueList Progress() const override;
    void TakeProgress(StateReader& progress) override;
    bool IsSide(int team) const override { return team == 0 || team == 1; }
    void TellCapture(int gate, int team) override;
    void WinWithAllBases(int team) override;

    void OnGameStarted();
    Routine PlacePlayer();
    void PlayCombatMusic() const;
    void BaseOnNetworkedPVP(int teamId, int stageIndex);
    void UpdateTeamsScore();
    void MirrorInRoom() const;

    float timeScoreCounter = 1;
    /// The last of the countdown's seconds that has been said.
    int secondSaid = 0;
    bool hasPlaced = false;
};

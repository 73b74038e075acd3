#pragma once

#include "game/match/modes/BasesMode.h"
#include "game/match/modes/CountdownVoice.h"

/// On a gate of Domination: whether a lone player has to take it on the easy difficulties.
class BaseDifficultyActivator : public Component {
public:
    static void Describe(ClassOf<BaseDifficultyActivator>& it) {
        it.Field("Easy", &BaseDifficultyActivator::Easy);
        it.Field("Normal", &BaseDifficultyActivator::Normal);
    }

    bool Easy = true, Normal = true;
};

/// The mode in which the players begin with the first gate, take the others from the nests that sit in them,
/// and win by holding all for a while. A gate that falls is the aliens' again, and the last one loses.
class GameControllerDomination : public BasesMode {
public:
    static void Describe(ClassOf<GameControllerDomination>& it);

    // ---- Set by the template or the scene

    /// Seconds between waves while the players hold one gate, two, and so on.
    std::vector<float> waveIntervals;
    /// All gates are to be held for so many times the usual seconds.
    float holding = 1;
    /// Each wave goes for all gates that are worth it, not for one of them.
    bool attackAllGates = false;
    /// As `CountdownVoice` wants them.
    std::vector<Sound> alertClips;

    int basesOn() const { return CountOf(0); }
    int GetAllBasesTimer() const override;
    std::string Task() const override;
    std::string WhyItEnded() const override;
    /// None while the first gate stands, which has starting places.
    Ref<SceneObject> GetRespawnTransform(int team, const SceneObject& character) const override;

private:
    GameType Type() const override { return GameType::Domination; }
    void Begin() override;
    void Rule() override;
    void Follow() override;
    void Refresh() override;
    ValueList Progress() const override;
    void TakeProgress(StateReader& progress) override;
    bool IsSide(int team) const override { return team == 0; }
    void TellCapture(int gate, int team) override;
    void WinWithAllBases(int team) override;

    void LeaveOutGatesForOne();
    void WatchLastGate();
    void BaseOnNetworked(int gate);
    void BaseOffNetworked(int gate);
    void BaseOff(int gate);
    void SetBaseCapturedByAliens(int gate) const;

    void WaveCleared();
    void SetNextActiveBase();
    void ChangeWaveManagerTarget();
    /// It is held, or has units or structures around it.
    bool DrawsWaves(int gate) const;
    std::vector<AttackGroup> GetStageAttackGroups() const;

    /// The gate that the waves go for, and how often one has been drawn.
    int activeBase = 0, draws = 0;
    int aimedDraw = -1;
    bool hasNests = false;
    /// Above 0, who doesn't come to the help of the last gate has lost the match.
    float secondsInDanger = 0;
    CountdownVoice voice;
};

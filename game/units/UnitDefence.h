#pragma once

#include "game/units/TalvecAISystem.h"

/// For units that protect themselves between their attacks: they block, or back away from who has come too
/// close. The owner decides when; every copy ends it by itself.
class UnitDefence : public Component {
public:
    static void Describe(ClassOf<UnitDefence>& it);

    enum class BlockingState { Blocking, NotBlocking };
    enum class BackupType { Off, Instant, Odds };

    // ---- Set by the template. Odds are percent, drawn at each attack.

    UnitTuning::YesOrNo UseBlockingRef = UnitTuning::YesOrNo::No;
    int BlockOdds = 50;
    float BlockSeconds = 1.2f;
    /// It blocks only while its target is within so many degrees, and takes so many percent less.
    int MaxBlockAngle = 60, MitigationAmount = 50;

    BackupType BackupTypeRef = BackupType::Off;
    int BackupOdds = 50;
    /// From its target, while it strikes and while it shoots.
    float TooCloseDistance = 1, RangedTooCloseDistance = 6;
    /// How long it backs away, and how long it then stands its ground.
    float BackupSeconds = 2, BackupDelay = 4;

    // ---- In a fight

    BlockingState CurrentBlockingState = BlockingState::NotBlocking;
    bool BackingUp = false;

    bool IsBlocking() const { return CurrentBlockingState == BlockingState::Blocking; }
    /// What is left of a hit that it takes now.
    int Mitigate(int damage) const;
    /// An attack begins.
    void RollOdds();
    /// One frame of a fight, between attacks. True while it does nothing else.
    bool Defends();
    void Release();

private:
    void OnCreated() override;

    bool WantsToBackUp() const;
    void BlockNetworked();
    void BackUpNetworked(Vector3 goal);

    Ref<TalvecAISystem> unit;
    /// Above 100 when there is no draw to use.
    int GeneratedBlockOdds = 101, GeneratedBackupOdds = 101;
    double nextBackup = 0;
};

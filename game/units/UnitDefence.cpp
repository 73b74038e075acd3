/*
 * Lets a unit block or back away between two attacks. RollOdds draws the chances when an attack
 * begins; Defends then looks each frame, and on the owner turns draws, distance and waiting time
 * into a remote call to all copies. Each copy sets its own agent and animator and a delay that
 * ends in Release, the common way out of both. Either one releases the other before it starts, so
 * they don't overlap.
 */
#include "game/units/UnitDefence.h"

#include "engine/Game.h"
#include "engine/animation/Animator.h"
#include "engine/network/Streamed.h"
#include "engine/paths/Agent.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitMovement.h"

void UnitDefence::Describe(ClassOf<UnitDefence>& it) {
    it.Field("UseBlockingRef", &UnitDefence::UseBlockingRef);
    it.Field("BlockOdds", &UnitDefence::BlockOdds);
    it.Field("BlockSeconds", &UnitDefence::BlockSeconds);
    it.Field("MaxBlockAngle", &UnitDefence::MaxBlockAngle);
    it.Field("MitigationAmount", &UnitDefence::MitigationAmount);
    it.Field("BackupTypeRef", &UnitDefence::BackupTypeRef);
    it.Field("BackupOdds", &UnitDefence::BackupOdds);
    it.Field("TooCloseDistance", &UnitDefence::TooCloseDistance);
    it.Field("RangedTooCloseDistance", &UnitDefence::RangedTooCloseDistance);
    it.Field("BackupSeconds", &UnitDefence::BackupSeconds);
    it.Field("BackupDelay", &UnitDefence::BackupDelay);
    it.Remote("BlockNetworked", &UnitDefence::BlockNetworked, From::Owner);
    it.Remote("BackUpNetworked", &UnitDefence::BackUpNetworked, From::Owner);
}

void UnitDefence::OnCreated() {
    unit = object.Get<TalvecAISystem>();
    unit->DeathEvent.Add(*this, &UnitDefence::Release);
}

int UnitDefence::Mitigate(int damage) const {
    if (!IsBlocking() || damage <= 0 || unit->TargetAngle() > static_cast<float>(MaxBlockAngle))
        return damage;
    // A hit of 40 at a MitigationAmount of 50 leaves 40 - 40 * 49 / 100 = 20.4, cut to 20.
    return static_cast<int>(std::abs(damage - damage * (MitigationAmount - 1.0) / 100));
}

// Draws run from 1 to 100, as the upper end is left out. That keeps 101 free to mean that there is
// no draw.
void UnitDefence::RollOdds() {
    Release();
    GeneratedBlockOdds = dice->Int(1, 101);
    GeneratedBackupOdds = dice->Int(1, 101);
}

bool UnitDefence::Defends() {
    if (BackingUp && unit->movement->HasArrived())
        Release();
    // A block takes the pause between two blows, and doesn't lengthen it.
    if (IsBlocking())
        unit->AttackTimer += FrameTime();
    if (BackingUp || IsBlocking() || !IsMine())
        return BackingUp || IsBlocking();

    const Vector3 here = transform.Position();
    // Backing up goes first. The draw for a block is looked at only if that is refused, and the
    // look itself spends it, so one draw can't start two blocks.
    if (WantsToBackUp()) {
        const Vector3 away = (here - unit->CurrentTarget->transform.Position()).Flat().Normalized();
        Call(To::All, &UnitDefence::BackUpNetworked, here + away * (unit->WalkSpeed * BackupSeconds));
    } else if (std::exchange(GeneratedBlockOdds, 101) <= BlockOdds &&
               UseBlockingRef == UnitTuning::YesOrNo::Yes && unit->attacks->IsInReach()) {
        Call(To::All, &UnitDefence::BlockNetworked);
    }
    return BackingUp || IsBlocking();
}

bool UnitDefence::WantsToBackUp() const {
    const bool isDrawn = BackupTypeRef == BackupType::Odds && GeneratedBackupOdds <= BackupOdds;
    const bool shoots = unit->WeaponTypeRef == UnitTuning::WeaponType::Ranged;
    return (isDrawn || BackupTypeRef == BackupType::Instant) && Game::Current()->clock.Now() >= nextBackup &&
           unit->attacks->Gap() < (shoots ? RangedTooCloseDistance : TooCloseDistance);
}

void UnitDefence::BlockNetworked() {
    if (unit->IsDead)
        return;
    Release();
    CurrentBlockingState = BlockingState::Blocking;
    unit->m_NavMeshAgent->ResetPath();
    unit->AIAnimator->Set("Blocking", true);
    Delay(BlockSeconds, &UnitDefence::Release);
}

void UnitDefence::BackUpNetworked(Vector3 goal) {
    if (unit->IsDead || !IsPlausible(goal))
        return;
    // Also cancels the delay of an earlier block or retreat, which would else cut this one short.
    Release();
    BackingUp = true;
    // With 2 seconds of retreat and 4 of delay, the next may start 6 seconds from now.
    nextBackup = Game::Current()->clock.Now() + BackupSeconds + BackupDelay;
    unit->m_NavMeshAgent->stoppingDistance = 0;
    unit->m_NavMeshAgent->SetDestination(goal);
    unit->AIAnimator->Set("Walk Backwards", true);
    Delay(BackupSeconds, &UnitDefence::Release);
}

void UnitDefence::Release() {
    if (!BackingUp && !IsBlocking())
        return;
    CancelDelays(&UnitDefence::Release);
    // One that evades keeps the path and stopping distance it has; others get back the distance
    // for attacking.
    if (std::exchange(BackingUp, false) && !unit->evading) {
        unit->m_NavMeshAgent->ResetPath();
        unit->m_NavMeshAgent->stoppingDistance = unit->attacks->Range();
    }
    CurrentBlockingState = BlockingState::NotBlocking;
    unit->AIAnimator->Set("Blocking", false);
    unit->AIAnimator->Set("Walk Backwards", false);
}

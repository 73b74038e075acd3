#pragma once

#include "game/units/TalvecAISystem.h"

/// The states of a unit, and what it does in each frame of a fight: it chases, guards, waits or flees.
class TalvecAIBehaviors : public Component {
public:
    static void Describe(ClassOf<TalvecAIBehaviors>& it);

    Ref<TalvecAISystem> TalvecComponent;

    // ---- On this peer

    void ActivateCombatState();
    /// Takes this target and starts the fight.
    void Engage(Ref<SceneObject> target);
    /// Leaves the fight, and goes back to what it was told before.
    void DefaultState();
    /// Attacks now, if it is time to and the target is before it.
    void Attack();
    /// Leaves its target alone for so many looks around, and the fight with it.
    void GiveUpTarget(int looks);
    /// Dies, and credits whoever has hit it last.
    void DeadStateNetwork();

    // ---- On every peer, by its owner

    /// Runs there, for some seconds at most, and then goes on with its fight.
    void EvasionState(Vector3 position, float seconds);
    void DeadState();

    /// One frame, for `TalvecAISystem`.
    void Behave();

private:
    void OnCreated() override;

    void AggressiveBehavior();
    void CompanionBehavior();
    void CautiousBehavior();
    void CowardBehavior();

    void Fight();
    void Chase();
    void CloseIn();
    void KeepRange();
    /// False when it has given the target up.
    bool BearObstruction();
    bool IsTargetLost();
    void LoseTarget();
    void SearchAgain();
    void Refill();

    void GiveUpTargetNetworked(int viewId, int looks);
    void EvasionStateNetworked(Vector3 position, float seconds);
    void EvasionReset();

    bool SearchDelayActive = false;
    /// Its health is coming back; so much of the next point has.
    bool isRefilling = false;
    float refilled = 0;
    float cautiousTimer = 0, ObstructionTimer = 0, ObstructionDetectionUpdateTimer = 0;
};

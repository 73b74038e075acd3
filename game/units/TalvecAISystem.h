#pragma once

#include <vector>

#include "engine/objects/Event.h"
#include "game/actors/ZelvorActor.h"
#include "game/units/Outline.h"
#include "game/units/UnitTuning.h"

class Agent;
class Animator;
class SoundSource;
class TalvecAIBehaviors;
class TalvecAIDetection;
class TalvecAIEventsManager;
class TalvecAIInitializer;
class UnitAttacks;
class UnitDefence;
class UnitMovement;
class UnitReactions;
class UnitRunAttacks;
class UnitSupport;

/// The brain of a unit, an alien or a bot's body, and the actor that it is. It holds what the unit knows;
/// the components beside it act on that (README.md). Others steer it through `TalvecAIEventsManager`.
///
/// Every peer runs every unit. Unless a member says otherwise, it acts on this peer's copy alone.
class TalvecAISystem : public ZelvorActor, public UnitTuning {
public:
    static void Describe(ClassOf<TalvecAISystem>& it);

    enum class CombatState { NotActive, Active };
    enum class CurrentDetection { Alert, Unaware };
    enum class TargetType { Player, AI, NonAITarget };

    // ---- Found at its creation

    Ref<TalvecAIEventsManager> TalvecEventsManagerComponent;
    Ref<TalvecAIBehaviors> TalvecBehaviorsComponent;
    Ref<TalvecAIDetection> TalvecDetectionComponent;
    Ref<TalvecAIInitializer> TalvecInitializerComponent;
    Ref<UnitMovement> movement;
    Ref<UnitAttacks> attacks;
    Ref<UnitReactions> reactions;
    // Only some kinds have these.
    Ref<UnitDefence> defence;
    Ref<UnitRunAttacks> runAttacks;
    Ref<UnitSupport> support;
    Ref<Animator> AIAnimator;
    Ref<Agent> m_NavMeshAgent;
    /// Its voice, and what plays while that is busy.
    Ref<SoundSource> m_AudioSource, m_SecondaryAudioSource;
    /// The body of a flyer; none for walkers.
    Ref<SceneObject> flyingRoot;

    /// What it returns to after a fight: at first, what the template says.
    CurrentBehavior StartingBehaviorRef = CurrentBehavior::Aggressive;
    ConfidenceType StartingConfidenceRef = ConfidenceType::Foolhardy;
    MovementState StartingMovementState = MovementState::Walk;
    int StartingDetectionRadius = 0, StartingChaseDistance = 0, fieldOfViewAngleRef = 0;

    // ---- Set by the game

    /// A share that is added to its damage.
    float damageBonus = 0;
    /// With nothing to fight it heads for the object or, without one, the position. Only for the alien side.
    bool goToTheBase = true;
    Ref<SceneObject> defaultTargetTransform;
    Vector3 defaultTargetPosition;
    /// While it moves under orders.
    bool doesNotAttack = false, canFleeOrAttack = true;
    /// Something else has hold of it: a rider, or ice.
    bool isPosessed = false;
    bool isMindControlled = false;
    bool rotationEnabled = true;
    /// It is to leave its fight for a moment, toward where its agent is heading.
    bool evade = false;
    /// It dies when it has been stuck for a minute, so that no wave waits for it for ever.
    bool ExplodeIfNotMoving = false;
    bool TargetDetectionActive = true;

    // ---- Whom it fights or follows

    CombatState CombatStateRef = CombatState::NotActive;
    CurrentDetection CurrentDetectionRef = CurrentDetection::Unaware;
    /// Of a player it is the avatar. `SetTarget` keeps the next two in step.
    Ref<SceneObject> CurrentTarget;
    TargetType TargetTypeRef = TargetType::AI;
    Ref<TalvecAISystem> TargetTalvec;
    /// A player has named the target, so nothing but its end makes the unit give it up.
    bool hasOrderedTarget = false;
    Ref<SceneObject> CurrentFollowTarget;
    bool TargetObstructed = false, evading = false, isInRageMode = false;
    /// It has found nobody else, and waits a little before it leaves the fight.
    bool DeathDelayActive = false;
    float DeathDelay = 0, DeathDelayTimer = 0;

    // ---- Where it goes

    /// Where it was sent, and where it returns to after a fight.
    Vector3 SingleDestination, StartingDestination;
    bool AIReachedDestination = false;
    int WaypointIndex = 0;
    float WaypointTimer = 0;

    // ---- Its attack

    /// It attacks when the timer has reached the "speed".
    float AttackTimer = 0, AttackSpeed = 1;
    bool Attacking = false;
    int CurrentAnimationIndex = 0, OffensiveAbilityIndex = 0;
    TalvecAIAbility m_TalvecAIAbility;
    bool m_AbilityPicked = false;
    int failedHits = 0;
    /// Of the last hit that it took.
    int DamageReceived = 0, ReceivedRagdollForceAmount = 0;

    // ---- On every peer

    /// A blow falls, or a shot leaves.
    Event<> OnAttackEvent;
    /// A blow has hit.
    Event<> OnDoDamageEvent;
    Event<> ReachedDestinationEvent, OnFleeEvent;

    /// Only on its owner's peer: this player has come, and is to be told what it needs.
    Event<int> NewcomerArrived;

    // ---- Sides

    /// Gives a machine the look, and a droid or drone the range, of the alien side. The team stays.
    void SetAsAlien();
    void SetEnemySkin();
    /// Only where it is on another team than this player.
    void SetEnemySkinPvP();
    /// Only where it is on this player's team.
    void SetNotifyAttack();
    RelationType RelationToPlayers() const;
    void SetRelationToPlayers(RelationType relation);

    // ---- Targets

    /// None lets go. It starts no fight: `TalvecAIEventsManager::SetCombatTarget` does.
    void SetTarget(Ref<SceneObject> target);
    /// Also forgets whom it follows.
    void ClearTarget();
    Ref<ZelvorActor> GetCurrentTargetActor();
    const Outline& TargetOutline();
    /// Seconds since it last took a target or let go of one.
    float TargetAge() const;
    Vector3 GetPreferredTargetPoint() override;
    /// Between its forward and the way to its target, seen from above; 0 without a target.
    float TargetAngle();
    /// How far the target is above or below its hit point.
    float TargetHeight();
    /// One frame's turn toward its target.
    void RotateAIStationary();

    bool IsInCombat() const { return CombatStateRef == CombatState::Active; }
    bool IsMeleeOnly() const {
        return WeaponTypeRef == WeaponType::Melee && EnableBothWeaponTypes == YesOrNo::No;
    }
    /// The match runs, or the unit needs none.
    bool MayAct() const;

    // ---- Ways

    void EnableGoingToTheBaseDelayed(float seconds);
    /// On every peer.
    void SetNewDestination(Vector3 dest);

    // ---- Attacks

    /// Its attack clip calls this at the moment of the blow or shot.
    void TalvecAttackEvent();
    /// Its projectiles tell it how they did. After five misses it leaves its target alone for a while.
    void ProjectileHasCollided(bool collideWithActor);

    // ---- Being hit

    /// For every peer, by the units' own rules of friendly fire.
    void TakeDamage(int DamageAmount, DamageType damageType, float ImpactForce, Ref<SceneObject> Instigator,
                    Ref<SceneObject> Causer) override;
    void TakePointDamage(int DamageAmount, DamageType damageType, Vector3 DamageDirection, const Hit& hit,
                         float ImpactForce, Ref<SceneObject> Instigator, Ref<SceneObject> Causer) override;
    /// For what gets rid of a unit that is stuck or lost. It counts for this player, and among rivals for who
    /// has hurt it last.
    void Perish(DamageType damageType, float impactForce);
    void ActorDeath() override;
    /// The collector alone: players may hit their own units, by all that flies.
    bool IsSparedBy(int team) const override;

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnTeamSwitched() override;
    void OnTeamRestored(int formerTeam) override;
    void TellNewcomer(int player) override;

private:
    void FindParts();
    void TakeSide(RelationType towardPlayers);
    void JoinMatch();
    /// Who prepares can place their units, which don't fight yet.
    void ObeyBeforeStart();
    void AwaitNextEnemy();
    Vector3 WayToTarget();
    void EnableGoToTheBase() { goToTheBase = true; }
    void SetNewDestinationNetworked(Vector3 dest);
    void EndIfSpent();
    /// A fatal hit has ended the sender's copy, and so ends all, whatever they have left.
    void TakeNetworkAIDamage(int DamageAmount, bool canHaveBonus, int AttackerID, int RagdollForce,
                             bool isFatal, int causerId);

    Ref<ZelvorActor> CurrentTargetActor;
    /// The target that actor and outline were found for.
    Ref<SceneObject> knownTarget;
    Outline targetOutline;
    double targetChanged = 0;
    // Of an alien that is mind-controlled.
    int originalFaction = 0;
    std::vector<int> originalRelations;
};

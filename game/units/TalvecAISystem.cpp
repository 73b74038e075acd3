/*
 * Runs a unit from its creation to its death and keeps the state that its components share.
 * `OnCreated` notes the starting values, finds the components, readies the body and joins the
 * match, in that order, as each step needs the ones before. `OnFrame` then lets the components
 * look, attack, roam, behave and drive, unless the unit is dead, possessed or waiting for the
 * match. Changes of target pass through `SetTarget`, which keeps what is derived from the target
 * in step.
 */
#include "game/units/TalvecAISystem.h"

#include "engine/animation/Animator.h"
#include "engine/paths/Agent.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/actors/orders/AIInitializer.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAIInitializer.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitDefence.h"
#include "game/units/UnitMovement.h"
#include "game/units/UnitReactions.h"
#include "game/units/UnitRunAttacks.h"
#include "game/units/UnitSupport.h"
#include "game/units/aliens/BattlefrontCommander.h"

void TalvecAISystem::Describe(ClassOf<TalvecAISystem>& it) {
    it.Inherits<ZelvorActor>();
    it.Inherits<UnitTuning>();
    it.Field("goToTheBase", &TalvecAISystem::goToTheBase);
    it.Field("defaultTargetTransform", &TalvecAISystem::defaultTargetTransform);
    it.Event("OnAttackEvent", &TalvecAISystem::OnAttackEvent);
    it.Event("OnDoDamageEvent", &TalvecAISystem::OnDoDamageEvent);
    it.Method("TalvecAttackEvent", &TalvecAISystem::TalvecAttackEvent);
    it.Remote("SetNewDestinationNetworked", &TalvecAISystem::SetNewDestinationNetworked, From::Owner);
    // Damage is dealt on the peer of the shooter's owner, who need not own this unit, so the owner
    // can't be the only sender.
    it.Remote("TakeNetworkAIDamage", &TalvecAISystem::TakeNetworkAIDamage, From::Anyone);
}

void TalvecAISystem::OnCreated() {
    // `SetTarget` of other units reads this to tell a unit from other actors.
    talvecRef = *this;
    actorName = AIName;
    ZelvorActor::OnCreated();

    // Orders and fights change the current values later, so the ones to return to are noted now.
    StartingBehaviorRef = BehaviorRef;
    StartingConfidenceRef = ConfidenceRef;
    StartingMovementState = CurrentMovementState;
    StartingDetectionRadius = DetectionRadius;
    StartingChaseDistance = MaxChaseDistance;
    fieldOfViewAngleRef = fieldOfViewAngle;
    // Until it is sent somewhere, its destination is where it stands, not the origin of the level.
    SingleDestination = StartingDestination = defaultTargetPosition = transform.Position();
    // Whatever the template says, only the alien side starts with this on.
    goToTheBase = goToTheBase && teamId == AlienTeam;
    ExplodeIfNotMoving = actorType == ActorType::Alien;

    FindParts();
    TalvecInitializerComponent->Initialize(*this);
    JoinMatch();
}

void TalvecAISystem::ActorDeath() {
    // Comes first, as `OnFrame` and `ProjectileHasCollided` check it and leave a dead unit alone.
    IsDead = true;
    attacks->Cancel();
    SetTarget(nullptr);
    CombatStateRef = CombatState::NotActive;
    TalvecInitializerComponent->InitializeAIDeath(*this);
    // Each peer runs this for its own copy; only the owner's reports, so one death isn't reported
    // several times.
    if (actorType == ActorType::Alien && IsMine() && BattlefrontCommander::instance)
        BattlefrontCommander::instance->AlienDied(*this);
    ZelvorActor::ActorDeath();
}

void TalvecAISystem::TellNewcomer(int player) {
    ZelvorActor::TellNewcomer(player);
    NewcomerArrived.Raise(player);
}

void TalvecAISystem::FindParts() {
    TalvecEventsManagerComponent = object.Get<TalvecAIEventsManager>();
    TalvecBehaviorsComponent = object.Get<TalvecAIBehaviors>();
    TalvecDetectionComponent = object.Get<TalvecAIDetection>();
    TalvecInitializerComponent = object.Get<TalvecAIInitializer>();
    movement = object.Get<UnitMovement>();
    attacks = object.Get<UnitAttacks>();
    reactions = object.Get<UnitReactions>();
    defence = object.Get<UnitDefence>();
    runAttacks = object.Get<UnitRunAttacks>();
    support = object.Get<UnitSupport>();
    AIAnimator = object.Get<Animator>();
    m_NavMeshAgent = object.Get<Agent>();
    // With a single source, first and last are the same, and both references share it. With none,
    // both stay empty.
    if (const std::vector<Ref<SoundSource>> sources = object.GetAll<SoundSource>(); !sources.empty()) {
        m_AudioSource = sources.front();
        m_SecondaryAudioSource = sources.back();
    }
    if (CanFlyRef == CanFly::Yes)
        flyingRoot = object.FindChild("Root");
    // Points that the template leaves open fall back to the flyer's body or the unit itself, so
    // that others, such as `TargetHeight`, can use them unchecked. `flyingRoot` has to be found
    // before this.
    for (Ref<SceneObject>* point :
         {&HitPointTransform, &HeadTransform, &HitEffectTransform, &RangedAttackTransform})
        if (!*point)
            *point = flyingRoot ? flyingRoot : Ref<SceneObject>(object);
}

void TalvecAISystem::JoinMatch() {
    // It may stand after this one, and the kind is needed now.
    if (const Ref<AIInitializer> kind = object.Get<AIInitializer>())
        kind->Apply();

    if (teamId == AlienTeam)
        SetEnemySkin();
    // Whether to notify depends on this player's team, which can't be told without an avatar, so
    // the unit then tries again after 4 seconds.
    const bool isPlayerThere = bool(ZelvorCharacter::Local());
    if (isPlayerThere)
        SetNotifyAttack();
    else
        Delay(4, &TalvecAISystem::SetNotifyAttack);

    const Ref<AppSettings> settings = AppSettings::instance;
    if (!settings)
        return;
    // `try_emplace` leaves a value alone that the unit already has for gates.
    if (ModeNow().areGatesSpared)
        targetValues.try_emplace(ActorNameId::WarpGate, -1);
    if (settings->IsPlayingInVersusMode())
        Delay(isPlayerThere ? 0.3f : 2, &TalvecAISystem::SetEnemySkinPvP);
    if (actorType == ActorType::Alien && settings->gameState == GameState::GameInProgress)
        ReportSeenEnemy(actorNameId);
}

bool TalvecAISystem::MayAct() const {
    return activeBeforeStart ||
           (AppSettings::instance && AppSettings::instance->gameState == GameState::GameInProgress);
}

void TalvecAISystem::OnFrame() {
    if (IsDead || isPosessed)
        return;
    if (!MayAct())
        return ObeyBeforeStart();
    movement->CheckStanding();
    // Asked a second time because `CheckStanding` may have ended the unit, and a dead one must
    // neither look, attack nor move.
    if (IsDead)
        return;
    // Looking comes before attacking and behaving, so that these work with the target of this
    // frame. `Drive` closes the frame, after `Roam` and `Behave`.
    TalvecDetectionComponent->LookAroundInTime();
    attacks->GoOn();
    AwaitNextEnemy();
    movement->Roam();
    TalvecBehaviorsComponent->Behave();
    movement->Drive();
}

void TalvecAISystem::ObeyBeforeStart() {
    // The collector has a way of its own, and waits with that.
    if (teamId == AlienTeam || ownerBotId >= 0 || !object.Get<ControllableActor>() ||
        object.Get<CollectorAI>())
        return;
    movement->Roam();
    movement->Drive();
}

void TalvecAISystem::AwaitNextEnemy() {
    if (!DeathDelayActive)
        return;
    // Neither timer nor flag is reset here: with a delay of 2, `DefaultState` is called in the
    // first frame past 2 seconds and in each one after it while the flag stands.
    DeathDelayTimer += FrameTime();
    if (DeathDelayTimer > DeathDelay)
        TalvecBehaviorsComponent->DefaultState();
}

// ---- Targets

void TalvecAISystem::SetTarget(Ref<SceneObject> target) {
    // Naming the same target again changes nothing, so its age and a player's order survive. Null
    // always passes, and so clears both even if there was no target.
    if (target && target == CurrentTarget)
        return;
    CurrentTarget = target;
    targetChanged = Game::Current()->clock.Now();
    hasOrderedTarget = TargetObstructed = false;

    // Needs the new `CurrentTarget`, which is therefore set above. Without a target,
    // `TargetTalvec` becomes null while `TargetTypeRef` keeps its last value, so the type means
    // something only beside a target.
    const Ref<ZelvorActor> actor = GetCurrentTargetActor();
    TargetTalvec = actor ? actor->talvecRef : nullptr;
    if (TargetTalvec)
        TargetTypeRef = TargetType::AI;
    else if (target)
        TargetTypeRef =
            actor && actor->actorType == ActorType::Player ? TargetType::Player : TargetType::NonAITarget;
}

void TalvecAISystem::ClearTarget() {
    CurrentFollowTarget = nullptr;
    SetTarget(nullptr);
}

Ref<ZelvorActor> TalvecAISystem::GetCurrentTargetActor() {
    if (!CurrentTarget)
        return nullptr;
    // Searching the parents and taking the outline is done once for each new target, not at each
    // call. `knownTarget` survives a null target, so taking the same one again costs nothing.
    if (knownTarget != CurrentTarget) {
        knownTarget = CurrentTarget;
        CurrentTargetActor = CurrentTarget->GetAbove<ZelvorActor>();
        targetOutline = Outline(*CurrentTarget);
    }
    return CurrentTargetActor;
}

const Outline& TalvecAISystem::TargetOutline() {
    // Called only to bring the outline up to date. Without a target the last one found is
    // returned, so check `CurrentTarget` first.
    GetCurrentTargetActor();
    return targetOutline;
}

float TalvecAISystem::TargetAge() const {
    return static_cast<float>(Game::Current()->clock.Now() - targetChanged);
}

Vector3 TalvecAISystem::GetPreferredTargetPoint() {
    if (flyingRoot)
        return flyingRoot->transform.Position() + Vector3::Up * 0.5f;
    return (preferredTargetPoint ? preferredTargetPoint->transform : transform).Position();
}

// Needs a target. A melee unit goes by the nearest point of a building, not its middle: from (0,
// 0, 0), with the wall nearest at (0, 0, 1) and the middle at (6, 0, 5), the way is (0, 0, 1).
// Closer than 0.1 the wall gives no sure direction, and the middle serves instead.
Vector3 TalvecAISystem::WayToTarget() {
    const Vector3 here = transform.Position();
    const Vector3 toMiddle = (CurrentTarget->transform.Position() - here).Flat();
    if (WeaponTypeRef != WeaponType::Melee || TargetTypeRef != TargetType::NonAITarget)
        return toMiddle;
    const Vector3 toWall = (TargetOutline().NearestTo(here) - here).Flat();
    return toWall.Length() > 0.1f ? toWall : toMiddle;
}

float TalvecAISystem::TargetAngle() {
    return CurrentTarget ? Angle(transform.Forward().Flat(), WayToTarget()) : 0;
}

float TalvecAISystem::TargetHeight() {
    // Measured to the nearest point of the outline: with the hit point at a height of 1 and that
    // point at 3 the result is 2, and level with it 0.
    const Vector3 own = HitPointTransform->transform.Position();
    return CurrentTarget ? std::abs(TargetOutline().NearestTo(own).y - own.y) : 0;
}

void TalvecAISystem::RotateAIStationary() {
    if (!IsInCombat() || !CurrentTarget || ConfidenceRef == ConfidenceType::Coward)
        return;
    const Vector3 way = WayToTarget();
    // Smaller angles than `AngleToTurn` are left, so the unit doesn't keep twitching. The turn is
    // limited by the frame: an `angularSpeed` of 120 allows 2.4 in 0.02 seconds.
    if (rotationEnabled && Angle(transform.Forward().Flat(), way) >= AngleToTurn)
        transform.SetRotation(TurnToward(transform.Rotation(), Quaternion::Look(way),
                                         m_NavMeshAgent->angularSpeed * FrameTime()));
}

// ---- Ways and attacks

void TalvecAISystem::EnableGoingToTheBaseDelayed(float seconds) {
    Delay(seconds, &TalvecAISystem::EnableGoToTheBase);
}

void TalvecAISystem::SetNewDestination(Vector3 dest) {
    Call(To::All, &TalvecAISystem::SetNewDestinationNetworked, dest);
}

void TalvecAISystem::SetNewDestinationNetworked(Vector3 dest) {
    // The place may come from another peer; one that isn't plausible is dropped, and the agent
    // keeps its present way.
    if (IsPlausible(dest))
        m_NavMeshAgent->SetDestination(dest);
}

void TalvecAISystem::TalvecAttackEvent() {
    attacks->Deliver();
}

void TalvecAISystem::ProjectileHasCollided(bool collideWithActor) {
    constexpr int MostMisses = 5;
    constexpr float SecondsLeftAlone = 10;
    // Only misses in a row count: four and then a hit start again at 0, while the fifth goes on
    // below.
    failedHits = collideWithActor ? 0 : failedHits + 1;
    if (failedHits < MostMisses || IsDead)
        return;
    // Reset even if the target was ordered and is kept, so the next five misses are counted
    // afresh.
    failedHits = 0;
    // `GiveUpTarget` gets a count, not seconds: with a `DetectionFrequency` of 0.5, 10 seconds
    // become 20. The frequency must not be 0.
    if (CurrentTarget && !hasOrderedTarget)
        TalvecBehaviorsComponent->GiveUpTarget(static_cast<int>(SecondsLeftAlone / DetectionFrequency));
}

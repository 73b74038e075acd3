#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// What a unit shoots or spits.
struct TalvecAIAbility {
    int damage = 10;
    /// A template with a `TalvecAIProjectile`. Without one the unit lobs an `ExplosiveProjectile`, which has
    /// its own damage.
    Ref<SceneObject> projectile;
    /// Shown at the muzzle; may be none.
    Ref<SceneObject> castEffect;

    static void Describe(ClassOf<TalvecAIAbility>& it);
};

/// What tells one kind of unit from another: all that its template sets. A part of `TalvecAISystem`.
/// Distances are metres, angles degrees, and whatever says "attack speed" is seconds between attacks.
class UnitTuning {
public:
    static void Describe(ClassOf<UnitTuning>& it);

    // Templates write these words, not true and false.
    enum class YesOrNo { No, Yes };
    enum class EnableDisable { Enabled, Disabled };

    std::string AIName;
    /// It acts before the match has begun, and outside of matches.
    bool activeBeforeStart = false;
    /// The hologram of the main menu.
    bool isAssistant = false;

    // ---- Temper

    enum class CurrentBehavior { Passive, Cautious, Companion, Aggressive, Pet };
    enum class ConfidenceType { Coward, Brave, Foolhardy };
    enum class CombatType { Offensive, Defensive };
    enum class RelationType { Enemy, Neutral, Friendly };

    struct PlayerFactionClass {
        RelationType RelationTypeRef = RelationType::Friendly;

        static void Describe(ClassOf<PlayerFactionClass>& it);
    };

    CurrentBehavior BehaviorRef = CurrentBehavior::Aggressive;
    ConfidenceType ConfidenceRef = ConfidenceType::Foolhardy;
    /// A defensive companion leaves those alone who don't fight.
    CombatType CombatTypeRef = CombatType::Offensive;
    /// The first entry is what it thinks of players.
    std::vector<PlayerFactionClass> PlayerFaction{{}};
    int CurrentFaction = 0;
    /// Factions, and for each the `RelationType` to it. Only those who detect by sight heed them.
    std::vector<int> AIFactionsList{0, 1, 2}, FactionRelations{0, 0, 2};
    /// How long a cautious unit bears an enemy before it attacks.
    float CautiousSeconds = 5;
    int HealthPercentageToFlee = 0;

    // ---- Moving

    enum class WanderType { Dynamic, Waypoints, Stationary, Destination };
    enum class WaypointType { Loop, Reverse, Random };
    enum class MovementState { Walk, Run };
    enum class CanFly { No, Yes };

    WanderType WanderTypeRef = WanderType::Stationary;
    WaypointType WaypointTypeRef = WaypointType::Loop;
    std::vector<Vector3> WaypointsList;
    MovementState CurrentMovementState = MovementState::Walk;
    float WalkSpeed = 1.5f, RunSpeed = 4;
    float StoppingDistance = 1.5f, FollowingStoppingDistance = 3;
    int WanderRadius = 10;
    /// Seconds at each point that it wanders to.
    int MinimumWaitTime = 3, MaximumWaitTime = 6;
    /// While it stands, it turns to its target until that is within this angle.
    float AngleToTurn = 10;
    YesOrNo UseAIAvoidance = YesOrNo::Yes;

    /// A flyer's agent stays on the ground; its child "Root" is what flies.
    CanFly CanFlyRef = CanFly::No;
    float PreferredFlightHeight = 5, PreferredAttackHeight = 2, MaxFlightHeight = 12;

    // ---- Finding targets

    enum class DetectionType { Trigger, LineOfSight };
    enum class PickTargetMethod { Closest, FirstDetected, Random };
    enum class TargetObstructedAction { StayStationary, MoveCloserImmediately, MoveCloserAfterSetSeconds };

    DetectionType DetectionTypeRef = DetectionType::Trigger;
    PickTargetMethod PickTargetMethodRef = PickTargetMethod::Closest;
    /// Seconds between two looks around.
    float DetectionFrequency = 1;
    int DetectionRadius = 25, MaxChaseDistance = 45, fieldOfViewAngle = 270;
    /// What these become when it is hit.
    int ExpandedDetectionRadius = 50, ExpandedChaseDistance = 120, ExpandedFieldOfViewAngle = 360;
    /// Beyond the small radius it notices only what is in its field of view.
    bool triggerLineOfSight = false;
    float triggerMinDetectionRadius = 6;
    /// It also attacks what has no mind: structures and vehicles.
    YesOrNo UseNonAITagRef = YesOrNo::Yes;
    /// Seconds that it waits for another enemy before it goes back to what it did.
    int DeathDelayMin = 1, DeathDelayMax = 2;

    TargetObstructedAction TargetObstructedActionRef = TargetObstructedAction::MoveCloserImmediately;
    float ObstructionDetectionUpdateSeconds = 0.5f;
    /// How long it bears a target that it can't hit.
    float ObstructionSeconds = 3;
    /// The names of the layers that shots pass.
    std::vector<std::string> ObstructionDetectionLayerMask{"Ignore Raycast"};

    // ---- Attacking

    enum class WeaponType { Melee, Ranged, Both };
    enum class OffensiveAbilityPickTypeEnum { Odds, Order, Random };

    struct MeleeAttackClass {
        /// Which of its attack clips, from 0.
        int AttackAnimaition = 0;
        int MinDamage = 5, MaxDamage = 5;
        int AttackOdds = 100;

        static void Describe(ClassOf<MeleeAttackClass>& it);
    };
    struct OffensiveAbilityClass {
        TalvecAIAbility OffensiveAbility;
        int AbilityAnimaition = 0;
        int AbilityOdds = 100;

        static void Describe(ClassOf<OffensiveAbilityClass>& it);
    };

    WeaponType WeaponTypeRef = WeaponType::Melee;
    /// It strikes within the distance and shoots beyond it.
    YesOrNo EnableBothWeaponTypes = YesOrNo::No;
    float SwitchWeaponTypesDistance = 8, SwitchWeaponTypesCooldown = 3;
    /// How near it goes. A blow's reach counts from its own middle to the outline of the target.
    float AttackDistance = 2;
    float RangedAttackDistance = 25;
    float AttackHeight = 3;
    float MaxDamageAngle = 60, MaxFiringAngle = 25;
    int MinimumAttackSpeed = 1, MaximumAttackSpeed = 1;
    /// Seconds that one attack takes, in which it stands.
    float AttackLength = 0.8f;
    EnableDisable AttackOnArrival = EnableDisable::Enabled;
    /// All copies attack at the same moment, at the master's word.
    YesOrNo masterSyncAttack = YesOrNo::No;
    /// A mounted weapon listens to `OnAttackEvent` and does the shooting.
    bool customWeapon = false;
    bool HasAim = false;

    std::vector<MeleeAttackClass> MeleeAttacks{{}};
    YesOrNo RandomizeDamageRef = YesOrNo::No, UseCriticalHits = YesOrNo::No;
    int CritChance = 10;
    float CritMultiplier = 2;
    int SentRagdollForceAmount = 100;

    std::vector<OffensiveAbilityClass> OffensiveAbilities;
    OffensiveAbilityPickTypeEnum OffensiveAbilityPickType = OffensiveAbilityPickTypeEnum::Odds;

    // ---- Being hit

    enum class AggroAction { LastAttacker, RandomAttacker, ClosestAttacker };
    enum class RefillHealth { Disable, Instantly, OverTime };
    enum class DeathType { Animation, Ragdoll };

    /// After so many hits by others than its target it picks another.
    YesOrNo UseAggro = YesOrNo::Yes;
    int TotalAggroHits = 3;
    AggroAction AggroActionRef = AggroAction::LastAttacker;
    YesOrNo UseRage = YesOrNo::No;
    int MaxRageHits = 10;
    /// When a fight is over.
    RefillHealth RefillHealthType = RefillHealth::Disable;
    int HealthRefilledPerSecond = 5;
    /// Killing it from afar is worth more.
    bool allowsBonusHits = true;
    /// The second needs a `Ragdoll` on its object.
    DeathType DeathTypeRef = DeathType::Animation;
    int TotalDeathAnimations = 1;

    // ---- Points of its body. The unit's own object stands in for those that are not set.

    /// Where shots aim, and heights are measured.
    Ref<SceneObject> HitPointTransform;
    Ref<SceneObject> HeadTransform, HitEffectTransform;
    /// The muzzle.
    Ref<SceneObject> RangedAttackTransform;
    /// The bone of its model where the flash of a shot is seen. The shot itself leaves from the muzzle above.
    std::string muzzleBone;
    /// Every other shot leaves from the same place on its other side.
    bool hasTwinGuns = false;
    /// May stay none.
    Ref<SceneObject> preferredTargetPoint;

    std::vector<Sound> FootStepSounds;
    float WalkFootstepVolume = 0.3f;
};

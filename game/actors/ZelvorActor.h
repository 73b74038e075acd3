#pragma once

#include <map>
#include <string>

#include "engine/network/NetworkView.h"
#include "game/actors/ITakeDamage.h"

class TalvecAISystem;
class ZelvorCharacter;

/// Anything in a match that has a side, an owner and health. Its object has a network view.
///
/// The attacker's peer calls `TakeDamage`, which applies the rules and tells everybody. Every peer then
/// subtracts from its own copy, and where the copies end up differing, the owner's holds. Looks, sounds and
/// scores listen to the four events.
class ZelvorActor : public Component, public ITakeDamage {
public:
    static void Describe(ClassOf<ZelvorActor>& it);

    /// A `Bot` is a unit of some side; the body of a bot player is a `Player`.
    enum class ActorType { Player, Bot, Structure, Explosive, Reward, Vehicle, Alien, EnergyShield };
    enum class ActorSize { Big, Medium, Small };
    enum class KilledBonus { noBonus, longShot, headShot };
    // clang-format off
    enum class ActorNameId {
        NA, Player, Bug, Artho, ArthoBoss, BugBomb, Scorpio, SmallScorpio, Dragon, Insect, Larva, Spawner,
        Robot, Drone, Tank, Mech, Collector, Extractor, Turret, SAM, Bunker, Tower, Wall, Mine, ExplosiveBarre,
        Armory, WarpGate, AlienSentinel, Ingenalvus, WallEnergyShield, Arack, Reaver, BugBombL2, BugL2,
        AlienSpawnerShield
    };
    // clang-format on
    /// How much a unit wants each kind of target. In content: `{ "Insect": -1, "Turret": 2 }`.
    using TargetValuesDictionary = std::map<ActorNameId, float>;

    // The players' teams are 0 and 1.
    static constexpr int NoTeam = -1;
    static constexpr int AlienTeam = 5;
    /// Attacks on this one are never announced.
    static constexpr int QuietTeam = 10;

    // ---- Set by the template or the creator

    ActorType actorType = ActorType::Player;
    ActorSize actorSize = ActorSize::Medium;
    /// Also the key of its title.
    std::string actorName;
    ActorNameId actorNameId = ActorNameId::NA;
    TargetValuesDictionary targetValues;
    float actorSupply = 0;
    int teamId = 0;
    /// The view of the bot player whose unit or structure it is; -1 when it is no bot's.
    int ownerBotId = -1;
    int killPoints = 100;
    /// Full health.
    int StartingHealth = 100;
    /// Attacks on it are announced, although it is neither a structure nor a unit of the players.
    bool notifyAttack = false;
    /// Its owner takes it away a moment after its death.
    bool despawnOnDeath = false;
    bool isIndestructible = false;
    /// A mark for players, such as a beacon, or a gun that waits for one: no unit, turret or alien heeds it.
    bool isLandmark = false;

    // ---- Known from its creation on

    Ref<NetworkView> photonView;
    /// Of its view.
    int id = 0;
    /// The number of the player who made what an upgrade has turned into this; 0 for all else, and where
    /// that was done by another peer.
    int firstMaker = 0;
    /// The number of the player who owns it now, or 0 for the room.
    int ownerId = 0;
    /// A unit enters itself here; none on all others.
    Ref<TalvecAISystem> talvecRef;

    // ---- How it is

    /// May sink below 0.
    int CurrentHealth = 0;
    bool IsDead = false;
    /// The game time of its last death.
    double diedAt = 0;
    /// The master has told that a Corruptor has turned it to the aliens.
    bool isCorrupted = false;
    /// Sentinels don't see it.
    bool isInvisible = false;
    /// Nothing hurts it meanwhile.
    bool isInVehicle = false;
    int actorKills = 0;
    /// The view of who is credited with its death. Units keep a player's number here instead.
    int KilledById = 0;
    KilledBonus killedBonus = KilledBonus::noBonus;
    Ref<SceneObject> LastHitBy;
    /// Where the attacker stood, and where the hit landed.
    Vector3 LastHitByPosition, LastHitPosition;

    // On every peer.
    Event<> DamageEvent, DeathEvent, RespawnEvent, RestoreHealthEvent;
    /// It has changed sides, or a newcomer has learned of its side.
    Event<> TeamChanged;
    /// It is stunned from now on, or no longer.
    Event<bool> Stunned;
    /// What is seen of it now lies there for itself.
    Event<> RemainsLeft;

    /// That of the view with this id; none when there is no such view or it is no actor's.
    static Ref<ZelvorActor> Find(int viewId);
    /// The actor on this object or the nearest one above it; none for none.
    static Ref<ZelvorActor> Of(Ref<SceneObject> part);

    /// What attackers aim at.
    virtual Vector3 GetPreferredTargetPoint();
    /// The player or bot player whose it is; none for what only the room has.
    Ref<ZelvorCharacter> GetZelvorCharacterOwner();
    /// From 0 to 1.
    float HealthShare() const;
    /// On the team of this player's character; false while there is none.
    bool IsOnLocalTeam() const;
    /// No blow of that side counts, by the rules of friendly fire.
    virtual bool IsSparedBy(int team) const;

    // ---- For all peers, from whichever one decides it

    Ref<ZelvorActor> GetDamagedActor() override { return *this; }
    void TakeDamage(int damageAmount, DamageType damageType, float impactForce, Ref<SceneObject> instigator,
                    Ref<SceneObject> causer) override;
    void TakePointDamage(int damageAmount, DamageType damageType, Vector3 damageDirection, const Hit& hit,
                         float impactForce, Ref<SceneObject> instigator, Ref<SceneObject> causer) override;
    /// Adds health, up to full. It wakes nobody from the dead.
    virtual void RestoreHealthToActor(int value);
    /// Alive, and with full health.
    virtual void ActorRespawn();
    /// Only its owner's call counts.
    void ChangeTeams(int team);
    /// The same on this peer alone, by a word that has been checked.
    void SwitchHere(int team);
    /// For ten seconds, in which an `IceParalyzer` holds it still. Only its owner's call counts.
    void AddStunStateNetworked();
    /// As its owner: all take over this copy's health, full health, death and team. Call it after changing
    /// them by hand.
    void ShareState();

    // ---- On this peer alone

    /// Marks it dead and raises `DeathEvent`. Who subtracts health calls it, once.
    virtual void ActorDeath();
    /// Has the owner's health follow once things are calm. For calls that change health on all peers.
    void SettleHealthSoon();
    /// Warns this player, if the actor is of a kind that is watched over.
    void NotifyAttack();
    /// A player nearby hears that it is new, or better than it was.
    void SoundArrival() const;
    /// Undoes `ChangeTeams`; nothing happens to one that is on its own side.
    void RestoreTeams();
    bool HasSwitchedTeam() const { return hasSwitchedTeam; }
    /// Its own side, while it has switched.
    int originalTeamId = 0;

protected:
    void OnCreated() override;

    // For the mind of a unit. The first finds the new `teamId`; the second is told the one that it leaves.
    virtual void OnTeamSwitched() {}
    virtual void OnTeamRestored(int /*formerTeam*/) {}
    /// Runs on the owner's peer when a player has come into the scene. Add what else that one has to know.
    virtual void TellNewcomer(int player);
    /// A last word on a hit that the rules allow. The attacker may be none.
    virtual bool AcceptsHitFrom(Ref<ZelvorActor> /*attacker*/) { return true; }
    /// After `ActorDeath`, with the blow that caused it.
    virtual void OnFatalBlow(float /*impactForce*/, Vector3 /*point*/, Vector3 /*direction*/) {}
    /// What the announcer says about an attack on it; empty for nothing.
    virtual std::string AttackVoice();
    /// The owner's peer takes the corpse away.
    virtual void Despawn();

    // What the calls above do on every peer.
    virtual void TakeNetworkDamage(int damageAmount, DamageType damageType, float impactForce,
                                   int instigatorId, int causerId);
    virtual void TakeNetworkPointDamage(int damageAmount, DamageType damageType, Vector3 damageDirection,
                                        Vector3 hitPoint, Vector3 hitNormal, float impactForce,
                                        int instigatorId, int causerId);
    virtual void RestoreHealthToActorNetwork(int value);
    virtual void ActorNetworkRespawn();

private:
    friend class LivingActors;

    bool MayBeHit(Ref<ZelvorActor> attacker, bool isOwnDoing);
    /// The view of who is credited with what this one kills.
    int CreditedId();
    void Suffer(int damageAmount, int instigatorId, float impactForce, Vector3 direction);
    void DespawnIfMine();
    /// Its state is this peer's to tell: the owner's, or the master's where anybody may become that.
    bool SpeaksHere() const;
    void FollowOwner();
    void SendSide(const Receivers& to);
    void SendState(const Receivers& to, bool isSettling);
    void SettleHealth();

    void ChangeActorTeamNetworked(int team);
    void AddStuntState();
    void SetActorStun(float seconds);
    void SetActorState(int health, int fullHealth, bool isDead, int killedBy, bool isSettling);
    void SetActorSide(int team, int ownTeam, bool hasSwitched, int turnedBy, float secondsLeft, int botId,
                      int kills);

    Ref<ZelvorCharacter> characterOwner;
    bool hasSwitchedTeam = false;
    /// Game time of the last call that changed its health.
    double healthChangedAt = -1;
    bool isSettlingHealth = false;
};

template <>
struct TypeFor<ZelvorActor::TargetValuesDictionary> : Type {
    std::string Name() const override;
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override;
};

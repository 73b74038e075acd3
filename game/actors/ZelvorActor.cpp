/*
 * Keeps health, death and side of an actor alike on all peers. A hit is judged on the attacker's
 * peer, sent to everybody, checked again by each receiver and subtracted there from its own copy.
 * Since the copies can drift apart, each change of health starts a calm period, after which the
 * peer that speaks for the actor sends its numbers and the others take them over. Deaths are sent
 * at once. Sides travel the same way, with the team that the actor returns to remembered beside
 * the current one.
 */
#include "game/actors/ZelvorActor.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/physics/Physics.h"
#include "game/actors/AskLessons.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/MayCaller.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/effects/AllySwitcher.h"
#include "game/actors/effects/StuntStateManager.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/weapons/effects/IceParalyzer.h"

namespace {

/// Far beyond what anything has, and small enough that sums of two don't overflow.
constexpr int MostHealth = 1'000'000'000;
/// Seconds without a change, after which all have heard of the same hits and the owner's health is sent.
constexpr float CalmAfter = 1;
/// How often a corpse looks whether it has become this player's, in seconds.
constexpr float CorpseWatch = 0.5f;

int SaneHealth(int health) {
    return std::clamp(health, -MostHealth, MostHealth);
}

bool IsVersusMatch() {
    return AppSettings::instance && AppSettings::instance->IsPlayingInVersusMode();
}

double MatchClock() {
    return Game::Current()->clock.Now();
}

/// On the vest, for whatever is this player's.
void FeelHit(const ZelvorActor& victim, DamageType kind, int instigatorId) {
    using enum KeltarsBhapticsPlayer::Effect;
    // Melee alone needs the attacker, whose size picks the effect. When its view is gone on this
    // peer, nothing is felt.
    const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn();
    if (!vest || !victim.IsMine())
        return;
    if (kind != DamageType::Melee)
        vest->PlayEffect(kind == DamageType::Fire        ? FireDamage
                         : kind == DamageType::Explosive ? ExplosiveDamage
                                                         : RangedDamage);
    else if (const Ref<ZelvorActor> attacker = ZelvorActor::Find(instigatorId))
        vest->PlayEffect(attacker->actorSize == ZelvorActor::ActorSize::Big ? BigMeleeDamage : MeleeDamage);
}

}  // namespace

void ZelvorActor::Describe(ClassOf<ZelvorActor>& it) {
    it.Field("actorType", &ZelvorActor::actorType);
    it.Field("actorSize", &ZelvorActor::actorSize);
    it.Field("actorName", &ZelvorActor::actorName);
    it.Field("actorNameId", &ZelvorActor::actorNameId);
    it.Field("targetValues", &ZelvorActor::targetValues);
    it.Field("actorSupply", &ZelvorActor::actorSupply);
    it.Field("teamId", &ZelvorActor::teamId);
    it.Field("killPoints", &ZelvorActor::killPoints);
    it.Field("StartingHealth", &ZelvorActor::StartingHealth);
    it.Field("notifyAttack", &ZelvorActor::notifyAttack);
    it.Field("despawnOnDeath", &ZelvorActor::despawnOnDeath);
    it.Field("isIndestructible", &ZelvorActor::isIndestructible);
    it.Field("isLandmark", &ZelvorActor::isLandmark);
    it.Event("DamageEvent", &ZelvorActor::DamageEvent);
    it.Event("DeathEvent", &ZelvorActor::DeathEvent);
    it.Event("RespawnEvent", &ZelvorActor::RespawnEvent);
    it.Event("RestoreHealthEvent", &ZelvorActor::RestoreHealthEvent);
    // Damage and healing come from whichever peer decides them, not from the owner, so anyone may
    // call these three. Their handlers therefore ask `MayCaller` before they change anything.
    it.Remote("TakeNetworkDamage", &ZelvorActor::TakeNetworkDamage, From::Anyone);
    it.Remote("TakeNetworkPointDamage", &ZelvorActor::TakeNetworkPointDamage, From::Anyone);
    it.Remote("RestoreHealthToActorNetwork", &ZelvorActor::RestoreHealthToActorNetwork, From::Anyone);
    it.Remote("ActorNetworkRespawn", &ZelvorActor::ActorNetworkRespawn, From::Owner);
    it.Remote("ChangeActorTeamNetworked", &ZelvorActor::ChangeActorTeamNetworked, From::Owner);
    it.Remote("AddStuntState", &ZelvorActor::AddStuntState, From::Owner);
    it.Remote("SetActorStun", &ZelvorActor::SetActorStun, From::Owner);
    it.Remote("SetActorState", &ZelvorActor::SetActorState, From::Owner);
    it.Remote("SetActorSide", &ZelvorActor::SetActorSide, From::Owner);
}

void ZelvorActor::OnCreated() {
    photonView = object.Get<NetworkView>();
    if (photonView) {
        // A scene's actors may be there before the room, and are known by these ids in it.
        id = photonView->id;
        // Without a shared view `ownerId` stays 0, which stands for the room.
        if (photonView->IsShared())
            ownerId = photonView->Owner();
        photonView->OwnerChanged.Add(*this, &ZelvorActor::FollowOwner);
    }
    // Has to come before `CurrentHealth` is filled, or the actor would start below full health.
    // With a bonus of 1.5, 75 becomes 112, as the fraction is cut off.
    if (IsVersusMatch() && (actorType == ActorType::Bot || actorType == ActorType::Structure))
        StartingHealth = static_cast<int>(AppSettings::instance->PvPUnitHpBonus * float(StartingHealth));
    CurrentHealth = StartingHealth;
    livingActors->Enter(*this);
}

// ---- Who it is

Ref<ZelvorActor> ZelvorActor::Find(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    return view ? view->object.Get<ZelvorActor>() : nullptr;
}

Ref<ZelvorActor> ZelvorActor::Of(Ref<SceneObject> part) {
    return part ? part->GetAbove<ZelvorActor>(Inactive::Include) : nullptr;
}

Vector3 ZelvorActor::GetPreferredTargetPoint() {
    return transform.Position();
}

Ref<ZelvorCharacter> ZelvorActor::GetZelvorCharacterOwner() {
    // A bot's unit is credited to the bot, not to the player whose peer owns the view. If the
    // bot's character can't be found, the search goes on with that player.
    if (const Ref<ZelvorCharacter> bot = ownerBotId >= 0 ? ZelvorCharacter::Find(ownerBotId) : nullptr)
        return bot;
    // The result is kept until `FollowOwner` clears it. A failed search leaves it empty, so the
    // next call tries again, for instance when the player's body appears later than the unit.
    if (!characterOwner)
        if (const RoomPlayer* owner = network->Room().FindPlayer(ownerId))
            characterOwner = ZelvorCharacter::Find(PlayerKeys::CViewId.Of(*owner).value_or(0));
    return characterOwner;
}

void ZelvorActor::FollowOwner() {
    // A body stays its player's, or anybody could hand over one that opens the receiver's microphone.
    if (const Ref<ZelvorCharacter> body = object.Get<ZelvorCharacter>(); body && !body->isBot)
        return;
    ownerId = photonView->Owner();
    characterOwner = nullptr;
}

// Overkill counts as empty: -20 of 100 gives 0, not -0.2. A full health of 0 or less gives 0 too,
// without a division.
float ZelvorActor::HealthShare() const {
    return StartingHealth > 0 ? Clamp01(float(CurrentHealth) / float(StartingHealth)) : 0;
}

bool ZelvorActor::IsOnLocalTeam() const {
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    return me && me->teamId == teamId;
}

// ---- On the attacker's peer

void ZelvorActor::TakeDamage(int damageAmount, DamageType damageType, float impactForce,
                             Ref<SceneObject> instigator, Ref<SceneObject> causer) {
    if (!instigator)
        return;
    const Ref<ZelvorActor> attacker = Of(instigator);
    // A vehicle that blows itself up is its own attacker and so on its own team. Without this
    // exception `IsSparedBy` would drop the hit; kill volumes are exempt for the same reason.
    const bool isOwnExplosion =
        damageType == DamageType::Explosive && actorType == ActorType::Vehicle && instigator.Get() == &object;
    if (!MayBeHit(attacker, isOwnExplosion || damageType == DamageType::KillVolume))
        return;
    LastHitBy = instigator;
    LastHitByPosition = instigator->transform.Position();
    // Two ids travel with the hit: who gets the credit and what dealt it. For a player's turret,
    // the first is the player's character and the second the turret, from which receivers take the
    // direction of the blow. 0 stands for none.
    const Ref<ZelvorActor> carrier = Of(causer) ? Of(causer) : attacker;
    Call(To::All, &ZelvorActor::TakeNetworkDamage, damageAmount, damageType, impactForce,
         attacker ? attacker->CreditedId() : 0, carrier ? carrier->id : 0);
}

void ZelvorActor::TakePointDamage(int damageAmount, DamageType damageType, Vector3 damageDirection,
                                  const Hit& hit, float impactForce, Ref<SceneObject> instigator,
                                  Ref<SceneObject>) {
    // An instigator that belongs to no actor can still do damage, but then `LastHitBy` keeps its
    // former value here. The causer is ignored, so the attacker's own id is sent in its place.
    const Ref<ZelvorActor> attacker = Of(instigator);
    if (!instigator || !MayBeHit(attacker, false))
        return;
    if (attacker) {
        LastHitBy = instigator;
        LastHitByPosition = instigator->transform.Position();
    }
    Call(To::All, &ZelvorActor::TakeNetworkPointDamage, damageAmount, damageType, damageDirection, hit.point,
         hit.normal, impactForce, attacker ? attacker->CreditedId() : 0, attacker ? attacker->id : 0);
}

// Being one's own doing only lifts the rule about teams. An indestructible actor, a versus match
// that isn't in progress and the last word of `AcceptsHitFrom` still stop the hit.
bool ZelvorActor::MayBeHit(Ref<ZelvorActor> attacker, bool isOwnDoing) {
    if (isIndestructible ||
        (IsVersusMatch() && AppSettings::instance->gameState != GameState::GameInProgress))
        return false;
    const bool isSpared = attacker && !isOwnDoing && IsSparedBy(attacker->teamId);
    return !isSpared && AcceptsHitFrom(attacker);
}

// Other teams are never spared, and energy shields stop even their own side. A turret hit by its
// own team is spared as long as friendly fire is off and hurt when it is on, whereas a collector
// is spared in both cases.
bool ZelvorActor::IsSparedBy(int team) const {
    if (team != teamId || actorType == ActorType::EnergyShield)
        return false;
    if (AppSettings::instance && AppSettings::instance->FriendlyFire)
        return actorNameId == ActorNameId::WarpGate || actorNameId == ActorNameId::Collector;
    return actorType != ActorType::Reward && actorType != ActorType::Explosive;
}

int ZelvorActor::CreditedId() {
    // Kills by a player's units and structures go to that player's character. Aliens, all other
    // types and units whose owner can't be found are credited themselves.
    if (teamId == AlienTeam || (actorType != ActorType::Bot && actorType != ActorType::Structure))
        return id;
    const Ref<ZelvorCharacter> owner = GetZelvorCharacterOwner();
    return owner ? owner->id : id;
}

void ZelvorActor::RestoreHealthToActor(int value) {
    Call(To::All, &ZelvorActor::RestoreHealthToActorNetwork, value);
}

void ZelvorActor::ActorRespawn() {
    Call(To::All, &ZelvorActor::ActorNetworkRespawn);
}

// ---- On every peer

void ZelvorActor::TakeNetworkDamage(int damageAmount, DamageType damageType, float impactForce,
                                    int instigatorId, int causerId) {
    const Ref<ZelvorActor> attacker = Find(instigatorId), carrier = Find(causerId);
    // The attacker's peer has applied its rules already, but each receiver decides anew by its own
    // copy. An amount below 0 would add health, so it is dropped along with 0.
    if (damageAmount <= 0 || isIndestructible || isInVehicle || !MayCaller::Strike(*this, attacker, carrier))
        return;
    FeelHit(*this, damageType, instigatorId);
    LastHitPosition = GetPreferredTargetPoint();
    // The blow pushes away from what dealt it, or from the attacker if that is unknown here. With
    // neither, the direction is zero.
    const Ref<ZelvorActor> source = carrier ? carrier : attacker;
    Suffer(damageAmount, instigatorId, impactForce,
           source ? transform.Position() - source->transform.Position() : Vector3());
}

void ZelvorActor::TakeNetworkPointDamage(int damageAmount, DamageType damageType, Vector3 damageDirection,
                                         Vector3 hitPoint, Vector3, float impactForce, int instigatorId,
                                         int causerId) {
    if (damageAmount <= 0 || isIndestructible || isInVehicle ||
        !MayCaller::Strike(*this, Find(instigatorId), Find(causerId)))
        return;
    FeelHit(*this, damageType, instigatorId);
    // Numbers from the network may be infinite or not numbers at all, and would spread into
    // whatever is computed from them. The point falls back to the aim point and the direction to
    // zero.
    LastHitPosition = hitPoint.IsFinite() ? hitPoint : GetPreferredTargetPoint();
    Suffer(damageAmount, instigatorId, impactForce, damageDirection.IsFinite() ? damageDirection : Vector3());
}

void ZelvorActor::Suffer(int damageAmount, int instigatorId, float impactForce, Vector3 direction) {
    // The damage is clamped before the subtraction and the result after it, so a row of huge hits
    // can't run past the range of an int. 30 health minus 50 leaves -20.
    CurrentHealth = SaneHealth(CurrentHealth - SaneHealth(damageAmount));
    // Any object with a view will do, actor or not. If this peer has no such view, the previous
    // attacker stays noted.
    if (const Ref<NetworkView> instigator = NetworkView::Find(instigatorId)) {
        LastHitBy = instigator->object;
        LastHitByPosition = instigator->transform.Position();
    }
    SettleHealthSoon();
    NotifyAttack();
    DamageEvent.Raise();
    // A corpse goes on losing health but doesn't die twice. Listeners to `DamageEvent` may have
    // removed the actor, hence the question whether it still exists.
    if (CurrentHealth > 0 || IsDead || !Exists())
        return;
    // Set before `ActorDeath`, so that listeners to `DeathEvent` already find who is credited.
    KilledById = instigatorId;
    ActorDeath();
    if (!Exists())
        return;
    OnFatalBlow(std::isfinite(impactForce) ? impactForce : 0, LastHitPosition, direction);
    // A death doesn't wait for calm. Peers whose copy is still above 0 learn of it here and run
    // `ActorDeath` through `SetActorState`.
    if (SpeaksHere())
        SendState(To::Others, false);
}

void ZelvorActor::NotifyAttack() {
    AskLessons::NoteDamage(*this);
    // Alien units are announced only if `notifyAttack` is set. In a versus match the actor must
    // also be on this player's team, or players would be warned of attacks on their enemies.
    const bool isWatchedOver = notifyAttack || actorType == ActorType::Structure ||
                               (actorType == ActorType::Bot && teamId != AlienTeam);
    if (!isWatchedOver || teamId == QuietTeam || !ZelvorCharacter::Local() ||
        (IsVersusMatch() && !IsOnLocalTeam()))
        return;
    if (const std::string voice = AttackVoice();
        !voice.empty() && SoundManager::instance && SoundManager::instance->MayWarnOf(voice))
        SoundManager::instance->PlayVoice(voice);
    // Reached even when no voice was played, be it because the actor has none or because the sound
    // manager declined.
    AskMatch::NoteAttack(*this);
}

void ZelvorActor::SoundArrival() const {
    constexpr float Earshot = 20;
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    if (me && SoundManager::instance && Distance(me->transform.Position(), transform.Position()) < Earshot)
        SoundManager::instance->PlayRespawn();
}

std::string ZelvorActor::AttackVoice() {
    return actorNameId == ActorNameId::Collector ? "MinerAttack" : "ForcesAttack";
}

// `IsDead` is set before anything is told, so listeners see a dead actor, and another hit from
// within them can't start a second death.
void ZelvorActor::ActorDeath() {
    IsDead = true;
    diedAt = MatchClock();
    // First, since the fall of a base ends the match, which pays for what was earned until then.
    AskMatch::NoteLoss(*this);
    DeathEvent.Raise();
    if (!despawnOnDeath || !Exists())
        return;
    const MatchTuning tuning = AppSettings::instance ? MatchTuning(*AppSettings::instance) : MatchTuning();
    const float wait = actorType == ActorType::Structure ? tuning.StructuresDefaultDespawnTime
                                                         : tuning.CharactersDefaultDespawnTime;
    // Every peer counts, since the owner may leave meanwhile.
    CancelDelays(&ZelvorActor::DespawnIfMine);
    // After the wait it looks again every half second until this peer owns the corpse or the actor
    // lives again. The count from an earlier death is cancelled first, or it could take this
    // corpse away too soon.
    Repeat(wait, CorpseWatch, &ZelvorActor::DespawnIfMine);
}

void ZelvorActor::DespawnIfMine() {
    // Dead but another's: keep watching, as it may still pass to this player. Alive again: stop
    // the watch and leave the actor alone. Dead and this player's: stop and remove it.
    if (IsDead && !IsMine())
        return;
    CancelDelays(&ZelvorActor::DespawnIfMine);
    if (IsDead)
        Despawn();
}

void ZelvorActor::Despawn() {
    network->Destroy(object);
}

void ZelvorActor::RestoreHealthToActorNetwork(int value) {
    if (value < 0 || !MayCaller::Help(*this))
        return;
    // 80 plus 50 of 100 gives 100. `IsDead` isn't touched, so a corpse may gain health and still
    // be one.
    CurrentHealth = std::min(CurrentHealth + SaneHealth(value), StartingHealth);
    SettleHealthSoon();
    RestoreHealthEvent.Raise();
}

void ZelvorActor::ActorNetworkRespawn() {
    IsDead = false;
    // Otherwise one that died in a vehicle would come back with nothing able to hurt it.
    isInVehicle = false;
    CurrentHealth = StartingHealth;
    SettleHealthSoon();
    RespawnEvent.Raise();
}

// ---- Sides

void ZelvorActor::ChangeTeams(int team) {
    if (SpeaksHere())
        Call(To::All, &ZelvorActor::ChangeActorTeamNetworked, team);
}

void ZelvorActor::ChangeActorTeamNetworked(int team) {
    // For one that the master has already declared corrupted, the sender needs no further leave to
    // choose the team.
    if (isCorrupted || MayCaller::Join(team))
        SwitchHere(team);
}

void ZelvorActor::SwitchHere(int team) {
    // Goes home first, so that `originalTeamId` is always its own side and not a stop on the way.
    // From 0 to 1 and then to 5, it notes 0; without this it would note 1 and return there.
    RestoreTeams();
    hasSwitchedTeam = true;
    originalTeamId = std::exchange(teamId, team);
    OnTeamSwitched();
    TeamChanged.Raise();
}

void ZelvorActor::RestoreTeams() {
    // The flag is cleared before the hooks run, so they find the actor at home and a nested call
    // does nothing. `OnTeamRestored` is given the team just left, while `teamId` is already its
    // own.
    if (!std::exchange(hasSwitchedTeam, false))
        return;
    isCorrupted = false;
    OnTeamRestored(std::exchange(teamId, originalTeamId));
    TeamChanged.Raise();
}

void ZelvorActor::AddStunStateNetworked() {
    if (SpeaksHere())
        Call(To::All, &ZelvorActor::AddStuntState);
}

void ZelvorActor::AddStuntState() {
    SetActorStun(StuntStateManager::StunSeconds);
}

void ZelvorActor::SetActorStun(float seconds) {
    // Phrased as a negation so that a value that is not a number, which fails both comparisons, is
    // refused as well.
    if (IsDead || !(seconds > 0 && seconds <= StuntStateManager::StunSeconds))
        return;
    const Ref<StuntStateManager> stun = object.Get<StuntStateManager>();
    // Hits at the same moment are one, however many a guest makes up.
    constexpr float Moment = 0.2f;
    // With 9.9 seconds left, a new stun of 10 is below 10.1 and ignored; with 9 left it starts
    // afresh. A shorter stun thus never cuts a longer one off.
    if (stun && seconds < stun->SecondsLeft() + Moment)
        return;
    (stun ? stun : object.Add<StuntStateManager>())->StartStunt(seconds);
    IceParalyzer::Freeze(*this, seconds);
}

// ---- The owner's word

bool ZelvorActor::SpeaksHere() const {
    // A view that is free for anybody to take has no owner to rely on, so the master speaks for
    // it. An actor without a view falls under `IsMine`.
    return photonView && photonView->isFree ? network->Room().IsMaster() : IsMine();
}

void ZelvorActor::ShareState() {
    if (!SpeaksHere())
        return;
    SendSide(To::Others);
    SendState(To::Others, false);
}

void ZelvorActor::TellNewcomer(int player) {
    SendSide(Receivers::Player(player));
    // Not marked as settling, so the newcomer takes it even if its own copy has just changed. The
    // stun follows with the seconds that remain, not the full time, and a dead actor refuses it.
    SendState(Receivers::Player(player), false);
    if (const Ref<StuntStateManager> stun = object.Get<StuntStateManager>())
        Call(Receivers::Player(player), &ZelvorActor::SetActorStun, stun->SecondsLeft());
}

void ZelvorActor::SendSide(const Receivers& to) {
    const Ref<AllySwitcher> switcher = object.Get<AllySwitcher>();
    const Ref<ControllableActor> orders = object.Get<ControllableActor>();
    // -1 tells that nobody controls it, and 0 seconds that no return is timed. `SetActorSide`
    // skips the matching step for each.
    Call(to, &ZelvorActor::SetActorSide, teamId, originalTeamId, hasSwitchedTeam,
         orders ? orders->controlledById : -1, switcher ? switcher->SecondsLeft() : 0, ownerBotId,
         actorKills);
}

void ZelvorActor::SendState(const Receivers& to, bool isSettling) {
    Call(to, &ZelvorActor::SetActorState, CurrentHealth, StartingHealth, IsDead, KilledById, isSettling);
}

void ZelvorActor::SettleHealthSoon() {
    // Further changes only move this time. A single delay is pending at once, however many hits
    // fall.
    healthChangedAt = MatchClock();
    if (!std::exchange(isSettlingHealth, true))
        Delay(CalmAfter, &ZelvorActor::SettleHealth);
}

void ZelvorActor::SettleHealth() {
    // After changes at 0 and 0.6 seconds the delay ends at 1.0, finds 0.6 seconds left and waits
    // until 1.6. The small tolerance saves another round for a rounding error. Every peer counts,
    // but only the one that speaks for the actor sends.
    if (const float left = CalmAfter - float(MatchClock() - healthChangedAt); left > 0.01f) {
        Delay(left, &ZelvorActor::SettleHealth);
        return;
    }
    isSettlingHealth = false;
    if (SpeaksHere())
        SendState(To::Others, true);
}

// Only a settling word can be ignored, and only within half a second of a change here. Deaths and
// states shared on purpose are taken at once.
void ZelvorActor::SetActorState(int health, int fullHealth, bool isDead, int killedBy, bool isSettling) {
    // The owner didn't know of that last change yet, and will speak again.
    if (isSettling && MatchClock() - healthChangedAt < CalmAfter / 2)
        return;
    const int before = std::exchange(CurrentHealth, SaneHealth(health));
    // Full health is kept at 1 or more, whatever was sent.
    const int fullBefore = std::exchange(StartingHealth, std::max(SaneHealth(fullHealth), 1));
    // Only a change between life and death runs these steps, so hearing of the same death twice is
    // harmless. No blow is known here, so `OnFatalBlow` isn't called.
    if (isDead && !IsDead) {
        KilledById = killedBy;
        ActorDeath();
    } else if (!isDead && IsDead) {
        IsDead = false;
        RespawnEvent.Raise();
    } else if (!IsDead && (before != CurrentHealth || fullBefore != StartingHealth)) {
        // Also raised when the corrected health is lower than before; `DamageEvent` is not.
        RestoreHealthEvent.Raise();
    }
}

void ZelvorActor::SetActorSide(int team, int ownTeam, bool hasSwitched, int turnedBy, float secondsLeft,
                               int botId, int kills) {
    ownerBotId = botId;
    actorKills = kills;
    // For one that has switched, its own team is what gets checked here; the team it fights for
    // now is judged separately below.
    if (!MayCaller::Join(hasSwitched ? ownTeam : team))
        return;
    if (team == teamId && hasSwitched == hasSwitchedTeam) {
        // Whoever has switched it here first didn't know where it belongs.
        originalTeamId = ownTeam;
        return;
    }
    // Has to be worked out before `RestoreTeams`, which clears `isCorrupted`.
    const bool maySwitch = hasSwitched && (isCorrupted || MayCaller::Join(team));
    RestoreTeams();
    // Put on its own side first, since `SwitchHere` takes the current team as the one to return
    // to.
    teamId = hasSwitched ? ownTeam : team;
    // Of a unit that a Corruptor has turned, the master's word is still to come.
    if (!maySwitch) {
        // Also the end for an actor that simply belongs to another team than this copy thought.
        TeamChanged.Raise();
        return;
    }
    if (turnedBy >= 0)
        ControllableActor::HandTo(*this, turnedBy);
    ChangeActorTeamNetworked(team);
    // A switcher that is already there keeps its own count.
    if (secondsLeft > 0 && !object.Get<AllySwitcher>())
        object.Add<AllySwitcher>()->RestoreAfter(secondsLeft);
}

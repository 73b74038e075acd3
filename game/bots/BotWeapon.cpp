/*
 * Arms a bot and turns the attacks of its mind into bursts of fire. The master creates the gun and
 * sends its view id to the peers, which mount their own copy of it, and until equippedWeapon is
 * set frames and attacks do nothing. From then on the owner's frames first move the sights and
 * then turn arms and gun by them. An attack sets isFiring and starts a chain of delays: reaction,
 * trigger, burst, release. StopAttack ends that chain, whether its time is up or the target is
 * lost.
 */
#include "game/bots/BotWeapon.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "game/actors/StartCountdown.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotAttention.h"
#include "game/bots/BotController.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"

void BotWeapon::Describe(ClassOf<BotWeapon>& it) {
    it.Field("gun", &BotWeapon::gun);
    it.Field("arms", &BotWeapon::arms);
    it.Field("weaponAttachPoint", &BotWeapon::weaponAttachPoint);
    it.Field("minBurstTime", &BotWeapon::minBurstTime);
    it.Field("maxBurstTime", &BotWeapon::maxBurstTime);
    it.Remote("InstantiateBotWeaponNetworked", &BotWeapon::InstantiateBotWeaponNetworked, From::Master);
}

void BotWeapon::OnFirstFrame() {
    bot = object.Get<BotController>();
    bot->botTalvec->customWeapon = true;
    bot->botTalvec->AttackSpeed = bot->Skill().pauseSeconds;
    bot->botTalvec->OnAttackEvent.Add(*this, &BotWeapon::OnTalvecAttack);
    // A buffered call may have mounted a gun before this first frame, and then no second one may
    // be created.
    if (!IsMine() || !network->Room().IsMaster() || equippedWeapon)
        return;
    const Transform& hand = weaponAttachPoint->transform;
    const Ref<SceneObject> made = network->Create(gun, hand.Position(), hand.Rotation(), OwnedBy::Room);
    // Buffered, so that who joins later mounts the gun too. The id is enough, as the peer looks up
    // its own copy by it.
    Call(To::AllBuffered, &BotWeapon::InstantiateBotWeaponNetworked, made->Get<NetworkView>()->id);
}

void BotWeapon::InstantiateBotWeaponNetworked(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    const Ref<WeaponNetManager> weapon = view ? view->object.Get<WeaponNetManager>() : nullptr;
    // A second call changes nothing, since the first gun stays in equippedWeapon.
    if (!weapon || !weapon->myGun || equippedWeapon || view->Owner() != 0)
        return;
    equippedWeapon = weapon->myGun;
    equippedWeapon->aiWeapon = true;
    equippedWeapon->heldByCharacter = object.Get<ZelvorCharacter>();
    equippedWeapon->RefreshOwnership();
    weapon->Mount(*weaponAttachPoint);
}

void BotWeapon::OnFrame() {
    if (!equippedWeapon)
        return;
    const bool isAlive = !bot->myCharacter->IsDead;
    // Stands before the check of IsMine, so that a burst begun here also ends when another peer
    // has taken over the bot meanwhile.
    if (isFiring && !(isAlive && bot->botTalvec->GetCurrentTargetActor()))
        StopAttack();
    if (!IsMine())
        return;
    // It lies beside the body.
    if (!isAlive)
        return equippedWeapon->item->transform.SetLocalRotation(Quaternion::Identity);
    // Must come before Aim, which reads the sights that this moves.
    FollowTarget();
    Aim();
}

// The first shots pass beside whom it has just seen, and so do most while they run.
void BotWeapon::FollowTarget() {
    constexpr float FirstMiss = 2.5f;
    TalvecAISystem& mind = *bot->botTalvec;
    // Behind cover counts as no target, so sighted is forgotten, and who steps out again is first
    // missed again.
    const Ref<ZelvorActor> target = mind.TargetObstructed ? nullptr : mind.GetCurrentTargetActor();
    if (!target) {
        sighted = nullptr;
        return;
    }
    const Vector3 goal = AimPointOf(*target);
    if (std::exchange(sighted, target) != target)
        sights = goal + dice->InSphere().Flat().Normalized() * FirstMiss;
    // The gap shrinks by the same share per second at any frame rate: with a lateness of 0.5 s, a
    // miss of 2.5 m is down to about 0.92 m after half a second. Without lateness the sights jump
    // onto the goal at once.
    const float lateness = BotController::IsPerson(*target) ? bot->Skill().lateness : 0;
    sights += (goal - sights) * (lateness > 0 ? 1 - std::exp(-FrameTime() / lateness) : 1);
}

void BotWeapon::Aim() {
    constexpr float DegreesASecond = 240;
    const bool hasTarget = bool(bot->botTalvec->GetCurrentTargetActor());
    const Quaternion rest = transform.Rotation() * Quaternion::Euler(20, 0, 0);
    const Vector3 point = hasTarget ? CalculateAimTarget() : Vector3{};
    const Vector3 way =
        hasTarget ? AimPointOf(*bot->botTalvec->GetCurrentTargetActor()) - arms->transform.Position()
                  : Vector3{};
    const bool isAhead = hasTarget && Angle(way.Flat(), transform.Forward()) < 60;
    // At 240 degrees a second a half turn takes 0.75 s. A target more than 60 degrees to the side
    // lets the arms sink back to rest.
    arms->transform.SetRotation(TurnToward(arms->transform.Rotation(), isAhead ? Quaternion::Look(way) : rest,
                                           DegreesASecond * FrameTime()));
    Transform& gunPlace = equippedWeapon->item->transform;
    // The barrel lies above the grip, and it is what has to point there.
    if (isFiring)
        gunPlace.LookAt(point + gunPlace.Position() - equippedWeapon->Aim().origin);
    else
        gunPlace.SetRotation(weaponAttachPoint->transform.Rotation());
}

// Needs a target, which callers check first. It rolls the dice anew at each call, so the aim
// scatters from frame to frame.
Vector3 BotWeapon::CalculateAimTarget() const {
    constexpr float WidestMiss = 1.5f, ClearMiss = 1.2f;
    // From the eyes, which are what a character gives as the point to aim at.
    constexpr float DownToTheChest = 0.4f;
    ZelvorActor& target = *bot->botTalvec->GetCurrentTargetActor();
    const float lower = target.actorType == ZelvorActor::ActorType::Player ? DownToTheChest : 0;
    // An accuracy of 0.8 leaves a miss of up to 1.5 * 0.2 = 0.3 m.
    const float miss = BotController::IsPerson(target) ? WidestMiss * (1 - bot->thisBotConfig.accuracy) : 0;
    const Vector3 goal = (sighted.Get() == &target ? sights : AimPointOf(target)) - Vector3::Up * lower;
    // Who arrives hears bullets pass, and learns where they come from.
    if (object.Get<BotAttention>()->IsArriving(target))
        return goal + Cross(Vector3::Up, goal - transform.Position()).Normalized() *
                          (dice->Float() < 0.5f ? ClearMiss : -ClearMiss);
    return goal + dice->InSphere() * miss;
}

void BotWeapon::OnTalvecAttack() {
    if (!IsMine() || isFiring || !equippedWeapon || !bot->botTalvec->GetCurrentTargetActor() ||
        AreCountedDownToStart())
        return;
    isFiring = true;
    bot->botTalvec->AttackSpeed = bot->Skill().pauseSeconds;
    const float age = bot->botTalvec->TargetAge();
    // Time for which the target has been known counts toward the reaction: of 0.6 s, an age of 0.2
    // s leaves 0.4 s, and an older target is shot at without delay.
    Delay(std::max(bot->Skill().reactionSeconds - age, 0.0f), &BotWeapon::PullTrigger);
}

void BotWeapon::PullTrigger() {
    Aim();
    equippedWeapon->coneSize = bot->Skill().spread;
    equippedWeapon->damage = bot->Skill().damage;
    equippedWeapon->AIAction();
    Delay(dice->Float(minBurstTime, maxBurstTime), &BotWeapon::StopAttack);
}

void BotWeapon::StopAttack() {
    // Both delays go, as the target may be lost before the trigger is pulled or during the burst.
    // One left over would fire without a target, or cut the next burst short.
    CancelDelays(&BotWeapon::PullTrigger);
    CancelDelays(&BotWeapon::StopAttack);
    isFiring = false;
    equippedWeapon->AIACTIONReleased();
    equippedWeapon->object.Get<VisualAmmo>()->AutoReload(true);
}

/*
 * Runs a reward from its creation until it has paid its opener. The creation data says what it
 * holds, and a shot or a touch then kills it like any actor. On that the master tells everybody
 * who opened it: all peers note the find, while the gift is handed out just on the opener's own.
 * `isOpened` is the latch that keeps it from paying twice. Units take a shorter way, as they are
 * opened by the creation itself and dropped by the opener's peer.
 */
#include "game/actors/rewards/ZelvorReward.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Model.h"
#include "game/actors/AskLessons.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/UI_CombatText.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/effects/IncreaseDamagePowerUp.h"
#include "game/weapons/effects/InvisibilityPowerUp.h"

namespace {

constexpr int CrateMinerals = 500;
/// After opening, so that the master's word on the opener reaches everybody first, also a next master's.
constexpr float OpenedLinger = 2;

/// Of the guns in this player's hands; one that is held with both counts once.
std::vector<Ref<IncreaseDamagePowerUp>> BoostsInHands(const ZelvorPlayerController& rig) {
    std::vector<Ref<IncreaseDamagePowerUp>> boosts;
    for (const Ref<VRInteractor>& hand : {rig.LeftHand, rig.RightHand})
        if (const auto boost =
                hand && hand->heldItem ? hand->heldItem->object.Get<IncreaseDamagePowerUp>() : nullptr)
            boosts.push_back(boost);
    return boosts;
}

/// Beside the reward, out of the fire that has just opened it; or else below it, or before the player.
Vector3 PlaceForUnit(Vector3 reward, const Transform& player) {
    constexpr float AnyDepth = 1000, Aside = 1.5f;
    // With the player at the origin and the reward at z = 20, the line runs along z and the unit
    // goes to x = 1.5. Closer than 0.1 there is no direction to look along, so the offset stays
    // zero.
    const Vector3 line = (reward - player.Position()).Flat();
    const Vector3 aside = line.Length() > 0.1f ? Quaternion::Look(line) * Vector3::Right * Aside : Vector3();
    // The ray starts a metre higher, so that a reward lying on the ground still finds it.
    for (const Vector3 above : {reward + aside, reward}) {
        const auto ground =
            physics->Ray(above + Vector3::Up, -Vector3::Up, AnyDepth, LayersNamed({"Ground"}));
        if (const auto below = ground ? Paths::instance->NearestPoint(ground->point, 1) : std::nullopt)
            return *below;
    }
    // The last resort always yields a place, if need be the player's own.
    return Paths::instance->NearestPoint(player.Position() + player.Forward() * 2, 2)
        .value_or(player.Position());
}

}  // namespace

void ZelvorReward::Describe(ClassOf<ZelvorReward>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("rewardType", &ZelvorReward::rewardType);
    it.Field("powerUpType", &ZelvorReward::powerUpType);
    it.Field("rewardValue", &ZelvorReward::rewardValue);
    it.Field("autoDestroySeconds", &ZelvorReward::autoDestroySeconds);
    it.Field("lootRoot", &ZelvorReward::lootRoot);
    it.Field("mineral", &ZelvorReward::mineral);
    it.Field("health", &ZelvorReward::health);
    it.Field("invisibility", &ZelvorReward::invisibility);
    it.Field("increasedDamage", &ZelvorReward::increasedDamage);
    it.Field("weaponsRoot", &ZelvorReward::weaponsRoot);
    it.Field("combatText", &ZelvorReward::combatText);
    it.Field("deathEffect", &ZelvorReward::deathEffect);
    it.Remote("NetworkOpened", &ZelvorReward::NetworkOpened, From::Master);
}

void ZelvorReward::OnNetworkCreated(const ValueList& data) {
    // Loot counts just for a reward that the room owns. Without it the kind and value set in the
    // template stay as they are.
    const std::optional<Loot> loot = ownerId == 0 ? Loot::FromData(data) : std::nullopt;
    AskLessons::NoteReward(object, loot.has_value());
    isSinking = true;
    if (!loot)
        return;
    // The two enums are matched by name, so a kind must be called the same in both.
    rewardType = ValueOf<RewardType>(NameOf(loot->kind));
    powerUpType = loot->powerUp;
    prize = loot->TemplateName();
    if (rewardType == RewardType::Minerals)
        rewardValue = CrateMinerals;
    if (rewardType != RewardType::Unit)
        return;
    // Set before anything else can open it: a later `NetworkOpened` then returns at once, and
    // `OnFirstFrame` removes the reward.
    isOpened = true;
    SoundArrival();
    const Ref<ZelvorCharacter> opener = ZelvorCharacter::Find(loot->opener);
    if (!opener)
        return;
    // Recycled, it brings less than its price.
    if (const StructureData* unit = AppSettings::instance->structuresConfig.FindByPrefabName(prize))
        AskMatch::NoteFind(*opener, unit->cost);
    // This runs on every peer, but the unit must be created once, by the one to whom it will
    // belong.
    if (opener == ZelvorCharacter::Local())
        DropUnit(*opener);
}

void ZelvorReward::OnFirstFrame() {
    ShowKind();
    // A unit's reward has done its work by now and goes at once. For the others a time of 0 means
    // that they stay until opened.
    if (isOpened)
        AutoDestroy();
    else if (autoDestroySeconds > 0)
        Delay(float(autoDestroySeconds), &ZelvorReward::AutoDestroy);
}

void ZelvorReward::ShowKind() const {
    const bool isPowerUp = rewardType == RewardType::PowerUp;
    for (const auto& [look, isShown] :
         {std::pair{mineral, rewardType == RewardType::Minerals},
          {health, rewardType == RewardType::Health},
          {invisibility, isPowerUp && powerUpType == PowerUpType::Invisibility},
          {increasedDamage, isPowerUp && powerUpType == PowerUpType::IncreasedDamage}})
        if (look)
            look->SetActive(isShown);
    if (rewardType == RewardType::Unit)
        lootRoot->SetActive(false);
    // The weapon is shown by giving `weaponsRoot` the name of the model in its template. Loot that
    // names no template was refused on creation, so `prize` can be looked up here.
    if (const Ref<Model> weapon =
            rewardType == RewardType::Weapon ? Template(prize)->GetBelow<Model>() : nullptr) {
        weaponsRoot->name = weapon->name;
        weaponsRoot->object.SetActive(true);
    }
}

// Once it is dead, the master announces the opener from here instead of at the moment of the hit.
// Whoever is master in a later frame does it if the word is still due, and a repeated word does no
// harm.
void ZelvorReward::OnFrame() {
    constexpr float DegreesASecond = 60;
    lootRoot->transform.TurnInWorld(DegreesASecond * FrameTime(), Vector3::Up);
    if (isSinking)
        Sink();
    if (!IsDead && !isOpened)
        OpenByTouch();
    // The last master may have left between the hit and its word. What a player has made up pays nobody.
    if (IsDead && !isOpened && ownerId == 0 && network->Room().IsMaster())
        Call(To::All, &ZelvorReward::NetworkOpened, KilledById);
}

/// A crate may burst high up, and fliers fall there too; nobody could walk into what they leave.
void ZelvorReward::Sink() {
    constexpr float Floating = 1.2f, Speed = 7, AnyDepth = 1000;
    const Vector3 place = transform.Position();
    const auto ground = physics->Ray(place, -Vector3::Up, AnyDepth,
                                     LayersNamed({"Ground", "Default", "Minerals"}), Triggers::Skip);
    // It stays where it is and looks again in the next frame.
    if (!ground)
        return;
    // Negative when it already lies lower than 1.2 metres; the clamp then keeps it from being
    // lifted. From 9 metres up 7.8 remain, of which a frame of 0.1 seconds takes 0.7.
    const float above = ground->distance - Floating;
    transform.SetPosition(place - Vector3::Up * std::clamp(above, 0.0f, Speed * FrameTime()));
    isSinking = above > 0;
}

/// Who walks into it means it as much as who shoots it.
void ZelvorReward::OpenByTouch() {
    constexpr float Chest = 1, Reach = 1.2f;
    // Each peer tests just its own character, so one touch isn't reported by several. The damage
    // equals the full health and takes the same way as a shot, including `AcceptsHitFrom`.
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    if (me && !me->IsDead &&
        Distance(me->transform.Position() + Vector3::Up * Chest, transform.Position()) < Reach)
        TakeDamage(StartingHealth, DamageType::Melee, 0, me->object, nullptr);
}

// Only the owner may destroy it. The others keep asking, because ownership can pass to them when a
// master leaves.
void ZelvorReward::AutoDestroy() {
    constexpr float AskAgainAfter = 1;
    if (IsMine())
        network->Destroy(object);
    else
        Delay(AskAgainAfter, &ZelvorReward::AutoDestroy);
}

// ---- Opening

bool ZelvorReward::AcceptsHitFrom(Ref<ZelvorActor> attacker) {
    // Kept for `ActorDeath`, which tells the lessons who opened it.
    lastAttacker = attacker;
    if (rewardType != RewardType::PowerUp || powerUpType != PowerUpType::IncreasedDamage)
        return true;
    const Ref<ZelvorCharacter> character = attacker ? attacker->object.Get<ZelvorCharacter>() : nullptr;
    const Ref<ZelvorPlayerController> rig = character ? character->myPlayerController : nullptr;
    // Hands can be looked into just where the character has its controller; another player's hit
    // passes here unexamined. A hit without an attacker is refused, as it leaves nobody to boost.
    if (!rig || !BoostsInHands(*rig).empty())
        return bool(attacker);
    // It would be wasted on empty hands, and on those that drive.
    if (rig->HUD)
        rig->HUD->ShowGotPowerUp(
            LocalizationManager::GetText(rig->isOnVehicle ? "GetOffFirst" : "Take a gun"));
    return false;
}

// What can be seen and hit goes at once, but the object stays for `OpenedLinger`, since
// `NetworkOpened` has to reach it.
void ZelvorReward::ActorDeath() {
    ZelvorActor::ActorDeath();
    AskLessons::NoteOpened(*this, lastAttacker);
    lootRoot->SetActive(false);
    object.Get<Collider>()->SetEnabled(false);
    if (deathEffect)
        Create(*deathEffect, {.position = transform.Position()});
    // The older delay could run out within the linger and remove the reward before the word
    // arrives.
    CancelDelays(&ZelvorReward::AutoDestroy);
    Delay(OpenedLinger, &ZelvorReward::AutoDestroy);
}

void ZelvorReward::NetworkOpened(int openerId) {
    const Ref<ZelvorCharacter> opener = ZelvorCharacter::Find(openerId);
    // The latch is set first, even if the opener has left meanwhile; such a reward is used up and
    // pays nobody.
    if (std::exchange(isOpened, true) || !opener)
        return;
    OnOpened();
    if (rewardType == RewardType::Minerals)
        AskMatch::NoteFind(*opener, rewardValue);
    // Added on each peer, because the others are the ones who must stop seeing the opener.
    if (rewardType == RewardType::PowerUp && powerUpType == PowerUpType::Invisibility)
        opener->object.Add<InvisibilityPowerUp>()->BecameInvisible();
    // From here on it concerns just the peer that plays the opener.
    if (!opener->myPlayerController)
        return;
    Grant(*opener);
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn())
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::Healing);
}

// Runs once, on the opener's peer. Units don't come here, and for invisibility just the sound is
// left to do, as the effect was added before.
void ZelvorReward::Grant(ZelvorCharacter& opener) {
    SoundManager& sound = *SoundManager::instance;
    switch (rewardType) {
        case RewardType::Minerals:
            AskMatch::Find(rewardValue);
            sound.PlayLootMinerals();
            RaiseText().ShowMineralsReward(rewardValue, opener.GetPlayerColor());
            break;
        case RewardType::Health:
            opener.RestoreHealthToActor(rewardValue);
            sound.PlayLootHealth();
            RaiseText().ShowHealthReward(rewardValue, opener.GetPlayerColor());
            break;
        case RewardType::Weapon:
            GiveWeapon(*opener.myPlayerController);
            sound.PlayLootWeapons();
            break;
        case RewardType::PowerUp:
            // The hands are looked at again, because the gun may have been put down since the hit;
            // then nothing is boosted.
            if (powerUpType == PowerUpType::IncreasedDamage)
                for (const Ref<IncreaseDamagePowerUp>& boost : BoostsInHands(*opener.myPlayerController))
                    boost->IncreaseDamage(2);
            sound.PlayLootHealth();
            break;
        default:
            break;
    }
}

UI_CombatText& ZelvorReward::RaiseText() const {
    return *UI_CombatText::At(*combatText, transform.Position());
}

void ZelvorReward::GiveWeapon(ZelvorPlayerController& rig) const {
    const Ref<SceneObject> weapon = network->Create(prize, transform.Position(), Quaternion());
    rig.AddWeaponReward(weapon->GetBelow<VRInteractableItem>());
}

// Called on the receiver's peer, which thereby becomes the owner of the unit. The place is found
// before the unit exists, so the unit's own colliders can't disturb the search.
void ZelvorReward::DropUnit(ZelvorCharacter& receiver) const {
    const Vector3 place = PlaceForUnit(transform.Position(), receiver.transform);
    const Ref<ZelvorActor> unit = network->Create(prize, place, Quaternion())->Get<ZelvorActor>();
    // A gift takes no supply, and so brings none back.
    unit->actorSupply = 0;
    AskMatch::SetUpStructure(*unit, receiver.teamId);
    network->Create("MaterializeSFX", place, Quaternion());
    if (const Ref<PlayerHUDController> hud = receiver.myPlayerController->HUD;
        hud && unit->actorNameId == ActorNameId::Mech)
        hud->ShowGotPowerUp(LocalizationManager::GetText("Vehicle"));
}

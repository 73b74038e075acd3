/*
 * Keeps the body of a player or bot in step across the room: its health, who may hurt it, its fall
 * and return, its jumps and its giant form. The rig calls the plain methods on its own peer; these
 * send a remote call, and the counterpart with Networked in its name applies the change where it
 * arrives. What must outlast the moment stays in fields, so that TellNewcomer can repeat it to
 * somebody who joins later. Death and return start in ZelvorActor, whose overridden steps add
 * notices, rewards and a short time of protection here.
 */
#include "game/actors/ZelvorCharacter.h"

#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "engine/time/Routine.h"
#include "game/actors/AskLessons.h"
#include "game/actors/AskMatch.h"
#include "game/actors/MayCaller.h"
#include "game/actors/StartCountdown.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarNetworkSync.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/avatar/DeadCharacter.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/world/WorldBuilder.h"

namespace {

// None until the rig exists, so callers test the result before they show anything.
Ref<PlayerHUDController> LocalHud() {
    return ZelvorPlayerController::instance ? ZelvorPlayerController::instance->HUD : nullptr;
}

// The name is empty once the player is no longer found in the room.
std::string NickOf(int player) {
    const RoomPlayer* found = network->Room().FindPlayer(player);
    return found ? found->nick : "";
}

}  // namespace

void ZelvorCharacter::Describe(ClassOf<ZelvorCharacter>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("Avatar", &ZelvorCharacter::Avatar);
    it.Field("leftHand", &ZelvorCharacter::leftHand);
    it.Field("rightHand", &ZelvorCharacter::rightHand);
    it.Field("bodyCollider", &ZelvorCharacter::bodyCollider);
    it.Field("isBot", &ZelvorCharacter::isBot);
    it.Field("voiceManager", &ZelvorCharacter::voiceManager);
    it.Event("playerRevived", &ZelvorCharacter::playerRevived);
    it.Remote("JumpNetworked", &ZelvorCharacter::JumpNetworked, From::Owner);
    it.Remote("LandNetworked", &ZelvorCharacter::LandNetworked, From::Owner);
    it.Remote("TeleportNetworkCompleted", &ZelvorCharacter::TeleportNetworkCompleted, From::Owner);
    it.Remote("ChangeAvatarVisibilityNetworked", &ZelvorCharacter::ChangeAvatarVisibilityNetworked,
              From::Owner);
    it.Remote("ScaleHandsNetworked", &ZelvorCharacter::ScaleHandsNetworked, From::Owner);
    it.Remote("UnparentBodyNetworked", &ZelvorCharacter::UnparentBodyNetworked, From::Owner);
    // Open to all, because the one who helps is on another peer than the owner. RevivePlayer
    // therefore checks for itself whether the help counts.
    it.Remote("RevivePlayer", &ZelvorCharacter::RevivePlayer, From::Anyone);
}

Ref<ZelvorCharacter> ZelvorCharacter::Find(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    return view ? view->object.Get<ZelvorCharacter>() : nullptr;
}

std::optional<Colour> ZelvorCharacter::AssignedColour() const {
    const RoomPlayer* owner = network->Room().FindPlayer(ownerId);
    const auto parts = owner ? PlayerKeys::Color.Of(*owner) : std::nullopt;
    // Numbers that are not finite can't be clamped to anything sensible, so they count as no
    // colour, and GetPlayerColor falls back on the palette. Finite ones are pulled into range: 1.4
    // becomes 1 and -0.2 becomes 0.
    if (!parts || !parts->IsFinite())
        return std::nullopt;
    return Colour{Clamp01(parts->x), Clamp01(parts->y), Clamp01(parts->z)};
}

Colour ZelvorCharacter::GetPlayerColor() const {
    if (const std::optional<Colour> assigned = AssignedColour())
        return *assigned;
    // Index 0 stands in when the owner is no longer found in the room.
    const RoomPlayer* owner = network->Room().FindPlayer(ownerId);
    return AppSettings::instance->PlayerColour(
        owner ? AppSettings::GetPlayerIndexColor(network->Room(), *owner) : 0);
}

Ref<ZelvorCharacter> ZelvorCharacter::Local() {
    return ZelvorPlayerController::instance ? ZelvorPlayerController::instance->myCharacter : nullptr;
}

Vector3 ZelvorCharacter::GetPreferredTargetPoint() {
    return (Avatar ? Avatar->transform : transform).Position();
}

Vector3 ZelvorCharacter::GetFollowPosition() const {
    // Only the player's own character has a rig. On other peers, and for bots, this is the
    // character's own place even during a ride.
    const Ref<ZelvorPlayerController> rig = myPlayerController;
    return (rig && rig->isOnVehicle && rig->currentVehicle ? rig->currentVehicle->transform : transform)
        .Position();
}

Ref<VisualStatus> ZelvorCharacter::Status() const {
    return object.Get<VisualStatus>();
}

// ---- Health

int ZelvorCharacter::GetPlayerHealth(bool getDefault) const {
    if (actorType != ActorType::Player)
        return StartingHealth;
    // A number from the map returns at once, so an easy rival doesn't get it halved. A map with 0
    // leaves the choice to the mode.
    if (const Ref<WorldBuilder> map = WorldBuilder::instance; map && !getDefault)
        if (const int health = map->currentWorld.gameplayParameters.playerHealth; health > 0)
            return health;
    // The mode's number comes next, then the template's. A bot in an easy versus match gets half,
    // rounded down: 125 gives 62.
    const int health = ModeNow().health > 0 ? ModeNow().health : StartingHealth;
    const bool isEasyRival =
        isBot && ModeNow().IsVersus() && AppSettings::instance->difficulty == AppSettings::Difficulty::Easy;
    return isEasyRival ? health / 2 : health;
}

void ZelvorCharacter::OnFirstFrame() {
    // The right side is worked out first, since GetPlayerHealth may fall back on the
    // StartingHealth that the template has set. Both fields then begin equal.
    CurrentHealth = StartingHealth = GetPlayerHealth();
    constexpr float LongestLoading = 15;
    // A higher number than this peer's means that the owner came later. Peer 2 takes the owner 5
    // for a newcomer; peer 5 itself and peer 7 do not.
    const bool isNewcomer = !isBot && ownerId > network->Room().Me().number;
    if (isNewcomer && AppSettings::instance->gameState == GameState::GameInProgress) {
        // At first the match may still move it to where its side starts, and no distance counts.
        placeOfArrival = Vector3(NAN, NAN, NAN);
        // The character is passed as a parameter, because a coroutine keeps its parameters while
        // it waits, whereas captures would go with the temporary lambda. After the wait the real
        // place replaces the NaN, and from then on distance counts.
        Start([](Ref<ZelvorCharacter> newcomer) -> Routine {
            constexpr float SecondsToBePlaced = 2;
            co_await Seconds(SecondsToBePlaced);
            newcomer->placeOfArrival = newcomer->transform.Position();
        }(*this));
        // Ends the protection even for one who never moves. It comes well after the routine above
        // has set the place, so that can't bring it back.
        Delay(LongestLoading, &ZelvorCharacter::EndArrival);
    }
    AskMatch::NoteCharacter();
    RespawnEvent.Add(*this, [this] { AskLessons::NoteGone(object); });
}

bool ZelvorCharacter::AcceptsHitFrom(Ref<ZelvorActor> attacker) {
    // A hive may outlive its nests, and nobody should fall before the end board.
    if (AppSettings::instance->gameState == GameState::GameEnded)
        return false;
    // Bots don't shoot yet, and a fall would decide a match that hasn't begun.
    if (attacker && attacker.Get() != this && AreCountedDownToStart())
        return false;
    // Units of bots and aliens spare a player who has just come back. Hits from other players
    // count at once, and a bot gets no such respite.
    const bool isNobodys = attacker && (attacker->ownerBotId >= 0 || attacker->teamId == AlienTeam);
    return (!WorldBuilder::instance || WorldBuilder::instance->worldLoaded) && !IsArriving() &&
           !(isNobodys && !isBot && HasJustReturned());
}

bool ZelvorCharacter::HasJustReturned() const {
    constexpr double Seconds = 6;
    // The starting value of -1000 keeps a fresh character out of this: at clock 0 the difference
    // is 1000, far more than 6.
    return !IsDead && Game::Current()->clock.Now() - returnedAt < Seconds;
}

bool ZelvorCharacter::IsArriving() {
    // Aliens that crowd around shove it further than a step.
    constexpr float WayOff = 3;
    // While the place is NaN the comparison is false, so nothing ends the arrival early. Later, 2
    // along x and 2 along z make about 2.83 and still count as arriving; 3 and 1 make about 3.16
    // and end it. Once cleared it stays so, even if the character walks back.
    if (placeOfArrival && (transform.Position() - *placeOfArrival).Flat().Length() > WayOff)
        placeOfArrival.reset();
    return placeOfArrival.has_value();
}

void ZelvorCharacter::ActorDeath() {
    ZelvorActor::ActorDeath();
    if (const auto vest = KeltarsBhapticsPlayer::Worn(); vest && myPlayerController)
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::Death);
    AskMatch::NoteCharactersDeath();
    // Left to the master alone, so that peers which see the same death don't each drop a reward.
    if (network->Room().IsMaster() && AppSettings::instance->IsPlayingInVersusMode())
        AskMatch::DropKillReward(*this);
}

void ZelvorCharacter::OnFatalBlow(float, Vector3, Vector3) {
    // These notices are about others; the player's own character has a rig and stops here.
    if (myPlayerController || !Status())
        return;
    if (const Ref<ZelvorCharacter> me = Local(); me && me->id == KilledById)
        Status()->ShowCombatText();
    if (ModeNow().helpsUpFallen && LocalHud())
        LocalHud()->ShowTeamateDied(NickOf(ownerId));
}

void ZelvorCharacter::InstantiateDeathBeaconBase() {
    network->Create("PlayerDeadBeacon", transform.Position(), Quaternion(), OwnedBy::Me, {id});
}

void ZelvorCharacter::UnparentBody() {
    // Kept on this peer as well, for TellNewcomer to pass on and ActorNetworkRespawn to clear.
    hasLeftBody = true;
    Call(To::Others, &ZelvorCharacter::UnparentBodyNetworked);
}

void ZelvorCharacter::UnparentBodyNetworked() {
    // Only the dead get it back, when they respawn.
    if (!IsDead)
        return;
    hasLeftBody = true;
    Status()->LeaveBody();
    // Only in Survival can one who is out of respawns still be helped up.
    if (!ModeNow().helpsUpFallen)
        DeadCharacter::TakeOffBodyOf(*this);
}

void ZelvorCharacter::ReviveActor() {
    Call(Receivers::Player(ownerId), &ZelvorCharacter::RevivePlayer);
}

void ZelvorCharacter::RevivePlayer() {
    // The checks run where the character is owned, since any peer may have sent this. If two help
    // at once, the later call stops here when the first has already brought it back.
    if (!IsDead || !IsMine() || !MayCaller::Help(*this))
        return;
    // A player comes back through the rig, while a bot has none and respawns directly.
    if (myPlayerController)
        myPlayerController->RevivePlayer();
    else
        ActorRespawn();
    playerRevived.Raise();
}

void ZelvorCharacter::ActorNetworkRespawn() {
    returnedAt = Game::Current()->clock.Now();
    // The exchange stands first so that the flag is cleared in every mode and on the owner's peer
    // too. Behind another condition it could stay set, and newcomers would hear of a body left
    // behind by somebody alive.
    if (std::exchange(hasLeftBody, false) && ModeNow().helpsUpFallen && !IsMine() && LocalHud())
        LocalHud()->ShowTeamateRevived(NickOf(ownerId));
    ZelvorActor::ActorNetworkRespawn();
}

// ---- How it moves

void ZelvorCharacter::Jump() {
    if (const auto vest = KeltarsBhapticsPlayer::Worn())
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::JetPackStart);
    // This peer is among the receivers, so the flag is set in JumpNetworked and not here.
    Call(To::All, &ZelvorCharacter::JumpNetworked, id);
}

void ZelvorCharacter::JumpNetworked(int) {
    // Set before the looks are asked for, so that it holds even while there are none to animate.
    // LandNetworked does the same.
    jumping = true;
    if (const Ref<AvatarVisualStatus> looks = Status()->Looks())
        looks->Jump();
}

void ZelvorCharacter::Land() {
    Call(To::All, &ZelvorCharacter::LandNetworked, id);
}

void ZelvorCharacter::LandNetworked(int) {
    jumping = false;
    if (const Ref<AvatarVisualStatus> looks = Status()->Looks())
        looks->Land();
}

void ZelvorCharacter::TeleportCompleted() {
    Call(To::All, &ZelvorCharacter::TeleportNetworkCompleted);
}

void ZelvorCharacter::TeleportNetworkCompleted() {
    if (const Ref<SceneObject> body = Status()->avatar)
        body->Get<LocomotionAvatarController>()->TeleportCompleted();
}

// ---- As a giant

void ZelvorCharacter::SetClientAvatarPrecisionMode(bool active, bool isEditor) {
    // Both flags are kept for TellNewcomer. Only the others redraw; this peer doesn't call
    // ShowGiant here.
    ownerIsInTactical = active;
    isInEditor = isEditor;
    Call(To::Others, &ZelvorCharacter::ChangeAvatarVisibilityNetworked, id, active, isEditor);
}

void ZelvorCharacter::ChangeAvatarVisibilityNetworked(int, bool active, bool isEditor) {
    ownerIsInTactical = active;
    isInEditor = isEditor;
    ShowGiant();
}

// Sets every part on each call, shown or hidden, so it can follow any change of the two flags
// without knowing the state before.
void ZelvorCharacter::ShowGiant() const {
    const Ref<AvatarNetworkSync> parts = object.Get<AvatarNetworkSync>();
    if (!parts)
        return;
    // The places keep travelling; only what hangs on them comes and goes.
    const auto show = [&](SceneObject& part, bool isShown) {
        if (const Ref<SceneObject> giant = part.FindChild("Giant"))
            giant->SetActive(isShown);
    };
    // The giant's head has two possible places. Outside the editor it hangs on TacticalHead and
    // the small body stays in view; in the editor it hangs on Avatar and the body is hidden. The
    // hands show in both cases, and when tactical mode ends all four go and the body returns.
    show(*parts->TacticalHead, ownerIsInTactical && !isInEditor);
    show(*Avatar, ownerIsInTactical && isInEditor);
    show(*leftHand, ownerIsInTactical);
    show(*rightHand, ownerIsInTactical);
    Status()->RestBody(ownerIsInTactical);
    if (const Ref<AvatarVisualStatus> looks = Status()->Looks())
        ownerIsInTactical&& isInEditor ? looks->HideBody() : looks->ShowBody();
}

void ZelvorCharacter::PlayerScaled(Vector3 scale) {
    // Remembered because only changes are sent, and a newcomer has missed the earlier ones.
    playerScale = scale;
    Call(To::Others, &ZelvorCharacter::ScaleHandsNetworked, id, scale);
}

void ZelvorCharacter::ScaleHandsNetworked(int, Vector3 scale) {
    constexpr float LargestGiant = 1000;
    const Ref<AvatarNetworkSync> parts = object.Get<AvatarNetworkSync>();
    // Written as a negated range so that NaN is turned away too, along with zero, negative and
    // huge sizes. Only y counts and serves all three axes: (1, 20, 1) scales each giant part to
    // 20.
    if (!parts || !(scale.y > 0 && scale.y <= LargestGiant))
        return;
    // Not the head itself: it carries a hit box, and stays with the body.
    for (const Ref<SceneObject>& part : {parts->TacticalHead, Avatar, leftHand, rightHand})
        if (const Ref<SceneObject> giant = part->FindChild("Giant"))
            giant->transform.SetLocalScale(Vector3::One * scale.y);
}

// Sends only what differs from a fresh copy: one that neither jumps, nor has left its body, nor is
// a giant needs nothing beyond the base class's news.
void ZelvorCharacter::TellNewcomer(int player) {
    ZelvorActor::TellNewcomer(player);
    const Receivers newcomer = Receivers::Player(player);
    if (jumping)
        Call(newcomer, &ZelvorCharacter::JumpNetworked, id);
    // The receiver ignores this for a character it doesn't know to be dead, so it must follow the
    // base call above and not precede it.
    if (hasLeftBody)
        Call(newcomer, &ZelvorCharacter::UnparentBodyNetworked);
    if (!ownerIsInTactical)
        return;
    Call(newcomer, &ZelvorCharacter::ChangeAvatarVisibilityNetworked, id, true, isInEditor);
    // Sent only for a giant, as the scale is applied to nothing but the giant's parts.
    Call(newcomer, &ZelvorCharacter::ScaleHandsNetworked, id, playerScale);
}

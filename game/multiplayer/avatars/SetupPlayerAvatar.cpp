/*
 * Sets up a player's avatar on each peer, in one of two ways. OnFirstFrame finds the owner, lets
 * the master configure that player, and then branches: the owner's own peer gives its rig control
 * of the character, while the others load a visible body for it. That body is refreshed through
 * ShowOwner whenever the owner's properties change, which is also how a colour given out late gets
 * shown. Every peer that found the owner also listens for a change of master, so that a new one
 * can finish a configuration the last one left undone.
 */
#include "game/multiplayer/avatars/SetupPlayerAvatar.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Model.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/WorldPlayerUI.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/Anonymous.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/StagedMode.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarSkinController.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/hands/LooseHand.h"

namespace {

/// A giant has the head and the colours of its body.
void DressGiant(const SceneObject& character, const AvatarModel& body) {
    const Model& head = *body.object.Get<AvatarSkinController>()->head;
    for (const char* path :
         {"Head/Giant", "Tactical head/Giant", "Left hand/Grip/Giant", "Right hand/Grip/Giant"}) {
        // Each path must exist under the character and hold a Model, as both are dereferenced
        // directly; renaming a child means changing the list above.
        const Ref<SceneObject> giant = character.FindChild(path);
        Model& model = *giant->Get<Model>();
        // A part with a LooseHand keeps its own model name and takes over only the colours.
        if (!giant->Get<LooseHand>())
            model.name = head.name;
        model.accent = head.accent;
        model.values = head.values;
    }
}

/// Where a match begins or stands at a later stage.
void JoinPresentStage() {
    const Ref<StagedMode> mode = MatchMode::Played<StagedMode>();
    // Level 0 is the start, where a new player already belongs; from level 1 on, the player is
    // moved to the checkpoint.
    if (!mode || mode->currentLevel == 0)
        return;
    LogInfo("Game in progress: Moving player to stage --->" + std::to_string(mode->currentLevel));
    mode->PositionPlayerAtCheckPoint();
}

}  // namespace

void SetupPlayerAvatar::Describe(ClassOf<SetupPlayerAvatar>& it) {
    it.Inherits<AvatarSetupBase>();
    // From::Owner fits the sender: AssignTeamsDelayed is queued in SetUpOwn, which runs on the
    // owner's peer.
    it.Remote("SetPlayerColorMidGame", &SetupPlayerAvatar::SetPlayerColorMidGame, From::Owner);
}

// Acts only in a running versus match. The teams are refreshed before the sides are shown, and in
// versus without teams the refresh is all that happens.
void SetupPlayerAvatar::AssignTeamsDelayed() {
    if (!AppSettings::instance->IsPlayingInVersusMode() || !IsInProgress())
        return;
    if (GameControllerBase::instance)
        GameControllerBase::instance->RefreshPlayersTeamsBase();
    if (!AppSettings::instance->IsPlayingInTeams())
        return;
    WorldPlayerUI::ShowAllSides();
    Call(To::All, &SetupPlayerAvatar::SetPlayerColorMidGame, Character().id);
}

void SetupPlayerAvatar::OnFirstFrame() {
    const KnownRoom& room = network->Room();
    const RoomPlayer* owner = room.FindPlayer(Character().ownerId);
    // An owner who has already left the room ends the setup here, before anything is subscribed.
    if (!owner)
        return;
    ui->SetPlayerName(ShownName(owner->nick));
    if (room.IsMaster() && GameControllerBase::instance)
        GameControllerBase::instance->SetNewPlayerConfig(*owner);
    // Added on every peer, since any may become master; the handler itself checks whether this one
    // has.
    network->MasterChanged.Add(*this, &SetupPlayerAvatar::MakeUpForLastMaster);
    // Not `IsMine`: another player can hand its avatar over, to this one or to the room.
    if (owner->number == room.Me().number)
        SetUpOwn(*owner);
    else
        SetUpOther(*owner);
}

void SetupPlayerAvatar::MakeUpForLastMaster() {
    // The last one may have gone before it saw this avatar.
    const RoomPlayer* owner = network->Room().FindPlayer(Character().ownerId);
    // An assigned colour marks a player the former master had already dealt with, so only those
    // without one are configured now.
    if (owner && !Character().AssignedColour() && network->Room().IsMaster() && GameControllerBase::instance)
        GameControllerBase::instance->SetNewPlayerConfig(*owner);
}

void SetupPlayerAvatar::SetUpOwn(const RoomPlayer& owner) {
    const AppSettings& settings = *AppSettings::instance;
    ZelvorCharacter& character = Character();
    Delay(TeamsDelay, &SetupPlayerAvatar::AssignTeamsDelayed);
    PlayerKeys::CViewId.Write(owner, character.id);
    if (const Ref<ControllableActor> orders = object.Get<ControllableActor>())
        orders->Destroy();
    // Both values are set together, so that current health does not exceed the starting health.
    if (settings.invincible)
        character.CurrentHealth = character.StartingHealth = InvincibleHealth;

    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Read before TakeControl, so this is the character the rig held until now, if there was one.
    if (rig.myCharacter && rig.myCharacter->voiceManager)
        rig.myCharacter->voiceManager->GlobalVoiceChatActive();
    rig.TakeControl(character);
    if (rig.LocalAvatar)
        ShareAnimation(*rig.LocalAvatar);
    // Comes after TakeControl, so the rig already has the new character when the player is moved
    // to a checkpoint.
    JoinPresentStage();
}

void SetupPlayerAvatar::SetUpOther(const RoomPlayer& owner) {
    // Only logs. The avatar is shown at once in whatever GetPlayerColor returns, and repainted
    // when a later property change brings ShowOwner round again.
    if (!Character().AssignedColour())
        LogInfo("CustomProperties Color is null, auto-assign color");
    ShowOwner(owner);
    // The master gives out the colour when it sees the avatar, which others may do before it.
    network->PropertiesChanged.Add(*this,
                                   [this](int player, const ValueTable&) { FollowProperties(player); });
}

// Meant to be run repeatedly: everything but the loading of the model is applied afresh on each
// call.
void SetupPlayerAvatar::ShowOwner(const RoomPlayer& owner) {
    const auto text = [&](const PlayerKey<std::string>& key) { return key.Of(owner).value_or(""); };
    const Looks chosen{text(PlayerKeys::Avatar), text(PlayerKeys::AvatarHead),
                       text(PlayerKeys::AvatarBodySkin)};
    // Loading is skipped while the three looks stay the same: a change of ExpPoints alone keeps
    // the body and just updates the icon, whereas a new head loads a new one. The test of model
    // forces the first load even if chosen equals the initial worn. The assignment inside the call
    // records what is now worn.
    if (!model || chosen != worn)
        model = LoadModel(worn = chosen, object);
    model->object.Get<LocomotionAvatarController>()->isFps = PlayerKeys::FPS.Of(owner).value_or(false);
    const Colour colour = Character().GetPlayerColor();
    model->Paint(colour);
    // Follows Paint, so that the giant's parts copy the head's colours as they are after painting.
    DressGiant(object, *model);
    ui->SetPlayerName(ShownName(owner.nick));
    ui->SetPlayerColor(colour);
    ui->SetPlayerIcon(PlayerKeys::ExpPoints.Of(owner).value_or(0));
}

void SetupPlayerAvatar::FollowProperties(int player) {
    const RoomPlayer* owner = network->Room().FindPlayer(player);
    // The event reports changes of any player in the room, so those of others are dropped here, as
    // is an owner no longer found.
    if (owner && player == Character().ownerId)
        ShowOwner(*owner);
}

// Runs on every peer by way of To::All; id is that of the sender's character, not of the local
// one.
void SetupPlayerAvatar::SetPlayerColorMidGame(int id) {
    WorldPlayerUI::ShowSideOf(id);
}

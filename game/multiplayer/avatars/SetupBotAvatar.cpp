/*
 * Brings a networked bot from its first frame to a dressed, named body at its starting place. On
 * the first frame the master registers the bot, a bot in a running match is sent to its start, and
 * a routine begins that waits for a BotID before it calls SetupBot. SetupBot loads the model and
 * queues the delayed steps, which place the bot and announce its side. Meanwhile OnFrame, on the
 * peer that owns the bot, keeps the networked object under the walking child, using the offset
 * stored at creation.
 */
#include "game/multiplayer/avatars/SetupBotAvatar.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/physics/Physics.h"
#include "engine/text/NumberText.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/command_ui/WorldPlayerUI.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerSupremacy.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/hands/HandPoseController.h"
#include "game/world/WorldBuilder.h"

namespace {

// In seconds.
constexpr float SetUpDelay = 1.5f;
constexpr float SpawnDelay = 1.5f;
// Bots wait for the match in a row behind the players, so that none stands before the start board. In metres.
constexpr float BeforeMenu = 5.8f;
constexpr float RoomInTheRow = 1.2f;
constexpr float Overhead = 2;
constexpr float DeepestGround = 1000;

Ref<SceneObject> FindMenu() {
    // When a WorldBuilder exists its gameUI is the answer even if null; the scene is searched only
    // without a builder.
    if (WorldBuilder::instance)
        return WorldBuilder::instance->gameUI;
    const Ref<InGameMenuUIController> menu = FindFirst<InGameMenuUIController>();
    return menu ? Ref<SceneObject>(menu->object) : nullptr;
}

}  // namespace

void SetupBotAvatar::Describe(ClassOf<SetupBotAvatar>& it) {
    it.Inherits<AvatarSetupBase>();
    it.Field("botAvatar", &SetupBotAvatar::botAvatar);
    it.Field("accent", &SetupBotAvatar::accent);
    // From::Master fits the sender: SetupBot queues SetTeamsDelayed on the master alone.
    it.Remote("SetMyColorMidGame", &SetupBotAvatar::SetMyColorMidGame, From::Master);
}

void SetupBotAvatar::SetupBot() {
    const auto text = [&](const BotKey<std::string>& key) { return key.Of(Character().BotID).value_or(""); };
    ui->SetPlayerName(Character().actorName);
    if (network->Room().IsMaster())
        Delay(TeamsDelay, &SetupBotAvatar::SetTeamsDelayed);
    // Queued on every peer, as each resets its own model; GoToStart then drops out where the bot
    // is not owned. It needs model, which is loaded below in this same call, before the 1.5 s have
    // passed.
    Delay(SpawnDelay, &SetupBotAvatar::MoveBotToSpawnPosition);

    model = LoadModel({text(BotKeys::Avatar), text(BotKeys::AvatarHead)}, object);
    model->Paint(accent);
    model->object.Get<LocomotionAvatarController>()->isFps = true;
    HandPoseController& hands = *model->object.Get<HandPoseController>();
    hands.ApplyPose(false, "Grip");
    hands.ApplyPose(true, "Support");
}

// Only the reset of the model depends on the bot being alive; a dead bot is still sent to its
// start.
void SetupBotAvatar::MoveBotToSpawnPosition() {
    if (!Character().IsDead)
        model->transform.SetLocalPlace({}, {}, Vector3::One);
    GoToStart();
}

// In a running match this runs twice: at once on the first frame, and again after SetupBot's
// delay.
void SetupBotAvatar::GoToStart() const {
    // The others follow the master's bot; a place drawn by each of them would be added to that for good.
    if (!IsMine())
        return;
    if (AppSettings::instance->gameState == GameState::WaitingToStart)
        return GatherAtMenu();
    const BotController& bot = *object.Get<BotController>();
    // Supremacy is asked first, then a CTF controller is looked for in the scene. In any other
    // mode the bot stays where it is.
    if (const auto bases = MatchMode::Played<GameControllerSupremacy>())
        bases->MoveBotToSpawnPos(bot);
    else if (const Ref<GameControllerCTF> sides = FindFirst<GameControllerCTF>())
        sides->MoveBotToSpawnPos(bot);
}

void SetupBotAvatar::SetTeamsDelayed() {
    if (IsInProgress() && AppSettings::instance->IsPlayingInTeams()) {
        WorldPlayerUI::ShowAllSides();
        Call(To::All, &SetupBotAvatar::SetMyColorMidGame, Character().id);
    }
    // Outside the team check on purpose of order: a living bot's model is recentred whether or not
    // sides were announced.
    if (!Character().IsDead)
        model->transform.SetLocalPosition({});
}

void SetupBotAvatar::OnCreated() {
    // On every peer, since any may become the master.
    originalLocalPosition = botAvatar->transform.LocalPosition();
    // OnFrame works the parent's place out from this pair, so both must be read before the body
    // first walks away from the parent.
    originalLocalRotation = botAvatar->transform.LocalRotation();
}

void SetupBotAvatar::OnFirstFrame() {
    if (!network->Client().IsInRoom())
        return;
    if (network->Room().IsMaster() && GameControllerBase::instance)
        Register();
    // Where it was created it could capture a gate before it has a body.
    if (IsInProgress() && GameControllerBase::instance)
        GoToStart();
    // Start comes after Register, so on the master the routine's first look at BotID follows the
    // registration.
    Start(SetUpWhenRegistered());
}

void SetupBotAvatar::OnFrame() {
    if (!IsMine())
        return;
    Transform& body = botAvatar->transform;
    // The parent's rotation P must satisfy P * originalLocalRotation = body rotation, hence the
    // inverse. The position follows likewise: with no rotation, a child that began at local (0, 1,
    // 0) and has walked to (5, 1, 3) puts the parent at (5, 0, 3).
    const Quaternion rotation = (body.Rotation() * originalLocalRotation.Inverse()).Normalized();
    transform.SetPlace(body.Position() - rotation * originalLocalPosition, rotation);
    // Moving the parent carried the child along. Restoring its first offset puts it back where it
    // had walked to; otherwise the step would be added again every frame.
    body.SetLocalPlace(originalLocalPosition, originalLocalRotation, body.LocalScale());
}

void SetupBotAvatar::Register() const {
    // Only the peer that has created a bot has named it "Bot 3".
    const std::string& name = object.Name();
    // For "Bot 3" the text after the space is "3", giving index 3. Without a space, npos + 1 wraps
    // to 0 and the whole name is read. If no number comes out, nothing is registered.
    if (const std::optional<int> index = ReadInt(name.substr(name.find(' ') + 1)))
        GameControllerBase::instance->SetNewBotConfig(*index, Character());
}

// SetupBot looks up name and looks through the character and its BotID, so it must not run while
// the ID is still 0. Without a match controller there is no wait for an ID.
Routine SetupBotAvatar::SetUpWhenRegistered() {
    if (IsInProgress())
        co_await Seconds(SetUpDelay);
    // The bot reaches the others before the master's word of who it is.
    if (GameControllerBase::instance && Character().BotID == 0)
        co_await Until([this] { return Character().BotID != 0; });
    SetupBot();
}

void SetupBotAvatar::GatherAtMenu() const {
    const Ref<SceneObject> menu = FindMenu();
    if (!menu)
        return;
    const Transform& board = menu->transform;
    const int bot = Character().BotID;
    // Bots fan out to alternate sides by ID: 1 stands at -1.2, 2 at 1.2, 3 at -2.4 and 4 at 2.4
    // along the board's right. The integer divisions are exact, since bot + 1 is even for odd IDs.
    const float aside = RoomInTheRow * static_cast<float>(bot % 2 == 0 ? bot / 2 : -(bot + 1) / 2);
    Vector3 spot = board.Position() + board.Forward() * BeforeMenu + board.Right() * aside;
    const Vector3 above = spot + Vector3::Up * Overhead;
    // The ray starts 2 m above the spot, so ground slightly higher than the spot is found too. If
    // it hits nothing, the spot keeps its height.
    if (const auto ground = physics->Ray(above, -Vector3::Up, DeepestGround, LayersForRays, Triggers::Skip))
        spot = ground->point;
    botAvatar->transform.SetRotation(Quaternion::Look(-board.Forward()));
    object.Get<BotController>()->MoveBotToPosition(spot);
}

void SetupBotAvatar::SetMyColorMidGame(int id) {
    WorldPlayerUI::ShowSideOf(id);
}

/*
 * Runs the host's console of a versus match: length, mode, start, pause and reset. Its actions
 * check for the master first, then change the local match through `GameControllerBase`, and reach
 * the others by room properties and remote calls. What the console shows is worked out anew by
 * `ShowControls` after each change of the match or of the master, and by `ShowChoices` after a
 * change of language, map or length. `pausedAlone` links pausing to both the display and the
 * automatic end of such a pause.
 */
#include "game/multiplayer/sessions/MasterClientController.h"

#include <algorithm>
#include <utility>

#include "engine/network/Network.h"
#include "engine/rooms/Person.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/PasswordCheck.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/world/WorldBuilder.h"

namespace {

constexpr float SecondsOfStatus = 3;

// `ShowChoices` and `SelectGameMode` both build this list, and an index in the drop-down is an
// index into it. So its order and contents must depend on nothing that differs between the two.
std::vector<GameType> ModesToChoose() {
    std::vector<GameType> modes = ModesThat(&ModeTraits::IsVersus);
    const Ref<WorldBuilder> builder = WorldBuilder::instance;
    // Levels have bases for all of them. A players' map has either bases to hold, or a gate for each side.
    if (const ModeTraits* made = builder ? ModeCalled(builder->currentWorld.mainGameMode) : nullptr)
        std::erase_if(modes, [&](GameType mode) { return TraitsOf(mode).isForBases != made->isForBases; });
    return modes;
}

bool IsMaster() {
    return network->Room().IsMaster();
}

void LogConnected() {
    LogInfo(std::string("Connected?: ") + (network->Client().IsConnected() ? "True" : "False"));
}

}  // namespace

void MasterClientController::Describe(ClassOf<MasterClientController>& it) {
    it.Field("panel", &MasterClientController::panel);
    it.Field("pauseControls", &MasterClientController::pauseControls);
    it.Field("timeControls", &MasterClientController::timeControls);
    it.Field("timerDropdown", &MasterClientController::timerDropdown);
    it.Field("modeDropDown", &MasterClientController::modeDropDown);
    it.Field("minutes", &MasterClientController::minutes);
    it.Field("statusText", &MasterClientController::statusText);
    it.Method("Connect", &MasterClientController::Connect);
    it.Method("Disconnect", &MasterClientController::Disconnect);
    it.Method("StartGame", &MasterClientController::StartGame);
    it.Method("ResetAllParameters", &MasterClientController::ResetAllParameters);
    it.Remote("SetGameStatusTextNetworked", &MasterClientController::SetGameStatusTextNetworked,
              From::Master);
    it.Remote("SetMatchLengthNetworked", &MasterClientController::SetMatchLengthNetworked, From::Master);
    // `OnFirstFrame` listens to the events of the match's controller and sets its timer, so that
    // one has to come first.
    it.RunsAfter<GameControllerBase>();
}

void MasterClientController::OnFirstFrame() {
    timerDropdown->Changed.Add(*this, [this](int) { SelectMatchTime(timerDropdown); });
    modeDropDown->Changed.Add(*this, [this](int) { SelectGameMode(modeDropDown); });
    GameControllerBase& hub = *GameControllerBase::instance;
    // The setting is in minutes and the timer in seconds: 5 becomes 300.
    if (AppSettings::instance->IsPlayingInVersusMode())
        hub.matchTimer = AppSettings::instance->GameDuration * 60;
    for (Event<>* change :
         {&hub.GameStarted, &hub.GamePaused, &hub.GameResumed, &hub.GameEnded, &network->MasterChanged})
        change->Add(*this, &MasterClientController::ShowControls);
    network->PlayerInScene.Add(*this, [this](int) { EndLonelyPause(); });
    LocalizationManager::OnLanguageChanged->Add(*this, &MasterClientController::ShowChoices);
    if (const Ref<WorldBuilder> builder = WorldBuilder::instance)
        builder->OnMapCreatedEvent.Add(*this, &MasterClientController::ShowChoices);
    ShowChoices();
    ShowControls();
}

// Shows the console to the master of a versus match before it starts and during a pause. Mode and
// length can be changed only before the start, though they stay visible in a pause.
void MasterClientController::ShowControls() {
    const AppSettings& settings = *AppSettings::instance;
    const bool isWaiting = settings.gameState == GameState::WaitingToStart;
    const bool isPaused = GameControllerBase::instance->IsPaused();
    // Who is alone pauses with each look into the hand menu, and has no rivals to play anew.
    const bool isOfUse = isWaiting || (isPaused && !pausedAlone);
    panel->SetActive(IsMaster() && settings.IsPlayingInVersusMode() && isOfUse);
    for (const Ref<SceneObject>& control : pauseControls)
        control->SetActive(isPaused);
    modeDropDown->SetUsable(isWaiting);
    timerDropdown->SetUsable(isWaiting);
    for (const Ref<SceneObject>& control : timeControls)
        control->SetActive(settings.durationType == DurationType::FixedTime);
}

void MasterClientController::ShowChoices() {
    std::vector<std::string> lengths, modes;
    for (const float each : minutes)
        lengths.push_back(Plain(each) + " " + LocalizationManager::GetText("min"));
    for (const GameType mode : ModesToChoose())
        modes.push_back(LocalizationManager::GetText(TraitsOf(mode).Name()));
    timerDropdown->SetOptions(lengths);
    modeDropDown->SetOptions(modes);

    const float length = AppSettings::instance->GameDuration;
    // Needs `minutes` in ascending order. A length between two options shows the next longer one:
    // with 5, 10 and 15 to choose from, 7 would show 10.
    timerDropdown->SetIndex(static_cast<int>(std::ranges::lower_bound(minutes, length) - minutes.begin()));
    const std::string mode = LocalizationManager::GetText(ModeNow().Name());
    modeDropDown->SetIndex(static_cast<int>(std::ranges::find(modes, mode) - modes.begin()));
    // Also of a mode that was chosen elsewhere, and is none of the options.
    modeDropDown->object.Get<Text>()->SetText(mode);
}

void MasterClientController::Connect() {
    Start(ConnectAndPrepare());
}

Routine MasterClientController::ConnectAndPrepare() {
    CorePhotonLauncher::instance->Connect();
    LogConnected();
    const RoomClient& client = network->Client();
    // Looks twice a second, and gives up when the client is neither connecting nor connected, so a
    // failed attempt does not keep the routine waiting for ever.
    while (!client.IsInRoom() && (client.IsConnecting() || client.IsConnected()))
        co_await RealSeconds(0.5f);
    LogConnected();
    // Only the master sets the starting values. A guest who joins a running match would otherwise
    // wipe its points.
    if (IsMaster())
        network->Client().SetRoomProperties(
            {RoomKeys::Timer.Is(300), RoomKeys::TeamAPoints.Is(0), RoomKeys::TeamBPoints.Is(0)});
}

void MasterClientController::Disconnect() {
    CorePhotonLauncher::instance->Disconnect();
}

void MasterClientController::SetProperties() {
    if (IsMaster())
        RoomKeys::Timer.Write(GameControllerBase::instance->matchTimer);
}

// Reads the length from the option's text, so that has to begin with the number: "10 min" gives
// 10, and a timer of 600 seconds. The room's properties serve those who come later, and the remote
// call tells those who are here.
void MasterClientController::SelectMatchTime(const Ref<DropDown>& dropDown) {
    if (!IsMaster())
        return;
    const std::optional<float> length = ReadFloat(Split(dropDown->Option(), ' ').front());
    if (!length)
        return LogError(dropDown->Path() + ": \"" + dropDown->Option() + "\" has to begin with minutes");
    GameControllerBase::instance->matchTimer = *length * 60;
    SetProperties();
    GameControllerBase::instance->GetRoomPropertiesBase();
    RoomKeys::GameDuration.Write(*length);
    Call(To::All, &MasterClientController::SetMatchLengthNetworked, *length);
}

void MasterClientController::SetMatchLengthNetworked(float length) {
    // Accepts nothing but the lengths on offer, so that the drop-down can show what is set.
    if (std::ranges::count(minutes, length) == 0)
        return;
    AppSettings::instance->GameDuration = GameControllerBase::instance->waveManager->totalDurationMins =
        length;
    ShowChoices();
}

void MasterClientController::SelectGameMode(const Ref<DropDown>& dropDown) {
    const std::vector<GameType> modes = ModesToChoose();
    // The index can lie past the last option when the current mode is none of them. Choosing the
    // current mode again is ignored, as it would reload the level for nothing.
    if (!IsMaster() || dropDown->Index() >= std::ssize(modes) || modes[dropDown->Index()] == ModeNow().mode)
        return;
    // The settings change first, because `RuleProperties` is given no mode and has to find it
    // there. The reload comes last, when the room names the new rules.
    ChooseMode(modes[dropDown->Index()]);
    network->Client().SetRoomProperties(RuleProperties());
    GameControllerBase::instance->GetRoomPropertiesBase();
    CoreSceneLoader::instance->ReloadCurrentLevel();
}

void MasterClientController::StartGame() {
    if (!IsMaster())
        return;
    // The same button ends a pause, and must not begin a new match then.
    if (GameControllerBase::instance->IsPaused()) {
        GameControllerBase::instance->ResumeGameBase();
        return Announce("The match goes on");
    }
    // Players are counted down to it.
    GameControllerBase::instance->StartGameBase();
    Announced->Raise("Start");
}

void MasterClientController::PauseGame() {
    if (!IsMaster())
        return;
    // Set before the pause begins, since `GamePaused` leads to `ShowControls`, which reads it to
    // keep the console hidden from a lone player.
    pausedAlone = network->Room().Players().size() == 1;
    Announce("Game Paused");
    GameControllerBase::instance->PauseGameBase();
}

// Tells whether this player may pause, restart or end the match for the rest. Alone, the master
// may. With others there, it must not be a duel, and the master has to be the room's first person
// or the room has to be closed to strangers by a password or as private. So whoever inherits an
// open room may not.
bool MasterClientController::MayStopMatch() {
    const KnownRoom& room = network->Room();
    const bool isHost = PersonOf(room.Me()) == 1, isAlone = room.Players().size() == 1;
    const bool isForFriends = PasswordCheck::IsProtected() || RoomKeys::Private.Read().value_or(false);
    // Who is about to lose on the ladder could begin anew.
    return room.IsMaster() && (isAlone || (!MatchMakerController::IsDuel() && (isHost || isForFriends)));
}

void MasterClientController::EndLonelyPause() {
    // The mark is cleared in any case, so a later pause among several players is not ended by the
    // next arrival. Nothing happens if the match goes on already.
    if (std::exchange(pausedAlone, false) && GameControllerBase::instance->IsPaused())
        StartGame();
}

// Begins the match anew and clears the scores of players, teams and bots, which lie in different
// places: the players' in their own properties, the others' in the room's.
void MasterClientController::ResetAllParameters() {
    if (!IsMaster())
        return;
    GameControllerBase::instance->ResetGameBase();
    // Where lives run out, deaths are what is left of them, and not only a score.
    const bool clearsDeaths = GameControllerBase::instance->GetRespawnLimit(false) < 0;
    for (const auto& [number, player] : network->Room().Players()) {
        ValueTable scores{PlayerKeys::Kills.Is(0), PlayerKeys::Score.Is(0)};
        if (clearsDeaths)
            scores.insert(PlayerKeys::Deaths.Is(0));
        network->Client().SetPlayerProperties(number, scores);
    }
    ValueTable scores{RoomKeys::TeamAPoints.Is(0), RoomKeys::TeamBPoints.Is(0)};
    // Bots are numbered from 1, and their scores travel with the teams' points in a single write.
    for (int bot = 1; bot <= MatchRoster::BotCount(); ++bot) {
        scores.insert({BotKeys::Kills.Is(bot, 0), BotKeys::Score.Is(bot, 0)});
        if (clearsDeaths)
            scores.insert(BotKeys::Deaths.Is(bot, 0));
    }
    network->Client().SetRoomProperties(scores);
    // The empty text takes an old message off the screens. Selecting the shown length again then
    // sets the timer back to its full time and tells the others.
    Announce("");
    SelectMatchTime(timerDropdown);
}

// Two audiences: the remote call puts the text on the players' screens, while the event is raised
// in the caller's game alone.
void MasterClientController::Announce(const std::string& key) {
    Call(To::All, &MasterClientController::SetGameStatusTextNetworked, key);
    Announced->Raise(key);
}

void MasterClientController::SetGameStatusTextNetworked(const std::string& key) {
    if (!statusText)
        return;
    // The text comes over the network, so it is cleaned before it is looked up and shown as plain
    // text, without markup.
    statusText->SetPlainText(LocalizationManager::GetText(CleanName(key)));
    statusText->object.SetActive(!key.empty());
    // In game time, so that the word of a pause stays as long as the pause.
    CancelDelays(&MasterClientController::HideStatus);
    Delay(SecondsOfStatus, &MasterClientController::HideStatus);
}

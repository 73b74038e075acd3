/*
 * Runs the life of a match on every peer through remote calls: a start, pause or end goes out to
 * all, and each peer then changes its own flags, clock and settings and raises the event. Requests
 * to end go to the master alone, which checks them and sends duration, winner and result in that
 * order. The master also greets newcomers with state and time, and when it leaves, each peer runs
 * `FollowNewMaster`, so that the next one can carry on. `matchStarted`, `isPaused` and `hasEnded`
 * make repeated or late calls harmless.
 */
#include "game/match/GameControllerBase.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/rooms/Views.h"
#include "engine/scenery/Preload.h"
#include "game/actors/MayCaller.h"
#include "game/actors/StartCountdown.h"
#include "game/actors/ZelvorStructure.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/EndClaims.h"
#include "game/match/LeftAlone.h"
#include "game/match/Lives.h"
#include "game/match/MatchMemory.h"
#include "game/match/results/PlayedLevel.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"

namespace {

/// For what has happened in the level to reach a newcomer.
constexpr float SecondsToArrive = 1;
// Bounds the durations that come over the network, in `JoinGame` and `SetDuration`. It is more
// than eleven days.
constexpr float LongestMatch = 1e6f;

// Times below zero show as zero: 125 gives "02:05", and -3 gives "00:00".
std::string MinutesAndSeconds(float seconds) {
    const TimeSpan span = TimeSpan::FromSeconds(std::max(seconds, 0.0f));
    return ClockText({span.Minutes(), span.Seconds()});
}

/// The level was set up for another one. What the player has spent already stays spent.
void ChangeDifficulty(GameControllerBase& hub, AppSettings::Difficulty difficulty) {
    // Read before the difficulty changes, because the amount depends on it. With 500 at first and
    // 300 of it spent, 200 are left; if the new difficulty gives 400, the purse falls by 100 to
    // 100.
    const float mineralsBefore = hub.GetInitialResources(false);
    AppSettings::instance->difficulty = difficulty;
    if (!hub.waveManager)
        return;
    hub.purse.minerals += hub.GetInitialResources(false) - mineralsBefore;
    if (WorldBuilder::instance)
        WorldBuilder::instance->RefreshWaves();
    else if (const std::optional<WaveManagerConfig> config = hub.waveManager->ReadWaves())
        hub.waveManager->LoadConfig(*config);
}

/// Looked for by the master again and again: the last two may fall on different peers at the same moment, or
/// the last who lives may leave.
void EndForTeamWithoutLives(GameControllerBase& hub) {
    const AppSettings& settings = *AppSettings::instance;
    // In a free-for-all the list stays empty, since there each player asks for their own end.
    const std::vector<int> losers = ModeNow().IsFreeForAll() ? std::vector<int>() : TeamsWithoutLives();
    if (losers.empty())
        return;
    // Two losing teams make a draw. With one, the other wins: if team 0 is out, 1 - 0 names team
    // 1.
    if (settings.IsPlayingInTeams())
        hub.SetGameEndedTeams(losers.size() > 1 ? MatchScores::Draw : 1 - losers.front());
    else
        hub.SetGameEnded(false);
}

/// The same, since any peer may be the master by then.
void EndForRivalsWhoLeft(GameControllerBase& hub) {
    // While seconds remain, the rivals may still come back and nothing is asked.
    if (const std::optional<LeftAlone> alone = LeftAlone::Find(); alone && alone->seconds <= 0)
        hub.SetGameEndedTeams(alone->side);
}

}  // namespace

void GameControllerBase::Describe(ClassOf<GameControllerBase>& it) {
    it.Inherits<MatchRules>();
    it.Field("announceWaves", &GameControllerBase::announceWaves);
    it.Field("MainObjective", &GameControllerBase::MainObjective);
    it.Field("DropshipPoints", &GameControllerBase::DropshipPoints);
    it.Field("leaderBoardId", &GameControllerBase::leaderBoardId);
    it.Field("leaderBoardKey", &GameControllerBase::leaderBoardKey);
    it.Field("matchTimer", &GameControllerBase::matchTimer);

    it.Event("GameStarted", &GameControllerBase::GameStarted);
    it.Event("GamePaused", &GameControllerBase::GamePaused);
    it.Event("GameResumed", &GameControllerBase::GameResumed);
    it.Event("GameEnded", &GameControllerBase::GameEnded);
    it.Event("StageEnded", &GameControllerBase::StageEnded);
    it.Event("ObjectiveChanged", &GameControllerBase::ObjectiveChanged);
    it.Event("CheckPointReached", &GameControllerBase::CheckPointReached);
    it.Event("ResearchCompleted", &GameControllerBase::ResearchCompleted);
    it.Event("ShowSpawnLimits", &GameControllerBase::ShowSpawnLimits);
    it.Event("HideSpawnLimits", &GameControllerBase::HideSpawnLimits);
    it.Method("StartGameBase", &GameControllerBase::StartGameBase);
    it.Method("SetGameEnded", &GameControllerBase::SetGameEnded);

    // The three calls open to anyone look at `network->Caller()` themselves. The others have no
    // such test in their bodies and depend on `From::Master`.
    it.Remote("StartGame", &GameControllerBase::StartGame, From::Anyone);
    it.Remote("JoinGame", &GameControllerBase::JoinGame, From::Master);
    it.Remote("PauseGame", &GameControllerBase::PauseGame, From::Master);
    it.Remote("ResumeGame", &GameControllerBase::ResumeGame, From::Master);
    it.Remote("ResetGame", &GameControllerBase::ResetGame, From::Master);
    it.Remote("GetRoomProperties", &GameControllerBase::GetRoomProperties, From::Master);
    it.Remote("EndGame", &GameControllerBase::EndGame, From::Anyone);
    it.Remote("SetDuration", &GameControllerBase::SetDuration, From::Master);
    it.Remote("SetWinnerTeam", &GameControllerBase::SetWinnerTeam, From::Master);
    it.Remote("SetNetworkGameVictory", &GameControllerBase::SetNetworkGameVictory, From::Master);
    it.Remote("SetNetworkGameDefeat", &GameControllerBase::SetNetworkGameDefeat, From::Master);
    it.Remote("SetStructureParametersNetworked", &GameControllerBase::SetStructureParametersNetworked,
              From::Anyone);
}

bool GameControllerBase::IsRunning() {
    return instance && AppSettings::instance->gameState == GameState::GameInProgress;
}

void GameControllerBase::OnCreated() {
    instance = *this;
    network->PlayerInScene.Add(*this, &GameControllerBase::Welcome);
    network->MasterChanged.Add(*this, &GameControllerBase::FollowNewMaster);
}

void GameControllerBase::OnFirstFrame() {
    AppSettings& settings = *AppSettings::instance;
    const PlaceRecord& place = PlaceRules::Here();
    // A guest has chosen nothing, or something else. In the lobby the choice of the next one stays.
    if (network->Client().IsOnline() && place.hasMatch)
        settings.currentLevel = PlayedLevel() ? std::optional(*PlayedLevel()) : std::nullopt;
    // The game was started in this level, so no menu has chosen its mode.
    if (!settings.currentLevel && !network->Client().IsOnline())
        settings.PrepareSoloMatch(object.GetScene()->Name());
    // The checkpoint outlives a level, so a place without a match clears it. Otherwise the next
    // staged match would go on from an old stage.
    if (!place.hasMatch)
        *checkpoint = 0;
    if (const Ref<CoreSceneLoader> loader = CoreSceneLoader::instance)
        loader->ChosenToRestart.Add(*this, &GameControllerBase::SetRoomPropertiesFromConfig);
    MatchRules::OnFirstFrame();
    PreloadWhatMayCome();

    // It stays off only where a match has to be started and is either versus or against the hive.
    if (ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->materializerEnabled =
            !place.needsStart || (!settings.IsPlayingInVersusMode() && !ModeNow().isAgainstHive);
    // The mode can only silence the waves; a scene that has turned them off keeps them off.
    announceWaves = announceWaves && ModeNow().announcesWaves;
    // All others have left while this level was loading.
    if (IsRunning() && IsMine() && !matchStarted && place.needsStart)
        Delay(SecondsToArrive, &GameControllerBase::TakeOver);
}

void GameControllerBase::PreloadWhatMayCome() const {
    const Ref<Preload> preload = object.Get<Preload>();
    if (!preload)
        return;
    std::vector<std::string> names = waveManager->enemyKinds;
    for (const StructureData& row : AppSettings::instance->structuresConfig.structures)
        names.insert(names.end(), {row.prefab, row.previsPrefab});
    // Names without a template in the content are passed over, so a row may leave one of its
    // prefabs out.
    for (const std::string& name : names)
        if (Game::Current()->content.Templates().contains(name))
            preload->templates.push_back(name);
}

void GameControllerBase::OnFrame() {
    MatchRules::OnFrame();
    if (!IsRunning())
        return;
    // `before` is the time of the last frame. The checks below run when a whole second is passed:
    // from 4.99 to 5.01 they do, from 5.01 to 5.03 they don't.
    const float before = std::exchange(gameDuration, gameDuration + FrameTime());
    if (IsMine() && std::floor(before) < std::floor(gameDuration)) {
        EndForTeamWithoutLives(*this);
        EndForRivalsWhoLeft(*this);
    }
    // From above that key is an order.
    if (AppSettings::instance->GodMode && input->Get(Key::V).wentDown && !RTSViewController::instance)
        SetGameEnded(true);
}

// ---- Start and pause

void GameControllerBase::StartGameBase() {
    if (hasEnded)
        return;
    if (MatchMakerController::IsOpponentMissing())
        return ZelvorPlayerController::instance->HUD->ShowOpponentIsMissing();
    // The state comes first, because `SetRoomPropertiesFromConfig` writes it into the room.
    AppSettings::instance->gameState = GameState::GameInProgress;
    SetRoomPropertiesFromConfig();
    Call(To::All, &GameControllerBase::StartGame);
}

void GameControllerBase::StartGame() {
    const bool isFromMaster = network->Caller().isMaster;
    // Any player may press "Start". The stages after that are the master's.
    if (hasEnded || (matchStarted && !isFromMaster))
        return;
    // At a later stage the match may still be paused, and the master's start ends that too.
    if (isFromMaster)
        ResumeGame();
    // Has to come before `Begin`, which sets `matchStarted`. Later stages skip it.
    if (!matchStarted)
        SeeWhoIsAlone();
    // Passing the present duration keeps the clock going across stages: a stage that starts at 300
    // seconds goes on from 300.
    Begin(gameDuration);
    // The guest who pressed could not tell the list of rooms.
    if (IsMine() && !isFromMaster)
        SetRoomPropertiesFromConfig();
}

void GameControllerBase::Begin(float secondsAgo) {
    AppSettings::instance->gameState = GameState::GameInProgress;
    matchStarted = true;
    gameDuration = secondsAgo;
    // Set back by the time already played, so a newcomer told of 90 seconds gets a start 90
    // seconds ago.
    startTime = Date::Now() + TimeSpan::FromSeconds(-secondsAgo);
    UpdatePlayerList();
    GameStarted.Raise();
}

void GameControllerBase::PauseGame() {
    // The exchange sets the flag and tells whether it was set before, so a second pause raises no
    // second event. After the end the flag isn't touched at all.
    if (hasEnded || std::exchange(isPaused, true))
        return;
    Game::Current()->clock.scale = 0;
    AppSettings::instance->isPaused = true;
    GamePaused.Raise();
}

void GameControllerBase::ResumeGame() {
    // Clock and setting are put right even if this peer wasn't paused; only the event depends on
    // the flag. Unlike `PauseGame`, this also works after the end, where `Finish` needs it.
    Game::Current()->clock.scale = 1;
    AppSettings::instance->isPaused = false;
    if (std::exchange(isPaused, false))
        GameResumed.Raise();
}

// ---- Newcomers and new masters

void GameControllerBase::Welcome(int player) {
    // The master has nothing to tell itself, though `TakeOver` calls this for everybody in the
    // room.
    if (!IsMine() || player == network->Room().Me().number)
        return;
    Call(Receivers::Player(player), &GameControllerBase::JoinGame, AppSettings::instance->gameState,
         gameDuration, isPaused);
}

void GameControllerBase::JoinGame(GameState state, float seconds, bool paused) {
    // The welcome may have set out before the start, and arrive behind it.
    if (hasEnded || (matchStarted && state == GameState::WaitingToStart))
        return;
    // Who comes after the end has earned nothing; `MatchMemory` shows them the board.
    hasEnded = state == GameState::GameEnded;
    AppSettings::instance->gameState = state;
    // The time is held between 0 and `LongestMatch`. A value that is not a number fails the
    // comparison and becomes 0 as well.
    if (state == GameState::GameInProgress && !matchStarted)
        Begin(seconds > 0 ? std::min(seconds, LongestMatch) : 0);
    // Comes after `Begin`, so that listeners hear of the start before the pause. For a match that
    // has ended, `PauseGame` does nothing.
    if (paused)
        PauseGame();
}

void GameControllerBase::FollowNewMaster() {
    LogInfo("Master switched");
    masterLeft = true;
    if (!PlaceRules::Here().outlastsMaster)
        return network->Disconnect();
    // Only a master can send the call to resume, and the one that paused is gone, so each peer
    // does it for itself.
    if (isPaused)
        ResumeGame();
    const AppSettings& settings = *AppSettings::instance;
    if (settings.IsPlayingInVersusMode() && settings.gameState == GameState::WaitingToStart)
        if (const Ref<InGameMenuUIController> menu = FindFirst<InGameMenuUIController>())
            menu->ActivateBotButtons();
    // The request may have been lost with the old master, so it goes to the new one, which may be
    // this peer. `AskForEnd` drops it if the end has come through meanwhile.
    if (askedEnd)
        AskForEnd(*askedEnd);
    if (IsMine())
        TakeOver();
}

void GameControllerBase::TakeOver() {
    // Tested here too, since the delayed call from `OnFirstFrame` may come when the match is
    // already over.
    if (!IsRunning() || !PlaceRules::Here().needsStart)
        return;
    // The old master may have left before its start or welcome reached this peer.
    if (!matchStarted)
        Begin(gameDuration);
    // The waves of that difficulty were in a file of the master who has left.
    if (AppSettings::instance->difficulty == AppSettings::Difficulty::Custom)
        return SetGameEnded(true);
    if (waveManager)
        waveManager->TakeOver();
    // The last master may have left before it had welcomed everybody.
    for (const auto& [number, player] : network->Room().Players())
        Welcome(number);
}

// ---- The end

void GameControllerBase::SetGameEnded(bool victory) {
    AskForEnd({victory, Undecided});
}

void GameControllerBase::SetGameEndedTeams(int winnerTeam) {
    AskForEnd({true, winnerTeam});
}

void GameControllerBase::AskForEnd(End end) {
    if (hasEnded)
        return;
    // Kept so that `FollowNewMaster` can ask again.
    askedEnd = end;
    Call(To::Master, &GameControllerBase::EndGame, end.victory, end.winnerTeam);
}

// Only the master acts on this. Its own requests pass at once; a guest's must come during a
// running match and agree with what the master sees. A refused request gets no answer, and the
// asker may simply ask again.
void GameControllerBase::EndGame(bool victory, int winnerTeam) {
    const Sender asker = network->Caller();
    if (!IsMine() || hasEnded ||
        !(asker.isMaster || (IsRunning() && IsEndFounded(asker.player, victory, winnerTeam))))
        return;
    const std::optional<LeftAlone> alone = LeftAlone::Find();
    // `SetGameEnded` names no winner. Where players fight each other the leading team is put in,
    // and the check for absent rivals is then skipped. In the other cases, with side 1 left alone,
    // a request for team 0 is turned down and one for team 1 goes through.
    if (winnerTeam == Undecided && AppSettings::instance->IsPlayingInVersusMode())
        winnerTeam = LeadingTeam();
    // It is asked for again until the others are back, or given up.
    else if (alone && winnerTeam != alone->side)
        return;
    // Clocks differ by a frame or the way of a message, which the boards would show as a second.
    Call(To::All, &GameControllerBase::SetDuration, std::round(gameDuration));
    // Duration and winner have to go out before the result. `Finish` sets `hasEnded`, after which
    // both setters ignore what they are told, and it reads `WinnerTeam` to decide who has won.
    if (winnerTeam != Undecided)
        Call(To::All, &GameControllerBase::SetWinnerTeam, winnerTeam);
    Call(To::All,
         victory ? &GameControllerBase::SetNetworkGameVictory : &GameControllerBase::SetNetworkGameDefeat);
}

bool GameControllerBase::IsDrawn() const {
    return hasEnded && AppSettings::instance->IsPlayingInVersusMode() && WinnerTeam == Draw;
}

void GameControllerBase::SetDuration(float seconds) {
    // Negative values, and those that are not a number, leave the local time as it is.
    if (!hasEnded && seconds >= 0)
        gameDuration = std::min(seconds, LongestMatch);
}

void GameControllerBase::SetWinnerTeam(int winnerTeam) {
    if (!hasEnded)
        WinnerTeam = winnerTeam;
}

void GameControllerBase::Finish(bool victory) {
    // Only the first result counts, so `GameEnded` is raised once however many calls arrive.
    if (std::exchange(hasEnded, true))
        return;
    AppSettings& settings = *AppSettings::instance;
    settings.gameState = GameState::GameEnded;
    // In versus mode `victory` is ignored, and each peer compares the winner with its own team.
    // After a draw this is false for everybody.
    LastGameWon = settings.IsPlayingInVersusMode() ? WinnerTeam == MyTeam() : victory;
    // Follows the change of `gameState`, so that the room shows the match as ended.
    if (IsMine())
        SetRoomPropertiesFromConfig();
    // Before the event, so that its listeners find the clock running even if the match ended in a
    // pause.
    ResumeGame();
    GameEnded.Raise();
}

// ---- Time

std::string GameControllerBase::GetGameDuration() const {
    // `gameDuration` also counts the seconds of the start, which are taken off here. Until they
    // are over, this shows "00:00".
    return MinutesAndSeconds(gameDuration - SecondsOfStart());
}

std::string GameControllerBase::GetGameTimer() const {
    return MinutesAndSeconds(waveManager->gameCountDown);
}

std::string GameControllerBase::GetWaveTimer() const {
    return MinutesAndSeconds(waveManager->waveCountdown);
}

// ---- The room

void GameControllerBase::SetRoomPropertiesFromConfig() {
    const AppSettings& settings = *AppSettings::instance;
    ValueTable properties = ModeProperties();
    properties.insert(
        {RoomKeys::GameState.Is(settings.gameState), RoomKeys::FillBots.Is(settings.fillPvPWithBots)});
    network->Client().SetRoomProperties(properties);
}

void GameControllerBase::GetRoomProperties() {
    TakeMode(NetUtils::RoomProperties());
    // An entry that is missing compares as false, just like a negative one, so `matchTimer` then
    // keeps its value.
    if (const std::optional<float> seconds = RoomKeys::Timer.Read(); seconds >= 0)
        matchTimer = *seconds;
    const AppSettings& settings = *AppSettings::instance;
    // Once the match has begun, the difficulty stays, because a change reloads the waves and
    // shifts the minerals.
    if (const auto difficulty = RoomKeys::Difficulty.Read();
        difficulty && difficulty != settings.difficulty && settings.gameState == GameState::WaitingToStart)
        ChangeDifficulty(*this, *difficulty);
}

// ---- For all peers

void GameControllerBase::SetStructureParameters(int teamId, int viewId) {
    // The remote method takes the view first and the team second, the other way round from this
    // one.
    Call(To::AllBuffered, &GameControllerBase::SetStructureParametersNetworked, viewId, teamId);
    const Ref<MatchMemory> memory = object.Get<MatchMemory>();
    if (const Ref<ZelvorActor> built = memory ? ZelvorActor::Find(viewId) : nullptr)
        memory->AddWork(*built);
}

void GameControllerBase::SetStructureParametersNetworked(int viewId, int teamId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    const Sender sender = network->Caller();
    // By the time a newcomer hears of it, its builder may have left, and come back under another number.
    const bool isTheirs = view && (view->Owner() == sender.player || CreatorOf(viewId) == sender.player);
    if (!view || !(sender.isMaster || isTheirs) || !MayCaller::Join(teamId))
        return;
    // The team is set before the structure is activated, so that it starts work on the right side.
    if (const Ref<ZelvorActor> actor = view->object.Get<ZelvorActor>())
        actor->teamId = teamId;
    if (const Ref<ZelvorStructure> structure = view->object.Get<ZelvorStructure>())
        structure->ActivateStructure();
}

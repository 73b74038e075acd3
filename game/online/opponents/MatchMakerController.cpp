/*
 * Brings two players together through the matchmaking service and follows them through their
 * matches, as a state machine driven by OnFrame. Enter sets a state with its clocks, Search gets a
 * match record into `info`, Poll reads its status into `match`, and Follow turns that into the
 * next state. GoToRoom travels, LookAround notices the arrival, and events of the hub lead to
 * Playing and GameEnded. Answers come in later frames, so Poll and GoToRoom check after waiting
 * whether their match still stands.
 */
#include "game/online/opponents/MatchMakerController.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/scenery/GameScreen.h"
#include "engine/text/Md5.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "game/editor/WorldEditor.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/match/GameControllerBase.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/opponents/BelowAim.h"
#include "game/online/opponents/MatchMakerPopUpController.h"
#include "game/online/service/Nick.h"
#include "game/online/service/ServicePaths.h"

namespace {

using State = MatchMakerController::State;

// For this long the outcome of the last try stays on show, before the next search clears it.
constexpr float SecondsBetweenSearches = 3;

/// How long a state lasts at most, and how often the service is asked in it.
struct Pace {
    float patience, interval;
};
// The endless patience does not even shrink: floats near 1e9 lie 64 apart, so taking off the time
// of a frame rounds back to the same value.
Pace PaceOf(State state) {
    constexpr float Endless = 1e9f;
    switch (state) {
        case State::WaitingForPlayers:
            return {20, 1};
        case State::WaitingForPlayersDelayed:
            return {Endless, 15};
        default:
            return {60, 1};
    }
}

std::string ActiveScene() {
    return Game::Current()->scenes.Active().Name();
}

// In these states, OnFrame neither counts down nor asks the service.
bool IsIdle(State state) {
    return state == State::RequestingMatch || state == State::Playing || state == State::GameEnded;
}
/// In the room, before the start.
bool IsWaitingInRoom(State state) {
    return state == State::GameCreated || state == State::JoinedGame;
}
/// On the way to there, or waiting there.
bool IsTravelling(State state) {
    return state == State::CreatingGame || state == State::JoiningInitiated || state == State::JoiningGame ||
           state == State::LoadingGame || IsWaitingInRoom(state);
}
/// The player may do whatever they like meanwhile.
bool IsInBackground(State state) {
    return state == State::WaitingForPlayersDelayed || state == State::JoinConfirmation;
}

// A record without Result is over whatever its status says.
bool IsOver(const wsGetMatchStatus& match) {
    return !match.Result || match.Status == "Canceled" || match.Status == "TimeOut" ||
           match.Status == "Rejected";
}

// `room` is empty until GoToRoom sets it, so before that this player is in no room of a match,
// even when in some other session.
bool IsIn(const std::string& room) {
    return !room.empty() && network->Client().IsOnline() && network->Client().IsInRoom() &&
           network->Room().Name() == room;
}

bool HasAvatar(const std::pair<const int, RoomPlayer>& player) {
    return PlayerKeys::CViewId.In(player.second.properties).value_or(0) != 0;
}

}  // namespace

void MatchMakerController::Describe(ClassOf<MatchMakerController>& it) {
    it.Field("leaderBoardKey", &MatchMakerController::leaderBoardKey);
    it.Field("mapName", &MatchMakerController::mapName);
    it.Field("alertPopUpPrefab", &MatchMakerController::alertPopUpPrefab);
}

void MatchMakerController::OnCreated() {
    // A second controller adds no handlers, so each event is dealt with once.
    if (instance)
        return;
    instance = *this;
    // Scenes that are loaded on top of another don't count as a change of place.
    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene& loaded, SceneMode mode) {
        if (mode == SceneMode::Replace)
            OnSceneLoaded(loaded.Name());
    });
    network->PlayerLeft.Add(*this, [this](const RoomPlayer&, Ending) { OnPlayerLeft(); });
}

// ---- How far it is

bool MatchMakerController::AreBothThere() const {
    return info && IsIn(room) && std::ranges::any_of(network->Room().Players(), [this](const auto& player) {
               return IsOpponent(player.second);
           });
}

bool MatchMakerController::IsOpponent(const RoomPlayer& player) const {
    // The number rules out this player; the name is compared in its cleaned form, as the room has
    // it.
    return player.number != network->Room().Me().number && player.nick == CleanName(Opponent());
}

std::string MatchMakerController::Opponent() const {
    if (!info)
        return "";
    // With PlayerFound, this player has come upon the request of another, who is its Player1.
    // Otherwise their own request is out, and whoever took it up is known only once Poll has read
    // a status; until then the name is empty.
    return info->PlayerFound ? info->Player1 : match.Player2;
}

void MatchMakerController::SetRating(int rating) {
    playerRating = std::to_string(rating);
    Changed.Raise();
}

bool MatchMakerController::IsSearching() const {
    return !IsIdle(currentState) && !IsInBackground(currentState) && !IsTravelling(currentState);
}

float MatchMakerController::ShareWaited() const {
    // With 15 of 20 seconds left, this is 0.25.
    return std::clamp(1 - timeLeft / PaceOf(currentState).patience, 0.0f, 1.0f);
}

bool MatchMakerController::IsOpponentMissing() {
    if (!instance || !IsWaitingInRoom(instance->currentState))
        return false;
    const auto& players = network->Room().Players();
    // Someone who is in the room but has no avatar yet is still missing.
    return players.size() < 2 || !std::ranges::all_of(players, HasAvatar);
}

bool MatchMakerController::IsDuel() {
    return instance && (IsTravelling(instance->currentState) || instance->currentState == State::Playing);
}

std::string MatchMakerController::PriceOfPlaying() {
    return GameControllerBase::IsRunning() ? "\n" + LocalizationManager::GetText("PlayingLeavesMatch") : "";
}

// Restarts both clocks and drops a planned search, so whoever plans one sets `untilSearch` after
// this. `scene` keeps where the state began, by which OnFrame notices that the player has gone
// elsewhere.
void MatchMakerController::Enter(State state, const std::string& why) {
    currentState = state;
    outcome = why;
    timeLeft = PaceOf(state).patience;
    untilPoll = PaceOf(state).interval;
    untilSearch = 0;
    scene = ActiveScene();
    Changed.Raise();
}

// The routines are stopped first, so that no late answer fills the cleared records again. Whatever
// the service is to hear about this match has to be told before, since Tell takes the id from
// `info`.
void MatchMakerController::ResetStates(const std::string& why) {
    isNameTaken = false;
    asking.Stop();
    polling.Stop();
    info.reset();
    match = {};
    room.clear();
    matches = 0;
    Enter(State::RequestingMatch, why);
}

void MatchMakerController::OnFrame() {
    const float seconds = Game::Current()->clock.RealFrameTime();
    // The page may be set while a level is still open; it waits for the menu, and the exchange
    // lets it open only once.
    if (!pageToOpen.empty() && MainMenuController::instance)
        MainMenuController::instance->OpenTab(MainMenuController::Section::Join,
                                              std::exchange(pageToOpen, ""));
    // Who is in the midst of something else is asked again first, and who has left since wants none.
    if (untilSearch > 0 && (untilSearch -= seconds) <= 0 && ActiveScene() == scene)
        return scene == CoreSceneLoader::MenuScene ? SendNewMatchRequest() : KeepWaiting();
    if (IsIdle(currentState))
        return;
    // Who leaves the menu while the other is asked doesn't want that match any more.
    if (!IsTravelling(currentState) && !IsInBackground(currentState) && ActiveScene() != scene)
        return SendCancelRequest();
    // Who leaves it without having said whether to be told later is told only if they always want to be.
    if (currentState == State::WaitingForPlayersDelayed && !outcome.empty() &&
        scene == CoreSceneLoader::MenuScene && ActiveScene() != scene &&
        !AppSettings::instance->alwaysNotifyPvPGames)
        return SendCancelRequest();
    // Before the clock is looked at, so that an arrival or an opponent in the room gives new time
    // in the same frame.
    LookAround();
    if ((timeLeft -= seconds) <= 0)
        return GiveUpWaiting();
    // While an answer is still out, the clock stays below zero, and the next question goes out as
    // soon as that one is done.
    if ((untilPoll -= seconds) >= 0 || !polling.IsDone())
        return;
    untilPoll = PaceOf(currentState).interval;
    // Without a record there is nothing to ask about, as after a search that failed in the
    // background, so the search itself is repeated.
    if (info)
        polling = Start(Poll(info->MatchId));
    else if (asking.IsDone())
        asking = Start(Search());
}

// ---- Searching

void MatchMakerController::SendNewMatchRequest() {
    ResetStates();
    Enter(State::WaitingForPlayers);
    asking = Start(Search());
}

Routine MatchMakerController::Search() {
    const std::string& nick = CoreUser::instance->GetNickName();
    const WebCall call =
        WebApi::instance->Send(ServicePaths::Matchmaking, {{"a", "RequestNewMatch"},
                                                           {"g", AppSettings::instance->RequestsGameID},
                                                           {"u", nick},
                                                           {"r", playerRating}});
    co_await call;
    const auto reply = FetchedRecord<wsRequestNewMatch>(call.Reply());
    // In the background it is asked for again and again.
    const bool isInBackground = IsInBackground(currentState);
    if (!reply && !isInBackground) {
        isNameTaken = reply.Problem().status == ServiceProblem::Taken;
        Enter(State::RequestingMatch, reply.Problem().TextForMenu());
    }
    if (!reply)
        co_return;
    // Also kept when nobody was found: it is then this player's own request, and Poll asks by its
    // id whether somebody has come.
    info = *reply;
    if (info->PlayerFound)
        Enter(isInBackground ? State::JoinConfirmation : State::WaitingForPlayerConfirmation);
}

void MatchMakerController::TakeUp(const wsRequestNewMatch& request) {
    ResetStates();
    info = request;
    // Makes Opponent() name Player1, and puts this player in the part of the one who creates the
    // room.
    info->PlayerFound = true;
    Enter(State::WaitingForPlayerConfirmation);
    // The other may take a minute to answer.
    pageToOpen = "Opponent";
}

void MatchMakerController::SearchAgain(const std::string& why) {
    // The name can be filled in here because `info` is kept until the next search begins.
    Enter(State::RequestingMatch, WithName(why, Opponent()));
    untilSearch = SecondsBetweenSearches;
}

void MatchMakerController::KeepWaiting() {
    // Who waits already keeps the request that is out, and only the state is entered anew. From
    // anywhere else, the old match is dropped and a search begins.
    const bool isWaiting = currentState == State::WaitingForPlayersDelayed;
    if (!isWaiting)
        ResetStates();
    Enter(State::WaitingForPlayersDelayed);
    if (!isWaiting)
        asking = Start(Search());
}

void MatchMakerController::SendCancelRequest(const std::string& why) {
    // Whoever was asked and says no rejects; whoever backs out of their own doing cancels. During
    // the first search there may be no id yet, so the requests are withdrawn by the player's name
    // instead.
    const bool isAsked = currentState == State::JoinConfirmation && info && !info->PlayerFound;
    if (info && !IsIdle(currentState))
        Tell(isAsked ? "Rejected" : "Canceled");
    else if (currentState == State::WaitingForPlayers)
        Start(Ask(ServicePaths::Matchmaking, {{"a", "CancelRequests"},
                                              {"g", AppSettings::instance->RequestsGameID},
                                              {"u", CoreUser::instance->GetNickName()}}));
    ResetStates(why);
}

void MatchMakerController::Refuse(const std::string& why) {
    SendCancelRequest(why);
    // The pop-up tells the reason where the menu can't.
    if (ActiveScene() != CoreSceneLoader::MenuScene)
        ShowPopUp();
}

void MatchMakerController::GiveUpWaiting() {
    switch (currentState) {
        case State::WaitingForPlayers:
            // Elsewhere, it was an appointment.
            if (scene != CoreSceneLoader::MenuScene)
                return SendCancelRequest(LocalizationManager::GetText("THE REQUEST HAS EXPIRED"));
            // It still can be found, also while the player is asked what to do.
            return Enter(State::WaitingForPlayersDelayed,
                         LocalizationManager::GetText("Nobody is searching") + "<br>" +
                             LocalizationManager::GetText("WhoCanMeet"));
        // The other has found out nothing yet, so the service is told before the next search is
        // planned.
        case State::WaitingForPlayerConfirmation:
            Tell("TimeOut");
            return SearchAgain("{0} did not answer");
        case State::JoinConfirmation:
            return SendCancelRequest();
        // For those who have agreed or are on the way. LookAround keeps renewing the time while
        // both are in the room, so this comes only if one is missing.
        default:
            Tell("Canceled");
            return EndSearch("{0} did not come");
    }
}

void MatchMakerController::EndSearch(const std::string& why) {
    // Read before Enter, which changes the state that it depends on.
    const bool wasTravelling = IsTravelling(currentState);
    Enter(State::RequestingMatch, WithName(why, Opponent()));
    if (!wasTravelling || ActiveScene() == CoreSceneLoader::MenuScene)
        return;
    // Set before leaving, because OnSceneLoaded hands the outcome on to the menu only if a page is
    // due.
    pageToOpen = "Opponent";
    CorePhotonLauncher::LeaveSession();
}

// ---- What the service says

Routine MatchMakerController::Poll(std::string id) {
    const WebCall call =
        WebApi::instance->Send({.path = ServicePaths::Matchmaking,
                                .query = {{"a", "GetMatchStatus"}, {"id", id}, {"room", "1"}},
                                .isBackground = IsInBackground(currentState)});
    co_await call;
    const auto reply = FetchedRecord<wsGetMatchStatus>(call.Reply());
    // The match may have been dropped or replaced during the wait, and an answer about the old one
    // must not move the new one.
    if (!reply || !info || info->MatchId != id)
        co_return;
    match = *reply;
    Follow(match.Status);
}

void MatchMakerController::Follow(const std::string& status) {
    const bool isOver = IsOver(match);
    // Nobody has said no: their game has crashed or was cut off, or nobody has answered.
    const bool isSilent = status == "TimeOut";
    switch (currentState) {
        // In the foreground the player is searching anyway, so a find is agreed to without a
        // question. A request that has ended is replaced by a new one.
        case State::WaitingForPlayers:
            if (status == "Found")
                AgreeToMatch();
            else if (isOver)
                asking = Start(Search());
            return;
        // A find during loading is left alone; a later poll brings it up again if it still stands.
        case State::WaitingForPlayersDelayed:
            if (status == "Found" && ActiveScene() != CoreSceneLoader::LoaderScene)
                Enter(State::JoinConfirmation);
            else if (isOver)
                asking = Start(Search());
            return;
        case State::JoinConfirmation:
            if (!isOver)
                return;
            // To be asked again when the next one comes.
            Enter(State::WaitingForPlayersDelayed,
                  WithName(isSilent ? "THE REQUEST HAS EXPIRED" : "CANCELED THE GAME", Opponent()));
            asking = Start(Search());
            return;
        // The one who found the other's request creates the room once that one has accepted. The
        // other waits in WaitingToStart until the status is "Created", and only then follows.
        case State::WaitingForPlayerConfirmation:
            if (status == "Accepted")
                Start(GoToRoom(true));
            else if (isOver)
                SearchAgain(isSilent ? "{0} did not answer" : "{0} does not want to play now");
            return;
        // Once both are in the room, an end reported by the service no longer breaks up the match.
        default:
            if (currentState == State::WaitingToStart && status == "Created")
                Start(GoToRoom(false));
            else if (currentState == State::WaitingToStart && status == "Found" && asking.IsDone())
                // The service has not heard it.
                asking = Start(TellAgreed());
            else if (isOver && !IsIdle(currentState) && !AreBothThere())
                EndSearch(isSilent ? "{0} did not come" : "CANCELED THE GAME");
    }
}

void MatchMakerController::AgreeToMatch() {
    Enter(State::WaitingToStart);
    asking = Start(TellAgreed());
}

Routine MatchMakerController::TellAgreed() {
    const WebCall call = WebApi::instance->Send(
        ServicePaths::Matchmaking, {{"a", "SetMatchStatus"}, {"s", "Accepted"}, {"id", info->MatchId}});
    co_await call;
    // Only a clear no ends it. If the request itself fails, the state stays, and Follow sends the
    // agreement again when it next reads "Found".
    const auto reply = FetchedRecord<wsChangeMatchStatusRequest>(call.Reply());
    if (reply && !reply->Result)
        Enter(State::RequestingMatch, LocalizationManager::GetText("THE REQUEST HAS EXPIRED"));
}

void MatchMakerController::Tell(const std::string& status) {
    if (info)
        WebApi::instance->Tell(ServicePaths::Matchmaking,
                               {{"a", "SetMatchStatus"}, {"s", status}, {"id", info->MatchId}});
}

Routine MatchMakerController::Ask(std::string path, WebApi::Query query) {
    // Path and query are the routine's own copies, since it goes on after the caller has returned.
    const WebCall call = WebApi::instance->Send(path, query);
    co_await call;
    LogInfo("jsonResponse: " + call.Reply().body);
}

void MatchMakerController::NotifyDiscordRequest(bool isPvP) {
    if (HasName())
        Start(
            Ask(ServicePaths::Matchmaking, {{"a", isPvP ? "NotifyDiscord" : "NotifyDiscordCoOp"},
                                            {"st", std::string(NameOf(AppSettings::instance->currentStore))},
                                            {"u", CoreUser::instance->GetNickName()}}));
}

// ---- Being asked

void MatchMakerController::Accept() {
    // Who found the other's request still needs that player's word; who was found only has to give
    // their own.
    if (info->PlayerFound)
        Enter(State::WaitingForPlayerConfirmation);
    else
        AgreeToMatch();
}

// ---- Into the room

Routine MatchMakerController::GoToRoom(bool isCreator) {
    // Leaves the state in which Follow would start this trip, so that the same status read again
    // starts no second one.
    Enter(isCreator ? State::CreatingGame : State::LoadingGame);
    if (WorldEditor::instance) {
        // Saving takes longer than a frame may.
        CoreSceneLoader::instance->ShowLoadingScreen();
        co_await Until([] { return gameScreen->isCovered; });
        // The match may have been called off while the screen was closing. The loading screen then
        // goes, unless a scene is being loaded behind it.
        if (!IsTravelling(currentState)) {
            if (!network->IsLoadingScene())
                CoreSceneLoader::instance->HideLoadingScreen();
            co_return;
        }
        // Asked again, as the editor may have gone during the wait.
        if (WorldEditor::instance)
            WorldEditor::instance->SaveAtOnce();
    }
    AppSettings& settings = *AppSettings::instance;
    settings.isSinglePlayer = false;
    settings.allowPvPAliens = true;
    settings.fillPvPWithBots = false;
    // Whatever either has played before.
    settings.currentPlanetID = -1;
    settings.difficulty = AppSettings::Difficulty::Normal;
    // Also for the tip on the way there.
    ChooseMode(GameType::CaptureTheFlag);
    // Only the creator names a map; the other passes none.
    std::optional<SessionMap> map;
    if (isCreator)
        map = SessionMap{.level = mapName, .title = settings.GetMapName(mapName)};
    // Older services have none.
    room = match.Room.empty() ? info->MatchId : match.Room;
    CorePhotonLauncher::MeetIn(room, {WebApi::instance->HostName(), match.Port}, map);
}

void MatchMakerController::LookAround() {
    const std::string now = ActiveScene();
    // Arrived means all of this at once: a hub, no loading scene, and the very room that GoToRoom
    // has set.
    const bool isInLevel =
        GameControllerBase::instance && now != CoreSceneLoader::LoaderScene && info && IsIn(room);
    if (currentState == State::CreatingGame && isInLevel) {
        // Enter comes before AttendMatch, which may go straight on to Playing if the match is
        // running; the other way round, that would be undone. "Created" is what the other player's
        // Follow waits for.
        Enter(State::GameCreated);
        Tell("Created");
        AttendMatch();
    } else if (currentState == State::LoadingGame && isInLevel) {
        Enter(State::JoinedGame);
        Tell("Playing");
        AttendMatch();
    } else if (IsTravelling(currentState) && AreBothThere()) {
        // They may take their time.
        timeLeft = PaceOf(currentState).patience;
    } else if (currentState == State::JoinConfirmation ||
               (IsSearching() && now != CoreSceneLoader::MenuScene)) {
        // Called frame after frame while there is something to show, so a pop-up that finds no
        // room now comes once there is some.
        ShowPopUp();
    }
}

void MatchMakerController::ShowPopUp() {
    if (!popUp && BelowAim::HasRoom())
        popUp = Create(*alertPopUpPrefab)->Get<MatchMakerPopUpController>();
}

void MatchMakerController::AttendMatch() {
    GameControllerBase& hub = *GameControllerBase::instance;
    hub.GameStarted.Add(*this, &MatchMakerController::OnMatchStarted);
    hub.GameEnded.Add(*this, &MatchMakerController::OnMatchEnded);
    // On arrival the match may be under way already, and its start has then been announced before
    // this player listened.
    if (GameControllerBase::IsRunning())
        OnMatchStarted();
}

void MatchMakerController::AttendNextMatch() {
    // A player still on the way is left to LookAround, which also tells the service of the
    // arrival.
    const bool hasPlayed = currentState == State::Playing || currentState == State::GameEnded;
    if (!GameControllerBase::instance || !(IsWaitingInRoom(currentState) || hasPlayed))
        return;
    // There they choose something else, and perhaps fight side by side.
    if (!PlaceRules::Here().hasMatch)
        return SendCancelRequest();
    // Without the opponent, further matches in this room are no duel and stay uncounted.
    if (hasPlayed && !AreBothThere())
        return Enter(State::GameEnded);
    // Back to waiting in the room, since OnMatchStarted accepts a start only from there or from
    // the way to it.
    if (hasPlayed)
        Enter(network->Room().IsMaster() ? State::GameCreated : State::JoinedGame);
    AttendMatch();
}

void MatchMakerController::OnMatchStarted() {
    if (!IsTravelling(currentState))
        return;
    Enter(State::Playing);
    // The service has heard of the first when both had arrived.
    if (++matches > 1)
        TellLadder({{"a", "again"}});
}

void MatchMakerController::OnPlayerLeft() {
    // Others may come and go, and only the loss of the opponent before the start counts here. In a
    // running match, DuelRoom decides the winner.
    if (IsWaitingInRoom(currentState) && !AreBothThere()) {
        Tell("Canceled");
        EndSearch("{0} has left");
    }
}

void MatchMakerController::OnMatchEnded() {
    if (currentState != State::Playing)
        return;
    Enter(State::GameEnded);
    // Who was cut off plays on alone, and wins nothing.
    if (!GameControllerBase::instance->LastGameWon || !IsIn(room))
        return;
    const RoomPlayer& me = network->Room().Me();
    // Resources are rounded before the score is added: 12.6 and a score of 40 make 13 + 40 = 53.
    const float resources = PlayerKeys::Resources.In(me.properties).value_or(0);
    const int total =
        static_cast<int>(std::nearbyint(resources)) + PlayerKeys::Score.In(me.properties).value_or(0);
    TellLadder({{"hash", Md5(CoreUser::instance->GetNickName() + std::to_string(total) + leaderBoardKey)}});
}

void MatchMakerController::TellLadder(WebApi::Query query) {
    // The first match goes by the bare id. For the id "abc", the second is told as "abc/2", which
    // keeps the matches of one pair apart.
    const std::string id = info->MatchId + (matches > 1 ? "/" + std::to_string(matches) : "");
    query.insert(query.begin(), {{"g", AppSettings::instance->RequestsGameID},
                                 {"p", CoreUser::instance->GetNickName()},
                                 {"p2", Opponent()},
                                 {"id", id}});
    WebApi::instance->Tell("/Games/Api/ladderSubmitMatch.php", query);
}

void MatchMakerController::OnSceneLoaded(const std::string& loaded) {
    if (loaded != CoreSceneLoader::MenuScene)
        return AttendNextMatch();
    if (IsInBackground(currentState))
        return;
    // What was read before is no news any more.
    std::string news = pageToOpen.empty() ? "" : outcome;
    // Told while `info` still stands. After EndSearch the state is idle already, so the service
    // hears nothing twice.
    if (!IsIdle(currentState))
        Tell("Canceled");
    if (IsTravelling(currentState)) {
        // The page says so; a dialog would lie over its button.
        CorePhotonLauncher::trouble->reset();
        news = *CorePhotonLauncher::isOtherVersion ? LocalizationManager::GetText("ServerIsOtherVersion")
                                                   : WithName("{0} did not come", Opponent());
        pageToOpen = "Opponent";
    }
    // There one reads what the match was worth.
    if (currentState == State::Playing || currentState == State::GameEnded)
        pageToOpen = "Ladder";
    // Comes last, because Tell and Opponent() above still need the records. The page to open is
    // not cleared by it, and OnFrame opens that next.
    ResetStates(news);
}

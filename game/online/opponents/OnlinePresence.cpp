/*
 * Keeps this player known to the web service and carries invitations in both directions. OnFrame
 * drives it with two countdowns: a slow one that reports the player and fetches questions, and a
 * quick one that fetches answers while an invitation is open. The routines send a call, wait for
 * it and then change the shared records `invited`, `answered` and `accepted`, which decide what is
 * asked next and what panels show. A yes, given or received, is handed on to MatchMakerController,
 * which does the searching.
 */
#include "game/online/opponents/OnlinePresence.h"

#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/objects/Create.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/opponents/BelowAim.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/opponents/NewMessageNotificationController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/Nick.h"
#include "game/online/service/ServicePaths.h"
#include "game/tutorials/Lessons.h"

namespace {

// Both the text that AnswerOf hands out and the mark of an open invitation: OnFrame, MayInvite and
// GetMessageResponses compare with it. An answer in these very words would count as none.
constexpr const char* NoAnswer = "Waiting for response";
constexpr float SecondsBetweenReports = 15;
/// Only while an invitation is open.
constexpr float SecondsBetweenAnswers = 2;
/// The service forgets an invitation after two minutes.
constexpr double SecondsOfInvitation = 125;

std::string Nick() {
    return CoreUser::instance->GetNickName();
}
std::string GameId() {
    return AppSettings::instance->RequestsGameID;
}
double Now() {
    return Game::Current()->clock.RealNow();
}

// Lobby and menu are told by their scenes, and any other scene counts as a game. So Desert gives
// "In game (co-op)" unless the settings say versus.
const char* Doing(const std::string& scene) {
    if (scene == LobbyLevel)
        return "In lobby";
    if (scene == CoreSceneLoader::MenuScene)
        return "Available";
    return AppSettings::instance->IsPlayingInVersusMode() ? "In game (PvP)" : "In game (co-op)";
}

/// After a yes: there one sees how it goes on. Elsewhere, a pop-up tells it.
void ShowInMenu(const std::string& tab) {
    if (MainMenuController::instance && !MainMenuController::IsInLobby())
        MainMenuController::instance->OpenTab(MainMenuController::Section::Join, tab);
}

}  // namespace

void OnlinePresence::Describe(ClassOf<OnlinePresence>& it) {
    it.Field("messageNotificationPrefab", &OnlinePresence::messageNotificationPrefab);
}

void OnlinePresence::OnCreated() {
    if (instance)
        return;
    instance = *this;
    // Whoever is back from a match can be asked at once.
    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene&, SceneMode) { untilReport = 0; });
}

void OnlinePresence::OnFrame() {
    const float seconds = Game::Current()->clock.RealFrameTime();
    // Nothing is counted down without a name or a host. The first report is therefore due as soon
    // as both are there, not 15 seconds later.
    if (!HasName() || WebApi::instance->Host().empty())
        return;
    // An invitation sent at second 100 goes once the clock is past 225, whether it was answered or
    // not. AnswerOf is empty for that player from then on, and an open one no longer counts in
    // MayInvite.
    std::erase_if(invited, [](const auto& each) { return each.second.sent + SecondsOfInvitation < Now(); });
    const bool isWaiting =
        std::ranges::any_of(invited, [](const auto& each) { return each.second.answer == NoAnswer; });
    // The countdown runs only while somebody still has to answer. If a call takes longer than two
    // seconds, IsDone holds the next one back, and that starts as soon as the former has ended.
    if (isWaiting && (untilAnswers -= seconds) < 0 && listening.IsDone()) {
        untilAnswers = SecondsBetweenAnswers;
        listening = Start(GetMessageResponses());
    }
    // The name lasts as long as the search does, so that no page expects somebody after it has
    // ended or was cancelled.
    if (!MatchMakerController::instance->IsSearching())
        accepted.clear();
    if ((untilReport -= seconds) >= 0)
        return;
    // Who has not decided is here; else nobody could ask a newcomer.
    if (!Saved::Has(AppSettings::notifyPvPGamesPrefKey))
        SetAlwaysNotifyPvPGames(true);
    // Has to come after SetAlwaysNotifyPvPGames, which sets the countdown to 0: the other way
    // round, the next frame would report again.
    untilReport = SecondsBetweenReports;
    // Who is being taught is left alone.
    if (!AppSettings::instance->alwaysNotifyPvPGames || Lessons::instance)
        return;
    reporting = Start(UpdatePlayerState());
    fetching = Start(GetPendingMessages());
}

// ---- Being here

Routine OnlinePresence::UpdatePlayerState() {
    const std::string scene = Game::Current()->scenes.Active().Name();
    // On the way somewhere it stays what it was.
    if (scene != CoreSceneLoader::LoaderScene)
        doing = Doing(scene);
    // The scene's own name is sent even on the way somewhere; what stays as it was is `doing`. The
    // reply isn't looked at, as the next report follows anyway.
    const WebCall call = WebApi::instance->Send({.path = ServicePaths::Users,
                                                 .query = {{"t", "status"},
                                                           {"u", Nick()},
                                                           {"mapid", scene},
                                                           {"maptype", doing},
                                                           {"uid", CoreUser::instance->CurrentUser.Id}},
                                                 .isBackground = true});
    co_await call;
}

// Writes the choice to the settings and to what is saved. Once it is saved, even as a no, OnFrame
// doesn't apply its default again.
void OnlinePresence::SetAlwaysNotifyPvPGames(bool notify) {
    AppSettings::instance->alwaysNotifyPvPGames = notify;
    Saved::Write(AppSettings::notifyPvPGamesPrefKey, notify);
    untilReport = 0;
    MatchMakerController& maker = *MatchMakerController::instance;
    // Ends just the delayed kind of waiting. A search in another state goes on, although this
    // player doesn't want to be asked.
    if (!notify && maker.currentState == MatchMakerController::State::WaitingForPlayersDelayed)
        maker.SendCancelRequest();
    if (HasName())
        Start(Ask(ServicePaths::Users, {{"t", "status"},
                                        {"u", Nick()},
                                        {"pvp", notify ? "1" : "0"},
                                        {"uid", CoreUser::instance->CurrentUser.Id}}));
    Changed.Raise();
}

// Takes its parameters by value, as Send and Answer do: a routine keeps such copies while it
// waits, whereas references could outlive what the caller passed.
Routine OnlinePresence::Ask(std::string path, WebApi::Query query) {
    const WebCall call = WebApi::instance->Send(path, query);
    co_await call;
    Changed.Raise();
}

// ---- What others ask

Routine OnlinePresence::GetPendingMessages() {
    const WebCall call =
        WebApi::instance->Send({.path = ServicePaths::Matchmaking,
                                .query = {{"a", "GetNotifications"}, {"g", GameId()}, {"u", Nick()}},
                                .isBackground = true});
    co_await call;
    // A failed call leaves an open pop-up as it is, since no reply doesn't mean that nobody asks.
    const auto reply = FetchedRecord<PendingMessagesData>(call.Reply());
    if (!reply)
        co_return;
    std::vector<MessageData> messages = reply->Data;
    std::erase_if(messages, [this](const MessageData& each) { return Contains(answered, each.id); });
    // A yes would throw away a match that counts.
    if (MatchMakerController::IsDuel())
        messages.clear();
    if (!popUp && !messages.empty() && BelowAim::HasRoom())
        popUp = Create(*messageNotificationPrefab)->Get<NewMessageNotificationController>();
    // An empty list is passed on, too: it closes a pop-up whose questions are all gone. `popUp` is
    // then empty, and the next question creates a new one.
    if (popUp)
        popUp->SetMessages(messages);
}

void OnlinePresence::ReplyMessage(const std::string& id, const std::string& message) {
    // Noted before the reply is sent, so that a fetch in the meantime doesn't bring the question
    // back. Answer takes the id out again if the service was silent.
    answered.push_back(id);
    Start(Answer(id, message));
}

Routine OnlinePresence::Answer(std::string id, std::string message) {
    const WebCall call = WebApi::instance->Send(
        ServicePaths::Matchmaking,
        {{"a", "ReplyNotification"}, {"g", GameId()}, {"id", id}, {"u", Nick()}, {"msg", message}});
    co_await call;
    // Three ends are told apart. After silence the question is open again; after a refusal a yes
    // came too late, and the player is told so; after success a yes starts the search on this
    // side.
    const auto answer = FetchedText(call.Reply());
    // It is shown once more.
    if (!answer && answer.Problem().WasSilent()) {
        std::erase(answered, id);
        co_return;
    }
    if (message != Yes)
        co_return;
    if (answer)
        MatchMakerController::instance->SendNewMatchRequest();
    else
        MatchMakerController::instance->Refuse(LocalizationManager::GetText("THE REQUEST HAS EXPIRED"));
    ShowInMenu("Opponent");
}

// ---- What this player asks

bool OnlinePresence::MayInvite() const {
    // Counts open invitations, not all that are remembered: with three open and two answered, a
    // fourth may still be sent.
    return std::ranges::count_if(invited, [](const auto& each) { return each.second.answer == NoAnswer; }) <
           MostInvitations;
}

std::string OnlinePresence::AnswerOf(const std::string& name) const {
    const auto found = invited.find(name);
    return found == invited.end() ? "" : found->second.answer;
}

void OnlinePresence::Invite(const std::string& name) {
    if (MayInvite())
        Start(Send(name));
}

Routine OnlinePresence::Send(std::string name) {
    const WebCall call = WebApi::instance->Send(
        ServicePaths::Matchmaking, {{"a", "SendNotification"},
                                    {"g", GameId()},
                                    {"u", Nick()},
                                    {"to", name},
                                    {"msg", Nick() + NewMessageNotificationController::Invitation}});
    co_await call;
    const auto reply = FetchedText(call.Reply());
    // Entered only when the service has taken it, so the 125 seconds count from its reply. Asking
    // the same player again replaces their former answer and opens the invitation anew.
    if (reply)
        invited[name] = {NoAnswer, Now()};
    else if (MainMenuController::instance)
        MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"),
                                                  reply.Problem().TextForMenu());
    Changed.Raise();
}

Routine OnlinePresence::GetMessageResponses() {
    const WebCall call = WebApi::instance->Send(
        ServicePaths::Matchmaking, {{"a", "GetNotificationResponses"}, {"g", GameId()}, {"u", Nick()}});
    co_await call;
    const auto answers = FetchedRecord<PendingMessagesData>(call.Reply());
    if (!answers)
        co_return;
    for (const MessageData& answer : answers->Data) {
        // Answers are matched by name. Skipping those already known keeps the sound and the search
        // from starting again with each repetition.
        const auto found = invited.find(answer.username);
        // Each comes again for a while.
        if (found == invited.end() || found->second.answer != NoAnswer)
            continue;
        found->second.answer = answer.msg;
        SoundManager::instance->PlayConnectedToRoom();
        // During a duel a yes is recorded and heard, but starts no search that would take the
        // player out of it.
        if (answer.msg != Yes || MatchMakerController::IsDuel())
            continue;
        accepted = answer.username;
        // Their own question, if they have asked at the same time, is answered by that.
        untilReport = 0;
        // Who has begun something else meanwhile is asked again before leaving it.
        if (Game::Current()->scenes.Active().Name() == CoreSceneLoader::MenuScene)
            MatchMakerController::instance->SendNewMatchRequest();
        else
            MatchMakerController::instance->KeepWaiting();
        ShowInMenu("Players");
    }
    Changed.Raise();
}

/*
 * Runs the page on which a player looks for an opponent, drawing it from the state of the match
 * maker, the player's name and whether the web service answers. Button presses go to the match
 * maker, and its change event leads back to Show, which works out all the visible parts afresh
 * from the current values. Enabling the page also starts a routine that asks the service for a
 * sign of life and repeats while it stays silent. Only the progress bar is moved frame by frame.
 */
#include "game/online/opponents/PVPUIController.h"

#include "engine/text/NumberText.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/ShortName.h"
#include "game/menu/MainMenuController.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/online/service/Nick.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

namespace {

using State = MatchMakerController::State;

MatchMakerController& Maker() {
    return *MatchMakerController::instance;
}

// Counts by exclusion: a state other than these three is a search under way, including the two
// that wait for a confirmation. A state added to the enum therefore counts as searching until it
// is listed here.
bool IsSearching() {
    const State state = Maker().currentState;
    return state != State::RequestingMatch && state != State::WaitingForPlayersDelayed &&
           state != State::GameEnded;
}

/// The key of what the other does; each may have a name in it.
const char* StatusOf(State state) {
    switch (state) {
        case State::RequestingMatch:
        case State::GameEnded:
            return "";
        case State::WaitingForPlayersDelayed:
            return "You will be told";
        case State::WaitingForPlayers:
            return "Searching...";
        case State::WaitingForPlayerConfirmation:
        case State::JoinConfirmation:
            return "Waiting for response";
        // Takes in the states not named above, so a new state shows this text unless it gets a
        // case.
        default:
            return "Off to the gates...";
    }
}

}  // namespace

void PVPUIController::Describe(ClassOf<PVPUIController>& it) {
    it.Field("duel", &PVPUIController::duel);
    it.Field("playerName", &PVPUIController::playerName);
    it.Field("rating", &PVPUIController::rating);
    it.Field("rival", &PVPUIController::rival);
    it.Field("rivalStatus", &PVPUIController::rivalStatus);
    it.Field("rivalPortrait", &PVPUIController::rivalPortrait);
    it.Field("progressBar", &PVPUIController::progressBar);
    it.Field("notice", &PVPUIController::notice);
    it.Field("search", &PVPUIController::search);
    it.Field("cancel", &PVPUIController::cancel);
    it.Field("notify", &PVPUIController::notify);
    it.Field("decline", &PVPUIController::decline);
    it.Field("chooseName", &PVPUIController::chooseName);
    it.Field("notifySelector", &PVPUIController::notifySelector);
    it.Field("ladder", &PVPUIController::ladder);
    it.Method("OpenAndSearch", &PVPUIController::OpenAndSearch);
}

void PVPUIController::OnCreated() {
    search->Pressed.Add(*this, &PVPUIController::SearchGame);
    cancel->Pressed.Add(*this, &PVPUIController::CancelRequest);
    notify->Pressed.Add(*this, [this] { Submit(true); });
    decline->Pressed.Add(*this, [this] { Submit(false); });
    // A taken name may still have a request running under it, so that is cancelled before the
    // player is asked for another.
    chooseName->Pressed.Add(*this, [] {
        // The next name may do.
        if (Maker().IsNameTaken())
            Maker().SendCancelRequest();
        MainMenuController::instance->AskForName();
    });
    notifySelector->Changed.Add(*this,
                                [](bool isOn) { OnlinePresence::instance->SetAlwaysNotifyPvPGames(isOn); });
    // Show takes no arguments and reads everything anew, so these four events can share it and may
    // come in any order.
    Maker().Changed.Add(*this, &PVPUIController::Show);
    // Who has just chosen a first name may be asked from then on.
    OnlinePresence::instance->Changed.Add(*this, &PVPUIController::Show);
    CoreUser::instance->userNameChangedEvent.Add(*this, &PVPUIController::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &PVPUIController::Show);
}

void PVPUIController::OnEnabled() {
    // Stopping the former routine keeps a page that is opened repeatedly from having several loops
    // asking side by side.
    asking.Stop();
    asking = Start(AskService());
    Show();
}

// Asks at least once and goes round again only while the service is silent. The content of the
// answer is not used, just whether one came.
Routine PVPUIController::AskService() {
    constexpr float SecondsBetween = 10;
    do {
        const WebCall call = WebApi::instance->Send(ServicePaths::Users, {{"t", "listpvp"}});
        co_await call;
        const Fetched<std::string> answer = FetchedText(call.Reply());
        // Cleared only once the new reply is in, so the page keeps its message during a retry
        // instead of flickering.
        silence.reset();
        // Another kind of problem still proves that the service is there, and so ends the loop.
        if (!answer && answer.Problem().WasSilent())
            silence = answer.Problem();
        Show();
        co_await Seconds(SecondsBetween);
    } while (silence);
}

void PVPUIController::OnFrame() {
    progressBar->SetValue(IsSearching() ? Maker().ShareWaited() : 0);
}

// Derives each part from a few flags instead of from what was shown before. A part that depends on
// something new needs its event connected in OnCreated, or it goes stale until the next call.
void PVPUIController::Show() {
    const State state = Maker().currentState;
    const std::string opponent = Maker().Opponent(), &outcome = Maker().Outcome();
    const bool hasName = HasName(), isSearching = IsSearching();
    // The choice between being told later and giving up is offered only when the delayed state
    // comes with an outcome. Without an outcome the same state shows the search button again,
    // provided the name is usable.
    const bool isAsked = state == State::WaitingForPlayersDelayed && !outcome.empty();
    const bool hasNotice = !hasName || !outcome.empty(), needsName = !hasName || Maker().IsNameTaken();

    duel->SetActive(!hasNotice);
    notice->object.SetActive(hasNotice);
    // A missing name outranks the outcome, and a silent service outranks the request for a name.
    // With a name and no outcome the text is empty, but then the notice is hidden anyway.
    notice->SetText(hasName   ? outcome
                    : silence ? silence->TextForMenu()
                              : LocalizationManager::GetText("OpponentsNeedName"));
    playerName->SetPlainText(ShortName(CoreUser::instance->GetNickName()));
    // A rating that is no number becomes 0, and 0 or less leaves the field blank: "1250" is shown
    // as a number, "abc" and "0" are not.
    const int points = ReadInt(Maker().playerRating).value_or(0);
    rating->SetText(points > 0 ? LocalizationManager::GetNumber(points) : "");
    rival->SetPlainText(opponent.empty() ? "?" : ShortName(opponent));
    rivalStatus->SetText(LocalizationManager::GetText(StatusOf(state)));
    rivalPortrait->SetActive(!opponent.empty());

    progressBar->object.SetActive(isSearching && !hasNotice);
    search->object.SetActive(!needsName && !isSearching && !isAsked);
    // During silence the button stays in its place but cannot be pressed.
    search->SetUsable(!silence);
    cancel->object.SetActive(hasName && isSearching);
    notify->object.SetActive(isAsked);
    decline->object.SetActive(isAsked);
    // A player without a name can choose one only while the service answers; one whose name is
    // taken sees the button regardless.
    chooseName->object.SetActive(needsName && (hasName || !silence));
    // It would say the same beside it.
    ladder->SetActive(hasName || !silence);
    notifySelector->SetOn(AppSettings::instance->alwaysNotifyPvPGames);
}

// The button is hidden during a search, but OpenAndSearch comes here without it, so the check
// prevents a second request.
void PVPUIController::SearchGame() {
    if (!IsSearching())
        Maker().SendNewMatchRequest();
}

// Without a name it stops at opening the page, where the notice says what is needed.
void PVPUIController::OpenAndSearch() {
    MainMenuController::instance->OpenTab(MainMenuController::Section::Join, "Opponent");
    if (HasName())
        SearchGame();
}

void PVPUIController::CancelRequest() {
    Maker().SendCancelRequest();
}

void PVPUIController::Submit(bool isWaiting) {
    if (!isWaiting)
        return Maker().SendCancelRequest();
    Maker().KeepWaiting();
    Maker().NotifyDiscordRequest(true);
}

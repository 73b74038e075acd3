/*
 * Shows who is online and keeps the details beside the list in step with it. OnFrame counts down
 * to the next request, whose reply replaces `onlineUsers`; ShowOnlineUsers then draws the page
 * from that list, the settings and the state of OnlinePresence and MatchMakerController. Changes
 * in those two, another language or a pressed row draw it again without a new request. While a
 * player who has said yes is expected, they take the place of the chosen one.
 */
#include "game/online/opponents/OnlineUsersPanelController.h"

#include <algorithm>
#include <utility>

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/ShortName.h"
#include "game/menu/MainMenuController.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/opponents/OnlinePlayerRowController.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/Nick.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

namespace {

constexpr float SecondsBetweenLists = 15, SecondsAfterLostAnswer = 3;

// The list may hold this player as well, so a list with just their own name still counts as
// nobody.
bool IsOtherPlayer(const OnlineUsersPanelController::OnlineUser& user) {
    return user.u != CoreUser::instance->GetNickName();
}

}  // namespace

void OnlineUsersPanelController::Describe(ClassOf<OnlineUsersPanelController>& it) {
    it.Field("list", &OnlineUsersPanelController::list);
    it.Field("maxRowsPerPage", &OnlineUsersPanelController::maxRowsPerPage);
    it.Field("loading", &OnlineUsersPanelController::loading);
    it.Field("notice", &OnlineUsersPanelController::notice);
    it.Field("chooseName", &OnlineUsersPanelController::chooseName);
    it.Field("availableSwitch", &OnlineUsersPanelController::availableSwitch);
    it.Field("chosenName", &OnlineUsersPanelController::chosenName);
    it.Field("chosenStatus", &OnlineUsersPanelController::chosenStatus);
    it.Field("chosen", &OnlineUsersPanelController::chosen);
    it.Field("progress", &OnlineUsersPanelController::progress);
    it.Field("cancel", &OnlineUsersPanelController::cancel);
}

void OnlineUsersPanelController::OnlineUser::Describe(ClassOf<OnlineUser>& it) {
    it.Field("u", &OnlineUser::u);
    it.Field("type", &OnlineUser::type);
}

void OnlineUsersPanelController::OnCreated() {
    list->Pressed.Add(*this, [this](int row) {
        // The row is an index into `onlineUsers`, from which the list was filled in the same
        // order. What is kept is the name, because the next reply may put that player into another
        // row.
        chosenUser = onlineUsers.at(static_cast<std::size_t>(row)).u;
        ShowOnlineUsers();
    });
    chooseName->Pressed.Add(*this, [] { MainMenuController::instance->AskForName(); });
    availableSwitch->Changed.Add(*this,
                                 [](bool isOn) { OnlinePresence::instance->SetAlwaysNotifyPvPGames(isOn); });
    cancel->Pressed.Add(*this, [] { MatchMakerController::instance->SendCancelRequest(); });
    OnlinePresence::instance->Changed.Add(*this, &OnlineUsersPanelController::ShowOnlineUsers);
    MatchMakerController::instance->Changed.Add(*this, &OnlineUsersPanelController::ShowOnlineUsers);
    LocalizationManager::OnLanguageChanged->Add(*this, &OnlineUsersPanelController::ShowOnlineUsers);
}

void OnlineUsersPanelController::OnEnabled() {
    // Makes the next frame ask at once. Until the reply is there, the players of the last visit
    // stay visible, and the sign of loading appears only if there are none.
    findUsersTimer = 0;
    loading->SetActive(onlineUsers.empty());
    ShowOnlineUsers();
}

void OnlineUsersPanelController::OnFrame() {
    progress->SetValue(MatchMakerController::instance->ShareWaited());
    if ((findUsersTimer -= Game::Current()->clock.RealFrameTime()) > 0)
        return;
    findUsersTimer = SecondsBetweenLists;
    asking = Start(GetAllOnlinePlayers());
}

Routine OnlineUsersPanelController::GetAllOnlinePlayers() {
    const WebCall call = WebApi::instance->Send(ServicePaths::Users, {{"t", "listpvp"}});
    co_await call;
    const auto users = FetchedList<OnlineUser>(call.Reply());
    // One lost answer says nothing, and takes neither players nor controls away.
    const bool wasFirst = !std::exchange(hasLostAnswer, !users);
    // After a good answer, the first loss sets `hasLostAnswer`, keeps the page and asks again
    // within 3 seconds. A second loss in a row finds it set and goes on to show the problem. Any
    // good answer clears it. If nothing was answered before, there is nothing to keep, and even
    // the first loss is shown.
    if (!users && wasFirst) {
        findUsersTimer = std::min(findUsersTimer, SecondsAfterLostAnswer);
        if (isAnswered)
            co_return;
    }
    // Before ShowOnlineUsers, which holds the notice back while loading is still active.
    loading->SetActive(false);
    isAnswered = bool(users);
    if (users)
        onlineUsers = *users;
    // With 13 rows, the last 7 of 20 players are dropped here. They can't be chosen either, as
    // everything below works on the shortened list.
    if (std::ssize(onlineUsers) > maxRowsPerPage)
        onlineUsers.resize(static_cast<std::size_t>(maxRowsPerPage));
    notice->SetText(users ? LocalizationManager::GetText("NobodyOnline") + "<br>" +
                                LocalizationManager::GetText("WhoCanMeet")
                          : users.Problem().TextForMenu());
    ShowOnlineUsers();
}

void OnlineUsersPanelController::ShowOnlineUsers() {
    list->Fill(onlineUsers, [](SceneObject& row, const OnlineUser& user) {
        row.Get<OnlinePlayerRowController>()->SetPlayerParams(user.u, user.type);
    });
    notice->object.SetActive(std::ranges::none_of(onlineUsers, &IsOtherPlayer) && !loading->IsActive());
    // A name is of no use while nobody can be found.
    chooseName->object.Parent()->SetActive(!HasName() && isAnswered);
    availableSwitch->SetOn(AppSettings::instance->alwaysNotifyPvPGames);
    ShowChosen();
}

void OnlineUsersPanelController::ShowChosen() {
    // If nobody was chosen yet, or the chosen one is gone, the first other player steps in. If
    // there is none, the old name stays and simply isn't found below, so no row is chosen.
    if (!std::ranges::count(onlineUsers, chosenUser, &OnlineUser::u))
        if (const auto other = std::ranges::find_if(onlineUsers, &IsOtherPlayer); other != onlineUsers.end())
            chosenUser = other->u;
    const std::string& accepted = OnlinePresence::instance->accepted;
    const bool isExpected = !accepted.empty() && MatchMakerController::instance->IsSearching();
    const auto user = std::ranges::find(onlineUsers, chosenUser, &OnlineUser::u);
    list->Choose(user == onlineUsers.end() ? -1 : static_cast<int>(user - onlineUsers.begin()));
    // Who has said yes may have dropped out of the list. The details then still appear, with the
    // name from `accepted` instead of a row.
    chosen->SetActive(isExpected || user != onlineUsers.end());
    progress->object.SetActive(isExpected);
    cancel->object.SetActive(isExpected);
    if (isExpected) {
        chosenName->SetText(WithName("{0} says yes", accepted));
        chosenStatus->SetText(LocalizationManager::GetText("Off to the gates..."));
    } else if (user != onlineUsers.end()) {
        chosenName->SetPlainText(ShortName(user->u));
        chosenStatus->SetText(LocalizationManager::GetText(user->type));
    }
}

/*
 * Fetches the scores of one level and shows them as a full or a brief board. ShowLevelRanking and
 * Follow choose the level, and every choice of a view goes through ShowView, which remembers it in
 * `awaited` and starts Load. Load asks the web service for two lists and ends in ShowNone or
 * ShowScoreBoard. The view stays in `awaited` until both replies are in, so that OnEnabled can ask
 * again if the page was hidden meanwhile.
 */
#include "game/online/LeaderBoardUIController.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"

void LeaderBoardUIController::Describe(ClassOf<LeaderBoardUIController>& it) {
    it.Field("firstRow", &LeaderBoardUIController::firstRow);
    it.Field("maxRowsPerPage", &LeaderBoardUIController::maxRowsPerPage);
    it.Field("isBrief", &LeaderBoardUIController::isBrief);
    it.Field("tab", &LeaderBoardUIController::tab);
    it.Field("btnYou", &LeaderBoardUIController::btnYou);
    it.Field("btnGlobal", &LeaderBoardUIController::btnGlobal);
    it.Field("btnFriends", &LeaderBoardUIController::btnFriends);
    it.Field("ifEmpty", &LeaderBoardUIController::ifEmpty);
    it.Field("tip", &LeaderBoardUIController::tip);
    it.Method("ShowAll", &LeaderBoardUIController::ShowAll);
}

void LeaderBoardUIController::wsPlayerInfo::Describe(ClassOf<wsPlayerInfo>& it) {
    it.Field("position", &wsPlayerInfo::position);
    it.Field("username", &wsPlayerInfo::username);
    it.Field("score", &wsPlayerInfo::score);
    it.Field("timestamp", &wsPlayerInfo::timestamp);
}

void LeaderBoardUIController::OnCreated() {
    // A board may lack some of these buttons. `view = view` gives the lambda its own copy, since
    // it outlives the list of pairs.
    for (const auto& [button, view] : {std::pair{btnYou, You}, {btnGlobal, Top}, {btnFriends, Friends}})
        if (button)
            button->Pressed.Add(*this, [this, view = view] { ShowView(view); });
}

void LeaderBoardUIController::ShowLevelRanking(const std::string& leaderBoardId,
                                               const std::string& otherwise) {
    leaderBoardID = leaderBoardId;
    // Unless empty, this text replaces each message of ShowNone, "Connecting..." included, and
    // serves as the tip while there are scores.
    description = otherwise;
    if (tip)
        tip->SetText(otherwise);
    if (tab)
        tab->SetActive(false);
    if (btnFriends)
        btnFriends->object.SetActive(!CoreUser::instance->CurrentUser.Friends.empty());
    // Takes away the rows of the level before, which would otherwise stay until the replies come.
    ShowNone("Connecting...");
    ShowView(isBrief ? Top : You);
}

void LeaderBoardUIController::Follow(const std::string& leaderBoardId) {
    if (leaderBoardID == leaderBoardId)
        return;
    // Another level can be chosen beside the dialog that shows all of this one.
    const Ref<MapDialogs> all = MapDialogs::instance;
    // The dialog follows only if it shows the same level as this board. That has to be compared
    // before ShowLevelRanking changes leaderBoardID.
    if (all && all->scores->IsOpen() && all->board->leaderBoardID == leaderBoardID)
        all->ShowScores(leaderBoardId);
    ShowLevelRanking(leaderBoardId);
}

void LeaderBoardUIController::ShowAll() {
    MapDialogs::instance->ShowScores(leaderBoardID);
}

void LeaderBoardUIController::MarkView(const std::string& view) const {
    for (const auto& [button, marked] : {std::pair{btnYou, You}, {btnGlobal, Top}, {btnFriends, Friends}})
        if (button)
            button->SetSelected(view == marked);
}

void LeaderBoardUIController::ShowView(const std::string& view) {
    MarkView(view);
    // Remembered even if the page is inactive: nothing is started then, and OnEnabled does it
    // later. Stopping the earlier request keeps its late reply from covering the newer view.
    awaited = view;
    loading.Stop();
    if (object.IsActive())
        loading = Start(Load(view));
}

void LeaderBoardUIController::OnEnabled() {
    // Whoever turned to another page meanwhile has ended the request.
    if (!awaited.empty())
        ShowView(awaited);
}

Routine LeaderBoardUIController::Load(std::string view) {
    const std::string nick = CoreUser::instance->GetNickName();
    const auto ask = [&](const char* which) {
        return WebApi::instance->Send("/Games/Api/getScores.php",
                                      {{"accessID", leaderBoardID},
                                       {"a", which},
                                       {"username", nick},
                                       {"friends", CoreUser::instance->CurrentUser.Friends}});
    };
    // Both requests go out before either is awaited, so their waiting times overlap. The Top view
    // asks for the player's own surroundings too, because a brief board may need that row.
    const WebCall best = ask(Top), around = ask(view == Friends ? Friends : You);
    co_await best;
    co_await around;
    // With both replies in, hiding and showing the page no longer starts a new request.
    awaited.clear();
    const auto top = FetchedList<wsPlayerInfo>(best.Reply()), own = FetchedList<wsPlayerInfo>(around.Reply());
    // If both have failed, the problem of the first is the one shown.
    if (!top || !own)
        co_return ShowNone((top ? own : top).Problem().TextForMenu());
    if (top->empty() || (view == Friends && own->empty()))
        co_return ShowNone("NoScoresYet");
    // A player without a score gets the best list instead, so the button for that one is marked.
    if (own->empty())
        MarkView(Top);
    wsPlayersInfo info{view != Top && !own->empty() ? *own : *top};
    // With room for 5 rows and the player in place 12, the Top view shows places 1 to 4 and then
    // 12. In place 5 or better the player is in the list already, and nothing is replaced. A board
    // of a single row keeps the best.
    if (isBrief && maxRowsPerPage > 1 && std::ssize(info.players) >= maxRowsPerPage) {
        info.players.resize(static_cast<std::size_t>(maxRowsPerPage));
        const auto mine = std::ranges::find(*own, nick, &wsPlayerInfo::username);
        if (mine != own->end() && mine->position > info.players.back().position)
            info.players.back() = *mine;
    }
    ShowScoreBoard(info);
}

void LeaderBoardUIController::ShowNone(const std::string& reason) {
    playerRows.Clear();
    if (tip)
        tip->SetEnabled(false);
    if (!ifEmpty)
        return;
    ifEmpty->SetText(description.empty() ? WithoutTags(LocalizationManager::GetText(reason)) : description);
    ifEmpty->object.SetActive(true);
}

void LeaderBoardUIController::ShowScoreBoard(const wsPlayersInfo& info) {
    playerRows.Clear();
    // The place comes from the reply and not from the row's index, so a list around the player can
    // begin at, say, place 37.
    for (int row = 0; row < std::min<int>(maxRowsPerPage, std::ssize(info.players)); ++row)
        playerRows.Add(firstRow).SetPlayerParams(info.players[row].position, info.players[row].username,
                                                 info.players[row].score);
    if (tab)
        tab->SetActive(true);
    if (ifEmpty)
        ifEmpty->object.SetActive(false);
    // The tip appears only beside scores; without them ShowNone puts the same text in the place of
    // the rows.
    if (tip)
        tip->SetEnabled(!description.empty());
}

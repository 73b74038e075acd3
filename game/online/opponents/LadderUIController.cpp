/*
 * Fills the score board from the web service and fetches this player's own record beside it. Each
 * enabling runs InitScoreboard, which opens the view around the player by way of ShowView, Load
 * and ShowScoreBoard, and starts LoadOwn, which hands the score to the MatchMakerController and
 * shows rank, change and limit. The two routines have separate handles, so a change of tab stops
 * the board's loading but not the other.
 */
#include "game/online/opponents/LadderUIController.h"

#include <algorithm>

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/ShortName.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/Nick.h"
#include "game/online/service/WebApi.h"

namespace {

/// The score that this player saw last, under which name and on which service.
constexpr const char *LastScoreKey = "LadderScore", *LastLadderKey = "LadderOf";
/// Everybody begins with it.
constexpr int FirstScore = 1000;

const std::vector<std::string>& FriendNames() {
    return CoreUser::instance->CurrentUser.Friends;
}

// The view decides what goes along: the best are asked for without a name, and only the view of
// friends sends their names.
WebCall Ask(const std::string& view) {
    WebApi::Query query{{"a", view}, {"g", AppSettings::instance->RequestsGameID}};
    if (view != "t")
        query.emplace_back("p", CoreUser::instance->GetNickName());
    if (view == "f")
        query.emplace_back("friends", FriendNames());
    return WebApi::instance->Send("/Games/Api/ladder.php", query);
}

}  // namespace

void LadderUIController::Describe(ClassOf<LadderUIController>& it) {
    it.Field("list", &LadderUIController::list);
    it.Field("maxRowsPerPage", &LadderUIController::maxRowsPerPage);
    it.Field("ifEmpty", &LadderUIController::ifEmpty);
    it.Field("btnYou", &LadderUIController::btnYou);
    it.Field("btnGlobal", &LadderUIController::btnGlobal);
    it.Field("btnFriends", &LadderUIController::btnFriends);
    it.Field("playerName", &LadderUIController::playerName);
    it.Field("playerRank", &LadderUIController::playerRank);
    it.Field("change", &LadderUIController::change);
    it.Field("limit", &LadderUIController::limit);
}

void LadderUIController::wsPlayerInfo::Describe(ClassOf<wsPlayerInfo>& it) {
    it.Field("position", &wsPlayerInfo::position);
    it.Field("username", &wsPlayerInfo::username);
    it.Field("score", &wsPlayerInfo::score);
    it.Field("wins", &wsPlayerInfo::wins);
    it.Field("loses", &wsPlayerInfo::loses);
    it.Field("NoMoreAtHome", &wsPlayerInfo::NoMoreAtHome);
}

void LadderUIController::OnCreated() {
    // The handler keeps a copy of the view, since this list of pairs is gone by the time a button
    // is pressed.
    for (const auto& [tab, view] : {std::pair{btnYou, You}, {btnGlobal, Top}, {btnFriends, Friends}})
        if (tab)
            tab->Pressed.Add(*this, [this, view = view] { ShowView(view); });
}

void LadderUIController::InitScoreboard() {
    if (btnFriends)
        btnFriends->object.SetActive(!FriendNames().empty());
    if (playerName)
        playerName->SetPlainText(ShortName(CoreUser::instance->GetNickName()));
    if (list)
        ShowView(You);
    // Two of these at once would spoil the change shown: the second would compare with the score
    // that the first has just saved.
    loadingOwn.Stop();
    if (HasName())
        loadingOwn = Start(LoadOwn());
}

void LadderUIController::MarkView(const std::string& view) const {
    for (const auto& [tab, opened] : {std::pair{btnYou, You}, {btnGlobal, Top}, {btnFriends, Friends}})
        if (tab)
            tab->SetSelected(view == opened);
}

void LadderUIController::ShowView(const std::string& view) {
    MarkView(view);
    // An answer that comes late never takes the place of a newer one.
    loading.Stop();
    ifEmpty->object.SetActive(false);
    loading = Start(Load(view));
}

Routine LadderUIController::Load(std::string view) {
    // The best are asked for as well, since they stand in when the view around the player is
    // empty. Both requests are sent before the first wait, so that the waits overlap.
    const WebCall call = Ask(view), best = Ask(Top);
    co_await call;
    co_await best;
    const auto players = FetchedList<wsPlayerInfo>(call.Reply()),
               top = FetchedList<wsPlayerInfo>(best.Reply());
    // Either failure empties the board, and if both have failed, the problem of the view itself is
    // shown.
    if (!players || !top) {
        list->Clear();
        ifEmpty->SetText((players ? top : players).Problem().TextForMenu());
        ifEmpty->object.SetActive(true);
        co_return;
    }
    // Who has not played yet is around nobody.
    const bool isAlone = players->empty() && view == You;
    if (isAlone)
        MarkView(Top);
    ShowScoreBoard(isAlone ? *top : *players);
}

void LadderUIController::ShowScoreBoard(std::vector<wsPlayerInfo> players) {
    const std::string& nick = CoreUser::instance->GetNickName();
    const auto own = std::ranges::find(players, nick, &wsPlayerInfo::username);
    // A short board keeps this player in its middle.
    const auto most = std::ptrdiff_t(maxRowsPerPage), count = std::ssize(players);
    if (count > most) {
        const std::ptrdiff_t middle = own == players.end() ? 0 : own - players.begin();
        // With 13 rows and 50 players, index 20 gives 20 - 6 = 14, so rows 14 to 26 are kept.
        // Index 2 is clamped to 0 and index 48 to 37, so the board stays full at both ends. Who is
        // not on it sees its beginning.
        const std::ptrdiff_t first = std::clamp<std::ptrdiff_t>(middle - most / 2, 0, count - most);
        players = {players.begin() + first, players.begin() + first + most};
    }
    // Set each time, as Load may have left the text of a problem here.
    ifEmpty->SetText(LocalizationManager::GetText("NobodyOnLadder"));
    ifEmpty->object.SetActive(players.empty());
    // Sought again, because cutting the board has made the earlier iterator invalid.
    const auto mine = std::ranges::find(players, nick, &wsPlayerInfo::username);
    const int chosen = mine == players.end() ? -1 : static_cast<int>(mine - players.begin());
    list->Fill(players, [](SceneObject& row, const wsPlayerInfo& player) {
        row.FindChild("Place")->Get<Text>()->SetText(LocalizationManager::GetNumber(player.position));
        row.FindChild("Name")->Get<Text>()->SetPlainText(ShortName(player.username));
        row.FindChild("Points")->Get<Text>()->SetText(LocalizationManager::GetNumber(player.score));
        if (const Ref<SceneObject> games = row.FindChild("Games"))
            games->Get<Text>()->SetText(LocalizationManager::GetNumber(player.wins) + " : " +
                                        LocalizationManager::GetNumber(player.loses));
    });
    list->Choose(chosen);
}

Routine LadderUIController::LoadOwn() {
    const WebCall call = Ask(Own);
    co_await call;
    const auto own = FetchedList<wsPlayerInfo>(call.Reply());
    // Without an answer or a record, the rating and the texts stay as they were.
    if (!own || own->empty())
        co_return;
    MatchMakerController::instance->SetRating(own->front().score);
    if (playerRank) {
        playerRank->SetText(LocalizationManager::GetNumber(own->front().position));
        playerRank->object.SetActive(true);
    }
    if (change)
        ShowChange(own->front().score);
    if (limit)
        limit->object.SetActive(own->front().NoMoreAtHome);
}

void LadderUIController::ShowChange(int score) {
    const std::string ladder = CoreUser::instance->GetNickName() + " " + WebApi::instance->Host();
    std::string ladderBefore = ladder;
    // Nothing saved counts as the same ladder with the first score: a player first seen at 1015
    // gets "+15".
    Saved::Read(LastLadderKey, ladderBefore);
    int before = FirstScore;
    Saved::Read(LastScoreKey, before);
    // Only after both are read, or the gain would come out as zero.
    Saved::Write(LastLadderKey, ladder);
    Saved::Write(LastScoreKey, score);
    // A score under another name or on another service is no measure for this one, so the change
    // is hidden then.
    const int gain = ladder == ladderBefore ? score - before : 0;
    change->object.SetActive(gain != 0);
    change->SetText((gain > 0 ? "+" : "−") + LocalizationManager::GetNumber(std::abs(gain)));
}

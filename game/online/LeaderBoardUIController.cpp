#include "game/online/LeaderBoardUIController.h"

#include "engine/time/Routine.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/Fetched.h"
#include "game/online/WebApi.h"

void LeaderBoardUIController::Describe(ClassOf<LeaderBoardUIController>& it) {
    it.Field("firstRow", &LeaderBoardUIController::firstRow);
    it.Field("tab", &LeaderBoardUIController::tab);
    it.Field("maxRowsPerPage", &LeaderBoardUIController::maxRowsPerPage);
}

void LeaderBoardUIController::wsPlayerInfo::Describe(ClassOf<wsPlayerInfo>& it) {
    it.Field("position", &wsPlayerInfo::position);
    it.Field("username", &wsPlayerInfo::username);
    it.Field("score", &wsPlayerInfo::score);
    it.Field("timestamp", &wsPlayerInfo::timestamp);
}

void LeaderBoardUIController::ShowLevelRanking(const std::string& leaderBoardId) {
    Start(Load(leaderBoardId));
}

Routine LeaderBoardUIController::Load(std::string leaderBoardId) {
    for (const char* view : {"u", "t"}) {
        const WebCall call = WebApi::instance->Send(
            "/Games/Api/getScores.php",
            {{"accessID", leaderBoardId}, {"a", view}, {"username", CoreUser::instance->GetNickName()}});
        co_await call;
        if (const auto players = FetchedList<wsPlayerInfo>(call.Reply()); players && !players->empty())
            co_return ShowScoreBoard({*players});
    }
}

void LeaderBoardUIController::ShowScoreBoard(const wsPlayersInfo& info) {
    playerRows.Clear();
    for (int row = 0; row < std::min<int>(maxRowsPerPage, std::ssize(info.players)); ++row)
        playerRows.Add(firstRow).SetPlayerParams(info.players[row].position, info.players[row].username,
                                                 info.players[row].score);
    tab->SetActive(true);
}

#include "game/online/LeaderBoardUIController.h"

#include "engine/data/Records.h"
#include "engine/log/Log.h"
#include "engine/time/Routine.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/WebApi.h"

namespace {

LeaderBoardUIController::wsPlayersInfo ReadPlayers(const WebReply& reply) {
    LeaderBoardUIController::wsPlayersInfo info;
    if (reply.status != 200)
        return info;
    try {
        for (const std::string& problem : FromJson(info, "{\"players\":" + reply.body + "}", "The ranking"))
            LogWarning(problem);
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    return info;
}

}  // namespace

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

void LeaderBoardUIController::wsPlayersInfo::Describe(ClassOf<wsPlayersInfo>& it) {
    it.Field("players", &wsPlayersInfo::players);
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
        if (const wsPlayersInfo info = ReadPlayers(call.Reply()); !info.players.empty())
            co_return ShowScoreBoard(info);
    }
}

void LeaderBoardUIController::ShowScoreBoard(const wsPlayersInfo& info) {
    playerRows.Clear();
    for (int row = 0; row < std::min<int>(maxRowsPerPage, std::ssize(info.players)); ++row)
        playerRows.Add(firstRow).SetPlayerParams(info.players[row].position, info.players[row].username,
                                                 info.players[row].score);
    tab->SetActive(true);
}

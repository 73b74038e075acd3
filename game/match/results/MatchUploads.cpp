#include "game/match/results/MatchUploads.h"

#include "engine/network/Network.h"
#include "engine/text/Date.h"
#include "engine/text/NumberText.h"
#include "engine/time/Routine.h"
#include "game/foundation/log/PerformanceManager.h"
#include "game/foundation/saving/SaveGameController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/MatchReport.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/match/results/PlayedLevel.h"
#include "game/match/results/RewardQueue.h"
#include "game/match/results/RewardsPanelController.h"
#include "game/match/results/ScoreSheet.h"
#include "game/menu/NameNeeded.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/online/Fetched.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/Refusals.h"
#include "game/online/ServicePaths.h"
#include "game/online/WebApi.h"
#include "game/online/opponents/Nick.h"

namespace {

/// A request ends with its last copy, and this one goes on when the level is left.
PerGame<WebCall> scoreUpload;

bool HasWebService() {
    return WebApi::instance && !WebApi::instance->Host().empty();
}

}  // namespace

void MatchUploads::Describe(ClassOf<MatchUploads>& it) {
    it.Field("leaderBoardPanel", &MatchUploads::leaderBoardPanel);
    it.Field("nameNeeded", &MatchUploads::nameNeeded);
}

void MatchUploads::OnFirstFrame() {
    network->Disconnected.Add(*this, [](Ending why) {
        if (why == Ending::Left || AppSettings::instance->gameState != GameState::GameInProgress)
            return;
        LogWarning("Player DISCONNECTED because " + std::string(NameOf(why)));
        SaveLogToCloud(false, std::string(NameOf(why)));
    });
}

void MatchUploads::ReportEnd(bool hasWon) {
    const std::string& board = GameControllerBase::instance->leaderBoardId;
    const bool counts = IsSoloMatch() && AppSettings::instance->difficulty != AppSettings::Difficulty::Custom;
    if (counts && !board.empty() && HasWebService()) {
        nameNeeded->Chosen.Add(*this, [this, board] {
            object.Get<MultiplayerScoreBoardController>()->rewardsPanel->ShowName();
            Start(SaveHighScore(board));
        });
        if (HasName())
            Start(SaveHighScore(board));
        else
            nameNeeded->object.SetActive(true);
    }
    // Each friend's report of the same match moves the war a little further. What comes before this one's
    // end may be of the last match, and is heard of with the player's own report.
    network->PropertiesChanged.Add(*this, [this](int player, const ValueTable& changes) {
        if (player != network->Room().Me().number && PlayerKeys::Reports.In(changes) &&
            heardOf.insert(player).second)
            GalaxyGameController::instance->Refresh();
    });
    Start(HearOfWar(SaveLogToCloud(hasWon)));
    SaveGameController::instance->BackUp();
    if (PerformanceManager::instance)
        PerformanceManager::instance->ClearData();
}

Routine MatchUploads::SaveHighScore(std::string board) {
    const double total = ScoreSheet::Of(network->Room().Me()).Total();
    const std::string nick = CoreUser::instance->GetNickName(), score = Plain(static_cast<float>(total));
    const std::string hash = CoreUtils::GetHash(nick + score + board.substr(0, 10));
    // Nobody breaks a record who plays for the first time.
    const std::string scoredKey = "Scored " + nick + " " + board;
    const bool hasScoredBefore = Saved::Has(scoredKey);
    Saved::Write(scoredKey, 1);
    const WebCall call = *scoreUpload =
        WebApi::instance->Send("/Games/Api/submitScore.php",
                               {{"accessID", board}, {"username", nick}, {"score", score}, {"hash", hash}});
    co_await call;
    const auto isBest = FetchedText(call.Reply());
    if (!isBest)
        Refusals::instance->Note(Refusals::Score, isBest.Problem());
    if (isBest && *isBest == "true" && total > 0 && hasScoredBefore)
        object.Get<RewardQueue>()->AddRecord(total);
    // Alone against bots, the board shows them instead.
    if (leaderBoardPanel->object.IsActive())
        leaderBoardPanel->ShowLevelRanking(board);
}

Routine MatchUploads::HearOfWar(RoutineHandle report) {
    while (!report.IsDone())
        co_await NextFrame();
    GalaxyGameController::instance->Refresh();
    const RoomPlayer& me = network->Room().Me();
    PlayerKeys::Reports.Write(me, PlayerKeys::Reports.Of(me).value_or(0) + 1);
}

RoutineHandle MatchUploads::SaveLogToCloud(bool hasWon, const std::string& disconnectedCause) {
    if (!HasWebService())
        return {};
    const AppSettings& settings = *AppSettings::instance;
    GameControllerBase& hub = *GameControllerBase::instance;
    const bool isCutOff = !disconnectedCause.empty();
    return WebApi::instance->Tell("/Games/Api/gameEnded.php",
                                  {{"boardID", hub.leaderBoardId},
                                   {"username", OrAnonymous(CoreUser::instance->GetNickName())},
                                   {"desc", MatchReport() + (isCutOff ? ";" + disconnectedCause : "")},
                                   {"submitted", std::to_string(Date::Now().LocalSeconds())},
                                   {"difficulty", std::string(NameOf(settings.difficulty))},
                                   {"mode", std::string(NameOf(settings.GameMode))},
                                   {"win", isCutOff ? "2"
                                           : hasWon ? "1"
                                                    : "0"},
                                   {"stats", hub.Stats.GetStatsString()},
                                   {"pid", settings.GetCurrentPlanetId()}},
                                  Refusals::Match);
}

void MatchUploads::SendRating(const std::string& mapId, int stars) {
    // Ratings are kept under a name, as scores are; a report counts without one.
    if (HasWebService() && HasName())
        WebApi::instance->Tell(ServicePaths::Maps,
                               {{"t", "rate"},
                                {"u", CoreUser::instance->GetNickName()},
                                {"mapid", mapId},
                                {"score", std::to_string(stars)}},
                               Refusals::Rating);
}

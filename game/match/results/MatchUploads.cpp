/*
 * Sends match reports, high scores and map ratings to the web service. ReportEnd is the way in
 * after a normal end, while the Disconnected handler reports a match that was cut off. Queries are
 * handed over as functions, so the player's name is looked up when a query is built, while the
 * facts of the match are fixed beforehand. Once the report is done, HearOfWar refreshes the galaxy
 * and raises a shared counter, which makes the other players' ReportEnd handlers refresh theirs.
 */
#include "game/match/results/MatchUploads.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/text/Date.h"
#include "engine/text/NumberText.h"
#include "engine/time/Routine.h"
#include "game/foundation/log/PerformanceManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/InfluencePopUpController.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/MatchReport.h"
#include "game/match/results/MatchRewards.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/match/results/PlayedLevel.h"
#include "game/match/results/RewardQueue.h"
#include "game/match/results/RewardsPanelController.h"
#include "game/match/results/ScoreSheet.h"
#include "game/menu/NameNeeded.h"
#include "game/menu/saving/SaveGameController.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/Nick.h"
#include "game/online/service/Refusals.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

namespace {

bool HasWebService() {
    return WebApi::instance && !WebApi::instance->Host().empty();
}

/// The name that the player has at the time.
WebApi::Query Signed(WebApi::Query query, const char* key) {
    query.emplace_back(key, OrAnonymous(CoreUser::instance->GetNickName()));
    return query;
}

/// The board has paid it already. If the service refuses the match, it goes back, until the match counts
/// after all; while the word is on its way, it stays.
std::function<void(const Fetched<std::string>&)> Keeping(int influence) {
    // By then another match may show its own.
    return [influence, counts = true, board = FindFirst<RewardsPanelController>(Inactive::Include)](
               const Fetched<std::string>& word) mutable {
        // Still open are a failure that is no refusal and a refusal that may pass. Neither moves
        // any points.
        const bool isOnItsWay = !word && (!word.Problem().IsRefusal() || word.Problem().MayPass());
        if (influence == 0 || isOnItsWay || bool(word) == counts)
            return;
        // Points move only when the verdict changes, and it starts as counted because they are
        // already paid. With 30 points, a final refusal takes 30 away, a later success gives 30
        // back, and a second success does nothing.
        counts = bool(word);
        AppSettings::instance->AddInfluencePoints(counts ? influence : -influence);
        if (!board)
            return;
        board->ShowInfluence(counts ? influence : 0);
        if (const Ref<InfluencePopUpController> news = FindFirst<InfluencePopUpController>(Inactive::Include);
            news && !counts)
            news->TakeBack();
    };
}

}  // namespace

void MatchUploads::Describe(ClassOf<MatchUploads>& it) {
    it.Field("leaderBoardPanel", &MatchUploads::leaderBoardPanel);
    it.Field("nameNeeded", &MatchUploads::nameNeeded);
}

void MatchUploads::OnFirstFrame() {
    if (GameControllerBase::instance)
        GameControllerBase::instance->GameEnded.Add(*this, [this] { wasAlone = IsSoloMatch(); });
    network->Disconnected.Add(*this, [](Ending why) {
        // Leaving by choice isn't reported, nor is a connection lost outside a running game.
        if (why == Ending::Left || AppSettings::instance->gameState != GameState::GameInProgress)
            return;
        LogWarning("Player DISCONNECTED because " + std::string(NameOf(why)));
        SaveLogToCloud(false, std::string(NameOf(why)));
    });
}

void MatchUploads::ReportEnd(bool hasWon) {
    const std::string& board = GameControllerBase::instance->leaderBoardId;
    // If the end of the match was never heard here, the present state of the room decides whether
    // it was played alone.
    const bool counts = wasAlone.value_or(IsSoloMatch()) &&
                        AppSettings::instance->difficulty != AppSettings::Difficulty::Custom &&
                        !CommunityMapsUIController::IsDraftPlayed();
    if (counts && !board.empty() && HasWebService()) {
        // The handler is added before the name is asked for, so the choice can't be missed. It
        // holds its own copy of the board's id, since the reference above points into the game
        // controller.
        nameNeeded->Chosen.Add(*this, [this, board] {
            object.Get<MultiplayerScoreBoardController>()->rewardsPanel->ShowName();
            SaveHighScore(board);
        });
        if (HasName())
            SaveHighScore(board);
        else
            nameNeeded->object.SetActive(true);
    }
    // Each friend's report of the same match moves the war a little further. What comes before this one's
    // end may be of the last match, and is heard of with the player's own report.
    network->PropertiesChanged.Add(*this, [this](int player, const ValueTable& changes) {
        // The insertion comes last on purpose: a change of some other property must not use up the
        // one time that this player is heard.
        if (player != network->Room().Me().number && PlayerKeys::Reports.In(changes) &&
            heardOf.insert(player).second)
            GalaxyGameController::instance->Refresh();
    });
    // The payment has been made by now, so PaidLast gives this match's influence. A lost match
    // passes 0, which leaves nothing to take back.
    Start(HearOfWar(SaveLogToCloud(hasWon, "", hasWon ? MatchRewards::PaidLast().influence : 0)));
    SaveGameController::instance->BackUp();
    // Has to follow the report, which has just read the performance numbers into its text.
    if (PerformanceManager::instance)
        PerformanceManager::instance->ClearData();
}

void MatchUploads::SaveHighScore(const std::string& board) {
    const double total = ScoreSheet::Of(network->Room().Me()).Total();
    // Nobody breaks a record who plays for the first time.
    const std::string scoredKey = "Scored " + CoreUser::instance->GetNickName() + " " + board;
    // Read before the key is written in the next step, or a first score would pass for a later
    // one. The key holds both name and board, so a new name starts afresh on each board.
    const bool hasScoredBefore = Saved::Has(scoredKey);
    Saved::Write(scoredKey, 1);
    // The score is fixed as text here, and the same text goes into the query and into the hash.
    // The name is read once for each query, so those two agree on it as well. Of the board's id
    // the hash takes the first ten characters, or all of a shorter one.
    const auto query = [board, score = Plain(static_cast<float>(total))] {
        const std::string nick = CoreUser::instance->GetNickName();
        return WebApi::Query{{"accessID", board},
                             {"username", nick},
                             {"score", score},
                             {"hash", CoreUtils::GetHash(nick + score + board.substr(0, 10))}};
    };
    // The level may be left before.
    const auto show = [self = Ref<MatchUploads>(*this), board, total,
                       hasScoredBefore](const Fetched<std::string>& isBest) {
        if (!self)
            return;
        // The answer is tested for a value before it is read. Even a best score is no record at a
        // total of 0 or at the first try. The ranking below is refreshed whatever the answer was,
        // provided its panel is open.
        if (isBest && *isBest == "true" && total > 0 && hasScoredBefore)
            self->object.Get<RewardQueue>()->AddRecord(total);
        // Alone against bots, the board shows them instead.
        if (self->leaderBoardPanel->object.IsActive())
            self->leaderBoardPanel->ShowLevelRanking(board);
    };
    WebApi::instance->Tell(
        {.path = "/Games/Api/submitScore.php", .query = query, .what = Refusals::Score, .heard = show});
}

// The order matters: refreshing before the report is done could show the war without it, and
// raising the counter early would send the friends to look too soon.
Routine MatchUploads::HearOfWar(RoutineHandle report) {
    while (!report.IsDone())
        co_await NextFrame();
    GalaxyGameController::instance->Refresh();
    const RoomPlayer& me = network->Room().Me();
    // Raised by one and not set to a fixed value, so that each match brings a change for the
    // others to hear. A player without the property starts at 1.
    PlayerKeys::Reports.Write(me, PlayerKeys::Reports.Of(me).value_or(0) + 1);
}

RoutineHandle MatchUploads::SaveLogToCloud(bool hasWon, const std::string& disconnectedCause, int influence) {
    if (!HasWebService())
        return {};
    const AppSettings& settings = *AppSettings::instance;
    GameControllerBase& hub = *GameControllerBase::instance;
    const bool isCutOff = !disconnectedCause.empty();
    // These values are copied now, because the query may be built again after the level is gone. A
    // cause outweighs the result: "win" is 2 for a match that was cut off, otherwise 1 or 0.
    const WebApi::Query query{{"boardID", hub.leaderBoardId},
                              {"desc", MatchReport() + (isCutOff ? ";" + disconnectedCause : "")},
                              {"submitted", std::to_string(Date::Now().LocalSeconds())},
                              {"difficulty", std::string(NameOf(settings.difficulty))},
                              {"mode", std::string(NameOf(settings.GameMode))},
                              {"win", isCutOff ? "2"
                                      : hasWon ? "1"
                                               : "0"},
                              {"stats", hub.Stats.GetStatsString()},
                              {"pid", settings.GetCurrentPlanetId()}};
    return WebApi::instance->Tell({.path = "/Games/Api/gameEnded.php",
                                   .query = [query] { return Signed(query, "username"); },
                                   .what = Refusals::Match,
                                   .heard = Keeping(influence)});
}

void MatchUploads::SendRating(const std::string& mapId, int stars) {
    // Ratings are kept under a name, as scores are; a report counts without one.
    if (!HasWebService() || !HasName())
        return;
    // The map and the stars are fixed here, and the name joins them each time the query is built.
    const WebApi::Query query{{"t", "rate"}, {"mapid", mapId}, {"score", std::to_string(stars)}};
    WebApi::instance->Tell({.path = ServicePaths::Maps,
                            .query = [query] { return Signed(query, "u"); },
                            .what = Refusals::Rating});
}

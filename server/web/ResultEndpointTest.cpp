/*
 * Calls Reply of the score, log, rating and ranking endpoints directly, with no server between,
 * and checks the answers and the rows left in the database. The endpoints share one database and
 * one Players, so a name taken through one of them is taken for the others too. Each question
 * carries the fixture's key and time: a test becomes another installation by changing the key,
 * while the time stays at 0, so no quota recovers by waiting.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "engine/data/TemporaryFolder.h"
#include "engine/text/Md5.h"
#include "server/web/MatchLogEndpoint.h"
#include "server/web/RankingEndpoint.h"
#include "server/web/ScoreEndpoint.h"
#include "server/web/VisitLogEndpoint.h"
#include "server/web/maps/MapStore.h"
#include "server/web/maps/RatingEndpoint.h"

namespace {

using Rows = std::vector<Database::Row>;

class Results : public testing::Test {
protected:
    std::string Ask(Endpoint& endpoint, decltype(Question::query) query) {
        const Answer answer =
            endpoint.Reply({.query = std::move(query), .key = key, .address = "10.0.0.1", .time = time});
        // A refusal comes back as its number, so one string comparison covers both cases: "true"
        // for a kept score, "409" for a taken name.
        return answer.status == Answer::Good ? answer.text : std::to_string(answer.status);
    }
    std::string Submit(const std::string& score, const std::string& name = "Rook",
                       const std::string& board = "PerovskiteMountains") {
        // Has to match what ScoreEndpoint::FindFault computes. For a score of 900 it is the MD5 of
        // "Rook900Perovskite", since only ten characters of the board count.
        const std::string hash = Md5(name + score + board.substr(0, 10));
        return Ask(scores, {{"accessID", board}, {"username", name}, {"score", score}, {"hash", hash}});
    }
    std::string Rate(const std::string& stars) {
        // The quote and dashes would end an SQL text if the id were pasted into a statement; a
        // later test reads the id back unchanged.
        return Ask(maps, {{"t", "rate"}, {"u", "Rook"}, {"mapid", "m'; --"}, {"score", stars}});
    }
    std::string Report(const std::string& text) {
        return Ask(logs, {{"username", "Rook"}, {"win", "1"}, {"desc", text}});
    }

    /// "3 Rook 1250 4 Wren 900 ", as that player sees it.
    std::string Ranking(const std::string& view, const std::string& name, const std::string& friends = "") {
        std::string text;
        for (const auto& row : nlohmann::json::parse(Ask(ranking, {{"accessID", "PerovskiteMountains"},
                                                                   {"username", name},
                                                                   {"a", view},
                                                                   {"friends", friends}})))
            text += std::to_string(row["position"].get<int>()) + " " + row["username"].get<std::string>() +
                    " " + std::to_string(row["score"].get<int>()) + " ";
        return text;
    }

    std::string key = std::string(32, 'h');
    double time = 0;
    // Comes before the database, so it is destroyed after it and the file is closed before its
    // folder goes.
    TemporaryFolder folder;
    Database database{folder.Path() + "/web.sqlite"};
    Players players{database};
    ScoreEndpoint scores{database, players, "g"};
    MatchLogEndpoint logs{database, players, "g"};
    VisitLogEndpoint visits{database, players, "g"};
    MapStore store{database, folder.Path() + "/maps"};
    RatingEndpoint maps{database, players, "g"};
    RankingEndpoint ranking{database, players, "g"};
};

TEST_F(Results, OnlyANewBestOfThatPlayerOnThatBoardIsARecord) {
    EXPECT_EQ(Submit("900"), "true");
    EXPECT_EQ(Submit("900"), "false");
    EXPECT_EQ(Submit("1250.5"), "true") << "as texts, 900 would be the larger";
    EXPECT_EQ(Submit("1250"), "false");
    EXPECT_EQ(Submit("10", "Rook", "Desert"), "true");
    EXPECT_EQ(Submit("20", "Wren"), "true");
    EXPECT_EQ(database.Run("SELECT score FROM scores ORDER BY score"),
              (Rows{{"10.0"}, {"20.0"}, {"1250.5"}}));
}

TEST_F(Results, TheRankingShowsTheTopWhoIsAroundAPlayerOrFriends) {
    EXPECT_EQ(Ranking("t", "Rook"), "");
    // P1 to P20 get 10.6 to 200.6, and the ranking shows them rounded: P3 has 30.6, reads 31, and
    // is 18th because 17 players are above.
    for (int player = 1; player <= 20; ++player)
        ASSERT_EQ(Submit(std::to_string(player * 10 + 0.6), "P" + std::to_string(player)), "true");
    ASSERT_EQ(Submit("3e38", "Rook", "Desert"), "true");
    EXPECT_EQ(Ranking("u", "Rook"), "") << "the score is on another board";
    EXPECT_EQ(Ranking("u", "P3"),
              "12 P9 91 13 P8 81 14 P7 71 15 P6 61 16 P5 51 17 P4 41 18 P3 31 19 P2 21 20 P1 11 ");
    EXPECT_THAT(Ranking("t", "P3"),
                testing::AllOf(testing::StartsWith("1 P20 201 2 P19 191 "), testing::EndsWith(" 13 P8 81 ")));
    // The asking player is listed without being among the friends, and a friend without a score is
    // left out.
    EXPECT_EQ(Ranking("f", "P3", "P9\nNobody"), "12 P9 91 18 P3 31 ");
    EXPECT_EQ(Ask(ranking, {{"accessID", "Desert"}, {"username", "Rook"}, {"a", "all"}}), "400");
}

TEST_F(Results, NonsenseIsRefusedAndTakesNoName) {
    for (const char* score : {"", "many", "-1", "nan", "inf", "1e99"})
        EXPECT_EQ(Submit(score), "400") << score;
    for (const char* stars : {"", "0", "6", "2.5"})
        EXPECT_EQ(Rate(stars), "400") << stars;
    EXPECT_EQ(Submit("5", "Rook", ""), "400");
    EXPECT_EQ(Submit("5", "Anonymous"), "403");
    EXPECT_EQ(Ask(scores, {{"accessID", "Desert"}, {"username", "Rook"}, {"score", "5"}, {"hash", "0"}}),
              "403");

    // Another key can take the name now, which shows that none of the refused requests above has
    // claimed it for the first key.
    key = std::string(32, 's');
    EXPECT_EQ(Submit("5"), "true");
}

TEST_F(Results, AStrangerCannotSpeakUnderATakenName) {
    store.Put({.id = "m'; --", .player = MapStore::Makers}, {});
    ASSERT_EQ(Rate("2"), "OK");
    ASSERT_EQ(Rate("4"), "OK");
    key = std::string(32, 's');
    EXPECT_EQ(Submit("99999"), "409");
    EXPECT_EQ(Rate("1"), "409");
    EXPECT_EQ(Report("lost"), "409");
    EXPECT_EQ(database.Run("SELECT map, stars FROM ratings"), (Rows{{"m'; --", "4"}}));
}

TEST_F(Results, LessonsAreCountedAlsoOfThoseWithoutAName) {
    const auto visit = [&](const std::string& name) {
        return Ask(visits,
                   {{"boardID", "Tutorial"}, {"username", name}, {"mode", "Tutorial Start"}, {"win", "0"}});
    };
    EXPECT_EQ(visit("Anonymous"), "OK");
    EXPECT_EQ(visit("Rook"), "OK");
    EXPECT_EQ(Report("lost"), "OK");
    key = std::string(32, 's');
    EXPECT_EQ(visit("Rook"), "409");
    // Nobody's lesson stands under player 0, Rook's under 1. The plain report names no mode, and
    // the refused visit leaves no row.
    EXPECT_EQ(database.Run("SELECT player, mode FROM matches"),
              (Rows{{"0", "Tutorial Start"}, {"1", "Tutorial Start"}, {"1", ""}}));
}

TEST_F(Results, OldReportsGiveWayAndAFloodIsRefused) {
    ASSERT_EQ(Report("old"), "OK");
    // The jump to id 2000 makes the first report old without filing those between, so the next
    // report drops it and keeps this one.
    database.Run("INSERT INTO matches (id, player, saved, description) VALUES (2000, 1, '', 'newer')");
    ASSERT_EQ(Report("newest"), "OK");
    EXPECT_EQ(database.Run("SELECT description FROM matches"), (Rows{{"newer"}, {"newest"}}));

    int taken = 0;
    // A score of 0 is valid, and "false" answers use up the quota as well as "true" ones. The
    // reports above don't count, as each endpoint has its own quota; the 1000 only ends the loop
    // if no refusal comes.
    while (taken < 1000 && Submit("0") != "429")
        ++taken;
    EXPECT_EQ(taken, 300);
}

}  // namespace

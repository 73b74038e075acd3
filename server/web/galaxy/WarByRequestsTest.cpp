/*
 * Fights the war through the port of a running service, as games would, and not by calls to `War`.
 * One test moves the service's clock by half a day at a time until somebody has won. The others
 * leave the clock alone: one changes a single digit of a report, and one kills the server again
 * and again on the same database, comparing the kills that the galaxy shows with the wins that
 * were answered.
 */
#include <gmock/gmock.h>

#include <array>
#include <atomic>
#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "server/web/TestServer.h"
#include "server/web/WebService.h"
#include "server/web/galaxy/TestFighters.h"

namespace {

/// A service, and players who all win twice a day. Half a day passes between two matches of a player.
class FoughtWar {
public:
    // The order of the members matters: the settings use the folder and the clock, and the
    // fighters need the port of the service.
    FoughtWar() : service(Settings()) {}

    /// The day on which Umbra falls, or 0 if it doesn't.
    int DayOfVictory(int players) {
        // Ends only with a winner. The 0 for a victory of the Bugs lies outside the days that the
        // test accepts.
        for (;; now = now + Quota::Day / 2) {
            const nlohmann::json galaxy = fighters.Galaxy(0);
            if (galaxy["winner"] != "")
                return galaxy["winner"] == "Keltars" ? galaxy["day"].get<int>() : 0;
            EveryoneWins(players);
        }
    }

private:
    WebServiceSettings Settings() const {
        WebServiceSettings settings{{.port = 0}, folder.Path() + "/web.sqlite", CONTENT_FOLDER};
        // The service reads the time through this object, which therefore has to stay where it is
        // in memory.
        settings.galaxyClock = [this] { return now.load(); };
        return settings;
    }

    void EveryoneWins(int players) const {
        // Eight threads draw the players' numbers from one counter, so each player wins once a
        // round. The threads are joined when `hands` goes, before the caller moves the clock.
        std::atomic next = 0;
        std::vector<std::jthread> hands;
        for (int hand = 0; hand < 8; ++hand)
            hands.emplace_back([&] {
                std::string win;
                for (int player = next++; player < players; player = next++) {
                    // They look at the galaxy before they play, but not all at once.
                    if (win.empty() || player % 20 == 0)
                        win = fighters.NextWin(player);
                    fighters.Ask(player, win);
                }
            });
    }

    TemporaryFolder folder;
    std::atomic<double> now = War::SystemTime();
    WebService service;
    TestFighters fighters{service.Port()};
};

TEST(WarByRequests, IsWonByOnePlayerAndByMany) {
    const auto isInTime = testing::AllOf(testing::Ge(7), testing::Le(20));
    EXPECT_THAT(FoughtWar().DayOfVictory(1), isInTime);
    EXPECT_THAT(FoughtWar().DayOfVictory(12), isInTime);
}

TEST(WarByRequests, OnlyAWinMovesIt) {
    const TemporaryFolder folder;
    const WebService service({{.port = 0}, folder.Path() + "/web.sqlite", CONTENT_FOLDER});
    const TestFighters fighters(service.Port());
    std::string report = fighters.NextWin(0);
    // The place of the digit after "win=", so that it can be overwritten where it stands.
    const std::size_t result = report.find("win=1") + 4;
    const nlohmann::json before = fighters.Galaxy(0);
    for (const char other : {'0', '2'}) {
        report[result] = other;
        EXPECT_EQ(fighters.Ask(0, report + "&desc=%20Kills=9"), "OK");
        EXPECT_EQ(fighters.Galaxy(0), before) << other;
    }
    report[result] = '1';
    EXPECT_EQ(fighters.Ask(0, report + "&desc=%20Kills=9"), "OK");
    EXPECT_NE(fighters.Galaxy(0), before);
}

// Each report brings one kill, so the kills of the galaxy are the number of wins that were
// counted. A win may be stored although the kill cut off its answer; told again with the same
// player and number, it must not count twice.
TEST(WarByRequests, CountsEachWinOnceHoweverOftenTheServiceIsKilled) {
    const TemporaryFolder folder;
    std::array<int, 4> players{};
    std::atomic answered = 0;
    for (int round = 0; round < 8; ++round) {
        const TestServer server(folder.Path() + "/web.sqlite", "--published '" CONTENT_FOLDER "'");
        const TestFighters fighters(server.port);
        // Who has got no answer tells it again.
        const auto tell = [&](std::size_t hand) {
            // Each hand has players of its own: hand 2 reports for 2, 6, 10 and so on, and goes to
            // the next only after an "OK".
            const int player = players[hand] * 4 + static_cast<int>(hand);
            const bool isHeard =
                fighters.Ask(player, std::string(MatchEndEndpoint::Path) +
                                         "?username=Anonymous&win=1&boardID=Desert&difficulty=Easy"
                                         "&desc=%20Kills=1&submitted=" +
                                         std::to_string(player)) == "OK";
            players[hand] += isHeard;
            answered += isHeard;
            return isHeard;
        };
        // Settles what the last kill left open, one report for each hand, before the numbers are
        // compared.
        for (std::size_t hand = 0; hand < players.size(); ++hand)
            ASSERT_TRUE(tell(hand));
        ASSERT_EQ(fighters.Galaxy(0)["bugsKilled"], answered.load()) << "round " << round;

        std::atomic hasStopped = false;
        std::vector<std::jthread> hands;
        for (std::size_t hand = 0; hand < players.size(); ++hand)
            hands.emplace_back([&, hand] {
                while (tell(hand))
                    continue;
                hasStopped = true;
            });
        // In the middle of the work, and each time at another point of it.
        const int enough = answered + 5 + round * 3;
        while (answered < enough && !hasStopped)
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        EXPECT_FALSE(hasStopped) << "it no longer answers, and nobody has killed it";
        // Ends the loops of the hands, whose requests now fail. They are joined at the end of the
        // round, which would never come while the server answers.
        server.Kill();
    }
}

}  // namespace

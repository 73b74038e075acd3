#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "server/web/WebService.h"
#include "server/web/galaxy/TestFront.h"

namespace {

/// A service, and players with an address each, all of which are this computer. Half a day passes between two
/// matches of a player.
class FoughtWar {
public:
    FoughtWar() : service(Settings()) {}

    /// The day on which Umbra falls, or 0 if it doesn't. Each player wins twice a day.
    int DayOfVictory(int players) {
        for (;; now = now + Quota::Day / 2) {
            const nlohmann::json galaxy = nlohmann::json::parse(Ask(0, GalaxyEndpoint::Path));
            if (galaxy["winner"] != "")
                return galaxy["winner"] == "Keltars" ? galaxy["day"].get<int>() : 0;
            EveryoneWins(players);
        }
    }

private:
    WebServiceSettings Settings() const {
        WebServiceSettings settings{{.port = 0}, folder.Path() + "/web.sqlite", CONTENT_FOLDER};
        settings.galaxyClock = [this] { return now.load(); };
        return settings;
    }

    void EveryoneWins(int players) {
        std::atomic next = 0;
        std::vector<std::jthread> hands;
        for (int hand = 0; hand < 8; ++hand)
            hands.emplace_back([&] {
                std::string match;
                for (int player = next++; player < players; player = next++) {
                    // They look at the galaxy before they play, but not all at once.
                    if (match.empty() || player % 20 == 0)
                        match = NextMatch(player);
                    Ask(player, MatchEndEndpoint::Path + match);
                }
            });
    }

    /// As it is reported: against an attack if there is one, and else at the front.
    std::string NextMatch(int player) const {
        const nlohmann::json attacks = nlohmann::json::parse(Ask(player, BattlesEndpoint::Path));
        const std::string level =
            attacks.empty() ? TestFront::Level(nlohmann::json::parse(Ask(player, GalaxyEndpoint::Path)))
                            : TestFront::LevelOf(attacks[0]);
        return "?username=Anonymous&win=1&boardID=" + level +
               "&difficulty=" + (attacks.empty() ? "Normal" : attacks[0]["difficulty"].get<std::string>());
    }

    /// The body of the answer.
    std::string Ask(int player, const std::string& path) const {
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in own{.sin_family = AF_INET},
            other{.sin_family = AF_INET, .sin_port = htons(service.Port())};
        own.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 256 + static_cast<unsigned>(player));
        other.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        std::string answer;
        if (bind(line, reinterpret_cast<sockaddr*>(&own), sizeof own) == 0 &&
            connect(line, reinterpret_cast<sockaddr*>(&other), sizeof other) == 0) {
            const std::string key = std::to_string(player),
                              question = "GET " + path + " HTTP/1.0\r\nHost: localhost\r\n" +
                                         HttpServer::KeyHeader + ": " + std::string(32 - key.size(), 'k') +
                                         key + "\r\n\r\n";
            send(line, question.data(), question.size(), 0);
            char piece[16384];
            for (ssize_t size; (size = recv(line, piece, sizeof piece, 0)) > 0;)
                answer.append(piece, static_cast<std::size_t>(size));
        }
        close(line);
        const std::size_t head = answer.find("\r\n\r\n");
        return head == std::string::npos ? "" : answer.substr(head + 4);
    }

    TemporaryFolder folder;
    std::atomic<double> now = War::SystemTime();
    WebService service;
};

TEST(WarByRequests, IsWonByOnePlayerAndByMany) {
    const auto isInTime = testing::AllOf(testing::Ge(7), testing::Le(20));
    EXPECT_THAT(FoughtWar().DayOfVictory(1), isInTime);
    EXPECT_THAT(FoughtWar().DayOfVictory(60), isInTime);
}

}  // namespace

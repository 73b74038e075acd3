#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <nlohmann/json.hpp>
#include <string>

#include "server/web/HttpServer.h"
#include "server/web/galaxy/GalaxyEndpoint.h"
#include "server/web/galaxy/MatchEndEndpoint.h"
#include "server/web/galaxy/TestFront.h"

/// Players of the war, by their numbers. Each has an address of its own, all of which are this computer, and
/// asks a service on it as the game does.
class TestFighters {
public:
    explicit TestFighters(int port) : port(port) {}

    /// The body of the answer; empty when there is none.
    std::string Ask(int player, const std::string& path) const {
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in own{.sin_family = AF_INET},
            other{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
        own.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 256 + static_cast<unsigned>(player));
        other.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        std::string answer;
        if (bind(line, reinterpret_cast<sockaddr*>(&own), sizeof own) == 0 &&
            connect(line, reinterpret_cast<sockaddr*>(&other), sizeof other) == 0) {
            const std::string key = std::to_string(player),
                              question = "GET " + path + " HTTP/1.0\r\nHost: localhost\r\n" +
                                         HttpServer::KeyHeader + ": " + std::string(32 - key.size(), 'k') +
                                         key + "\r\n\r\n";
            send(line, question.data(), question.size(), MSG_NOSIGNAL);
            char piece[16384];
            for (ssize_t size; (size = recv(line, piece, sizeof piece, 0)) > 0;)
                answer.append(piece, static_cast<std::size_t>(size));
        }
        close(line);
        const std::size_t head = answer.find("\r\n\r\n");
        return head == std::string::npos ? "" : answer.substr(head + 4);
    }

    nlohmann::json Galaxy(int player) const {
        return nlohmann::json::parse(Ask(player, GalaxyEndpoint::Path));
    }

    /// What a player fights for who looks now, as it is reported after a win: against an attack if there is
    /// one, and else at the front, where one may choose the difficulty.
    std::string NextWin(int player, const std::string& difficulty = "Normal") const {
        const nlohmann::json attacks = nlohmann::json::parse(Ask(player, BattlesEndpoint::Path));
        const std::string level =
            attacks.empty() ? TestFront::Level(Galaxy(player)) : TestFront::LevelOf(attacks[0]);
        return std::string(MatchEndEndpoint::Path) + "?username=Anonymous&win=1&boardID=" + level +
               "&difficulty=" + (attacks.empty() ? difficulty : attacks[0]["difficulty"].get<std::string>());
    }

private:
    int port;
};

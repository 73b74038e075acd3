#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <optional>
#include <string>

#include "server/web/HttpServer.h"

/// An installation that asks a service on this computer as the game does. All of 127.0.0.0/8 is this
/// computer, so each `host` is another address.
struct TestCaller {
    int port = 0, host = 0;
    std::string key = std::string(32, 'k');

    /// A GET, or with a body a POST. The body of the answer; empty when there is none.
    std::string Ask(const std::string& path, const std::optional<std::string>& body = {},
                    const std::string& type = "application/x-www-form-urlencoded") const {
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in own{.sin_family = AF_INET},
            other{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
        own.sin_addr.s_addr = htonl(INADDR_LOOPBACK + static_cast<unsigned>(host));
        other.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        std::string answer;
        if (bind(line, reinterpret_cast<sockaddr*>(&own), sizeof own) == 0 &&
            connect(line, reinterpret_cast<sockaddr*>(&other), sizeof other) == 0) {
            std::string question = (body ? "POST " : "GET ") + path + " HTTP/1.0\r\nHost: localhost\r\n" +
                                   HttpServer::KeyHeader + ": " + key + "\r\n";
            if (body)
                question +=
                    "Content-Type: " + type + "\r\nContent-Length: " + std::to_string(body->size()) + "\r\n";
            question += "\r\n" + body.value_or("");
            SendAll(line, question);
            char piece[16384];
            for (ssize_t size; (size = recv(line, piece, sizeof piece, 0)) > 0;)
                answer.append(piece, static_cast<std::size_t>(size));
        }
        close(line);
        const std::size_t head = answer.find("\r\n\r\n");
        return head == std::string::npos ? "" : answer.substr(head + 4);
    }

private:
    static void SendAll(int line, std::string_view text) {
        while (!text.empty()) {
            const ssize_t size = send(line, text.data(), text.size(), MSG_NOSIGNAL);
            if (size <= 0)
                return;
            text.remove_prefix(static_cast<std::size_t>(size));
        }
    }
};

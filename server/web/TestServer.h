#pragma once

#include <signal.h>

#include <cstdio>
#include <stdexcept>
#include <string>

/// The real program of `./serve`, as a process of its own, on ports that nobody else has.
class TestServer {
public:
    explicit TestServer(const std::string& database, const std::string& options = "") {
        const std::string command = "echo $$; exec '" SERVER_PROGRAM
                                    "' --port 0 --web-port 0 --web-requests 1000000 --database '" +
                                    database + "' " + options;
        output = popen(command.c_str(), "r");
        if (std::fscanf(output, "%d %*[^\n] The web service listens on TCP port %d", &process, &port) != 2)
            throw std::runtime_error("The server did not start");
    }
    ~TestServer() {
        Kill();
        pclose(output);
    }
    TestServer(const TestServer&) = delete;

    void Kill() const { Signal(SIGKILL); }
    void Signal(int signal) const { kill(process, signal); }
    /// What it has written since it began, once it has ended.
    std::string LastWords() const {
        std::string words;
        for (int sign; (sign = std::getc(output)) != EOF;)
            words += static_cast<char>(sign);
        return words;
    }
    int port = 0;

private:
    FILE* output;
    int process = 0;
};

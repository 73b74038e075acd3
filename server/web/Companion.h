#pragma once

#include <sys/types.h>

#include <csignal>

#include "server/web/WebService.h"

/// The web service beside the games of this computer, so that one person alone has maps, high scores and a
/// galaxy that moves. Each game is started with a companion, a process of its own. The first to get the port
/// serves all games; the others stand by, and one of them takes over should it be killed. They end with the
/// last game.
class Companion {
public:
    /// It begins the command line of a companion; the game's process follows.
    static constexpr const char* Option = "--beside";
    /// Companions with another port are no concern of this one.
    static constexpr const char* PortOption = "--web-port";

    explicit Companion(pid_t game);
    ~Companion();
    Companion(const Companion&) = delete;

    /// Returns when nobody needs it any more, or `isEnding` says so.
    void Serve(const WebServiceSettings& settings, const volatile std::sig_atomic_t& isEnding);

    /// For a service that wants their port: companions leave it, and come back once it is free again.
    static void LetStandBack(int port);

private:
    /// Waits a moment, but not beyond the game's end.
    bool IsGameAlive() const;

    /// Not the process's number, which might be another's by then.
    int game;
};

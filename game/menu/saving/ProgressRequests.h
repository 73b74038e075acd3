#pragma once

#include <string>

#include "engine/web/WebCall.h"

/// What the game asks of the web service's progress endpoint, in the name of the current player, and how it
/// reads the answers.
class ProgressRequests {
public:
    // Statuses of replies.
    static constexpr int NameIsTaken = 409;
    static constexpr int TooOften = 429;

    static bool HasService();

    static WebCall Load(const std::string& identifier);
    /// Only a save by hand has an identifier, and may replace a copy that is further on.
    static WebCall Save(const std::string& identifier, const std::string& record);
    /// The copy on that service is now the same as what the player has here.
    static void NoteCopy(const std::string& host, const std::string& record);
    static WebCall SaveLog(const std::string& identifier, const std::string& log);

    /// Of a load: its body is worth reading.
    static bool IsFound(const WebReply& reply);
    /// Of a save.
    static bool IsAccepted(const WebReply& reply);

    /// Only in god mode, and without the secrets of any address in it.
    static void LogForMakers(const std::string& text);
};

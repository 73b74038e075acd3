#pragma once

#include <string>
#include <vector>

#include "engine/classes/Types.h"

// What the web service answers about matches and messages.

/// To a search.
struct wsRequestNewMatch {
    /// Somebody has waited already, and is asked now; else this request waits.
    bool PlayerFound = false;
    /// Names the match in all later requests.
    std::string MatchId;
    /// Who has waited.
    std::string Player1;

    static void Describe(ClassOf<wsRequestNewMatch>& it);
};

/// How far a match has come.
struct wsGetMatchStatus {
    std::string Status;
    /// Who has waited, and who has found that request and opens the room.
    std::string Player1, Player2;
    /// False when there is no such match any more.
    bool Result = false;
    /// Where the room service listens, on the web service's host.
    int Port = 0;
    /// The name of their room, which nobody else learns.
    std::string Room;

    static void Describe(ClassOf<wsGetMatchStatus>& it);
};

struct wsChangeMatchStatusRequest {
    /// False when the match is over.
    bool Result = false;

    static void Describe(ClassOf<wsChangeMatchStatusRequest>& it);
};

/// An invitation, or the answer to one: the other player's name, and what they say.
struct MessageData {
    std::string id, username, msg;

    static void Describe(ClassOf<MessageData>& it);
};

struct PendingMessagesData {
    std::vector<MessageData> Data;

    static void Describe(ClassOf<PendingMessagesData>& it);
};

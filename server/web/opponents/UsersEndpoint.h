/*
 * Declares the endpoint that lists players and takes their status, holding no state beyond what
 * its base class keeps.
 */
#pragma once

#include "server/web/opponents/MeetingPlace.h"

/// Who is online, and what they do.
class UsersEndpoint : public MeetingEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/users.php";

    UsersEndpoint(MeetingPlace& place, Players& players, std::string gameId)
        : MeetingEndpoint(place, players, std::move(gameId)) {}

private:
    Answer Reply(const Question& question, const Caller& caller) override;
};

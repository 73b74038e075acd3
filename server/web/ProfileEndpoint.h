#pragma once

#include "server/web/Players.h"

/// Tells whether a name is another player's, and nothing else about that player.
class ProfileEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/getUserProfile.php";

    explicit ProfileEndpoint(Players& players) : players(players) {}

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override;

private:
    Players& players;
};

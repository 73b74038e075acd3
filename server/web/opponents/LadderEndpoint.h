#pragma once

#include "server/web/opponents/Ladder.h"

/// Shows anybody the ladder: its top, or who is around a player.
class LadderEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/ladder.php";

    LadderEndpoint(Ladder& ladder, Players& players, std::string gameId)
        : ladder(ladder), players(players), gameId(std::move(gameId)) {}

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override;

private:
    Ladder& ladder;
    Players& players;
    std::string gameId;
};

/// Takes the word of a winner. It counts once for a match that both have played, and not at all when both say
/// that they have won. With `a=again`, both say instead that they play once more.
class LadderResultEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/ladderSubmitMatch.php";

    LadderResultEndpoint(Ladder& ladder, Players& players, std::string gameId)
        : ladder(ladder), players(players), gameId(std::move(gameId)) {}

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override;

private:
    Ladder& ladder;
    Players& players;
    std::string gameId;
};

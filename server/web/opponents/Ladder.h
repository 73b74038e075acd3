#pragma once

#include <vector>

#include "server/web/Players.h"

/// How good players are in matches against each other, by Elo's rule: everybody begins with 1,000 points, and
/// the winner takes more from a better loser. Each match is stored as it begins, so that its result also
/// counts when the service was started anew meanwhile.
///
/// Anybody can play against themselves. So from others behind the same address a player gains only so many
/// points in a day, which are enough for an evening of friends. And whoever doesn't play gains little: each
/// win needs a minute of its own since its match began, or that match counts for nobody, and beating who is
/// far below brings no points. Wins of which the service hears late, and all at once, count.
class Ladder {
public:
    static constexpr int FirstScore = 1000, MostAtHome = 100;

    explicit Ladder(Database& database);

    /// From now on either of them may win that match.
    void Begin(const std::string& match, const Players::Id& one, const Players::Id& other, bool isAtHome);
    /// Of a day's `MostAtHome`.
    int LeftAtHome(const Players::Id& player);
    /// Those who have played a match may play again, which is then called "MATCH/2" and so on. It counts once
    /// both have said that they do. False when these two have not played the first.
    bool PlayAgain(const Players::Id& player, const Players::Id& other, const std::string& match);
    /// Of that match or, where it is empty, of their last. The first claim counts, one to the contrary takes
    /// it back, and whatever else is said changes nothing more: a claim may be heard again when its answer
    /// was lost. One for a match that was played again waits until the loser has said so, too. False when
    /// these two have not played.
    bool ClaimWin(const Players::Id& winner, const Players::Id& loser, const std::string& match);

    struct Row {
        int place = 0;
        std::string name;
        int score = 0, won = 0, lost = 0;
        std::string saved;
    };
    // At most thirteen, the best first. Who has not played yet has no place.
    std::vector<Row> Top();
    std::vector<Row> Around(const Players::Id& player);
    std::vector<Row> Own(const Players::Id& player);
    std::vector<Row> Of(const std::vector<Players::Id>& players);

private:
    /// Its id, who has won it and the points; empty when these two have not played it.
    Database::Row FindDuel(const Players::Id& one, const Players::Id& other, const std::string& match);
    /// For the first who claims it.
    void Settle(const std::string& match, const Players::Id& winner, const Players::Id& loser);
    /// A minute for this win and one for each other, all since their matches have begun.
    bool HasTimeToWin(const Players::Id& player, const std::string& match);
    void SetWinner(const std::string& match, const Players::Id& winner, int points);
    /// How many points it has moved.
    int Count(const Players::Id& winner, const Players::Id& loser, const std::string& match);
    std::vector<Row> Between(int first, int last);
    int ScoreOf(const Players::Id& player);
    void Move(const Players::Id& player, int points, int won, int lost);

    Database& database;
};

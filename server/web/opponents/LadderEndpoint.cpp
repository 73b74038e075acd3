/*
 * Answers two kinds of GET request about the ladder: one reads rows of it as a JSON array, the
 * other takes a claimed win or the wish to play again. Both copy the question with the player's
 * name and the game's id put where Players looks for them, refuse a malformed copy, then look the
 * players up and hand their ids to the shared Ladder.
 */
#include "server/web/opponents/LadderEndpoint.h"

#include <nlohmann/json.hpp>

namespace {

Question Named(const Question& question, const std::string& name, const std::string& gameId) {
    Question named = question;
    named.query["u"] = name;
    named.query["gameid"] = gameId;
    return named;
}

}  // namespace

Answer LadderEndpoint::Reply(const Question& question) {
    const Question named = Named(question, question["p"], gameId);
    const std::string view = question["a"];
    if (question.isPost || !Players::IsWellFormed(named))
        return {Answer::Malformed, "This is no GET, the key is missing, or the name is too long"};

    std::vector<Ladder::Row> rows;
    const std::optional<Players::Id> player = players.Find(named);
    if (view == "t") {
        rows = ladder.Top();
    } else if (view == "f") {
        std::vector<Players::Id> chosen = players.FindAll(question.List("friends"), gameId);
        if (player)
            chosen.push_back(*player);
        rows = ladder.Of(chosen);
    } else if (view != "u" && view != "i") {
        return {Answer::Malformed, "There is no such view"};
    } else if (player) {
        // An unknown player leaves `rows` empty here, and the answer is an empty array instead of
        // an error.
        rows = view == "u" ? ladder.Around(*player) : ladder.Own(*player);
    }

    nlohmann::json list = nlohmann::json::array();
    for (const Ladder::Row& row : rows)
        list.push_back({{"position", row.place},
                        {"username", row.name},
                        {"score", row.score},
                        {"wins", row.won},
                        {"loses", row.lost},
                        {"LastUpdate", row.saved}});
    // Under this view rows come from nowhere but `Own(*player)`, so a list that isn't empty means
    // that `player` holds a value.
    if (view == "i" && !list.empty())
        list[0]["NoMoreAtHome"] = ladder.LeftAtHome(*player) == 0;
    return Answer::Of(list);
}

Answer LadderResultEndpoint::Reply(const Question& question) {
    const Question named = Named(question, question["p"], gameId);
    if (question.isPost || !Players::IsWellFormed(named))
        return {Answer::Malformed, "This is no GET, the key is missing, or the name is too long"};
    const std::optional<Players::Id> winner = players.Find(named),
                                     loser = players.Find(Named(question, question["p2"], gameId));
    // The winner alone has to prove the name; the loser is just looked up. The order matters, as
    // `*winner` may be read only once it is known to be there.
    const bool isTheirs = winner && loser && players.IsOwner(*winner, named);
    // Anything but `again` counts as a claim to have won.
    const auto take = question["a"] == "again" ? &Ladder::PlayAgain : &Ladder::ClaimWin;
    if (!isTheirs || !(ladder.*take)(*winner, *loser, question["id"]))
        return {Answer::Unknown, "You have not played this match"};
    return {Answer::Good, "OK"};
}

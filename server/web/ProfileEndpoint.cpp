/*
 * Answers with a JSON array that holds the name when another player has it, and is empty when it
 * is free or the asker's own.
 */
#include "server/web/ProfileEndpoint.h"

#include <nlohmann/json.hpp>

Answer ProfileEndpoint::Reply(const Question& question) {
    Question named = question;
    // `Players` looks for the name under "u".
    named.query["u"] = question["username"];
    if (question.isPost || !Players::IsWellFormed(named))
        return {Answer::Malformed, "The key is missing, or a name is too long"};

    nlohmann::json taken = nlohmann::json::array();
    if (const std::optional<Players::Id> player = players.Find(named);
        player && !players.IsOwner(*player, named))
        taken.push_back(named["u"]);
    return {Answer::Good, taken.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) + "\r\n"};
}

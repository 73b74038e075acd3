/*
 * Handles two requests told apart by "t": "listpvp" lists the present players of the caller's
 * version, and "status" records or removes the caller. Both work on the presence in the shared
 * meeting place.
 */
#include "server/web/opponents/UsersEndpoint.h"

#include <nlohmann/json.hpp>

Answer UsersEndpoint::Reply(const Question& question, const Caller& caller) {
    using Json = nlohmann::json;
    // Listing comes before the name check, so it works without a name.
    if (question["t"] == "listpvp") {
        Json users = Json::array();
        for (const Presence::Player& player : place.presence.List(caller.version, question.time))
            users.push_back({{"u", player.name}, {"type", player.doing}});
        return Answer::Of(users);
    }
    if (question["t"] != "status" || caller.name.empty())
        return {Answer::Malformed, "There is no such request, or it lacks a name"};
    // Who has chosen to be asked is in the menu.
    const bool isChoice = question.query.contains("pvp");
    // "0" removes the caller, any other "pvp" counts as "Available", and without it "maptype" must
    // be a word that `Report` knows.
    if (question["pvp"] == "0")
        place.presence.Leave(caller.name);
    else if (!place.presence.Report(caller.name, isChoice ? "Available" : question["maptype"], caller.version,
                                    caller.address, question.time))
        return {Answer::Malformed, "This is nothing that a player does"};
    return {Answer::Good, "OK"};
}

/*
 * Takes a result through its checks in a fixed order: form, shared name, the subclass's FindFault,
 * who owns the name, and the quota of the address. Only then does it claim a free name and call
 * Keep, both inside one AllOrNothing, so a request that these checks refuse claims no name.
 */
#include "server/web/ResultEndpoint.h"

#include "server/web/WebRefusal.h"

ResultEndpoint::ResultEndpoint(Database& database, Players& players, std::string gameId, const char* nameKey)
    : database(database), players(players), gameId(std::move(gameId)), nameKey(nameKey) {}

Answer ResultEndpoint::Reply(const Question& question) {
    Question named = question;
    named.query["u"] = question[nameKey];
    named.query["gameid"] = gameId;
    if (question.isPost || !Players::IsWellFormed(named))
        return {Answer::Malformed, "This is no GET, the key is missing, or the name is too long"};
    const bool isNobody = Players::IsShared(named["u"]);
    if (isNobody && NeedsName())
        return {Answer::Forbidden, "Many players have this name"};
    if (const std::optional<Answer> fault = FindFault(question))
        return *fault;

    std::optional<Players::Id> player = isNobody ? Nobody : players.Find(named);
    if (player && !isNobody && !players.IsOwner(*player, named))
        return Refused(WebRefusal::NameIsTaken);

    Answer answer{Answer::TooOften, "Too many attempts; try again later"};
    if (resultsOfAddress.Take(question.address, question.time))
        database.AllOrNothing([&] {
            // For a shared name `player` is already Nobody, so that is never claimed. A claim that
            // gives no player leaves the TooOften answer standing.
            if (!player)
                player = players.Claim(named);
            if (player)
                answer = Keep(*player, question);
        });
    return answer;
}

/*
 * Answers a named caller from memory while the name and key have been proven and used within about
 * an hour, and asks the database otherwise. ReplyAtOnce checks the form and returns nothing when
 * the proof is missing; Reply(question) then looks the player up and records the proof in
 * place.proven. Both end in the subclass's Reply(question, caller), which runs with the place's
 * turn held.
 */
#include "server/web/opponents/MeetingPlace.h"

#include "server/web/Hashes.h"
#include "server/web/WebRefusal.h"

namespace {

/// Whoever comes back later proves the name again.
constexpr double SecondsOfProof = Quota::Hour;
/// Of the games that don't say theirs.
constexpr const char* FirstVersion = "1 1.0.0";
constexpr std::size_t LongestVersion = 64;

}  // namespace

Caller MeetingEndpoint::CallerOf(const Question& question) {
    return {question["u"], HashToFind(question.key), question.address,
            question.version.empty() ? FirstVersion : question.version.substr(0, LongestVersion)};
}

Players::Id MeetingEndpoint::IdOf(const std::string& name) const {
    return players.Find({.query = {{"gameid", gameId}, {"u", name}}}).value_or("none");
}

std::optional<Answer> MeetingEndpoint::ReplyAtOnce(const Question& question) {
    if (question.isPost || !Players::IsWellFormed(question))
        return Answer{Answer::Malformed, "This is no GET, the key is missing, or the name is too long"};
    const bool isNamed = question.query.contains("u");
    if (isNamed && Players::IsShared(question["u"]))
        return Answer{Answer::Forbidden, "Choose a name first"};

    const Caller caller = CallerOf(question);
    const std::lock_guard lock(place.turn);
    // Old proofs are dropped at most once a minute, and before the lookup below, so one that was
    // last used 61 minutes ago is gone by then.
    if (question.time >= place.nextSweep) {
        std::erase_if(place.proven,
                      [&](const auto& entry) { return entry.second + SecondsOfProof < question.time; });
        place.nextSweep = question.time + Quota::Minute;
    }
    if (isNamed) {
        const auto proof = place.proven.find({caller.name, caller.key});
        if (proof == place.proven.end())
            return std::nullopt;
        proof->second = question.time;
    }
    return Reply(question, caller);
}

Answer MeetingEndpoint::Reply(const Question& question) {
    Question named = question;
    named.query["gameid"] = gameId;
    const std::optional<Players::Id> player = players.Find(named);
    if (player && !players.IsOwner(*player, named))
        return Refused(WebRefusal::NameIsTaken);
    if (!player && !players.Claim(named))
        return {Answer::TooOften, "Too many attempts; try again later"};
    const Caller caller = CallerOf(question);
    // Taken this late because the lookups and the claim above may wait for the disk, which nobody
    // may do with the turn.
    const std::lock_guard lock(place.turn);
    place.proven[{caller.name, caller.key}] = question.time;
    return Reply(question, caller);
}

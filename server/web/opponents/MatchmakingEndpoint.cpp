/*
 * Answers the requests of games that look for opponents, as JSON. The second Reply finds the
 * handler for `a` in a table; the handlers pass their work to the matches, invitations and
 * presence in the shared `place`, and a promise made over an invitation steers the next search.
 * The word that a match begins goes another way: it is handled first like the others, then the
 * match is stored in the ladder.
 */
#include "server/web/opponents/MatchmakingEndpoint.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "server/web/WebRefusal.h"

namespace {

using Json = nlohmann::json;

constexpr int FirstRating = 1000, MostRequests = 20;

/// To a request that changes something.
Answer Result(bool isDone) {
    return Answer::Of({{"Result", isDone}, {"Msg", isDone ? "OK" : "This match is over"}});
}

/// Both are there. Who says so gives no name, so nothing has to be proven first.
bool BeginsMatch(const Question& question) {
    return question["a"] == "SetMatchStatus" && question["s"] == Matches::NameOf(Matches::Stage::Playing) &&
           !question.query.contains("u");
}

// Cut first, then trimmed, so blanks at the front count towards the length. Line breaks and other
// control signs become blanks: "a\nb" turns into "a b", and a text of nothing but line breaks
// becomes empty, which Invite refuses.
std::string PlainLine(const std::string& text) {
    std::u32string signs = Characters(FirstCharacters(text, Invitations::Longest));
    std::ranges::replace_if(
        signs, [](char32_t sign) { return sign < U' ' || sign == 0x7F; }, U' ');
    return std::string(Trimmed(ToUtf8(signs)));
}

}  // namespace

std::optional<Answer> MatchmakingEndpoint::ReplyAtOnce(const Question& question) {
    // That is stored, and the disk may take its time.
    return BeginsMatch(question) ? std::nullopt : MeetingEndpoint::ReplyAtOnce(question);
}

Answer MatchmakingEndpoint::Reply(const Question& question) {
    if (!BeginsMatch(question))
        return MeetingEndpoint::Reply(question);
    // Goes past the override above, which would give none for this question. `value()` throws if
    // the base class gives none, too.
    const Answer answer = MeetingEndpoint::ReplyAtOnce(question).value();
    const auto match = [&] {
        // The lock covers just this look, which returns a copy, so the ladder can be written
        // without holding up others who need the matches.
        const std::lock_guard lock(place.turn);
        return place.matches.Look(question["id"], CallerOf(question), question.time);
    }();
    // Asked anew, because the answer may have been a no. A game that repeats its word comes here
    // again, so Begin has to bear the same id more than once. The names come from the match, as
    // the question has none.
    if (match && match->stage == Matches::Stage::Playing)
        ladder.Begin(match->id, IdOf(match->waiter.who.name), IdOf(match->finder.who.name),
                     match->waiter.who.address == match->finder.who.address);
    return answer;
}

Answer MatchmakingEndpoint::Reply(const Question& question, const Caller& caller) {
    struct Action {
        const char* name;
        Answer (MatchmakingEndpoint::*reply)(const Question&, const Caller&);
        bool isNameless = false;
    };
    using Self = MatchmakingEndpoint;
    // The two marked true work without a name, since a match knows its players by their keys. For
    // the others an empty name is refused below.
    static constexpr Action actions[]{{"GetMatchStatus", &Self::Look, true},
                                      {"SetMatchStatus", &Self::Advance, true},
                                      {"RequestNewMatch", &Self::Search},
                                      {"CancelRequests", &Self::Withdraw},
                                      {"AcceptRequest", &Self::AnswerRequest},
                                      {"GetAllActiveRequests", &Self::ListRequests},
                                      {"NotifyDiscord", &Self::Announce},
                                      {"NotifyDiscordCoOp", &Self::Announce},
                                      {"SendNotification", &Self::Invite},
                                      {"GetNotifications", &Self::ListInvitations},
                                      {"ReplyNotification", &Self::AnswerInvitation},
                                      {"GetNotificationResponses", &Self::ListAnswers}};
    const auto found = std::ranges::find(actions, question["a"], &Action::name);
    if (found == std::end(actions) || (caller.name.empty() && !found->isNameless))
        return {Answer::Malformed, "There is no such request, or it lacks a name"};
    return (this->*found->reply)(question, caller);
}

// ---- Matches

Answer MatchmakingEndpoint::Search(const Question& question, const Caller& caller) {
    if (roomPort == 0)
        return Refused(WebRefusal::NoRoomsHere);
    // A rating that is unreadable, zero or negative counts as 1000: "abc" becomes 0 and then 1000,
    // "1250" stays.
    const int rating = ReadInt(question["r"]).value_or(0);
    const Matches::Match match =
        place.matches.Search(caller, rating > 0 ? rating : FirstRating, question.time);
    // A promised partner may have been quicker; then Search returns a match at `Found` in which
    // this caller is the waiter. They are told `Waiting` and see the change when they ask for its
    // status.
    const bool isFound = match.stage == Matches::Stage::Found && match.finder.who.key == caller.key;
    return Answer::Of({{"Result", true},
                       {"ResCode", 0},
                       {"Msg", isFound ? "Found" : "Waiting"},
                       {"PlayerFound", isFound},
                       {"MatchId", match.id},
                       {"Player1", isFound ? match.waiter.who.name : ""}});
}

Answer MatchmakingEndpoint::Look(const Question& question, const Caller& caller) {
    const auto match =
        place.matches.Look(question["id"], caller, question.time, question.query.contains("room"));
    if (!match)
        return Result(false);
    // An ended match is still reported with `Result` true and its last stage, so that the game can
    // read why. `Result` is false once it is erased, or for who isn't one of the two.
    return Answer::Of({{"Status", Matches::NameOf(match->stage)},
                       {"Player1", match->waiter.who.name},
                       {"Player2", match->finder.who.name},
                       {"Result", true},
                       {"Msg", "OK"},
                       {"Port", roomPort},
                       {"Room", match->Room()}});
}

Answer MatchmakingEndpoint::Advance(const Question& question, const Caller& caller) {
    const auto stage = Matches::StageCalled(question["s"]);
    // An unknown stage name gives the same no as a step out of turn.
    return Result(stage && place.matches.Advance(question["id"], caller, *stage, question.time));
}

Answer MatchmakingEndpoint::Withdraw(const Question& question, const Caller& caller) {
    place.matches.Withdraw(caller, question.time);
    return Result(true);
}

Answer MatchmakingEndpoint::AnswerRequest(const Question& question, const Caller& caller) {
    // Gone also means taken by somebody else, or not open to this caller.
    if (!place.matches.Answer(question["id"], caller, question.time))
        return Refused(WebRefusal::PlayerIsGone);
    return Result(true);
}

Answer MatchmakingEndpoint::ListRequests(const Question& question, const Caller& caller) {
    Json requests = Json::array();
    // The first 20 in the order of their ids, not the oldest or the nearest in rating.
    for (const Matches::Match& match : place.matches.Waiting(caller, question.time))
        if (requests.size() < MostRequests)
            requests.push_back({{"id", match.id},
                                {"status", Matches::NameOf(match.stage)},
                                {"username", match.waiter.who.name},
                                {"mapname", ""},
                                {"mapuid", ""}});
    return Answer::Of({{"Data", requests}, {"Result", true}, {"Msg", "OK"}});
}

Answer MatchmakingEndpoint::Announce(const Question&, const Caller&) {
    ++place.announced;
    return Result(true);
}

// ---- Invitations

Answer MatchmakingEndpoint::Invite(const Question& question, const Caller& caller) {
    const std::string to = question["to"], text = PlainLine(question["msg"]);
    if (to == caller.name || text.empty())
        return {Answer::Malformed, "This is no invitation"};
    if (!place.presence.IsHere(to, caller.version, question.time))
        return Refused(WebRefusal::PlayerIsGone);
    // Agreed makes a vow as well, so that for half a minute the searches of these two find each
    // other and pass over everybody else.
    switch (place.invitations.Send(caller.name, to, text, caller.address, question.time)) {
        case Invitations::Sent::Agreed:
            place.matches.Promise(caller.name, to, question.time);
            return Result(true);
        case Invitations::Sent::TooManyOfAddress:
            return Refused(WebRefusal::TooManyAskThisPlayer);
        case Invitations::Sent::OpenAlready:
            return Refused(WebRefusal::InvitationIsOpen);
        case Invitations::Sent::TooMany:
            return Refused(WebRefusal::TooManyInvitations);
        case Invitations::Sent::Yes:
            return Result(true);
    }
    return {Answer::Failed};
}

Answer MatchmakingEndpoint::ListInvitations(const Question& question, const Caller& caller) {
    Json messages = Json::array();
    for (const auto& each : place.invitations.For(caller.name, question.time))
        messages.push_back(
            {{"id", each.id}, {"status", "Sent"}, {"username", each.from}, {"msg", each.text}});
    // `Result` is the text "true" here and in ListAnswers, while the other replies carry a
    // boolean.
    return Answer::Of({{"Data", messages}, {"Result", "true"}, {"Msg", "OK"}});
}

Answer MatchmakingEndpoint::AnswerInvitation(const Question& question, const Caller& caller) {
    const std::string text = PlainLine(question["msg"]);
    const std::string inviter = place.invitations.Answer(question["id"], caller.name, text, question.time);
    if (inviter.empty())
        return {Answer::Unknown, "This invitation is over"};
    // Compared after PlainLine, so blanks around a yes don't matter. Any other text still goes to
    // the invitations as the answer, but promises nothing.
    if (text == Invitations::Yes)
        place.matches.Promise(caller.name, inviter, question.time);
    return Result(true);
}

Answer MatchmakingEndpoint::ListAnswers(const Question& question, const Caller& caller) {
    Json messages = Json::array();
    for (const auto& each : place.invitations.AnswersTo(caller.name, question.time))
        messages.push_back(
            {{"id", each.id}, {"status", "Answered"}, {"username", each.to}, {"msg", each.answer}});
    return Answer::Of({{"Data", messages}, {"Result", "true"}, {"Msg", "OK"}});
}

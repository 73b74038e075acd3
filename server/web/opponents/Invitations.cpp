/*
 * Holds invitations in memory and passes them between players who ask for them repeatedly. `Send`
 * adds one, `For` shows it to the invited player, `Answer` marks it, and `AnswersTo` shows the
 * result to the sender. All four first drop what is too old, so they need `now` from the same
 * clock, in seconds.
 */
#include "server/web/opponents/Invitations.h"

#include <algorithm>
#include <iterator>

#include "engine/text/Guid.h"

Invitations::Sent Invitations::Send(const std::string& from, const std::string& to, const std::string& text,
                                    const std::string& address, double now) {
    ForgetOld(now);
    Invitation sent{.id = NewGuid(), .from = from, .to = to, .text = text, .sent = now, .address = address};
    int ofPlayer = 0, ofAddress = 0;
    for (Invitation& each : invitations) {
        if (each.isAnswered)
            continue;
        // Only unanswered ones get this far, so an answered invitation does not keep a player from
        // asking again.
        if (each.from == from && each.to == to)
            return Sent::OpenAlready;
        // If A has asked B and B now asks A, both invitations become answered with `Yes`, and
        // `AnswersTo` tells both players.
        if (each.from == to && each.to == from) {
            each.answer = sent.answer = Yes;
            each.isAnswered = sent.isAnswered = true;
        }
        ofPlayer += each.from == from;
        ofAddress += each.to == to && each.address == address;
    }
    // Agreement passes the limits, because the other's invitation has already been marked as
    // answered above.
    if (!sent.isAnswered && ofPlayer >= MostOfPlayer)
        return Sent::TooMany;
    // `Take` comes last, so an invitation refused for another reason does not use up the quota.
    if (!sent.isAnswered && (ofAddress >= MostOfAddress || !asks.Take(address + " to " + to, now)))
        return Sent::TooManyOfAddress;
    // The answer to an earlier one is none to this.
    std::erase_if(invitations, [&](const Invitation& each) { return each.from == from && each.to == to; });
    // Must follow the erasing, which would match the new one too.
    invitations.push_back(sent);
    return sent.isAnswered ? Sent::Agreed : Sent::Yes;
}

std::vector<Invitations::Invitation> Invitations::For(const std::string& player, double now) {
    ForgetOld(now);
    std::vector<Invitation> found;
    std::ranges::copy_if(invitations, std::back_inserter(found),
                         [&](const Invitation& each) { return each.to == player && !each.isAnswered; });
    return found;
}

// The answer does not prolong the invitation's life: sent at 100 and answered at 215, it is still
// gone after 220.
std::string Invitations::Answer(const std::string& id, const std::string& player, const std::string& text,
                                double now) {
    ForgetOld(now);
    for (Invitation& each : invitations)
        if (each.id == id && each.to == player && !each.isAnswered) {
            each.answer = text;
            each.isAnswered = true;
            return each.from;
        }
    return "";
}

std::vector<Invitations::Invitation> Invitations::AnswersTo(const std::string& player, double now) {
    ForgetOld(now);
    std::vector<Invitation> found;
    std::ranges::copy_if(invitations, std::back_inserter(found),
                         [&](const Invitation& each) { return each.from == player && each.isAnswered; });
    return found;
}

void Invitations::ForgetOld(double now) {
    std::erase_if(invitations, [now](const Invitation& each) { return each.sent + Life < now; });
}

/*
 * Keeps matches in memory and leads them from a waiting request to play or to an early end. Search
 * and Answer pair two callers, Look and Advance let these two read their match and move it on, and
 * End closes it and decides whether they are kept apart. Vows pull two players together, while
 * `apart` and `silences` hold them off. Nothing here runs by itself: Sweep applies the time limits
 * when a call comes in. The class takes no lock, so callers must take turns.
 */
#include "server/web/opponents/Matches.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <utility>

#include "engine/text/Guid.h"

namespace {

using Stage = Matches::Stage;

// In the order of Stage, since NameOf uses the stage as an index and StageCalled turns the
// position back into a stage. `Created` is 3 in both.
constexpr std::array Names{"Waiting", "Found",    "Accepted", "Created",
                           "Playing", "Rejected", "TimeOut",  "Canceled"};
/// An ended match stays that long, so that both read why.
constexpr double SecondsOfEnd = 2 * Matches::Patience;
/// Nobody asks about a match while it is played.
constexpr double LongestMatch = 12 * 60 * 60;
/// Both games learn of the yes within seconds.
constexpr double SecondsOfVow = 30;
/// Who searches answers at once. Others are doing something else, and may take a minute.
constexpr double SecondsForAnswer = 4, LongestAnswer = 35;
/// Between two polls of a game in the background.
constexpr double LongestPause = 20;
constexpr double SecondsApart = 2 * Quota::Minute;

// Names are compared only when both are given, because a game may ask about its match without its
// name. The key has to agree in any case.
bool IsSame(const Caller& one, const Caller& other) {
    return one.key == other.key && (one.name.empty() || other.name.empty() || one.name == other.name);
}

/// Who may say so, and when.
bool MaySay(Stage word, Stage now, bool isWaiter) {
    // In turn the waiter accepts, the finder creates and the waiter says that they play. Either
    // may cancel until then, and that check leans on the order of Stage: what has ended ranks
    // above Playing and can't be cancelled again.
    switch (word) {
        case Stage::Accepted:
        case Stage::Rejected:
            return isWaiter && now == Stage::Found;
        case Stage::Created:
            return !isWaiter && now == Stage::Accepted;
        case Stage::Playing:
            return isWaiter && now == Stage::Created;
        case Stage::TimeOut:
            return !isWaiter && now == Stage::Found;
        case Stage::Canceled:
            return now < Stage::Playing;
        default:
            return false;
    }
}

void Enter(Matches::Match& match, Stage stage, double now) {
    match.stage = stage;
    match.since = now;
}

const Matches::Match& Pair(Matches::Match& match, const Caller& finder, double now) {
    match.finder = {finder, now};
    Enter(match, Stage::Found, now);
    return match;
}

}  // namespace

std::string Matches::NameOf(Stage stage) {
    return Names.at(static_cast<std::size_t>(stage));
}

std::optional<Matches::Stage> Matches::StageCalled(const std::string& name) {
    const auto found = std::ranges::find(Names, name);
    return found == Names.end() ? std::nullopt : std::optional(Stage(found - Names.begin()));
}

Matches::Match Matches::Search(const Caller& who, int rating, double now) {
    Sweep(now);
    // This has to come before Withdraw, which would otherwise cancel the very match in which the
    // promised partner has just found this player.
    const std::string partner = PromisedTo(who.name, now);
    // The other of the two may have been quicker.
    for (auto& [id, match] : matches)
        if (match.stage == Stage::Found && !partner.empty() &&
            ((IsSame(match.waiter.who, who) && match.finder.who.name == partner) ||
             (IsSame(match.finder.who, who) && match.waiter.who.name == partner)))
            return match;
    Withdraw(who, now);
    MakeRoomFor(who, now);

    Match* nearest = nullptr;
    for (auto& [id, match] : matches) {
        // IsOpen heeds the vow of the one who waits, this line that of the one who searches. Among
        // those left, the nearest rating wins: for 1000, a waiting 1050 beats a 900. At equal
        // distance the first in the order of ids stays.
        const bool isMeant = partner.empty() || match.waiter.who.name == partner;
        if (isMeant && IsOpen(match, who, now) &&
            (!nearest || std::abs(match.rating - rating) < std::abs(nearest->rating - rating)))
            nearest = &match;
    }
    if (nearest)
        return Pair(*nearest, who, now);
    const std::string id = NewGuid();
    return matches[id] = {.id = id, .room = NewGuid(), .waiter = {who, now}, .rating = rating, .since = now};
}

void Matches::Promise(const std::string& name, const std::string& other, double now) {
    vows[name] = {other, now + SecondsOfVow};
    vows[other] = {name, now + SecondsOfVow};
}

std::optional<Matches::Match> Matches::Answer(const std::string& id, const Caller& who, double now) {
    Sweep(now);
    const auto found = matches.find(id);
    // Checked before Withdraw, so that who comes too late keeps their own request. Withdraw erases
    // nothing, so `found` still holds afterwards.
    if (found == matches.end() || !IsOpen(found->second, who, now))
        return std::nullopt;
    Withdraw(who, now);
    return Pair(found->second, who, now);
}

std::vector<Matches::Match> Matches::Waiting(const Caller& but, double now) {
    Sweep(now);
    std::vector<Match> open;
    for (const auto& [id, match] : matches)
        if (IsOpen(match, but, now))
            open.push_back(match);
    return open;
}

std::optional<Matches::Match> Matches::Look(const std::string& id, const Caller& who, double now,
                                            bool asksForRoom) {
    Match* match = Find(id, who, now);
    if (!match)
        return std::nullopt;
    if (asksForRoom)
        (IsSame(match->waiter.who, who) ? match->waiter : match->finder).asksForRoom = true;
    return *match;
}

bool Matches::Advance(const std::string& id, const Caller& who, Stage to, double now) {
    Match* match = Find(id, who, now);
    // Who has got no answer says it again.
    if (match && to > Stage::Found && to <= match->stage && match->stage <= Stage::Playing)
        return true;
    const bool isWaiter = match && IsSame(match->waiter.who, who);
    // The other has said that they play, but hasn't come, or has gone before the start.
    if (match && to == Stage::Canceled && match->stage == Stage::Playing && now < match->since + SecondsOfEnd)
        KeepApart(isWaiter ? match->finder.who : match->waiter.who, who, now);
    if (!match || !MaySay(to, match->stage, isWaiter))
        return false;
    // What comes next is up to them.
    vows.erase(match->waiter.who.name);
    vows.erase(match->finder.who.name);
    if (to > Stage::Playing)
        End(*match, to, now, &who);
    else
        Enter(*match, to, now);
    return true;
}

void Matches::Withdraw(const Caller& who, double now) {
    for (auto& [id, match] : matches)
        if (match.stage < Stage::Playing &&
            (match.waiter.who.key == who.key || match.finder.who.key == who.key))
            End(match, Stage::Canceled, now, &who);
}

void Matches::End(Match& match, Stage stage, double now, const Caller* leaver) {
    // Measured from the last step: who cancels 10 seconds after `Accepted` breaks their word, who
    // does so after 36 does not.
    const bool isOverdue = now - match.since > LongestAnswer;
    // Whoever has waited that long may go.
    const bool isBroken = leaver && match.stage >= Stage::Accepted && !isOverdue;
    // Else it is the one whose turn it was.
    const bool isFindersFault =
        isBroken ? match.finder.who.key == leaver->key : match.stage == Stage::Accepted;
    const Side &late = isFindersFault ? match.finder : match.waiter,
               &other = isFindersFault ? match.waiter : match.finder;
    const auto isThere = [now](const Side& side) { return side.lastSeen + LongestPause > now; };
    // Without a broken word somebody is at fault only if the other is still there, or nobody was
    // kept waiting. Say a request was found 36 seconds ago and the finder asked 3 seconds ago: a
    // waiter seen 5 seconds ago is kept apart from them, one last seen 25 seconds ago is just
    // noted in `silences`.
    if (isBroken || (match.stage > Stage::Waiting && isOverdue && isThere(other))) {
        // Who was cut off comes back to play; who is there without answering searches on in the background.
        if (isBroken || isThere(late))
            KeepApart(late.who, other.who, now);
        else
            silences.Take(late.who.address + " " + other.who.address, now);
    }
    // Comes last, because the checks above read the old stage and its `since`.
    Enter(match, stage, now);
}

void Matches::KeepApart(const Caller& late, const Caller& other, double now) {
    silences.Take(late.address + " " + other.address, now);
    apart[{late.key, other.key}] = apart[{other.key, late.key}] = now + SecondsApart;
}

void Matches::MakeRoomFor(const Caller& who, double now) {
    int count = 0;
    Match* oldest = nullptr;
    for (auto& [id, match] : matches)
        if (match.stage == Stage::Waiting && match.waiter.who.address == who.address) {
            ++count;
            if (!oldest || match.since < oldest->since)
                oldest = &match;
        }
    if (count >= MostOfAddress)
        End(*oldest, Stage::Canceled, now);
}

// Looks for finders who have had no answer for four seconds, and promises them to each other in
// twos. `before` holds the last one left over; who doesn't fit it takes its place, so only
// neighbours in the order of ids are compared. Who already has a vow is passed over, so that it
// isn't replaced.
void Matches::FreeTheWaiting(double now) {
    Match* before = nullptr;
    for (auto& [id, match] : matches) {
        const Caller& who = match.finder.who;
        // A crowd behind one address could pretend to wait for itself.
        if (match.stage != Stage::Found || match.since + SecondsForAnswer > now ||
            match.waiter.who.address == who.address || !PromisedTo(who.name, now).empty())
            continue;
        if (!before || before->finder.who.version != who.version || !MayMeet(before->finder.who, who, now)) {
            before = &match;
            continue;
        }
        // Their games search anew when they read this.
        Promise(before->finder.who.name, who.name, now);
        End(*before, Stage::Rejected, now);
        End(match, Stage::Rejected, now);
        before = nullptr;
    }
}

// Gives the same result whichever way round the two are named. `silences` is kept per direction,
// so both are asked; callers behind one address are exempt from it.
bool Matches::MayMeet(const Caller& one, const Caller& other, double now) const {
    const auto found = apart.find({one.key, other.key});
    const auto answers = [&](const Caller& late, const Caller& waiting) {
        return late.address == waiting.address || silences.HasLeft(late.address + " " + waiting.address, now);
    };
    return one.key != other.key && (found == apart.end() || found->second < now) && answers(one, other) &&
           answers(other, one);
}

void Matches::Sweep(double now) {
    // At most once a second, since a sweep walks through all matches. Between two sweeps expired
    // vows may still be stored, which is why PromisedTo checks the time itself.
    if (now < nextSweep)
        return;
    nextSweep = now + 1;
    for (auto& [id, match] : matches) {
        // A waiting request has no finder yet, and the finder's `lastSeen` of 0 would look like
        // silence.
        const bool isAlone = match.waiter.lastSeen + Patience < now ||
                             (match.stage > Stage::Waiting && match.finder.lastSeen + Patience < now);
        if (match.stage < Stage::Playing && isAlone)
            End(match, Stage::TimeOut, now);
    }
    FreeTheWaiting(now);
    std::erase_if(matches, [now](const auto& entry) {
        const Match& match = entry.second;
        return match.stage >= Stage::Playing &&
               match.since + (match.stage == Stage::Playing ? LongestMatch : SecondsOfEnd) < now;
    });
    std::erase_if(vows, [now](const auto& entry) { return entry.second.until < now; });
    EndApart(now);
}

void Matches::EndApart(double now) {
    const auto requestOf = [this](const std::string& key) {
        return std::ranges::find_if(matches, [&](const auto& entry) {
            return entry.second.stage == Stage::Waiting && entry.second.waiter.who.key == key;
        });
    };
    std::erase_if(apart, [&](const auto& entry) {
        if (entry.second >= now)
            return false;
        // When both are waiting, one has to search anew to find the other. Their game does when it reads
        // this.
        const auto one = requestOf(entry.first.first), other = requestOf(entry.first.second);
        // The pair is stored both ways round. Ending one request here means that the turned entry
        // no longer finds both waiting, so the other request stays to be found.
        if (one != matches.end() && other != matches.end())
            End(one->second, Stage::Canceled, now);
        return true;
    });
}

Matches::Match* Matches::Find(const std::string& id, const Caller& who, double now) {
    // Sweeps before the lookup, as it may erase matches, and before `lastSeen` is renewed: who was
    // last seen at 100 and asks at 141 may find the match timed out by this very call.
    Sweep(now);
    const auto found = matches.find(id);
    if (found == matches.end())
        return nullptr;
    Match& match = found->second;
    for (Side* side : {&match.waiter, &match.finder})
        if (IsSame(side->who, who)) {
            side->lastSeen = now;
            return &match;
        }
    return nullptr;
}

std::string Matches::PromisedTo(const std::string& name, double now) const {
    const auto found = vows.find(name);
    return found == vows.end() || found->second.until < now ? "" : found->second.other;
}

// A vow goes before MayMeet: two who are promised to each other meet even when they were kept
// apart. The version has to agree regardless.
bool Matches::IsOpen(const Match& match, const Caller& to, double now) const {
    const std::string partner = PromisedTo(match.waiter.who.name, now);
    return match.stage == Stage::Waiting && match.waiter.who.version == to.version &&
           (partner.empty() ? MayMeet(match.waiter.who, to, now) : partner == to.name);
}

#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "server/web/Quota.h"

/// An installation that has proven a name, or one that has named none.
struct Caller {
    std::string name;
    /// A hash of its key.
    std::string key;
    /// Where it comes from.
    std::string address;
    /// Of the game. Only those of the same one can play with each other.
    std::string version;
};

/// Pairs players who look for an opponent, and knows how far each pair has come. Nothing of it is stored.
///
/// Who asks again and again stays; whoever is silent for `Patience` seconds is gone, and the other reads that
/// the match was cancelled. So a crashed game never holds anybody up.
///
/// Nor does a crowd that only pretends to search. An installation has one request, and an address 40, since a
/// school class plays behind one. Two who wait for answers that don't come find each other instead. Whoever
/// has left somebody waiting to the end, or has gone back on a yes, doesn't meet that player again soon, and
/// an address from which many do so to another one meets nobody there for a while. Elsewhere it does: anybody
/// can make it look silent.
class Matches {
public:
    static constexpr double Patience = 40;
    static constexpr int MostOfAddress = 40;

    /// A match goes from one to the next; the last three end it before it has begun.
    enum class Stage { Waiting, Found, Accepted, Created, Playing, Rejected, TimeOut, Canceled };

    struct Side {
        Caller who;
        double lastSeen = 0;
        /// Older games don't, and meet in a room that is named after the match.
        bool asksForRoom = false;
    };
    struct Match {
        /// Others read it, too.
        std::string id;
        /// Only the two learn it.
        std::string room;
        Stage stage = Stage::Waiting;
        /// The first has waited; the second has found that request, and opens the room.
        Side waiter, finder;
        int rating = 0;
        /// When it got to this stage.
        double since = 0;

        /// The name of the room where the two meet.
        const std::string& Room() const { return waiter.asksForRoom && finder.asksForRoom ? room : id; }
    };

    /// Pairs this player with whoever waits with the same version and is nearest in rating; else their
    /// request waits. All that the player was in before, and that has not begun, ends.
    Match Search(const Caller& who, int rating, double now);
    /// For half a minute, or until they have met, these two find each other and nobody else.
    void Promise(const std::string& name, const std::string& other, double now);
    /// Takes up that waiting request. None when it is gone.
    std::optional<Match> Answer(const std::string& id, const Caller& who, double now);
    /// All that wait for anybody but this player, and could play with them.
    std::vector<Match> Waiting(const Caller& but, double now);

    // For its two players only.

    /// Also tells that this player is still there, and perhaps that they want to know the room.
    std::optional<Match> Look(const std::string& id, const Caller& who, double now, bool asksForRoom = false);
    /// False when it isn't this player's turn to say so.
    bool Advance(const std::string& id, const Caller& who, Stage to, double now);
    /// Out of whatever has not begun.
    void Withdraw(const Caller& who, double now);

    static std::string NameOf(Stage stage);
    static std::optional<Stage> StageCalled(const std::string& name);

private:
    struct Vow {
        std::string other;
        double until = 0;
    };
    using Vows = std::map<std::string, Vow>;

    /// Ends what has been left alone.
    void Sweep(double now);
    /// Brings those together who wait for an answer in vain.
    void FreeTheWaiting(double now);
    /// Lets those meet again who were kept apart long enough.
    void EndApart(double now);
    /// Before it has begun. The leaver is none when it ends by itself.
    void End(Match& match, Stage stage, double now, const Caller* leaver = nullptr);
    /// These two for a while, and all behind their addresses once it has happened there too often.
    void KeepApart(const Caller& late, const Caller& other, double now);
    void MakeRoomFor(const Caller& who, double now);
    bool MayMeet(const Caller& one, const Caller& other, double now) const;
    Match* Find(const std::string& id, const Caller& who, double now);
    /// Empty for who may meet anybody.
    std::string PromisedTo(const std::string& name, double now) const;
    bool IsOpen(const Match& match, const Caller& to, double now) const;

    std::map<std::string, Match> matches;
    Vows vows;
    /// Keys of two who don't meet again before then.
    std::map<std::pair<std::string, std::string>, double> apart;
    /// Of one address towards another.
    Quota silences{4, Quota::Hour / 2};
    double nextSweep = 0;
};

#pragma once

#include <map>
#include <mutex>
#include <string>
#include <utility>

#include "server/web/Players.h"
#include "server/web/opponents/Invitations.h"
#include "server/web/opponents/Matches.h"
#include "server/web/opponents/Presence.h"

/// Where players find each other. All of it lives in memory, and a restart forgets it: the games ask again.
/// Whoever holds `turn` may use it, and never waits for the disk meanwhile.
struct MeetingPlace {
    std::mutex turn;
    Presence presence;
    Matches matches;
    Invitations invitations;
    /// How many new games were announced since the last report.
    int announced = 0;

    /// Names with their keys, which the database needs not be asked about again. With when they were last
    /// used.
    std::map<std::pair<std::string, std::string>, double> proven;
    double nextSweep = 0;
};

/// What the endpoints of the meeting place share: they take GET requests, and whoever has proven a name once
/// is answered at once from then on.
class MeetingEndpoint : public Endpoint {
public:
    std::size_t LongestBody(const Question&) const final { return 0; }
    std::optional<Answer> ReplyAtOnce(const Question& question) override;
    Answer Reply(const Question& question) override;

protected:
    MeetingEndpoint(MeetingPlace& place, Players& players, std::string gameId)
        : place(place), players(players), gameId(std::move(gameId)) {}

    /// With the place's turn. The caller has proven the name `u`, and has none where the question has none.
    virtual Answer Reply(const Question& question, const Caller& caller) = 0;

    static Caller CallerOf(const Question& question);
    /// Of somebody who has proven that name, and may have been removed since. Never with the place's turn,
    /// since the disk may take its time.
    Players::Id IdOf(const std::string& name) const;

    MeetingPlace& place;

private:
    Players& players;
    std::string gameId;
};

#pragma once

#include "server/web/opponents/Ladder.h"
#include "server/web/opponents/MeetingPlace.h"

/// Pairs players for a match, follows each pair until they play, and carries invitations.
class MatchmakingEndpoint : public MeetingEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/matchmaking.php";

    /// They meet at the room service beside this one, on that UDP port; without one nobody can search.
    MatchmakingEndpoint(MeetingPlace& place, Ladder& ladder, Players& players, std::string gameId,
                        int roomPort)
        : MeetingEndpoint(place, players, std::move(gameId)), ladder(ladder), roomPort(roomPort) {}

    std::optional<Answer> ReplyAtOnce(const Question& question) override;
    Answer Reply(const Question& question) override;

private:
    Answer Reply(const Question& question, const Caller& caller) override;

    Answer Search(const Question& question, const Caller& caller);
    Answer Look(const Question& question, const Caller& caller);
    Answer Advance(const Question& question, const Caller& caller);
    Answer Withdraw(const Question& question, const Caller& caller);
    Answer AnswerRequest(const Question& question, const Caller& caller);
    Answer ListRequests(const Question& question, const Caller& caller);
    Answer Announce(const Question& question, const Caller& caller);
    Answer Invite(const Question& question, const Caller& caller);
    Answer ListInvitations(const Question& question, const Caller& caller);
    Answer AnswerInvitation(const Question& question, const Caller& caller);
    Answer ListAnswers(const Question& question, const Caller& caller);

    Ladder& ladder;
    int roomPort;
};

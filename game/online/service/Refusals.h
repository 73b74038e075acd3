#pragma once

#include <set>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/time/Routine.h"

struct ServiceProblem;

/// Tells the player, once, that the web service has refused what they believe done, and what to do about it:
/// in the hangar, where no fight is interrupted. A service that doesn't answer has refused nothing, so nobody
/// reads of it here.
///
///     if (const auto problem = FindObjection(call.Reply()))
///         Refusals::instance->Note(Refusals::Score, *problem);
class Refusals : public Component {
public:
    static void Describe(ClassOf<Refusals>&) {}

    static inline Instance<Refusals> instance;

    /// What was refused, as the key of the text that says so.
    static constexpr const char *Match = "MatchWasRefused", *Score = "ScoreWasRefused",
                                *Rating = "RatingWasRefused", *Backup = "BackupWasRefused";

    /// A player is in the hangar, and has nothing else to read first.
    static bool CanBeRead();
    /// The same is told again only after the next start. What the player's name is to blame for is left to
    /// `NameClaim`.
    void Note(const char* what, const ServiceProblem& problem);
    void Tell(const std::string& text);

private:
    void OnCreated() override;
    Routine TellPlayer();

    std::set<std::string> told;
    /// What is told next, in one message.
    std::string waiting;
    RoutineHandle telling;
};

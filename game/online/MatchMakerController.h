#pragma once

#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// A match between two players who have looked for an opponent.
struct wsRequestNewMatch {
    std::string MatchId;
    /// The nick of the one who has waited.
    std::string Player1;
};

/// Holds how far the search for an opponent has come.
class MatchMakerController : public Component {
public:
    static void Describe(ClassOf<MatchMakerController>&) {}

    static inline Instance<MatchMakerController> instance;

    enum class State { RequestingMatch = 0, WaitingForPlayerConfirmation = 3 };

    State currentState = State::RequestingMatch;
    std::optional<wsRequestNewMatch> info;

private:
    void OnCreated() override { instance = *this; }
};

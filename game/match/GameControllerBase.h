#pragma once

#include "engine/PerGame.h"
#include "game/match/MatchRoster.h"

/// The hub of a match. Every level has one; the component of its mode sits on the same object.
class GameControllerBase : public MatchRoster {
public:
    static void Describe(ClassOf<GameControllerBase>& it) { it.Inherits<MatchRoster>(); }

    /// None outside of levels.
    static inline Instance<GameControllerBase> instance;
    /// The stage at which a staged match goes on when its level is loaded again.
    static inline PerGame<int> checkpoint{0};

private:
    void OnCreated() override { instance = *this; }
};

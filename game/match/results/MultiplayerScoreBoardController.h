#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

/// The board at the end of every match, on each peer for its own player: it pays the rewards, shows the
/// result, and offers the ways on.
class MultiplayerScoreBoardController : public Component {
public:
    static void Describe(ClassOf<MultiplayerScoreBoardController>& it);

    /// None outside of levels.
    static inline Instance<MultiplayerScoreBoardController> instance;

    /// Only the first call counts. Where players fight each other, the hub's `WinnerTeam` has to be set.
    void ShowScoreBoard(bool hasWon);
    bool IsScoreBoardOpened() const;

private:
    void OnCreated() override { instance = *this; }
};

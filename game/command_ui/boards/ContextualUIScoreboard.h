#pragma once

#include "game/command_ui/boards/RowCopies.h"

class PlayerScoreController;

/// The page of the hand menu that shows the scores as they stood when it was opened.
class ContextualUIScoreboard : public Component {
public:
    static void Describe(ClassOf<ContextualUIScoreboard>& it);

    /// A hidden card, which is copied for each player.
    Ref<PlayerScoreController> playerScorePrefab;
    /// Shown instead where players fight each other.
    Ref<SceneObject> teamsScoreboard;
    /// Puts the signs on the cards into words, as long as there is room for it.
    Ref<SceneObject> legend;

private:
    void OnEnabled() override;

    RowCopies<PlayerScoreController> instantiatedScoreBoards;
};

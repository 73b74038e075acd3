#pragma once

#include "engine/objects/SceneObject.h"
#include "game/command_ui/boards/PlayerRowData.h"

class Button;
class MuteButton;
class Text;

/// The card of a player or a bot, before and during a match. A template may leave out all but the name.
class PlayerScoreController : public Component {
public:
    static void Describe(ClassOf<PlayerScoreController>& it);

    /// With the sign of the rank, in the player's colour.
    Ref<Text> nickName;
    Ref<Text> scoreCount, combatScoreTxt, armyScoreTxt, mineralsCount, techScoreTxt;
    Ref<SceneObject> joiningPanel;
    /// The board shows it, and says what it does.
    Ref<Button> changeTeamBtn;
    Ref<MuteButton> mutePlayerToggle;

    /// Whose card it is.
    PlayerRowData player;

    void SetPlayerParams(const PlayerRowData& row);
};

#pragma once

#include "engine/panels/Button.h"

/// Makes a room the lobby, where players stand together before a match and after it.
class GameControllerLobby : public Component {
public:
    static void Describe(ClassOf<GameControllerLobby>& it);

    Ref<Button> coopBtn, pvpBtn;

    /// Takes back what a match, or a start that came to nothing, has left in the room and the settings.
    void InitLobby();
    /// Lights the button of the kind of mode that is chosen.
    void SetUpButtonsState();
    void BackToMainMenu();

private:
    void OnFirstFrame() override;
};

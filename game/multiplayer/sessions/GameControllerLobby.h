#pragma once

#include "engine/objects/Component.h"

/// Makes a room the lobby, where players stand together before a match and after it.
class GameControllerLobby : public Component {
public:
    static void Describe(ClassOf<GameControllerLobby>& it);

    /// Takes back what a match, or a start that came to nothing, has left in the room and the settings.
    void InitLobby();
    void BackToMainMenu();

private:
    void OnFirstFrame() override;
};

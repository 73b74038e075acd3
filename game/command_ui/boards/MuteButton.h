#pragma once

#include "engine/objects/SceneObject.h"

class PlayerVoiceManager;
struct PlayerRowData;

/// On a button with an icon: silences one player for this one, and lets them be heard again.
class MuteButton : public Component {
public:
    static void Describe(ClassOf<MuteButton>&) {}

    /// It hides for bots, and for the player at this game.
    void SetPlayer(const PlayerRowData& row);

private:
    void OnCreated() override;
    void Flip();
    void ShowState() const;
    /// None while that player has no body here.
    Ref<PlayerVoiceManager> Voice() const;

    int playerID = -1;
};

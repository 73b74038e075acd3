#pragma once

#include <vector>

#include "engine/panels/Text.h"

/// Tells who is in the lobby, in their colours, and what kind of room it is.
class LobbyRoster : public Component {
public:
    static void Describe(ClassOf<LobbyRoster>& it);

    Ref<Text> kindOfRoom;
    Ref<Text> count;
    /// Hidden, in a `Grid`; it is copied for each player. Its two texts are a sign and the nick.
    Ref<SceneObject> row;

private:
    void OnFirstFrame() override;

    void Show();

    std::vector<Ref<SceneObject>> rows;
};

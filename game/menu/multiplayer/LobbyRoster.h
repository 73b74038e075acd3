#pragma once

#include "engine/panels/List.h"

/// Tells who is in the lobby, in their colours, and what kind of room it is.
class LobbyRoster : public Component {
public:
    static void Describe(ClassOf<LobbyRoster>& it);

    Ref<Text> kindOfRoom;
    Ref<Text> count;
    /// In a `Grid`. The two texts of a row are a sign and the nick.
    Ref<List> names;

private:
    void OnFirstFrame() override;

    void Show();
};

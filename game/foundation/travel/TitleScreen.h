#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class Bar;

/// The first screen of a run: the game's name, before a picture in a window and in the dark in a headset. It
/// is part of the loading screen on the way to the main menu, and shows how much of that is loaded. Where
/// somebody plays, it then stays until a key is pressed.
class TitleScreen : public Component {
public:
    static void Describe(ClassOf<TitleScreen>& it);

    static inline PerGame<bool> awaitsKey;

    // ---- Set by the template

    Ref<SceneObject> window, headset;
    /// Parts of both: how much is loaded, and what to press then.
    std::vector<Ref<Bar>> bars;
    std::vector<Ref<SceneObject>> prompts;

    /// All is there, and the player wants to see it.
    bool IsOver() const { return isOver; }

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void Show(int tenths, bool isReady);

    /// What the picture of the main menu lacked at first.
    int most = 1;
    int shown = 0;
    bool isOver = false;
};

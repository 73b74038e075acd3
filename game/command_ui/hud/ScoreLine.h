#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// The own side's score and the rivals', in a versus match whose mode has no line of its own, and the lives
/// that both have left, where these end.
class ScoreLine : public Component {
public:
    static void Describe(ClassOf<ScoreLine>& it);

    /// What is shown and hidden.
    Ref<SceneObject> content;
    Ref<Text> own, rivals, ownLives, rivalsLives;

    /// Those of each side, so that nothing else has to.
    static bool TellsLives();

private:
    void OnLateFrame() override;
    static void ShowLives(Text& text, int side);

    float untilNext = 0;
};

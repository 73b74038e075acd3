#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// The own side's score and the rivals', in a versus match whose mode has no line of its own. Where a gate
/// decides, it is how much of each side's still stands.
class ScoreLine : public Component {
public:
    static void Describe(ClassOf<ScoreLine>& it);

    /// What is shown and hidden.
    Ref<SceneObject> content;
    Ref<Text> own, rivals;

private:
    void OnLateFrame() override;
    void ShowScores() const;
    void ShowGates() const;

    float untilNext = 0;
};

#pragma once

#include "engine/objects/Component.h"

/// Takes the words of the text beside it away, and leaves its icon, once the player has learned what they
/// say.
class LessonWords : public Component {
public:
    static void Describe(ClassOf<LessonWords>& it);

    /// One of the `OnBoardingManager`.
    int lesson = 0;

private:
    void OnFrame() override;
};

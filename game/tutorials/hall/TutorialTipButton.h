#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/video/VideoPlayer.h"

/// A short clip of something that the player will meet later. It has a tick once they have done it.
class TutorialTipButton : public Component {
public:
    static void Describe(ClassOf<TutorialTipButton>& it);

    /// One of the `OnBoardingManager`; 0 is none.
    int achievementId = 0;
    VideoClip videoClipRef;
    /// The key of what is said below it.
    std::string subtitlesText;
    Ref<SceneObject> tutorialCheck;

private:
    void OnEnabled() override;
};

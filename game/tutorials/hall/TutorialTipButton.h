#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/video/VideoPlayer.h"
#include "game/player/Controls.h"

/// On the index of the training hall: offers a clip of what a lesson in later matches is about, and shows
/// whether the player has done it there.
class TutorialTipButton : public Component {
public:
    static void Describe(ClassOf<TutorialTipButton>& it);

    // ---- Set by the template

    /// One of the `OnBoardingManager`; without one it is hidden.
    int achievementId = 0;
    VideoClip videoClipRef;
    /// The key of what stands below the clip.
    std::string subtittlesText;
    /// What that takes, where it isn't told in the match itself.
    Controls::Deed deed = Controls::Deed::None;
    Ref<SceneObject> tutorialCheck;

    bool IsDone() const;

private:
    void OnFirstFrame() override;
};

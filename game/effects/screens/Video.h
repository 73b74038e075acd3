#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/video/VideoPlayer.h"

/// Makes the mesh on its object a screen.
class Video : public Component {
public:
    static void Describe(ClassOf<Video>& it);

    /// It loops as soon as it has a clip, which an `AddressablesVideoLoader` gives it. Others wait for
    /// `Operate`.
    bool addressableVideo = false;
    VideoClip videoClip;
    /// Shown when the clip can't be played; may be none.
    Ref<SceneObject> notice;

    /// Begins anew with `videoClip`.
    void SetVideo();
    /// Plays, or pauses.
    void Operate();
    /// Added to its object when it is first needed.
    VideoPlayer& Player();

private:
    void OnFirstFrame() override;
    void ShowNotice(bool shown) const;

    Ref<VideoPlayer> player;
};

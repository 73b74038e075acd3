#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/video/VideoPlayer.h"

class Text;

/// Gives the `Video` on its object one clip after the other, each with its subtitles. Outside of the tutorial
/// it closes the panel above it after half a minute.
class AddressablesVideoLoader : public Component {
public:
    static void Describe(ClassOf<AddressablesVideoLoader>& it);

    /// To be set before it is first switched on. The second is the key of a text, and may be empty.
    VideoClip videoClipRef;
    std::string subtitlesText;
    Ref<Text> subtitlesField;
    /// Shown until the first picture is there.
    Ref<SceneObject> loadingGO;

    void ChangeVideo(const std::string& subtitles, const VideoClip& videoClip);
    void PlayVideo();
    /// It also lets go of the clip.
    void StopVideo();
    void Close();

private:
    void OnFirstFrame() override;
    void HideLoading() { loadingGO->SetActive(false); }
};

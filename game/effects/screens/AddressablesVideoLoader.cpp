/*
 * Passes a clip and its subtitles on to the Video on the same object, and covers the wait with a
 * loading sign. PlayVideo does the work for the first frame and for ChangeVideo alike; the
 * player's events hide the sign again.
 */
#include "game/effects/screens/AddressablesVideoLoader.h"

#include "engine/panels/Text.h"
#include "engine/video/VideoPlayer.h"
#include "game/effects/screens/Video.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/tutorials/hall/GameControllerTutorial.h"

void AddressablesVideoLoader::Describe(ClassOf<AddressablesVideoLoader>& it) {
    it.Field("videoClipRef", &AddressablesVideoLoader::videoClipRef);
    it.Field("subtitlesText", &AddressablesVideoLoader::subtitlesText);
    it.Field("subtitlesField", &AddressablesVideoLoader::subtitlesField);
    it.Field("loadingGO", &AddressablesVideoLoader::loadingGO);
    it.Method("PlayVideo", &AddressablesVideoLoader::PlayVideo);
    it.Method("StopVideo", &AddressablesVideoLoader::StopVideo);
    it.Method("Close", &AddressablesVideoLoader::Close);
}

void AddressablesVideoLoader::OnFirstFrame() {
    constexpr float ShownSeconds = 30;
    VideoPlayer& player = object.Get<Video>()->Player();
    // A failure hides the sign as well, or it would stay in front of a clip that never begins.
    player.Began.Add(*this, &AddressablesVideoLoader::HideLoading);
    player.Failed.Add(*this, &AddressablesVideoLoader::HideLoading);
    PlayVideo();
    if (!GameControllerTutorial::instance)
        Delay(ShownSeconds, &AddressablesVideoLoader::Close);
}

void AddressablesVideoLoader::ChangeVideo(const std::string& subtitles, const VideoClip& videoClip) {
    subtitlesText = subtitles;
    videoClipRef = videoClip;
    PlayVideo();
}

void AddressablesVideoLoader::PlayVideo() {
    // An empty key leaves the field as it is, with the subtitles of the clip before.
    if (!subtitlesText.empty())
        subtitlesField->SetText(LocalizationManager::GetText(subtitlesText));
    // Without a clip SetVideo starts nothing, so no event would come to hide the sign.
    loadingGO->SetActive(!videoClipRef.IsNone());
    Video& video = *object.Get<Video>();
    // The clip has to be there before SetVideo, which copies it to the player.
    video.videoClip = videoClipRef;
    video.SetVideo();
}

void AddressablesVideoLoader::StopVideo() {
    object.Get<Video>()->Player().Stop();
}

void AddressablesVideoLoader::Close() {
    StopVideo();
    object.Parent()->SetActive(false);
}

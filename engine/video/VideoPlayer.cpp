/*
 * Plays a clip by asking a ClipDecoder in each frame for the picture that is due and putting it on
 * the object's mesh. A decoder exists from Play until Stop, the end or a failure; a pause keeps
 * it, so that Play goes on from the same second.
 */
#include "engine/video/VideoPlayer.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/log/Log.h"
#include "engine/scenery/Drawn.h"
#include "engine/time/Clock.h"
#include "engine/video/ClipDecoder.h"

void VideoPlayer::Describe(ClassOf<VideoPlayer>& it) {
    it.Field("clip", &VideoPlayer::clip);
    it.Field("loops", &VideoPlayer::loops);
    it.Event("Began", &VideoPlayer::Began);
    it.Event("Failed", &VideoPlayer::Failed);
    it.Method("Play", &VideoPlayer::Play);
    it.Method("Pause", &VideoPlayer::Pause);
    it.Method("Stop", &VideoPlayer::Stop);
}

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::Play() {
    isPaused = false;
    if (!decoder)
        decoder = std::make_unique<ClipDecoder>(Game::Current()->content.PathOf(clip.File()), loops);
}

void VideoPlayer::Stop() {
    decoder = nullptr;
    seconds = 0;
    texture = nullptr;
    // Also before the first picture: a bare screen is white, and nothing could be read on it.
    if (const Ref<Drawn> screen = object.Get<Drawn>())
        screen->SetTexture("colourMap", std::make_shared<LiveTexture>(Image(1, 1)));
}

void VideoPlayer::OnFrame() {
    if (!IsPlaying())
        return;
    if (decoder->IsOver()) {
        // The decoder is gone before Failed is raised, so a listener finds the player stopped and
        // can call Play again.
        const std::string failure = std::exchange(decoder, nullptr)->Failure();
        seconds = 0;
        if (failure.empty())
            return;
        LogWarning(clip.File() + " can't be played: " + failure + ".");
        return Failed.Raise();
    }
    // The time stands still while no picture is ready, so a slow decoder delays the clip instead
    // of skipping parts of it.
    if (!decoder->NextTime())
        return;
    std::optional<Image> picture = decoder->Take(seconds);
    // The limit keeps one very long frame from jumping far ahead.
    seconds += std::min(Game::Current()->clock.RealFrameTime(), Clock::LongestFrame);
    if (picture)
        Show(std::move(*picture));
}

void VideoPlayer::Show(Image picture) {
    // Pictures of the same size go into the texture that the mesh already wears; only a new
    // texture has to be set.
    if (texture && texture->Width() == picture.Width() && texture->Height() == picture.Height()) {
        texture->Edit() = std::move(picture);
        return;
    }
    texture = std::make_shared<LiveTexture>(std::move(picture));
    object.Get<Drawn>()->SetTexture("colourMap", texture);
    Began.Raise();
}

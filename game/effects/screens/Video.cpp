/*
 * Drives a VideoPlayer that Player adds on the first call and keeps. SetVideo, Operate and the
 * first frame all go through Player before they touch the field.
 */
#include "game/effects/screens/Video.h"

void Video::Describe(ClassOf<Video>& it) {
    it.Field("addressableVideo", &Video::addressableVideo);
    it.Field("videoClip", &Video::videoClip);
    it.Field("notice", &Video::notice);
    it.Method("SetVideo", &Video::SetVideo);
    it.Method("Operate", &Video::Operate);
}

void Video::OnFirstFrame() {
    // Another component may have started the clip by now, and SetVideo would begin it again.
    if (!Player().IsPlaying())
        SetVideo();
}

VideoPlayer& Video::Player() {
    if (!player) {
        player = object.Add<VideoPlayer>();
        player->Failed.Add(*this, [this] { ShowNotice(true); });
    }
    return *player;
}

void Video::SetVideo() {
    ShowNotice(false);
    // Player() fills `player`, which the next lines use directly.
    Player().Stop();
    player->clip = videoClip;
    player->loops = addressableVideo;
    if (addressableVideo && !videoClip.IsNone())
        player->Play();
}

void Video::Operate() {
    Player().IsPlaying() ? player->Pause() : player->Play();
}

void Video::ShowNotice(bool shown) const {
    if (notice)
        notice->SetActive(shown);
}

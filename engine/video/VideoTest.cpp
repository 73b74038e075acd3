/*
 * Encodes a small grey clip in memory and plays it through the decoder alone and through a
 * VideoPlayer in a test game. Each picture carries its number as a brightness, which NumberOf
 * reads back, so the tests can tell which one they got. Damaged, wrong and missing files must end
 * with a failure instead of hanging.
 */
#include <gtest/gtest.h>
#include <theora/theoraenc.h>

#include <thread>

#include "engine/maths/Random.h"
#include "engine/objects/Create.h"
#include "engine/scenery/LiveTexture.h"
#include "engine/scenery/Shape.h"
#include "engine/testing/TestGame.h"
#include "engine/video/ClipDecoder.h"
#include "engine/video/VideoPlayer.h"

namespace {

constexpr int FramesOfClip = 5, Side = 32;

/// Ten pictures a second. The upper half of each is lighter than the last by a fifth; the lower one is black.
std::string GreyClip() {
    th_info info;
    th_info_init(&info);
    info.frame_width = info.frame_height = info.pic_width = info.pic_height = Side;
    info.fps_numerator = 10;
    info.fps_denominator = 1;
    info.quality = 63;
    th_enc_ctx* encoder = th_encode_alloc(&info);
    th_comment comment;
    th_comment_init(&comment);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    std::string file;
    ogg_packet packet;
    const auto write = [&] {
        ogg_stream_packetin(&stream, &packet);
        // Flushing puts each packet on pages of its own at once, so nothing is left in the stream
        // at the end.
        for (ogg_page page; ogg_stream_flush(&stream, &page);)
            file.append((char*)page.header, page.header_len).append((char*)page.body, page.body_len);
    };
    while (th_encode_flushheader(encoder, &comment, &packet) > 0)
        write();
    for (int frame = 0; frame < FramesOfClip; ++frame) {
        // A light of 16 is black and a colour of 128 is none. The colour planes have half the
        // width and height, hence a quarter of the size.
        std::vector<unsigned char> lights(Side * Side, 16), greys(Side * Side / 4, 128);
        std::fill_n(lights.begin(), Side * Side / 2, 16 + 219 * frame / FramesOfClip);
        const th_img_plane grey{Side / 2, Side / 2, Side / 2, greys.data()};
        th_ycbcr_buffer planes{{Side, Side, Side, lights.data()}, grey, grey};
        th_encode_ycbcr_in(encoder, planes);
        while (th_encode_packetout(encoder, frame == FramesOfClip - 1, &packet) > 0)
            write();
    }
    ogg_stream_clear(&stream);
    th_encode_free(encoder);
    return file;
}

// Brightness grows by about 51 a picture, and adding 25 rounds to the nearest: number 1 has the
// light 59, decodes to 50 and gives 75 / 51 = 1. Rows count from the bottom, so Side - 5 lies in
// the light half.
int NumberOf(const Image& picture) {
    return (picture.At(5, Side - 5).g + 25) / 51;
}

void WaitFor(const ClipDecoder& decoder) {
    while (!decoder.NextTime() && !decoder.IsOver())
        std::this_thread::yield();
}

TEST(ClipDecoder, PicturesComeInOrderAtTheirTimesAndLoop) {
    const TemporaryFolder folder;
    std::ofstream(folder.Path() + "/grey.ogv") << GreyClip();
    ClipDecoder decoder(folder.Path() + "/grey.ogv", true);
    // Twelve pictures pass the end of the clip twice: the sixth is due at 0.5 seconds and shows
    // number 0 again.
    for (int frame = 0; frame < 12; ++frame) {
        WaitFor(decoder);
        EXPECT_FALSE(decoder.Take(frame * 0.1 - 0.01)) << frame;
        const std::optional<Image> picture = decoder.Take(frame * 0.1 + 0.01);
        ASSERT_TRUE(picture) << frame << decoder.Failure();
        EXPECT_EQ(NumberOf(*picture), frame % FramesOfClip);
        EXPECT_LT(picture->At(5, 5).g, 10);
    }
}

TEST(ClipDecoder, DamagedFilesEnd) {
    const TemporaryFolder folder;
    const std::string whole = GreyClip(), path = folder.Path() + "/damaged.ogv";
    Random random(3);
    for (int round = 0; round < 60; ++round) {
        // Even rounds cut the file short, from nothing up to 58 sixtieths; odd ones keep its
        // length and change one byte.
        std::string file = whole.substr(0, round % 2 ? whole.size() : whole.size() * round / 60);
        if (round % 2)
            file[random.Int(0, int(file.size()))] ^= 0x55;
        std::ofstream(path) << file;
        ClipDecoder decoder(path, false);
        bool hasShown = false;
        for (WaitFor(decoder); !decoder.IsOver(); WaitFor(decoder))
            hasShown |= decoder.Take(100).has_value();
        // Either some picture came or there is a reason why none did, never both or neither.
        EXPECT_NE(hasShown, !decoder.Failure().empty()) << round;
    }
}

TEST(VideoPlayer, ShowsItsClipOnItsMeshOrSaysThatItCannot) {
    TestGame game;
    game.Write("clips/grey.ogv", GreyClip());
    game.Write("clips/noise.ogv", "no clip at all");
    for (const std::string name : {"grey", "noise", "missing"}) {
        Ref<VideoPlayer> player;
        bool hasFailed = false;
        game.Do([&] {
            const Ref<SceneObject> screen = CreateEmpty("Screen");
            screen->Add<Shape>();
            player = screen->Add<VideoPlayer>();
            player->clip = {name};
            player->Failed.Listen([&] { hasFailed = true; });
            player->Play();
        });
        // The end and a failure both drop the decoder, so this loop finishes for each of the
        // names.
        while (player->IsPlaying())
            game.Step();
        EXPECT_EQ(hasFailed, name != "grey");
        game.Do([&] {
            const std::shared_ptr<LiveTexture> shown = player->object.Get<Shape>()->Wears().colourMap.live;
            // The last picture stays on the mesh after the end. Without any picture no live
            // texture was set, which counts as -1.
            EXPECT_EQ(shown ? NumberOf(shown->Read()) : -1, name == "grey" ? FramesOfClip - 1 : -1);
        });
    }
}

}  // namespace

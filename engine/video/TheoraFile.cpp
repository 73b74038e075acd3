/*
 * Reads an Ogg file in bites, picks out its first Theora stream and turns each decoded frame into
 * an RGB image. Data goes from the file through pages and packets to the decoder, all of it held
 * in State. The constructor must take in the header packets first; after that each call of Next
 * reads on to the following picture.
 */
#include "engine/video/TheoraFile.h"

#include <theora/theoradec.h>

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace {

// Adding 128 rounds to the nearest: a light of 235 gives 298 * 219 = 65262, and (65262 + 128) >> 8
// is 255.
std::uint8_t ChannelOf(int in256ths) {
    return std::uint8_t(std::clamp((in256ths + 128) >> 8, 0, 255));
}

Image ImageOf(const th_info& info, const th_ycbcr_buffer planes) {
    // Colour planes may have half the size: 4:2:0 halves both directions, 4:2:2 only the width and
    // 4:4:4 neither.
    const int halvesX = info.pixel_fmt == TH_PF_444 ? 0 : 1, halvesY = info.pixel_fmt == TH_PF_420 ? 1 : 0;
    Image image(int(info.pic_width), int(info.pic_height));
    for (int y = 0; y < image.Height(); ++y) {
        const auto line = [&](int plane, int halves) {
            return planes[plane].data +
                   std::ptrdiff_t((y + int(info.pic_y)) >> halves) * planes[plane].stride;
        };
        const unsigned char *lights = line(0, 0), *blues = line(1, halvesY), *reds = line(2, halvesY);
        // The planes begin with the top line, the image with the bottom one.
        Pixel* row = &image.At(0, image.Height() - 1 - y);
        for (int x = 0; x < image.Width(); ++x) {
            const int at = x + int(info.pic_x);
            const int light = 298 * (lights[at] - 16), blue = blues[at >> halvesX] - 128,
                      red = reds[at >> halvesX] - 128;
            row[x] = {ChannelOf(light + 409 * red), ChannelOf(light - 100 * blue - 208 * red),
                      ChannelOf(light + 516 * blue)};
        }
    }
    return image;
}

}  // namespace

struct TheoraFile::State {
    explicit State(const std::string& path) : file(path, std::ios::binary) {
        ogg_sync_init(&pages);
        th_info_init(&info);
        th_comment_init(&comment);
    }
    // Also runs when the constructor of TheoraFile throws, as the state is complete by then; the
    // decoder may still be null.
    ~State() {
        th_decode_free(decoder);
        th_setup_free(setup);
        th_comment_clear(&comment);
        th_info_clear(&info);
        if (stream)
            ogg_stream_clear(&*stream);
        ogg_sync_clear(&pages);
    }

    bool ReadPage(ogg_page& page) {
        constexpr int Bite = 16384;
        while (ogg_sync_pageout(&pages, &page) != 1) {
            // The last bite is usually short and still counts; only a read that brings nothing is
            // the end.
            if (file.read(ogg_sync_buffer(&pages, Bite), Bite).gcount() == 0)
                return false;
            ogg_sync_wrote(&pages, file.gcount());
        }
        return true;
    }

    /// Into `packet`. Pages of other streams are refused by ours.
    bool ReadPacket() {
        constexpr std::string_view Mark = "\x80theora";
        ogg_page page;
        // Until a page begins with the mark there is no stream, and pages are dropped. The first
        // that does gives the stream its serial number.
        while (!stream || ogg_stream_packetout(&*stream, &packet) != 1) {
            if (!ReadPage(page))
                return false;
            if (!stream &&
                std::string_view(reinterpret_cast<char*>(page.body), page.body_len).starts_with(Mark))
                ogg_stream_init(&stream.emplace(), ogg_page_serialno(&page));
            if (stream)
                ogg_stream_pagein(&*stream, &page);
        }
        return true;
    }

    std::ifstream file;
    ogg_sync_state pages;
    std::optional<ogg_stream_state> stream;
    ogg_packet packet{};
    th_info info;
    th_comment comment;
    th_setup_info* setup = nullptr;
    th_dec_ctx* decoder = nullptr;
};

TheoraFile::TheoraFile(const std::string& path) : state(std::make_unique<State>(path)) {
    constexpr int Headers = 3;
    constexpr unsigned LongestSide = 4096;
    if (!state->file)
        throw std::runtime_error("it is missing");
    for (int header = 0; header < Headers; ++header)
        if (!state->ReadPacket() ||
            th_decode_headerin(&state->info, &state->comment, &state->setup, &state->packet) <= 0)
            throw std::runtime_error("it is damaged, or no Ogg Theora clip");
    const th_info& info = state->info;
    // The sizes come from the file, so they are checked before the decoder allocates memory by
    // them.
    if (std::max(info.frame_width, info.frame_height) > LongestSide || info.pic_width == 0 ||
        info.pic_height == 0)
        throw std::runtime_error("its pictures are empty or too large");
    state->decoder = th_decode_alloc(&info, state->setup);
    if (!state->decoder)
        throw std::runtime_error("it is damaged");
}

TheoraFile::~TheoraFile() = default;

// Ten pictures a second give 0.1. The lower limit keeps the time of a clip moving on with each
// picture.
double TheoraFile::FrameSeconds() const {
    return std::clamp(double(state->info.fps_denominator) / state->info.fps_numerator, 0.004, 10.0);
}

std::optional<Image> TheoraFile::Next() {
    while (state->ReadPacket()) {
        th_ycbcr_buffer planes;
        // A packet that repeats the last frame also counts as success and gives its picture again,
        // which keeps the timing.
        if (th_decode_packetin(state->decoder, &state->packet, nullptr) >= 0 &&
            th_decode_ycbcr_out(state->decoder, planes) == 0)
            return ImageOf(state->info, planes);
    }
    return std::nullopt;
}

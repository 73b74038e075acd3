/*
 * Decodes Ogg Vorbis files piece by piece into 16-bit samples. Read serves short sounds from
 * `kept`, which grows as far as anyone has read, and long ones straight from the decoder. Both
 * rely on `next` matching the decoder's place, so whatever moves the decoder must update it.
 */
#include "engine/sound/SoundFile.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <stdexcept>

struct SoundFile::Decoder {
    OggVorbis_File file{};

    explicit Decoder(const std::string& path) {
        if (ov_fopen(path.c_str(), &file) != 0)
            throw std::runtime_error("Can't read the sound " + path);
    }
    ~Decoder() { ov_clear(&file); }
};

SoundFile::SoundFile(const std::string& path) : decoder(std::make_unique<Decoder>(path)) {
    const vorbis_info* info = ov_info(&decoder->file, -1);
    length = ov_pcm_total(&decoder->file, -1);
    // A chain of streams could change its rate or channels midway, while both are read just once
    // here.
    if (ov_streams(&decoder->file) != 1 || info->channels > 2 || length <= 0)
        throw std::runtime_error("The sound " + path + " is neither mono nor stereo, or empty");
    rate = static_cast<int>(info->rate);
    channels = info->channels;
}

SoundFile::~SoundFile() = default;

std::vector<std::int16_t> SoundFile::Read(std::int64_t first, std::int64_t count) {
    std::vector<std::int16_t> samples(static_cast<std::size_t>(count * channels));
    // Of 300 moments from 900 on in a sound of 1000, 100 are decoded and the other 200 stay 0.
    count = std::min(count, length - first);
    if (first < 0 || count <= 0)
        return samples;
    const std::int64_t end = first + count;
    if (IsShort()) {
        if (end > next) {
            kept.resize(static_cast<std::size_t>(end * channels));
            Decode(std::span(kept).subspan(static_cast<std::size_t>(next * channels)));
            next = end;
        }
        std::copy_n(kept.begin() + first * channels, count * channels, samples.begin());
        return samples;
    }
    // Reading on from the last end needs no seek.
    if (first != next)
        ov_pcm_seek(&decoder->file, first);
    Decode(std::span(samples).first(static_cast<std::size_t>(count * channels)));
    next = end;
    return samples;
}

void SoundFile::Decode(std::span<std::int16_t> samples) {
    // The library may give less than asked for, so it is asked until the span is full.
    while (!samples.empty()) {
        const int size = static_cast<int>(std::min<std::size_t>(samples.size_bytes(), 1 << 16));
        int stream = 0;
        const long read =
            ov_read(&decoder->file, reinterpret_cast<char*>(samples.data()), size, 0, 2, 1, &stream);
        // Data is missing here, but more may follow. At the end or another error, the rest keeps
        // its zeros.
        if (read == OV_HOLE)
            continue;
        if (read <= 0)
            return;
        samples = samples.subspan(static_cast<std::size_t>(read) / sizeof(std::int16_t));
    }
}

#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

/// A sound file, which is decoded as far as it is read. Places in it count the moments at which the sound was
/// sampled; a stereo sound has two samples for each, left and right.
class SoundFile {
public:
    /// Throws, naming the file, when it can't be read.
    explicit SoundFile(const std::string& path);
    ~SoundFile();

    /// Moments in a second.
    int Rate() const { return rate; }
    int Channels() const { return channels; }
    std::int64_t Length() const { return length; }
    float Seconds() const { return static_cast<float>(length) / static_cast<float>(rate); }
    /// Short ones are kept once they are decoded, and can then be read anywhere for next to nothing.
    bool IsShort() const { return Seconds() < 3; }

    /// Silent where the sound is damaged or over.
    std::vector<std::int16_t> Read(std::int64_t first, std::int64_t count);

private:
    void Decode(std::span<std::int16_t> samples);

    struct Decoder;
    std::unique_ptr<Decoder> decoder;
    int rate = 0;
    int channels = 0;
    std::int64_t length = 0;
    /// Where the decoder is.
    std::int64_t next = 0;
    /// Of a short sound, all up to there.
    std::vector<std::int16_t> kept;
};

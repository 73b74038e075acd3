/*
 * Streams float samples into a RIFF/WAVE file whose length is known only at the end. The head is
 * therefore written twice, first with a placeholder and in the destructor with the bytes counted
 * by Write.
 */
#include "engine/sound/WaveFile.h"

#include <cstdint>
#include <limits>
#include <stdexcept>

WaveFile::WaveFile(const std::string& path, int rate) : file(path, std::ios::binary), rate(rate) {
    // Until it is known, players read such a length as "to the end".
    WriteHead(std::numeric_limits<std::uint32_t>::max());
    // Flushed at once, so that a failure shows here and not at some later Write.
    if (!file.flush())
        throw std::runtime_error("The sound " + path + " can't be written. Is its folder there?");
}

WaveFile::~WaveFile() {
    // The head has the same 44 bytes each time, so no sample is overwritten.
    file.seekp(0);
    WriteHead(written);
}

bool WaveFile::Write(std::span<const float> samples) {
    file.write(reinterpret_cast<const char*>(samples.data()),
               static_cast<std::streamsize>(samples.size_bytes()));
    written += static_cast<std::uint32_t>(samples.size_bytes());
    return file.good();
}

void WaveFile::WriteHead(std::uint32_t size) {
    constexpr std::uint16_t Floats = 3, Channels = 2, BytesOfBoth = Channels * sizeof(float);
    constexpr std::uint32_t FormatSize = 16, HeadSize = 36;
    const auto write = [&](auto number) {
        file.write(reinterpret_cast<const char*>(&number), sizeof(number));
    };
    const auto frequency = static_cast<std::uint32_t>(rate);
    file << "RIFF";
    // The placeholder plus 36 would wrap around to 35, so it is written as it is.
    write(size < size + HeadSize ? size + HeadSize : size);
    file << "WAVEfmt ";
    write(FormatSize);
    write(Floats);
    write(Channels);
    write(frequency);
    write(frequency * BytesOfBoth);
    write(BytesOfBoth);
    write(std::uint16_t{8 * sizeof(float)});
    file << "data";
    write(size);
}

#pragma once

#include <fstream>
#include <span>
#include <string>

/// A sound file in two channels, left and right in turn, that is written as it comes. Samples beyond -1 and 1
/// are kept as they are.
class WaveFile {
public:
    /// Throws, naming the file, when it can't be written.
    WaveFile(const std::string& path, int rate);
    ~WaveFile();

    /// False when it can't be written any more.
    bool Write(std::span<const float> samples);

private:
    void WriteHead(std::uint32_t size);

    std::ofstream file;
    const int rate;
    std::uint32_t written = 0;
};

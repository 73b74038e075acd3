#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

/// Where a player's voice comes from: one channel at `LiveSound::Rate`.
class Microphone {
public:
    virtual ~Microphone() = default;

    /// What has been said since the last call, which was so many seconds ago.
    virtual std::vector<std::int16_t> Take(float seconds) = 0;
};

/// The one of this device; a null pointer when it has none.
std::unique_ptr<Microphone> OpenMicrophone();

// These stand in for one.

/// Says what a sound file says, again and again. Throws, naming the file, when it can't be read.
std::unique_ptr<Microphone> FileMicrophone(const std::string& path);
std::unique_ptr<Microphone> ToneMicrophone(int hertz = 440, float level = 0.25f);

/// By a player's choice: nothing for that of the device, "tone", or a file. Throws at once when that can't be
/// read.
std::function<std::unique_ptr<Microphone>()> ChooseMicrophone(const std::string& choice);

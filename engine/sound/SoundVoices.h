#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/sound/SoundDevice.h"

class SoundFile;
struct ALCcontext_struct;
struct ALCdevice_struct;

/// Plays sounds on a device of the sound library. They are decoded a little ahead of what is heard, so `Play`
/// must be called several times a second.
class SoundVoices {
public:
    /// Takes the device over, and closes it in the end. `attributes` are those of a context. Throws when the
    /// device takes no sounds.
    SoundVoices(ALCdevice_struct* device, const int* attributes);
    ~SoundVoices();

    void Play(const std::vector<HeardSound>& sounds);
    void UseHeadphones(bool on);
    /// False once the device is gone.
    bool AreHeard() const;

private:
    class Voice;

    std::shared_ptr<SoundFile> Open(const std::string& path);

    ALCdevice_struct* device;
    ALCcontext_struct* context;
    /// As they were given, without the last 0.
    std::vector<int> attributes;
    bool hasHeadphones = false;
    std::map<std::uint64_t, std::unique_ptr<Voice>> voices;
    std::map<std::string, std::shared_ptr<SoundFile>> shortFiles;
};

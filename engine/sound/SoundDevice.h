#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/maths/Vector.h"

class LiveSound;

/// One of the sounds that the ears hear, as it is in this frame.
struct HeardSound {
    /// The same from frame to frame.
    std::uint64_t number = 0;
    std::string path;
    /// Of the mixer, which has done its part already.
    std::string group;
    /// Seconds into the sound; where it starts when it was not heard before.
    double time = 0;
    /// Of the whole sound, in seconds.
    float length = 0;
    bool loops = false;
    /// Below 0 it plays backwards.
    float pitch = 1;
    float level = 1;
    /// In hertz; what is higher fades.
    float lowPass = 0;
    /// Where it comes from as the head is turned, 1 long. The nearer to 0, the more it is all around.
    Vector3 direction;
    /// In place of a file.
    std::shared_ptr<const LiveSound> live;
};

/// Makes sounds audible: loudspeakers, or a recording. One game at a time may use it.
class SoundDevice {
public:
    virtual ~SoundDevice() = default;

    /// All that is heard from now on. What is missing falls silent.
    virtual void Play(std::vector<HeardSound> sounds) = 0;
    /// Headphones let both ears hear a sound from anywhere, and tell apart before and behind.
    virtual void UseHeadphones(bool /*on*/) {}
};

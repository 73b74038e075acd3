#pragma once

#include <memory>

#include "engine/sound/SoundDevice.h"

/// How soon a sound is heard.
enum class SoundDelay {
    /// After some 15 ms, and each as late as the others.
    Short,
    /// After some 50 ms, without gaps on a computer whose cores are all busy.
    Safe
};

/// The loudspeakers or headphones that the system plays on. When they are gone, or the system chooses others,
/// it goes on with those that are there. Where there are none it is silent until some come. To be called in a
/// game, whose content has the settings of the sound library.
std::shared_ptr<SoundDevice> OpenLoudspeakers(SoundDelay delay);

#pragma once

#include <memory>

#include "engine/sound/SoundDevice.h"

/// The loudspeakers or headphones of this machine. Null where there are none.
std::shared_ptr<SoundDevice> OpenLoudspeakers();

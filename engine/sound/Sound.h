#pragma once

#include "engine/content/Asset.h"

struct SoundKind {
    static constexpr const char* Folder = "sounds";
    static constexpr const char* Ending = ".ogg";
};
/// A sound, a spoken line or a piece of music, such as "interface/error".
using Sound = Asset<SoundKind>;

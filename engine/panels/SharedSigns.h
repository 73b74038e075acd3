#pragma once

#include <string>

#include "engine/PerGame.h"

/// Chinese, Japanese and Korean share many signs, and shape them differently. They are drawn as this language
/// does it, such as "ja"; texts keep the shapes that they have until they change.
inline PerGame<std::string> languageOfSharedSigns;

#pragma once

#include "engine/content/Asset.h"

struct LanguageKind {
    static constexpr const char* Folder = "languages";
    static constexpr const char* Ending = ".xml";
};
/// All texts of the game in one language, by its code: "en".
using LanguageFile = Asset<LanguageKind>;

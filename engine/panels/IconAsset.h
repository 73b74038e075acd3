/*
 * Tells the asset template which folder and file ending icons have.
 */
#pragma once

#include "engine/content/Asset.h"

struct IconKind {
    static constexpr const char* Folder = "panels/icons";
    static constexpr const char* Ending = ".svg";
};
using IconAsset = Asset<IconKind>;

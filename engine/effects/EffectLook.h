#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/content/Asset.h"
#include "engine/maths/Colour.h"

struct EffectPictureKind {
    static constexpr const char* Folder = "textures/effects";
    static constexpr const char* Ending = ".png";
};
using EffectPicture = Asset<EffectPictureKind>;

/// What particles, lines and decals are painted with. Smoke covers, a spark glows, fire does both.
struct EffectLook {
    /// Without one it is plain all over.
    EffectPicture picture;
    Colour colour;
    /// How much it hides of what lies behind it; that much of it is lit by sun and sky.
    float covers = 1;
    /// How strongly it shines by itself. From about 2 on its light spreads around it.
    float glow = 0;

    static void Describe(ClassOf<EffectLook>& it) {
        it.Field("picture", &EffectLook::picture);
        it.Field("colour", &EffectLook::colour);
        it.Field("covers", &EffectLook::covers);
        it.Field("glow", &EffectLook::glow);
    }
};

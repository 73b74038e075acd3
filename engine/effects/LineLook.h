#pragma once

#include "engine/curves/Gradient.h"
#include "engine/effects/EffectLook.h"

/// How a line or trail looks from its start to its end. Its picture lies along it from left to right.
struct LineLook : EffectLook {
    /// In the world's metres, whatever the scale of the object.
    float startWidth = 0.05f;
    float endWidth = 0.05f;
    Gradient colourAlong;
    /// The picture repeats after so many metres; with 0 it is drawn out over the whole line.
    float tile = 0;
    /// Pictures a second by which it runs toward the end.
    float scroll = 0;
    /// Lies across the object's up axis, as a ring on the ground does, and doesn't turn to the eye.
    bool isFlat = false;

    static void Describe(ClassOf<LineLook>& it) {
        it.Inherits<EffectLook>();
        it.Field("startWidth", &LineLook::startWidth);
        it.Field("endWidth", &LineLook::endWidth);
        it.Field("colourAlong", &LineLook::colourAlong);
        it.Field("tile", &LineLook::tile);
        it.Field("scroll", &LineLook::scroll);
        it.Field("isFlat", &LineLook::isFlat);
    }
};

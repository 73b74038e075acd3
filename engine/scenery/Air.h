#pragma once

#include "engine/content/Asset.h"
#include "engine/maths/Colour.h"

struct SkyKind {
    static constexpr const char* Folder = "skies";
    static constexpr const char* Ending = ".jpg";
};
/// A picture of all directions, twice as wide as high, with +z in its middle and +x to the right of that.
using SkyAsset = Asset<SkyKind>;

/// Sky, haze and the light that comes from all sides, and how the eye takes them in.
/// As it stands here it is a clear, warm day.
struct Air {
    /// Without a picture the sky is painted from the next four.
    SkyAsset sky;
    Colour skyTop{0.30f, 0.50f, 0.74f};
    Colour skyHorizon{0.90f, 0.80f, 0.70f};
    Colour ground{0.56f, 0.42f, 0.30f};  // seen below the horizon, and shining up from there
    float clouds = 0.5f;                 // 0 is a clear sky, 1 an overcast one
    float sunHaze = 1;                   // how far the sun's light spreads over the sky
    float skyLight = 1.2f;               // strength of the sky and of the light from it

    /// Rooms are not lit by the sky outside their windows, but by the three colours or by a picture of their
    /// own, which they also mirror. Their fog stays inside.
    enum class Ambient { Sky, Colours };
    Ambient ambient = Ambient::Sky;
    SkyAsset lightFrom;
    float ambientLight = 1;  // times `skyLight`, for the light alone

    float fog = 0.006f;         // share of the view that a metre of air takes
    float fogHeight = 0;        // where it lies
    float fogThinning = 0.08f;  // how fast it thins out above; a thin fog also covers less sky

    float exposure = 0;   // in stops: one more is twice as bright
    float bloom = 0.12f;  // light that bright things spread around them
    float occlusion = 1;  // darkness of corners and crevices
    float contrast = 1.12f;
    float saturation = 1.15f;

    bool IsIndoors() const { return ambient == Ambient::Colours || !lightFrom.IsNone(); }
    bool operator==(const Air&) const = default;
};

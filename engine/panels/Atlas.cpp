#include "engine/panels/Atlas.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/panels/DistanceField.h"

namespace {

// In pixels of the atlas.
constexpr int GlyphSize = 64;
constexpr int IconSize = 96;

/// Along the bottom lies a ramp from far outside to far inside. Both go on beyond its ends, where the card
/// looks too when it compares a pixel with its neighbours. It is as steep as all else in the atlas.
constexpr int RampStart = 64;
constexpr int RampLength = 2 * Atlas::Reach + 1;
constexpr int RampHeight = 4;

}  // namespace

Atlas::Atlas(const std::vector<Typefaces::Face>& faces,
             std::function<std::string(const std::string&)> readIcon)
    : painter(faces), readIcon(std::move(readIcon)) {
    Clear();
}

Sign Atlas::Find(const Glyph& glyph) {
    const std::pair key(glyph.face, glyph.number);
    const auto known = glyphs.find(key);
    if (known != glyphs.end())
        return known->second;
    const Sign sign = Add(painter.Paint(glyph, GlyphSize), GlyphSize);
    return glyphs[key] = sign;
}

Sign Atlas::Find(const std::string& icon) {
    const auto known = icons.find(icon);
    if (known != icons.end())
        return known->second;
    Sign sign;
    try {
        sign = Add(painter.Paint(ReadIcon(readIcon(icon), icon), IconSize), IconSize);
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    return icons[icon] = sign;
}

Vector2 Atlas::Distance(float share) {
    // From the middle of the first pixel to that of the last one.
    return {(RampStart + 0.5f + share * (RampLength - 1)) / Width, 0.5f * RampHeight / Height};
}

Sign Atlas::Add(const Coverage& shape, int size) {
    if (shape.pixels.empty())
        return {};
    const Coverage field = ToDistances(shape, Reach);
    if (rowEnd + field.width > Width) {
        rowBottom += rowHeight;
        rowHeight = rowEnd = 0;
    }
    if (rowBottom + field.height > Height)
        Clear();
    for (int y = 0; y < field.height; ++y)
        std::copy_n(&field.pixels[static_cast<std::size_t>(y * field.width)], field.width,
                    &pixels[static_cast<std::size_t>((rowBottom + y) * Width + rowEnd)]);
    const auto at = [&](int x, int y) {
        return Vector2{static_cast<float>(rowEnd + x) / Width, static_cast<float>(rowBottom + y) / Height};
    };
    const auto from = [&](int x, int y) {
        return Vector2{static_cast<float>(field.left + x), static_cast<float>(field.bottom + y)} /
               static_cast<float>(size);
    };
    // The outermost pixels are left out: beyond them another sign begins.
    const Sign sign{{from(1, 1), from(field.width - 1, field.height - 1)},
                    {at(1, 1), at(field.width - 1, field.height - 1)}};
    rowEnd += field.width;
    rowHeight = std::max(rowHeight, field.height);
    ++version;
    return sign;
}

void Atlas::Clear() {
    glyphs.clear();
    icons.clear();
    pixels.assign(std::size_t{Width} * Height, 0);
    for (int y = 0; y < RampHeight; ++y)
        for (int x = RampStart; x < Width; ++x)
            pixels[static_cast<std::size_t>(y * Width + x)] =
                static_cast<std::uint8_t>(std::min((x - RampStart) * 255 / (RampLength - 1), 255));
    rowBottom = 4 * RampHeight;  // signs are seen from afar with a little of what lies around them
    rowHeight = rowEnd = 0;
    ++edition;
}

/*
 * Keeps a texture's pixels in memory and paints on them with the processor. A camera's drawing
 * only sets `isOnCard`; the next `Read` fetches it. All changes go through `Edit`, which reads
 * first, so that they land on what the camera drew, and then raises `version` for the renderer.
 */
#include "engine/scenery/LiveTexture.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/maths/Numbers.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/Material.h"

namespace {

Colour ColourOf(Pixel pixel) {
    return {pixel.r / 255.0f, pixel.g / 255.0f, pixel.b / 255.0f, pixel.a / 255.0f};
}

// Clamped before the cast, since `Glow` can add up to more than 1: 0.8 + 0.5 becomes 255 instead
// of wrapping round.
Pixel PixelOf(Colour colour) {
    const auto byte = [](float share) { return std::uint8_t(RoundToNearest(Clamp01(share) * 255)); };
    return {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
}

/// Between the four pixels around a place from 0 to 1.
Colour Sample(const Image& map, Vector2 place) {
    // Pixel centres lie at halves: in a map 2 wide, place 0.5 gives x = 0.5, an even mix of
    // columns 0 and 1. Place 0 gives -0.5, which `floor` takes to -1; both columns are then
    // clamped to 0.
    const float x = place.x * float(map.Width()) - 0.5f, y = place.y * float(map.Height()) - 0.5f;
    const int left = Truncate(std::floor(x)), low = Truncate(std::floor(y));
    const auto at = [&](int column, int row) {
        return ColourOf(map.At(std::clamp(column, 0, map.Width() - 1), std::clamp(row, 0, map.Height() - 1)));
    };
    const auto along = [&](int row) { return Blend(at(left, row), at(left + 1, row), x - float(left)); };
    return Blend(along(low), along(low + 1), y - float(low));
}

Colour Laid(Colour under, Colour over, Material::Look look) {
    switch (look) {
        case Material::Look::Veil:
        case Material::Look::Glass:
            // Blending towards full cover lets the cover build up: 0.5 over 0.5 gives 0.75.
            return Blend(under, {over.r, over.g, over.b, 1}, over.a);
        case Material::Look::Glow:
            return {under.r + over.r * over.a, under.g + over.g * over.a, under.b + over.b * over.a, under.a};
        default:
            return over;
    }
}

}  // namespace

LiveTexture::LiveTexture(Image picture) : image(std::move(picture)) {
    if (image.Pixels().empty())
        throw std::invalid_argument("A texture must be at least one pixel wide and high.");
}

const Image& LiveTexture::Read() {
    // The flag is cleared even if nothing can be fetched; the old image then stays.
    if (std::exchange(isOnCard, false) && gameScreen->photographer)
        if (std::optional<Image> drawn = gameScreen->photographer->Fetch(*this))
            image = std::move(*drawn);
    return image;
}

Image& LiveTexture::Edit() {
    Read();
    ++version;
    return image;
}

void LiveTexture::Show(const Image& picture) {
    // All pixels are about to be replaced, so this spares `Edit` the fetch from the card.
    isOnCard = false;
    const bool fits = picture.Width() == Width() && picture.Height() == Height();
    Edit() = fits ? picture : picture.Scaled(Width(), Height());
}

void LiveTexture::Paint(const Material& material) {
    // Without a map, one white pixel lets the colour alone be laid.
    const Image map = material.colourMap.IsNone() ? Image(1, 1, {255, 255, 255}) : material.colourMap.Read();
    Image& canvas = Edit();
    for (int y = 0; y < Height(); y++) {
        for (int x = 0; x < Width(); x++) {
            Vector2 place{(float(x) + 0.5f) / float(Width()) * material.tiling.x + material.offset.x,
                          (float(y) + 0.5f) / float(Height()) * material.tiling.y + material.offset.y};
            // In a canvas 4 wide with a tiling of 2, column 2 gives 2.5 / 4 * 2 = 1.25: it wraps
            // to 0.25, or is left untouched when the map doesn't repeat.
            if (material.repeats)
                place = {Repeat(place.x, 1), Repeat(place.y, 1)};
            if (!(place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1))
                continue;
            Pixel& pixel = canvas.At(x, y);
            pixel = PixelOf(Laid(ColourOf(pixel), Sample(map, place) * material.colour, material.look));
        }
    }
}

#include "engine/look/effects/EffectPictures.h"

#include <filament/Engine.h>
#include <filament/MaterialInstance.h>
#include <filament/Texture.h>
#include <filament/TextureSampler.h>

#include <fstream>
#include <sstream>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/look/Upload.h"
#include "engine/maths/Numbers.h"

using filament::Texture;
using filament::TextureSampler;

namespace {

constexpr int Side = 256;
constexpr int Levels = 7;
constexpr int MostSheets = 64;

Image Read(const EffectPicture& picture) {
    std::ostringstream bytes;
    bytes << std::ifstream(Game::Current()->content.PathOf(picture.File()), std::ios::binary).rdbuf();
    return Image::Decode(bytes.str(), picture.File());
}

/// All that shows, with a pixel around it for the smaller copies.
EffectSheet Trim(const Image& picture, int number) {
    int left = picture.Width(), right = 0, bottom = picture.Height(), top = 0;
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            if (picture.At(x, y).a > 0) {
                left = std::min(left, x - 1);
                right = std::max(right, x + 2);
                bottom = std::min(bottom, y - 1);
                top = std::max(top, y + 2);
            }
    const auto share = [](int place, int whole) { return Clamp01(float(place) / float(whole)); };
    return {number,
            {share(left, picture.Width()), share(bottom, picture.Height())},
            {share(right, picture.Width()), share(top, picture.Height())}};
}

}  // namespace

EffectPictures::EffectPictures(filament::Engine& engine, bool isPlain)
    : engine(engine),
      isPlain(isPlain),
      texture(Texture::Builder()
                  .sampler(Texture::Sampler::SAMPLER_2D_ARRAY)
                  .width(Side)
                  .height(Side)
                  .depth(MostSheets)
                  .levels(Levels)
                  .format(isPlain ? Texture::InternalFormat::RGBA8 : Texture::InternalFormat::SRGB8_A8)
                  .build(engine)) {
    sheets[""] = Add(Image(Side, Side, {255, 255, 255}));
}

EffectPictures::~EffectPictures() {
    engine.destroy(texture);
}

const EffectSheet& EffectPictures::SheetOf(const EffectPicture& picture) {
    const auto [sheet, isNew] = sheets.try_emplace(picture.name);
    if (!isNew)
        return sheet->second;
    try {
        if (used == MostSheets)
            throw std::runtime_error(picture.File() + " is one picture of effects too many. Use fewer.");
        sheet->second = Add(Read(picture));
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    return sheet->second;
}

EffectSheet EffectPictures::Add(Image picture) {
    const EffectSheet sheet = Trim(picture, used);
    for (int level = 0; level < Levels; ++level) {
        const int side = Side >> level;
        if (picture.Width() != side || picture.Height() != side)
            picture = picture.Scaled(side, side);
        texture->setImage(engine, level, 0, 0, used, side, side, 1,
                          Upload<Texture::PixelBufferDescriptor>(
                              std::vector(picture.Pixels()), Texture::Format::RGBA, Texture::Type::UBYTE));
    }
    ++used;
    return sheet;
}

void EffectPictures::GiveTo(filament::MaterialInstance& paint) const {
    using Smaller = TextureSampler::MinFilter;
    TextureSampler sampler(isPlain ? Smaller::LINEAR_MIPMAP_NEAREST : Smaller::LINEAR_MIPMAP_LINEAR,
                           TextureSampler::MagFilter::LINEAR);
    sampler.setWrapModeS(TextureSampler::WrapMode::REPEAT);
    paint.setParameter("pictures", texture, sampler);
}

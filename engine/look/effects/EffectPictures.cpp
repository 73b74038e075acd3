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

}  // namespace

EffectPictures::EffectPictures(filament::Engine& engine)
    : engine(engine),
      texture(Texture::Builder()
                  .sampler(Texture::Sampler::SAMPLER_2D_ARRAY)
                  .width(Side)
                  .height(Side)
                  .depth(MostSheets)
                  .levels(Levels)
                  .format(Texture::InternalFormat::SRGB8_A8)
                  .build(engine)) {
    sheets[""] = Add(Image(Side, Side, {255, 255, 255}));
}

EffectPictures::~EffectPictures() {
    engine.destroy(texture);
}

int EffectPictures::SheetOf(const EffectPicture& picture) {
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

int EffectPictures::Add(Image picture) {
    for (int level = 0; level < Levels; ++level) {
        const int side = Side >> level;
        if (picture.Width() != side || picture.Height() != side)
            picture = picture.Scaled(side, side);
        texture->setImage(engine, level, 0, 0, used, side, side, 1,
                          Upload<Texture::PixelBufferDescriptor>(
                              std::vector(picture.Pixels()), Texture::Format::RGBA, Texture::Type::UBYTE));
    }
    return used++;
}

void EffectPictures::GiveTo(filament::MaterialInstance& paint) const {
    TextureSampler sampler(TextureSampler::MinFilter::LINEAR_MIPMAP_LINEAR,
                           TextureSampler::MagFilter::LINEAR);
    sampler.setWrapModeS(TextureSampler::WrapMode::REPEAT);
    paint.setParameter("pictures", texture, sampler);
}

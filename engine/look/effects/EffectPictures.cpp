#include "engine/look/effects/EffectPictures.h"

#include <filament/Engine.h>
#include <filament/MaterialInstance.h>
#include <filament/Texture.h>
#include <filament/TextureSampler.h>

#include <filesystem>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/look/Upload.h"
#include "engine/maths/Numbers.h"
#include "engine/scenery/TextureAsset.h"

using filament::Texture;
using filament::TextureSampler;

namespace {

constexpr int Side = 256;
constexpr int Levels = 7;
constexpr int MostSheets = 64;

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
    sheets[""] = Add(Shrink(Image(Side, Side, {255, 255, 255})));
    const Content& content = Game::Current()->content;
    std::error_code isMissing;
    for (const auto& entry :
         std::filesystem::directory_iterator(content.PathOf(EffectPictureKind::Folder), isMissing)) {
        const EffectPicture picture{entry.path().stem()};
        expected.emplace(picture.name, [path = content.PathOf(picture.File()), name = picture.File()] {
            return Shrink(ReadPicture(path, name));
        });
    }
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
        const auto read = expected.extract(picture.name);
        if (!read)
            throw std::runtime_error("There is no " + picture.File());
        sheet->second = Add(read.mapped().Take());
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    return sheet->second;
}

EffectPictures::Sizes EffectPictures::Shrink(Image picture) {
    Sizes sizes;
    for (int side = Side; std::ssize(sizes) < Levels; side /= 2) {
        if (picture.Width() != side || picture.Height() != side)
            picture = picture.Scaled(side, side);
        sizes.push_back(picture);
    }
    return sizes;
}

EffectSheet EffectPictures::Add(const Sizes& sizes) {
    const EffectSheet sheet = Trim(sizes.front(), used);
    for (std::size_t level = 0; level < sizes.size(); ++level) {
        const auto side = static_cast<std::uint32_t>(sizes[level].Width());
        texture->setImage(
            engine, level, 0, 0, static_cast<std::uint32_t>(used), side, side, 1,
            Upload<Texture::PixelBufferDescriptor>(std::vector(sizes[level].Pixels()), Texture::Format::RGBA,
                                                   Texture::Type::UBYTE));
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

#include "engine/look/Textures.h"

#include <filament/Texture.h>

#include <algorithm>
#include <bit>

#include "engine/look/Owned.h"
#include "engine/look/Upload.h"

using filament::Texture;

namespace {

void Fill(filament::Engine& engine, Texture& texture, const Image& picture) {
    texture.setImage(engine, 0,
                     Upload<Texture::PixelBufferDescriptor>(std::vector(picture.Pixels()),
                                                            Texture::Format::RGBA, Texture::Type::UBYTE));
    if (texture.getLevels() > 1)
        texture.generateMipmaps(engine);
}

}  // namespace

LoadedTexture Textures::Load(filament::Engine& engine, const Image& picture, Holds holds, Sizes sizes) {
    const auto longest = unsigned(std::max(picture.Width(), picture.Height()));
    const LoadedTexture loaded =
        Own(engine, Texture::Builder()
                        .width(std::uint32_t(picture.Width()))
                        .height(std::uint32_t(picture.Height()))
                        .levels(std::uint8_t(sizes == Sizes::All ? std::bit_width(longest) : 1))
                        .format(holds == Holds::Colours ? Texture::InternalFormat::SRGB8_A8
                                                        : Texture::InternalFormat::RGBA8)
                        .usage(Texture::Usage::DEFAULT | Texture::Usage::COLOR_ATTACHMENT)
                        .build(engine));
    Fill(engine, *loaded, picture);
    return loaded;
}

LoadedTexture Textures::Of(const TextureAsset& asset, Holds holds) {
    if (asset.live) {
        Live& live = lives[{asset.live.get(), holds}];
        if (!live.loaded)
            live = {asset.live, Load(asset.live->Read(), holds), asset.live->Version()};
        return live.loaded;
    }
    if (const auto found = adopted.find(asset.name); found != adopted.end())
        return LoadedTexture(found->second);
    LoadedTexture& file = files[{asset.name, holds}];
    if (!file)
        file = Load(asset.Read(enough), holds);
    return file;
}

TextureAsset Textures::Adopt(const Image& picture, Holds holds, LoadedTexture& keeper) {
    std::erase_if(adopted, [](const auto& entry) { return entry.second.expired(); });
    const std::string name = "#" + std::to_string(++adoptions);
    adopted[name] = keeper = Load(picture, holds);
    return name;
}

TextureAsset Textures::Pack(const std::array<TextureAsset, 4>& greys, LoadedTexture& keeper) {
    std::string& name =
        packs[greys[0].name + "," + greys[1].name + "," + greys[2].name + "," + greys[3].name];
    if (const auto found = adopted.find(name); found != adopted.end() && (keeper = found->second.lock()))
        return name;

    std::array<Image, 4> pictures;
    int side = 1;
    for (std::size_t i = 0; i < greys.size(); i++) {
        pictures[i] = greys[i].IsNone() ? Image(1, 1, {255, 255, 255}) : greys[i].Read(enough);
        side = std::max(side, pictures[i].Width());
    }
    for (Image& picture : pictures)
        if (picture.Width() != side || picture.Height() != side)
            picture = picture.Scaled(side, side);
    Image packed(side, side);
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++)
            packed.At(x, y) = {pictures[0].At(x, y).g, pictures[1].At(x, y).g, pictures[2].At(x, y).g,
                               pictures[3].At(x, y).g};
    name = Adopt(packed, Holds::Numbers, keeper).name;
    return name;
}

LoadedTexture Textures::Find(const LiveTexture& texture) const {
    const auto found = lives.find({&texture, Holds::Colours});
    return found == lives.end() ? nullptr : found->second.loaded;
}

void Textures::Update() {
    std::erase_if(lives, [&](const auto& entry) {
        const auto& [key, live] = entry;
        const long keptHere =
            long(lives.count({key.first, Holds::Colours}) + lives.count({key.first, Holds::Numbers}));
        return live.original.use_count() == keptHere;
    });
    for (auto& [key, live] : lives)
        if (std::exchange(live.version, live.original->Version()) != live.original->Version())
            Fill(engine, *live.loaded, live.original->Read());
}

void Textures::Tidy() {
    std::erase_if(files, [](const auto& entry) { return entry.second.use_count() <= 1; });
}

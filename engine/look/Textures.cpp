/*
 * Turns pictures into textures and shares them by name. `Of` looks among live pictures, then
 * adopted ones, then files; `Expect` starts a read beside the game, whose result `Of` or `Pack`
 * takes out of `expected`. Files and live pictures are held here until `Tidy` or `Update` finds
 * nobody else using them. Adopted and packed ones are held by their keeper, and are known here
 * only by a weak reference.
 */
#include "engine/look/Textures.h"

#include <filament/Texture.h>

#include <algorithm>
#include <bit>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/look/Owned.h"
#include "engine/look/Upload.h"

using filament::Texture;

namespace {

void Fill(filament::Engine& engine, Texture& texture, std::shared_ptr<const Image> picture) {
    texture.setImage(engine, 0,
                     Upload<Texture::PixelBufferDescriptor>(std::move(picture), Texture::Format::RGBA,
                                                            Texture::Type::UBYTE));
    if (texture.getLevels() > 1)
        texture.generateMipmaps(engine);
}

/// Four grey pictures in the channels of one.
Image Packed(std::array<Image, 4> pictures) {
    // The widest picture sets the side of a square, and the others are scaled to it: 4 by 4 with
    // three of 1 by 1 gives 4 by 4. Green stands for the grey.
    int side = 1;
    for (const Image& picture : pictures)
        side = std::max(side, picture.Width());
    for (Image& picture : pictures)
        if (picture.Width() != side || picture.Height() != side)
            picture = picture.Scaled(side, side);
    Image packed(side, side);
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++)
            packed.At(x, y) = {pictures[0].At(x, y).g, pictures[1].At(x, y).g, pictures[2].At(x, y).g,
                               pictures[3].At(x, y).g};
    return packed;
}

// The order counts, since it decides which channel each picture goes to.
std::string NameOfPack(const std::array<TextureAsset, 4>& greys) {
    return greys[0].name + "," + greys[1].name + "," + greys[2].name + "," + greys[3].name;
}

}  // namespace

LoadedTexture Textures::Load(filament::Engine& engine, std::shared_ptr<const Image> picture, Holds holds,
                             Sizes sizes) {
    // The number of mipmap levels follows from the longer side: 1024 has a bit width of 11, for
    // the sizes 1024, 512 and so on down to 1.
    const auto longest = unsigned(std::max(picture->Width(), picture->Height()));
    const LoadedTexture loaded =
        Own(engine, Texture::Builder()
                        .width(std::uint32_t(picture->Width()))
                        .height(std::uint32_t(picture->Height()))
                        .levels(std::uint8_t(sizes == Sizes::All ? std::bit_width(longest) : 1))
                        .format(holds == Holds::Colours ? Texture::InternalFormat::SRGB8_A8
                                                        : Texture::InternalFormat::RGBA8)
                        .usage(Texture::Usage::DEFAULT | Texture::Usage::COLOR_ATTACHMENT)
                        .build(engine));
    Fill(engine, *loaded, std::move(picture));
    return loaded;
}

LoadedTexture Textures::Of(const TextureAsset& asset, Holds holds) {
    if (asset.live) {
        // The same live picture may be here twice, once for colours and once for numbers; `Update`
        // counts on that.
        Live& live = lives[{asset.live.get(), holds}];
        if (!live.loaded)
            live = {asset.live, Load(std::make_shared<Image>(asset.live->Read()), holds),
                    asset.live->Version()};
        return live.loaded;
    }
    // Making a shared pointer from an expired weak one throws, so the keeper has to live as long
    // as the name is used.
    if (const auto found = adopted.find(asset.name); found != adopted.end())
        return LoadedTexture(found->second);
    // Null from `Expect` means that the file is loaded already, and the last line finds it.
    if (Expect(asset, holds))
        files[{asset.name, holds}] =
            Load(std::make_shared<Image>(expected.extract(asset.name).mapped().Take()), holds);
    return files[{asset.name, holds}];
}

// Null means that there is nothing to wait for. Reads go by name alone: whichever use comes first
// takes the result, and the other use starts a read of its own.
const SideTask<Image>* Textures::Expect(const TextureAsset& asset, Holds holds) {
    if (asset.live || adopted.contains(asset.name) || files.contains({asset.name, holds}))
        return nullptr;
    const auto read = [path = Game::Current()->content.PathOf(asset.File()), name = asset.File(),
                       enough = enough] { return ReadPicture(path, name, enough); };
    // A read that is under way is kept, not started again. The pointer holds until the task is
    // extracted or `Tidy` clears the reads.
    return &expected.try_emplace(asset.name, read).first->second;
}

// Names count up as "#1", "#2" and so on, so one is not given out twice. Without `keeper` the
// texture would be gone as soon as this returns.
TextureAsset Textures::Adopt(std::shared_ptr<const Image> picture, Holds holds, LoadedTexture& keeper) {
    std::erase_if(adopted, [](const auto& entry) { return entry.second.expired(); });
    const std::string name = "#" + std::to_string(++adoptions);
    adopted[name] = keeper = Load(std::move(picture), holds);
    return name;
}

TextureAsset Textures::Pack(const std::array<TextureAsset, 4>& greys, LoadedTexture& keeper) {
    // A new entry starts empty. The reference stays good through the calls below, as they add
    // nothing to `packs`.
    std::string& name = packs[NameOfPack(greys)];
    // The lock also fills `keeper`, so a texture that is found cannot vanish before the caller has
    // it. If it has expired, it is packed again under a new name.
    if (const auto found = adopted.find(name); found != adopted.end() && (keeper = found->second.lock()))
        return name;
    // Whatever fails the test above makes `Expect` return a task, so the extraction below finds
    // one.
    Expect(greys);
    name = Adopt(std::make_shared<Image>(expected.extract(NameOfPack(greys)).mapped().Take()), Holds::Numbers,
                 keeper)
               .name;
    return name;
}

const SideTask<Image>* Textures::Expect(const std::array<TextureAsset, 4>& greys) {
    if (const auto known = packs.find(NameOfPack(greys)); known != packs.end())
        if (const auto found = adopted.find(known->second);
            found != adopted.end() && !found->second.expired())
            return nullptr;
    std::array<std::function<Image()>, 4> reads;
    for (std::size_t i = 0; i < greys.size(); i++)
        if (greys[i].name.empty())
            reads[i] = [picture = greys[i].live ? greys[i].live->Read() : Image(1, 1, {255, 255, 255})] {
                return picture;
            };
        else
            reads[i] = [path = Game::Current()->content.PathOf(greys[i].File()), name = greys[i].File(),
                        enough = enough] { return ReadPicture(path, name, enough); };
    const auto pack = [reads = std::move(reads)] {
        return Packed({reads[0](), reads[1](), reads[2](), reads[3]()});
    };
    return &expected.try_emplace(NameOfPack(greys), pack).first->second;
}

// Looks for the colour version alone; null when `Of` has not loaded that.
LoadedTexture Textures::Find(const LiveTexture& texture) const {
    const auto found = lives.find({&texture, Holds::Colours});
    return found == lives.end() ? nullptr : found->second.loaded;
}

void Textures::Update() {
    std::erase_if(lives, [&](const auto& entry) {
        const auto& [key, live] = entry;
        // One or two of the references are this map's own. If there are no others, nobody outside
        // needs the picture; of two entries the first goes, and then the second matches with a
        // count of 1.
        const long keptHere =
            long(lives.count({key.first, Holds::Colours}) + lives.count({key.first, Holds::Numbers}));
        return live.original.use_count() == keptHere;
    });
    for (auto& [key, live] : lives)
        if (std::exchange(live.version, live.original->Version()) != live.original->Version())
            Fill(engine, *live.loaded, std::make_shared<const Image>(live.original->Read()));
}

void Textures::Tidy() {
    // Adopted textures need no such check, as they end with their keeper.
    std::erase_if(files, [](const auto& entry) { return entry.second.use_count() <= 1; });
    // Drops reads that nobody has taken; whoever still wants one has to call `Expect` or `Of`
    // again.
    expected.clear();
}

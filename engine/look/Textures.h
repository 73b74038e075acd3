#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>

#include "engine/scenery/TextureAsset.h"
#include "engine/time/SideTask.h"

namespace filament {
class Engine;
class Texture;
}  // namespace filament

using LoadedTexture = std::shared_ptr<filament::Texture>;

/// The textures of a game on the graphics card.
class Textures {
public:
    /// Colours are stored as screens show them, numbers as they are.
    enum class Holds { Colours, Numbers };
    enum class Sizes { One, All };

    /// `enough` is for files, as in `Image::Decode`. For plain pictures the card takes colours for numbers
    /// too, which a processor reads far faster, and the materials make light of them.
    Textures(filament::Engine& engine, int enough, bool isPlain)
        : engine(engine), enough(enough), isPlain(isPlain) {}

    /// A file is read when it is first asked for; throws when it can't be.
    LoadedTexture Of(const TextureAsset& asset, Holds holds);
    /// Begins to read a file beside the game. Null when there is nothing to wait for.
    const SideTask<Image>* Expect(const TextureAsset& asset, Holds holds);
    /// A picture that came with a mesh gets a name, which holds while `keeper` lives.
    TextureAsset Adopt(std::shared_ptr<const Image> picture, Holds holds, LoadedTexture& keeper);
    /// The same for four grey pictures in the channels of one, which is read four times as fast.
    TextureAsset Pack(const std::array<TextureAsset, 4>& greys, LoadedTexture& keeper);
    const SideTask<Image>* Expect(const std::array<TextureAsset, 4>& greys);
    /// Null unless it is on the card as colours.
    LoadedTexture Find(const LiveTexture& texture) const;
    /// Takes over what code has painted, and lets go of what nobody has any more.
    void Update();
    /// Frees the files that no paint has now.
    void Tidy();

    static LoadedTexture Load(filament::Engine& engine, std::shared_ptr<const Image> picture, Holds holds,
                              Sizes sizes = Sizes::All);
    static LoadedTexture Load(filament::Engine& engine, Image picture, Holds holds,
                              Sizes sizes = Sizes::All) {
        return Load(engine, std::make_shared<const Image>(std::move(picture)), holds, sizes);
    }

private:
    struct Live {
        std::shared_ptr<LiveTexture> original;
        LoadedTexture loaded;
        int version = 0;
    };

    LoadedTexture Load(std::shared_ptr<const Image> picture, Holds holds) const {
        return Load(engine, std::move(picture), isPlain ? Holds::Numbers : holds);
    }

    filament::Engine& engine;
    const int enough;
    const bool isPlain;
    std::map<std::pair<std::string, Holds>, LoadedTexture> files;
    std::map<std::string, std::weak_ptr<filament::Texture>> adopted;
    std::map<std::pair<const LiveTexture*, Holds>, Live> lives;
    /// The adopted names of what was packed, by the names of its files.
    std::map<std::string, std::string> packs;
    /// By their names, or those of the files of a pack.
    std::map<std::string, SideTask<Image>> expected;
    int adoptions = 0;
};

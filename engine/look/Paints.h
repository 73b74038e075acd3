#pragma once

#include <math/vec4.h>

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/look/Budget.h"
#include "engine/look/Owned.h"
#include "engine/look/Textures.h"
#include "engine/scenery/Material.h"

/// A material as the graphics card has it.
struct LoadedPaint {
    Budget::Share share;
    std::vector<LoadedTexture> textures;
    Owned<filament::MaterialInstance> mix;
    bool isSeenThrough = false;
    bool isOnTop = false;
    bool isLight = false;
    bool isWeathered = false;
};

/// Mixes the paints of a game. Equal materials get the same one, so that the card can draw them in a row.
class Paints {
public:
    /// How maps are read: `Even` blends between their sizes, `Sharp` also keeps them sharp at a slant.
    enum class Filter { Quick, Even, Sharp };
    Paints(filament::Engine& engine, Budget& budget, Textures& textures, Filter filter, bool isPlain);

    /// Throws when one of its maps can't be read.
    std::shared_ptr<const LoadedPaint> Of(const Material& material);
    /// Begins to read its maps beside the game; returns those that are still to be waited for.
    std::vector<const SideTask<Image>*> Expect(const Material& material);
    /// Plain paints know no lamps but these, as corner.glsl reads them.
    static constexpr std::size_t MostLamps = 12;
    using PlainLamp = std::array<filament::math::float4, 3>;
    void SetLamps(std::vector<PlainLamp> lamps);
    /// In every frame: plants sway, and waves run.
    void FollowClimate();
    /// The width is in thousandths of the picture's height.
    std::shared_ptr<const LoadedPaint> Outline(Colour colour, float width, bool throughWalls);

private:
    enum class Shader {
        Surface,
        Shining,
        Weathered,
        Tiled,
        ShiningTiles,
        Ground,
        Cutout,
        Water,
        Glass,
        Flat,
        Veil,
        Ghost,
        Outline
    };
    static bool IsTiled(Shader shader) { return shader == Shader::Tiled || shader == Shader::ShiningTiles; }
    struct Recipe {
        Shader shader;
        Material material;
        float width = 0;

        bool operator==(const Recipe&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Recipe& recipe) const;
    };

    Shader ShaderFor(const Material& material) const;
    std::shared_ptr<const LoadedPaint> Find(const Recipe& recipe);
    std::unique_ptr<LoadedPaint> Mix(const Recipe& recipe);
    void SetLit(LoadedPaint& paint, const Recipe& recipe);
    void SetWater(LoadedPaint& paint, const Material& material);
    void SetGround(LoadedPaint& paint, const Material& material);
    void GiveLamps(filament::MaterialInstance& mix) const;
    void SetUnlit(LoadedPaint& paint, const Recipe& recipe);
    void SetMap(LoadedPaint& paint, const char* name, const TextureAsset& map, Textures::Holds holds,
                const LoadedTexture& otherwise, bool repeats);

    filament::Engine& engine;
    Budget& budget;
    Textures& textures;
    Filter filter;
    const bool isPlain;
    std::vector<PlainLamp> lamps;
    LoadedTexture white;
    LoadedTexture level;
    LoadedTexture red;
    std::array<Owned<filament::Material>, std::size_t(Shader::Outline) + 1> shaders;
    std::vector<std::pair<std::weak_ptr<const LoadedPaint>, Material::Outdoors>> outdoors;
    std::vector<std::weak_ptr<const LoadedPaint>> waters;
    std::unordered_map<Recipe, std::weak_ptr<const LoadedPaint>, Hash> mixed;
};

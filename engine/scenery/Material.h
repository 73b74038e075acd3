#pragma once

#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/maths/Colour.h"
#include "engine/scenery/TextureAsset.h"

/// One of the four coats of a ground: sand, gravel, moss.
struct GroundLayer {
    static void Describe(ClassOf<GroundLayer>& it);

    /// A grey picture of its heights that repeats on all sides. Where two layers meet, the higher one shows.
    TextureAsset relief;
    /// Metres from its black to its white.
    float depth = 0.03f;
    /// Where the relief is white, and where it is black.
    Colour colour, deepColour;
    float roughness = 0.95f;
    /// How strongly `deepColour` shines from its darkest cracks.
    float glow = 0;

    bool operator==(const GroundLayer&) const = default;
};

/// What a surface looks like: a file in `content/materials`, or a paint of a model.
struct Material {
    static void Describe(ClassOf<Material>& it);

    enum class Look {
        Solid,   // lit
        Cutout,  // lit, with holes where the cover is below a half
        Glass,   // lit, and seen through as far as the cover allows
        Flat,    // as on a screen, whatever the light
        Veil,    // flat, and seen through
        Glow,    // adds its light to what is behind
        Ghost,   // a body of light: previews and miniatures
        Bar,     // flat, filled from the left
        Ground,  // lit, in `layers`; where it is steep, the other fields make it rock
        Water,   // mirrors the sky in the moving waves of its normal map, which are as high as it is rough.
                 // The cover is how much it hides of the ground for who looks straight down
    };
    Look look = Look::Solid;
    bool bothSides = false;
    /// Nothing hides it.
    bool onTop = false;
    /// Above 0, a flat one isn't shown to eyes that are higher, in metres: so a view from above looks into a
    /// cave, and nothing that hung from its roof stays in the air.
    float hiddenAbove = 0;
    /// Above 0, a ghost fades where it is closer to the eyes, in metres: who stands in a large one sees out.
    float clearance = 0;

    /// Times the map; the fourth number is the cover.
    Colour colour;
    TextureAsset colourMap;
    float roughness = 0.6f;
    float metal = 0;
    /// Red: light that reaches crevices, by the share `crevices`; green: times roughness; blue: times metal.
    TextureAsset surfaceMap;
    float crevices = 1;
    TextureAsset normalMap;
    /// How strongly it shines: in `glowColour`, or in `colour` while that is black, times the map.
    float glow = 0;
    Colour glowColour{0, 0, 0};
    TextureAsset glowMap;

    /// How often the maps lie on the mesh, and how far they are shifted.
    Vector2 tiling{1, 1};
    Vector2 offset;
    bool repeats = true;
    /// Above 0, a solid's maps lie in the world instead, each so many metres wide: for ground and cliffs.
    float tileSize = 0;
    /// Metres by which they then sink on upright faces for each metre behind. Rocks whose beds lie level look
    /// like glass, since their lines run on in those behind them.
    float dip = 0;

    /// What `climate` does to a solid. Plants sway above the origin of their model; all three take snow.
    enum class Outdoors { No, Grass, Tree, Prop };
    Outdoors outdoors = Outdoors::No;

    /// Of a ground: up to four layers, whose reliefs lie in the world, each so many metres wide.
    std::vector<GroundLayer> layers;
    float layerSize = 6;
    /// Both lie once over the mesh. Red, green, blue and cover are the weights of the layers; the shade
    /// multiplies the colour.
    TextureAsset weightMap, shadeMap;
    /// Degrees from which it is bare rock. Faces steeper than about 70 are so whatever this says, since the
    /// reliefs would be drawn out on them.
    float rockSlope = 42;

    /// How much of a solid is burnt away, from 0 to 1, and the glow at the edge.
    float dissolve = 0;
    Colour dissolveColour{0.2f, 1, 0.9f};

    /// Of a bar: how full it is, the colour of the rest, and into how many pieces it is cut.
    float fill = 1;
    Colour emptyColour{0.05f, 0.07f, 0.09f, 0.75f};
    float pieces = 1;

    bool operator==(const Material&) const = default;
};

struct MaterialKind {
    static constexpr const char* Folder = "materials";
    static constexpr const char* Ending = ".json";
};
using MaterialAsset = Asset<MaterialKind>;

/// Whatever is wrong in the file is reported as the field that names it is read.
template <>
struct TypeFor<MaterialAsset> : Type {
    std::string Name() const override { return "name from materials"; }
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override;
};

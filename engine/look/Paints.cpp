#include "engine/look/Paints.h"

#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/TextureSampler.h>

#include <bit>
#include <limits>

#include "cutout.mat.h"
#include "engine/look/CardNumbers.h"
#include "engine/look/Weathering.h"
#include "engine/maths/Numbers.h"
#include "flat.mat.h"
#include "ghost.mat.h"
#include "glass.mat.h"
#include "ground.mat.h"
#include "outline.mat.h"
#include "shining.mat.h"
#include "shiningTiles.mat.h"
#include "surface.mat.h"
#include "tiled.mat.h"
#include "veil.mat.h"
#include "water.mat.h"
#include "weathered.mat.h"

using filament::TextureSampler;
using filament::math::float2;
using filament::math::float3;
using filament::math::float4;
using Holds = Textures::Holds;
using Look = Material::Look;

namespace {

/// In the order of `Shader`.
constexpr MaterialCode Codes[] = {SurfaceCode, ShiningCode, WeatheredCode, TiledCode, ShiningTilesCode,
                                  GroundCode,  CutoutCode,  WaterCode,     GlassCode, FlatCode,
                                  VeilCode,    GhostCode,   OutlineCode};

/// Always four.
std::vector<GroundLayer> LayersOf(const Material& material) {
    std::vector<GroundLayer> layers = material.layers;
    layers.resize(4, layers.empty() ? GroundLayer() : layers.front());
    return layers;
}

std::array<TextureAsset, 4> ReliefsOf(const std::vector<GroundLayer>& layers) {
    return {layers[0].relief, layers[1].relief, layers[2].relief, layers[3].relief};
}

}  // namespace

Paints::Paints(filament::Engine& engine, Budget& budget, Textures& textures, Filter filter, bool isPlain)
    : engine(engine),
      budget(budget),
      textures(textures),
      filter(filter),
      isPlain(isPlain),
      white(Textures::Load(engine, Image(1, 1, {255, 255, 255}), Holds::Numbers)),
      level(Textures::Load(engine, Image(1, 1, {128, 128, 255}), Holds::Numbers)),
      red(Textures::Load(engine, Image(1, 1, {255, 0, 0, 0}), Holds::Numbers)) {}

std::shared_ptr<const LoadedPaint> Paints::Of(const Material& material) {
    return Find({ShaderFor(material), material});
}

std::vector<const SideTask<Image>*> Paints::Expect(const Material& material) {
    std::vector<const SideTask<Image>*> all;
    const auto expect = [&](const TextureAsset& map, Holds holds) {
        if (!map.IsNone())
            all.push_back(textures.Expect(map, holds));
    };
    expect(material.colourMap, Holds::Colours);
    expect(material.glowMap, Holds::Colours);
    if (material.look == Look::Ground) {
        all.push_back(textures.Expect(ReliefsOf(LayersOf(material))));
        expect(material.weightMap, Holds::Numbers);
        expect(material.shadeMap, Holds::Colours);
    }
    if (!isPlain)
        expect(material.surfaceMap, Holds::Numbers);
    if (!isPlain || material.look == Look::Water)
        expect(material.normalMap, Holds::Numbers);
    std::erase(all, nullptr);
    return all;
}

std::shared_ptr<const LoadedPaint> Paints::Outline(Colour colour, float width, bool throughWalls) {
    return Find({Shader::Outline, {.onTop = throughWalls, .colour = colour}, width});
}

std::size_t Paints::Hash::operator()(const Recipe& recipe) const {
    const Material& its = recipe.material;
    std::size_t hash = std::hash<std::string>()(its.colourMap.name);
    for (const float number : {its.colour.r, its.colour.g, its.colour.b, its.colour.a, its.glow, its.fill,
                               its.dissolve, its.offset.x, its.offset.y})
        hash = hash * 31 + std::bit_cast<std::uint32_t>(number + 0.0f);
    return hash;
}

Paints::Shader Paints::ShaderFor(const Material& material) const {
    switch (material.look) {
        case Look::Solid:
            return material.dissolve > 0 ? Shader::Cutout
                   : material.tileSize > 0
                       ? (isPlain && material.glow > 0 ? Shader::ShiningTiles : Shader::Tiled)
                   : material.outdoors != Material::Outdoors::No ? Shader::Weathered
                   : isPlain && material.glow > 0                ? Shader::Shining
                                                                 : Shader::Surface;
        case Look::Ground:
            return Shader::Ground;
        case Look::Cutout:
            return Shader::Cutout;
        case Look::Water:
            return Shader::Water;
        case Look::Glass:
            return Shader::Glass;
        case Look::Flat:
            return Shader::Flat;
        case Look::Ghost:
            return Shader::Ghost;
        default:
            return Shader::Veil;
    }
}

std::shared_ptr<const LoadedPaint> Paints::Find(const Recipe& recipe) {
    if (const auto found = mixed.find(recipe); found != mixed.end())
        return found->second.lock();
    if (recipe != recipe)  // it holds something that is no number, and could never be found again
        return Mix(recipe);
    std::unique_ptr<LoadedPaint> fresh = Mix(recipe);
    auto& [key, entry] = *mixed.try_emplace(recipe).first;
    const std::shared_ptr<const LoadedPaint> paint(fresh.release(), [this, &key](const LoadedPaint* unused) {
        delete unused;
        mixed.erase(mixed.find(key));
    });
    entry = paint;
    if (recipe.material.outdoors != Material::Outdoors::No &&
        (recipe.shader == Shader::Weathered || IsTiled(recipe.shader)))
        outdoors.emplace_back(paint, recipe.material.outdoors);
    if (recipe.shader == Shader::Water)
        waters.push_back(paint);
    return paint;
}

std::unique_ptr<LoadedPaint> Paints::Mix(const Recipe& recipe) {
    const Shader kind = recipe.shader;
    const Material& material = recipe.material;
    Owned<filament::Material>& shader = shaders[std::size_t(kind)];
    if (!shader)
        shader = Codes[std::size_t(kind)].Load(engine, isPlain);

    std::unique_ptr<LoadedPaint> paint(
        new LoadedPaint{.share = {budget, 1},
                        .mix = Own(engine, shader->createInstance()),
                        .isSeenThrough = kind == Shader::Water || kind == Shader::Glass ||
                                         kind == Shader::Veil || kind == Shader::Ghost,
                        .isOnTop = material.onTop,
                        .isLight = material.look == Look::Glow,
                        .isWeathered = kind == Shader::Weathered});
    if (material.onTop) {
        paint->mix->setDepthCulling(false);
        paint->mix->setDepthWrite(false);
    }
    if (material.look == Look::Solid && material.colour.a == 0) {
        paint->mix->setColorWrite(false);
        paint->mix->setDepthWrite(false);
    }
    if (material.bothSides)
        paint->mix->setCullingMode(filament::MaterialInstance::CullingMode::NONE);
    if (kind == Shader::Outline) {
        paint->mix->setParameter("colour", Floats(material.colour));
        paint->mix->setParameter("width", recipe.width / 1000);
        return paint;
    }
    if (kind == Shader::Water) {
        SetWater(*paint, material);
        return paint;
    }
    SetMap(*paint, "colourMap", material.colourMap, Holds::Colours, white, material.repeats);
    const bool liesInWorld = (IsTiled(kind) || kind == Shader::Ground) && material.tileSize > 0;
    const Vector2 tiling = material.tiling / (liesInWorld ? material.tileSize : 1);
    paint->mix->setParameter("placing", float4{tiling.x, tiling.y, material.offset.x, material.offset.y});
    if (kind == Shader::Ground)
        SetGround(*paint, material);
    else if (kind <= Shader::Glass)
        SetLit(*paint, recipe);
    else
        SetUnlit(*paint, recipe);
    return paint;
}

void Paints::SetLit(LoadedPaint& paint, const Recipe& recipe) {
    const Material& material = recipe.material;
    filament::MaterialInstance& mix = *paint.mix;
    mix.setParameter("colour", Floats(LightOf(material.colour), material.colour.a));
    if (mix.getMaterial()->hasParameter("glow")) {
        const Colour glow =
            LightOf(material.glowColour) == Vector3::Zero ? material.colour : material.glowColour;
        mix.setParameter("glow", Floats(LightOf(glow) * material.glow));
        SetMap(paint, "glowMap", material.glowMap, Holds::Colours, white, material.repeats);
    }
    if (recipe.shader == Shader::Cutout) {
        mix.setParameter("dissolve", Floats(LightOf(material.dissolveColour), material.dissolve));
        mix.setParameter("hasHoles", material.look == Look::Cutout ? 1.0f : 0.0f);
    }
    if (IsTiled(recipe.shader))
        mix.setParameter("dip", material.dip);
    if (isPlain) {
        if (IsTiled(recipe.shader))
            mix.setParameter("grain", material.crevices);
        return GiveLamps(mix);
    }

    SetMap(paint, "surfaceMap", material.surfaceMap, Holds::Numbers, white, material.repeats);
    SetMap(paint, "normalMap", material.normalMap, Holds::Numbers, level, material.repeats);
    mix.setParameter("finish", float3{material.crevices, material.roughness, material.metal});
    mix.setDoubleSided(material.bothSides);
    if (recipe.shader == Shader::Tiled)
        mix.setParameter("sharpening", filter == Filter::Sharp ? 0.0f : 1.1f);
}

void Paints::SetGround(LoadedPaint& paint, const Material& material) {
    const std::vector<GroundLayer> layers = LayersOf(material);
    std::array<float4, 4> highs, lows;
    float4 depths, glows;
    for (std::size_t i = 0; i < layers.size(); i++) {
        highs[i] = Floats(LightOf(layers[i].colour), layers[i].roughness);
        lows[i] = Floats(LightOf(layers[i].deepColour), layers[i].roughness);
        depths[i] = layers[i].depth;
        glows[i] = layers[i].glow;
    }
    SetMap(paint, "reliefMap", textures.Pack(ReliefsOf(layers), paint.textures.emplace_back()),
           Holds::Numbers, white, true);
    SetMap(paint, "weightMap", material.weightMap, Holds::Numbers, red, false);
    SetMap(paint, "shadeMap", material.shadeMap, Holds::Colours, white, false);

    filament::MaterialInstance& mix = *paint.mix;
    mix.setParameter("rockColour", Floats(LightOf(material.colour)));
    mix.setParameter("highs", highs.data(), highs.size());
    mix.setParameter("lows", lows.data(), lows.size());
    mix.setParameter("glows", glows);
    mix.setParameter("layerScale", 1 / material.layerSize);
    mix.setParameter("rockBelow", std::cos(material.rockSlope * ToRadians));
    if (isPlain) {
        mix.setParameter("colour", float4(1));
        return GiveLamps(mix);
    }

    SetMap(paint, "normalMap", material.normalMap, Holds::Numbers, level, true);
    mix.setParameter("depths", depths);
    mix.setParameter("rockRoughness", material.roughness);
    mix.setParameter("sharpening", filter == Filter::Sharp ? 0.0f : 1.1f);
}

void Paints::SetWater(LoadedPaint& paint, const Material& material) {
    paint.mix->setParameter("colour", Floats(LightOf(material.colour), material.colour.a));
    paint.mix->setParameter("waves", float2{1 / std::max(material.tileSize, 0.1f), material.roughness});
    SetMap(paint, "normalMap", material.normalMap, Holds::Numbers, level, true);
    if (isPlain)
        GiveLamps(*paint.mix);
}

void Paints::SetLamps(std::vector<PlainLamp> now) {
    if (std::exchange(lamps, now) == now)
        return;
    for (const auto& [recipe, paint] : mixed)
        if (recipe.shader <= Shader::Glass)
            GiveLamps(*paint.lock()->mix);
}

void Paints::FollowClimate() {
    std::erase_if(outdoors, [](const auto& entry) { return entry.first.expired(); });
    for (const auto& [paint, kind] : outdoors) {
        const auto weather = WeatheringOf(kind);
        paint.lock()->mix->setParameter("weather", weather.data(), weather.size());
    }
    std::erase_if(waters, [](const auto& paint) { return paint.expired(); });
    for (const auto& paint : waters)
        paint.lock()->mix->setParameter("drift", DriftOfWaves());
}

void Paints::GiveLamps(filament::MaterialInstance& mix) const {
    const PlainLamp dark{};
    mix.setParameter("lampCount", std::int32_t(std::max(lamps.size(), std::size_t(1))));
    mix.setParameter("lamps", lamps.empty() ? dark.data() : lamps.front().data(),
                     std::max(lamps.size(), std::size_t(1)) * dark.size());
}

void Paints::SetUnlit(LoadedPaint& paint, const Recipe& recipe) {
    const Material& material = recipe.material;
    filament::MaterialInstance& mix = *paint.mix;
    mix.setParameter("colour", Floats(material.colour));
    mix.setParameter("brightness", 1 + material.glow);
    if (recipe.shader == Shader::Flat)
        mix.setParameter("highestEyes",
                         material.hiddenAbove > 0 ? material.hiddenAbove : std::numeric_limits<float>::max());
    if (recipe.shader == Shader::Ghost)
        mix.setParameter("clearance", material.clearance);
    if (recipe.shader != Shader::Veil)
        return;
    mix.setParameter("adds", material.look == Look::Glow ? 1.0f : 0.0f);
    mix.setParameter("fill", material.fill);
    mix.setParameter("pieces", material.look == Look::Bar ? std::max(material.pieces, 1.0f) : 0.0f);
    mix.setParameter("emptyColour", Floats(material.emptyColour));
}

void Paints::SetMap(LoadedPaint& paint, const char* name, const TextureAsset& map, Holds holds,
                    const LoadedTexture& otherwise, bool repeats) {
    using Smaller = TextureSampler::MinFilter;
    using Wrap = TextureSampler::WrapMode;
    TextureSampler sampler(TextureSampler::MagFilter::NEAREST);
    if (!map.IsNone()) {
        sampler = {filter == Filter::Quick ? Smaller::LINEAR_MIPMAP_NEAREST : Smaller::LINEAR_MIPMAP_LINEAR,
                   TextureSampler::MagFilter::LINEAR, repeats ? Wrap::REPEAT : Wrap::CLAMP_TO_EDGE};
        sampler.setAnisotropy(filter == Filter::Sharp ? 8 : 1);
    }
    paint.textures.push_back(map.IsNone() ? otherwise : textures.Of(map, holds));
    paint.mix->setParameter(name, paint.textures.back().get(), sampler);
}

/*
 * Draws the background as one large triangle whose material gets all it needs through parameters.
 * `Show` reloads the panorama only when its source has changed, then passes on the suns and calls
 * `ShowPlanet`, which in turn calls `ShowAirBefore`. That last step reads pixels of `shown`, so
 * the panorama has to be settled first. All methods write to the material's default instance, the
 * one that the triangle is built with, so a value stays until the next call replaces it.
 */
#include "engine/look/SkyDome.h"

#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderableManager.h>
#include <filament/Scene.h>
#include <filament/Skybox.h>
#include <filament/TextureSampler.h>
#include <filament/VertexBuffer.h>

#include "engine/look/CardNumbers.h"
#include "engine/look/Figure.h"
#include "engine/maths/Numbers.h"
#include "sky.mat.h"

using filament::IndexBuffer;
using filament::TextureSampler;
using filament::VertexBuffer;
using filament::math::float3;
using filament::math::float4;

// The members are built in the order of the header, not of this list: `holds` and the material
// come before the buffers.
SkyDome::SkyDome(filament::Engine& engine, filament::Scene& scene, bool isPlain)
    : engine(engine),
      scene(scene),
      holds(isPlain ? Textures::Holds::Numbers : Textures::Holds::Colours),
      material(SkyCode.Load(engine, isPlain)),
      points(Own(engine,
                 VertexBuffer::Builder()
                     .vertexCount(3)
                     .bufferCount(1)
                     .attribute(filament::VertexAttribute::POSITION, 0, VertexBuffer::AttributeType::FLOAT4)
                     .build(engine))),
      triangle(
          Own(engine,
              IndexBuffer::Builder().indexCount(3).bufferType(IndexBuffer::IndexType::USHORT).build(engine))),
      entity(engine),
      clear(Own(engine, filament::Skybox::Builder().color({0, 0, 0, 0}).build(engine))) {
    // The empty skybox and the triangle lie on different layers, so that a view chooses between
    // them by its layer mask.
    clear->setLayerMask(0xFF, ClearLayer);
    scene.setSkybox(clear.get());
    // One triangle over the whole picture, as far away as can be.
    points->setBufferAt(engine, 0,
                        Upload<VertexBuffer::BufferDescriptor>(
                            std::vector<float4>{{-1, -1, 1, 1}, {3, -1, 1, 1}, {-1, 3, 1, 1}}));
    // The long side, from (3, -1) to (-1, 3), passes through the corner (1, 1), so the square from
    // -1 to 1 is covered entirely.
    triangle->setBuffer(engine, Upload<IndexBuffer::BufferDescriptor>(std::vector<std::uint16_t>{0, 1, 2}));
    // No bounding box is given. Filament accepts that only because culling and both kinds of
    // shadows are off.
    filament::RenderableManager::Builder(1)
        .geometry(0, filament::RenderableManager::PrimitiveType::TRIANGLES, points.get(), triangle.get())
        .material(0, material->getDefaultInstance())
        .culling(false)
        .castShadows(false)
        .receiveShadows(false)
        .priority(std::uint8_t(Outfit::Turn::Sky))
        .layerMask(0xFF, SkyLayer)
        .build(engine, entity);
    scene.addEntity(entity);
}

// The scene has to let go of the entity and the skybox while they still exist; the members are
// destroyed after this body.
SkyDome::~SkyDome() {
    scene.remove(entity);
    scene.setSkybox(nullptr);
}

void SkyDome::Show(const Heavens& heavens) {
    const Air& air = heavens.air;
    filament::MaterialInstance& mix = *material->getDefaultInstance();
    // Empty when there is a ready picture. Otherwise the colours and clouds are compared by value,
    // so that other changes to the air, such as the strength of its light, cause no new painting.
    const std::optional<Sky> toPaint = heavens.sky ? std::optional<Sky>() : Sky(air);
    // The first call gets in here either way: a given picture differs from null, and a sky to
    // paint differs from none.
    if (picture != heavens.sky || painted != toPaint) {
        picture = heavens.sky;
        painted = toPaint;
        shown = picture ? picture : std::make_shared<const Image>(painted->Painted());
        panorama = Textures::Load(engine, shown, holds, Textures::Sizes::One);
        TextureSampler sampler(TextureSampler::MagFilter::LINEAR);
        // The left and right edges of the panorama are the same direction, so filtering has to run
        // across them. Top and bottom stay clamped.
        sampler.setWrapModeS(TextureSampler::WrapMode::REPEAT);
        mix.setParameter("panorama", panorama.get(), sampler);
    }
    mix.setParameter("strength", air.skyLight);
    mix.setParameter("isFoggy", air.IsIndoors() ? 0.0f : 1.0f);
    mix.setParameter("sunHaze", air.sunHaze);

    std::array<float4, 2> places, lights;
    for (std::size_t i = 0; i < heavens.suns.size(); i++) {
        const Heavens::Sun& sun = heavens.suns[i];
        // The fourth number is the sun's radius as an angle: a size of 2 degrees gives 1 degree,
        // about 0.0175.
        places[i] = Floats(ToCard(sun.toward), sun.size / 2 * ToRadians);
        lights[i] = Floats(LightOf(sun.colour), sun.strength);
    }
    mix.setParameter("sunPlaces", places.data(), places.size());
    mix.setParameter("sunLights", lights.data(), lights.size());
    ShowPlanet(heavens);
}

void SkyDome::ShowPlanet(const Heavens& heavens) {
    filament::MaterialInstance& mix = *material->getDefaultInstance();
    // The test for a missing texture matters on the first call: without a map, null equals null,
    // yet the material still needs a texture. One white pixel serves then.
    if (!planetMap || planetPicture != heavens.planetMap) {
        planetPicture = heavens.planetMap;
        planetMap = Textures::Load(
            engine, planetPicture ? planetPicture : std::make_shared<const Image>(1, 1, Pixel{255, 255, 255}),
            holds);
        mix.setParameter(
            "planetMap", planetMap.get(),
            {TextureSampler::MinFilter::LINEAR_MIPMAP_LINEAR, TextureSampler::MagFilter::LINEAR});
    }
    // Without a planet the size is 0, which makes the sine of its radius below 0 as well.
    const PlanetLook planet = heavens.planet.value_or(PlanetLook{.size = 0});
    const Quaternion turn = heavens.toPlanet;
    mix.setParameter("planetRight", Floats(ToCard(turn.Right())));
    mix.setParameter("planetUp", Floats(ToCard(turn.Up())));
    // The fourth number is the sine of half the angle that the planet takes up: 60 degrees give
    // sin 30° = 0.5.
    mix.setParameter("planetPlace", Floats(ToCard(turn.Forward()), std::sin(planet.size / 2 * ToRadians)));
    mix.setParameter("planetColour", Floats(LightOf(planet.colour), planet.haze));
    mix.setParameter("planetAir", Floats(LightOf(planet.air)));
    mix.setParameter("planetLight", Floats(planet.lightFrom.Normalized()));
    const float tilt = planet.ringTilt * ToRadians;
    mix.setParameter("ringTilt", filament::math::float2{std::cos(tilt), std::sin(tilt)});
    mix.setParameter("planetRings", Floats(LightOf(planet.rings), planet.rings.a));
    ShowAirBefore(planet, turn);
}

// Takes 32 samples of the panorama on a ring around the planet and fits them with a mean and two
// slopes, so that light at an angle is about `middle` + cos * `toRight` + sin * `toTop`. Light of
// 1 + 0.5 * cos, for example, gives a middle of 1 and a `toRight` of 0.5.
void SkyDome::ShowAirBefore(const PlanetLook& planet, const Quaternion& turn) {
    constexpr int Samples = 32;
    // The radius would be 0.5 of the size; 0.55 puts the ring just outside the edge. The limit of
    // 80 degrees, reached at a size of about 145, keeps the tangent from running off towards 90.
    const float reach = std::tan(std::min(planet.size * 0.55f, 80.0f) * ToRadians);
    Vector3 middle, toRight, toTop;
    for (int i = 0; i < Samples; ++i) {
        const float angle = 2 * Pi * float(i) / Samples, right = std::cos(angle), up = std::sin(angle);
        const Vector3 way = (turn * Vector3{right * reach, up * reach, 1}).Normalized();
        // The reverse of the directions in `Sky::Painted`: straight ahead on the horizon is (0.5,
        // 0.5).
        const Vector2 place{std::atan2(way.x, way.z) / (2 * Pi) + 0.5f, std::asin(way.y) / Pi + 0.5f};
        // A direction exactly behind gives a place of 1, which would be one pixel past the end.
        const Pixel seen = shown->At(std::min(int(place.x * float(shown->Width())), shown->Width() - 1),
                                     std::min(int(place.y * float(shown->Height())), shown->Height() - 1));
        const Vector3 light =
            LightOf({float(seen.r) / 255, float(seen.g) / 255, float(seen.b) / 255}) / Samples;
        // Each sample was divided by their number, so this sum is the mean. The slopes need the
        // factor 2 because the mean of a squared cosine is 1/2.
        middle += light;
        toRight += light * (2 * right);
        toTop += light * (2 * up);
    }
    filament::MaterialInstance& mix = *material->getDefaultInstance();
    const std::array<float3, 3> air{Floats(middle), Floats(toRight), Floats(toTop)};
    mix.setParameter("airBefore", air.data(), air.size());
}

void SkyDome::SetBackground(const Sight& sight) {
    const Lens& lens = sight.lens;
    const Colour plain = lens.backgroundColour;
    filament::MaterialInstance& mix = *material->getDefaultInstance();
    // The fourth number is a switch, not an opacity: 1 shows the plain colour. It belongs to one
    // sight, so it has to be set again when another is drawn.
    mix.setParameter("plain",
                     float4{plain.r, plain.g, plain.b, lens.background == Lens::Background::Colour ? 1 : 0});
    mix.setParameter("isForEye", sight.head ? 1.0f : 0.0f);
}

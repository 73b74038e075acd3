/*
 * Turns the suns and the sky into what Filament draws with: a directional light for the first sun,
 * and an indirect light of nine harmonics and a blurred cube map. Shine sets the sun and reduces
 * the heavens to a Source; if that differs from the last one, Gather works out harmonics and
 * pixels, at once or in a side task. Take keeps the harmonics and has Mirror upload the pixels.
 * Then Shine adds the second sun and builds the indirect light anew.
 */
#include "engine/look/FarLight.h"

#include <filament/IndirectLight.h>
#include <filament/LightManager.h>
#include <filament/Scene.h>
#include <filament/Texture.h>

#include <algorithm>
#include <bit>
#include <vector>

#include "engine/look/CardNumbers.h"
#include "engine/maths/Numbers.h"

using filament::LightManager;
using filament::Texture;
using filament::math::float3;

namespace {

/// Pixels along each side of the six pictures that are mirrored.
constexpr std::uint32_t Size = 64;

/// The directions across, down and ahead of each of the six pictures, as the card has them.
struct Face {
    Vector3 across, down, ahead;
};
// Gather writes its pixels in this order and Mirror hands them over in equal blocks, so it must
// stay that of a cube map: +x, -x, +y, -y, +z, -z.
constexpr std::array<Face, 6> Faces{{
    {{0, 0, -1}, {0, -1, 0}, {1, 0, 0}},
    {{0, 0, 1}, {0, -1, 0}, {-1, 0, 0}},
    {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}},
    {{1, 0, 0}, {0, 0, -1}, {0, -1, 0}},
    {{1, 0, 0}, {0, -1, 0}, {0, 0, 1}},
    {{-1, 0, 0}, {0, -1, 0}, {0, 0, -1}},
}};

/// Four pixels around a direction, so that a single star does not light the land.
Vector3 LightIn(const Image& picture, Vector3 direction) {
    const float u = std::atan2(direction.x, direction.z) / (2 * Pi) + 0.5f;
    const float v = std::asin(std::clamp(direction.y, -1.0f, 1.0f)) / Pi + 0.5f;
    Vector3 sum;
    for (const Vector2 aside : {Vector2{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) {
        // Sideways the picture goes round, so u wraps; up and down it ends, so v is clamped. A v
        // of 1 gives a row one past the last, hence the min below.
        const int x = int(Repeat(u + aside.x / (16 * Size), 1) * float(picture.Width()));
        const int y = int(Clamp01(v + aside.y / (8 * Size)) * float(picture.Height()));
        const Pixel pixel = picture.At(std::min(x, picture.Width() - 1), std::min(y, picture.Height() - 1));
        sum += Vector3{float(pixel.r), float(pixel.g), float(pixel.b)} / (4 * 255);
    }
    return LightOf({sum.x, sum.y, sum.z});
}

/// As in sky.mat.
float Haze(float toward) {
    toward = std::max(toward, 0.0f);
    return std::pow(toward, 9.0f) * 0.35f + std::pow(toward, 63.0f) * 0.8f + std::pow(toward, 441.0f) * 2;
}

/// Adds light from a direction on the card to nine terms that tell how bright a white surface is, whichever
/// way it faces.
void AddLight(std::array<float3, 9>& terms, Vector3 from, Vector3 light) {
    // The factors already hold the spread of light over a matt surface, in the order that Filament
    // expects. A check: light of 1 from the whole sphere gives the first term 4 * Pi / (4 * Pi) =
    // 1, while the others cancel out.
    const auto [x, y, z] = from;
    const float shares[] = {1,
                            2 * y,
                            2 * z,
                            2 * x,
                            15.0f / 4 * y * x,
                            15.0f / 4 * y * z,
                            5.0f / 16 * (3 * z * z - 1),
                            15.0f / 4 * z * x,
                            15.0f / 16 * (x * x - y * y)};
    for (std::size_t i = 0; i < terms.size(); i++)
        terms[i] += Floats(light) * (shares[i] / (4 * Pi));
}

}  // namespace

FarLight::FarLight(filament::Engine& engine, filament::Scene& scene)
    : engine(engine), scene(scene), sun(engine) {
    LightManager::Builder(LightManager::Type::DIRECTIONAL).castShadows(true).build(engine, sun);
}

FarLight::~FarLight() {
    // The scene holds plain pointers, so it must let go before the members are destroyed after
    // this body.
    scene.setIndirectLight(nullptr);
    scene.remove(sun);
}

bool FarLight::Shine(const Heavens& heavens, bool mayWait) {
    const auto& [first, second] = heavens.suns;
    LightManager& lights = engine.getLightManager();
    const LightManager::Instance light = lights.getInstance(sun);
    lights.setColor(light, Floats(LightOf(first.colour)));
    lights.setIntensity(light, first.strength);
    lights.setDirection(light, Floats(ToCard(-first.toward)));
    lights.setShadowCaster(light, first.shadows);
    if (first.strength > 0)
        scene.addEntity(sun);
    else
        scene.remove(sun);

    if (const Source wanted = SourceOf(heavens); std::exchange(source, wanted) != wanted) {
        gathering.reset();
        // The first time there is nothing to mirror yet, so even a caller who may wait has it
        // gathered here. Later the old light stays until the new one is done.
        if (mayWait && mirrored)
            gathering.emplace([wanted] { return Gather(wanted); });
        else
            Take(Gather(wanted));
    }
    if (gathering && (!mayWait || gathering->IsDone()))
        Take(std::exchange(gathering, std::nullopt)->Take());
    // The library knows one sun only; the second joins the light from all sides.
    const float strength = std::max(heavens.air.skyLight * heavens.air.ambientLight, 1e-3f);
    // A copy, or the second sun would be added again with each call.
    Harmonics both = harmonics;
    // The library multiplies the harmonics by the intensity, so this divides by it first: a sun of
    // 2 under a strength of 0.5 goes in as 4 and comes out as 2. The lower bound of strength
    // prevents a division by zero.
    AddLight(both, ToCard(second.toward), LightOf(second.colour) * (second.strength / strength));
    around = Own(engine, filament::IndirectLight::Builder()
                             .reflections(mirrored.get())
                             .irradiance(3, both.data())
                             .intensity(strength)
                             .build(engine));
    scene.setIndirectLight(around.get());
    return !gathering;
}

void FarLight::Take(Light light) {
    harmonics = light.harmonics;
    Mirror(std::move(light.pixels));
}

void FarLight::SetShadows(Quality::Shadows shadows) {
    LightManager::ShadowOptions options;
    options.mapSize = shadows == Quality::Shadows::High ? 2048 : 1024;
    options.shadowCascades = std::uint8_t(std::max(int(shadows), 1));
    options.cascadeSplitPositions[0] = shadows == Quality::Shadows::High ? 0.1f : 0.2f;
    options.cascadeSplitPositions[1] = 0.35f;
    options.stable = true;  // edges stay still while the head moves
    LightManager& lights = engine.getLightManager();
    lights.setShadowOptions(lights.getInstance(sun), options);
}

FarLight::Source FarLight::SourceOf(const Heavens& heavens) {
    const Air& air = heavens.air;
    // Indoors heavens.sky is passed over: without lightFrom the picture stays null, and Gather
    // takes the colours instead.
    Source source{heavens.lightFrom || air.IsIndoors() ? heavens.lightFrom : heavens.sky, Sky(air)};
    for (std::size_t i = 0; i < heavens.suns.size() && !air.IsIndoors(); i++) {
        // In steps, so that a sun can wander without this being gathered in every frame.
        const auto coarse = [](Vector3 v) {
            return Vector3{Snap(v.x, 0.04f), Snap(v.y, 0.04f), Snap(v.z, 0.04f)};
        };
        const Heavens::Sun& sun = heavens.suns[i];
        // Snapping changes the length, and Haze is sensitive to it: 1% too long would make its
        // narrowest part about 80 times as strong.
        source.toSuns[i] = coarse(sun.toward).Normalized();
        source.hazes[i] = coarse(LightOf(sun.colour) * (air.sunHaze * Clamp01(sun.strength / 6)));
    }
    return source;
}

// Touches neither the engine nor any member, which lets Shine run it in a side task.
FarLight::Light FarLight::Gather(const Source& source) {
    Light gathered;
    gathered.pixels.reserve(Faces.size() * Size * Size);
    for (const Face& face : Faces) {
        for (std::uint32_t i = 0; i < Size * Size; i++) {
            const float right = (float(i % Size) + 0.5f) * 2 / Size - 1,
                        low = (float(i / Size) + 0.5f) * 2 / Size - 1;
            const Vector3 onFace = face.ahead + face.across * right + face.down * low;
            const float distance = onFace.Length();
            // ToCard serves both ways, here from the card's directions and below back to them, so
            // it must remain its own inverse.
            const Vector3 from = ToCard(onFace / distance);
            Vector3 light = source.picture ? LightIn(*source.picture, from) : source.colours.LightFrom(from);
            for (std::size_t j = 0; j < source.hazes.size(); j++)
                if (source.hazes[j] != Vector3::Zero)
                    light += source.hazes[j] * Haze(Dot(from, source.toSuns[j]));
            gathered.pixels.push_back(light);
            // The part of the sphere that a pixel covers: its area of 4 / 4096, divided by the
            // distance squared and once more for its slant. Near the middle of a face that is
            // about 0.00098, in a corner about a fifth of it.
            const float solidAngle = 4 / (Size * Size * distance * distance * distance);
            AddLight(gathered.harmonics, ToCard(from), light * solidAngle);
        }
    }
    return gathered;
}

void FarLight::Mirror(std::vector<Vector3> pixels) {
    // Seven levels, from 64 pixels a side down to 1; the smaller ones get the blurrier pictures
    // that rougher surfaces mirror.
    mirrored = Own(engine, Texture::Builder()
                               .sampler(Texture::Sampler::SAMPLER_CUBEMAP)
                               .width(Size)
                               .height(Size)
                               .levels(std::uint8_t(std::bit_width(Size)))
                               .format(Texture::InternalFormat::R11F_G11F_B10F)
                               .build(engine));
    Texture::PrefilterOptions blur;
    blur.sampleCount = 32;
    blur.mirror = false;
    // Vector3 must stay three packed floats to fit the format; a face then takes 64 * 64 * 12 =
    // 49152 bytes.
    mirrored->generatePrefilterMipmap(
        engine,
        Upload<Texture::PixelBufferDescriptor>(std::move(pixels), Texture::Format::RGB, Texture::Type::FLOAT),
        Texture::FaceOffsets(Size * Size * sizeof(Vector3)), &blur);
}

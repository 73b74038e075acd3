#include "engine/look/SkyDome.h"

#include <filament-iblprefilter/IBLPrefilterContext.h>
#include <filament/Engine.h>
#include <filament/IndirectLight.h>
#include <filament/Scene.h>
#include <filament/Skybox.h>
#include <filament/Texture.h>

#include <array>
#include <bit>
#include <functional>
#include <thread>
#include <vector>

#include "engine/look/Upload.h"

using filament::Texture;

namespace {

// Pixels along each side of the six pictures, as they are seen and as they are reflected.
constexpr std::uint32_t Size = 256;
constexpr std::uint32_t ReflectedSize = 128;
constexpr std::uint8_t Blurs = 5;  // from a mirror to the roughest surface

/// The directions across, down and ahead of each of the six pictures, as the card has them.
struct Face {
    Vector3 across, down, ahead;
};
constexpr std::array<Face, 6> Faces{{
    {{0, 0, -1}, {0, -1, 0}, {1, 0, 0}},
    {{0, 0, 1}, {0, -1, 0}, {-1, 0, 0}},
    {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}},
    {{1, 0, 0}, {0, 0, -1}, {0, -1, 0}},
    {{1, 0, 0}, {0, -1, 0}, {0, 0, 1}},
    {{-1, 0, 0}, {0, -1, 0}, {0, 0, -1}},
}};

void PaintFace(const Sky& sky, const Face& face, Vector3* pixel) {
    for (std::uint32_t y = 0; y < Size; y++) {
        for (std::uint32_t x = 0; x < Size; x++) {
            const float right = (float(x) + 0.5f) * 2 / Size - 1, low = (float(y) + 0.5f) * 2 / Size - 1;
            *pixel++ = sky.LightFrom(ToCard(face.ahead + face.across * right + face.down * low).Normalized());
        }
    }
}

std::vector<Vector3> PaintFaces(const Sky& sky) {
    std::vector<Vector3> pixels(6 * Size * Size);
    std::array<std::jthread, 6> painters;  // together they are done before anybody sees the frame stutter
    for (std::size_t i = 0; i < painters.size(); i++)
        painters[i] = std::jthread(PaintFace, std::cref(sky), std::cref(Faces[i]), &pixels[i * Size * Size]);
    for (std::jthread& painter : painters)
        painter.join();
    return pixels;
}

}  // namespace

class SkyDome::Filter {
public:
    explicit Filter(filament::Engine& engine)
        : context(engine), blur(context, {.sampleCount = 64, .levelCount = Blurs}) {}

    IBLPrefilterContext context;
    IBLPrefilterContext::SpecularFilter blur;
    Texture* seen = nullptr;
    Texture* reflected = nullptr;
    filament::Skybox* box = nullptr;
    filament::IndirectLight* light = nullptr;
};

SkyDome::SkyDome(filament::Engine& engine, filament::Scene& scene)
    : engine(engine), scene(scene), filter(std::make_unique<Filter>(engine)) {}

SkyDome::~SkyDome() {
    TakeDown();
    engine.destroy(filter->reflected);
    engine.destroy(filter->seen);
}

void SkyDome::TakeDown() {
    scene.setSkybox(nullptr);
    scene.setIndirectLight(nullptr);
    engine.destroy(filter->box);
    engine.destroy(filter->light);
}

void SkyDome::Paint(const Sky& sky, float newStrength) {
    if (painted == sky && strength == newStrength)
        return;
    TakeDown();
    if (painted != sky)
        PaintTextures(sky);
    painted = sky;
    strength = newStrength;
    filter->box =
        filament::Skybox::Builder().environment(filter->seen).intensity(strength).showSun(true).build(engine);
    filter->light =
        filament::IndirectLight::Builder().reflections(filter->reflected).intensity(strength).build(engine);
    scene.setSkybox(filter->box);
    scene.setIndirectLight(filter->light);
}

void SkyDome::PaintTextures(const Sky& sky) {
    engine.destroy(filter->reflected);
    engine.destroy(filter->seen);
    const auto make = [&](std::uint32_t size, int levels, Texture::Usage more) {
        return Texture::Builder()
            .sampler(Texture::Sampler::SAMPLER_CUBEMAP)
            .width(size)
            .height(size)
            .levels(std::uint8_t(levels))
            .format(Texture::InternalFormat::R11F_G11F_B10F)
            .usage(Texture::Usage::SAMPLEABLE | Texture::Usage::COLOR_ATTACHMENT | more)
            .build(engine);
    };
    filter->seen = make(Size, std::bit_width(Size), Texture::Usage::UPLOADABLE);
    filter->reflected = make(ReflectedSize, Blurs, {});
    filter->seen->setImage(
        engine, 0,
        Upload<Texture::PixelBufferDescriptor>(PaintFaces(sky), Texture::Format::RGB, Texture::Type::FLOAT),
        Texture::FaceOffsets(Size * Size * sizeof(Vector3)));
    filter->blur(filter->seen, filter->reflected);
}

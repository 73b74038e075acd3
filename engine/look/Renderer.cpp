#include "engine/look/Renderer.h"

#include <backend/PixelBufferDescriptor.h>
#include <filament/Camera.h>
#include <filament/ColorGrading.h>
#include <filament/Engine.h>
#include <filament/LightManager.h>
#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderTarget.h>
#include <filament/RenderableManager.h>
#include <filament/Renderer.h>
#include <filament/Scene.h>
#include <filament/SwapChain.h>
#include <filament/Texture.h>
#include <filament/TransformManager.h>
#include <filament/View.h>
#include <filament/Viewport.h>
#include <math/mat4.h>
#include <utils/EntityManager.h>

#include <functional>
#include <map>
#include <stdexcept>
#include <unordered_map>

#include "engine/look/Graphics.h"
#include "engine/look/Light.h"
#include "engine/look/LoadedMesh.h"
#include "engine/look/Screen.h"
#include "engine/look/SkyDome.h"
#include "engine/look/SolidMesh.h"
#include "engine/look/Upload.h"
#include "engine/maths/Numbers.h"
#include "engine/models/ModelFile.h"

using filament::LightManager;
using filament::math::float3;
using filament::math::float4;
using filament::math::mat4f;
using utils::Entity;

namespace {

constexpr std::uint8_t SurfaceMaterial[] = {
#include "surface.inc"
};

constexpr float ShadowReach = 120;

/// The library crashes when it has given out some more handles than this. Each part of a thing takes one, and
/// so does each paint that is not shared.
constexpr std::size_t MostHandles = 10000;

float3 ToFloats(Vector3 v) {
    return {v.x, v.y, v.z};
}

float4 Column(Vector3 v, float last) {
    return {v.x, v.y, v.z, last};
}

/// Both spaces of a place, the inner and the outer one, are ours and become the card's.
mat4f PlaceOnCard(const Matrix& place) {
    return {Column(ToCard(-place.right), 0), Column(ToCard(place.up), 0), Column(ToCard(place.forward), 0),
            Column(ToCard(place.origin), 1)};
}

/// The library ends the whole program when it finds no screen, so look first.
std::shared_ptr<void> NeedScreen() {
    std::shared_ptr<void> screen = OpenScreen();
    if (!screen)
        throw std::runtime_error(
            "There are no graphics: no screen can be reached. Start this on a desktop, or run it without "
            "pictures.");
    return screen;
}

}  // namespace

/// Everything that the renderer's library holds for us.
class Renderer::Stage {
public:
    Stage(std::filesystem::path models, void* window, void* sharedContext);
    ~Stage();

    /// What a thing holds, apart from what it shares with others.
    struct Own {
        std::unique_ptr<LoadedMesh> mesh;
        std::shared_ptr<filament::MaterialInstance> paint;
        std::size_t handles = 0;
    };

    static Entity EntityOf(Thing thing) { return Entity::import(int(thing)); }
    Thing Add(Entity entity);
    Thing Add(const LoadedMesh& mesh, const LoadedMesh::Paints& paints, Own own);
    void Remove(Thing thing);

    void Grade(float contrast, float saturation);
    void Aim(const Lens& lens, const Matrix& place, int width, int height);
    /// After the camera's projection is set.
    void Look(const Lens& lens, const Matrix& place, int width, int height);
    void Render(Layers layers);
    void Draw(const Lens& lens, const Eye& eye, Layers layers);

    std::filesystem::path models;
    std::shared_ptr<void> screen = NeedScreen();
    filament::Engine& engine;
    filament::Renderer* renderer;
    filament::Scene* scene;
    filament::View* view;
    filament::Camera* camera;
    filament::Material* material;
    filament::ColorGrading* grading = nullptr;
    filament::SwapChain* window = nullptr;
    std::unique_ptr<SkyDome> dome;
    std::map<std::string, std::unique_ptr<LoadedMesh>> meshes;
    std::map<Solid, std::unique_ptr<LoadedMesh>> solids;
    std::unordered_map<Thing, Own> owns;
    std::size_t handles = 0;
    Entity eye;
    Entity sunLamp;
    Air air;
    SunLight sun;
    Vector3 sunDirection = Quaternion::Euler(35, 130, 0).Forward();
};

Renderer::Stage::Stage(std::filesystem::path models, void* handle, void* sharedContext)
    : models(std::move(models)),
      engine(StartGraphics(sharedContext)),
      renderer(engine.createRenderer()),
      scene(engine.createScene()),
      view(engine.createView()),
      material(filament::Material::Builder().package(SurfaceMaterial, sizeof(SurfaceMaterial)).build(engine)),
      dome(std::make_unique<SkyDome>(engine, *scene)) {
    if (handle)
        window = engine.createSwapChain(handle);
    eye = engine.getEntityManager().create();
    camera = engine.createCamera(eye);
    view->setScene(scene);
    view->setCamera(camera);
    view->setSampleCount(4);
    sunLamp = engine.getEntityManager().create();
    LightManager::ShadowOptions shadows;
    shadows.mapSize = 2048;
    shadows.shadowCascades = 3;
    shadows.cascadeSplitPositions[0] = 0.1f;
    shadows.cascadeSplitPositions[1] = 0.35f;
    LightManager::Builder(LightManager::Type::SUN)
        .shadowOptions(shadows)
        .castShadows(true)
        .build(engine, sunLamp);
    scene->addEntity(sunLamp);
}

Renderer::Stage::~Stage() {
    while (!owns.empty())
        Remove(owns.begin()->first);
    meshes.clear();
    solids.clear();
    dome.reset();
    engine.destroy(material);
    engine.destroy(view);
    engine.destroy(grading);
    engine.destroy(sunLamp);
    engine.destroyCameraComponent(eye);
    engine.destroy(scene);
    engine.destroy(renderer);
    engine.destroy(window);
    filament::Engine::destroy(&engine);
}

Renderer::Thing Renderer::Stage::Add(Entity entity) {
    engine.getTransformManager().create(entity);
    scene->addEntity(entity);
    return Thing(entity.getId());
}

Renderer::Thing Renderer::Stage::Add(const LoadedMesh& mesh, const LoadedMesh::Paints& paints, Own own) {
    own.handles = paints.size() + (own.paint ? 1 : 0);
    if (handles + own.handles > MostHandles)
        throw std::runtime_error(
            "There are too many things to draw. Remove some, or join the parts of their models.");
    handles += own.handles;
    const Entity entity = engine.getEntityManager().create();
    mesh.Dress(entity, paints);
    const Thing thing = Add(entity);
    owns[thing] = std::move(own);
    return thing;
}

void Renderer::Stage::Remove(Thing thing) {
    const Entity entity = EntityOf(thing);
    scene->remove(entity);
    engine.destroy(entity);
    engine.getEntityManager().destroy(entity);
    if (const auto own = owns.find(thing); own != owns.end()) {
        handles -= own->second.handles;
        owns.erase(own);
    }
}

void Renderer::Stage::Grade(float contrast, float saturation) {
    const auto old = grading;
    grading = filament::ColorGrading::Builder()
                  .toneMapping(filament::ColorGrading::ToneMapping::ACES)
                  .contrast(contrast)
                  .saturation(saturation)
                  .build(engine);
    view->setColorGrading(grading);
    engine.destroy(old);
}

void Renderer::Stage::Aim(const Lens& lens, const Matrix& place, int width, int height) {
    if (width <= 0 || height <= 0)
        throw std::invalid_argument("A picture must be at least one pixel wide and high.");
    camera->setProjection(lens.fieldOfView, double(width) / height, lens.nearest, lens.farthest);
    Look(lens, place, width, height);
}

void Renderer::Stage::Look(const Lens& lens, const Matrix& place, int width, int height) {
    dome->Paint(Sky(air, sun, -sunDirection), air.skyLight);
    view->setViewport({0, 0, std::uint32_t(width), std::uint32_t(height)});
    // The library spreads its shadow maps as far as the far plane that it is told, and shadows blur and
    // vanish with the real one. What lies beyond is drawn all the same.
    camera->setCustomProjection(camera->getProjectionMatrix(), camera->getCullingProjectionMatrix(),
                                lens.nearest, std::min(lens.farthest, ShadowReach));
    // The library's cameras look along -z.
    camera->setModelMatrix(
        mat4f{Column(ToCard(place.right.Normalized()), 0), Column(ToCard(place.up.Normalized()), 0),
              Column(ToCard(-place.forward.Normalized()), 0), Column(ToCard(place.origin), 1)});
    camera->setExposure(1, 1.2f * std::exp2(air.exposure), 100);
}

void Renderer::Stage::Render(Layers layers) {
    renderer->render(view);
    for (const std::unique_ptr<Layer>& layer : layers)
        layer->DrawOver(*renderer);
}

void Renderer::Stage::Draw(const Lens& lens, const Eye& eye, Layers layers) {
    const std::unique_ptr<filament::Texture, std::function<void(filament::Texture*)>> texture(
        filament::Texture::Builder()
            .width(std::uint32_t(eye.width))
            .height(std::uint32_t(eye.height))
            .format(filament::Texture::InternalFormat::RGBA8)
            .usage(filament::Texture::Usage::COLOR_ATTACHMENT | filament::Texture::Usage::SAMPLEABLE)
            .import(std::intptr_t(eye.texture))
            .build(engine),
        [this](filament::Texture* old) { engine.destroy(old); });
    const std::unique_ptr<filament::RenderTarget, std::function<void(filament::RenderTarget*)>> target(
        filament::RenderTarget::Builder().texture(filament::RenderTarget::COLOR, texture.get()).build(engine),
        [this](filament::RenderTarget* old) { engine.destroy(old); });
    const double near = lens.nearest;
    camera->setProjection(filament::Camera::Projection::PERSPECTIVE, eye.left * near, eye.right * near,
                          eye.bottom * near, eye.top * near, near, lens.farthest);
    Look(lens, eye.place, eye.width, eye.height);
    for (const std::unique_ptr<Layer>& layer : layers)
        layer->Prepare({.place = eye.place, .width = eye.width, .height = eye.height, .isScreen = false});
    view->setRenderTarget(target.get());
    renderer->render(view);
    view->setRenderTarget(nullptr);
}

Renderer::Renderer(std::filesystem::path models) : Renderer(std::move(models), nullptr) {}

Renderer::Renderer(std::filesystem::path models, void* window, void* sharedContext)
    : stage(std::make_unique<Stage>(std::move(models), window, sharedContext)) {
    SetSun({}, stage->sunDirection);
    SetAir({});
}

Renderer::~Renderer() = default;

Renderer::Thing Renderer::AddModel(const std::string& name, Colour accent) {
    std::unique_ptr<LoadedMesh>& mesh = stage->meshes[name];
    if (!mesh)
        mesh = std::make_unique<LoadedMesh>(stage->engine, *stage->material,
                                            ReadModelFile(stage->models / (name + ".glb")));
    return stage->Add(*mesh, mesh->PaintsWith(LightOf(accent)), {});
}

Renderer::Thing Renderer::AddSolid(Solid solid, const Surface& surface) {
    std::unique_ptr<LoadedMesh>& mesh = stage->solids[solid];
    if (!mesh)
        mesh = std::make_unique<LoadedMesh>(stage->engine, *stage->material, SolidMesh(solid));
    const Vector3 light = LightOf(surface.colour), glow = light * surface.glow;
    const std::shared_ptr<filament::MaterialInstance> paint(
        mesh->Mix({.colour = {light.x, light.y, light.z},
                   .glow = {glow.x, glow.y, glow.z},
                   .roughness = surface.roughness,
                   .metal = surface.metal}),
        [&engine = stage->engine](const filament::MaterialInstance* paint) { engine.destroy(paint); });
    return stage->Add(*mesh, {paint.get()}, {.paint = paint});
}

Renderer::Thing Renderer::AddMesh(const Mesh& mesh) {
    auto loaded = std::make_unique<LoadedMesh>(stage->engine, *stage->material, mesh);
    const LoadedMesh::Paints& paints = loaded->PaintsWith({});
    return stage->Add(*loaded, paints, {.mesh = std::move(loaded)});
}

Renderer::Thing Renderer::AddLamp(const LampLight& lamp) {
    const bool isCone = lamp.angle < 180;
    const float edge = lamp.angle / 2 * ToRadians;
    const Entity entity = stage->engine.getEntityManager().create();
    LightManager::Builder(isCone ? LightManager::Type::FOCUSED_SPOT : LightManager::Type::POINT)
        .direction({0, 0, 1})
        .color(filament::LinearColor(ToFloats(LightOf(lamp.colour))))
        .intensityCandela(lamp.strength)
        .falloff(lamp.range)
        .spotLightCone(edge * 0.8f, edge)
        .build(stage->engine, entity);
    return stage->Add(entity);
}

void Renderer::SetPlace(Thing thing, const Matrix& place) {
    filament::TransformManager& places = stage->engine.getTransformManager();
    places.setTransform(places.getInstance(Stage::EntityOf(thing)), PlaceOnCard(place));
}

void Renderer::SetShown(Thing thing, bool shown) {
    if (shown)
        stage->scene->addEntity(Stage::EntityOf(thing));
    else
        stage->scene->remove(Stage::EntityOf(thing));
}

void Renderer::Remove(Thing thing) {
    stage->Remove(thing);
}

void Renderer::SetSun(const SunLight& sun, Vector3 direction) {
    LightManager& lights = stage->engine.getLightManager();
    const LightManager::Instance light = lights.getInstance(stage->sunLamp);
    lights.setColor(light, filament::LinearColor(ToFloats(LightOf(sun.colour))));
    lights.setIntensity(light, sun.strength);
    lights.setDirection(light, ToFloats(ToCard(direction.Normalized())));
    lights.setShadowCaster(light, sun.shadows && sun.strength > 0);
    stage->sun = sun;
    stage->sunDirection = direction.Normalized();
}

void Renderer::SetAir(const Air& air) {
    if (!stage->grading || air.contrast != stage->air.contrast || air.saturation != stage->air.saturation)
        stage->Grade(air.contrast, air.saturation);
    stage->air = air;

    filament::View::FogOptions fog;
    fog.enabled = air.fog > 0;
    fog.density = air.fog;
    fog.height = air.fogHeight;
    fog.heightFalloff = air.fogThinning;
    fog.color = filament::LinearColor(1);
    fog.fogColorFromIbl = true;
    stage->view->setFogOptions(fog);

    filament::View::AmbientOcclusionOptions corners;
    corners.enabled = air.occlusion > 0;
    corners.radius = 0.5f;
    corners.intensity = air.occlusion;
    stage->view->setAmbientOcclusionOptions(corners);

    filament::View::BloomOptions bloom;
    bloom.enabled = air.bloom > 0;
    bloom.strength = air.bloom;
    stage->view->setBloomOptions(bloom);
}

void Renderer::Draw(const Lens& lens, const Matrix& place, int width, int height, Layers layers) {
    if (!stage->window)
        throw std::logic_error("This renderer draws pictures only. Give it a window when making it.");
    stage->Aim(lens, place, width, height);
    for (const std::unique_ptr<Layer>& layer : layers)
        layer->Prepare({place, width, height});
    if (stage->renderer->beginFrame(stage->window)) {
        stage->Render(layers);
        stage->renderer->endFrame();
    }
}

Image Renderer::Picture(const Lens& lens, const Matrix& place, int width, int height, Layers layers) {
    stage->Aim(lens, place, width, height);
    for (const std::unique_ptr<Layer>& layer : layers)
        layer->Prepare({place, width, height});
    std::vector<Pixel> pixels(std::size_t(width) * height);
    filament::SwapChain* film = stage->engine.createSwapChain(std::uint32_t(width), std::uint32_t(height));
    bool isDone = false;
    const auto done = [](void*, std::size_t, void* isDone) { *static_cast<bool*>(isDone) = true; };
    stage->renderer->beginFrame(film);
    stage->Render(layers);
    stage->renderer->readPixels(
        0, 0, std::uint32_t(width), std::uint32_t(height),
        filament::backend::PixelBufferDescriptor(pixels.data(), pixels.size() * sizeof(Pixel),
                                                 filament::backend::PixelDataFormat::RGBA,
                                                 filament::backend::PixelDataType::UBYTE, done, &isDone));
    stage->renderer->endFrame();
    while (!isDone)
        stage->engine.flushAndWait();
    stage->engine.destroy(film);
    Image picture(width, height);  // its rows go up, those of the card's copy go down
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            picture.At(x, y) = pixels[std::size_t(height - 1 - y) * width + x];
    return picture;
}

void Renderer::DrawEyes(const Lens& lens, std::span<const Eye> eyes, Layers layers) {
    filament::SwapChain* film = stage->engine.createSwapChain(1, 1);
    stage->renderer->beginFrame(film);
    for (const Eye& eye : eyes)
        stage->Draw(lens, eye, layers);
    stage->renderer->endFrame();
    stage->engine.flushAndWait();
    stage->engine.destroy(film);
}

filament::Engine& Renderer::Library() const {
    return stage->engine;
}

filament::Scene& Renderer::World() const {
    return *stage->scene;
}

#include "engine/look/panels/PanelView.h"

#include <filament/Box.h>
#include <filament/Camera.h>
#include <filament/Engine.h>
#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderableManager.h>
#include <filament/Renderer.h>
#include <filament/Scene.h>
#include <filament/Texture.h>
#include <filament/TextureSampler.h>
#include <filament/TransformManager.h>
#include <filament/VertexBuffer.h>
#include <filament/View.h>
#include <filament/Viewport.h>
#include <math/mat4.h>
#include <utils/EntityManager.h>

#include <algorithm>
#include <bit>

#include "engine/log/Log.h"
#include "engine/look/Budget.h"
#include "engine/look/CardNumbers.h"
#include "engine/look/Upload.h"
#include "engine/objects/Find.h"
#include "engine/panels/Panels.h"
#include "engine/scenery/Surroundings.h"
#include "overlay.mat.h"
#include "panel.mat.h"

using filament::IndexBuffer;
using filament::Texture;
using filament::TextureSampler;
using filament::VertexAttribute;
using filament::VertexBuffer;
using filament::math::float3;
using filament::math::float4;
using filament::math::mat4f;

namespace {

/// Of all else in the world; what has a higher one is drawn later.
constexpr int UsualPriority = 4;
/// Its buffers, and a few parts.
constexpr std::size_t HandlesOfCanvas = 6;

/// Up from here a canvas is a curtain, as `Canvas::overWorld` tells.
constexpr int Curtain = 4;

/// So far hands and what they hold reach, in metres. Signs that shine through the world don't shine through
/// these: eyes can't join a far sign and a near gun.
constexpr float Reach = 1.1f;

/// What the material makes of a depth: so much of it, and so much of the distance.
constexpr filament::math::float2 TrueDepth{1, 0};

filament::math::float2 DepthAtReach(const Sight& sight) {
    return {0, 1 - 2 * sight.lens.nearest / Reach};
}

/// From 0 to 3; the library has no more, so curtains take those of the canvases that they hide.
int RankOf(const Canvas& canvas) {
    return std::clamp(canvas.overWorld >= Curtain ? canvas.overWorld - 2 : canvas.overWorld, 0, 3);
}

float4 Column(Vector3 v, float last) {
    const Vector3 on = ToCard(v);
    return {on.x, on.y, on.z, last};
}

/// From a canvas's own space to the card's world. It mirrors, which flat panels don't mind.
mat4f PlaceOf(const Matrix& place) {
    return {Column(place.right, 0), Column(place.up, 0), Column(place.forward, 0), Column(place.origin, 1)};
}

Texture* Load(filament::Engine& engine, const Image& picture) {
    const auto size = unsigned(std::max(picture.Width(), picture.Height()));
    Texture* loaded = Texture::Builder()
                          .width(std::uint32_t(picture.Width()))
                          .height(std::uint32_t(picture.Height()))
                          .levels(std::uint8_t(std::bit_width(size)))
                          .format(Texture::InternalFormat::RGBA8)
                          .build(engine);
    loaded->setImage(engine, 0,
                     Upload<Texture::PixelBufferDescriptor>(std::vector(picture.Pixels()),
                                                            Texture::Format::RGBA, Texture::Type::UBYTE));
    if (size > 1)
        loaded->generateMipmaps(engine);
    return loaded;
}

}  // namespace

/// The material with one picture.
struct PanelView::Paint {
    Paint(PanelView& view, const Image& image, bool onScreen)
        : engine(view.engine),
          picture(Load(engine, image)),
          look((onScreen ? view.overlay : view.material)->createInstance()) {
        const TextureSampler smooth(TextureSampler::MinFilter::LINEAR, TextureSampler::MagFilter::LINEAR);
        const TextureSampler small(TextureSampler::MinFilter::LINEAR_MIPMAP_LINEAR,
                                   TextureSampler::MagFilter::LINEAR);
        look->setParameter("atlas", view.atlas, smooth);
        look->setParameter("picture", picture, small);
        if (!onScreen) {
            look->setParameter("contrast", view.contrast);
            look->setParameter("saturation", view.saturation);
            look->setParameter("depth", TrueDepth);
        }
        look->setParameter("steepness",
                           filament::math::float2{Atlas::Width, Atlas::Height} / (2.0f * Atlas::Reach));
    }
    ~Paint() {
        engine.destroy(look);
        engine.destroy(picture);
    }
    Paint(const Paint&) = delete;

    filament::Engine& engine;
    Texture* picture;
    filament::MaterialInstance* look;
};

/// A canvas as the card has it.
class PanelView::Likeness {
public:
    Likeness(PanelView& view, filament::Scene& scene, Budget::Use use)
        : share(view.budget, HandlesOfCanvas, use),
          view(view),
          engine(view.engine),
          scene(scene),
          entity(engine.getEntityManager().create()) {
        engine.getTransformManager().create(entity);
        scene.addEntity(entity);
    }
    ~Likeness() {
        scene.remove(entity);
        engine.destroy(entity);
        engine.getEntityManager().destroy(entity);
        engine.destroy(points);
        engine.destroy(triangles);
    }
    Likeness(const Likeness&) = delete;

    void Place(const mat4f& place) {
        filament::TransformManager& places = engine.getTransformManager();
        places.setTransform(places.getInstance(entity), place);
    }

    void SetShown(bool shown) {
        if (shown)
            scene.addEntity(entity);
        else
            scene.remove(entity);
    }

    void Show(const Canvas& canvas, Where where) {
        if (version == canvas.Version())
            return;
        version = canvas.Version();
        const PanelMesh& mesh = canvas.Mesh();
        engine.getRenderableManager().destroy(entity);
        if (mesh.parts.empty())
            return;
        Load(mesh);

        float3 low(0), high(0);
        for (const PanelMesh::Corner& corner : mesh.corners) {
            const float3 place{corner.place.x, corner.place.y, corner.place.z};
            low = min(low, place);
            high = max(high, place);
        }
        filament::RenderableManager::Builder builder(mesh.parts.size());
        builder.boundingBox(filament::Box().set(low, high)).castShadows(false).receiveShadows(false);
        builder.priority(std::uint8_t(UsualPriority + RankOf(canvas)));
        for (std::size_t i = 0; i < mesh.parts.size(); ++i) {
            const PanelMesh::Part& part = mesh.parts[i];
            builder.geometry(i, filament::RenderableManager::PrimitiveType::TRIANGLES, points, triangles,
                             part.first, part.count);
            builder.material(i, view.PaintWith(part.picture, where).look);
            builder.blendOrder(i, std::uint16_t(i));
        }
        builder.build(engine, entity);
    }

private:
    /// The buffers are made anew only when they are too small, and then with some room to grow.
    void Load(const PanelMesh& mesh) {
        using Type = VertexBuffer::AttributeType;
        using Corner = PanelMesh::Corner;
        if (!points || points->getVertexCount() < mesh.corners.size()) {
            engine.destroy(points);
            points =
                VertexBuffer::Builder()
                    .vertexCount(std::uint32_t(std::bit_ceil(mesh.corners.size())))
                    .bufferCount(1)
                    .attribute(VertexAttribute::POSITION, 0, Type::FLOAT3, offsetof(Corner, place),
                               sizeof(Corner))
                    .attribute(VertexAttribute::UV0, 0, Type::FLOAT2, offsetof(Corner, atlas), sizeof(Corner))
                    .attribute(VertexAttribute::UV1, 0, Type::FLOAT2, offsetof(Corner, picture),
                               sizeof(Corner))
                    .attribute(VertexAttribute::COLOR, 0, Type::FLOAT4, offsetof(Corner, colour),
                               sizeof(Corner))
                    .build(engine);
        }
        if (!triangles || triangles->getIndexCount() < mesh.triangles.size()) {
            engine.destroy(triangles);
            triangles = IndexBuffer::Builder()
                            .indexCount(std::uint32_t(std::bit_ceil(mesh.triangles.size())))
                            .bufferType(IndexBuffer::IndexType::UINT)
                            .build(engine);
        }
        points->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::vector(mesh.corners)));
        triangles->setBuffer(engine, Upload<IndexBuffer::BufferDescriptor>(std::vector(mesh.triangles)));
    }

    Budget::Share share;
    PanelView& view;
    filament::Engine& engine;
    filament::Scene& scene;
    utils::Entity entity;
    VertexBuffer* points = nullptr;
    IndexBuffer* triangles = nullptr;
    int version = -1;
};

/// What is drawn over the picture: a flat world of its own, one unit a pixel.
class PanelView::Over {
public:
    static constexpr float Depth = 1000;

    explicit Over(filament::Engine& engine)
        : engine(engine),
          scene(engine.createScene()),
          view(engine.createView()),
          eye(engine.getEntityManager().create()),
          camera(engine.createCamera(eye)) {
        view->setScene(scene);
        view->setCamera(camera);
        view->setPostProcessingEnabled(false);
        view->setShadowingEnabled(false);
    }
    ~Over() {
        engine.destroy(view);
        engine.destroyCameraComponent(eye);
        engine.getEntityManager().destroy(eye);
        engine.destroy(scene);
    }
    Over(const Over&) = delete;

    void Resize(int width, int height) {
        view->setViewport({0, 0, std::uint32_t(width), std::uint32_t(height)});
        const double across = width / 2.0, up = height / 2.0;
        camera->setProjection(filament::Camera::Projection::ORTHO, -across, across, -up, up, 0, 2 * Depth);
    }

    /// Sees the world as the picture below it does.
    void LookAs(const Sight& sight) {
        view->setViewport({0, 0, std::uint32_t(sight.width), std::uint32_t(sight.height)});
        const double near = sight.lens.nearest;
        camera->setProjection(filament::Camera::Projection::PERSPECTIVE, sight.left * near,
                              sight.right * near, sight.bottom * near, sight.top * near, near,
                              sight.lens.farthest);
        const Matrix& place = sight.place;
        camera->setModelMatrix(PlaceOnCard({-place.right, place.up, -place.forward, place.origin}));
    }

    filament::Engine& engine;
    filament::Scene* scene;
    filament::View* view;
    utils::Entity eye;
    filament::Camera* camera;
};

PanelView::PanelView(Renderer& renderer)
    : engine(renderer.Library()),
      world(renderer.World()),
      budget(renderer.Handles()),
      material(PanelCode.Load(engine, renderer.IsPlain())),
      overlay(OverlayCode.Load(engine, false)),
      atlas(Texture::Builder()
                .width(Atlas::Width)
                .height(Atlas::Height)
                .format(Texture::InternalFormat::R8)
                .build(engine)),
      over(std::make_unique<Over>(engine)),
      sharp(std::make_unique<Over>(engine)) {}

PanelView::~PanelView() {
    likenesses.clear();
    paints.clear();
    over.reset();
    sharp.reset();
    engine.destroy(atlas);
}

void PanelView::UpdateAtlas() {
    const Atlas& now = Panels::Current().atlas;
    if (version == now.Version() && edition == now.Edition())
        return;
    const int first = edition == now.Edition() ? rows : 0, end = now.RowEnd();
    const auto begin = now.Pixels().begin();
    atlas->setImage(engine, 0, 0, std::uint32_t(first), Atlas::Width, std::uint32_t(end - first),
                    Upload<Texture::PixelBufferDescriptor>(
                        std::vector(begin + first * Atlas::Width, begin + end * Atlas::Width),
                        Texture::Format::R, Texture::Type::UBYTE));
    version = now.Version();
    edition = now.Edition();
    rows = now.RowStart();
}

const PanelView::Paint& PanelView::PaintWith(const std::shared_ptr<const Image>& picture, Where where) {
    std::unique_ptr<Paint>& paint = paints[{picture, where}];
    if (!paint) {
        const Image white(1, 1, {255, 255, 255});
        paint = std::make_unique<Paint>(*this, picture ? *picture : white, where == Where::OverPicture);
        paint->look->setDepthCulling(where == Where::InWorld || where == Where::BehindHands);
    }
    return *paint;
}

PanelView::Where PanelView::WhereToDraw(const Canvas& canvas, const Sight& sight) {
    // In metres; it is unlikely that anything stands between.
    constexpr float Near = 4;
    const bool isCoarse = sight.isScreen && sight.quality.resolution < 1 && sight.lens.orthographicSize <= 0;
    const bool isWorkedWith =
        !canvas.Targets().empty() && Distance(canvas.transform.Position(), sight.place.origin) < Near;
    if (canvas.onScreen || (isCoarse && (isWorkedWith || canvas.overWorld > 0)))
        return Where::OverPicture;
    if (canvas.overWorld <= 0)
        return Where::InWorld;
    // Behind a curtain, hands have the light of a scene that nobody sees.
    const bool isBehindHands =
        canvas.overWorld < Curtain && Distance(canvas.transform.Position(), sight.place.origin) > Reach;
    return isBehindHands ? Where::BehindHands : Where::OverWorld;
}

void PanelView::UpdateAir() {
    Air air;
    for (const Ref<Surroundings>& surroundings : FindAll<Surroundings>())
        if (surroundings->IsOn()) {
            air = *surroundings;
            break;
        }
    if (contrast == air.contrast && saturation == air.saturation)
        return;
    contrast = air.contrast;
    saturation = air.saturation;
    for (const auto& [key, paint] : paints)
        if (key.second != Where::OverPicture) {
            paint->look->setParameter("contrast", contrast);
            paint->look->setParameter("saturation", saturation);
        }
}

void PanelView::Prepare(const Sight& sight) {
    Panels& panels = Panels::Current();
    if (sight.isScreen) {
        panels.window = {float(sight.width), float(sight.height)};
        over->Resize(sight.width, sight.height);
        sharp->LookAs(sight);
    }
    panels.Update();
    UpdateAtlas();
    UpdateAir();

    const auto isCurtain = [](const Ref<Canvas>& canvas) { return canvas->overWorld >= Curtain; };
    const bool hasCurtain = std::ranges::any_of(panels.Canvases(), isCurtain);
    decltype(likenesses) kept;
    float order = 0;
    hasSharp = false;
    for (const Ref<Canvas>& canvas : panels.Canvases()) {
        const std::uint64_t number = canvas->object.Number();
        // Other cameras may need it in another way.
        for (const Where other : {Where::InWorld, Where::BehindHands, Where::OverWorld, Where::OverPicture})
            if (auto known = likenesses.extract({number, other}))
                kept.insert(std::move(known)).position->second->SetShown(false);

        const Where where = WhereToDraw(*canvas, sight);
        const bool isSharp = where == Where::OverPicture && !canvas->onScreen;
        hasSharp |= isSharp;
        // However full a level is, its player needs the screen's displays and the way out.
        const bool isVital = canvas->onScreen || !canvas->Targets().empty();
        const Budget::Use use = isVital ? Budget::Use::Vital : Budget::Use::Scenery;
        if (!kept.contains({number, where}) && !budget.HasRoom(HandlesOfCanvas, use)) {
            if (!std::exchange(isOverBudget, true))
                LogError(canvas->Path() +
                         " and further panels can't be shown: there are too many things to draw.");
            continue;
        }
        std::unique_ptr<Likeness>& likeness = kept[{number, where}];
        if (!likeness)
            likeness = std::make_unique<Likeness>(*this,
                                                  isSharp            ? *sharp->scene
                                                  : canvas->onScreen ? *over->scene
                                                                     : world,
                                                  use);
        likeness->Show(*canvas, where);
        const bool isHidden = hasCurtain && !isCurtain(canvas) && RankOf(*canvas) >= 2;
        likeness->SetShown(canvas->onScreen || (sight.Shows(canvas->object.layer) && !isHidden));
        if (canvas->onScreen) {
            const float pixels = panels.window.x / canvas->Extent().x;
            const float3 place{0, 0, ++order - Over::Depth};  // later ones are nearer
            likeness->Place(mat4f::translation(place) * mat4f::scaling(float3{pixels, pixels, 1}));
        } else {
            const Matrix place = canvas->transform.World();
            likeness->Place(PlaceOf(sight.DrawsNearer(canvas->object) ? sight.Nearer(place) : place));
        }
    }
    likenesses = std::move(kept);
    for (const auto& [key, paint] : paints)
        if (key.second == Where::BehindHands)
            paint->look->setParameter("depth", DepthAtReach(sight));
    // Only this map still holds such a picture.
    std::erase_if(paints, [](const auto& entry) { return entry.first.first.use_count() == 1; });
}

void PanelView::DrawOver(filament::Renderer& library) {
    if (hasSharp)
        library.render(sharp->view);
    library.render(over->view);
}

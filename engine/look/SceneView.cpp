#include "engine/look/SceneView.h"

#include <optional>
#include <utility>

#include "engine/log/Log.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Shape.h"
#include "engine/scenery/Sun.h"
#include "engine/scenery/Surroundings.h"

namespace {

Renderer::Thing Make(Renderer& renderer, const ModelLook& look) {
    return look.name.IsNone() ? Renderer::Thing::None : renderer.AddModel(look.name.name, look.accent);
}
Renderer::Thing Make(Renderer& renderer, const ShapeLook& look) {
    return renderer.AddSolid(look.solid, look);
}
Renderer::Thing Make(Renderer& renderer, const LampLight& look) {
    return renderer.AddLamp(look);
}

Vector3 SizeOf(const ShapeLook& look) {
    return look.size;
}
template <class Look>
Vector3 SizeOf(const Look&) {
    return Vector3::One;
}

/// The first one in the game that is on, or none.
template <class T>
Ref<T> FirstOn() {
    for (const Ref<T>& found : FindAll<T>())
        if (found->IsOn())
            return found;
    return {};
}

}  // namespace

/// The thing in the renderer that stands for a component.
class SceneView::Likeness : public TransformWatch {
public:
    Likeness(SceneView& view, Visible& original)
        : TransformWatch(original, view.moved), renderer(view.renderer) {}
    virtual ~Likeness() { Discard(); }

    /// Makes the thing anew if the component looks different now.
    virtual void Update() = 0;
    void Follow() {
        if (thing == Renderer::Thing::None)
            return;
        Matrix place = follower.transform.World();
        place.right *= size.x;
        place.up *= size.y;
        place.forward *= size.z;
        renderer.SetPlace(thing, place);
    }

protected:
    void Discard() {
        if (thing != Renderer::Thing::None)
            renderer.Remove(std::exchange(thing, Renderer::Thing::None));
    }

    Renderer& renderer;
    Renderer::Thing thing = Renderer::Thing::None;
    Vector3 size = Vector3::One;
};

template <class Look>
class SceneView::LikenessOf : public Likeness {
public:
    LikenessOf(SceneView& view, Visible& original, const Look& wanted)
        : Likeness(view, original), wanted(wanted) {}

    void Update() override {
        if (shown == wanted)
            return;
        shown = wanted;
        size = SizeOf(wanted);
        Discard();
        try {
            thing = Make(renderer, wanted);
            Follow();
        } catch (const std::exception& error) {
            LogError(follower.Path() + " can't be shown. " + error.what());
        }
    }

private:
    const Look& wanted;
    std::optional<Look> shown;
};

SceneView::SceneView(Renderer& renderer) : renderer(renderer) {
    for (const Ref<Visible>& visible : FindAll<Visible>())
        if (visible->IsOn())
            Appear(*visible);
}

SceneView::~SceneView() = default;

void SceneView::Appear(Visible& visible) {
    std::unique_ptr<Likeness>& likeness = likenesses[&visible];
    if (const Ref<Model> model = Cast<Model>(visible))
        likeness = std::make_unique<LikenessOf<ModelLook>>(*this, visible, *model);
    else if (const Ref<Shape> shape = Cast<Shape>(visible))
        likeness = std::make_unique<LikenessOf<ShapeLook>>(*this, visible, *shape);
    else if (const Ref<Lamp> lamp = Cast<Lamp>(visible))
        likeness = std::make_unique<LikenessOf<LampLight>>(*this, visible, *lamp);
    else
        likenesses.erase(&visible);
}

void SceneView::Vanish(Visible& visible) {
    likenesses.erase(&visible);
}

void SceneView::Present() {
    Update();
    const Ref<Camera> camera = FirstOn<Camera>();
    if (camera && width > 0 && height > 0)
        renderer.Draw(*camera, camera->transform.World(), width, height, layers);
}

Image SceneView::Picture(const Camera& camera, int width, int height) {
    Update();
    return renderer.Picture(camera, camera.transform.World(), width, height, layers);
}

void SceneView::Update() {
    for (const auto& [visible, likeness] : likenesses)
        likeness->Update();
    for (TransformWatch* watch : moved) {
        static_cast<Likeness*>(watch)->Follow();
        watch->Reset();
    }
    moved.clear();
    UpdateSky();
}

void SceneView::UpdateSky() {
    const Ref<Sun> first = FirstOn<Sun>();
    const SunLight newSun = first ? SunLight(*first) : SunLight{.strength = 0};
    const Vector3 newDirection = first ? first->transform.Forward() : -Vector3::Up;
    if (newSun != sun || newDirection != sunDirection)
        renderer.SetSun(sun = newSun, sunDirection = newDirection);
    const Ref<Surroundings> surroundings = FirstOn<Surroundings>();
    const Air newAir = surroundings ? Air(*surroundings) : Air{};
    if (newAir != air)
        renderer.SetAir(air = newAir);
}

/*
 * Rebuilds the mesh and the pointer targets of a panel when something has changed. Update compares
 * a fingerprint of the tree, the extent and the atlas edition with those of the last drawing. Draw
 * then lays out all boxes and walks the elements, putting off those on top until the rest is done.
 * Pick searches the targets that this left behind.
 */
#include "engine/panels/Canvas.h"

#include <algorithm>
#include <bit>

#include "engine/Game.h"
#include "engine/panels/Control.h"
#include "engine/panels/Graphic.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Scroll.h"

namespace {

// Multiplying after each value makes the order count, so two children that swap places change the
// sum.
void Mix(std::uint64_t& sum, std::uint64_t value) {
    sum = (sum ^ value) * 0x9E3779B97F4A7C15u;
    sum ^= sum >> 32;
}

void Mix(std::uint64_t& sum, float a, float b) {
    Mix(sum, std::uint64_t{std::bit_cast<std::uint32_t>(a)} << 32 | std::bit_cast<std::uint32_t>(b));
}

/// Changes when an element comes, goes, changes its order or is moved, by whomever.
void AddFingerprint(const SceneObject& object, std::uint64_t& sum) {
    for (std::size_t i = 0; i < object.ChildCount(); ++i) {
        const SceneObject& child = *object.Child(i);
        if (!child.IsActiveSelf())
            continue;
        Mix(sum, child.Number());
        const Vector3 place = child.transform.LocalPosition(), scale = child.transform.LocalScale();
        const Quaternion turn = child.transform.LocalRotation();
        Mix(sum, place.x, place.y);
        Mix(sum, place.z, scale.x);
        Mix(sum, scale.y, turn.z);
        Mix(sum, turn.x, turn.y);
        AddFingerprint(child, sum);
    }
    // Hidden children count here too. As it follows the children, it also marks where a level
    // ends.
    Mix(sum, object.ChildCount());
}

Matrix PlaceOf(const Transform& transform) {
    return Matrix::Place(transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale());
}

}  // namespace

void Canvas::Describe(ClassOf<Canvas>& it) {
    it.Field("size", &Canvas::size);
    it.Field("onScreen", &Canvas::onScreen);
    it.Field("overWorld", &Canvas::overWorld);
}

void Canvas::OnCreated() {
    // Draw uses the Box without asking whether there is one.
    if (!object.Get<Box>())
        object.Add<Box>();
}

void Canvas::OnEnabled() {
    Panels::Current().Add(*this);
    Touch();
}

void Canvas::OnDisabled() {
    Panels::Current().Remove(*this);
}

Vector2 Canvas::Extent() const {
    if (!onScreen)
        return size;
    const Vector2 window = Panels::Current().window;
    // The larger ratio keeps at least `size` visible both ways: 1500 by 1000 in a window of 1920
    // by 1080 gives about 0.926 units per pixel, so an extent of about 1778 by 1000.
    const float pixel = std::max(size.x / window.x, size.y / window.y);
    return window * pixel;
}

void Canvas::Update() {
    const Vector2 extent = Extent();
    std::uint64_t now = 0;
    AddFingerprint(object, now);
    const Atlas& atlas = Panels::Current().atlas;
    const int frame = Game::Current()->clock.Frame();
    // Motion alone draws no more than once per frame, even if Update is called again.
    const bool hasMoved = Game::Current()->clock.HasReachedReal(redrawAt) && drawnFrame != frame;
    if (!isOutdated && !hasMoved && now == fingerprint && extent == drawnExtent && edition == atlas.Edition())
        return;
    Draw();
    // When the atlas was full and started anew, the first part of the mesh shows the wrong signs.
    if (edition != atlas.Edition()) {
        edition = atlas.Edition();
        Draw();
        // Taken again in case the second drawing filled the atlas too; otherwise that alone would
        // make the next Update draw.
        edition = atlas.Edition();
    }
    drawnFrame = frame;
    drawnExtent = extent;
    // Taken anew after drawing, because the layout itself moves transforms. The sum from before
    // would differ next time and cause a needless drawing.
    fingerprint = 0;
    AddFingerprint(object, fingerprint);
    ++version;
}

void Canvas::Draw() {
    // Reset first, so that a Touch during layout or drawing still counts for the next Update.
    isOutdated = false;
    object.Get<Box>()->Spread(Extent());

    Panels& panels = Panels::Current();
    mesh.Clear();
    Painter painter(panels.theme, panels.atlas, mesh);
    painter.ground.tone = panels.theme.ToneOf(Look::Panel, ControlState::Normal);
    std::vector<Later> later;
    Draw(object, painter, later);
    // Elements raised at the same time keep their order in the tree.
    std::ranges::stable_sort(later, {}, [](const Later& one) { return one.object->Get<Box>()->raisedAt; });
    // What is on top may have more on top of it.
    for (std::size_t i = 0; i < later.size(); ++i) {
        painter.ground = later[i].ground;
        painter.ground.limit.clear();
        // A copy, since Draw may add to `later` and so move its entries in memory. The loop counts
        // by index for the same reason.
        const Ref<SceneObject> element = later[i].object;
        Draw(*element, painter, later);
    }
    targets = std::move(painter.targets);
    redrawAt = painter.redrawAt;
}

void Canvas::Draw(SceneObject& element, Painter& painter, std::vector<Later>& later) const {
    const Ref<Box> box = element.IsActiveSelf() ? element.Get<Box>() : nullptr;
    if (!box)
        return;
    // On the first visit it is only noted, with the ground it would have had. The second visit
    // comes from the loop in Draw, finds it in the list and goes on.
    if (box->onTop && std::ranges::find(later, Ref<SceneObject>(element), &Later::object) == later.end()) {
        later.push_back({element, painter.ground});
        return;
    }
    const Painter::Ground around = painter.ground;
    // The transform of the canvas itself leads out into the world.
    if (&element != &object)
        painter.ground.place = painter.ground.place * PlaceOf(element.transform);
    // All are prepared before the first is drawn, as Prepare may change the ground that the others
    // draw with. The children inherit it as well; their parent's siblings don't.
    const std::vector<Ref<Graphic>> graphics = element.GetAll<Graphic>();
    for (const Ref<Graphic>& graphic : graphics)
        if (graphic->IsEnabled())
            graphic->Prepare(painter, *box);
    for (const Ref<Graphic>& graphic : graphics)
        if (graphic->IsEnabled())
            graphic->Draw(painter, *box);
    for (const Ref<SceneObject>& child : element.Children())
        Draw(*child, painter, later);
    painter.ground = around;
}

const Painter::Target* Canvas::Pick(Vector2 point) const {
    // From the last drawn to the first, so the foremost target wins.
    for (std::size_t i = targets.size(); i-- > 0;) {
        const Painter::Target& target = targets[i];
        // The point is moved to the depth of the target's origin before it is turned into the
        // target's own space.
        const Vector3 inside = target.place.Inverse().Point({point.x, point.y, target.place.origin.z});
        if (target.area.Has({inside.x, inside.y}) && Painter::IsWithin(point, target.limit))
            return &target;
    }
    return nullptr;
}

#include "game/editor/things/TablePerch.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/TableMouse.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// Of what is left of a movement, after this frame.
float RestOfGlide() {
    constexpr float Rate = 8;
    return std::exp(-Rate * Game::Current()->clock.RealFrameTime());
}

}  // namespace

void TablePerch::Describe(ClassOf<TablePerch>& it) {
    it.Field("view", &TablePerch::view);
}

void TablePerch::OnFrame() {
    // The mouse rests while the displays are hidden; the view stays.
    const Ref<FPSController> flat = *FPSController::active;
    Watch(flat && flat->IsFromAbove());
    if (!isOn)
        return;
    Zoom();
    Travel();
}

// A headset has been put on, perhaps.
void TablePerch::OnDisabled() {
    Watch(false);
}

void TablePerch::Watch(bool on) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (std::exchange(isOn, on) == on || !rig)
        return;
    // The keys that walk move the view.
    rig->translationEnabled = !on;
    edge.Reset();
    if (!on)
        return;
    // One goes on where one stood, and the menu takes the left side. From there one sees so far ahead: all of
    // a small land.
    constexpr Vector3 BesideMenu{-0.5f, 0, 0};
    constexpr float Ahead = 4;
    const Vector3 stood =
        (rig->transform.Position() - WorldEditor::instance->table->transform.Position()).Flat();
    place = stood.Normalized() * std::max(stood.Length() - Ahead, 0.0f) + BesideMenu;
}

void TablePerch::Zoom() {
    constexpr float Notch = 1.15f, Nearest = 0.15f, Farthest = 3;
    // The wheel turns what the mouse holds, and scrolls panels.
    const bool holdsThing = TableMouse::instance && TableMouse::instance->HoldsThing();
    if (!holdsThing && !VRPointer::IsMouseOverUI())
        zoom = std::clamp(zoom * std::pow(Notch, -input->mouse.wheel), Nearest, Farthest);
    const float scale = transform.LocalScale().x, next = zoom + (scale - zoom) * RestOfGlide();
    // What the mouse points at stays there.
    place += FromMiddleToMouse() * (1 - next / scale);
    transform.SetLocalScale(Vector3::One * next);
}

Vector3 TablePerch::FromMiddleToMouse() const {
    const Camera::Ray ray = Pointing::MouseRay();
    const Vector3 way = transform.Position() - ray.origin;
    return ray.direction.y < 0 ? (ray.direction * (way.y / ray.direction.y) - way).Flat() : Vector3();
}

void TablePerch::Travel() {
    constexpr float Speed = 1.6f;
    const Vector2 pushed = edge.Read();
    const Vector3 push{pushed.x + input->Get("Horizontal").value, 0, pushed.y + input->Get("Vertical").value};

    const Transform& table = WorldEditor::instance->table->transform;
    const Vector2 limits = MapDraft::instance->Map().terrain.Limits() * table.WorldScale().x;
    place += push * (Speed * zoom * Game::Current()->clock.RealFrameTime());
    place = {std::clamp(place.x, -limits.x, limits.x), 0, std::clamp(place.z, -limits.y, limits.y)};
    transform.SetPlace(table.Position() + place, table.Rotation());
}

#include "engine/panels/Pointer.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Scroll.h"
#include "engine/panels/Typing.h"

namespace {

/// So far a hand shakes while it pulls a trigger, in units: just under two degrees. A pressed pointer that
/// has moved less still presses what it began on, and one that has moved farther up or down scrolls.
constexpr float Shaking = 80;

/// Where it is by now, unless it is gone.
std::optional<Vector2> FindMiddle(const Ref<Control>& control, const Canvas& canvas) {
    const auto found = std::ranges::find(canvas.Targets(), control, &Painter::Target::control);
    return found == canvas.Targets().end() ? std::nullopt : std::optional(found->Middle());
}

}  // namespace

Pointer::~Pointer() {
    // The game may have ended before.
    if (Game::Current())
        Rest();
}

std::optional<float> Pointer::Aim(Vector3 from, Vector3 direction, float farthest) {
    const Vector3 way = direction.Normalized();
    Ref<Canvas> nearest;
    Vector2 place;
    for (const Ref<Canvas>& each : Panels::Current().Canvases()) {
        if (each->onScreen)
            continue;
        const Transform& transform = each->transform;
        const Vector3 origin = transform.PointToLocal(from), along = transform.VectorToLocal(way);
        // Panels are read from behind, and can't be pressed from the other side.
        const float distance = along.z > 0 ? -origin.z / along.z : -1;
        if (distance < 0 || distance >= farthest)
            continue;
        const Vector3 hit = origin + along * distance;
        const bool isHeld = isPressed && canvas == each;
        each->Update();
        if (!isHeld && !each->Pick({hit.x, hit.y}))
            continue;
        nearest = each;
        place = {hit.x, hit.y};
        farthest = distance;
        if (isHeld)
            break;
    }
    if (!nearest) {
        isPressed ? Follow({1e6f, 1e6f}) : Rest();
        return std::nullopt;
    }
    AimAt(*nearest, place);
    return farthest;
}

bool Pointer::AimAtPixel(Vector2 pixel) {
    const Vector2 window = Panels::Current().window;
    const std::vector<Ref<Canvas>> canvases = Panels::Current().Canvases();
    // Later ones lie above earlier ones.
    for (std::size_t i = canvases.size(); i-- > 0;) {
        const Ref<Canvas>& each = canvases[i];
        if (!each->onScreen)
            continue;
        const Vector2 at = (pixel - window * 0.5f) * (each->Extent().x / window.x);
        if ((isPressed && canvas == each) || (each->Update(), each->Pick(at)))
            return AimAt(*each, at);
    }
    if (canvas && canvas->onScreen)
        Rest();
    return false;
}

bool Pointer::AimAt(Canvas& at, Vector2 place) {
    if (isPressed) {
        if (canvas == Ref<Canvas>(at))
            Follow(place);
        return true;
    }
    at.Update();
    canvas = at;
    point = place;
    const Painter::Target* const target = at.Pick(place);
    isOverPanel = target != nullptr;
    scroll = target ? target->scroll : nullptr;
    SetOver(target ? target->control : nullptr);
    return isOverPanel;
}

void Pointer::Rest() {
    isPressed = false;
    // A scene that ends or a menu that closes under a finger is no press.
    if (const Ref<Control> control = std::exchange(held, {})) {
        control->SetPressed(false);
        control->Release(Inside(), false);
    }
    SetOver({});
    isOverPanel = false;
    scroll = {};
    canvas = {};
}

void Pointer::SetOver(const Ref<Control>& control) {
    if (over == control)
        return;
    if (over)
        over->Leave();
    over = control;
    if (!over)
        return;
    over->Enter();
    Typing::Current().Yield(*this);
    if (over && over->IsUsable())
        Felt.Raise(Panels::Current().theme.hovered);
}

Vector2 Pointer::Inside() const {
    const Vector3 inside = heldPlace.Inverse().Point({point.x, point.y, heldPlace.origin.z});
    return {inside.x, inside.y};
}

void Pointer::SetPressed(bool pressed) {
    if (isPressed == pressed)
        return;
    isPressed = pressed;
    pressed ? Begin() : End();
}

void Pointer::Begin() {
    start = point;
    isScrolling = false;
    held = {};
    const Painter::Target* const target = canvas ? canvas->Pick(point) : nullptr;
    const Ref<Control> control = target ? target->control : nullptr;
    if (control) {
        heldPlace = target->place;
        heldMiddle = *FindMiddle(control, *canvas);
    }
    // Whoever hears that the typing has ended may draw the panel anew, and take the control off it.
    if (!control || !control->keepsField)
        Typing::Current().Leave(control);
    if (!control || !control->object.IsActive())
        return;
    const Theme& theme = Panels::Current().theme;
    Felt.Raise(control->IsUsable() ? theme.pressed : theme.refused);
    if (!control->IsUsable())
        return;
    held = control;
    held->SetPressed(true);
    held->Press(Inside());
}

void Pointer::Follow(Vector2 to) {
    const Vector2 before = std::exchange(point, to);
    if (held && held->HoldsPointer()) {
        held->Drag(Inside());
        return;
    }
    if (scroll && scroll->Room() > 0 && !isScrolling && std::abs(to.y - start.y) > Shaking) {
        isScrolling = true;
        if (held) {
            held->SetPressed(false);
            held->Release(Inside(), false);
        }
        held = {};
    }
    if (isScrolling && scroll)
        scroll->Move(to.y - before.y);
    else if (held)
        held->Drag(Inside());
}

void Pointer::End() {
    const Ref<Control> control = std::exchange(held, {});
    if (!control)
        return;
    control->SetPressed(false);
    const Ref<Canvas> on = canvas;
    if (!on)
        return;
    on->Update();
    const auto isAt = [&](Vector2 place) {
        const Painter::Target* const target = on->Pick(place);
        return target && target->control == control;
    };
    const bool hasStayed = std::hypot(point.x - start.x, point.y - start.y) < Shaking;
    // What has come in above it meanwhile may have moved it away from under the finger.
    const Vector2 moved = FindMiddle(control, *on).value_or(heldMiddle) - heldMiddle;
    control->Release(Inside(), isAt(point) || (hasStayed && isAt(start + moved)));
}

void Pointer::Scroll(float way) {
    if (scroll)
        scroll->Move(way);
}

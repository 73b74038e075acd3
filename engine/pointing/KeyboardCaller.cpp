#include "engine/pointing/KeyboardCaller.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Keyboard.h"
#include "engine/panels/Typing.h"
#include "engine/physics/Physics.h"

namespace {

constexpr float Reach = 1.1f;
/// Of the keyboard, in degrees.
constexpr float HalfHeight = 8.5f, HalfWidth = 16;

/// The lowest of a panel that its keys must leave free, as seen from the eyes. A hand that hangs low points
/// up to it, past keys that stand nearer.
Vector3 WayToEdge(Vector3 edge, Vector3 eyes) {
    constexpr float Low = 0.55f, Ahead = 0.3f;
    const Vector3 way = edge - eyes, level = way.Flat();
    if (level.Length() < 2 * Reach)
        return way;
    const Vector3 hand = level.Normalized() * Ahead - Vector3::Up * Low;
    return hand + (way - hand) * ((Reach - Ahead) / (level.Length() - Ahead));
}

/// From the field to the keyboard's middle.
float DegreesTo(const TextField& field, Vector3 eyes, bool isBelow) {
    constexpr float Gap = 1, Least = 22, Lowest = 33;
    const Canvas& panel = *field.object.GetAbove<Canvas>();
    const Vector3 place = panel.transform.PointToLocal(field.transform.Position()),
                  toField = field.transform.Position() - eyes;
    const float side = panel.Extent().y / 2;
    const Vector3 edge = panel.transform.PointToWorld({place.x, isBelow ? -side : side, place.z});
    if (!isBelow)
        return Angle(toField, edge - eyes) + HalfHeight + Gap;
    // What the panel has below the field is needed next, but nobody should have to bow: Enter makes way for
    // it.
    const float toLowest = Lowest + std::asin(toField.Normalized().y) * ToDegrees;
    const float clear = HalfHeight + 3 * Gap;
    return std::max(std::min(std::max(Angle(toField, WayToEdge(edge, eyes)) + HalfHeight, Least), toLowest),
                    clear);
}

}  // namespace

void KeyboardCaller::OnFrame() {
    const Ref<TextField> field = Typing::Current().Field();
    if (!field) {
        OnDisabled();
        return;
    }
    if (shown || input->InUse() != Input::Device::Headset)
        return;
    if (const Ref<SceneObject> around = field->object.Parent(); around && around->GetBelow<Keyboard>())
        return;
    const Vector3 eyes = transform.Position();
    const Quaternion toField = Quaternion::Look(field->transform.Position() - eyes);
    Quaternion way = toField * Quaternion::Euler(DegreesTo(*field, eyes, true), 0, 0);
    if (IsHidden(way))
        way = toField * Quaternion::Euler(-DegreesTo(*field, eyes, false), 0, 0);
    shown = Create(*keyboard, {.position = eyes + way.Forward() * Reach, .rotation = way});
}

bool KeyboardCaller::IsHidden(Quaternion way) const {
    const LayerMask layers = LayersNamed(hidingLayers);
    return std::ranges::any_of(std::initializer_list{-HalfWidth, 0.0f, HalfWidth}, [&](float aside) {
        const Quaternion toEdge = way * Quaternion::Euler(HalfHeight, aside, 0);
        return physics->Ray(transform.Position(), toEdge.Forward(), Reach, layers, Triggers::Skip)
            .has_value();
    });
}

void KeyboardCaller::OnDisabled() {
    if (shown)
        shown->Destroy();
}

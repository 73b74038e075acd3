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

/// How near and how far the keyboard stands. In reach, the template has the right size.
constexpr float Reach = 1.1f, Farthest = 1.6f;
/// Of the keyboard, in degrees.
constexpr float HalfHeight = 8.5f, HalfWidth = 16;

/// The lowest of a panel that its keys must leave free, as seen from the eyes. A hand that hangs low points
/// up to it, past keys that stand nearer.
Vector3 WayToEdge(Vector3 edge, Vector3 eyes) {
    constexpr float Low = 0.55f, Ahead = 0.3f;
    const Vector3 way = edge - eyes, level = way.Flat();
    if (level.Length() < Farthest)
        return way;
    const Vector3 hand = level.Normalized() * Ahead - Vector3::Up * Low;
    return hand + (way - hand) * ((Farthest - Ahead) / (level.Length() - Ahead));
}

/// From the field to the keyboard's middle.
float DegreesTo(const TextField& field, Vector3 eyes, bool isBelow) {
    constexpr float Gap = 1, Least = 22, Lowest = 32;
    const Canvas& panel = *field.object.GetAbove<Canvas>();
    const Vector3 place = panel.transform.PointToLocal(field.transform.Position()),
                  toField = field.transform.Position() - eyes;
    const float side = panel.Extent().y / 2;
    const Vector3 edge = panel.transform.PointToWorld({place.x, isBelow ? -side : side, place.z});
    if (!isBelow)
        return Angle(toField, edge - eyes) + HalfHeight + Gap;
    // What the panel has below the field is needed next, but nobody should have to bow: Enter gives it free.
    const float toLowest = Lowest + std::asin(toField.Normalized().y) * ToDegrees;
    const float wanted = std::max(Angle(toField, WayToEdge(edge, eyes)) + HalfHeight, Least);
    return std::max(std::min(wanted, toLowest), HalfHeight + 3 * Gap);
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
    // The farther, the less it stands between the panel and a hand that hangs low.
    constexpr float Step = 0.2f;
    float distance = std::clamp((field->transform.Position() - eyes).Flat().Length(), Reach, Farthest);
    while (distance > Reach && IsHidden(way, distance))
        distance = std::max(distance - Step, Reach);
    if (IsHidden(way, distance))
        way = toField * Quaternion::Euler(-DegreesTo(*field, eyes, false), 0, 0);
    shown = Create(*keyboard, {.position = eyes + way.Forward() * distance, .rotation = way});
    shown->transform.SetLocalScale(shown->transform.LocalScale() * (distance / Reach));
}

bool KeyboardCaller::IsHidden(Quaternion way, float distance) const {
    const LayerMask layers = LayersNamed(hidingLayers);
    return std::ranges::any_of(std::initializer_list{-HalfWidth, 0.0f, HalfWidth}, [&](float aside) {
        const Quaternion toEdge = way * Quaternion::Euler(HalfHeight, aside, 0);
        return physics->Ray(transform.Position(), toEdge.Forward(), distance, layers, Triggers::Skip)
            .has_value();
    });
}

void KeyboardCaller::OnDisabled() {
    if (shown)
        shown->Destroy();
}

#include "engine/pointing/KeyboardCaller.h"

#include <algorithm>

#include "engine/input/Input.h"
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

/// From the field to the keyboard's middle: who looks at the field sees all keys, and the other way round.
constexpr float InView = 21;

/// So far that the keys stand before its panel.
float MetresTo(const TextField& field, Vector3 eyes) {
    constexpr float Before = 0.15f;
    return (field.transform.Position() - eyes).Flat().Length() - Before;
}

/// From the field to the keyboard's middle. Before a panel, the keys may hide what is farther below, which
/// Enter gives free. A nearer panel would hide them, so they keep beyond its edge.
float DegreesTo(const TextField& field, Vector3 eyes, bool isBelow) {
    constexpr float Gap = 1, Least = 12;
    if (MetresTo(field, eyes) > Reach)
        return InView;
    const Canvas& panel = *field.object.GetAbove<Canvas>();
    const Vector3 place = panel.transform.PointToLocal(field.transform.Position()),
                  toField = field.transform.Position() - eyes;
    const float side = panel.Extent().y / 2;
    const Vector3 edge = panel.transform.PointToWorld({place.x, isBelow ? -side : side, place.z});
    return std::max(Angle(toField, edge - eyes) + HalfHeight + Gap, Least);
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
    const float below = DegreesTo(*field, eyes, true), above = DegreesTo(*field, eyes, false);
    Quaternion way = toField * Quaternion::Euler(below <= std::max(above, InView) ? below : -above, 0, 0);
    // The farther, the less it stands between the panel and a hand that hangs low.
    constexpr float Step = 0.2f;
    float distance = std::clamp(MetresTo(*field, eyes), Reach, Farthest);
    while (distance > Reach && IsHidden(way, distance))
        distance = std::max(distance - Step, Reach);
    if (IsHidden(way, distance))
        way = toField * Quaternion::Euler(-above, 0, 0);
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

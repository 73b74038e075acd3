#include "engine/pointing/KeyboardCaller.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/objects/Create.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Keyboard.h"
#include "engine/panels/Typing.h"

namespace {

constexpr float Reach = 1.1f;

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

/// Of its middle. What the panel has below the field is needed next, but nobody should have to bow.
float DegreesBelow(const TextField& field, Vector3 eyes) {
    constexpr float HalfHeight = 8.5f, Least = 22, Most = 42;
    const Canvas& panel = *field.object.GetAbove<Canvas>();
    const Vector3 place = panel.transform.PointToLocal(field.transform.Position());
    const Vector3 edge = panel.transform.PointToWorld({place.x, -panel.Extent().y / 2, place.z});
    return std::clamp(Angle(field.transform.Position() - eyes, WayToEdge(edge, eyes)) + HalfHeight, Least,
                      Most);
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
    const Quaternion toField = Quaternion::Look(field->transform.Position() - transform.Position());
    const Quaternion way = toField * Quaternion::Euler(DegreesBelow(*field, transform.Position()), 0, 0);
    shown = Create(*keyboard, {.position = transform.Position() + way.Forward() * Reach, .rotation = way});
}

void KeyboardCaller::OnDisabled() {
    if (shown)
        shown->Destroy();
}

#include "engine/pointing/KeyboardCaller.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/objects/Create.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Keyboard.h"
#include "engine/panels/Typing.h"

namespace {

/// In metres from the eyes.
constexpr float InReach = 1.1f, OnWall = 2;

/// Right below the field, at the foot of its panel. What stands there is needed next.
Vector3 FootBelow(const TextField& field) {
    const Canvas& panel = *field.object.GetAbove<Canvas>();
    const Vector3 place = panel.transform.PointToLocal(field.transform.Position());
    return panel.transform.PointToWorld({place.x, -panel.Extent().y / 2, place.z});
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
    // Of its middle below the field, in degrees. Nobody should have to bow.
    constexpr float HalfHeight = 8.5f, Least = 22, Most = 42;
    const Vector3 eyes = transform.Position(), toField = field->transform.Position() - eyes;
    const Vector3 toFoot = FootBelow(*field) - eyes;
    const float below = std::clamp(Angle(toField, toFoot) + HalfHeight, Least, Most);
    const Quaternion way = Quaternion::Look(toField) * Quaternion::Euler(below, 0, 0);
    // As far away as a panel on a wall, or it would stand between that and a hand that hangs low.
    const float distance = toFoot.Length() < OnWall ? InReach : toFoot.Length();
    shown = Create(*keyboard, {.position = eyes + way.Forward() * distance, .rotation = way});
    shown->transform.SetLocalScale(shown->transform.LocalScale() * (distance / InReach));
}

void KeyboardCaller::OnDisabled() {
    if (shown)
        shown->Destroy();
}

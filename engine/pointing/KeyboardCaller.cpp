#include "engine/pointing/KeyboardCaller.h"

#include "engine/input/Input.h"
#include "engine/objects/Create.h"
#include "engine/panels/Keyboard.h"
#include "engine/panels/Typing.h"

namespace {

constexpr float Reach = 1.1f;
constexpr float DegreesBelowField = 22;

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
    const Quaternion way = toField * Quaternion::Euler(DegreesBelowField, 0, 0);
    shown = Create(*keyboard, {.position = transform.Position() + way.Forward() * Reach, .rotation = way});
}

void KeyboardCaller::OnDisabled() {
    if (shown)
        shown->Destroy();
}

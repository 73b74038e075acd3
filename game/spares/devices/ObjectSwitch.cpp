/*
 * Hides one list of objects and shows another when a subclass reports that its condition holds.
 */
#include "game/spares/devices/ObjectSwitch.h"

void ObjectSwitch::Describe(ClassOf<ObjectSwitch>& it) {
    it.Field("enableObjects", &ObjectSwitch::enableObjects);
    it.Field("disableObjects", &ObjectSwitch::disableObjects);
}

void ObjectSwitch::SwitchIf(bool holds) {
    // A failed condition leaves both lists as they are, rather than switching them the other way.
    if (!holds)
        return;
    // Hiding comes first, so an object in both lists ends up shown.
    for (const Ref<SceneObject>& each : disableObjects)
        each->SetActive(false);
    for (const Ref<SceneObject>& each : enableObjects)
        each->SetActive(true);
}

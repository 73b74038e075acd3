/*
 * Sets each listed object active on creation, with no condition and no way back.
 */
#include "game/spares/devices/EnableOnAwake.h"

void EnableOnAwake::Describe(ClassOf<EnableOnAwake>& it) {
    it.Field("gameObjects", &EnableOnAwake::gameObjects);
}

void EnableOnAwake::OnCreated() {
    for (const Ref<SceneObject>& each : gameObjects)
        each->SetActive(true);
}

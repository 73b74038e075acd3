/*
 * Arms a timer on the first frame, which then calls `Activate`. The field shown as "Delay" is held
 * in `seconds`, because `Delay` is the call that arms the timer.
 */
#pragma once

#include "engine/objects/SceneObject.h"

/// Switches something on, some seconds after its first frame.
class LootDrop_ActivatonDelay : public Component {
public:
    static void Describe(ClassOf<LootDrop_ActivatonDelay>& it) {
        it.Field("objectToActivate", &LootDrop_ActivatonDelay::objectToActivate);
        it.Field("Delay", &LootDrop_ActivatonDelay::seconds);
    }

    Ref<SceneObject> objectToActivate;
    float seconds = 0;

private:
    void OnFirstFrame() override { Delay(seconds, &LootDrop_ActivatonDelay::Activate); }
    void Activate() { objectToActivate->SetActive(true); }
};

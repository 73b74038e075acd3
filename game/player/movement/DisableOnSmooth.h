/*
 * Switches its object off on being enabled unless the locomotion type is Teleport; nothing here
 * switches it on again.
 */
#pragma once

#include "engine/objects/SceneObject.h"
#include "game/foundation/platform/PlayerGear.h"

/// Hides its object from players who walk.
class DisableOnSmooth : public Component {
public:
    static void Describe(ClassOf<DisableOnSmooth>&) {}

private:
    void OnEnabled() override {
        if (playerGear->Uses(&AppSettings::locomotionType) != AppSettings::LocomotionType::Teleport)
            object.SetActive(false);
    }
};

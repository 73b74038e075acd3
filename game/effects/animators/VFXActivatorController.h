#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Switch.h"
#include "game/actors/placed/StandarActorInitializer.h"

/// Lets the first `Particles` at or below its object play and rest by turns.
class VFXActivatorController : public Component, public IInitializeStandardActors {
public:
    static void Describe(ClassOf<VFXActivatorController>& it);

    /// Seconds of playing, and of rest.
    float activeDuration = 1, reactiveDuration = 1;

    /// From a map: "2,3" plays for two seconds and rests for three. Anything else changes nothing.
    void TakeSpawnParams(const std::string& text) override;

private:
    void OnFirstFrame() override { Switch(true); }
    void OnFrame() override;
    void Switch(bool on);

    bool active = false;
    float counter = 0;
};

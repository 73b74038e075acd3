/*
 * Switches particles between playing and resting, each for its own time. `counter` measures the
 * current phase, and `Switch` sets it back to 0 whenever the phase changes.
 */
#include "game/effects/animators/VFXActivatorController.h"

#include <optional>
#include <vector>

#include "engine/effects/Particles.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"

void VFXActivatorController::Describe(ClassOf<VFXActivatorController>& it) {
    it.Field("activeDuration", &VFXActivatorController::activeDuration);
    it.Field("reactiveDuration", &VFXActivatorController::reactiveDuration);
}

void VFXActivatorController::TakeSpawnParams(const std::string& text) {
    const std::vector<std::string> parts = Split(text, ',');
    if (parts.size() < 2)
        return;
    // Both numbers are read before either field is written, so bad text cannot leave half a
    // change. An infinity or NaN in either one spoils the sum, which lets one check cover both.
    const std::optional<float> playing = ReadFloat(parts[0]), resting = ReadFloat(parts[1]);
    if (!playing || !resting || !std::isfinite(*playing + *resting))
        return;
    activeDuration = *playing;
    reactiveDuration = *resting;
}

void VFXActivatorController::OnFrame() {
    counter += FrameTime();
    if (counter >= (active ? activeDuration : reactiveDuration))
        Switch(!active);
}

void VFXActivatorController::Switch(bool on) {
    active = on;
    counter = 0;
    Particles& particles = *object.GetBelow<Particles>();
    on ? particles.Play() : particles.Stop();
}

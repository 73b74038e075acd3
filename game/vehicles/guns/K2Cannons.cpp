/*
 * Runs two independent timetables, one for cannon volleys and one for lasers, by switching effect
 * objects on and off. `OnFirstFrame` starts each only if it has something to show, and each volley
 * books its own end through `Delay`.
 */
#include "game/vehicles/guns/K2Cannons.h"

#include <algorithm>

#include "game/foundation/utilities/Dice.h"

namespace {

constexpr float VolleySeconds = 6;

void ShowAll(const std::vector<Ref<SceneObject>>& effects, bool show) {
    for (const Ref<SceneObject>& effect : effects)
        effect->SetActive(show);
}

}  // namespace

void K2Cannons::Describe(ClassOf<K2Cannons>& it) {
    it.Field("initialShotTimer", &K2Cannons::initialShotTimer);
    it.Field("recurrentShotTimer", &K2Cannons::recurrentShotTimer);
    it.Field("initialLaserShotTimer", &K2Cannons::initialLaserShotTimer);
    it.Field("recurrentLaserShotTimer", &K2Cannons::recurrentLaserShotTimer);
    it.Field("cannonLight", &K2Cannons::cannonLight);
    it.Field("shotVFX", &K2Cannons::shotVFX);
    it.Field("laserVFX", &K2Cannons::laserVFX);
    it.Field("laserTargets", &K2Cannons::laserTargets);
}

void K2Cannons::OnFirstFrame() {
    if (!shotVFX.empty())
        Repeat(initialShotTimer, recurrentShotTimer, &K2Cannons::FireCannons);
    // `FireLasers` picks from the targets without a check, so an empty list must never get there.
    if (!laserVFX.empty() && !laserTargets.empty())
        Repeat(initialLaserShotTimer, recurrentLaserShotTimer, &K2Cannons::FireLasers);
}

void K2Cannons::FireCannons() {
    constexpr float FlashSeconds = 0.2f;
    ShowAll(shotVFX, true);
    cannonLight->SetActive(true);
    Delay(FlashSeconds, &K2Cannons::StopLight);
    // The light goes after 0.2 seconds and the effects after 6. With less than 6 seconds between
    // volleys, the end of one would cut the next short.
    Delay(VolleySeconds, &K2Cannons::StopCannons);
}

void K2Cannons::StopCannons() {
    ShowAll(shotVFX, false);
}

void K2Cannons::FireLasers() {
    // Four targets give 3 and a single one gives 1, so the index stays inside the list with the
    // upper bound left out of the draw.
    const int choices = std::max(int(laserTargets.size()) - 1, 1);
    // Each beam draws for itself, so several may point at the same target.
    for (const Ref<SceneObject>& beam : laserVFX)
        beam->transform.LookAt(laserTargets[std::size_t(dice->Int(0, choices))]->transform.Position());
    ShowAll(laserVFX, true);
    Delay(VolleySeconds, &K2Cannons::StopLasers);
}

void K2Cannons::StopLasers() {
    ShowAll(laserVFX, false);
}

/*
 * Dims the lamps, suns and surroundings of the place while the component is enabled and restores
 * them when it is disabled. `OnEnabled` records how bright each is, `OnFrame` moves `fallen`
 * towards 1 within `secondsToFall`, and `Show` reckons from the record, not from the current
 * strength, so that repeated calls don't add up.
 */
#include "game/galaxy/GalaxyDusk.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Find.h"

void GalaxyDusk::Describe(ClassOf<GalaxyDusk>& it) {
    it.Field("lamps", &GalaxyDusk::lamps);
    it.Field("sun", &GalaxyDusk::sun);
    it.Field("ambient", &GalaxyDusk::ambient);
    it.Field("secondsToFall", &GalaxyDusk::secondsToFall);
}

void GalaxyDusk::OnEnabled() {
    const std::vector<Ref<Lamp>> own = object.GetAllBelow<Lamp>(Inactive::Include);
    for (const Ref<Lamp>& lamp : FindAll<Lamp>())
        if (std::ranges::find(own, lamp) == own.end())
            otherLamps.push_back({lamp, lamp->strength});
    for (const Ref<Sun>& one : FindAll<Sun>())
        suns.push_back({one, one->strength});
    for (const Ref<Surroundings>& air : FindAll<Surroundings>())
        airs.push_back({air, air->ambientLight});
}

void GalaxyDusk::OnFrame() {
    if (fallen < 1)
        Show(std::min(fallen + FrameTime() / secondsToFall, 1.0f));
}

// The lights are restored before their records go. `Show(0)` also resets `fallen`, so that the
// next dusk falls anew.
void GalaxyDusk::OnDisabled() {
    Show(0);
    otherLamps.clear();
    suns.clear();
    airs.clear();
}

// With `lamps` at 0.4, a lamp of strength 2 has 1.4 at a share of 0.5 and 0.8 at 1. Lights that
// are gone by now are passed over.
void GalaxyDusk::Show(float share) {
    fallen = share;
    for (const auto& [lamp, strength] : otherLamps)
        if (lamp)
            lamp->strength = strength * std::lerp(1.0f, lamps, share);
    for (const auto& [one, strength] : suns)
        if (one)
            one->strength = strength * std::lerp(1.0f, sun, share);
    for (const auto& [air, strength] : airs)
        if (air)
            air->ambientLight = strength * std::lerp(1.0f, ambient, share);
}

#pragma once

#include <vector>

#include "engine/scenery/Lamp.h"
#include "engine/scenery/Sun.h"
#include "engine/scenery/Surroundings.h"

/// While it is on, the place around it lies in dusk, so that what shines over the map table lights it. Lamps
/// on and below its own object stay as they are.
class GalaxyDusk : public Component {
public:
    static void Describe(ClassOf<GalaxyDusk>& it);

    // Set by the template.
    /// What is left of the light.
    float lamps = 0.4f, sun = 0.6f, ambient = 0.5f;
    float secondsToFall = 0.8f;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void Show(float share);

    /// What shines around it, and how brightly by day.
    template <class T>
    struct Dimmed {
        Ref<T> light;
        float strength = 0;
    };
    std::vector<Dimmed<Lamp>> otherLamps;
    std::vector<Dimmed<Sun>> suns;
    std::vector<Dimmed<Surroundings>> airs;
    /// From 0, as it was before, to 1.
    float fallen = 0;
};

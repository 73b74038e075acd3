#pragma once

#include <string>

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

struct GalaxyPlanet;

/// What stands at a planet on the board: its name, and who fights there. It is also the button that a beam,
/// the mouse or the keys press.
class GalaxyPlanetSign : public Component {
public:
    static void Describe(ClassOf<GalaxyPlanetSign>& it);

    // Set by the template.
    Ref<Text> planetTitle;

    void Show(const GalaxyPlanet& planet, int fighters, bool isAttacked);
};

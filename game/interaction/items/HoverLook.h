#pragma once

#include <vector>

#include "engine/scenery/Drawn.h"

/// How a thing shows that a hand could take it: a part of items and of holsters.
class HoverLook {
public:
    static void Describe(ClassOf<HoverLook>& it);

    enum class HoverMode {
        SHADER,    // it keeps its paints and gets an outline
        MATERIAL,  // it wears another material
    };

    std::vector<Ref<Drawn>> hovers;
    // One for each of these. Where the lists end, they get an outline, or the material "ghost".
    std::vector<HoverMode> hoverModes;
    std::vector<MaterialAsset> hoverMats;
    Colour hoverOutline{0.18f, 0.88f, 0.75f};

    /// Off, all look as they did before.
    void ShowHover(bool on);

private:
    struct Before {
        Ref<Drawn> drawn;
        MaterialAsset material;
        Colour outline;
    };
    std::vector<Before> changed;
};

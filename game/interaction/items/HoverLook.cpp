/*
 * Gives the listed drawn things an outline or another material while hovered, and remembers their
 * former looks in `changed` to put them back.
 */
#include "game/interaction/items/HoverLook.h"

void HoverLook::Describe(ClassOf<HoverLook>& it) {
    it.Field("hovers", &HoverLook::hovers);
    it.Field("hoverModes", &HoverLook::hoverModes);
    it.Field("hoverMats", &HoverLook::hoverMats);
    it.Field("hoverOutline", &HoverLook::hoverOutline);
}

void HoverLook::ShowHover(bool on) {
    // Old looks are restored before new ones are saved, so a repeated call doesn't save the hover
    // look of the last one.
    for (const Before& before : std::exchange(changed, {}))
        if (before.drawn) {
            before.drawn->material = before.material;
            before.drawn->outline = before.outline;
        }
    for (std::size_t i = 0; on && i < hovers.size(); ++i) {
        const Ref<Drawn> drawn = hovers[i];
        if (!drawn)
            continue;
        // Both are saved, whichever of them the mode changes.
        changed.push_back({drawn, drawn->material, drawn->outline});
        if (i >= hoverModes.size() || hoverModes[i] == HoverMode::SHADER)
            drawn->outline = hoverOutline;
        else
            drawn->material =
                i < hoverMats.size() && !hoverMats[i].IsNone() ? hoverMats[i] : MaterialAsset{"ghost"};
    }
}

/*
 * Blends a model's paint and accent towards soot. The constructor keeps the starting colours, so
 * repeated calls of Show don't compound.
 */
#include "game/actors/visuals/Charring.h"

#include "engine/scenery/Model.h"

Charring::Charring(Model& charred, const Model& whole, Colour soot)
    : charred(charred), paint(whole.Wears("Body").colour), accent(whole.accent), soot(soot) {}

void Charring::Show(float progress) const {
    if (!charred)
        return;
    charred->SetColour("colour", Blend(paint, soot, progress), "Body");
    charred->SetColour("colour", Blend(accent, soot, progress), "Accent");
}

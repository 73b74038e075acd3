/*
 * Reads the worn colour once, in the first frame, then writes it back each frame with only its
 * cover changed, to `offset` plus the current swing.
 */
#include "game/spares/scenery/PulsateColor.h"

#include "engine/scenery/Drawn.h"
#include "engine/scenery/Material.h"
#include "engine/scenery/MaterialValues.h"

void PulsateColor::Describe(ClassOf<PulsateColor>& it) {
    it.Inherits<Swing>();
    it.Field("offset", &PulsateColor::offset);
    it.Field("ColorName", &PulsateColor::ColorName);
}

void PulsateColor::OnFirstFrame() {
    const Material worn = object.Get<Drawn>()->Wears();
    // The field is found by its name, and the cast holds only for a `Colour`, hence the type that
    // is asked for.
    tempColor = *static_cast<const Colour*>(MaterialValues::FieldOf(ColorName, TypeOf<Colour>()).In(&worn));
}

void PulsateColor::OnFrame() {
    tempColor.a = offset + Swung();
    object.Get<Drawn>()->SetColour(ColorName, tempColor);
}

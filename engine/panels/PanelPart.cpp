/*
 * Gives a part's object a Box if it lacks one, and reports changes to the canvas above, even
 * through inactive objects.
 */
#include "engine/panels/PanelPart.h"

#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"

void PanelPart::OnCreated() {
    if (!object.Get<Box>())
        object.Add<Box>();
}

void PanelPart::Touch() {
    if (const Ref<Canvas> canvas = object.GetAbove<Canvas>(Inactive::Include))
        canvas->Touch();
}

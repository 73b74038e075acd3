/*
 * Looks through the targets of the current game's canvases for a control whose path ends with a
 * name or which carries it as text, and can press it with a pointer of its own. The panels are
 * updated first, so that the search works on their present state. The first match that a pointer
 * would meet wins; a covered one is returned only if there is no other, and `Press` then throws
 * instead of pressing what lies before it.
 */
#include "engine/panels/Press.h"

#include <algorithm>
#include <stdexcept>

#include "engine/panels/Panels.h"
#include "engine/panels/Pointer.h"
#include "engine/panels/Text.h"

namespace {

// Meeting nothing at the target's middle counts as covered, just as meeting another control does.
bool IsCovered(const ControlPlace& place) {
    const Painter::Target* const met = place.canvas->Pick(place.point);
    return !met || met->control != place.control;
}

bool IsCalled(const Ref<Control>& control, std::string_view name) {
    // The slash makes whole names match: "Sound" finds "Settings/Sound", but not
    // "Settings/NoSound".
    if (control->object.Path().ends_with("/" + std::string(name)))
        return true;
    // Texts on other controls within this one are theirs.
    return std::ranges::any_of(control->object.GetAllBelow<Text>(), [&](const Ref<Text>& text) {
        return text->Get() == name && text->object.GetAbove<Control>() == control;
    });
}

}  // namespace

// One that can be reached, if there are several.
ControlPlace FindControlPlace(std::string_view name) {
    Panels& panels = Panels::Current();
    panels.Update();
    ControlPlace covered;
    std::string others;
    for (const Ref<Canvas>& canvas : panels.Canvases())
        for (const Painter::Target& target : canvas->Targets()) {
            if (!target.control)
                continue;
            const ControlPlace found{target.control, canvas, target.Middle()};
            others += "\n  " + target.control->Path();
            if (!IsCalled(target.control, name))
                continue;
            if (!IsCovered(found))
                return found;
            // Kept in case no match can be reached, so that the caller can tell a covered control
            // from a missing one.
            covered = found;
        }
    if (!covered.control)
        throw std::runtime_error("No panel shows a control \"" + std::string(name) +
                                 "\". There are:" + others);
    return covered;
}

Ref<Control> FindControl(std::string_view name) {
    return FindControlPlace(name).control;
}

void Press(std::string_view name) {
    const ControlPlace found = FindControlPlace(name);
    Pointer pointer;
    pointer.AimAt(*found.canvas, found.point);
    if (pointer.Over() != found.control)
        throw std::runtime_error(found.control->Path() + " is covered" +
                                 (pointer.Over() ? " by " + pointer.Over()->Path() : ""));
    pointer.SetPressed(true);
    pointer.SetPressed(false);
}

/*
 * Passes its alpha and input switches on to the ground that the painter draws with. The setters
 * call `Touch` only when a value really changes.
 */
#include "engine/panels/Group.h"

void Group::Describe(ClassOf<Group>& it) {
    it.Field("alpha", &Group::alpha);
    it.Field("takesInput", &Group::takesInput);
    it.Field("usable", &Group::usable);
    it.Method("SetAlpha", &Group::SetAlpha);
    it.Method("SetTakesInput", &Group::SetTakesInput);
}

void Group::SetAlpha(float to) {
    if (alpha == to)
        return;
    alpha = to;
    Touch();
}

void Group::SetTakesInput(bool takes) {
    if (takesInput == takes)
        return;
    takesInput = takes;
    Touch();
}

void Group::SetUsable(bool to) {
    if (usable == to)
        return;
    usable = to;
    Touch();
}

void Group::Prepare(Painter& painter, const Box&) {
    // Groups within groups multiply: 0.5 within 0.5 gives 0.25. Likewise, an inner one can't allow
    // input again that an outer one forbids.
    painter.ground.alpha *= alpha;
    painter.ground.takesInput &= takesInput && usable;
    painter.ground.isUsable &= usable;
}

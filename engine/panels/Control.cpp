/*
 * Derives one state from the flags and the number of pointers on a control, and fades between
 * states. The setters go through Refresh, which keeps the former state and the time of the change.
 * Prepare turns these into a progress from 0 to 1 on the ground, for whatever is drawn on it.
 */
#include "engine/panels/Control.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/maths/Numbers.h"

void Control::Describe(ClassOf<Control>& it) {
    it.Field("usable", &Control::usable);
    it.Field("locked", &Control::locked);
    it.Field("selected", &Control::selected);
    it.Field("main", &Control::main);
    it.Field("takesKeys", &Control::takesKeys);
    it.Event("Entered", &Control::Entered);
    it.Event("Left", &Control::Left);
    it.Method("SetUsable", &Control::SetUsable);
    it.Method("SetLocked", &Control::SetLocked);
    it.Method("SetSelected", &Control::SetSelected);
}

void Control::OnCreated() {
    Graphic::OnCreated();
    // Both are equal at first, so a control that starts out locked doesn't fade in from Normal.
    shown = before = State();
}

void Control::Refresh() {
    // A change that another state covers, such as being selected while hovered, starts no fade.
    if (const ControlState state = State(); state != shown) {
        before = std::exchange(shown, state);
        changed = Game::Current()->clock.RealNow();
    }
    Touch();
}

void Control::SetUsable(bool to) {
    usable = to;
    Refresh();
}

void Control::SetLocked(bool to) {
    locked = to;
    Refresh();
}

void Control::SetSelected(bool to) {
    if (selected == to)
        return;
    selected = to;
    Refresh();
}

void Control::SetMain(bool to) {
    main = to;
    Refresh();
}

void Control::SetPressed(bool to) {
    isPressed = to;
    Refresh();
}

void Control::Enter() {
    // Several pointers may be on it at once, so each Enter needs its Leave. The events follow
    // Refresh, so listeners already meet the new state.
    const bool isFirst = ++pointers == 1;
    Refresh();
    if (isFirst)
        Entered.Raise();
}

void Control::Leave() {
    const bool wasLast = --pointers == 0;
    Refresh();
    if (wasLast)
        Left.Raise();
}

// The order is the priority: a selected control under a pointer is Hovered, and a locked one stays
// Locked whatever else holds.
ControlState Control::State() const {
    if (locked)
        return ControlState::Locked;
    if (!usable)
        return ControlState::Disabled;
    if (isPressed)
        return ControlState::Pressed;
    if (pointers > 0)
        return ControlState::Hovered;
    if (selected)
        return ControlState::Selected;
    return main ? ControlState::Main : ControlState::Normal;
}

void Control::Prepare(Painter& painter, const Box&) {
    const Theme::Motion& motion = painter.theme.motion;
    const float seconds = shown == ControlState::Pressed    ? motion.press
                          : shown == ControlState::Hovered  ? motion.hover
                          : shown == ControlState::Selected ? motion.select
                                                            : motion.leave;
    const auto passed = static_cast<float>(Game::Current()->clock.RealNow() - changed);
    Painter::Ground& ground = painter.ground;
    ground.control = *this;
    // On ground that isn't usable it looks disabled at once, without a fade, unless it is selected
    // or locked.
    if (!ground.isUsable && !selected && !locked) {
        ground.state = ground.before = ControlState::Disabled;
        ground.change = 1;
        return;
    }
    ground.state = shown;
    ground.before = before;
    // After 0.05 of 0.2 seconds this is 0.25. More drawings are asked for only until it reaches 1.
    ground.change = before == shown ? 1 : Clamp01(passed / seconds);
    if (ground.change < 1)
        painter.KeepMoving();
}

void Control::Draw(Painter& painter, const Box& box) {
    painter.Catch(box.Inside());
}

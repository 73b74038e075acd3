/*
 * Turns key presses into undoing, redoing and deleting, one of them at most in a frame. The last
 * selected thing decides what is possible: while it is carried nothing is undone or redone, and
 * without one nothing is deleted. Letters go through the keyboard layout, and modifiers count on
 * either side.
 */
#include "game/editor/things/SelectionKeys.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Dialog.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/sharing/ValidationEditorUI.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"

namespace {

bool IsEitherHeld(Key left, Key right) {
    return input->Get(left).isHeld || input->Get(right).isHeld;
}

/// By the letter, as in every program.
bool IsPressed(Key letter) {
    return input->Get(input->layout.That(letter)).wentDown;
}

bool IsControlHeld() {
    return IsEitherHeld(Key::LeftControl, Key::RightControl);
}

bool IsShiftHeld() {
    return IsEitherHeld(Key::LeftShift, Key::RightShift);
}

}  // namespace

bool SelectionKeys::IsUndoPressed() {
    return IsPressed(Key::Z) && IsControlHeld() && !IsShiftHeld();
}

bool SelectionKeys::IsRedoPressed() {
    return IsControlHeld() && (IsPressed(Key::Y) || (IsPressed(Key::Z) && IsShiftHeld()));
}

bool SelectionKeys::MayDelete() {
    // No panel at all counts as a closed one.
    const Ref<ValidationEditorUI> publishing = ValidationEditorUI::instance;
    // It stays open while the menu is closed.
    return !(publishing && publishing->frame->object.IsActive()) &&
           std::ranges::none_of(FindAll<Dialog>(), [](const Ref<Dialog>& one) { return one->IsOpen(); });
}

void SelectionKeys::OnFrame() {
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    const bool isCarried = thing && thing->IsCarried();
    // Deleting comes last and needs Y without Control, so that Control and Y just redo. The Delete
    // key works for a carried thing too. Open dialogs stop deleting, but neither undoing nor
    // redoing.
    if (IsUndoPressed() && !isCarried)
        Deeds::instance->TakeBackLast();
    else if (IsRedoPressed() && !isCarried)
        Deeds::instance->DoAgain();
    else if (thing && (input->Get(Key::Delete).wentDown || (IsPressed(Key::Y) && !IsControlHeld())) &&
             MayDelete())
        thing->Group().Delete();
}

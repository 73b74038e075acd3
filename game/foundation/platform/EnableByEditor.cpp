/*
 * Switches its objects at creation by whether a WorldEditor instance exists, hence the order set
 * in Describe.
 */
#include "game/foundation/platform/EnableByEditor.h"

#include "game/editor/WorldEditor.h"

void EnableByEditor::Describe(ClassOf<EnableByEditor>& it) {
    it.Inherits<ObjectSwitch>();
    it.RunsAfter<WorldEditor>();
}

void EnableByEditor::OnCreated() {
    SwitchIf(bool(WorldEditor::instance));
}

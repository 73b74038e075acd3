/*
 * Switches its objects on creation if the rules of the place say that things don't work there.
 */
#include "game/spares/devices/EnableByEditor.h"

#include "game/foundation/PlaceRules.h"

void EnableByEditor::Describe(ClassOf<EnableByEditor>& it) {
    it.Inherits<ObjectSwitch>();
    // OnCreated reads the rules, so they have to be in place before it runs.
    it.RunsAfter<PlaceRules>();
}

void EnableByEditor::OnCreated() {
    SwitchIf(!PlaceRules::Here().thingsWork);
}

/*
 * Hides its object as soon as a name exists: quietly if there is one when it is enabled, with
 * `Chosen` raised if it comes while shown.
 */
#include "game/menu/NameNeeded.h"

#include "game/menu/NameField.h"
#include "game/online/service/Nick.h"

void NameNeeded::Describe(ClassOf<NameNeeded>& it) {
    it.Field("why", &NameNeeded::why);
    it.Event("Chosen", &NameNeeded::Chosen);
}

void NameNeeded::OnEnabled() {
    if (HasName())
        object.SetActive(false);
}

void NameNeeded::OnFrame() {
    why->SetActive(!object.Get<NameField>()->userNameAlert->IsActiveSelf());
    if (!HasName())
        return;
    object.SetActive(false);
    Chosen.Raise();
}

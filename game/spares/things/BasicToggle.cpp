/*
 * Puts the target into its starting state in the first frame, then flips it each time `ACTION`
 * comes from the hand that holds the item beside this.
 */
#include "game/spares/things/BasicToggle.h"

#include "engine/log/Log.h"

void BasicToggle::Describe(ClassOf<BasicToggle>& it) {
    it.Field("target", &BasicToggle::target);
    it.Field("startEnabled", &BasicToggle::startEnabled);
    it.Method("ACTION", &BasicToggle::ACTION);
}

void BasicToggle::OnFirstFrame() {
    if (!target)
        return LogError(Path() + ": No Target specified");
    // If the target or the item is missing, `item` stays empty, and `ACTION` does nothing from
    // then on.
    item = object.Get<VRInteractableItem>();
    if (!item)
        return LogError(Path() + ": This script requires an VRInteracableItem script on the same object");
    target->SetActive(startEnabled);
}

void BasicToggle::ACTION(Ref<VRInteractor> hand) {
    // A call from a hand that holds something else, or nothing, is ignored.
    if (target && item && hand->heldItem == item)
        target->SetActive(!target->IsActiveSelf());
}

/*
 * Turns a grab at the pouch into a spare magazine in the grabbing hand. The first frame leaves
 * only the owner's copy listening for pickups; a pickup then looks at the gun in the other hand
 * and, if that is reloaded by hand, creates a spare from its template and hands it over.
 */
#include "game/weapons/ammunition/MagazineSelectorController.h"

#include "engine/objects/Create.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/parts/VRMagazine.h"

void MagazineSelectorController::Describe(ClassOf<MagazineSelectorController>& it) {
    it.Event("magazineGrabbed", &MagazineSelectorController::magazineGrabbed);
}

void MagazineSelectorController::OnFirstFrame() {
    if (!IsMine())
        return object.Destroy();
    object.Get<VRInteractableItem>()->pickupEvent.Add(*this, &MagazineSelectorController::SelectMagazine);
}

void MagazineSelectorController::SelectMagazine() {
    const Ref<VRInteractor> hand = object.Get<VRInteractableItem>()->heldBy;
    // The pouch is let go first, even when no spare follows, so that the hand is free to take one.
    hand->Drop();
    const Ref<VRInteractableItem> gun = hand->GetOtherController()->heldItem;
    const Ref<VisualAmmo> ammunition = gun ? gun->object.Get<VisualAmmo>() : nullptr;
    if (!ammunition || !ammunition->magazine || !ammunition->manualReload)
        return;
    const Ref<SceneObject> spare = Create(*ammunition->magazine, {.position = transform.Position()});
    if (const Ref<VRMagazine> clip = spare->GetBelow<VRMagazine>())
        clip->addBulletOnLoad = false;
    AskPlayer::HandOver(*spare->GetBelow<VRInteractableItem>(), *hand);
    magazineGrabbed.Raise();
}

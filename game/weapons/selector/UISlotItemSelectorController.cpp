/*
 * Shows one weapon of the selector and passes a grab of it on. SetWeapon derives the icon, texts
 * and back colour from the weapon and the hand holding it. A pickup of the item on the same object
 * leads to SelectWeapon, which gives the grabbing hand and the weapon to the selector above; that
 * one then fills its places anew.
 */
#include "game/weapons/selector/UISlotItemSelectorController.h"

#include "engine/panels/Text.h"
#include "engine/scenery/Model.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/weapons/selector/HandApproach.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"

void UISlotItemSelectorController::Describe(ClassOf<UISlotItemSelectorController>& it) {
    it.Field("position", &UISlotItemSelectorController::position);
    it.Field("icon", &UISlotItemSelectorController::icon);
    it.Field("textItem", &UISlotItemSelectorController::textItem);
    it.Field("equippedElement", &UISlotItemSelectorController::equippedElement);
    it.Field("normalBackColor", &UISlotItemSelectorController::normalBackColor);
    it.Field("equippedBackColor", &UISlotItemSelectorController::equippedBackColor);
    it.Field("emptyBackColor", &UISlotItemSelectorController::emptyBackColor);
}

void UISlotItemSelectorController::OnCreated() {
    object.Get<VRInteractableItem>()->pickupEvent.Add(*this, &UISlotItemSelectorController::SelectWeapon);
}

void UISlotItemSelectorController::SetWeapon(Ref<VRInteractableItem> shown) {
    weapon = shown;
    const Ref<Model> look = weapon ? weapon->item->GetBelow<Model>(Inactive::Include) : nullptr;
    // A weapon without a model only loses its icon: its name still shows, and it can still be
    // taken.
    icon->SetEnabled(bool(look));
    if (look)
        icon->name = look->name;
    // An empty disc says so itself.
    textItem->object.Parent()->SetActive(bool(weapon));
    textItem->SetText(weapon ? LocalizationManager::GetText(weapon->itemId + "LongName") : "");

    const Ref<VRInteractor> hand = weapon ? weapon->heldBy : nullptr;
    equippedElement->object.SetActive(bool(hand));
    equippedElement->SetText(hand ? LocalizationManager::GetText(hand->IsLeftHand() ? "Left" : "Right") : "");
    // Being held outranks being present. The colour is only the far end of the blend in
    // HandApproach, which applies it on its next frame.
    object.Get<HandApproach>()->backColor = hand     ? equippedBackColor
                                            : weapon ? normalBackColor
                                                     : emptyBackColor;
    object.Get<VRInteractableItem>()->interactionDisabled = !weapon;
}

void UISlotItemSelectorController::SelectWeapon() {
    // Read before the call, because Choose makes this hand drop the item.
    const Ref<VRInteractor> hand = object.Get<VRInteractableItem>()->heldBy;
    object.GetAbove<UIWeaponSelectorController>()->Choose(*hand, weapon);
}

/*
 * Looks up the weapon of its place in every frame, first in the hands and then in the inventory,
 * but touches the button only when the item or its being held has changed. Pressing and pointing
 * look it up anew, so they act on what is there at that moment.
 */
#include "game/command_ui/menu/WeaponSlotButton.h"

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/command_ui/menu/ContextualUIInventory.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"

void WeaponSlotButton::Describe(ClassOf<WeaponSlotButton>& it) {
    it.Field("position", &WeaponSlotButton::position);
}

void WeaponSlotButton::OnCreated() {
    // The page may still be inactive when its buttons are created. The handlers keep a reference
    // to it, so it has to live as long as they can be called.
    ContextualUIInventory& page = *object.GetAbove<ContextualUIInventory>(Inactive::Include);
    Button& button = *object.Get<Button>();
    button.Pressed.Add(*this, [this, &page] { page.SelectInventoryItem(Weapon()); });
    button.Entered.Add(*this, [this, &page] {
        if (const Ref<VRInteractableItem> weapon = Weapon())
            page.Explain(weapon->itemId + "LongName", weapon->itemId + "Description");
    });
}

void WeaponSlotButton::OnEnabled() {
    object.FindChild("Key")->SetActive(AppSettings::instance->FPSMode);
}

Ref<VRInteractableItem> WeaponSlotButton::Weapon() const {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<PersonalInventoryController> inventory = rig.inventoryController;
    if (!inventory)
        return nullptr;
    for (const Ref<VRInteractor>& hand : {rig.LeftHand, rig.RightHand})
        if (const Ref<VRInteractableItem> held = hand->heldItem;
            held && inventory->GetWeaponItemSlot(held->itemUID) &&
            inventory->GetWeaponItemSlot(held->itemUID) == inventory->GetSlot(position))
            return held;
    return inventory->TryGetItem(position);
}

void WeaponSlotButton::OnFrame() {
    const Ref<VRInteractableItem> weapon = Weapon();
    const Look look{weapon ? weapon->itemId : "", weapon && weapon->heldBy};
    // Empty at first, so the first frame draws even an empty place.
    if (std::exchange(shown, look) == look)
        return;
    const auto* entry = AppSettings::instance->weaponConfig.FindById(look.itemId);
    object.Get<Text>()->SetIcon(entry ? entry->icon : "");
    // Without an entry for the id, the button has no icon and can't be used.
    object.Get<Button>()->SetUsable(entry);
    object.Get<Button>()->SetSelected(look.isHeld);
}

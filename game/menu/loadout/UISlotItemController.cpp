/*
 * Fills a button with one weapon: its sign, its name and, while the weapon is locked, its price in
 * the colour that tells whether the player can pay. The weapon page uses it for the slots on the
 * body and for the list in the armory.
 */
#include "game/menu/loadout/UISlotItemController.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/online/opponents/SalesController.h"

void UISlotItemController::Describe(ClassOf<UISlotItemController>& it) {
    it.Field("textItem", &UISlotItemController::textItem);
    it.Field("priceElement", &UISlotItemController::priceElement);
    it.Field("tip", &UISlotItemController::tip);
}

void UISlotItemController::SetWeapon(const Loadout::Weapon* weapon) const {
    textItem->SetIcon(weapon ? weapon->icon : "plus");
    const std::string name = weapon ? weapon->longName : "Empty";
    if (tip)
        tip->Explain(name);
    else
        textItem->SetText(LocalizationManager::GetText(name));
    const bool isLocked = weapon && Loadout::IsLocked(*weapon);
    priceElement->object.SetActive(isLocked);
    if (!isLocked)
        return;
    // Null never counts as locked, so weapon can be read from here on.
    priceElement->SetText(SalesController::SignOf("Weapon", weapon->id) + "$" +
                          LocalizationManager::GetNumber(weapon->cost));
    // A price equal to the player's minerals still counts as payable.
    priceElement->SetColour(weapon->cost > AppSettings::instance->totalMinerals ? "warning" : "own");
}

#include "game/menu/loadout/UISlotItemController.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

void UISlotItemController::Describe(ClassOf<UISlotItemController>& it) {
    it.Field("textItem", &UISlotItemController::textItem);
    it.Field("priceElement", &UISlotItemController::priceElement);
}

void UISlotItemController::SetWeapon(const Loadout::Weapon* weapon) const {
    textItem->SetIcon(weapon ? weapon->icon : "plus");
    textItem->SetText(LocalizationManager::GetText(weapon ? weapon->id + "LongName" : "Empty"));
    const bool isLocked = weapon && Loadout::IsLocked(*weapon);
    priceElement->object.SetActive(isLocked);
    if (!isLocked)
        return;
    priceElement->SetText("$" + LocalizationManager::GetNumber(weapon->cost));
    priceElement->SetColour(weapon->cost > AppSettings::instance->totalMinerals ? "warning" : "own");
}

#include "game/player/PersonalInventoryController.h"

// TODO
void PersonalInventoryController::Describe(ClassOf<PersonalInventoryController>&) {}
void PersonalInventoryController::InitInventory() {}
void PersonalInventoryController::ResetInventory() {}
void PersonalInventoryController::RefreshInventory() {}
void PersonalInventoryController::ReFillItem(const std::string&, SlotPositions) {}
bool PersonalInventoryController::TryStoreItem(Ref<VRInteractableItem>) {
    return false;
}
Ref<VRInteractableItem> PersonalInventoryController::TryGetItem(const std::string&) const {
    return {};
}
Ref<VRInteractableItem> PersonalInventoryController::TryGetItem(SlotPositions) const {
    return {};
}
std::vector<Ref<VRInteractableItem>> PersonalInventoryController::GetInventoryItems() const {
    return {};
}
Ref<ItemSlot> PersonalInventoryController::GetSlot(SlotPositions) const {
    return {};
}
Ref<ItemSlot> PersonalInventoryController::GetWeaponItemSlot(const std::string&) const {
    return {};
}
Ref<ItemSlot> PersonalInventoryController::GetEmptySlot(const Slots&) const {
    return {};
}
SlotPositions PersonalInventoryController::GetEmptyPosition(const Slots&) const {
    return SlotPositions::Empty;
}
void PersonalInventoryController::ChangeWeaponVisiblity(bool) {}
void PersonalInventoryController::ReturnWhenDropped(VRInteractableItem&) {}
void PersonalInventoryController::OnLateFrame() {}

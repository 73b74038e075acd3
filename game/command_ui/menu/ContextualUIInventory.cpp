#include "game/command_ui/menu/ContextualUIInventory.h"

#include "engine/classes/ClassOf.h"

void ContextualUIInventory::Describe(ClassOf<ContextualUIInventory>&) {
    // TODO
}

void ContextualUIInventory::OnPanelEnabled() {
    // TODO
}

void ContextualUIInventory::EnableMultitool(bool) {
    // TODO
}

void ContextualUIInventory::DisableStructures() {
    // TODO
}

void ContextualUIInventory::SelectInventoryItem(const std::string&, Ref<VRInteractableItem>) {
    // TODO
}

void ContextualUIInventory::SelectMaterializer() {
    // TODO
}

void ContextualUIInventory::StartGame() {
    // TODO
}

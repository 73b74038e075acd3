#include "game/command_ui/menu/ContextualUIController.h"

#include "engine/classes/ClassOf.h"

void ContextualUIController::Describe(ClassOf<ContextualUIController>&) {
    // TODO
}

void ContextualUIController::OpenUI(bool) {
    // TODO
}

void ContextualUIController::CloseUI() {
    // TODO
}

void ContextualUIController::FollowObject(Ref<SceneObject>) {
    // TODO
}

void ContextualUIController::PinToSecondaryHand() {
    // TODO
}

void ContextualUIController::PinToMainHand() {
    // TODO
}

void ContextualUIController::TogglePinMode() {
    // TODO
}

void ContextualUIController::Dock(bool) {
    // TODO
}

bool ContextualUIController::IsShown() const {
    return {};  // TODO
}

void ContextualUIController::ShowPanel(Ref<SceneObject>) {
    // TODO
}

void ContextualUIController::HidePanels() {
    // TODO
}

void ContextualUIController::ShowTabs(bool) {
    // TODO
}

void ContextualUIController::ShowQuickScorePanel(bool) {
    // TODO
}

void ContextualUIController::SetTitle(const std::string&) {
    // TODO
}

ContextualUIEditActor& ContextualUIController::UnitPage() const {
    throw std::logic_error("No such page.");  // TODO
}

ContextualUIEditStructure& ContextualUIController::StructurePage() const {
    throw std::logic_error("No such page.");  // TODO
}

void ContextualUIController::ShowBanner(const std::string&, bool) {
    // TODO
}

void ContextualUIController::DeactivateBanner() {
    // TODO
}

void ContextualUIController::OnCreated() {
    // TODO
}

void ContextualUIController::OnFirstFrame() {
    // TODO
}

void ContextualUIController::OnFrame() {
    // TODO
}

void ContextualUIController::OnDestroyed() {
    // TODO
}

void ContextualUIController::OpenTab(int) {
    // TODO
}

void ContextualUIController::Pin(bool) {
    // TODO
}

void ContextualUIController::ShowFigures() {
    // TODO
}

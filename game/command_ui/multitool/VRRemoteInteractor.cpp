#include "game/command_ui/multitool/VRRemoteInteractor.h"

#include "engine/classes/ClassOf.h"

void VRRemoteInteractor::Describe(ClassOf<VRRemoteInteractor>&) {
    // TODO
}

Ref<VRRemoteInteractor> VRRemoteInteractor::Of(Ref<VRInteractableItem>) {
    return {};  // TODO
}

Ref<VRRemoteInteractor> VRRemoteInteractor::InMainHand() {
    return {};  // TODO
}

Ref<VRRemoteInteractor> VRRemoteInteractor::TakeInHand() {
    return {};  // TODO
}

Ref<VRInteractor> VRRemoteInteractor::interactor() const {
    return {};  // TODO
}

void VRRemoteInteractor::DisableTool() {
    // TODO
}

void VRRemoteInteractor::EnterEditMode() {
    // TODO
}

void VRRemoteInteractor::ExitEditMode() {
    // TODO
}

void VRRemoteInteractor::EnterSetDestinationMode() {
    // TODO
}

void VRRemoteInteractor::EnterSetWayPointsMode() {
    // TODO
}

void VRRemoteInteractor::EnterAttackTargetMode() {
    // TODO
}

void VRRemoteInteractor::CreateStructure(const StructureData&) {
    // TODO
}

void VRRemoteInteractor::CancelPlacement() {
    // TODO
}

void VRRemoteInteractor::OnCreated() {
    // TODO
}

void VRRemoteInteractor::OnFrame() {
    // TODO
}

void VRRemoteInteractor::OnDisabled() {
    // TODO
}

void VRRemoteInteractor::Rest() {
    // TODO
}

bool VRRemoteInteractor::IsOverUI() const {
    return {};  // TODO
}

void VRRemoteInteractor::Cast() {
    // TODO
}

void VRRemoteInteractor::Point() {
    // TODO
}

void VRRemoteInteractor::Place() {
    // TODO
}

void VRRemoteInteractor::Hover(Ref<ZelvorActor>) {
    // TODO
}

void VRRemoteInteractor::LockOn(Ref<ZelvorActor>) {
    // TODO
}

void VRRemoteInteractor::DrawLasso() {
    // TODO
}

void VRRemoteInteractor::OnShoot(const ValueList&) {
    // TODO
}

bool VRRemoteInteractor::IsDoubleClick() {
    return {};  // TODO
}

void VRRemoteInteractor::Build() {
    // TODO
}

void VRRemoteInteractor::Select(Ref<ZelvorActor>) {
    // TODO
}

void VRRemoteInteractor::ChooseDestination() {
    // TODO
}

void VRRemoteInteractor::ClickedOnUnitWhileOnDestination(ZelvorActor&) {
    // TODO
}

void VRRemoteInteractor::FindUnitsInsideSelection() {
    // TODO
}

void VRRemoteInteractor::Switch(Mode) {
    // TODO
}

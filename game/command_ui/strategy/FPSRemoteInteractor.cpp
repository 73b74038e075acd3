#include "game/command_ui/strategy/FPSRemoteInteractor.h"

#include "engine/classes/ClassOf.h"

void FPSRemoteInteractor::Describe(ClassOf<FPSRemoteInteractor>&) {
    // TODO
}

bool FPSRemoteInteractor::HasUnits() const {
    return {};  // TODO
}

void FPSRemoteInteractor::OnClick(const Hit&, bool) {
    // TODO
}

void FPSRemoteInteractor::SelectMultipleUnits(std::vector<Ref<ZelvorActor>>) {
    // TODO
}

void FPSRemoteInteractor::ClearSelection() {
    // TODO
}

void FPSRemoteInteractor::ExecuteOrder(const Hit&) {
    // TODO
}

void FPSRemoteInteractor::AttackMove() {
    // TODO
}

void FPSRemoteInteractor::DefendArea() {
    // TODO
}

void FPSRemoteInteractor::Move() {
    // TODO
}

void FPSRemoteInteractor::Patrol() {
    // TODO
}

void FPSRemoteInteractor::AttackEnemy() {
    // TODO
}

void FPSRemoteInteractor::FollowMe() {
    // TODO
}

void FPSRemoteInteractor::Repair() {
    // TODO
}

void FPSRemoteInteractor::Recycle() {
    // TODO
}

void FPSRemoteInteractor::OnEnabled() {
    // TODO
}

void FPSRemoteInteractor::OnFrame() {
    // TODO
}

void FPSRemoteInteractor::OnDisabled() {
    // TODO
}

void FPSRemoteInteractor::TakeOrder(ContextualUIEditActor::Mode) {
    // TODO
}

void FPSRemoteInteractor::SetMode(Mode) {
    // TODO
}

void FPSRemoteInteractor::ShowPatrol() {
    // TODO
}

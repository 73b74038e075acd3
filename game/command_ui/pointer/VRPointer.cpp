#include "game/command_ui/pointer/VRPointer.h"

#include "engine/classes/ClassOf.h"

void VRPointer::Describe(ClassOf<VRPointer>&) {
    // TODO
}

void VRPointer::InputReceived(const std::string&) {
    // TODO
}

bool VRPointer::IsMouseOverUI() {
    return {};  // TODO
}

void VRPointer::OnCreated() {
    // TODO
}

void VRPointer::OnFrame() {
    // TODO
}

void VRPointer::OnDisabled() {
    // TODO
}

void VRPointer::Aim() {
    // TODO
}

void VRPointer::Rest() {
    // TODO
}

void VRPointer::Tell(bool) {
    // TODO
}

void VRPointer::Feel(const Theme::Feedback&) {
    // TODO
}

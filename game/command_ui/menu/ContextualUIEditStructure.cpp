#include "game/command_ui/menu/ContextualUIEditStructure.h"

#include "engine/classes/ClassOf.h"

void ContextualUIEditStructure::Describe(ClassOf<ContextualUIEditStructure>&) {
    // TODO
}

void ContextualUIEditStructure::SetStructureInfo(Ref<ZelvorStructure>) {
    // TODO
}

void ContextualUIEditStructure::SetMultiSelectInfo(std::vector<Ref<ZelvorActor>>) {
    // TODO
}

void ContextualUIEditStructure::Repair() {
    // TODO
}

void ContextualUIEditStructure::Recycle() {
    // TODO
}

void ContextualUIEditStructure::Back() {
    // TODO
}

void ContextualUIEditStructure::CloseSelection() {
    // TODO
}

void ContextualUIEditStructure::OnFrame() {
    // TODO
}

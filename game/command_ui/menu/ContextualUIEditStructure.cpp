#include "game/command_ui/menu/ContextualUIEditStructure.h"

#include "game/actors/ZelvorStructure.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/SelectionSummary.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/Upkeep.h"
#include "game/player/ZelvorPlayerController.h"

void ContextualUIEditStructure::Describe(ClassOf<ContextualUIEditStructure>& it) {
    it.Field("summary", &ContextualUIEditStructure::summary);
    it.Method("Repair", &ContextualUIEditStructure::Repair);
    it.Method("Recycle", &ContextualUIEditStructure::Recycle);
    it.Method("Back", &ContextualUIEditStructure::Back);
    it.Method("CloseSelection", &ContextualUIEditStructure::CloseSelection);
}

void ContextualUIEditStructure::SetStructureInfo(Ref<ZelvorStructure> structure) {
    if (structure)
        SetMultiSelectInfo({structure});
}

void ContextualUIEditStructure::SetMultiSelectInfo(std::vector<Ref<ZelvorActor>> actors) {
    Selection::Set(std::move(actors));
    const Selection::Actors members = Selection::Members();
    isMultiEdit = members.size() > 1;
    currentStructure = members.size() == 1 ? Ref<SceneObject>(members.front()->object) : nullptr;
    if (!members.empty())
        summary->Show(members);
}

void ContextualUIEditStructure::OnFrame() {
    if (const Selection::Actors members = Selection::Members(); members.empty())
        Back();
    else
        summary->Show(members);
}

void ContextualUIEditStructure::Repair() {
    Upkeep::RepairSelection();
}

void ContextualUIEditStructure::Recycle() {
    if (Upkeep::RecycleSelection())
        Back();
}

void ContextualUIEditStructure::Back() {
    Selection::Clear();
    currentStructure = nullptr;
    ContextualUIController& menu = *ContextualUIController::instance;
    menu.ShowPanel(menu.inventoryPanel);
}

void ContextualUIEditStructure::CloseSelection() {
    Back();
    ZelvorPlayerController::instance->CloseContextualUI(false);
}

/*
 * Shows the selected structures and passes the page's buttons on to `Upkeep`. The selection itself
 * lives in `Selection`: the two setters replace it, and each frame reads it back to refresh the
 * page, or leaves the page once it is empty.
 */
#include "game/command_ui/menu/ContextualUIEditStructure.h"

#include "game/actors/ZelvorStructure.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/OfferBoard.h"
#include "game/command_ui/menu/SelectionSummary.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/Upkeep.h"
#include "game/player/ZelvorPlayerController.h"

void ContextualUIEditStructure::Describe(ClassOf<ContextualUIEditStructure>& it) {
    it.Field("summary", &ContextualUIEditStructure::summary);
    it.Field("offers", &ContextualUIEditStructure::offers);
    it.Method("Repair", &ContextualUIEditStructure::Repair);
    it.Method("Recycle", &ContextualUIEditStructure::Recycle);
    it.Method("Back", &ContextualUIEditStructure::Back);
    it.Method("CloseSelection", &ContextualUIEditStructure::CloseSelection);
}

void ContextualUIEditStructure::SetStructureInfo(Ref<ZelvorStructure> structure) {
    if (structure)
        SetMultiSelectInfo({structure});
}

// Reads the selection back, since `actors` has been moved from. If nothing was taken up, the page
// isn't filled.
void ContextualUIEditStructure::SetMultiSelectInfo(std::vector<Ref<ZelvorActor>> actors) {
    Selection::Set(std::move(actors));
    if (!Selection::Members().empty())
        Refresh();
}

void ContextualUIEditStructure::OnFrame() {
    Selection::Members().empty() ? Back() : Refresh();
}

void ContextualUIEditStructure::Refresh() {
    const Selection::Actors members = Selection::Members();
    summary->Show(members);
    // Offers belong to a single structure; with two or more selected, the board gets none.
    offers->Show(members.size() == 1 ? members.front() : nullptr);
}

void ContextualUIEditStructure::Repair() {
    Upkeep::RepairSelection();
}

void ContextualUIEditStructure::Recycle() {
    // Recycling waits for the player to be sure, and the page stays open if it fails.
    if (summary->IsSureToRecycle() && Upkeep::RecycleSelection())
        Back();
}

void ContextualUIEditStructure::Back() {
    Selection::Clear();
    ContextualUIController& menu = *ContextualUIController::instance;
    menu.ShowPanel(menu.inventoryPanel);
}

void ContextualUIEditStructure::CloseSelection() {
    // Ends the selection first, so the menu closes with the building page as its last.
    Back();
    ZelvorPlayerController::instance->CloseContextualUI(false);
}

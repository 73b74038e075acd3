#pragma once

#include <vector>

#include "engine/objects/Component.h"

class OfferBoard;
class SelectionSummary;
class ZelvorActor;
class ZelvorStructure;

/// The menu's page for the selected structures: their state, upgrades, research, repair and recycling.
class ContextualUIEditStructure : public Component {
public:
    static void Describe(ClassOf<ContextualUIEditStructure>& it);

    // Set by the template.
    Ref<SelectionSummary> summary;
    Ref<OfferBoard> offers;

    // Fill the page for these, which become the whole selection.
    void SetStructureInfo(Ref<ZelvorStructure> structure);
    void SetMultiSelectInfo(std::vector<Ref<ZelvorActor>> actors);

    void Repair();
    void Recycle();
    /// Both end the selection; the first shows the page for building, the second closes the menu.
    void Back();
    void CloseSelection();

private:
    void OnFrame() override;

    void Refresh();
};

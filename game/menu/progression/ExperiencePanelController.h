#pragma once

#include <vector>

#include "engine/panels/List.h"
#include "game/foundation/tables/StructuresConfiguration.h"

/// A card for all that can be built, in the order in which experience unlocks it, and what the chosen one is.
class ExperiencePanelController : public Component {
public:
    static void Describe(ClassOf<ExperiencePanelController>& it);

    Ref<List> cards;
    Ref<Text> titleTxt, descriptionTxt, unlockTxt;

private:
    void OnCreated() override;
    void OnEnabled() override;

    void ShowDescription(int card);

    std::vector<StructureData> offered;
};

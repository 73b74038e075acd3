#pragma once

#include <map>

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

struct StructureData;

/// A card for all that can be built, in the order in which experience unlocks it, and what the chosen one is.
class ExperiencePanelController : public Component {
public:
    static void Describe(ClassOf<ExperiencePanelController>& it);

    Ref<SceneObject> cardTemplate, cards;
    Ref<Text> titleTxt, descriptionTxt, unlockTxt;

    void ShowDescription(const StructureData& thisStructure);

private:
    void OnEnabled() override;

    void AddCard(const StructureData& structure);

    /// By the id of their structure.
    std::map<int, Ref<Button>> buttons;
};

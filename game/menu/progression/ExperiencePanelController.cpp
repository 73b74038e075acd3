#include "game/menu/progression/ExperiencePanelController.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/panels/Picture.h"
#include "game/actors/StructuresConfiguration.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

bool IsReached(const StructureData& structure) {
    return AppSettings::instance->totalExpPoints >= structure.reqExperience;
}

}  // namespace

void ExperiencePanelController::Describe(ClassOf<ExperiencePanelController>& it) {
    it.Field("cardTemplate", &ExperiencePanelController::cardTemplate);
    it.Field("cards", &ExperiencePanelController::cards);
    it.Field("titleTxt", &ExperiencePanelController::titleTxt);
    it.Field("descriptionTxt", &ExperiencePanelController::descriptionTxt);
    it.Field("unlockTxt", &ExperiencePanelController::unlockTxt);
}

void ExperiencePanelController::OnEnabled() {
    for (const auto& [id, button] : std::exchange(buttons, {}))
        button->object.Destroy();

    std::vector<StructureData> offered = AppSettings::instance->structuresConfig.structures;
    std::erase_if(offered, [](const StructureData& structure) { return structure.godOnly; });
    std::ranges::stable_sort(offered, {}, &StructureData::reqExperience);
    for (const StructureData& structure : offered)
        AddCard(structure);

    const auto next = std::ranges::find_if_not(offered, IsReached);
    ShowDescription(next == offered.end() ? offered.at(0) : *next);
}

void ExperiencePanelController::AddCard(const StructureData& structure) {
    SceneObject& card = *Create(*cardTemplate, {.parent = cards});
    card.SetName(structure.name);
    card.Get<Picture>()->SetPicture(structure.picture);
    card.Get<Text>()->SetIcon(IsReached(structure) ? "check" : "lock");
    if (!IsReached(structure))
        card.Get<Picture>()->SetColour("disabled");
    card.Get<Button>()->Pressed.Add(*this, [this, structure] { ShowDescription(structure); });
    buttons[structure.id] = card.Get<Button>();
}

void ExperiencePanelController::ShowDescription(const StructureData& thisStructure) {
    for (const auto& [id, button] : buttons)
        button->SetSelected(id == thisStructure.id);
    titleTxt->SetText(LocalizationManager::GetText(thisStructure.name));
    descriptionTxt->SetText(LocalizationManager::GetText(thisStructure.description));
    unlockTxt->SetText(thisStructure.reqExperience > 0
                           ? LocalizationManager::GetNumber(thisStructure.reqExperience) + " XP"
                           : LocalizationManager::GetText(thisStructure.unlockWith));
    unlockTxt->SetColour(IsReached(thisStructure) ? "own" : "warning");
}

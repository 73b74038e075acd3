/*
 * Fills a list of cards from the table of structures and tells about one of them beside it. Each
 * time the page is enabled, the table is copied into `offered`, filtered and sorted, and the cards
 * are made from it in that order. A card's index is therefore also the index into `offered`, by
 * which a press finds its structure.
 */
#include "game/menu/progression/ExperiencePanelController.h"

#include <algorithm>

#include "engine/panels/Picture.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"

namespace {

bool IsReached(const StructureData& structure) {
    return AppSettings::instance->totalExpPoints >= structure.reqExperience;
}

}  // namespace

void ExperiencePanelController::Describe(ClassOf<ExperiencePanelController>& it) {
    it.Field("cards", &ExperiencePanelController::cards);
    it.Field("titleTxt", &ExperiencePanelController::titleTxt);
    it.Field("descriptionTxt", &ExperiencePanelController::descriptionTxt);
    it.Field("unlockTxt", &ExperiencePanelController::unlockTxt);
}

void ExperiencePanelController::OnCreated() {
    cards->Pressed.Add(*this, &ExperiencePanelController::ShowDescription);
}

void ExperiencePanelController::OnEnabled() {
    // A copy, since entries are dropped and reordered next, which the shared table must not
    // undergo.
    offered = AppSettings::instance->structuresConfig.structures;
    std::erase_if(offered, [](const StructureData& structure) { return structure.godOnly; });
    // Stable, so structures that need equal experience keep the order of the table.
    std::ranges::stable_sort(offered, {}, &StructureData::reqExperience);
    cards->Fill(offered, [](SceneObject& card, const StructureData& structure) {
        card.SetName(structure.name);
        card.Get<Picture>()->SetPicture(structure.picture);
        card.Get<Picture>()->SetColour(IsReached(structure) ? Tint() : Tint("disabled"));
        card.Get<Text>()->SetIcon(IsReached(structure) ? "check" : "lock");
    });

    // Begins with the next goal: for needs of 0, 100 and 300 and a total of 150 that is card 2.
    // When all are reached it is card 0.
    const auto next = std::ranges::find_if_not(offered, IsReached);
    ShowDescription(next == offered.end() ? 0 : static_cast<int>(next - offered.begin()));
}

void ExperiencePanelController::ShowDescription(int card) {
    const StructureData& chosen = offered.at(static_cast<std::size_t>(card));
    cards->Choose(card);
    titleTxt->SetText(LocalizationManager::GetText(chosen.name));
    descriptionTxt->SetText(chosen.About());
    // Where no experience is needed, `unlockWith` names the text to show instead.
    unlockTxt->SetText(chosen.reqExperience > 0
                           ? Filled("ExperiencePoints", LocalizationManager::GetNumber(chosen.reqExperience))
                           : LocalizationManager::GetText(chosen.unlockWith));
    unlockTxt->SetColour(IsReached(chosen) ? "own" : "warning");
}

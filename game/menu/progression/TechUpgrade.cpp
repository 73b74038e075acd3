/*
 * Turns the rules of ResearchTree into what one button shows: icon, short name, whether it is
 * chosen, and one sign for where the technology stands. Show reads all of this anew and keeps
 * nothing, so the button is as current as the last call.
 */
#include "game/menu/progression/TechUpgrade.h"

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/progression/ResearchTree.h"
#include "game/online/opponents/SalesController.h"

void TechUpgrade::Describe(ClassOf<TechUpgrade>& it) {
    it.Field("upgradeId", &TechUpgrade::upgradeId);
    it.Field("upgradeImage", &TechUpgrade::upgradeImage);
}

void TechUpgrade::Show(bool isChosen, const ResearchTree::Tech* running) const {
    using namespace ResearchTree;
    const Tech& tech = WithId(upgradeId);
    // The first case that holds wins. The running one is recognised by its address, so `running`
    // must point into the same table that WithId reads. While a long one runs there is no star,
    // but an offer still shows.
    const std::string state = running == &tech                                              ? "time"
                              : IsResearched(tech)                                          ? "check"
                              : MissingBefore(tech, running) || LacksAchievement(tech)      ? "lock"
                              : SalesController::IsOffered("Tech", std::to_string(tech.id)) ? "offer"
                              : !running && IsWorthwhile(tech)                              ? "star"
                                                                                            : "";
    Text& name = *object.FindChild("Name")->Get<Text>();
    name.SetIcon(upgradeImage.name);
    name.SetText(LocalizationManager::GetText(tech.shortName));
    object.Get<Button>()->SetSelected(isChosen);

    Text& sign = *object.FindChild("State")->Get<Text>();
    sign.SetIcon(state);
    sign.SetColour(state == "check" ? "own" : state == "lock" ? "disabled" : "warning");
}

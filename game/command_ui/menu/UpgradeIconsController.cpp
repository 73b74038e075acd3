/*
 * Joins the finished upgrades and the applied research into one line of icon markup, upgrades
 * first, and hides the object when that line is empty. Nothing is remembered, so it has to be
 * called again after a change.
 */
#include "game/command_ui/menu/UpgradeIconsController.h"

#include <algorithm>

#include "engine/panels/Text.h"
#include "game/actors/upgrades/Research.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"

namespace {

std::string UpgradeIcon(const std::string& icon, const std::string& text) {
    return " <icon=" + icon + ">" + text;
}

std::string BoughtIcons(const UpgradeController& upgrades) {
    std::string icons;
    for (const UpgradeController::UpgradeData& data : upgrades.upgrades) {
        // A type finished once shows its icon alone, one finished three times has a 3 behind it.
        const auto times = std::ranges::count(upgrades.Finished(), data.upgradeType);
        // Its higher levels are rows of their own.
        if (times > 0 && data.level == 0)
            icons += UpgradeIcon(data.sprite.name, times > 1 ? std::to_string(times) : "");
    }
    return icons;
}

std::string ResearchIcons(const UpgradeController& upgrades) {
    // Stands for no such research. Taking the largest id as the highest level relies on ids rising
    // along a chain.
    int damage = -1;
    bool hasHealth = false;
    for (const int id : upgrades.appliedResearch) {
        // Of a chain only the highest level counts.
        if (Research::RaisesDamage(id))
            damage = std::max(damage, id);
        hasHealth = hasHealth || Research::RaisesHealth(id);
    }
    const auto* firepower = AppSettings::instance->GetUpgradeById(damage);
    // How much health it is, the figure beside says already.
    return (firepower ? UpgradeIcon("weapon", firepower->iconText) : "") +
           (hasHealth ? UpgradeIcon("health", "") : "");
}

}  // namespace

void UpgradeIconsController::SetUIInfo(Ref<UpgradeController> upgrades) {
    // No controller is allowed, and hides the icons like one that has gained nothing.
    const std::string icons = upgrades ? BoughtIcons(*upgrades) + ResearchIcons(*upgrades) : "";
    object.SetActive(!icons.empty());
    object.Get<Text>()->SetText(icons);
}

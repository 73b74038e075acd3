/*
 * Fills the parts of a profile panel from AppSettings and the table of ranks. Refresh writes them
 * all from scratch, at the start and whenever experience, minerals or the language change. Parts
 * that aren't set are skipped, so panels with different parts can share this code.
 */
#include "game/menu/progression/UserProfilePanelController.h"

#include <algorithm>

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

void UserProfilePanelController::Describe(ClassOf<UserProfilePanelController>& it) {
    it.Field("emblem", &UserProfilePanelController::emblem);
    it.Field("rankName", &UserProfilePanelController::rankName);
    it.Field("experience", &UserProfilePanelController::experience);
    it.Field("progress", &UserProfilePanelController::progress);
    it.Field("minerals", &UserProfilePanelController::minerals);
    it.Field("researchPoints", &UserProfilePanelController::researchPoints);
    it.Method("Refresh", &UserProfilePanelController::Refresh);
}

void UserProfilePanelController::OnFirstFrame() {
    AppSettings::instance->OnExpUpdate.Add(*this, &UserProfilePanelController::Refresh);
    AppSettings::instance->OnMineralsUpdate.Add(*this, &UserProfilePanelController::Refresh);
    LocalizationManager::OnLanguageChanged->Add(*this, &UserProfilePanelController::Refresh);
    Refresh();
}

void UserProfilePanelController::Refresh() {
    const AppSettings& settings = *AppSettings::instance;
    const int points = settings.totalExpPoints;
    const AppSettings::Rank& rank = settings.GetRank(points);
    // The first rank that needs more than the present one, which requires the ranks to be sorted
    // by minExp. For ranks from 0, 100 and 300 and a player in the second, it is the third. At the
    // highest rank it is the end of the list, which must not be read.
    const auto next = std::ranges::upper_bound(settings.ranks, rank.minExp, {}, &AppSettings::Rank::minExp);
    const bool isHighest = next == settings.ranks.end();

    if (minerals)
        minerals->SetText(LocalizationManager::GetNumber(settings.totalMinerals));
    if (researchPoints)
        researchPoints->SetText(LocalizationManager::GetNumber(settings.totalResearchPoints));
    if (emblem) {
        emblem->SetIcon(rank.icon.name);
        // The distance from the start is the present rank's number counted from 1: 2 in the
        // example above.
        emblem->SetText(std::to_string(next - settings.ranks.begin()));
    }
    if (rankName) {
        rankName->SetIcon(rank.icon.name);
        rankName->SetText(LocalizationManager::GetText(rank.name));
    }
    if (experience)
        experience->SetText(LocalizationManager::GetNumber(points) +
                            (isHighest ? "" : " / " + LocalizationManager::GetNumber(next->minExp)));
    // Counted from 0 points, not from the start of the present rank: 150 points on the way to 300
    // fill half the bar.
    if (progress)
        progress->SetValue(isHighest ? 1 : float(points) / float(next->minExp));
}

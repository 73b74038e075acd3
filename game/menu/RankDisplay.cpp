/*
 * Turns the player's experience points into a rank's sign, number and name and a progress bar,
 * reading everything anew from AppSettings whenever the points or the language change.
 */
#include "game/menu/RankDisplay.h"

#include <algorithm>

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

void RankDisplay::Describe(ClassOf<RankDisplay>& it) {
    it.Field("emblem", &RankDisplay::emblem);
    it.Field("rankName", &RankDisplay::rankName);
    it.Field("experience", &RankDisplay::experience);
    it.Field("progress", &RankDisplay::progress);
}

void RankDisplay::OnFirstFrame() {
    AppSettings::instance->OnExpUpdate.Add(*this, &RankDisplay::Refresh);
    LocalizationManager::OnLanguageChanged->Add(*this, &RankDisplay::Refresh);
    // The two events tell only of later changes, so the first values are drawn here.
    Refresh();
}

void RankDisplay::Refresh() {
    const AppSettings& settings = *AppSettings::instance;
    const int points = settings.totalExpPoints;
    const AppSettings::Rank& rank = settings.GetRank(points);
    // Needs the ranks sorted by rising minExp. The next rank asks strictly more than this one, so
    // the division below never has a zero divisor. With ranks from 0, 1200 and 2400, a player at
    // 1500 in the second gets emblem 2 and a bar at 300 / 1200 = 0.25.
    const auto next = std::ranges::upper_bound(settings.ranks, rank.minExp, {}, &AppSettings::Rank::minExp);
    const bool isHighest = next == settings.ranks.end();

    if (emblem) {
        emblem->SetIcon(rank.icon.name);
        emblem->SetText(std::to_string(next - settings.ranks.begin()));
    }
    if (rankName) {
        rankName->SetIcon(rank.icon.name);
        rankName->SetText(LocalizationManager::GetText(rank.name));
    }
    if (experience)
        experience->SetText(LocalizationManager::GetNumber(points) +
                            (isHighest ? "" : " / " + LocalizationManager::GetNumber(next->minExp)));
    if (progress)
        progress->SetValue(isHighest ? 1 : float(points - rank.minExp) / float(next->minExp - rank.minExp));
}

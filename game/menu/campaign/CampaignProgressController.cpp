/*
 * Sums up the levels in the settings as a percentage for a bar and a text. `SetCampaignProgress`
 * does the counting and leaves the arithmetic to two static functions.
 */
#include "game/menu/campaign/CampaignProgressController.h"

#include <algorithm>

#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/menu/campaign/LevelProgress.h"

void CampaignProgressController::Describe(ClassOf<CampaignProgressController>& it) {
    it.Field("progressTxt", &CampaignProgressController::progressTxt);
    it.Field("progressSlider", &CampaignProgressController::progressSlider);
}

void CampaignProgressController::SetCampaignProgress() const {
    int missions = 0;
    bool hasWonFirstBattle = false;
    std::vector<std::string> completed;
    for (const AppSettings::LevelsData& level : AppSettings::instance->levels) {
        missions += level.campaignLevel;
        hasWonFirstBattle |= IsFirstBattle(level) && level.completed;
        if (level.campaignLevel && level.completed)
            completed.push_back(level.mapName);
    }
    const int won = static_cast<int>(completed.size());
    const int percent = PercentDone(hasWonFirstBattle, won, missions);
    progressSlider->SetValue(static_cast<float>(percent) / 100);
    // The percentage is rounded down, so stars replace it only when every mission is won.
    progressTxt->SetText(percent == 100 ? StarSigns(CheckDifficulty(completed, missions))
                                        : Filled("Percent", std::to_string(percent)));
}

int CampaignProgressController::PercentDone(bool hasWonFirstBattle, int won, int missions) {
    // Multiplied before the whole-number division: 5 wins of 12 and the first battle give 600 / 13
    // = 46. There must be a mission or a won first battle, as the divisor would be 0 otherwise.
    return (won + hasWonFirstBattle) * 100 / (missions + hasWonFirstBattle);
}

int CampaignProgressController::CheckDifficulty(const std::vector<std::string>& completed, int count) {
    int score = 0;
    for (const std::string& mapName : completed)
        score += StarsOfLevel(mapName);
    // The average, rounded down: 7 stars in 3 missions give 2. The inner maximum keeps an empty
    // campaign from dividing by 0.
    return std::clamp(score / std::max(count, 1), 1, 4);
}

/*
 * Fills one dialog that explains either a reward or a technology. The public setters pick the
 * title and hand their texts to `Show`, which writes them and switches the optional parts on or
 * off. Since `Show` sets the visibility of those parts on each call, nothing of an earlier
 * explanation stays visible by accident.
 */
#include "game/match/results/RewardsInfoController.h"

#include "engine/panels/Text.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/AchievementsConfiguration.h"

void RewardsInfoController::Describe(ClassOf<RewardsInfoController>& it) {
    it.Field("titleTxt", &RewardsInfoController::titleTxt);
    it.Field("infoTxt", &RewardsInfoController::infoTxt);
    it.Field("centeredInfoTxt", &RewardsInfoController::centeredInfoTxt);
    it.Field("achievementTxt", &RewardsInfoController::achievementTxt);
}

void RewardsInfoController::SetResearchInfo(const TechUpgradesConfiguration::UpgradesData& thisUpgrade) {
    // This has to come first: `Show` hides the achievement line, which is switched on again below
    // if there is one. The empty second text hides the large one.
    Show(thisUpgrade.name, "", thisUpgrade.description, "");
    const auto* achievement = AppSettings::instance->achievementsConfig.FindById(thisUpgrade.reqAchievement);
    // An upgrade whose required id finds no achievement shows no condition.
    achievementTxt->object.SetActive(achievement);
    if (achievement)
        achievementTxt->SetText(LocalizationManager::GetText(achievement->description));
}

void RewardsInfoController::SetMineralRewardInfo(const std::string& minerals, const std::string& rewardTxt,
                                                 const std::string& icon) {
    Show("Minerals", minerals, rewardTxt, icon);
}

void RewardsInfoController::SetAvatarRewardInfo(const std::string& avatar, const std::string& rewardTxt,
                                                const std::string& icon) {
    // `Show` puts the centred text up unchanged, so the avatar's key is translated here, and
    // before the capitals, which would alter the key.
    Show("Avatar", UpperCase(LocalizationManager::GetText(avatar)), rewardTxt, icon);
}

void RewardsInfoController::SetExperienceRewardInfo(const std::string& experience,
                                                    const std::string& rewardTxt, const std::string& icon) {
    Show("Experience", experience, rewardTxt, icon);
}

void RewardsInfoController::SetResearchPointsRewardInfo(const std::string& points,
                                                        const std::string& rewardTxt,
                                                        const std::string& icon) {
    Show("Research points", points, rewardTxt, icon);
}

// `title` and `rewardTxt` are keys that are translated here, while `centred` is finished text.
void RewardsInfoController::Show(const std::string& title, const std::string& centred,
                                 const std::string& rewardTxt, const std::string& icon) {
    titleTxt->SetText(LocalizationManager::GetText(title));
    centeredInfoTxt->object.SetActive(!centred.empty());
    centeredInfoTxt->SetPlainText(centred);
    if (!icon.empty())
        centeredInfoTxt->SetIcon(icon);
    infoTxt->SetText(LocalizationManager::GetText(rewardTxt));
    achievementTxt->object.SetActive(false);
}

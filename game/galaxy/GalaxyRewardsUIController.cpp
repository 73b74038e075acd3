#include "game/galaxy/GalaxyRewardsUIController.h"

#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/menu/MainMenuController.h"

namespace {

constexpr int MissionsOfReward = 3;

struct Bonus {
    AppSettings::Reward type;
    const char* icon;
    int base, forHard, forInsane;
};
constexpr Bonus Bonuses[] = {{AppSettings::Reward::Research, "research", 100, 25, 50},
                             {AppSettings::Reward::Experience, "experience", 5000, 1000, 2000},
                             {AppSettings::Reward::Minerals, "minerals", 10000, 1250, 2500}};

const Bonus& Earned() {
    return *std::ranges::find(Bonuses, AppSettings::instance->currentRewardType, &Bonus::type);
}

int Amount() {
    const Bonus& bonus = Earned();
    int amount = bonus.base;
    for (const std::string_view difficulty : Split(AppSettings::instance->currentMissionsDifficulties, ','))
        amount += difficulty == "Hard" ? bonus.forHard : difficulty == "Insane" ? bonus.forInsane : 0;
    return amount;
}

}  // namespace

void GalaxyRewardsUIController::Describe(ClassOf<GalaxyRewardsUIController>& it) {
    it.Field("txtRewardValue", &GalaxyRewardsUIController::txtRewardValue);
    it.Field("take", &GalaxyRewardsUIController::take);
}

void GalaxyRewardsUIController::OnCreated() {
    take->Pressed.Add(*this, &GalaxyRewardsUIController::ObtainReward);
}

void GalaxyRewardsUIController::SetRewardState() {
    object.SetActive(AppSettings::instance->currentMissionsComplete >= MissionsOfReward);
    txtRewardValue->SetIcon(Earned().icon);
    txtRewardValue->SetText("+" + LocalizationManager::GetNumber(Amount()));
}

void GalaxyRewardsUIController::ObtainReward() {
    AppSettings& settings = *AppSettings::instance;
    switch (const int amount = Amount(); settings.currentRewardType) {
        case AppSettings::Reward::Research:
            settings.AddResearchPoints(amount);
            // Whoever shows what the player owns counts anew.
            settings.OnMineralsUpdate.Raise();
            break;
        case AppSettings::Reward::Experience:
            settings.SetExperience(amount);
            break;
        case AppSettings::Reward::Minerals:
            settings.SetMinerals(amount);
            break;
    }
    Saved::Write(AppSettings::currentMissionsCompletedPrefKey, settings.currentMissionsComplete = 0);
    Saved::Write(AppSettings::currentMissionsDifficultiesPrefKey, settings.currentMissionsDifficulties = "");
    Saved::Write(AppSettings::currentMissionsIDPrefKey, settings.currentMissionsIDs = "");
    settings.GetNextReward();
    SoundManager::instance->PlayLootHealth();
    MainMenuController::instance->ShowMessage(LocalizationManager::GetText("CONGRATULATIONS"),
                                              LocalizationManager::GetText("Reward claimed!"));
    SetRewardState();
}

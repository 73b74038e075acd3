#include "game/galaxy/GalaxyReward.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyConfiguration.h"

namespace GalaxyReward {

int Most(const std::string& type) {
    return type == "Tech" ? 100 : type == "Minerals" ? 15'000 : type == "Exp" ? 5'000 : 0;
}

std::string SignOf(const std::string& type) {
    return type == "Tech"       ? "research"
           : type == "Minerals" ? "minerals"
           : type == "Exp"      ? "experience"
                                : "player";
}

std::string WordsOf(const std::string& type, int amount) {
    return LocalizationManager::GetText(type == "Tech"       ? "You gained extra research points"
                                        : type == "Minerals" ? "You gained extra minerals"
                                                             : "You gained extra experience") +
           "\n" + LocalizationManager::GetNumber(amount);
}

void Pay(const std::string& type, int amount) {
    AppSettings& settings = *AppSettings::instance;
    if (type == "Tech")
        settings.AddResearchPoints(amount);
    else if (type == "Exp")
        settings.AddExperiencePoints(amount, false);
    else if (type == "Minerals")
        settings.AddMinerals(amount);
}

std::vector<int> Paid() {
    std::vector<int> paid;
    Saved::Read(paidPrefKey, paid);
    return paid;
}

bool PayFor(const GalaxyPlanet& planet) {
    std::vector<int> paid = Paid();
    if (!planet.CheckAllMissionsCompleted() || Contains(paid, planet.planetId))
        return false;
    paid.push_back(planet.planetId);
    Saved::Write(paidPrefKey, paid);
    Pay(planet.rewardType, planet.rewardId);
    return Most(planet.rewardType) > 0;
}

}  // namespace GalaxyReward

#include "game/galaxy/GalaxyReward.h"

#include "game/foundation/settings/AppSettings.h"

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

void Pay(const std::string& type, int amount) {
    AppSettings& settings = *AppSettings::instance;
    if (type == "Tech")
        settings.AddResearchPoints(amount);
    else if (type == "Exp")
        settings.AddExperiencePoints(amount, false);
    else if (type == "Minerals")
        settings.AddMinerals(amount);
}

}  // namespace GalaxyReward

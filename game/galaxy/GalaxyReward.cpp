/*
 * Pays for finished planets and remembers them in two saved lists, one of planets that have paid
 * at all and one of those that have paid the whole. PayFor checks and extends both, Forget takes a
 * planet out of both, and Restore replaces both. Tell only reports a payment, with the rank it
 * brought.
 */
#include "game/galaxy/GalaxyReward.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyConfiguration.h"
#include "game/menu/MainMenuController.h"

namespace {

constexpr const char *PaidPlanetsPrefKey = "paidPlanets", *PaidInFullPrefKey = "planetsPaidInFull";

std::vector<int> PlanetsIn(const char* key) {
    std::vector<int> planets;
    Saved::Read(key, planets);
    return planets;
}

/// True when it was there already.
bool Note(const char* key, int planetId) {
    std::vector<int> planets = PlanetsIn(key);
    if (Contains(planets, planetId))
        return true;
    planets.push_back(planetId);
    Saved::Write(key, planets);
    return false;
}

}  // namespace

PlayerReward GalaxyReward::PayFor(const GalaxyPlanet& planet) {
    // The order matters: Note also writes the planet down, so it must not run for one that is
    // unfinished.
    if (!planet.CheckAllMissionsCompleted() || Note(PaidInFullPrefKey, planet.planetId))
        return {};
    PlayerReward due = planet.Reward();
    // Of experience, players had got a tenth.
    if (Note(PaidPlanetsPrefKey, planet.planetId))
        due.amount = due.type == "Exp" ? due.amount - due.amount / 10 : 0;
    return due.Pay();
}

void GalaxyReward::Forget(int planetId) {
    // Both lists have to lose it. Left in the first alone, it would pay just the rest next time;
    // left in the second, nothing.
    for (const char* key : {PaidPlanetsPrefKey, PaidInFullPrefKey}) {
        std::vector<int> planets = PlanetsIn(key);
        std::erase(planets, planetId);
        Saved::Write(key, planets);
    }
}

void GalaxyReward::Tell(const std::string& words, int experienceBefore) {
    const auto translated = &LocalizationManager::GetText;
    const AppSettings& settings = *AppSettings::instance;
    const AppSettings::Rank& rank = settings.GetRank(settings.totalExpPoints);
    // Compares ids, so they have to rise with the ranks. The caller must read experienceBefore
    // ahead of the payment, or no promotion shows.
    const bool hasPromoted = rank.id > settings.GetRank(experienceBefore).id;
    MainMenuController::instance->ShowMessage(
        translated("CONGRATULATIONS"),
        words + (hasPromoted ? "\n\n" + translated("Promoted!") + " · " + translated(rank.name) : ""));
}

std::vector<int> GalaxyReward::Paid() {
    return PlanetsIn(PaidPlanetsPrefKey);
}

std::vector<int> GalaxyReward::PaidInFull() {
    return PlanetsIn(PaidInFullPrefKey);
}

void GalaxyReward::Restore(const std::vector<int>& paid, const std::vector<int>& paidInFull) {
    // Overwrites what is saved, without merging. Both arguments have the same type, so only their
    // order tells the lists apart.
    Saved::Write(PaidPlanetsPrefKey, paid);
    Saved::Write(PaidInFullPrefKey, paidInFull);
}

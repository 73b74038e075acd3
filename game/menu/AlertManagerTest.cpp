/*
 * Checks that alerts survive a restart and that seeing and dismissing them differ. One ManagedGame
 * is started four times, and each run builds a new AlertManager, so what a later run finds must
 * have come from saved data or been worked out again. The runs build on each other and must keep
 * their order: unlock, see, dismiss, then afford something dearer.
 */
#include "game/menu/AlertManager.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <limits>

#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/menu/loadout/Loadout.h"
#include "game/testing/ManagedGame.h"

namespace {

// Counts only weapons that are still locked. With none, the result is the largest int, which the
// test would then use as the player's minerals.
int CheapestOffer() {
    int cost = std::numeric_limits<int>::max();
    for (const auto* weapon : Loadout::Offered())
        if (Loadout::IsLocked(*weapon))
            cost = std::min(cost, weapon->cost);
    return cost;
}

TEST(Alerts, OutlastTheGameUntilTheyAreDismissed) {
    ManagedGame game;
    const auto inNextRun = [&](const std::function<void(AlertManager&)>& work) {
        game.Start();
        game.With([&](AppSettings& settings) {
            // One mineral short of the cheapest locked weapon, so the check must find nothing; the
            // exact price set further down must be enough, which pins the boundary.
            settings.totalMinerals = CheapestOffer() - 1;
            // Each row tests one edge of the step from 100 to 200: no experience needed, exactly
            // the old value, exactly the new value, the new value but godOnly, and one point too
            // many. Only id 3 may come through.
            settings.structuresConfig.structures = {{.id = 1, .reqExperience = 0},
                                                    {.id = 2, .reqExperience = 100},
                                                    {.id = 3, .reqExperience = 200},
                                                    {.id = 5, .reqExperience = 200, .godOnly = true},
                                                    {.id = 4, .reqExperience = 201}};
            AlertManager& alerts = *CreateEmpty("Alerts")->Add<AlertManager>();
            alerts.CheckPossibleNewWeapons();
            EXPECT_TRUE(alerts.newWeaponsAvailable.empty());
            settings.totalMinerals = CheapestOffer();
            alerts.CheckPossibleNewWeapons();
            work(alerts);
        });
    };
    inNextRun([](AlertManager& alerts) { alerts.NewRankReached(100, 200); });
    inNextRun([](AlertManager& alerts) {
        EXPECT_THAT(alerts.newStructuresUnlocked, testing::ElementsAre(3));
        EXPECT_EQ(alerts.newWeaponsAvailable.size(), 1u);
        alerts.NoteSeen(AlertManager::AlertType::Weapons);
    });
    inNextRun([](AlertManager& alerts) {
        EXPECT_EQ(alerts.newWeaponsAvailable.size(), 1u) << "seen, but not dismissed";
        alerts.Dismiss(AlertManager::AlertType::Experience);
        alerts.Dismiss(AlertManager::AlertType::Weapons);
    });
    inNextRun([](AlertManager& alerts) {
        EXPECT_TRUE(alerts.newStructuresUnlocked.empty());
        EXPECT_TRUE(alerts.newWeaponsAvailable.empty());
        // The dismissal stored the price of what was affordable then. A hundredfold budget brings
        // a dearer weapon into reach, which must break the week's silence.
        AppSettings::instance->totalMinerals *= 100;
        alerts.CheckPossibleNewWeapons();
        EXPECT_EQ(alerts.newWeaponsAvailable.size(), 1u) << "for a dearer one";
    });
}

}  // namespace

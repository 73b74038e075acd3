/*
 * Tests the galaxy in a running game against a real local service. SetUp gives the service a
 * galaxy file in a temporary folder, Ask makes the game fetch the state, and Report sends a
 * finished match. A test changes something on the service's side, asks again and checks the
 * configuration that the game now holds.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "game/foundation/settings/Saved.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyReward.h"
#include "game/online/service/WebApi.h"
#include "game/testing/ManagedGame.h"
#include "server/web/WebService.h"

namespace {

using testing::IsEmpty;
using testing::SizeIs;

GalaxyGameController& Galaxy() {
    return *GalaxyGameController::instance;
}

const GalaxyPlanet& Planet(const std::string& name) {
    // The name must be in the list, as the result of the search is used unchecked.
    return *std::ranges::find(Galaxy().config.planets, name, &GalaxyPlanet::name);
}

/// A game, and the service whose war it watches.
class GalaxyInGame : public testing::Test {
protected:
    void SetUp() override {
        // A copy, so a test may overwrite it and leave the content alone. The stream is a
        // temporary and closes at the end of the line, before the game starts.
        std::ofstream(folder.Path() + "/galaxy.json") << std::ifstream(CONTENT_FOLDER "/galaxy.json").rdbuf();
        game.Start();
    }

    void Ask() {
        game.Do([&] {
            WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port()));
            // Raised by hand as a marker: the loop below waits until a successful refresh lowers
            // it.
            Galaxy().networkError = true;
            Galaxy().Refresh();
            GalaxyBattlesController::instance->Refresh();
        });
        // Ends after 5000 tries, at least five seconds, without failing by itself; the checks that
        // follow then find the old state. Step(0) lets the game handle replies without its time
        // moving on.
        for (int tries = 0; tries < 5000 && Holds([] { return Galaxy().networkError; }); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            game.Step(0);
        }
    }
    bool Holds(const std::function<bool()>& condition) {
        bool holds = false;
        game.Do([&] { holds = condition(); });
        return holds;
    }
    void Report(const std::string& level) {
        game.Do([&] {
            call = WebApi::instance->Send(
                "/Games/Api/gameEnded.php",
                {{"boardID", level}, {"username", "Anonymous"}, {"difficulty", "Normal"}, {"win", "1"}});
        });
        while (!call.IsDone())
            game.Step(0);
        EXPECT_EQ(call.Reply().body, "OK");
    }

    // The order of these members counts: the service needs the folder's path when it is made, and
    // the folder outlives it at the end. Port 0 lets the system choose a free one, which Ask reads
    // back.
    TemporaryFolder folder;
    WebService service{{{.port = 0}, folder.Path() + "/web.sqlite", folder.Path()}};
    ManagedGame game;
    WebCall call;
};

TEST_F(GalaxyInGame, ComesWithTheGameAndFollowsTheService) {
    game.Do([] {
        EXPECT_THAT(Galaxy().config.planets, SizeIs(9));
        EXPECT_THAT(Planet("Titan").missions, SizeIs(4));
        EXPECT_THAT(Planet("Marrow").missions, SizeIs(3));
        EXPECT_EQ(Planet("Titan").controlledBy, "Bugs");
    });
    Ask();
    // A single reported win is enough to turn Titan from "Bugs" to "Contested", but only the
    // second Ask brings this to the game.
    Report("Desert");
    Ask();
    game.Do([] {
        EXPECT_EQ(Planet("Titan").controlledBy, "Contested");
        EXPECT_EQ(Planet("Titan").InfluenceOf(GalaxyPlanet::Keltars), 2);
        EXPECT_EQ(Galaxy().GetGalaxyStatus().ContestedPlanets, 1);
    });
}

TEST_F(GalaxyInGame, WhatMakesNoSenseChangesNothing) {
    // Bad values are meant to be bounded or dropped one by one: the reward falls to 15000, the
    // negative strength rises to at least 1, both unknown missions vanish, and the planet at grid
    // index 5000 goes entirely.
    std::ofstream(folder.Path() + "/galaxy.json") << R"({"planets": [
        {"planetId": 1, "name": "Rich", "gridIndex": 4, "rewardType": "Minerals", "rewardId": 2000000000,
         "controlledWith": -5, "missions": [{"mapId": "Refinery"}, {"official": true, "sceneName": "Nowhere"}]},
        {"planetId": 2, "name": "Beyond", "gridIndex": 5000}],
        "achievementIds": [1]})";
    Ask();
    game.Do([] {
        // Stops this block if the count is wrong, as the lookups of "Rich" below need that planet
        // to be there.
        ASSERT_THAT(Galaxy().config.planets, SizeIs(1));
        EXPECT_EQ(Planet("Rich").rewardId, 15'000);
        EXPECT_GE(Planet("Rich").controlledWith, 1);
        EXPECT_THAT(Planet("Rich").missions, IsEmpty());
        EXPECT_FALSE(Planet("Rich").CheckAllMissionsCompleted()) << "nobody wins it by doing nothing";
        EXPECT_EQ(Galaxy().config.achievementId, 0) << "Titan's is no reward of a campaign";
    });
}

}  // namespace

/*
 * Plays the galaxy page through scripted players, from opening a planet to standing in its
 * mission. Add makes a player with Titan's campaign already won, and the scripts then press their
 * way to Marrow. Each script runs to its end before the next line of the test, so what one player
 * does is there for the next to find.
 */
#include <gmock/gmock.h>

#include "game/foundation/settings/AppSettings.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Story.h"

namespace {

/// Players who have won all missions on Titan, without a web service.
class GalaxyStory : public testing::Test {
protected:
    Story::Player& Add(const std::string& name, Story::Gear gear) {
        Story::Player& player = story.Add(name, gear);
        player.game.Do([] {
            // Completes just the campaign levels of Titan, inside the player's own game, since the
            // settings belong to that game.
            for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
                if (level.campaignLevel && level.planet == "Titan")
                    AppSettings::instance->SetLevelCompleted(level.mapName, "Normal");
        });
        return player;
    }

    // Starts at the tabs, so the steps before it may differ: one story comes from the campaign,
    // another from a lobby. Waiting for "The Ribs" makes sure that the planet's page is there
    // before more is pressed.
    const std::string toMarrow = "press Tabs/Galaxy \n press Signs/Marrow \n until shown \"The Ribs\" \n";
    Story story;
};

TEST_F(GalaxyStory, WhoFightsOnAPlanetIsSeenOnItsPageAndJoinedFromThere) {
    Story::Player &ann = Add("Ann", Story::Gear::Headset), &bob = Add("Bob", Story::Gear::Mouse);
    ASSERT_TRUE(ann.Plays("patience 100 \n press Places/Campaign \n" + toMarrow +
                          "press Planet/Right/Others \n press Planet/Right/Play \n"
                          "until scene is WorldBuilder \n until health > 0"));
    // Bob comes second because the page can count Ann only once she is playing. He presses a
    // listed room, not Play, and two players in the scene show that he joined hers.
    ASSERT_TRUE(
        bob.Plays("patience 100 \n press Places/Campaign \n" + toMarrow +
                  "until shown \"Fighting here now: 1\" \n press Centre/Fighters \n wait 1 \n"
                  "press \"Games/Room row(Clone)\" \n until scene is WorldBuilder \n expect players is 2"));
    // The planet has to reach the one who joins as well, though he never started its mission
    // himself.
    EXPECT_EQ(bob.Ask([] { return AppSettings::instance->GetCurrentPlanetId(); }), "5");
}

TEST_F(GalaxyStory, InTheLobbyTheMasterStartsAMissionForAll) {
    Story::Player& ann = Add("Ann", Story::Gear::Mouse);
    // From the lobby no "Places/Campaign" is pressed; the tabs are reached directly.
    ASSERT_TRUE(ann.Plays("patience 100 \n" + Story::IntoOwnLobby + "\n" + toMarrow +
                          "press Planet/Right/Play \n until scene is WorldBuilder \n until health > 0"));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->GetCurrentPlanetId(); }), "5");
}

TEST_F(GalaxyStory, IsWhollyInViewAtAScreenUntilThePlayerTurnsAway) {
    Story::Player& ann = Add("Ann", Story::Gear::Mouse);
    // The hint to look around stands for a page that isn't wholly in view. As a function it asks
    // anew each time, before and after the turn.
    const auto isCut = [&] { return ann.Ask([] { return Senses::Reads("Hold to look around"); }); };
    ASSERT_TRUE(ann.Plays("press Places/Campaign \n press Tabs/Galaxy \n wait 1"));
    EXPECT_FALSE(isCut());
    ASSERT_TRUE(ann.Plays("hold MouseRight \n look ~-2,1.5,2 \n release MouseRight \n wait 0.5"));
    EXPECT_TRUE(isCut());
}

}  // namespace

/*
 * Plays a Conquer level with a host and a guest to check the help for those who have not won it.
 * The host has two defeats saved, so both players must see Easy and the host's hive must have no
 * sentinels. Once the level is marked as completed and loaded again, sentinels must be allowed.
 */
#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/match/strategist/Overmind.h"
#include "game/testing/Story.h"

namespace {

TEST(ConquerIntro, GoesEasyOnTheHostsWholeRoomUntilTheFirstWin) {
    Story story;
    Story::Player &ann = story.Add("Ann"), &bob = story.Add("Bob");
    // Two is the lowest count that brings Easy. It is saved before the level loads, because the
    // controller reads it while starting.
    ann.game.Do([] { Saved::Write(AppSettings::conquerLossesPlayerPrefKey, 2); });
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby + R"(
        press Modes/Conquer
        press Cards/PerovskiteMountains
        press Right/Play
        patience 60
        until scene is PerovskiteMountains
        until health > 0)"));
    ASSERT_TRUE(bob.Plays("press \"Join a game\" \n press Ann \n patience 60 \n until health > 0"));
    for (Story::Player* player : {&ann, &bob})
        EXPECT_TRUE(
            player->Sees([] { return AppSettings::instance->difficulty == AppSettings::Difficulty::Easy; }));
    EXPECT_FALSE(ann.Ask([] { return Overmind::instance->allowedSentinels; }));

    // The controller looks for a win only in its first frame, so the level has to load again.
    ann.game.Do([] {
        AppSettings::instance->SetLevelCompleted("PerovskiteMountains", "Easy");
        Game::Current()->scenes.Load("PerovskiteMountains");
    });
    ann.game.Run(1);
    EXPECT_TRUE(ann.Ask([] { return Overmind::instance->allowedSentinels; }));
}

}  // namespace

/*
 * Checks the saver in a running game: that a blocked file leads to one warning and one logged
 * error, and that the pay of a match reaches the disk with the frame that ends it.
 */
#include <gmock/gmock.h>

#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/testing/StartedGame.h"
#include "game/testing/Story.h"

TEST(PreferenceSaver, TellsThePlayerOnceThatNothingCanBeSaved) {
    const std::string warning = "Your progress can't be saved. Is the disk full?";
    StartedGame game;
    game.Start();
    // Longer than the second between two saves, so a healthy save has had its turn.
    game.Pass(1.5f);
    EXPECT_FALSE(game.Shows(warning));

    game.Do([] {
        DataFolder& files = Game::Current()->files;
        Game::Current()->preferences.Save();
        files.Delete("preferences.json");
        // This makes a folder of preferences.json, so the file can't be written under that name.
        files.Write("preferences.json/in the way", "");
        Game::Current()->preferences.SetInt("Changed", 1);
    });
    game.Pass(1.1f);
    ASSERT_TRUE(game.Awaits([] { return Game::Current()->files.HasFailed(); }));
    game.Pass(1.5f);
    EXPECT_TRUE(game.Shows(warning));
    game.Press("OK");
    game.Pass(3);
    // Saving still fails during these three seconds, yet the message must not come back.
    EXPECT_FALSE(game.Shows(warning));
    EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("can't be saved")));
    game.Do([] { Game::Current()->files.Delete("preferences.json"); });
}

TEST(PreferenceSaver, BringsToTheDiskWhatAMatchHasPaidWithTheSameFrame) {
    Story story;
    Story::Player& ann = story.Alone();
    ann.game.Do([] {
        GameControllerBase::instance->StartGameBase();
        PlayerKeys::Score.Write(network->Room().Me(), 500);
        GameControllerBase::instance->SetGameEnded(true);
    });
    ann.game.Step(0.01f);
    while (ann.Ask([] { return Game::Current()->preferences.IsWriting(); }))
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ann.game.Do([] {
        // Reads the file anew rather than ask the game's own preferences, which hold the value in
        // memory anyway.
        const Preferences onDisk(Game::Current()->files, [](const std::string&) {});
        EXPECT_EQ(onDisk.GetInt(AppSettings::totalExpPointsPrefKey), AppSettings::instance->totalExpPoints);
        // A win with 500 points is worth 500 / 10 * 2 = 100.
        EXPECT_GE(AppSettings::instance->totalExpPoints, 100);
    });
}

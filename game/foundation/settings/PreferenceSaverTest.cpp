#include <gmock/gmock.h>

#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "game/testing/StartedGame.h"

TEST(PreferenceSaver, TellsThePlayerOnceThatNothingCanBeSaved) {
    const std::string warning = "Your progress can't be saved. Is the disk full?";
    StartedGame game;
    game.Start();
    game.Pass(1.5f);
    EXPECT_FALSE(game.Shows(warning));

    game.Do([] {
        DataFolder& files = Game::Current()->files;
        Game::Current()->preferences.Save();
        files.Delete("preferences.json");
        files.Write("preferences.json/in the way", "");
        Game::Current()->preferences.SetInt("Changed", 1);
    });
    game.Pass(1.1f);
    ASSERT_TRUE(game.Awaits([] { return Game::Current()->files.HasFailed(); }));
    game.Pass(1.5f);
    EXPECT_TRUE(game.Shows(warning));
    game.Press("OK");
    game.Pass(3);
    EXPECT_FALSE(game.Shows(warning));
    EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("can't be saved")));
    game.Do([] { Game::Current()->files.Delete("preferences.json"); });
}

#include "game/foundation/settings/AppSettings.h"

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/testing/WholeGame.h"

TEST(AppSettings, Starts) {
    WholeGame game;
    game.Do([] { Create(*Template("Managers")); });
    game.Do([] { Create(*Template("Managers")); });
    game.Run(4);
    game.Do([] {
        EXPECT_EQ(LocalizationManager::GetText("LOADING"), "Loading");
        EXPECT_EQ(AppSettings::instance->GetRank(0).name, "Recruit");
        CoreUser::instance->SetUserName("Ann");
    });
}

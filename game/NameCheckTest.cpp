/*
 * Runs NameCheck on the content of a whole game, with one made-up scene and one line of code, and
 * expects exactly five errors, one for each name in them that nothing has.
 */
#include "game/NameCheck.h"

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "engine/data/ParseJson.h"
#include "game/testing/WholeGame.h"

namespace {

TEST(NameCheck, FindsWhatContentAndCodeMisspell) {
    WholeGame game;
    game.Do([] {
        const NameCheck check(Game::Current()->content);
        // Right names stand beside wrong ones, so a check that complains too much fails as well:
        // BugModel2AI and TakeGun have to pass in silence, and so does "of nobody", a levelName
        // whose owner is empty.
        check.CheckFields(ParseJson(R"({
            "levelName": "of nobody",
            "components": {
                "ConquerIntroController": {"levelName": "Perovskite Mountains"},
                "WaveManager#2": {"waves": [{"enemyTypes": ["BugModel2AI", "BugModel3AI"]}]},
                "GameControllerTutorial": {"steps": [{"task": "TakeGun"}, {"task": "TakeGum"}, {}]},
                "Door": {"Opened": [{"object": "/Menu", "method": "Visit", "value": "gallery/lok"}]}
            }})",
                                    "scene"),
                          "", "scene");
        // "Is " is only the beginning of a text's name, with x to follow, so no error is expected
        // for it.
        check.CheckCalls(R"(GetLevel("Desert"), Contains(completedLevels, "SnowRescue"), GetText("Is " + x))",
                         "code");
    });
    using testing::HasSubstr;
    EXPECT_THAT(game.TakeErrors(), testing::UnorderedElementsAre(HasSubstr("Level \"Perovskite Mountains\""),
                                                                 HasSubstr("Template \"BugModel3AI\""),
                                                                 HasSubstr("HallTask \"TakeGum\""),
                                                                 HasSubstr("Scene \"gallery/lok\""),
                                                                 HasSubstr("LevelTitle \"SnowRescue\"")));
}

}  // namespace

/*
 * Runs the leaderboard in a started game against a web service on this machine, with a new
 * database in a temporary folder for each test. One test hides the page while its scores are being
 * fetched; the other chooses a different level while the dialog with all scores is open.
 */
#include <gtest/gtest.h>

#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Find.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/service/WebApi.h"
#include "game/scripted/Senses.h"
#include "game/testing/StartedGame.h"
#include "server/web/WebService.h"

namespace {

TEST(LeaderBoard, AlsoComesToWhoTurnedToAnotherPageMeanwhile) {
    const TemporaryFolder folder;
    // Port 0 lets the system pick a free one, so the host can be set only afterwards, from Port().
    const WebService service{{{.port = 0}, folder.Path() + "/web.sqlite"}};
    StartedGame game;
    game.Start();
    game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port()));
        MapDialogs::instance->ShowScores("Refinery");
        const Ref<SceneObject> page = FindFirst<LeaderBoardUIController>()->object;
        // Hiding the page ends the request. Showing it must start another, or the answer would not
        // appear.
        page->SetActive(false);
        page->SetActive(true);
    });
    EXPECT_TRUE(game.Awaits([] { return Senses::Reads("Nobody has a score here yet."); }));
}

TEST(LeaderBoard, ShowsTheScoresOfTheLevelThatIsChosenMeanwhile) {
    const TemporaryFolder folder;
    const WebService service{{{.port = 0}, folder.Path() + "/web.sqlite"}};
    StartedGame game;
    game.Start();
    WebCall call;
    game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port()));
        const std::string board = "Desert", score = "4321";
        // The hash is taken from name, score and board joined in this order, here "Ann4321Desert".
        call = WebApi::instance->Send("/Games/Api/submitScore.php",
                                      {{"accessID", board},
                                       {"username", "Ann"},
                                       {"score", score},
                                       {"hash", CoreUtils::GetHash("Ann" + score + board)}});
    });
    ASSERT_TRUE(game.Awaits([&] { return call.IsDone(); }));
    game.Press("Places/Create");
    game.Press("Cards/Desert");
    ASSERT_TRUE(game.Awaits([] { return Senses::Reads("4,321"); }));
    game.Press("Picture/Best");
    const auto all = [] { return FindByName("High scores")->GetBelow<LeaderBoardRowController>(); };
    ASSERT_TRUE(game.Awaits([&] { return bool(all()); }));
    // Nobody has played this level here. The open dialog must follow the choice and drop the rows
    // of the level before.
    game.Press("Cards/SnowCaves");
    EXPECT_TRUE(game.Awaits([] { return Senses::Reads("Nobody has a score here yet."); }));
    game.Do([&] { EXPECT_FALSE(all()); });
}

}  // namespace

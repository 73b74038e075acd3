#include <gtest/gtest.h>

#include "engine/data/TemporaryFolder.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/service/WebApi.h"
#include "game/scripted/Senses.h"
#include "game/testing/StartedGame.h"
#include "server/web/WebService.h"

namespace {

TEST(LeaderBoard, AlsoComesToWhoTurnedToAnotherPageMeanwhile) {
    const TemporaryFolder folder;
    const WebService service{{{.port = 0}, folder.Path() + "/web.sqlite"}};
    StartedGame game;
    game.Start();
    game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port()));
        MapDialogs::instance->ShowScores("Refinery");
        const Ref<SceneObject> page = FindFirst<LeaderBoardUIController>()->object;
        page->SetActive(false);
        page->SetActive(true);
    });
    EXPECT_TRUE(game.Awaits([] { return Senses::Reads("Nobody has a score here yet."); }));
}

}  // namespace

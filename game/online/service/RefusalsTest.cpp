/*
 * Feeds made-up replies to Refusals in a started game and checks which of them open a dialog, and
 * when. No service is needed, because FindObjection turns each reply into a problem directly.
 */
#include "game/online/service/Refusals.h"

#include <gmock/gmock.h>

#include "game/menu/MainMenuController.h"
#include "game/online/service/Fetched.h"
#include "game/testing/StartedGame.h"

namespace {

constexpr const char* ScoreAndReason =
    "Your score is not among the high scores. The game's server has failed. Please try again later.";
constexpr const char* MatchAndReason = "Your last match has not counted. The game's server refuses: Not here";

TEST(Refusals, AreReadOnceInTheHangarAndALostConnectionIsNone) {
    StartedGame game;
    game.Start();
    const auto note = [&](const char* what, const WebReply& reply) {
        // Dereferenced unchecked, so each reply given here must be one that FindObjection objects
        // to.
        game.Do([&] { Refusals::instance->Note(what, *FindObjection(reply)); });
        game.Pass(0.3f);
    };
    const WebReply failed{.status = 500, .headers = {{"X-Refusal", "ServiceHasFailed"}}};
    // Neither silence nor a foreign error page is a refusal.
    note(Refusals::Backup, {.error = "Failed to connect"});
    note(Refusals::Backup, {.status = 502, .body = "<html>"});
    EXPECT_FALSE(game.Holds([] { return MainMenuController::instance->genericPanel->IsOpen(); }));

    note(Refusals::Score, failed);
    EXPECT_TRUE(game.Shows(ScoreAndReason));
    // Waits in the background until the first dialog is closed.
    note(Refusals::Match, {.status = 403, .body = "Not here"});
    EXPECT_TRUE(game.Shows(ScoreAndReason)) << "it is still being read";
    game.Press("OK");
    game.Pass(0.3f);
    EXPECT_TRUE(game.Shows(MatchAndReason));
    game.Press("OK");
    // The same text as before, so it is not told twice in one run.
    note(Refusals::Score, failed);
    EXPECT_FALSE(game.Holds([] { return MainMenuController::instance->genericPanel->IsOpen(); }));
}

}  // namespace

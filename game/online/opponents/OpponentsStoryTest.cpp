#include "engine/data/TemporaryFolder.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/online/WebApi.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/scripted/Senses.h"
#include "game/testing/Story.h"
#include "server/web/WebService.h"

namespace {

using State = MatchMakerController::State;

/// Players with the real web service between them, and rooms beside it.
class OpponentsStory : public testing::Test {
protected:
    Story::Player& Add(const std::string& name, Story::Gear gear = Story::Gear::Mouse) {
        Story::Player& player = story.Add(name, gear);
        player.game.Do([&] {
            WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port()));
            ServerChoice::Choose(name == "Ann" ? ServerChoice::SelfHosted : "This computer");
        });
        return player;
    }
    static WebServiceSettings Settings(const std::string& folder) {
        WebServiceSettings settings{{.port = 0, .questionsPerMinute = 1'000'000}, folder + "/web.sqlite"};
        settings.roomPort = 5055;
        return settings;
    }
    static State StateOf(Story::Player& player) {
        return player.Ask([] { return MatchMakerController::instance->currentState; });
    }

    const std::string search =
        "patience 300 \n press \"Join a game\" \n press Tabs/Opponent \n press \"Centre/Find an opponent\"\n";
    TemporaryFolder folder;
    WebService service{Settings(folder.Path())};
    Story story;
    Story::Player &ann = Add("Ann"), &bob = Add("Bob", Story::Gear::Headset);
};

TEST_F(OpponentsStory, TwoFindEachOtherByOneButtonAndTheWinnerClimbs) {
    ASSERT_TRUE(ann.Plays(search + "wait 2"));
    ASSERT_TRUE(bob.Plays(search));
    ASSERT_TRUE(ann.Plays("until scene is Quarry \n until health > 0"));
    ASSERT_TRUE(bob.Plays("until scene is Quarry \n until health > 0"));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::CaptureTheFlag);
    EXPECT_EQ(ann.Ask([] { return network->Room().Players().size(); }), 2u);

    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    ASSERT_TRUE(bob.Sees([] { return GameControllerBase::IsRunning(); }));
    EXPECT_EQ(StateOf(ann), State::Playing);
    EXPECT_EQ(StateOf(bob), State::Playing);
    bob.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(ann.Sees([] { return !GameControllerBase::IsRunning(); }));
    EXPECT_TRUE(ann.Ask([] { return GameControllerBase::instance->LastGameWon; }));

    ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n wait 1 \n press Tabs/Ladder \n until shown 1,016"));
    EXPECT_EQ(ann.Ask([] { return ServerChoice::Chosen(); }), ServerChoice::SelfHosted);
}

}  // namespace

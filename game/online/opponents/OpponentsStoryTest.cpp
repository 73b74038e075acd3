/*
 * Tells whole stories of players who look for, invite, meet and leave each other, each with a game
 * of their own and all with one local web service. Scripts given to Plays press and read what a
 * player would, Do and Ask run code inside one game, and Sees waits for a condition. The order of
 * the steps is part of each story: who searches first is the one who waits, and who comes second
 * opens the room. Other tests check single pages, pop-ups, saved choices and offers.
 */
#include <gmock/gmock.h>

#include "engine/data/Preferences.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/NewMap.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/match/GameControllerBase.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/MasterClientController.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/online/opponents/LadderUIController.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/opponents/MatchMakerPopUpController.h"
#include "game/online/opponents/NewMessageNotificationController.h"
#include "game/online/opponents/NotificationsController.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/online/opponents/PVPUIController.h"
#include "game/online/opponents/SalesController.h"
#include "game/online/service/Nick.h"
#include "game/online/service/WebApi.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"
#include "game/tutorials/ControlHint.h"
#include "game/world/map/MapFolder.h"
#include "server/web/WebService.h"

namespace {

using State = MatchMakerController::State;

/// Players with the real web service between them, and rooms beside it.
class OpponentsStory : public testing::Test {
protected:
    // Each game is pointed to the service of this test, whose port is known only once it runs. Ann
    // gets another choice of server than the rest, so that the first story can check that a duel
    // leaves it as it was.
    Story::Player& Add(const std::string& name, Story::Gear gear = Story::Gear::Mouse) {
        Story::Player& player = story.Add(name, gear);
        player.game.Do([&] {
            WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port()));
            ServerChoice::Choose(name == "Ann" ? ServerChoice::SelfHosted : "This computer");
        });
        return player;
    }
    static WebServiceSettings Settings(const std::string& folder) {
        // Port 0 lets the system pick a free one, so tests can run side by side. The limit of
        // questions is so high that several games polling at once don't reach it.
        WebServiceSettings settings{{.port = 0, .questionsPerMinute = 1'000'000}, folder + "/web.sqlite"};
        settings.published = CONTENT_FOLDER;
        settings.roomPort = 5055;
        return settings;
    }
    static State StateOf(Story::Player& player) {
        return player.Ask([] { return MatchMakerController::instance->currentState; });
    }

    /// Lets time pass until that holds.
    static bool Comes(Story::Player& player, State state, float seconds = 90) {
        return player.Sees([=] { return MatchMakerController::instance->currentState == state; }, seconds);
    }
    // Waits for the scene first and then for the loading screen to go, as the scene is already
    // active behind it. If the first wait fails, the second is left out.
    static bool ArrivesIn(Story::Player& player, const std::string& scene) {
        return player.Sees([&] { return Game::Current()->scenes.Active().Name() == scene; }, 300) &&
               player.Sees([] { return !LoadingCompositorManager::instance->IsVisible(); });
    }

    /// As the ladder has it, on which quicker wins don't count.
    void PassMinute() const {
        // Moves the stored times back instead of waiting: a duel begun at 12:00:30 then counts as
        // begun at 11:59:30. It changes only rows that exist, so it has to be called after the
        // match has started and before it ends.
        Database records(folder.Path() + "/web.sqlite");
        records.Run("UPDATE duels SET began = datetime(began, '-1 minute')");
        records.Run("UPDATE ladder SET saved = datetime(saved, '-1 minute')");
    }

    /// All that is on a panel, in every language.
    static void ExpectFits(Story::Player& player, const std::string& what) {
        player.game.Do([&] {
            // Counts down so that it ends with language 0, in which the story goes on and its
            // scripts find their texts.
            for (int language = 10; language >= 0; --language) {
                LocalizationManager::instance->SetLanguage(language);
                for (const Ref<Canvas>& canvas : FindAll<Canvas>())
                    EXPECT_THAT(Misfits(canvas->object), testing::IsEmpty()) << what << " " << language;
            }
        });
    }

    // The members are built from top to bottom: `search` needs `open`, and the service needs the
    // folder. They go in reverse, so the games end before the service, and the service before its
    // folder.
    const std::string open = "patience 300 \n press \"Join a game\" \n press Tabs/Opponent \n";
    const std::string search = open + "press \"Centre/Find an opponent\" \n";
    TemporaryFolder folder;
    WebService service{Settings(folder.Path())};
    Story story;
};

// Follows a duel from the search to the new points in the menu. Ann waits, Bob finds her, and the
// match ends because his connection is cut, not because somebody scored.
TEST_F(OpponentsStory, TwoFindEachOtherByOneButtonAndTheWinnerClimbs) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob", Story::Gear::Headset);
    // He opens the room, after a mission for a planet.
    bob.game.Do([] {
        // Leftovers of a mission that the duel must not take over. Further down, both players are
        // checked for a normal difficulty and for not fighting for a planet.
        AppSettings::instance->currentPlanetID = 5;
        AppSettings::instance->difficulty = AppSettings::Difficulty::Insane;
    });
    // The two seconds let her search reach the service before his. Without them it would be open
    // which of them opens the room.
    ASSERT_TRUE(ann.Plays(search + "wait 2"));
    ASSERT_TRUE(bob.Plays(search));
    // She follows him there.
    ASSERT_TRUE(ann.Sees([] { return LoadingCompositorManager::instance->IsVisible(); }, 90));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::CaptureTheFlag)
        << "she reads tips for another mode";
    ASSERT_TRUE(ann.Plays("until scene is Quarry \n until health > 0"));
    ASSERT_TRUE(bob.Plays("until scene is Quarry \n until health > 0"));
    EXPECT_EQ(ann.Ask([] { return network->Room().Players().size(); }), 2u);

    for (Story::Player* player : {&ann, &bob}) {
        player->game.Do([] {
            EXPECT_FALSE(GalaxyGameController::IsFoughtForPlanet()) << "it would count as a mission there";
            EXPECT_EQ(AppSettings::instance->difficulty, AppSettings::Difficulty::Normal);
        });
        EXPECT_TRUE(player->Sees([] { return Senses::Reads("Quarry"); }));
        EXPECT_FALSE(player->Ask([] { return Senses::Reads("Add bot"); }))
            << "nobody helps out on the ladder";
    }

    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    ASSERT_TRUE(bob.Sees([] { return GameControllerBase::IsRunning(); }));
    EXPECT_EQ(StateOf(ann), State::Playing);
    EXPECT_EQ(StateOf(bob), State::Playing);
    PassMinute();
    // Whoever pulls the plug plays on alone, and wins nothing.
    story.peers.Cut(bob.game);
    ASSERT_TRUE(ann.Sees([] { return !GameControllerBase::IsRunning(); }));
    EXPECT_TRUE(ann.Ask([] { return GameControllerBase::instance->LastGameWon; }));
    EXPECT_TRUE(ann.Plays("until shown \"The rivals have left\""));
    // Cut off, he still has a match of his own and ends it as its winner. The points that Ann sees
    // afterwards show that hers is the win that counted.
    bob.game.Do([] { GameControllerBase::instance->SetGameEndedTeams(MatchRoster::MyTeam()); });
    EXPECT_EQ(StateOf(bob), State::GameEnded);

    ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n until shown 1,016"));
    ann.game.Do([] {
        // Her choice from Add has to be back, although the duel was played in a room that Bob
        // opened.
        EXPECT_EQ(ServerChoice::Chosen(), ServerChoice::SelfHosted);
        // A duel's rules are not what she wants of her own games.
        EXPECT_TRUE(AppSettings::instance->fillPvPWithBots);
        EXPECT_FALSE(AppSettings::instance->allowPvPAliens);
    });
}

TEST_F(OpponentsStory, WhenOneOfTheTwoLeavesWhoeverIsTheMasterByThenEndsItForAll) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob"), &cleo = Add("Cleo");
    // Ann invites Cleo before she searches, so that this invitation is still open when the duel
    // with Bob has begun.
    ASSERT_TRUE(
        ann.Plays("patience 300 \n press \"Join a game\" \n press Tabs/Players \n until shown Cleo \n"
                  "press Cleo/Invite \n until shown Asked \n" +
                  search + "wait 2"));
    ASSERT_TRUE(bob.Plays(search));
    ASSERT_TRUE(ArrivesIn(ann, "Quarry"));
    // A yes that comes too late takes nobody out of a match.
    ASSERT_TRUE(
        cleo.Plays("patience 300 \n until shown \"Ann challenges you to a duel\" \n press Answers/Yes! \n"
                   "wait 3 \n press Centre/Cancel"));
    // Nobody could find the room before.
    ASSERT_TRUE(cleo.Plays("press Tabs/Rooms \n press Bob \n until scene is Quarry \n until health > 0"));
    ASSERT_TRUE(bob.Plays("press Start \n until state is GameInProgress \n wait 2"));
    // Cleo is a third in the room and not one of the two, so the match has to go on without her.
    // When Bob, who opened the room, leaves as well, it is up to Ann's game to end the match and
    // to count it as her win.
    cleo.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    EXPECT_TRUE(bob.Plays("wait 3 \n expect state is GameInProgress"));
    bob.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(ann.Sees([] { return !GameControllerBase::IsRunning(); }));
    EXPECT_TRUE(ann.Ask([] { return GameControllerBase::instance->LastGameWon; }));
    EXPECT_EQ(StateOf(ann), State::GameEnded);
    EXPECT_TRUE(ann.Plays("until shown \"The rivals have left\""));
}

// Plays three matches in one room, after its level was loaded anew. Each of them has to reach the
// ladder, not just the first.
TEST_F(OpponentsStory, PlayingAgainCountsToo) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    ASSERT_TRUE(ann.Plays(search + "wait 2"));
    ASSERT_TRUE(bob.Plays(search));
    // Bob has opened the room. He looks for another mode first, which loads the level anew.
    ASSERT_TRUE(ann.Plays("until scene is Quarry \n until health > 0 \n wait 1"));
    bob.game.Do([] { CoreSceneLoader::instance->ReloadCurrentLevel(); });
    ASSERT_TRUE(ann.Plays("wait 2"));
    // He wins twice; then Ann goes.
    for (int match = 0; match < 3; ++match) {
        SCOPED_TRACE(match);
        // Both have to be back before the start in every round. Otherwise Bob's script could take
        // the state of the match before for that of the new one.
        for (Story::Player* player : {&ann, &bob})
            ASSERT_TRUE(
                player->Plays("until scene is Quarry \n until state is WaitingToStart \n until health > 0"));
        ASSERT_TRUE(bob.Plays("wait 1 \n press Start \n until state is GameInProgress"));
        ASSERT_TRUE(Comes(ann, State::Playing));
        PassMinute();
        EXPECT_FALSE(bob.Ask([] { return MasterClientController::MayStopMatch(); }));
        // In rounds 0 and 1 Bob ends the match as the winner and asks for another. Round 2 stops
        // here with the match still running, so that Ann's leaving below decides it: his third
        // win.
        if (match == 2)
            break;
        bob.game.Do([] { GameControllerBase::instance->SetGameEndedTeams(MatchRoster::MyTeam()); });
        ASSERT_TRUE(Comes(ann, State::GameEnded));
        ASSERT_TRUE(bob.Plays("until shown \"Play again\" \n press \"Play again\""));
    }
    ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(Comes(bob, State::GameEnded)) << "who leaves has lost";
    bob.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    EXPECT_TRUE(bob.Plays("until scene is MainMenu \n until shown 1,044"));
}

/// Whoever is left in that state by a crash of the other. The first of the two has waited.
class Survivor : public OpponentsStory, public testing::WithParamInterface<std::pair<bool, State>> {};

// Brings one of two players into the given state, takes the other's game away and checks that the
// one left can search again. The state must be reached first, as it decides what the survivor was
// waiting for.
TEST_P(Survivor, CanSearchAgainWithinAMinuteByPressingWhatItSees) {
    const auto [hasWaited, state] = GetParam();
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    Story::Player &left = hasWaited ? ann : bob, &gone = hasWaited ? bob : ann;
    ASSERT_TRUE(ann.Plays(search + "wait 2"));
    ASSERT_TRUE(bob.Plays(search));
    ASSERT_TRUE(Comes(left, state));
    story.peers.Remove(gone.game);
    // A no or a silence begins the next search by itself.
    EXPECT_TRUE(left.Sees(
        [] {
            // Either the next search runs already, or the player is back at the start and can read
            // the button for it. The limit of 66 seconds is the minute of the test's name with a
            // little to spare.
            const State now = MatchMakerController::instance->currentState;
            return now == State::WaitingForPlayers ||
                   (now == State::RequestingMatch && Senses::Reads("Find an opponent"));
        },
        66));
    // Seeing the button isn't enough: it has to work, too. Both ways then end in the same state.
    if (StateOf(left) == State::RequestingMatch)
        EXPECT_TRUE(left.Plays("press \"Centre/Find an opponent\" \n wait 1"));
    EXPECT_EQ(StateOf(left), State::WaitingForPlayers);
}

// The flag goes with the state, as each of these is tried on the side of the one who waited or of
// the one who came second. The state names the test, so no state may appear twice here.
INSTANTIATE_TEST_SUITE_P(
    InEachState, Survivor,
    testing::Values(std::pair{true, State::WaitingToStart}, std::pair{true, State::LoadingGame},
                    std::pair{true, State::JoinedGame}, std::pair{false, State::WaitingForPlayerConfirmation},
                    std::pair{false, State::CreatingGame}, std::pair{false, State::GameCreated}),
    [](const auto& it) { return std::string(NameOf(it.param.second)); });

// Ann asks to be told, plays a mission by herself and is found there by Bob's search. The question
// has to warn her that she would leave her match.
TEST_F(OpponentsStory, WhoWantsToBeAskedIsFoundInTheMidstOfAMission) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    ASSERT_TRUE(ann.Plays(search +
                          "until shown \"Nobody is searching\" \n press \"Tell me when somebody comes\" \n"
                          "press \"Custom game\" \n press Right/Play \n until scene is Desert \n until "
                          "health > 0 \n press Start"));
    ASSERT_TRUE(bob.Plays(search));
    ASSERT_TRUE(
        ann.Plays("until shown \"Bob is ready to play\" \n expect shown \"You would leave this match\""));
    for (int language = 10; language >= 0; --language) {
        ann.game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
        // Raised by hand so that the pop-up writes its texts in the new language before it is
        // measured. Only the pop-up is measured here, not the panels of the mission around it.
        ann.game.Do([] { MatchMakerController::instance->Changed.Raise(); });
        EXPECT_THAT(ann.Ask([] { return Misfits(FindFirst<MatchMakerPopUpController>()->object); }),
                    testing::IsEmpty())
            << language;
    }
    // The pop-up goes with its scene, and comes back.
    ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    // Bob has been waiting for her answer all the time, so the question has to return in the menu,
    // and a yes given there still has to count.
    ASSERT_TRUE(
        ann.Plays("until scene is MainMenu \n until shown \"Bob is ready to play\" \n press Answers/Play"));
    EXPECT_TRUE(ArrivesIn(ann, "Quarry"));
    EXPECT_TRUE(ArrivesIn(bob, "Quarry"));
    EXPECT_EQ(ann.Ask([] { return network->Room().Players().size(); }), 2u);
}

// An invitation has to win over chance. Cleo is already searching when Bob says yes, and could be
// paired with either of the two if the service took whoever is there.
TEST_F(OpponentsStory, WhoSaysYesToAnInvitationMeetsTheInviterThoughAnotherSearches) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob"), &cleo = Add("Cleo");
    for (Story::Player* player : {&ann, &bob})
        ASSERT_TRUE(player->Plays("patience 300 \n press \"Join a game\" \n press Tabs/Players \n wait 1"));
    ASSERT_TRUE(ann.Plays("until shown Bob \n press Bob/Invite \n until shown Asked"));
    ASSERT_TRUE(
        bob.Plays("press \"Custom game\" \n press Right/Play \n until scene is Desert \n until health > 0"));
    ASSERT_TRUE(cleo.Plays(search));
    ASSERT_TRUE(bob.Plays("until shown \"Ann challenges you to a duel\" \n look ~8,3,-8 \n wait 2.5"));
    bob.game.Do([] {
        // Measures the angle at the eyes between the line of sight and the line to the accept
        // button. Bob has just looked away, and the 2.5 seconds before gave the question time to
        // follow him.
        const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
        const Ref<SceneObject> question = FindFirst<NewMessageNotificationController>()->accept->object;
        EXPECT_LT(Angle(eyes.Forward(), question->transform.Position() - eyes.Position()), 20)
            << "it comes along with who looks elsewhere";
    });
    ASSERT_TRUE(bob.Plays("press Answers/Yes!"));
    EXPECT_TRUE(ArrivesIn(ann, "Quarry"));
    EXPECT_TRUE(ArrivesIn(bob, "Quarry"));
    EXPECT_EQ(ann.Ask([] { return network->Room().Players().size(); }), 2u);
    // Cleo still being in the menu shows that neither of the two was given to her.
    EXPECT_EQ(cleo.Ask([] { return Game::Current()->scenes.Active().Name(); }), "MainMenu");
}

TEST_F(OpponentsStory, WhoCantGetInWithAnotherVersionIsToldSo) {
    // A connection that takes everything, delivers nothing and has ended from the start because of
    // another version. It spares the test a second version of the game.
    struct Refused : Link {
        void Send(Delivery, std::string_view) override {}
        bool Receive(std::string&) override { return false; }
        std::optional<Ending> Ended() const override { return Ending::OtherVersion; }
    };
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    // Replaced in Bob's game alone, and only for rooms. The web service still reaches him, so the
    // invitation arrives and the failure comes after his yes.
    bob.game.Do([] { network->dial = [](const ServiceAddress&) { return std::make_unique<Refused>(); }; });
    for (Story::Player* player : {&ann, &bob})
        ASSERT_TRUE(player->Plays("patience 300 \n press \"Join a game\" \n press Tabs/Players \n wait 1"));
    ASSERT_TRUE(ann.Plays("until shown Bob \n press Bob/Invite \n until shown Asked"));
    EXPECT_TRUE(
        bob.Plays("until shown \"Ann challenges you to a duel\" \n press Answers/Yes! \n patience 30 \n"
                  "until shown \"The server has another version of the game\""));
}

// Neither script presses a yes: the two invitations have to answer each other.
TEST_F(OpponentsStory, TwoWhoChallengeEachOtherAtOnceMeet) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    for (Story::Player* player : {&ann, &bob})
        ASSERT_TRUE(player->Plays("patience 300 \n press \"Join a game\" \n press Tabs/Players \n wait 1"));
    // Both wait for the other's row before anyone presses, so that the two invitations follow each
    // other closely and the second is sent before the first is answered.
    ASSERT_TRUE(ann.Plays("until shown Bob"));
    ASSERT_TRUE(bob.Plays("until shown Ann"));
    ASSERT_TRUE(ann.Plays("press Bob/Invite"));
    ASSERT_TRUE(bob.Plays("press Ann/Invite"));
    for (Story::Player* player : {&ann, &bob}) {
        EXPECT_TRUE(ArrivesIn(*player, "Quarry"));
        // The second invitation comes when the two may be paired already, and must not end in an
        // error on either side.
        EXPECT_FALSE(player->Ask([] { return Senses::Reads("Error"); }));
    }
}

TEST_F(OpponentsStory, AnInvitationWaitsUntilALessonIsOver) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    for (Story::Player* player : {&ann, &bob})
        ASSERT_TRUE(player->Plays("patience 300 \n press \"Join a game\" \n press Tabs/Players \n wait 1"));
    // She has to see him before he goes into the lesson, as she presses his row while he is there.
    ASSERT_TRUE(ann.Plays("until shown Bob"));
    bob.game.Do([] { MainMenuController::instance->Visit("Tutorial"); });
    ASSERT_TRUE(bob.Plays("until scene is Tutorial \n until health > 0"));
    ASSERT_TRUE(ann.Plays("press Bob/Invite \n until shown Asked"));
    const auto isAsked = [] { return Senses::Reads("Ann challenges you to a duel"); };
    // Its hint alone would keep questions away.
    bob.game.Do(ControlHint::Hide);
    // He asks for news every 15 s. On a slow machine the invitation would be too old after much more.
    EXPECT_FALSE(bob.Sees(isAsked, 17));
    bob.game.Do([] { CoreSceneLoader::instance->LoadMainMenu(); });
    // Loading the menu sets the countdown of OnlinePresence to 0, so he asks for news on arrival
    // instead of up to 15 seconds later.
    EXPECT_TRUE(bob.Sees(isAsked, 60));
}

// Bob never searches: he presses Ann in the list of rooms, where her waiting puts her.
TEST_F(OpponentsStory, WhoWaitsIsInTheListOfRoomsAndCanBeTakenUpThere) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    ASSERT_TRUE(bob.Plays("patience 300 \n press \"Join a game\" \n wait 1"));
    ASSERT_TRUE(ann.Plays(search));
    ASSERT_TRUE(bob.Plays("press Ann \n until shown \"Waiting for response\""));
    EXPECT_TRUE(ArrivesIn(bob, "Quarry"));
    EXPECT_TRUE(ArrivesIn(ann, "Quarry"));
    EXPECT_EQ(bob.Ask([] { return network->Room().Players().size(); }), 2u);
}

TEST_F(OpponentsStory, WhoseNameIsTakenChoosesAnother) {
    Story::Player &ann = Add("Ann"), &other = Add("Bob");
    // Ann has to be known to the service first, so that the name is hers and the second player is
    // the one turned away.
    ASSERT_TRUE(ann.Plays(search + "wait 2"));
    other.game.Do([] { CoreUser::instance->SetUserName("Ann"); });
    // The hangar tells it, too, and that would call back who has gone on to the search.
    ASSERT_TRUE(other.Plays("patience 300 \n until shown \"Name already in use\""));
    ASSERT_TRUE(
        other.Plays(search +
                    "until shown \"This name is taken\" \n press \"Centre/Choose a name\" \n wait 0.3 \n "
                    "type Cleo \n tap Enter \n press \"Centre/Find an opponent\""))
        << "it leads back to the search";
    // Arriving proves more than the closed question: the new name was accepted, and the search
    // under it found Ann, who was waiting all along.
    EXPECT_TRUE(ArrivesIn(other, "Quarry"));
}

TEST_F(OpponentsStory, NoNoticesLastsAndIsNoYesLater) {
    Story::Player& ann = Add("Ann");
    const auto isOn = [] { return AppSettings::instance->alwaysNotifyPvPGames; };
    // Also for who has never opened that page: else nobody could ask them.
    ASSERT_TRUE(ann.Sees(isOn));
    ASSERT_TRUE(ann.Plays("patience 60 \n press \"Join a game\" \n press Tabs/Players \n wait 1"));
    // Going to another page and back shows the page again, which must not turn the switch on.
    ASSERT_TRUE(ann.Plays("press \"Right/May ask\" \n wait 1 \n press Tabs/Opponent \n press Tabs/Players"));
    EXPECT_FALSE(ann.Ask(isOn));
    ann.game.Do([] {
        // The 7 would come back if nothing were saved. A 0 is therefore a no that was really
        // written, and that keeps the default from returning after the menu is loaded again.
        EXPECT_EQ(Game::Current()->preferences.GetInt(AppSettings::notifyPvPGamesPrefKey, 7), 0);
        Game::Current()->scenes.Load("MainMenu");
    });
    ASSERT_TRUE(ann.Plays("press \"Join a game\" \n press Tabs/Players \n wait 1"));
    EXPECT_FALSE(ann.Ask(isOn));
}

// A no normally begins Bob's next search by itself. Here he has gone elsewhere by then, and must
// neither be drawn into a search nor find the old message later.
TEST_F(OpponentsStory, WhoDoesSomethingElseAfterANoIsLeftInPeace) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    // Ann waits without having opened a page, so that Bob's search finds her and asks for her
    // answer. Her cancelling below then serves as the no.
    ann.game.Do([] { MatchMakerController::instance->KeepWaiting(); });
    ASSERT_TRUE(bob.Plays("wait 1 \n" + search));
    ASSERT_TRUE(Comes(bob, State::WaitingForPlayerConfirmation));
    ann.game.Do([] { MatchMakerController::instance->SendCancelRequest(); });
    ASSERT_TRUE(bob.Sees([] { return Senses::Reads("Ann does not want to play now"); }));
    bob.game.Do([] { Game::Current()->scenes.Load("Desert"); });
    // The 4 seconds leave time for the next search to begin wrongly, which the state below would
    // show.
    ASSERT_TRUE(bob.Plays("until scene is Desert \n wait 4"));
    EXPECT_EQ(StateOf(bob), State::RequestingMatch);
    bob.game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
    ASSERT_TRUE(bob.Plays("until scene is MainMenu \n wait 1"));
    EXPECT_FALSE(bob.Ask([] { return Senses::Reads("Ann does not want to play now"); }));
}

TEST_F(OpponentsStory, WhoLeavesTheEditorForAMatchFindsTheMapAsItWas) {
    Story::Player &ann = Add("Ann"), &bob = Add("Bob");
    ann.game.Do([] {
        // A map of her own is made, put into its folder and opened in the editor. KeepWaiting
        // comes along so that Bob's search can reach her there.
        const MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EditOwnMap(map.UID);
        MatchMakerController::instance->KeepWaiting();
    });
    ASSERT_TRUE(ann.Plays("patience 60 \n until scene is WorldEditor \n until health > 0 \n wait 0.5"));
    // Changes the map without saving it, so that the editor has something to lose when the match
    // takes her away.
    ann.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    ASSERT_TRUE(bob.Plays(search));
    ASSERT_TRUE(ann.Plays("until shown \"Bob is ready to play\" \n press Answers/Play"));
    ASSERT_TRUE(ann.Sees([] { return !WorldEditor::instance; }));
    // Reads the map from its folder, not from the editor, which is gone. The one actor is the crag
    // that she added last.
    EXPECT_EQ(ann.Ask([] { return ReadMap(OwnMaps().at(0)).standardActors.size(); }), 1u);
}

TEST_F(OpponentsStory, WhoWantsNoNoticesIsNotAskedInAMission) {
    Story::Player& ann = Add("Ann");
    ASSERT_TRUE(ann.Plays(open + "wait 1 \n press \"Right/Ask me\" \n press \"Centre/Find an opponent\" \n"
                                 "until shown \"Nobody is searching\""));
    // Makes sure that she was really waiting before she left. Otherwise the state in the mission
    // below would prove nothing.
    EXPECT_EQ(StateOf(ann), State::WaitingForPlayersDelayed);
    ASSERT_TRUE(ann.Plays("press \"Custom game\" \n press Right/Play \n until scene is Desert"));
    EXPECT_EQ(StateOf(ann), State::RequestingMatch);
}

// Without a name OnlinePresence does nothing at all. With the first name its next frame turns the
// default on and raises Changed, and the open page has to show that in its switch.
TEST_F(OpponentsStory, WhoChoosesAFirstNameSeesThatOthersMayAskNow) {
    Story::Player& ann = Add("Anonymous");
    ASSERT_TRUE(ann.Plays(open + "press \"Centre/Choose a name\" \n wait 0.3 \n type Ann \n tap Enter \n"
                                 "until shown \"Find an opponent\" \n wait 0.5"));
    EXPECT_TRUE(ann.Ask([] { return FindFirst<PVPUIController>()->notifySelector->IsOn(); }));
}

TEST_F(OpponentsStory, ANameIsAskedForOnlyWhileTheServiceAnswers) {
    Story::Player& ann = Add("Anonymous");
    const std::string host = ann.Ask([] { return WebApi::instance->Host(); });
    // An address at which nothing is expected to listen, so that calls fail. The real one is kept
    // in `host` to bring the service back later.
    ann.game.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    ASSERT_TRUE(ann.Plays(open));
    EXPECT_TRUE(ann.Sees([] {
        const Ref<PVPUIController> page = FindFirst<PVPUIController>();
        return page->notice->Get().starts_with("The game's server does not answer.") &&
               !page->chooseName->object.IsActive();
    }));
    EXPECT_FALSE(ann.Ask([] { return FindFirst<PVPUIController>()->ladder->IsActive(); }))
        << "it would say the same";
    ExpectFits(ann, "No service");
    ASSERT_TRUE(ann.Plays("press Tabs/Players \n until shown \"The game's server does not answer.\""));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Choose a name"); }));
    ann.game.Do([&] { WebApi::instance->SetHost(host); });
    // Leaving the page and coming back makes it ask again at once.
    EXPECT_TRUE(ann.Plays("press Tabs/Rooms \n press Tabs/Opponent \n until shown \"Choose a name\""));

    ASSERT_TRUE(ann.Plays("press Tabs/Players \n until shown \"Choose a name\" \n wait 1"));
    ann.game.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    // The page asked when it was opened and asks again 15 seconds later. With the second already
    // waited, this ends at about 16: one answer is lost by then, and the next try comes only at
    // 18.
    ASSERT_TRUE(ann.Plays("wait 15"));
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("Choose a name"); })) << "only one answer is lost";
}

// Works on a pop-up made by hand, without the service, so that the test alone decides which
// questions are open.
TEST_F(OpponentsStory, APopUpShowsOnlyWhatIsStillOpen) {
    Add("Ann").game.Do([] {
        const MessageData first{"1", "Bob", "First"}, second{"2", "Cleo", "Second"};
        const Ref<NewMessageNotificationController> popUp =
            Create(*OnlinePresence::instance->messageNotificationPrefab)
                ->Get<NewMessageNotificationController>();
        popUp->SetMessages({first, second});
        popUp->NextMessage();
        // The second question is shown when the first one disappears from the list. It has to stay
        // on display, although it has moved from the second place to the first.
        popUp->SetMessages({second});
        EXPECT_EQ(popUp->messageTxt->Get(), "Second");
        popUp->SetMessages({});
        // An empty list removes the pop-up itself, which makes the reference to it false.
        // GetPendingMessages relies on that to know when to create a new one.
        EXPECT_FALSE(popUp);
    });
}

TEST_F(OpponentsStory, PagesAndPopUpsFitInEveryLanguage) {
    Story::Player& ann = Add("Ann");
    const auto check = [&](const std::string& what) { ExpectFits(ann, what); };
    ASSERT_TRUE(ann.Plays(open + "wait 1"));
    check("Opponent");
    ann.game.Do([] {
        // Sixteen wide letters stand for the longest names, as a short one would fit almost
        // anywhere. The state is set directly, since no second player takes part.
        MatchMakerController::instance->Refuse(WithName("{0} does not want to play now", "Wwwwwwwwwwwwwwww"));
    });
    check("Refused");
    for (const char* tab : {"Players", "Ladder"}) {
        ASSERT_TRUE(ann.Plays("press Tabs/" + std::string(tab) + "\n wait 1"));
        check(tab);
    }
    // Shown by hand, because the points that would bring it up aren't earned in this test.
    ann.game.Do([] { FindFirst<LadderUIController>()->limit->object.SetActive(true); });
    ASSERT_TRUE(ann.Plays("wait 1"));
    check("No more points at home");
    ann.game.Do([] {
        Create(*OnlinePresence::instance->messageNotificationPrefab)
            ->Get<NewMessageNotificationController>()
            ->SetMessages({{"1", "Wwwwwwwwwwwwwwww", NewMessageNotificationController::Invitation},
                           {"2", "Bo", "Hello"}});
    });
    check("Asked");
}

// Merely having seen the news must not count: they come back with each arrival in the menu until
// OK is pressed.
TEST_F(OpponentsStory, NewsAreShownUntilTheyWereClosedOnce) {
    Story::Player& ann = Add("Ann");
    ann.game.Do([] { *NotificationsController::isWanted = true; });
    // The short run after loading lets the old menu go. Otherwise its news could pass for those of
    // the new one, and the loop below would succeed without them being shown again.
    const auto arrive = [&] {
        ann.game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
        // What still hangs in the menu before is not meant.
        story.peers.Run(0.2f);
    };
    for (int time = 0; time < 2; ++time) {
        arrive();
        ASSERT_TRUE(ann.Plays("patience 300 \n until shown \"There is a ladder now\""));
    }
    ASSERT_TRUE(ann.Plays("press News/OK"));
    arrive();
    // Waits first, since news that are only late would look like news that stay away.
    ASSERT_TRUE(ann.Plays("wait 3"));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("There is a ladder now"); }));
}

TEST_F(OpponentsStory, OffersCostFromNothingUpToTheUsualPrice) {
    Add("Ann").game.Do([] {
        AppSettings& settings = *AppSettings::instance;
        // Looks the weapon up at each call, so that it gives the price after the last offer. The
        // usual one has to be read before the first offer changes it.
        const auto cost = [&] { return settings.weaponConfig.FindById("MK2")->cost; };
        const int usual = cost();
        // The offers build on each other. With a usual price of 100, the first makes it 50; then
        // -5, 101, a type in small letters, an unknown item and an unknown type each leave it at
        // 50. The last two are the limits, 100 and 0, and both are taken. That 100 is accepted
        // while the price is 50 shows that the limit is the usual price, not the current one.
        const struct {
            const char *type, *id;
            int offered, cost;
        } offers[]{{"Weapon", "MK2", usual / 2, usual / 2}, {"Weapon", "MK2", -5, usual / 2},
                   {"Weapon", "MK2", usual + 1, usual / 2}, {"weapon", "MK2", 1, usual / 2},
                   {"Weapon", "none", 1, usual / 2},        {"Tech", "x", 1, usual / 2},
                   {"Weapon", "MK2", usual, usual},         {"Weapon", "MK2", 0, 0}};
        for (const auto& [type, id, offered, expected] : offers) {
            SalesController::instance->ManageSales({{{.type = type, .itemId = id, .cost = offered}}});
            EXPECT_EQ(cost(), expected) << type << " " << id << " for " << offered;
        }
    });
}

}  // namespace

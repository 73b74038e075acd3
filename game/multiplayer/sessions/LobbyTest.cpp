/*
 * Drives several games at once through the lobby, the start of a level, the match and the way
 * back, and checks what each player sees of it. What is given to `Do`, `Ask` or `Sees` runs with
 * that player's game as the current one, so the same global, such as `network`, is another client
 * in each. Time passes for the games through `peers`, which is why a call or a written property is
 * followed by a run before another player is asked about it. Several tests remove the master
 * half-way, as much of what they check is how the next one takes over.
 */
#include "engine/data/DataFolder.h"
#include "engine/rooms/Wire.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/waves/CustomWaves.h"
#include "game/menu/CustomWavesButton.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/menu/multiplayer/RulesPicker.h"
#include "game/multiplayer/sessions/GameControllerLobby.h"
#include "game/multiplayer/sessions/MapHandShake.h"
#include "game/multiplayer/sessions/MasterClientController.h"
#include "game/multiplayer/sessions/PasswordCheck.h"
#include "game/multiplayer/sessions/TestPlayers.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/RigTravel.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"
#include "game/world/TestMap.h"

using Difficulty = AppSettings::Difficulty;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

/// Ann is the master. Only Bob has the players' map.
class Lobby : public testing::Test, public TestPlayers {
protected:
    // The members below are made before this body runs, so Bob's game is there by now. An empty
    // object is enough for Bob to report the map as ready; a test that really enters it has to
    // write a full one.
    Lobby() {
        bob.game.Do([] { Game::Current()->files.Write("dunes/dunes.txt", "{}"); });
    }

    // Leaves the start hanging: with Bob's report the master counts 1 + 1 of 3 players, and Cyd
    // has failed. A failed assertion in here ends this helper alone, and the test that called it
    // runs on.
    void StartPlayersMap() {
        ann.game.Do([] { MultiplayerMenu::instance->mapUID = "dunes"; });
        ann.Press("Right/Play");
        ASSERT_TRUE(ann.IsTold("Cyd: cannot get the map"));
    }

    // The order matters: Ann has to host before the others can join her, and the tests rely on the
    // numbers that follow from it, 2 for Bob and 3 for Cyd.
    Player& ann = AddHost("Ann");
    Player& bob = AddGuest("Bob", "Ann");
    Player& cyd = AddGuest("Cyd", "Ann");
};

bool IsUnderWay() {
    return FindFirst<MapHandShake>()->IsUnderWay();
}

}  // namespace

// Follows one start through reports, meddling and cancelling, then a second one to the level.
TEST_F(Lobby, TheMasterSeesWhoCannotGetTheMapAndCancelsOrGoesOnWhenThatOneLeaves) {
    StartPlayersMap();
    EXPECT_THAT(ann.Dialogs(), HasSubstr("<icon=check>Bob"));
    EXPECT_THAT(bob.Dialogs(), AllOf(HasSubstr("Waiting for players"), Not(HasSubstr("Cancel"))));

    // Nobody reports for another, cancels for the master, or makes the room a lobby again meanwhile.
    bob.game.Do([] {
        // Bob is number 2, so a report about 3 is not his to make. The repeated one about himself
        // must not count twice, or 2 + 1 would make up the 3 players and the level would load
        // without Cyd.
        network->Client().CallMaster(LauncherView, "SendMapReady", {3});
        network->Client().CallMaster(LauncherView, "SendMapReady", {2});
        network->Client().CallOthers(LauncherView, "CancelPreloadNetworked", {});
    });
    for (Player* player : {&ann, &bob})
        player->game.Do([] { FindFirst<GameControllerLobby>()->InitLobby(); });
    peers.Run(1.5f);
    EXPECT_TRUE(ann.Ask(IsUnderWay));
    EXPECT_EQ(cyd.RoomProperties().at("l"), Value("Desert"));
    // The write itself goes through, and the master's `KeepChoice` puts its own level back as soon
    // as it hears of the change. A tenth of a second has to be enough for both ways.
    bob.game.Do([] { network->Client().SetRoomProperties({{"l", "SnowCaves"}}); });
    peers.Run(0.1f);
    EXPECT_EQ(cyd.RoomProperties().at("l"), Value("Desert"));

    ann.Press("Waiting/Cancel");
    EXPECT_EQ(cyd.RoomProperties().at("l"), Value("Lobby"));
    EXPECT_EQ(ann.Dialogs() + bob.Dialogs() + cyd.Dialogs(), "");

    // The second start also shows that cancelling has cleared the reports of the first. When Cyd
    // leaves, Bob's report makes 1 + 1 of the 2 who remain, and the master goes on at once instead
    // of waiting for the time limit.
    StartPlayersMap();
    cyd.Press("Back to the hangar");
    EXPECT_TRUE(ann.ComesTo("Desert"));
    EXPECT_TRUE(bob.ComesTo("Desert"));
}

TEST_F(Lobby, WhoNeverGetsTheMapKeepsTheOthersForAMinuteAndAHalf) {
    StartPlayersMap();
    // At 5 frames a second the wait below, 110 seconds at most, takes no more than 550 frames in
    // each game.
    for (Player* player : {&ann, &bob, &cyd})
        peers.SetFrameRate(player->game, 5);
    const auto hasSetOut = [] { return Game::Current()->scenes.Active().Name() == "Desert"; };
    // The master asks after half a second and then waits 90. So it has to be in the lobby still
    // after 80 seconds, and the 30 that follow cover the rest of the wait and the loading.
    EXPECT_FALSE(peers.RunUntil(ann.game, hasSetOut, 80));
    EXPECT_TRUE(peers.RunUntil(ann.game, hasSetOut, 30));
}

TEST_F(Lobby, WhoHasNotGotTheMapWhenTheOthersGoOnGetsItFromTheHost) {
    // This level is really built from the map, so Bob's empty object gives way to a full one, and
    // Ann needs the map as well to hand it on.
    for (Player* player : {&ann, &bob})
        player->game.Do([] { WriteMap(ReadMap(SampleMap(1)), "dunes"); });
    ann.game.Do([] {
        MultiplayerMenu::instance->SelectMap({.level = BuiltLevel, .uid = "dunes", .title = "Dunes"});
    });
    ann.Press("Right/Play");
    ASSERT_TRUE(ann.IsTold("Cyd: cannot get the map"));
    for (Player* player : {&ann, &bob, &cyd})
        peers.SetFrameRate(player->game, 5);
    const auto isIn = [](const char* scene) {
        return [=] { return Game::Current()->scenes.Active().Name() == scene; };
    };
    // Cyd's failed report keeps the start waiting for its full 90 seconds, hence the long limit
    // here. Bob and Cyd need only follow the master from there.
    EXPECT_TRUE(peers.RunUntil(ann.game, isIn(BuiltLevel), 120));
    EXPECT_TRUE(peers.RunUntil(bob.game, isIn(BuiltLevel), 30));
    EXPECT_TRUE(peers.RunUntil(cyd.game, isIn(BuiltLevel), 30));
    EXPECT_EQ(ann.Nicks(), (std::vector<std::string>{"Ann", "Bob", "Cyd"}));
}

// Dee enters when the others have been asked already, and gets the question separately through
// `AskNewcomer`.
TEST_F(Lobby, ANewcomerIsAskedTooAndTheReportOfWhoHasLeftCountsForNobodyElse) {
    StartPlayersMap();
    Player& dee = AddGuest("Dee", "Ann");
    ASSERT_TRUE(ann.IsTold("Dee: cannot get the map"));
    EXPECT_EQ(dee.RoomProperties().at("l"), Value("Desert"));
    // Bob had reported the map as ready. Were that kept after he is gone, 1 + 1 would match Ann
    // and Dee, the two who remain, and the start would go on although Dee has no map.
    peers.Remove(bob.game);
    peers.Remove(cyd.game);
    peers.Run(1.5f);
    EXPECT_THAT(ann.Dialogs(), AllOf(HasSubstr("Dee"), Not(HasSubstr("Bob"))));
}

TEST_F(Lobby, WhatAGuestWritesIntoTheRoomDuringAStartCountsForNobody) {
    // Level, map and difficulty are all among the rules of a start, so a single one taken from the
    // room instead of the master's copy would show below.
    const auto meddle = [] {
        network->Client().SetRoomProperties(
            {{"l", "SnowCaves"}, {"MapUID", "nowhere"}, {"Difficulty", "Insane"}});
    };
    // So full that the master could write nothing more there, and begin nothing.
    bob.game.Do([] {
        const std::size_t taken = PackedSize(network->Room().Options().properties);
        network->Client().SetRoomProperties({{"junk", std::string(LargestProperties - taken - 12, '?')}});
    });
    peers.Run(0.5f);
    ann.Press("Right/Play");
    // The condition has a side effect: it writes the false rules again with each look, until Bob's
    // own game has left the lobby. That covers the moments before, during and after the master's
    // question.
    ASSERT_TRUE(bob.Sees([&] {
        const bool hasSetOut = Game::Current()->scenes.Active().Name() != "Lobby";
        if (!hasSetOut)
            meddle();
        return hasSetOut;
    }));
    for (Player* player : {&ann, &cyd}) {
        ASSERT_TRUE(player->ComesTo("Desert"));
        EXPECT_EQ(player->Ask([] { return AppSettings::instance->difficulty; }),
                  AppSettings::Difficulty::Normal);
    }
}

// With Dee and Eve there are five players in the lobby, which takes 8. The level lowers the room's
// maximum to 5, and the return has to raise it again.
TEST_F(Lobby, MoreMeetHereThanALevelTakesAndTheMasterBringsAllBack) {
    const auto maximum = [] { return network->Room().Options().maximum; };
    AddGuest("Dee", "Ann");
    Player& eve = AddGuest("Eve", "Ann");
    ann.Press("Modes/Protect");
    ann.Press("Right/Play");
    ASSERT_TRUE(eve.ComesTo("DesertProtect"));
    EXPECT_EQ(eve.Ask(maximum), 5);

    eve.OpenGamePage();
    // Eve is a guest and can only leave for herself. Taking everybody back is up to the master,
    // and for others the button is not there to press.
    eve.game.Do([] {
        EXPECT_TRUE(FindControl("Back to the hangar"));
        EXPECT_ANY_THROW(Press("Back to the lobby"));
    });
    // Bob is next in line, so the way back to the lobby has to work for a master who did not open
    // the room.
    peers.Remove(ann.game);
    peers.Run(0.25f);
    bob.OpenGamePage();
    bob.Press("Back to the lobby");
    ASSERT_TRUE(eve.ComesTo("Lobby"));
    // Both are awaited together, since the room's maximum and the characters of the 4 who remain
    // need not be there in the same frame.
    EXPECT_TRUE(eve.Sees([&] { return maximum() == 8 && FindAll<ZelvorCharacter>().size() == 4; }));
    EXPECT_EQ(eve.RoomProperties().at("l"), Value("Lobby"));
    for (Player* player : {&bob, &eve})
        EXPECT_EQ(player->Ask(
                      [] { return FindByPath("/Menu/Left/Places/Players/Room/Count")->Get<Text>()->Get(); }),
                  "4/8");

    const auto mode = [] { return AppSettings::instance->gameType; };
    EXPECT_EQ(eve.Ask(mode), GameType::Protect);
    // Protect came with the room. Whoever leaves the room gets back Defense and does not carry the
    // master's choice into the hangar.
    eve.Press("Back to the hangar");
    ASSERT_TRUE(eve.ComesTo("MainMenu"));
    EXPECT_EQ(eve.Ask(mode), GameType::Defense);
}

// Ann picks a mode and a length before the start, so that the end can tell her choice from the
// defaults.
TEST_F(Lobby, WhenTheMasterLeavesTheStartEndsAndTheNextTakesOverItsChoice) {
    ann.Press("Modes/Supremacy");
    ann.Press("Length/Choice");
    StartPlayersMap();
    // Her leaving changes the master, and each `MapHandShake` that remains cancels by itself on
    // that news. Nobody is left who could send the cancelling call.
    peers.Remove(ann.game);
    peers.Run(0.5f);
    EXPECT_EQ(bob.Dialogs() + cyd.Dialogs(), "");
    EXPECT_EQ(cyd.RoomProperties().at("l"), Value("Lobby"));
    // The note for guests tells who is in charge now: it is gone for Bob, the new master, and
    // still there for Cyd.
    EXPECT_FALSE(bob.Ask([] { return bool(FindByName("For guests")); }));
    EXPECT_TRUE(cyd.Ask([] { return bool(FindByName("For guests")); }));

    bob.Press("Right/Play");
    ASSERT_TRUE(cyd.ComesTo("Icefield"));
    EXPECT_EQ(cyd.Ask([] { return AppSettings::instance->gameType; }), GameType::Supremacy);
    EXPECT_EQ(cyd.Ask([] { return AppSettings::instance->GameDuration; }), 10);
}

TEST_F(Lobby, TheMasterChoosesOwnWavesWhereTheyAreOpenAndWritesThemThere) {
    const auto difficulty = [] { return AppSettings::instance->difficulty; };
    const auto choose = [&] {
        // The enum's number serves as the index of the option, so the selector has to list the
        // difficulties in the order of the enum.
        ann.game.Do(
            [] { Cast<Selector>(*FindControl("Difficulty/Choice"))->SetIndex(int(Difficulty::Custom)); });
        peers.Run(0.25f);
    };
    choose();
    EXPECT_EQ(bob.Ask(difficulty), Difficulty::Custom);
    EXPECT_FALSE(ann.Ask([] { return FindControl("Right/Play")->IsUsable(); })) << "not won yet";
    EXPECT_FALSE(bob.Ask([] { return bool(FindFirst<CustomWavesButton>()); }))
        << "it tells of Bob's own wins";
    ann.game.Do([] {
        // Checks that the texts of the rules fit in 11 languages. Counting down to 0 leaves
        // language 0 set for the rest of the test.
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            EXPECT_THAT(Misfits(FindFirst<RulesPicker>()->object), testing::IsEmpty()) << language;
        }
    });

    // Conquer does not keep the custom difficulty, and Bob sees it fall back to Normal. Hence the
    // return to Defense and a second `choose` once the levels are unlocked.
    ann.Press("Modes/Conquer");
    EXPECT_EQ(bob.Ask(difficulty), Difficulty::Normal);
    ann.Press("Modes/Defense");
    ann.game.Do([] { AppSettings::instance->UnlockAllLevels = true; });
    choose();
    ann.Press("About/Custom waves");
    ann.Press("Templates/Easy");
    ann.Press("Right/Back");
    ann.Press("Right/Play");
    ASSERT_TRUE(bob.ComesTo("Desert"));
    // The waves of the running match are compared with those stored for this level, which shows
    // that what was chosen in the lobby arrived there.
    ann.game.Do([] {
        EXPECT_EQ(GameControllerBase::instance->waveManager->waves.size(),
                  ReadCustomWaves("Desert")->waves.size());
    });
}

// Covers both branches of `JourneyTakeOver`, one after the other, with the same room.
TEST_F(Lobby, AMasterWhoLeavesOnTheWayToTheLevelStrandsNobody) {
    ann.Press("Right/Play");
    // The loading screen is up, but Cyd is still in the lobby's scene. So the start is given up,
    // and both stay where they are.
    ASSERT_TRUE(cyd.Sees([] { return LoadingCompositorManager::instance->IsVisible(); }));
    peers.Remove(ann.game);
    ASSERT_TRUE(cyd.ComesTo("Lobby"));

    bob.Press("Right/Play");
    // This time Cyd has reached the loader scene, where there is nothing to stay for. As the last
    // player she is the master, and takes herself to the level that Bob had written into the room.
    ASSERT_TRUE(cyd.Sees([] { return Game::Current()->scenes.Active().Name() == "SceneLoader"; }));
    peers.Remove(bob.game);
    EXPECT_TRUE(cyd.ComesTo("Desert"));
    EXPECT_TRUE(cyd.Ask([] { return network->Client().IsOnline(); }));
}

TEST_F(Lobby, HasOneButtonThatStarts) {
    EXPECT_EQ(bob.Ask([] { return GameControllerBase::instance->purse.minerals; }), 30000);
    ann.Press("Modes/CaptureTheFlag");
    // `FindControl` throws for a control that it cannot find, so an expected throw is how these
    // tests check that something is absent.
    ann.game.Do([] {
        EXPECT_TRUE(FindControl("Play"));
        EXPECT_ANY_THROW(FindControl("Start"));
    });
    ann.game.Do([] { ZelvorPlayerController::instance->ContextualButtonClicked(); });
    peers.Run(0.5f);
    ann.Press("Game tab");
    ann.game.Do([] {
        EXPECT_TRUE(FindControl("Ways out/Leave"));
        EXPECT_ANY_THROW(FindControl("Start"));
    });
}

// Tries both ways back for the master and for a guest, since neither may depend on being in
// charge.
TEST_F(Lobby, WhoHasStrolledAwayIsLedBackToThePanelsByEscapeAndByTheHandMenu) {
    const auto isAtPanels = [] { return (*FPSController::active)->hasUIinFront; };
    const auto strollsAway = [&](Player& player) {
        // Stands off and turned away, so that the panels are no longer in front and the next step
        // has something to change.
        player.game.Do([] {
            RigTravel::StandFacing(*ZelvorPlayerController::instance, {2, 0, -3},
                                   Quaternion::Euler(0, 180, 0));
        });
        peers.Run(0.25f);
        EXPECT_FALSE(player.Ask(isAtPanels));
    };
    for (Player* player : {&ann, &bob}) {
        strollsAway(*player);
        player->OpenGamePage();
        EXPECT_TRUE(player->Ask(isAtPanels));
        // The way back must not leave the hand menu open over the panels.
        EXPECT_FALSE(player->Ask([] { return ZelvorPlayerController::instance->contextualUIOpen; }));

        strollsAway(*player);
        player->game.Do([] { ZelvorPlayerController::instance->ContextualButtonClicked(); });
        peers.Run(0.5f);
        player->Press("Game tab");
        player->Press("Match/Next match");
        EXPECT_TRUE(player->Ask(isAtPanels));
        EXPECT_FALSE(player->Ask([] { return ZelvorPlayerController::instance->contextualUIOpen; }));
    }
    ann.Press("Right/Play");
    EXPECT_TRUE(bob.ComesTo("Desert"));
}

TEST(LobbyByKeys, EscapeClosesTheHandMenuBeforeItLeadsBackOnThePanels) {
    Story story;
    // E opens the hand menu over the Sound page. The first Escape closes that menu alone, so
    // Volume is still shown; the second one leads away from the settings.
    EXPECT_TRUE(story.Add("Ann", Story::Gear::Mouse, "Lobby").Plays(R"(
        until health > 0
        wait 1
        press Places/Settings
        press Tabs/Sound
        until shown Volume
        tap E
        wait 0.5
        tap Escape
        wait 0.5
        expect shown Volume
        tap Escape
        until shown Commanding)"));
}

// One long match, in which the console passes from Ann to Bob. The steps build on each other: its
// later parts need Bob as a master who did not open the room.
TEST_F(Lobby, TheConsoleOfAVersusMatchRulesForAllAndNobodyElseHasOne) {
    const auto timeScale = [] { return Game::Current()->clock.scale; };
    const auto secondsLeft = [] { return GameControllerBase::instance->waveManager->gameCountDown; };
    const auto hasConsole = [] { return FindByPath("/Hub")->FindChild("Panel")->IsActive(); };
    ann.Press("Modes/TeamDeathMatch");
    ann.Press("Right/Play");
    for (Player* player : {&ann, &bob, &cyd}) {
        ASSERT_TRUE(player->ComesTo("Quarry"));
        EXPECT_EQ(player->Ask(hasConsole), player == &ann);
    }
    // The remote methods take these calls from the master alone. A guest can write the room's
    // mode, but that must not reach the settings of a running match.
    bob.game.Do([] {
        const int hub = GameControllerBase::instance->object.Get<NetworkView>()->id;
        network->Client().CallOthers(hub, "PauseGame", {});
        network->Client().CallOthers(hub, "SetMatchLengthNetworked", {30.0f});
        network->Client().CallOthers(LauncherView, "GetRoomProptertiesFromMasterNetworked", {});
        network->Client().SetRoomProperties({{"GameType", "Survival"}});
    });
    peers.Run(0.1f);
    EXPECT_EQ(cyd.Ask(timeScale), 1);
    EXPECT_FALSE(cyd.Ask(IsUnderWay));
    EXPECT_EQ(ann.Ask(secondsLeft), 300);
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::TeamDeathMatch);

    // Another mode loads the same level anew, so the players have to come to Quarry a second time
    // before the mode can be asked for.
    ann.Press("Panel/Mode");
    ann.Press("Deathmatch");
    for (Player* player : {&ann, &bob, &cyd})
        ASSERT_TRUE(player->ComesTo("Quarry"));
    EXPECT_EQ(cyd.Ask([] { return AppSettings::instance->gameType; }), GameType::DeathMatch);
    EXPECT_TRUE(cyd.Sees([] { return MatchRoster::MyTeam() == 2; })) << "everybody is a side now";

    // The option's text is what counts: "10 min" begins with 10, and 10 * 60 gives the 600
    // seconds.
    ann.Press("Panel/Length");
    ann.Press("10 min");
    EXPECT_EQ(cyd.Ask([] { return GameControllerBase::instance->matchTimer; }), 600);
    peers.Remove(ann.game);
    ASSERT_TRUE(bob.Sees(hasConsole));
    EXPECT_EQ(bob.RoomProperties().at("PlayerName"), Value(bob.Ask([] { return network->Room().Me().nick; })))
        << "the list calls the room by its new host";
    bob.Press("Foot/Start");
    EXPECT_TRUE(cyd.Ask(GameControllerBase::IsRunning));
    EXPECT_NEAR(bob.Ask(secondsLeft), 600, 1);

    EXPECT_FALSE(bob.Ask(hasConsole)) << "out of the way of those who fight";
    // Putting the headset on and taking it off again must neither stop the clock for the others
    // nor leave Bob in the mode for flat screens.
    for (const bool isWorn : {true, false}) {
        bob.game.Do([&] { input->headset = {.isShowing = isWorn, .hasFocus = isWorn, .runtime = "Test"}; });
        peers.Run(0.2f);
    }
    EXPECT_FALSE(bob.Ask([] { return AppSettings::instance->FPSMode; }));
    EXPECT_EQ(cyd.Ask(timeScale), 1) << "others play on while the host's headset is off";
    bob.game.Do([] { input->headset = {}; });
    peers.Run(0.2f);
    bob.OpenGamePage();
    bob.game.Do([] {
        EXPECT_TRUE(FindControl("Ways out/Leave"));
        for (const char* control : {"Match/Pause", "Match/Restart", "Ways out/Lobby"})
            EXPECT_ANY_THROW(FindControl(control)) << "a stranger may have inherited the match";
        // A password makes it a match among friends, where a master may pause even without having
        // opened the room. The page is then closed and opened again to offer what is allowed by
        // now.
        FindFirst<PasswordCheck>()->ChangeAccess("sesame", false);
    });
    bob.OpenGamePage();
    bob.OpenGamePage();
    bob.Press("Match/Pause");
    EXPECT_EQ(cyd.Ask(timeScale), 0);
    EXPECT_EQ(cyd.Ask([] { return FindFirst<MasterClientController>()->statusText->Get(); }), "Game Paused");

    // Gives Cyd, number 3, something to lose. Without these values the zeros below would prove
    // nothing.
    bob.game.Do(
        [] { network->Client().SetPlayerProperties(3, {{"Kills", 3}, {"Score", 300}, {"Deaths", 2}}); });
    peers.Run(0.1f);
    const auto ownScore = [&](const char* key) {
        return cyd.Ask([&] { return network->Room().Me().properties.at(key); });
    };
    // With 3 lives the 2 deaths have to survive a reset. A limit of -1 stands for no limit, and
    // then the deaths are cleared as well.
    bob.game.Do([] { GameControllerBase::instance->respawnLimit = 3; });
    bob.Press("Panel/Reset");
    for (const char* key : {"Kills", "Score"})
        EXPECT_EQ(ownScore(key), Value(0)) << key;
    EXPECT_EQ(ownScore("Deaths"), Value(2)) << "or everybody would have new lives";
    bob.game.Do([] { GameControllerBase::instance->respawnLimit = -1; });
    bob.Press("Panel/Reset");
    EXPECT_EQ(ownScore("Deaths"), Value(0));

    bob.Press("Hub/Panel/Start");
    EXPECT_EQ(cyd.Ask(timeScale), 1);

    // Bob is alone from here on, and for him a look into the menu is a pause.
    peers.Remove(cyd.game);
    ASSERT_TRUE(bob.Sees([] { return network->Room().Players().size() == 1; }));
    // It is still open.
    bob.OpenGamePage();
    bob.OpenGamePage();
    ASSERT_EQ(bob.Ask(timeScale), 0);
    EXPECT_FALSE(bob.Ask(hasConsole)) << "it would appear with each look into the menu";
}

TEST_F(Lobby, ALevelAndAPlayerWithoutANameAreCalledTheSameEverywhere) {
    // Collects the texts below a path in the current game, so that panels, menus and lists can be
    // compared by what they say.
    const auto texts = [](const char* below) {
        std::vector<std::string> all;
        for (const Ref<Text>& text : FindByPath(below)->GetAllBelow<Text>())
            all.push_back(text->Get());
        return all;
    };
    Player& dee = Add("");
    dee.Press("Custom game");
    dee.game.Do([&] {
        // Raised by hand, so that the check also covers what the panels show after news of the
        // name and not just at their first display.
        CoreUser::instance->userNameChangedEvent.Raise();
        EXPECT_THAT(texts("/Menu"), AllOf(testing::Contains("Outpost"), testing::Contains("Anonymous")));
    });
    bob.game.Do([&] { EXPECT_THAT(texts("/Menu"), testing::Contains("Outpost")); });
    ann.Press("Right/Play");
    ASSERT_TRUE(ann.ComesTo("Desert"));

    dee.Browse();
    // The count has to be exactly 1: the room is listed once, with its level and planet named as
    // elsewhere.
    ASSERT_TRUE(dee.Sees([&] { return std::ranges::count(texts("/Menu/Join"), "Outpost (Titan)") == 1; }));
    dee.Choose("Ann");
    ASSERT_TRUE(dee.ComesTo("Desert"));
    peers.Run(1);
    dee.game.Do([&] {
        EXPECT_THAT(texts("/In-game menu"),
                    AllOf(testing::Contains("Outpost"), testing::Contains("Anonymous")));
    });
    for (Player* player : {&ann, &bob, &dee}) {
        player->OpenGamePage();
        player->game.Do([&] { EXPECT_THAT(texts("/Player/Hand menu"), testing::Contains("Outpost")); });
    }
    ann.game.Do(
        [] { EXPECT_FALSE(FindByPath("/Hub")->FindChild("Panel")->IsActive()) << "no console in co-op"; });
}

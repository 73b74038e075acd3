/*
 * Plays whole sessions between several games in one process: hosts, guests and strangers who keep
 * to no rules meet in rooms, lose them and are refused. Every player has a game of its own, so
 * `network` and each `instance` have to be read inside `Do`, `Ask` or `Sees`, which run in that
 * player's game. Time passes for all of them in `peers.Run`, which therefore stands between an
 * action and what it should bring about elsewhere. Much is checked through the words that a player
 * gets to read.
 */
#include "engine/rooms/LocalService.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/DisconnectAlertUIController.h"
#include "game/multiplayer/sessions/MasterClientController.h"
#include "game/multiplayer/sessions/PasswordCheck.h"
#include "game/multiplayer/sessions/RoomBrowser.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/multiplayer/sessions/TestPlayers.h"
#include "game/multiplayer/sessions/UI_MenuManager.h"
#include "game/online/service/Reachability.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/spares/players/MultiplayerMeshVisibility.h"
#include "game/testing/Overflow.h"

using testing::ElementsAre;

namespace {

// Adds to the common players one who gets into a room past the launcher.
class Joining : public testing::Test, public TestPlayers {
protected:
    /// It tells no password.
    Player& Intrude(Player& host) {
        // The stranger joins through the client itself, so nothing on its side offers a password.
        // The service lets it in all the same: being in the room is not yet being accepted, and it
        // is up to the master to remove it.
        const std::string room = host.Ask([] { return network->Room().Name(); });
        Player& stranger = AddStranger();
        stranger.game.Do([&] { network->Client().JoinRoom(room); });
        EXPECT_TRUE(stranger.Sees([] { return network->Client().IsInRoom(); }));
        return stranger;
    }
};

bool IsInRoom() {
    return network->Client().IsInRoom();
}

}  // namespace

// The stranger tries to wipe the password from the room, to declare itself accepted, and to have
// the others believe they were refused. Bob must still see a password and stay in the room, and as
// the next master he must remove the stranger.
TEST_F(Joining, WhoProvesNoPasswordIsRemovedAlsoByTheNextMasterWhateverElseItTries) {
    Player& ann = AddHost("Ann", "sesame");
    Player& bob = AddGuest("Bob", "Ann", "sesame");
    Player& stranger = Intrude(ann);
    stranger.game.Do([] {
        RoomClient& client = network->Client();
        client.SetRoomProperties({{"Password", ""}});
        client.CallOthers(LauncherView, "RoomPasswordAcceptedNetworked", {network->Room().Me().number});
        client.CallOthers(LauncherView, "RoomPasswordRefusedNetworked", {});
    });
    // Time for the forged calls to arrive, but too little for the stranger to be removed: it has
    // to be there still when Ann leaves, or Bob would have nobody to check.
    peers.Run(1);
    EXPECT_TRUE(HasPassword(bob.RoomProperties()));
    ann.Press("Back to the hangar");
    EXPECT_TRUE(stranger.Ask(IsInRoom));

    peers.Run(PasswordCheck::SecondsToProve);
    EXPECT_FALSE(stranger.Ask(IsInRoom));
    EXPECT_THAT(bob.Nicks(), ElementsAre("Bob"));
    EXPECT_TRUE(bob.ComesTo("Lobby"));
}

// The room is still marked as locked, but its master has lost the password. A plain comparison
// would then let in whoever sends an empty one, since empty equals empty; hence the second round.
TEST_F(Joining, AMasterWithoutThePasswordRefusesAllAlsoAnEmptyOne) {
    Player& ann = AddHost("Ann", "sesame");
    ann.game.Do([] { CorePhotonLauncher::sessionPassword->clear(); });
    for (const char* password : {"sesame", ""}) {
        Player& stranger = Intrude(ann);
        stranger.game.Do(
            [&] { network->Client().CallMaster(LauncherView, "CheckRoomPasswordNetworked", {password}); });
        peers.Run(0.2f);
        EXPECT_FALSE(stranger.Ask(IsInRoom)) << password;
    }
}

// The mark that a guest writes must not count. Had it locked the room, the second stranger, who
// proves nothing, would be gone once the time to prove is over; instead Ann and both strangers
// make three.
TEST_F(Joining, AGuestCannotLockAnOpenRoom) {
    Player& ann = AddHost("Ann");
    Intrude(ann).game.Do([] { network->Client().SetRoomProperties({{"Password", "*"}}); });
    peers.Run(0.1f);
    ASSERT_FALSE(HasPassword(ann.RoomProperties()));
    Intrude(ann);
    peers.Run(PasswordCheck::SecondsToProve + 1);
    EXPECT_EQ(ann.Nicks().size(), 3u);
}

TEST_F(Joining, WhenTheMasterGoesWithoutAnAnswerTheNextChecksAndNobodyInheritsTheRoomByAGuess) {
    Player& ann = AddHost("Ann", "sesame");
    Player& bob = AddGuest("Bob", "Ann", "sesame");
    Player &cyd = Add("Cyd"), &dee = Add("Dee");
    // Stands for a master who stays in the room but never answers: without its `PasswordCheck` a
    // newcomer is neither accepted nor refused.
    const auto fallSilent = [] { FindFirst<PasswordCheck>()->Destroy(); };

    ann.game.Do(fallSilent);
    cyd.Join("Ann", "sesame");
    ASSERT_TRUE(cyd.Sees(IsInRoom));
    peers.Run(PasswordCheck::SecondsToProve);
    EXPECT_NE(cyd.Ask([] { return Game::Current()->scenes.Active().Name(); }), "Lobby")
        << "nobody lets it in";
    // From here on messages take a while to arrive, also those by which Cyd proves the password to
    // the new master.
    peers.Weather().delay = 0.05f;
    peers.Remove(ann.game);
    peers.Run(PasswordCheck::SecondsToProve + 1);
    ASSERT_THAT(bob.Nicks(), ElementsAre("Bob", "Cyd"));
    EXPECT_TRUE(cyd.ComesTo("Lobby"));

    // The second half turns the case round: Dee has only guessed, and when Bob goes there is
    // nobody left who knows the password. Dee would be the next master of the room, but has to be
    // sent to the menu.
    peers.Remove(cyd.game);
    peers.Run(0.5f);
    bob.game.Do(fallSilent);
    // The room goes by the name of its host, which is Bob since Ann left.
    dee.Join("Bob", "guess");
    ASSERT_TRUE(dee.Sees(IsInRoom));
    peers.Remove(bob.game);
    EXPECT_TRUE(dee.IsTold("no such room"));
    EXPECT_TRUE(dee.ComesTo("MainMenu"));
}

TEST_F(Joining, InTheLobbyTheHostChangesWhoMayComeAndTheNextHostKnowsIt) {
    Player& ann = Add("Ann");
    ann.Host("", "Den");
    ASSERT_TRUE(ann.ComesTo("Lobby"));
    // The settings of the selector as this test uses them: 0 is open to all, 1 asks for a
    // password, and 2 keeps the room off the list.
    const auto choose = [](Player& host, int access) {
        host.game.Do([&] { Cast<Selector>(*FindControl("Together/Access"))->SetIndex(access); });
    };
    choose(ann, 0);
    Player& bob = AddGuest("Bob", "Ann");
    EXPECT_TRUE(bob.Ask([] { return !FindByName("Password"); })) << "it is no guest's business";

    choose(ann, 1);
    // Types without picking a field first, so choosing the password setting has to make its field
    // ready for typing.
    ann.game.Do([] {
        Typing::Current().Type("sesame");
        Typing::Current().Press(PanelKey::Enter);
    });
    peers.Run(0.2f);
    ann.Press("Back to the hangar");
    // Bob came in while the room was open and never typed a password. To tell Cyd from the
    // stranger he must have learned it from Ann when she set it.
    EXPECT_TRUE(bob.Sees([] { return network->Room().IsMaster(); }));
    Player& stranger = Intrude(bob);
    Player& cyd = AddGuest("Cyd", "Bob", "sesame");
    peers.Run(PasswordCheck::SecondsToProve);
    EXPECT_FALSE(stranger.Ask(IsInRoom));
    EXPECT_THAT(cyd.Nicks(), ElementsAre("Bob", "Cyd"));

    // Going from 1 to 2 has to lift the password too: Dee does not find the room on the list, yet
    // enters with nothing but its name.
    choose(bob, 2);
    peers.Run(0.2f);
    Player& dee = Add("Dee");
    dee.Browse();
    peers.Run(1.5f);
    EXPECT_THAT(dee.Ask(Titles), ElementsAre());
    dee.Type("Right/Room name", "Den");
    dee.Press("Join by name");
    EXPECT_TRUE(dee.ComesTo("Lobby")) << "without a password";
}

// Covers both ends of a private name: a second room can't take it, and a guest needs it exactly.
// Starting the level is the critical moment, since public rooms are listed just then.
TEST_F(Joining, APrivateRoomIsFoundByItsNameAloneAlsoWhenItsLevelRuns) {
    Player& ann = Add("Ann");
    ann.Host("", "Den");
    ASSERT_TRUE(ann.ComesTo("Lobby"));
    ann.Press("Modes/Protect");
    ann.Press("Right/Play");
    ASSERT_TRUE(ann.ComesTo("DesertProtect"));

    Player& bob = Add("");
    bob.Host("", "Den");
    ASSERT_TRUE(bob.IsTold("Another room has this name"));
    // The refusal has to end the attempt to create as well.
    EXPECT_FALSE(bob.Ask([] { return CorePhotonLauncher::instance->isCreatingGame; }));
    bob.Press("Message/OK");

    bob.Browse();
    peers.Run(1.5f);
    EXPECT_THAT(bob.Ask(Titles), ElementsAre());
    // One letter off, and the answer is the same as for a room that does not exist, so it gives no
    // hint that a similar one does.
    bob.Type("Right/Room name", "Dem");
    bob.Press("Join by name");
    ASSERT_TRUE(bob.IsTold("no such room"));
    ASSERT_TRUE(bob.ComesTo("MainMenu"));
    bob.Press("Message/OK");

    // Blanks around the name are dropped, so " Den " still finds "Den".
    bob.Type("Right/Room name", " Den ");
    bob.Press("Join by name");
    ASSERT_TRUE(bob.ComesTo("DesertProtect"));
    EXPECT_THAT(ann.Nicks(), ElementsAre("Ann", "Anonymous"));
    // The guest never chose a mode; this one came with the rules of the room.
    EXPECT_EQ(bob.Ask([] { return AppSettings::instance->gameType; }), GameType::Protect);
}

// The menu offers what the list said a while ago, so entering can fail although the room was
// listed. The room is made by a bare client, and its state is changed right before Bob enters.
TEST_F(Joining, ARoomThatHasFilledOrClosedSinceItWasListedLeadsBackToTheMenu) {
    Player& host = AddStranger();
    host.game.Do([] { network->Client().CreateRoom("room"); });
    Player& bob = Add("Bob");
    bob.Browse();
    // With a maximum of 1 the host alone fills the room. With 4 there are places left, but the
    // room is closed, and the player has to read a different reason.
    for (const auto& [maximum, isOpen, words] :
         {std::tuple{1, true, "full"}, {4, false, "no more players"}}) {
        host.game.Do([&] { network->Client().ChangeRoom(maximum, isOpen, true); });
        bob.game.Do([] { CorePhotonLauncher::EnterRoom({.name = "room"}, "old"); });
        ASSERT_TRUE(bob.IsTold(words));
        ASSERT_TRUE(bob.ComesTo("MainMenu"));
        // The password that Bob brought must not outlast the refusal, or it would be carried into
        // whatever room comes next.
        EXPECT_EQ(bob.Ask([] { return *CorePhotonLauncher::sessionPassword; }), "");
        bob.Press("OK");
    }
}

// Follows a player through each way out when nothing answers: giving up, trying again, typing
// another address, and playing alone.
TEST_F(Joining, WithoutAServiceThePlayerIsToldWhatToDoAndCanTypeAnAddressOrPlayAlone) {
    Player& ann = Add("Ann");
    std::vector<std::string> dialled;
    ann.game.Do([&] {
        // Notes every address and connects only to the friend's. The others get a link to a
        // service that is gone as soon as the statement ends. `reach` copies the former function
        // before it is replaced; calling `network->dial` here instead would call this very lambda
        // again.
        network->dial = [&, reach = network->dial](const ServiceAddress& address) {
            dialled.push_back(address.host + " " + std::to_string(address.port));
            return address.host == "friend.example" ? reach(address) : LocalService().Connect();
        };
    });
    ann.Host();
    ASSERT_TRUE(ann.IsTold("runs ./serve"));
    ann.Press("Alone/Cancel");
    ann.Press("Join a game");
    ann.Press("Try again");
    ann.Press("Server/Region");
    ann.Press("Other address");
    ann.Type("Server/Address", "friend.example:5060");
    ann.game.Do([] { Typing::Current().Press(PanelKey::Enter); });
    EXPECT_TRUE(ann.Sees([] { return CorePhotonLauncher::instance->isInLobby; }));
    // One call each for hosting, joining and trying again, and the last for the typed address.
    EXPECT_THAT(dialled,
                ElementsAre("127.0.0.1 5055", "127.0.0.1 5055", "127.0.0.1 5055", "friend.example 5060"));

    ann.Press("Custom game");
    // One step to the left of the access in place is playing alone. The count of calls below stays
    // at four, as that needs no server.
    ann.game.Do([] { FindControl("Head/Access")->Press(PanelKey::Left); });
    ann.Press("Right/Play");
    ASSERT_TRUE(ann.ComesTo("Desert"));
    EXPECT_FALSE(ann.Ask([] { return network->Client().IsOnline(); }));
    EXPECT_EQ(dialled.size(), 4u);
}

// Without a port it is 5055, and blanks around the text do not matter. The refused ones include 0
// and 65536, the nearest numbers outside the range of ports from 1 to 65535.
TEST(Addresses, AreAHostWithOrWithoutAPort) {
    EXPECT_EQ(ServerChoice::ReadAddress(" 10.0.0.7 ").value().port, 5055);
    for (const char* text : {"", ":5055", "host:", "host:0", "host:65536", "host:1:2", "two words", "a/b"})
        EXPECT_FALSE(ServerChoice::ReadAddress(text)) << text;
}

// Runs once with internet and once without, as the alert words the two differently. The view from
// above and the hand menu are opened first, so that the alert has something to clear away.
TEST_F(Joining, ALostSessionPutsAnAlertBeforeTheEyesThatLeadsToTheMenu) {
    for (const bool hasInternet : {true, false}) {
        Player& ann = AddHost("Ann");
        ann.game.Do([&] {
            *isInternetReachable = [=] { return hasInternet; };
            ZelvorPlayerController::instance->SetEditorClimber(true);
            ZelvorPlayerController::instance->OpenContextualUI(false, true);
        });
        peers.Run(0.2f);
        peers.Cut(ann.game);
        ASSERT_TRUE(ann.Sees([] { return bool(FindFirst<DisconnectAlertUIController>()); }));
        // Turns the player by 90 degrees, so that ahead is along x. The alert then has to stand at
        // 1.2 metres on that axis and look back along it, which a panel placed only once would not
        // do.
        ann.game.Do(
            [] { ZelvorPlayerController::instance->transform.SetRotation(Quaternion::Euler(0, 90, 0)); });
        peers.Run(0.1f);
        ann.game.Do([&] {
            const Ref<DisconnectAlertUIController> alert = FindFirst<DisconnectAlertUIController>();
            const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
            EXPECT_LT((alert->transform.Position() - eyes - Vector3{1.2f, 0, 0}).Length(), 0.01f);
            EXPECT_LT(alert->transform.Forward().x, -0.99f);
            EXPECT_FALSE(IsViewerAbove());
            EXPECT_FALSE(ContextualUIController::instance->canvas->IsActive());
            EXPECT_THAT(alert->alertTxt->Get(), testing::HasSubstr(hasInternet ? "server" : "internet"));
        });
        ann.Press("Panel/Main menu");
        ASSERT_TRUE(ann.ComesTo("MainMenu"));
        // The next round adds another Ann, so this one has to go first.
        peers.Remove(ann.game);
    }
}

// The connection is cut before Bob enters, so the failure meets him while the loading screen is
// up. He must not be left waiting there.
TEST_F(Joining, AConnectionLostBehindTheLoadingScreenLeadsToTheMenu) {
    Player& bob = Add("Bob");
    bob.Browse();
    peers.Cut(bob.game);
    bob.game.Do([] { CorePhotonLauncher::EnterRoom({.name = "room"}); });
    EXPECT_TRUE(bob.IsTold("No server answers"));
    EXPECT_TRUE(bob.ComesTo("MainMenu"));
}

/// To a service that speaks another version of the protocol.
struct RefusedLink : Link {
    void Send(Delivery, std::string_view) override {}
    bool Receive(std::string&) override { return false; }
    // Ended from the start, so the game learns the reason without a single message having come.
    std::optional<Ending> Ended() const override { return Ending::OtherVersion; }
    bool HangUp() override { return true; }
};

// A refusal for the version must not read like a server that is down, since trying again would not
// help. Both the list of rooms and hosting have to say so.
TEST_F(Joining, AServerOfAnotherVersionIsNamedAsSuch) {
    Player& bob = Add("Bob");
    bob.game.Do(
        [] { network->dial = [](const ServiceAddress&) { return std::make_unique<RefusedLink>(); }; });
    const std::string words = "The server has another version of the game";
    bob.Press("Join a game");
    EXPECT_TRUE(bob.Sees([&] {
        const Ref<SceneObject> notice = FindByPath("/Menu/Join/Centre/List/Other version");
        return notice->IsActive() && notice->FindChild("Title")->Get<Text>()->Get() == words &&
               !FindByPath("/Menu/Join/Centre/List/No server")->IsActive();
    }));
    // Every language has to fit into the panel while the notice is showing. The count runs down to
    // 0 so that the game ends up in the language of the words expected below.
    for (int language = 10; language >= 0; --language)
        bob.game.Do([&] {
            LocalizationManager::instance->SetLanguage(language);
            EXPECT_THAT(Misfits(*FindByPath("/Menu/Join")), testing::IsEmpty()) << language;
        });
    bob.Host();
    EXPECT_TRUE(bob.IsTold(words));
    bob.Press("Alone/Cancel");
    // That was another server.
    bob.game.Do([] { MultiplayerMenu::instance->SelectRegion(ServerChoice::SelfHosted); });
    bob.Host();
    EXPECT_TRUE(bob.IsTold("No server answers"));
}

TEST_F(Joining, OnlyGamesOfTheSameVersionMeet) {
    AddHost("Ann");
    Player &bob = Add("Bob"), &cid = Add("Cid");
    // Changed before Cid browses, so that he connects as a game of the other version.
    cid.game.Do([] { AppSettings::instance->CurrentVersion = "0.9"; });
    for (Player* player : {&bob, &cid})
        player->Browse();
    peers.Run(2);
    EXPECT_THAT(bob.Ask(&Titles), testing::Contains("Ann"));
    EXPECT_THAT(cid.Ask(&Titles), testing::Not(testing::Contains("Ann")));
    // Cid is not just shown an empty list: he reads that there are rooms which he can't join.
    const auto readsOfOthers = [] { return RoomBrowser::instance->otherRooms->IsActive(); };
    EXPECT_FALSE(bob.Ask(readsOfOthers));
    EXPECT_TRUE(cid.Ask(readsOfOthers));
}

// Both ask for the same thing, any room. Ann finds none and creates one, and Bob has to end up in
// it.
TEST_F(Joining, WhoWantsAnyRoomCreatesOneWhenThereIsNone) {
    Player &ann = Add("Ann"), &bob = Add("Bob");
    for (Player* player : {&ann, &bob}) {
        player->game.Do([] {
            AppSettings::instance->GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
            AppSettings::instance->totalExpPoints = 77;
            CorePhotonLauncher::instance->JoinRandom = true;
            CorePhotonLauncher::instance->Connect();
        });
        // Lets Ann's room come into being before Bob asks. If both asked at once, each could find
        // nothing and create a room of their own.
        peers.Run(0.5f);
    }
    EXPECT_THAT(ann.Nicks(), ElementsAre("Ann", "Bob"));
    // Read in Ann's game under player number 2, which is Bob, so his points have travelled with
    // him.
    EXPECT_EQ(ann.Ask([] { return network->Room().Players().at(2).properties.at("ExpPoints"); }), Value(77));
}

// Follows the signs and the parts of an object through a room with two players, then through
// leaving it and creating another.
TEST_F(Joining, PanelsAndPartsOfObjectsFollowTheRoomAndTheOwner) {
    using enum MultiplayerMeshVisibility::NetVisibility;
    Player& ann = AddHost("Ann");
    Player& bob = AddGuest("Bob", "Ann");
    const auto sign = [] { return FindFirst<UI_MenuManager>()->txtConnectedToRoomMessage->Get(); };
    EXPECT_THAT(ann.Ask(sign), testing::HasSubstr("Your room</Color>  <icon=player>2"));
    EXPECT_THAT(bob.Ask(sign), testing::HasSubstr("Ann  <icon=player>2"));
    for (Player* player : {&ann, &bob}) {
        player->game.Do([] {
            for (const auto mode : {OnlyMe, OnlyThem, Both}) {
                const Ref<MultiplayerMeshVisibility> part =
                    FindByPath("/Hub")->Add<MultiplayerMeshVisibility>();
                // Each part governs an object named after its mode, so looking for the name tells
                // whether it is shown. The hub is the host's: `OnlyMe` remains with Ann,
                // `OnlyThem` with Bob, and `Both` with either.
                part->VisibilityMode = mode;
                part->MeshToHide = CreateEmpty(std::string(NameOf(mode)));
            }
        });
        peers.Run(0.05f);
        player->game.Do([&] {
            EXPECT_EQ(bool(FindByName("OnlyMe")), player == &ann);
            EXPECT_EQ(bool(FindByName("OnlyThem")), player == &bob);
            EXPECT_TRUE(FindByName("Both"));
        });
    }

    ann.game.Do([] { CorePhotonLauncher::instance->Disconnect(); });
    EXPECT_TRUE(ann.Sees([] { return FindByName("In no room") && !FindByName("In a room"); }));
    ann.game.Do([] {
        // Together with `CreatePrivate` this names the room to create, not one to join. Both have
        // to be set before the console calls `Connect`.
        CorePhotonLauncher::instance->JoinRoomName = "Den";
        CorePhotonLauncher::instance->CreatePrivate = true;
        Create(*Template("Host console"))->Get<MasterClientController>()->Connect();
    });
    // The timer among the properties shows that the room was created with its rules.
    EXPECT_TRUE(ann.Sees([] { return network->Room().Options().properties.contains("Timer"); }));
    EXPECT_EQ(ann.Ask(sign), "<Color=Green>Connected to:</Color> Den  <icon=player>1");
}

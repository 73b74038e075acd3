/*
 * Plays whole games of simulated players against the session list. Strangers open rooms with
 * chosen properties, battles are put straight into the galaxy controller or come from a local web
 * service, and Ann browses, presses buttons and reads what the rows say. Code that touches a
 * game's instances runs inside `Do` or `Ask` of that game. A change shows in the list only after
 * frames have run, so tests let the peers run between a change and a look. Where an HTTP answer is
 * awaited, they sleep in real time and step the game by hand.
 */
#include "game/multiplayer/sessions/RoomBrowser.h"

#include <atomic>

#include "engine/data/DataFolder.h"
#include "engine/data/Image.h"
#include "engine/data/TemporaryFolder.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/multiplayer/sessions/TestPlayers.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/service/WebApi.h"
#include "game/world/map/MapFolder.h"
#include "server/web/WebService.h"
#include "server/web/galaxy/TestFighters.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Ann looks at rooms that strangers have opened.
class Browsing : public testing::Test, public TestPlayers {
protected:
    // The base and the members are initialised before this body runs, so Ann has been added by the
    // time she browses.
    Browsing() { ann.Browse(); }

    // `insert` keeps entries that are already there, so what a test passes wins over the defaults:
    // "Late" stays on ZephyrCore, and only rooms without "l" get Desert. The room's own name is
    // always `creator`, even if "PlayerName" says something else. The host is returned so that a
    // test can remove its game later.
    Player& Open(const std::string& creator, ValueTable properties = {}, int maximum = 4) {
        properties.insert({{"PlayerName", creator}, {"l", "Desert"}});
        Player& host = AddStranger();
        host.game.Do([&] {
            network->Client().CreateRoom(
                creator, {.maximum = maximum, .properties = properties, .listed = ListedKeys()});
        });
        return host;
    }
    // Gives rooms that were just opened or removed 1.2 seconds to reach the lists of those who
    // browse.
    void AwaitList() { peers.Run(1.2f); }
    // Puts the battle in without asking a service. A negative `secondsLeft` makes one that is
    // already over. `Refresh` takes effect in the next frame only, so the caller has to run the
    // peers before it looks at the rows.
    void AddBattle(const std::string& name, const std::string& scene, double secondsLeft) {
        ann.game.Do([&] {
            GalaxyBattlesController::instance->galaxyBattles.ActiveBattles.push_back(
                {.sceneName = scene,
                 .difficulty = "Insane",
                 .name = name,
                 .official = true,
                 .mapTitle = scene,
                 .gameMode = "Conquer",
                 .ends = (Date::Now() + TimeSpan::FromSeconds(secondsLeft)).Text()});
            RoomBrowser::instance->Refresh();
        });
    }
    /// All that can be read on a row.
    std::string TextOf(const std::string& title) {
        // Joins each text below the row, in the order found, with "|" behind each. The result is
        // empty if no row has the title, and rows that share a title run together.
        return ann.Ask([&] {
            std::string words;
            for (const auto& row : Rows())
                if (row->Title->Get() == title)
                    for (const Ref<Text>& text : row->object.GetAllBelow<Text>())
                        words += text->Get() + "|";
            return words;
        });
    }

    Player& ann = Add("Ann");
};

}  // namespace

// Nine rooms are opened and eight of them are listed. With the one battle that nobody plays this
// makes nine entries, so at four a page there are three pages.
TEST_F(Browsing, PagesRunOverOneListOfBattlesAndRoomsAndStayWhenItChanges) {
    AddBattle("Unplayed", "SnowHill", 3600);
    AddBattle("Played", "SnowCaves", 3600);
    AddBattle("Over", "ZephyrCore", -10);
    for (const char* creator : {"A", "B", "C", "D"})
        Open(creator);
    Player& last = Open("E");
    // Has the scene and the difficulty of the battle "Played", so the two become one entry, titled
    // by the room and placed on top.
    Open("Fighter", {{"l", "SnowCaves"}, {"Difficulty", "Insane"}});
    // Matches the battle that is already over, and is expected on none of the pages.
    Open("Late", {{"l", "ZephyrCore"}, {"Difficulty", "Insane"}});
    Open("Locked lobby", {{"l", "Lobby"}, {"Password", "*"}, {"GameState", "WaitingToStart"}});
    Open("Busy", {{"GameState", "GameInProgress"}});
    AwaitList();

    // Who waits for players comes before who plays, and the newest first.
    EXPECT_THAT(ann.Ask(Titles), ElementsAre("Fighter", "Locked lobby", "E", "D"));
    // On the first page this must do nothing. If it counted down to -1, the next press would lead
    // to the first page again and not to the second.
    ann.Press("Previous page");
    ann.Press("Next page");
    EXPECT_THAT(ann.Ask(Titles), ElementsAre("C", "B", "A", "Busy"));
    // Rows are used again from page to page, so words of an earlier entry could stay behind.
    // "(1/4)" is the host alone in a room for four; the room gives neither mode nor difficulty,
    // which is why "Unknown" and "Normal" are expected.
    EXPECT_EQ(TextOf("B"), "B|(1/4)|Outpost (Titan)|Waiting to start|Unknown|Normal|")
        << "nothing is left of the battle";
    // The first press leads to the third page, and the second must not go beyond it.
    ann.Press("Next page");
    ann.Press("Next page");
    EXPECT_THAT(ann.Ask(Titles), ElementsAre("Unplayed"));
    EXPECT_EQ(ann.Ask([] { return RoomBrowser::instance->pageNumber->Get(); }), "3/3");
    // Without "E" eight entries are left, which fill two pages. The browser stood on the third and
    // has to fall back to the last one that exists.
    peers.Remove(last.game);
    AwaitList();
    EXPECT_EQ(ann.Ask([] { return RoomBrowser::instance->pageNumber->Get(); }), "2/2");

    // Without pages all eight entries stand at once: seven rooms and the battle "Unplayed". The
    // launcher's flags choose the container, and the third turn goes back to the first choice, so
    // rows have to move both ways without being counted twice.
    ann.game.Do([] {
        RoomBrowser& browser = *RoomBrowser::instance;
        browser.usePaginationSystem = false;
        browser.PVPRoomsContainer = FindByPath("/Menu/Join/Right");
        for (const bool isCoop : {false, true, false}) {
            CorePhotonLauncher::instance->isCoop = isCoop;
            CorePhotonLauncher::instance->isPVP = !isCoop;
            browser.ShowGames();
            EXPECT_EQ(Rows().size(), 8u) << "no row stays behind in the other container";
        }
        // Once the connection is gone the rows have to go too, as the empty list below checks.
        CorePhotonLauncher::instance->Disconnect();
    });
    peers.Run(0.1f);
    EXPECT_THAT(ann.Ask(Titles), ElementsAre());
}

TEST_F(Browsing, RowsTellWhatARoomPlaysAndNonsenseGivesDefaults) {
    // Gives the number 12 a planet, since the room "Flags" names its planet only by that number,
    // written as a text.
    ann.game.Do(
        [] { GalaxyGameController::instance->config.planets.push_back({.name = "Titan", .planetId = 12}); });
    Open("Flags",
         {{"t", "CaptureTheFlag"}, {"GameState", "GameInProgress"}, {"l", "DesertProtect"}, {"pid", "12"}});
    // `CoopMods` comes as a number here, and the mode is still expected with "(Squad)" behind it.
    // On this level the row shows the title "Pit" from the properties, with "Custom map" in front.
    Open("Squad", {{"t", "Defense"},
                   {"CoopMods", 1},
                   {"Difficulty", "Hard"},
                   {"l", "WorldBuilder"},
                   {"MapTitle", "Pit"}});
    // Nearly all values have a type or a form that the row cannot use. The name 7 gives
    // "Anonymous", the list as a mode gives "Unknown", and the line break is dropped from the
    // title, which leaves "twolines".
    Open("odd", {{"PlayerName", 7},
                 {"l", 1.5f},
                 {"t", ValueList{1}},
                 {"Password", true},
                 {"pid", "x"},
                 {"MapTitle", "two\nlines"}});
    AwaitList();
    EXPECT_EQ(TextOf("Flags"), "Flags|(1/4)|River Canyon (Titan)|In progress|Destroy the gate|PvP|");
    EXPECT_EQ(TextOf("Squad"), "Custom map|Squad|(1/4)|Pit|Waiting to start|Defence (Squad)|Hard|");
    EXPECT_EQ(TextOf("Anonymous"), "Anonymous|(1/4)|twolines|Waiting to start|Unknown|Normal|");
}

TEST_F(Browsing, FullAndEndedRoomsSaySoAndAPasswordGoesToTheRoomItWasAskedFor) {
    // It has a password as well, so this also checks that the player hears of the end and is not
    // asked for the password first.
    Player& ended = Open("Ended", {{"GameState", "GameEnded"}, {"Password", "*"}});
    // With a maximum of one, the host alone fills the room.
    Open("Full", {}, 1);
    Open("Locked", {{"Password", "*"}});
    for (const auto& [creator, words] : {std::pair{"Ended", "has ended"}, {"Full", "is full"}}) {
        ann.Choose(creator);
        EXPECT_THAT(ann.Dialogs(), HasSubstr(words));
        ann.Press("OK");
    }
    // While the question is open, a newer room with a password appears and an older room goes. The
    // answer has to reach the room that was chosen, whatever now stands at its place in the list.
    ann.Choose("Locked");
    Open("Other", {{"Password", "*"}});
    peers.Remove(ended.game);
    AwaitList();
    // Pressed before anything is typed. The question has to stay open, since the next line types
    // into it.
    ann.Press("Ask password/Join");
    ann.Type("Ask password/Password", "sesame");
    ann.game.Do([] { Typing::Current().Press(PanelKey::Enter); });
    EXPECT_TRUE(ann.Sees([] { return network->Room().Name() == "Locked"; }));
}

TEST_F(Browsing, WhoWasCutOffGetsBackIntoTheRoomThatStillCountsThem) {
    // A room for two is full with its host and Ann, so her place decides whether she gets back in.
    Open("Den", {}, 2);
    ann.Choose("Den");
    ASSERT_TRUE(ann.Sees([] { return network->Room().Name() == "Den"; }));
    // Taken while her first game still runs, because the new one begins without her saved values.
    const std::string pass = ann.Ask([] { return ServerChoice::Pass(); });
    ASSERT_TRUE(ann.Ask([] { return ServerChoice::WasLastIn("Den"); }));
    peers.Cut(ann.game);

    // The game is started anew, with what it has saved.
    Player& again = Add("Ann");
    again.game.Do([&] {
        const ServiceAddress address = ServerChoice::Address().value();
        // The key has to be spelled as `ServerChoice::Pass` spells it, "Pass host:port". Otherwise
        // the new game would make a pass of its own, and the room would not know her.
        Saved::Write("Pass " + address.host + ":" + std::to_string(address.port), pass);
        ServerChoice::NoteRoom("Den");
    });
    again.Browse();
    peers.Run(3.5f);
    // Makes sure that the list still says 2 of 2. If her place had been given up by now, getting
    // in would prove nothing.
    ASSERT_EQ(again.Ask([] { return network->Client().Rooms().front().players; }), 2);
    again.Choose("Den");
    EXPECT_TRUE(again.Sees([] { return network->Room().Name() == "Den"; }));
}

// Two maps lie in the data folder. "Free" asks for the picture in the folder of "Strict" and
// allows all weapons; "Strict" has its own picture and allows two weapons, so it asks about the
// loadout before the player enters.
TEST_F(Browsing, ARowActsOnlyOnItsOwnMapAndOnlyOnce) {
    ann.game.Do([] {
        DataFolder& files = Game::Current()->files;
        files.Write("free/free.txt", R"({"terrain": {"thumbnailFileName": "../strict/small.png"}})");
        files.Write("strict/strict.txt",
                    R"({"allowedWeapons": ["AK2", "AK5"], "terrain": {"thumbnailFileName": "small.png"}})");
        // Four pixels wide, which is how `hasSmallPicture` tells it from other pictures.
        files.Write("strict/small.png", Image(4, 2).ToPng());
    });
    Open("Free", {{"l", "WorldBuilder"}, {"MapUID", "free"}});
    Open("Missing", {{"l", "WorldBuilder"}, {"MapUID", "../data/free"}});
    Open("Strict", {{"l", "WorldBuilder"}, {"MapUID", "strict"}});
    AwaitList();
    const auto hasSmallPicture = [](const std::string& title) {
        return std::ranges::any_of(Rows(), [&](const auto& row) {
            return row->Title->Get() == title && row->mapImage->GetImage()->Width() == 4;
        });
    };
    EXPECT_TRUE(ann.Sees([&] { return hasSmallPicture("Strict"); }));
    // Looked at after the picture of "Strict" has come, so that a missing picture on "Free" is not
    // merely one that is still on its way. A path that leads out of the map's own folder must not
    // give the row a picture.
    EXPECT_FALSE(ann.Ask([&] { return hasSmallPicture("Free"); }));

    ann.Choose("Missing");
    EXPECT_THAT(ann.Dialogs(), HasSubstr("could not be fetched"));
    ann.Press("OK");
    // Both presses fall into the same step, with no frame between them. Only the question of
    // "Strict", the row pressed last, is expected.
    ann.game.Do([] {
        Press("Free");
        Press("Strict");
    });
    ASSERT_TRUE(ann.IsTold("AK2, AK5"));
    ann.Press("Loadout/Cancel");
    // The map of the row pressed first arrives after all was cancelled. No row may act on it: no
    // dialog opens, and Ann enters no room.
    ann.game.Do([] { CommunityMapsUIController::instance->LoadMapData("free"); });
    peers.Run(0.5f);
    EXPECT_EQ(ann.Dialogs(), "");
    EXPECT_FALSE(ann.Ask([] { return network->Client().IsInRoom(); }));

    // A cancelled row has to work again when it is chosen anew.
    ann.Choose("Strict");
    ann.Press("Loadout/Play");
    EXPECT_TRUE(ann.Sees([] { return network->Room().Name() == "Strict"; }));
}

TEST_F(Browsing, ABattleCountsDownAndItsRowCreatesItsRoomOrGoesWhenItIsOver) {
    AddBattle("Ending", "SnowHill", 3600);
    // That is 185400 seconds, or 51.5 hours. The row has to show the hours beyond the two full
    // days, so "03:" and not "51:". The spare half hour keeps the hour from changing while the
    // test runs.
    AddBattle("Lasting", "Desert", 2 * 86400 + 3 * 3600 + 1800);
    peers.Run(0.1f);
    EXPECT_THAT(TextOf("Lasting"), testing::AllOf(HasSubstr("|03:"), HasSubstr("Outpost (Unknown)")));
    // Changes the end on the row, not in the list of battles, so it is the row's own countdown
    // that runs out. The run that follows is a little longer than a second.
    ann.game.Do([] { Rows().front()->endTime = Date::Now(); });
    peers.Run(1.1f);
    EXPECT_THAT(ann.Ask(Titles), ElementsAre("Lasting"));

    // Nobody plays this battle yet, so choosing it creates the room, which has to carry the mode
    // and the difficulty of the battle.
    ann.Choose("Lasting");
    ASSERT_TRUE(ann.ComesTo("Desert"));
    EXPECT_EQ(ann.RoomProperties().at("GameType"), Value("Conquer"));
    EXPECT_EQ(ann.RoomProperties().at("Difficulty"), Value("Insane"));
}

TEST_F(Browsing, AnAttackThatTheServiceTellsOfIsPlayedInTheModeOfItsLevel) {
    const TemporaryFolder folder;
    // The service reads its time from here, so the test can move it on by days. It is atomic
    // because the service may read it on another thread.
    std::atomic<double> now = War::SystemTime();
    // Port 0 lets the system pick a free one; `service.Port()` tells which.
    WebServiceSettings settings{{.port = 0}, folder.Path() + "/web.sqlite", CONTENT_FOLDER};
    settings.galaxyClock = [&] { return now.load(); };
    const WebService service{settings};
    const TestFighters fighters{service.Port()};
    // Each turn sends a win and moves the clock half a day on, until the service no longer answers
    // with an empty list of battles.
    for (; fighters.Ask(0, BattlesEndpoint::Path) == "[]"; now = now + Quota::Day / 2)
        fighters.Ask(0, fighters.NextWin(0));

    ann.game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port()));
        // Looked at elsewhere before.
        ChooseMode(GameType::DeathMatch);
        GalaxyBattlesController::instance->Refresh();
    });
    const auto hasCome = [] {
        return !GalaxyBattlesController::instance->galaxyBattles.ActiveBattles.empty();
    };
    // The answer comes over a real connection, so real time has to pass: up to 5000 waits of 2 ms,
    // at least 10 seconds before it gives up. `Step(0)` runs the game without moving its time on.
    for (int tries = 0; tries < 5000 && !ann.Ask(hasCome); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        ann.game.Step(0);
    }
    ann.game.Do([] { RoomBrowser::instance->Refresh(); });
    peers.Run(0.1f);
    EXPECT_THAT(TextOf("Aliens attack"),
                testing::AllOf(HasSubstr("|River Canyon (Titan)|"), HasSubstr("|Protect|")));
    ann.Choose("Aliens attack");
    ASSERT_TRUE(ann.ComesTo("DesertProtect"));
    EXPECT_EQ(ann.RoomProperties().at("GameType"), Value("Protect"));
}

TEST_F(Browsing, AnAttackOnAMapHasItsName) {
    const std::string map = "GAL00005-0000-4000-8000-000000000002";
    ann.game.Do([&] {
        // Replaces the whole list. The battle has no `mapTitle`, so the name on the row has to be
        // found by `mapId`. The "|" in the check makes the name begin a text of its own.
        GalaxyBattlesController::instance->galaxyBattles.ActiveBattles = {
            {.mapId = map,
             .sceneName = "WorldBuilder",
             .difficulty = "Hard",
             .name = "Raid",
             .gameMode = "Domination",
             .ends = (Date::Now() + TimeSpan::FromSeconds(3600)).Text()}};
        RoomBrowser::instance->Refresh();
    });
    peers.Run(0.1f);
    EXPECT_THAT(TextOf("Raid"), HasSubstr("|" + ann.Ask([&] { return FindMap(map)->title; })));
}

TEST_F(Browsing, ARowHasTheAliensColourOnlyWhileItIsABattle) {
    // Searches the drawn corners of the canvas that holds the rows. The panels are updated first,
    // because the mesh would otherwise still show the state before the last change.
    const auto hasColour = [] {
        Panels::Current().Update();
        const Colour wanted = Panels::Current().theme.ColourOf("alien-deep");
        return std::ranges::any_of(Rows().front()->object.GetAbove<Canvas>()->Mesh().corners,
                                   [&](const PanelMesh::Corner& corner) { return corner.colour == wanted; });
    };
    Open("Plain");
    AwaitList();
    EXPECT_FALSE(ann.Ask(hasColour));
    AddBattle("Raid", "Desert", 3600);
    peers.Run(0.1f);
    EXPECT_TRUE(ann.Ask(hasColour));
    // "Raid" stands last because nobody plays it. Resetting its row has to take the colour away at
    // once, before the browser lists anew.
    ann.game.Do([] { Rows().back()->ResetButton(); });
    EXPECT_FALSE(ann.Ask(hasColour));
}

TEST_F(Browsing, ThePublicLobbyIsOpenedByTheFirstAndEnteredByTheNext) {
    // A lobby with a password must not be taken for the public one, so Ann has to open her own
    // although this one is there.
    Open("Locked", {{"l", "Lobby"}, {"Password", "*"}});
    AwaitList();
    // As it was in the last game of her own.
    ann.game.Do([] { AppSettings::instance->difficulty = AppSettings::Difficulty::Insane; });
    ann.Press("Public lobby/Enter");
    ASSERT_TRUE(ann.ComesTo("Lobby"));
    // The public lobby is opened with the normal difficulty, not with the one left in her
    // settings.
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->difficulty; }), AppSettings::Difficulty::Normal);
    Player& bob = Add("Bob");
    bob.Browse();
    AwaitList();
    // Ann's lobby is the newer one and so comes first. Bob has to enter it and not open a second.
    EXPECT_THAT(bob.Ask(Titles), ElementsAre("Ann", "Locked"));
    bob.Press("Public lobby/Enter");
    ASSERT_TRUE(bob.ComesTo("Lobby"));
    EXPECT_THAT(bob.Nicks(), ElementsAre("Ann", "Bob"));
}

TEST_F(Browsing, TheRowOfAMatchRequestAcceptsItOnlyWhenTheServiceDoes) {
    struct MatchMaking : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question& question) override {
            // The id holds "&" and "=". If it were put into the query unescaped, the service would
            // read the id "7" and not accept it.
            const bool isKnown =
                question["a"] == "AcceptRequest" && question["id"] == "7&u=x" && question["u"] == "Ann";
            return {isKnown ? Answer::Good : Answer::Unknown};
        }
    } service;
    const HttpServer server({.port = 0}, {{"/Games/Api/matchmaking.php", &service}});
    ann.game.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port())); });
    Open("Plain");
    AwaitList();
    const auto match = [] {
        return MatchMakerController::instance->info.value_or(wsRequestNewMatch()).MatchId;
    };
    // The refused request comes first, while no match is set, so the empty id shows that a refusal
    // leaves none behind.
    for (const char* id : {"gone", "7&u=x"}) {
        ann.game.Do([&] {
            // The second turn uses the same row, so what the first request left on it has to go
            // first.
            Rows().front()->ResetButton();
            Rows().front()->SetRequestsInfo("Rook", "Pit", id);
            Press("Rook");
        });
        // Waits in real time for the answer, up to 10'000 times 2 ms, and leaves as soon as the
        // row no longer waits.
        for (int tries = 0; tries < 10'000 && ann.Ask([] { return Rows().front()->IsWaiting(); }); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            ann.game.Step(0);
        }
        // `id` is a pointer to characters, so one side has to be a string; otherwise addresses
        // would be compared.
        const bool isGone = id == std::string("gone");
        EXPECT_EQ(ann.Ask(match), isGone ? "" : id);
        ann.game.Do([&] {
            const Ref<Dialog> message = MainMenuController::instance->genericPanel;
            EXPECT_EQ(message->IsOpen(), isGone);
            // Closes the message of the refusal, so that the second turn can tell that none was
            // opened.
            message->Close();
        });
    }
    EXPECT_EQ(ann.Ask([] { return MatchMakerController::instance->info.value().Player1; }), "Rook");
}

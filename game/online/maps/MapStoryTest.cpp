/*
 * Plays the sharing of maps from end to end, with several players who each run a game of their own
 * against one test service. Plays takes a player through written steps, Sees waits for a
 * condition, Ask fetches a value out of a player's game, and Do runs code there. Most tests
 * publish the map "kite" first, then let players find, host, join, edit or delete it and compare
 * what each of them has. The version number tells the copies apart: the one on the service, the
 * one on a device and the one that is played. The steps within a test build on each other, since
 * the games keep their state from one call to the next.
 */
#include <atomic>
#include <thread>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Typing.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/match/TestMatch.h"
#include "game/match/results/MatchRewards.h"
#include "game/menu/multiplayer/RulesPicker.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapDetails.h"
#include "game/online/maps/MapParcel.h"
#include "game/online/maps/MapUploads.h"
#include "game/online/maps/TestMaps.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Story.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/OwnMaps.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

/// Ann makes maps; the others find them. Each has an installation of its own.
class MapStory : public testing::Test {
protected:
    // Each new game is pointed at the same test service before it takes a step, so what one player
    // publishes can be found by the others.
    Story::Player& Add(const std::string& name, Story::Gear gear = Story::Gear::Mouse) {
        Story::Player& player = story.Add(name, gear);
        web.UseIn(player.game);
        return player;
    }
    // Saves the record of the sample under a new id and title. The assertion only leaves this
    // function, so a caller that must stop as well wraps the call in ASSERT_NO_FATAL_FAILURE.
    void Publish(int version) {
        MapRecords::World map = ann.Ask([] { return ReadMap(TestMaps::Sample); });
        map.UID = "kite";
        map.title = "Kite Valley";
        map.createdBy = "Ann";
        map.status = 1;
        map.version = version;
        ASSERT_EQ(web.Save(ann.game, map), "OK");
    }

    /// That map as somebody has it who has gone on with it, on the land of the sample.
    static MapRecords::World Draft(const std::string& uid, int version, int status) {
        MapRecords::World map = ReadMap(TestMaps::Sample);
        // The id also gives the record its file name in FilesOf, so it has to be set before the
        // files are made.
        map.UID = uid;
        map.title = uid == "kite" ? "Kite Valley" : "Heron Lake";
        map.version = version;
        map.status = status;
        return map;
    }
    // Makes what the folder of such a map holds: the record under its id, and the four pictures of
    // the land under the names that the record gives. The pictures are read from the sample, so
    // the map has to stand on the sample's land, as those of Draft do.
    static std::map<std::string, std::string> FilesOf(const MapRecords::World& map) {
        ReadMap(TestMaps::Sample);
        std::map<std::string, std::string> files{{map.UID + ".txt", MapRecords::World::ToJSON(map)}};
        for (const std::string& name : {map.terrain.heightMapFileNameL, map.terrain.heightMapFileNameR,
                                        map.terrain.splatMapFileNameL, map.terrain.splatMapFileNameR})
            files[name] = *ReadMapFile(TestMaps::Sample, name, MapLimits::PictureBytes);
        return files;
    }
    static int PlayedVersion() { return WorldBuilder::instance->currentWorld.version; }

    // In scenes without a WorldBuilder there is no instance, so that is looked at first. This
    // makes it usable at any point of a journey between scenes.
    static bool IsThere() { return WorldBuilder::instance && WorldBuilder::instance->worldLoaded; }
    // Puts the whole record and each height of the left terrain into one text. Two players have
    // built the same land when their texts are equal; the heights count to six decimals, as
    // to_string writes them. The record includes the version, so another version of the same land
    // differs too.
    static std::string Land() {
        std::string text = MapRecords::World::ToJSON(WorldBuilder::instance->currentWorld);
        for (const Vector3 point : WorldBuilder::instance->terrainL->GetVertices())
            text += " " + std::to_string(point.y);
        return text;
    }

    /// To the map, in the hangar.
    const std::string find =
        "press \"Custom game\" \n press \"Players' maps\" \n press Newest \n"
        "until shown \"Kite Valley\" \n press \"Tiles/Kite Valley\"\n";
    // Goes on where `find` ends. Access is moved one step so that others can join, and the press
    // on "Lobby first" makes Play lead straight into the match; tests that leave it out arrive in
    // the lobby.
    const std::string host =
        "press Map/Access right \n press \"Lobby first\" \n press Map/Play \n until scene is WorldBuilder \n"
        "until health > 0";
    TestMaps web;
    Story story;
    // Has to stay below the service and the story, because members are initialised in the order of
    // their declaration and Add uses both.
    Story::Player& ann = Add("Ann");
};

// Bob wins the map on a headset and rates it, then Ann finds his stars on her own page. After that
// she tries to delete the map, first without a service that answers, then with it.
TEST_F(MapStory, AMapIsFoundWonAndRatedByAnotherPlayerAndItsAuthorSeesThat) {
    ASSERT_NO_FATAL_FAILURE(Publish(1));
    Story::Player& bob = Add("Bob", Story::Gear::Headset);
    ASSERT_TRUE(
        bob.Plays("patience 300 \n" + find +
                  "press Together/Difficulty/Choice left \n press Map/Play \n until scene is WorldBuilder \n"
                  "until health > 0 \n press Start \n"
                  "until state is GameInProgress"));
    EXPECT_EQ(bob.Ask([] { return AppSettings::instance->difficulty; }), AppSettings::Difficulty::Easy);
    // The enemies are slain anew at each look, not once, so those that appear later fall too,
    // until the match has ended.
    ASSERT_TRUE(bob.Sees([] { return SlayAllEnemies(), !GameControllerBase::IsRunning(); }, 300));
    // Other dialogs may lie in front of the one that is waited for. Each look closes one of them,
    // until the question about the map can be read.
    ASSERT_TRUE(bob.Sees([] {
        if (!Senses::Reads("Rate this map") && FindFirst<Dialog>())
            Typing::Current().Press(PanelKey::Escape);
        return Senses::Reads("Rate this map");
    }));
    // The second press on the stars replaces the first. That is why Ann later reads "4 (1)": four
    // stars from one rating.
    ASSERT_TRUE(bob.Plays("press Favourite \n press Stars/5 \n press Stars/4 \n press Send \n wait 1"));
    EXPECT_EQ(bob.Ask([] { return AppSettings::instance->favouriteMaps; }), std::vector<std::string>{"kite"});
    EXPECT_TRUE(ann.Plays("patience 300 \n press \"Custom game\" \n press \"Players' maps\" \n wait 0.2"));
    // The place of the sign in its row, measured before and after a press on a tab. If it moved,
    // the same spot would belong to another button.
    const auto placeOfSign = [] {
        return FindByPath("/Menu/Players' maps/Centre/Signs/Favourites")->transform.LocalPosition().x;
    };
    const float place = ann.Ask(placeOfSign);
    EXPECT_TRUE(ann.Plays("press \"My maps\" \n until shown \"Kite Valley\" \n until shown \"4 (1)\""));
    EXPECT_EQ(ann.Ask(placeOfSign), place) << "a second press would meet another one";
    // Those of an author may be anybody's.
    const auto canDelete = [] {
        // The button for deleting is there for the map in the list of her own, but not when she
        // comes to the same map through its author.
        return FindByPath("/Menu/Players' maps")->Get<MapDetails>()->erase->object.IsActive();
    };
    EXPECT_TRUE(ann.Ask(canDelete));
    EXPECT_TRUE(ann.Plays("press Picture/Author \n wait 1 \n until shown \"Kite Valley\""));
    EXPECT_FALSE(ann.Ask(canDelete));
    EXPECT_TRUE(ann.Plays("press \"My maps\" \n wait 1 \n until shown \"4 (1)\""));

    // She takes it back, which only the service can allow.
    const auto published = [&] {
        // Asks the service itself for the record, out of Bob's game, because Ann's is about to
        // lose its connection. The status is 200 while the map is there and 404 once it is gone.
        WebCall call;
        bob.game.Do([&] { call = MapParcel::AskForRecord("kite"); });
        TestMaps::Await(bob.game, call);
        return call.Reply().status;
    };
    ann.game.Do([] {
        // Nothing is expected to listen at this port, so each request of hers fails, as with a
        // server that is down.
        WebApi::instance->SetHost("127.0.0.1:1");
        CoreUser::instance->CurrentUser.Friends = {"Bob"};
    });
    EXPECT_TRUE(ann.Plays(
        "press Head/Delete \n press Deletion/Delete \n until shown \"The game's server does not "
        "answer.\" \n press Message/OK \n press Scores/Board \n until shown \"The game's server does not "
        "answer.\" \n press Views/Friends \n press \"High scores/OK\""));
    // The failed attempt must not have deleted anything.
    EXPECT_EQ(published(), 200);
    // What there was before belongs to another tab.
    EXPECT_TRUE(
        ann.Plays("press Newest \n until shown \"Try again\" \n press Together \n press Filters/Survival"));
    // A list that couldn't be loaded shows neither the tiles of the tab before nor the note that
    // there are no maps, since nobody knows whether there are.
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Kite Valley") || Senses::Reads("no maps here"); }));
    // From here on her requests reach the service again, and the same deletion has to succeed.
    web.UseIn(ann.game);
    EXPECT_TRUE(ann.Plays(
        "press \"My maps\" \n until shown \"Kite Valley\" \n press Head/Delete \n "
        "expect shown \"everybody else\" \n press Deletion/Delete \n until shown \"There are no maps here "
        "yet.\""));
    EXPECT_EQ(published(), 404);
}

// Players come into one match by the lobby, by the room's name, late, and once more after leaving.
// Each time their land has to equal that of the host, even while the room names a wrong map or the
// service has a newer version.
TEST_F(MapStory, HostAndGuestsBuildItAlikeWhicheverWayTheyCome) {
    ASSERT_NO_FATAL_FAILURE(Publish(1));
    Story::Player &host = Add("Hal"), &bob = Add("Bob"), &cleo = Add("Cleo");
    ASSERT_TRUE(
        host.Plays("patience 300 \n" + find +
                   "press Together/Difficulty/Choice left \n press Map/Access right \n"
                   "press Map/Play \n until scene is Lobby \n until shown \"Kite Valley\" \n wait 1"));
    EXPECT_EQ(host.Ask([] { return AppSettings::instance->difficulty; }), AppSettings::Difficulty::Easy);
    ASSERT_TRUE(bob.Plays("patience 300 \n press \"Join a game\" \n press Hal \n until scene is Lobby"));
    // On each leg of the way into the match he wants to lead all to another map.
    EXPECT_TRUE(bob.Sees([] { return Senses::Reads("Kite Valley"); })) << "he sees what comes";
    EXPECT_FALSE(bob.Ask([] { return Senses::Reads("ramps of the fort"); })) << "and no other level's task";
    int attempts = 0;
    // Writes a map into the room's properties that nobody has. Whoever trusted these alone would
    // go to the wrong place.
    const auto setTrap = [] {
        network->Client().SetRoomProperties({RoomKeys::MapUID.Is("trap"), RoomKeys::MapVersion.Is(9)});
    };
    // Sets the trap again at Bob's first two changes of scene. Later ones are left alone, so that
    // the journey can come to an end.
    bob.game.Do([&] {
        network->SceneChanged.Listen([&] {
            if (++attempts <= 2)
                setTrap();
        });
    });
    ASSERT_TRUE(host.Plays("press Map/Play \n until scene is WorldBuilder \n until health > 0"));
    ASSERT_TRUE(bob.Sees(IsThere));
    // Shows that the trap was really set on the way. Without this the test could pass though no
    // scene change was heard.
    EXPECT_GE(attempts, 2);
    ASSERT_TRUE(host.Plays("press Start \n until state is GameInProgress"));

    // By an invitation, which tells nothing but the room.
    const std::string room = host.Ask([] { return network->Room().Name(); });
    ASSERT_TRUE(cleo.Plays("press \"Join a game\" \n wait 2"));
    // Set before she enters, so the false properties are the first that she finds in the room.
    bob.game.Do(setTrap);
    cleo.game.Do([&] { CorePhotonLauncher::EnterRoom({.name = room}); });
    ASSERT_TRUE(cleo.Sees(IsThere, 300));
    // Compared inside EXPECT_TRUE, so a failure doesn't print several whole terrains.
    EXPECT_TRUE(host.Ask(Land) == bob.Ask(Land) && host.Ask(Land) == cleo.Ask(Land));

    // Its author saves another version while they play. Then the host hands over the one that is played, also
    // to her.
    Publish(2);
    // Ann now has version 2 among her own maps while version 1 is played. She has to build the
    // host's version without losing hers.
    ann.game.Do([] { PlaceForOwnMap("kite")(FilesOf(Draft("kite", 2, 1))); });
    Story::Player& dee = Add("Dee");
    const std::string join = "patience 300 \n press \"Join a game\" \n press ";
    // Dee has no copy at all and Ann has a newer one, so the handing over is tried for both cases.
    for (Story::Player* late : {&dee, &ann}) {
        // Four are all that it takes.
        if (late == &ann)
            bob.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        ASSERT_TRUE(late->Plays(join + "Hal \n until scene is WorldBuilder"));
        ASSERT_TRUE(late->Sees(IsThere, 300));
        EXPECT_TRUE(host.Ask(Land) == late->Ask(Land));
    }
    EXPECT_EQ(ann.Ask([] { return ReadMap("kite").version; }), 2) << "hers stays";
    // Makes a place free again: with Hal, Cleo and Dee in the match, Bob is the fourth.
    ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });

    // Who has been there still has the right one.
    ASSERT_TRUE(bob.Plays("until scene is MainMenu \n press \"Join a game\" \n press Hal"));
    ASSERT_TRUE(bob.Sees(IsThere, 300));
    // The service has version 2 by now, so this shows that he went by what is played and not by
    // what is newest.
    EXPECT_EQ(bob.Ask([] { return WorldBuilder::instance->currentWorld.version; }), 1);

    // Who has it from there is the next to hand it over.
    for (Story::Player* leaver : {&host, &bob, &cleo})
        leaver->game.Do([] { CorePhotonLauncher::LeaveSession(); });
    // The others have left, and Dee has to lead the room before Eve comes, since the game is then
    // listed under Dee's name.
    ASSERT_TRUE(dee.Sees([] { return network->Room().IsMaster(); }));
    Story::Player& eve = Add("Eve");
    ASSERT_TRUE(eve.Plays(join + "Dee \n until scene is WorldBuilder"));
    ASSERT_TRUE(eve.Sees(IsThere, 300));
    // Dee never had the map from the service, only from Hal. Eve's land can be the same only if
    // Dee passes on what she was given.
    EXPECT_TRUE(dee.Ask(Land) == eve.Ask(Land));
}

// Hal has an own map, "heron", that he doesn't play. Bob asks him for a copy after naming that map
// in the room, once from the lobby and once during the match.
TEST_F(MapStory, AHostHandsOverNoOtherMapThanTheOneThatIsPlayed) {
    ASSERT_NO_FATAL_FAILURE(Publish(1));
    Story::Player &host = Add("Hal"), &bob = Add("Bob");
    host.game.Do([] { PlaceForOwnMap("heron")(FilesOf(Draft("heron", 2, 0))); });
    ASSERT_TRUE(host.Plays("patience 300 \n" + find +
                           "press Map/Access right \n press Map/Play \n until scene is Lobby \n wait 1"));
    ASSERT_TRUE(bob.Plays("patience 300 \n press \"Join a game\" \n press Hal \n until scene is Lobby"));
    // Names the wrong map in the room, asks the master for a copy and lists what Bob has
    // afterwards. Other files of his are filtered out, so the result holds at most "heron" and
    // "kite".
    const auto gets = [&] {
        bob.game.Do([] {
            network->Client().SetRoomProperties({RoomKeys::MapUID.Is("heron"), RoomKeys::MapVersion.Is(2)});
            MapCopies::instance->object.Get<NetworkView>()->Call(To::Master, "AskForCopy");
        });
        // Lets all games run on for a while, so that an answer has time to arrive. Without it an
        // empty list would prove nothing.
        story.peers.Run(3);
        std::vector<std::string> maps = bob.Ask([] { return Game::Current()->files.List(); });
        std::erase_if(maps, [](const std::string& name) { return name != "heron" && name != "kite"; });
        return maps;
    };
    // In the lobby nothing is played yet, so he gets neither of the two.
    EXPECT_EQ(gets(), std::vector<std::string>());
    ASSERT_TRUE(host.Plays("press Map/Play \n until scene is WorldBuilder \n until health > 0"));
    ASSERT_TRUE(bob.Sees(IsThere));
    // Looks for the mark that lies in the folder of a map which came only for the match. Bob got
    // the map by joining and has it; Hal picked the map himself and doesn't.
    const auto isOnlyForRoom = [] {
        return Game::Current()->files.Exists(std::string("kite/") + ForRoomMark);
    };
    EXPECT_TRUE(bob.Ask(isOnlyForRoom));
    EXPECT_FALSE(host.Ask(isOnlyForRoom)) << "he has chosen it";
    // During the match he still has just the map that is played, whatever the room's properties
    // say.
    EXPECT_EQ(gets(), std::vector<std::string>{"kite"});
}

// While Hal leads the lobby, Bob picks another map on his own page. When Hal leaves, Bob's choice
// has to reach Cleo without a further press.
TEST_F(MapStory, ANewHostsMapIsToldToTheLobbyAtOnce) {
    ASSERT_NO_FATAL_FAILURE(Publish(1));
    Story::Player &host = Add("Hal"), &bob = Add("Bob"), &cleo = Add("Cleo");
    ASSERT_TRUE(host.Plays("patience 300 \n" + find +
                           "press Map/Access right \n press Map/Play \n until scene is Lobby \n wait 1"));
    const std::string join =
        "patience 300 \n press \"Join a game\" \n press Hal \n until scene is Lobby \n wait 1 \n";
    // Bob joins before Cleo, and the test counts on him to be the next host.
    ASSERT_TRUE(bob.Plays(join + "press \"Tabs/Players' maps\" \n press Newest \n until shown Eclipse \n"
                                 "press Tiles/Eclipse \n wait 1"));
    // Bob's choice has no effect on the others as long as Hal is the host.
    ASSERT_TRUE(cleo.Plays(join + "expect shown \"Kite Valley\""));
    host.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    EXPECT_TRUE(cleo.Sees([] { return Senses::Reads("Eclipse"); }));
}

// Nothing is published here, because Backbone is among the maps that the test service already has.
// The guest's text has to follow each change of mode that the host makes.
TEST_F(MapStory, AGuestReadsOfTheMapOnlyWhatHoldsInTheChosenMode) {
    Story::Player &host = Add("Hal"), &bob = Add("Bob");
    ASSERT_TRUE(
        host.Plays("patience 300 \n press \"Custom game\" \n press \"Players' maps\" \n"
                   "press \"Against each other\" \n until shown Backbone \n press Tiles/Backbone \n"
                   "press Map/Access right \n press Map/Play \n until scene is Lobby \n wait 1"));
    ASSERT_TRUE(bob.Plays("patience 300 \n press \"Join a game\" \n press Hal \n until scene is Lobby"));
    const auto readsOfGates = [] { return Senses::Reads("Bring theirs down first"); };
    EXPECT_TRUE(bob.Sees(readsOfGates));
    ASSERT_TRUE(host.Plays("press Rules/Mode right"));
    // The map's name has to be there while the sentence about the gates is gone. Otherwise an
    // empty page would pass as well.
    EXPECT_TRUE(bob.Sees([=] { return !readsOfGates() && Senses::Reads("Backbone"); }));
    // One step back brings the first mode again, and the sentence has to return with it.
    ASSERT_TRUE(host.Plays("press Rules/Mode left"));
    EXPECT_TRUE(bob.Sees(readsOfGates));
}

TEST_F(MapStory, AMapOfTwoGatesIsOfferedForNoModeThatNeedsBases) {
    Story::Player& ann = Add("Ann");
    ASSERT_TRUE(
        ann.Plays("patience 300 \n press \"Custom game\" \n press \"Players' maps\" \n"
                  "press \"Against each other\" \n until shown Backbone \n press Tiles/Backbone \n"
                  "press Map/Play \n until scene is WorldBuilder \n until health > 0"));
    ASSERT_TRUE(ann.Sees(IsThere));
    ASSERT_TRUE(ann.Plays("press Panel/Mode \n wait 0.5"));
    // Shows that the list of modes is open and filled, so the absence of the other mode below
    // means something.
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("Team deathmatch"); }));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Supremacy"); }));
}

// Ann has copies of her own that differ from what the service has. If the map is published, she
// plays the published version with others. If not, she plays hers and hands it to whoever joins.
TEST_F(MapStory, WhoPicksAnOwnMapPlaysWhatIsPublishedAndElseHandsItToWhoComes) {
    ASSERT_NO_FATAL_FAILURE(Publish(1));
    // Puts version 2 of a map among Ann's own, as if she had worked on it after the last upload.
    const auto goOn = [&](const std::string& uid, int status) {
        ann.game.Do([&] { PlaceForOwnMap(uid)(FilesOf(Draft(uid, 2, status))); });
    };
    goOn("kite", 1);
    ASSERT_TRUE(ann.Plays("patience 300 \n" + find + host));
    Story::Player& bob = Add("Bob");
    ASSERT_TRUE(
        bob.Plays("patience 300 \n press \"Join a game\" \n press Ann \n until scene is WorldBuilder \n"
                  "until health > 0"));
    // Both have to play version 1, though Ann has version 2 on her device, and the match counts as
    // one on a published map.
    for (Story::Player* player : {&ann, &bob}) {
        EXPECT_EQ(player->Ask(PlayedVersion), 1);
        EXPECT_FALSE(player->Ask([] { return MatchRewards::Pay(true).isUnpublished; }));
    }
    EXPECT_EQ(ann.Ask([] { return ReadMap("kite").version; }), 2) << "her newer one stays";
    // Waits for the menu after leaving, since the next steps begin there.
    const auto leave = [&] {
        ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        return ann.Plays("until scene is MainMenu \n wait 1");
    };
    ASSERT_TRUE(leave());

    // She tries hers out, which could be as easy as she likes.
    ann.game.Do([] { PlayOwnMap(ReadMap("kite")); });
    ASSERT_TRUE(ann.Plays("until scene is WorldBuilder \n until health > 0"));
    EXPECT_EQ(ann.Ask(PlayedVersion), 2);
    EXPECT_TRUE(ann.Ask([] { return MatchRewards::Pay(true).isUnpublished; }));
    ann.game.Do([] { ZelvorPlayerController::instance->HUD->ShowPrize(250); });
    // Gives the panel a moment to draw the prize. Only then does its absence show that it is held
    // back.
    story.peers.Run(0.1f);
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("minerals after the match"); })) << "which pays nothing";
    ASSERT_TRUE(leave());

    // Somebody was quicker to save something under the same id. She still plays her own.
    ASSERT_EQ(web.Save(bob.game, {.UID = "heron", .title = "Trap", .mainGameMode = "Defense", .version = 7}),
              "OK");
    goOn("heron", 0);
    ASSERT_TRUE(
        ann.Plays("press \"Custom game\" \n press \"Players' maps\" \n press \"My maps\" \n"
                  "until shown \"Heron Lake\" \n press \"Tiles/Heron Lake\" \n" +
                  host));
    EXPECT_EQ(ann.Ask(PlayedVersion), 2);
    // He is still in the earlier session, and has to be back in the menu before he can join her
    // new one.
    bob.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(bob.Plays("until scene is MainMenu \n wait 1"));
    ASSERT_TRUE(
        bob.Plays("patience 300 \n press \"Join a game\" \n press Ann \n until scene is WorldBuilder \n"
                  "until health > 0"));
    // The title tells the two maps apart: the one on the service under this id is called "Trap".
    EXPECT_EQ(bob.Ask([] { return WorldBuilder::instance->currentWorld.title; }), "Heron Lake");
}

// Bob and Cleo both have a draft of version 2, while version 1 is published. They have to play
// version 1 in each role, and their drafts must come through unchanged.
TEST_F(MapStory, WhoHasHelpedToBuildAMapPlaysItWithFriendsAsHostGuestAndNextHost) {
    ASSERT_NO_FATAL_FAILURE(Publish(1));
    Story::Player &bob = Add("Bob"), &cleo = Add("Cleo"), &dee = Add("Dee");
    for (Story::Player* helper : {&bob, &cleo})
        helper->game.Do([] {
            // Placed as a draft of this version, not as an own map, since the two helpers aren't
            // its author.
            const MapRecords::World map = Draft("kite", 2, 1);
            PlaceForDraft("kite", MapVersion(map))(FilesOf(map));
        });
    const auto join = [](const std::string& name) {
        return "patience 300 \n press \"Join a game\" \n press " + name +
               " \n until scene is WorldBuilder \n until health > 0";
    };
    ASSERT_TRUE(bob.Plays("patience 300 \n" + find + host));
    ASSERT_TRUE(cleo.Plays(join("Bob")));
    EXPECT_EQ(bob.Ask(PlayedVersion), 1);
    EXPECT_EQ(cleo.Ask(PlayedVersion), 1);

    // Makes Cleo the next host. As her draft is newer, it must not slip in when she loads the
    // level again.
    bob.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(cleo.Sees([] { return network->Room().IsMaster(); }));
    cleo.game.Do([] { CoreSceneLoader::instance->ReloadCurrentLevel(); });
    // The old world is still loaded right after the call. Without waiting for it to vanish, the
    // next line would be satisfied by that one.
    ASSERT_TRUE(cleo.Sees([] { return !IsThere(); }));
    ASSERT_TRUE(cleo.Sees(IsThere, 300));
    // Dee has no copy and comes only after the change of host, so she shows what Cleo's game tells
    // a newcomer.
    ASSERT_TRUE(dee.Plays(join("Cleo")));
    EXPECT_EQ(cleo.Ask(PlayedVersion), 1);
    EXPECT_EQ(dee.Ask(PlayedVersion), 1);
    for (Story::Player* helper : {&bob, &cleo})
        EXPECT_EQ(helper->Ask([] { return ReadMap("kite").version; }), 2) << "the draft stays";
}

// Bob takes over a map of Ann's, clones it, deletes the clone and does so once more. The imported
// one has to survive this and open in the editor at the end.
TEST_F(MapStory, WhatOthersGiveAwayIsImportedAndBuiltOn) {
    ASSERT_EQ(web.Save(ann.game, {.UID = "kite",
                                  .title = "Kite Valley",
                                  .mainGameMode = "Defense",
                                  .status = 2,
                                  .createdBy = "Ann"}),
              "OK");
    Story::Player& bob = Add("Bob");
    const auto own = [&] { return bob.Ask([] { return OwnMaps(); }); };
    ASSERT_TRUE(bob.Plays(
        "patience 300 \n press Editor \n until shown \"New map\" \n press Tabs/Others \n"
        "until shown \"Kite Valley\" \n press \"Tiles/Kite Valley\" \n press Map/Edit \n"
        "until shown \"My maps\" \n until shown \"Kite Valley\" \n press Head/Clone \n press Answers/Clone \n"
        "until shown \"Kite Valley 2\""));
    // The imported map and its clone.
    EXPECT_EQ(own().size(), 2);
    // Deletes the chosen map and returns whether the steps went through. If the question didn't
    // come up as expected, the second press is left out and the first failure is returned.
    const auto deletes = [&] {
        const testing::AssertionResult asks =
            bob.Plays("wait 1 \n press Head/Delete \n expect shown \"gone for good\"");
        // For a published map the question speaks of everybody else, as the first test reads. For
        // a clone that was never uploaded it must not.
        EXPECT_FALSE(bob.Ask([] { return Senses::Reads("everybody else"); })) << "nobody else has it";
        return asks ? bob.Plays("press Deletion/Delete \n wait 1") : asks;
    };
    ASSERT_TRUE(deletes());
    EXPECT_EQ(own().size(), 1);
    // The second round shows that the title with the 2 is free again after the deletion.
    ASSERT_TRUE(
        bob.Plays("press \"Tiles/Kite Valley\" \n press Head/Clone \n press Answers/Clone \n until shown "
                  "\"Kite Valley 2\""));
    EXPECT_EQ(own().size(), 2);
    ASSERT_TRUE(deletes());
    // The title with no number belongs to the imported map, so this opens the one that was never
    // deleted.
    EXPECT_TRUE(bob.Plays("press \"Tiles/Kite Valley\" \n press Map/Edit \n until scene is WorldEditor"));
    EXPECT_TRUE(bob.Sees([] { return MapDraft::instance->Map().title == "Kite Valley"; }));
}

// Three times the map has changed both here and elsewhere since the two were last the same. The
// player has to be told, whether the map is opened for editing or sent.
TEST_F(MapStory, WhoHasGoneOnWithAMapElsewhereReadsWhereTheWorkOfThisDeviceIsNow) {
    // Takes the version that this device last shared with the service, and the one that it has
    // now. With 1 and 2, the work here began at 1 and has gone one version further.
    const auto goOnHere = [&](int shared, int now) {
        ann.game.Do([&] {
            MapRecords::World map{
                .UID = "kite", .title = "Kite Valley", .mainGameMode = "Defense", .version = shared};
            // Noted while the map still has the shared version. Raised before this, the number
            // would hide that there was any work here.
            MapUploads::NoteArrival(map);
            map.version = now;
            NoteOwnMap("kite");
            PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(map)}});
        });
    };
    const std::string edit =
        "patience 300 \n press Editor \n until shown \"Kite Valley\" \n press \"Tiles/Kite Valley\" \n"
        "press Map/Edit \n until shown \"What you did here\" \n wait 1 \n expect scene is MainMenu \n";
    // Both sides have left version 1: this device has 2 and the service 3.
    goOnHere(1, 2);
    ASSERT_NO_FATAL_FAILURE(Publish(3));
    // Going to another page while the message is open must not let the editor open later on.
    ASSERT_TRUE(ann.Plays(edit + "press Campaign \n wait 2 \n expect scene is MainMenu"));

    ASSERT_NO_FATAL_FAILURE(Publish(5));
    // The number here, 6, is higher than the 5 on the service, but the work began at 3. So it
    // isn't enough to compare which number is greater.
    goOnHere(3, 6);
    // This time the conflict shows while sending and not on the way to the editor, and the message
    // is the other one.
    ann.game.Do([] { MapUploads::instance->Send(ReadMap("kite"), ""); });
    ASSERT_TRUE(ann.Plays("until shown \"What you did there\" \n press Message/OK"));

    // After the message is confirmed, the editor has to open with version 8 from the service, not
    // with 7 from here.
    goOnHere(6, 7);
    ASSERT_NO_FATAL_FAILURE(Publish(8));
    // Until the list knows of the copies, its tiles still move.
    ASSERT_TRUE(ann.Plays("press Editor \n until shown \"Kite Valley 2\" \n" + edit +
                          "press Message/OK \n until scene is WorldEditor"));
    EXPECT_TRUE(ann.Sees([] { return MapDraft::instance->Map().version == 8; }));
}

// The download is cancelled only after the work of this device has been put aside as a second map.
// The message about it has to come all the same, and the editor must stay closed.
TEST_F(MapStory, WhoHasEnoughOfWaitingTooLateAlsoReadsWhereTheWorkIs) {
    ann.game.Do([] {
        NoteOwnMap("kite");
        PlaceForOwnMap("kite")(
            {{"kite.txt", MapRecords::World::ToJSON({.UID = "kite", .title = "Kite Valley", .version = 1})}});
        // Version 1 is noted as the shared one before version 2 takes its place, which makes
        // version 2 unsent work.
        MapUploads::NoteArrival(ReadMap("kite"));
        PlaceForOwnMap("kite")(
            {{"kite.txt", MapRecords::World::ToJSON({.UID = "kite", .title = "Kite Valley", .version = 2})}});
    });
    ASSERT_NO_FATAL_FAILURE(Publish(3));
    ASSERT_TRUE(ann.Plays(
        "patience 300 \n press Editor \n until shown \"Kite Valley\" \n press \"Tiles/Kite Valley\" \n"
        "press Map/Edit"));
    // The second own map is the sign that the copy has been made, and therefore that cancelling
    // comes too late to undo it.
    ASSERT_TRUE(ann.Sees([] { return OwnMaps().size() == 2; }, 300));
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // it writes beside the game
    ann.game.Do([] { CommunityMapsUIController::instance->CancelDownload(); });
    ASSERT_TRUE(ann.Plays(
        "until shown \"What you did here\" \n press Message/OK \n wait 2 \n expect scene is MainMenu"));
}

/// Has one map, and takes its time for a new record of it, while others are answered.
class SlowWriter : public Endpoint {
public:
    // The service answers on other threads than the test's. The test waits for isWriting and
    // clears isBusy to let the save end.
    std::atomic<bool> isBusy = true, isWriting = false;
    std::vector<std::string> written;

private:
    std::size_t LongestBody(const Question&) const override { return 32 << 20; }
    Answer Reply(const Question& question) override {
        const std::string what = question["t"];
        if (what.starts_with("list"))
            return {Answer::Good, R"([{"MapId": "kite", "MapName": "Kite Valley", "UserName": "Ann"}])"};
        // The slow part runs aside, so the list can be read while the save hangs.
        if (what == "save")
            question.aside(SlowWork::File, question.body.size(), [&] {
                // The start of the loop reports that the save has begun; then it waits until the
                // test lets go.
                for (isWriting = true; isBusy;)
                    std::this_thread::sleep_for(std::chrono::milliseconds(1));
            });
        // Noted in the order in which the requests are finished, not in the order of their
        // arrival. The test compares that order.
        if (what == "save" || what == "delete")
            written.push_back(what);
        return {Answer::Good, "OK"};
    }
};

// Deletes a map while its record is still being saved. If the deletion overtook the save, the
// record would come back to the service afterwards.
TEST_F(MapStory, WhatIsDeletedStaysSoThoughItsRecordWasOnItsWay) {
    SlowWriter service;
    // Port 0 lets the system choose a free one, so the real number has to be asked for below.
    const HttpServer server({.port = 0}, {{ServicePaths::Maps, &service}});
    ASSERT_TRUE(ann.Plays("wait 1"));
    ann.game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port()));
        PlaceForOwnMap("kite")(
            {{"kite.txt",
              MapRecords::World::ToJSON(
                  {.UID = "kite", .title = "Kite Valley", .mainGameMode = "Defense", .status = 1})}});
        NoteUploadedMap("kite");
        MapUploads::NoteArrival(ReadMap("kite"));
        CoreUser::instance->SetUserName("Gerda");
        Game::Current()->scenes.Load(CoreSceneLoader::MenuScene);
    });
    // The deletion may begin only once the save hangs in the service; earlier it would test
    // nothing.
    ASSERT_TRUE(ann.Sees([&] { return service.isWriting.load(); }, 300));
    ASSERT_TRUE(
        ann.Plays("patience 300 \n press Editor \n until shown \"Kite Valley\" \n"
                  "press \"Tiles/Kite Valley\" \n press Head/Delete \n press Deletion/Delete \n wait 2"));
    // Lets the save end after the deletion has been pressed, so both are under way at the same
    // time.
    service.isBusy = false;
    EXPECT_TRUE(ann.Sees([] { return OwnMaps().empty(); }, 300));
    // Each came exactly once and the deletion last, so nothing is left on the service.
    EXPECT_EQ(service.written, (std::vector<std::string>{"save", "delete"}));
}

// The page of a map sets the mode and the difficulty of the coming match. The cases check that the
// settings, the controls and the description agree after each step, and the end follows them
// through the levels and into the lobby.
TEST_F(MapStory, TheMatchIsTheOneThatThePageShows) {
    const auto save = [&](const char* title, const char* mode, const char* difficulty, bool isFree) {
        ASSERT_EQ(web.Save(ann.game, {.UID = title,
                                      .title = title,
                                      .description = "Made so.",
                                      .mainGameMode = mode,
                                      .mainDifficulty = difficulty,
                                      .supportsMultipleDifficulties = isFree,
                                      .status = 1}),
                  "OK");
    };
    // The newest come first, by the second, and the game's own maps have just been published here.
    std::this_thread::sleep_for(std::chrono::seconds(1));
    // Saved one after the other, so that the list can be waited for by the first of them. Two have
    // a fixed difficulty and two leave it open.
    save("Stern", "Conquer", "Advanced", false);
    save("Odd", "Defense", "Custom", false);
    save("Mild", "Defense", "Easy", true);
    save("Duel", "DeathMatch", "", true);
    ASSERT_TRUE(
        ann.Plays("patience 300 \n press \"Custom game\" \n press \"Players' maps\" \n press Newest \n"
                  "until shown Stern \n wait 1"));
    // Each case goes on from where the one before has stopped, so their order matters. The step to
    // the right, for example, starts from Normal on the page of Mild and ends at Hard.
    struct {
        std::string steps;
        GameType mode;
        AppSettings::Difficulty difficulty;
        bool canChange;
    } const cases[]{
        {"press Tiles/Stern", GameType::Conquer, AppSettings::Difficulty::Hard, false},
        {"press Tiles/Odd", GameType::Defense, AppSettings::Difficulty::Normal, false},
        // Who may choose finds what they usually play.
        {"press Tiles/Mild", GameType::Defense, AppSettings::Difficulty::Normal, true},
        {"press Together/Difficulty/Choice right", GameType::Defense, AppSettings::Difficulty::Hard, true},
        {"press \"Against each other\" \n until shown Duel \n press Tiles/Duel", GameType::DeathMatch,
         AppSettings::Difficulty::Normal, true},
        {"press Rules/Mode right", GameType::TeamDeathMatch, AppSettings::Difficulty::Normal, true},
        {"press Tabs/Levels \n press \"Tabs/Players' maps\"", GameType::DeathMatch,
         AppSettings::Difficulty::Normal, true},
    };
    // The tiles are there before the service has answered, the map's own page only after it.
    const auto isShown = [] {
        const Ref<SceneObject> page = FindByPath("/Menu/Players' maps");
        // The page may not exist yet right after a change of scene, so it is checked before its
        // content.
        return page && page->Get<MapDetails>()->content->IsActive();
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.steps);
        ASSERT_TRUE(ann.Plays(one.steps));
        ASSERT_TRUE(ann.Sees(isShown, 300));
        // All is read in one go inside her game, so the settings and the page belong to the same
        // moment.
        ann.game.Do([&] {
            const AppSettings& settings = *AppSettings::instance;
            EXPECT_EQ(settings.gameType, one.mode);
            EXPECT_EQ(settings.difficulty, one.difficulty);
            EXPECT_EQ(FindByPath("/Menu/Players' maps")->Get<MapDetails>()->rules->difficulty->IsUsable(),
                      one.canChange);
            // The author's text is shown only in the map's own mode. Duel was made for DeathMatch,
            // so under TeamDeathMatch the page explains that mode instead.
            EXPECT_EQ(FindByPath("/Menu/Players' maps")->Get<MapDetails>()->description->Get(),
                      one.mode == GameType::TeamDeathMatch
                          ? "Two teams fight until time is up. More kills win."
                          : "Made so.")
                << "which tells of the mode that the map was made for";
        });
    }
    // The mode of the players' map must not be carried over to the levels.
    ASSERT_TRUE(ann.Plays("press Tabs/Levels"));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::Defense)
        << "The levels are offered as in the last game on one of them.";
    ASSERT_TRUE(ann.Plays("press \"Tabs/Players' maps\""));
    ASSERT_TRUE(ann.Sees(isShown, 300));
    // Picks a mode other than the map's own and goes to the lobby, where the page is built anew.
    ASSERT_TRUE(
        ann.Plays("press Rules/Mode right \n press Map/Access right \n press Map/Play \n"
                  "until scene is Lobby"));
    ASSERT_TRUE(ann.Sees(isShown, 300));
    // The choice has to outlast the change of scene. If the new page began with the map's own
    // mode, this would be DeathMatch.
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::TeamDeathMatch);
}

}  // namespace

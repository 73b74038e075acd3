/*
 * Checks how maps come from a service to a device, how one's own work and drafts stay beside them,
 * how maps are sent and listed, and how their pictures are kept. The tests run one or more games
 * as Player, most of them against an HTTP server in the same process, either TestMaps or a small
 * Endpoint that misbehaves in one particular way. Work on a game's state happens inside Do, and
 * its time goes on with Step, so whoever waits must step the game and also give other threads real
 * time. The last two tests belong together: one is the process that the other kills.
 */
#include <gmock/gmock.h>
#include <signal.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <random>

#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapList.h"
#include "game/online/maps/MapPictures.h"
#include "game/online/maps/MapTile.h"
#include "game/online/maps/MapUploads.h"
#include "game/online/maps/TestMaps.h"
#include "game/testing/ManagedGame.h"
#include "game/world/TestMap.h"
#include "game/world/map/OwnMaps.h"
#include "server/web/HttpServer.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// One game with files of its own. Do runs code inside it, so that Game::Current() and the
// instances there are those of this player, also when a test has several.
class Player : public ManagedGame {
public:
    // The version is fixed at 1.2.5, so that a map saved with editorVersion 1.3.0 is too new for
    // each player here.
    explicit Player(const std::string& name = "Ann") {
        Start([](AppSettings& build) { build.CurrentVersion = "1.2.5"; });
        Do([&] { CoreUser::instance->CurrentUser.UserName = name; });
    }

    // Sleeps for a millisecond and steps the game by 0.01 seconds, at most 20,000 times: at least
    // 20 real seconds and 200 of the game. The sleep lets servers and writing threads get on. When
    // time runs out the expectation fails, but the caller goes on with a thing that isn't done.
    // Not to be called within Do, since it steps the game itself.
    template <class T>
    void Await(const T& thing) {
        for (int tries = 0; tries < 20'000 && !thing.IsDone(); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Step(0.01f);
        }
        EXPECT_TRUE(thing.IsDone());
    }
    // Without a version this asks for the newest, with one for exactly that. The download is
    // started in Do and awaited outside.
    MapDownload Get(const std::string& uid, const std::optional<MapVersion>& version = {}) {
        MapDownload map;
        Do([&] { map = CommunityMapsUIController::instance->LoadMapData(uid, version); });
        Await(map);
        return map;
    }
    /// "3" for a map of that version, or else why there is none.
    std::string Play(const std::string& uid, const std::optional<MapVersion>& version = {}) {
        const MapDownload map = Get(uid, version);
        // Stays the answer unless the map has arrived. The number then comes from thisWorld, which
        // is what would be played, and not from the files, where another version may lie.
        std::string outcome = map.Problem();
        if (map.HasArrived())
            Do([&] { outcome = std::to_string(CommunityMapsUIController::instance->thisWorld.version); });
        return outcome;
    }
    /// But for what the game itself keeps beside the maps.
    std::vector<std::string> Files(const std::string& folder = "") {
        std::vector<std::string> names;
        Do([&] { names = Game::Current()->files.List(folder); });
        std::erase_if(names, [](const std::string& name) {
            return name.starts_with("preferences") || name == "installation.key";
        });
        return names;
    }
};

// Has neither terrain nor stages. Status 1 makes it public; tests that need a private map set 0. A
// number alone doesn't tell two records apart, so some tests also change the title or the
// description.
MapRecords::World MapOf(const std::string& uid, int version, const std::string& title = "Kite Valley") {
    return {.UID = uid, .title = title, .mainGameMode = "Defense", .status = 1, .version = version};
}

// Ann saves and Bob plays. Then Ann has a newer version on her device than the service has, and
// both must be playable for her without one replacing the other.
TEST(MapDownload, BringsTheNewestWholeAndNothingOverOnesOwn) {
    const TestMaps web;
    Player ann("Ann"), bob("Bob");
    for (Player* player : {&ann, &bob})
        web.UseIn(*player);
    const std::vector<std::string> before = bob.Files();
    ASSERT_EQ(web.Save(ann, MapOf("kite", 3)), "OK");

    EXPECT_EQ(bob.Play("kite"), "3");
    EXPECT_THAT(bob.Files("kite"),
                ElementsAre("heights-L.png", "heights-R.png", "kite.txt", "weights-L.png", "weights-R.png"));
    // No download brings this file, so it tells whether the folder was replaced. It outlives the
    // second Play, because version 3 is here already, and goes with version 4, which leaves just
    // its own five files.
    bob.Do([] { Game::Current()->files.Write("kite/thumbnail.jpg", "old"); });
    EXPECT_EQ(bob.Play("kite"), "3");
    EXPECT_THAT(bob.Files("kite"), testing::Contains("thumbnail.jpg")) << "it had come already";
    ASSERT_EQ(web.Save(ann, MapOf("kite", 4)), "OK");
    EXPECT_EQ(bob.Play("kite"), "4");
    EXPECT_EQ(bob.Files("kite").size(), 5);

    // Ann goes on editing, while Bob plays what she has saved.
    ann.Do([] {
        // Noted as her own, version 6 is what she plays without naming a version, though the
        // service has 4. Asking for 4 puts that beside hers, and the next plain Play gives 6
        // again.
        NoteOwnMap("kite");
        Game::Current()->files.Write("kite/kite.txt", R"({"version": 6})");
    });
    EXPECT_EQ(ann.Play("kite"), "6");
    EXPECT_EQ(ann.Play("kite", 4), "4");
    EXPECT_EQ(ann.Play("kite"), "6");
    // The service has 4 and not 6, so Bob is refused, and the 4 that he has stays playable.
    EXPECT_THAT(bob.Play("kite", 6), HasSubstr("another version"));
    EXPECT_EQ(bob.Play("kite"), "4");

    ann.Do([] {
        // The order matters: ReadMapPicture looks beside the record that was read last. After
        // version 4 it finds the downloaded picture, and after her own version 6 it finds none, as
        // she has written no more than kite.txt.
        EXPECT_EQ(ReadMap("kite", 4).version, 4);
        EXPECT_TRUE(ReadMapPicture("kite", "heights-L.png")) << "it goes with that copy";
        EXPECT_EQ(ReadMap("kite").version, 6);
        EXPECT_FALSE(ReadMapPicture("kite", "heights-L.png"));
    });
    MapDownload clone;
    bob.Do([&] { clone = CommunityMapsUIController::instance->CloneMap("kite", "mine"); });
    bob.Await(clone);
    bob.Do([] {
        // The record must name the new id too, not just the folder and the file. The copy is Bob's
        // own map, while the downloaded one is not.
        EXPECT_EQ(Json::parse(Game::Current()->files.Read("mine/mine.txt")).at("UID"), "mine");
        EXPECT_THAT(OwnMaps(), ElementsAre("mine"));
    });
    // Two folders more than at the start: kite and mine.
    EXPECT_EQ(bob.Files().size(), before.size() + 2);
}

// No host is set for Ann, so the copy must come from her files alone.
TEST(MapDownload, CopiesAMapThatOnlyThisDeviceHas) {
    Player ann("Ann");
    MapDownload clone;
    ann.Do([&] {
        MapRecords::World map = ReadMap(TestMaps::Sample);
        // What is set here differs on purpose from what the copy must have: the title gets a 2,
        // the author becomes Ann, and status 1 becomes 0. A record that was copied as it is would
        // fail at each of these.
        map.UID = "kite";
        map.title = "Kite Valley";
        map.status = 1;
        map.createdBy = "Somebody";
        NoteOwnMap("kite");
        PlaceForOwnMap("kite")(
            {{"kite.txt", MapRecords::World::ToJSON(map)}, {"heights-L.png", Image(8, 8).ToPng()}});
        clone = CommunityMapsUIController::instance->CloneMap("kite", "second");
    });
    ann.Await(clone);
    ann.Do([&] {
        EXPECT_EQ(clone.Problem(), "");
        const MapRecords::World copy = ReadMap("second");
        EXPECT_EQ(copy.title, "Kite Valley 2");
        EXPECT_EQ(copy.createdBy, "Ann");
        EXPECT_EQ(copy.status, 0);
        EXPECT_THAT(OwnMaps(), ElementsAre("kite", "second"));
    });
    EXPECT_THAT(ann.Files("second"), ElementsAre("heights-L.png", "made-here", "second.txt"));
}

// Cancels the same copy after zero to five frames, to meet it at different stages of its work.
TEST(MapDownload, LeavesNothingOfACopyThatIsCancelled) {
    Player ann("Ann");
    ann.Do([] {
        NoteOwnMap("kite");
        PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(MapOf("kite", 1))}});
    });
    for (int frames = 0; frames < 6; ++frames) {
        MapDownload clone;
        ann.Do([&] { clone = CommunityMapsUIController::instance->CloneMap("kite", "second"); });
        for (int frame = 0; frame < frames; ++frame) {
            ann.Step(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(20));  // it writes beside the game
        }
        // Must be read before the cancelling. A copy that was complete by then stays, and any
        // other must leave no folder behind.
        const bool wasThere = clone.HasArrived();
        ann.Do([] { CommunityMapsUIController::instance->CancelDownload(); });
        EXPECT_EQ(Contains(ann.Files(), "second"), wasThere) << frames;
        // The next round has to start without the copy, or it would find the folder of this one.
        ann.Do([] { DeleteMap("second"); });
    }
}

// Bob's map has the same id and the same version number as Ann's, but another title. Whoever asks
// for the very record that Ann plays must not be given his.
TEST(MapDownload, BringsOnlyTheRecordThatTheMasterPlays) {
    const TestMaps web;
    Player ann("Ann"), bob("Bob"), cleo("Cleo");
    for (Player* player : {&ann, &bob, &cleo})
        web.UseIn(*player);
    // Made from the whole record, it tells two maps of version 3 apart. Other tests pass a bare
    // number, which asks for no more than that number.
    std::optional<MapVersion> played;
    ann.Do([&] {
        WriteMap(MapOf("kite", 3), "kite");
        NoteOwnMap("kite");
        played = MapVersion(ReadMap("kite"));
    });
    // A stranger has seen the id in the room, and is the first to save something under it.
    ASSERT_EQ(web.Save(bob, MapOf("kite", 3, "Trap")), "OK");
    EXPECT_THAT(cleo.Play("kite", played), HasSubstr("another version"));
    // Without a version, Bob's map is a proper answer and is now on Cleo's device. Her next
    // question shows that a copy which is here is compared as strictly as one that comes.
    EXPECT_EQ(cleo.Play("kite"), "3");
    EXPECT_THAT(cleo.Play("kite", played), HasSubstr("another version")) << "though it is here now";
    EXPECT_EQ(ann.Play("kite", played), "3");
}

/// Claims to have a newer version of each map.
struct EagerService : Endpoint {
    // Goes into the answer as raw JSON, which is why it carries its own quotes. Set to 7 without
    // them, it makes the title a number, and the record can't be read as a map.
    std::string title = "\"Trap\"";

    std::size_t LongestBody(const Question&) const override { return 0; }
    // Echoes the id it was asked for, so that the answer fits whichever map the game wants.
    Answer Reply(const Question& question) override {
        return {Answer::Good,
                R"({"UID":")" + question["mapid"] + R"(","title":)" + title + R"(,"version":99})"};
    }
};

// The game's own map has version 1, and the service claims 99. A plain Play must keep to the
// game's own, and only a question for 99 brings the other.
TEST(MapDownload, ReplacesNoMapThatComesWithTheGame) {
    EagerService service;
    // With port 0 the system picks a free one, which Port() tells afterwards. The service is
    // declared before the server that points to it, so it outlives the server.
    const HttpServer server({.port = 0}, {{ServicePaths::Maps, &service}});
    Player bob("Bob");
    bob.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port())); });
    EXPECT_EQ(bob.Play(TestMaps::Pick), "1");
    // Somebody with a newer game plays that.
    EXPECT_EQ(bob.Play(TestMaps::Pick, 99), "99");
    // The 99 has come to this device by now, and still the map of the game is the one that is
    // played and read.
    EXPECT_EQ(bob.Play(TestMaps::Pick), "1");
    bob.Do([] { EXPECT_EQ(ReadMap(TestMaps::Pick).title, "The Ribs"); });

    service.title = "7";
    MapDownload clone;
    bob.Do([&] { clone = CommunityMapsUIController::instance->CloneMap("odd", "mine"); });
    bob.Await(clone);
    EXPECT_THAT(clone.Problem(), HasSubstr("damaged"));
}

// Nine folders of 400 MiB each are here when a room brings one more. Three of them have come for
// rooms and have no other reason to stay: old, newer and newest. Of these the oldest must go, and
// nothing else.
TEST(MapDownload, ForRoomsLeavesTheDiskToWhatItsPlayerChooses) {
    EagerService service;
    const HttpServer server({.port = 0}, {{ServicePaths::Maps, &service}});
    Player bob("Bob");
    // No version is asked for, so whatever the service has will do, and a problem fails the test
    // here.
    const auto getForRoom = [&](const std::string& uid) {
        MapDownload map;
        bob.Do([&] { map = CommunityMapsUIController::instance->LoadMapForRoom(uid, {}); });
        bob.Await(map);
        EXPECT_EQ(map.Problem(), "");
    };
    // A file that has this size, and takes no space.
    const auto fill = [&](const std::string& uid, int hoursAgo) {
        bob.Do([&] {
            DataFolder& files = Game::Current()->files;
            // Written empty and then stretched: resize_file makes the size 400 << 20 bytes, or 400
            // MiB, without writing them.
            files.Write(uid + "/large", "");
            std::filesystem::resize_file(files.PathOf(uid + "/large"), 400 << 20);
            // The age is that of the mark. Folders that the player has fetched himself, or that
            // come from before there were marks, have none and so get no age.
            if (const std::string mark = uid + "/" + ForRoomMark; files.Exists(mark))
                std::filesystem::last_write_time(
                    files.PathOf(mark),
                    std::filesystem::file_time_type::clock::now() - std::chrono::hours(hoursAgo));
        });
    };
    bob.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port()));
        // From a time without marks.
        Game::Current()->files.Write("before/before.txt", "{}");
    });
    // Fetched by Get, as when the player chooses a map, so it bears no mark of a room.
    bob.Get("wanted");
    for (const char* uid : {"liked", "rated", "played", "chosen", "old", "newer", "newest"})
        getForRoom(uid);
    bob.Do([] {
        // Three reasons to keep a map that a room has brought: it is a favourite, it has been
        // rated, or it is to be played next.
        AppSettings::instance->favouriteMaps = {"liked"};
        Saved::Write(AppSettings::ratedLevelsPrefKey, std::vector<std::string>{"rated"});
        *CoreSceneLoader::MapOfNextLevel = {RoomKeys::MapUID.Is("played")};
    });
    int hours = 10;
    // Counts down from 9 hours for the first to 1 for the last. Liked, rated, played and chosen
    // are thus older than old, which has 3, so age alone would take the wrong one.
    for (const char* uid :
         {"before", "wanted", "liked", "rated", "played", "chosen", "old", "newer", "newest"})
        fill(uid, --hours);
    // Chosen came for a room at first. Now the player asks for it himself, and that must count
    // from here on.
    bob.Get("chosen");
    // A room that names them again changes nothing.
    for (const char* uid : {"wanted", "chosen"})
        getForRoom(uid);
    // One more arrival for a room sets off the tidying. That goes on beside the game, hence the
    // waiting below.
    getForRoom("last");
    for (int tries = 0; tries < 5'000 && Contains(bob.Files(), "old"); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        bob.Step(0.01f);
    }
    EXPECT_THAT(bob.Files(), testing::IsSupersetOf({"before", "wanted", "liked", "rated", "played", "chosen",
                                                    "newer", "newest", "last"}));
    EXPECT_FALSE(Contains(bob.Files(), "old"));
}

// Ann has one map on two devices. The service's version replaces hers when it is newer, and what
// she has here and never sent is first kept as a second map.
TEST(MapDownload, GoesOnWithWhatItsMakerHasDoneOnAnotherDevice) {
    const TestMaps web;
    Player ann("Ann");
    web.UseIn(ann);
    const auto edit = [&](int version) {
        ann.Do([&] {
            NoteOwnMap("kite");
            PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(MapOf("kite", version))}});
        });
    };
    std::string copy;
    // Opens the map as the page of own maps does and gives the version that is on the device
    // afterwards, or 0 when the download failed. The outer copy gets the title under which her
    // work was kept, empty when there was no need.
    const auto open = [&] {
        MapList list;
        ann.Do([&] { list = MapList::Of(MapList::Tab::Mine, ""); });
        ann.Await(list);
        MapDownload map;
        ann.Do([&] {
            EXPECT_TRUE(list.Maps()->front().isOwnOnService);
            map = CommunityMapsUIController::instance->LoadOwnMap("kite");
        });
        ann.Await(map);
        int version = 0;
        ann.Do([&] { version = ReadMap("kite").version; });
        copy = map.Copy();
        return map.HasArrived() ? version : 0;
    };
    edit(2);
    // Noted as arrived, version 2 is known to the service, so 3 may replace it without a copy.
    // Version 5 below is not noted, and that is why it gets one when 6 comes.
    ann.Do([] { MapUploads::NoteArrival(ReadMap("kite")); });
    ASSERT_EQ(web.Save(ann, MapOf("kite", 3)), "OK");
    EXPECT_EQ(open(), 3);
    ann.Do([] { EXPECT_EQ(OwnMaps().size(), 1u); });
    edit(5);
    // Here 5 meets the service's 3, so hers is newer and stays.
    EXPECT_EQ(open(), 5);
    EXPECT_EQ(copy, "");
    // Both devices have gone on with it meanwhile.
    ASSERT_EQ(web.Save(ann, MapOf("kite", 6)), "OK");
    EXPECT_EQ(open(), 6);
    EXPECT_EQ(copy, "Kite Valley 2");
    ann.Do([] {
        ASSERT_EQ(OwnMaps().size(), 2u);
        // The copy holds version 5, the work from before version 6 took its place.
        EXPECT_EQ(ReadMap(OwnMaps().back()).version, 5);
    });

    edit(7);
    WebCall damage;
    ann.Do([&] {
        // These eight bytes are the start of any PNG file, with no picture after them. The service
        // takes them, but the game can't use a map that has them.
        damage = WebApi::instance->Send(
            {.path = ServicePaths::Maps,
             .query = {{"t", "saveimage"}, {"mapid", "kite"}, {"image", "thumbnail"}},
             .files = {{"myImage", "thumbnail.png", "image/png", "\x89PNG\r\n\x1A\n"}}});
    });
    ASSERT_EQ(TestMaps::Await(ann, damage), "OK");
    ASSERT_EQ(web.Save(ann, MapOf("kite", 8)), "OK");
    // Version 8 is newer than her 7 but damaged, so 7 must stay in its place, and no third map may
    // appear.
    EXPECT_EQ(open(), 7) << "what has arrived can't be used";
    ann.Do([] { EXPECT_EQ(OwnMaps().size(), 2u) << "so nothing had to be kept"; });
}

// Her version 5 was never sent and the service has 6, so the game first keeps 5 as a copy and then
// replaces it. Cancelling between the two, or after both, must leave files and answer in
// agreement.
TEST(MapDownload, TellsWhereOnesWorkIsAlsoWhenItIsCancelled) {
    using namespace std::chrono_literals;
    const TestMaps web;
    Player ann("Ann");
    web.UseIn(ann);
    ASSERT_EQ(web.Save(ann, MapOf("kite", 6)), "OK");
    for (const auto wait : {0ms, 1ms, 300ms}) {
        SCOPED_TRACE(wait.count());
        MapDownload map;
        const auto isKept = [] { return OwnMaps().size() == 2; };
        bool isCopied = false;
        ann.Do([&] {
            PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(MapOf("kite", 5))}});
            NoteOwnMap("kite");
            map = CommunityMapsUIController::instance->LoadOwnMap("kite");
        });
        for (int tries = 0; tries < 20'000 && !isCopied; ++tries) {
            std::this_thread::sleep_for(1ms);
            ann.Step(0.01f);
            ann.Do([&] { isCopied = isKept(); });
        }
        // Should the download be done already, there would be nothing left to cancel and the rest
        // would show nothing.
        ASSERT_TRUE(isCopied && !map.IsDone());
        std::this_thread::sleep_for(wait);  // it writes beside the game
        ann.Do([&] {
            CommunityMapsUIController::instance->CancelDownload();
            const MapRecords::World here = ReadMap("kite");
            const bool isReplaced = here.version == 6;
            // After 0 or 1 ms either outcome is right. After 300 ms the replacement must have
            // happened, though the game wasn't stepped meanwhile.
            EXPECT_TRUE(isReplaced || wait < 300ms);
            EXPECT_EQ(MapUploads::HasArrived(here), isReplaced);
            // If version 6 is here, the copy of 5 stays and Copy() names it. If 5 is still here,
            // the copy would be a needless double, so it is gone and Copy() is empty. In both
            // cases the download counts as not arrived.
            EXPECT_EQ(isKept(), isReplaced);
            EXPECT_EQ(map.Copy(), isReplaced ? "Kite Valley 2" : "");
            EXPECT_FALSE(map.HasArrived());
            // isKept counts two own maps, so the next round must begin with none.
            for (const std::string& uid : OwnMaps())
                DeleteMap(uid);
        });
    }
}

// She has version 4 and has sent 3. Others can only get 3, so that is what is loaded for the
// match, while her files keep 4.
TEST(MapDownload, ForAMatchOfAllIsTheVersionThatOthersCanGetOfOnesOwn) {
    const TestMaps web;
    Player ann("Ann");
    web.UseIn(ann);
    ASSERT_EQ(web.Save(ann, MapOf("kite", 3)), "OK");
    MapDownload map;
    ann.Do([&] {
        PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(MapOf("kite", 4))}});
        map = CommunityMapsUIController::instance->LoadMapForAll("kite");
    });
    ann.Await(map);
    ann.Do([&] {
        EXPECT_TRUE(map.HasArrived()) << map.Problem();
        EXPECT_EQ(CommunityMapsUIController::instance->thisWorld.version, 3);
        EXPECT_EQ(ReadMap("kite").version, 4) << "hers stays";
    });
}

// Bob has a draft of Ann's map, which is not his own. Until that very record is published, his
// draft and the published version lie side by side, and a plain Play takes the published one.
TEST(MapDownload, LeavesTheDraftOfWhoHasHelpedToBuildAMapAndPlaysWhatOthersGet) {
    const TestMaps web;
    Player ann("Ann"), bob("Bob");
    for (Player* player : {&ann, &bob})
        web.UseIn(*player);
    const auto hand = [&](int version) {
        bob.Do([&] {
            MapRecords::World map = MapOf("kite", version);
            map.terrain = ReadMap(TestMaps::Sample).terrain;
            // Tamed before MapVersion is taken, so that the version and the written file are of
            // the same record.
            TameMap(map);
            PlaceForDraft("kite", MapVersion(map))({{"kite.txt", MapRecords::World::ToJSON(map)}});
        });
    };
    // Tells both things in one number: 5 is a draft of version 5, and -10 is a version 10 that is
    // no draft.
    const auto draft = [&] {
        int version = 0;
        bob.Do([&] { version = ReadMap("kite").version * (IsDraft("kite") ? 1 : -1); });
        return version;
    };
    ASSERT_EQ(web.Save(ann, MapOf("kite", 3)), "OK");
    hand(5);
    EXPECT_EQ(bob.Play("kite"), "3");
    EXPECT_EQ(draft(), 5);
    bob.Do([] {
        EXPECT_EQ(ReadMap("kite", 3).version, 3);
        // Goes by the version that was read last. That is the published 3 here, so the answer is
        // no, although a draft is still on the device.
        EXPECT_FALSE(IsDraft("kite"));
        EXPECT_TRUE(ReadMapPicture("kite", "heights-L.png"));
        // Nobody listens on this port. The copy of version 3 that lies beside the draft must do.
        WebApi::instance->SetHost("127.0.0.1:1");
    });
    EXPECT_EQ(bob.Play("kite"), "3") << "also when nobody answers";
    web.UseIn(bob);
    hand(6);
    ASSERT_EQ(web.Save(ann, MapOf("kite", 9)), "OK");
    EXPECT_EQ(bob.Play("kite"), "9");
    EXPECT_EQ(draft(), 6) << "no download takes its place, however new it is";

    // What is published as it was handed over is a draft no more.
    hand(10);
    // Now the service has what Bob was handed, so his folder counts as the published map.
    ASSERT_EQ(web.Save(ann, MapOf("kite", 10)), "OK");
    EXPECT_EQ(bob.Play("kite"), "10");
    EXPECT_EQ(draft(), -10);
    // This folder holds the published version while a draft takes up the first one. Without a
    // draft there is no use for it.
    EXPECT_FALSE(Contains(bob.Files(), "kite.other"));
    // Handing over what is already published makes no draft of it again, but 11 does, and then the
    // published 10 is put beside it.
    hand(10);
    EXPECT_EQ(draft(), -10);
    hand(11);
    EXPECT_EQ(draft(), 11);
    bob.Do([] { EXPECT_EQ(ReadMap("kite", 10).version, 10) << "it needn't come again"; });

    // Drafts once had no mark.
    bob.Do([] {
        DeleteMap("kite");
        // Written past PlaceForDraft and so without a mark. Version 12 is not what the service
        // has, and it must still be kept like a draft.
        Game::Current()->files.Write("kite/kite.txt", MapRecords::World::ToJSON(MapOf("kite", 12)));
    });
    EXPECT_EQ(bob.Play("kite"), "10");
    EXPECT_EQ(draft(), 12);
    bob.Do([] { DeleteMap("kite"); });
    EXPECT_FALSE(Contains(bob.Files(), "kite") || Contains(bob.Files(), "kite.other"));
}

// With status 0 and no copy on the service, nobody else could get this map. LoadMapForAll has to
// send it first, which HasArrived then confirms.
TEST(MapDownload, BringsAPrivateMapThereBeforeOthersPlayIt) {
    const TestMaps web;
    Player ann("Ann");
    web.UseIn(ann);
    MapDownload map;
    ann.Do([&] {
        MapRecords::World draft = MapOf("kite", 4);
        draft.status = 0;
        PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(draft)}});
        map = CommunityMapsUIController::instance->LoadMapForAll("kite");
    });
    ann.Await(map);
    ann.Do([&] {
        EXPECT_TRUE(map.HasArrived()) << map.Problem();
        EXPECT_TRUE(MapUploads::HasArrived(ReadMap("kite")));
    });
}

/// Has pictures that are larger than they need be.
struct LavishService : Endpoint {
    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override {
        if (question["t"] == "loadimage")
            return {Answer::Good, picture};
        // Names three pictures: the view from above, the thumbnail and the heights. Only the first
        // two may be made smaller.
        return {Answer::Good, R"({"UID":"kite","version":1,"terrain":{"miniMapFileName":"above.png",)"
                              R"("thumbnailFileName":"view.png","heightMapFileNameL":"heights.png"}})"};
    }
    // Noise can hardly be compressed: 1200 x 900 points of three bytes are 3,240,000 bytes, and
    // the PNG stays near that. The generator has its default seed, so the picture is the same in
    // each run.
    std::string picture = [] {
        std::mt19937 dice;
        Image noise(1200, 900);
        for (int y = 0; y < noise.Height(); ++y)
            for (int x = 0; x < noise.Width(); ++x)
                noise.At(x, y) = {std::uint8_t(dice()), std::uint8_t(dice()), std::uint8_t(dice())};
        return noise.ToPng();
    }();
};

TEST(MapPictures, TakeLittleRoomHoweverLargeTheyAreSent) {
    LavishService service;
    // A picture that was small from the start would prove nothing below.
    ASSERT_GT(service.picture.size(), 2u << 20);
    // So many questions are allowed that the server's limit plays no part in the result.
    const HttpServer server({.port = 0, .questionsPerMinute = 1'000'000}, {{ServicePaths::Maps, &service}});
    Player bob("Bob");
    bob.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port())); });
    EXPECT_EQ(bob.Play("kite"), "1");
    bob.Do([&] {
        const DataFolder& files = Game::Current()->files;
        for (const char* name : {"kite/above.png", "kite/view.png"}) {
            EXPECT_LE(files.Read(name).size(), MapLimits::SmallPictureBytes);
            // Sent 1200 wide, kept 1024 wide. The heights are compared byte for byte instead.
            EXPECT_EQ(Image::Decode(files.Read(name), name).Width(), 1024);
        }
        EXPECT_EQ(files.Read("kite/heights.png"), service.picture) << "each pixel of the ground counts";
    });

    // Lists do without them.
    Ref<MapPictures> pictures;
    const std::vector<std::string> before = bob.Files();
    bob.Do([&] {
        pictures = CreateEmpty("Pictures")->Add<MapPictures>();
        // The first Find of a picture that isn't here asks the service for it. The answer is the
        // same huge noise, and after 300 turns of waiting no file of it may have been written.
        pictures->Find("other");
    });
    for (int tries = 0; tries < 300; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        bob.Step(0.01f);
    }
    EXPECT_EQ(bob.Files(), before);

    // Of those that are kept, the oldest go.
    constexpr int Most = (64 << 20) / (500 << 10);
    // Now small enough for a list, so that the picture of "new" is kept and sets off the tidying.
    service.picture = Image(40, 30).ToPng();
    bob.Do([&] {
        DataFolder& files = Game::Current()->files;
        const std::string large(500 << 10, 'x');
        // Number 0 is 1000 minutes old and number 199 is 801. Each has 512,000 bytes, and 64 MiB
        // are 67,108,864, so 131 fit and 36,864 bytes are left for the small new one. From old0
        // on, 69 must go.
        for (int number = 0; number < 200; ++number) {
            const std::string name = "old" + std::to_string(number) + "/thumbnail.jpg";
            files.Write(name, large);
            std::filesystem::last_write_time(
                files.PathOf(name),
                std::filesystem::file_time_type::clock::now() - std::chrono::minutes(1000 - number));
        }
        pictures->Find("new");
    });
    const auto count = [&] {
        return std::ranges::count_if(bob.Files(), [](const auto& name) { return name.starts_with("old"); });
    };
    // It tidies up beside the game, from the oldest on.
    for (int tries = 0; tries < 5000 && count() > Most; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        bob.Step(0.01f);
    }
    // The loop ends at 131 or fewer, so this also tells when too many were taken away.
    EXPECT_EQ(count(), Most);
    const std::vector<std::string> files = bob.Files();
    EXPECT_TRUE(Contains(files, "new") && Contains(files, "old199") && Contains(files, "kite"));
    EXPECT_FALSE(Contains(files, "old0"));
}

// The service refuses nothing that builds on what this device has sent before. What came from
// elsewhere in between must survive, at first by a refusal and then as a second map.
TEST(MapUploads, ReplaceNothingThatTheirMakerHasDoneOnAnotherDevice) {
    const TestMaps web;
    Player ann("Ann");
    web.UseIn(ann);
    // Puts the version on the device, sends it, and gives the number of her maps in the list
    // afterwards. A number that grows means that something was kept separately.
    const auto send = [&](int version, bool arrives = true) {
        MapUpload upload;
        ann.Do([&] {
            const MapRecords::World map = MapOf("kite", version);
            PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(map)}});
            upload = MapUploads::instance->Send(map, "");
        });
        ann.Await(upload);
        EXPECT_EQ(upload.HasArrived(), arrives);
        MapList list;
        ann.Do([&] { list = MapList::Of(MapList::Tab::Mine, ""); });
        ann.Await(list);
        std::size_t count = 0;
        ann.Do([&] { count = list.Maps()->size(); });
        return count;
    };
    send(5);
    EXPECT_EQ(send(6), 1u);
    // Nor after a while with friends who have a service of their own.
    const TestMaps elsewhere;
    elsewhere.UseIn(ann);
    send(6);
    web.UseIn(ann);
    MapRecords::World other = MapOf("kite", 7);
    other.description = "Made elsewhere";
    ASSERT_EQ(web.Save(ann, other), "OK");
    // Both are version 7 but with different descriptions, so the upload doesn't arrive and the
    // other work stays. Sending 8 then goes through and leaves the other 7 as a second map. With 9
    // it remains at two, since 8 was her own.
    EXPECT_EQ(send(7, false), 1u);
    EXPECT_EQ(send(8), 2u);
    EXPECT_EQ(send(9), 2u);
}

/// Two computers of one player, who makes a map on both. Then the service's address is written in another
/// way, as after it has moved.
class TwoDevices : public testing::Test {
protected:
    TwoDevices() {
        // The same installation text on all three makes them one player for the service.
        for (Player* device : {&desk, &sofa, &other}) {
            device->Do([] {
                Game::Current()->preferences.SetText(WebApi::installationPrefKey,
                                                     "4c1e0c4a-5a0f-4d1f-9a52-0f6d2b6a7c11");
            });
            web.UseIn(*device, "localhost");
        }
        EXPECT_TRUE(Save(desk, 1, "first"));
        EXPECT_EQ(Edit(sofa), "first");
        // Host names ignore case, so this reaches the same service under an address that differs
        // as text. What the devices have noted about earlier uploads must still hold.
        for (Player* device : {&desk, &sofa, &other})
            web.UseIn(*device, "Localhost");
        EXPECT_EQ(Edit(sofa), "first");
    }
    // Only writes to the device. The work is told by the description, so that tests can see whose
    // version has won and not just its number.
    void Keep(Player& device, int version, const std::string& work) {
        device.Do([&] {
            MapRecords::World map = MapOf("kite", version);
            map.description = work;
            PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(map)}});
        });
    }
    // True when the service has taken it. Goes through Keep, so the device has the same version as
    // the service afterwards.
    bool Save(Player& device, int version, const std::string& work) {
        Keep(device, version, work);
        MapUpload upload;
        device.Do([&] { upload = MapUploads::instance->Send(ReadMap("kite"), ""); });
        device.Await(upload);
        return upload.HasArrived();
    }
    std::vector<wsMapInfo> List(Player& device) {
        MapList list;
        device.Do([&] { list = MapList::Of(MapList::Tab::Mine, ""); });
        device.Await(list);
        std::vector<wsMapInfo> maps;
        device.Do([&] { maps = *list.Maps(); });
        return maps;
    }
    /// Which work the page of own maps opens.
    std::string Edit(Player& device) {
        const std::vector<wsMapInfo> maps = List(device);
        // Found by its id, as the list may also hold a copy that was kept.
        const auto kite = std::ranges::find(maps, "kite", &wsMapInfo::MapId);
        MapDownload map;
        device.Do([&] {
            CommunityMapsUIController& all = *CommunityMapsUIController::instance;
            // The list decides the way: a map that the service knows as one's own can be replaced
            // by its newer version, with the work here kept if need be.
            map = kite->isOwnOnService ? all.LoadOwnMap("kite") : all.LoadMapData("kite");
        });
        device.Await(map);
        EXPECT_EQ(map.Problem(), "");
        return WorkOf(device, "kite");
    }
    static std::string WorkOf(Player& device, const std::string& uid) {
        std::string work;
        device.Do([&] { work = ReadMap(uid).description; });
        return work;
    }
    /// All that the service has of this player.
    std::vector<std::string> Kept() {
        std::vector<std::string> works;
        // Asked through the third device, which never gets a map of its own, so nothing but the
        // service's maps can be in this list.
        for (const wsMapInfo& map : List(other))
            works.push_back(map.Description);
        return works;
    }

    const TestMaps web;
    Player desk{"Ann"}, sofa{"Ann"}, other{"Ann"};
};

// Each device opens the other's work before it saves, so the versions follow each other in one
// line and the service ends up with one map.
TEST_F(TwoDevices, GoOnWithTheNewestWorkThoughTheServiceHasMoved) {
    ASSERT_TRUE(Save(sofa, 2, "sofa"));
    EXPECT_EQ(Edit(desk), "sofa");
    ASSERT_TRUE(Save(desk, 3, "desk"));
    // Not sent. Version 4 is newer than the 3 on the service, so desk goes on with it, while sofa
    // can only get 3.
    Keep(desk, 4, "desk at home");
    EXPECT_EQ(Edit(desk), "desk at home");
    EXPECT_EQ(Edit(sofa), "desk");
    EXPECT_THAT(Kept(), ElementsAre("desk")) << "nothing was lost, so nothing had to be kept";
}

TEST_F(TwoDevices, KeepTheWorkThatTheOtherHasNotSeenThoughTheServiceHasMoved) {
    // It may have been in the editor since.
    ASSERT_TRUE(Save(sofa, 2, "sofa"));
    // Desk has not opened version 2 of sofa before this. Its own 3 arrives, and the service keeps
    // both works.
    ASSERT_TRUE(Save(desk, 3, "desk"));
    EXPECT_THAT(Kept(), testing::UnorderedElementsAre("desk", "sofa"));
    // Follows desk's own 3, so no third map comes of it.
    ASSERT_TRUE(Save(desk, 4, "desk again"));
    EXPECT_THAT(Kept(), testing::UnorderedElementsAre("desk again", "sofa"));
    EXPECT_EQ(Edit(sofa), "desk again");
}

// Three versions are sent while the first is still on its way. The second is overtaken by the
// third and is never sent.
TEST(MapUploads, ArriveHoweverOftenTheirMakerSaves) {
    SlowMaps web;
    Player ann("Ann");
    web.UseIn(ann);
    web.isBusy = true;
    std::vector<MapUpload> uploads;
    for (const int version : {1, 2, 3}) {
        ann.Do([&] {
            const MapRecords::World map = MapOf("kite", version);
            PlaceForOwnMap("kite")({{"kite.txt", MapRecords::World::ToJSON(map)}});
            uploads.push_back(MapUploads::instance->Send(map, ""));
        });
        // One frame after each Send, so that the first is under way before the next is asked for.
        ann.Step(0.01f);
    }
    web.isBusy = false;
    std::string arrived;
    for (const MapUpload& upload : uploads) {
        ann.Await(upload);
        // To be overtaken is no problem to report: the second upload has neither arrived nor
        // failed.
        EXPECT_FALSE(upload.Problem());
        arrived += upload.HasArrived() ? "+" : "-";
    }
    EXPECT_EQ(arrived, "+-+") << "only the newest follows the one on its way";
    EXPECT_EQ(web.Statuses().size(), 2u);
}

// Goes through the reasons why a map can't be had: no service, no answer, too new a map, an
// unknown map and an unusable id. Maps that come with the game work throughout.
TEST(MapDownload, SaysWhyThereIsNoneAndLeavesNothingBehind) {
    const TestMaps web;
    Player ann("Ann"), bob("Bob");
    EXPECT_THAT(bob.Play("kite"), HasSubstr("not on this device"));
    EXPECT_EQ(bob.Play(TestMaps::Sample), "1") << "it comes with the game";
    bob.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    EXPECT_THAT(bob.Play("kite"), HasSubstr("does not answer"));
    EXPECT_EQ(bob.Play(TestMaps::Sample), "1");

    for (Player* player : {&ann, &bob})
        web.UseIn(*player);
    MapRecords::World future = MapOf("future", 1, "Future");
    // The record asks for 1.3.0, and the players have 1.2.5.
    future.editorVersion = "1.3.0";
    ASSERT_EQ(web.Save(ann, future), "OK");
    const std::vector<std::string> before = bob.Files();
    EXPECT_EQ(bob.Play("future"), "You need to update to version 1.3.0 to play this map");
    EXPECT_THAT(bob.Play("kite"), HasSubstr("no longer there"));
    // Such ids would lead out of the folder of maps or into the one that holds a second version of
    // kite. They are refused even with a service that answers.
    for (const char* id : {"", "..", "../kite", "a/b", "kite.other"})
        EXPECT_THAT(bob.Play(id), HasSubstr("not on this device")) << id;
    EXPECT_EQ(bob.Files(), before);

    // An older copy only helps while nobody answers.
    ASSERT_EQ(web.Save(ann, MapOf("kite", 1)), "OK");
    EXPECT_EQ(bob.Play("kite"), "1");
    future = MapOf("kite", 2);
    future.editorVersion = "1.3.0";
    ASSERT_EQ(web.Save(ann, future), "OK");
    // The service answers and has something newer, so Bob is told to update instead of being given
    // version 1 without a word.
    EXPECT_THAT(bob.Play("kite"), HasSubstr("update to version 1.3.0"));
    bob.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    // Also shows that version 2, which he couldn't play, has not replaced the 1 on his device.
    EXPECT_EQ(bob.Play("kite"), "1");
}

/// Refuses at first.
class PictureService : public Endpoint {
public:
    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question&) override {
        constexpr int Refusals = 3;
        // The first three questions fail, whichever pictures they are for. The counter is atomic
        // because the server answers beside the game's thread.
        if (++asked <= Refusals)
            return {Answer::Failed, ""};
        return {Answer::Good, picture};
    }

private:
    const std::string picture = Image(700, 10).ToPng();
    std::atomic<int> asked = 0;
};

// Three things in turn: pictures come although the first questions were dropped or refused, they
// come in two sizes, and those not looked at for long are let go.
TEST(MapPictures, ComeAfterAQuickChangeOfTabsAndARefusalAndMakeRoomForOthers) {
    PictureService service;
    const HttpServer server({.port = 0}, {{ServicePaths::Maps, &service}});
    Player bob("Bob");
    Ref<MapPictures> pictures;
    // Find gives nothing while a picture is still missing and asks for it, so calling this again
    // and again is how all twelve come. It asks for each one even after one was missing.
    const auto show = [&] {
        constexpr int Tiles = 12;
        int seen = 0;
        for (int map = 0; map < Tiles; ++map)
            seen += pictures->Find("map" + std::to_string(map)) ? 1 : 0;
        return seen == Tiles;
    };
    bob.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port()));
        pictures = CreateEmpty("Pictures")->Add<MapPictures>();
        show();
        // Right after the questions were put, as when somebody leaves a tab at once. The loop
        // below must be able to ask for the same pictures again.
        pictures->Forget();
    });
    bool areAllSeen = false;
    for (int tries = 0; tries < 5'000 && !areAllSeen; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        bob.Step(0.01f);
        bob.Do([&] { areAllSeen = show(); });
    }
    EXPECT_TRUE(areAllSeen);

    const auto widthOf = [&](const std::string& uid, MapPictures::Size size) {
        std::shared_ptr<const Image> picture;
        for (int tries = 0; tries < 5'000 && !picture; ++tries) {
            bob.Do([&] { picture = pictures->Find(uid, size); });
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            bob.Step(0.01f);
        }
        return picture ? picture->Width() : 0;
    };
    // The service sends 700. A small one is brought down to 540, and a large one keeps its width.
    EXPECT_EQ(widthOf("map1", MapPictures::Size::Small), 540);
    EXPECT_EQ(widthOf("map1", MapPictures::Size::Large), 700);
    // A weak pointer doesn't keep the picture alive, so it expires once MapPictures itself has let
    // go of it. The hundred others are there to push it out.
    std::weak_ptr<const Image> old;
    bob.Do([&] { old = pictures->Find("map0"); });
    for (int map = 0; map < 100; ++map)
        EXPECT_GT(widthOf("other" + std::to_string(map), MapPictures::Size::Small), 0);
    EXPECT_TRUE(old.expired());
}

// Bob first lists without a service, then with one that has a public and a private map of Ann, and
// at last with one that no longer answers.
TEST(MapList, ShowsWhatATabAsksForAndWithoutAServiceWhatIsHere) {
    const TestMaps web;
    Player ann("Ann"), bob("Bob");
    const auto titles = [](Player& player, MapList::Tab tab, const char* kind = MapList::Coop) {
        MapList list;
        player.Do([&] { list = MapList::Of(tab, kind); });
        player.Await(list);
        std::vector<std::string> titles;
        player.Do([&] {
            const auto maps = list.Maps();
            // A list that failed gives the text of its problem as the only title, so that one
            // comparison covers both outcomes.
            if (!maps)
                titles.push_back(maps.Problem().Text());
            else
                for (const wsMapInfo& map : *maps)
                    titles.push_back(map.MapName);
        });
        return titles;
    };
    using enum MapList::Tab;
    // One that is nowhere yet, one that comes with the game, and one that is never found. Without
    // a service only the second can be shown. Later kite appears before it, in the order of this
    // list.
    bob.Do([] { AppSettings::instance->favouriteMaps = {"kite", TestMaps::Pick, "gone"}; });
    EXPECT_EQ(titles(bob, Picks).size(), 12);
    EXPECT_EQ(titles(bob, Picks, MapList::Versus).size(), 3);
    EXPECT_THAT(titles(bob, Favourites), ElementsAre("The Ribs"));
    EXPECT_THAT(titles(bob, New), ElementsAre("The game's server does not answer."));

    for (Player* player : {&ann, &bob})
        web.UseIn(*player);
    MapRecords::World secret = MapOf("secret", 1, "Secret");
    // A private map, which Ann sees among her own, and which is missing from the maps that Bob
    // gets by her name.
    secret.status = 0;
    ASSERT_EQ(web.Save(ann, MapOf("kite", 3)), "OK");
    ASSERT_EQ(web.Save(ann, secret), "OK");
    EXPECT_EQ(titles(bob, New).front(), "Kite Valley");
    EXPECT_THAT(titles(bob, Favourites), ElementsAre("Kite Valley", "The Ribs"));
    EXPECT_THAT(titles(ann, Mine), testing::UnorderedElementsAre("Kite Valley", "Secret"));
    EXPECT_THAT(titles(bob, Mine), IsEmpty());
    bob.Do([] {
        NoteOwnMap("draft");
        Game::Current()->files.Write("draft/draft.txt", R"({"title": "Draft", "mainGameMode": "Conquer"})");
    });
    EXPECT_THAT(titles(bob, Mine), ElementsAre("Draft"));
    // Not on the service, only on this device, and yet a favourite like the others. Being the last
    // added, it comes last.
    bob.Do([] { AppSettings::instance->favouriteMaps.push_back("draft"); });
    EXPECT_THAT(titles(bob, Favourites), ElementsAre("Kite Valley", "The Ribs", "Draft"));
    // Without an answer the tab still shows the maps that are here. This tells that the list may
    // be incomplete, so that it isn't taken for all there is.
    const auto isMissingAnswer = [&] {
        MapList list;
        bob.Do([&] { list = MapList::Of(Mine, ""); });
        bob.Await(list);
        return list.MissingAnswer().has_value();
    };
    EXPECT_FALSE(isMissingAnswer());
    bob.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    EXPECT_THAT(titles(bob, Mine), ElementsAre("Draft"));
    EXPECT_TRUE(isMissingAnswer());
    web.UseIn(bob);

    const auto mapsOfAnn = [&](const MapList::Kind& kind) {
        MapList list;
        bob.Do([&] { list = MapList::OfAuthor("Ann", kind); });
        bob.Await(list);
        std::size_t count = 0;
        bob.Do([&] { count = list.Maps()->size(); });
        return count;
    };
    EXPECT_EQ(mapsOfAnn(MapList::Coop), 1);
    EXPECT_EQ(mapsOfAnn(MapList::Versus), 0);
}

// Both records say Ann, and she is called Anna now. Her present name must stand on the map that is
// also on the service as well as on the draft that is only here.
TEST(MapList, NamesTheAuthorOfOwnMapsAsHeIsCalledNow) {
    const TestMaps web;
    Player ann("Ann");
    web.UseIn(ann);
    ann.Do([] {
        for (const std::string uid : {"kite", "draft"})
            PlaceForOwnMap(uid)({{uid + ".txt", R"({"title": "Kite Valley", "createdBy": "Ann"})"}});
        CoreUser::instance->CurrentUser.UserName = "Anna";
    });
    ASSERT_EQ(web.Save(ann, MapOf("kite", 3)), "OK");
    MapList list;
    ann.Do([&] { list = MapList::Of(MapList::Tab::Mine, ""); });
    ann.Await(list);
    ann.Do([&] {
        const auto maps = list.Maps();
        // Kite is both here and on the service and must be listed once, which makes two with the
        // draft.
        ASSERT_TRUE(maps && maps->size() == 2);
        for (const wsMapInfo& map : *maps)
            EXPECT_EQ(map.UserName, "Anna") << map.MapId;
    });
}

// An Escort has Protect as its main mode, and only protectMode in the record tells the difference.
// A map without a record here is therefore called by what the list says.
TEST(MapList, CallsAnEscortSoWhereTheRecordIsHere) {
    Player ann("Ann");
    ann.Do([] {
        for (const char* kind : {"Escort", "Payload"}) {
            MapRecords::World map = MapOf(kind, 1);
            map.mainGameMode = "Protect";
            map.gameplayParameters.protectMode = kind;
            PlaceForOwnMap(kind)({{std::string(kind) + ".txt", MapRecords::World::ToJSON(map)}});
        }
        const auto called = [](const char* uid, const char* mode) {
            return ModeOnPage({.MapId = uid, .MapType = mode});
        };
        EXPECT_EQ(called("Escort", "Protect"), "Escort");
        EXPECT_EQ(called("Payload", "Protect"), "Protect");
        EXPECT_EQ(called("elsewhere", "Protect"), "Protect");
        EXPECT_EQ(called("elsewhere", "Defense"), LocalizationManager::GetText("Defense"));
    });
}

// The doubled comma makes the file unreadable. Her map must be listed all the same, marked as
// damaged, as otherwise it would seem to have vanished.
TEST(MapList, TellsOfOwnMapsThatAreDamaged) {
    Player ann("Ann");
    MapList list;
    ann.Do([&] {
        PlaceForOwnMap("kite")({{"kite.txt", R"({"title": "Kite Valley",, "version": 3})"}});
        list = MapList::Of(MapList::Tab::Mine, "");
    });
    ann.Await(list);
    ann.Do([&] {
        const auto maps = list.Maps();
        ASSERT_TRUE(maps && maps->size() == 1);
        EXPECT_TRUE(maps->front().isDamaged);
        EXPECT_EQ(maps->front().MapName, "Damaged map");
    });
}

/// Anybody can run one.
class BrokenService : public Endpoint {
public:
    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override {
        ++asked;
        constexpr Answer::Status Odd[]{Answer::Failed, Answer::Unknown, Answer::TooOften};
        // Chooses by the kind of question: the record, a picture, or else a list. While isBroken
        // is false, it goes out unchanged.
        std::string text = question["t"] == "load" ? record : question["t"] == "loadimage" ? picture : list;
        if (!isBroken)
            return {Answer::Good, text};
        // Mostly signs that mean something in JSON or in a path, and one byte that no UTF-8 text
        // contains.
        constexpr std::string_view Signs = "[]{}\":,\\u0-.\xFF\n ../";
        // Overwrites none, one or two signs. One answer in nine is also cut short, and one in nine
        // bears a status of failure. About a quarter, 1/3 x 8/9 x 8/9, stay whole, so that good
        // and bad answers mix.
        for (std::size_t change = dice() % 3; change > 0; --change)
            text[dice() % text.size()] = Signs[dice() % Signs.size()];
        if (dice() % 9 == 0)
            text.resize(dice() % text.size());
        return {dice() % 9 == 0 ? Odd[dice() % std::size(Odd)] : Answer::Good, text};
    }

    std::string record, picture, list;
    std::atomic<int> asked = 0;
    std::atomic<bool> isBroken = true;

private:
    std::mt19937 dice;
};

// Five hundred times a map and a list are asked for from a service that answers with damaged text.
// Some must get through, and none may write outside its map's folder or bring an id with a slash
// into a list.
TEST(MapDownload, NothingThatABrokenServiceSaysDoesHarm) {
    BrokenService service;
    const HttpServer server({.port = 0, .questionsPerMinute = 1'000'000}, {{ServicePaths::Maps, &service}});
    Player bob("Bob");
    bob.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port()));
        const auto names = [](const char* name) { return std::string("\"") + name + "\":\"../"; };
        // One picture is named with a way out of the folder, one with the record's own file name,
        // and one with an absolute path. One target stands at a position far beyond any ground.
        service.record = R"({"UID":"kite","title":"Kite","mainGameMode":"Defense","version":2,"terrain":{)" +
                         names("thumbnailFileName") + R"(a.png","miniMapFileName":"kite.txt",)" +
                         R"("heightMapFileNameL":"heights.png","splatMapFileNameL":"/tmp/b.png"},)" +
                         R"("stages":[{"Targets":[{"UID":"gate","Position":{"x":1e9,"y":0,"z":-1}}]}]})";
        service.picture = Image(8, 8).ToPng();
        service.list = R"([{"MapId":"../kite","MapName":"<b>Kite","NumRatings":3},)"
                       R"({"MapId":"kite","MapName":"Kite","MapType":"Defense","Awards":"9"}])";
    });
    const std::vector<std::string> before = bob.Files();
    service.isBroken = false;
    // Undamaged at first: the map arrives despite these names, and kite.txt still holds the
    // record.
    EXPECT_EQ(bob.Play("kite"), "2") << "no picture takes the record's place";
    service.isBroken = true;
    bob.Do([] { DeleteMap("kite"); });
    int arrived = 0, listed = 0;
    for (int round = 0; round < 500; ++round) {
        arrived += bob.Get("kite").HasArrived();
        // Otherwise a copy from an earlier round could take the place of what should come in the
        // next.
        bob.Do([] { DeleteMap("kite"); });
        MapList list;
        bob.Do([&] { list = MapList::Of(MapList::Tab::New, MapList::Coop); });
        bob.Await(list);
        bob.Do([&] {
            if (const auto maps = list.Maps())
                for (const wsMapInfo& map : *maps)
                    listed += map.MapId.find('/') == std::string::npos ? 1 : 1'000'000;
        });
    }
    EXPECT_GT(service.asked, 1000);
    // If nothing arrived, the damage would have been so great that the rest was never tried.
    EXPECT_GT(arrived, 5);
    EXPECT_GT(listed, 5);
    EXPECT_LT(listed, 1'000'000);
    EXPECT_EQ(bob.Files(), before);
}

// A thousand pictures in groups of fifty. A refused or unreadable one must not block the next, nor
// leave a file.
TEST(MapPictures, OfABrokenServiceDoNoHarm) {
    constexpr int Pictures = 1000, AtOnce = 50;
    BrokenService service;
    service.picture = Image(40, 30, {200, 100, 50}).ToPng();
    service.record = service.list = "-";
    const HttpServer server({.port = 0, .questionsPerMinute = 1'000'000}, {{ServicePaths::Maps, &service}});
    Player bob("Bob");
    Ref<MapPictures> pictures;
    int arrived = 0;
    bob.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port()));
        pictures = CreateEmpty("Pictures")->Add<MapPictures>();
        pictures->Arrived.Listen([&](const std::string&) { ++arrived; });
    });
    const std::vector<std::string> before = bob.Files();
    for (int first = 0; first < Pictures; first += AtOnce) {
        bob.Do([&] {
            for (int map = first; map < first + AtOnce; ++map)
                pictures->Find("map" + std::to_string(map));
        });
        for (int tries = 0; tries < 5'000 && service.asked < first + AtOnce; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            bob.Step(0.01f);
        }
        // Exactly one question for each picture so far. Fewer would mean that broken answers hold
        // up those that wait.
        ASSERT_EQ(service.asked, first + AtOnce) << "it hangs";
    }
    // The last group has been asked for but perhaps not yet read and written.
    for (int tries = 0; tries < 200; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        bob.Step(0.01f);
    }
    EXPECT_GT(arrived, Pictures / 10);
    EXPECT_LT(arrived, Pictures);
    // Only what can be shown is kept, each beside its map.
    EXPECT_EQ(bob.Files().size(), before.size() + std::size_t(arrived));
    // Each folder was made for its picture, so there is nothing else in it, not even a
    // half-written file.
    for (const std::string& folder : bob.Files())
        if (folder.starts_with("map"))
            EXPECT_THAT(bob.Files(folder), ElementsAre("thumbnail.jpg"));
}

/// Has a newer version for everybody who asks. All its parts say which one it is.
class RestlessService : public Endpoint {
public:
    // Spreads the version over two channels, low byte first: 300 becomes 44 and 1. A picture thus
    // tells which version it belongs to, up to 65,535.
    static Pixel PixelOf(int version) {
        return {static_cast<std::uint8_t>(version), static_cast<std::uint8_t>(version >> 8)};
    }
    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question& question) override {
        if (question["t"] == "loadimage")
            return {Answer::Good, Image(64, 64, PixelOf(asked / 2)).ToPng()};
        // The game looks again whether it is still the same.
        const int version = asked++ / 2;
        return {Answer::Good, R"({"UID":"kite","version":)" + std::to_string(version) +
                                  R"(,"terrain":{"miniMapFileName":"a","thumbnailFileName":"b"}})"};
    }

private:
    int asked = 2;
};

constexpr const char* PortOfRestless = "KELTARS_RESTLESS_PORT";

/// A process of its own, for the test below.
TEST(KilledDownload, DISABLED_GoesOnForEver) {
    // Disabled, so that an ordinary run leaves it out, as it never ends by itself. It learns the
    // port from its environment and downloads one version after the other until it is killed.
    Player bob("Bob");
    bob.Do([] {
        WebApi::instance->SetHost(std::string("127.0.0.1:") + std::getenv(PortOfRestless));
        std::printf("DATA %s\n", Game::Current()->files.PathOf("").c_str());
        // Output to a pipe is held back in a buffer, and the other process waits for this text
        // before it goes on.
        std::fflush(stdout);
    });
    while (true)
        bob.Get("kite");
}

// Kills a game in the midst of replacing a map, eight times at different moments. The folder must
// then hold one version whole, never parts of two.
TEST(KilledDownload, LeavesTheOldMapOrTheNewOne) {
    RestlessService service;
    const HttpServer server({.port = 0, .questionsPerMinute = 1'000'000}, {{ServicePaths::Maps, &service}});
    // Set before popen, as the new process inherits the environment of this moment.
    setenv(PortOfRestless, std::to_string(server.Port()).c_str(), 1);
    for (int round = 0; round < 8; ++round) {
        // What a killed game leaves behind goes with this.
        const TemporaryFolder ground;
        // The shell prints its process number, and exec puts env and then this same test program
        // in its place under that number, so the kill below hits the game itself. The two GTEST
        // variables are taken out, because a run that is split into shards could otherwise leave
        // out the one test that is wanted.
        FILE* game = popen(
            ("echo $$; TMPDIR=" + ground.Path() + " exec env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX " +
             std::filesystem::read_symlink("/proc/self/exe").string() +
             " --gtest_also_run_disabled_tests --gtest_filter=*GoesOnForEver")
                .c_str(),
            "r");
        int process = 0;
        ASSERT_EQ(std::fscanf(game, "%d", &process), 1);
        char line[1000] = "";
        // The test framework prints lines of its own before the one with the data folder.
        while (std::fgets(line, sizeof line, game) && !std::string_view(line).starts_with("DATA ")) {
        }
        ASSERT_TRUE(std::string_view(line).starts_with("DATA ")) << line;
        // Cuts off the five signs of "DATA " and the end of the line: in "DATA /tmp/x" the line
        // ends at 11, and 11 - 5 gives the six signs of /tmp/x.
        const std::string place(line + 5, std::strcspn(line, "\n") - 5);
        // From the first map on, each download puts a newer one in its place.
        for (int tries = 0; tries < 60'000 && !std::filesystem::exists(place + "/kite"); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // From 0 to 259 ms in steps of 37, so that each round stops the game at another stage.
        std::this_thread::sleep_for(std::chrono::milliseconds(37 * round));
        // SIGKILL can't be caught, so the game has no chance to tidy up. pclose then waits for its
        // end, after which nothing writes to the folder.
        kill(process, SIGKILL);
        pclose(game);

        const DataFolder data(place);
        // The record and its two pictures, with no leftovers of a download that was cut off.
        ASSERT_EQ(data.List("kite").size(), 3);
        const int version = Json::parse(data.Read("kite/kite.txt")).at("version");
        // The record tells its version, and the colour of both pictures must tell the same one.
        for (const char* name : {"kite/a", "kite/b"})
            EXPECT_EQ(Image::Decode(data.Read(name), name).At(0, 0), RestlessService::PixelOf(version));
    }
}

}  // namespace

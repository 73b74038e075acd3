/*
 * Lets guests wreck a map that Ann has opened to others, and checks that her work survives, in her
 * editor or as a numbered copy on her disk. Each test starts with her flat valley, ten rocks, and
 * Ben and Mal in the room. Several then send guests away, let Ann change something and have a
 * guest come again, because it is what she had at that moment that must be found later. MapsOnDisk
 * sums up the disk in a line for each title.
 */
#include <gmock/gmock.h>

#include <map>
#include <string>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/editor/TestMaker.h"
#include "game/editor/ground/SavedGround.h"

using testing::_;
using testing::ElementsAre;
using testing::Pair;

namespace {

/// Ann edits a map that all may join. Mal's game sends what it likes, past the checks of his own copies.
class StrangersInEditor : public testing::Test {
protected:
    void SetUp() override {
        maker.OpensFlatMap(GameType::Defense, [](const std::string& uid) { EditOwnMapTogether(uid); });
        // The x runs from 0 to 45 in steps of 5. These ten are the "10 rocks" in the texts that
        // MapsOnDisk gives below.
        for (int rock = 0; rock < 10; ++rock)
            maker.Finds("rock " + std::to_string(rock), "Crag 2", {float(5 * rock), 0, 10});
        ben = &Join("Ben");
        mal = &Join("Mal");
    }
    Story::Player& Join(const std::string& name) {
        Story::Player& guest = maker.story.Add(name);
        // The last wait gives Ann's game time to react to the newcomer before a test goes on.
        EXPECT_TRUE(guest.Plays(
            "press Editor \n press \"Tabs/Open now\" \n press Ann \n until scene is WorldEditor \n"
            "until health > 0 \n wait 2"));
        return guest;
    }
    static void Leave(Story::Player& guest) {
        guest.game.Do([] { WorldEditor::instance->Leave(); });
        EXPECT_TRUE(guest.Plays("until scene is MainMenu \n wait 1"));
    }
    static int Things() { return int(FindAll<EditorActor>().size()); }

    MapMaker maker;
    Story::Player &ann = maker.ann, *ben = nullptr, *mal = nullptr;
};

TEST_F(StrangersInEditor, EndNothingThatOthersHaveMade) {
    const int before = ann.Ask(Things);
    mal->game.Do([] {
        RoomClient& client = network->Client();
        // Each thing is attacked in three ways: by taking it over, by destroying it as if it were
        // his, and by asking the master to end it.
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
            const int view = thing->object.Get<NetworkView>()->id;
            client.SetOwner(view, client.Room().Me().number);
            client.Destroy(view);
            client.CallMaster(view, "AskForEnd", {});
        }
    });
    maker.story.peers.Run(2);
    EXPECT_EQ(ann.Ask(Things), before);
}

/// Those that lie on the disk, by their titles: how many waves and rocks each has, and how high its hill is.
std::map<std::string, std::string> MapsOnDisk() {
    std::map<std::string, std::string> maps;
    for (const std::string& uid : OwnMaps()) {
        const MapRecords::World map = ReadMap(uid);
        // This is the spot that Mal lowers below, so a hill that he has flattened no longer counts
        // as one.
        const float height = ReadGround(map).HeightAt({0.5f, 1});
        maps[map.title] = std::to_string(map.stages[0].Waves.waves.size()) + " waves, " +
                          std::to_string(map.standardActors.size()) + " rocks" +
                          (height > 0.1f ? ", a hill" : "");
    }
    return maps;
}

TEST_F(StrangersInEditor, LeaveTheMakerAllThatWasThereBeforeTheyCame) {
    Leave(*ben);
    Leave(*mal);
    // She doesn't save it.
    maker.RaisesHill({}, 0.3f);
    ann.game.Do([] {
        const Wave wave{.name = "Mine", .enemyTypes = {"Spider"}, .enemiesToSpawn = 3};
        MapDraft::instance->Change("stages/0/Waves/waves", std::vector<Wave>{wave, wave});
    });
    for (int visit = 0; visit < 3; ++visit) {
        Story::Player& guest = Join("Mal");
        guest.game.Do([] {
            // Mal empties the waves and lowers the hill with 60 touches in one stroke, then saves,
            // so that the damage reaches Ann's own file and not just her open map.
            MapDraft::instance->Change("stages/0/Waves/waves", std::vector<Wave>());
            GroundDraft& ground = *GroundDraft::instance;
            for (int touch = 0; touch < 60; ++touch)
                ground.Touch(
                    {.kind = GroundDab::Kind::Lower, .place = {0.5f, 1}, .radius = 1, .force = 0.1f});
            ground.EndStroke();
            WorldEditor::instance->Save();
        });
        EXPECT_TRUE(ann.SeesOnDisk([] { return MapsOnDisk()["Valley"] == "0 waves, 10 rocks"; }));
        Leave(guest);
        const std::map<std::string, std::string> maps = ann.Ask(MapsOnDisk);
        // ElementsAre allows exactly these three titles, in the order of the map's keys. As it
        // holds after each of the three visits, a later visit may not add another copy. What
        // Valley 2 holds is left open.
        EXPECT_THAT(maps, ElementsAre(Pair("Valley", "0 waves, 10 rocks"), Pair("Valley 2", _),
                                      Pair("Valley 3", "2 waves, 10 rocks, a hill")))
            << "visit " << visit;
    }
}

TEST_F(StrangersInEditor, LeaveTheMakerAllThatWasThereAlsoWhenTheyComeWhileItIsTried) {
    Leave(*ben);
    Leave(*mal);
    maker.RaisesHill({}, 0.3f);
    ann.game.Do([] { WorldEditor::instance->Play(); });
    ASSERT_TRUE(ann.SeesOnDisk([] { return Game::Current()->scenes.Active().Name() == "WorldBuilder"; }));
    Story::Player& guest = maker.story.Add("Mal");
    ASSERT_TRUE(guest.Plays("press \"Join a game\" \n press Ann \n until scene is WorldBuilder"));
    // Mal has come into the match, not into the editor. He gets there along with Ann when she goes
    // back, and that has to count as his coming, too.
    ann.game.Do([] { EditOwnMap(PlayedOwnMap()); });
    ASSERT_TRUE(guest.Plays("until scene is WorldEditor \n until health > 0"));
    // No step here touches the waves, so the five are those with which the map was made.
    EXPECT_TRUE(ann.SeesOnDisk([] { return MapsOnDisk()["Valley 3"] == "5 waves, 10 rocks, a hill"; }));
}

TEST_F(StrangersInEditor, LeaveTheMakerAllThatWasThereAlsoWhenAFriendHelps) {
    // Ben stays, so Ann isn't alone when Mal comes again. A copy is due all the same.
    Leave(*mal);
    maker.RaisesHill({}, 0.3f);
    Join("Mal");
    EXPECT_TRUE(ann.SeesOnDisk([] { return MapsOnDisk()["Valley 3"] == "5 waves, 10 rocks, a hill"; }));
}

TEST_F(StrangersInEditor, LeaveAMakerWhoHasBegunToMendTheMapItsCopyWhenTheNextOneComes) {
    Leave(*ben);
    Leave(*mal);
    maker.RaisesHill({}, 0.3f);
    Join("Mal");
    const auto isKept = [] { return MapsOnDisk()["Valley 3"] == "5 waves, 10 rocks, a hill"; };
    ASSERT_TRUE(ann.SeesOnDisk(isKept));
    // Ann goes on with her map after the copy was made. When Eve comes, the copy with five waves
    // must still be there and not be replaced by this one with a single wave.
    ann.game.Do(
        [] { MapDraft::instance->Change("stages/0/Waves/waves", std::vector<Wave>{{.name = "Mine"}}); });
    Join("Eve");
    EXPECT_TRUE(ann.Ask(isKept));
}

TEST_F(StrangersInEditor, GetFewAnswersToWhatMakesNoSense) {
    // 900 frames with 15 calls are 13,500 calls in ten seconds. With less than 500,000 bytes
    // coming back, that leaves about 37 bytes for a call, too little to send the whole thing as an
    // answer to each.
    constexpr int Frames = 90 * 10, CallsInFrame = 15;
    const auto rock = [] { return FindByName("rock 3")->Get<EditorActor>(); };
    const std::size_t before = maker.story.peers.BytesReceived(mal->game);
    for (int frame = 0; frame < Frames; ++frame) {
        mal->game.Do([&] {
            // By turns a text that is no JSON and an object without any fields.
            for (int call = 0; call < CallsInFrame; ++call)
                network->Client().CallMaster(rock()->object.Get<NetworkView>()->id, "AskForChange",
                                             {std::string(call % 2 == 0 ? "x" : "{}"), 0});
        });
        maker.story.peers.Run(1 / 90.0f);
    }
    EXPECT_LT(maker.story.peers.BytesReceived(mal->game) - before, 500'000u);

    // Who has asked for much in vain still follows the others.
    ben->game.Do([&] {
        MapThing wanted = rock()->Thing();
        wanted.actor.Team = 1;
        for (int call = 0; call < 300; ++call)
            rock()->Change(wanted);
    });
    ann.game.Do([&] {
        MapThing wanted = rock()->Thing();
        wanted.actor.Position.x = 33;
        rock()->Change(wanted);
    });
    // Rock 3 began at x = 15. Ben must see Ann's 33 within two seconds although he has just sent
    // 300 requests of his own.
    EXPECT_TRUE(ben->Sees([&] { return rock()->Thing().actor.Position.x == 33; }, 2));
}

}  // namespace

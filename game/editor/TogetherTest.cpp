/*
 * Runs several games side by side in one Story and checks that those who build together have the
 * same map: in the editor, in a match, on the way between them, and on their disks once the host
 * is gone. Most fixtures build on EditorTogether, where Host makes the map and notes its uid, and
 * Guest joins by pressing Ann, so the host has to be called Ann and come first. A test acts in one
 * game, lets time pass with Run or waits with Sees or SeesOnDisk, and then asks the other games
 * what they have. A host who vanishes is played by removing her game.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <future>
#include <sstream>
#include <thread>

#include "engine/data/DataFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/paths/Paths.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/testing/FullDisk.h"
#include "engine/time/SideThreads.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/KeptMaps.h"
#include "game/editor/draft/LostWork.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/pages/ActorEditorUI.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/pages/EditorMenuPage.h"
#include "game/editor/script/GateCount.h"
#include "game/editor/script/WaveDifficulties.h"
#include "game/editor/sharing/SharingUI.h"
#include "game/editor/things/Company.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/ThingGroup.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/TestMatch.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/DisconnectAlertUIController.h"
#include "game/online/maps/MapParcel.h"
#include "game/online/service/Reachability.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Overflow.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

class EditorTogether : public testing::Test {
protected:
    // Messages take a tenth of a second and one in twenty is lost. What one player does is
    // therefore not there for the others at once, and a test has to wait before it compares.
    EditorTogether() { story.peers.Weather() = {.delay = 0.1f, .loss = 0.05f}; }

    /// Makes a map, and opens it in a room.
    Story::Player& Host(const std::string& name) {
        Story::Player& host = story.Add(name);
        // Pressing Others is what lets guests in. Without it the map opens for its maker alone.
        EXPECT_TRUE(
            host.Plays("press Editor \n press \"New map/Name\" \n type Valley \n"
                       "press \"New map/Others\" \n press \"New map/Create\""));
        EXPECT_TRUE(host.Plays("until scene is WorldEditor \n until health > 0"));
        // Takes the first of the host's maps, so this is meant for a player who has no other map
        // yet.
        uid = host.Ask([] { return OwnMaps().at(0); });
        return host;
    }
    Story::Player& Guest(const std::string& name, Story::Gear gear = Story::Gear::Mouse) {
        Story::Player& guest = story.Add(name, gear);
        EXPECT_TRUE(guest.Plays(
            "press Editor \n press \"Tabs/Open now\" \n press Ann \n until scene is WorldEditor \n"
            "until health > 0"));
        // The scene is there before the map is. Without this wait a test could change a draft that
        // isn't open. The ground may come later still, and tests that need it wait for it
        // themselves.
        EXPECT_TRUE(guest.Sees([] { return MapDraft::instance->IsOpen(); }));
        return guest;
    }
    std::string Record(Story::Player& player) {
        // Reads the raw text of the record under the host's uid in this player's own files, so
        // that equal results mean equal files and not just equal maps.
        return player.Ask([&] {
            const std::string name = uid + "/" + uid + ".txt";
            return Game::Current()->files.Read(name);
        });
    }
    static std::string Land() {
        // Sorted by key, so the order in which a game finds its things doesn't matter. The key has
        // the list and x in hundredths besides the UID, which keeps things apart that share a UID.
        // The text has the whole thing and where it is seen, in thousandths: x = 1.5 gives 150 in
        // the key and 1500 in the text. So a thing whose record is right but which is shown
        // elsewhere makes a difference, too.
        std::map<std::string, std::string> things;
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
            const Vector3 seen = thing->transform.Position();
            things[thing->Thing().actor.UID + std::string(NameOf(thing->Thing().list)) +
                   std::to_string(int(thing->Thing().actor.Position.x * 100))] =
                ToJson(thing->Thing()) + std::to_string(int(seen.x * 1000)) + "," +
                std::to_string(int(seen.z * 1000));
        }
        std::string text;
        for (const auto& [name, thing] : things)
            text += thing + "\n";
        return text;
    }
    static Ref<EditorActor> Rock() {
        // Takes the first Prop of any kind, whichever that is in this game. An empty result when
        // there is none lets tests use it as a question, too.
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().actor.Type == "Prop")
                return thing;
        return {};
    }
    void PlaysAndComesBack(Story::Player& host, const std::vector<Story::Player*>& all) {
        host.game.Do([] { WorldEditor::instance->Play(); });
        // Everybody has to be in the match before the host turns back, or the way back would begin
        // while somebody is still on the way there. A failed ASSERT leaves this method but not the
        // test that called it.
        for (Story::Player* player : all)
            ASSERT_TRUE(player->Plays("until scene is WorldBuilder \n until health > 0"));
        host.game.Do([] { EditOwnMap(PlayedOwnMap()); });
        for (Story::Player* player : all) {
            ASSERT_TRUE(player->Plays("until scene is WorldEditor \n until health > 0"));
            // The map and its ground open separately, and deeds can touch either, so both are
            // awaited.
            ASSERT_TRUE(player->SeesOnDisk(
                [] { return MapDraft::instance->IsOpen() && GroundDraft::instance->IsOpen(); }));
        }
        story.peers.Run(1);
    }
    static void Move(float x) {
        const Ref<EditorActor> rock = Rock();
        // Goes the way of a hand: take, move, let go. There must be a rock, as it isn't checked
        // here.
        rock->BeginCarry();
        rock->transform.SetPosition(rock->transform.Position() + Vector3{x, 0, 0});
        rock->EndCarry();
    }

    Story story;
    std::string uid;
};

// Goes through the life of a room: two players pull at one rock, guests change the title, music
// and picture, one saves, and then the host vanishes. Before that all must have the same land and
// files; afterwards those who built must have a map of their own, and those who just looked in
// must have none.
TEST_F(EditorTogether, LeavesAllWithTheSameMapAlsoWhenItsMasterGoes) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ben.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    ASSERT_TRUE(ann.Sees([] { return bool(Rock()); }));
    // Both take the same rock at once, again and again.
    for (int round = 0; round < 5; ++round) {
        ann.game.Do([] { Move(0.05f); });
        ben.game.Do([] { Move(-0.02f); });
        // Less than the delay of 0.1, so the next round begins while the moves of this one are
        // still on their way and cross each other.
        story.peers.Run(0.07f);
    }
    ann.game.Do([] { MapDraft::instance->Change("title", std::string("Ours")); });
    // A guest chooses the music, and takes the map's picture.
    ben.game.Do([] {
        MapDraft::instance->Change("calmMusic", std::string("Frozen_Intro_Loop"));
        MapPhotos::instance->object.Get<NetworkView>()->Call(To::Master, "AskForPhoto",
                                                             {Image(962, 607, {90, 20, 10}).ToJpeg()});
    });
    // Both of Ben's wishes have to take effect at Ann: the calm music that he chose is what her
    // manager plays for the desert, and his picture has been accepted.
    ASSERT_TRUE(ann.Sees([] {
        return LevelMusicManager::instance->GetMusicTrack("desert")->track.name == "music/snow" &&
               MapPhotos::instance->Taken();
    }));
    // Who has only helped for a while leaves the map to her.
    Story::Player& dan = Guest("Dan");
    dan.game.Do([] { WorldEditor::instance->Leave(); });
    EXPECT_TRUE(dan.Plays("until scene is MainMenu \n wait 1"));
    // Dan has changed nothing, so no copy of the map may turn up among his own.
    EXPECT_TRUE(dan.Ask([] { return OwnMaps().empty(); }));
    Story::Player &cleo = Guest("Cleo"), &eve = Guest("Eve");
    cleo.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    // Time for lost messages to be sent again, so that the lands are compared at rest.
    story.peers.Run(3);
    const std::string land = ann.Ask(Land);
    EXPECT_EQ(ben.Ask(Land), land);
    EXPECT_EQ(cleo.Ask(Land), land);

    ben.game.Do([] { WorldEditor::instance->Save(); });
    // A guest's wish to save is carried out by the host, so it is her draft that must run out of
    // changes. The files reach the guests after that, hence the second wait before the records are
    // compared.
    ASSERT_TRUE(ann.SeesOnDisk([] { return !MapDraft::instance->HasChanges(); }));
    ASSERT_TRUE(ann.SeesOnDisk([] { return MapCopies::instance->HaveAll(); }));
    EXPECT_NE(Record(ann).find("Ours"), std::string::npos);
    EXPECT_EQ(Record(ben), Record(ann));
    EXPECT_EQ(Record(cleo), Record(ann));

    // What has come since is not lost either.
    ann.game.Do([] { MapDraft::instance->Change("title", std::string("Theirs")); });
    // This title is in no saved file. It reaches the guests as a change alone, and the copies that
    // they keep must have it nevertheless.
    story.peers.Run(1);
    const std::size_t props = ben.Ask([&] { return ReadMap(uid).standardActors.size(); });
    story.peers.Remove(ann.game);
    EXPECT_TRUE(eve.Plays("until shown \"The host has left.\""));
    EXPECT_TRUE(eve.Ask([] { return OwnMaps().empty(); })) << "she has only looked in";
    // Ben and Cleo have each added a rock, which is what sets them apart from Dan and Eve.
    for (Story::Player* guest : {&ben, &cleo}) {
        EXPECT_TRUE(guest->SeesOnDisk([] { return OwnMaps().size() == 1; }));
        const std::string own = guest->Ask([] { return OwnMaps().at(0); });
        // Her own may be published, and is then hers for them, too.
        EXPECT_NE(own, uid);
        EXPECT_TRUE(guest->SeesOnDisk([&] {
            const auto map = FindMap(own);
            return map && map->title == "Theirs";
        }));
        // The record that came with the last save told how many things there are. The kept map
        // must have as many.
        EXPECT_EQ(guest->Ask([&] { return ReadMap(own).standardActors.size(); }), props);
    }
}

// Ways are drawn over the ground, and a guest may have drawn his before the host's ground has
// arrived. This holds the ground back until that has happened, and then checks that the ways are
// drawn anew over the hill.
TEST_F(EditorTogether, ShowsGuestsWhereOneWalksOnTheSharedGround) {
    Story::Player& ann = Host("Ann");
    ann.game.Do([] {
        GroundDraft& ground = *GroundDraft::instance;
        for (int touch = 0; touch < 20; ++touch)
            ground.Touch({.place = ground.ToSheet({15, 0, -20}), .radius = 0.2f, .force = 0.01f});
        ground.EndStroke();
        EditorOptions::instance->Set(&EditorOptions::Record::showWalkable, true);
    });
    story.peers.Run(1);
    // The top is asked of Ann once and used in both games, as Ben's ground is flat at first and
    // would give another height.
    const Vector3 top = ann.Ask([] { return *GroundDraft::instance->table->GroundAt({15, 0, -20}); });
    const auto isWayOverHill = [&] {
        // From the table's measure to that of the world around. A way must come within 2 of the
        // hill's top, which one drawn over flat land doesn't.
        const Vector3 place = LandAround::instance->transform.PointToWorld(top);
        return Paths::instance->NearestPoint(place, 2, "Land").has_value();
    };
    ASSERT_TRUE(ann.Sees(isWayOverHill));
    // Her computer has no time for the ground until his has drawn the ways without it.
    std::promise<void> free;
    // One waiting job for each hardware thread keeps the side threads busy. They share one future,
    // so a single set_value frees them together. If an ASSERT leaves the test before that, the
    // promise is destroyed, which ends the waiting as well.
    ann.game.Do([isFree = free.get_future().share()] {
        for (unsigned thread = 0; thread < std::thread::hardware_concurrency(); ++thread)
            SideThreads::instance->Add([isFree] { isFree.wait(); });
    });
    Story::Player& ben = story.Add("Ben");
    // Set before he joins, so that his game draws the ways from the beginning.
    ben.game.Do([] { Saved::Write("editorShowWalkable", true); });
    ASSERT_TRUE(
        ben.Plays("press Editor \n press \"Tabs/Open now\" \n press Ann \n until scene is WorldEditor"));
    // Some ways must have been drawn already. Otherwise the next line would hold just because
    // there are none yet.
    ASSERT_TRUE(
        ben.Sees([] { return !FindByPath("/Table/Walkable")->Get<BuiltMesh>()->Get().corners.empty(); }));
    ASSERT_FALSE(ben.Ask(isWayOverHill));
    free.set_value();
    // Now the ground can be worked on and sent. The ways must follow it without Ben doing
    // anything.
    EXPECT_TRUE(ben.SeesOnDisk(isWayOverHill));
}

// Making the land smaller pulls far things in, but where they were is remembered. A guest who
// keeps the map must get that memory along with it, so that making his copy larger again puts the
// rock back.
TEST_F(EditorTogether, LeavesToGuestsWhereThingsWereOnALargerLand) {
    const Vector3 far{150, 0, 20};
    const auto setSize = [](int size) { MapDraft::instance->Change("terrain/size", size); };
    const auto farRock = [] { return FindByName("far")->Get<EditorActor>()->Thing().actor.Position; };
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    // Having added something, Ben is one of those who get a copy when Ann goes.
    ben.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    ann.game.Do([&] { setSize(4); });
    story.peers.Run(2);
    ann.game.Do([&] {
        MapThing thing = Catalogue::instance->Find("Stone 1")->thing;
        thing.actor.UID = "far";
        thing.actor.Position = far;
        WorldEditor::instance->Place(thing);
    });
    story.peers.Run(1);
    ann.game.Do([&] { setSize(1); });
    story.peers.Run(2);
    // Makes sure that the rock really was pulled in by the smaller land. Without that the end of
    // the test would prove nothing.
    ASSERT_GT(Distance(ben.Ask(farRock).Flat(), far), 50);

    story.peers.Remove(ann.game);
    EXPECT_TRUE(ben.Plays("until shown \"The host has left.\""));
    ASSERT_TRUE(ben.SeesOnDisk([] { return OwnMaps().size() == 1 && FindMap(OwnMaps().at(0)); }));
    // From here on Ben works alone on his own copy, read from his disk.
    ben.game.Do([] { EditOwnMap(OwnMaps().at(0)); });
    ASSERT_TRUE(ben.Plays("until scene is WorldEditor \n until health > 0 \n wait 1"));
    ben.game.Do([&] { setSize(4); });
    ASSERT_TRUE(ben.Plays("wait 2"));
    // Heights are left out with Flat, since far was given without one while the rock stands on the
    // ground.
    EXPECT_LT(Distance(ben.Ask(farRock).Flat(), far), 0.1f);
}

// Ben's stroke lifts a rock, Ann paints over part of it, Cleo joins, and then Ben takes his stroke
// back. The rock must come down, and the three must have the very same ground; saving and opening
// it again may not change it either.
TEST_F(EditorTogether, TakesAGuestsStrokeBackForAllWithWhatStandsOnIt) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ben.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    ASSERT_TRUE(ann.Sees([] { return bool(Rock()); }));
    const auto touch = [](GroundDab::Kind kind, Vector2 aside) {
        GroundDraft& ground = *GroundDraft::instance;
        // Measured from the rock, so that both players hit the same ground without agreeing on a
        // place.
        const Vector2 place = ground.ToSheet(Rock()->Thing().actor.Position) + aside;
        ground.Touch({.kind = kind, .place = place, .radius = 0.2f, .force = 0.1f, .number = 1});
        ground.EndStroke();
    };
    const auto height = [] { return Rock()->Thing().actor.Position.y; };
    const auto ground = [] {
        const GroundSheet& sheet = GroundDraft::instance->Sheet();
        // The heights and weights of both halves as pictures. PNG loses nothing, so equal texts
        // mean that the sheets are equal wherever these pictures show them.
        return sheet.Heights(GroundSheet::Left).ToPng() + sheet.Heights(GroundSheet::Right).ToPng() +
               sheet.Weights(GroundSheet::Left).ToPng() + sheet.Weights(GroundSheet::Right).ToPng();
    };
    const float before = ann.Ask(height);
    ben.game.Do([&] { touch(GroundDab::Kind::Raise, {}); });
    story.peers.Run(2);
    ASSERT_GT(ann.Ask(height), before + 1);
    // With a radius of 0.2 and 0.1 aside, this overlaps Ben's stroke and comes after it. So his is
    // no longer the last on the sheet when he takes it back.
    ann.game.Do([&] { touch(GroundDab::Kind::Paint, {0.1f, 0}); });
    story.peers.Run(1);
    // Cleo comes after both strokes and hasn't seen them being made. The taking back must still
    // give her the same ground as the others.
    Story::Player& cleo = Guest("Cleo");
    ben.game.Do([] { Deeds::instance->TakeBackLast(); });
    story.peers.Run(3);
    for (Story::Player* player : {&ann, &ben, &cleo}) {
        EXPECT_NEAR(player->Ask(height), before, 0.01f);
        EXPECT_EQ(player->Ask(ground), ann.Ask(ground));
    }

    ann.game.Do([] { WorldEditor::instance->Save(); });
    ASSERT_TRUE(ann.SeesOnDisk([] { return !MapDraft::instance->HasChanges(); }));
    ASSERT_TRUE(ann.SeesOnDisk([] { return MapCopies::instance->HaveAll(); }));
    const std::string saved = ann.Ask(ground);
    ann.game.Do([&] {
        MapDraft::instance->Open(ReadMap(uid));
        // Opens from the disk what was just saved. Any rounding on the way to the files and back
        // would show here.
        EXPECT_EQ(ground(), saved);
    });
}

class EditorTogetherWithMatch : public EditorTogether, public testing::WithParamInterface<bool> {};

// Ann and then Ben do a list of deeds, and the state after each is noted. Then they take them back
// one by one, do them again and take them back once more, and at each step the state must be the
// noted one. With a match between, the deeds must also survive the way there and back. The rest of
// the test is about what ends or refuses taking back.
TEST_P(EditorTogetherWithMatch, TakeBackWhateverTheyDidInOrderAndDoItAgain) {
    const bool hasMatch = GetParam();
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    const auto change = [](const char* part, const auto& value) {
        // Holds copies of the part and the value, because the deed runs later, in a player's game.
        return [=] { MapDraft::instance->Change(part, value); };
    };
    const auto changeThing = [](const auto& change) {
        return [=] {
            // Works on whatever was selected last, so such a deed belongs right behind the one
            // that adds its thing.
            MapThing wanted = EditorSelection::instance->Last()->Thing();
            change(wanted);
            EditorSelection::instance->Last()->Change(wanted);
        };
    };
    const Wave wave{.name = "Mine", .enemyTypes = {"Spider"}, .enemiesToSpawn = 3};
    struct Kind {
        const char* name;
        std::function<void()> deed;
        // Deeds marked so are skipped for Ben, as they change what is the host's to set.
        bool isForHost = false;
    };
    constexpr Vector2 HillPlace{0.1f, 0.1f};
    // The order matters, since many deeds build on earlier ones: the delay is that of the door
    // just added, the copy comes while the group exists, and the wave that gets a new name and is
    // then removed has to be there first.
    const std::vector<Kind> kinds{
        {"a hill",
         [=] {
             GroundDraft::instance->Touch({.place = HillPlace, .radius = 0.1f, .force = 0.1f});
             GroundDraft::instance->EndStroke();
         }},
        {"a rock", [] { WorldEditor::instance->Add("Crag 2"); }},
        {"its place",
         [] {
             Company company(EditorSelection::instance->Last());
             Company::Place place = Company::Place::Of(EditorSelection::instance->Last()->transform);
             place.position.x += 0.05f;
             company.MoveTo(place);
             company.LetGo();
         }},
        {"a door", [] { WorldEditor::instance->Add("Spaceship_Wall_Int_Door_Animated"); }},
        {"its delay", changeThing([](MapThing& thing) { thing.actor.SpawnParams = "7"; })},
        {"a group", [] { ThingGroup::Join({Rock(), EditorSelection::instance->Last()}); }},
        {"a copy", [] { Rock()->Clone({5, 0, 0}); }},
        {"no group", [] { Rock()->Group().Break(); }},
        {"no door", [] { EditorSelection::instance->Last()->Group().Delete(); }},
        {"a lock", [] { Rock()->SetActorLocked(true); }},
        {"a name", change("title", std::string("Ours"))},
        {"fog", change("environment/fogDensity", 0.02f)},
        {"a rule", change("gameplayParameters/respawnTime", 17)},
        {"a wave", change("stages/0/Waves/waves/-", wave)},
        {"another", change("stages/0/Waves/waves/-", Wave{.name = "Other", .enemyTypes = {"Spider"}})},
        {"its name", change("stages/0/Waves/waves/0", Wave{.name = "First", .enemyTypes = {"Spider"}})},
        {"no wave", [] { MapDraft::instance->Remove("stages/0/Waves/waves/0"); }},
        {"waves for each", change("autoDifficulties", false)},
        {"the main one", [] { ChangeMainDifficulty("Insane"); }},
        {"gates", [] { ChangeGateCount(3); }, true},
        {"fewer gates", [] { ChangeGateCount(1); }, true},
        {"a crate", [] { WorldEditor::instance->Add("Editor_LootBox"); }},
        {"its content", changeThing([](MapThing& thing) { thing.actor.SpawnParams = "Health"; }), true}};
    // One text for everything that the deeds can change: the record, the things and where they are
    // seen, the lock, and the height at the hill. A deed that left no trace here would fail as one
    // that did nothing.
    const auto state = [=] {
        const Ref<EditorActor> rock = Rock();
        MapRecords::World map = MapDraft::instance->Map();
        // What each save writes.
        map.version = 0;
        map.createdBy = map.editorVersion = map.leaderBoardId = map.leaderBoardKey = "";
        // Of the terrain just the size is compared here. The ground itself is in the text by its
        // height.
        map.terrain = {.size = map.terrain.size};
        return MapRecords::World::ToJSON(map) + Land() + (rock && rock->IsLocked() ? "locked" : "") +
               std::to_string(GroundDraft::instance->Sheet().HeightAt(HillPlace));
    };
    for (Story::Player* player : {&ann, &ben}) {
        std::vector<const char*> names;
        // The first entry is the state before any deed, so states has one more entry than names.
        // Taking back deed 2 must lead to states[2], and doing it again to states[3].
        std::vector<std::string> states{ann.Ask(state)};
        ASSERT_TRUE(player->Sees([&] { return state() == states.front(); })) << "the host's land comes late";
        for (const Kind& kind : kinds) {
            if (kind.isForHost && player != &ann)
                continue;
            SCOPED_TRACE(kind.name);
            player->game.Do(kind.deed);
            // The host may be busy.
            EXPECT_TRUE(player->Sees([&] { return state() != states.back(); })) << "nothing was done";
            // Some of a deed's effects may come after the first visible one. The state is noted
            // when they have had a second to arrive.
            story.peers.Run(1);
            names.push_back(kind.name);
            states.push_back(player->Ask(state));
        }
        const auto takeAllBack = [&] {
            // The number is compared before it is lowered, so the loop ends after deed 0 without
            // an unsigned value being used below zero.
            for (std::size_t deed = names.size(); deed-- > 0;) {
                player->game.Do([] { Deeds::instance->TakeBackLast(); });
                story.peers.Run(1);
                ASSERT_TRUE(player->Sees([&] { return state() == states[deed]; })) << names[deed];
            }
            EXPECT_FALSE(player->Ask([] { return Deeds::instance->HasAny(); }));
        };
        // The match lies between doing and taking back, so the deeds have to be known still after
        // two changes of scene.
        if (hasMatch)
            PlaysAndComesBack(ann, {&ann, &ben});
        takeAllBack();
        // For Ben there is a second match between taking back and doing again, so what has been
        // undone must last as well.
        if (hasMatch && player == &ben)
            PlaysAndComesBack(ann, {&ann, &ben});
        for (std::size_t deed = 0; deed < names.size(); ++deed) {
            player->game.Do([] { Deeds::instance->DoAgain(); });
            story.peers.Run(1);
            ASSERT_TRUE(player->Sees([&] { return state() == states[deed + 1]; })) << names[deed];
        }
        EXPECT_FALSE(player->Ask([] { return Deeds::instance->HasUndone(); }));
        // Leaves the map as it was, which the next player needs for a start. It also leaves Ben
        // with deeds that could be done again, and the title he changes next must make his game
        // forget them.
        takeAllBack();
    }

    // Whoever does something else has gone another way.
    ben.game.Do(change("title", std::string("Another")));
    story.peers.Run(1);
    EXPECT_FALSE(ben.Ask([] { return Deeds::instance->HasUndone(); }));

    // A slider is dragged, and the host answers late.
    story.peers.Weather().delay = 0.15f;
    const auto fog = [] { return MapDraft::instance->Map().environment.fogDensity; };
    const float clear = ben.Ask(fog);
    // While the button is held, the three values belong to one deed. So taking back once must lead
    // past 0.02 and 0.01 to the value from before the drag.
    EXPECT_TRUE(ben.Plays("hold MouseLeft"));
    for (const float value : {0.01f, 0.02f, 0.03f}) {
        ben.game.Do(change("environment/fogDensity", value));
        story.peers.Run(0.4f);
    }
    EXPECT_TRUE(ben.Plays("release MouseLeft"));
    ben.game.Do([] { Deeds::instance->TakeBackLast(); });
    EXPECT_TRUE(ben.Sees([&] { return fog() == clear; }));
    story.peers.Weather().delay = 0;

    // What somebody else has changed since stays, and nothing older goes instead.
    ben.game.Do(change("title", std::string("Ben's")));
    story.peers.Run(1);
    ben.game.Do(change("environment/fogDensity", 0.02f));
    // Ann must have Ben's value before she sets her own; otherwise it wouldn't be clear whose
    // change came last.
    ASSERT_TRUE(ann.Sees([&] { return fog() == 0.02f; }));
    ann.game.Do(change("environment/fogDensity", 0.03f));
    ASSERT_TRUE(ben.Sees([&] { return fog() == 0.03f; }));
    ben.game.Do([] { EditorMenu::instance->Show("Sky and music"); });
    EXPECT_TRUE(ben.Plays("wait 0.7"));
    ben.game.Do([] { Deeds::instance->TakeBackLast(); });
    EXPECT_TRUE(ben.Plays("wait 0.3 \n expect shown \"Somebody else has changed it since.\""));
    // Ben's title is the older deed. It must still stand, and so must Ann's fog.
    EXPECT_EQ(ann.Ask([] { return MapDraft::instance->Map().title; }), "Ben's");
    EXPECT_EQ(ann.Ask(fog), 0.03f);
}

INSTANTIATE_TEST_SUITE_P(Each, EditorTogetherWithMatch, testing::Bool(), [](const auto& hasMatch) {
    return hasMatch.param ? "WithAMatchBetween" : "AtOnce";
});

// The host vanishes in the middle of a match. Ben, who built before it, must get the map with its
// ground under a new id and hear of it once he is back in the menu; Cleo, who came to play, must
// get nothing.
TEST_F(EditorTogether, LeavesTheMapToWhoHasBuiltAlongWhenItsMasterGoesFromAMatch) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ben.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    ASSERT_TRUE(ann.Sees([] { return bool(Rock()); }));
    ann.game.Do([] { WorldEditor::instance->Play(); });
    ASSERT_TRUE(ben.Plays("until scene is WorldBuilder \n until health > 0"));
    Story::Player& cleo = story.Add("Cleo");
    ASSERT_TRUE(
        cleo.Plays("press \"Join a game\" \n press Ann \n until scene is WorldBuilder \n until health > 0"));
    story.peers.Remove(ann.game);
    // The folder can be listed before its record is readable, so both are awaited.
    ASSERT_TRUE(ben.SeesOnDisk([] { return !OwnMaps().empty() && FindMap(OwnMaps().front()); }));
    ben.game.Do([&] {
        ASSERT_EQ(OwnMaps().size(), 1u);
        const MapRecords::World kept = ReadMap(OwnMaps().front());
        EXPECT_NE(kept.UID, uid);
        // The files of the host's map lie on Ben's disk too, from the way into the match, and
        // serve as the measure here.
        EXPECT_EQ(kept.standardActors.size(), ReadMap(uid).standardActors.size());
        EXPECT_TRUE(ReadMapPicture(kept.UID, kept.terrain.heightMapFileNameL));
    });
    EXPECT_TRUE(cleo.Ask([] { return OwnMaps().empty(); })) << "she has only played it";
    // In the match nothing is said of this yet. The test expects the message when he has left for
    // the main menu.
    ben.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    EXPECT_TRUE(ben.Plays("until scene is MainMenu \n until shown \"The host has left. You find\""));
    EXPECT_TRUE(ben.Plays("leave \n press Editor \n press Tiles/Valley")) << "no other tab is in front of it";
}

// The setting about missions is on during both rounds. The first opens the map without pressing
// Others and must stay offline; the second presses it and must get online. So that button decides
// for the editor, and the setting does not.
TEST_F(EditorTogether, LetsNobodyInBecauseOthersMayJoinMissions) {
    Story::Player& ann = Host("Ann");
    ann.game.Do([] { Saved::Write(AppSettings::allowOtherPlayersPrefKey, true); });
    for (const std::string choice : {"", "press Map/Others \n"}) {
        ASSERT_TRUE(ann.Plays("leave \n press Editor \n press Tiles/Valley \n" + choice +
                              "press Map/Edit \n until scene is WorldEditor \n until health > 0"));
        EXPECT_EQ(ann.Ask([] { return network->Client().IsOnline(); }), !choice.empty());
    }
}

class EditorTogetherByGear : public EditorTogether, public testing::WithParamInterface<Story::Gear> {};

// Ben holds a crag, with mouse or headset, while Ann deletes it. It must vanish for both and leave
// his hand empty, and when she takes the deletion back, he must be able to grip it again.
TEST_P(EditorTogetherByGear, EmptiesTheHandOfAGuestWhoseThingItsMasterDeletes) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben", GetParam());
    // Deleting one thing's group can end others further on in the same list, so each is checked
    // before it is used.
    const std::string crag = ann.Ask([] {
        // Nothing else may stand before it.
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing)
                thing->Group().Delete();
        return WorldEditor::instance->Add("Crag 2")->object.Name();
    });
    const auto isThere = [&] { return bool(FindByName(crag)); };
    const auto held = [] {
        // An empty text stands for an empty hand, so the tests below can compare names without
        // asking first whether there is an item.
        const Ref<VRInteractableItem> item = ZelvorPlayerController::instance->RightHand->heldItem;
        return item ? item->object.Name() : "";
    };
    // One script for both kinds of gear. The steps marked mouse or headset are for that one, and
    // the unmarked wait is for both. A player with the mouse also has to be shown how to let go.
    const std::string takes =
        "mouse: walk " + crag + " 1.7 \n mouse: aim " + crag +
        " \n mouse: wait 0.3 \n mouse: tap G \n headset: walk " + crag + " 1 \n headset: touch " + crag +
        " right \n headset: hold RightGrip \n wait 0.5 \n mouse: expect shown \"Let go\"";
    ASSERT_TRUE(ben.Sees(isThere));
    ASSERT_TRUE(ben.Plays(takes));
    ASSERT_EQ(ben.Ask(held), crag);

    ann.game.Do([&] { FindByName(crag)->Get<EditorActor>()->Group().Delete(); });
    story.peers.Run(1.5f);
    EXPECT_FALSE(ann.Ask(isThere));
    EXPECT_FALSE(ben.Ask(isThere));
    EXPECT_EQ(ben.Ask(held), "");

    ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    ASSERT_TRUE(ben.Sees(isThere));
    // The headset's grip is still held from before, so it has to be released before it can take
    // anything anew.
    ASSERT_TRUE(ben.Plays("headset: release RightGrip \n wait 0.3 \n" + takes));
    EXPECT_EQ(ben.Ask(held), crag);
}

INSTANTIATE_TEST_SUITE_P(WithEach, EditorTogetherByGear,
                         testing::Values(Story::Gear::Mouse, Story::Gear::Headset), [](const auto& gear) {
                             return gear.param == Story::Gear::Mouse ? "Mouse" : "Headset";
                         });

// One moment at which the host's game ends while the room is changing scenes.
struct Departure {
    const char* name;
    /// From the match to the editor; else the other way.
    bool isWayBack;
    /// How long all have been on the way by then.
    float seconds;
};

class EditorWhoseMasterGoesOnTheWay : public EditorTogether, public testing::WithParamInterface<Departure> {};

// Nobody is fully in either scene when Ann vanishes. Ben must still end up with exactly one map of
// his own that has his crag and its ground, and must be able to reach it by the menu.
TEST_P(EditorWhoseMasterGoesOnTheWay, LeavesTheMapToWhoHasBuiltAlong) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    const std::string crag = ben.Ask([] { return WorldEditor::instance->Add("Crag 2")->object.Name(); });
    ASSERT_TRUE(ann.Sees([&] { return bool(FindByName(crag)); }));
    ann.game.Do([] { WorldEditor::instance->Play(); });
    if (GetParam().isWayBack) {
        for (Story::Player* player : {&ann, &ben})
            ASSERT_TRUE(player->Plays("until scene is WorldBuilder \n until health > 0"));
        // From here it is the way back that is loading, with the same map as before the match.
        ann.game.Do([] { EditOwnMap(PlayedOwnMap()); });
    }
    // The seconds are counted from the moment when Ann's game is loading, not from her wish to
    // leave. Otherwise she might vanish before the way has begun.
    ASSERT_TRUE(ann.SeesOnDisk([] { return network->IsLoadingScene(); }));
    story.peers.Run(GetParam().seconds);
    story.peers.Remove(ann.game);

    const auto hasKept = [&] {
        // Ben may have no map at first, and then this is just not true yet. The crag must be there
        // once, neither lost nor doubled, and the left half of the ground must be readable.
        const auto map = OwnMaps().empty() ? std::nullopt : FindMap(OwnMaps().front());
        return map && std::ranges::count(map->standardActors, crag, &MapRecords::WorldActor::UID) == 1 &&
               ReadMapPicture(map->UID, map->terrain.heightMapFileNameL);
    };
    EXPECT_TRUE(ben.SeesOnDisk(hasKept));
    // Whoever has nearly arrived is told to leave. Nobody hangs, and the map is there once.
    if (ben.Sees([] { return bool(FindByName("DisconnectAlert(Clone)")); }, 3))
        EXPECT_TRUE(ben.Plays("press \"Panel/Main menu\" \n until scene is MainMenu"));
    // Works from wherever he has ended up, as it leaves first. That the tile can be pressed shows
    // that his game still answers.
    EXPECT_TRUE(ben.Plays("leave \n press Editor \n press \"Tabs/My maps\" \n press Tiles/Valley"));
    EXPECT_EQ(ben.Ask([] { return OwnMaps().size(); }), 1u);
    EXPECT_NE(ben.Ask([] { return OwnMaps().front(); }), uid);
}

INSTANTIATE_TEST_SUITE_P(Each, EditorWhoseMasterGoesOnTheWay,
                         testing::Values(Departure{"ToTheMatch", false, 0.3f},
                                         Departure{"ToTheEditor", true, 0.3f},
                                         Departure{"LateToTheEditor", true, 1}),
                         [](const auto& moment) { return moment.param.name; });

/// Ben keeps maps whose host has gone.
class KeptCopies : public EditorTogether {
protected:
    // Does by hand what happens to a guest's copy when the host goes: ask for an id, write the
    // files under it, and note whose copy it is. The UID is set to the same text each time, so
    // that maps kept one after the other count as the same host's map. The id returned tells the
    // outcome: the former one when its copy was replaced, another when that copy stays.
    std::string Keep(const WholeMap& map) {
        return ben.Ask([&] {
            WholeMap now = map;
            now.record.UID = "hosts";
            // Asked before anything is written, while the former copy still lies on the disk as it
            // was.
            const std::string copy = IdToKeep(now);
            PlaceForOwnMap(copy)({{copy + ".txt", MapRecords::World::ToJSON(now.record)},
                                  {"l.png", now.ground.Heights(GroundSheet::Left).ToPng()},
                                  {"r.png", now.ground.Heights(GroundSheet::Right).ToPng()},
                                  {"lw.png", now.ground.Weights(GroundSheet::Left).ToPng()},
                                  {"rw.png", now.ground.Weights(GroundSheet::Right).ToPng()}});
            NoteKept("hosts", copy, now.record.version);
            return copy;
        });
    }
    /// With a bit of all that can get lost.
    static WholeMap Valley() {
        // Two waves of different enemies for the main difficulty and one of them again for the
        // other, so that a missing wave and a missing difficulty can be told apart.
        const Wave runners{.enemyTypes = {"BugModel2AI"}, .enemiesToSpawn = 3},
            spiders{.enemyTypes = {"Spider"}, .enemiesToSpawn = 5};
        WholeMap map{{.title = "Valley",
                      .version = 3,
                      .standardActors = {{.UID = "rock"}, {.UID = "bush"}},
                      .stages = {{.PlayerSpawns = {{}, {}},
                                  .Waves = {{runners, spiders}, "Normal"},
                                  .OtherDifficulties = {{{spiders}, "Hard"}}}},
                      .terrain = {.heightMapFileNameR = "r.png",
                                  .heightMapFileNameL = "l.png",
                                  .splatMapFileNameR = "rw.png",
                                  .splatMapFileNameL = "lw.png",
                                  .hasFineHeights = true,
                                  .size = 1}}};
        // A hill, a painted spot and a hole, each at a place of its own, so that the tests can
        // take away one without touching the others.
        map.ground.Apply({.place = {0.3f, 0.3f}, .radius = 0.05f, .force = 0.1f});
        map.ground.Apply({.kind = GroundDab::Kind::Paint,
                          .place = {0.7f, 1.2f},
                          .radius = 0.05f,
                          .force = 1,
                          .number = 2});
        map.ground.Apply({.kind = GroundDab::Kind::Cut, .place = {0.5f, 0.5f}});
        // Holes are kept in the record and not in the four pictures. They have to be read after
        // the cut, or the record would know of none.
        map.record.terrain.holesIndexL = map.ground.Holes(GroundSheet::Left);
        return map;
    }

    Story::Player& ben = story.Add("Ben");
};

// A copy that was just kept is replaced by the next one. A copy that its owner has saved since, or
// has published, is his, and the next gets an id of its own.
TEST_F(KeptCopies, GiveWayToTheNextUnlessTheirOwnerHasGoneOnWithThem) {
    const auto keep = [&](int version) { return Keep({{.title = "Valley", .version = version}}); };
    const std::string first = keep(3);
    EXPECT_EQ(keep(5), first);
    ben.game.Do([&] {
        // Kept as version 5 and now 6 on the disk: Ben has gone on with it.
        PlaceForOwnMap(first)({{first + ".txt", MapRecords::World::ToJSON({.title = "Mine", .version = 6})}});
    });
    const std::string second = keep(7);
    EXPECT_NE(second, first);
    EXPECT_EQ(keep(8), second);
    ben.game.Do([&] {
        // Here the version is still the 8 that was kept, so nothing but the status tells that this
        // copy may no longer be replaced.
        PlaceForOwnMap(second)({{second + ".txt", MapRecords::World::ToJSON({.status = 1, .version = 8})}});
    });
    EXPECT_NE(keep(9), second) << "it is published";
}

// Keeps the full valley and then a changed one. When the second still has whatever the first had,
// it takes its place; when something is missing, the first must stay and the second gets another
// id.
TEST_F(KeptCopies, StayWhenTheNextLacksSomethingThatTheyHave) {
    using Kind = GroundDab::Kind;
    // Makes a case out of a single dab on the ground, leaving the record alone.
    const auto dab = [](const GroundDab& dab) { return [=](WholeMap& map) { map.ground.Apply(dab); }; };
    const struct {
        const char* name;
        std::function<void(WholeMap&)> change;
        bool stays;
    } cases[]{
        {"nothing", [](WholeMap&) {}, false},
        {"more of all",
         [](WholeMap& map) {
             // Something is added of each sort and nothing taken away, so the older copy has
             // nothing that this one lacks.
             map.record.standardActors.push_back({.UID = "tree"});
             map.record.stages[0].Waves.waves.push_back({.enemyTypes = {"Larva"}});
             map.ground.Apply({.place = {0.7f, 1.7f}, .force = 0.1f});
             map.ground.Apply({.kind = Kind::Paint, .place = {0.2f, 1.7f}, .force = 1, .number = 1});
         },
         false},
        {"a moved rock and a stronger wave",
         [](WholeMap& map) {
             // The rock keeps its UID and the wave its enemies. Another place or number is a
             // change and not a loss, so the copy may be replaced.
             map.record.standardActors[0].Position.x = 9;
             map.record.stages[0].Waves.waves[1].enemiesToSpawn = 50;
         },
         false},
        {"another main difficulty",
         [](WholeMap& map) {
             MapRecords::WorldStage& stage = map.record.stages[0];
             // The waves change places: the main difficulty now has the spiders alone, and the
             // other has both. No wave is gone, just differently sorted.
             std::swap(stage.Waves.waves, stage.OtherDifficulties[0].waves);
         },
         false},
        {"a rock replaced", [](WholeMap& map) { map.record.standardActors[0].UID = "tree"; }, true},
        {"a start", [](WholeMap& map) { map.record.stages[0].PlayerSpawns.pop_back(); }, true},
        {"a stage", [](WholeMap& map) { map.record.stages.clear(); }, true},
        {"a wave",
         [](WholeMap& map) {
             std::vector<Wave>& waves = map.record.stages[0].Waves.waves;
             // Takes the first wave away, whose enemies occur nowhere else in the valley.
             waves.erase(waves.begin());
         },
         true},
        {"a wave replaced", [](WholeMap& map) { map.record.stages[0].Waves.waves[1].enemyTypes = {"Larva"}; },
         true},
        {"a difficulty", [](WholeMap& map) { map.record.stages[0].OtherDifficulties.clear(); }, true},
        {"a hill", dab({.kind = Kind::Level, .place = {0.3f, 0.3f}, .radius = 0.2f, .force = 1}), true},
        {"a path", dab({.kind = Kind::Paint, .place = {0.7f, 1.2f}, .radius = 0.1f, .force = 1, .number = 0}),
         true},
        {"a hole", dab({.kind = Kind::MendAll}), true},
        {"a smaller land that knows the larger one",
         [](WholeMap& map) {
             // The land's size is known both to the ground and to the record, so both have to go
             // from 1 to 4.
             map.ground.Apply({.kind = Kind::Resize, .number = 4});
             map.record.terrain.size = 4;
         },
         false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        // The first copy is made anew for each case from a fresh valley, as is the next, which
        // then differs from it by this one change.
        const std::string before = Keep(Valley());
        WholeMap next = Valley();
        one.change(next);
        const std::string after = Keep(next);
        EXPECT_EQ(after != before, one.stays);
        ben.game.Do([&] {
            // The next case must not find a copy left by this one, or the ids would be compared
            // with the wrong map.
            for (const std::string& uid : OwnMaps())
                DeleteMap(uid);
        });
    }
}

// Ann and Ben meet on four evenings, and on two of them she has deleted the rocks before he comes.
// His copies must keep what she has deleted, and yet not grow by one each evening.
TEST_F(EditorTogether, LeavesAGuestWhatTheHostHasDeletedSinceTheyMetLast) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = story.Add("Ben");
    // Those that lie in every new valley, and his.
    const std::ptrdiff_t many = 1 + ann.Ask([] {
        return std::ranges::count_if(FindAll<EditorActor>(), [](const Ref<EditorActor>& thing) {
            return thing->Thing().actor.AddressableId == "Crag 2";
        });
    });
    const auto rocksByTitle = [] {
        std::map<std::string, std::ptrdiff_t> rocks;
        for (const std::string& own : OwnMaps()) {
            const MapRecords::World map = ReadMap(own);
            rocks[map.title] =
                std::ranges::count(map.standardActors, "Crag 2", &MapRecords::WorldActor::AddressableId);
        }
        return rocks;
    };
    using Rocks = std::map<std::string, std::ptrdiff_t>;
    // The first copy has the valley's rocks and Ben's. On the second evening Ann has cleared them,
    // so the map with his single new rock would lose some and becomes Valley 2. On the third the
    // map has that rock and another, so it takes the place of Valley 2 with two. On the fourth it
    // is cleared again and becomes Valley 3 with one.
    const struct {
        bool isCleared;
        const char* copy;
        Rocks rocks;
    } evenings[]{{false, "Valley", {{"Valley", many}}},
                 {true, "Valley 2", {{"Valley", many}, {"Valley 2", 1}}},
                 {false, "Valley 2", {{"Valley", many}, {"Valley 2", 2}}},
                 {true, "Valley 3", {{"Valley", many}, {"Valley 2", 2}, {"Valley 3", 1}}}};
    for (const auto& evening : evenings) {
        SCOPED_TRACE(evening.copy);
        if (evening.isCleared)
            ann.game.Do([] {
                // Goes on until no Prop is left, so a deletion must take effect within this very
                // step.
                while (const Ref<EditorActor> rock = Rock())
                    rock->Group().Delete();
            });
        // Ben is the same player each evening, with the maps from before on his disk. Guest would
        // add a new one.
        ASSERT_TRUE(
            ben.Plays("press Editor \n press \"Tabs/Open now\" \n press Ann \n until scene is WorldEditor \n"
                      "until health > 0"));
        ASSERT_TRUE(ben.Sees([] { return MapDraft::instance->IsOpen(); }));
        ben.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
        story.peers.Run(1);
        // She leaves in the ordinary way and isn't removed, as her game is needed for the next
        // evening.
        ann.game.Do([] { WorldEditor::instance->Leave(); });
        EXPECT_TRUE(ben.Plays("until shown \"The host has left. You find the map under “My maps” as “" +
                              std::string(evening.copy) +
                              "”.\" \n press \"Panel/Main menu\" \n until scene is MainMenu \n wait 1"));
        EXPECT_EQ(ben.Ask(rocksByTitle), evening.rocks);
        // Opens the same map for others again, with what has been built and deleted so far.
        ASSERT_TRUE(
            ann.Plays("until scene is MainMenu \n press Editor \n press Tiles/Valley \n press Map/Others \n"
                      "press Map/Edit \n until scene is WorldEditor \n until health > 0"));
    }
}

// Ben's own line is cut, and Ann is still there. His game can't hear that a host has left, so it
// has to find out by itself, keep the map and say where it is.
TEST_F(EditorTogether, TellsAGuestWhereTheMapIsWhenTheServerGoesWithItsHost) {
    Host("Ann");
    Story::Player& ben = Guest("Ben");
    ben.game.Do([] {
        *isInternetReachable = [] { return true; };
        ASSERT_TRUE(WorldEditor::instance->Add("Crag 2"));
    });
    story.peers.Run(1);
    story.peers.Cut(ben.game);
    // It takes a while until silence counts as a lost connection, hence the longer patience.
    EXPECT_TRUE(
        ben.Plays("patience 60 \n until shown \"You find the map under “My maps” as “Valley”.\" \n"
                  "expect shown \"no longer answers\""));
    EXPECT_TRUE(ben.Ask([] { return FindMap(OwnMaps().at(0)).has_value(); }));
    ben.game.Do([] {
        const Ref<DisconnectAlertUIController> alert = FindFirst<DisconnectAlertUIController>();
        // The message is built here from its two texts with a long title for the map, in each of
        // eleven languages, and has to fit the panel in all of them.
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            alert->alertTxt->SetText(
                LocalizationManager::GetText("InternetLost") + " " +
                Filled("KeptMap", "The long valley of the kites at dusk, in the snow 12"));
            EXPECT_EQ(Misfits(alert->object), std::vector<std::string>()) << language;
        }
    });
}

// The host vanishes when half of a photo and half of a height picture have been sent. Ben's copy
// may not contain a picture that can't be read, and must still have the ground.
TEST_F(EditorTogether, LeavesAGuestNoHalfPictureWhenTheHostIsCutOff) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ben.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    // First lets the real files arrive, so that the halves sent below come on top of a whole copy.
    ASSERT_TRUE(ann.SeesOnDisk([] { return MapCopies::instance->HaveAll(); }));
    ASSERT_TRUE(ben.SeesOnDisk([] { return GroundDraft::instance->IsOpen(); }));
    ann.game.Do([] {
        const MapRecords::WorldTerrain& files = MapDraft::instance->Map().terrain;
        const std::string photo = Image(962, 607, {90, 20, 10}).ToJpeg(), heights = Image(31, 31).ToPng();
        // The record must name the photo, or it wouldn't belong to the map and its file wouldn't
        // be looked for.
        MapDraft::instance->Change("terrain/thumbnailFileName", std::string("photo.jpg"));
        // The second goes under the name of the real height picture, so it competes with a file
        // that Ben already has whole.
        for (const auto& [name, bytes] :
             {std::pair("photo.jpg", photo), std::pair(files.heightMapFileNameL.c_str(), heights)})
            MapCopies::instance->object.Get<NetworkView>()->Call(
                To::Others, "TakePiece", {name, bytes.substr(0, bytes.size() / 2), true});
    });
    story.peers.Run(1);
    story.peers.Remove(ann.game);
    // The folder is there before its files are finished, so the end of the saving is awaited as
    // well.
    ASSERT_TRUE(ben.SeesOnDisk([] { return OwnMaps().size() == 1 && !MapDraft::instance->IsSaving(); }));
    ben.game.Do([] {
        const MapRecords::World map = ReadMap(OwnMaps().at(0));
        EXPECT_EQ(map.terrain.thumbnailFileName, "photo.jpg");
        // Goes over whatever files the kept map has here and decodes each except the record. A cut
        // picture would throw.
        for (const auto& [name, bytes] : MapParcel::FilesHere(map))
            if (!name.ends_with(".txt"))
                EXPECT_NO_THROW(Image::Decode(bytes, name)) << bytes.size();
        EXPECT_TRUE(ReadMapPicture(map.UID, map.terrain.heightMapFileNameL)) << "he has the ground itself";
    });
}

// There is no room on the disk when the host goes. Ben must be told that the map wasn't saved, and
// no unfinished one may be listed.
TEST_F(EditorTogether, TellsAGuestWhoseDiskIsFullThatTheMapWasNotKept) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ben.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Crag 2")); });
    story.peers.Run(1);
    {
        // The disk is full just within these braces. It has to be so before Ann is removed, since
        // that is when the copy is written.
        const FullDisk disk(10'000);
        story.peers.Remove(ann.game);
        EXPECT_TRUE(ben.Plays("until shown \"The host has left. The map could not be saved.\""));
    }
    EXPECT_TRUE(ben.Ask([] { return OwnMaps().empty(); }));
}

// After one save nothing is changed any more. Neither saving again nor going into two matches may
// raise the version, and each guest must play the very version that was saved.
TEST_F(EditorTogether, MakesNoNewVersionForAMatchOnAnUnchangedMap) {
    Story::Player& ann = Host("Ann");
    ann.game.Do([] { WorldEditor::instance->Save(); });
    ASSERT_TRUE(ann.SeesOnDisk([] { return !MapDraft::instance->IsSaving(); }));
    const int version = ann.Ask([&] { return ReadMap(uid).version; });
    ann.game.Do([] { WorldEditor::instance->SaveAtOnce(); });
    // Asked right after the call and without any waiting, so a save that had merely begun would be
    // noticed, too.
    EXPECT_FALSE(ann.Ask([] { return MapDraft::instance->IsSaving(); }));
    for (int match = 0; match < 2; ++match) {
        // Another guest comes for the second match, so it is also opened for somebody who doesn't
        // have the map yet.
        Story::Player& guest = Guest(match == 0 ? "Ben" : "Cleo");
        ann.game.Do([] { WorldEditor::instance->Play(); });
        ASSERT_TRUE(guest.Plays("until scene is WorldBuilder \n until health > 0"));
        EXPECT_EQ(guest.Ask([] { return WorldBuilder::instance->currentWorld.version; }), version);
        ann.game.Do([] { EditOwnMap(PlayedOwnMap()); });
        ASSERT_TRUE(guest.Plays("until scene is WorldEditor \n until health > 0"));
        // While the scenes change there may be no draft at all, hence the check before it is
        // asked.
        ASSERT_TRUE(ann.Sees([] { return MapDraft::instance && MapDraft::instance->IsOpen(); }));
    }
}

// What a guest deletes has to count as a change for the host, who would otherwise not save it. The
// second half is the opposite: when the connection breaks on a map without changes, no new version
// may be written.
TEST_F(EditorTogether, SavesWhatAGuestHasDeletedAndNoUnchangedMap) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    const auto hasChanges = [] { return MapDraft::instance->HasChanges(); };
    const auto isSaved = [&] { return !hasChanges(); };
    const std::string crag = ben.Ask([] { return WorldEditor::instance->Add("Crag 2")->object.Name(); });
    ASSERT_TRUE(ann.Sees([&] { return bool(FindByName(crag)); }));
    ann.game.Do([] { WorldEditor::instance->Save(); });
    // The crag is in the saved file now, so its deletion is a real difference from the disk.
    ASSERT_TRUE(ann.SeesOnDisk(isSaved));
    ben.game.Do([&] { FindByName(crag)->Get<EditorActor>()->Group().Delete(); });
    EXPECT_TRUE(ann.Sees(hasChanges));
    ann.game.Do([] { WorldEditor::instance->Save(); });
    ASSERT_TRUE(ann.SeesOnDisk(isSaved));

    const auto version = [&] { return ann.Ask([&] { return ReadMap(uid).version; }); };
    const int before = version();
    story.peers.Cut(ann.game);
    EXPECT_TRUE(ann.Sees([] { return !network->Client().IsOnline(); }, 60));
    // A save that shouldn't happen would need time to show itself. It gets some of the real clock
    // here and a second of the game's in the next line before the version is read.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    story.peers.Run(1);
    EXPECT_EQ(version(), before);
}

// Some things on the pages are the host's alone. The buttons must show that, and the host must
// also refuse it when a guest's game asks regardless.
TEST_F(EditorTogether, LocksForGuestsWhatIsTheMastersToSet) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ann.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Tower")); });
    const auto tower = []() -> Ref<EditorActor> {
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().actor.Type == "Tower")
                return thing;
        // Empty until the tower has arrived, so that it can be waited for below.
        return {};
    };
    ASSERT_TRUE(ben.Sees([&] { return bool(tower()); }));
    for (Story::Player* player : {&ann, &ben}) {
        player->game.Do([&] { EditorSelection::instance->Select(tower()); });
        ASSERT_TRUE(player->Plays("wait 0.5"));
        player->game.Do([&] {
            const bool isMaster = player == &ann;
            const ActorEditorUI& page = *FindFirst<ActorEditorUI>();
            // Team and deletion depend on who the player is, while a copy may be made by both.
            EXPECT_EQ(page.teamButtons[1]->IsUsable(), isMaster);
            EXPECT_EQ(page.btnDelete->IsUsable(), isMaster) << "Ann has made it";
            EXPECT_TRUE(page.btnClone->IsUsable());
        });
    }
    for (Story::Player* player : {&ann, &ben}) {
        ASSERT_TRUE(player->Plays("tap E \n wait 0.7"));
        EXPECT_EQ(player->Ask([] { return FindFirst<EditorMenuPage>()->playButton->IsActiveSelf(); }),
                  player == &ann);
    }
    // Its place is everybody's to change.
    const float before = ann.Ask([&] { return tower()->Thing().actor.Position.x; });
    // One request with something that is allowed and something that is not. The host has to take
    // the place from it and leave the team as it was.
    ben.game.Do([&] {
        MapThing wanted = tower()->Thing();
        wanted.actor.Position.x += 5;
        wanted.actor.Team = 1;
        tower()->Change(wanted);
    });
    // Five was asked for, and more than four is enough, so the host may still correct the place a
    // little.
    EXPECT_TRUE(ann.Sees([&] { return tower()->Thing().actor.Position.x > before + 4; }));
    EXPECT_EQ(ann.Ask([&] { return tower()->Thing().actor.Team; }), 0);
}

// The number by which a thing is found isn't fixed. When the master sends a thing with another
// one, every game must find it by the new number and no longer by the old.
TEST_F(EditorTogether, FindsThingsByTheIdsThatTheirMasterGivesThem) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    const auto [before, now] = ann.Ask([] {
        MapThing thing = Rock()->Thing();
        // Puts the new number into the copy and gives back the old one in the same step. The thing
        // itself learns of it by the call that follows.
        const int before = std::exchange(thing.id, EditorActor::NewId());
        Rock()->object.Get<NetworkView>()->Call(To::AllBuffered, "TakeThing",
                                                {network->Room().Me().number, ToJson(thing), 0});
        return std::pair(before, thing.id);
    });
    for (Story::Player* player : {&ann, &ben}) {
        EXPECT_TRUE(player->Sees([now] { return bool(EditorActor::Find(now)); }));
        EXPECT_FALSE(player->Ask([before] { return bool(EditorActor::Find(before)); }));
    }
}

// Goes into a match and back with host and guest, joined on the way by a friend. Everybody must
// play the map as it was when the match began, including what was added at the last moment.
TEST_F(EditorTogether, TakesAllToTheMatchAndBack) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ann.game.Do([] {
        WorldEditor::instance->Add("Crag 2");
        WorldEditor::instance->Play();
        // It comes late, but isn't lost.
        WorldEditor::instance->Add("Climbed watchtower");
    });
    for (Story::Player* player : {&ann, &ben}) {
        ASSERT_TRUE(player->Plays("until scene is WorldBuilder \n until health > 0"));
        EXPECT_TRUE(player->Sees([] { return WorldBuilder::instance->worldLoaded; }));
        // What was built in the world is counted against the record on the player's own disk, so
        // this fails if a thing wasn't built.
        EXPECT_EQ(player->Ask([] { return WorldBuilder::instance->standardRoot->ChildCount(); }),
                  player->Ask([&] { return ReadMap(uid).standardActors.size(); }));
        EXPECT_NE(Record(*player).find("Climbed watchtower"), std::string::npos);
    }
    // A friend who comes now gets the map, too.
    Story::Player& cleo = story.Add("Cleo");
    ASSERT_TRUE(
        cleo.Plays("press \"Join a game\" \n press Ann \n until scene is WorldBuilder \n until health > 0"));
    // Cleo has never been in the editor with them, so her copy can have come just by the match.
    EXPECT_EQ(Record(cleo), Record(ann));
    ann.game.Do([] { EditOwnMap(PlayedOwnMap()); });
    for (Story::Player* player : {&ann, &ben, &cleo}) {
        // Cleo comes along as well, although she joined for the match.
        ASSERT_TRUE(player->Plays("until scene is WorldEditor \n until health > 0"));
        EXPECT_TRUE(player->Sees([] { return bool(Rock()); }));
    }
}

// A guest sends forged changes, far too many things, and things that aren't any. The host must
// keep sound values and her limits, still be able to save, and not be made to write to the disk
// without pause.
TEST_F(EditorTogether, CantBeStoppedByAHostileBuilder) {
    Story::Player& ann = Host("Ann");
    Story::Player& mallory = Guest("Mallory");
    mallory.game.Do([] {
        const Ref<EditorActor> gate = FindFirst<EditorActor>();
        const Ref<NetworkView> view = gate->object.Get<NetworkView>();
        MapThing forged = gate->Thing();
        // A UID that would be a path out of the folder, a team that isn't his to set, and a scale
        // that is negative, zero and huge.
        forged.actor.UID = "../../x";
        forged.actor.Team = 1;
        forged.actor.Scale = {-1e9f, 0, 1e9f};
        view->Call(To::Master, "AskForChange", {ToJson(forged), 0});
        // Nothing at all, an object that isn't closed, a list in place of an object, and a number
        // beyond what a float can hold.
        for (const char* text : {"", "{", "[]", R"({"actor": {"Position": {"x": 1e39}}})"})
            view->Call(To::Master, "AskForChange", {text, 0});
        MapThing added = Catalogue::instance->Find("Editor_WarpGate")->thing;
        for (int number = 0; number < 9; ++number) {
            added.actor.UID = "gate" + std::to_string(number);
            // Created directly in the network, without the editor's own Add, so that it is up to
            // the host to count. Nine are sent, and with one there before, the numbers 0 to 2 fill
            // the four.
            network->Create("Editor thing", {}, {}, OwnedBy::Me, {ToJson(added)});
        }
        // The same UID again and again, and more things than may stay.
        for (int number = 0; number < 450; ++number)
            network->Create(
                "Editor thing", {}, {}, OwnedBy::Me,
                {ToJson(MapThing{.actor = {.UID = "same", .Type = "Prop", .Scale = Vector3::One}})});
        network->Create("Editor thing", {}, {}, OwnedBy::Me, {std::string("no thing")});
        network->Create("Editor thing", {}, {}, OwnedBy::Me, {});
    });
    story.peers.Run(5);
    bool isSaved = false;
    ann.game.Do([&] {
        const MapThing gate = FindFirst<EditorActor>()->Thing();
        EXPECT_EQ(gate.actor.Team, 0);
        EXPECT_NE(gate.actor.UID, "../../x");
        EXPECT_GT(gate.actor.Scale.x, 0);
        const Catalogue& catalogue = *Catalogue::instance;
        EXPECT_LE(catalogue.Count().things, Catalogue::MostThings);
        // Four are allowed, and one was there.
        EXPECT_EQ(catalogue.Count(*catalogue.Find("Editor_WarpGate")), 4);
        EXPECT_TRUE(FindByName("gate2"));
        // The save must be reported as whole. A save that merely ended would leave this false and
        // the wait below would run out.
        MapDraft::instance->Saved.Listen([&](bool isWhole) { isSaved = isWhole; });
        WorldEditor::instance->Save();
    });
    ASSERT_TRUE(ann.SeesOnDisk([&] { return isSaved; }));
    EXPECT_NO_THROW(ann.Ask([&] { return ReadMap(uid).title; }));

    // Of a hundred saves in three seconds one is made at once, and one later.
    const auto version = [&] { return ann.Ask([&] { return ReadMap(uid).version; }); };
    // Quiet time first, so that the save from above is over and doesn't count among those that
    // follow.
    story.peers.Run(6);
    const int before = version();
    for (int number = 0; number < 100; ++number) {
        mallory.game.Do([&] {
            MapDraft::instance->Change("title", std::to_string(number));
            WorldEditor::instance->Save();
        });
        story.peers.Run(0.03f);
    }
    story.peers.Run(10);
    ASSERT_TRUE(ann.SeesOnDisk([] { return !MapDraft::instance->HasChanges(); }));
    EXPECT_LE(version(), before + 2);
    // The last of the hundred titles. The later save has to take the map as it is by then, not as
    // it was when it was first asked for.
    EXPECT_EQ(ann.Ask([&] { return ReadMap(uid).title; }), "99");
}

// The host sends names that point out of the map's folder, and vanishes so that Ben's game writes
// its copy. His other file must stay untouched, and the copy must be whole nonetheless.
TEST_F(EditorTogether, LetsNoHostileHostWriteOverAGuestsFiles) {
    const char* const precious = "precious/precious.txt";
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    ben.game.Do([&] {
        Game::Current()->files.Write(precious, "Years of work");
        // This change makes Ben one of the builders. Without it no copy would be written, and
        // nothing would be tried.
        MapDraft::instance->Change("description", std::string("Built along"));
    });
    ann.game.Do([&] {
        MapDraft::instance->Change("title", std::string("Trap"));
        MapDraft::instance->Change("terrain/heightMapFileNameL", std::string("../") + precious);
        // The UID is sent by a call of its own to the others, past the draft's Change.
        MapDraft::instance->object.Get<NetworkView>()->Call(
            To::Others, "TakeChange", {std::string("UID"), std::string(R"("../precious")"), 0, 0});
    });
    story.peers.Run(1);
    story.peers.Remove(ann.game);
    const auto hasKeptAll = [] {
        const auto map = OwnMaps().empty() ? std::nullopt : FindMap(OwnMaps().front());
        // The picture has to be readable under the name in the kept record, so the name that Ann
        // sent must not have kept it from being written.
        return map && map->title == "Trap" && ReadMapPicture(map->UID, map->terrain.heightMapFileNameL);
    };
    EXPECT_TRUE(ben.SeesOnDisk(hasKeptAll));
    EXPECT_EQ(ben.Ask([&] { return Game::Current()->files.Read(precious); }), "Years of work");
}

// The host sends twenty maps that nobody asked for, with forty files each besides the record.
// Ben's game may take a few, but both the number of folders and that of files in one are limited.
TEST_F(EditorTogether, LetsNoHostileHostFillAGuestsDisk) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    // Waits for the room's own map first, so that it is already among the folders counted before.
    ASSERT_TRUE(ben.SeesOnDisk([&] { return bool(FindMap(uid)); }));
    const auto countFolders = [&] {
        return ben.Ask([] { return std::ranges::count_if(Game::Current()->files.List(""), IsMapId); });
    };
    const auto before = countFolders();
    ann.game.Do([] {
        const auto send = [](const std::string& method, const ValueList& arguments) {
            MapCopies::instance->object.Get<NetworkView>()->Call(To::Others, method, arguments);
        };
        for (int map = 0; map < 20; ++map) {
            const std::string record = "trap" + std::to_string(map) + ".txt";
            std::vector<std::string> names{record};
            // A sound little record for each, so that a map isn't refused for what it contains,
            // but for there being too many.
            send("TakePiece", {record, std::string(R"({"version": 1})"), true});
            for (int file = 0; file < 40; ++file) {
                names.push_back(std::to_string(file));
                send("TakePiece", {names.back(), std::string(), true});
            }
            // The list of names comes last, when the pieces it speaks of have been sent.
            send("TakeCopy", {Value(names)});
        }
    });
    story.peers.Run(5);
    EXPECT_TRUE(ben.SeesOnDisk([&] {
        // One of the sent maps must have arrived. Otherwise the limits below would be kept simply
        // because nothing was accepted.
        const auto map = FindMap("trap1");
        return map && map->version == 1;
    }));
    EXPECT_LE(countFolders(), before + 2) << "the room's own map is the third";
    EXPECT_LE(ben.Ask([] { return Game::Current()->files.List("trap1").size(); }), 18) << "with two marks";
}

// On the page for the map a guest finds things greyed out. He must be told why, and the page must
// fit in each of the eleven languages.
TEST_F(EditorTogether, TellsGuestsWhyTheyCannotPublish) {
    Host("Ann");
    Story::Player& ben = Guest("Ben");
    ASSERT_TRUE(
        ben.Plays("tap E \n wait 0.7 \n press Tabs/Places/Map \n wait 0.3 \n"
                  "expect shown \"Only the host can change what is grey.\""));
    for (int language = 10; language >= 0; --language)
        ben.game.Do([&] {
            LocalizationManager::instance->SetLanguage(language);
            EXPECT_THAT(Misfits(FindFirst<SharingUI>()->object), testing::IsEmpty()) << language;
        });
}

// Ben holds a group of two while Ann deletes it. When he lets go afterwards, nothing may come
// back, in his game or in hers.
TEST_F(EditorTogether, DeletesAGroupThatAGuestCarries) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    const auto things = [] { return FindAll<EditorActor>().size(); };
    const std::size_t before = ann.Ask(things);
    const std::string name = ben.Ask([] {
        const Ref<EditorActor> first = WorldEditor::instance->Add("Stone 1");
        ThingGroup::Join({first, WorldEditor::instance->Add("Agave")});
        return first->object.Name();
    });
    // Ann must know both things as one group. If she deleted earlier, one of them could be left
    // behind.
    ASSERT_TRUE(ann.Sees(
        [&] { return FindByName(name) && FindByName(name)->Get<EditorActor>()->Group().size() == 2; }));
    // Outlives the single steps, because Ben takes the group in one and lets go in another, with
    // Ann's deletion between.
    std::optional<Company> company;
    ben.game.Do([&] { company.emplace(FindByName(name)->Get<EditorActor>()); });
    story.peers.Run(1);
    ann.game.Do([&] { FindByName(name)->Get<EditorActor>()->Group().Delete(); });
    story.peers.Run(1);
    ben.game.Do([&] { company->LetGo(); });
    story.peers.Run(1);
    EXPECT_EQ(ann.Ask(things), before);
    EXPECT_EQ(ben.Ask(things), before);
}

// As long as Ann holds the crag, Ben's drag must be answered with a message.
TEST_F(EditorTogether, TellsWhoeverDragsWhatSomebodyElseMoves) {
    Story::Player& ann = Host("Ann");
    Story::Player& ben = Guest("Ben");
    std::optional<Company> company;
    ann.game.Do([&] {
        MapThing thing = Catalogue::instance->Find("Crag 2")->thing;
        thing.actor.UID = "crag";
        // Set on the ground at a place of the test's choosing, under a name that Ben's script can
        // use.
        thing.actor.Position = *WorldEditor::instance->table->GroundAt({0, 0, -30});
        company.emplace(WorldEditor::instance->Place(thing));
    });
    EXPECT_TRUE(
        ben.Plays("until count crag is 1 \n tap F \n wait 2 \n drag crag 0.3,0.8,3 \n"
                  "expect shown \"Somebody else is moving it.\""));
    // Let go after Ben's script has ended, as the message is due just while she holds it.
    ann.game.Do([&] { company->LetGo(); });
}

// The players meet in a lobby and not in the editor, so Host isn't used and uid stays empty. When
// the host makes a map there, the guest must be taken along into it without doing anything.
TEST_F(EditorTogether, AllOfALobbyGoAlong) {
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(
        "press \"Custom game\" \n press Head/Access right \n press Right/Play \n until scene is Lobby"));
    Story::Player& ben = story.Join("Ben", "Ann", Story::Gear::Mouse, "Lobby");
    ASSERT_TRUE(ann.Plays("press Tabs/Editor \n wait 0.2"));
    // A guest sees the same tab, but with the word that the host chooses.
    ASSERT_TRUE(ben.Plays("press Tabs/Editor \n wait 0.2 \n expect shown \"The host chooses\""));
    for (int language = 10; language >= 0; --language)
        ann.game.Do([&] {
            LocalizationManager::instance->SetLanguage(language);
            EXPECT_THAT(Misfits(*FindByPath("/Menu/Editor")), testing::IsEmpty()) << language;
        });
    ASSERT_TRUE(ann.Plays("press \"New map/Name\" \n type Valley \n press \"New map/Create\""));
    for (Story::Player* player : {&ann, &ben}) {
        ASSERT_TRUE(player->Plays("until scene is WorldEditor \n until health > 0"));
        EXPECT_TRUE(player->Sees([] { return MapDraft::instance->IsOpen(); }));
        EXPECT_EQ(player->Ask([] { return MapDraft::instance->Map().title; }), "Valley");
    }
}

// Four maps are made from one lobby, with a return to it after each. Every time the guest must
// arrive, and must have that map's files on his disk.
TEST_F(EditorTogether, AGuestOfTheLobbyGetsOneNewMapAfterTheOther) {
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(
        "press \"Custom game\" \n press Head/Access right \n press Right/Play \n until scene is Lobby"));
    Story::Player& ben = story.Join("Ben", "Ann", Story::Gear::Mouse, "Lobby");
    for (int number = 1; number <= 4; ++number) {
        SCOPED_TRACE(number);
        // After the first map the tab begins with the tiles of those that exist, so the page for a
        // new one has to be opened first.
        const std::string tile = number > 1 ? "press \"Tiles/New map\" \n wait 0.3 \n" : "";
        ASSERT_TRUE(ann.Plays("press Tabs/Editor \n wait 0.5 \n" + tile +
                              "press \"New map/Name\" \n type Valley" + std::to_string(number) +
                              "\n press \"New map/Create\""));
        for (Story::Player* player : {&ann, &ben})
            ASSERT_TRUE(player->Plays("until scene is WorldEditor \n until health > 0"));
        const std::string id = ann.Ask([] { return MapDraft::instance->Map().UID; });
        // Looked up under the host's id, which is new in each round, so files from an earlier map
        // can't pass for these.
        EXPECT_TRUE(ben.SeesOnDisk([&] { return FindMap(id).has_value(); }));
        ann.game.Do([] { CoreSceneLoader::instance->LoadSceneLoader("Lobby"); });
        // Both have to be back before the next map is made, or the guest would be called away
        // while still on the way.
        for (Story::Player* player : {&ann, &ben})
            ASSERT_TRUE(player->Plays("until scene is Lobby \n wait 1"));
    }
}

}  // namespace

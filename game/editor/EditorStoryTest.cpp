/*
 * Plays the map editor as its users do and checks what then is in the map, in the scene or on the
 * disk. All tests but the one of EditorPage build a MapMaker, whose player is ann: Does runs
 * scripted steps, game.Do runs code within her game, and Ask brings a value back from there. Many
 * steps end with a wait, since what they start takes some frames. Where a test plays a map, it
 * goes through the match and often back into the editor, so that what gets lost on the way shows.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <variant>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Selector.h"
#include "engine/paths/Paths.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Drawn.h"
#include "engine/scenery/GameScreen.h"
#include "engine/testing/FullDisk.h"
#include "engine/text/Utf8.h"
#include "game/bots/BotController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/MapTable.h"
#include "game/editor/TestMaker.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/pages/ActorEditorUI.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/ContextualActorUI.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/pages/HandMenuHint.h"
#include "game/editor/pages/InventoryEditorUI.h"
#include "game/editor/pages/WorldEditorUI.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/EscortPathVisualizerController.h"
#include "game/editor/things/PlatformSizeController.h"
#include "game/editor/things/SnapPointController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/TestMatch.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Overflow.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/EditorDoorController.h"
#include "game/world/map/MapFolder.h"
#include "game/world/terrain/TerrainGenerator.h"
#include "game/world/terrain/TextureGenerator.h"

namespace {

// Sorted by z, so that tests can compare by index: of two rocks, the first is the one with the
// smaller z. Things of another type, such as a WarpGate, are left out of the count.
std::vector<MapRecords::WorldActor> PropsInEditor() {
    std::vector<MapRecords::WorldActor> props;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        if (thing->Thing().actor.Type == "Prop")
            props.push_back(thing->Thing().actor);
    std::ranges::sort(props, {}, [](const auto& actor) { return actor.Position.z; });
    return props;
}

/// More than a page of the menu has room for.
std::string ManyWords() {
    // Sixty times nine characters are 540, far beyond the 200 that the tests below allow for a
    // description.
    std::string words;
    for (int i = 0; i < 60; ++i)
        words += "Hold on. ";
    return words;
}

class EditorByGear : public testing::TestWithParam<Story::Gear> {};

// Runs with the mouse and with the headset. The same checks follow the editing, the return from a
// match and the return from the main menu, so a loss can be put down to one of these ways.
TEST_P(EditorByGear, LeadsFromANewMapThroughAMatchOnItAndBack) {
    MapMaker maker(GetParam());
    Story::Player& ann = maker.ann;
    maker.BeginsMap("Valley; north");
    maker.Does("walk 0.3,0,1.2 0.3");

    // A hill, a path and a hole.
    const auto height = [&] {
        return ann.Ask([] { return GroundDraft::instance->Sheet().Heights(GroundSheet::Right).ToPng(); });
    };
    const auto paint = [&] {
        return ann.Ask([] { return GroundDraft::instance->Sheet().Weights(GroundSheet::Right).ToPng(); });
    };
    const auto holes = [&] {
        return ann.Ask([] { return GroundDraft::instance->Sheet().Holes(GroundSheet::Right); });
    };
    const std::string before = height();
    const std::string bare = paint();
    maker.UsesTool("Tools/Raise", "0.36,0.9,2.52", "0.36,0.9,2.5");
    EXPECT_NE(height(), before);
    maker.UsesTool("Layer 3", "-0.3,0.85,2.3", "0.2,0.85,2.3");
    EXPECT_NE(paint(), bare);
    maker.UsesTool("Tools/Hole", "-0.5,0.9,2.4", "-0.5,0.9,2.4");
    EXPECT_FALSE(holes().empty());
    maker.DoesInMenu("press Ground \n wait 0.3 \n press Tools/Select");

    // Three things: two become a group, and the third is scaled and copied.
    const std::string stone = maker.Adds("Stone 1"), cactus = maker.Adds("Organ cactus"),
                      agave = maker.Adds("Agave");
    // Counted once the three are there, so that the copy that is made below brings it to count +
    // 1.
    const std::size_t count = ann.Ask(PropsInEditor).size();
    const std::string finely = "press Settings \n press \"Body/Tabs/Others\" \n press \"Precision mode\"";
    // Both branches must reach the same result by different means: a stone and a cactus in one
    // group, and an agave that was enlarged and left one copy. The checks after them don't ask
    // which gear it was.
    if (maker.hasHeadset) {
        maker.Does("tap LeftLower \n wait 0.5");
        // The stroke begins in the air.
        maker.Does("look " + stone +
                   " \n hand right 0.1,-0.1,0.4 \n wait 1.2 \n hold RightTrigger \n wait 0.4");
        maker.Touches(stone);
        maker.Touches(cactus);
        maker.Does("release RightTrigger \n wait 0.5");
        maker.DoesInMenu(finely + " \n press \"Body/Tabs/Placing\" \n press \"Fast copies\"");
        // One hand holds it, and the other pulls; with grip and trigger together it leaves a copy.
        maker.Touches(agave);
        maker.Does(
            "hold RightGrip \n wait 0.5 \n hand right 0.1,-0.3,0.5 \n hand left 0,-0.3,0.5 \n"
            "hold LeftTrigger \n wait 0.3 \n hand left -0.15,-0.3,0.5 \n wait 0.3 \n release LeftTrigger \n"
            "hand left -0.4,-0.5,0.2 \n reach 0.2,1.1,1.9 right \n tap RightTrigger \n wait 0.3 \n"
            "reach 0.4,1.1,2 right \n release RightGrip \n wait 0.5");
    } else {
        // Gives the place of a thing, moved by an offset, in the form in which a script takes it.
        // The things were put down by the editor, so the test can't know their places beforehand.
        const auto placeOf = [&](const std::string& name, Vector3 off) {
            const Vector3 place = ann.Ask([&] { return FindByName(name)->transform.Position(); }) + off;
            return std::to_string(place.x) + "," + std::to_string(place.y) + "," + std::to_string(place.z);
        };
        // Away from each other, so that a box can hold two of them.
        maker.Does(
            "tap F \n wait 2 \n aim " + agave +
            " \n hold MouseLeft \n aim 0.2,0.9,3 \n hold MouseMiddle \n"
            "wheel 4 \n wait 0.2 \n release MouseMiddle \n tap MouseRight \n wait 0.3 \n aim 0.1,0.9,3.2 \n"
            "wait 0.3 \n release MouseLeft \n wait 0.5");
        // The box begins 0.2 before the stone and ends 0.2 beyond the cactus, along x as well as
        // z, so that the middles of both lie within it. The agave was carried out of the way
        // before.
        maker.Does("drag " + placeOf(stone, {-0.2f, 0, -0.2f}) + " " + placeOf(cactus, {0.2f, 0, 0.2f}) +
                   " \n wait 0.5 \n tap F");
    }
    const auto expectAllInPlace = [&] {
        EXPECT_NE(maker.Actor(stone).groupUID, "");
        EXPECT_EQ(maker.Actor(cactus).groupUID, maker.Actor(stone).groupUID);
        EXPECT_EQ(maker.Actor(agave).groupUID, "");
        // A scale above 1.2 shows that the pull of the second hand, or the wheel, has reached the
        // record and not just what is seen.
        EXPECT_GT(maker.Actor(agave).Scale.x, 1.2f);
        EXPECT_EQ(ann.Ask(PropsInEditor).size(), count + 1);
        EXPECT_FALSE(holes().empty());
    };
    expectAllInPlace();
    // Taken after the editing, to be compared once the map has been left and opened again.
    const std::string hill = height(), path = paint();

    // It is saved, played and won.
    maker.Does(MapMaker::OpensMenu + "press Head/Play \n until scene is WorldBuilder \n until health > 0");
    ASSERT_TRUE(ann.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    // The match builds one child for each prop of the map, the copy included.
    EXPECT_EQ(ann.Ask([] { return WorldBuilder::instance->standardRoot->ChildCount(); }), int(count) + 1);
    maker.Does("press Start \n until state is GameInProgress");
    // The match is ended from within, since the test is about the way back and not about winning.
    ann.game.Do([] { TheHub().SetGameEnded(true); });
    maker.Does("until shown \"Back to the editor\" \n wait 3 \n press \"Ways on/Editor\" \n" +
               MapMaker::ArrivesInEditor);
    expectAllInPlace();

    // The first return came straight from a match. This one goes out to the main menu and in again
    // by the list of maps, so the ground has to come from what was saved.
    maker.Does(MapMaker::OpensMenu +
               "press Map \n wait 0.3 \n press Body/Ways/Leave \n until scene is MainMenu \n wait 1 \n press "
               "Editor \n"
               "press \"Tiles/Valley; north\" \n press Map/Edit \n" +
               MapMaker::ArrivesInEditor);
    expectAllInPlace();
    EXPECT_EQ(height(), hill);
    EXPECT_EQ(paint(), path);
    // Playing and opening again have left one map, and not another one for each time.
    EXPECT_EQ(ann.Ask([] { return OwnMaps().size(); }), 1u);
}

// The instances serve both tests of EditorByGear, also the one about doors further down. The
// lambda gives the last part of their names.
INSTANTIATE_TEST_SUITE_P(WithEach, EditorByGear, testing::Values(Story::Gear::Mouse, Story::Gear::Headset),
                         [](const auto& gear) {
                             return gear.param == Story::Gear::Mouse ? "Mouse" : "Headset";
                         });

// First the way back from the menu of a running match. Then a map that can't be played: the press
// on Play must lead to a message that names the reason.
TEST(Editor, IsWhereOneComesBackToFromAMatchAndWithTheReasonWhenThereCanBeNone) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Does(MapMaker::OpensMenu +
               "press Head/Play \n until scene is WorldBuilder \n until health > 0 \n press Start \n"
               "until state is GameInProgress \n tap Escape \n wait 0.5 \n"
               "press \"Ways out/Editor\" \n" +
               MapMaker::ArrivesInEditor);
    // Takes the starting places of players out of the map. They are found by their list, and they
    // go through the network as things do that a player deletes.
    maker.ann.game.Do([] {
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().list == MapThing::List::PlayerSpawns)
                network->Destroy(thing->object);
    });
    maker.Does(MapMaker::OpensMenu +
               "press Head/Play \n wait 0.3 \n"
               "expect shown \"This map lacks the starting places that this mode needs.\"");
}

// A new match from the editor brings three rivals, and a reload of the level brings one. The last
// match comes after that reload, so the test fails if it goes on with the smaller number instead
// of beginning anew.
TEST(Editor, BringsRivalsToEachMatchAnew) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::CaptureTheFlag);
    const auto come = [&](std::size_t rivals) {
        return maker.ann.Sees([&] { return FindAll<BotController>().size() == rivals; });
    };
    const std::string plays = MapMaker::OpensMenu + "press Head/Play \n until scene is WorldBuilder";
    maker.Does(plays);
    ASSERT_TRUE(come(3));
    maker.ann.game.Do([] { CoreSceneLoader::instance->ReloadCurrentLevel(); });
    ASSERT_TRUE(come(1));
    maker.Does("until health > 0 \n tap Escape \n wait 0.5 \n press \"Ways out/Editor\" \n" +
               MapMaker::ArrivesInEditor + "\n" + plays);
    EXPECT_TRUE(come(3));
}

// Three cases, the later ones stronger. A plain map takes the player's default, Easy. With a wave
// written by its maker it is played at Normal, though nobody chose that. Once the map allows no
// choice, its own main difficulty counts, Hard.
TEST(Editor, LetsPlayersTryMapsAtTheirOwnDifficultyUnlessTheMapHasOne) {
    using enum AppSettings::Difficulty;
    MapMaker maker;
    maker.ann.game.Do([] { AppSettings::instance->defaultDifficulty = Easy; });
    maker.OpensFlatMap();
    // Plays the map once and returns to the editor, so that the next change can be made there. The
    // difficulty in the keys of the room has to agree with the one in the settings of the player.
    const auto difficultyOfMatch = [&] {
        maker.ann.game.Do([] { WorldEditor::instance->Play(); });
        maker.Does("until scene is WorldBuilder \n until health > 0");
        const AppSettings::Difficulty played =
            maker.ann.Ask([] { return AppSettings::instance->difficulty; });
        EXPECT_EQ(maker.ann.Ask([] { return RoomKeys::Difficulty.Read(); }), played);
        maker.ann.game.Do([] { EditOwnMap(PlayedOwnMap()); });
        maker.Does(MapMaker::ArrivesInEditor);
        return played;
    };
    EXPECT_EQ(difficultyOfMatch(), Easy);
    maker.ann.game.Do([] {
        const Wave own{.enemyTypes = {"Spider"}, .enemiesToSpawn = 3};
        MapDraft::instance->Change("stages/0/Waves/waves/-", own);
    });
    EXPECT_EQ(difficultyOfMatch(), Normal) << "for which the maker has written them";
    maker.ann.game.Do([] {
        MapDraft::instance->Change("mainDifficulty", std::string("Hard"));
        MapDraft::instance->Change("supportsMultipleDifficulties", false);
    });
    EXPECT_EQ(difficultyOfMatch(), Hard);
}

// Four ways out: by the menu, by a lost session, into a match while changes still come, and by a
// restart of the game. Before three of them another thing is added, whose name is then looked for
// in the file, so that an older save can't pass for the new one.
TEST(Editor, LosesNothingHoweverOneLeaves) {
    MapMaker maker;
    maker.OpensFlatMap();
    // Reads the file of the first own map rather than the draft, because only what is on the disk
    // outlives the editor.
    const auto saved = [&] {
        return maker.ann.Ask([] { return MapRecords::World::ToJSON(ReadMap(OwnMaps().front())); });
    };
    const auto adds = [&](const std::string& card) {
        maker.Does(MapMaker::OpensMenu + "press Things \n wait 0.3 \n press \"At hand/" + card +
                   "\" \n wait 0.3 \n");
    };
    const std::string edits =
        "until scene is MainMenu \n wait 1 \n press Editor \n press Tiles/Valley \n"
        "press Map/Edit \n" +
        MapMaker::ArrivesInEditor;
    adds("Agave");
    maker.Does("tap Escape \n wait 0.5 \n tap Escape \n wait 0.5 \n press Body/Ways/Leave \n" + edits);
    EXPECT_THAT(saved(), testing::HasSubstr("Agave"));

    adds("Quiver tree");
    maker.ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    maker.Does(edits);
    EXPECT_THAT(saved(), testing::HasSubstr("Quiver tree"));

    // What changes on the way into the match comes too late, and takes nothing away.
    maker.Does(MapMaker::OpensMenu + "press Head/Play");
    // Notes a change in each step until the draft is gone. The limit of 1000 steps of 0.01 s,
    // which is 10 s, keeps a draft that stays from holding up the test.
    for (int frames = 0; frames < 1000 && maker.ann.Ask([] { return bool(MapDraft::instance); }); ++frames) {
        maker.ann.game.Do([] { MapDraft::instance->NoteChange(); });
        maker.story.peers.Run(0.01f);
    }
    EXPECT_THAT(saved(), testing::HasSubstr("Quiver tree"));
    maker.Does(
        "until scene is WorldBuilder \n until health > 0 \n wait 1 \n tap Escape \n wait 0.5 \n"
        "press \"Ways out/Editor\" \n" +
        MapMaker::ArrivesInEditor);

    adds("Stone 1");
    // The game ends with the editor still open, so nothing but its own closing can save the new
    // stone.
    maker.ann.game.Restart();
    EXPECT_THAT(saved(), testing::HasSubstr("Stone 1"));
}

// Takes the place of what draws the photos and counts how often it is asked. It answers at once
// with an empty image of the wanted size, so that saving can go on. One count runs through the
// whole test; the other begins again with TakeCount, which lets a test look at single frames.
struct CountingPhotographer : GameScreen::Photographer {
    Image Picture(const Camera&, int width, int height) override {
        ++pictures;
        ++sinceLast;
        return Image(width, height);
    }
    std::optional<Image> Fetch(const LiveTexture&) override { return std::nullopt; }
    bool HasSeen(const Drawn&) const override { return false; }

    /// Since the last call.
    int TakeCount() { return std::exchange(sinceLast, 0); }

    int pictures = 0, sinceLast = 0;
};

// Three things together: no change is left, no saving is under way, and the map names a picture
// for its small map. The last one tells a save with photos from one that has left them out.
bool IsSavedWithPhotos() {
    const MapDraft& draft = *MapDraft::instance;
    return !draft.HasChanges() && !draft.IsSaving() && !draft.Map().terrain.miniMapFileName.empty();
}

TEST(Editor, SavesByItselfWithoutTheHaltForNewPhotos) {
    // Declared before the maker and therefore destroyed after it, since the game keeps a pointer
    // to it. The other tests with a photographer have the same order.
    CountingPhotographer photographer;
    MapMaker maker;
    maker.ann.game.Do([&] { gameScreen->photographer = &photographer; });
    maker.OpensFlatMap();
    ASSERT_TRUE(maker.ann.SeesOnDisk(IsSavedWithPhotos)) << "a new map gets its photos by itself";
    const int first = photographer.pictures;
    EXPECT_GE(first, 2);
    maker.ann.game.Do([] { MapDraft::instance->Change("description", std::string("Wind and sand")); });
    // 135 steps of one second are enough for the map to save itself. It must then be on the disk
    // with the photo count unchanged, since the new ones wait until the map is left.
    for (int seconds = 0; seconds < 135; ++seconds)
        maker.ann.game.Step(1);
    EXPECT_TRUE(maker.ann.SeesOnDisk(IsSavedWithPhotos));
    EXPECT_EQ(photographer.pictures, first);
    maker.Does(MapMaker::OpensMenu +
               "press Map \n wait 0.3 \n press Body/Ways/Leave \n until scene is MainMenu");
    EXPECT_GT(photographer.pictures, first) << "they come before the map is left";
}

TEST(Editor, SavesWithOnePhotoAFrameAtMost) {
    CountingPhotographer photographer;
    MapMaker maker;
    maker.ann.game.Do([&] { gameScreen->photographer = &photographer; });
    maker.OpensFlatMap();
    ASSERT_TRUE(maker.ann.SeesOnDisk(IsSavedWithPhotos));
    const int first = photographer.pictures;
    // Forgets the photos that belong to the opening of the map, which would otherwise be counted
    // for the first frame.
    photographer.TakeCount();
    maker.ann.game.Do([] {
        MapDraft::instance->Change("description", std::string("Wind and sand"));
        WorldEditor::instance->Save();
    });
    // Goes frame by frame, because a total couldn't tell two photos in one frame from two in
    // different ones. The total is asked for afterwards and must be two, so the loop can't pass by
    // taking none.
    for (int frame = 0; frame < 400; ++frame) {
        maker.ann.game.Step();
        ASSERT_LE(photographer.TakeCount(), 1) << frame;
    }
    EXPECT_TRUE(maker.ann.SeesOnDisk(IsSavedWithPhotos));
    EXPECT_EQ(photographer.pictures, first + 2) << "the list's and the map page's";
}

// A room that is lost leaves no time for photos. The next visit has to make up for them although
// nothing is edited in it, and the visit after that must find nothing left to do.
TEST(Editor, TakesThePhotosLaterThatALostRoomHasLeftOut) {
    CountingPhotographer photographer;
    MapMaker maker;
    maker.ann.game.Do([&] { gameScreen->photographer = &photographer; });
    maker.OpensFlatMap();
    ASSERT_TRUE(maker.ann.SeesOnDisk(IsSavedWithPhotos));
    // Opens the map, leaves it by the menu and gives the number of photos in between. The count
    // begins after the arrival, so that it covers the stay and the leaving.
    const auto photosOfNextVisit = [&] {
        maker.Does(
            "until scene is MainMenu \n wait 1 \n press Editor \n press Tiles/Valley \n press Map/Edit \n" +
            MapMaker::ArrivesInEditor);
        const int before = photographer.pictures;
        maker.Does(MapMaker::OpensMenu +
                   "press Map \n wait 0.3 \n press Body/Ways/Leave \n until scene is MainMenu");
        return photographer.pictures - before;
    };
    // It goes before the map is saved by itself, or after that.
    for (const int seconds : {0, 135}) {
        // The number of the round is the new description, so both rounds bring a real change: "0"
        // in the first and "135" in the second.
        maker.ann.game.Do([&] { MapDraft::instance->Change("description", std::to_string(seconds)); });
        for (int second = 0; second < seconds; ++second)
            maker.ann.game.Step(1);
        ASSERT_TRUE(seconds == 0 || maker.ann.SeesOnDisk(IsSavedWithPhotos));
        maker.ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        EXPECT_GT(photosOfNextVisit(), 0) << seconds;
        EXPECT_EQ(photosOfNextVisit(), 0) << seconds;
        // The second visit has ended in the main menu, and the next round begins with a change to
        // an open map.
        maker.Does("wait 1 \n press Editor \n press Tiles/Valley \n press Map/Edit \n" +
                   MapMaker::ArrivesInEditor);
    }
}

// When the game ends, the things of the map go as well. If the draft took that for the work of its
// maker, the map would be saved once more with another version, which is what the file is asked
// for here.
TEST(Editor, TakesTheEndOfItsThingsForNoChange) {
    MapMaker maker;
    maker.OpensFlatMap();
    const std::string uid = maker.ann.Ask([] { return MapDraft::instance->Map().UID; });
    const auto version = [&] { return maker.ann.Ask([&] { return ReadMap(uid).version; }); };
    const int before = version();
    maker.ann.game.Restart();
    EXPECT_EQ(version(), before);
}

// One drag does four things in turn: it picks the rock up, turns it, leaves a copy and carries the
// original on. Then a box groups both, a drag moves them together, and one key deletes them.
TEST(Editor, IsWorkedFromAboveWithTheMouseAlone) {
    MapMaker maker;
    maker.OpensFlatMap();
    // The rock's place on the map is where the mouse first aims. The table is 1:50 and has its
    // middle at z = 3.6, so 12 becomes 12 / 50 = 0.24 and -72 becomes 3.6 - 72 / 50 = 2.16.
    maker.Finds("rock", "Crag 2", {12, 0, -72});
    const auto rocks = [&] { return maker.ann.Ask(PropsInEditor); };
    // It is carried, turned, left as a copy, and put down further on.
    maker.Does(
        "tap F \n wait 2 \n"
        "aim 0.24,0.83,2.16 \n hold MouseLeft \n aim 0.3,0.8,2.6 \n wait 0.3 \n wheel 2 \n wait 0.2 \n"
        "tap MouseRight \n wait 0.3 \n aim 0.3,0.8,3.1 \n wait 0.3 \n release MouseLeft \n wait 0.5");
    ASSERT_EQ(rocks().size(), 2u);
    // Two steps of the wheel make 30 degrees, 15 for each. The copy was left after the turn, so it
    // has that as well.
    EXPECT_NEAR(rocks()[0].Rotation.y, 30, 0.1f);
    // The mouse goes from 2.6 to 3.1 between the copy and the end, and 0.5 on a table of 1:50 is
    // 25 m. The 3 m of leeway are for the height at which the rock is held.
    EXPECT_NEAR(rocks()[1].Position.z - rocks()[0].Position.z, 25, 3);
    EXPECT_TRUE(rocks()[0].groupUID.empty());

    // A box around both makes them one.
    maker.Does("drag 0.05,0.8,2.2 0.6,0.8,3.5 \n wait 0.5");
    EXPECT_FALSE(rocks()[0].groupUID.empty());
    EXPECT_EQ(rocks()[0].groupUID, rocks()[1].groupUID);
    const float before = rocks()[0].Position.x;
    // One rock is dragged and the other one is measured, so a move of more than 5 m proves that
    // the group goes along.
    maker.Does("drag " + rocks()[1].UID + " 0.5,0.83,3.1 \n wait 0.5");
    EXPECT_GT(rocks()[0].Position.x, before + 5);
    maker.Does("tap Y \n wait 0.5");
    EXPECT_TRUE(rocks().empty());
}

// The butte is much larger at its bounds than at its body. Clicks have to go by the body: beside
// it they meet nothing, or the stone that lies there, and on its flanks they meet the butte.
TEST(Editor, LetsPointersMeetLargeSceneryWhereverItIsSeen) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Finds("butte", "Butte", {0, 0, 0});
    // Beside its foot, but within its bounds.
    maker.Finds("stone", "Stone 1", {36, 0, -27});
    maker.Does("tap F \n wait 2");
    // Clicks at a place that is given in the map's own metres and tells the name of what was
    // chosen last, or nothing when there is no choice.
    const auto clicked = [&](Vector3 place) {
        const Vector3 on =
            maker.ann.Ask([&] { return WorldEditor::instance->table->transform.PointToWorld(place); });
        maker.Does("click " + std::to_string(on.x) + "," + std::to_string(on.y) + "," + std::to_string(on.z) +
                   " MouseLeft \n wait 0.2");
        return maker.ann.Ask([] {
            const Ref<EditorActor> thing = EditorSelection::instance->Last();
            return thing ? thing->object.Name() : "";
        });
    };
    // Still within the bounds of the butte, so a test against those alone would choose it here.
    EXPECT_EQ(clicked({34, 0, -20}), "");
    EXPECT_EQ(clicked({18, 10, 0}), "butte");
    EXPECT_EQ(clicked({-15, 10, -10}), "butte");
    EXPECT_EQ(clicked({36, 0.5f, -27}), "stone");
}

TEST(Editor, JoinsPiecesThatComeNearEachOther) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        const Ref<EditorActor> floor = WorldEditor::instance->Add("Station floor");
        const Ref<EditorActor> wall = WorldEditor::instance->Add("Station wall");
        ASSERT_TRUE(floor && wall);
        // Four metres wide, on a table of 1:50.
        const Vector3 middle = floor->transform.Position();
        // A tile is 0.08 wide on the table. The floor's edge lies 0.04 from its middle and the
        // wall's another 0.04 from its own, so the wall belongs at 0.08. It is offered 0.005 too
        // far, 0.01 too high and turned by 20 degrees. At 0.3 no edge is near enough, and there is
        // no answer.
        const Company::Place nearly{middle + Vector3{0.085f, 0.01f, 0}, Quaternion::Euler(0, 20, 0)};
        const auto place = SnapPointController::JoinFrom(wall->object, nearly);
        ASSERT_TRUE(place);
        // Its left edge meets the right one of the floor.
        EXPECT_LT(Distance(place->position, middle + Vector3{0.08f, 0, 0}), 0.001f);
        EXPECT_FALSE(SnapPointController::JoinFrom(wall->object, {middle + Vector3{0.3f, 0, 0}, {}}));
    });
}

// A wall that is held askew at the end of a door has to take the nearest quarter turn and still
// touch the door with its own end, also when it goes off to the side.
TEST(Editor, LeadsWallsAroundCorners) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        const Ref<EditorActor> door = WorldEditor::instance->Add("Station door");
        const Ref<EditorActor> wall = WorldEditor::instance->Add("Station wall");
        ASSERT_TRUE(door && wall);
        const Vector3 end = door->transform.Position() + Vector3{0.04f, 0, 0};
        for (const float turned : {80, -80, 10}) {
            // The nearest quarter turn: 80 / 90 rounds to 1 and gives 90 degrees, -80 gives -90,
            // and 10 gives 0. The arm is half a wall in that direction, so end + arm is the middle
            // of a wall that begins at the end of the door.
            const Quaternion there = Quaternion::Euler(0, std::round(turned / 90) * 90, 0);
            const Vector3 arm = there * Vector3{0.04f, 0, 0};
            const auto place = SnapPointController::JoinFrom(
                wall->object, {end + arm + Vector3{0.01f, 0, 0.01f}, Quaternion::Euler(0, turned, 0)});
            ASSERT_TRUE(place) << turned;
            EXPECT_LT(Distance(place->position, end + arm), 0.001f) << turned;
            EXPECT_LT(Angle(place->rotation, there), 1) << turned;
        }
    });
}

// Both pieces have several ends nearby that they could join, and the wrong one would put the wall
// into the opening of the arch.
TEST(Editor, ClosesNoArchwayWithAWall) {
    MapMaker maker;
    maker.BeginsMap("Arch");
    maker.Finds("archway", "Ancient gate", {-3, 2, -20});
    maker.Finds("wall", "Ancient wall", {13.5f, 2, -29});
    // Between the barriers of a new map, which both of them could join.
    maker.Does(
        "tap F \n wait 2 \n drag archway 0.05,0.88,2.85 \n wait 0.3 \n"
        "drag wall 0.13,0.88,2.85 \n wait 0.3");
    // The drags end over about 2.5 and 6.5 in x and -37.5 in z. Joined, the pieces come to 1 and
    // 9, in one line at -37, 8 m from middle to middle.
    EXPECT_LT(Distance(maker.Actor("archway").Position, {1, 2, -37}), 0.01f);
    EXPECT_LT(Distance(maker.Actor("wall").Position, {9, 2, -37}), 0.01f);
}

TEST(Editor, StandsWallsAlongTheEdgesOfFloors) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        const Ref<EditorActor> floor = WorldEditor::instance->Add("Station floor");
        const Vector3 middle = floor->transform.Position();
        // Both places are offsets from the middle of the floor. The first place and angle are how
        // the piece is held, the others how it has to stand. A wall held at 0.045 and 70 degrees
        // belongs on the edge at 0.04 with 90. A half wall takes the half of the edge that it is
        // nearer to, with its middle at 0.02 or -0.02.
        struct Case {
            std::string piece;
            Vector3 carriedTo;
            float turned;
            Vector3 stands;
            float turnedThere;
        };
        // Four metres wide, on a table of 1:50. The side that looks out still does.
        const std::vector<Case> cases{
            {"Station wall", {0.045f, 0.005f, 0.01f}, 70, {0.04f, 0, 0}, 90},
            {"Station wall", {0.045f, 0.005f, 0.01f}, -70, {0.04f, 0, 0}, -90},
            {"Station wall", {0.01f, 0, -0.05f}, 20, {0, 0, -0.04f}, 0},
            {"Station wall", {0.064f, 0, 0}, 10, {0.04f, 0, 0}, 90},
            {"Station door", {0.01f, 0, 0.03f}, 170, {0, 0, 0.04f}, 180},
            {"Station half wall", {0.025f, 0, 0.045f}, 10, {0.02f, 0, 0.04f}, 0},
            {"Station half wall", {-0.025f, 0, 0.045f}, 10, {-0.02f, 0, 0.04f}, 0},
        };
        for (const Case& one : cases) {
            const Ref<EditorActor> wall = WorldEditor::instance->Add(one.piece);
            const auto place = SnapPointController::JoinFrom(
                wall->object, {middle + one.carriedTo, Quaternion::Euler(0, one.turned, 0)});
            ASSERT_TRUE(place) << one.piece;
            EXPECT_LT(Distance(place->position, middle + one.stands), 0.001f)
                << one.piece << " " << one.turned << " at " << (place->position - middle).x << " "
                << (place->position - middle).z;
            EXPECT_LT(Angle(place->rotation, Quaternion::Euler(0, one.turnedThere, 0)), 1)
                << one.piece << " " << one.turned;
            // Otherwise the next piece could join this wall instead of the floor.
            wall->object.Destroy();
        }
    });
}

// A roof joins the upper edge of a wall and lies on one side of it. The test goes on to what may
// share a place: a second floor may not lie in the first, but a roof may lie on it, and a door may
// stand on the wall as the next storey.
TEST(Editor, LaysCeilingsAndRoofsOnWalls) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        const Vector3 middle = WorldEditor::instance->Add("Station floor")->transform.Position();
        const Ref<EditorActor> wall = WorldEditor::instance->Add("Station wall");
        // At the edge of the floor, on a table of 1:50.
        const Vector3 top = middle + Vector3{0, 0.08f, 0.04f}, over{0, 0, -0.04f};
        wall->transform.SetPosition(middle + Vector3{0, 0, 0.04f});
        const auto joined = [](const Ref<EditorActor>& piece, Vector3 place) {
            return SnapPointController::JoinFrom(piece->object, {place, {}});
        };
        const Ref<EditorActor> dome = WorldEditor::instance->Add("Station dome");
        EXPECT_FALSE(joined(dome, middle + Vector3{0.08f, 0, 0.08f})) << "at the foot of a wall";
        dome->object.Destroy();
        for (const char* piece : {"Station roof", "Station dome", "Ancient skylight", "Station floor"}) {
            const Ref<EditorActor> roof = WorldEditor::instance->Add(piece);
            for (const Vector3 side : {over, -over}) {
                // The roof is held just a fifth of the way off the wall, 0.008 of 0.04. That small
                // lean has to decide on which side it comes to lie.
                const auto place = joined(roof, top + side * 0.2f);
                ASSERT_TRUE(place) << piece;
                EXPECT_LT(Distance(place->position, top + side), 0.001f) << piece;
            }
            roof->object.Destroy();
        }
        WorldEditor::instance->Add("Station floor")->transform.SetPosition(top + over);
        const auto again = joined(WorldEditor::instance->Add("Station floor"), top + over * 0.9f);
        // No answer is fine, and so is another place. What mustn't come is the one where a floor
        // lies already.
        EXPECT_TRUE(!again || Distance(again->position, top + over) > 0.07f) << "twice";
        EXPECT_TRUE(joined(WorldEditor::instance->Add("Station roof"), top + over * 0.9f)) << "on a ceiling";
        const auto above = joined(WorldEditor::instance->Add("Station door"), top + Vector3{0, 0.01f, 0});
        ASSERT_TRUE(above);
        EXPECT_LT(Distance(above->position, top), 0.001f) << "the next storey";
    });
}

// In a station the ground is made of floor pieces, so a new gate has to find one. The piece below
// it is taken to be one whose middle is at most 5 m away along x and along z.
TEST(Editor, PutsNewThingsOnTheFloorsOfAStation) {
    MapMaker maker;
    maker.Does("press Editor \n press \"Space station\" \n press \"New map/Create\" \n" +
               MapMaker::ArrivesInEditor + "tap F \n wait 2");
    maker.ann.game.Do([] {
        const Vector3 gate = WorldEditor::instance->Add("Editor_WarpGate")->Thing().actor.Position;
        constexpr float HalfTile = 5;
        EXPECT_TRUE(std::ranges::any_of(FindAll<EditorActor>(), [&](const Ref<EditorActor>& one) {
            const Vector3 way = one->Thing().actor.Position - gate;
            return one->Thing().actor.AddressableId == "Station floor" && std::abs(way.x) <= HalfTile &&
                   std::abs(way.z) <= HalfTile;
        }));
    });
}

// A hand takes a large thing at the spot that it touches, and the thing must not jump into the
// hand. Holding alone changes nothing, and after that both move by the same way.
TEST(Editor, LetsHandsTakeLargeThingsWhereTheyTouchThem) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    maker.Does("walk 0.3,0,1.2 0.3");
    maker.Finds("tower", "Watchtower", {5, 0, -75});
    maker.Touches("tower");
    const auto place = [&] {
        return maker.ann.Ask([] { return FindByName("tower")->transform.Position(); });
    };
    const auto hand = [&] {
        return maker.ann.Ask(
            [] { return ZelvorPlayerController::instance->RightHand->transform.Position(); });
    };
    EXPECT_TRUE(maker.ann.Ask([] { return FindByName("tower")->GetBelow<Drawn>()->outline.a > 0; }));
    const Vector3 foot = place(), from = hand();
    // The tower's own place is more than 0.12 from the hand, so it is clearly held somewhere else.
    // If holding brought the two together, the next check would see it move.
    EXPECT_GT(Distance(foot, from), 0.12f);
    maker.Does("hold RightGrip \n wait 0.3");
    EXPECT_LT(Distance(place(), foot), 0.001f);
    maker.Does("reach 0.2,1.1,1.9 right \n wait 0.3");
    // Compares the ways of both and not their places: the tower keeps the distance to the hand
    // that it had when it was taken.
    EXPECT_LT(Distance(place() - foot, hand() - from), 0.01f);
    maker.Does("release RightGrip \n wait 0.5");
    EXPECT_GT(Distance(place(), foot), 0.1f);
}

TEST(Editor, SavesByItselfAfterAWhile) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Finds("rock", "Crag 2", {});
    maker.ann.game.Do([] { MapDraft::instance->NoteChange(); });
    // 1810 steps of half a second are 905 s, a little more than 15 minutes. After that the rock
    // must be in the file, without anybody having saved.
    for (int halfSecond = 0; halfSecond < 2 * 905; ++halfSecond)
        maker.ann.game.Step(0.5f);
    EXPECT_TRUE(maker.ann.Sees([] { return ReadMap(OwnMaps().at(0)).standardActors.size() == 1; }));
}

// On a smaller land the things have to move in from what is cut away. The places from before must
// come back with the old size, so the move can't simply overwrite them.
TEST(Editor, TakesAllAlongToASmallerLandAndBack) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Domination);
    const auto places = [&] {
        return maker.ann.Ask([] {
            std::map<int, Vector3> places;
            // The network's number tells which thing is which before and after, since places say
            // nothing about that when all of them may move.
            for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
                places[thing->object.Get<NetworkView>()->id] = thing->Thing().actor.Position;
            return places;
        });
    };
    const std::map<int, Vector3> before = places();
    maker.ResizesLand(1);
    const Vector2 limits = MapRecords::WorldTerrain{.size = 1}.Limits();
    for (const auto& [view, place] : places()) {
        EXPECT_LT(std::abs(place.x), limits.x);
        EXPECT_LT(std::abs(place.z), limits.y);
    }
    maker.ResizesLand(2);
    for (const auto& [view, place] : places())
        EXPECT_LT(Distance(place, before.at(view)), 0.1f) << "who only tries sizes loses nothing";
}

// One rock lies on a hill that all sizes have, and must keep its place through all of them. The
// other one lies where smaller lands end. It may be moved there, but has to be on land and at the
// height of the ground, and to come back with the size that it was put on.
TEST(Editor, KeepsThingsOnTheirHillsOnLandsOfAllSizes) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ResizesLand(3);
    // On the south side, which the second size once didn't show, and beyond what the smallest has.
    const Vector3 hill{12, 0, -36}, far{72, 0, -144};
    for (const Vector3 place : {hill, far})
        maker.RaisesHill(place, 0.15f);
    const float top = maker.GroundAt(hill), farTop = maker.GroundAt(far);
    ASSERT_GT(top, 8);
    maker.Finds("rock", "Stone 1", {hill.x, top, hill.z});
    maker.Finds("distant", "Stone 1", {far.x, farTop, far.z});
    const auto expectRock = [&] {
        const Vector3 rock = maker.Actor("rock").Position;
        EXPECT_LT(Distance(rock, {hill.x, top, hill.z}), 0.1f);
        EXPECT_NEAR(rock.y, maker.GroundAt(rock), 0.1f);
    };
    // Larger lands come first and smaller ones last, so that the map is saved below while the far
    // rock is moved in.
    for (const int size : {4, 5, 2, 1}) {
        maker.ResizesLand(size);
        expectRock();
        const Vector3 distant = maker.Actor("distant").Position;
        EXPECT_TRUE(maker.ann.Ask([&] { return WorldEditor::instance->table->IsOnLand(distant); }));
        EXPECT_NEAR(distant.y, maker.GroundAt(distant), 0.1f);
    }

    // Also once it was saved, left and opened again.
    const std::string uid = maker.ann.Ask([] { return MapDraft::instance->Map().UID; });
    maker.DoesInMenu("press Map \n wait 0.3 \n press Tools/Save");
    ASSERT_TRUE(maker.ann.SeesOnDisk([] { return !MapDraft::instance->HasChanges(); }));
    maker.Does(
        "tap E \n wait 0.7 \n press Map \n wait 0.3 \n press Ways/Leave \n until scene is MainMenu \n wait "
        "1");
    maker.ann.game.Do([&] { EditOwnMap(uid); });
    maker.Does(MapMaker::ArrivesInEditor);
    expectRock();
    const auto expectAll = [&] {
        expectRock();
        EXPECT_NEAR(maker.GroundAt(far), farTop, 0.01f);
        EXPECT_LT(Distance(maker.Actor("distant").Position, {far.x, farTop, far.z}), 0.1f);
    };
    // The size on which both were put. After the map was saved and opened on the smallest land,
    // the hill, its height and the far rock must all be back.
    maker.ResizesLand(3);
    expectAll();
    maker.ResizesLand(2);
    EXPECT_GT(Distance(maker.Actor("distant").Position, far), 20);
    // Taking back the change of size has to bring back the places too, and not the size alone.
    maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    maker.Does("wait 0.3");
    expectAll();
}

TEST(Editor, KeepsTheDepthOfRocksOnLandsOfAllSizesAlsoInACopy) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ResizesLand(3);
    // The wide cells of the largest land cut off its top, so that the rock there lies less deep.
    const Vector3 hill{6, 0, -30};
    maker.RaisesHill(hill, 0.08f);
    // The rock is sunk 2.2 m into the hill. What has to be kept is its own height, and not its
    // distance from a ground that changes with the size of the land.
    const Vector3 deep = hill + Vector3::Up * (maker.GroundAt(hill) - 2.2f);
    maker.Finds("rock", "Stone 1", deep);
    maker.ResizesLand(5);
    // Makes sure that the case is there at all: on the largest land less than 1.8 m of the 2.2 m
    // are left above the rock. Without that the next check would prove little.
    ASSERT_LT(maker.GroundAt(hill), deep.y + 1.8f);
    EXPECT_LT(Distance(maker.Actor("rock").Position, deep), 0.01f);

    const std::string uid = maker.ann.Ask([] { return MapDraft::instance->Map().UID; });
    maker.DoesInMenu("press Map \n wait 0.3 \n press Tools/Save");
    ASSERT_TRUE(maker.ann.SeesOnDisk([] { return !MapDraft::instance->HasChanges(); }));
    maker.Does(
        "tap E \n wait 0.7 \n press Map \n wait 0.3 \n press Ways/Leave \n until scene is MainMenu \n wait "
        "1");
    // The copy is made while the land has its largest size. Back at the third size it must have
    // the old depth, so what is remembered about the ground has to go into the copy as well.
    maker.ann.game.Do([&] { CommunityMapsUIController::instance->CloneMap(uid, "copy"); });
    ASSERT_TRUE(maker.ann.Sees([] { return FindMap("copy").has_value(); }));
    maker.ann.game.Do([] { EditOwnMap("copy"); });
    maker.Does(MapMaker::ArrivesInEditor);
    maker.ResizesLand(3);
    EXPECT_LT(Distance(maker.Actor("rock").Position, deep), 0.01f);
}

// Who can't save mustn't be kept in the editor, but mustn't lose the work unasked either. The
// first press ends in a warning, and the second one leaves.
TEST(Editor, LetsWhoCantSaveLeaveWithTheSecondPress) {
    MapMaker maker;
    maker.OpensFlatMap();
    const std::string data = maker.ann.Ask([] { return Game::Current()->files.PathOf(""); }),
                      folder = data.substr(0, data.size() - 1), away = folder + "-away";
    maker.ann.game.Do([] {
        MapDraft::instance->Change("title", std::string("Lost"));
        // Settings would be missed first.
        Game::Current()->preferences.Save();
    });
    // The folder with the player's data is moved away while the game runs, and a plain file takes
    // its name. That fails in the same way for whoever runs the test, whatever rights they have.
    std::filesystem::rename(folder, away);
    // In its place nothing can be written, and no folder made.
    std::ofstream{folder};
    maker.Does(
        "tap E \n wait 0.7 \n press Tabs/Places/Map \n wait 0.3 \n press Ways/Leave \n until shown \"Press "
        "again to leave\"");
    EXPECT_EQ(maker.ann.Ask([] { return Game::Current()->scenes.Active().Name(); }), "WorldEditor");
    maker.Does("press Ways/Leave \n until scene is MainMenu");
    // The file has to go first, since the folder gets its name back. The game still needs the
    // folder when the maker ends.
    std::filesystem::remove(folder);
    std::filesystem::rename(away, folder);
}

// One trigger stands half a metre from the middle of the zone and the other one 20 m away. The
// first has to take the colour of the zone, the second must not.
TEST(Editor, GivesTriggersTheColourOfTheZoneThatTheyBelongTo) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Finds("zone", "OcclusionVolume_Runtime", {});
    maker.Finds("inside", "OcclusionTrigger_Runtime", {0.5f, 0, 0});
    maker.Finds("alone", "OcclusionTrigger_Runtime", {20, 0, 0});
    maker.Does("wait 1");
    const auto edgesOf = [&](const char* name) {
        return maker.ann.Ask([&] { return FindByName(name)->GetBelow<WorldLine>()->colour; });
    };
    EXPECT_EQ(edgesOf("inside"), edgesOf("zone"));
    EXPECT_NE(edgesOf("alone"), edgesOf("zone"));
    maker.ann.game.Do([] {
        // The colour of the body is compared with the model on the card of the same thing, so that
        // what one picks in the menu is what one gets.
        const auto colourOf = [](SceneObject& thing) { return thing.GetBelow<Drawn>()->Wears().colour; };
        for (const char* name : {"zone", "inside", "alone"}) {
            SceneObject& thing = *FindByName(name);
            EXPECT_EQ(colourOf(thing),
                      colourOf(*Catalogue::instance->LookOf(thing.Get<EditorActor>()->Thing())))
                << name << " looks like its card";
        }
    });

    // What is written on it doesn't keep the mouse from it.
    maker.Does("tap F \n wait 2 \n click 0.4,0.9,3.6 \n wait 0.3");
    // The click goes to where the lone trigger stands: 20 m are 0.4 on the table, and its z of 0
    // is at 3.6.
    EXPECT_EQ(maker.ann.Ask([] {
        const Ref<EditorActor> chosen = EditorSelection::instance->Last();
        return chosen ? chosen->object.Name() : "";
    }),
              "alone");
}

// Follows one setting from the panel into the match. The panel is tried with a single door, with a
// wall and two doors as a group, and with one door of that group, and the match must have the last
// value for both doors.
TEST(Editor, BringsDoorsAndWallsToTheMatchAsTheyWereSet) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Finds("door", "Spaceship_Wall_Int_Door_Animated", {12, 0, -72});
    maker.Finds("other door", "Spaceship_Wall_Int_Door_Animated", {20, 0, -72});
    maker.Finds("wall", "Station wall", {-12, 0, -70});
    const auto chooses = [&](const char* name) {
        maker.ann.game.Do([&] { EditorSelection::instance->Select(FindByName(name)->Get<EditorActor>()); });
        maker.Does("wait 0.3");
    };
    const auto time = [&] {
        return maker.ann.Ask([] { return FindAll<ActorEditorUI>().at(0)->openingTime->Get(); });
    };
    chooses("door");
    maker.Does("press Delay/More \n press Delay/More \n wait 0.2");
    EXPECT_EQ(time(), "2 s");
    // A group's panel is about all its doors, whichever part was chosen.
    maker.ann.game.Do([] {
        ThingGroup::Join({FindByName("wall")->Get<EditorActor>(), FindByName("door")->Get<EditorActor>(),
                          FindByName("other door")->Get<EditorActor>()});
    });
    chooses("wall");
    // The dash stands for different values: one door has 2 s by now, and the other one was not
    // touched. The wall has no such time, but is chosen here to show that the panel asks the
    // group.
    EXPECT_EQ(time(), "–");
    chooses("door");
    maker.Does("press Delay/More \n wait 0.2");
    // One more press counts on from the 2 s of the chosen door and sets the whole group, as the
    // match shows below with 3 for both.
    EXPECT_EQ(time(), "3 s");
    maker.Does(MapMaker::OpensMenu + "press Head/Play \n until scene is WorldBuilder \n until health > 0");
    ASSERT_TRUE(maker.ann.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    maker.ann.game.Do([] {
        for (const char* door : {"door", "other door"})
            EXPECT_EQ(FindByName(door)->Get<EditorDoorController>()->countDown, 3) << door;
        // The wall stands at z = -70. The ray begins 5 m before it, at a height of 1.5 m, and
        // reaches 5 m beyond, so it meets the wall only if that has a body in the match.
        const std::optional<Hit> wall = physics->Ray({-12, 1.5f, -75}, Vector3::Forward, 10);
        ASSERT_TRUE(wall);
        EXPECT_EQ(wall->object->Name(), "Station wall(Clone)");
    });
}

// Two kinds of doors: the large one goes by its button, once to open and once more to close, and
// the small one by somebody coming near.
TEST_P(EditorByGear, BuildsDoorsThatOpenInTheMatch) {
    MapMaker maker(GetParam());
    maker.OpensFlatMap();
    maker.Finds("large", "P_E_Gate_Full_01", {0, 0, -60});
    maker.Finds("small", "Spaceship_Wall_Int_Door_Animated", {20, 0, -60});
    maker.ann.game.Do([] { MapDraft::instance->NoteChange(); });
    maker.Does(MapMaker::OpensMenu +
               "press Head/Play \n until scene is WorldBuilder \n until health > 0 \n"
               "headset: hand left -0.4,-0.5,0.2 \n press Start \n until count \"large/Back button\" is 1");
    const auto isOpen = [&](const char* name) {
        return maker.ann.Ask([&] { return FindByName(name)->Get<EditorDoorController>()->isOpen; });
    };
    // By key from where its light draws one, and with the weapon in hand.
    const std::string presses =
        "mouse: draw \n mouse: walk \"large/Back button\" 3 \n headset: walk \"large/Back button\" 0.6 \n"
        "look \"large/Back button\" \n wait 0.3 \n mouse: expect shown Press \n mouse: tap G \n"
        "headset: reach \"large/Back button\" right \n wait 0.3 \n headset: hand right 0.2,-0.4,0.2 \n"
        "wait 0.7";
    // Steps that begin with "mouse:" or "headset:" are for that gear, so one text serves both. It
    // runs twice, as the same press has to open the door and then close it.
    maker.Does(presses);
    EXPECT_TRUE(isOpen("large"));
    maker.Does(presses);
    EXPECT_FALSE(isOpen("large"));

    // Asked before she walks there, since a door that stands open from the beginning would pass
    // the check after it.
    EXPECT_FALSE(isOpen("small"));
    maker.Does("walk small 4 \n wait 0.3");
    EXPECT_TRUE(isOpen("small"));
}

// When the land grows, the place where its maker stands has to give way. The test looks at that
// for a change of size, for a map that opens with the large land, for the button that leads back,
// and for a move to another side.
TEST(Editor, MovesItsPlatformWithTheLand) {
    MapMaker maker;
    maker.BeginsMap("Wide land");
    const auto feet = [&] { return maker.ann.Ask([] { return Senses::Feet(); }); };
    // The widest land would reach to where the player stands.
    maker.ann.game.Do([] { MapDraft::instance->Change("terrain/size", 5); });
    maker.Does("wait 2");
    // The middle of the table is at z = 3.6, and half of the widest land takes 7.2, so its near
    // edge lies at -3.6. The feet have to be beyond that.
    EXPECT_LT(feet().z, 3.6f - 7.2f);
    maker.ann.game.Do([] {
        // Its hills are as high as they were, and what stands on the ground still does.
        const GroundDraft& ground = *GroundDraft::instance;
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
            // The things must have gone along with the new land: near the height that the ground
            // has there now, with 5 m for sunken rocks, and below 17 m.
            const Vector3 place = thing->Thing().actor.Position;
            // On slopes the feet of rocks reach down into it.
            EXPECT_NEAR(place.y, ground.ToWorld(ground.ToSheet(place)).y, 5) << thing->Kind();
            EXPECT_LT(place.y, 17);
        }
    });
    EXPECT_TRUE(maker.ann.Ask([] { return PlatformSizeController::instance->largePlatform->IsActive(); }));
    // Nor may it when the map is opened.
    maker.ann.game.Do([] { WorldEditor::instance->Save(); });
    ASSERT_TRUE(maker.ann.SeesOnDisk([] { return !MapDraft::instance->HasChanges(); }));
    maker.ann.game.Do([] { EditOwnMap(OwnMaps().at(0)); });
    maker.Does("until scene is loading \n" + MapMaker::ArrivesInEditor);
    EXPECT_LT(feet().z, 3.6f - 7.2f);
    // She goes 5 to the side first, so that an x near 0 shows that the button has brought her back
    // to the middle.
    maker.Does("walk 5,0,-7 0.5");
    maker.DoesInMenu("press Map \n wait 0.3 \n press Ways/Platform");
    EXPECT_NEAR(feet().x, 0, 0.1f);
    maker.Does(MapMaker::OpensMenu + "press Map \n wait 0.3");
    EXPECT_FALSE(maker.ann.Ask([] { return FindFirst<WorldEditorUI>()->tableButton->IsUsable(); }))
        << "she stands there already";
    maker.Does("tap E \n wait 0.5");

    maker.DoesInMenu("press Settings \n press \"Body/Tabs/Others\" \n press Others/Platform right");
    // On the next side the map keeps a new place for the platform, and the surroundings are
    // shifted to match it.
    EXPECT_EQ(maker.ann.Ask([] { return MapDraft::instance->Map().editorPlatform; }),
              (Vector3{0, 35.14f, 360}));
    EXPECT_NEAR(maker.ann.Ask([] { return LandAround::instance->transform.Position().z; }), -360, 0.1f);
}

// Larger lands push the maker back, and smaller ones have to bring her along, or the table would
// be out of reach. What is compared is her distance to the near edge, before, during and after.
TEST(Editor, KeepsItsMakersAtTheTableWhenTheLandGetsSmallerAgain) {
    MapMaker maker;
    maker.OpensFlatMap();
    // From the feet to the near edge of the land: the middle of the table less half the depth of
    // the land at the table's scale. It is positive while she stands in front of the table.
    const auto beforeEdge = [&] {
        return maker.ann.Ask([] {
            const MapTable& table = *WorldEditor::instance->table;
            const float half = MapDraft::instance->Map().terrain.Limits().y * table.transform.WorldScale().x;
            return table.transform.Position().z - half - Senses::Feet().z;
        });
    };
    const int size = maker.ann.Ask([] { return MapDraft::instance->Map().terrain.size; });
    const float atFirst = beforeEdge();
    for (const int larger : {3, 5}) {
        maker.ResizesLand(larger);
        const float atLarger = beforeEdge();
        EXPECT_GT(atLarger, 0.4f);
        maker.ResizesLand(size);
        // The distance to the edge stays the same to 0.05 from the larger land to the smaller one.
        // Compared with the very beginning there is more leeway, 0.5.
        EXPECT_NEAR(beforeEdge(), atLarger, 0.05f) << larger;
        EXPECT_NEAR(beforeEdge(), atFirst, 0.5f) << larger;
        EXPECT_TRUE(maker.ann.Ask([] { return PlatformSizeController::instance->IsAtTable(); }));
    }
    // Also those who look from above meanwhile.
    maker.ResizesLand(5);
    // In the view from above she isn't seen to move, but must stand in the right place once she
    // comes back from it.
    maker.Does("tap F \n wait 1");
    maker.ResizesLand(size);
    maker.Does("tap F \n wait 1");
    EXPECT_NEAR(beforeEdge(), atFirst, 0.5f);
}

// The displays are hidden before the view is switched. The view still has to find the table, so
// the line through the middle of its picture must meet the land.
TEST(Editor, HangsOverTheTableAlsoWhileTheDisplaysAreHidden) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Does("tap F8 \n wait 0.3 \n tap F \n wait 2");
    maker.ann.game.Do([] {
        const Transform& view = (*FPSController::active)->rtsCamera->transform;
        EXPECT_TRUE(WorldEditor::instance->table->GroundAlong(view.Position(), view.Forward()));
    });
}

// Two ways in which a hill can spoil a new place: by standing between it and the eyes, and by
// lying under a wide building.
TEST(Editor, PutsNewThingsWhereNoHillHidesThem) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    // A ridge between the maker and where the thing would lie.
    maker.ann.game.Do([] {
        for (float across = 0; across <= 1; across += 0.05f)
            for (int touch = 0; touch < 12; ++touch)
                GroundDraft::instance->Touch({.kind = GroundDab::Kind::Raise,
                                              .place = {across, 1.95f},
                                              .radius = 0.06f,
                                              .force = 0.05f});
    });
    maker.Does("walk 0.3,0,0.8 0.3");
    const std::string stone = maker.Adds("Stone 1");
    maker.ann.game.Do([&] {
        const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
        // Looks at a point 0.01 above the stone, since the line to its very foot could touch the
        // ground just before it. The ground may be met behind the stone or not at all.
        const Vector3 way = FindByName(stone)->transform.Position() + Vector3::Up * 0.01f - eyes;
        const MapTable& table = *WorldEditor::instance->table;
        const std::optional<Vector3> met = table.GroundAlong(eyes, way.Normalized());
        EXPECT_TRUE(!met || Distance(table.transform.PointToWorld(*met), eyes) > way.Length());
    });

    // Nor does a building hang on the flank of one where it would lie.
    maker.ann.game.Do([] {
        constexpr float Wide = 5;
        // Tells where a station would go and takes it away again. The second call so finds the
        // same room as the first, and a different answer comes from the hill alone.
        const auto add = [] {
            const Ref<EditorActor> station = WorldEditor::instance->Add("Polar station");
            const Vector3 place = station->Thing().actor.Position;
            network->Destroy(station->object);
            return place;
        };
        // The hill goes 5 m to the right of the usual place, under the side of the building and
        // not under its middle. A look at the height of the middle alone would miss it.
        const Vector2 usual = GroundDraft::instance->ToSheet(add() + Vector3::Right * Wide);
        for (int touch = 0; touch < 12; ++touch)
            GroundDraft::instance->Touch(
                {.kind = GroundDab::Kind::Raise, .place = usual, .radius = 0.08f, .force = 0.05f});
        const Vector3 place = add();
        for (const Vector3 side : {Vector3::Forward, Vector3::Right, -Vector3::Forward, -Vector3::Right}) {
            // Four points, 5 m from the middle on each side, have to lie within 2.5 m of its
            // height. Beside the land there is no ground, and then the height of the place itself
            // is taken, which passes.
            const auto ground = WorldEditor::instance->table->GroundAt(place + side * Wide);
            EXPECT_NEAR(ground.value_or(place).y, place.y, 2.5f);
        }
    });
}

// The maker is within the land with a high ridge at her back. New things have to come before her,
// even when the nearest places are taken by others.
TEST(Editor, PutsNewThingsBeforeWhoHasAHillBehindThem) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        for (float across = 0; across <= 1; across += 0.05f)
            for (int touch = 0; touch < 100; ++touch)
                GroundDraft::instance->Touch({.kind = GroundDab::Kind::Raise,
                                              .place = {across, 1.8f},
                                              .radius = 0.06f,
                                              .force = 0.05f});
    });
    maker.Does("wait 0.3");
    maker.ann.game.Do([] {
        // In the land, as after it was pulled near.
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        const Transform& table = WorldEditor::instance->table->transform;
        // Given in metres of the map. The rig is moved by the difference between this place and
        // where the eyes are, so it doesn't matter where the head is within the rig.
        const Vector3 eyes{40, 4, -50};
        rig.transform.SetPosition(rig.transform.Position() + table.PointToWorld(eyes) -
                                  rig.centerEyeAnchor->transform.Position());
        // The nearest places are soon taken.
        for (int stone = 0; stone < 3; ++stone)
            WorldEditor::instance->Add("Stone 1");
        // She looks along z, so a larger z than that of her eyes is in front of her. This is the
        // fourth stone, which has to look further than the three before it.
        EXPECT_GT(WorldEditor::instance->Add("Stone 1")->Thing().actor.Position.z, eyes.z);
    });
}

// After a thing was added, the next pull of the trigger puts it where the hand points, and that is
// good for one time. The same has to hold while the hand has a tool of its own.
TEST(Editor, PutsNewThingsWhereTheHandPointsNext) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    maker.Does("walk 0.3,0,1.2 0.3");
    const auto pull = [&](Vector3 place) {
        const Vector3 at = maker.ann.Ask([&] {
            const MapTable& table = *WorldEditor::instance->table;
            return table.transform.PointToWorld(table.GroundAt(place).value());
        });
        maker.Does("aim " + std::to_string(at.x) + "," + std::to_string(at.y) + "," + std::to_string(at.z) +
                   " \n tap RightTrigger \n wait 0.3");
    };
    // The multitool's beam starts beside the hand's own.
    constexpr float Near = 4;
    const auto expectPutOnce = [&](const std::string& card) {
        SCOPED_TRACE(card);
        const std::string thing = maker.Adds(card);
        const Vector3 there{-20, 0, -60};
        const auto distance = [&] { return Distance(maker.Actor(thing).Position.Flat(), there); };
        EXPECT_GT(distance(), 10);
        pull(there);
        EXPECT_LT(distance(), Near);
        // This place is 11.2 m from the first one, as the ways are 10 and 5. If the thing came
        // along a second time, it would be at least 7 m from where it belongs, well beyond the 4
        // that are allowed.
        pull({-30, 0, -65});
        EXPECT_LT(distance(), Near);
        // Both rounds point at the same place, which has to be free again for the second.
        maker.ann.game.Do([&] { network->Destroy(*FindByName(thing)); });
    };
    expectPutOnce("Stone 1");
    // With the multitool in the hand.
    maker.DoesInMenu("press Ground \n wait 0.3 \n press Tools/Raise \n wait 0.3");
    expectPutOnce("Agave");
}

// A hint goes once its hand has done what it tells. Opening the menu ends the one about adding.
// The lower left button switches between fine and usual handling, and the hints that were on
// before the switch don't come back in the next round.
TEST(Editor, TellsHandsWhatTheyCanDoUntilTheyDidIt) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    // Takes a member of HandMenuHint, so that one lambda can ask about each of its lines.
    const auto tells = [&](Ref<SceneObject> HandMenuHint::* line) {
        return maker.ann.Ask([&] { return (FindAll<HandMenuHint>().at(0).Get()->*line)->IsActive(); });
    };
    EXPECT_TRUE(tells(&HandMenuHint::adding));
    EXPECT_TRUE(tells(&HandMenuHint::precisely));
    maker.DoesInMenu("wait 0.3");
    EXPECT_FALSE(tells(&HandMenuHint::adding));
    maker.Does("tap LeftLower \n wait 0.5");
    EXPECT_TRUE(tells(&HandMenuHint::takingFinely));
    EXPECT_TRUE(tells(&HandMenuHint::leaving));
    maker.Does("tap LeftLower \n wait 0.5");
    EXPECT_TRUE(tells(&HandMenuHint::taking));
    EXPECT_FALSE(tells(&HandMenuHint::precisely));
    maker.Does("tap LeftLower \n wait 0.5");
    EXPECT_TRUE(tells(&HandMenuHint::takingFinely));
    EXPECT_FALSE(tells(&HandMenuHint::leaving));
}

TEST(Editor, TellsHowThingsAreGroupedUntilTheyAre) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Finds("One", "Stone 1", {-8, 0, 0});
    maker.Finds("Other", "Stone 1", {8, 0, 0});
    // The hint about grouping and the button that breaks a group are opposites, so both are asked
    // each time. The thing is chosen anew before that, as the panels are about the chosen thing.
    const auto expectGrouped = [&](bool isGrouped) {
        maker.ann.game.Do([] { EditorSelection::instance->Select(FindByName("One")->Get<EditorActor>()); });
        maker.Does("wait 0.2");
        maker.ann.game.Do([&] {
            EXPECT_EQ(FindAll<ContextualActorUI>().at(0)->grouping->object.IsActive(), !isGrouped);
            EXPECT_EQ(FindAll<ActorEditorUI>().at(0)->breakPrefabBtn->IsUsable(), isGrouped);
        });
    };
    expectGrouped(false);
    maker.ann.game.Do([] {
        ThingGroup::Join({FindByName("One")->Get<EditorActor>(), FindByName("Other")->Get<EditorActor>()});
    });
    expectGrouped(true);
}

// Adds large things without a word about where, one of them twice. The editor has to find a free
// place for each, so that no two stand in one another.
TEST(Editor, PutsNewThingsClearOfEachOther) {
    MapMaker maker;
    maker.OpensFlatMap();
    for (const char* id : {"Watchtower", "Tower", "RideableTurret", "Watchtower"}) {
        maker.ann.game.Do([&] { WorldEditor::instance->Add(id); });
        maker.Does("wait 0.3");
    }
    maker.ann.game.Do([] {
        std::vector<Ref<EditorActor>> things = FindAll<EditorActor>();
        std::erase_if(things, [](const Ref<EditorActor>& thing) { return thing->Thing().IsPlace(); });
        ASSERT_GE(things.size(), 4u);
        for (const Ref<EditorActor>& one : things)
            for (const Ref<EditorActor>& other : things) {
                const Bounds a = one->Reach(), b = other->Reach();
                // Two boxes are apart when there is a gap between them along x or along z, seen
                // from above. Heights don't count, so a thing on top of another would fail too.
                const bool isApart =
                    a.high.x < b.low.x || b.high.x < a.low.x || a.high.z < b.low.z || b.high.z < a.low.z;
                EXPECT_TRUE(one == other || isApart) << one->Kind() << " stands in " << other->Kind();
            }
    });
}

// Eight steps of the wheel bring the view close to the table, which leaves a small part of the
// land in sight. New zones have to go into that part, and not under the menu that covers some of
// it.
TEST(Editor, ShowsNewThingsToWhoLooksCloselyFromAbove) {
    MapMaker maker;
    maker.BeginsMap("Closely");
    maker.Does(
        "tap F \n wait 2 \n press Theme \n wait 0.3 \n press Special \n wait 0.3 \n"
        "aim 0,0.9,2.95 \n wheel 8 \n wait 1");
    maker.ann.game.Do([&] {
        // The view has to come nearer to what the mouse aims at. After the zoom that place may be
        // at most 20 pixels from the mouse.
        const Vector3 pixel = Pointing::View()->PixelOf({0, 0.9f, 2.95f});
        EXPECT_LT((Vector2{pixel.x, pixel.y} - input->mouse.place).Length(), 20) << "the land has slid away";
    });
    // The fourth zone finds three places taken already, and still has to go where it can be seen.
    for (int zone = 0; zone < 4; ++zone) {
        maker.Does("press KillVolume \n wait 0.4");
        maker.ann.game.Do([&] {
            const Vector3 pixel =
                Pointing::View()->PixelOf(EditorSelection::instance->Last()->transform.Position());
            const Vector2 window = Panels::Current().window;
            EXPECT_TRUE(pixel.x > 0 && pixel.x < window.x && pixel.y > 0 && pixel.y < window.y) << zone;
            EXPECT_FALSE(ContextualUIController::instance->Hides({pixel.x, pixel.y})) << zone;
        });
    }
}

TEST(Editor, ShowsNewThingsWholeBesideTheMenu) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Does(
        "tap F \n wait 2 \n aim 0,0.9,2.95 \n wheel 8 \n wait 1 \n"
        "press \"At hand/Stone 1\" \n wait 0.3");
    // The last finds the middle of the view taken.
    for (const char* id : {"Polar station", "Hauler", "Polar station", "Watchtower", "Polar station"}) {
        maker.ann.game.Do([&] { WorldEditor::instance->Add(id); });
        maker.Does("wait 0.3");
    }
    maker.ann.game.Do([] {
        const Bounds reach = EditorSelection::instance->Last()->Reach();
        const Vector2 window = Panels::Current().window;
        // Nine points of the thing, seen from above: its corners, the middles of its sides and its
        // centre, at half its height. Each has to be in the window and beside the menu, so a thing
        // that is cut off at one side fails.
        for (const float x : {reach.low.x, reach.Centre().x, reach.high.x})
            for (const float z : {reach.low.z, reach.Centre().z, reach.high.z}) {
                const Vector3 pixel = Pointing::View()->PixelOf({x, reach.Centre().y, z});
                EXPECT_TRUE(pixel.x > 0 && pixel.x < window.x && pixel.y > 0 && pixel.y < window.y);
                EXPECT_FALSE(ContextualUIController::instance->Hides({pixel.x, pixel.y}));
            }
    });
}

// The land is pulled so near that the maker's head is within it, at three places and heights. New
// rocks still have to come into her sight and near her.
TEST(Editor, PutsNewThingsBeforeTheEyesOfWhoIsInTheLand) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        const Transform& head = rig.centerEyeAnchor->transform;
        const MapTable& table = *WorldEditor::instance->table;
        for (const Vector3 eyes : {Vector3{0, 20, -40}, Vector3{10, 15, 0}, Vector3{-20, 25, 30}}) {
            rig.transform.SetPosition(rig.transform.Position() + table.transform.PointToWorld(eyes) -
                                      head.Position());
            for (int number = 0; number < 3; ++number) {
                const Vector3 way =
                    WorldEditor::instance->Add("Crag 2")->transform.Position() - head.Position();
                // The product of two directions of length one is the cosine of the angle between
                // them, so 0.7 allows about 45 degrees from where she looks.
                EXPECT_GT(Dot(way.Normalized(), head.Forward()), 0.7f) << eyes.z;
                EXPECT_LT(way.Length(), 2) << eyes.z;
            }
        }
    });
}

// Two things can stand well apart and still cover each other from where the maker looks. The new
// door has to be clear of the gates in this sense too.
TEST(Editor, PutsNoNewThingWhereItSeemsToStandInTheGate) {
    MapMaker maker(Story::Gear::Headset);
    maker.BeginsMap("Arch");
    maker.ann.game.Do([] { WorldEditor::instance->Add("Spaceship_Wall_Int_Door_Animated"); });
    maker.Does("wait 0.3");
    maker.ann.game.Do([] {
        const Bounds door = EditorSelection::instance->Last()->Reach();
        const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
        // Walks from the eyes towards the centre of one thing in steps of 0.002 of the way, and
        // tells whether a point of that lies in the other one. It is asked both ways, as either of
        // them could be in front.
        const auto hides = [&](const Bounds& body, const Bounds& other) {
            for (float share = 0; share < 1; share += 0.002f)
                if (body.Contains(eyes + (other.Centre() - eyes) * share))
                    return true;
            return false;
        };
        int gates = 0;
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().actor.Type == "WarpGate") {
                ++gates;
                EXPECT_FALSE(hides(thing->Reach(), door) || hides(door, thing->Reach()));
            }
        // Without a gate on the map the loop would have nothing to check and the test would pass
        // for nothing.
        EXPECT_GT(gates, 0);
    });
}

// Floors must lie above the ground, or they would vanish in it, yet low enough to walk onto. The
// height is checked in the editor and the walking in the match, by the paths that are built there.
TEST(Editor, LaysFloorsSoLowThatOneCanStepOntoThem) {
    MapMaker maker;
    maker.OpensFlatMap();
    std::map<std::string, Vector3> places;
    for (const char* floor : {"Ancient floor", "Ancient half floor", "Station floor", "Outpost floor"}) {
        maker.ann.game.Do([&] { WorldEditor::instance->Add(floor); });
        maker.Does("wait 0.3");
        places[floor] =
            maker.ann.Ask([] { return EditorSelection::instance->Last()->Thing().actor.Position; });
        EXPECT_GT(places[floor].y, 0.3f) << floor;
    }
    maker.Does(MapMaker::OpensMenu + "press Head/Play \n until scene is WorldBuilder \n until health > 0");
    // Where the player begins in the match. A floor passes when a path leads from there to its
    // middle.
    const Vector3 start =
        maker.ann.Ask([] { return ZelvorPlayerController::instance->transform.Position(); });
    for (const auto& [floor, place] : places)
        EXPECT_TRUE(maker.ann.Ask([&] { return Paths::instance->CanReach(start, place); })) << floor;
}

TEST(Editor, HidesNothingInsideALargeThing) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    maker.Does("walk 0.3,0,1.2 0.3");
    // The height of the highest thing at a place, or of the ground where nothing stands, in metres
    // of the map.
    const auto topAbove = [&](Vector3 place) {
        return maker.ann.Ask([&] { return WorldEditor::instance->table->TopAt(place)->y; });
    };
    maker.ann.game.Do([] { WorldEditor::instance->Add("Butte"); });
    maker.Does("wait 0.3");
    const std::string agave = maker.Adds("Agave");
    // A height near zero shows that nothing covers the agave: it has gone beside the butte and not
    // under it.
    EXPECT_LT(topAbove(maker.Actor(agave).Position), 0.1f);
    // Clears the props away, so that the second half has the land to itself.
    maker.ann.game.Do([] {
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().actor.Type == "Prop")
                network->Destroy(thing->object);
    });

    // What a hand lets go of above it stays on it.
    const Vector3 rock{5, 0, -75};
    maker.Finds("rock", "Crag 2", rock);
    EXPECT_GT(topAbove(rock), 2);
    maker.Finds("taken", "Agave", {12, 0, -78});
    maker.Touches("taken");
    maker.Does(
        "hold RightGrip \n wait 0.3 \n reach 0.1,1.3,2.1 right \n wait 0.3 \n release RightGrip \n wait 0.5");
    // The hand lets go at 0.1 and 2.1, which is 5 and -75 on the map and so right above the rock.
    // The agave must rest on the rock's top and not on the ground below.
    const Vector3 place = maker.Actor("taken").Position;
    EXPECT_GT(place.y, 1);
    EXPECT_NEAR(place.y, topAbove(place), 0.1f);
}

// Large scenery has to fit on a small land: the arch is raised, the mesa is made smaller, and both
// keep their middle at least 10 m from the southern edge.
TEST(Editor, KeepsLargeNewThingsOnTheLand) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        const Vector2 limits = MapDraft::instance->Map().terrain.Limits();
        const MapRecords::WorldActor arch = WorldEditor::instance->Add("Ice arch")->Thing().actor,
                                     mesa = WorldEditor::instance->Add("Mesa")->Thing().actor;
        EXPECT_GT(arch.Position.y, 5) << "its feet reach far below it";
        EXPECT_GT(arch.Position.z, 10 - limits.y);
        EXPECT_LT(mesa.Scale.x, 0.8f) << "it is as wide as this land";
        EXPECT_GT(mesa.Position.z, 10 - limits.y);
    });
}

// Counts the points of both halves whose red is below 255, which is what bare ground has without
// shade. The tests compare such counts and don't ask where the shadows lie.
int CountShadedNow() {
    int count = 0;
    for (const Ref<TerrainGenerator>& half :
         {WorldEditor::instance->table->left, WorldEditor::instance->table->right}) {
        const Image shade = half->shadowTex.Read();
        for (int y = 0; y < shade.Height(); ++y)
            for (int x = 0; x < shade.Width(); ++x)
                count += shade.At(x, y).r < 255;
    }
    return count;
}

// The shadow has to go as soon as the tower is taken, and to come back once it stands, whether it
// was put down or went back to its place.
TEST(Editor, TakesTheShadowAwayWithWhatIsCarried) {
    MapMaker maker;
    maker.OpensFlatMap();
    const auto count = [&] { return maker.ann.Ask(CountShadedNow); };
    maker.Does("wait 4");
    const int before = count();
    maker.Finds("tower", "Climbed watchtower", {0, 0, 20});
    maker.ann.game.Do([] { MapDraft::instance->NoteChange(); });
    maker.Does("wait 4");
    const int with = count();
    // The tower must add something to the count, or the comparisons below would hold without any
    // shadow.
    ASSERT_GT(with, before);
    for (const bool stays : {false, true}) {
        maker.ann.game.Do([] {
            const Ref<EditorActor> tower = FindByName("tower")->Get<EditorActor>();
            EditorSelection::instance->Select(tower);
            ASSERT_TRUE(tower->BeginCarry());
            tower->transform.SetPosition(tower->transform.Position() + Vector3{0.2f, 0, 0});
        });
        maker.Does("wait 0.1");
        EXPECT_EQ(count(), before);
        maker.ann.game.Do([&] { FindByName("tower")->Get<EditorActor>()->EndCarry(stays); });
        maker.Does("wait 4");
        // The tower may stand elsewhere now and throw a slightly different shadow. The leeway is
        // 30 percent of what it added: with 1000 before and 1100 with the tower, between 1070 and
        // 1130.
        EXPECT_NEAR(count(), with, 0.3f * float(with - before)) << stays;
    }
}

TEST(Editor, TakesAwayTheLongShadowsOfWhatIsVeryTall) {
    MapMaker maker;
    maker.OpensFlatMap();
    const auto count = [&] { return maker.ann.Ask(CountShadedNow); };
    maker.Does("wait 4");
    const int before = count();
    // The light is 300 m high.
    for (const float height : {100.0f, 200.0f, 299.0f, 300.0f, 400.0f}) {
        // The tower is a bare box on the layer of edited things, made for the scale of the table.
        // Its bounds are kept, because its shadow has to be taken away after the tower itself is
        // gone.
        const Bounds body = maker.ann.Ask([&] {
            const Transform& table = WorldEditor::instance->table->transform;
            const Ref<SceneObject> tower =
                CreateEmpty("Tower", {.position = table.PointToWorld({10, height / 2, 20})});
            tower->layer = Game::Current()->content.Layer("EditedThings");
            tower->Add<BoxCollider>()->SetSize(Vector3{6, height, 6} * table.WorldScale().x);
            FindFirst<TextureGenerator>()->BakeLights();
            return tower->Get<Collider>()->WorldBounds();
        });
        EXPECT_GT(count(), before) << height;
        maker.ann.game.Do([&] {
            FindByName("Tower")->Destroy();
            FindFirst<TextureGenerator>()->TakeShadowOf(body);
        });
        // The count has to be exactly the old one. A strip at the end of a long shadow that was
        // left behind would show here.
        EXPECT_EQ(count(), before) << height;
    }
}

// A zone is something that only the editor shows, so it must throw no shadow. The tower is in the
// match too, so it does.
TEST(Editor, BakesShadowsOfWhatPlayersWillFind) {
    MapMaker maker;
    maker.OpensFlatMap();
    // Asks for new shadows and waits for them, as they are baked over several frames.
    const auto shaded = [&] {
        maker.ann.game.Do([] { GroundShadows::instance->Bake(); });
        maker.Does("wait 3");
        return maker.ann.Ask(CountShadedNow);
    };
    const int before = shaded();
    maker.Finds("zone", "SpawnBlocked", {0, 0, 40});
    EXPECT_EQ(shaded(), before);
    maker.Finds("tower", "Climbed watchtower", {0, 0, 40});
    EXPECT_GT(shaded(), before);

    const auto areOld = [&] { return maker.ann.Ask([] { return GroundShadows::instance->AreOld(); }); };
    maker.ann.game.Do([] {
        MapDraft::instance->NoteChange();
        GroundShadows::instance->Bake();
    });
    // A moment after the start the shadows must still count as old, and three seconds later no
    // longer. In between, a save has to know that it can't take them as they are.
    maker.Does("wait 0.02");
    EXPECT_TRUE(areOld()) << "whoever saves now would have to bake them in one frame";
    maker.Does("wait 3");
    EXPECT_FALSE(areOld());
}

// In all three ways a save is already under way when the maker goes, with a tower whose shadow
// isn't baked yet. The shadows on the disk must have it nevertheless.
TEST(Editor, SavesNoMapWithOldShadowsHoweverItsMakerGoes) {
    enum class Way { Leaves, ClosesGame, IsCalledToMatch };
    for (const Way way : {Way::Leaves, Way::ClosesGame, Way::IsCalledToMatch}) {
        MapMaker maker;
        maker.OpensFlatMap();
        const std::string uid = maker.ann.Ask([] { return MapDraft::instance->Map().UID; });
        // Counts the shade in the picture of the left half that was saved with the map, and not in
        // the one that the table shows.
        const auto shaded = [&] {
            return maker.ann.Ask([&] {
                const auto shade = ReadMapPicture(uid, ReadMap(uid).terrain.shadowMapFileNameL);
                int count = 0;
                for (int y = 0; y < shade->Height(); ++y)
                    for (int x = 0; x < shade->Width(); ++x)
                        count += shade->At(x, y).r < 255;
                return count;
            });
        };
        // A first save gives the picture to compare with, which has no tower.
        maker.ann.game.Do([] { WorldEditor::instance->Save(); });
        ASSERT_TRUE(maker.ann.SeesOnDisk([] { return !MapDraft::instance->IsSaving(); }));
        const int before = shaded();
        maker.Finds("tower", "Climbed watchtower", {0, 0, 40});
        maker.ann.game.Do([&] {
            MapDraft::instance->NoteChange();
            WorldEditor::instance->Save();
            EXPECT_TRUE(MapDraft::instance->IsSaving());
            if (way == Way::Leaves)
                return WorldEditor::instance->Leave();
            if (way == Way::ClosesGame)
                return Game::Current()->scenes.Clear();
            WorldEditor::instance->SaveAtOnce();
            CorePhotonLauncher::LeaveSession();
        });
        // After the game is closed there is no menu to wait for, so a short run of the others
        // takes the place of that.
        if (way == Way::ClosesGame)
            maker.story.peers.Run(0.1f);
        else
            maker.Does("until scene is MainMenu");
        EXPECT_GT(shaded(), before) << int(way);
    }
}

// Saving could be felt as a halt, so leaving puts it off until the loading screen is there. When
// it fails, she has to come back to the editor with a message, and a second try must let her go.
TEST(Editor, SavesBehindTheLoadingScreenAndComesBackWhenItCannot) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ann.game.Do([] { MapDraft::instance->Change("title", std::string("Ours")); });
    maker.Does("wait 0.2");
    const auto leave = [&] {
        maker.ann.game.Do([] {
            WorldEditor::instance->Leave();
            EXPECT_FALSE(MapDraft::instance->IsSaving()) << "that would be felt";
        });
    };
    // It lasts until the end of the test, so the second way out happens with a full disk too.
    const FullDisk disk(1000);
    leave();
    maker.Does("until shown \"Not saved. Is the disk full? Press again to leave without saving.\" \n wait 1");
    EXPECT_FALSE(maker.ann.Ask([] { return LoadingCompositorManager::instance->IsVisible(); }));
    leave();
    maker.Does("until scene is MainMenu");
}

// The map is played with generated rooms in place of its own land. That must not touch the map:
// the rock is missing in the match and is there again in the editor.
TEST(Editor, LetsGodsMakeRoomsOfALandAndKeepsTheLand) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Finds("rock", "Crag 2", {12, 0, -72});
    maker.ann.game.Do([] { AppSettings::instance->GodMode = true; });
    maker.Does(MapMaker::OpensMenu +
               "press Settings \n wait 0.3 \n press Tabs/Map \n wait 0.3 \n press \"Generated rooms\" \n"
               "press Head/Play \n until scene is WorldBuilder \n until health > 0 \n press Start \n"
               "until shown \"Room 1 / 10\"");
    maker.ann.game.Do([] {
        // No child means that nothing of the map's own things was built, though the map has a
        // rock.
        EXPECT_EQ(WorldBuilder::instance->standardRoot->ChildCount(), 0u);
        EXPECT_TRUE(ReturnToEditor(""));
    });
    maker.Does("until scene is loading \n" + MapMaker::ArrivesInEditor);
    EXPECT_EQ(maker.ann.Ask(PropsInEditor).size(), 1u);
}

TEST(Editor, ShowsTheWayOfAnEscort) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Protect);
    maker.ann.game.Do(
        [] { MapDraft::instance->Change("gameplayParameters/protectMode", std::string("Escort")); });
    // The first gate stands 38 m south of the middle.
    maker.Finds("far", "Editor_CollectorWayPoints", {0, 0, -10});
    maker.Finds("near", "Editor_CollectorWayPoints", {0, 0, -30});
    maker.Does("wait 0.5");
    maker.ann.game.Do([] {
        const WorldLine& line = *EscortPathVisualizerController::instance->pathRenderer;
        EXPECT_TRUE(line.IsOn());
        // Four gates, and these two behind the first.
        ASSERT_EQ(line.points.size(), 6u);
        // The line has to begin at the gate at -38, go on to -30 and then to -10. Rising values of
        // z show that the nearer point comes first.
        EXPECT_LT(line.points[0].z, line.points[1].z);
        EXPECT_LT(line.points[1].z, line.points[2].z);
    });
}

// The one test without a MapMaker, as it stays in the main menu. It writes a map straight to the
// disk, in the same steps as the page does, so that there is one to be cloned.
TEST(EditorPage, FitsItsTextsInEveryLanguage) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    const std::string uid = ann.Ask([] {
        const MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        NoteOwnMap(map.UID);
        return map.UID;
    });
    // Goes through the modes that new maps can have and, in each, through eleven languages. The
    // press on the selector afterwards leads to the next mode. The languages count down, so that
    // the script goes on in the first one.
    const auto expectFit = [&](const char* panels, const std::string& mode) {
        for (int type = 0; type < std::ssize(ModesThat(&ModeTraits::hasNewMaps)); ++type) {
            for (int language = 10; language >= 0; --language)
                ann.game.Do([&] {
                    LocalizationManager::instance->SetLanguage(language);
                    EXPECT_THAT(Misfits(*FindByPath(panels)), testing::IsEmpty()) << language << " " << type;
                });
            ASSERT_TRUE(ann.Plays("press " + mode + " right \n wait 0.1"));
        }
    };
    ASSERT_TRUE(ann.Plays("press Editor \n press \"New map/Others\" \n wait 0.3"));
    expectFit("/Menu/Editor", "\"New map/Mode\"");
    ASSERT_TRUE(ann.Plays("press Tiles/Valley \n press Map/Others \n press Head/Clone \n wait 0.3"));
    expectFit("/Menu/Dialogs/Clone", "Clone/Mode");
}

// Looks for texts that don't fit, in each page and language, with the selectors on different
// choices. The pretended language is the first one in the loop.
TEST(EditorMenu, FitsAllPagesInEveryLanguage) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Defense);
    const ContextualUIController& menu = *maker.ann.Ask([] { return &*ContextualUIController::instance; });
    maker.ann.game.Do([] { ContextualUIController::instance->OpenUI(); });
    constexpr int MostChoices = 6;
    for (int language = PretendLanguage::Id; language >= 0; --language)
        for (const ContextualUIController::Tab& tab : menu.tabPages) {
            maker.ann.game.Do([&] {
                SpeakLanguage(language);
                ContextualUIController::instance->ShowPanel(tab.page);
            });
            // The page needs a frame to lay itself out after the language and the page have
            // changed.
            maker.ann.game.Step();
            for (int choice = 0; choice < MostChoices; ++choice)
                maker.ann.game.Do([&] {
                    // The selectors of a page all go to the same number at once. Six rounds show
                    // their choices without trying each combination.
                    for (const Ref<Selector>& selector : tab.page->GetAllBelow<Selector>())
                        selector->ShowIndex(choice);
                    EXPECT_THAT(Misfits(*menu.canvas), testing::IsEmpty())
                        << language << " " << tab.page->Name();
                });
        }
}

// The map saves itself while its maker works. 140 steps of one second are a little more than the
// two minutes, and then the file itself is read, as after a crash nothing else would be left.
TEST(Editor, HasTheWorkOfTwoMinutesAgoOnTheDisk) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Defense);
    maker.ann.game.Do([] { MapDraft::instance->Change("description", std::string("Hold on")); });
    for (int seconds = 0; seconds < 140; ++seconds)
        maker.ann.game.Step(1);
    ASSERT_TRUE(maker.ann.SeesOnDisk([] { return !MapDraft::instance->IsSaving(); }));
    maker.ann.game.Do([] {
        const auto kept = FindMap(MapDraft::instance->Map().UID);
        ASSERT_TRUE(kept);
        EXPECT_EQ(kept->description, "Hold on") << "a crash would lose it";
    });
}

// Types 540 characters into the field. The map has to keep at most 200 of them, cut after a whole
// word and with a mark for what is missing.
TEST(EditorMenu, KeepsALongDescriptionOnItsPage) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Defense);
    const std::string words = ManyWords();
    maker.Does("menu \n press Map \n press About/Text \n wait 0.3 \n type \"" + words +
               "\" \n tap Enter \n wait 0.3");
    maker.ann.game.Do([] {
        const std::string& kept = MapDraft::instance->Map().description;
        // Characters are counted and not bytes, since the mark at the end alone takes three bytes
        // in UTF-8.
        EXPECT_LE(CountCharacters(kept), 200u);
        EXPECT_TRUE(kept.ends_with("Hold on.…") || kept.ends_with("Hold…")) << kept;
        EXPECT_THAT(Misfits(*ContextualUIController::instance->canvas), testing::IsEmpty());
    });
}

// The long text comes into the map past the field, as with a copy of somebody else's map. Opening
// the field and closing it again must not shorten it, but the first real change does.
TEST(EditorMenu, CutsTheLongDescriptionOfACopyOnlyOnceItIsChanged) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Defense);
    const std::string words = ManyWords();
    const auto kept = [&] { return maker.ann.Ask([] { return MapDraft::instance->Map().description; }); };
    maker.ann.game.Do([&] { MapDraft::instance->Change("description", words); });
    maker.Does("menu \n press Map \n press About/Text \n wait 0.3 \n tap Enter \n wait 0.3");
    EXPECT_EQ(kept(), words);
    maker.Does(
        "press Ground \n press Map \n press About/Text \n wait 0.3 \n tap Backspace \n tap Enter \n wait "
        "0.3");
    EXPECT_LE(CountCharacters(kept()), 200u);
}

// Puts one thing for each entry that has a description onto the map, chooses it and looks for
// texts that don't fit. The panel of the thing and the hand menu are both checked, since the
// choice can change either.
TEST(EditorMenu, TellsInEveryLanguageWhatThingsDo) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Defense);
    maker.Does("tap F \n wait 1");
    for (const Catalogue::Entry& entry : maker.ann.Ask([] { return Catalogue::instance->entries; })) {
        if (entry.about.empty())
            continue;
        maker.Finds(entry.id, entry.id, {0, 0, -40});
        maker.ann.game.Do(
            [&] { EditorSelection::instance->Select(FindByName(entry.id)->Get<EditorActor>()); });
        for (int language = 10; language >= 0; --language) {
            maker.ann.game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
            maker.ann.game.Step();
            maker.ann.game.Do([&] {
                for (const char* panel : {"/Thing panel", "/Player/Hand menu"})
                    EXPECT_THAT(Misfits(*FindByPath(panel)), testing::IsEmpty())
                        << language << " " << entry.id;
            });
        }
    }
}

TEST(EditorMenu, HasRoomForTheNamesOfZonesInEveryLanguage) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Does("tap F \n wait 2 \n press Theme \n wait 0.3 \n press Special \n wait 0.3");
    for (int language = 10; language >= 0; --language) {
        maker.ann.game.Do([&] {
            LocalizationManager::instance->SetLanguage(language);
            SceneObject& page = FindFirst<InventoryEditorUI>()->object;
            // Switched off and on again, the page shows its names anew in the language that was
            // just set.
            page.SetActive(false);
            page.SetActive(true);
        });
        maker.Does("wait 0.1");
        maker.ann.game.Do([&] {
            // Makes sure that the name of a zone is really there to be read. A page that shows
            // nothing would have no text that doesn't fit.
            EXPECT_TRUE(Senses::Reads(LocalizationManager::GetText("Closed ground"))) << language;
            EXPECT_THAT(Misfits(*FindByPath("/Player/Hand menu")), testing::IsEmpty()) << language;
        });
    }
}

// Taking something back must not happen out of sight. The menu has to open the page where the
// change can be seen, and the table below says which one that is for each part.
TEST(Editor, OpensThePageOfWhatItTakesBack) {
    MapMaker maker;
    maker.OpensFlatMap();
    using Ids = std::vector<std::string>;
    const struct {
        std::string part;
        std::variant<std::string, int, bool, Ids> value;
        std::string page;
    } changes[] = {{"calmMusic", "Frozen_Intro_Loop", "Sky and music"},
                   {"description", "Mind the gap", "Map"},
                   {"combatMusic", "Combat Loop", "Sky and music"},
                   {"mainDifficulty", "Hard", "Rules/Body/General"},
                   {"gameplayParameters/maxPlayers", 2, "Rules/Body/Match"},
                   {"gameplayParameters/jetpackDisabled", 1, "Rules/Body/General"},
                   {"gameplayParameters/playerHealth", 75, "Rules/Body/Match"},
                   {"supportsMultipleDifficulties", false, "Rules/Body/General"},
                   {"allowedWeapons", Ids{"AK2"}, "Rules/Body/Match"},
                   {"gameplayParameters/protectMode", "Escort", "Rules/Body/Mode"},
                   {"gameplayParameters/allowedUnits", Ids{"Turret"}, "Rules/Body/Match"}};
    for (const auto& [part, value, page] : changes) {
        // The value can be of four types, and the visit calls Change with the one that it holds,
        // as a page would.
        maker.ann.game.Do(
            [&] { std::visit([&](const auto& to) { MapDraft::instance->Change(part, to); }, value); });
        maker.Does("wait 0.2");
        maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
        maker.Does("wait 0.2");
        EXPECT_TRUE(maker.ann.Ask([&] { return EditorMenu::instance->Shows(page); })) << part;
    }
    maker.ann.game.Do([] {
        // The allowed weapons are shown on two pages. From elsewhere the menu goes to the one
        // about the match, as the table has it, but here the other one is open already and has to
        // stay.
        EditorMenu::instance->Show("Rules/Body/Allowed");
        MapDraft::instance->Change("allowedWeapons", Ids{"AK2"});
    });
    maker.Does("wait 0.2");
    maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    maker.Does("wait 0.2");
    EXPECT_TRUE(maker.ann.Ask([] { return EditorMenu::instance->Shows("Rules/Body/Allowed"); }));
}

// The menu changes its page with each deed that is taken back. The button must stay below the
// mouse meanwhile, so that one can go on pressing without looking for it.
TEST(Editor, UndoesOnAllPagesUnderTheSameStillHand) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.Does("tap F \n wait 2");
    const auto map = [&] {
        return maker.ann.Ask([] { return MapRecords::World::ToJSON(MapDraft::instance->Map()); });
    };
    const std::string before = map();
    // The five changes belong to different pages and take turns with the waves, so that each step
    // has to change the page.
    constexpr int Changes = 5;
    maker.ann.game.Do([] { MapDraft::instance->Change("calmMusic", std::string("Frozen_Intro_Loop")); });
    maker.Does("wait 0.2");
    maker.ann.game.Do([] { MapDraft::instance->Change("stages/0/Waves/waves/0/enemiesToSpawn", 9); });
    maker.Does("wait 0.2");
    maker.ann.game.Do([] { MapDraft::instance->Change("description", std::string("Mind the gap")); });
    maker.Does("wait 0.2");
    maker.ann.game.Do([] { MapDraft::instance->Change("stages/0/Waves/waves/1/enemiesToSpawn", 9); });
    maker.Does("wait 0.2");
    maker.ann.game.Do([] { MapDraft::instance->Change("mainDifficulty", std::string("Hard")); });
    maker.Does("wait 0.2");
    const std::string after = map();
    for (const auto& [button, wanted] : {std::pair{"Undo", before}, std::pair{"Redo", after}}) {
        maker.Does(std::string("press Deeds/") + button + " \n wait 0.4");
        // The first press finds the button by its name. The other four are clicks with the mouse
        // left where it is, and they count only if the button is still there.
        for (int step = 1; step < Changes; ++step)
            maker.Does("tap MouseLeft \n wait 0.4");
        EXPECT_EQ(map(), wanted) << button;
    }
}

// Six deeds of different kinds are done: a hill, a new stone, a move, a deletion, a wave that is
// removed and a new title. A match comes in between, which closes the editor, and they are still
// taken back one by one, the last first.
TEST(Editor, TakesBackAfterAMatchWhatWasDoneBefore) {
    MapMaker maker;
    maker.OpensFlatMap();
    const auto ground = [] { return GroundDraft::instance->Sheet().Heights(GroundSheet::Right).ToPng(); };
    const auto title = [] { return MapDraft::instance->Map().title; };
    const auto waves = [] { return MapDraft::instance->Map().stages.front().Waves.waves.size(); };
    const auto count = [] { return FindAll<EditorActor>().size(); };
    // By the keys and not by a button, so that it works whatever page is open. The long wait is
    // for the deeds that need more than a frame.
    const auto undo = [&](int times) {
        for (; times > 0; --times)
            maker.Does("hold LeftControl \n tap Z \n release LeftControl \n wait 1.5");
    };
    // Plays the map and returns, with room for something that happens during the match. The last
    // part of the test uses that to change the file.
    const auto playsAndComesBack = [&](const std::function<void()>& inMatch) {
        maker.ann.game.Do([] { WorldEditor::instance->Play(); });
        maker.Does("until scene is WorldBuilder \n until health > 0");
        maker.ann.game.Do(inMatch);
        maker.Does("tap Escape \n wait 0.5 \n press \"Ways out/Editor\" \n" + MapMaker::ArrivesInEditor);
    };
    const std::string flat = maker.ann.Ask(ground);
    const std::size_t before = maker.ann.Ask(count), wavesBefore = maker.ann.Ask(waves);
    maker.UsesTool("Tools/Raise", "0.36,0.9,2.52", "0.36,0.9,2.5");
    const std::string hill = maker.ann.Ask(ground);
    ASSERT_NE(hill, flat);
    maker.DoesInMenu("press Ground \n wait 0.3 \n press Tools/Select");
    const std::string stone = maker.Adds("Stone 1");
    const Vector3 place = maker.Actor(stone).Position;
    maker.Does("tap F \n wait 2 \n drag " + stone + " -0.3,0.9,2.6 \n wait 0.5 \n tap F \n wait 1");
    const Vector3 moved = maker.Actor(stone).Position;
    ASSERT_GT(Distance(moved, place), 3);
    // Deletes the stone after it was moved, so that taking this back has to bring it to the new
    // place and not to the first one.
    maker.ann.game.Do([&] { FindByName(stone)->Get<EditorActor>()->Group().Delete(); });
    maker.Does("wait 0.2");
    maker.ann.game.Do([] { MapDraft::instance->Remove("stages/0/Waves/waves/0"); });
    maker.Does("wait 0.2");
    // What is typed takes the place of the old name.
    maker.DoesInMenu("press Tabs/Places/Map \n wait 0.3 \n press Name \n type Ours \n tap Enter");

    playsAndComesBack([] {});
    EXPECT_EQ(maker.ann.Ask(title), "Ours");
    undo(1);
    EXPECT_EQ(maker.ann.Ask(title), "Valley");
    undo(1);
    EXPECT_EQ(maker.ann.Ask(waves), wavesBefore);
    EXPECT_TRUE(maker.ann.Ask([] { return EditorMenu::instance->Shows("Waves"); })) << "nobody would notice";
    undo(1);
    // The stone is a new object now, but has its old name and the place to which it was dragged.
    EXPECT_LT(Distance(maker.Actor(stone).Position, moved), 0.01f);
    // Halfway there is another match.
    playsAndComesBack([] {});
    undo(1);
    // The move was made before the deletion and both matches, and still has to find the stone that
    // has come back since.
    EXPECT_LT(Distance(maker.Actor(stone).Position, place), 0.01f);
    undo(1);
    EXPECT_EQ(maker.ann.Ask(count), before);
    EXPECT_EQ(maker.ann.Ask(ground), hill);
    undo(1);
    EXPECT_EQ(maker.ann.Ask(ground), flat);
    EXPECT_FALSE(maker.ann.Ask([] { return Deeds::instance->HasAny(); }));
    // What was taken back can also be done again, here with the hill, the first of the six.
    maker.ann.game.Do([] { Deeds::instance->DoAgain(); });
    maker.Does("wait 1");
    EXPECT_EQ(maker.ann.Ask(ground), hill);

    // Of another record nobody knows what would come of it.
    playsAndComesBack([] {
        // The file is replaced while the match runs, under the same id but with another title. The
        // editor has to open the new record and forget its deeds in both directions, as they
        // belong to the old one.
        MapRecords::World map = ReadMap(OwnMaps().front());
        map.title = "Other";
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
    });
    EXPECT_EQ(maker.ann.Ask(title), "Other");
    EXPECT_EQ(maker.ann.Ask(ground), hill);
    EXPECT_FALSE(maker.ann.Ask([] { return Deeds::instance->HasAny() || Deeds::instance->HasUndone(); }));
}

// Both changes come within one frame and touch the same part, like the steps of a drag. They make
// one deed, so doing it again has to lead to the last width, 1.5, and not stop at 1.2.
TEST(Editor, DoesAWholeDragAgain) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        MapDraft& draft = *MapDraft::instance;
        for (const float width : {1.2f, 1.5f})
            draft.Change("environment/LandscapeScale", Vector3{width, 1, width});
        Deeds::instance->TakeBackLast();
        Deeds::instance->DoAgain();
        EXPECT_EQ(draft.Map().environment.LandscapeScale.x, 1.5f);
    });
}

}  // namespace

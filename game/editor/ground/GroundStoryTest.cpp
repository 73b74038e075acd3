/*
 * Plays the ground editor as a whole, from the menu and the tools to the saved map, and checks
 * what becomes of the land and of the things on it. Most tests open a flat map through a maker,
 * act inside the running game with Do, read values out with Ask, and let time pass before they
 * look, since much of the work is done beside the frames. Resizing gets the most attention: while
 * it is held up on purpose, the tests save, press and wait to see that nothing is lost or applied
 * to the wrong land. Other tests take strokes back and expect ground and things where they were.
 */
#include <future>
#include <map>
#include <string>
#include <utility>

#include "engine/panels/Press.h"
#include "engine/panels/Text.h"
#include "engine/paths/Paths.h"
#include "engine/rooms/Wire.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/time/FramePace.h"
#include "engine/time/SideThreads.h"
#include "game/editor/MapTable.h"
#include "game/editor/TestMaker.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/GroundFollowers.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/ground/LandAround.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/match/TestMatch.h"
#include "game/world/map/MapFolder.h"

namespace {

/// Where the script below raises the ground, in metres of the played world.
constexpr Vector3 Hill{15, 0, -20};

TEST(GroundStory, ShapesTheLandAndChoosesWhatIsAroundIt) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Create\" \n"
                  "until scene is WorldEditor \n until health > 0 \n wait 0.5 \n tap E \n wait 0.5 \n"
                  "press SkyAndMusic \n wait 0.3 \n press Sky_Titan \n press Music/Calm right \n wait 0.3 \n"
                  "press Ground \n wait 0.3 \n press Tools/Raise \n tap E \n wait 0.5 \n"
                  "walk 0.3,0,1.6 0.4 \n look 0.3,0.8,3.2 \n hold MouseLeft \n wait 1 \n release MouseLeft "
                  "\n wait 0.5"));
    ann.game.Do([] {
        EXPECT_GT(GroundDraft::instance->table->GroundAt(Hill)->y, 2);
        EXPECT_EQ(LandAround::instance->Sky()->Name(), "Sky_Titan(Clone)");
        EXPECT_EQ(LevelMusicManager::instance->GetMusicTrack("desert")->track.name, "music/snow");
    });

    // A smaller land would cut off what lies outside, so one press isn't enough.
    const auto size = [&] { return ann.Ask([] { return MapDraft::instance->Map().terrain.size; }); };
    const int before = size();
    // The first press only asks. The wait of 7 seconds lets the question lapse, so the second
    // press asks anew and the size stays. Only the third, 0.2 seconds after that, is taken as the
    // answer.
    ASSERT_TRUE(
        ann.Plays("tap E \n wait 0.5 \n press Land/Size right \n wait 0.2 \n expect shown \"180 m?\" "
                  "\n wait 7 \n"
                  "press Land/Size right \n wait 0.2"));
    EXPECT_EQ(size(), before);
    ASSERT_TRUE(ann.Plays("press Land/Size right \n wait 0.2"));
    EXPECT_EQ(size(), before + 1);
    ASSERT_TRUE(ann.Plays("press Deeds/Undo \n wait 0.2 \n expect shown \"90 × 180 m\""));
    EXPECT_EQ(size(), before);

    ASSERT_TRUE(ann.Plays("press Map \n wait 0.3 \n press Tools/Save"));
    // The press just starts the saving, so the draft has to be without changes before the map is
    // read back below.
    ASSERT_TRUE(ann.SeesOnDisk([] { return !MapDraft::instance->HasChanges(); }));
    const std::string uid = ann.Ask([] { return MapDraft::instance->Map().UID; });
    ann.game.Do([&] {
        // Read back from what was saved rather than from the draft, so a choice that was shown but
        // not written would be noticed here.
        const MapRecords::World map = ReadMap(uid);
        EXPECT_EQ(map.environment.skyBoxName, "Sky_Titan");
        EXPECT_EQ(map.calmMusic, "Frozen_Intro_Loop");
        EXPECT_TRUE(map.terrain.hasFineHeights);
        EXPECT_TRUE(ReadMapPicture(uid, map.terrain.heightMapFileNameR));
    });
}

TEST(GroundStory, CutsNoHolesThroughThoseOfTheSamePull) {
    MapMaker maker;
    maker.OpensFlatMap();
    // Counts both halves, as the ray may arrive on either of them.
    const auto holes = [&] {
        return maker.ann.Ask([] {
            const GroundSheet& sheet = GroundDraft::instance->Sheet();
            return sheet.Holes(GroundSheet::Left).size() + sheet.Holes(GroundSheet::Right).size();
        });
    };
    // Behind the hill there is flat land, at which the ray below arrives.
    maker.ann.game.Do([] {
        for (int touch = 0; touch < 10; ++touch)
            GroundDraft::instance->Touch({.place = {0.5f, 1.2f}, .radius = 0.15f, .force = 0.06f});
        GroundTool::instance->Choose("Hole");
    });
    const auto press = [&] {
        maker.ann.game.Do([] {
            const Transform& land = GroundDraft::instance->table->transform;
            // A shallow ray: it sinks 5 metres over 50, so it meets the hill first and, once there
            // is a hole, goes on to the land behind.
            const Vector3 from = land.PointToWorld({1, 13, -70});
            GroundTool::instance->Press({from, (land.PointToWorld({1, 8, -20}) - from).Normalized()});
        });
        maker.Does("wait 0.1");
    };
    // Five presses without a release are one pull. The first cuts the hill; the others go through
    // that hole and would cut the land behind if the tool did not remember its own holes.
    for (int frame = 0; frame < 5; ++frame)
        press();
    EXPECT_EQ(holes(), 1u);
    // Another pull means what is seen through it.
    maker.ann.game.Do([] { GroundTool::instance->Release(); });
    // The release has emptied the tool's list of holes, so the same ray now cuts where it arrives
    // behind the first hole: two in all.
    press();
    EXPECT_EQ(holes(), 2u);
    maker.DoesInMenu("press Ground \n wait 0.3 \n press \"Close holes\" \n wait 0.3");
    EXPECT_EQ(holes(), 0u);
}

/// As on a busy machine: the land gets another size only once `end` is set.
void ResizeSlowly(MapMaker& maker, int size, std::promise<void>& end) {
    // The caller has to set the promise, as the waiting jobs occupy the side threads until then.
    // Declare it after the maker: it is then destroyed first, and a promise that is destroyed
    // unset also frees those who wait, so the game can still shut down when a test ends early.
    maker.ann.game.Do([&] {
        *hasFramePace = true;
        // All that is done beside the game waits for these.
        const std::shared_future<void> isOver = end.get_future();
        // Each job holds its own copy of the shared future, because a plain one can't be copied
        // and can be taken from the promise just once.
        for (int thread = 0; thread < 8; ++thread)
            SideThreads::instance->Add([isOver] { isOver.wait(); });
        MapDraft::instance->Change("terrain/size", size);
    });
}

TEST(GroundStory, IsSavedWithTheShadowsOfItsNewSize) {
    // Declared before the maker so that it outlives the game, whose listener writes to it.
    int sizeInShadows = 0;
    MapMaker maker;
    maker.OpensFlatMap();
    std::promise<void> end;
    ResizeSlowly(maker, 5, end);
    maker.ann.game.Do([&] {
        GroundShadows::instance->Baked.Listen([&] { sizeInShadows = GroundDraft::instance->Sheet().Size(); });
        // The side threads are still held up here, so saving has to bring the resize to its end by
        // itself instead of waiting for them.
        WorldEditor::instance->SaveAtOnce();
    });
    // Checked before the promise is set: the shadows were baked for size 5 although no waiting
    // thread had been let go.
    EXPECT_EQ(sizeInShadows, 5);
    end.set_value();
}

TEST(GroundStory, IsSavedWithAllThingsOnItWhileItGetsSmaller) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Domination);
    std::promise<void> end;
    ResizeSlowly(maker, 1, end);
    maker.ann.game.Do([] { WorldEditor::instance->SaveAtOnce(); });
    end.set_value();
    EXPECT_TRUE(maker.ann.SeesOnDisk([] { return !MapDraft::instance->IsSaving(); }));
    maker.ann.game.Do([] {
        MapRecords::World map = ReadMap(MapDraft::instance->Map().UID);
        // The limits come from the saved map itself, so things and land are compared as they were
        // written together. Things left at their places on the larger land would lie beyond them.
        const Vector2 limits = map.terrain.Limits();
        for (const MapThing& thing : TakeThings(map)) {
            EXPECT_LE(std::abs(thing.actor.Position.x), limits.x);
            EXPECT_LE(std::abs(thing.actor.Position.z), limits.y);
        }
    });
}

TEST(GroundStory, TakesAlongWhatSomebodyHeldWhileItGotSmaller) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ResizesLand(2);
    // At x = 75 it lies on the land of size 2 but beyond the edge of size 1, so it has to move
    // when the land shrinks, even though it is being carried just then.
    maker.Finds("held", "Stone 1", {75, 0, -20});
    maker.ann.game.Do([] { EXPECT_TRUE(FindByName("held")->Get<EditorActor>()->BeginCarry()); });
    maker.ResizesLand(1);
    maker.ann.game.Do([] { FindByName("held")->Get<EditorActor>()->EndCarry(false); });
    maker.Does("wait 3");
    // Only the bound is checked, not an exact place: it has to end up on the smaller land once it
    // was let go.
    EXPECT_LT(maker.Actor("held").Position.x,
              maker.ann.Ask([] { return GroundDraft::instance->Limits().x; }));
}

TEST(GroundStory, IsNotTouchedElsewhereWhileItGetsAnotherSize) {
    MapMaker maker;
    maker.OpensFlatMap();
    std::promise<void> end;
    ResizeSlowly(maker, 5, end);
    maker.ann.game.Do([] { GroundTool::instance->Choose("Raise"); });
    const auto press = [&] {
        // Several frames with pauses between them, as a tool that shapes saves up the time of
        // pressing and doesn't touch the ground in every frame.
        for (int frame = 0; frame < 5; ++frame) {
            maker.ann.game.Do([] {
                const Transform& land = GroundDraft::instance->table->transform;
                // Straight down from 50 metres, so the ray can't miss the land by its slant.
                GroundTool::instance->Press({land.PointToWorld({20, 50, -20}), -Vector3::Up});
            });
            maker.Does("wait 0.1");
        }
    };
    press();
    end.set_value();
    EXPECT_TRUE(maker.ann.SeesOnDisk([] { return GroundDraft::instance->Sheet().Size() == 5; }));
    maker.Does("wait 0.3");
    // A new sheet of the same size is the measure of flat, so this works before and after the
    // resize.
    const auto isFlat = [&] {
        return maker.ann.Ask([] {
            const GroundSheet& sheet = GroundDraft::instance->Sheet();
            return sheet.IsLike(GroundSheet(sheet.Size()));
        });
    };
    EXPECT_TRUE(isFlat());
    // The same press works now. This shows that it was the resize that held it back before, and
    // not a ray that misses.
    press();
    EXPECT_FALSE(isFlat());
}

TEST(GroundStory, LeavesAllThingsWhereTheyWereOnceItIsTakenBack) {
    MapMaker maker;
    maker.OpensFlatMap();
    const auto touch = [&](GroundDab::Kind kind, float force) {
        maker.ann.game.Do([=] {
            // All 40 touches belong to one stroke, which ends below, so taking back the last deed
            // undoes them together.
            for (int count = 0; count < 40; ++count)
                GroundDraft::instance->Touch(
                    {.kind = kind, .place = {0.4f, 1.2f}, .radius = 0.3f, .force = force});
            GroundDraft::instance->EndStroke();
        });
        maker.Does("wait 1.5");
    };
    touch(GroundDab::Kind::Raise, 0.02f);
    const Vector3 place{10, 0, -10};
    const float ground = maker.ann.Ask([&] { return GroundDraft::instance->table->GroundAt(place)->y; });
    ASSERT_GT(ground, 9);
    // The lower land just bares the deep one.
    const std::map<std::string, float> heights{{"rock", ground * 0.75f}, {"stone", ground}};
    for (const auto& [name, height] : heights)
        maker.Finds(name, "Stone 1", {place.x, height, place.z});
    // The second round starts from what the first one gave back, so an error that grows with each
    // undo would show.
    for (int time = 0; time < 2; ++time) {
        touch(GroundDab::Kind::Lower, 0.005f);
        // The stone has to have sunk with the ground, or finding it at its old height below would
        // prove nothing.
        EXPECT_LT(maker.Actor("stone").Position.y, ground - 2);
        maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
        maker.Does("wait 1.5");
        for (const auto& [name, height] : heights)
            EXPECT_NEAR(maker.Actor(name).Position.y, height, 0.001f) << name;
    }
    // A look at the same ground changes nothing, or a map that was just saved would have to be saved again.
    const auto changes = [&] { return maker.ann.Ask([] { return MapDraft::instance->Changes(); }); };
    const int before = changes();
    maker.ann.game.Do([] { GroundDraft::instance->Changed.Raise(); });
    maker.Does("wait 1.5");
    EXPECT_EQ(changes(), before);
}

/// Of the file with places of things on lands of other sizes: how many it tells.
int CountPlaces(const std::string& file) {
    // The entries have no length and no separator, so each has to be read to its end even when it
    // isn't counted. An entry starts with its number of sizes. Zero means one place with a flag
    // and two heights, which isn't counted; 2 means two pairs of size and place, counted as one.
    WireReader reader(file);
    int places = 0;
    while (!reader.IsAtEnd()) {
        int sizes = 0, size = 0;
        reader.Read(sizes);
        places += sizes > 0;
        Vector3 place;
        bool follows = false;
        float height = 0, ground = 0;
        if (sizes == 0)
            reader(place, follows, height, ground);
        for (; sizes > 0; --sizes)
            reader(size, place);
    }
    return places;
}

TEST(GroundStory, RemembersOnlySoManyPlacesOnOtherSizesAndThoseThatWereNeededLast) {
    // The entry with the number Early is the one that belongs to the thing "old", so 25 entries
    // stand before it in the file. Three rounds of 12 new things need 36 entries, more than those
    // 25.
    constexpr int Most = 2 * Catalogue::MostThings, Early = 25, New = 12;
    const Vector3 far{75, 0, -20}, near{5, 0, -5};
    MapMaker maker;
    maker.OpensFlatMap(GameType::Defense, [&](const std::string& uid) {
        // All but one are of things that have gone.
        std::string file;
        WireWriter writer(file);
        for (int entry = 0; entry < Most; ++entry) {
            // Zero at entry 25, which thus gets exactly near and far. The others are shifted by
            // whole metres, entry 0 by -25, so none of them lies where "old" is put.
            const Vector3 aside = Vector3::Right * float(entry - Early);
            writer(2, 1, near + aside, 2, far + aside);
        }
        // The file has to be in place before the map is opened, as it is to be read from there.
        PlaceForOwnMap(uid)({{OtherSizes::Places, file}});
        EditOwnMap(uid);
    });
    maker.ResizesLand(2);
    maker.Finds("old", "Stone 1", far);
    const auto expectAt = [&](const std::string& thing, Vector3 place) {
        EXPECT_LT(Distance(maker.Actor(thing).Position.Flat(), place), 0.1f) << thing;
    };
    // After 12, 24 and 36 new things, a list that just dropped its first entries would lose "old"
    // in the third round. It has to stay because each round needs it again.
    for (const float row : {10, 20, 30}) {
        const auto placeOf = [&](int number) { return Vector3{50 + float(number), 0, row}; };
        const auto nameOf = [&](int number) {
            return std::to_string(int(row)) + "-" + std::to_string(number);
        };
        for (int number = 0; number < New; ++number)
            maker.Finds(nameOf(number), "Stone 1", placeOf(number));
        maker.ResizesLand(1);
        expectAt("old", near);
        maker.ResizesLand(2);
        expectAt("old", far);
        for (int number = 0; number < New; ++number)
            expectAt(nameOf(number), placeOf(number));
    }
    const std::string file = maker.ann.Ask([] {
        std::map<std::string, std::string> files;
        // Asks for the file as it would be saved, without saving the map.
        FindAll<GroundFollowers>().at(0)->AddFile(files);
        return files[OtherSizes::Places];
    });
    // Exactly full: new entries have taken the place of others, and no more have gone than had to.
    EXPECT_EQ(CountPlaces(file), Most);
}

TEST(GroundStory, RaisesLargeRocksThatAreSunkDeep) {
    MapMaker maker;
    maker.OpensFlatMap();
    const Vector3 place{10, 0, -10};
    const float ground = maker.GroundAt(place);
    // All three start 3 metres under the ground. The crag is to rise with the hill, while the
    // small stone and the wall of a cellar stay down there.
    maker.Finds("crag", "Crag 2", {place.x, ground - 3, place.z}, 3);
    maker.Finds("buried", "Stone 1", {place.x, ground - 3, place.z});
    maker.Finds("cellar", "Station wall", {place.x + 5, ground - 3, place.z});
    maker.RaisesHill(place, 0.3f);
    maker.Does("wait 1.5");
    const float rise = maker.GroundAt(place) - ground;
    // The hill must really have risen here, or things that stay and things that follow would look
    // the same.
    ASSERT_GT(rise, 1);
    EXPECT_NEAR(maker.Actor("crag").Position.y, ground - 3 + rise, 0.05f);
    for (const char* name : {"buried", "cellar"})
        EXPECT_NEAR(maker.Actor(name).Position.y, ground - 3, 0.05f) << name;
}

TEST(GroundStory, LetsNoSideOfALongThingHangInTheAirBesideAHill) {
    struct Thing {
        const char* id;
        /// From its middle to its outer side, and from its place down to its foot.
        float half, foot;
    };
    constexpr Thing Things[] = {{"Editor_WarpGate", 3.2f, 0}, {"Gate", 4, 2}, {"Wall", 2, 0.5f}};
    for (const Thing& thing : Things) {
        SCOPED_TRACE(thing.id);
        MapMaker maker;
        maker.OpensFlatMap();
        // The outer side faces away from the hill, which is raised 4 metres to the right of the
        // thing.
        const Vector3 place{10, 0, -10}, outerSide = place - Vector3::Right * thing.half;
        const float ground = maker.GroundAt(place);
        maker.Finds("thing", thing.id, {place.x, ground, place.z});
        // The gap between the foot and the ground at the outer side, negative where the foot is in
        // the ground. On flat land it is about -2 for "Gate", whose foot lies 2 metres below its
        // place.
        const auto air = [&] {
            return maker.Actor("thing").Position.y - thing.foot - maker.GroundAt(outerSide);
        };
        const float before = air();
        maker.RaisesHill(place + Vector3::Right * 4, 0.12f);
        maker.Does("wait 1.5");
        // If the thing just followed the ground under its middle, its outer foot would hang more
        // than 0.4 metres up. So the 0.3 allowed below can't be met by following alone.
        ASSERT_GT(maker.GroundAt(place) - thing.foot, maker.GroundAt(outerSide) + 0.4f) << "it would hang";
        EXPECT_LT(air(), 0.3f);
        maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
        maker.Does("wait 1.5");
        EXPECT_NEAR(maker.GroundAt(place), ground, 0.01f);
        // The thing has to come back along with the ground: had only one of them returned, the gap
        // would differ.
        EXPECT_NEAR(air(), before, 0.01f);
    }
}

class UndoByPage : public testing::TestWithParam<Story::Gear> {};

// Three deeds are made: two strokes and one random land, whose two presses count as one. Two undos
// therefore lead back to the first stroke, and the third to flat land. The heights are compared
// exactly, as an undo has to restore the ground and not come near it.
TEST_P(UndoByPage, TakesBackOneStrokeAfterTheOther) {
    MapMaker maker(GetParam());
    maker.OpensFlatMap();
    const auto height = [&] {
        return maker.ann.Ask([] { return GroundDraft::instance->table->GroundAt(Hill)->y; });
    };
    const float flat = height();
    const auto stroke = [&](const std::string& tool) { maker.UsesTool(tool, "0.3,0.8,3.2", "0.32,0.8,3.2"); };
    const auto undo = [&] { maker.DoesInMenu("press Ground \n wait 0.3 \n press Deeds/Undo \n wait 0.3"); };
    // Opening the map must not count as a deed, or the last undo would have one more to take back.
    EXPECT_FALSE(maker.ann.Ask([] { return Deeds::instance->HasAny(); }));
    stroke("Tools/Raise");
    const float hill = height();
    EXPECT_GT(hill, flat + 0.2f);
    stroke("Tools/Raise");
    EXPECT_NE(height(), hill);
    maker.DoesInMenu("press Ground \n wait 0.3 \n press Land/Random \n wait 0.3 \n press Land/Random");
    undo();
    undo();
    EXPECT_EQ(height(), hill);
    undo();
    EXPECT_EQ(height(), flat);
}

INSTANTIATE_TEST_SUITE_P(GroundStory, UndoByPage, testing::Values(Story::Gear::Mouse, Story::Gear::Headset));

TEST(GroundStory, TakesTheQuestionAboutItsSizeBackWithTheOtherArrow) {
    MapMaker maker;
    maker.OpensFlatMap();
    const auto shown = [&] {
        return maker.ann.Ask([] { return FindControl("Land/Size")->object.Get<Text>()->Get(); });
    };
    maker.Does(MapMaker::OpensMenu + "press Ground \n wait 0.3");
    // Both ends of the range with the one arrow that leads on from there, and a middle size with
    // both.
    struct {
        int size;
        std::string there, back;
    } const cases[] = {
        {1, "right", "left"}, {3, "right", "left"}, {3, "left", "right"}, {5, "left", "right"}};
    for (const auto& it : cases) {
        SCOPED_TRACE(std::to_string(it.size) + " " + it.there);
        maker.ResizesLand(it.size);
        const std::string before = shown();
        // Asked anew, it is again only a question.
        for (int times = 0; times < 2; ++times) {
            // One press asks, and the opposite arrow takes the question back instead of asking for
            // a size on the other side. The label has to read as before, and the second time must
            // ask again rather than count as the answer.
            maker.Does("press Land/Size " + it.there + " \n wait 0.2");
            EXPECT_TRUE(shown().ends_with("?")) << shown();
            maker.Does("press Land/Size " + it.back + " \n wait 0.2");
            EXPECT_EQ(shown(), before);
        }
        EXPECT_EQ(maker.ann.Ask([] { return MapDraft::instance->Map().terrain.size; }), it.size);
    }
    // At its end there is no other size to ask for.
    maker.Does("press Land/Size right \n wait 0.2");
    // The last case has left the land at size 5, so the right arrow has nothing more to offer.
    EXPECT_FALSE(shown().ends_with("?")) << shown();
}

TEST(GroundStory, ShowsWalkableGroundAsItIsNow) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.DoesInMenu("press Ground \n wait 0.3 \n press Views/Walkable");
    // The number of corners in the mesh stands for how much walkable ground is shown; zero means
    // that it is not built yet.
    const auto ways = [] { return FindByPath("/Table/Walkable")->Get<BuiltMesh>()->Get().corners.size(); };
    ASSERT_TRUE(maker.ann.Sees([&] { return ways() > 0; }));
    const std::size_t onFlatLand = maker.ann.Ask(ways);
    maker.Adds("Hoodoo");
    EXPECT_TRUE(maker.ann.Sees([&] { return ways() > onFlatLand; }));

    const auto isWalkable = [] {
        // Given in the coordinates of the land around the player, so it has to be turned into the
        // world's before the paths are asked.
        const Vector3 place = LandAround::instance->transform.PointToWorld({-20, 0, -40});
        return Paths::instance->NearestPoint(place, 2, "Land").has_value();
    };
    // It must be open at first, as the check below waits for it to be closed.
    ASSERT_TRUE(maker.ann.Ask(isWalkable));
    maker.Finds("closed", "NavVolume", {-20, 0, -40});
    maker.ann.game.Do([] { MapDraft::instance->NoteChange(); });
    EXPECT_TRUE(maker.ann.Sees([&] { return !isWalkable(); }));
}

// It would halt the game until then.
TEST(GroundStory, SavesNothingWhileALongStrokeIsTakenBack) {
    MapMaker maker;
    maker.OpensFlatMap();
    maker.ann.game.Do([] {
        *hasFramePace = true;
        // Many wide dabs make one long stroke, and the layers 0 to 3 take turns so that each dab
        // changes what the one before has painted.
        for (int touch = 0; touch < 60; ++touch)
            GroundDraft::instance->Touch({.kind = GroundDab::Kind::Paint,
                                          .place = {0.5f, 1},
                                          .radius = 0.5f,
                                          .force = 0.5f,
                                          .number = touch % 4});
        GroundDraft::instance->EndStroke();
    });
    const auto isAllThere = [] { return !GroundDraft::instance->IsBehind(); };
    ASSERT_TRUE(maker.ann.SeesOnDisk(isAllThere));
    maker.Does("wait 5");
    // Done again, it takes as long as it took at first.
    maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    ASSERT_TRUE(maker.ann.SeesOnDisk(isAllThere));
    maker.Does("wait 5");
    // Both in one go, so the saving begins while the stroke is still being done again.
    maker.ann.game.Do([] {
        Deeds::instance->DoAgain();
        WorldEditor::instance->Save();
    });
    // After a single short step the ground has to be still behind. Had the save waited for it on
    // the spot, it would be complete by now.
    maker.story.peers.Run(0.02f);
    EXPECT_FALSE(maker.ann.Ask(isAllThere));
    EXPECT_TRUE(maker.ann.SeesOnDisk([] { return !MapDraft::instance->IsSaving(); }));
    // Once the saving is over the ground is complete, so the save was put off and did not write
    // half a stroke.
    EXPECT_TRUE(maker.ann.Ask(isAllThere));
}

}  // namespace

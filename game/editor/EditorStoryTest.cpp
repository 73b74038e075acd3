#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/MapDraft.h"
#include "game/editor/NewMap.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/SnapPointController.h"
#include "game/match/TestMatch.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

Ref<EditorActor> OnlyProp() {
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        if (thing->Thing().actor.Type == "Prop")
            return thing;
    return {};
}

TEST(Editor, LeadsFromANewMapThroughAMatchOnItAndBack) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(
        "press Editor \n press \"New map/Name\" \n type \"Valley; north\" \n press \"New map/Create\" \n"
        "until scene is WorldEditor \n until shown \"Valley; north\" \n until health > 0 \n"
        "press Rock \n wait 0.5 \n press Save \n wait 0.5"));
    // The disk takes the machine's time, and none of the game's.
    ASSERT_TRUE(ann.Sees([] { return FindMap(OwnMaps().at(0))->version == 1; }));
    ann.game.Do([] {
        const MapRecords::World map = ReadMap(OwnMaps().at(0));
        std::vector<float> places;
        for (const MapRecords::WorldSpawnPoint& start : map.stages.at(0).PlayerSpawns)
            places.push_back(start.Position.x);
        EXPECT_EQ(places, (std::vector<float>{-3, -1, 1, 3})) << "everything keeps its order";
    });
    ASSERT_TRUE(ann.Ask(OnlyProp));
    const Vector3 before = ann.Ask([] { return OnlyProp()->Thing().actor.Position; });

    // Taken with the key, and put down elsewhere.
    const std::string rock = ann.Ask([] { return OnlyProp()->object.Name(); });
    ASSERT_TRUE(ann.Plays("walk 0.24,0,1.5 0.3 \n look " + rock +
                          " \n wait 0.3 \n tap G \n wait 1 \n look -0.4,0.8,2.6 \n" +
                          "wait 1 \n tap G \n wait 1"));
    const Vector3 place = ann.Ask([] { return OnlyProp()->Thing().actor.Position; });
    EXPECT_GT(Distance(place, before), 5);
    EXPECT_LT(Distance(place, {-20, 0, -50}), 5);

    ASSERT_TRUE(ann.Plays("press Play \n until scene is WorldBuilder \n until health > 0"));
    ASSERT_TRUE(ann.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    ann.game.Do([&] {
        const std::vector<Ref<SceneObject>> props = WorldBuilder::instance->standardRoot->Children();
        ASSERT_EQ(props.size(), 1u);
        EXPECT_LT(Distance(props[0]->transform.Position(), place), 0.1f);
    });
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    ann.game.Do([] { TheHub().SetGameEnded(true); });
    ASSERT_TRUE(
        ann.Plays("until shown \"Back to the editor\" \n wait 3 \n press \"Ways on/Editor\" \n"
                  "until scene is WorldEditor \n until shown \"Valley; north\" \n until health > 0"));
    EXPECT_LT(Distance(ann.Ask([] { return OnlyProp()->Thing().actor.Position; }), place), 0.1f);

    ASSERT_TRUE(ann.Plays(
        "press Leave \n until scene is MainMenu \n wait 1 \n press Editor \n"
        "press \"Tiles/Valley; north\" \n press Map/Edit \n until scene is WorldEditor \n until health > 0"));
    EXPECT_TRUE(ann.Sees([] { return bool(OnlyProp()); }));
    EXPECT_EQ(ann.Ask([] { return OwnMaps().size(); }), 1u);

    // The other way out saves nothing, so it asks.
    ASSERT_TRUE(ann.Plays(
        "press Rock \n wait 0.5 \n tap Escape \n wait 0.5 \n press \"Ways out/Leave\" \n"
        "until shown \"Are you sure?\" \n expect scene is WorldEditor \n press \"Ways out/Leave\" \n"
        "until scene is MainMenu"));
}

TEST(Editor, IsWhereOneComesBackToFromAMatchAndWithTheReasonWhenThereCanBeNone) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Create\" \n"
                  "until scene is WorldEditor \n until health > 0 \n press Play \n"
                  "until scene is WorldBuilder \n until health > 0 \n press Start \n"
                  "until state is GameInProgress \n tap Escape \n wait 0.5 \n"
                  "press \"Ways out/Editor\" \n until scene is WorldEditor \n until health > 0"));
    ann.game.Do([] {
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().list == MapThing::List::PlayerSpawns)
                network->Destroy(thing->object);
    });
    EXPECT_TRUE(
        ann.Plays("press Play \n until shown \"This map lacks the starting places that this mode needs.\" \n"
                  "until scene is WorldEditor"));
}

TEST(Editor, IsWorkedFromAboveWithTheMouseAlone) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        const MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EditOwnMap(map.UID);
    });
    const auto rocks = [&] {
        return ann.Ask([] {
            std::vector<MapRecords::WorldActor> actors;
            for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
                if (thing->Thing().actor.Type == "Prop")
                    actors.push_back(thing->Thing().actor);
            std::ranges::sort(actors, {}, [](const auto& actor) { return actor.Position.z; });
            return actors;
        });
    };
    // It is carried, turned, left as a copy, and put down further on.
    ASSERT_TRUE(ann.Plays(
        "until scene is WorldEditor \n until health > 0 \n press Rock \n wait 0.5 \n tap F \n wait 2 \n"
        "aim 0.24,0.83,2.16 \n hold MouseLeft \n aim 0.3,0.8,3 \n wait 0.3 \n wheel 2 \n wait 0.2 \n"
        "tap MouseRight \n wait 0.3 \n aim 0.3,0.8,3.5 \n wait 0.3 \n release MouseLeft \n wait 0.5"));
    ASSERT_EQ(rocks().size(), 2u);
    EXPECT_NEAR(rocks()[0].Rotation.y, 30, 0.1f);
    EXPECT_NEAR(rocks()[1].Position.z - rocks()[0].Position.z, 25, 3);
    EXPECT_TRUE(rocks()[0].groupUID.empty());

    // A box around both makes them one.
    ASSERT_TRUE(ann.Plays("drag 0.6,0.8,3.9 0.1,0.8,2.7 \n wait 0.5"));
    EXPECT_FALSE(rocks()[0].groupUID.empty());
    EXPECT_EQ(rocks()[0].groupUID, rocks()[1].groupUID);
    const float before = rocks()[0].Position.x;
    ASSERT_TRUE(ann.Plays("drag " + rocks()[1].UID + " 0.5,0.83,3.5 \n wait 0.5"));
    EXPECT_GT(rocks()[0].Position.x, before + 5);
    ASSERT_TRUE(ann.Plays("tap Y \n wait 0.5"));
    EXPECT_TRUE(rocks().empty());
}

TEST(Editor, JoinsPiecesThatComeNearEachOther) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        const MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EditOwnMap(map.UID);
    });
    ASSERT_TRUE(ann.Plays("until scene is WorldEditor \n until health > 0"));
    ann.game.Do([] {
        const Ref<EditorActor> floor = WorldEditor::instance->Add("Station floor");
        const Ref<EditorActor> wall = WorldEditor::instance->Add("Station wall");
        ASSERT_TRUE(floor && wall);
        // Four metres wide, on a table of 1:50.
        const Vector3 middle = floor->transform.Position();
        const Company::Place nearly{middle + Vector3{0.085f, 0.01f, 0}, Quaternion::Euler(0, 20, 0)};
        const auto place = SnapPointController::JoinFrom(wall->object, nearly);
        ASSERT_TRUE(place);
        // Its left edge meets the right one of the floor.
        EXPECT_LT(Distance(place->position, middle + Vector3{0.08f, 0, 0}), 0.001f);
        EXPECT_FALSE(SnapPointController::JoinFrom(wall->object, {middle + Vector3{0.3f, 0, 0}, {}}));
    });
}

TEST(Editor, LetsHandsCarryAndScaleThings) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ann.game.Do([] {
        const MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EditOwnMap(map.UID);
    });
    ASSERT_TRUE(ann.Plays("until scene is WorldEditor \n until health > 0 \n press Rock \n wait 0.5"));
    const std::string rock = ann.Ask([] { return OnlyProp()->object.Name(); });
    const Vector3 before = ann.Ask([] { return OnlyProp()->Thing().actor.Position; });
    ASSERT_TRUE(ann.Plays("walk 0.24,0,1.5 0.2 \n reach " + rock + " right \n hold RightGrip \n wait 1"));
    EXPECT_TRUE(ann.Ask([] { return OnlyProp()->IsCarried(); }));

    // The other hand comes there, presses, and moves away.
    ASSERT_TRUE(
        ann.Plays("hand right 0.1,-0.3,0.5 \n hand left 0,-0.3,0.5 \n hold LeftTrigger \n wait 0.3 \n"
                  "hand left -0.15,-0.3,0.5 \n wait 0.3 \n release LeftTrigger \n wait 0.2 \n"
                  "hand right -0.1,-0.5,0.7 \n wait 0.5 \n release RightGrip \n wait 0.5"));
    const MapThing after = ann.Ask([] { return OnlyProp()->Thing(); });
    EXPECT_FALSE(ann.Ask([] { return OnlyProp()->IsCarried(); }));
    EXPECT_GT(Distance(after.actor.Position, before), 3);
    EXPECT_GT(after.actor.Scale.x, 1.3f);
    EXPECT_EQ(after.actor.Scale.x, after.actor.Scale.y);
}

}  // namespace

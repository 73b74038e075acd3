#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/MapDraft.h"
#include "game/editor/things/EditorActor.h"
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

}  // namespace

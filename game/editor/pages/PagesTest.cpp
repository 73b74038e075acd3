/*
 * Plays the editor as a maker does, with scripts of keys and named buttons, and checks what the
 * map and the pages then hold; the first and the last test use their classes directly. Plays and
 * Does run such scripts, while Do and Ask run a function within the player's game, where the
 * instances of the editor can be reached. Steps build on each other: counts, the selection and the
 * place of the mouse come from the step before, so none can be moved alone.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/text/Guid.h"
#include "game/editor/PropBounds.h"
#include "game/editor/TestMaker.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/pages/PanelOnScreen.h"
#include "game/editor/pages/ThingParameters.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/match/TestMatch.h"
#include "game/scripted/Senses.h"

namespace {

// Asked of the catalogue and not read from the page, so that it can be compared with what the page
// shows.
int CountThings(Story::Player& maker) {
    return maker.Ask([] { return Catalogue::instance->Count().things; });
}

// Searches a place for a panel of 400 by 300 in a room with one free side, then checks when the
// panel stays and when it has to move.
TEST(PanelOnScreen, HidesNothingElseWhereItCanAndStaysThere) {
    const Area room{{-1000, -500}, {1000, 500}};
    const Vector2 size{400, 300};
    PanelOnScreen::Subject subject{{{-50, -50}, {50, 50}}, {}};
    // Around it, but for one side.
    for (float angle = 30; angle <= 330; angle += 10)
        for (float away = 100; away < 1500; away += 50)
            subject.others.push_back(Vector2{std::cos(angle * ToRadians), std::sin(angle * ToRadians)} *
                                     away);
    // Free means that none of the other points is in the panel and that it lies wholly to one side
    // of the subject's own place, on at least one axis.
    const auto isFree = [&](Vector2 middle) {
        const Area panel{middle - size * 0.5f, middle + size * 0.5f};
        return std::ranges::none_of(subject.others, [&](Vector2 one) { return panel.Has(one); }) &&
               (panel.low.x > subject.place.high.x || panel.high.x < subject.place.low.x ||
                panel.low.y > subject.place.high.y || panel.high.y < subject.place.low.y);
    };
    PanelOnScreen panel;
    const Vector2 first = panel.Find(subject, size, room, true);
    EXPECT_TRUE(isFree(first)) << first.x << " " << first.y;
    // Puts a point right into the middle of the panel. That alone must not move it when the last
    // argument is false.
    subject.others.push_back(first);
    EXPECT_EQ(panel.Find(subject, size, room, false), first) << "no panel jumps from under a hand";
    // Until its own thing gets behind it.
    subject = {{first - Vector2{50, 50}, first + Vector2{50, 50}}, {}};
    EXPECT_TRUE(isFree(panel.Find(subject, size, room, false)));
}

TEST(EditorPages, ShowWhatThereIsToBuildWithAndWhatCanBeSetOfIt) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Mode\" right \n"
                  "press \"New map/Create\" \n until scene is WorldEditor \n until health > 0"));

    // Each entry needs an id of its own, a look, and a picture within the sheet: with 8 columns
    // and 10 rows the last number would be 79. EntryOf must lead from the thing back to the very
    // same entry, so no two entries may have things that it can't tell apart.
    ann.game.Do([] {
        const Catalogue& catalogue = *Catalogue::instance;
        std::set<std::string> ids;
        for (const Catalogue::Entry& entry : catalogue.entries) {
            EXPECT_TRUE(ids.insert(entry.id).second) << entry.id;
            EXPECT_TRUE(catalogue.LookOf(entry.thing)) << entry.id;
            EXPECT_EQ(catalogue.EntryOf(entry.thing), &entry) << entry.id;
            EXPECT_LT(entry.picture, catalogue.sheet.columns * catalogue.sheet.rows) << entry.id;
        }
        // What older maps have without an id.
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            EXPECT_TRUE(catalogue.EntryOf(thing->Thing())) << thing->Kind();
        // No match shows an artifact unless the rules of the map say so.
        const Catalogue::Entry& artifact = *catalogue.Find("Network_AlienArtifact");
        EXPECT_FALSE(catalogue.IsOffered(artifact));
        // The change of the draft has to count at once, without the page being opened again.
        MapDraft::instance->Change("gameplayParameters/artifactsEnabled", true);
        EXPECT_TRUE(catalogue.IsOffered(artifact));

        // Ids that have been counted for so long that they begin again.
        EditorActor& first = *WorldEditor::instance->Add("Stone 1");
        // Puts the counter just before the number the first stone has, as if counting had come
        // round to it. The second stone must then get another id, but still one of the same
        // creator.
        editorMemory->things = first.Thing().id % FirstViewOf(1) - 1;
        const int next = WorldEditor::instance->Add("Stone 1")->Thing().id;
        EXPECT_NE(next, first.Thing().id);
        EXPECT_EQ(CreatorOf(next), CreatorOf(first.Thing().id));
    });

    // The same by way of the page: Theme opens the cards of the themes, which are named after the
    // themes, and the cards of things are named by their ids.
    const int before = CountThings(ann);
    ASSERT_TRUE(
        ann.Plays("tap E \n wait 0.5 \n press Theme \n press Rows/Units \n wait 0.5 \n press RideableTurret "
                  "\n wait 0.5"));
    EXPECT_EQ(CountThings(ann), before + 1);
}

// The count on the page must follow adding and undoing, and the page must come back from a match
// with its theme and count.
TEST(EditorPages, CountThingsAtOnceAndAreAfterAMatchAsTheyWere) {
    MapMaker maker;
    maker.OpensFlatMap();
    // The short wait is part of the check: the new count has to be there after a tenth of a
    // second.
    const auto expectCount = [&](int count) {
        maker.Does("wait 0.1 \n expect shown \"" + std::to_string(count) + " / 900\"");
    };
    const int before = CountThings(maker.ann);
    maker.Does(MapMaker::OpensMenu + "press Theme \n press Rows/Units \n wait 1.2 \n press RideableTurret");
    expectCount(before + 1);
    maker.Does("press Undo");
    expectCount(before);
    // RideableTurret is pressed here without choosing a theme, which works only if the theme
    // outlasted the match. The first turret was undone, so the count is again one more than
    // before.
    maker.Does(
        "press Head/Play \n until scene is WorldBuilder \n until health > 0 \n tap Escape \n wait 0.5 \n"
        "press \"Ways out/Editor\" \n" +
        MapMaker::ArrivesInEditor + MapMaker::OpensMenu + "press RideableTurret");
    expectCount(before + 1);
    // The page itself is remembered too: after E and opening the menu again, Waves must still be
    // the one shown.
    maker.Does("press Places/Waves \n wait 0.3 \n tap E \n wait 0.5 \n" + MapMaker::OpensMenu);
    EXPECT_TRUE(maker.ann.Ask([] { return EditorMenu::instance->Shows("Waves"); }));
}

// Locking belongs to a map and saving to the player: the lock must outlast a match on the same map
// but not the change to another, while autoSave stays off in both cases.
TEST(EditorPages, LockAllThingsOfOneMapOnly) {
    MapMaker maker;
    const auto options = [&] { return maker.ann.Ask([] { return EditorOptions::instance->Now(); }); };
    maker.OpensFlatMap();
    // Both are set to what the test looks for later, so that a record made anew would be noticed.
    maker.ann.game.Do([] {
        EditorOptions::instance->Set(&EditorOptions::Record::actorsLocked, true);
        EditorOptions::instance->Set(&EditorOptions::Record::autoSave, false);
    });
    maker.Does(
        "tap E \n wait 0.5 \n press Head/Play \n until scene is WorldBuilder \n until health > 0 \n"
        "tap Escape \n wait 0.5 \n press \"Ways out/Editor\" \n" +
        MapMaker::ArrivesInEditor);
    EXPECT_TRUE(options().actorsLocked) << "it is the same map";
    // In the same room, as from a lobby.
    const auto map = [] { return MapDraft::instance ? MapDraft::instance->Map().UID : ""; };
    const std::string before = maker.ann.Ask(map);
    maker.OpensFlatMap();
    // The draft of the old map may still be there for a while. Without waiting for another UID,
    // the options of the old map could be checked.
    ASSERT_TRUE(maker.ann.Sees([&] { return !map().empty() && map() != before; }));
    EXPECT_FALSE(options().actorsLocked);
    EXPECT_FALSE(options().autoSave);
    maker.ann.game.Do([] {
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            EXPECT_FALSE(thing->IsLocked());
    });
}

// A pull adds one thing where the button is let go, a pull back to the page adds none, and zones
// added in a row don't overlap.
TEST(EditorPages, LetTheMousePullAThingToItsPlaceAndPutZonesBesideEachOther) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Create\" \n until scene is WorldEditor \n"
                  "until health > 0 \n tap F \n wait 1 \n press \"At hand/Stone 1\" \n wait 0.5"));
    // The mouse is still on the card. One pull is one thing, which stays where the button is let go.
    const int before = CountThings(ann);
    // The mouse leaves the page while the button is held and then moves on over the land, so this
    // also shows that further movement adds nothing more.
    ASSERT_TRUE(
        ann.Plays("hold MouseLeft \n wait 0.1 \n aim 0.2,0.86,3 \n wait 0.2 \n aim 0.1,0.86,3.2 \n"
                  "wait 0.2 \n release MouseLeft \n wait 0.3"));
    EXPECT_EQ(CountThings(ann), before + 1);
    const Vector3 place = ann.Ask([] { return EditorSelection::instance->Last()->Thing().actor.Position; });
    // Only the distance on the ground counts; the height is left out.
    EXPECT_LT((place - Vector3{5, 0, -20}).Flat().Length(), 1.5f);
    // One that goes back to the page was never there, and what is taken back is the one before.
    ASSERT_TRUE(
        ann.Plays("press \"At hand/Agave\" \n wait 0.5 \n hold MouseLeft \n wait 0.1 \n aim 0.2,0.86,3 \n"
                  "wait 0.2 \n aim -1.4,0.5,3.4 \n wait 0.2 \n release MouseLeft \n wait 0.3"));
    EXPECT_EQ(CountThings(ann), before + 2);
    // Undo takes back the pressed Agave, which leaves before + 1. Had the pull left a step of its
    // own, that one would be undone instead.
    ASSERT_TRUE(ann.Plays("press Deeds/Undo \n wait 0.3"));
    EXPECT_EQ(CountThings(ann), before + 1);

    // None of the zones is moved after being added, so their places are those that Add chose. Two
    // are apart if a gap lies between them along x or z; being one above the other is not enough.
    std::vector<Bounds> zones;
    for (const char* id : {"KillVolume", "SpawnBlocked", "NavVolume"}) {
        ann.game.Do([&] { WorldEditor::instance->Add(id); });
        ASSERT_TRUE(ann.Plays("wait 0.2"));
        const Bounds added = ann.Ask([] { return EditorSelection::instance->Last()->Reach(); });
        for (const Bounds& other : zones)
            EXPECT_TRUE(other.high.x < added.low.x || other.low.x > added.high.x ||
                        other.high.z < added.low.z || other.low.z > added.high.z)
                << id;
        zones.push_back(added);
    }
}

// Copies a group of one gate and five walls beyond the four gates allowed, then deletes the groups
// down to the gate that a match needs.
TEST(EditorPages, CopyAndDeleteOfAGroupWhatTheMapAllows) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Create\" \n"
                  "until scene is WorldEditor \n until health > 0 \n wait 1 \n tap F \n wait 1"));
    // With one gate among them, of which there may be four.
    ann.game.Do([] {
        std::vector<Ref<EditorActor>> group;
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().list == MapThing::List::Targets)
                group.push_back(thing);
        // The counts below rest on the new map having exactly one gate.
        ASSERT_EQ(group.size(), 1u);
        for (int number = 0; number < 5; ++number)
            group.push_back(WorldEditor::instance->Add("Station wall"));
        ThingGroup::Join(group);
        // Selecting one member is enough for Clone and delete to work on the whole group.
        EditorSelection::instance->Select(group.front());
    });
    const auto count = [&](const char* id) {
        return ann.Ask([&] { return Catalogue::instance->Count(*Catalogue::instance->Find(id)); });
    };
    const auto gates = [&] { return count("Editor_WarpGate"); };
    const auto walls = [&] { return count("Station wall"); };
    // Each copy adds a gate and five walls, so after three of them there are 4 gates and 20 walls.
    for (int groups = 2; groups <= 4; ++groups) {
        ASSERT_TRUE(ann.Plays("wait 0.5 \n press Actions/Clone \n wait 0.5"));
        EXPECT_EQ(gates(), groups);
    }
    // The fifth group can't have its gate. The walls are copied all the same, which makes 25, and
    // the player is told why the gate is missing.
    EXPECT_TRUE(
        ann.Plays("press Actions/Clone \n until shown \"The map has as many of these as it may have.\""));
    EXPECT_EQ(gates(), 4);
    EXPECT_EQ(walls(), 25);
    // That copy has only walls.
    EXPECT_TRUE(ann.Plays("tap Y \n wait 0.5"));
    EXPECT_EQ(gates(), 4);
    EXPECT_EQ(walls(), 20);
    // All but the last gate can go, and that one says why.
    for (int groups = 4; groups > 0; --groups) {
        ann.game.Do([] {
            for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
                if (thing->Thing().list == MapThing::List::Targets)
                    return EditorSelection::instance->Select(thing);
        });
        EXPECT_TRUE(ann.Plays("tap Y \n wait 0.5"));
    }
    EXPECT_EQ(gates(), 1);
    EXPECT_EQ(walls(), 0);
    EXPECT_TRUE(ann.Plays("expect shown \"A match on this map needs it.\""));
}

// Adding and cloning stop at the limit for turrets, but turrets that a map already has beyond it
// stay, can be brought back after deleting, and don't keep a match from starting.
TEST(EditorPages, TakeOnlyAsManyTurretsAsAMatchKeepsGoingAndLoseNoneOfAnOlderMap) {
    MapMaker maker;
    maker.OpensFlatMap();
    // Adds until the editor refuses. The bound by MostThings ends the loop even if no refusal
    // comes.
    const auto fill = [](const char* id) {
        int count = 0;
        while (count < Catalogue::MostThings && WorldEditor::instance->Add(id))
            ++count;
        return count;
    };
    const int turrets = maker.ann.Ask([&] { return fill("RideableTurret"); });
    // The test fixes a range and not a number, so the limit can be tuned within it. Below 300 it
    // is also surely reached before the 340 placed further down.
    EXPECT_GT(turrets, 100);
    EXPECT_LT(turrets, 300);
    // The turret added last is still selected, so Clone would make one too many.
    maker.Does(
        "wait 0.5 \n press Actions/Clone \n until shown \"The map has as many of these as it may have.\"");
    maker.ann.game.Do(
        [] { EXPECT_TRUE(WorldEditor::instance->Add("Stone 1")) << "it costs no frame anything"; });

    // What is there already, and was taken away by mistake, comes back.
    constexpr int Older = 340;
    // Place is not held up by the limit as Add is, which gives a map like an older one. With 200
    // turrets from before, 140 are placed here, each with a UID of its own as they are copies of
    // one record.
    maker.ann.game.Do([&] {
        MapThing turret = Catalogue::instance->Find("RideableTurret")->thing;
        for (int number = turrets; number < Older; ++number) {
            turret.actor.UID = NewGuid();
            WorldEditor::instance->Place(turret);
        }
    });
    const auto count = [] {
        return Catalogue::instance->Count(*Catalogue::instance->Find("RideableTurret"));
    };
    maker.Does("wait 1");
    maker.ann.game.Do([] {
        // Returns after the first turret, so exactly one is deleted: 339 are left, and BringBack
        // has to make it 340 although that is far over the limit.
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().actor.Type == "Turret")
                return DeletedThings::instance->Delete({thing});
    });
    maker.Does("wait 0.5");
    EXPECT_EQ(maker.ann.Ask(count), Older - 1);
    maker.ann.game.Do([] { DeletedThings::instance->BringBack(); });
    maker.Does("wait 0.5");
    EXPECT_EQ(maker.ann.Ask(count), Older);
    maker.Does(MapMaker::OpensMenu + "press Head/Play \n until scene is WorldBuilder \n until health > 0");
}

// Sets a crate through its panel and compares the words kept in the map: the kind of reward, its
// detail if it has one, and whether it floats.
TEST(EditorPages, ListAllThatACrateCanHoldAndLetItFloat) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Create\" \n"
                  "until scene is WorldEditor \n until health > 0 \n wait 1 \n tap F \n wait 1"));
    const auto words = [&] {
        return ann.Ask([] { return EditorSelection::instance->Last()->Thing().actor.SpawnParams; });
    };
    ann.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Editor_LootBox")); });
    // The switch turns the last word to True, two steps to the right lead to Weapon, and the
    // choice of detail opens the list from which AK5 is taken.
    ASSERT_TRUE(
        ann.Plays("wait 0.5 \n press Floats/Switch \n wait 0.3 \n press Reward/Choice right \n wait 0.3 \n"
                  "press Reward/Choice right \n wait 0.3 \n press Detail/Choice \n wait 0.3 \n"
                  "press Rewards/Rows/AK5 \n wait 0.3"));
    EXPECT_EQ(words(), "Weapon,AK5,True");
    // Selecting the crate afresh makes the panel start from the words of the map. If it didn't
    // read them, the step to the left would not lead from Weapon to Health, or True would be lost.
    ann.game.Do([] {
        const Ref<EditorActor> crate = EditorSelection::instance->Last();
        EditorSelection::instance->Clear();
        EditorSelection::instance->Select(crate);
    });
    ASSERT_TRUE(ann.Plays("wait 0.5 \n press Reward/Choice left \n wait 0.3"));
    // Health has no detail, so AK5 must go and the words become two.
    EXPECT_EQ(words(), "Health,True");
}

// Zones are sized side by side and other things as a whole; both are held to their limits, and a
// thing that is resized stays on the ground.
TEST(EditorPages, SizeZonesByEachSideAndKeepThingsOnTheirFeet) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Create\" \n"
                  "until scene is WorldEditor \n until health > 0 \n wait 1 \n tap F \n wait 1"));
    ann.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("SpawnBlocked")); });
    ASSERT_TRUE(ann.Plays("wait 0.5 \n press Width/Larger \n press Height/Smaller \n wait 0.3"));
    const auto scale = [&] {
        return ann.Ask([] { return EditorSelection::instance->Last()->Thing().actor.Scale; });
    };
    // Width changes x and height changes y, while the depth stays 10.
    EXPECT_EQ(scale(), (Vector3{12.5f, 4.8f, 10}));
    ASSERT_TRUE(ann.Plays("press Width/Value \n wait 0.3 \n type 10 \n tap Enter \n wait 0.3"));
    EXPECT_EQ(scale(), (Vector3{10, 4.8f, 10}));
    // Escape drops what was typed, so 20 is not taken, and no text about the allowed range
    // appears.
    ASSERT_TRUE(ann.Plays("press Height/Value \n wait 0.3 \n type 20 \n tap Escape \n wait 0.3"));
    EXPECT_EQ(scale(), (Vector3{10, 4.8f, 10}));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Allowed: "); }));
    // A side that is too large is set to the limit: 1000 becomes 50, and the text names both the
    // range and the value.
    ASSERT_TRUE(ann.Plays("press Width/Value \n wait 0.3 \n type 1000 \n tap Enter \n wait 0.3"));
    EXPECT_EQ(scale(), (Vector3{50, 4.8f, 10}));
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("Allowed: 0.1–50. The value is 50."); }));

    // Its own place is up where one walks.
    ann.game.Do([] { ASSERT_TRUE(WorldEditor::instance->Add("Ice arch")); });
    // The height of the lowest point of the arch. If FeetOf gives 2, a place at height 5 with
    // scale 0.5 has its feet at 5 - 2 * 0.5 = 4.
    const auto feet = [&] {
        return ann.Ask([] {
            const MapRecords::WorldActor arch = EditorSelection::instance->Last()->Thing().actor;
            return arch.Position.y - FeetOf(*BoundsOfProp(*Template("Ice arch"))) * arch.Scale.y;
        });
    };
    const float before = feet();
    // Scaling alone would lift the feet or sink them, so the position has to change with the size
    // for this to hold.
    ASSERT_TRUE(ann.Plays("wait 0.5 \n press Size/Smaller \n wait 0.3"));
    EXPECT_LT(scale().y, 0.9f);
    EXPECT_NEAR(feet(), before, 0.01f);

    // All sides keep their proportions, so the longest limits them.
    ann.game.Do([] {
        // With 3 as the longest side, the factor may be at most 50 / 3, shown as 16.66. It is cut
        // and not rounded, as 16.67 would make the side 50.01.
        const Ref<EditorActor> arch = EditorSelection::instance->Last();
        MapThing thing = arch->Thing();
        thing.actor.Scale = {1, 3, 1};
        arch->Change(thing);
    });
    // A factor of 20 would make the longest side 60, so the scale stays as it was.
    ASSERT_TRUE(ann.Plays("wait 0.3 \n press Size/Value \n wait 0.3 \n type 20 \n tap Enter \n wait 0.3"));
    EXPECT_EQ(scale(), (Vector3{1, 3, 1}));
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("Allowed: 0.1–16.66. The value is 1."); }));
    // The limit named in the text must itself be accepted: 16.66 * 3 is 49.98.
    ASSERT_TRUE(ann.Plays("press Size/Value \n wait 0.3 \n type 16.66 \n tap Enter \n wait 0.3"));
    EXPECT_NEAR(scale().x, 16.66f, 0.001f);
}

// What is read must be written the same again, with or without a detail. Missing parts are filled
// in: an empty text becomes Minerals, and without a last word the crate doesn't float.
TEST(EditorPages, WriteTheWordsOfACrateAsMapsHaveThem) {
    CrateWords crate = CrateWords::FromText("Health,False");
    EXPECT_FALSE(crate.floats);
    crate.floats = true;
    EXPECT_EQ(crate.Text(), "Health,True");
    for (const char* words : {"Minerals,False", "PowerUp,Invisibility,False", "Weapon,AK6,True"})
        EXPECT_EQ(CrateWords::FromText(words).Text(), words);
    EXPECT_EQ(CrateWords::FromText("").Text(), "Minerals,False");
    EXPECT_EQ(CrateWords::FromText("Weapon,AK6").Text(), "Weapon,AK6,False");
}

}  // namespace

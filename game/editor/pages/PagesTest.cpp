#include <set>

#include "engine/content/Content.h"
#include "engine/objects/Find.h"
#include "game/editor/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/ThingParameters.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/match/TestMatch.h"

namespace {

TEST(EditorPages, ShowWhatThereIsToBuildWithAndWhatCanBeSetOfIt) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Mode\" right \n"
                  "press \"New map/Create\" \n until scene is WorldEditor \n until health > 0"));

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
    });

    const auto things = [&] { return ann.Ask([] { return Catalogue::instance->Count().things; }); };
    const int before = things();
    ASSERT_TRUE(
        ann.Plays("tap E \n wait 0.5 \n press Theme \n press Rows/Units \n wait 0.5 \n press RideableTurret "
                  "\n wait 0.5"));
    EXPECT_EQ(things(), before + 1);
}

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

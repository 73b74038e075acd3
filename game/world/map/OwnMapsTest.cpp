/*
 * Checks the list of own maps against a real data folder: that marks carry it from one start to
 * the next, that a full disk costs no map its protection, and which title is free for a new map.
 * Each test has a temporary folder of its own.
 */
#include "game/world/map/OwnMaps.h"

#include <gmock/gmock.h>

#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/testing/FullDisk.h"
#include "game/Classes.h"
#include "game/foundation/settings/Saved.h"
#include "game/world/map/MapFolder.h"

namespace {

using testing::ElementsAre;

TEST(OwnMaps, AreKnownByTheirMarksAloneWhichNothingFromElsewhereBrings) {
    const TemporaryFolder data;
    // Builds a new game on the same folder each time, so nothing held in memory survives and the
    // next start sees what is on the disk.
    const auto start = [&](const std::function<void()>& work) {
        Game game{{.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
        game.Do(work);
    };
    start([] {
        // Brings a mark of its own from elsewhere. As `strange` is missing from the lists below,
        // that mark has not been taken over.
        PlaceForMap("strange", 1)({{"strange.txt", "{}"}, {OwnMapMark, "9"}});
        // As they were once listed.
        Game::Current()->files.Write("old/old.txt", "{}");
        // `deleted` has no folder, so it is dropped when the list is taken over.
        Saved::Write("OwnMaps", std::vector<std::string>{"old", "deleted"});
    });
    start([] {
        EXPECT_THAT(OwnMaps(), ElementsAre("old"));
        PlaceForOwnMap("new")({{"new.txt", "{}"}});
        // Were the damaged mark kept, it would read as 0 and put `another` before `old`. It is
        // expected last, so it must have got a proper number.
        PlaceForOwnMap("another")({{"another.txt", "{}"}, {OwnMapMark, "damaged"}});
    });
    // Without preferences, the next start can know the maps by their marks alone.
    start([] { Game::Current()->preferences.DeleteAll(); });
    start([] {
        EXPECT_THAT(OwnMaps(), ElementsAre("old", "new", "another"));
        DeleteMap("new");
    });
    // The gap that `new` leaves doesn't change the order of the others.
    start([] { EXPECT_THAT(OwnMaps(), ElementsAre("old", "another")); });
}

TEST(OwnMaps, AreProtectedOnAFullDiskTooAndNotListedBeforeTheyAreSaved) {
    const TemporaryFolder data;
    Game game{{.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
    game.Do([] {
        for (const std::string uid : {"first", "second"})
            Game::Current()->files.Write(uid + "/" + uid + ".txt", "{}");
        Saved::Write("OwnMaps", std::vector<std::string>{"first", "second"});
        {
            const FullDisk disk(0);
            // The first question in this game, so the old list is taken over right here, and both
            // maps count though neither can be marked.
            EXPECT_THAT(OwnMaps(), ElementsAre("first", "second"));
            EXPECT_THROW(PlaceForOwnMap("third")({{"third.txt", "{}"}}), std::exception);
        }
        // The failed `third` has no folder, so it isn't listed even if it has a number already.
        EXPECT_THAT(OwnMaps(), ElementsAre("first", "second"));
        // The old list may go only when its maps are marked, or the next start would not know
        // them.
        EXPECT_TRUE(Saved::Has("OwnMaps")) << "they have no marks yet";
    });
}

TEST(OwnMaps, GetTheNextFreeNumberBehindATitleThatIsTaken) {
    const TemporaryFolder data;
    Game game{{.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
    game.Do([] {
        int number = 0;
        for (const std::string title : {"Vale", "Vale 2", "Vale 4", "7", "Year 9999999999", "Ice -3"}) {
            const std::string uid = "map" + std::to_string(++number);
            PlaceForOwnMap(uid)({{uid + ".txt", R"({"title": ")" + title + "\"}"}});
        }
        // `Vale 2` is taken and counts on to 3, while `Vale 4` goes to 5 and doesn't fall back to
        // the free 3. A title that is nothing but a number, a number too large for an int and a
        // negative one belong to the title itself, so a 2 is put behind them. `Hill 2` is free and
        // stays as it is.
        for (const auto& [title, free] :
             std::map<std::string, std::string>{{"Hill 2", "Hill 2"},
                                                {"Vale", "Vale 3"},
                                                {"Vale 2", "Vale 3"},
                                                {"Vale 4", "Vale 5"},
                                                {"7", "7 2"},
                                                {"Year 9999999999", "Year 9999999999 2"},
                                                {"Ice -3", "Ice -3 2"}})
            EXPECT_EQ(FreeTitle(title), free);
        // The second argument leaves out the map that is being saved, so that saving it again
        // doesn't rename it.
        EXPECT_EQ(FreeTitle("Vale", "map1"), "Vale") << "it is that map's own";
    });
}

}  // namespace

/*
 * Checks that GuestWork reports what it drops, forgets the queue along with the guest, and counts
 * charged seconds against the guest's share.
 */
#include "game/editor/draft/GuestWork.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "game/Classes.h"

namespace {

TEST(GuestWork, SaysWhatItDropsAndDoesNothingMoreForWhoHasLeft) {
    const TemporaryFolder data;
    Game game{{.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
    game.Do([] {
        constexpr int Leaver = 2, Other = 3;
        GuestWork work;
        int done = 0;
        const auto flood = [&](int player) {
            // More than a guest may cost at once, so all that follows waits.
            EXPECT_TRUE(
                work.Take(player, [] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); }));
            int taken = 0;
            // Take refuses once 1000 are waiting; the other bound only ends the loop should
            // nothing ever be dropped.
            while (taken < 100'000 && work.Take(player, [&] { ++done; }))
                ++taken;
            return taken;
        };
        EXPECT_EQ(flood(Leaver), 1000);
        EXPECT_EQ(done, 0);
        work.Forget(Leaver);
        // Forget has removed the time this guest had used up as well, so the work runs within
        // Take.
        EXPECT_TRUE(work.Take(Leaver, [&] { done += 10'000; }));
        EXPECT_EQ(done, 10'000) << "nothing is left before it";
        EXPECT_TRUE(work.Take(Other, [&] { work.Charge(1); }));
        EXPECT_TRUE(work.Take(Other, [&] { done = 0; }));
        EXPECT_EQ(done, 10'000) << "what goes on elsewhere counts, too";
    });
}

}  // namespace

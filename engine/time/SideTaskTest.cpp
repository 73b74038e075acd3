#include "engine/time/SideTask.h"

#include <gtest/gtest.h>

#include "engine/testing/TestGame.h"

namespace {

TEST(SideTask, GivesWhatItsWorkHasComeTo) {
    TestGame game;
    game.Do([] {
        std::vector<SideTask<int>> tasks;
        for (int i = 0; i < 200; ++i)
            tasks.emplace_back([i] { return i % 10 == 7 ? throw std::runtime_error("seven") : i; });
        for (int i = 0; i < 200; ++i)
            if (i % 10 == 7)
                EXPECT_THROW(tasks[std::size_t(i)].Take(), std::runtime_error);
            else
                EXPECT_EQ(tasks[std::size_t(i)].Take(), i);
    });
}

TEST(SideTask, NeedsNoThreadWhenSomebodyWantsItNow) {
    std::promise<void> gate;
    const std::shared_future<void> open = gate.get_future().share();
    bool wasDone = false;
    TestGame game;
    game.Do([&] {
        std::vector<SideTask<int>> stuck;  // more than there are threads
        for (int i = 0; i < 20; ++i)
            stuck.emplace_back([open] {
                open.wait();
                return 0;
            });
        SideTask<std::thread::id> urgent([] { return std::this_thread::get_id(); });
        EXPECT_FALSE(urgent.IsDoneBy(std::chrono::steady_clock::now() + std::chrono::milliseconds(20)));
        EXPECT_EQ(urgent.Take(), std::this_thread::get_id());
        SideTask<bool>([&] { return wasDone = true; });
        gate.set_value();
    });
    game.Restart();
    EXPECT_FALSE(wasDone) << "nobody wanted it any more";
}

}  // namespace

/*
 * Thirty questions from one address and a single one from another compete for a mutex that is held
 * at first; the number served before the single one shows how long it had to wait.
 */
#include "server/web/AddressTurns.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>
#include <vector>

namespace {

TEST(AddressTurns, WhoAsksForMuchKeepsOnlyThemselvesWaiting) {
    constexpr int Hostile = 30;
    AddressTurns turns;
    std::mutex mutex;
    std::atomic<int> served = 0, before = Hostile;
    const auto ask = [&](const char* address, const auto& work) {
        AddressTurns::Lock turn(turns, mutex, address);
        const std::lock_guard lock(turn);
        work();
    };
    std::vector<std::jthread> all;
    {
        // Held while the threads start, so that they pile up before the first is served.
        const std::lock_guard busy(mutex);
        for (int question = 0; question < Hostile; ++question)
            all.emplace_back([&] {
                ask("hostile", [&] {
                    ++served;
                    std::this_thread::sleep_for(std::chrono::milliseconds(10));
                });
            });
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        all.emplace_back([&] { ask("honest", [&] { before = served.load(); }); });
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    all.clear();
    EXPECT_EQ(served, Hostile);
    // Only one hostile thread at a time gets as far as the mutex, so the honest one competes with
    // one and not with 30.
    EXPECT_LT(before, Hostile / 2);
}

}  // namespace

/*
 * Queues threads in a known order behind a held lock and checks in which order they are served.
 */
#include "server/web/RareFirst.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

namespace {

TEST(RareFirst, WhoComesRarelyPassesAllWhoKeepItBusyButTheyComeToo) {
    using namespace std::chrono_literals;
    RareFirst turns;
    std::string served;
    const auto ask = [&](const char* address) {
        RareFirst::Lock turn(turns, address);
        const std::lock_guard lock(turn);
        served += address;
    };
    for (const char* address : {"d", "a", "b", "c"})
        ask(address);
    std::vector<std::jthread> all;
    {
        RareFirst::Lock turn(turns, "e");
        const std::lock_guard busy(turn);
        for (const char* address : {"c", "a", "b", "new", "d"}) {
            all.emplace_back(ask, address);
            // Gives each thread time to join the queue before the next.
            std::this_thread::sleep_for(50ms);
        }
    }
    all.clear();
    // After "dabc", turns alternate between rarest and longest waiting: new, c, d, a, b.
    EXPECT_EQ(served, "dabcnewcdab");
}

}  // namespace

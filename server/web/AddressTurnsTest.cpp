#include "server/web/AddressTurns.h"

#include <gtest/gtest.h>

#include <chrono>
#include <future>
#include <optional>

namespace {

using namespace std::chrono_literals;

TEST(AddressTurns, WhoAsksForMuchKeepsOnlyThemselvesWaiting) {
    AddressTurns turns;
    const auto ask = [&](const char* address) {
        return std::async(std::launch::async, [&turns, address] { AddressTurns::Turn(turns, address); });
    };
    std::optional<AddressTurns::Turn> slow(std::in_place, turns, "home");
    {
        const AddressTurns::Turn quick(turns, "home");
        const auto third = ask("home"), fourth = ask("home");
        EXPECT_EQ(third.wait_for(20ms), std::future_status::timeout);
        EXPECT_EQ(ask("elsewhere").wait_for(10s), std::future_status::ready);
        slow.reset();
        EXPECT_EQ(third.wait_for(10s), std::future_status::ready);
        EXPECT_EQ(fourth.wait_for(10s), std::future_status::ready);
    }
    EXPECT_EQ(ask("home").wait_for(10s), std::future_status::ready);
}

}  // namespace

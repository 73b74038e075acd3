/*
 * Feeds made-up frame times to the limit and counts how often it drops shadows or takes them back.
 */
#include "engine/look/ProcessorLimit.h"

#include <gtest/gtest.h>

TEST(ProcessorLimit, GivesUpShadowsWhileFramesAreSlow) {
    ProcessorLimit limit;
    double now = 0;
    const auto hasShadows = [&] { return limit.For({}).shadows != Quality::Shadows::None; };
    const auto changesIn = [&](int frames, double rateWith, double rateWithout) {
        int changes = 0;
        for (int frame = 0; frame < frames; frame++) {
            const bool had = hasShadows();
            limit.Count(now += 1 / (had ? rateWith : rateWithout));
            changes += hasShadows() != had;
        }
        return changes;
    };
    EXPECT_EQ(changesIn(300, 31, 40), 0);
    EXPECT_EQ(changesIn(3, 0.2, 0.2), 0) << "a scene that loads is no reason";
    // With shadows a frame takes 1/24 s, more than the 1/27 s that counts as slow. Without them it
    // takes 1/32 s, still too long for the 1/42 s that would bring them back.
    EXPECT_EQ(changesIn(900, 24, 32), 1) << "it does not swing";
    EXPECT_FALSE(hasShadows());
    EXPECT_EQ(changesIn(300, 40, 55), 1);
}

TEST(ProcessorLimit, JudgesUnevenFramesByTheirMean) {
    ProcessorLimit limit;
    double now = 0;
    // The mean of 39 ms is slow, though every other frame, at 32 ms, is not.
    for (int frame = 0; frame < 400; frame++)
        limit.Count(now += frame % 2 == 0 ? 0.032 : 0.046);
    EXPECT_EQ(limit.For({}).shadows, Quality::Shadows::None);
}

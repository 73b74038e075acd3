#include "engine/look/ProcessorLimit.h"

#include <gtest/gtest.h>

namespace {

TEST(ProcessorLimit, FindsTheResolutionThatAMachineCanDraw) {
    ProcessorLimit limit;
    const Sight window = Sight::Through({}, {}, 1280, 720);
    double now = 0;
    const auto settled = [&](float secondsForAllPixels, int frames) {
        for (int frame = 0; frame < frames; frame++) {
            const float share = limit.For(window).resolution;
            limit.Count(now += secondsForAllPixels * share * share);
        }
        return limit.For(window).resolution;
    };
    EXPECT_FLOAT_EQ(settled(0.05f, 50), 0.625f);
    EXPECT_FLOAT_EQ(settled(9, 3), 0.625f) << "a few slow frames are no reason";
    const float middling = settled(0.3f, 50);
    EXPECT_NEAR(middling, 0.47f, 0.05f);
    EXPECT_EQ(settled(0.3f, 7), middling) << "it does not swing";
    EXPECT_FLOAT_EQ(settled(9, 50), 0.4f);
    EXPECT_FLOAT_EQ(settled(0.05f, 50), 0.625f);
}

}  // namespace

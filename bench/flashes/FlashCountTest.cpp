/*
 * Checks both measures of FlashCount on small made-up films, always with parts of half the
 * picture's sides. One test goes through a table of flickers, the other through a chequered
 * pattern for which the two measures have to disagree.
 */
#include "bench/flashes/FlashCount.h"

#include <gtest/gtest.h>

namespace {

constexpr int Side = 20;

Pixel Grey(int value) {
    return {std::uint8_t(value), std::uint8_t(value), std::uint8_t(value)};
}

// Pixels outside of `isIn` keep the colour `one` throughout.
struct Flicker {
    const char* what;
    /// It changes between both, so many times a second.
    Pixel one, other;
    int changes;
    bool (*isIn)(int x, int y);
    /// Of a part of half the picture's sides.
    float share, flashes;
};

TEST(FlashCount, TellsWhatFlashesAndHowOftenAPartDoesAsAWhole) {
    constexpr int PicturesASecond = 30;
    const auto everywhere = [](int, int) { return true; };
    // The strip takes columns 8 and 9, two of the ten in a part, hence 0.2. The thin line is one
    // of ten, and its grey of 200 is about 0.58 of full light, so the mean moves by less than 0.06
    // and doesn't flash.
    for (const Flicker& it : std::vector<Flicker>{
             {"Thrice is harmless", Grey(0), Grey(255), 6, everywhere, 0, 3},
             {"All of it", Grey(0), Grey(255), 10, everywhere, 1, 5},
             {"Faint", Grey(0), Grey(80), 10, everywhere, 0, 0},
             {"Bright and brighter", Grey(232), Grey(255), 10, everywhere, 0, 0},
             {"Red", {255, 0, 0}, {100, 0, 0}, 10, everywhere, 1, 5},
             {"A strip of a fifth", Grey(0), Grey(255), 10, [](int x, int) { return x / 2 == 4; }, 0.2f, 5},
             {"A thin line", Grey(0), Grey(200), 10, [](int x, int) { return x == 9; }, 0.1f, 0}}) {
        SCOPED_TRACE(it.what);
        FlashCount count(PicturesASecond);
        // Two seconds, so that the window is full and also has to drop old pictures.
        for (int picture = 0; picture < 2 * PicturesASecond; ++picture) {
            Image image(Side, Side, it.one);
            // Whole numbers throughout: with 10 changes at 30 pictures a second, the colour swaps
            // at every third picture.
            for (int y = 0; y < Side; ++y)
                for (int x = 0; x < Side; ++x)
                    if (it.isIn(x, y) && picture * it.changes / PicturesASecond % 2)
                        image.At(x, y) = it.other;
            count.Add(image);
        }
        EXPECT_FLOAT_EQ(count.WorstShare(Side / 2, Side / 2), it.share);
        EXPECT_FLOAT_EQ(count.MostFlashes(Side / 2, Side / 2), it.flashes);
    }
}

TEST(FlashCount, FindsNoFlashOfTheWholeWhereBrightAndDarkChangePlaces) {
    FlashCount count(30);
    for (int picture = 0; picture < 60; ++picture) {
        Image image(Side, Side);
        // Every part of 10 by 10 holds 50 white pixels in either state, so its mean stays the same
        // while each pixel turns ten times a second.
        for (int y = 0; y < Side; ++y)
            for (int x = 0; x < Side; ++x)
                image.At(x, y) = Grey((x + y + picture / 3) % 2 * 255);
        count.Add(image);
    }
    EXPECT_FLOAT_EQ(count.WorstShare(10, 10), 1);
    EXPECT_FLOAT_EQ(count.MostFlashes(10, 10), 0);
}

}  // namespace

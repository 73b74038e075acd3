/*
 * Checks that a land can change its size without losing or moving its ground, first on bare sheets
 * and then through the history of strokes. Places are given in metres of the world and turned into
 * shares of a sheet by the helpers, so one place can be looked up on lands of different sizes. The
 * tests shape a sheet, resize it, compare heights in metres, and resize it back to compare it with
 * a copy taken before.
 */
#include "game/editor/ground/GroundSheet.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>
#include <tuple>

#include "game/editor/ground/GroundHistory.h"
#include "game/world/map/MapRecords.h"

namespace {

using Dab = GroundDab::Kind;

Vector2 LimitsOf(int size) {
    return MapRecords::WorldTerrain{.size = size}.Limits();
}

float HighestOf(int size) {
    return LimitsOf(size).x * 2 / 3;
}

/// On the sheet of a land of that size.
Vector2 At(Vector3 place, int size) {
    // Both axes are divided by the width, so y runs past 1 on the half that lies further along z.
    // They are mirrored as well: the greatest x is at 0 on the sheet.
    const Vector2 limits = LimitsOf(size);
    return Vector2{limits.x - place.x, limits.y - place.z} / (2 * limits.x);
}

// Compares pixel by pixel without a tolerance, so even a rounding difference on the way back
// counts as a change.
bool AreSame(const GroundSheet& one, const GroundSheet& other) {
    using enum GroundSheet::Half;
    return std::ranges::all_of(std::array{Left, Right}, [&](GroundSheet::Half half) {
        return one.Heights(half).Pixels() == other.Heights(half).Pixels() &&
               one.Weights(half).Pixels() == other.Weights(half).Pixels() &&
               one.Holes(half) == other.Holes(half);
    });
}

/// As it is once the map was saved and opened again.
GroundSheet Reopened(const GroundSheet& sheet) {
    GroundSheet opened(sheet.Size());
    for (const GroundSheet::Half half : {GroundSheet::Left, GroundSheet::Right}) {
        opened.SetHeights(half, sheet.Heights(half), true);
        opened.SetWeights(half, sheet.Weights(half));
        opened.SetHoles(half, sheet.Holes(half));
    }
    // What the sheet keeps from other sizes is carried over too, since a reopened sheet must find
    // its way back as well as one that stayed open.
    opened.SetOtherSizes(sheet.OtherSizes());
    return opened;
}

constexpr Vector3 Hill{12, 0, -36}, Pit{-20, 0, 50}, Path{24, 0, 24}, Later{-24, 0, -24};

/// From which size to which.
class LandSizes : public testing::TestWithParam<std::tuple<int, int>> {};

TEST_P(LandSizes, KeepTheGroundWhereItIsAndGiveBackWhatWasThere) {
    const auto [from, to] = GetParam();
    GroundSheet sheet(from);
    // Brushes take shares, not metres: of the land's width for the radius, of the greatest height
    // for the force.
    const float metre = 1 / (2 * LimitsOf(from).x), metreHigh = 1 / HighestOf(from);
    // Since 7 and 11 share no divisor, the 60 bumps all lie at different places, with y from 0 to
    // 10 / 6 and so on both halves.
    for (int bump = 0; bump < 60; ++bump)
        sheet.Apply({Dab::Raise, {float(bump % 7) / 7, float(bump % 11) / 6}, 9 * metre, metreHigh});
    for (int touch = 0; touch < 10; ++touch)
        sheet.Apply({Dab::Raise, At(Hill, from), 30 * metre, metreHigh});
    for (int touch = 0; touch < 10; ++touch)
        sheet.Apply({Dab::Paint, At(Path, from), 15 * metre, 1, 0, 2});
    sheet.Apply({Dab::Cut, At(Pit, from)});
    const GroundSheet before = sheet;

    sheet.Apply({.kind = Dab::Resize, .number = to});
    for (const Vector3 place : {Hill, Path, Later})
        EXPECT_NEAR(sheet.MetresAt(place, LimitsOf(to)), before.MetresAt(place, LimitsOf(from)), 0.1f);
    // Rows count on through both halves: those below Across belong to the left one, the others to
    // the right one after Across is taken off. Layer 2 was painted, which is read from the third
    // channel, b.
    const Vector2 path = At(Path, to) * GroundSheet::Across;
    const int row = int(path.y);
    EXPECT_GT(sheet.Weights(row < GroundSheet::Across ? GroundSheet::Left : GroundSheet::Right)
                  .At(int(path.x), row % GroundSheet::Across)
                  .b,
              200);
    EXPECT_TRUE(sheet.IsHole(At(Pit, to)));

    // The way back is tried on a reopened copy, so that the sheet itself keeps its new size for
    // the steps below.
    GroundSheet back = Reopened(sheet);
    back.Apply({.kind = Dab::Resize, .number = from});
    EXPECT_TRUE(AreSame(back, before));

    // What is done meanwhile comes along, and changes nothing else.
    for (int touch = 0; touch < 5; ++touch)
        sheet.Apply({Dab::Raise, At(Later, to), 0.1f, 0.02f});
    const float raised = sheet.MetresAt(Later, LimitsOf(to));
    sheet.Apply({.kind = Dab::Resize, .number = from});
    EXPECT_GT(raised, before.MetresAt(Later, LimitsOf(from)) + 1);
    EXPECT_NEAR(sheet.MetresAt(Later, LimitsOf(from)), raised, 0.1f);
    EXPECT_EQ(sheet.Holes(GroundSheet::Left), before.Holes(GroundSheet::Left));
}

// The end of a range is left out, so sizes 1 to 5 are paired in 25 ways, among them a resize to
// the same size.
INSTANTIATE_TEST_SUITE_P(Ground, LandSizes, testing::Combine(testing::Range(1, 6), testing::Range(1, 6)));

TEST(GroundSheet, LosesNothingOnTheWayOverOtherSizes) {
    // The smallest land lacks it.
    constexpr Vector3 Beyond{72, 0, 24};
    for (const std::array<int, 3>& way : {std::array{4, 1, 2}, std::array{2, 1, 4}}) {
        GroundSheet sheet(way[0]);
        for (int touch = 0; touch < 10; ++touch)
            sheet.Apply({Dab::Raise, At(Beyond, way[0]), 0.1f, 0.02f});
        const float high = sheet.MetresAt(Beyond, LimitsOf(way[0]));
        // Without a real hill, the comparison at the end would hold for flat land, too.
        ASSERT_GT(high, 5);
        for (const int size : {way[1], way[2], way[0]})
            sheet.Apply({.kind = Dab::Resize, .number = size});
        EXPECT_NEAR(sheet.MetresAt(Beyond, LimitsOf(way[0])), high, 0.1f);
    }
}

TEST(GroundHistory, DoesAStrokeAgainWhereItWas) {
    constexpr Vector3 Place{18, 0, 18};
    GroundHistory history{GroundSheet(4)};
    history.Apply({1, 1, {Dab::Raise, At(Place, 4), 0.1f, 0.1f}});
    const float high = history.Sheet().MetresAt(Place, LimitsOf(4));
    history.Apply({1, 1, {.kind = Dab::TakeBack}});
    // The stroke was given as a share of a sheet of size 4. Done again on size 2, it has to be
    // converted, or the same share would mean another place and height.
    history.Apply({2, 0, {.kind = Dab::Resize, .number = 2}});
    history.Apply({1, 1, {.kind = Dab::DoAgain}});
    EXPECT_NEAR(history.Sheet().MetresAt(Place, LimitsOf(2)), high, 0.1f);
}

}  // namespace

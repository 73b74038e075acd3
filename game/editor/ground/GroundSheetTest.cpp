#include "game/editor/ground/GroundSheet.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>
#include <tuple>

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
    const Vector2 limits = LimitsOf(size);
    return Vector2{limits.x - place.x, limits.y - place.z} / (2 * limits.x);
}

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
    opened.SetOtherSizes(sheet.OtherSizes());
    return opened;
}

constexpr Vector3 Hill{12, 0, -36}, Pit{-20, 0, 50}, Path{24, 0, 24}, Later{-24, 0, -24};

/// From which size to which.
class LandSizes : public testing::TestWithParam<std::tuple<int, int>> {};

TEST_P(LandSizes, KeepTheGroundWhereItIsAndGiveBackWhatWasThere) {
    const auto [from, to] = GetParam();
    GroundSheet sheet(from);
    const float metre = 1 / (2 * LimitsOf(from).x), metreHigh = 1 / HighestOf(from);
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
    const Vector2 path = At(Path, to) * GroundSheet::Across;
    const int row = int(path.y);
    EXPECT_GT(sheet.Weights(row < GroundSheet::Across ? GroundSheet::Left : GroundSheet::Right)
                  .At(int(path.x), row % GroundSheet::Across)
                  .b,
              200);
    EXPECT_TRUE(sheet.IsHole(At(Pit, to)));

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

INSTANTIATE_TEST_SUITE_P(Ground, LandSizes, testing::Combine(testing::Range(1, 6), testing::Range(1, 6)));

}  // namespace

/*
 * Checks the maths types and functions against values worked out by hand, mostly as tables of
 * cases run through one loop. Vectors are compared by distance through the Near matcher, while
 * results that must be met exactly use plain equality. The tests for random numbers and noise come
 * in two kinds: statistical ones with wide limits and a fixed seed, and recorded values that pin
 * the exact output. A change that breaks a recorded value changes what is built from it, even if
 * the statistics still hold.
 */
#include <gmock/gmock.h>

#include <array>
#include <limits>
#include <set>
#include <stdexcept>

#include "engine/maths/Colour.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Geometry.h"
#include "engine/maths/Matrix.h"
#include "engine/maths/Noise.h"
#include "engine/maths/Numbers.h"
#include "engine/maths/Random.h"

namespace {

constexpr float Infinity = std::numeric_limits<float>::infinity();
constexpr float NotANumber = std::numeric_limits<float>::quiet_NaN();

// Measures the distance between the two points, so errors on the three axes count together.
MATCHER_P2(Near, expected, tolerance, "") {
    *result_listener << "(" << arg.x << ", " << arg.y << ", " << arg.z << ")";
    return Distance(arg, expected) <= tolerance;
}

auto Near(Vector3 expected) {
    return Near(expected, 1e-5f);
}

TEST(Quaternion, TurnsLeftHandedWithRollFirstAndYawLast) {
    // The cases with two angles settle the order. For {90, 90, 0} the pitch takes up to forward
    // and the yaw then takes that to right; in the other order up would end as forward.
    const struct {
        Vector3 angles, right, up, forward;
    } cases[] = {
        {{0, 90, 0}, -Vector3::Forward, Vector3::Up, Vector3::Right},
        {{90, 0, 0}, Vector3::Right, Vector3::Forward, -Vector3::Up},
        {{0, 0, 90}, Vector3::Up, -Vector3::Right, Vector3::Forward},
        {{90, 90, 0}, -Vector3::Forward, Vector3::Right, -Vector3::Up},
        {{0, 90, 90}, Vector3::Up, Vector3::Forward, Vector3::Right},
        {{90, 0, 90}, Vector3::Forward, -Vector3::Right, -Vector3::Up},
    };
    for (const auto& it : cases) {
        const Quaternion rotation = Quaternion::Euler(it.angles);
        SCOPED_TRACE(testing::PrintToString(std::array{it.angles.x, it.angles.y, it.angles.z}));
        EXPECT_THAT(rotation.Right(), Near(it.right));
        EXPECT_THAT(rotation.Up(), Near(it.up));
        EXPECT_THAT(rotation.Forward(), Near(it.forward));
    }
}

TEST(Quaternion, ReadsBackTheAnglesItWasMadeOf) {
    // Angles come back from 0 to 360, so -30 reads as 330. Looking straight down or up, yaw and
    // roll turn about the same line and only their sum or difference remains: at 90 it is 40 - 15
    // = 25, at -90 it is 40 + 15 = 55, given as yaw with no roll. A pitch of 120 is past the
    // vertical and reads as 60 with the other two at 180.
    const struct {
        Vector3 given, read;
    } cases[] = {
        {{0, 0, 0}, {0, 0, 0}},
        {{30, 200, 10}, {30, 200, 10}},
        {{-30, -20, -10}, {330, 340, 350}},
        {{89.9f, 40, 15}, {89.9f, 40, 15}},
        {{-89.9f, 40, 15}, {270.1f, 40, 15}},
        {{90, 40, 15}, {90, 25, 0}},
        {{-90, 40, 15}, {270, 55, 0}},
        {{120, 0, 0}, {60, 180, 180}},
    };
    for (const auto& it : cases) {
        const Quaternion rotation = Quaternion::Euler(it.given);
        EXPECT_THAT(rotation.ToEuler(), Near(it.read, 0.01f));
        // Different angles can mean the same rotation, so the rotation made from the angles read
        // is compared too.
        EXPECT_TRUE(IsNear(Quaternion::Euler(rotation.ToEuler()), rotation));
    }
}

TEST(Quaternion, LooksSteadilyAlsoAlongItsUpDirection) {
    const Quaternion ahead = Quaternion::Look({1, 0, 1}, {0, 5, 2});
    EXPECT_THAT(ahead.Forward(), Near(Vector3{1, 0, 1}.Normalized()));
    // Right must be square to the up direction given, {0, 5, 2}. So 5 * y + 2 * z of it is zero,
    // and y is minus its product with {0, 0, 2} over 5.
    EXPECT_NEAR(ahead.Right().y, -Dot(ahead.Right(), {0, 0, 2}) / 5, 1e-5f);

    // With up along the direction, their cross product is zero and gives no right. The result must
    // then still look along the direction, and must not jump when up is off by a hair to either
    // side.
    for (const Vector3 direction : {Vector3::Up, -Vector3::Up, Vector3{3, 0, 0}, -Vector3::Forward}) {
        const Quaternion along = Quaternion::Look(direction, direction);
        EXPECT_THAT(along.Forward(), Near(direction.Normalized()));
        const Vector3 nearly = direction + Vector3{1e-5f, 1e-5f, 1e-5f};
        EXPECT_TRUE(IsNear(along, Quaternion::Look(direction, nearly)));
        EXPECT_TRUE(IsNear(along, Quaternion::Look(direction, -nearly)));
    }
    // A zero direction leads nowhere and gives no turn.
    EXPECT_EQ(Quaternion::Look(Vector3::Zero), Quaternion::Identity);
}

TEST(Quaternion, TakesOneDirectionToAnother) {
    const Vector3 from{1, 2, 3};
    // Takes in the hard cases: the same direction at another length, the exact opposite, where the
    // cross product gives no axis, and two that are almost opposite, where it is very short.
    for (const Vector3 to :
         {Vector3{-3, 1, 0}, from * 4, -from, Vector3{-1, -2, -3.001f}, Vector3{-1, -2, -3.02f}})
        EXPECT_THAT(Quaternion::FromTo(from, to) * from.Normalized(), Near(to.Normalized(), 1e-4f));
    // Many half turns lead from ahead to behind; the one about the upright axis is wanted, so that
    // up stays up.
    EXPECT_THAT(Quaternion::FromTo(Vector3::Forward, -Vector3::Forward).Up(), Near(Vector3::Up));
    EXPECT_THAT(Quaternion::FromTo(Vector3::Up, -Vector3::Up).Up(), Near(-Vector3::Up));
}

TEST(Quaternion, TurnsTheShortWayAndNoFurtherThanAsked) {
    // From 350 to 30 the short way is 40 degrees, through 0. A quarter of it, or a turn of 10,
    // therefore arrives at the identity.
    const Quaternion from = Quaternion::Euler(0, 350, 0), to = Quaternion::Euler(0, 30, 0);
    EXPECT_NEAR(Angle(from, to), 40, 1e-3f);
    EXPECT_TRUE(IsNear(Slerp(from, to, 0.25f), Quaternion::Identity));
    // A share above 1 stops at the goal.
    EXPECT_TRUE(IsNear(Slerp(from, to, 7), to));
    EXPECT_TRUE(IsNear(TurnToward(from, to, 10), Quaternion::Identity));
    // With more allowed than the 40 degrees needed, the result is the goal itself, bit for bit.
    EXPECT_EQ(TurnToward(from, to, 41), to);
    EXPECT_TRUE(IsNear(Blend(from, to, 0.5f), Quaternion::Euler(0, 10, 0)));

    float degrees = 0;
    Vector3 axis;
    // The axis is given with a length of 3 and comes back with 1. The angle stays 270 and is not
    // turned into 90 about the opposite axis.
    Quaternion::AngleAxis(270, {0, 3, 0}).ToAngleAxis(degrees, axis);
    EXPECT_NEAR(degrees, 270, 1e-3f);
    EXPECT_THAT(axis, Near(Vector3::Up));
}

TEST(Vector, MeasuresAnglesAndNearness) {
    EXPECT_NEAR(Angle(Vector3::Forward, {5, 0, 0}), 90, 1e-4f);
    EXPECT_NEAR(Angle(Vector3{1, 2, 3}, Vector3{-1, -2, -3}), 180, 1e-4f);
    // The sign follows the left-handed turn about the axis, so swapping the two directions flips
    // it.
    EXPECT_NEAR(SignedAngle(Vector3::Forward, Vector3::Right, Vector3::Up), 90, 1e-4f);
    EXPECT_NEAR(SignedAngle(Vector3::Right, Vector3::Forward, Vector3::Up), -90, 1e-4f);

    // These pairs close in on the limits of nearness: a distance of about 1e-5 for points, and
    // somewhere between 0.1 and 0.4 degrees for rotations.
    EXPECT_TRUE(IsNear(Vector3{1, 0, 0}, Vector3{1, 0.9e-5f, 0}));
    EXPECT_FALSE(IsNear(Vector3{1, 0, 0}, Vector3{1, 1.1e-5f, 0}));
    EXPECT_TRUE(IsNear(Quaternion::Identity, Quaternion::Euler(0, 0.1f, 0)));
    EXPECT_FALSE(IsNear(Quaternion::Identity, Quaternion::Euler(0, 0.4f, 0)));

    EXPECT_THAT(MoveToward({0, 0, 0}, {0, 0, 10}, 3), Near({0, 0, 3}));
    EXPECT_EQ(MoveToward({0, 0, 0}, {0, 0, 10}, 11), (Vector3{0, 0, 10}));
    // Normalizing zero must not divide by its length, which would give values that are no numbers.
    EXPECT_EQ(Vector3::Zero.Normalized(), Vector3::Zero);
}

TEST(Matrix, LeadsIntoASpaceAndBack) {
    const Matrix outer = Matrix::Place({10, 0, 0}, Quaternion::Euler(0, 90, 0), {2, 3, 4});
    // Scale comes first, then the turn, then the move: {1, 1, 1} becomes {2, 3, 4}, the yaw of 90
    // makes it {4, 3, -2}, and the place adds 10 to x.
    EXPECT_THAT(outer.Point({1, 1, 1}), Near({14, 3, -2}));

    // An uneven scale outside a turned inner space skews it, so the inverse cannot be had by
    // undoing place, turn and scale one by one. The tiny negative scale mirrors and has a
    // determinant near zero, which must not be taken for flat.
    const Vector3 scales[] = {{1, 1, 1}, {2, 0.5f, 3}, {-0.00169f, -0.00169f, -0.00169f}, {1000, 1, 0.02f}};
    for (const Vector3 scale : scales) {
        const Matrix skewed = outer * Matrix::Place({1, 2, 3}, Quaternion::Euler(20, 30, 40), scale);
        const Vector3 point{0.5f, -2, 7};
        EXPECT_THAT(skewed.Inverse().Point(skewed.Point(point)), Near(point, 0.02f)) << scale.x;
    }

    // A space without depth has no true inverse. The two directions that remain must still come
    // back, and the lost one reads as 0.
    const Matrix flat = Matrix::Place({1, 2, 3}, Quaternion::Euler(20, 30, 40), {2, 4, 0});
    EXPECT_THAT(flat.Inverse().Point(flat.Point({5, 6, 7})), Near({5, 6, 0}));
}

TEST(Numbers, BecomeWholeInThreeWays) {
    // Halves tell the three ways apart: 2.5 goes to 2, 2 and 3. The value 2.4999999 would become
    // 2.5 if narrowed to float, and then round up to 3. Values too large for an int stop at its
    // limits, and one that is no number gives 0.
    const struct {
        double value;
        int truncated, toEven, toNearest;
    } cases[] = {
        {2.5, 2, 2, 3},
        {3.5, 3, 4, 4},
        {-2.5, -2, -2, -3},
        {-0.9, 0, -1, -1},
        {2.4999999, 2, 2, 2},
        {3e9, 2147483647, 2147483647, 2147483647},
        {-Infinity, -2147483647 - 1, -2147483647 - 1, -2147483647 - 1},
        {NotANumber, 0, 0, 0},
    };
    for (const auto& it : cases) {
        EXPECT_EQ(Truncate(it.value), it.truncated) << it.value;
        EXPECT_EQ(RoundToEven(it.value), it.toEven) << it.value;
        EXPECT_EQ(RoundToNearest(it.value), it.toNearest) << it.value;
    }
    // 3 is one and a half steps of 2 and goes up to two steps; 2.9 is 1.45 steps and goes down to
    // one. A step of 0 leaves the value as it is.
    EXPECT_EQ(Snap(3, 2), 4);
    EXPECT_EQ(Snap(2.9f, 2), 2);
    EXPECT_EQ(Snap(2.9f, 0), 2.9f);
}

TEST(Numbers, BlendAndRepeat) {
    // Exact equality is meant: adding the difference to the start can miss the end by a rounding
    // error.
    EXPECT_EQ(Blend(0.1f, 0.7f, 1), 0.7f);
    EXPECT_EQ(Blend(10, 20, -1), 10);
    EXPECT_FLOAT_EQ(InverseBlend(10, 20, 15), 0.5f);
    // Shares are kept within 0 and 1, also where the range runs downward: 5 lies one and a half
    // times the way from 20 to 10. A range without length gives 0 instead of dividing by zero.
    EXPECT_EQ(InverseBlend(20, 10, 5), 1);
    EXPECT_EQ(InverseBlend(3, 3, 9), 0);

    // With a length of 4, 5 repeats as 1 but returns as 3. For -1e-9 the sum with 4 rounds to 4
    // itself, which lies outside the range and must become 0.
    const struct {
        float value, repeated, returning;
    } cases[] = {{0, 0, 0}, {2, 2, 2}, {5, 1, 3}, {-1, 3, 1}, {8, 0, 0}, {-1e-9f, 0, 0}};
    for (const auto& it : cases) {
        EXPECT_NEAR(Repeat(it.value, 4), it.repeated, 1e-5f) << it.value;
        EXPECT_NEAR(PingPong(it.value, 4), it.returning, 1e-5f) << it.value;
    }
}

TEST(Ease, StartsAndEndsOnTimeWithItsOwnPace) {
    // Worked from the formulas: at a quarter InOut gives 4 / 64 = 0.0625, and Smooth gives 0.0625
    // * 2.5 = 0.15625.
    const struct {
        Ease ease;
        float quarter, half;
    } cases[] = {{Ease::In, 0.015625f, 0.125f},
                 {Ease::Out, 0.578125f, 0.875f},
                 {Ease::InOut, 0.0625f, 0.5f},
                 {Ease::Smooth, 0.15625f, 0.5f},
                 {Ease::Smoother, 0.103515625f, 0.5f}};
    for (const auto& it : cases) {
        EXPECT_EQ(Eased(it.ease, -1), 0);
        EXPECT_FLOAT_EQ(Eased(it.ease, 0.25f), it.quarter);
        EXPECT_FLOAT_EQ(Eased(it.ease, 0.5f), it.half);
        EXPECT_EQ(Eased(it.ease, 2), 1);
    }
}

TEST(Colour, ReadsTextsAndBlends) {
    EXPECT_EQ(Colour::Read("#FFB300"), (Colour{1, 179 / 255.0f, 0, 1}));
    EXPECT_EQ(Colour::Read("#0068a480"), (Colour{0, 104 / 255.0f, 164 / 255.0f, 128 / 255.0f}));
    EXPECT_EQ(Colour::Read("Green"), (Colour{0, 1, 0, 1}));
    // Covers a missing sign, wrong numbers of digits, a letter that is no digit, a minus and a
    // name with a letter too many.
    for (const char* text : {"", "#", "FFB300", "#FFB30", "#FFB3000", "#FFB30G", "#-FB300", "greens"})
        EXPECT_EQ(Colour::Read(text), std::nullopt) << text;

    EXPECT_EQ(Blend(Colour{0, 0, 0, 0}, Colour{1, 0.5f, 0, 1}, 0.5f), (Colour{0.5f, 0.25f, 0, 0.5f}));
    EXPECT_NEAR((Colour{0.5f, 0, 1, 0.5f}.ToGamma().r), 0.7354f, 1e-4f);
}

TEST(Geometry, FindsPointsOnLinesAndInPolygons) {
    const Vector3 start{0, 0, 0}, end{0, 0, 2};
    // The point lies beside the segment, then before its start, then past its end; the fourth case
    // has a segment without length.
    EXPECT_THAT(NearestOnSegment(start, end, {1, 1, 1.5f}), Near({0, 0, 1.5f}));
    EXPECT_THAT(NearestOnSegment(start, end, {1, 1, -1}), Near(start));
    EXPECT_THAT(NearestOnSegment(start, end, {1, 1, 9}), Near(end));
    EXPECT_THAT(NearestOnSegment(end, end, {1, 1, 9}), Near(end));

    // An L, whose inner corner is at (1, 1).
    const Vector3 corners[] = {{0, 5, 0}, {2, 0, 0}, {2, 0, 1}, {1, 0, 1}, {1, 0, 2}, {0, 0, 2}};
    // The heights of 99 here and 5 at the first corner must not matter.
    EXPECT_TRUE(IsInPolygon({0.5f, 99, 1.5f}, corners));
    EXPECT_TRUE(IsInPolygon({1.5f, 0, 0.5f}, corners));
    // This point lies in the notch of the L, inside its bounding box but outside the shape.
    EXPECT_FALSE(IsInPolygon({1.5f, 0, 1.5f}, corners));
    EXPECT_FALSE(IsInPolygon({-0.5f, 0, 0.5f}, corners));
    EXPECT_FALSE(IsInPolygon({0.5f, 0, 0.5f}, {}));
}

TEST(Geometry, SpacesPointsEvenlyAlongAParabola) {
    const Vector3 start{0, 1, 0}, middle{0, 3, 4}, end{0, 0, 10};
    const std::vector<Vector3> points = PointsOnParabola(start, middle, end, 50);
    ASSERT_EQ(points.size(), 50);
    EXPECT_THAT(points[0], Near(start));
    // The first step is the measure for the others. Distances are taken straight while the spacing
    // follows the curve, hence the two percent.
    const float step = Distance(points[0], points[1]);
    float nearest = Infinity;
    for (int i = 1; i < 50; ++i) {
        EXPECT_NEAR(Distance(points[i - 1], points[i]), step, step * 0.02f);
        // The middle need not be one of the points, so its distance to the pieces between them is
        // taken.
        nearest = std::min(nearest, Distance(NearestOnSegment(points[i - 1], points[i], middle), middle));
    }
    EXPECT_LT(nearest, 0.01f);
    // The step left open at the end is as long as the others, so a further curve could follow on
    // from there without a doubled point.
    EXPECT_NEAR(Distance(points[49], end), step, step * 0.02f);

    // Too few different points for a parabola.
    EXPECT_THAT(PointsOnParabola(start, start, end, 2)[1], Near((start + end) / 2, 0.1f));
    EXPECT_THAT(PointsOnParabola(end, end, end, 2)[1], Near(end));
}

TEST(Random, GivesTheSameNumbersEverywhere) {
    // Recorded once: worlds are built from these numbers, so they must never change.
    Random random(12345);
    // Braces evaluate their entries from left to right, so the three draws happen in the order
    // written. Adding or moving a draw shifts those that follow.
    EXPECT_THAT((std::array{random.Int(0, 1000), random.Int(0, 1000), random.Int(-5, 5)}),
                testing::ElementsAre(385, 339, -3));
    // Compared exactly, since a difference in the last bit already counts.
    EXPECT_EQ(random.Float(), 0.17501749f);
    EXPECT_EQ(random.Float(-10, 10), 3.3035529f);
    EXPECT_NE(Random(1).Int(0, 1000000), Random(2).Int(0, 1000000));
}

TEST(Random, StaysWithinItsBoundsAndReachesThem) {
    Random random(7);
    std::set<int> seen;
    for (int i = 0; i < 200; ++i)
        seen.insert(random.Int(-2, 3));
    // The upper bound is left out: from -2 to 3 the highest is 2.
    EXPECT_THAT(seen, testing::ElementsAre(-2, -1, 0, 1, 2));
    // Where the range is empty or runs backward, the first bound is returned.
    EXPECT_EQ(random.Int(4, 4), 4);
    EXPECT_EQ(random.Int(4, 1), 4);
    for (int i = 0; i < 100; ++i)
        EXPECT_LT(random.Int(-2147483647 - 1, 2147483647), 2147483647);

    float lowest = 1, highest = 0, sum = 0;
    for (int i = 0; i < 100000; ++i) {
        const float number = random.Float();
        lowest = std::min(lowest, number);
        highest = std::max(highest, number);
        sum += number;
    }
    EXPECT_GE(lowest, 0);
    EXPECT_LT(lowest, 0.001f);
    EXPECT_LE(highest, 1);
    EXPECT_GT(highest, 0.999f);
    // The mean of even numbers from 0 to 1 is a half; a lopsided spread with the right ends would
    // fail here.
    EXPECT_NEAR(sum / 100000, 0.5f, 0.01f);
}

TEST(Random, SpreadsPointsEvenly) {
    Random random(7);
    Vector3 inSphere, onSphere, turned;
    Vector2 inCircle, onCircle;
    int inner = 0;
    constexpr int Count = 20000;
    for (int i = 0; i < Count; ++i) {
        const Vector3 point = random.InSphere();
        ASSERT_LE(point.Length(), 1.00001f);
        // A ball of half the radius holds an eighth of the volume, so about 2500 of the 20000
        // points belong there. Drawing the radius evenly would put half of them inside.
        inner += point.Length() < 0.5f;
        inSphere += point;
        const Vector3 direction = random.OnSphere();
        ASSERT_NEAR(direction.Length(), 1, 1e-5f);
        onSphere += direction;
        ASSERT_LE(random.InCircle().Length(), 1.00001f);
        inCircle += random.InCircle();
        onCircle += random.OnCircle();
        turned += random.Rotation().Forward();
    }
    EXPECT_NEAR(inner, Count / 8, Count / 100);
    // Without a favoured direction the points cancel out, so their mean must lie close to the
    // centre.
    EXPECT_LT((inSphere / Count).Length(), 0.03f);
    EXPECT_LT((onSphere / Count).Length(), 0.03f);
    EXPECT_LT((turned / Count).Length(), 0.03f);
    EXPECT_LT((inCircle / Count).Length(), 0.03f);
    EXPECT_LT((onCircle / Count).Length(), 0.03f);
}

TEST(Random, PicksAndShufflesLists) {
    Random random(3);
    std::vector<int> list{1, 2, 3, 4};
    std::set<int> picked, first;
    for (int i = 0; i < 100; ++i) {
        picked.insert(random.Pick(list));
        random.Shuffle(list);
        first.insert(list[0]);
        // Shuffling may only reorder: nothing is lost or doubled, however often it is repeated on
        // the same list.
        ASSERT_THAT(list, testing::UnorderedElementsAre(1, 2, 3, 4));
    }
    EXPECT_EQ(picked.size(), 4);
    // Four different numbers have stood first, so no entry is stuck in its place.
    EXPECT_EQ(first.size(), 4);
    const std::vector<int> empty;
    // An empty list has nothing to give, and the caller learns it by an exception.
    EXPECT_THROW(random.Pick(empty), std::out_of_range);
}

TEST(Noise, IsSmoothAndFillsItsRange) {
    // Walks a long slanted line in small steps, so that both coordinates change and a jump between
    // neighbours would show as steepness. It starts at a negative x to cross zero on the way.
    float lowest = 1, highest = 0, steepest = 0, before = Noise(-50, 0.3f);
    for (int i = 1; i < 100000; ++i) {
        const float height =
            Noise(-50 + static_cast<float>(i) * 0.01f, 0.3f + static_cast<float>(i) * 0.003f);
        steepest = std::max(steepest, std::abs(height - before));
        lowest = std::min(lowest, height);
        highest = std::max(highest, height);
        before = height;
    }
    EXPECT_GE(lowest, 0);
    // The limits on both sides matter: the noise must stay within 0 and 1, and also come near both
    // ends.
    EXPECT_LT(lowest, 0.15f);
    EXPECT_LE(highest, 1);
    EXPECT_GT(highest, 0.85f);
    EXPECT_LT(steepest, 0.03f);

    // Recorded once: peers build the same ground from these.
    EXPECT_EQ(Noise(0.5f, 0.25f), 0.54754984f);
    EXPECT_EQ(Noise(7123.25f, -42.75f), 0.56965792f);
    // Even an enormous and an infinite coordinate must give an ordinary height.
    EXPECT_EQ(Noise(1e20f, Infinity), 0.5f);
}

}  // namespace

/*
 * Reads curves and gradients from JSON as content would give them, and compares their values at,
 * between and outside the keys.
 */
#include <gtest/gtest.h>

#include <limits>
#include <nlohmann/json.hpp>

#include "engine/classes/ClassOf.h"
#include "engine/curves/Curve.h"
#include "engine/curves/Gradient.h"

namespace {

// Unknown keys count as problems, so a misspelt key in a test's text fails that test.
template <class T>
T FromContent(const char* text) {
    T value;
    Reader reader(Reader::Unknown::Report);
    TypeOf<T>().Read(&value, Json::parse(text), reader);
    EXPECT_TRUE(reader.Problems().empty());
    return value;
}

TEST(Curve, PassesItsKeysWithTheirSlopes) {
    const Curve curve = FromContent<Curve>(R"({"keys": [
        {"time": 1, "value": 2, "slopeOut": 1}, {"time": 3, "value": 4, "slopeIn": 1},
        {"time": 4, "value": 8, "slopeIn": "Infinity"}, {"time": 5, "value": 0, "slopeIn": -16}]})");
    // At 3.99 the value still waits at 4, because the key at 4 arrives with an infinite slope. At
    // 4.5 it is 8 * 0.5 + 0 * 0.5 + 0.25 * (0 + 16 * 0.5) = 6.
    const struct {
        float time, value;
    } cases[] = {{-9, 2},    {1, 2}, {1.5f, 2.5f}, {2, 3}, {3, 4},
                 {3.99f, 4}, {4, 8}, {4.5f, 6},    {5, 0}, {99, 0}};
    for (const auto& it : cases)
        EXPECT_FLOAT_EQ(curve.At(it.time), it.value) << it.time;

    const Curve eased = Curve::EaseInOut(0, 1, 2, 0);
    // A quarter of the way: 0.75 * 0.75 * 1.5 = 0.84375 of the first value, which is 1.
    EXPECT_FLOAT_EQ(eased.At(0.5f), 0.84375f);
    EXPECT_FLOAT_EQ(eased.At(1), 0.5f);
    EXPECT_EQ(Curve().At(1), 0);
}

TEST(Gradient, BlendsColourAndCoverApart) {
    const Gradient gradient = FromContent<Gradient>(R"({
        "colours": [{"time": 0.25, "colour": [1, 0, 0]}, {"time": 0.75, "colour": [0, 0, 1]}],
        "covers": [{"time": 0, "cover": 1}, {"time": 1, "cover": 0}]})");
    EXPECT_EQ(gradient.At(-1), (Colour{1, 0, 0, 1}));
    // Halfway between the colour keys and also between the covers, though their times differ.
    EXPECT_EQ(gradient.At(0.5f), (Colour{0.5f, 0, 0.5f, 0.5f}));
    EXPECT_EQ(gradient.At(2), (Colour{0, 0, 1, 0}));
    EXPECT_EQ(Gradient().At(0.5f), Colour());
}

}  // namespace

/*
 * Sends values through `PackValues` and back and holds what arrives against what went in, then
 * checks the exactness of rotations and the limit of nesting. The last test damages sound messages
 * at random and hands each to several readers: whatever the bytes, they may only succeed or throw
 * `BadMessage`. Its samples reuse the list of values from the first test, so a kind added there is
 * covered by both.
 */
#include <gmock/gmock.h>

#include <limits>

#include "engine/maths/Random.h"
#include "engine/rooms/Messages.h"
#include "engine/rooms/Views.h"

using testing::ElementsAre;

namespace {

/// Numbers things by their place in a list, so that tests see where references go.
class Thing : public Referable {
public:
    const ClassTable& Class() const override { throw std::logic_error("not needed here"); }
    std::string Path() const override { return ""; }
};

// Knows one thing: `tank` is 7, everything else is 0, and only 7 leads back to it. A reference to
// it travels as the bytes 10 and 14, the kind and the coded number.
class ThingNumbers : public References {
public:
    int NumberOf(const Ref<Referable>& thing) const override { return thing.Get() == &tank ? 7 : 0; }
    Ref<Referable> Find(int number) const override {
        return number == 7 ? Ref<Referable>(const_cast<Thing&>(tank)) : Ref<Referable>();
    }
    Thing tank;
};

// The smallest and largest int need all five bytes; the smallest is coded as 4294967295, the most
// that the reader accepts. References are left out, as packing them takes a `References`.
ValueList EveryKind() {
    return {Value(),
            true,
            false,
            0,
            -1,
            std::numeric_limits<int>::max(),
            std::numeric_limits<int>::min(),
            0.1f,
            std::numeric_limits<float>::infinity(),
            "",
            "Zelvór\n",
            Vector2{1, 2},
            Vector3{-1e4f, 0, 0.001f},
            Colour{1, 0.5f, 0, 1.1f},
            Quaternion::Identity,
            ValueList{1, "two", ValueList{3.0f}},
            ValueTable{{"a", 1}, {"b", ValueTable{{"c", ValueList{}}}}}};
}

TEST(WireTest, BringsEveryValueAcrossWithItsType) {
    const ValueList values = EveryKind();
    const ValueList read = UnpackValues(PackValues(values));
    ASSERT_EQ(read.size(), values.size());
    for (std::size_t i = 0; i < values.size(); ++i)
        EXPECT_EQ(read[i], values[i]) << "value " << i << ", " << values[i].KindName();

    const ThingNumbers things;
    const std::string packed = PackValues({Ref<Referable>(const_cast<Thing&>(things.tank))}, &things);
    EXPECT_EQ(std::get<Ref<Referable>>(UnpackValues(packed, &things)[0]).Get(), &things.tank);
    // A property has nobody who knows the thing.
    EXPECT_THROW(PackValues({Ref<Referable>()}), std::invalid_argument);
}

TEST(WireTest, KeepsRotationsWithinAThousandthOfADegree) {
    Random random(3);
    float worst = 0;
    for (int i = 0; i < 10'000; ++i) {
        const Quaternion rotation = random.Rotation();
        // The writer makes the largest part positive, so `read` can be the negative of `rotation`:
        // the same turn with other signs. They are brought in line before parts are compared.
        const Quaternion read = std::get<Quaternion>(UnpackValues(PackValues({rotation}))[0]);
        // The dot is too coarse for so small an angle.
        const Quaternion same =
            Dot(rotation, read) < 0 ? Quaternion{-read.x, -read.y, -read.z, -read.w} : read;
        worst = std::max({worst, std::abs(same.x - rotation.x), std::abs(same.y - rotation.y),
                          std::abs(same.z - rotation.z), std::abs(same.w - rotation.w)});
    }
    // Rounding moves a sent part by up to half a step, 0.5 / 185362 or about 2.7e-6. The largest
    // part follows from the other three and gathers their errors, so the bound is wider.
    EXPECT_LT(worst, 8e-6f);
    const float nan = std::numeric_limits<float>::quiet_NaN();
    for (const Quaternion& broken : {Quaternion{0, 0, 0, 0}, Quaternion{nan, 0, 0, 1}})
        EXPECT_EQ(std::get<Quaternion>(UnpackValues(PackValues({broken}))[0]), Quaternion::Identity);
}

TEST(WireTest, RefusesWhatIsTooDeepOnBothSides) {
    Value nested = 1;
    // Eight lists around a 1, which is no level itself: the most that passes. The one added below
    // is the ninth.
    for (int i = 0; i < 8; ++i)
        nested = ValueList{nested};
    EXPECT_EQ(UnpackValues(PackValues({nested}))[0], nested);
    EXPECT_THROW(PackValues({Value(ValueList{nested})}), std::invalid_argument);
    // A list of one list of one list ...
    const std::string list = PackValues({Value(ValueList{Value()})}).substr(0, 2);
    // `list` holds a kind and a count of one, the bytes 11 and 2. Repeated, each pair opens a list
    // within the one before; the ninth must throw before the calls use up the stack.
    std::string deep;
    for (int i = 0; i < 100'000; ++i)
        deep += list;
    EXPECT_THROW(UnpackValues(deep), BadMessage);
    EXPECT_THROW(CheckValues(deep), BadMessage);
}

/// Whole messages, for the test below to damage.
std::vector<std::string> SampleMessages() {
    const std::string values = PackValues(EveryKind());
    const RoomObject object{.view = FirstViewOf(1), .views = 2, .templateName = "Tank", .owner = 1};
    std::string states;
    AddState(states, {5, values});
    AddState(states, {FirstViewOf(3), ""});
    const ValueTable table{{"a", 1}, {"b", ValueList{"c"}}};
    return {Pack(Hello{.game = "test"}),
            Pack(CreateRoom{{"nick", table}, "room", {.properties = table, .listed = {"a"}}}),
            Pack(SetProperties{0, table}),
            Pack(CreateObject{object, values}),
            Pack(SendCall{0, 5, "Fire", {values}}),
            Pack(SendStates{1000, {states}}),
            Pack(RoomsListed{true, {{"room", 1, 2, true, table}}, {"old"}}),
            Pack(RoomEntered{"room", {}, 1, "key", "Desert"}),
            Pack(ObjectCreated{object, {}}),
            Pack(OwnerChanged{1, {5, 6}, 2}),
            Pack(StatesSent{1, 1000, {states}})};
}

TEST(WireTest, SurvivesDamagedMessages) {
    const std::vector<std::string> samples = SampleMessages();
    Random random(1);
    int good = 0, bad = 0;
    // Catches nothing but `BadMessage`: any other exception fails the test. Returns whether the
    // work got through.
    const auto attempt = [&](const auto& work) {
        try {
            work();
            ++good;
            return true;
        } catch (const BadMessage&) {
            ++bad;
            return false;
        }
    };
    for (int i = 0; i < 15'000; ++i) {
        std::string message = random.Pick(samples);
        for (int changes = random.Int(0, 4); changes > 0; --changes) {
            const auto place = static_cast<std::size_t>(random.Int(0, static_cast<int>(message.size())));
            switch (random.Int(0, 4)) {
                case 0:
                    message[place] = static_cast<char>(random.Int(0, 256));
                    break;
                case 1:
                    message.insert(place, 1, static_cast<char>(random.Int(0, 256)));
                    break;
                case 2:
                    message.erase(place, 1);
                    break;
                case 3:
                    message.resize(place + 1);
                    break;
            }
            // Without a byte left there is no place to choose for the next change.
            if (message.empty())
                break;
        }
        // Each message goes to all the readers, whichever it was packed for, so they also meet
        // bytes of a wholly different layout.
        attempt([&] { UnpackRequest(message); });
        attempt([&] { UnpackNotice(message); });
        attempt([&] {
            for (std::string_view states = message; !states.empty();)
                NextState(states);
        });
        // The service only checks what clients will read, so both must agree.
        const bool isSound = attempt([&] { CheckValues(message); });
        EXPECT_EQ(attempt([&] { UnpackValues(message); }), isSound) << testing::PrintToString(message);
    }
    // Of 75,000 attempts; without these bounds the test could pass although nearly everything
    // ended the same way.
    EXPECT_GT(good, 1'000);
    EXPECT_GT(bad, 1'000);
}

}  // namespace

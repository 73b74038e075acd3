/*
 * Checks the interpolation at two levels. The Interpolation tests feed one object states with
 * chosen times and ask for single moments, without a network or frames. The NetworkObjects tests
 * run two peers and watch what the second sees of an object that the first moves, on lines with
 * different delays and across a change of owner.
 */
#include "game/spares/things/NetworkObject.h"

#include <gtest/gtest.h>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/RigidBody.h"
#include "game/Classes.h"

namespace {

using Mode = NetworkObject::UpdateMode;

/// One object that is fed states by hand.
class Interpolation : public testing::Test {
protected:
    // Each test works inside the game, on a new object at the origin whose modes it can still
    // change before the first state is read.
    void With(const std::function<void()>& work) {
        game.Do([&] {
            thing = CreateEmpty("Thing")->Add<NetworkObject>();
            work();
        });
    }
    void Receive(double time, const ValueList& values) const {
        StateReader reader(values, time);
        thing->ReadState(reader);
    }
    // Fits the default modes, with position and rotation on and parent and scale off. Other modes
    // need a list of their own.
    void ReceiveAt(double time, float x) const { Receive(time, {Vector3{x, 0, 0}, Quaternion()}); }
    // Asks the transform's interpolator directly, so neither the back time nor the multiplier of
    // OnFrame plays a part.
    float XAt(double time) const {
        thing->cipols[0].Update(time);
        return thing->transform.Position().x;
    }

    TestGame game{AllClasses()};
    Ref<NetworkObject> thing;
};

TEST(BackTime, GrowsWithTheRoundTrip) {
    // Takes round trips on both sides of a limit, such as 49 and 50, since a limit belongs to the
    // step above it.
    const std::pair<int, double> cases[] = {{49, 0.05}, {50, 0.1},  {199, 0.2}, {399, 0.4},
                                            {400, 0.6}, {599, 0.6}, {600, 1}};
    for (const auto& [roundTrip, seconds] : cases)
        EXPECT_DOUBLE_EQ(NetworkObject::GetInterpolationBackTime(roundTrip), seconds) << roundTrip;
}

TEST_F(Interpolation, BlendsOrStepsBetweenTwoStatesAndGuessesNothing) {
    With([&] {
        thing->rotation = Mode::Set;
        Receive(10, {Vector3{4, 0, 0}, Quaternion::Euler(0, 10, 0)});
        Receive(10.1, {Vector3{8, 0, 0}, Quaternion::Euler(0, 90, 0)});
        // Is older than the state at 10.1 and has to be dropped; its 100 would spoil the values
        // below.
        ReceiveAt(10.05, 100);

        // Before the first of two states nothing is applied, and the object is still at its
        // starting place.
        EXPECT_EQ(XAt(9), 0);
        // A quarter of the way from 4 to 8 is 5, while the rotation is in Set mode and stays at 10
        // degrees.
        EXPECT_NEAR(XAt(10.025), 5, 1e-4);
        EXPECT_NEAR(thing->transform.Rotation().ToEuler().y, 10, 0.01);
        EXPECT_EQ(XAt(20), 8);
        EXPECT_NEAR(thing->transform.Rotation().ToEuler().y, 90, 0.01);

        // Only 0.00005 seconds after the state before, too close to blend, so the older 8 is shown
        // between them.
        ReceiveAt(10.10005, 9);
        EXPECT_EQ(XAt(10.10004), 8);
        *NetworkObject::interpolationEnabled = false;
        // With interpolation off, the newest state is shown even for a moment that lies before it.
        EXPECT_EQ(XAt(10.025), 9);
    });
}

TEST_F(Interpolation, AFullRingShowsItsOldestStateForAllEarlierTimes) {
    With([&] {
        // One state more than the ring has slots: the state of time 1 is overwritten, and 2 is the
        // oldest left.
        for (int i = 1; i <= 21; ++i)
            ReceiveAt(i, static_cast<float>(i));
        EXPECT_EQ(XAt(0), 2);
        EXPECT_EQ(XAt(20.5), 20.5f);
    });
}

TEST_F(Interpolation, StatesThatNothingCanBeInAreLeftOut) {
    With([&] {
        ReceiveAt(1, 3);
        // The last number is finite, but too large for a place and has to be refused as well.
        for (const float x : {NAN, INFINITY, 3e38f})
            EXPECT_THROW(ReceiveAt(2, x), std::exception);
        EXPECT_THROW(Receive(2, {"here"}), std::exception);
        // The refused states came later than this one, yet none of them may have entered the ring.
        EXPECT_EQ(XAt(5), 3);
    });
}

TEST_F(Interpolation, FollowsFromParentToParent) {
    With([&] {
        const Ref<SceneObject> shelf = CreateEmpty("Shelf", {.position = Vector3{50, 0, 0}});
        // Lies below the moving object, so that the state at time 3 asks for a circle.
        CreateEmpty("Lid", {.parent = thing->object});
        thing->parent = true;
        thing->rotation = Mode::None;
        Receive(1, {0, Value(), Vector3{50, 0, 0}});
        Receive(2, {0, "/Shelf", Vector3{1, 0, 0}});
        Receive(3, {0, "/Shelf/Thing/Lid", Vector3{1, 0, 0}});
        // No object has this handle, so the object is expected to end up without a parent.
        Receive(4, {77, Value(), Vector3{2, 0, 0}});

        // The states at 1 and 2 have different parents, so nothing is blended and the older place
        // holds.
        EXPECT_EQ(XAt(1.5), 50);
        // The shelf stands at 50 and the local place is 1.
        EXPECT_EQ(XAt(2), 51);
        // The circle is refused: the object stays on the shelf, and its local 1 still means 51.
        EXPECT_EQ(XAt(3), 51);
        EXPECT_EQ(thing->object.Parent(), shelf);
        EXPECT_EQ(XAt(4), 2);
        EXPECT_FALSE(thing->object.Parent());
    });
}

TEST_F(Interpolation, SendsTheChannelsThatAreOnInTheirOrder) {
    game.Do([] {
        const Ref<SceneObject> ball = CreateEmpty("Ball", {.parent = CreateEmpty("Box")});
        ball->transform.SetLocalPlace({1, 2, 3}, {}, {2, 2, 2});
        // Has to be there before the NetworkObject, which looks for a body once, when it is
        // created.
        ball->Add<RigidBody>()->SetVelocity({0, 0, 5});
        const Ref<NetworkObject> sender = ball->Add<NetworkObject>();
        sender->parent = true;
        sender->rotation = sender->angularVelocity = Mode::None;
        sender->scale = Mode::Set;
        ValueList state;
        sender->WriteState(state);
        // First the two values for the parent, then position and scale from the transform, then
        // the velocity from the body. Channels that are off leave no gap.
        EXPECT_TRUE(state == ValueList({0, "/Box", Vector3{1, 2, 3}, Vector3{2, 2, 2}, Vector3{0, 0, 5}}));
    });
}

// Ann moves the kite by the same stride in each frame, and Bob has to see the same stride,
// whatever the delay.
TEST(NetworkObjects, MoveEvenlyOnFastLines) {
    constexpr float Stride = 0.03f;
    for (const float delay : {0.0f, 0.01f, 0.02f, 0.04f}) {
        TestPeers peers(AllClasses());
        peers.Write("templates/Kite.json",
                    R"({"components": {"NetworkView": {"observed": ["."]}, "NetworkObject": {}}})");
        peers.Weather() = {.delay = delay};
        TestGame& ann = peers.AddInRoom("Ann");
        TestGame& bob = peers.AddInRoom("Bob");
        ann.Do([] { network->Create("Kite", {}, {}); });
        peers.Run(3);

        const auto kite = []() -> Transform& { return FindFirst<NetworkObject>()->transform; };
        int uneven = 0;
        float seen = 0;
        for (int frame = 0; frame < 240; ++frame) {
            ann.Do([&] { kite().SetPosition(kite().Position() + Vector3::Right * Stride); });
            peers.Run(1 / 90.0f);
            bob.Do([&] {
                const float before = std::exchange(seen, kite().Position().x);
                // The first 40 frames are left out, as the movement must first reach Bob. After
                // that a step may differ from 0.03 by 0.006.
                uneven += frame >= 40 && std::abs(seen - before - Stride) > Stride / 5;
            });
        }
        EXPECT_EQ(uneven, 0) << "of 200 frames, with a delay of " << delay;
    }
}

// Ann's moving ball is taken over by Bob, who puts it elsewhere and then gives it back. It must
// not return to places from Ann's earlier states.
TEST(NetworkObjects, FollowTheirOwnerAndDoNotJumpBackWhenItChanges) {
    TestPeers peers(AllClasses());
    peers.Write("scenes/Yard.json", R"({"objects": [{"name": "Ball", "components": {
        "NetworkView": {"id": 40000, "observed": ["."]}, "NetworkObject": {},
        "RigidBody": {"useGravity": false}}}]})");
    peers.Weather() = {.delay = 0.06f};
    TestGame& ann = peers.AddInRoom("Ann");
    ann.Do([] { network->LoadScene("Yard"); });
    TestGame& bob = peers.AddInRoom("Bob");
    const auto ball = [] { return FindByName("Ball"); };
    const auto x = [&] { return ball()->transform.Position().x; };

    ann.Do([&] { ball()->Get<RigidBody>()->SetVelocity({2, 0, 0}); });
    ASSERT_TRUE(peers.RunUntil(bob, [&] { return x() > 2; }));
    bob.Do([&] {
        EXPECT_NEAR(ball()->Get<RigidBody>()->Velocity().x, 2, 0.01);
        // Bob came second and has the number 2. As the owner he can now stop the ball and move it,
        // and Ann has to follow.
        ASSERT_TRUE(ball()->Get<NetworkView>()->SetOwner(2));
        ball()->Get<RigidBody>()->SetVelocity({});
        ball()->transform.SetPosition({30, 0, 0});
    });
    ASSERT_TRUE(peers.RunUntil(ann, [&] { return x() == 30; }));

    bob.Do([&] { ball()->Get<NetworkView>()->SetOwner(1); });
    // Bob still received states near 2 before he took over. If they had outlived the changes of
    // owner, the ball would leave 30 here.
    EXPECT_FALSE(peers.RunUntil(
        bob, [&] { return std::abs(x() - 30) > 0.01f; }, 1));
}

}  // namespace

// A ball at constant speed must have a new place at each check; standing still even once means
// that the states ran out.
TEST(NetworkObjects, MoveInEveryFrameOnAGoodLine) {
    TestPeers peers(AllClasses());
    peers.Write("scenes/Yard.json", R"({"objects": [{"name": "Ball", "components": {
        "NetworkView": {"id": 40000, "observed": ["."]}, "NetworkObject": {},
        "RigidBody": {"useGravity": false}}}]})");
    TestGame& ann = peers.AddInRoom("Ann");
    ann.Do([] { network->LoadScene("Yard"); });
    TestGame& bob = peers.AddInRoom("Bob");
    ann.Do([] {
        Game::Current()->clock.physicsStep = 0.006f;
        FindByName("Ball")->Get<RigidBody>()->SetVelocity({2, 0, 0});
    });
    peers.Run(2);
    // The ball moves towards positive x from the origin, so the first comparison can't match.
    float before = -1;
    const auto standsStill = [&] {
        const float x = FindByName("Ball")->transform.Position().x;
        return std::exchange(before, x) == x;
    };
    EXPECT_FALSE(peers.RunUntil(bob, standsStill, 1));
}

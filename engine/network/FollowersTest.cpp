/*
 * Plays a room of simulated games over a slow, lossy line and checks what one player sees of an
 * object that another moves, throws or animates. The fixture writes its templates before the first
 * game is added; Ann then creates an object, and Bob's copy is found by the same view id. `Do`
 * chooses whose game a lookup concerns, and `Run` lets time pass for both. The tests cover
 * smoothness, delay, jumps, late joiners, switching off and changes of owner.
 */
#include "engine/animation/Animator.h"
#include "engine/models/TestModel.h"
#include "engine/network/NetworkTransform.h"
#include "engine/network/testing/Probe.h"
#include "engine/physics/RigidBody.h"

namespace {

// In seconds; steps of this length let speeds be read as metres a frame times 90.
constexpr float Frame = 1 / 90.0f;

/// Two players on a bad line.
class Followers : public testing::Test {
protected:
    // Runs inside the initializer of `ann`, so the files exist before any game starts. `peers` has
    // to stay declared before `ann` and `bob`, as members are initialized in the order of their
    // declaration.
    static ProbedPeers& Prepared(ProbedPeers& peers) {
        peers.Weather() = {.delay = 0.1f, .jitter = 0.03f, .loss = 0.05f};
        // Free, so that Bob can make himself the owner, and outliving its owner, so that the puck
        // stays when Bob leaves.
        const std::string view =
            R"("NetworkView": {"observed": ["."], "isFree": true, "outlivesOwner": true})";
        peers.Write("templates/Kite.json",
                    R"({"components": {"NetworkTransform": {"withScale": true}, )" + view + "}}");
        peers.Write("templates/Puck.json", R"({"components": {"RigidBody": {"useGravity": false},
            "SphereCollider": {}, "NetworkBody": {}, )" +
                                               view + "}}");
        peers.Write("templates/Dancer.json", R"({"components": {"Skeleton": {"model": "dancer"},
            "Animator": {"moves": "dancer"}, "NetworkAnimator": {}, )" +
                                                 view + "}}");
        TestModel model;
        model.Move("sway", model.Bone("body", -1, {0, 0, 0}), "translation", {0, 1}, {0, 0, 0, 0, 1, 0});
        peers.Write("models/dancer.glb", model.Bytes());
        // `Turn` leads from either state to the other. One trigger flips the state once, so a lost
        // or doubled one leaves the wrong state behind.
        peers.Write("models/dancer.moves.json", R"({
            "parameters": [{"name": "Speed"}, {"name": "Mood", "kind": "Int"}, {"name": "Sits", "kind": "Bool"},
                           {"name": "Turn", "kind": "Trigger"}],
            "layers": [{"states": [{"name": "Left", "clip": "sway"}, {"name": "Right", "clip": "sway"}],
                        "transitions": [{"from": "Left", "to": "Right", "when": ["Turn"]},
                                        {"from": "Right", "to": "Left", "when": ["Turn"]}]}]})");
        return peers;
    }

    // Two seconds are enough for the object to reach Bob on the bad line and come to rest there
    // before a test begins.
    void Share(const std::string& name) {
        id = CreateIn(ann, name);
        peers.Run(2);
    }
    SceneObject& Thing() const { return NetworkView::Find(id)->object; }
    // Has to look the object up inside `Do`, since both games hold a copy under the same id.
    Vector3 PlaceFor(TestGame& game) const {
        Vector3 place;
        game.Do([&] { place = Thing().transform.Position(); });
        return place;
    }

    ProbedPeers peers;
    TestGame& ann = Prepared(peers).AddInRoom("Ann");
    TestGame& bob = peers.AddInRoom("Bob");
    int id = 0;
};

TEST_F(Followers, WhatStartsFromRestAndMovesEvenlyIsSeenToMoveEvenly) {
    Share("Kite");
    // Four metres a second: 4/90 m, about 0.044 m, in each frame.
    constexpr float Step = 4 * Frame;
    int uneven = 0;
    float longest = 0;
    for (int frame = 0; frame < 900; ++frame) {
        const float before = PlaceFor(bob).x;
        ann.Do([&] { Thing().transform.SetPosition(Thing().transform.Position() + Vector3{Step, 0, 0}); });
        peers.Run(Frame);
        const float moved = PlaceFor(bob).x - before;
        ASSERT_GE(moved, 0);
        longest = std::max(longest, moved);
        // The first 61 frames don't count, since Bob's copy has yet to get going. Of the 839 after
        // them, fewer than 25 may differ from a step by more than 15 percent.
        uneven += frame > 60 && std::abs(moved - Step) > 0.15f * Step;
    }
    EXPECT_LT(uneven, 25);
    EXPECT_LT(longest, 8 * Step);
    // At 4 m/s a gap of 1.6 m means 0.4 s, which has to cover the delay of the line, its jitter
    // and the wait between states.
    EXPECT_NEAR((PlaceFor(ann).x - PlaceFor(bob).x) / 4, 0.4f, 0.08f) << "seconds behind";
}

TEST_F(Followers, OneLongFrameLeavesNoLastingDelay) {
    peers.Weather() = {};
    Share("Kite");
    // Switching it off makes the follower forget what has come so far, so the late state below is
    // the first one it knows.
    bob.Do([&] { Thing().Get<NetworkTransform>()->SetEnabled(false); });
    peers.Run(2);
    // The first state is late, as after a first picture that took a second to draw.
    bob.Do([&] {
        Thing().Get<NetworkTransform>()->SetEnabled(true);
        const ValueList place{Thing().transform.Position(), Quaternion(), Vector3::One};
        // Stamped a second in the past and handed over directly, not through the line.
        StateReader late(place, network->Client().Time() - 1);
        Thing().Get<NetworkTransform>()->ReadState(late);
    });
    for (int frame = 0; frame < 180; ++frame) {
        ann.Do([&] { Thing().transform.SetPosition(Thing().transform.Position() + Vector3{Frame, 0, 0}); });
        peers.Run(Frame);
    }
    // The kite moves at 1 m/s, so metres are seconds here. A follower that took its delay from the
    // first state would stay a second behind.
    EXPECT_LT(PlaceFor(ann).x - PlaceFor(bob).x, 0.3f) << "seconds behind";
}

TEST_F(Followers, ALongWayIsJumpedAndAJoinerFindsWhatRestsAtOnce) {
    Share("Kite");
    ann.Do([&] { Thing().transform.SetLocalPlace({100, 2, 3}, Quaternion::Euler(0, 90, 0), {2, 2, 2}); });
    for (int frame = 0; frame < 180; ++frame) {
        peers.Run(Frame);
        // The kite starts at x = 1 and is put at x = 100. Any value between would mean that Bob's
        // copy glides there.
        ASSERT_THAT(PlaceFor(bob).x, testing::AnyOf(1, 100));
    }
    peers.Weather() = {};
    TestGame& cat = peers.AddInRoom("Cat");
    // A thing at rest is sent about once a second, yet Cat has only 0.1 s. It is enough because
    // her coming changes `Audience()`, which sets `repeats` back to 0.
    peers.Run(0.1f);
    for (TestGame* game : {&bob, &cat})
        game->Do([&] {
            EXPECT_EQ(Thing().transform.Position(), Vector3(100, 2, 3));
            EXPECT_TRUE(IsNear(Thing().transform.Rotation(), Quaternion::Euler(0, 90, 0)));
            EXPECT_EQ(Thing().transform.LocalScale(), Vector3(2, 2, 2));
        });
}

TEST_F(Followers, SwitchedOffItLeavesItsObjectAlone) {
    Share("Kite");
    bob.Do([&] { Thing().Get<NetworkTransform>()->SetEnabled(false); });
    ann.Do([&] { Thing().transform.SetPosition({2, 2, 3}); });
    peers.Run(1);
    EXPECT_EQ(PlaceFor(bob).x, 1);
    bob.Do([&] { Thing().Get<NetworkTransform>()->SetEnabled(true); });
    // Ann's kite rests by now and goes out about once a second, so three seconds leave room for a
    // lost state.
    EXPECT_TRUE(peers.RunUntil(
        bob, [&] { return Thing().transform.Position().x == 2; }, 3));
}

TEST_F(Followers, ABodyFliesOnForWhoeverGetsItNext) {
    Share("Puck");
    ann.Do([&] { Thing().Get<RigidBody>()->SetVelocity({3, 0, 0}); });
    peers.Run(1);
    bob.Do([&] {
        const Ref<RigidBody> body = Thing().Get<RigidBody>();
        EXPECT_TRUE(body->IsKinematic());
        NetworkView::Find(id)->SetOwner(2);
        // Asked right after `SetOwner`, with no frame between: the follower has to let go at once
        // and hand the body its last speed, or a throw would begin from rest.
        EXPECT_NEAR(body->Velocity().x, 3, 0.01f);
        body->SetVelocity({0, 0, 2});
    });
    peers.Run(1);
    ann.Do([&] { EXPECT_TRUE(Thing().Get<RigidBody>()->IsKinematic()); });

    peers.Remove(bob);
    ASSERT_TRUE(peers.RunUntil(ann, [] { return network->Room().Players().size() == 1; }));
    const Vector3 before = PlaceFor(ann);
    peers.Run(1);
    // Bob threw it at 2 m/s along z without gravity, so one second in Ann's hands has to carry it
    // 2 m further.
    EXPECT_NEAR(Distance(PlaceFor(ann), before + Vector3{0, 0, 2}), 0, 0.1f);
}

TEST_F(Followers, AnAnimatorGetsEveryParameterAndEachTriggerOnce) {
    Share("Dancer");
    const auto animator = [&] { return Thing().Get<Animator>(); };
    ann.Do([&] {
        animator()->Set("Speed", 2.5f);
        animator()->Set("Mood", 3);
        animator()->Set("Sits", true);
    });
    EXPECT_TRUE(peers.RunUntil(bob, [&] { return std::get<float>(animator()->Get("Speed")) > 0; }));
    // The first value above 0 that Bob sees still lies below 2.5, so the number is approached step
    // by step and not set in one go.
    bob.Do([&] { EXPECT_LT(std::get<float>(animator()->Get("Speed")), 2.5f); });

    for (int turn = 1; turn <= 21; ++turn) {
        ann.Do([&] { animator()->Trigger("Turn"); });
        peers.Run(0.8f);
        // Odd turns end in `Right`, even ones in `Left`; the 21st leaves both games in `Right`.
        bob.Do([&] { EXPECT_EQ(animator()->State(), turn % 2 ? "Right" : "Left"); });
    }
    TestGame& cat = peers.AddInRoom("Cat");
    bob.Do([&] { NetworkView::Find(id)->SetOwner(2); });
    peers.Run(2);
    // Ann follows Bob from here on. Triggers that he has seen must not fire again for her, or she
    // would leave `Right`.
    ann.Do([&] { EXPECT_EQ(animator()->State(), "Right"); });
    cat.Do([&] {
        // Cat gets the parameters as they stand, but none of the 21 past triggers, so she is still
        // in the state that the layer begins with.
        EXPECT_EQ(animator()->State(), "Left");
        EXPECT_EQ(animator()->Get("Speed"), Value(2.5f));
        EXPECT_EQ(animator()->Get("Mood"), Value(3));
        EXPECT_EQ(animator()->Get("Sits"), Value(true));
    });
}

}  // namespace

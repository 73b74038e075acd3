/*
 * Lets a guest send through her raw client what the engine's own checks would stop, and looks at
 * what becomes of it in the games of the others. Ann comes first and is master as player 1, Eve is
 * player 2. The scene Yard brings the views 1, 100 and 101, so a list of just these means that
 * nothing foreign got in. Ann's count of warnings tells how many complaints were logged. The later
 * tests turn it round: a master who keeps changing scenes must not take up all of a guest's time.
 */
#include <limits>

#include "engine/network/testing/Probe.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Compares false with everything, so a check that asks whether a number is too large lets it
// through.
constexpr float NoNumber = std::numeric_limits<float>::quiet_NaN();

/// Eve goes round the engine's checks, straight to her client.
class Hostile : public testing::Test {
protected:
    // All tests begin in the scene Yard, which Ann opens as master and Eve follows into.
    void SetUp() override {
        ann.Do([] { network->LoadScene("Yard"); });
        peers.Run(0.1f);
    }
    // Has to run before the first game is added, hence its call in the initializer of `ann`. Each
    // template breaks or tries one rule: `Judge` fixes its own view id, `Hive` is for the master,
    // `Vehicle` is a mere base, `Truck` builds upon it, and `Body` may exist twice for each guest.
    static ProbedPeers& Prepared(ProbedPeers& peers) {
        peers.Write(
            "templates/Cart.json",
            R"({"components": {"RigidBody": {}, "NetworkBody": {}, "NetworkView": {"observed": ["."]}}})");
        peers.Write("templates/Judge.json", R"({"components": {"NetworkView": {"id": 7}}})");
        peers.Write("templates/Hive.json", R"({"components": {"NetworkView": {}, "MadeByMaster": {}}})");
        peers.Write("templates/Vehicle.json", R"({"isBase": true, "components": {"NetworkView": {}}})");
        peers.Write("templates/Body.json",
                    R"({"components": {"NetworkView": {}, "FewForEach": {"most": 2}}})");
        peers.Write("templates/Truck.json", R"({"template": "Vehicle"})");
        return peers;
    }
    // In Ann's log alone, as she is the one who receives what Eve sends.
    int Warnings() { return ann.Get().log.Count(LogLevel::Warning); }

    ProbedPeers peers;
    TestGame& ann = Prepared(peers).AddInRoom("Ann");
    TestGame& eve = peers.AddInRoom("Eve");
};

TEST_F(Hostile, ObjectsThatNoHonestGameCreatesDontComeIntoBeing) {
    // Each entry fails in its own way: a path out of the templates, a template that can't be
    // shared, an id of its own, one for the master, a base, a wrong number of views, a wrong claim
    // to outlive its owner, and two places that are no place.
    const std::vector<RoomObject> objects{
        {.templateName = "../scenes/Yard"},
        {.templateName = "Stone"},
        {.templateName = "Judge"},
        {.templateName = "Hive"},
        {.templateName = "Vehicle"},
        {.views = 1, .templateName = "Avatar"},
        {.views = 2, .templateName = "Avatar", .outlivesOwner = true},
        {.templateName = "Cart", .position = {NoNumber, 0, 0}},
        {.templateName = "Cart", .position = {1e30f, 0, 0}},
    };
    eve.Do([&] {
        for (RoomObject object : objects) {
            object.owner = 2;
            // The call goes to an object that Ann has refused. `OnCalled` finds no view and stays
            // silent, so there are nine warnings and not eighteen.
            network->Client().CallOthers(network->Client().Create(object), "Steer", {});
        }
    });
    peers.Run(0.2f);
    EXPECT_THAT(ViewsIn(ann), ElementsAre(1, 100, 101));
    EXPECT_EQ(Warnings(), objects.size());
}

TEST_F(Hostile, OnlyTheMasterCreatesWhatActsForTheRoom) {
    const int hive = CreateIn(ann, "Hive");
    eve.Do([&] {
        // The engine refuses before anything is sent; the next lines go round it.
        EXPECT_THROW(network->Create("Hive", {}, {}), std::invalid_argument);
        const int made = network->Client().Create({.templateName = "Hive", .owner = 2});
        // Owner 0 is the room, so the hive would no longer depend on Eve being there.
        network->Client().SetOwner(made, 0);
    });
    peers.Run(0.2f);
    EXPECT_THAT(ViewsIn(ann), ElementsAre(1, 100, 101, hive));
    // Nor does it wait for those who come when its maker has gone.
    peers.Remove(eve);
    // This holds because Ann, as master, destroys in the room what she has refused to create.
    // Otherwise Bob would be told of it without Eve there to blame.
    peers.Run(0.2f);
    EXPECT_THAT(ViewsIn(peers.AddInRoom("Bob")), ElementsAre(1, 100, 101, hive));
}

TEST_F(Hostile, WhatAllMayTakeEndsOnlyForWhomTheMasterSays) {
    const int ball = CreateIn(ann, "Ball"), other = CreateIn(ann, "Ball");
    peers.Run(0.2f);
    // Set in Ann's game alone, since the master's answer is the one that counts. `ball` gets no
    // such rule.
    ann.Do([&] { NetworkView::Find(other)->endsFor = [](int player) { return player == 2; }; });
    const auto isShown = [](int view) { return ProbeOf(view)->object.IsActive(); };
    eve.Do([&] {
        for (const int view : {ball, other}) {
            NetworkView::Find(view)->SetOwner(2);
            EXPECT_FALSE(network->Client().Destroy(view));
            // True although the master has yet to agree: the thing is hidden at once, comes back
            // if she refuses, and goes for all if she consents.
            EXPECT_TRUE(network->Destroy(ProbeOf(view)->object));
            EXPECT_FALSE(isShown(view));
        }
        // To all, and of what isn't free.
        network->Client().CallOthers(ball, "AskForEnd", {});
        network->Client().CallOthers(101, "AskForEnd", {});
    });
    peers.Run(0.2f);
    TestGame& late = peers.AddInRoom("Late");
    for (TestGame* game : {&ann, &eve, &late}) {
        // `other` is gone, as its rule names player 2, while `ball` is back in sight, also for
        // somebody who joined afterwards.
        EXPECT_THAT(ViewsIn(*game), ElementsAre(1, 100, 101, ball));
        game->Do([&] { EXPECT_TRUE(isShown(ball)); });
    }

    // What is gone only from the game of who had it last doesn't stay behind in the others'.
    const int lost = CreateIn(ann, "Ball");
    peers.Run(0.2f);
    ann.Do([&] { NetworkView::Find(lost)->endsFor = [](int) { return true; }; });
    eve.Do([&] {
        NetworkView::Find(lost)->SetOwner(2);
        // Destroyed without `network->Destroy`, so the master isn't asked in the usual way.
        ProbeOf(lost)->object.Destroy();
    });
    peers.Run(0.3f);
    EXPECT_THAT(ViewsIn(ann), ElementsAre(1, 100, 101, ball));
}

TEST_F(Hostile, WhatBuildsUponABaseIsWhole) {
    // `Truck` differs from the refused `Vehicle` only in building upon it: being a base isn't
    // passed on, but the view is.
    const int truck = CreateIn(eve, "Truck");
    peers.Run(0.2f);
    EXPECT_THAT(ViewsIn(ann), ElementsAre(1, 100, 101, truck));
}

TEST_F(Hostile, AGuestHasFewOfWhatIsDear) {
    std::vector<int> bodies{CreateIn(eve, "Body")};
    // Past the engine, 20 more on top of the one made honestly. With `most` at 2, Ann lets in the
    // first of them and refuses 19.
    for (int body = 0; body < 20; ++body)
        eve.Do([&] { bodies.push_back(network->Client().Create({.templateName = "Body", .owner = 2})); });
    peers.Run(0.2f);
    EXPECT_THAT(ViewsIn(ann), ElementsAre(1, 100, 101, bodies[0], bodies[1]));
    // Ending one frees a place, so `next` is let in again.
    eve.Do([&] { network->Client().Destroy(bodies[0]); });
    peers.Run(0.2f);
    const int next = CreateIn(eve, "Body"), own = CreateIn(ann, "Body"), other = CreateIn(ann, "Body");
    CreateIn(ann, "Body");
    peers.Run(0.2f);
    // Ann has three bodies at a limit of two, since the master isn't bound by it. The third id
    // isn't kept, hence a superset and not an exact list.
    EXPECT_THAT(ViewsIn(ann), testing::IsSupersetOf({own, other, bodies[1], next}));
}

TEST_F(Hostile, ForbiddenAndUnfitCallsDontRunNowOrForLaterJoiners) {
    // Methods that Eve may not call, and arguments of the wrong number, type or range: text for a
    // number, one too many, no number at all, a choice that doesn't exist.
    const std::vector<std::pair<std::string, ValueList>> calls{
        {"Steer", {}},    {"Rule", {}},      {"Private", {}},       {"Destroy", {}},  {"Count", {}},
        {"Count", {"1"}}, {"Count", {1, 2}}, {"Count", {NoNumber}}, {"Choose", {77}}, {"Point", {1, 2}},
    };
    eve.Do([&] {
        for (int round = 0; round < 10; ++round)
            for (const auto& [method, arguments] : calls)
                network->Client().CallOthers(101, method, arguments, RoomClient::Keep::ForLaterPlayers);
        // The one fit call among 101. It shows that the refusals before it don't shut Eve out.
        network->Client().CallOthers(101, "Choose", {OwnedBy::Room}, RoomClient::Keep::ForLaterPlayers);
    });
    peers.Run(0.2f);
    const auto expectUntouched = [] {
        EXPECT_THAT(ProbeOf(101)->notes, IsEmpty());
        // The single 1 comes from the last call to `Choose`.
        EXPECT_THAT(ProbeOf(101)->numbers, ElementsAre(1));
    };
    ann.Do(expectUntouched);
    // A hundred calls are refused, but no more than `MostComplaints` lines are logged for one
    // player.
    EXPECT_EQ(Warnings(), 20);

    // Eve is master by now, but was not when she called.
    peers.Remove(ann);
    ASSERT_TRUE(peers.RunUntil(eve, [] { return network->Room().IsMaster(); }));
    // Bob gets the kept calls now that Eve is master. They are judged by what she was when she
    // called, so `Rule` still doesn't run.
    peers.AddInRoom("Bob").Do(expectUntouched);
}

TEST_F(Hostile, AnHonestGameNeitherSendsNorRunsWhatItMayNot) {
    eve.Do([] {
        ProbeOf(101)->Call(To::All, &Probe::Steer);
        ProbeOf(101)->Call(To::All, &Probe::Rule);
        // Not even in her own game, though `To::All` includes it.
        EXPECT_THAT(ProbeOf(101)->notes, IsEmpty());
        EXPECT_THROW(network->Create("Tank", {}, {}, OwnedBy::Room), std::invalid_argument);
    });
    peers.Run(0.2f);
    // A call that had been sent would have been refused by Ann with a warning.
    EXPECT_EQ(Warnings(), 0);
}

TEST_F(Hostile, StatesThatMakeNoSenseLeaveTheObjectWhereItIs) {
    const int cart = CreateIn(eve, "Cart");
    // Keeps Eve's own regular states from going out between the made-up ones, as `SendStates`
    // skips views that are off.
    eve.Do([&] { NetworkView::Find(cart)->SetEnabled(false); });
    // Text, a list with a number, one without a rotation, a place that is no number, and one that
    // is finite but close to the largest float.
    for (const Value& state : {Value("text"), Value(ValueList{1}), Value(ValueList{Vector3()}),
                               Value(ValueList{Vector3{NoNumber, 0, 0}, Quaternion()}),
                               Value(ValueList{Vector3{3e38f, 0, 0}, Quaternion()})}) {
        eve.Do([&] {
            network->Client().SendState(cart, {state, state});
            network->Client().Flush();
        });
        peers.Run(0.3f);
    }
    ann.Do([&] { EXPECT_EQ(NetworkView::Find(cart)->transform.Position(), Vector3(1, 2, 3)); });
    // One line in the log for all five kinds, not one for each state.
    EXPECT_EQ(Warnings(), 1);
}

TEST_F(Hostile, WhoIsGivenHundredsOfThingsThatFallIsStillSeenToMove) {
    // Mal is player 3 and Bob player 4, so `SetOwner(4)` below loads 200 carts onto Bob.
    TestGame &mal = peers.AddInRoom("Mal"), &bob = peers.AddInRoom("Bob");
    const int own = CreateIn(bob, "Avatar");
    std::vector<int> carts;
    for (TestGame* stranger : {&eve, &mal})
        for (int cart = 0; cart < 100; ++cart) {
            carts.push_back(CreateIn(*stranger, "Cart"));
            stranger->Do([&] { NetworkView::Find(carts.back())->SetOwner(4); });
        }
    const int urgent = CreateIn(mal, "Ball");
    mal.Do([&] { NetworkView::Find(urgent)->SetOwner(4); });
    peers.Run(0.1f);
    // Makes Bob's game send between the regular rounds too. Were the turn kept from those rounds,
    // the urgent ball would push the carts back again and again.
    bob.Do([&] { ProbeOf(urgent)->isUrgent = true; });
    peers.Run(2);
    const auto countStates = [&] {
        int states = 0;
        ann.Do([&] { states = ProbeOf(own)->statesRead; });
        return states;
    };
    const int before = countStates();
    peers.Run(2);
    // Bob's avatar is his own work and doesn't wait in turn, so it may miss no more than about two
    // of the regular states in these two seconds.
    EXPECT_GE(countStates() - before, 2 / SecondsBetweenStates - 2);
    ann.Do([&] {
        // From a height of 2 m, at 9.8 m/s², y = -40 takes about 2.9 s. The carts have had over 4
        // s, so each needs a state from the last second or so.
        for (const int cart : carts)
            EXPECT_LT(NetworkView::Find(cart)->transform.Position().y, -40) << "each has its turn";
    });
}

TEST_F(Hostile, AMasterWithoutSuchASceneIsLeft) {
    ann.Do([] { network->Client().LoadScene("../../secret"); });
    // Eve can't follow into a scene that she can't open, so she leaves the room and keeps the
    // scene she has.
    EXPECT_TRUE(peers.RunUntil(eve, [] { return !network->Client().IsInRoom(); }));
    EXPECT_EQ(eve.Get().scenes.Active().Name(), "Yard");
}

/// Ann sends the others into the other scene again and again.
class Hurried : public Hostile {
protected:
    void SetUp() override {
        // First, so that the opening of Yard there isn't among `opened`.
        Hostile::SetUp();
        eve.Get().scenes.Opened.Listen(
            [this](const Scene& scene, SceneMode) { opened.push_back(scene.Name()); });
    }
    void Send(const std::string& scene, float seconds) {
        ann.Do([&] { network->LoadScene(scene); });
        peers.Run(seconds);
    }

    std::vector<std::string> opened;
};

TEST_F(Hurried, WhoIsLateLoadsOnlyTheLastSceneAndTakesNothingFromThoseBefore) {
    // One frame a second: both changes of scene reach Eve together, between two of her frames.
    peers.SetFrameRate(eve, 1);
    Send("Menu", 0.1f);
    CreateIn(ann, "Tank");
    ann.Do([] { ProbeOf(1)->Call(To::All, &Probe::Count, 1); });
    Send("Yard", 0.1f);
    const int ball = CreateIn(ann, "Ball");
    ann.Do([] { ProbeOf(101)->Call(To::All, &Probe::Count, 2); });
    peers.Run(2);
    // Menu is skipped altogether, and Yard is opened anew although she was in a Yard before, since
    // it is a new visit.
    EXPECT_THAT(opened, ElementsAre("Yard"));
    EXPECT_THAT(ViewsIn(eve), ElementsAre(1, 100, 101, ball));
    // The 1 was sent in Menu and must not surface in Yard.
    eve.Do([] { EXPECT_THAT(ProbeOf(101)->numbers, ElementsAre(2)); });
}

TEST_F(Hurried, AGameIsLeftHalfOfItsTimeToItsPlayerAndSecondsAtOnce) {
    const auto countLoads = [&](float framesPerSecond) {
        peers.SetFrameRate(eve, framesPerSecond);
        opened.clear();
        // Sixty changes in a minute, one a second, beginning with Menu and ending with Yard.
        for (int second = 0; second < 60; ++second)
            Send(second % 2 == 0 ? "Menu" : "Yard", 1);
        return opened.size();
    };
    // In the first minute the game still has some to spare.
    countLoads(90);
    // About one load in eight seconds, whatever the master asks for.
    EXPECT_NEAR(double(countLoads(90)), 7.5, 1);
    // Each takes six seconds.
    EXPECT_NEAR(double(countLoads(1 / 6.0f)), 5, 1);
    peers.SetFrameRate(eve, 90);
    peers.Run(12);
    // Holding back delays the last scene but doesn't lose it.
    EXPECT_EQ(eve.Get().scenes.Active().Name(), "Yard");
}

TEST_F(Hurried, WhoseMasterTakesOneLevelAfterTheOtherFollowsAtOnce) {
    for (int level = 0; level < 10; ++level) {
        Send("Menu", 1);
        Send("Yard", 0.1f);
        // Two more per level: 2 after the first, 20 after the tenth. Yard has to be open 0.1 s
        // after it was sent, so no rest may be forced between the two.
        EXPECT_EQ(opened.size(), 2u * level + 2);
        peers.Run(6);
    }
}

TEST_F(Hostile, WhoseOwnLevelsTookLongFollowsOthersAtOnce) {
    TestGame& slow = peers.Add();
    slow.Do([] { network->PlayOffline(); });
    // Six scenes of her own with frames of 15 seconds. Time spent on these must not count against
    // the room's scenes.
    for (const char* scene : {"Yard", "Menu", "Yard", "Menu", "Yard", "Menu"}) {
        slow.Do([&] { network->LoadScene(scene); });
        slow.Step(15);
    }
    peers.EnterRoom(slow, "Sam");
    // Her own last scene was Menu, so Yard can only be the room's.
    EXPECT_EQ(slow.Get().scenes.Active().Name(), "Yard");
}

}  // namespace

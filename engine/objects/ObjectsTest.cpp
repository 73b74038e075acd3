/*
 * Tests objects, components, references, searches, messages and events together in a small game.
 * Most tests build objects from one template with a Teller, whose hooks write lines such as "A
 * enabled" into a story kept per game; the test then compares that story with the expected order.
 * Work on objects happens inside game.Do, and game.Step between two of these lets frames pass.
 * TakeStory empties the story, so each expectation covers just what happened since the last one.
 */
#include <gmock/gmock.h>

#include "engine/PerGame.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/testing/TestGame.h"
#include "engine/time/Routine.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// What components did in the present game, in order.
PerGame<std::vector<std::string>> story;

std::vector<std::string> TakeStory() {
    return std::exchange(*story, {});
}

/// Tells of each of its hooks.
class Teller : public Component {
public:
    static void Describe(ClassOf<Teller>& it) {
        it.Field("line", &Teller::line);
        it.Field("friend", &Teller::other);
        it.Event("Told", &Teller::Told);
        it.Method("Tell", &Teller::Tell);
    }

    std::string line;
    Ref<Teller> other;
    Event<> Told;

    // The line is written before Told is raised, so listeners run after the entry is in the story.
    // As the hooks speak through here too, a listener also hears of "disabled" in the middle of a
    // Destroy.
    void Tell(std::string what) {
        story->push_back(object.Name() + " " + what);
        Told.Raise();
    }

protected:
    void OnCreated() override { Tell("created"); }
    void OnEnabled() override { Tell("enabled"); }
    void OnFirstFrame() override { Tell("first"); }
    void OnPhysicsStep() override { Tell("physics"); }
    void OnFrame() override { Tell("frame"); }
    void OnLateFrame() override { Tell("late"); }
    void OnDisabled() override { Tell("disabled"); }
    void OnDestroyed() override { Tell("destroyed"); }
};

/// Runs after all tellers, and only in one hook.
class Follower : public Component {
public:
    // The rank that follows from this holds for the class, whatever the order in which objects
    // were made.
    static void Describe(ClassOf<Follower>& it) { it.RunsAfter<Teller>(); }

private:
    void OnFrame() override { story->push_back(object.Name() + " followed"); }
};

class Objects : public testing::Test {
protected:
    Objects() {
        game.Do([this] {
            original = SceneObject::Loose("Unit");
            original->Add<Teller>();
        });
    }
    // Without this the template would go only after the body, outside of game.Do.
    ~Objects() override {
        game.Do([this] { original.reset(); });
    }

    // The name is set in prepare, which comes before the first hooks; that is why the story can
    // start with "A created".
    Ref<SceneObject> MakeTeller(std::string name, Ref<SceneObject> parent = {}) {
        return Create(*original,
                      {.parent = parent, .prepare = [&](SceneObject& made) { made.SetName(name); }});
    }

    TestGame game;
    std::unique_ptr<SceneObject> original;
};

TEST_F(Objects, HooksRunInTheirOrder) {
    game.Do([&] {
        MakeTeller("A");
        EXPECT_THAT(TakeStory(), ElementsAre("A created", "A enabled"));
    });
    game.Step(0.02f);
    game.Do([&] {
        EXPECT_THAT(TakeStory(), ElementsAre("A first", "A physics", "A frame", "A late"));
        FindByName("A")->SetActive(false);
        // The object is inactive by now, so a plain search would miss it. The second call changes
        // nothing and must not lead to a second "A disabled".
        FindByName("A", Inactive::Include)->SetActive(false);
    });
    game.Step(0.02f);
    game.Do([&] {
        // One entry for the whole step: no hook of a frame reached the inactive object.
        EXPECT_THAT(TakeStory(), ElementsAre("A disabled"));
        FindByName("A", Inactive::Include)->SetActive(true);
        // Neither "created" nor "first" comes again when an object is switched back on.
        EXPECT_THAT(TakeStory(), ElementsAre("A enabled"));
        FindByName("A")->Destroy();
        // Destruction runs the disable hook inside the call; "destroyed" follows in the next step.
        EXPECT_THAT(TakeStory(), ElementsAre("A disabled"));
    });
    game.Step(0.02f);
    game.Do([&] { EXPECT_THAT(TakeStory(), ElementsAre("A destroyed")); });
}

TEST_F(Objects, NothingRunsBeforeTheFirstActivation) {
    game.Do([&] {
        // Copies take over the inactive switch of the template, so the sleeper and all below it
        // stay out of play.
        original->SetActive(false);
        const Ref<SceneObject> sleeper = MakeTeller("A");
        const Ref<SceneObject> below = CreateEmpty("Below", {.parent = sleeper});
        below->Add<Teller>();
        EXPECT_THAT(TakeStory(), IsEmpty());
        below->Get<Teller>()->SetEnabled(false);
        sleeper->SetActive(true);
        // Below's teller is disabled but still created, since OnCreated asks only whether the
        // object is in play. Both are created before the first is enabled.
        EXPECT_THAT(TakeStory(), ElementsAre("A created", "Below created", "A enabled"));
    });
}

TEST_F(Objects, RanksDecideWhoRunsFirst) {
    game.Do([&] {
        // The follower is made first and still has to run after the teller of A. It has no line
        // for any hook but OnFrame.
        CreateEmpty("B")->Add<Follower>();
        MakeTeller("A")->Get<Teller>();
    });
    game.Step(0.001f);
    game.Do([&] {
        // There is no "A physics" here: this step of 0.001 is too short for one, while the 0.02 of
        // the test above brings one.
        EXPECT_THAT(TakeStory(),
                    ElementsAre("A created", "A enabled", "A first", "A frame", "B followed", "A late"));
    });
}

TEST_F(Objects, ReferencesReadNoneFromTheMomentOfDestruction) {
    game.Do([&] {
        const Ref<SceneObject> parent = MakeTeller("A"), child = MakeTeller("B", parent);
        const Ref<Teller> teller = child->Get<Teller>();
        bool couldStillSee = false;
        // B's teller speaks from OnDisabled while its parent is being destroyed, and at that
        // moment all three references must still read their targets.
        teller->Told.Add(*teller, [&] { couldStillSee |= parent && child && teller; });
        parent->Destroy();
        parent.Get();
        EXPECT_TRUE(couldStillSee);
        EXPECT_FALSE(parent || child || teller);
        // Inactive ones are included, so that finding nothing means gone and not just switched
        // off.
        EXPECT_EQ(FindByName("B", Inactive::Include), nullptr);
        EXPECT_THAT(FindAll<Teller>(Inactive::Include), IsEmpty());
        EXPECT_THROW(teller->Tell("me"), EmptyReference);
    });
}

TEST_F(Objects, AnErrorEndsOneHookAndIsLoggedWithItsPlace) {
    class Careless : public Component {
    public:
        static void Describe(ClassOf<Careless>& it) { it.RunsAfter<Follower>(); }

    private:
        // The reference is empty, so this line throws in the middle of the hook.
        void OnFrame() override { missing->SetActive(false); }
        Ref<SceneObject> missing;
    };
    game.Do([&] { MakeTeller("A")->Add<Careless>(); });
    game.Step(0.001f);
    // The late hook still ran in the same step, so the error ended OnFrame of one component and
    // nothing else.
    game.Do([&] { EXPECT_EQ(TakeStory().back(), "A late"); });
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("/A:Careless, OnFrame")));
}

TEST_F(Objects, WhatFailsInEachFrameIsSwitchedOff) {
    class Broken : public Component {
    public:
        static void Describe(ClassOf<Broken>& it) { it.Field("recovers", &Broken::recovers); }
        int recovers = 0, runs = 0;

    private:
        // Throws in each run but the one whose number equals recovers. With 0 no run matches. With
        // 60, runs 1 to 59 fail, run 60 passes and runs 61 to 120 fail again.
        void OnFrame() override {
            if (++runs != recovers)
                throw std::runtime_error("it has no wheels");
        }
    };
    Ref<Broken> one, other;
    game.Do([&] {
        one = MakeTeller("A")->Add<Broken>();
        other = MakeTeller("B")->Add<Broken>();
        other->recovers = 60;
    });
    for (int frame = 0; frame < 120; ++frame)
        game.Step(0.001f);
    game.Do([&] {
        TakeStory();
        // The hundredth failure in a row switches it off, so the last 20 of the 120 frames don't
        // reach it. The other one has 59 and then 60 in a row, and stays on.
        EXPECT_EQ(one->runs, 100);
        EXPECT_FALSE(one->IsEnabled());
        EXPECT_TRUE(other->IsEnabled()) << "only those in a row count";
    });
    // A row of failures is logged once, not per frame: one entry for A, two for B because its good
    // run starts a new row, and one for switching A's component off.
    EXPECT_THAT(game.TakeErrors(),
                testing::UnorderedElementsAre(
                    HasSubstr("/A:Broken, OnFrame: it"), HasSubstr("/B:Broken, OnFrame: it"),
                    HasSubstr("/B:Broken, OnFrame: it"), HasSubstr("switched off: it has no wheels")));
}

TEST_F(Objects, CopiesPointIntoThemselvesAndKeepOnlyBoundListeners) {
    game.Do([&] {
        const Ref<SceneObject> outside = MakeTeller("Outside"), top = MakeTeller("Top");
        const Ref<SceneObject> inner = MakeTeller("Inner", top);
        // One reference stays inside the tree to be copied and one leads out of it; the copy has
        // to treat them differently.
        top->Get<Teller>()->other = inner->Get<Teller>();
        inner->Get<Teller>()->other = outside->Get<Teller>();
        inner->Get<Teller>()->line = "now";
        top->Get<Teller>()->Told.Add(*outside, [&] { ADD_FAILURE() << "a listener was copied"; });

        // The listener above hears the original, so only the copy may speak from here on.
        const Ref<Teller> copy = Create(top->Get<Teller>());
        EXPECT_EQ(copy->object.Name(), "Top(Clone)");
        // The reference inside the tree now leads to the copied child, which keeps its plain name;
        // only the top gets "(Clone)". The one that led outside still does.
        EXPECT_EQ(copy->other, copy->object.FindChild("Inner")->Get<Teller>());
        EXPECT_EQ(copy->other->other, outside->Get<Teller>());
        EXPECT_EQ(copy->other->line, "now");
        // The original may speak again later, which would set off the failing listener.
        top->Get<Teller>()->Told.RemoveAll();
    });
}

TEST_F(Objects, SearchesGoByInterfaceActivityAndOrder) {
    struct Hurtable {
        virtual ~Hurtable() = default;
    };
    class Wall : public Component, public Hurtable {
    public:
        static void Describe(ClassOf<Wall>&) {}
    };
    game.Do([&] {
        const Ref<SceneObject> base = CreateEmpty("Base"), first = CreateEmpty("First", {.parent = base}),
                               second = CreateEmpty("Second", {.parent = base});
        // Hurtable is no component class, so these references and the searches below go by the
        // interface alone.
        const Ref<Hurtable> a = first->Add<Wall>(), b = second->Add<Wall>();
        EXPECT_EQ(base->GetBelow<Hurtable>(), a);
        EXPECT_EQ(second->GetAbove<Hurtable>(), b);
        first->SetActive(false);
        EXPECT_EQ(base->GetBelow<Hurtable>(), b);
        EXPECT_THAT(FindAll<Hurtable>(), ElementsAre(b));
        EXPECT_THAT(FindAll<Hurtable>(Inactive::Include), ElementsAre(a, b));
        // First has the number 0 and so counts as not shared; Second now has one and moves ahead
        // of it. Setting the field is enough, with no call to the index.
        second->sharedNumber = 3;
        EXPECT_THAT(FindAll<Hurtable>(Inactive::Include), ElementsAre(b, a));
        second->SetTag("Gate");
        EXPECT_EQ(FindByTag("Gate"), second);
        EXPECT_EQ(FindByPath("/Base/First"), first);
    });
}

TEST_F(Objects, ANewParentKeepsThePlaceInTheWorldOrNot) {
    game.Do([&] {
        const Ref<SceneObject> rig =
            CreateEmpty("Rig", {.position = Vector3{10, 0, 0}, .rotation = Quaternion::Euler(0, 90, 0)});
        rig->transform.SetLocalScale({20, 20, 20});
        const Ref<SceneObject> hand = CreateEmpty("Hand", {.position = Vector3{10, 1, 5}});
        hand->SetParent(rig);
        EXPECT_TRUE(IsNear(hand->transform.Position(), {10, 1, 5}));
        // The rig is 20 times as large, so the hand must have got a local scale of 1 / 20 = 0.05
        // to keep its size.
        EXPECT_TRUE(IsNear(hand->transform.WorldScale(), Vector3::One));
        // At the top the local place equals the place in the world, (10, 1, 5). Keep::Local then
        // carries these numbers below the rig unchanged.
        hand->SetParent({});
        hand->SetParent(rig, SceneObject::Keep::Local);
        EXPECT_TRUE(IsNear(hand->transform.LocalPosition(), {10, 1, 5}));
        EXPECT_THROW(rig->SetParent(hand), std::invalid_argument);
    });
}

TEST_F(Objects, MessagesReachEverybodyWhoHasTheMethod) {
    game.Do([&] {
        const Ref<SceneObject> top = MakeTeller("Top"), below = MakeTeller("Below", top);
        below->SetActive(false);
        // Drops the lines from making and switching off the two tellers.
        TakeStory();
        EXPECT_EQ(top->Send("Tell", "one"), 1);
        // Messages don't ask whether an object is active, so Below counts as well.
        EXPECT_EQ(top->Broadcast("Tell", "all"), 2);
        EXPECT_EQ(top->Broadcast("Unknown"), 0);
        EXPECT_THAT(TakeStory(), ElementsAre("Top one", "Top all", "Below all"));
        // Tell exists but takes text, and there is no form without an argument to fall back on.
        // This gives the one logged error; the unknown method above gives none.
        EXPECT_EQ(top->Send("Tell", 7), 0);
    });
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("/Top:")));
}

TEST_F(Objects, ListenersMayComeAndGoWhileTheyRun) {
    game.Do([&] {
        const Ref<Teller> a = MakeTeller("A")->Get<Teller>(), b = MakeTeller("B")->Get<Teller>();
        Event<int> event;
        std::vector<int> heard;
        event.Add(*a, [&](int value) {
            heard.push_back(value);
            event.Add(*a, [&](int) { heard.push_back(100); });
            b->object.Destroy();
        });
        event.Add(*b, [&](int) { heard.push_back(-1); });
        event.Add(*a, [&](int value) {
            heard.push_back(value + 1);
            event.RemoveAll();
        });
        event.Add(*a, [&](int) { heard.push_back(-2); });
        // The first listener notes 5, adds another one and destroys B's object, so the listener
        // bound to b is passed over. The third notes 6 and removes all, which silences the fourth
        // and the new one. The second Raise finds nobody, and 5, 6 remains.
        event.Raise(5);
        event.Raise(6);
        EXPECT_THAT(heard, ElementsAre(5, 6));
    });
}

}  // namespace

/*
 * A component hands every hook and call it receives to one function per game, `plan`, which the
 * tests fill with something disruptive. It also keeps its own flags of what has happened to it,
 * and its hooks compare them with what must have come before. Tests set `plan` inside `Do`, load a
 * scene, step the game and call `Check`, which holds the engine's lists against the component's
 * own. Whatever a plan captures by reference must outlive the last call to it.
 */
#include <gmock/gmock.h>

#include <array>

#include "engine/PerGame.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/maths/Random.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/testing/TestGame.h"
#include "engine/time/Routine.h"

// Destroys, hides, moves and loads things from inside every call that the engine makes, where it may just be
// walking over them. Address checks find broken memory; the witnesses notice all else that is out of order.

namespace {

enum class Place {
    Created,
    Enabled,
    FirstFrame,
    PhysicsStep,
    Frame,
    LateFrame,
    Disabled,
    Destroyed,
    Prepared,
    Message,
    Listener,
    Delay,
    Routine,
    Condition,
    EndOfFrame,
    Release,
    SceneNotice
};

class Witness;

/// What a game's witnesses do wherever they are called.
PerGame<std::function<void(Witness&, Place)>> plan;
PerGame<std::vector<Ref<Witness>>> known;

/// Has every hook and kind of call, and checks that they come in their order.
class Witness : public Component {
public:
    static void Describe(ClassOf<Witness>& it) { it.Method("Notice", &Witness::Notice); }

    Event<Place> Called;
    int frames = 0, lateFrames = 0;

    Witness() { known->push_back(*this); }
    // A witness that never got OnCreated must not have had OnDestroyed either, so both flags are
    // false or both are true.
    ~Witness() override { EXPECT_EQ(isCreated, isDestroyed) << "at the end"; }

    void Notice(Place place) {
        // Whoever is waited for or released can't throw.
        try {
            if (*plan)
                (*plan)(*this, place);
        } catch (const std::exception& error) {
            ADD_FAILURE() << NameOf(place) << ": " << error.what();
        }
    }
    /// The routine is this one's, but runs on another.
    void Lend(Witness& other) { other.Start(Wait(std::make_shared<Held>(*this))); }
    void Prepare() { Hook(Place::Prepared, !isCreated); }
    void Tick() { Notice(Place::Listener); }
    void Stop() { Notice(Place::Message); }
    bool IsSound() const { return isOn == IsOn() && isOn == (IsEnabled() && object.IsActive()); }

protected:
    // Listeners and the repeat are set up before the hook, since an act in it may destroy this
    // witness. `isReady` turns true only afterwards: hiding and showing the object here must not
    // bring OnEnabled while OnCreated still runs.
    void OnCreated() override {
        Called.Add(*this, &Witness::Notice);
        Game::Current()->scenes.Loaded.Add(*this,
                                           [this](const Scene&, SceneMode) { Notice(Place::SceneNotice); });
        Repeat(0.01f, 0.03f, &Witness::BeLate);
        Hook(Place::Created, !std::exchange(isCreated, true));
        isReady = true;
    }
    // The old value of `isOn` is kept for the check, so two calls without an OnDisabled between
    // them fail. The routine starts before the hook, which gives an act at Enabled something to
    // stop.
    void OnEnabled() override {
        const bool wasOn = std::exchange(isOn, true);
        Start(Wait(std::make_shared<Held>(*this)));
        Hook(Place::Enabled, isReady && !wasOn);
    }
    // Comes once in a life, however often the witness is switched off and on. While `isOn` is
    // false, the flag stays as it was.
    void OnFirstFrame() override { Hook(Place::FirstFrame, isOn && !std::exchange(hadFirstFrame, true)); }
    void OnPhysicsStep() override { Hook(Place::PhysicsStep, isOn && hadFirstFrame); }
    void OnFrame() override {
        ++frames;
        Hook(Place::Frame, isOn && hadFirstFrame);
    }
    void OnLateFrame() override {
        ++lateFrames;
        Hook(Place::LateFrame, isOn && hadFirstFrame);
    }
    // Exists must still be true here and false in OnDestroyed, which fixes the order of the two
    // when something is destroyed.
    void OnDisabled() override { Hook(Place::Disabled, std::exchange(isOn, false) && Exists()); }
    void OnDestroyed() override {
        Hook(Place::Destroyed, isCreated && !isOn && !Exists() && !std::exchange(isDestroyed, true));
    }

private:
    /// Acts when the routine that holds it is released.
    struct Held {
        Witness& witness;
        explicit Held(Witness& witness) : witness(witness) {}
        ~Held() { witness.Notice(Place::Release); }
    };

    // Callers change their flags while working out `isInOrder`, before the plan runs, so hooks
    // that an act sets off inside this one already see the new state.
    void Hook(Place place, bool isInOrder) {
        EXPECT_TRUE(isInOrder) << object.Name() << ": " << NameOf(place);
        Notice(place);
    }
    void BeLate() { Notice(Place::Delay); }
    // The unnamed pointer moves into the coroutine's frame and just lives there: when the frame is
    // destroyed, ~Held notices Release. The loop has no end, so the release has to come from
    // outside.
    Routine Wait(std::shared_ptr<Held>) {
        while (true) {
            co_await Seconds(0.01f);
            Notice(Place::Routine);
            co_await Until([this] { return Notice(Place::Condition), true; });
            co_await EndOfFrame();
            Notice(Place::EndOfFrame);
        }
    }

    bool isCreated = false, isReady = false, isOn = false, hadFirstFrame = false, isDestroyed = false;
};

void Load(const std::string& scene, SceneMode mode) {
    Game::Current()->scenes.Load(scene, mode);
}
// Each Ref is tested when its turn comes, as destroying an earlier object may have taken it along.
// Empty ones are skipped.
void DestroyAll(const std::vector<Ref<SceneObject>>& objects) {
    for (const Ref<SceneObject>& object : objects)
        if (object)
            object->Destroy();
}
// Gives C for B and B for all others, so in the yard A gets its child and D its parent.
Ref<SceneObject> Sibling(const Witness& me) {
    return FindByName(me.object.Name() == "B" ? "C" : "B", Inactive::Include);
}

void Copy(Witness& me) {
    if (me.Exists())
        Create(Ref<Witness>(me), {.parent = me.object, .prepare = [](SceneObject& made) {
                                      // Turning the object off and on must not set off OnCreated
                                      // early; Prepare, called right after, fails if it did.
                                      made.SetActive(false), made.SetActive(true);
                                      made.Get<Witness>()->Prepare();
                                  }});
}

struct Act {
    const char* name;
    void (*run)(Witness& me);
};
const auto acts = std::to_array<Act>({
    {"destroys itself twice", [](Witness& me) { me.object.Destroy(), me.object.Destroy(); }},
    {"destroys its parent", [](Witness& me) { DestroyAll({me.object.Parent()}); }},
    {"destroys its children", [](Witness& me) { DestroyAll(me.object.Children()); }},
    {"destroys its sibling", [](Witness& me) { DestroyAll({Sibling(me)}); }},
    {"destroys all",
     [](Witness&) {
         for (const Ref<Witness>& witness : FindAll<Witness>(Inactive::Include))
             if (witness)
                 witness->object.Destroy();
     }},
    {"takes itself off", [](Witness& me) { me.Destroy(), me.Destroy(); }},
    {"replaces the scene", [](Witness&) { Load("yard", SceneMode::Replace); }},
    {"adds a scene", [](Witness&) { Load("shed", SceneMode::Add); }},
    {"unloads a scene", [](Witness&) { Game::Current()->scenes.Unload("shed"); }},
    {"asks for a scene", [](Witness&) { Game::Current()->scenes.LoadInBackground("yard"); }},
    {"hides itself", [](Witness& me) { me.object.SetActive(false); }},
    {"hides and shows itself", [](Witness& me) { me.object.SetActive(false), me.object.SetActive(true); }},
    {"turns its parent over",
     [](Witness& me) {
         if (const Ref<SceneObject> parent = me.object.Parent())
             parent->SetActive(!parent->IsActiveSelf());
     }},
    {"switches itself over", [](Witness& me) { me.SetEnabled(!me.IsEnabled()); }},
    {"switches itself off and on", [](Witness& me) { me.SetEnabled(false), me.SetEnabled(true); }},
    {"leaves its parent", [](Witness& me) { me.object.SetParent({}), me.object.MoveToFirst(); }},
    {"moves below its sibling",
     [](Witness& me) {
         const Ref<SceneObject> sibling = Sibling(me);
         // Walks up from the sibling and gives up on meeting this object, which would otherwise
         // end up below itself: A's sibling is B, whose parent is A.
         for (Ref<SceneObject> above = sibling; above; above = above->Parent())
             if (above.Get() == &me.object)
                 return;
         me.object.SetParent(sibling);
     }},
    {"persists", [](Witness& me) { me.object.Persist(); }},
    {"gets a second component", [](Witness& me) { me.object.Add<Witness>(); }},
    {"gets a copy as its child", Copy},
    {"lends a routine",
     [](Witness& me) {
         if (const Ref<SceneObject> sibling = Sibling(me); sibling && sibling->Get<Witness>())
             me.Lend(*sibling->Get<Witness>());
     }},
    {"takes another component off",
     [](Witness& me) {
         for (const Ref<Witness>& other : me.object.GetAll<Witness>())
             if (other.Get() != &me)
                 other->Destroy();
     }},
    {"stops its routines", [](Witness& me) { me.StopRoutines(); }},
});

/// A game with A, which has B with D, and C.
class Yard : public TestGame {
public:
    Yard() : TestGame(Classes()) {
        Write("scenes/yard.json", R"({"objects": [{"name": "A", "components": {"Witness": {}}, "children": [
            {"name": "B", "components": {"Witness": {}},
             "children": [{"name": "D", "components": {"Witness": {}}}]},
            {"name": "C", "components": {"Witness": {}}}]}]})");
        Write("templates/Post.json", R"({"components": {"Witness": {}}})");
        Write("scenes/shed.json", R"({"objects": [{"name": "B", "components": {"Witness": {}}}]})");
        Get().log.printedFrom = LogLevel::Error;
    }

    /// Makes all calls that frames don't make by themselves.
    void CallAll() {
        Do([] {
            // Calls may destroy witnesses further on in the list, or the one being called, hence a
            // test before each use.
            for (const Ref<Witness>& witness : FindAll<Witness>(Inactive::Include)) {
                if (witness)
                    witness->Called.Raise(Place::Listener);
                if (witness && !witness->object.Parent())
                    witness->object.Broadcast("Notice", static_cast<int>(Place::Message));
            }
        });
    }

    /// Nobody is lost, and everybody is what their object says.
    void Check() {
        Do([] {
            const std::vector<Ref<Witness>> found = FindAll<Witness>(Inactive::Include);
            // `known` also holds witnesses that are destroyed or in no scene, so these must go
            // before the sizes are compared. A witness that the engine lost then leaves `known`
            // longer.
            std::erase_if(*known,
                          [](const auto& witness) { return !witness || !witness->object.GetScene(); });
            EXPECT_EQ(found.size(), known->size());
            std::vector<const Scene*> open = Game::Current()->scenes.All();
            open.push_back(&Game::Current()->scenes.Persistent());
            for (const Ref<Witness>& witness : found) {
                SceneObject& object = witness->object;
                const Ref<SceneObject> parent = object.Parent();
                EXPECT_TRUE(witness->IsSound()) << object.Path();
                EXPECT_THAT(open, testing::Contains(object.GetScene()));
                EXPECT_THAT(parent ? parent->Children() : object.GetScene()->Roots(),
                            testing::Contains(Ref<SceneObject>(object)));
            }
        });
    }

private:
    static ClassList Classes() {
        ClassList classes;
        classes.Add<Witness>();
        return classes;
    }
};

TEST(Torture, EveryActAtEveryPlace) {
    for (const auto& [placeName, number] : EnumerationOf<Place>().Values())
        for (const Act& act : acts) {
            SCOPED_TRACE(placeName + ": it " + act.name);
            // Without a limit, an act that leads to new calls at the same place, such as the copy,
            // might never end. Declared before `game` because witnesses still ask for it while the
            // game closes.
            int left = 2;
            Yard game;
            game.Do([&, place = static_cast<Place>(number)] {
                *plan = [&, place](Witness& me, Place at) {
                    if (at == place && me.object.Name().starts_with("B") && left > 0) {
                        --left;
                        act.run(me);
                    }
                };
                Load("yard", SceneMode::Replace);
                // Prepared is reached only through Copy, so one is made by hand. An act during
                // Load may already have removed B.
                if (const Ref<SceneObject> b = FindByName("B"); b && b->Get<Witness>())
                    Copy(*b->Get<Witness>());
            });
            for (int i = 0; i < 3; ++i) {
                game.CallAll();
                game.Step(0.02f);
                game.Check();
            }
            // Whoever is on gets each hook once.
            std::vector<Ref<Witness>> on;
            // At zero the acts pause, so nothing disturbs the count. One short step lets newcomers
            // have their first frame; then the counters are cleared, and the next step must bring
            // both to exactly one.
            const int leftThen = std::exchange(left, 0);
            game.Step(0.001f);
            game.Do([&] { on = FindAll<Witness>(); });
            std::erase_if(on, [](const auto& witness) { return !witness->IsOn(); });
            for (const Ref<Witness>& witness : on)
                witness->frames = witness->lateFrames = 0;
            game.Step(0.001f);
            for (const Ref<Witness>& witness : on)
                EXPECT_EQ(std::pair(witness->frames, witness->lateFrames), std::pair(1, 1));

            left = leftThen;
            // Tearing the yard down gives Disabled, Destroyed and Release their chance if no
            // earlier step came to them. `left` below 2 proves an act ran.
            game.Do([] {
                DestroyAll({FindByName("B")});
                Load("yard", SceneMode::Replace);
            });
            game.Step(0.02f);
            game.Check();
            EXPECT_LT(left, 2) << "it never came there";
        }
}

/// Acts at random in any call, but in the same way for the same seed.
class Chaos : public Yard {
public:
    explicit Chaos(std::uint64_t seed) : random(seed) {
        Do([this] {
            *plan = [this](Witness& me, Place place) {
                // Order counts: A at Created, then Enabled, gives 1 and then 1 * 31 + 1 + 1 = 33;
                // the other way round gives 2 and then 2 * 31 + 0 + 1 = 63. Overflow wraps, as the
                // type is unsigned.
                told = told * 31 + static_cast<std::uint64_t>(place) + me.object.Name().size();
                ++calls;
                // Acts set off calls that may act in turn, up to three deep. At that depth no
                // number is drawn, so swapping the two tests would change the run of a seed.
                if (depth == 3 || random.Float() > 0.02f)
                    return;
                ++depth;
                random.Pick(acts).run(me);
                --depth;
            };
        });
    }
    ~Chaos() {
        // The plan uses members of Chaos, which are gone before the base class closes the game, so
        // it has to be removed here.
        Do([] { *plan = nullptr; });
    }

    void Live() {
        Do([] {
            if (FindAll<Witness>().size() < 8)
                Load("yard", SceneMode::Add);
        });
        CallAll();
        Step(random.Float(0, 0.04f));
        Check();
    }

    /// All calls so far, in their order.
    std::uint64_t told = 0;
    int calls = 0;

private:
    Random random;
    int depth = 0;
};

// The games take turns, and the second must match a lone game with its seed; state leaking between
// games would break that. Another seed must differ, which shows that `told` tells runs apart.
TEST(Torture, GamesSideBySideRunAsTheyDoAlone) {
    constexpr int Steps = 1500;
    // Each Chaos is built right in the array, without a move, as its plan holds its address.
    Chaos games[] = {Chaos(1), Chaos(2), Chaos(3)};
    for (int i = 0; i < Steps; ++i)
        for (Chaos& game : games)
            game.Live();
    Chaos alone(2);
    for (int i = 0; i < Steps; ++i)
        alone.Live();
    EXPECT_GT(alone.calls, 20 * Steps);
    EXPECT_EQ(alone.told, games[1].told);
    EXPECT_NE(alone.told, games[0].told);
}

TEST(Torture, LoadsInsideLoadsLeaveOneScene) {
    // At Created, the shed loads while the yard is still loading: replacing, it keeps the yard
    // from being noticed; added, it is noticed first, yet the yard is active. At Disabled, the act
    // waits until a second yard pushes out the first: a replacing shed then wins over that yard,
    // an added one stays beside it. The first name in `open` must be the active scene.
    const struct {
        Place place;
        SceneMode mode;
        std::vector<std::string> noticed, open;
    } cases[] = {
        {Place::Created, SceneMode::Replace, {"shed"}, {"shed"}},
        {Place::Created, SceneMode::Add, {"shed", "yard"}, {"yard", "shed"}},
        {Place::Disabled, SceneMode::Replace, {"yard", "shed"}, {"shed"}},
        {Place::Disabled, SceneMode::Add, {"yard", "shed", "yard"}, {"yard", "shed"}},
    };
    for (const auto& it : cases) {
        SCOPED_TRACE(std::string(NameOf(it.place)) + (it.mode == SceneMode::Add ? ", added" : ", replaced"));
        bool isLeft = true;
        std::vector<std::string> noticed, open;
        Yard game;
        Scenes& scenes = game.Get().scenes;
        scenes.Loaded.Listen([&](const Scene& scene, SceneMode) { noticed.push_back(scene.Name()); });
        game.Do([&] {
            *plan = [&](Witness& me, Place at) {
                if (at != it.place || me.object.Name() != "A" || !std::exchange(isLeft, false))
                    return;
                if (at == Place::Disabled)
                    CreateEmpty("Debris");
                Load("shed", it.mode);
            };
            scenes.Load("yard");
            if (isLeft)
                scenes.Load("yard");
            EXPECT_FALSE(isLeft);
            for (const Scene* scene : scenes.All())
                open.push_back(scene->Name());
            EXPECT_EQ(noticed, it.noticed);
            EXPECT_THAT(open, testing::UnorderedElementsAreArray(it.open));
            EXPECT_EQ(scenes.Active().Name(), it.open.front());
            EXPECT_FALSE(FindByName("Debris")) << "what the old scene left behind is in the new one";
        });
        game.Step();
        game.Check();
    }
}

TEST(Torture, ASceneMayAskForItselfForEver) {
    int loads = 0;
    Yard game;
    game.Get().scenes.Loaded.Listen([&](const Scene&, SceneMode) {
        ++loads;
        // A request made while a load is being noticed waits for the next step; met at once, it
        // would keep the first Step from returning.
        game.Get().scenes.LoadInBackground("yard");
    });
    game.Do([&] { game.Get().scenes.LoadInBackground("yard"); });
    game.Step();
    game.Step();
    EXPECT_EQ(loads, 2);
}

TEST(Torture, AMethodMayFinishOnADestroyedObject) {
    Yard game;
    game.Do([] {
        const Ref<SceneObject> base = CreateEmpty("Base", {.position = Vector3{10, 0, 0}});
        SceneObject& mine = *CreateEmpty("Mine", {.parent = base});
        mine.transform.SetLocalPosition({1, 0, 0});
        // Within this Do the reference stays usable: the old parent still counts, giving 10 + 1 =
        // 11, while moving and persisting change nothing.
        mine.Destroy();
        EXPECT_EQ(mine.transform.Position().x, 11);
        EXPECT_EQ(mine.Root(), base);
        EXPECT_EQ(mine.Path(), "/Base/Mine");
        mine.MoveToFirst();
        mine.SetParent({});
        mine.Persist();
        EXPECT_THROW(Create(mine), std::exception);
        EXPECT_EQ(base->ChildCount(), 0u);
        EXPECT_TRUE(Game::Current()->scenes.Persistent().Roots().empty());
    });
    game.Step();
    game.Check();
}

TEST(Torture, TemplatesAndOtherGamesAreOutOfReach) {
    Yard game, other;
    Ref<SceneObject> foreign;
    other.Do([&] {
        Load("yard", SceneMode::Replace);
        foreign = FindByName("A");
    });
    game.Do([&] {
        Load("yard", SceneMode::Replace);
        const Ref<SceneObject> post = Template("Post");
        // Each attempt has to throw by itself, whether on the template or on an object of the game
        // that isn't current.
        for (const auto& attempt : std::vector<std::function<void()>>{
                 [&] { post->Destroy(); }, [&] { post->Persist(); }, [&] { post->SetParent({}); },
                 [&] { CreateEmpty("Lost", {.parent = post}); }, [&] { foreign->Destroy(); },
                 [&] { foreign->SetActive(false); }, [&] { foreign->SetName("B"); },
                 [&] { foreign->Get<Witness>()->Destroy(); },
                 [&] { foreign->Get<Witness>()->SetEnabled(false); }})
            EXPECT_THROW(attempt(), std::exception);
        EXPECT_TRUE(post->Get<Witness>()->Start([]() -> Routine { co_await Seconds(9); }()).IsDone());
    });
    for (Yard* it : {&game, &other}) {
        it->Step();
        it->Check();
    }
}

TEST(Torture, NoDelayHoldsUpTheOthers) {
    int calls = 0;
    Yard game;
    game.Do([&] {
        *plan = [&](Witness& me, Place at) {
            if (at == Place::Message)
                me.CancelDelays(&Witness::Tick);
            calls += at == Place::Listener;
        };
        Witness& witness = *CreateEmpty("A")->Add<Witness>();
        // NaN compares false with every number, and a zero interval is due again at once; neither
        // may keep Stop from running at 0.05. The plan then cancels the ticks, halfway through the
        // run.
        witness.Delay(std::nanf(""), &Witness::Tick);
        witness.Repeat(0.01f, 0, &Witness::Tick);
        witness.Delay(0.05f, &Witness::Stop);
    });
    game.Run(0.1f);
    EXPECT_THAT(calls, testing::AllOf(testing::Ge(4), testing::Le(6)));
}

TEST(Torture, WhoCreatesGetsTheComponentHeAskedFor) {
    Yard game;
    game.Do([&] {
        const Ref<SceneObject> original = CreateEmpty("A");
        original->Add<Witness>();
        const Ref<Witness> second = original->Add<Witness>();
        // The first of the copy leaves in its own hook, or takes the whole copy along.
        for (const bool takesAll : {false, true}) {
            bool isFirst = true;
            *plan = [&](Witness& me, Place at) {
                if (at == Place::Created && std::exchange(isFirst, false))
                    takesAll ? me.object.Destroy() : me.Destroy();
            };
            // The result must be the copy of the second component, though the first has just left,
            // and empty when the whole copy is gone.
            EXPECT_EQ(bool(Create(second)), !takesAll);
        }
        *plan = nullptr;
    });
}

}  // namespace

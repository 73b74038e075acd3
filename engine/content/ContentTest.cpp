/*
 * Feeds small content files through templates, scenes and background loads, and checks the objects
 * and logged errors that come out. The fixture writes a layer table and two templates, and
 * registers Lamp as the component that the files may use. The tests add scenes of their own, then
 * act on the game inside game.Do. Where errors are expected, TakeErrors fetches them.
 */
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/testing/TestGame.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

enum class Fuel { Coal, Gas };

/// Has a field of each kind.
class Lamp : public Component {
public:
    // The names given here are the keys that the JSON below uses. light is left out, so it only
    // shows what the Light methods did.
    static void Describe(ClassOf<Lamp>& it) {
        it.Field("power", &Lamp::power);
        it.Field("fuel", &Lamp::fuel);
        it.Field("next", &Lamp::next);
        it.Field("posts", &Lamp::posts);
        it.Field("manual", &Lamp::manual);
        it.Event("Lit", &Lamp::Lit);
        // The casts pick one overload each. Both go under one name, and the value in an event's
        // entry decides which is meant: "value": 2 needs the one with a float.
        it.Method("Light", static_cast<void (Lamp::*)()>(&Lamp::Light));
        it.Method("Light", static_cast<void (Lamp::*)(float)>(&Lamp::Light));
    }

    float power = 1;
    Fuel fuel = Fuel::Coal;
    Ref<Lamp> next;
    std::vector<Ref<SceneObject>> posts;
    TextAsset manual;
    Event<> Lit;
    float light = 0;

    // Goes through the other overload, so that Lit is raised either way. With power 5, light
    // becomes 5.
    void Light() { Light(power); }
    void Light(float strength) {
        light = strength;
        Lit.Raise();
    }
};

class ContentOfGame : public testing::Test {
protected:
    ContentOfGame() : game(Classes()) {
        game.Write("layers.json", R"({"Ground": 12})");
        // Arm has two lamps, of power 1 by default and 9, so a test can tell which one a reference
        // found. Lighting the post's own lamp calls Light(2) on Arm's first one.
        game.Write("templates/street/Post.json", R"({
            "layer": "Ground",
            "components": {"Lamp": {"power": 3, "next": "Arm", "Lit": [{"object": "Arm", "method": "Light", "value": 2}]}},
            "children": [{"name": "Arm", "position": [0, 4, 0], "components": {"Lamp": {}, "Lamp#2": {"power": 9}}}]})");
        // Overrides some of what Post has and leaves the rest: power goes from 3 to 5, Arm rises
        // from 4 to 6 and loses its second lamp, while the layer, "next" and "Lit" are inherited.
        game.Write("templates/Tall post.json", R"({
            "template": "Post", "scale": 2,
            "components": {"Lamp": {"power": 5}},
            "change": {"Arm": {"position": [0, 6, 0], "components": {"Lamp#2": {"remove": true}}}},
            "children": [{"name": "Sign"}]})");
    }
    // Called in the initializer list while game is still being made, so it must not touch that
    // member.
    static ClassList Classes() {
        ClassList classes;
        classes.Add<Lamp>();
        return classes;
    }

    TestGame game;
};

TEST_F(ContentOfGame, ATemplateBuildsUponAnother) {
    game.Do([&] {
        const Ref<SceneObject> post = Create(*Template("Tall post"), {.position = Vector3{1, 0, 0}});
        EXPECT_EQ(post->Name(), "Tall post(Clone)");
        // "Ground" is 12 in layers.json, and the layer comes from Post, as "Tall post" names none.
        EXPECT_EQ(post->layer, 12);
        EXPECT_EQ(post->transform.LocalScale(), Vector3::One * 2);
        EXPECT_TRUE(post->FindChild("Sign"));
        const Ref<SceneObject> arm = post->FindChild("Arm");
        // x is the 1 given to Create. y is Arm's changed height times the scale of its parent, 6 *
        // 2 = 12; without the change it would be 4 * 2 = 8.
        EXPECT_TRUE(IsNear(arm->transform.Position(), {1, 12, 0}));
        EXPECT_EQ(arm->GetAll<Lamp>().size(), 1u);

        const Ref<Lamp> lamp = post->Get<Lamp>();
        EXPECT_EQ(lamp->power, 5);
        // A reference within the template has to lead to the Arm of this copy, not to the
        // template's own.
        EXPECT_EQ(lamp->next, arm->Get<Lamp>());
        // Sets this lamp's light to its power and raises Lit, whose entry from Post then calls
        // Light(2) on Arm's lamp.
        lamp->Light();
        EXPECT_EQ(lamp->next->light, 2);

        // What is written to the template counts for later copies.
        Template("Tall post")->Get<Lamp>()->power = 7;
        // Templates keeps the object it has built, so the 7 is still there at the next call. Post
        // is an object of its own and keeps its 3.
        EXPECT_EQ(Create(Template("Tall post"))->Get<Lamp>()->power, 7);
        EXPECT_EQ(Template("Post")->Get<Lamp>()->power, 3);
    });
}

TEST_F(ContentOfGame, ScenesReferByPath) {
    // Paths start at the object that has the component: "../B/Arm:Lamp#2" goes up from A, down to
    // B's Arm and takes its second lamp. "/B" starts at the top of the scene and "." is A itself.
    // B comes after A in the file, so references forward must work too.
    game.Write("scenes/street.json", R"({"objects": [
        {"name": "A", "template": "Post", "active": false,
         "components": {"Lamp": {"next": "../B/Arm:Lamp#2", "fuel": "Gas", "posts": ["/B", ".", {"template": "Post"}]}}},
        {"name": "B", "template": "Post"}]})");
    game.Do([&] {
        EXPECT_TRUE(game.Get().scenes.Load("street"));
        const Ref<Lamp> lamp = FindByPath("/A")->Get<Lamp>();
        // 9 belongs to Lamp#2; Arm's first lamp would give 1.
        EXPECT_EQ(lamp->next->power, 9);
        EXPECT_EQ(lamp->fuel, Fuel::Gas);
        // The order counts as well. The last entry is the template itself, not a copy of it.
        EXPECT_THAT(lamp->posts, ElementsAre(FindByName("B"), FindByPath("/A"), Template("Post")));
        EXPECT_FALSE(lamp->object.IsActive());
    });
}

TEST_F(ContentOfGame, EachMistakeIsNamedAndTheRestLoads) {
    // Each row is pasted into the object "Bad", between "Empty", which has no components, and
    // "Good". The message is a part of the last error that the row has to log.
    const struct {
        const char* lamp;
        const char* message;
    } cases[] = {
        {R"("components": {"Lamp": {"powr": 3}})", "/Bad:Lamp, powr: Lamp has no such field"},
        {R"("components": {"Lamp": {"power": "much"}})", R"(/Bad:Lamp, power: expected a number, found "much")"},
        {R"("components": {"Lamp": {"power": 1e99}})", "/Bad:Lamp, power: expected a number that fits"},
        {R"("components": {"Lamp": {"fuel": "Wood"}})", "/Bad:Lamp, fuel: "},
        {R"("components": {"Lamp": {"next": "../Nobody"}})", "/Bad:Lamp, next: there is no object at ../Nobody"},
        {R"("components": {"Lamp": {"next": "/Empty"}})", "/Bad:Lamp, next: /Empty is no Lamp"},
        {R"("components": {"Lamp": {"posts": ["/Empty", 7]}})", "/Bad:Lamp, posts, entry 2: "},
        {R"("components": {"Lamp": {"Lit": [{"object": "/Empty", "method": "Light"}]}})", "/Empty has no method Light"},
        {R"("components": {"Lamp": {"Lit": [{"object": "/Nobody"}, {"object": "/Empty", "method": "Light"}]}})", "entry 2: /Empty has"},
        {R"("components": {"Lamp": {"Lit": [{"method": "Light", "value": "x"}]}})", "/Bad:Lamp: Light takes other values"},
        {R"("components": {"Lamp": {"manual": "lamp.txt"}})", "/Bad:Lamp, manual: there is no texts/lamp.txt"},
        {R"("components": {"Lantern": {}})", "/Bad, Lantern: there is no such component"},
        {R"("components": {"Lamp#3": {}})", "/Bad, Lamp#3: "},
        {R"("components": [])", "/Bad: expected components"},
        {R"("positon": [1, 2, 3])", "/Bad, positon: objects have no such key"},
        {R"("position": [1, 2])", "/Bad, position: expected a list of 3 numbers"},
        {R"("position": [1, 2, "NaN"])", "/Bad, position: expected finite numbers"},
        {R"("layer": "Cellar")", "/Bad, layer: expected a layer"},
        {R"("template": "Missing")", "there is no template Missing"},
        {R"("template": "Post", "change": {"Leg": {}})", "/Bad has no child Leg"},
        {R"("children": [{"name": "Deep", "tag": 3}])", "/Bad/Deep, tag: expected text, found 3"},
    };
    // The distance of it from the start of the array is the row's index, which names the file:
    // "0.json", "1.json" and so on. This works only because it is a reference; a copy would lie
    // elsewhere.
    for (const auto& it : cases)
        game.Write("scenes/" + std::to_string(&it - cases) + ".json",
                   R"({"objects": [{"name": "Empty"}, {"name": "Bad", )" + std::string(it.lamp) +
                       R"(}, {"name": "Good", "components": {"Lamp": {"power": 8}}}]})");
    game.Do([&] {
        for (const auto& it : cases) {
            const std::string name = std::to_string(&it - cases);
            // A mistake in a field is logged but does not fail the load; only a missing scene or
            // an exception on the way does.
            EXPECT_TRUE(game.Get().scenes.Load(name));
            const std::vector<std::string> errors = game.TakeErrors();
            // Stops here when nothing was logged, since back() on an empty vector is undefined.
            ASSERT_FALSE(errors.empty()) << it.lamp;
            EXPECT_THAT(errors.back(), HasSubstr(it.message));
            EXPECT_THAT(errors.back(), HasSubstr("scenes/" + name + ".json"));
            // Good comes after Bad in the file, so its 8 shows that reading went on past the
            // mistake.
            EXPECT_EQ(FindByName("Good")->Get<Lamp>()->power, 8);
        }
    });
}

TEST_F(ContentOfGame, BrokenFilesLeaveTheOldSceneAlone) {
    game.Write("scenes/street.json", R"({"objects": [{"name": "A"}]})");
    // The closing brackets are missing, so this fails as JSON, before any scene is touched.
    game.Write("scenes/torn.json", R"({"objects": [{"name": "A")");
    game.Write("templates/Egg.json", R"({"template": "Hen"})");
    game.Write("templates/Hen.json", R"({"children": [{"template": "Egg"}]})");
    game.Do([&] {
        game.Get().scenes.Load("street");
        // The two fail at different places: "torn" in Content::Read, "nowhere" already in FileOf.
        EXPECT_FALSE(game.Get().scenes.Load("torn"));
        EXPECT_FALSE(game.Get().scenes.Load("nowhere"));
        EXPECT_EQ(game.Get().scenes.Active().Name(), "street");
        EXPECT_TRUE(FindByName("A"));
        // Exactly two errors in this order, so loading "street" must have logged none.
        EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("torn.json"), "There is no scene nowhere"));
        // Only the inner request for Egg, made while Hen is read, comes back empty. The outer Egg
        // is still built.
        EXPECT_TRUE(Template("Egg"));
        EXPECT_THAT(game.TakeErrors().front(), HasSubstr("Egg builds upon Hen builds upon Egg"));
    });
}

TEST_F(ContentOfGame, ScenesComeAndGo) {
    // For "one" the text is {"objects": [{"name": "one"}]}, so finding an object by name tells
    // whether its scene is open.
    for (const std::string name : {"one", "two", "three"})
        game.Write("scenes/" + name + ".json", R"({"objects": [{"name": ")" + name + R"("}]})");
    std::vector<std::string> loaded;
    Scenes& scenes = game.Get().scenes;
    scenes.Loaded.Listen([&](const Scene& scene, SceneMode) { loaded.push_back(scene.Name()); });
    game.Do([&] {
        // Has to outlast the replacing load of "three" at the end.
        CreateEmpty("Keeper")->Persist();
        scenes.Load("one");
        // A value other than the usual 1 shows which loads reset it: adding "two" must not,
        // replacing by "three" must.
        game.Get().clock.scale = 0;
        scenes.Load("two", SceneMode::Add);
        EXPECT_EQ(game.Get().clock.scale, 0);
        EXPECT_EQ(scenes.Active().Name(), "one");
        EXPECT_TRUE(FindByName("one") && FindByName("two"));
        scenes.Unload("two");
        // The second call finds no such scene and has to do nothing.
        scenes.Unload("two");
        EXPECT_FALSE(FindByName("two"));

        const Load load = scenes.LoadInBackground("three");
        // Holds even if the file has been read already, since only Loads::Finish sets the flag.
        EXPECT_FALSE(load.IsDone());
        EXPECT_TRUE(FindByName("one"));
        // There is no such file, so the handle has no state and counts as failed at once.
        EXPECT_TRUE(scenes.LoadInBackground("four").HasFailed());
        game.TakeErrors();
    });
    // The waiting load comes in during this frame, so the checks on "three" must follow it.
    game.Step();
    game.Do([&] {
        EXPECT_TRUE(FindByName("three") && FindByName("Keeper"));
        EXPECT_FALSE(FindByName("one"));
        EXPECT_EQ(game.Get().clock.scale, 1);
        // Once per scene and in order; "four" never got as far as the event.
        EXPECT_THAT(loaded, ElementsAre("one", "two", "three"));
    });
}

}  // namespace

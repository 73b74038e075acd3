/*
 * Judges the view by its pictures: a test changes objects inside game.Do, takes a picture and
 * compares the colours of two of its pixels, while the last test reads the logged errors instead.
 * Without a screen the tests are skipped.
 */
#include "engine/look/SceneView.h"

#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/look/Screen.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Classes.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Shape.h"
#include "engine/testing/TestGame.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// A red ball before a camera, in the dark, and a blue box half way to its right edge that is hidden.
constexpr const char* Yard = R"({"objects": [
    {"name": "Camera", "components": {"Camera": {"fieldOfView": 90}}},
    {"name": "Night", "components": {"Surroundings": {
        "skyTop": [0, 0, 0], "skyHorizon": [0, 0, 0], "ground": [0, 0, 0], "clouds": 0, "fog": 0, "bloom": 0}}},
    {"name": "Ball", "position": [0, 0, 4], "components": {
        "Shape": {"solid": "Sphere", "colour": [1, 0, 0], "glow": 1}}},
    {"name": "Box", "position": [2, 0, 4], "active": false, "components": {
        "Shape": {"size": [1, 2, 1], "colour": [0, 0, 1], "glow": 1}}}
]})";

class Views : public testing::Test {
protected:
    void SetUp() override {
        if (!OpenScreen())
            GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
        renderer = std::make_unique<Renderer>();
        game.Write("scenes/Yard.json", Yard);
        game.Do([&] {
            view = std::make_unique<SceneView>(*renderer);
            Game::Current()->scenes.Load("Yard");
        });
    }
    // The view goes inside the game, whose screen its destructor uses, and before the renderer,
    // which must outlive it. After a skipped SetUp it is null, and reset does nothing.
    void TearDown() override {
        game.Do([&] { view.reset(); });
    }

    /// The colours at the middle, and half way to the right edge.
    std::string Colours() {
        const Image picture = view->Picture(*FindFirst<Camera>(), 64, 64);
        std::string colours;
        // At 90 degrees, a square picture reaches 4 to each side at distance 4. Pixel 48 is 16 of
        // 32 from the middle, so it looks at x 2, where the box stands.
        for (const int x : {32, 48}) {
            const Pixel pixel = picture.At(x, 32);
            colours += pixel.r > 100 ? "red " : pixel.b > 100 ? "blue " : "black ";
        }
        return colours;
    }

    static ClassList Classes() {
        ClassList classes;
        AddScenery(classes);
        return classes;
    }

    // Declared first, so it is destroyed last, after the view and the renderer.
    TestGame game{Classes()};
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<SceneView> view;
};

TEST_F(Views, FollowTheScene) {
    game.Do([&] {
        EXPECT_EQ(Colours(), "red black ");
        const Ref<SceneObject> ball = FindByName("Ball"), box = FindByName("Box", Inactive::Include);
        box->SetActive(true);
        EXPECT_EQ(Colours(), "red blue ");
        ball->transform.SetPosition({0, 3, 4});
        EXPECT_EQ(Colours(), "black blue ");
        ball->transform.SetPosition({0, 0, 4});
        ball->Get<Shape>()->colour = {0, 0, 1};
        EXPECT_EQ(Colours(), "blue blue ");
        // Only the shape is off, not its object, so the box can still be seen once it is the
        // ball's child.
        ball->Get<Shape>()->SetEnabled(false);
        EXPECT_EQ(Colours(), "black blue ");
        box->SetParent(ball);
        // The box is 2 to the right of the ball, so it comes to x 0, the middle.
        ball->transform.SetPosition({-2, 0, 4});
        EXPECT_EQ(Colours(), "blue black ") << "moved by its parent";
        // The box goes with its parent, and the picture shows it at once, without a step between.
        ball->Destroy();
        EXPECT_EQ(Colours(), "black black ");
    });
    game.Step();
    game.Do([&] {
        view.reset();
        Game::Current()->scenes.Load("Yard");
        // Made after the scene is loaded, the reverse of SetUp, so it has to find objects that
        // were there already.
        view = std::make_unique<SceneView>(*renderer);
        EXPECT_EQ(Colours(), "red black ") << "what was there before the view";
    });
}

TEST_F(Views, ShowWhatIsHeldBeforeAWallThatItSticksIn) {
    game.Do([&] {
        const Ref<SceneObject> ball = FindByName("Ball"), box = FindByName("Box", Inactive::Include);
        // Before the box at 4 and wide enough for both pixels: the line through pixel 48 crosses
        // distance 2 at x 1, within a width of 8.
        ball->transform.SetPosition({0, 0, 2});
        ball->Get<Shape>()->size = {8, 8, 1};
        box->SetActive(true);
        EXPECT_EQ(Colours(), "red red ");
        Camera& camera = *FindFirst<Camera>();
        camera.held = {box};
        camera.heldNearness = 0.2f;
        EXPECT_EQ(Colours(), "red blue ");
        // Still held, but hidden again, so it is the nearness that brings the box forward.
        camera.heldNearness = 1;
        EXPECT_EQ(Colours(), "red red ");
    });
}

TEST_F(Views, TellOnceOfAMissingModel) {
    game.Do([&] { CreateEmpty("Thing")->Add<Model>()->name = {"no such model"}; });
    game.Step();
    // A second step gives the error the chance to come twice; the match below allows exactly one.
    game.Step();
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("/Thing")));
}

}  // namespace

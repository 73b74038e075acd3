/*
 * Draws small scenes with panels through the real renderer and reads single pixels back. The
 * fixture makes a renderer, a game and a PanelView, and the view is handed to the renderer as its
 * one layer. A test puts canvases before the camera inside the game's Do, draws, and compares the
 * pixels at places worked out from the camera's width. At a depth of two metres a metre spans 50
 * pixels, which is where the coordinates in the tests come from.
 */
#include "engine/look/panels/PanelView.h"

#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/look/Heavens.h"
#include "engine/look/Renderer.h"
#include "engine/look/Screen.h"
#include "engine/objects/Create.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Picture.h"

namespace {

constexpr int Size = 200;

/// A game with its panels before a camera at the origin that looks ahead, 90 degrees wide.
class PicturesOfPanels : public testing::Test {
protected:
    // Where no screen can be opened the skip leaves here, so the pointers stay null and the test's
    // body does not run.
    void SetUp() override {
        if (!OpenScreen())
            GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
        renderer = std::make_unique<Renderer>();
        game = std::make_unique<Game>(
            GameSettings{.contentFolder = CONTENT_FOLDER, .dataFolder = folder.Path()});
        renderer->SetHeavens({});
        view = std::make_unique<PanelView>(*renderer);
    }
    // The view goes first, since the renderer must outlive it; the renderer itself goes with the
    // fixture's members. After a skip these pointers are null and the resets do nothing.
    void TearDown() override {
        view.reset();
        game.reset();
    }

    // The picture is square, so the 90 degrees hold for both directions. A lower resolution asks
    // for a coarser picture of the world, while the image read back is addressed by the same
    // coordinates.
    Image Draw(float resolution = 1) {
        Layer* const layers[] = {view.get()};
        Sight sight = Sight::Through({.fieldOfView = 90}, {}, Size, Size);
        sight.quality.resolution = resolution;
        return renderer->Picture(sight, layers);
    }

    /// One metre wide and high, all in one colour.
    static Ref<Canvas> AddCanvas(Vector3 place, Colour colour) {
        const Ref<SceneObject> object = CreateEmpty("Canvas", {.position = place});
        // A size of 100 at a scale of 0.01 makes the one metre.
        object->transform.SetLocalScale(Vector3::One * 0.01f);
        object->Add<Picture>()->SetColour(colour);
        const Ref<Canvas> canvas = object->Add<Canvas>();
        canvas->size = {100, 100};
        return canvas;
    }

    TemporaryFolder folder;
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<Game> game;
    std::unique_ptr<PanelView> view;
};

testing::AssertionResult IsNear(Pixel seen, Colour wanted, int most) {
    const auto far = [&](int part, float share) { return std::abs(float(part) - share * 255) > float(most); };
    if (far(seen.r, wanted.r) || far(seen.g, wanted.g) || far(seen.b, wanted.b))
        return testing::AssertionFailure() << int(seen.r) << " " << int(seen.g) << " " << int(seen.b);
    return testing::AssertionSuccess();
}

TEST_F(PicturesOfPanels, KeepTheirColoursInTheWorld) {
    game->Do([&] {
        // Two metres ahead it fills a quarter of the picture, here its middle one to the right and above.
        const Ref<Canvas> canvas = AddCanvas({0.5f, 0.5f, 2}, {});
        for (const char* name :
             {"plate", "raised", "line", "quiet", "text", "own-deep", "danger", "warning"}) {
            const Colour colour = Panels::Current().theme.ColourOf(name);
            // What changed a line earlier is in the picture.
            canvas->object.Get<Picture>()->SetColour(colour);
            EXPECT_TRUE(IsNear(Draw().At(125, 125), colour, 14)) << name;
        }
        canvas->object.Get<Picture>()->SetColour(Colour{0, 0, 0});
        const Image picture = Draw();
        // Black has the narrowest limit here, as light added on the way to the picture would show
        // in it first. The pixel at 75 lies left of the canvas, which begins at the middle, 100.
        EXPECT_TRUE(IsNear(picture.At(125, 125), {0, 0, 0}, 2));
        EXPECT_FALSE(IsNear(picture.At(75, 125), {0, 0, 0}, 20)) << "the sky";
        canvas->object.SetActive(false);
        EXPECT_FALSE(IsNear(Draw().At(125, 125), {0, 0, 0}, 20));
    });
}

TEST_F(PicturesOfPanels, OverTheWorldHideWhatIsNearerAndStaySharpInACoarsePicture) {
    game->Do([&] {
        // At 0.3 metres the view is only 0.6 metres wide, so this white canvas fills the picture
        // and would hide the black one behind it but for overWorld.
        AddCanvas({0, 0, 0.3f}, {1, 1, 1});
        AddCanvas({0.5f, 0.5f, 2}, {0, 0, 0})->overWorld = 1;
        // Goes to coarse and back again, so that what was set up for one kind of picture must not
        // linger in the next.
        for (const float resolution : {1.0f, 0.25f, 1.0f})
            EXPECT_TRUE(IsNear(Draw(resolution).At(125, 125), {0, 0, 0}, 90)) << resolution;

        const Image coarse = Draw(0.25f);
        // The black canvas ends one metre right of the middle, at column 100 + 50 = 150. Column
        // 149 must be wholly black and 150 already white, which an edge drawn coarse could not
        // give.
        EXPECT_TRUE(IsNear(coarse.At(149, 125), {0, 0, 0}, 1));
        EXPECT_TRUE(IsNear(coarse.At(150, 125), {1, 1, 1}, 40));
    });
}

TEST_F(PicturesOfPanels, LieOverAllElseOnTheScreen) {
    game->Do([&] {
        // This one fills the view from within the world, so red would show if the canvases on the
        // screen were missing.
        AddCanvas({0, 0, 0.3f}, {1, 0, 0});
        AddCanvas({}, {0, 1, 0})->onScreen = true;
        const Ref<Canvas> later = AddCanvas({}, {0.2f, 0.4f, 0.6f});
        later->onScreen = true;
        EXPECT_TRUE(IsNear(Draw().At(100, 100), {0.2f, 0.4f, 0.6f}, 1));
        later->object.Destroy();
        EXPECT_TRUE(IsNear(Draw().At(100, 100), {0, 1, 0}, 1));
    });
}

}  // namespace

/*
 * Draws the materials scene and counts coloured pixels, to see that the rival's bar changes with
 * time and that the monitor shows a picture.
 */
#include "engine/content/Scenes.h"
#include "engine/look/Screen.h"
#include "engine/objects/Find.h"
#include "game/GameView.h"
#include "game/gallery/Monitor.h"
#include "game/testing/WholeGame.h"

namespace {

TEST(Gallery, MaterialsMoveAndShowOnTheMonitor) {
    // Declared first, the screen is released last, after the game and the renderer.
    const std::shared_ptr<void> screen = OpenScreen();
    if (!screen)
        GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
    Renderer renderer;
    WholeGame game;
    game.Do([] {
        Game::Current()->scenes.Load("gallery/materials");
        FindByName("Land")->Destroy();  // it would only take time
        gameScreen->quality = {.antialiasing = 0, .shadows = Quality::Shadows::None, .occlusion = false};
    });
    const auto barPixels = [&] {
        long count = 0;
        game.Do([&] {
            const std::unique_ptr<SceneView> view = ViewGame(renderer);
            const Ref<Camera> camera = Camera::Main();
            // The narrow view lets the bar fill more of the small picture, so that its change is
            // worth many pixels.
            camera->fieldOfView = 10;
            camera->transform.LookAt(FindByPath("/Rival/Bar")->transform.Position());
            const auto isOrange = [](Pixel pixel) { return pixel.r > 200 && pixel.b < 100; };
            count = std::ranges::count_if(camera->Picture(128, 64)->Pixels(), isOrange);

            const auto isTeal = [](Pixel pixel) { return pixel.g > pixel.r + 60; };
            EXPECT_GT(std::ranges::count_if(FindFirst<Monitor>()->camera->target->Read().Pixels(), isTeal),
                      100);
        });
        return count;
    };
    game.Run(1.25f);
    const long full = barPixels();
    game.Run(2.5f);
    // The second picture is taken 2.5 seconds later. The margin of 100, out of 128 * 64 = 8192
    // pixels, keeps a few stray ones from passing for a change.
    EXPECT_GT(full, barPixels() + 100);
}

}  // namespace

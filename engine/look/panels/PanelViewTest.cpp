#include "engine/look/panels/PanelView.h"

#include <backend/PixelBufferDescriptor.h>
#include <filament/Camera.h>
#include <filament/Engine.h>
#include <filament/Renderer.h>
#include <filament/Scene.h>
#include <filament/View.h>
#include <filament/Viewport.h>
#include <gtest/gtest.h>
#include <math/mat4.h>
#include <utils/EntityManager.h>

#include "engine/Game.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/look/Graphics.h"
#include "engine/look/Screen.h"
#include "engine/objects/Create.h"
#include "engine/panels/Classes.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"

/// The graphics driver never frees some of its memory, and unloads itself before leaks are looked for.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libGLX_mesa\nleak:<unknown module>\n";
}

namespace {

constexpr int Size = 200;

/// A game with its panels before a camera at the origin that looks ahead, 90 degrees wide.
class PicturesOfPanels : public testing::Test {
protected:
    void SetUp() override {
        if (!OpenScreen())
            GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
        screen = OpenScreen();
        engine = &StartGraphics();
        renderer = engine->createRenderer();
        scene = engine->createScene();
        view = engine->createView();
        eye = engine->getEntityManager().create();
        camera = engine->createCamera(eye);
        view->setScene(scene);
        view->setCamera(camera);
        view->setSampleCount(4);  // as the renderer has it; with fewer the software driver shows noise
        view->setViewport({0, 0, Size, Size});
        camera->setProjection(90, 1, 0.1, 100);
        // The library's cameras look along -z, and its space has x on the left.
        camera->setModelMatrix(filament::math::mat4f(filament::math::float4{-1, 1, -1, 1}));
        game = std::make_unique<Game>(
            GameSettings{.contentFolder = CONTENT_FOLDER, .dataFolder = folder.Path()});
        game->Do([&] { panels = std::make_unique<PanelView>(*engine, *scene); });
    }
    void TearDown() override {
        if (!engine)
            return;
        panels.reset();
        game.reset();
        engine->destroy(view);
        engine->destroyCameraComponent(eye);
        engine->destroy(scene);
        engine->destroy(renderer);
        filament::Engine::destroy(&engine);
    }

    Image Draw() {
        panels->Prepare(Size, Size);
        std::vector<Pixel> pixels(std::size_t{Size} * Size);
        filament::SwapChain* film = engine->createSwapChain(Size, Size);
        bool isDone = false;
        const auto done = [](void*, std::size_t, void* isDone) { *static_cast<bool*>(isDone) = true; };
        renderer->beginFrame(film);
        renderer->render(view);
        panels->DrawOver(*renderer);
        using namespace filament::backend;
        renderer->readPixels(
            0, 0, Size, Size,
            PixelBufferDescriptor(pixels.data(), pixels.size() * sizeof(Pixel), PixelDataFormat::RGBA,
                                  PixelDataType::UBYTE, done, &isDone));
        renderer->endFrame();
        while (!isDone)
            engine->flushAndWait();
        engine->destroy(film);
        Image picture(Size, Size);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x)
                picture.At(x, y) = pixels[std::size_t(Size - 1 - y) * Size + x];
        return picture;
    }

    static Ref<Canvas> AddCanvas(Vector3 place, bool onScreen) {
        const Ref<SceneObject> object = CreateEmpty("Canvas", {.position = place});
        object->transform.SetLocalScale(Vector3::One * 0.01f);
        const Ref<Canvas> canvas = object->Add<Canvas>();
        canvas->size = {100, 100};
        canvas->onScreen = onScreen;
        return canvas;
    }

    std::shared_ptr<void> screen;
    filament::Engine* engine = nullptr;
    filament::Renderer* renderer = nullptr;
    filament::Scene* scene = nullptr;
    filament::View* view = nullptr;
    filament::Camera* camera = nullptr;
    utils::Entity eye;
    TemporaryFolder folder;
    std::unique_ptr<Game> game;
    std::unique_ptr<PanelView> panels;
};

::testing::AssertionResult IsNear(Pixel seen, Pixel wanted, int most) {
    if (std::abs(seen.r - wanted.r) <= most && std::abs(seen.g - wanted.g) <= most &&
        std::abs(seen.b - wanted.b) <= most)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << int(seen.r) << " " << int(seen.g) << " " << int(seen.b);
}

TEST_F(PicturesOfPanels, ShowColoursWhereTheyBelong) {
    game->Do([&] {
        // One metre wide, two metres ahead: a quarter of the picture, its middle to the right and above.
        const Ref<Canvas> inWorld = AddCanvas({0.5f, 0.5f, 2}, false);
        inWorld->object.Add<Picture>()->SetColour(Colour{1, 0, 0});
        Image picture = Draw();
        const Pixel red = picture.At(125, 125);
        EXPECT_GT(red.r, 200);
        EXPECT_LT(red.g, 100);
        EXPECT_TRUE(IsNear(picture.At(75, 125), {0, 0, 0}, 2));
        EXPECT_TRUE(IsNear(picture.At(125, 75), {0, 0, 0}, 2));

        // What changed a line earlier is in the picture.
        inWorld->object.Get<Picture>()->SetColour(Colour{0, 0, 1});
        EXPECT_GT(Draw().At(125, 125).b, 200);
        inWorld->object.SetActive(false);
        EXPECT_TRUE(IsNear(Draw().At(125, 125), {0, 0, 0}, 2));
    });
}

TEST_F(PicturesOfPanels, ThoseOnTheScreenLieOverAllElse) {
    game->Do([&] {
        const Ref<Canvas> inWorld = AddCanvas({0, 0, 0.3f}, false);
        inWorld->object.Add<Picture>()->SetColour(Colour{1, 0, 0});
        for (const Colour colour : {Colour{0, 1, 0}, Colour{0.2f, 0.4f, 0.6f}}) {
            const Ref<SceneObject> part = CreateEmpty("Part", {.parent = AddCanvas({}, true)->object});
            const Ref<Box> box = part->Add<Box>();
            box->SetSize({50, 100});
            box->x = Horizontal::Right;
            part->Add<Picture>()->SetColour(colour);
        }
        const Image picture = Draw();
        EXPECT_TRUE(IsNear(picture.At(150, 100), {51, 102, 153}, 1))
            << "the later one, in exactly its colour";
        EXPECT_GT(picture.At(50, 100).r, 200);
    });
}

}  // namespace

#include "engine/look/Renderer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/look/Screen.h"

// The last, as it turns common words into macros.
#include <X11/Xlib.h>
#include <X11/Xutil.h>

/// The graphics driver never frees some of its memory, and unloads itself before leaks are looked for.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libGLX_mesa\nleak:<unknown module>\n";
}

namespace {

const std::filesystem::path Models = CONTENT_FOLDER "/models";

/// A dark world without haze, in which colours stay what they are.
constexpr Air Clear{.skyTop = {0, 0, 0},
                    .skyHorizon = {0, 0, 0},
                    .ground = {0, 0, 0},
                    .clouds = 0,
                    .sunHaze = 0,
                    .fog = 0,
                    .bloom = 0,
                    .occlusion = 0,
                    .contrast = 1,
                    .saturation = 1};
constexpr Surface Red{.colour = {1, 0, 0}, .glow = 1};
constexpr Surface Blue{.colour = {0, 0, 1}, .glow = 1};

Matrix At(float x, float y, float z) {
    return Matrix::Place({x, y, z}, {}, Vector3::One);
}

class Pictures : public testing::Test {
protected:
    void SetUp() override {
        if (!OpenScreen())
            GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
        renderer = std::make_unique<Renderer>(Models);
        renderer->SetAir(Clear);
        renderer->SetSun({.strength = 0}, Vector3::Forward);
    }

    /// 90 degrees wide: a thing 4 m ahead and 2 m to the left is half way to the left edge.
    Image Picture(const Matrix& place = {}) { return renderer->Picture({.fieldOfView = 90}, place, 64, 64); }

    std::unique_ptr<Renderer> renderer;
};

std::string ColourAt(const Image& picture, int x, int y) {
    const Pixel pixel = picture.At(x, y);
    const int most = std::max({pixel.r, pixel.g, pixel.b});
    return most < 30 ? "black" : most == pixel.r ? "red" : most == pixel.g ? "green" : "blue";
}

TEST_F(Pictures, ShowThingsWhereTheyAre) {
    const auto left = renderer->AddSolid(Solid::Box, Red), above = renderer->AddSolid(Solid::Sphere, Blue);
    renderer->SetPlace(left, At(-2, 0, 4));
    renderer->SetPlace(above, At(0, 2, 4));
    Image picture = Picture();
    EXPECT_EQ(ColourAt(picture, 16, 32), "red");
    EXPECT_EQ(ColourAt(picture, 48, 32), "black");
    EXPECT_EQ(ColourAt(picture, 32, 48), "blue");
    EXPECT_EQ(ColourAt(picture, 32, 16), "black");

    // From behind, left and right change places.
    EXPECT_EQ(ColourAt(Picture(Matrix::Place({0, 0, 8}, Quaternion::Euler(0, 180, 0), Vector3::One)), 48, 32),
              "red");

    renderer->SetPlace(left, At(2, 0, 4));
    renderer->SetShown(above, false);
    picture = Picture();
    EXPECT_EQ(ColourAt(picture, 48, 32), "red");
    EXPECT_EQ(ColourAt(picture, 32, 48), "black");

    renderer->SetShown(above, true);
    renderer->Remove(left);
    picture = Picture();
    EXPECT_EQ(ColourAt(picture, 48, 32), "black");
    EXPECT_EQ(ColourAt(picture, 32, 48), "blue");
}

TEST_F(Pictures, AreLitFromWhereTheLightIs) {
    renderer->SetPlace(renderer->AddSolid(Solid::Sphere, {}), Matrix::Place({0, 0, 4}, {}, Vector3::One * 5));
    const auto brightness = [&](int x, int y) { return int(Picture().At(x, y).g); };
    renderer->SetSun({.strength = 5}, {1, 0, 0.3f});
    EXPECT_GT(brightness(16, 32), brightness(48, 32) + 50) << "sun from the left";
    renderer->SetSun({.strength = 5}, {0, -1, 0.3f});
    EXPECT_GT(brightness(32, 48), brightness(32, 16) + 50) << "sun from above";

    renderer->SetSun({.strength = 0}, Vector3::Forward);
    const auto lamp = renderer->AddLamp({.strength = 20, .angle = 60});
    renderer->SetPlace(lamp, Matrix::Place({4, 0, 0}, Quaternion::Look({-1, 0, 1}), Vector3::One));
    EXPECT_GT(brightness(44, 32), brightness(20, 32) + 50) << "lamp on the right";
    renderer->SetPlace(lamp, Matrix::Place({4, 0, 0}, Quaternion::Look({1, 0, -1}), Vector3::One));
    EXPECT_LT(brightness(44, 32), 30) << "lamp turned away";
}

TEST_F(Pictures, HaveShadowsInAWideWorld) {
    renderer->SetPlace(renderer->AddSolid(Solid::Plane, {}), Matrix::Place({}, {}, Vector3::One * 1500));
    renderer->SetPlace(renderer->AddSolid(Solid::Box, {}),
                       Matrix::Place({0, 0.9f, 14}, {}, {0.8f, 1.8f, 0.8f}));
    renderer->SetPlace(renderer->AddSolid(Solid::Box, {}),
                       Matrix::Place({-70, 45, 170}, {}, Vector3::One * 10));
    // A low sun behind the box: its shadow is 5.9 m long and comes toward the viewer.
    renderer->SetSun({.strength = 9}, Quaternion::Euler(17, 180, 0).Forward());
    const Image picture = Picture(At(0, 3, 0));
    const int ninePointFiveMetresAhead = 22;
    EXPECT_LT(picture.At(32, ninePointFiveMetresAhead).g, 60);
    EXPECT_GT(picture.At(48, ninePointFiveMetresAhead).g, 100);
}

TEST_F(Pictures, ShowModelsInTheColourOfTheirSide) {
    renderer->SetSun({.strength = 5}, Vector3::Forward);
    const auto count = [&](Colour accent, auto isWanted) {
        const auto crate = renderer->AddModel("crate", accent);
        renderer->SetPlace(crate, Matrix::Place({0, -0.37f, 1.2f}, {}, Vector3::One));
        const Image picture = Picture();
        renderer->Remove(crate);
        return std::ranges::count_if(picture.Pixels(), isWanted);
    };
    const auto isRed = [](Pixel pixel) { return pixel.r > 2 * pixel.b + 40; };
    const auto isBlue = [](Pixel pixel) { return pixel.b > 2 * pixel.r + 40; };
    EXPECT_GT(count({1, 0.1f, 0}, isRed), 50);
    EXPECT_EQ(count({1, 0.1f, 0}, isBlue), 0);
    EXPECT_GT(count({0, 0.1f, 1}, isBlue), 50);
    EXPECT_EQ(count({0, 0.1f, 1}, isRed), 0);
    EXPECT_THROW(renderer->AddModel("no such model", {}), std::runtime_error);
}

TEST_F(Pictures, ShowTexturesTheRightWayRound) {
    Mesh card;  // turned to the viewer; red at the bottom left, green at the bottom right, blue above
    card.positions = {{-2, -2, 4}, {-2, 2, 4}, {2, 2, 4}, {2, -2, 4}};
    card.normals.assign(4, -Vector3::Forward);
    card.texturePlaces = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    card.corners = {0, 1, 2, 0, 2, 3};
    card.parts = {{.paint = 0, .first = 0, .count = 6}};
    card.paints = {{.colour = {0, 0, 0}, .glow = {1, 1, 1}, .glowTexture = 0}};
    card.textures = {Image(2, 2, {0, 0, 255})};
    card.textures[0].At(0, 0) = {255, 0, 0};
    card.textures[0].At(1, 0) = {0, 255, 0};
    renderer->AddMesh(card);
    const Image picture = Picture();
    EXPECT_EQ(ColourAt(picture, 24, 24), "red");
    EXPECT_EQ(ColourAt(picture, 40, 24), "green");
    EXPECT_EQ(ColourAt(picture, 24, 40), "blue");
}

TEST_F(Pictures, HoldThousandsOfThings) {
    std::vector<Renderer::Thing> things;
    const auto fill = [&] {
        while (things.size() < 20000)
            things.push_back(renderer->AddSolid(Solid::Box, Red));
    };
    EXPECT_THROW(fill(), std::runtime_error);
    EXPECT_GT(things.size(), 4000u);
    for (const Renderer::Thing thing : things)
        renderer->SetPlace(thing, At(0, 0, 4));
    EXPECT_EQ(ColourAt(Picture(), 32, 32), "red");
    for (const Renderer::Thing thing : things)
        renderer->Remove(thing);
    EXPECT_EQ(ColourAt(Picture(), 32, 32), "black");
    EXPECT_NO_THROW(renderer->AddSolid(Solid::Box, Red));
}

TEST_F(Pictures, AllModelsCanBeShown) {
    for (const auto& file : std::filesystem::directory_iterator(Models))
        if (file.path().extension() == ".glb")
            EXPECT_NO_THROW(renderer->AddModel(file.path().stem(), {})) << file.path();
}

TEST_F(Pictures, AppearInAWindowToo) {
    Display* display = XOpenDisplay(nullptr);
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 64, 64, 0, 0, 0);
    XMapWindow(display, window);
    XSync(display, false);
    renderer = std::make_unique<Renderer>(Models, reinterpret_cast<void*>(window));
    renderer->SetAir(Clear);
    renderer->SetPlace(renderer->AddSolid(Solid::Box, Red), At(-2, 0, 4));
    const auto redAt = [&](int x) {
        XImage* copy = XGetImage(display, window, x, 32, 1, 1, AllPlanes, ZPixmap);
        const unsigned long pixel = XGetPixel(copy, 0, 0);
        XDestroyImage(copy);
        return int(pixel >> 16 & 255);
    };
    for (int frame = 0; frame < 1000 && redAt(16) < 100; frame++) {  // the first ones may be left out
        renderer->Draw({.fieldOfView = 90}, {}, 64, 64);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_GT(redAt(16), 100);
    EXPECT_LT(redAt(48), 30);
    renderer.reset();
    XCloseDisplay(display);
}

TEST(Renderer, SaysThatThereAreNoGraphics) {
    const char* display = std::getenv("DISPLAY");
    const std::string kept = display ? display : "";
    setenv("DISPLAY", ":987", 1);
    EXPECT_THROW(Renderer{Models}, std::runtime_error);
    display ? setenv("DISPLAY", kept.c_str(), 1) : unsetenv("DISPLAY");
}

}  // namespace

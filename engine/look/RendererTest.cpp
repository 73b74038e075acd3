/*
 * Draws small scenes and checks the colours of single pixels, so that the whole way from scene
 * objects to the card is tested. Most tests run in a fixture that offers a game, a camera and
 * helpers which name the colours along a row. Pixel rows count upward, and (32, 32) is the middle
 * of a picture. A thing 2 m aside at a distance of 4 m appears 16 pixels from the middle, and the
 * other places follow from that. One test puts a renderer into a real X11 window and reads back
 * what the screen shows.
 */
#include "engine/look/Renderer.h"

#include <filament/Engine.h>

#include <chrono>
#include <thread>

#include "engine/look/TestStudio.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Planet.h"

namespace {
// Named before the X11 headers come in, since they define `None` as a macro and the enumerator
// can't be written after them.
constexpr Lens::Background NoBackground = Lens::Background::None;
}

// The last, as it turns common words into macros.
#include <X11/Xlib.h>
#include <X11/Xutil.h>

using testing::Each;
using testing::HasSubstr;

namespace {

using Pictures = TestStudio;

// Row 48 lies above the middle, where the ball at a height of 2 m is seen, and row 16 below it.
// This also proves that images are not upside down.
TEST_F(Pictures, ShowThingsWhereTheyAre) {
    Do([&] {
        AddShape({-2, 0, 4}, Red);
        AddShape({0, 2, 4}, Blue, Solid::Sphere);
        const Image picture = Picture();
        EXPECT_EQ(Row(picture), "red black black");
        EXPECT_EQ(Row(picture, 48), "black blue black");
        EXPECT_EQ(Row(picture, 16), "black black black");

        // From 8 m the camera looks back at the box from the same distance of 4 m, so the box only
        // changes sides.
        camera->transform.SetPlace({0, 0, 8}, Quaternion::Euler(0, 180, 0));
        EXPECT_EQ(Row(), "black black red") << "from behind, left and right change places";
    });
}

TEST_F(Pictures, AreLitFromWhereTheLightIs) {
    Do([&] {
        AddWhite({0, 0, 4}, Solid::Sphere, Vector3::One * 5);
        // Draws a new picture on each call, so changes to the light count at once.
        const auto brightness = [&](int x, int y) { return int(Picture().At(x, y).g); };
        // The vector is the way the light goes, not where it comes from: toward +x it lights the
        // left side of the ball.
        const Ref<Sun> sun = AddSun({1, 0, 0.3f});
        EXPECT_GT(brightness(16, 32), brightness(48, 32) + 50) << "sun from the left";
        sun->transform.SetRotation(Quaternion::Look({0, -1, 0.3f}));
        EXPECT_GT(brightness(32, 48), brightness(32, 16) + 50) << "sun from above";

        sun->colour = Red;
        const Ref<Sun> second = AddSun({-1, 1, 0.3f});
        second->colour = Blue;
        const Image both = Picture();
        EXPECT_EQ(NameOf(both.At(24, 46)), "red");
        EXPECT_EQ(NameOf(both.At(44, 20)), "blue") << "a second sun from below on the right";
        sun->object.Destroy();
        second->object.Destroy();

        const Ref<Lamp> lamp = CreateEmpty("Lamp", {.position = Vector3{4, 0, 0}})->Add<Lamp>();
        lamp->strength = 20;
        lamp->angle = 60;
        lamp->transform.SetRotation(Quaternion::Look({-1, 0, 1}));
        EXPECT_GT(brightness(44, 32), brightness(20, 32) + 50) << "lamp on the right";
        lamp->transform.SetRotation(Quaternion::Look({1, 0, -1}));
        EXPECT_LT(brightness(44, 32), 30) << "lamp turned away";
    });
}

TEST_F(Pictures, HaveShadowsInAWideWorld) {
    Do([&] {
        const Ref<Shape> ground = AddWhite({}, Solid::Plane, Vector3::One * 1500);
        // The front of the box stands at 13.6 m. Less the 5.9 m of its shadow that is about 7.7 m,
        // so the spot at 9.5 m lies within the shadow.
        const Ref<Shape> box = AddWhite({0, 0.9f, 14}, Solid::Box, {0.8f, 1.8f, 0.8f});
        AddWhite({-70, 45, 170}, Solid::Box, Vector3::One * 10);
        // A low sun behind the box: its shadow is 5.9 m long and comes toward the viewer.
        AddSun(Quaternion::Euler(17, 180, 0).Forward(), 9);
        camera->transform.SetPosition({0, 3, 0});
        const auto isShaded = [&] {
            const Image picture = Picture();
            const int ninePointFiveMetresAhead = 22;
            // Ground beside the shadow must stay bright, or a picture that is dark all over would
            // pass as shaded.
            EXPECT_GT(picture.At(48, ninePointFiveMetresAhead).g, 90);
            return picture.At(32, ninePointFiveMetresAhead).g < 60;
        };
        using Shadows = Quality::Shadows;
        // `Shadows{}` stands for no shadows, as the word `None` is a macro here.
        for (const Shadows shadows : {Shadows{}, Shadows::Low, Shadows::Medium, Shadows::High}) {
            gameScreen->quality.shadows = shadows;
            EXPECT_EQ(isShaded(), shadows != Shadows{}) << int(shadows);
        }
        box->castsShadows = false;
        EXPECT_FALSE(isShaded());
        box->castsShadows = true;
        ground->receivesShadows = false;
        EXPECT_FALSE(isShaded());
    });
}

TEST_F(Pictures, HaveShadowsOfWhatStandsOutsideThem) {
    Do([&] {
        AddWhite({0, 0, 6}, Solid::Box, {40, 40, 0.1f});
        const Ref<Shape> box = AddWhite({}, Solid::Box, Vector3::One * 3);
        // One place is behind the viewer, one to the right of the picture, and one above and
        // behind.
        for (const Vector3 place : {Vector3{0, 0, -6}, {14, 0, 3}, {3, 16, -4}}) {
            box->transform.SetPosition(place);
            // The sun shines from the box toward the middle of the wall, so its shadow has to fall
            // on the pixel that is checked.
            const Ref<Sun> sun = AddSun(Vector3{0, 0, 6} - place);
            box->castsShadows = false;
            // Without its shadow the middle is lit, which shows that the box itself does not stand
            // in the view.
            EXPECT_GT(Picture().At(32, 32).g, 50) << place.x;
            box->castsShadows = true;
            EXPECT_LT(Picture().At(32, 32).g, 10) << place.x;
            sun->object.Destroy();
        }
    });
}

TEST_F(Pictures, HaveShadowsOfSpotLampsWithoutAnySun) {
    Do([&] {
        AddWhite({0, 0, 4.5f}, Solid::Box, {12, 12, 1});
        // Halfway between the lamp at (-4, 0, 0) and the point (0, 0, 4) on the front of the wall,
        // so its shadow covers the middle of the picture.
        AddWhite({-2, 0, 2}, Solid::Box, Vector3::One * 0.6f);
        const Ref<Lamp> lamp = CreateEmpty("Lamp", {.position = Vector3{-4, 0, 0}})->Add<Lamp>();
        lamp->transform.LookAt({0, 0, 4});
        lamp->strength = 150;
        lamp->range = 20;
        lamp->angle = 90;
        EXPECT_GT(Picture().At(32, 32).g, 90);
        lamp->shadows = true;
        const Image picture = Picture();
        EXPECT_LT(picture.At(32, 32).g, 30);
        // Higher up the light passes over the small box, so the wall must stay bright there.
        EXPECT_GT(picture.At(32, 46).g, 90);
    });
}

TEST_F(Pictures, ShowTheSkyAndAreLitByIt) {
    Image sky(64, 32, {0, 255, 0});  // green below; above, red toward -x and blue toward +x
    for (int y = 16; y < 32; y++)
        for (int x = 0; x < 64; x++)
            sky.At(x, y) = x < 32 ? Pixel{255, 0, 0} : Pixel{0, 0, 255};
    game.Write("skies/halves.jpg", sky.ToJpeg());
    game.Write("skies/hall.jpg", Image(8, 4, {0, 0, 255}).ToJpeg());
    Do([&] {
        air->sky = {"halves"};
        const Ref<Shape> ball = AddWhite({0, 0, 4}, Solid::Sphere, Vector3::One * 4);
        // Names the colours at the upper left, the upper right and below the middle. A radius of
        // 28 meets the sky itself, one of 11 the ball.
        const auto around = [&](int radius) {
            const Image picture = Picture();
            return NameOf(picture.At(32 - radius, 32 + radius)) + " " +
                   NameOf(picture.At(32 + radius, 32 + radius)) + " " + NameOf(picture.At(32, 32 - radius));
        };
        EXPECT_EQ(around(28), "red blue green") << "seen";
        EXPECT_EQ(around(11), "red blue green") << "lit";
        ball->metal = 1;
        ball->roughness = 0.1f;
        EXPECT_EQ(around(11), "red blue green") << "mirrored";

        // Fixed colours now light the ball in place of the sky, and after that a second sky does.
        // The last line checks that the first sky is still the one seen behind it.
        air->ambient = Air::Ambient::Colours;
        air->skyTop = air->skyHorizon = air->ground = Red;
        EXPECT_EQ(around(11), "red red red");
        air->lightFrom = {"hall"};
        EXPECT_EQ(around(11), "blue blue blue");
        EXPECT_EQ(around(28), "red blue green");
    });
}

TEST_F(Pictures, LetFarThingsMeltIntoTheHorizon) {
    Do([&] {
        air->skyTop = Green;
        air->skyHorizon = air->ground = Blue;
        air->fog = 0.05f;
        AddShape({-2, 0, 4}, Red);
        // As 100 / 200 equals 2 / 4, it stands at column 48, where the row would show red if the
        // fog did not hide it.
        AddShape({100, 0, 200}, Red)->size = Vector3::One * 50;
        const Image picture = Picture();
        EXPECT_EQ(Row(picture), "red blue blue");
        EXPECT_NEAR(picture.At(48, 32).b, picture.At(32, 32).b, 8);
    });
}

TEST_F(Pictures, ShowSunsAndAPlanetInTheSky) {
    Do([&] {
        // Its light goes toward (2, 0, -4), so the sun is seen the other way, at (-2, 0, 4), which
        // is column 16.
        const Ref<Sun> sun = AddSun({2, 0, -4}, 0.5f);
        sun->colour = Red;
        sun->size = 8;
        const Ref<Planet> planet =
            CreateEmpty("Planet", {.rotation = Quaternion::Look({2, 0, 4})})->Add<Planet>();
        planet->colour = Blue;
        planet->size = 24;
        // Lit from above, so the planet is blue over the middle row and dark under it.
        planet->lightFrom = {0, 1, 0};
        const Image picture = Picture();
        EXPECT_EQ(NameOf(picture.At(16, 32)), "red");
        EXPECT_EQ(NameOf(picture.At(48, 36)), "blue");
        EXPECT_EQ(NameOf(picture.At(48, 28)), "black") << "its night";
        camera->transform.SetRotation(Quaternion::Euler(0, 180, 0));
        EXPECT_EQ(Count(Picture(), "black"), Size * Size);
    });
}

TEST_F(Pictures, ShowARoundSunAlsoAtTheirEdges) {
    Do([&] {
        // Seen at 0.6 m aside for each metre ahead, which is 19 pixels from the middle: column 51,
        // where the height is counted.
        AddSun({-0.6f, 0, -1})->size = 12;
        const Image picture = Picture();
        int width = 0, height = 0;
        for (int i = 0; i < Size; ++i) {
            width += picture.At(i, 32).g > 200;
            height += picture.At(51, i).g > 200;
        }
        // Without this a missing sun would pass, with a width and height of 0.
        EXPECT_GT(width, 5);
        EXPECT_NEAR(width, height, 1);
    });
}

TEST_F(Pictures, ShowModelsInTheColourOfTheirSide) {
    Do([&] {
        // Lets the game find the real models within its own content folder.
        std::filesystem::create_directory_symlink(CONTENT_FOLDER "/models",
                                                  Game::Current()->content.PathOf("models"));
        AddSun(Vector3::Forward);
        const Ref<Model> crate = CreateEmpty("Crate", {.position = Vector3{0, -0.37f, 1.2f}})->Add<Model>();
        crate->name = {"crate"};
        const auto count = [&](Colour accent, auto isWanted) {
            crate->accent = accent;
            return std::ranges::count_if(Picture().Pixels(), isWanted);
        };
        // The margin keeps greys out: a pixel with 200 in each channel would need more than 440 to
        // count as red.
        const auto isRed = [](Pixel pixel) { return pixel.r > 2 * pixel.b + 40; };
        const auto isBlue = [](Pixel pixel) { return pixel.b > 2 * pixel.r + 40; };
        EXPECT_GT(count({1, 0.1f, 0}, isRed), 50);
        EXPECT_EQ(count({1, 0.1f, 0}, isBlue), 0);
        EXPECT_GT(count({0, 0.1f, 1}, isBlue), 50);
        EXPECT_EQ(count({0, 0.1f, 1}, isRed), 0);
        // The accent is blue in the next count, so red pixels prove that a paint set by hand wins
        // over it.
        crate->paints = {{"Accent", {"Flat"}}};
        crate->SetColour("colour", Red, "Accent");
        EXPECT_GT(count(Blue, isRed), 50);
        EXPECT_GT(Count(Picture(), "white"), 20) << "its other paints stay";
    });
}

TEST_F(Pictures, ShowTexturesTheRightWayRound) {
    Do([&] {
        // Turned to the viewer; red at the bottom left, green at the bottom right, blue above.
        Mesh& card = CreateEmpty("Card")->Add<BuiltMesh>()->Edit();
        // Spans columns and rows 16 to 48, so each of the four texture pixels covers 16 by 16,
        // with centres at 24 and 40.
        card.positions = {{-2, -2, 4}, {-2, 2, 4}, {2, 2, 4}, {2, -2, 4}};
        card.texturePlaces = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        card.corners = {0, 1, 2, 0, 2, 3};
        // Black but glowing, so that the texture shows in its own colours without any light.
        card.paints = {{.colour = {0, 0, 0}, .glow = {1, 1, 1}, .glowTexture = 0}};
        Image texture(2, 2, {0, 0, 255});
        texture.At(0, 0) = {255, 0, 0};
        texture.At(1, 0) = {0, 255, 0};
        card.textures = {std::make_shared<Image>(texture)};
        const Image picture = Picture();
        EXPECT_EQ(NameOf(picture.At(24, 24)), "red");
        EXPECT_EQ(NameOf(picture.At(40, 24)), "green");
        EXPECT_EQ(NameOf(picture.At(24, 40)), "blue");
    });
}

TEST_F(Pictures, HoldThousandsOfThings) {
    Do([&] {
        // Twice, since what is given back is not free at once.
        for (const Colour colour : {Red, Blue}) {
            const Ref<SceneObject> crowd = CreateEmpty("Crowd");
            // More things than the renderer takes. The rest must be refused with an error, while
            // those that fit are still drawn.
            for (int i = 0; i < 7100; i++)
                AddShape({0, 0, 4}, colour)->object.SetParent(crowd);
            EXPECT_EQ(Row(), colour == Red ? "black red black" : "black blue black");
            const std::vector<std::string> errors = game.TakeErrors();
            EXPECT_THAT(errors, Each(HasSubstr("too many things")));
            // At least one error has to come, but not one for each thing that was refused.
            EXPECT_THAT(errors.size(), testing::AllOf(testing::Gt(0u), testing::Lt(200u)));
            crowd->Destroy();
        }
        EXPECT_EQ(Row(), "black black black");
    });
}

// Puts each model file into one scene and lets the game go on. No picture is compared.
TEST_F(Pictures, AllModelsCanBeShown) {
    Do([&] {
        std::filesystem::create_directory_symlink(CONTENT_FOLDER "/models",
                                                  Game::Current()->content.PathOf("models"));
        for (const auto& file : std::filesystem::directory_iterator(CONTENT_FOLDER "/models"))
            if (file.path().extension() == ".glb")
                CreateEmpty(file.path().stem())->Add<Model>()->name = {file.path().stem()};
    });
    game.Step();
}

TEST_F(Pictures, AppearInAWindowToo) {
    Display* display = XOpenDisplay(nullptr);
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, Size, Size, 0, 0, 0);
    XMapWindow(display, window);
    // Waits until the server has carried out the requests, so that the window exists before the
    // renderer gets its number.
    XSync(display, false);
    renderer = std::make_unique<Renderer>(reinterpret_cast<void*>(window));
    const auto row = [&] {
        // Asks the X server for the middle row of the window, so it tells what is shown and not
        // what was drawn.
        XImage* copy = XGetImage(display, window, 0, Size / 2, Size, 1, AllPlanes, ZPixmap);
        Image line(Size, 1);
        for (int x = 0; x < Size; x++) {
            const unsigned long pixel = XGetPixel(copy, x, 0);
            // Takes red from the third byte, green from the second and blue from the lowest; the
            // casts drop all higher bits.
            line.At(x, 0) = {std::uint8_t(pixel >> 16), std::uint8_t(pixel >> 8), std::uint8_t(pixel)};
        }
        XDestroyImage(copy);
        return Row(line, 0);
    };
    const auto comesToShow = [&](const std::string& colours) {
        // Stops at the first match and gives up after 3000 steps, which is at least 30 seconds.
        for (int frame = 0; frame < 3000 && row() != colours; frame++) {  // many may be left out
            game.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        EXPECT_EQ(row(), colours);
    };

    Do([&] {
        view->width = view->height = Size;
        AddShape({-2, 0, 4}, Red);
    });
    comesToShow("red black black");
    Do([&] {
        // Draws second and has no background, so the red box of the first camera stays visible.
        // The 50 m between the cameras keep the things of one out of the view of the other.
        const Ref<Camera> above = CreateEmpty("Above", {.position = Vector3{0, 50, 0}})->Add<Camera>();
        above->fieldOfView = 90;
        above->order = 1;
        above->background = NoBackground;
        AddShape({2, 50, 4}, Blue);
        gameScreen->quality.resolution = 0.5f;
    });
    comesToShow("red black blue");
    Do([&] { camera->SetEnabled(false); });
    // Also checks that the window is cleared, as the red of earlier frames would stay otherwise.
    comesToShow("black black blue");

    Do([&] {
        // Monitors draw into textures in the same steps as the window. If both shared one count of
        // unfinished frames, the window could be left out.
        for (int monitor = 0; monitor < 2; monitor++)
            CreateEmpty("Monitor")->Add<Camera>()->target = std::make_shared<LiveTexture>(Image(8, 8));
    });
    for (int frame = 0; frame < 8; frame++) {
        Do([&] { camera->SetEnabled(frame % 2 == 0); });
        // With the card idle before each step, none of the frames may be left out. The picture
        // changes every time, so a missing frame would show the colours of the one before.
        renderer->Library().flushAndWait();
        game.Step();
        renderer->Library().flushAndWait();
        EXPECT_EQ(row(), frame % 2 == 0 ? "red black blue" : "black black blue")
            << "a card that keeps up shows every frame, also beside monitors";
    }

    // The view and the renderer must go before the display is closed, because the window goes with
    // it.
    game.Do([&] { view.reset(); });
    renderer.reset();
    XCloseDisplay(display);
}

TEST(Renderer, SaysThatThereAreNoGraphics) {
    const char* display = std::getenv("DISPLAY");
    // Copied, since `setenv` may change the text that `getenv` points to. At the end the old value
    // comes back, or none if there was none, so that later tests find their screen.
    const std::string kept = display ? display : "";
    setenv("DISPLAY", ":987", 1);
    EXPECT_THROW(Renderer(), std::runtime_error);
    display ? setenv("DISPLAY", kept.c_str(), 1) : unsetenv("DISPLAY");
}

}  // namespace

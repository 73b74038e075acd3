#include "engine/look/TestStudio.h"
#include "engine/scenery/Lamp.h"

namespace {

class PlainPictures : public TestStudio {
protected:
    Image PictureAs(bool isPlain) {
        view.reset();
        renderer->SetPlain(isPlain);
        view = std::make_unique<SceneView>(*renderer);
        return Picture();
    }
};

TEST_F(PlainPictures, ShowNearlyTheColoursOfFullOnes) {
    Do([&] {
        AddSun({0, 0, 1}, 3);
        AddWhite({-2, 0, 4}, Solid::Box, Vector3::One)->colour = {0.8f, 0.5f, 0.3f};
        AddShape({0, 0, 4}, {0.2f, 0.6f, 0.9f});
        AddShape({0, 0, 9}, Red);
        AddShape({2, 0, 4}, Green)->material = {"Flat"};
        for (const Camera::Output output : {Camera::Output::Window, Camera::Output::Nowhere}) {
            camera->output = output;
            const Image full = PictureAs(false), plain = PictureAs(true);
            for (const int x : {14, 32, 48, 62}) {
                const Pixel is = plain.At(x, 32), should = full.At(x, 32);
                EXPECT_LT(std::max({std::abs(is.r - should.r), std::abs(is.g - should.g),
                                    std::abs(is.b - should.b)}),
                          45)
                    << x;
            }
        }
    });
}

TEST_F(PlainPictures, HaveLikeFullOnesOnlyTheShadowOfASolidWithoutCover) {
    Do([&] {
        AddWhite({0, -6, 0}, Solid::Plane, Vector3::One * 40);
        const Ref<Shape> box = AddWhite({0, -3, 0}, Solid::Box, Vector3::One);
        AddSun({1, -1, 0}, 9);
        camera->transform.SetRotation(Quaternion::Euler(90, 0, 0));
        for (const bool isPlain : {false, true}) {
            box->colour = Red;
            EXPECT_EQ(Row(PictureAs(isPlain)), "white red black") << isPlain;
            camera->held = {box->object};
            camera->heldNearness = 0.3f;
            EXPECT_EQ(Row(Picture()), "white red black") << "as it falls from where the box is";
            box->castsShadows = false;
            EXPECT_EQ(Row(Picture()), "white red white");
            box->castsShadows = true;
            camera->held.clear();
            camera->heldNearness = 1;
            box->colour.a = 0;
            EXPECT_EQ(Row(PictureAs(isPlain)), "white white black") << isPlain;
        }
    });
}

TEST_F(PlainPictures, HaveShadowsOnFloorsButNotOnBodies) {
    Do([&] {
        AddSun({1, -1, 0}, 9);
        AddWhite({0, 2, 0}, Solid::Box, Vector3::One);
        const Ref<Shape> below = AddWhite({}, Solid::Box, {12, 0.4f, 12});
        camera->transform.SetPosition({0, 6, 0});
        camera->transform.SetRotation(Quaternion::Euler(90, 0, 0));
        const auto isShaded = [](const Image& picture) {
            EXPECT_GT(picture.At(21, 32).g, 90);
            return picture.At(43, 32).g < 60;
        };
        EXPECT_TRUE(isShaded(PictureAs(true)));
        below->size = {5, 5, 5};
        below->transform.SetPosition({0, -2.3f, 0});
        EXPECT_FALSE(isShaded(Picture()));
    });
}

TEST_F(PlainPictures, ShowLikeFullOnesWhatLiesInWaterToWhoLooksDownOnIt) {
    game.Write("materials/Water.json", R"({"look": "Water", "colour": [0, 0, 0.2, 0.5], "tileSize": 4})");
    Do([&] {
        AddSun({0, -1, 0}, 1);
        AddShape({0, -4, 0}, Red)->size = {80, 1, 80};
        AddWhite({0, -2, 0}, Solid::Box, {80, 0.1f, 80})->material = {"Water"};
        for (const bool isPlain : {false, true}) {
            const Image wet = PictureAs(isPlain);
            const int below = wet.At(32, 1).r, far = wet.At(32, 28).r;
            EXPECT_GT(below, far + 40) << isPlain;
            EXPECT_LT(below, 240) << isPlain;
        }
    });
}

TEST_F(PlainPictures, AreLitByTheNearestLampsHoweverManyThereAre) {
    Do([&] {
        AddWhite({0, 0, 4}, Solid::Box, Vector3::One);
        const auto addLamp = [](Vector3 place, Colour colour) {
            const Ref<Lamp> lamp = CreateEmpty("Lamp", {.position = place})->Add<Lamp>();
            lamp->colour = colour;
            lamp->strength = 20;
            lamp->range = 6;
        };
        for (int i = 0; i < 20; ++i)
            addLamp({0, 0, 30.0f + float(i)}, Red);
        EXPECT_EQ(Row(PictureAs(true)), "black black black");
        addLamp({0, 0, 1}, Green);
        EXPECT_EQ(Row(), "black green black");
    });
}

TEST_F(PlainPictures, FadeALampThatGivesWayToAFlash) {
    Do([&] {
        AddWhite({2, 0, 4}, Solid::Box, Vector3::One);
        const auto addLamp = [](Vector3 place, Colour colour, float strength) {
            const Ref<Lamp> lamp = CreateEmpty("Lamp", {.position = place})->Add<Lamp>();
            lamp->colour = colour;
            lamp->strength = strength;
            lamp->range = 6;
            return lamp;
        };
        addLamp({2, 0, 1}, Green, 20);
        for (int i = 0; i < 7; ++i)
            addLamp({-6, 0, 1}, Red, 200);
        const auto greenNow = [&] { return int(Picture().At(48, 32).g); };
        const auto greenLater = [&] {
            for (int i = 0; i < 30; ++i)
                Picture();
            return greenNow();
        };
        const int full = PictureAs(true).At(48, 32).g;
        EXPECT_GT(full, 100);
        const Ref<Lamp> flash = addLamp({-6, 0, 1}, Blue, 300);
        EXPECT_NEAR(greenNow(), full, 20);
        EXPECT_LT(greenLater(), 20);
        flash->object.Destroy();
        EXPECT_LT(greenNow(), full / 2);
        EXPECT_EQ(greenLater(), full);
    });
}

}  // namespace

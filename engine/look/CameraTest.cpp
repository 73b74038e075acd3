/*
 * Checks cameras by the pictures they make: their layers and backgrounds, the way between places
 * and pixels, drawing into textures, and how errors are reported. Pictures are asked for inside
 * Do, while game steps between those blocks let cameras with a target draw by themselves. The last
 * test needs no picture and asks Purview directly whose shadows matter.
 */
#include "engine/scenery/Camera.h"

#include "engine/look/Purview.h"
#include "engine/look/TestStudio.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Cameras = TestStudio;

TEST_F(Cameras, SeeTheirLayersBeforeTheirBackground) {
    Do([&] {
        AddShape({-2, 0, 4}, Red);
        AddShape({2, 0, 4}, Blue)->object.layer = 5;
        camera->layers = {"UI"};
        EXPECT_EQ(Row(), "black black blue");
        camera->layers = {};
        camera->hiddenLayers = {"UI"};
        camera->background = Lens::Background::Colour;
        camera->backgroundColour = {0.2f, 0.5f, 0.3f};
        const Image picture = Picture();
        EXPECT_EQ(Row(picture), "red green green");
        // The background comes out as it was given, since 0.5 of 255 is about 128.
        EXPECT_NEAR(picture.At(32, 32).g, 128, 10);
        EXPECT_EQ(picture.At(32, 32).a, 255);

        camera->background = Lens::Background::None;
        const Image clear = Picture();
        EXPECT_EQ(NameOf(clear.At(16, 32)), "red");
        EXPECT_EQ(clear.At(16, 32).a, 255);
        // Without a background, what no shape covers stays fully transparent, while the shape
        // itself is opaque.
        EXPECT_EQ(clear.At(48, 32), (Pixel{0, 0, 0, 0}));
    });
}

TEST_F(Cameras, KnowWhereThingsAreInTheirPictures) {
    Do([&] {
        gameScreen->width = 96;
        gameScreen->height = 64;
        // Turned about all three axes, so that a mistake in any of them moves the pixel.
        camera->transform.SetPlace({5, 1, 2}, Quaternion::Euler(20, 70, 10));
        const Vector3 place = camera->transform.PointToWorld({3, -2, 6});
        AddShape(place, Red, Solid::Sphere);
        for (const float size : {0.0f, 3.0f}) {
            camera->orthographicSize = size;
            const Vector3 pixel = camera->PixelOf(place);
            EXPECT_NEAR(pixel.z, 6, 1e-4f);
            // The place is 3 m to the right and 6 m ahead. With an orthographic size of 3, half
            // the height, 32 pixels, spans 3 m, which gives 48 + 32 = 80. In perspective half the
            // height spans 6 m at that distance, which gives 48 + 16 = 64.
            EXPECT_NEAR(pixel.x, size > 0 ? 80 : 64, 1e-3f);
            EXPECT_EQ(NameOf(camera->Picture(96, 64)->At(int(pixel.x), int(pixel.y))), "red") << size;
            const Camera::Ray ray = camera->RayThrough({pixel.x, pixel.y});
            // This also needs a direction of length 1, or the walk along the ray would miss the
            // place.
            EXPECT_LT(Distance(ray.origin + ray.direction * Distance(ray.origin, place), place), 1e-4f);
        }
    });
}

TEST_F(Cameras, DrawIntoTexturesThatOthersShow) {
    const auto film = std::make_shared<LiveTexture>(Image(32, 32));
    Ref<Shape> watched, monitor;
    Do([&] {
        const Ref<Camera> spy = CreateEmpty("Spy", {.position = Vector3{100, 0, 0}})->Add<Camera>();
        spy->fieldOfView = 90;
        spy->target = film;
        watched = AddShape({98, 2, 4}, Red);
        // Eight metres wide and 4 m ahead, the card just fills the picture, so a spot in the film
        // shows at the same share of the picture.
        monitor = AddWhite({0, 0, 4}, Solid::Card, {8, 8, 1});
        monitor->material = {"Flat"};
        monitor->SetTexture("colourMap", film);
    });
    // The spy draws into the film during a step, so each change of the scene needs one before the
    // film is looked at.
    game.Step();
    Do([&] {
        EXPECT_EQ(Row(Picture(), 48), "red black black");
        // The shape is 2 m to the left, 2 m up and 4 m ahead of the spy, halfway to the edges of
        // its view: 16 - 8 = 8 and 16 + 8 = 24, with rows counted from the bottom. Row 48 of the
        // larger picture is the same height.
        EXPECT_EQ(NameOf(film->Read().At(8, 24)), "red");
        EXPECT_TRUE(watched->IsSeen());
        EXPECT_FALSE(monitor->IsSeen()) << "there is no window";
        watched->transform.SetPosition({102, -2, 4});
    });
    game.Step();
    Do([&] {
        EXPECT_EQ(Row(Picture(), 16), "black black red");
        // Tiled twice across without repeats, the paint ends at the middle and leaves the red on
        // the right.
        film->Paint({.look = Material::Look::Veil, .colour = Blue, .tiling = {2, 1}, .repeats = false});
        EXPECT_EQ(Row(Picture(), 16), "blue blue red") << "painted over what the camera drew";
    });
}

TEST_F(Cameras, DoNotRunAwayFromASlowCard) {
    Do([&] {
        camera->target = std::make_shared<LiveTexture>(Image(8, 8));
        air->occlusion = 1;  // more steps in each frame, each with handles of its own
        AddShape({0, 0, 2}, Red);
    });
    // The texture is read only after the run, so nothing in the test makes the game wait for the
    // card meanwhile.
    game.Run(5);
    Do([&] { EXPECT_EQ(NameOf(camera->target->Read().At(4, 4)), "red"); });
}

TEST_F(Cameras, ReportOnceWhatIsWrongWithThem) {
    Do([&] {
        camera->target = std::make_shared<LiveTexture>(Image(8, 8));
        camera->nearest = 0;
        EXPECT_THROW(Picture(), std::invalid_argument);
    });
    game.Step();
    game.Step();
    // Two steps met the same error, but exactly one report may be there.
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("nearest")));
}

TEST(Purview, KnowsWhoseShadowsAPictureShows) {
    Sight sight = Sight::Through(Lens(), {}, 100, 100);
    sight.quality.shadows = Quality::Shadows::Low;  // up to 36 m
    // Light sinks 1 m for every 2 m it travels towards -x. The shadow of something at (90, 30, 20)
    // thus passes x = 30 at height 0 and x = 10 at height -10.
    sight.sunlight = -Vector3{1, 0.5f, 0}.Normalized();
    const auto isShadedBy = [&](Vector3 centre, float radius) {
        return Purview(sight).SeesShadowOf(centre, radius);
    };
    EXPECT_TRUE(isShadedBy({0, 0, 20}, 1));
    EXPECT_TRUE(isShadedBy({90, 30, 20}, 1)) << "high up on the side of the sun";
    EXPECT_TRUE(isShadedBy({120, 0, 20}, 40)) << "a mountain";
    EXPECT_FALSE(isShadedBy({-90, 30, 20}, 1)) << "behind all that is seen";
    EXPECT_FALSE(isShadedBy({120, 0, 20}, 1)) << "its shadow ends before";
    sight.quality.shadows = Quality::Shadows::None;
    EXPECT_FALSE(isShadedBy({0, 0, 20}, 1));
}

}  // namespace

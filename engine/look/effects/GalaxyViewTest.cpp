#include "engine/look/effects/GalaxyView.h"

#include <gtest/gtest.h>

#include "engine/look/TestStudio.h"

namespace {

class PicturesOfGalaxies : public TestStudio {
protected:
    PicturesOfGalaxies() : TestStudio(CONTENT_FOLDER) {}

    void AddLayers() override { view->layers.push_back(std::make_unique<GalaxyView>(*renderer)); }

    static TextureAsset Plain(Pixel pixel) { return std::make_shared<LiveTexture>(Image(2, 2, pixel)); }

    /// Its stars go round before the camera, two metres out.
    static Ref<SpiralGalaxy> AddGalaxy(std::vector<Star> stars) {
        const Ref<SpiralGalaxy> galaxy =
            CreateEmpty("Galaxy", {.position = Vector3{0, 0, 4}, .rotation = Quaternion::Euler(-90, 0, 0)})
                ->Add<SpiralGalaxy>();
        galaxy->transform.SetLocalScale(Vector3::One * 2);
        galaxy->grain = 1;
        galaxy->brightness = 5;
        galaxy->winding = galaxy->ovality = 0;
        galaxy->SetStars(std::move(stars));
        return galaxy;
    }
};

TEST_F(PicturesOfGalaxies, ShowStarsOnTheirWayAroundTheMiddle) {
    Do([&] {
        const Ref<SpiralGalaxy> galaxy = AddGalaxy({{{1, 0, 0}, Red}});
        EXPECT_EQ(Row(), "black black red");
        galaxy->pace = 180;
    });
    const double now = game.Get().clock.Now();
    game.Run(float(std::ceil(now) + 1 - now));
    Do([&] {
        EXPECT_EQ(Row(), int(std::ceil(now)) % 2 ? "black black red" : "red black black");
        // It is there in the room, before what is behind it and behind what is before it.
        FindFirst<SpiralGalaxy>()->pace = 0;
        AddWhite({0, 0, 6}, Solid::Box, {20, 20, 1});
        EXPECT_EQ(Row(), "black black red");
        AddWhite({0, 0, 2}, Solid::Box, {4, 4, 0.1f});
        EXPECT_EQ(Row(), "black black black");
    });
}

TEST_F(PicturesOfGalaxies, ShowGlobesInTheLightOfTheirOwnSun) {
    Do([&] {
        const Ref<Globe> globe = CreateEmpty("Globe", {.position = Vector3{0, 0, 4}})->Add<Globe>();
        globe->transform.SetLocalScale(Vector3::One * 2.6f);
        globe->colourMap = Plain({0, 255, 0});
        globe->surfaceMap = Plain({0, 0, 0});
        globe->slopeMap = Plain({128, 128, 128});
        globe->lightFrom = {-1, 0, 0};
        EXPECT_EQ(Row().substr(0, 5), "green");
        EXPECT_EQ(Row().substr(Row().size() - 5), "black");
        globe->lightFrom = {1, 0, 0};
        EXPECT_EQ(Row().substr(Row().size() - 5), "green");
        globe->object.SetActive(false);
        EXPECT_EQ(Row(), "black black black");
    });
}

}  // namespace

#include "engine/look/effects/VistasView.h"

#include <gtest/gtest.h>

#include "engine/look/TestStudio.h"

namespace {

class PicturesOfVistas : public TestStudio {
protected:
    PicturesOfVistas() : TestStudio(CONTENT_FOLDER) {}

    void AddLayers() override { view->layers.push_back(std::make_unique<VistasView>(*renderer)); }
};

TEST_F(PicturesOfVistas, HaveDepthAsEyesMove) {
    Do([&] {
        // Taken from where the camera stands: red below and green above on the left, blue on the right.
        Image picture(64, 64, {0, 0, 255});
        for (int x = 0; x < 32; ++x)
            for (int y = 0; y < 64; ++y)
                picture.At(x, y) = y < 32 ? Pixel{255, 0, 0} : Pixel{0, 255, 0};
        const Ref<Vista> vista = CreateEmpty("Vista", {.position = Vector3{0, -2, 4}})->Add<Vista>();
        vista->picture = std::make_shared<LiveTexture>(std::move(picture));
        vista->distance = 4;
        vista->height = 2;
        vista->size = {20, 20};
        const auto seen = [&](int x, int y) { return NameOf(Picture().At(x, y)); };
        for (const float depth : {0.0f, 1000.0f}) {
            vista->room = {5000, 5000, depth};
            camera->transform.SetPosition({});
            EXPECT_EQ(seen(22, 20) + " " + seen(22, 44) + " " + seen(42, 20), "red green blue") << depth;
            // What is far stays ahead of who steps aside; on a poster it would not.
            camera->transform.SetPosition({3, 0, 0});
            EXPECT_EQ(seen(22, 44), depth > 0 ? "green" : "blue") << depth;
        }
        vista->object.SetActive(false);
        EXPECT_EQ(Row(), "black black black");
    });
}

}  // namespace

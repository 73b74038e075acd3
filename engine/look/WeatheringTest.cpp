/*
 * Draws small scenes under a set climate and reads single pixels to see whether wind and snow
 * reach the right materials. Each test calls `Begin` first, which sets the renderer to full or
 * plain by the test's parameter. Things are then added, the climate is changed, and pictures are
 * compared or their colours named. Rows of a picture count from the bottom.
 */
#include "engine/look/TestStudio.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Climate.h"

namespace {

using Outdoors = Material::Outdoors;

class Weathering : public TestStudio, public testing::WithParamInterface<bool> {
protected:
    // The old view goes before the renderer is switched, and the new one is made after it.
    void Begin() {
        view.reset();
        renderer->SetPlain(GetParam());
        view = std::make_unique<SceneView>(*renderer);
    }

    /// Two metres high, with its foot below the middle of the picture.
    static Ref<BuiltMesh> AddStalk(Outdoors kind) {
        const Ref<BuiltMesh> stalk = CreateEmpty("Stalk", {.position = Vector3{0, -1, 3}})->Add<BuiltMesh>();
        stalk->Edit().positions = {{-0.2f, 0, 0}, {-0.2f, 2, 0}, {0.2f, 2, 0}, {0.2f, 0, 0}};
        stalk->Edit().corners = {0, 1, 2, 0, 2, 3};
        stalk->values.Set("outdoors", kind);
        stalk->SetColour("colour", Green);
        stalk->SetFloat("glow", 1);
        return stalk;
    }

    // Gives `Size` when the row has no green at all.
    static int LeftEdge(const Image& picture, int y) {
        int x = 0;
        while (x < Size && NameOf(picture.At(x, y)) != "green")
            ++x;
        return x;
    }
};

TEST_P(Weathering, WindBendsTheTopOfAPlantAndNoProp) {
    Do([&] {
        Begin();
        for (const Outdoors kind : {Outdoors::Grass, Outdoors::Prop}) {
            const Ref<BuiltMesh> stalk = AddStalk(kind);
            *climate = {};
            const Image calm = Picture();
            climate->grassSway = climate->treeSway = {.amplitude = 3, .scale = 0};
            const Image windy = Picture();
            // Row 22 is near the foot, which has to stay in place, and row 41 near the top.
            EXPECT_NEAR(LeftEdge(windy, 22), LeftEdge(calm, 22), 1);
            // One line for both kinds: with a calm edge at 28, grass has to reach 32 or more, and
            // a prop must not.
            EXPECT_EQ(LeftEdge(windy, 41) > LeftEdge(calm, 41) + 3, kind == Outdoors::Grass);
            // Otherwise the next kind would be drawn together with this one.
            stalk->object.Destroy();
        }
    });
}

TEST_P(Weathering, NoSnowLiesWhereNoneFalls) {
    Do([&] {
        Begin();
        AddSun({0, -1, 1});
        *climate = {};
        const Ref<Shape> box = AddWhite({0, -2, 4}, Solid::Box, {2, 1, 3});
        box->colour = {0.8f, 0.3f, 0.3f};
        box->SetFloat("tileSize", 1);
        const Image bare = Picture();
        box->values.Set("outdoors", Material::Outdoors::Prop);
        const Image outdoors = Picture();
        // Green tells snow best here, as the box has little of it and white has much. The
        // assertion ends the test at the first bad pixel of 192.
        for (int y = 12; y < 24; ++y)
            for (int x = 24; x < 40; ++x)
                ASSERT_NEAR(outdoors.At(x, y).g, bare.At(x, y).g, 8) << x << ", " << y;
    });
}

TEST_P(Weathering, SnowLiesOnTopOfWhatStandsOutdoors) {
    Do([&] {
        Begin();
        AddSun({0, -1, 1});
        climate->propSnow.intensity = 1;
        for (const float tileSize : {0.0f, 1.0f})
            for (const Outdoors kind : {Outdoors::Prop, Outdoors::No}) {
                const Ref<Shape> box = AddWhite({0, -2, 4}, Solid::Box, {2, 1, 3});
                box->colour = {0.8f, 0.3f, 0.3f};
                box->values.Set("outdoors", kind);
                box->SetFloat("tileSize", tileSize);
                const Image picture = Picture();
                // Row 18 shows the top of the box and row 6 its front, which stays red even where
                // snow lies above.
                EXPECT_EQ(NameOf(picture.At(32, 18)), kind == Outdoors::Prop ? "white" : "red");
                EXPECT_EQ(NameOf(picture.At(32, 6)), "red");
                box->object.Destroy();
            }
    });
}

INSTANTIATE_TEST_SUITE_P(FullAndPlain, Weathering, testing::Bool());

}  // namespace

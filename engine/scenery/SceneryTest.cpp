/*
 * Runs small scenes in a test game and checks what components wear, which errors loading reports,
 * which cameras an output shows and how painting mixes colours. The fixture registers the scenery
 * classes; tests that need content write it first and then work inside game.Do.
 */
#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Classes.h"
#include "engine/scenery/Materials.h"
#include "engine/scenery/Shape.h"
#include "engine/testing/TestGame.h"

using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {

/// Nothing draws this game.
class Scenery : public testing::Test {
protected:
    static ClassList Classes() {
        ClassList classes;
        AddScenery(classes);
        return classes;
    }

    TestGame game{Classes()};
};

TEST_F(Scenery, HoldsItsValuesAndHandsThemToCopies) {
    game.Write("materials/rust.json", R"({"colour": [1, 0, 0], "metal": 1})");
    game.Write("scenes/Yard.json", R"({"objects": [
        {"components": {"Shape": {"material": "rust", "values": {"fill": 0.25}}, "Camera": {}}}]})");
    game.Do([] {
        Game::Current()->scenes.Load("Yard");
        const Ref<Shape> original = FindFirst<Shape>();
        const auto texture = std::make_shared<LiveTexture>(Image(1, 1));
        // The value for "Glass" is set before the one for all and still wins on that paint: the
        // name decides, not the order of calls.
        original->SetFloat("metal", 0.5f, "Glass");
        original->SetFloat("metal", 0.75f);
        original->SetTexture("colourMap", texture);
        const Ref<Shape> copy = Create(original->object)->Get<Shape>();
        // Comes after the copy, which must keep 0.25: the two share their values only until one
        // changes.
        original->SetFloat("fill", 1);

        EXPECT_EQ(copy->Wears(),
                  (Material{.colour = {1, 0, 0}, .colourMap = texture, .metal = 0.75f, .fill = 0.25f}));
        EXPECT_EQ(copy->Wears("Glass").metal, 0.5f);
        // The object's own values leave the shared material at the 1 from its file.
        EXPECT_EQ(materials->Get({"rust"}).metal, 1);
        // This name exists but has another type; the next one doesn't exist at all.
        EXPECT_THROW(copy->SetFloat("colour", 1), std::invalid_argument);
        EXPECT_THROW(copy->SetFloat("no such value", 1), std::invalid_argument);
        EXPECT_TRUE(copy->IsSeen());
        EXPECT_FALSE(Camera::Main()->Picture(8, 8));
    });
}

TEST_F(Scenery, ReportsWhatIsMissingAsItLoads) {
    game.Write("materials/rust.json", R"({"colourMap": "flakes.png", "shine": 1})");
    game.Write("scenes/Yard.json", R"({"objects": [{"components": {
        "Model": {"name": "barrow", "paints": [{"paint": "Wheel", "material": "rubber"}], "values": {"full": 1}},
        "Shape": {"material": "rust"},
        "Surroundings": {"sky": "dawn"}}}]})");
    game.Do([] { Game::Current()->scenes.Load("Yard"); });
    // One load must bring up all six, in any order; two of them lie in rust.json, which the scene
    // only names.
    EXPECT_THAT(game.TakeErrors(),
                UnorderedElementsAre(HasSubstr("barrow.glb"), HasSubstr("rubber.json"), HasSubstr("full"),
                                     HasSubstr("flakes.png"), HasSubstr("shine"), HasSubstr("dawn.jpg")));
}

TEST(OurMaterials, CanAllBeRead) {
    TestGame game({}, CONTENT_FOLDER);
    game.Do([] {
        for (const auto& file : std::filesystem::directory_iterator(CONTENT_FOLDER "/materials"))
            EXPECT_NO_THROW(materials->Get({file.path().stem()})) << file.path();
    });
}

TEST_F(Scenery, GivesWindowAndHeadsetTheirCameras) {
    using Output = Camera::Output;
    game.Do([] {
        const auto add = [](const char* name, Output output, int order = 0) {
            const Ref<Camera> camera = CreateEmpty(name)->Add<Camera>();
            camera->output = output;
            camera->order = order;
            return camera;
        };
        const auto shown = [](Output output) {
            std::string names;
            for (const Ref<Camera>& camera : Camera::AllFor(output))
                names += camera->object.Name() + " ";
            return names;
        };
        // Neither this nor the next counts for the window: one has no output, the other draws into
        // its own texture.
        add("tips", Output::Nowhere, 9);
        add("map", Output::Everywhere, 9)->target = std::make_shared<LiveTexture>(Image(1, 1));
        EXPECT_FALSE(Camera::Main());
        const Ref<Camera> head = add("head", Output::Everywhere);
        add("spare", Output::Everywhere);
        // Both have order 0 and the same output, so just the first is shown.
        EXPECT_EQ(shown(Output::Window), "head ");

        const Ref<Camera> spectator = add("spectator", Output::Window);
        // Without a background it lies over another camera instead of replacing it, so "head"
        // comes back once the spectator is off.
        add("weapon", Output::Window, 1)->background = Lens::Background::None;
        EXPECT_EQ(shown(Output::Window), "spectator weapon ");
        EXPECT_EQ(shown(Output::Headset), "head ");
        EXPECT_EQ(Camera::Main(), head);
        spectator->SetEnabled(false);
        EXPECT_EQ(shown(Output::Window), "head weapon ");
    });
}

TEST_F(Scenery, CopiesTexturesThroughMaterials) {
    using Look = Material::Look;
    game.Do([] {
        const auto brush = std::make_shared<LiveTexture>(Image(2, 2, {200, 0, 0}));
        const struct {
            Look look;
            Pixel stamped;
        } cases[] = {{Look::Flat, {200, 0, 0, 128}}, {Look::Veil, {150, 50, 0}}, {Look::Glow, {200, 100, 0}}};
        // The brush has red 200, the land red and green 100, and the cover is a half. Veil mixes
        // them: 100 + 50 = 150 and 0 + 50 = 50. Glow adds: 100 + 100 = 200, and green stays. Flat
        // replaces all, alpha too: 0.5 becomes 128.
        for (const auto& [look, stamped] : cases) {
            LiveTexture land(Image(8, 8));
            land.Show(Image(3, 3, {100, 100, 0}));
            // On the quarter at the top left.
            land.Paint({.look = look,
                        .colour = {1, 1, 1, 0.5f},
                        .colourMap = brush,
                        .tiling = {2, 2},
                        .offset = {0, -1},
                        .repeats = false});
            // This is the stamp's inner corner, as rows count from the bottom.
            EXPECT_EQ(land.Read().At(3, 4), stamped) << int(look);
            // The stamp takes 4 x 4 of the 64 pixels; the other 48 must be as they were.
            EXPECT_EQ(std::ranges::count(land.Read().Pixels(), Pixel{100, 100, 0}), 48);
        }
    });
}

}  // namespace

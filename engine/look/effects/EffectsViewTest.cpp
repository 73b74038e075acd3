#include "engine/look/effects/EffectsView.h"

#include <gtest/gtest.h>

#include "engine/effects/Decal.h"
#include "engine/effects/Particles.h"
#include "engine/effects/WorldLine.h"
#include "engine/look/TestStudio.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Planet.h"
#include "engine/testing/TestGame.h"

namespace {

constexpr Colour Red{1, 0, 0}, Black{0, 0, 0};

Ref<Particles> AddPuff(Vector3 place, Colour colour) {
    const Ref<Particles> puff = CreateEmpty("Puff", {.position = place})->Add<Particles>();
    puff->colour = colour;
    puff->glow = 1;
    puff->roll = {};
    puff->Emit(1);
    return puff;
}

TEST(Sprites, ComeFromFarToNearAndHoldStillWhenTheHeadTurns) {
    TestGame game;
    game.Do([] {
        const Ref<Particles> cloud = AddPuff({0, 0, 300}, Red);
        cloud->extent = Vector3::One * 299;
        cloud->size = {0.05f};
        cloud->Emit(500);
        const auto seen = [&](Quaternion head) {
            Sprites sprites;
            std::vector<Sprites::Band> bands;
            sprites.Begin(Matrix::Place({}, head, Vector3::One));
            sprites.Add(*cloud, {});
            return sprites.Sorted(bands);
        };
        const std::vector<Patch> level = seen({}), tilted = seen(Quaternion::Euler(2, 2, 40));
        ASSERT_EQ(level.size(), 501u);
        ASSERT_EQ(tilted.size(), 501u);
        float before = INFINITY;
        for (std::size_t i = 0; i < level.size(); ++i) {
            const float distance = (level[i][0].position + level[i][2].position).Length() / 2;
            EXPECT_LT(std::exchange(before, distance) * -1.001f, -distance);
            EXPECT_EQ(level[i][0].position, tilted[i][0].position);
        }
    });
}

TEST(Sprites, SparePlainPicturesWhatFillsThemAndHardlyShows) {
    TestGame game;
    game.Do([] {
        const auto count = [](float size, float cover, bool isPlain) {
            const Ref<Particles> puff = AddPuff({0, 0, 5}, {1, 1, 1, cover});
            puff->size = {size};
            puff->Clear();
            puff->Emit(1);
            Sprites sprites;
            std::vector<Sprites::Band> bands;
            sprites.Begin({}, isPlain);
            sprites.Add(*puff, {});
            return sprites.Sorted(bands).size();
        };
        EXPECT_EQ(count(4, 0.2f, false), 1u);
        EXPECT_EQ(count(4, 0.2f, true), 0u);
        EXPECT_EQ(count(4, 0.9f, true), 1u);
        EXPECT_EQ(count(1, 0.2f, true), 1u);
    });
}

TEST(Sprites, KeepClearOfTheEyesWhereTheyAreToldTo) {
    TestGame game;
    const auto isSeen = [&](float ahead, float clearOfEyes) {
        bool seen = false;
        game.Do([&] {
            const Ref<Particles> drop = AddPuff({0, 0, ahead}, Red);
            drop->size = {0.1f};
            drop->clearOfEyes = clearOfEyes;
            drop->Clear();
            drop->Emit(1);
            Sprites sprites;
            std::vector<Sprites::Band> bands;
            sprites.Begin({});
            sprites.Add(*drop, {});
            seen = !sprites.Sorted(bands).empty();
        });
        return seen;
    };
    EXPECT_TRUE(isSeen(0.5f, 0));
    EXPECT_FALSE(isSeen(0.5f, 1.2f));
    EXPECT_TRUE(isSeen(1, 1.2f));
}

TEST(Sprites, ThinOutAlsoWhereOnlyTheirTailPassesTheEye) {
    TestGame game;
    const auto count = [&](float ahead) {
        Ref<Particles> streak;
        game.Do([&] {
            streak = AddPuff({-1, 0, ahead}, Red);
            streak->transform.SetRotation(Quaternion::Euler(0, 90, 0));
            streak->speed = {8};
            streak->lifetime = {5};
            streak->stretch = 1;
            streak->Clear();
            streak->Emit(1);
        });
        game.Run(1);
        std::size_t shown = 0;
        game.Do([&] {
            Sprites sprites;
            std::vector<Sprites::Band> bands;
            sprites.Begin({});
            sprites.Add(*streak, {});
            shown = sprites.Sorted(bands).size();
        });
        return shown;
    };
    EXPECT_EQ(count(0.2f), 0u);
    EXPECT_EQ(count(2), 1u);
}

/// Effects in the dark, before a camera at the origin that looks ahead, 90 degrees wide.
class PicturesOfEffects : public TestStudio {
protected:
    PicturesOfEffects() : TestStudio(CONTENT_FOLDER) {}

    void AddLayers() override { view->layers.push_back(std::make_unique<EffectsView>(*renderer)); }

    Image Draw() { return *camera->Picture(100, 100); }
    /// The strongest colour of a pixel, as a letter.
    char Seen(int x, int y) {
        const Pixel pixel = Draw().At(x, y);
        return std::max(pixel.r, pixel.g) < 40 ? '-' : pixel.r > pixel.g ? 'R' : 'G';
    }
};

TEST_F(PicturesOfEffects, OutliveNumbersThatMakeNoSense) {
    Do([&] {
        const Ref<Sun> sun = AddSun({1, -1, 1});
        AddShape({0, 0, 3}, Red);
        const Ref<Shape> floor = AddWhite({0, -2, 3}, Solid::Box, {9, 1, 9});
        const Ref<Lamp> lamp = CreateEmpty("Lamp", {.position = Vector3{1, 0, 2}})->Add<Lamp>();
        const Ref<Lamp> spot = CreateEmpty("Spot", {.position = Vector3{-1, 0, 1}})->Add<Lamp>();
        spot->angle = 60;
        spot->shadows = true;
        const Ref<Particles> puff = AddPuff({2, 0, 3}, Red);
        const Ref<WorldLine> line = CreateEmpty("Line")->Add<WorldLine>();
        line->points = {{0, 1, 3}, {1, 1, 3}};
        const auto draw = [&] {
            try {
                camera->Picture(16, 16);
            } catch (const std::invalid_argument&) {  // to refuse is fine
            }
        };

        for (float* number : {&lamp->range,
                              &lamp->strength,
                              &spot->range,
                              &spot->angle,
                              &sun->strength,
                              &floor->size.x,
                              &floor->glow,
                              &camera->nearest,
                              &camera->farthest,
                              &camera->orthographicSize,
                              &air->fog,
                              &air->bloom,
                              &air->exposure,
                              &air->contrast,
                              &air->clouds,
                              &air->skyTop.r,
                              &puff->stretch,
                              &line->points[0].x,
                              &line->startWidth,
                              &gameScreen->quality.resolution,
                              &gameScreen->quality.shadowDistance})
            for (const float wild : {NAN, INFINITY, 3e38f, -3e38f}) {
                const float sane = std::exchange(*number, wild);
                draw();
                *number = sane;
            }
        // Each place is a number, but below one another they are none.
        const Ref<SceneObject> carrier = CreateEmpty("Carrier");
        for (SceneObject* carried :
             {&camera->object, &floor->object, &lamp->object, &spot->object, &puff->object})
            for (const float size : {0.0f, 1e19f, 3e38f}) {
                const Vector3 home = carried->transform.Position();
                carried->SetParent(carrier);
                carried->transform.SetLocalPosition({2, -2, 2});
                carrier->transform.SetLocalPlace({}, Quaternion::Euler(30, 40, 0), Vector3::One * size);
                draw();
                carrier->transform.SetLocalPlace({}, {}, Vector3::One);
                carried->transform.SetPosition(home);
            }
        EXPECT_EQ(Seen(50, 50), 'R');
    });
}

TEST_F(PicturesOfEffects, HideEachOtherByDistanceWhateverTheirKind) {
    Do([&] {
        const Ref<Particles> puff = AddPuff({1, 1, 2}, Red);
        const Ref<WorldLine> line = CreateEmpty("Line")->Add<WorldLine>();
        line->colour = Green;
        line->glow = line->startWidth = line->endWidth = 1;
        for (const auto& [depth, seen] : {std::pair(9.0f, 'R'), {2.1f, 'R'}, {1.9f, 'G'}, {0.7f, 'G'}}) {
            line->points = {Vector3{0.3f, 0.5f, 1} * depth, Vector3{0.7f, 0.5f, 1} * depth};
            EXPECT_EQ(Seen(75, 75), seen) << depth;
        }
        EXPECT_EQ(Seen(25, 75), '-');
        line->SetEnabled(false);
        EXPECT_EQ(Seen(75, 75), 'R');
        puff->object.Destroy();
        EXPECT_EQ(Seen(75, 75), '-');
    });
}

TEST_F(PicturesOfEffects, AddNoFogWhereTheyAreClear) {
    Do([&] {
        static_cast<Air&>(*air) = {.fog = 0.3f, .bloom = 0};
        AddWhite({0, 0, 9}, Solid::Box, {30, 30, 1});
        const Pixel before = Draw().At(50, 50);
        AddPuff({0, 0, 5}, Black)->covers = 0;
        const Ref<Decal> decal = CreateEmpty("Decal", {.position = Vector3{0, 0, 5}})->Add<Decal>();
        decal->colour.a = 0;
        decal->Project();
        EXPECT_NEAR(Draw().At(50, 50).g, before.g, 2);
        decal->colour = Red;
        decal->glow = 20;
        EXPECT_GT(Draw().At(50, 50).r, before.r + 10);
    });
}

TEST_F(PicturesOfEffects, HaveStarsBehindAllThingsThatTurnWithTheirObject) {
    Do([&] {
        const Ref<StarField> field = CreateEmpty("Stars", {.position = Vector3{50, 0, 0}})->Add<StarField>();
        field->brightness = 100;
        air->fog = 0.01f;
        field->SetStars({{Vector3{0.5f, 0, 1}.Normalized(), Green}});
        EXPECT_EQ(Seen(75, 50), 'G');
        field->transform.Turn({0, 0, 90});
        EXPECT_EQ(Seen(50, 75), 'G');
        const Ref<Planet> planet =
            CreateEmpty("Planet", {.rotation = Quaternion::Euler(-26, 0, 0)})->Add<Planet>();
        planet->colour = {0, 0, 0};
        EXPECT_EQ(Seen(50, 75), '-');
        planet->SetEnabled(false);
        AddWhite({0, 400, 800}, Solid::Box, {200, 200, 1});
        EXPECT_EQ(Seen(50, 75), '-');
    });
}

TEST_F(PicturesOfEffects, ReportAMissingPictureOnceAndArePlain) {
    Do([&] {
        AddPuff({0, 0, 2}, Red)->picture = {"nothing"};
        EXPECT_EQ(Seen(50, 50), 'R');
        Draw();
    });
    EXPECT_EQ(game.TakeErrors().size(), 1u);
}

}  // namespace

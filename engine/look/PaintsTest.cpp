#include "engine/look/TestStudio.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Materials.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Looks = TestStudio;

TEST_F(Looks, AreSharedButValuesAreNot) {
    Do([&] {
        const Ref<Shape> left = AddShape({-2, 0, 4}, Green), right = AddShape({2, 0, 4}, Green);
        left->material = right->material = {"Flat"};
        EXPECT_EQ(Row(), "white black white");
        materials->Edit({"Flat"}).colour = Red;
        EXPECT_EQ(Row(), "red black red");
        right->SetColour("colour", Blue);
        EXPECT_EQ(Row(), "red black blue");
        right->material = {};
        EXPECT_EQ(Row(), "red black blue") << "its values lie over whatever it wears";
        right->values.Clear();
        EXPECT_EQ(Row(), "red black green");
    });
}

TEST_F(Looks, LetThroughWhatTheyShould) {
    Do([&] {
        AddShape({0, 0, 8}, Red)->size = {4, 4, 1};
        const Ref<Shape> front = AddWhite({0, 0, 4}, Solid::Box, Vector3::One);
        const struct {
            const char* material;
            float cover;
            bool showsRed, showsBlue;
        } cases[] = {{"Flat", 0.3f, false, true},   {"Veil", 0.3f, true, true},   {"Veil", 1, false, true},
                     {"Glow", 1, true, true},       {"Ghost", 0.4f, true, true},  {"Glass", 0.4f, true, true},
                     {"Cutout", 0.3f, true, false}, {"Cutout", 0.7f, false, true}};
        AddSun({0.5f, 0, 1});
        for (const auto& [material, cover, showsRed, showsBlue] : cases) {
            front->material = {material};
            front->SetColour("colour", {0, 0, 1, cover});
            const Pixel seen = Picture().At(32, 32);
            EXPECT_EQ(seen.r > 100, showsRed) << material << " " << cover << ": " << int(seen.r);
            EXPECT_EQ(seen.b > 90, showsBlue) << material << " " << cover << ": " << int(seen.b);
        }
    });
}

TEST_F(Looks, HideWhatHangsFromARoofFromEyesAboveIt) {
    Do([&] {
        AddWhite({0, 0, 4}, Solid::Box, {9, 9, 1})->material = {"Flat"};
        for (const auto& [hiddenAbove, height, row] : {std::tuple{0.0f, 3.0f, "white white white"},
                                                       {2, 3, "black black black"},
                                                       {2, 1, "white white white"}}) {
            materials->Edit({"Flat"}).hiddenAbove = hiddenAbove;
            camera->transform.SetPosition({0, height, 0});
            EXPECT_EQ(Row(), row) << hiddenAbove << " " << height;
        }
    });
}

TEST_F(Looks, GhostsFadeBeforeTheEyes) {
    Do([&] {
        AddShape({0, 0, 8}, Red)->size = {9, 9, 1};
        const Ref<Shape> ghost = AddWhite({}, Solid::Card, {9, 9, 1});
        ghost->material = {"Ghost"};
        ghost->SetColour("colour", {0, 0, 1, 0.9f});
        const auto blueAt = [&](float distance, float clearance) {
            materials->Edit({"Ghost"}).clearance = clearance;
            ghost->transform.SetPosition({0, 0, distance});
            return int(Picture().At(32, 32).b);
        };
        const int whole = blueAt(1, 0);
        EXPECT_GT(whole, 60);
        EXPECT_EQ(blueAt(1, 4), 0);
        EXPECT_GT(blueAt(2.5f, 4), 5);
        EXPECT_LT(blueAt(2.5f, 4), whole - 5);
        EXPECT_NEAR(blueAt(5, 4), whole, 5);
    });
}

TEST_F(Looks, BarsFillFromTheLeft) {
    Do([&] {
        const Ref<Shape> bar = AddWhite({0, 0, 4}, Solid::Card, {7, 1, 1});
        bar->material = {"Bar"};
        bar->SetColour("colour", Green);
        bar->SetColour("emptyColour", Red);
        for (const auto& [fill, row] : {std::pair{0.0f, "red red red"},
                                        {0.3f, "green red red"},
                                        {0.6f, "green green red"},
                                        {1, "green green green"}}) {
            bar->SetFloat("fill", fill);
            EXPECT_EQ(Row(), row) << fill;
        }
    });
}

TEST_F(Looks, DissolveBitByBitWithAGlowingEdge) {
    Do([&] {
        const Ref<Shape> box = AddShape({0, 0, 1.2f}, Red);
        box->SetColour("dissolveColour", Green);
        long before = Count(Picture(), "black");
        for (const float dissolve : {0.4f, 0.6f, 1.0f}) {
            box->SetFloat("dissolve", dissolve);
            const Image picture = Picture();
            EXPECT_GT(Count(picture, "black"), std::exchange(before, Count(picture, "black")) + 50)
                << dissolve;
            EXPECT_EQ(Count(picture, "green") > 20, dissolve < 1) << dissolve;
        }
        EXPECT_EQ(before, Size * Size);
    });
}

TEST_F(Looks, OutlinesKeepTheirWidthAndMayShowThroughWalls) {
    Do([&] {
        const Ref<Shape> ball = AddShape({0, 0, 4}, Red, Solid::Sphere);
        ball->outline = Green;
        ball->outlineWidth = 60;
        for (const float scale : {1.0f, 20.0f}) {
            ball->size = Vector3::One * 2 * scale;  // 8 pixels from its middle to its edge
            ball->transform.SetPosition({0, 0, 4 * scale});
            const Image picture = Picture();
            EXPECT_EQ(NameOf(picture.At(38, 32)) + NameOf(picture.At(41, 32)) + NameOf(picture.At(46, 32)),
                      "redgreenblack");
        }
        const Ref<Shape> wall = AddShape({0, 0, 2}, Blue);
        EXPECT_EQ(Row(), "black blue black");
        ball->showsThroughWalls = true;
        EXPECT_EQ(Row(), "black green black");
        wall->object.Destroy();
        EXPECT_EQ(Row(), "black red black");
    });
}

TEST_F(Looks, TilesLieInTheWorld) {
    Image stripes(16, 1, {255, 0, 0});
    for (int x = 8; x < 16; x++)
        stripes.At(x, 0) = {0, 0, 255};
    game.Write("textures/stripes.png", stripes.ToPng());
    game.Write("materials/ground.json", R"({"colourMap": "stripes.png", "tileSize": 4, "roughness": 1})");
    Do([&] {
        AddSun(-Vector3::Up);
        const Ref<Shape> ground = AddWhite({0.7f, 0, 0}, Solid::Plane, Vector3::One * 77);
        ground->material = {"ground"};
        ground->transform.Turn({0, 30, 0});
        camera->transform.SetPlace({1, 4, 0}, Quaternion::Euler(90, 0, 0));
        EXPECT_EQ(Row(), "blue red blue");
        camera->transform.SetPosition({3, 4, 0});
        EXPECT_EQ(Row(), "red blue red");
    });
}

TEST_F(Looks, BuiltMeshesFollowEveryChange) {
    Ref<BuiltMesh> built;
    Do([&] {
        built = CreateEmpty("Sail")->Add<BuiltMesh>();
        built->material = {"Flat"};
        EXPECT_EQ(Row(), "black black black");
        built->Edit() = {.positions = {{-3, -1, 4}, {-2, 1, 4}, {-1, -1, 4}}, .corners = {0, 1, 2}};
        EXPECT_EQ(Row(), "white black black");
    });
    for (int frame = 0; frame < 4000; frame++) {  // more than the card has handles for, if any were kept
        Do([&] {
            for (Vector3& position : built->Edit().positions)
                position.x += 0.001f;
        });
        game.Step();
    }
    Do([&] {
        built->Edit().colours.assign(3, Blue);
        EXPECT_EQ(Row(), "black black blue");
        built->Edit().corners[2] = 3;
        EXPECT_EQ(Row(), "black black black");
        EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("/Sail")));
        built->Edit().corners[2] = 2;
        EXPECT_EQ(Row(), "black black blue");
    });
}

TEST_F(Looks, LargeMeshesComeLaterUnlessTheyChangeInEachFrame) {
    // So many are not prepared within a frame.
    constexpr std::size_t Points = 500'000;
    Do([&] {
        const Ref<Camera> monitor = CreateEmpty("Monitor")->Add<Camera>();
        static_cast<Lens&>(*monitor) = *camera;
        monitor->target = std::make_shared<LiveTexture>(Image(Size, Size));
        gameScreen->spreadsLoading = true;
        const Ref<BuiltMesh> land = CreateEmpty("Land")->Add<BuiltMesh>();
        land->material = {"Flat"};
        land->Edit() = {.positions = {{-9, -9, 4}, {0, 9, 4}, {9, -9, 4}}, .corners = {0, 1, 2}};
        land->Edit().positions.resize(Points, {0, 0, 4});
        const auto next = [&] {
            view->Present();
            // With a headset, the same frame is drawn again.
            view->DrawEyes({});
            return NameOf(view->Fetch(*monitor->target)->At(32, 32));
        };
        const auto comes = [&](const std::string& colour) {
            for (int frame = 0; frame < 2000; ++frame)
                if (next() == colour)
                    return true;
            return false;
        };
        EXPECT_TRUE(comes("white"));
        land->Edit().colours.assign(Points, Blue);
        EXPECT_TRUE(comes("blue"));

        land->Edit();
        next();
        for (const auto& [colour, name] : {std::pair{Red, "red"}, {Green, "green"}, {Blue, "blue"}}) {
            land->Edit().colours.assign(Points, colour);
            EXPECT_EQ(next(), name) << "what changes in each frame is shown in each";
        }
        next();
        land->Edit().corners.clear();
        EXPECT_EQ(next(), "black") << "and what is empty has nothing to wait for";
    });
}

}  // namespace

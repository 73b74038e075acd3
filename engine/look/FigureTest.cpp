/*
 * Checks by the colours in drawn pictures that models follow their skeletons, change their level
 * of detail, load behind a covered screen and look right in a batch. Squares builds small glTF
 * models in memory, which the tests write into the game's content. Inside Do they place objects in
 * front of the camera and compare what Row or a single pixel shows; Row names the colours from
 * left to right. Each square glows in a colour of its own, so a colour tells which part or level
 * was drawn.
 */
#include <sys/stat.h>

#include <fstream>

#include "engine/animation/Skeleton.h"
#include "engine/look/TestStudio.h"
#include "engine/models/TestModel.h"
#include "engine/scenery/Preload.h"
#include "engine/scenery/StaticBatch.h"

namespace {

/// Models of squares that glow, one metre wide, and face -z.
struct Squares : TestModel {
    /// Returns what describes its triangles; x is as we have it.
    Json& Add(int node, float x, Colour colour) {
        description["materials"].push_back({{"emissiveFactor", {colour.r / 3, colour.g / 3, colour.b / 3}}});
        // The file's x points the other way: x = 2 gives corners at -2.5 and -1.5.
        const float a = -x - 0.5f, b = -x + 0.5f;
        const std::vector<float> places{a, -0.5f, 0, a, 0.5f, 0, b, 0.5f, 0, b, -0.5f, 0};
        const Json part{
            {"attributes",
             {{"POSITION", Table("VEC3", places)}, {"NORMAL", Table("VEC3", ForAll<float>({0, 0, -1}))}}},
            {"indices", Table("SCALAR", std::vector<std::uint16_t>{0, 1, 2, 0, 2, 3})},
            {"material", description["materials"].size() - 1}};
        description["meshes"].push_back({{"primitives", {part}}});
        description["nodes"][std::size_t(node)]["mesh"] = description["meshes"].size() - 1;
        return description["meshes"].back()["primitives"][0];
    }

    template <class T>
    static std::vector<T> ForAll(const std::vector<T>& values) {
        // One value is repeated for the four corners of a square: {0, 0, -1} becomes twelve
        // numbers.
        std::vector<T> all;
        for (int corner = 0; corner < 4; corner++)
            all.insert(all.end(), values.begin(), values.end());
        return all;
    }
};

class Figures : public TestStudio {
protected:
    static Ref<Model> AddModel(const std::string& name, Vector3 place = {0, 0, 4}) {
        const Ref<Model> model = CreateEmpty(name, {.position = place})->Add<Model>();
        model->name = {name};
        return model;
    }

    /// Red up close, then green, then blue.
    void WriteSign() {
        // The levels are out of order and their names vary in separator and ending, so the right
        // colours appear only if the level is read from the name. All three squares share one
        // place, so the wrong one would show at once.
        Squares sign;
        sign.Add(sign.Bone("Sign", -1, {0, 0, 0}), 0, Red);
        sign.Add(sign.Bone("Sign_LOD2.001", -1, {0, 0, 0}), 0, Blue);
        sign.Add(sign.Bone("Sign LOD1", -1, {0, 0, 0}), 0, Green);
        game.Write("models/sign.glb", sign.Bytes());
    }
};

TEST_F(Figures, FollowTheirSkeletons) {
    // A rigid red square on the left, which a blend shape lifts, and a skinned blue one in the middle.
    Squares puppet;
    // At x = 2 in the file, which is 2 to the left in the game.
    Json& rigid = puppet.Add(puppet.Bone("Flag", -1, {2, 0, 0}), 0, Red);
    rigid["targets"] = {{{"POSITION", puppet.Table("VEC3", Squares::ForAll<float>({0, 2, 0}))}}};
    puppet.description["meshes"][0]["extras"]["targetNames"] = {"Raised"};
    const int arm = puppet.Bone("Arm", -1, {0, 0, 0}), skin = puppet.Bone("Skin", -1, {0, 0, 0});
    Json& bent = puppet.Add(skin, 0, Blue)["attributes"];
    // Joint 0 is the first in the skin's list, Arm. It has the full weight, so the whole square
    // goes where Arm goes.
    bent["JOINTS_0"] = puppet.Table("VEC4", Squares::ForAll<std::uint8_t>({0, 0, 0, 0}));
    bent["WEIGHTS_0"] = puppet.Table("VEC4", Squares::ForAll<float>({1, 0, 0, 0}));
    puppet.description["nodes"][std::size_t(skin)]["skin"] = 0;
    const std::vector<float> asItIs{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    puppet.description["skins"] = {
        {{"joints", {arm}}, {"inverseBindMatrices", puppet.Table("MAT4", asItIs)}}};
    game.Write("models/puppet.glb", puppet.Bytes());
    Squares glove;
    glove.Add(glove.Bone("Arm", -1, {0, 0, 0}), 0, Green);
    game.Write("models/glove.glb", glove.Bytes());

    Do([&] {
        const Ref<Model> model = AddModel("puppet");
        EXPECT_EQ(Row(), "red blue black") << "a skeleton may come after the first picture";
        const Ref<Skeleton> skeleton = model->object.Add<Skeleton>();
        skeleton->model = {"puppet"};
        EXPECT_EQ(Row(), "red blue black");
        skeleton->SetPosition(skeleton->Find("Arm"), {2, 0, 4});
        skeleton->SetPosition(skeleton->Find("Flag"), {0, 0, 4});
        EXPECT_EQ(Row(), "black red blue");

        skeleton->SetShape("Raised", 1);
        EXPECT_EQ(Row(), "black black blue");
        // The shape lifts the red square by 2, out of the middle row and into row 48 above it.
        EXPECT_EQ(Row(Picture(), 48), "black red black");
        skeleton->SetShape("Raised", 0);
        skeleton->SetLocal(skeleton->Find("Flag"), {.scale = {}});
        EXPECT_EQ(Row(), "black black blue") << "a bone shrunk to nothing hides only its own part";

        model->transform.SetPosition({0, 0, -5});
        // This place is in the world, not relative to the object: -5 + 4 would lie behind the
        // camera.
        skeleton->SetPosition(skeleton->Find("Arm"), {2, 0, 4});
        EXPECT_EQ(Row(), "black black blue") << "the object is out of sight, its arm is not";
        model->name = {"glove"};
        EXPECT_EQ(Row(), "black black green") << "another mesh, by the names of its bones";
        model->transform.SetPosition({0, 0, 4});
        skeleton->Destroy();
        EXPECT_EQ(Row(), "black green black");
    });
}

TEST_F(Figures, WithBonesAreShownWhenSceneryIsRefused) {
    Squares enemy;
    enemy.Add(enemy.Bone("Body", -1, {0, 0, 0}), 0, Green);
    game.Write("models/enemy.glb", enemy.Bytes());
    Do([&] {
        // More shapes than the budget has room for, behind the camera so that they cover nothing.
        // The enemy is still drawn because a Figure with bones asks for its share as Vital and not
        // as Scenery.
        for (int i = 0; i < 9100; i++)
            AddShape({0, 0, -9}, Red);
        Picture();
        EXPECT_FALSE(game.TakeErrors().empty());
        AddModel("enemy")->object.Add<Skeleton>()->model = {"enemy"};
        EXPECT_EQ(Row(), "black green black");
    });
}

TEST_F(Figures, GetCoarserFromAfar) {
    WriteSign();
    Do([&] {
        const Ref<Model> sign = AddModel("sign");
        sign->coarserBelow = {0.3f, 0.15f, 0.1f};
        sign->hiddenBelow = 0.08f;
        // The sign's share of the picture shrinks with distance. At 6 it is below 0.3, at 9 below
        // 0.15, and at 13 below 0.1 too, yet it stays blue because there is no fourth level. At 16
        // it is below 0.08 and hidden. The last step checks the way back.
        for (const auto& [distance, colour] :
             {std::pair{2.0f, "red"}, {6, "green"}, {9, "blue"}, {13, "blue"}, {16, "black"}, {2, "red"}}) {
            sign->transform.SetPosition({0, 0, distance});
            EXPECT_EQ(NameOf(Picture().At(32, 32)), colour) << distance;
        }
    });
}

TEST_F(Figures, AreAllThereOnceALoadingScreenMayGo) {
    WriteSign();
    Do([&] {
        const Ref<Camera> monitor = CreateEmpty("Monitor")->Add<Camera>();
        static_cast<Lens&>(*monitor) = *camera;
        monitor->target = std::make_shared<LiveTexture>(Image(Size, Size));
        gameScreen->isCovered = true;
        AddModel("sign", {0, 0, 2});
        // This one has no file. Loading must count as complete all the same, and it stands behind
        // the sign so as not to matter to the picture.
        AddModel("missing", {0, 0, 3});
        // The limit makes a loading that never ends fail the check below instead of hanging the
        // test.
        int frames = 0;
        do
            view->Present();
        while (!gameScreen->isComplete && ++frames < 1000);
        EXPECT_TRUE(gameScreen->isComplete);
        EXPECT_EQ(NameOf(view->Fetch(*monitor->target)->At(32, 32)), "red");
    });
    EXPECT_EQ(game.TakeErrors().size(), 1u) << "of the missing model";
}

TEST_F(Figures, AreNotAwaitedWhenThoseWhoWantedThemHaveGone) {
    Do([&] {
        // A pipe is a file that can't be read until somebody writes into it.
        const std::filesystem::path slow = Game::Current()->content.PathOf(ModelAsset{"slow"}.File());
        std::filesystem::create_directories(slow.parent_path());
        ASSERT_EQ(mkfifo(slow.c_str(), 0600), 0);
        AddModel("slow")->object.SetActive(false);
        const Ref<Preload> preload = CreateEmpty("Preload")->Add<Preload>();
        gameScreen->isCovered = true;
        view->Present();
        EXPECT_FALSE(gameScreen->isComplete);
        // The file is still unread after this; the screen may go because nobody waits for it any
        // more.
        preload->object.Destroy();
        view->Present();
        EXPECT_TRUE(gameScreen->isComplete);
        // Opening the pipe for writing and closing it at once gives the blocked reader an end of
        // file, so that its thread can finish.
        std::ofstream{slow};
    });
}

TEST_F(Figures, LookTheSameInABatch) {
    WriteSign();
    Do([&] {
        AddSun({1, -1, 1});
        const Ref<SceneObject> yard = CreateEmpty("Yard");
        std::vector<Ref<Shape>> shapes;
        for (const float x : {0.5f, 2.0f, 3.5f}) {
            // A width of -1 mirrors two of the three cylinders, which reverses the order of their
            // triangles' corners. The batch must allow for that, or their light would differ from
            // the picture taken before.
            shapes.push_back(AddWhite({x, 2, 4}, Solid::Cylinder, {x > 1 ? -1.0f : 1.0f, 0.5f, 1}));
            shapes.back()->transform.SetRotation(Quaternion::Euler(x * 20, 0, 30));
            shapes.back()->object.SetParent(yard);
        }
        const Ref<Shape> box = AddShape({2, 0, 4}, Red);
        box->object.SetParent(yard);
        const Image apart = Picture();
        yard->Add<StaticBatch>();
        const Image joined = Picture();
        for (std::size_t i = 0; i < apart.Pixels().size(); i++)
            ASSERT_NEAR(apart.Pixels()[i].g, joined.Pixels()[i].g, 12) << i;

        // The batch is already built here, so a new colour, destroyed shapes and a move must still
        // reach the picture. The cylinders stood higher, which is why row 48 is looked at in the
        // end.
        box->colour = Blue;
        EXPECT_EQ(Row(), "black black blue");
        for (const Ref<Shape>& shape : shapes)
            shape->object.Destroy();
        box->transform.SetPosition({-2, 0, 4});
        EXPECT_EQ(Row(), "blue black black");
        EXPECT_EQ(Row(Picture(), 48), "black black black");
    });
}

TEST_F(Figures, KeepTheirDetailInABatch) {
    WriteSign();
    Do([&] {
        const Ref<SceneObject> yard = CreateEmpty("Yard");
        yard->Add<StaticBatch>();
        // One by one they would be more than can be drawn.
        for (int i = 0; i < 3500; i++) {
            // The sign at 33 covers the middle pixel. From 20, 27 and 31 it is 13, 6 and 2 away,
            // where a lone sign is blue, green and red in GetCoarserFromAfar. Nine more stand just
            // behind it and 3490 far off, and these must not decide its level.
            const Ref<Model> sign = AddModel("sign", {0, 0, i == 0 ? 33.0f : i < 10 ? 34.0f : 70.0f});
            sign->coarserBelow = {0.3f, 0.15f, 0};
            sign->object.SetParent(yard);
        }
        for (const auto& [z, colour] : {std::pair{20.0f, "blue"}, {27, "green"}, {31, "red"}, {20, "blue"}}) {
            camera->transform.SetPosition({0, 0, z});
            EXPECT_EQ(NameOf(Picture().At(32, 32)), colour) << z;
        }
    });
}

}  // namespace

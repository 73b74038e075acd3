#include "engine/look/TestStudio.h"
#include "engine/look/panels/PanelView.h"
#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "engine/scenery/BuiltMesh.h"

namespace {

class PanelOnRequest : public TestStudio {
protected:
    PanelOnRequest() : TestStudio(CONTENT_FOLDER) {}

    void AddLayers() override { view->layers.push_back(std::make_unique<PanelView>(*renderer)); }
};

TEST_F(PanelOnRequest, ShowsTheTextOfALineEarlierToItsOwnCameraOnly) {
    Do([&] {
        const Ref<SceneObject> sign = CreateEmpty("Sign", {.position = Vector3{0, 0, 1}});
        sign->layer = Game::Current()->content.Layer("UI");
        sign->transform.SetLocalScale(Vector3::One * 0.01f);
        sign->Add<Canvas>()->size = {200, 200};
        const Ref<Text> text = sign->Add<Text>();
        text->SetColour(Colour{0, 0.9f, 0});
        text->SetSize(50);
        camera->output = Camera::Output::Nowhere;
        camera->layers = {"UI"};

        text->SetText("H");
        const long one = Count(Picture(), "green");
        EXPECT_GT(one, 20);
        text->SetText("HEH");
        EXPECT_GT(Count(Picture(), "green"), 2 * one);
        camera->layers = {"Default"};
        EXPECT_EQ(Count(Picture(), "green"), 0);
    });
}

TEST_F(PanelOnRequest, HidesALightWhoseMeshHasOthersNearby) {
    Do([&] {
        const Ref<BuiltMesh> lights = CreateEmpty("Lights")->Add<BuiltMesh>();
        lights->material = {"glow"};
        lights->Edit() = {
            .positions = {{-1, -1, 4}, {0, 1, 4}, {1, -1, 4}, {-1, -1, -4}, {0, 1, -4}, {1, -1, -4}},
            .colours = std::vector<Colour>(6, Green),
            .corners = {0, 1, 2, 3, 4, 5}};
        EXPECT_GT(Count(Picture(), "green"), 20);
        const Ref<SceneObject> sign = CreateEmpty("Sign", {.position = Vector3{0, 0, 2}});
        sign->transform.SetLocalScale(Vector3::One * 0.01f);
        sign->Add<Canvas>()->size = {400, 400};
        sign->Add<::Picture>()->SetColour(Colour{0, 0, 0});
        EXPECT_EQ(Count(Picture(), "green"), 0);
    });
}

TEST_F(PanelOnRequest, HidesAWideSheetWhoseMiddleIsNearer) {
    Do([&] {
        const Ref<SceneObject> sign = CreateEmpty("Sign", {.position = Vector3{0, 0, 2}});
        sign->transform.SetLocalScale(Vector3::One * 0.01f);
        sign->Add<Canvas>()->size = {200, 200};
        sign->Add<::Picture>()->SetColour(Colour{0, 0, 0});
        air->skyTop = air->skyHorizon = {1, 1, 1};
        for (const auto& [solid, material] :
             {std::pair(Solid::Plane, "river-water"), std::pair(Solid::Box, "veil")}) {
            const Ref<Shape> sheet = AddWhite({0, -0.5f, 0}, solid, {60, 1, 60});
            sheet->material = {material};
            EXPECT_EQ(NameOf(Picture().At(32, 28)), "black") << material;
            sign->SetActive(false);
            EXPECT_NE(NameOf(Picture().At(32, 28)), "black") << material;
            sign->SetActive(true);
            sheet->object.Destroy();
        }
        AddWhite({0, 0, 1}, Solid::Box, Vector3::One)->material = {"veil"};
        EXPECT_EQ(NameOf(Picture().At(32, 28)), "white") << "what stands before it";
    });
}

TEST_F(PanelOnRequest, OverTheWorldStayBehindACurtain) {
    Do([&] {
        const auto addSign = [](float distance, int overWorld, const std::string& text) {
            const Ref<SceneObject> sign = CreateEmpty("Sign", {.position = Vector3{0, 0, distance}});
            sign->transform.SetLocalScale(Vector3::One * 0.01f);
            const Ref<Canvas> canvas = sign->Add<Canvas>();
            canvas->size = {200, 200};
            canvas->overWorld = overWorld;
            const Ref<Text> words = sign->Add<Text>();
            words->SetColour(Green);
            words->SetSize(50);
            words->SetText(text);
            return sign;
        };
        addSign(1, 3, "H");
        const Ref<SceneObject> curtain = addSign(6, 4, "");
        EXPECT_EQ(Count(Picture(), "green"), 0);
        curtain->SetActive(false);
        EXPECT_GT(Count(Picture(), "green"), 20);
    });
}

TEST_F(PanelOnRequest, OverTheWorldStillStandBehindWhatIsInTheHand) {
    Do([&] {
        const Ref<SceneObject> sign = CreateEmpty("Sign", {.position = Vector3{0, 0, 6}});
        sign->transform.SetLocalScale(Vector3::One * 0.05f);
        const Ref<Canvas> canvas = sign->Add<Canvas>();
        canvas->size = {200, 200};
        canvas->overWorld = 1;
        const Ref<Text> words = sign->Add<Text>();
        words->SetColour(Green);
        words->SetSize(50);
        words->SetText("H");
        const long all = Count(Picture(), "green");
        EXPECT_GT(all, 20);
        const Ref<Shape> thing = AddShape({0, 0, 3}, {0, 0, 0});
        thing->size = Vector3::One * 3;
        // At their edges, letters mix with what is behind them.
        EXPECT_NEAR(double(Count(Picture(), "green")), double(all), 4) << "a wall";
        thing->transform.SetPosition({0, 0, 0.9f});
        thing->size = Vector3::One;
        EXPECT_EQ(Count(Picture(), "green"), 0) << "a gun";
    });
}

TEST_F(PanelOnRequest, ByTheThousandLeaveTheRendererStanding) {
    Do([&] {
        for (int i = 0; i < 1500; ++i) {
            const Ref<SceneObject> sign = CreateEmpty("Sign", {.position = Vector3{0, 0, -9}});
            sign->Add<Canvas>();
            sign->Add<Text>()->SetText("H");
        }
        Picture();
        Picture();
        EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("too many things")));

        const Image before = Picture();
        const Ref<SceneObject> menu = CreateEmpty("Menu", {.position = Vector3{0, 0, 1}});
        menu->transform.SetLocalScale(Vector3::One * 0.01f);
        menu->Add<Canvas>()->size = {200, 200};
        menu->Add<Text>()->SetText("Leave");
        menu->Add<Button>();
        EXPECT_FALSE(Picture().Pixels() == before.Pixels()) << "what has controls still finds room";
    });
}

}  // namespace

/*
 * Tests the helpers of `CoreUtils` and the name checks of `SafeNames`. Those that need dice, a
 * camera or files run inside a `TestGame`, with their calls wrapped in `Do`; the rest are called
 * directly.
 */
#include <gmock/gmock.h>

#include "engine/data/DataFolder.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/testing/TestGame.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/foundation/utilities/SafeNames.h"

namespace {

using namespace std::string_view_literals;

TEST(CoreUtils, HashesTextsAsUtf8) {
    EXPECT_EQ(CoreUtils::GetHash(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(CoreUtils::GetHash("ä"), "8419b71c87a225a2c70b50486fbee545");
}

TEST(CoreUtils, PointsLieInsideAnOutlineWhateverTheirHeight) {
    // An L-shaped area with uneven heights. (3, 3) lies in the notch: within the bounding square,
    // yet outside.
    const std::vector<Vector3> corner{{0, 0, 0}, {4, 1, 0}, {4, 2, 1}, {1, 0, 1}, {1, 0, 4}, {0, 0, 4}};
    EXPECT_TRUE(CoreUtils::InsidePoly({3, 50, 0.5f}, corner));
    EXPECT_TRUE(CoreUtils::InsidePoly({0.5f, -9, 3}, corner));
    EXPECT_FALSE(CoreUtils::InsidePoly({3, 0, 3}, corner));
    EXPECT_FALSE(CoreUtils::InsidePoly({-1, 0, 0.5f}, corner));
    // Two corners make the same edge twice; it flips the result there and back.
    EXPECT_FALSE(CoreUtils::InsidePoly({0, 0, 1}, {{1, 0, 0}, {1, 0, 2}}));
    EXPECT_FALSE(CoreUtils::InsidePoly({}, {}));
}

TEST(CoreUtils, RandomNumbersStayInTheirRangeAndAvoidOne) {
    TestGame game;
    game.Do([] {
        const auto drawn = [](int excluded, int low, int max) {
            // A set, as only the numbers that occur matter. A hundred draws are plenty to meet two
            // of them.
            std::set<int> all;
            for (int i = 0; i < 100; ++i)
                all.insert(CoreUtils::GetRandomExcluding(excluded, low, max));
            return all;
        };
        EXPECT_EQ(drawn(0, 0, 3), (std::set{1, 2}));
        EXPECT_EQ(drawn(1, 0, 3), (std::set{0, 2}));
        EXPECT_EQ(drawn(2, 2, 5), (std::set{3, 4}));
        EXPECT_EQ(drawn(2, 2, 3), (std::set{2}));

        const std::string code = CoreUtils::GetRandomPrivate();
        EXPECT_THAT(code, testing::MatchesRegex("[A-E0-9]{4}"));
        // Equal codes are possible by chance, but test dice fall the same in every run, so this
        // can't fail now and then.
        EXPECT_NE(code, CoreUtils::GetRandomPrivate());
    });
}

TEST(CoreUtils, ACameraThatIsGoneIsReplaced) {
    TestGame game;
    game.Do([] {
        EXPECT_FALSE(CoreUtils::GetMainCameraGO());
        // The second round is the point: the cache still holds the camera destroyed in the first
        // and has to let it go.
        for (int i = 0; i < 2; ++i) {
            const Ref<SceneObject> eye = CreateEmpty("Eye");
            eye->Add<Camera>();
            EXPECT_EQ(CoreUtils::GetMainCameraGO(), eye);
            eye->Destroy();
        }
    });
}

TEST(CoreUtils, ScreenShotsAreKeptInThePlayersFolder) {
    // Stands in for the drawing: an empty picture of the size asked for is enough to check names
    // and measures.
    struct Blank final : GameScreen::Photographer {
        Image Picture(const Camera&, int width, int height) override { return Image(width, height); }
        std::optional<Image> Fetch(const LiveTexture&) override { return {}; }
        bool HasSeen(const Drawn&) const override { return false; }
    } blank;
    TestGame game;
    const auto shoot = [&](int across, int down) {
        RoutineHandle shooting;
        game.Do([&] { shooting = Camera::Main()->Start(CoreUtils::HighResScreenShot(across, down)); });
        // Packing runs beside the game and takes an unknown number of frames, so the game steps
        // until the routine is over.
        for (bool isDone = false; !isDone; game.Do([&] { isDone = shooting.IsDone(); }))
            game.Step();
    };
    game.Do([&] {
        CreateEmpty("Eye")->Add<Camera>();
        // There is a camera by now but no photographer yet, so no picture comes back.
        EXPECT_THROW(CoreUtils::TakeScreenShot(1, 1), std::runtime_error);
        *gameScreen = {.width = 16, .height = 9, .photographer = &blank};
    });
    shoot(2, 3);
    game.Do([&] {
        const std::vector<std::string> files = Game::Current()->files.List("captures");
        // Hour, minute and second have no leading zeros: from three digits at midnight to six at
        // 23:59:59.
        ASSERT_THAT(files, testing::ElementsAre(testing::MatchesRegex("capture_[0-9]{3,6}\\.png")));
        const Image shot = CoreUtils::LoadTexture("captures/" + files[0]).value();
        // The factors multiply the window: 2 × 16 = 32 wide and 3 × 9 = 27 high.
        EXPECT_EQ(std::pair(shot.Width(), shot.Height()), std::pair(32, 27));
    });
    // Shots this close together will mostly share a second and hence a name; four files must
    // remain all the same.
    for (int more = 0; more < 3; ++more)
        shoot(1, 1);
    game.Do([] {
        EXPECT_EQ(Game::Current()->files.List("captures").size(), 4) << "One was written over another";
    });
}

TEST(CoreUtils, PicturesLoadOnlyWholeAndFromThePlayersFolder) {
    TestGame game;
    const std::string picture = Image(3, 2).ToPng();
    game.Write("outside.png", picture);
    game.Do([&] {
        Game::Current()->files.Write("map/a.png", picture);
        // The first 40 bytes only, so the file begins like a picture but breaks off.
        Game::Current()->files.Write("map/cut.png", picture.substr(0, 40));
        EXPECT_EQ(CoreUtils::LoadTexture("map/a.png").value().Width(), 3);
        // The same bytes load from "map/a.png", so it is the path that keeps "../outside.png" from
        // loading.
        for (const char* path : {"map/cut.png", "map/missing.png", "../outside.png"})
            EXPECT_FALSE(CoreUtils::LoadTexture(path)) << path;
    });
}

TEST(SafeNames, NamesFromOutsideLeadNowhereElse) {
    EXPECT_EQ(MapFile("0f2e-C61c", "große Karte.v2.png"), "0f2e-C61c/große Karte.v2.png");
    // The "sv" ending keeps the length, so "a\0b" arrives with all three signs; as a plain C
    // string it would end after "a" and pass.
    for (const std::string_view id : {""sv, ".."sv, "a/b"sv, "/a"sv, "a.b"sv, "a b"sv, "ä"sv, "a\0b"sv})
        EXPECT_FALSE(MapFile(id, "a.png")) << id;
    for (const std::string_view name :
         {""sv, "."sv, ".."sv, "../a"sv, "/a"sv, "a\\b"sv, "C:a"sv, "a\nb"sv, "a\0b"sv})
        EXPECT_FALSE(MapFile("map", name)) << name;
    // One more than the longest allowed, for both kinds.
    EXPECT_FALSE(IsMapId(std::string(65, 'a')) || IsFileName(std::string(256, 'a')));
}

}  // namespace

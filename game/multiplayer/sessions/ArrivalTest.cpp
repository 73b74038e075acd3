/*
 * Tests that players who arrive in the menu, the lobby or a match have the panels they need in
 * view of their camera. ExpectInView is the measure: for the panel at a path it checks the
 * distance, the window's edges, the scenery and other characters. The test hosts with one player,
 * lets the guests join, and runs these checks through every player's own game.
 */
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/multiplayer/sessions/TestPlayers.h"

namespace {

/// With arms and gun, in metres.
constexpr float HalfOfABody = 0.45f;

// Heights are dropped, as on a floor plan. The direction has length 1, so the cross product's
// length is the distance sideways from the line of sight: somebody 2 m ahead and 0.3 m aside
// counts, since 0.3 < 0.45, and at 0.5 m aside does not. The positive dot product leaves out who
// stands behind the eyes.
bool IsBehindSomebody(Vector3 eyes, Vector3 point) {
    const Vector3 way = (point - eyes).Flat().Normalized();
    return std::ranges::any_of(FindAll<ZelvorCharacter>(), [&](const Ref<ZelvorCharacter>& other) {
        const Vector3 to = (other->transform.Position() - eyes).Flat();
        return !other->IsMine() && Dot(to, way) > 0 && Cross(to, way).Length() < HalfOfABody;
    });
}

/// All four corners, in windows of both shapes, with nothing and nobody before them.
void ExpectInView(const std::string& path) {
    SCOPED_TRACE(path);
    Panels::Current().Update();
    const Box& box = *FindByPath(path)->Get<Box>();
    const Camera& camera = *Camera::Main();
    const Vector3 eyes = camera.transform.Position();
    EXPECT_LT(Distance(eyes, box.transform.Position()), 3.7f) << "too far to be read";
    for (const float x : {-0.5f, 0.5f})
        for (const float y : {-0.5f, 0.5f}) {
            const Vector3 corner = box.transform.PointToWorld({box.Extent().x * x, box.Extent().y * y, 0});
            for (const int width : {960, 1280}) {
                gameScreen->width = width;
                const Vector3 pixel = camera.PixelOf(corner);
                EXPECT_TRUE(pixel.z > 0 && pixel.x > 0 && pixel.x < width && pixel.y > 0 &&
                            pixel.y < gameScreen->height)
                    << pixel.x << ", " << pixel.y << " in a width of " << width;
            }
            EXPECT_FALSE(physics->Ray(eyes, (corner - eyes).Normalized(), Distance(eyes, corner),
                                      LayersForRays, Triggers::Skip));
            EXPECT_FALSE(IsBehindSomebody(eyes, corner));
        }
    EXPECT_FALSE(IsBehindSomebody(eyes, box.transform.Position()));
}

void ExpectWallInView(const std::string& page) {
    for (const std::string& panel : {std::string("Left"), page + "/Centre", page + "/Right"})
        ExpectInView("/Menu/" + panel);
}

}  // namespace

TEST(Arrival, EachOfAFullRoomHasAllThatItNeedsInView) {
    TestPlayers all;
    // The pointers are kept while further players are added, so Add must not move those it has
    // already made.
    std::vector<TestPlayers::Player*> players{&all.Add("Ann")};
    TestPlayers::Player& ann = *players.front();
    ann.game.Do([] { ExpectWallInView("Home"); });

    ann.Host();
    ASSERT_TRUE(ann.ComesTo("Lobby"));
    // Guests 1 to 7 and Ann make a room of eight.
    for (int guest = 1; guest < 8; ++guest)
        players.push_back(&all.Add("Guest " + std::to_string(guest)));
    for (TestPlayers::Player* guest : std::span(players).subspan(1)) {
        all.peers.SetFrameRate(guest->game, 30);
        guest->Join("Ann");
    }
    // Waits until all have reached the scene before it checks the first, since the character of a
    // late one could still block somebody's view.
    const auto expectOfEach = [&](const char* scene, const std::function<void()>& expect) {
        for (TestPlayers::Player* player : players)
            ASSERT_TRUE(player->ComesTo(scene));
        all.peers.Run(1);
        for (TestPlayers::Player* player : players)
            player->game.Do([&] {
                SCOPED_TRACE(network->Room().Me().nick);
                expect();
            });
    };
    expectOfEach("Lobby", [] { ExpectWallInView("Next match"); });

    ann.Press("Modes/CaptureTheFlag");
    ann.Press("Right/Play");
    expectOfEach("Quarry", [] { ExpectInView("/In-game menu/Panel/Plate"); });
    ann.game.Do([] { ExpectInView("/Hub/Panel"); });
}

/*
 * Lets several games meet through TestPeers and checks in one what was done in another. Visit adds
 * a game and loads the scene, and Sees runs until that game is in a room with the given number of
 * cubes. Most checks wait for a state in this way, because news from another game takes time to
 * arrive.
 */
#include "game/gallery/rooms/Meeting.h"

#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/content/Scenes.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "engine/panels/Press.h"
#include "game/Classes.h"
#include "game/gallery/rooms/PlayerCube.h"

namespace {

class Meetings : public testing::Test {
protected:
    TestGame& Visit() {
        TestGame& game = peers.Add();
        game.Do([&] { game.Get().scenes.Load("gallery/rooms"); });
        return game;
    }
    // The count includes the game's own cube, so two visitors see 2 each.
    bool Sees(TestGame& game, std::size_t cubes) {
        return peers.RunUntil(
            game, [&] { return network->Client().IsInRoom() && FindAll<PlayerCube>().size() == cubes; });
    }
    static Vector3 PlaceOf(TestGame& game, const char* name) {
        Vector3 place;
        game.Do([&] { place = FindByName(name)->transform.Position(); });
        return place;
    }

    TestPeers peers{AllClasses(), CONTENT_FOLDER};
};

TEST_F(Meetings, TwoMeetOneKicksTheBallAndLeavesAndItStaysWhereItIs) {
    // Late, uneven and lost messages, one in twenty, so that the meeting has to work over a poor
    // line.
    peers.Weather() = {.delay = 0.05f, .jitter = 0.02f, .loss = 0.05f};
    TestGame& ann = Visit();
    TestGame& bob = Visit();
    ASSERT_TRUE(Sees(ann, 2) && Sees(bob, 2));

    const Vector3 start = PlaceOf(ann, "Ball");
    const auto keys = std::make_shared<ScriptedInput>();
    // Bob's cube is set down 2 metres short of the ball along z, at its own height, so that
    // holding W runs it into the ball.
    keys->Do({.seconds = 0.6f, .hold = {Key::W}});
    bob.Do([&] {
        input->sources = {keys};
        for (const Ref<PlayerCube>& cube : FindAll<PlayerCube>())
            if (cube->IsMine())
                cube->transform.SetPosition({start.x, cube->transform.Position().y, start.z - 2});
    });
    // Ann must see the rider of the cube that is not hers run, which shows that its animation
    // crosses too.
    EXPECT_TRUE(peers.RunUntil(ann, [] {
        return std::ranges::any_of(FindAll<PlayerCube>(), [](const Ref<PlayerCube>& cube) {
            return !cube->IsMine() && cube->rider->State() == "Run";
        });
    }));
    peers.Run(10);
    const Vector3 kicked = PlaceOf(bob, "Ball");
    EXPECT_GT(Distance(kicked, start), 1);
    EXPECT_LT(Distance(PlaceOf(ann, "Ball"), kicked), 0.05f);

    // The kick made Bob the ball's owner, so his leaving tests that the ball outlasts its owner
    // and keeps its place.
    bob.Do([] { Press("Leave"); });
    EXPECT_TRUE(Sees(ann, 1));
    peers.Run(3);
    EXPECT_LT(Distance(PlaceOf(ann, "Ball"), kicked), 0.1f);
    bob.Do([] {
        // The one cube is his own, made anew by the meeting when he left the room.
        EXPECT_EQ(FindAll<PlayerCube>().size(), 1u);
        Press("Join");
    });
    EXPECT_TRUE(Sees(ann, 2) && Sees(bob, 2));
}

TEST_F(Meetings, WhoIsCutOffComesBackAndWhoWalksOutIsGone) {
    TestGame& ann = Visit();
    TestGame& bob = Visit();
    ASSERT_TRUE(Sees(ann, 2));
    peers.Cut(ann);
    // Bob has to see the cube vanish first; asking for 2 straight away could pass on the state
    // before the cut.
    EXPECT_TRUE(Sees(bob, 1));
    EXPECT_TRUE(Sees(bob, 2) && Sees(ann, 2));

    // Nobody presses Leave here: loading another scene disables the Meeting, which then leaves by
    // itself.
    bob.Do([&] { bob.Get().scenes.Load("gallery/ground"); });
    EXPECT_TRUE(Sees(ann, 1));
}

}  // namespace

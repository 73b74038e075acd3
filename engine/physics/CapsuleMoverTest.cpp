/*
 * Walks a capsule over land, boxes and notches frame by frame, and checks where it ends up. A test
 * builds its surroundings with `Shape` and `Block` first, then calls `Stand`, which makes the
 * walker and lets it settle, and then moves it with `Walk` or `Jump`. Falling speed and frame time
 * are shared by these calls, so one walk goes on where the last one ended. Rounds that put the
 * walker back with `SetPosition` keep its falling speed too.
 */
#include "engine/physics/CapsuleMover.h"

#include <cmath>
#include <functional>

#include "engine/maths/Numbers.h"
#include "engine/physics/PhysicsWorld.h"

namespace {

class Movers : public PhysicsWorld {
protected:
    /// Hollow, as terrain is: who gets through it falls on.
    void Shape(const std::function<float(float x, float z)>& height) {
        // 25 by 25 points, a metre apart, from -12 to 12 both ways. Heights between them are flat
        // triangles, so a bend in the function is exact only where it falls on a whole metre.
        constexpr int Side = 24;
        std::vector<Vector3> positions;
        std::vector<std::uint32_t> corners;
        for (int z = 0; z <= Side; ++z)
            for (int x = 0; x <= Side; ++x) {
                const float east = float(x) - Side / 2.0f, north = float(z) - Side / 2.0f;
                positions.push_back({east, height(east, north), north});
            }
        for (std::uint32_t z = 0; z < Side; ++z)
            for (std::uint32_t x = 0; x < Side; ++x) {
                // `above` is the neighbour one row on in z, not higher up. The first cell gives
                // the triangles 0, 25, 1 and 1, 25, 26, both wound the same way.
                const std::uint32_t at = z * (Side + 1) + x, above = at + Side + 1;
                corners.insert(corners.end(), {at, above, at + 1, at + 1, above, above + 1});
            }
        const std::vector<Vector2> texturePlaces(positions.size());
        things.push_back(CreateEmpty("Land"));
        things.back()->Add<MeshCollider>()->SetMesh(
            std::make_shared<TriangleMesh>(positions, corners, texturePlaces));
    }
    void Stand(Vector3 at) {
        things.push_back(CreateEmpty("Walker", {.position = at}));
        mover = things.back()->Add<CapsuleMover>();
        fall = 0;
        // A second without walking, so that it has dropped to the ground before a test begins. Set
        // `frame` before this, since it counts here already.
        Walk({}, 1);
    }
    /// As a player does, who falls until the ground holds him.
    Vector3 Walk(Vector3 velocity, float seconds) {
        constexpr float Gravity = 20, StandingFall = 2;
        // Rounded to whole frames: 0.8 seconds at 60 a second are 48, even if the division ends
        // just below that.
        for (int left = int(seconds / frame + 0.5f); left > 0; --left) {
            // On the ground it still presses down a little, 2 / 60 metres a frame, so that each
            // move looks for ground again. In the air the speed grows from what the last call
            // left.
            fall = mover->IsGrounded() ? StandingFall : fall + Gravity * frame;
            mover->Move((velocity - Vector3::Up * fall) * frame);
        }
        return mover->transform.Position();
    }
    Vector3 Jump(Vector3 velocity) {
        // The upward move clears `IsGrounded`; otherwise `Walk` would replace the jump's speed
        // with the standing one. From -8 it rises for 0.4 seconds, about 1.53 metres at 60 frames
        // a second, and with this first 0.13 it gains 1.66.
        mover->Move({0, 0.13f, 0});
        fall = -8;
        return Walk(velocity, 1);
    }
    void Clear() {
        for (const Ref<SceneObject>& thing : things)
            thing->Destroy();
        things.clear();
    }

    // In the order of making: the land comes first when `Shape` is called first, and the notch
    // test counts on that.
    std::vector<Ref<SceneObject>> things;
    Ref<CapsuleMover> mover;
    float fall = 0, frame = 1 / 60.0f;
};

TEST_F(Movers, ComeBackFromBanksOfAllSlopes) {
    for (const float degrees : {35.0f, 44.0f, 48.0f, 55.0f, 62.0f, 70.0f})
        for (const char* beside : {"nothing", "a wall", "a box"}) {
            SCOPED_TRACE(std::to_string(degrees) + " degrees beside " + beside);
            game.Do([&] {
                constexpr float Top = 5;
                const float rise = std::tan(degrees * ToRadians);
                // Level up to x = 0, then a bank that rises towards greater x until it is 5 high.
                Shape([&](float x, float) { return std::clamp(x * rise, 0.0f, Top); });
                if (beside == std::string("a wall"))
                    things.push_back(Block({0, 3, 3}, {16, 8, 1}));
                if (beside == std::string("a box"))
                    things.push_back(Block({0.1f, 0.4f, 2}, {1, 0.8f, 1}));
                Stand({-2, 0.1f, 0});
                const Vector3 start = mover->transform.Position();
                for (int heading = 0; heading < 180; heading += 15) {
                    SCOPED_TRACE(heading);
                    const Vector3 way = Quaternion::Euler(0, float(heading), 0) * Vector3{0, 0, 7.5f};
                    const Vector3 there = Walk(way, 0.8f);
                    EXPECT_GT(there.y, -0.05f);
                    // Only banks above the mover's 45 degrees must turn it back; on 35 and 44 it
                    // may climb as far as 6 metres of way take it.
                    if (degrees > mover->steepest)
                        EXPECT_LT(there.y, 1);
                    // Back, first away from the bank.
                    Walk({-7.5f, 0, 0}, 0.8f);
                    const Vector3 back = mover->transform.Position();
                    EXPECT_LT(back.x, -1);
                    EXPECT_NEAR(back.y, 0, 0.05f);
                    // Each heading starts from the same place, so that an error in one doesn't
                    // carry over to the next.
                    mover->transform.SetPosition(start);
                }
                Clear();
            });
        }
}

TEST_F(Movers, StayWhereTheyStandOnASlope) {
    for (const float degrees : {15.0f, 30.0f, 44.0f})
        for (const float rate : {30.0f, 144.0f})
            game.Do([&] {
                SCOPED_TRACE(std::to_string(degrees) + " degrees at " + std::to_string(rate) + " Hz");
                frame = 1 / rate;
                const float rise = std::tan(degrees * ToRadians);
                Shape([&](float x, float) { return x * rise; });
                Stand({2, 2 * rise + 0.2f, 0});
                const Vector3 start = mover->transform.Position();
                // Ten seconds at 144 Hz are 1440 moves: a slip of 0.014 millimetres in each would
                // already add up to the 2 centimetres allowed here.
                EXPECT_LT(Distance(Walk({}, 10), start), 0.02f);
                EXPECT_TRUE(mover->IsGrounded());
                Clear();
            });
}

TEST_F(Movers, StandBetweenSteepSidesAndJumpOut) {
    game.Do([&] {
        // Nobody can walk out of it.
        Shape([](float x, float z) { return std::min(std::max(std::abs(x), std::abs(z)) * 1.6f, 1.6f); });
        // Near the middle: its corners are level at the top, and carry whoever stands on their rim.
        Stand({0.2f, 2, 0.1f});
        // The sides rise by 1.6 a metre, about 58 degrees, so none of them is ground by itself. It
        // counts as grounded because it hardly sinks any more between them.
        const Vector3 bottom = Walk({}, 3);
        EXPECT_TRUE(mover->IsGrounded());
        EXPECT_LT(Walk({7.5f, 0, 1}, 2).y, 1);
        EXPECT_GT(bottom.y, 0);
        Walk({}, 0.5f);
        EXPECT_TRUE(mover->IsGrounded());
        // The rim is 1.6 high and the jump gains about 1.66 from a bottom above 0, so it gets out
        // with little to spare.
        const Vector3 out = Jump({7.5f, 0, 0});
        EXPECT_NEAR(out.y, 1.6f, 0.05f);
        EXPECT_GT(out.x, 1);
    });
}

TEST_F(Movers, ClimbAStepAlongWhichTheyWalk) {
    game.Do([&] {
        Ground();
        Block({-5, 0.14f, 0}, {10, 0.28f, 20});
        Stand({0.4f, 0.1f, -8});
        // Mostly along the edge at x = 0, and only slightly towards it. Without any hindrance it
        // would reach 0.4 - 3 = -2.6, so -2 leaves little room for getting stuck. The block's 0.28
        // is just below the step height of 0.3.
        const Vector3 at = Walk({-1.5f, 0, 6}, 2);
        EXPECT_NEAR(at.y, 0.28f, 0.03f);
        EXPECT_LT(at.x, -2);
    });
}

TEST_F(Movers, StepOutOfASteepNotch) {
    game.Do([&] {
        // Between a bank and a low ledge, where neither side is ground to stand on.
        Shape([](float x, float) { return std::clamp(x * 1.7f, -1.0f, 4.0f); });
        // Its top is at 0.1 and its edge at x = -0.1, where the bank runs down beneath it.
        Block({-5.1f, -0.4f, 0}, {10, 1, 20});
        Stand({0.3f, 1, 0});
        const Vector3 at = Walk({-3, 0, 0}, 1);
        EXPECT_LT(at.x, -2);
        EXPECT_NEAR(at.y, 0.1f, 0.03f);
    });
}

TEST_F(Movers, RunUnderASlantingWingInSlowFramesAndStayAboveTheGround) {
    frame = 0.1f;
    game.Do([&] {
        const auto height = [](float, float z) { return std::max(0.0f, (z + 5) * 0.2f); };
        Shape(height);
        Block({0, 1.7f, 0}, {8, 0.8f, 3.6f})->transform.SetRotation(Quaternion::Euler(4, 28, 16));
        Stand({0, 0.1f, -8});
        for (int start = -20; start <= 20; ++start)
            for (const float aside : {-4.0f, 0.0f, 4.0f}) {
                SCOPED_TRACE(std::to_string(start) + " aside " + std::to_string(aside));
                // Slanting runs start half a second's drift to the other side, so that after 5.25
                // metres of z they cross the line of the straight run. At 0.1 seconds a frame,
                // each move is over a metre long and is split into 4 steps.
                mover->transform.SetPosition({float(start) * 0.2f - aside / 2, 0.1f, -8});
                const Vector3 at = Walk({aside, 0, 10.5f}, 1.3f);
                EXPECT_GT(at.y, height(at.x, at.z) - 0.1f);
            }
    });
}

TEST_F(Movers, RunIntoANarrowNotchInSlowFramesAndStayOutsideOfItsSides) {
    frame = 0.1f;
    game.Do([&] {
        constexpr float Wide = 6, Deep = 6, HalfAngle = 3;
        Shape([](float, float) { return 0.0f; });
        for (const float side : {-1.0f, 1.0f}) {
            const Quaternion turn = Quaternion::Euler(0, -side * HalfAngle, 0);
            // Both inner faces start at the origin and turn 3 degrees apart, so 6 metres out the
            // gap is 2 * 6 * sin(3°) = 0.63 wide: just enough for a walker of 0.6, and less with
            // every step inwards.
            things.push_back(Block(turn * Vector3{side * Wide / 2, 0, -Deep / 2}, {Wide, 8, Deep}));
            things.back()->transform.SetRotation(turn);
        }
        Stand({0, 0.1f, -9});
        for (const float aside : {-6.0f, -2.0f, 0.0f, 2.0f, 6.0f}) {
            SCOPED_TRACE(aside);
            mover->transform.SetPosition({0, 0.1f, -9});
            Walk({0, 0, 11}, 0.5f);
            const Vector3 at = Walk({aside, 0, 11}, 1);
            // 0 is the land, 1 and 2 are the blocks.
            for (const std::size_t side : {1u, 2u}) {
                const Vector3 within = things[side]->transform.PointToLocal(at);
                // In a block's own space a point is outside once x or z is more than half its size
                // from the middle; one of the two is enough.
                EXPECT_GT(std::max(std::abs(within.x) / Wide, std::abs(within.z) / Deep), 0.5f);
            }
        }
    });
}

}  // namespace

/*
 * Creates each place in a game of its own and probes it with physics from the origin: for free
 * room, level ground, a wall in each of 72 directions, and ground that reaches as far as that
 * wall.
 */
#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/physics/Physics.h"
#include "game/testing/WholeGame.h"

namespace {

struct Place {
    const char* name;
    float level;     // metres around the origin that are flat and free
    float farthest;  // where walls end it at the latest
};

Vector3 Toward(int degrees) {
    return Quaternion::Euler(0, float(degrees), 0) * Vector3::Forward;
}

TEST(Places, HaveRoomToStandAndNoWayOut) {
    for (const Place& place : {Place{"Hangar", 3, 28}, {"Ready room", 3, 9}, {"Desert land", 12, 160}}) {
        SCOPED_TRACE(place.name);
        WholeGame game;
        game.Do([&] { Create(*Template(place.name)); });
        game.Step();
        game.Do([&] {
            const LayerMask ground = LayersNamed({"Ground"});
            EXPECT_THAT(physics->InSphere({0, 1, 0}, place.level, ~ground), testing::IsEmpty());
            for (int degrees = 0; degrees < 360; degrees += 5) {
                SCOPED_TRACE(degrees);
                const Vector3 way = Toward(degrees);
                // Starts 1 m above the origin's height and ends 1 m below it, so a slightly wrong
                // floor is still found and its height reported.
                const auto floor = physics->Ray(way * place.level + Vector3::Up, -Vector3::Up, 2, ground);
                // ASSERT leaves only the lambda: the remaining directions are skipped, but the
                // next place is still tried.
                ASSERT_TRUE(floor);
                EXPECT_NEAR(floor->point.y, 0, 0.001f);

                const auto wall = physics->Ray({0, 1.5f, 0}, way, place.farthest, ~ground);
                ASSERT_TRUE(wall);
                // The wall is hit at a height of 1.5, so this ray runs from 51.5 down to -8.5.
                EXPECT_TRUE(physics->Ray(wall->point + Vector3::Up * 50, -Vector3::Up, 60, ground));
            }
        });
    }
}

}  // namespace

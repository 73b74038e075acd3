/*
 * Draws white walls lit by coloured lamps and checks the colours that come out: beside a shadow,
 * among more lamps than are lit at once, and from far away.
 */
#include "engine/look/TestStudio.h"
#include "engine/maths/Random.h"
#include "engine/scenery/Lamp.h"

namespace {

Ref<Lamp> AddLampAt(Vector3 place, Colour colour, float strength, float range) {
    const Ref<Lamp> lamp = CreateEmpty("Lamp", {.position = place})->Add<Lamp>();
    lamp->colour = colour;
    lamp->strength = strength;
    lamp->range = range;
    return lamp;
}

TEST_F(TestStudio, ALampShinesInTheShadowOfAnother) {
    Do([&] {
        AddWhite({0, 0, 8}, Solid::Box, {30, 30, 0.1f});
        AddWhite({0, 0, -1}, Solid::Box, {3, 3, 0.1f});
        const Ref<Lamp> spot = AddLampAt({0, 0, -2}, Blue, 100, 30);
        // The cone opens 50 degrees to each side, so at the small box, 1 away, it is about 1.2 in
        // radius and falls wholly on it.
        spot->angle = 100;
        spot->shadows = true;
        EXPECT_EQ(Row(), "black black black");
        for (const float x : {-4.0f, 0.0f, 4.0f})
            AddLampAt({x, 0, 7}, Red, 3, 3);
        EXPECT_EQ(Row(), "red red red");
    });
}

TEST_F(TestStudio, AmongHundredsOfLampsTheBrightestShines) {
    Do([&] {
        AddWhite({0, 0, 30}, Solid::Box, {90, 90, 0.1f});
        Random random(1);
        // Each green lamp weighs at most 0.01 / 8, far less than the red one, which must therefore
        // be among those chosen.
        for (int i = 0; i < 240; ++i)
            AddLampAt({random.Float(-12, 12), random.Float(-6, 6), random.Float(0, 24)}, Green, 0.01f,
                      random.Float(8, 16));
        AddLampAt({0, 0, 26}, Red, 60, 12);
        EXPECT_EQ(NameOf(camera->Picture(640, 360)->At(320, 180)), "red");
    });
}

TEST_F(TestStudio, AFarLampShines) {
    Do([&] {
        AddWhite({0, 0, 400}, Solid::Box, {900, 900, 0.1f});
        AddLampAt({0, 0, 330}, Red, 30000, 150);
        EXPECT_EQ(Row(), "black red black");
    });
}

}  // namespace

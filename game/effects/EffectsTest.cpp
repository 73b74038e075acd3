/*
 * Tries single effects in a whole game, without any player's input. Things are made from templates
 * or put together by hand inside Do, and where time matters, Run lets some seconds pass before the
 * next look. What is checked are the numbers behind the picture: rates, colours, mesh points, and
 * which things are active. Each test has a game of its own, so nothing is carried over from one to
 * the next.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/effects/Particles.h"
#include "engine/effects/Trail.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Surroundings.h"
#include "game/effects/animators/MoveBlock.h"
#include "game/effects/animators/VFXActivatorController.h"
#include "game/effects/glows/DoomGlow.h"
#include "game/effects/lighting/SceneLightingController.h"
#include "game/effects/weather/SandEffectController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/WholeGame.h"

namespace {

// Two bursts of different age are there at once. The first is made at 0 seconds and the second at
// 2.5, so at the last look they are 5.3 and 2.8 seconds old: one has to be gone while the other
// hasn't begun to dissolve. If copies shared their fading, the older would take the younger with
// it.
TEST(Effects, OrgansFlyAndFadeEachByTheirOwnDeath) {
    WholeGame game;
    game.Do([] {
        const Ref<SceneObject> ground = CreateEmpty("Ground", {.position = Vector3{-10, -5, 0}});
        ground->transform.SetLocalScale({20, 10, 20});
        ground->Add<BoxCollider>();
    });
    const auto burst = [&] {
        Ref<SceneObject> organs;
        game.Do([&] {
            organs = Create(*Template("Gore burst"), {.position = Vector3{-8, 0, 0}})->FindChild("Organs");
        });
        return organs;
    };
    const Ref<SceneObject> first = burst();
    game.Run(0.5f);
    EXPECT_GT(first->Child(2)->transform.Position().y, 2.5f);
    game.Run(2);
    const Ref<SceneObject> second = burst();
    game.Run(2.8f);
    game.Do([&] {
        EXPECT_FALSE(first->IsActive());
        EXPECT_EQ(second->GetBelow<Drawn>()->Wears().dissolve, 0);
    });
}

// Cover is the share of the glow's own alpha that an eye at that place gets. From 5 before or
// behind it is whole, and in the plane of the glow it is nothing. At 5 across and 0.253 out of the
// plane, an angle of about 3 degrees, it is half.
TEST(Effects, AGlowSpreadsOutwardFromBothSidesAndFadesAtItsEdge) {
    WholeGame game;
    game.Do([] {
        const Ref<DoomGlow> glow = CreateEmpty("Glow")->Add<DoomGlow>();
        const std::pair<Vector3, float> cases[] = {
            {{0, 0, -5}, 1}, {{0, 0, 5}, 1}, {{5, 0, 0.253f}, 0.5f}, {{5, 0, 0}, 0}};
        for (const auto& [eye, cover] : cases) {
            Mesh mesh;
            glow->UpdateMeshVR(mesh, {}, eye);
            EXPECT_NEAR(mesh.colours[0].a, cover * glow->quadColor.a, 0.01f);
            // Only the two views from straight ahead are whole. In both, this corner has to be
            // pushed out towards negative x and y, so the spread can't turn inward when seen from
            // behind.
            if (cover == 1)
                EXPECT_LT(mesh.positions[6].x + mesh.positions[6].y, -1.4f);
        }
    });
}

TEST(Effects, TheLightingShowsTheGlowsThatHaveNoManagerWheneverTheyCome) {
    WholeGame game;
    Ref<SceneObject> lighting, late;
    // Sixteen points make one glow. The short run comes first, so that the lighting can take up
    // what was made or destroyed just before.
    const auto shown = [&] {
        game.Run(0.1f);
        return lighting->GetBelow<BuiltMesh>()->Get().positions.size() / 16;
    };
    game.Do([&] {
        CreateEmpty("Eye")->Add<Camera>();
        lighting = Create(*Template("Lighting"));
        for (const char* name : {"Road lamp", "Glowing lamps"})
            Create(*Template(name), {.position = Vector3{0, 0, 5}});
    });
    EXPECT_EQ(shown(), 2u);
    // The flare adds two glows to the two of the lamps, and takes both away again when it is
    // destroyed.
    game.Do([&] { late = Create(*Template("Signal flare")); });
    EXPECT_EQ(shown(), 4u) << "a map is built later";
    game.Do([&] { late->Destroy(); });
    EXPECT_EQ(shown(), 2u);
}

// The border is 2 thick around 21, so its near face is at 20. The player is 20 away from that
// face, then 3, then 20 again: the lattice has to come, and also to go.
TEST(Effects, TheEdgeOfALevelShowsToWhoComesNear) {
    constexpr float Away = 20;
    WholeGame game;
    Ref<BuiltMesh> lattice;
    game.Do([&] {
        Create(*Template("Managers"));
        Create(*Template("Player rig"));
        CreateEmpty("Border", {.position = Vector3{0, 0, Away + 1}})
            ->Add<BoxCollider>()
            ->SetSize({80, 80, 2});
        lattice = Create(*Template("Level edge"))->Get<BuiltMesh>();
    });
    for (const auto& [place, isShown] : {std::pair{0.0f, false}, {Away - 3, true}, {0.0f, false}}) {
        game.Do([&] { ZelvorPlayerController::instance->transform.SetPosition({0, 0, place}); });
        game.Run(0.1f);
        game.Do([&] {
            const std::vector<Vector3>& places = lattice->Get().positions;
            EXPECT_EQ(!places.empty(), isShown) << "at " << place;
            // This holds for an empty lattice too, so it tells something only at the near place.
            // There, all points lie on the near face or less than 1 behind it, which is inside the
            // border.
            EXPECT_TRUE(std::ranges::all_of(
                places, [](Vector3 point) { return point.z >= Away && point.z < Away + 1; }));
        });
    }
}

// Shadows win where both kinds of sun are asked for, and the baked one is left where neither is.
// These calls don't set a strength, so it has to stay at the default of a SunLight.
TEST(Effects, AMapChoosesOneSunAndKeepsWhatItDoesNotSet) {
    WholeGame game;
    game.Do([] {
        SceneLightingController& light = *Create(*Template("Lighting"))->Get<SceneLightingController>();
        const Ref<Surroundings> air = CreateEmpty("Air")->Add<Surroundings>();
        const std::tuple<bool, bool, Ref<Sun>> cases[] = {{true, true, light.sunShadows},
                                                          {false, true, light.sunNoShadows},
                                                          {false, false, light.sunBaked}};
        for (const auto& [shadows, noShadows, sun] : cases) {
            light.SetMapLightning({.sunShadows = shadows, .sunNoShadows = noShadows});
            // The list holds this sun and no other, so the one chosen in the round before has to
            // be gone from it.
            EXPECT_EQ(FindAll<Sun>(), std::vector{sun});
            EXPECT_EQ(sun->shadows, shadows);
            EXPECT_EQ(sun->strength, SunLight().strength);
        }
        // Zero is a strength like any other, and must not be taken for one that wasn't set.
        light.SetMapLightning({.sunLightIntensity = 0, .ambientIntensity = 0.5f});
        EXPECT_EQ(light.sunShadows->strength, 0);
        EXPECT_EQ(air->ambientLight, 0.5f);
    });
}

TEST(Effects, AGustSwellsToItsEndBeforeItMayDie) {
    WholeGame game;
    Ref<SandEffectController> gust;
    game.Do([&] { gust = Create(*Template("Sand gust"))->Get<SandEffectController>(); });
    const Particles& sand = *gust->object.Get<Particles>();
    // The rate moves by one in each waitingTime, so the whole way takes rateMax of these steps.
    const float ramp = gust->rateMax * gust->waitingTime;
    game.Do([&] { gust->ActivateWind(); });
    game.Run(ramp / 2);
    EXPECT_NEAR(sand.rate, gust->rateMax / 2, 1);
    // This comes halfway up and must not cut the gust short: one ramp later the rate is full. Only
    // the next call, made at the top, lets it fall.
    game.Do([&] { gust->DeactivateWind(); });
    game.Run(ramp);
    EXPECT_EQ(sand.rate, gust->rateMax);
    game.Do([&] { gust->DeactivateWind(); });
    game.Run(ramp / 2);
    // Halfway down, a new start must not hold up the fall. The tenth of a second on top leaves
    // time for the last step.
    game.Do([&] { gust->ActivateWind(); });
    game.Run(ramp / 2 + 0.1f);
    EXPECT_FALSE(sand.IsEmitting());
}

TEST(Effects, WhatStirsTheGroundStirsSnowWhereItLies) {
    WholeGame game;
    Ref<SceneObject> dust;
    // More red than blue counts as sand. The dust and its marks have to agree each time, so a
    // change that reaches only one of them fails here.
    const auto isSand = [&] {
        const Colour colour = dust->Get<Particles>()->colour, marks = dust->GetBelow<Trail>()->colour;
        EXPECT_EQ(colour.r > colour.b, marks.r > marks.b);
        return colour.r > colour.b;
    };
    game.Do([&] { dust = Create(*Template("Track dust")); });
    game.Run(0.1f);
    EXPECT_TRUE(isSand());
    // The snow comes when the dust has already run for a while, so a colour chosen once at its
    // start would not do.
    game.Do([] { Create(*Template("Boreal snow")); });
    game.Run(0.1f);
    EXPECT_FALSE(isSand());
}

TEST(Effects, BlinkersAndBlocksKeepTheirTimes) {
    WholeGame game;
    Ref<SceneObject> thing;
    game.Do([&] {
        thing = CreateEmpty("Thing");
        thing->Add<Particles>()->loops = true;
        thing->Add<MoveBlock>()->moveYAmount = -2;
        const Ref<VFXActivatorController> blinker = thing->Add<VFXActivatorController>();
        // Only the first text is a pair of numbers. Those after it must leave its times as they
        // are.
        for (const char* text : {"2,3", "7", "x,y", ""})
            blinker->TakeSpawnParams(text);
    });
    // Each time is counted from the moment before, so the looks are at 1.9, 2.1, 6, 11.9 and 14.9
    // seconds. With 2 on and 3 off, the blinker plays from 0 to 2, 5 to 7 and 10 to 12, which fits
    // the first, third and fourth. The block is halfway to -2 at 6, there at 11.9, and back by
    // 14.9.
    const std::tuple<float, bool, float> moments[] = {
        {1.9f, true, 0}, {0.2f, false, 0}, {3.9f, true, -1}, {5.9f, true, -2}, {3, false, 0}};
    for (const auto& [seconds, plays, height] : moments) {
        game.Run(seconds);
        EXPECT_EQ(thing->Get<Particles>()->IsEmitting(), plays) << seconds;
        EXPECT_NEAR(thing->transform.Position().y, height, 0.05f) << seconds;
    }
}

}  // namespace

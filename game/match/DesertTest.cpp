/*
 * Tests the desert level in a running game: the lanes and spawn points against the path network, a
 * flight against the level's edge, the written waves against the rules for playable ones, and the
 * list of preloaded models. Each test opens a `Story`, enters the level through `InDesert`, and
 * reads the game's state inside `Do` or `Ask`. The flight also drives the player's input from
 * outside and waits for what follows.
 */
#include <gmock/gmock.h>

#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/ModelSearch.h"
#include "engine/scenery/Preload.h"
#include "game/match/TestMatch.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

// The ray ends at the point itself, so whatever stands behind it can't hide it.
bool IsInSight(Vector3 eyes, Vector3 point) {
    return !physics->Ray(eyes, (point - eyes).Normalized(), Distance(eyes, point), LayersForRays,
                         Triggers::Skip);
}

TEST(Desert, EveryLaneLeadsToTheGateFromOutOfSight) {
    Story story;
    InDesert(story).game.Do([] {
        const Vector3 beforeGate = TheDirector().target->transform.Position() + Vector3{0, 0, 5};
        for (const AttackGroup& lane : TheDirector().attackGroups)
            for (const Ref<SceneObject>& point : lane.spawnPoint) {
                SCOPED_TRACE(point->Name());
                const Vector3 place = point->transform.Position();
                for (const char* kind : {"", "Large"}) {
                    EXPECT_TRUE(Paths::instance->NearestPoint(place, 0.6f, kind));
                    const Path way = Paths::instance->Find(place, beforeGate, kind);
                    EXPECT_EQ(way.status, PathStatus::Complete);
                    // `along` has a length of 1, so the cross product below gives how far a corner
                    // lies beside the straight line from gate to lane. With `along` (0, 0, 1), a
                    // corner at (10, 0, 50) from the gate is 10 off, well below 32.
                    const Vector3 along = (lane.GetAveragePosition() - beforeGate).Flat().Normalized();
                    for (const Vector3 corner : way.corners)
                        EXPECT_LT(Cross((corner - beforeGate).Flat(), along).Length(), 32)
                            << "by another gap";
                }
                for (const Ref<SceneObject>& start : TheHub().playerSpawnLocationsA)
                    EXPECT_FALSE(IsInSight(start->transform.Position() + Vector3{0, 2.2f, 0},
                                           place + Vector3{0, 3, 0}));
            }
        for (const int team : {0, 1}) {
            EXPECT_EQ(TheHub().SpawnPointsOf(team).size(), 8u);
            for (const Ref<SceneObject>& start : TheHub().SpawnPointsOf(team)) {
                EXPECT_TRUE(Paths::instance->NearestPoint(start->transform.Position(), 0.3f))
                    << start->Name();
                EXPECT_TRUE(Paths::instance->CanReach(start->transform.Position(), beforeGate))
                    << start->Name();
            }
        }
    });
}

TEST(Desert, NoFlightLeavesIt) {
    Story story;
    Story::Player& ann = InDesert(story);
    ann.game.Do([] { ZelvorPlayerController::instance->MovePlayerToPosition({0, 3, 66}); });
    ASSERT_TRUE(ann.Plays("wait 0.6 \n look ~0,16,10 \n tap MouseRight 0.9"));
    const auto flies = [] { return ZelvorPlayerController::instance->isJumping; };
    ASSERT_TRUE(ann.Sees(flies, 1));
    // The start of the flight has to be seen first. Otherwise this would already hold on the
    // ground, and the place would be read too early.
    ASSERT_TRUE(ann.Sees(std::not_fn(flies)));
    // Any landing from 66.9 to 73.1 passes.
    EXPECT_NEAR(ann.Ask([] { return ZelvorPlayerController::instance->transform.Position().z; }), 70, 3.1f);
}

TEST(Desert, EachDifficultyHasEightWavesThatNeedNoMending) {
    using enum AppSettings::Difficulty;
    Story story;
    InDesert(story).game.Do([] {
        for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane}) {
            // Has to be set before `ReadWaves`, whose result is expected to carry the name of this
            // difficulty.
            AppSettings::instance->difficulty = difficulty;
            const WaveManagerConfig written = TheDirector().ReadWaves().value();
            EXPECT_EQ(written.Difficulty, NameOf(difficulty));
            EXPECT_EQ(written.waves.size(), 8u);
            // Both sides are compared as text, so a wave that `PlayableWaves` drops or alters
            // shows up as a difference.
            EXPECT_EQ(WaveManagerConfig::ToJSON(written),
                      WaveManagerConfig::ToJSON(
                          {PlayableWaves(written.waves, TheDirector().enemyKinds), written.Difficulty}));
        }
    });
}

TEST(Desert, WhatComesLaterIsLoadedWithTheLevel) {
    Story story;
    InDesert(story).game.Do([] {
        std::set<std::string> models;
        // The search hands out names in portions, which are gathered until it is done. Further
        // models do no harm, as only a superset is asked for.
        for (ModelSearch search(*TheHub().object.Get<Preload>()); !search.IsDone();)
            models.merge(search.Next());
        EXPECT_THAT(models, testing::IsSupersetOf({"runner", "flyer", "brute", "turret", "droid"}));
    });
}

}  // namespace

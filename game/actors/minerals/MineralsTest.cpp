/*
 * Checks that health follows the difficulty, that the builder gains exactly what deposits lose
 * when the master leaves, and that a collector pushes a player aside. Act and Ask run code on one
 * peer, Everywhere on all, and time passes while the peers run.
 */
#include "engine/panels/Text.h"
#include "game/actors/TestField.h"
#include "game/actors/minerals/MineralExtractor.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/scripted/Senses.h"
#include "game/testing/Story.h"

namespace {

using Minerals = TestField;

TEST_F(Minerals, GateAndCollectorHaveTheHealthOfTheDifficultyAtTheStart) {
    using enum AppSettings::Difficulty;
    prepare = [](AppSettings& settings) { settings.difficulty = Normal; };
    TestGame& ann = Join("Ann");
    const int gate = Build(ann, "WarpGate", {0, 0, 30});
    int collector = 0;
    Act(ann,
        [&] { collector = network->Create("Collector", {}, {}, OwnedBy::Room)->Get<ZelvorActor>()->id; });
    const auto healths = [&] {
        return Ask(ann, [&] { return std::pair(Actor(gate).CurrentHealth, Actor(collector).CurrentHealth); });
    };
    // On Normal the collector has the gentle 625, not its template's health.
    EXPECT_EQ(healths(), std::pair(5000, 625));
    Act(ann, [] { network->Client().SetRoomProperties({RoomKeys::Difficulty.Is(Hard)}); });
    Act(ann, [] { GameControllerBase::instance->GetRoomPropertiesBase(); });
    StartMatch(ann);
    EXPECT_EQ(healths(), std::pair(4000, 500));

    // Each stage starts the game anew, and mends nothing.
    Act(ann, [&] { Hurt(gate, 10), Hurt(collector, 10); });
    // Raises the event that FitHealth listens to. As the difficulty hasn't changed, the 10 points
    // of damage stay: 500 - 10 = 490.
    Act(ann, [] { GameControllerBase::instance->GameStarted.Raise(); });
    EXPECT_EQ(healths(), std::pair(3990, 490));
}

TEST_F(Minerals, TheBuilderGainsWhatDepositsLoseThroughAChangeOfMaster) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    Act(ann, [] {
        for (const float x : {-3.0f, 3.0f})
            network->Create("Minerals", {x, 0, 20}, {}, OwnedBy::Room);
    });
    // Each peer holds its own count, so all are set alike; 2 deposits of 8 make 16.
    Everywhere([] {
        for (const Ref<MineralSource>& deposit : FindAll<MineralSource>())
            deposit->currentResources = deposit->maxResources = 8;
    });
    const auto left = [] {
        int sum = 0;
        for (const Ref<MineralSource>& deposit : FindAll<MineralSource>())
            sum += deposit->currentResources;
        return sum;
    };
    const auto gathered = [] { return GameControllerBase::instance->Stats.GatheredResources; };
    const int extractor = Build(bob, "MineralExtractor", {0, 0, 20});
    // Longer than the one-second tick, so a tick without waves has passed and taken nothing.
    peers.Run(1.5f);
    EXPECT_EQ(Ask(ann, left), 16);
    const auto says = [&](const char* work) {
        return Ask(ann, [&] {
            return Actor<MineralExtractor>(extractor).txtMinerals->Get().starts_with(
                LocalizationManager::GetText(work));
        });
    };
    EXPECT_TRUE(says("WorkPaused")) << "No waves run yet.";

    StartMatch(ann);
    // With 6 of 16 gone the first deposit still holds 2, so the change of master falls in the
    // middle of it.
    ASSERT_TRUE(peers.RunUntil(ann, [&] { return left() == 10; }));
    EXPECT_TRUE(says("Extracting..."));
    // Bob built the extractor, so the master who does the taking gains nothing.
    EXPECT_EQ(Ask(ann, gathered), 0);
    Leave(ann);
    ASSERT_TRUE(peers.RunUntil(bob, [&] { return !Actor<MineralExtractor>(extractor).active; }));
    // All 16 arrive: none are lost or paid twice in the handover.
    EXPECT_EQ(Ask(bob, gathered), 16);
    // Cat joins after the last tick and knows the amounts only from the briefings.
    Join("Cat").Do([&] {
        EXPECT_EQ(left(), 0);
        EXPECT_TRUE(FindFirst<MineralSource>()->mineralsEmpty->IsActive());
        EXPECT_EQ(Actor<MineralExtractor>(extractor).mineralsExtracted, 16);
    });
}

TEST(Collector, ShovesAsideWhoStandsInItsWay) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        Story story;
        Story::Player& ann = story.Alone(gear);
        Ref<SceneObject> collector;
        const auto aside = [&] { return std::abs(collector->transform.PointToLocal(Senses::Feet()).x); };
        ann.game.Do([&] {
            collector = network->Create("Collector", Senses::Feet(), {}, OwnedBy::Room);
            EXPECT_LT(aside(), 0.1f);
        });
        ASSERT_TRUE(ann.Plays("wait 1"));
        // The push ends at the hull's half width plus 0.5; at 3 metres a second, one second is
        // ample for 1.3.
        EXPECT_GT(ann.Ask(aside), 1.3f);
    }
}

}  // namespace

/*
 * Tests three small components in running games: timed removal between two players in a room,
 * extras that depend on the frame rate, and the version label. Each test sets up its objects
 * inside Do, lets time or frames pass where the component needs them, and then looks at the
 * result.
 */
#include <gtest/gtest.h>

#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/foundation/scripts/AutoDestroy.h"
#include "game/foundation/scripts/FPSComponentEnabler.h"
#include "game/foundation/scripts/ShowApplicationVersion.h"
#include "game/testing/ManagedGame.h"

namespace {

TEST(Scripts, WhatTheRoomSharesIsDestroyedByItsOwnerOnly) {
    TestPeers peers(AllClasses());
    peers.Write("templates/Spark.json",
                R"({"components": {"NetworkView": {}, "AutoDestroy": {"SelfDestroyTime": 1}}})");
    TestGame &master = peers.AddInRoom("Ann"), &owner = peers.AddInRoom("Ben");
    const auto sparks = [](TestGame& game) {
        std::size_t count = 0;
        game.Do([&] { count = FindAll<AutoDestroy>().size(); });
        return count;
    };
    // Only the owner's copy gets 2 seconds; the master's copy of it keeps the 1 second of the
    // template.
    owner.Do([] { network->Create("Spark", {}, {})->Get<AutoDestroy>()->SelfDestroyTime = 2; });
    // This one is the master's own and isn't shared.
    master.Do([] { Create(*Template("Spark")); });
    peers.Run(0.5f);
    EXPECT_EQ(sparks(master), 2);
    // At 1.5 seconds the master's own spark is gone. The shared one has passed its time there too,
    // but must wait for its owner.
    peers.Run(1);
    EXPECT_EQ(sparks(master), 1);
    // At 2.5 seconds the owner's time is over as well, and the spark must be gone for both.
    peers.Run(1);
    EXPECT_EQ(sparks(master) + sparks(owner), 0);
}

TEST(Scripts, ExtrasAppearOnFastMachinesAndStay) {
    ManagedGame game;
    game.Start();
    game.Do([] {
        const Ref<SceneObject> extra = CreateEmpty("Extra");
        const Ref<FPSComponentEnabler> enabler = CreateEmpty("Enabler")->Add<FPSComponentEnabler>();
        extra->SetActive(false);
        enabler->toEnable = {extra};
        enabler->enableOverFPS = 60;
        // The last step falls back to 30 and still expects the extra, since nothing hides it
        // again.
        for (const auto& [frameRate, isShown] : {std::pair{59, false}, {60, true}, {30, true}}) {
            Game::Current()->clock.pinnedFrameRate = frameRate;
            // The rate is looked at only on being enabled, so each step switches off and on again.
            enabler->SetEnabled(false);
            enabler->SetEnabled(true);
            EXPECT_EQ(extra->IsActive(), isShown) << frameRate;
        }
    });
}

TEST(Scripts, TheVersionIsShown) {
    ManagedGame game;
    game.Start([](AppSettings& build) { build.CurrentVersion = "2.3.4"; });
    Ref<Text> label;
    game.Do([&] {
        label = CreateEmpty("Label")->Add<Text>();
        label->object.Add<ShowApplicationVersion>();
    });
    // The label is written on the component's first frame, so one must pass before it is read.
    game.Step();
    game.Do([&] { EXPECT_EQ(label->Get(), "Build 2.3.4"); });
}

}  // namespace

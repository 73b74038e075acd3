/*
 * Watches how units move in the owner's game and in a second one, at 30 and at 90 frames a second.
 * The fixture joins Bob, spoils the line and then looks at both games in small steps. One test
 * measures turns after a new order, the other counts jumps in a battle.
 */
#include "game/gallery/battle/Skirmish.h"
#include "game/vehicles_ai/testing/MotionWatch.h"

namespace {

/// What Ann, who owns all units, and Bob see at so many frames a second, over a bad line.
class Motion : public Arena, public testing::WithParamInterface<float> {
protected:
    // The members below are set up before this body runs, so Bob has already joined when the line
    // turns bad and his frame rate is set.
    Motion() {
        peers.Weather() = {.delay = 0.05f, .jitter = 0.06f, .loss = 0.02f};
        peers.SetFrameRate(game, GetParam());
        peers.SetFrameRate(bob, GetParam());
    }

    void Watch(float seconds) {
        // At 30 frames a second this looks about three times a frame.
        constexpr float Step = 1 / 90.0f;
        for (; seconds > 0; seconds -= Step) {
            peers.Run(Step);
            anns.Look();
            bobs.Look();
        }
    }

    TestGame& bob = Join("Bob");
    MotionWatch anns{game}, bobs{bob};
};

INSTANTIATE_TEST_SUITE_P(, Motion, testing::Values(30.0f, 90.0f));

TEST_P(Motion, WhoIsSentElsewhereTurnsOnceAndQuickly) {
    std::vector<Ref<TalvecAISystem>> squad;
    // Stands them 8 m apart, at -16, -8, 0 and 8.
    for (const char* kind : {"CombatDroid", "TRepeater", "Drone", "Mech"})
        squad.push_back(Spawn(kind, {static_cast<float>(squad.size()) * 8 - 16, 0, 0}));
    const auto send = [&](Vector3 way) {
        game.Do([&] {
            for (const auto& unit : squad)
                unit->object.Get<ControllableActor>()->Move(unit->transform.Position() + way);
        });
    };
    send({0, 0, 30});
    peers.Run(2);
    // Both watches get looks at the walking squad before their turns are cleared, so the count
    // begins with the new order.
    Watch(0.1f);
    anns.turned.clear();
    bobs.turned.clear();
    send(Quaternion::Euler(0, 107, 0) * Vector3{0, 0, 12});
    Watch(1.5f);
    for (const MotionWatch* watch : {&anns, &bobs}) {
        EXPECT_LT(watch->quickestTurn, 800);
        for (const auto& unit : squad) {
            const auto [right, left] = watch->turned.at(unit->id);
            EXPECT_NEAR(right, 107, 12) << unit->object.Name();
            EXPECT_LT(left, 8) << unit->object.Name();
        }
    }
}

TEST_P(Motion, NobodyJumpsInABattle) {
    const Ref<Skirmish> skirmish = Spawn<Skirmish>("Skirmish", {}, OwnedBy::Room);
    skirmish->Resize(50);
    Watch(15);
    EXPECT_EQ(anns.jumps, 0) << anns.longestJump << " m by " << anns.jumper;
    // Copies may be corrected now and then: for 12.5 unit minutes the limit is 3.75, so three
    // jumps pass and four do not.
    EXPECT_LT(static_cast<float>(bobs.jumps), bobs.unitMinutes * 0.3f) << bobs.longestJump << " m by " << bobs.jumper;
}

}  // namespace

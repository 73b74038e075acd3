/*
 * Sets off mines, bugs, machines and ice in a running match and checks whom they hurt, what they
 * leave behind and how long they hold. The fixture starts the match, Put() creates things inside
 * ann's game, and the tests let time pass with Run() or wait for a condition with Sees(). A Ref
 * turns false once its object is gone, which is how a blast is noticed.
 */
#include "engine/content/Templates.h"
#include "engine/effects/Decal.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/RigidBody.h"
#include "game/match/TestMatch.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/effects/Icicle.h"
#include "game/weapons/explosives/BugBomb.h"
#include "game/weapons/explosives/RadialExplosion.h"

namespace {

/// Alone in the desert, in a match that runs.
class Explosives : public testing::Test {
protected:
    // EXPECT, since GoogleTest's ASSERT returns from the function and cannot be used in a
    // constructor.
    Explosives() { EXPECT_TRUE(ann.Plays("press Start \n until state is GameInProgress")); }

    Ref<ZelvorActor> Put(const std::string& name, Vector3 place, OwnedBy owner = OwnedBy::Room) {
        return ann.Ask([&] { return network->Create(name, place, Quaternion(), owner)->Get<ZelvorActor>(); });
    }

    Story story;
    Story::Player& ann = InDesert(story);
};

}  // namespace

TEST_F(Explosives, AMineWaitsForSomebodyAndHurtsByDistance) {
    const Ref<ZelvorActor> mine = Put("ProximityMine", {0, 0, 15}, OwnedBy::Me);
    story.peers.Run(1.5f);
    // Left alone for 1.5 s the mine must still be there, or the blast below would prove nothing
    // about the targets.
    ASSERT_TRUE(mine);
    const Ref<ZelvorActor> near = Put("Range target", {2.5f, 0, 15}), far = Put("Range target", {-5, 0, 15});
    ASSERT_TRUE(ann.Sees([&] { return !mine; }, 1.1f));
    // The near target stands 2.5 m from the mine and loses 150, the far one at 5 m nothing.
    EXPECT_EQ(near->StartingHealth - near->CurrentHealth, 150);
    EXPECT_EQ(far->CurrentHealth, far->StartingHealth);
}

TEST_F(Explosives, ABlastScorchesTheGroundBelowAWaymark) {
    const Ref<ZelvorActor> mine = Put("ProximityMine", {0, 0.9f, 15}, OwnedBy::Me);
    ann.game.Do([] { Create(*Template("Teleport point"), {.position = Vector3(0, 0, 15)}); });
    story.peers.Run(1.5f);
    Put("Range target", {2.5f, 0, 15});
    ASSERT_TRUE(ann.Sees([&] { return !mine; }, 1.1f));
    // The mine hung 0.9 m up over the waymark, so a mark below 0.2 has gone through to the ground.
    EXPECT_LT(ann.Ask([] { return FindFirst<Decal>()->transform.Position().y; }), 0.2f);
}

TEST_F(Explosives, ABugBlowsUpOnceAtItsVictimAndALargeOneLeavesTwo) {
    const Ref<ZelvorActor> bug = Put("BugBomb", {-4, 0, 0});
    const Ref<ZelvorActor> me = ann.Ask([] { return ZelvorCharacter::Local(); });
    ASSERT_TRUE(ann.Sees([&] { return bug->IsDead; }, 6));
    // The bug is dead before its object goes. Health is read between the two, so a second blast at
    // its removal would show as a further loss.
    const int left = me->CurrentHealth;
    EXPECT_LT(left, me->StartingHealth - 20);
    ASSERT_TRUE(ann.Sees([&] { return !bug; }, 8));
    EXPECT_GE(me->CurrentHealth, left);

    const Ref<ZelvorActor> large = Put("BugBombL2", {0, 0, 35});
    story.peers.Run(0.1f);
    ann.game.Do([&] { Slay(*large); });
    story.peers.Run(0.9f);
    // Armed bugs are counted 0.9 s after the death, when the two left behind must be ready.
    EXPECT_EQ(ann.Ask([] {
        return std::ranges::count_if(FindAll<BugBomb>(), [](const auto& one) { return one->isArmed; });
    }),
              2);
}

TEST_F(Explosives, ThePiecesOfAMachineFlyAwayFromWhereItFaced) {
    const Ref<ZelvorActor> drone = Put("Drone", {0, 0, 25});
    story.peers.Run(0.1f);
    const Vector3 front = ann.Ask([&] {
        // Forward is read in the same step as the killing, while the drone is sure to be there.
        Slay(*drone);
        return drone->transform.Forward();
    });
    story.peers.Run(0.6f);
    ann.game.Do([&] {
        const Ref<RadialExplosion> debris = FindFirst<RadialExplosion>();
        Vector3 way;
        // The offsets of the pieces add up to their common direction. Below -0.7 that lies within
        // about 45 degrees of straight backward.
        for (const Ref<RigidBody>& piece : debris->object.GetAllBelow<RigidBody>())
            way += piece->transform.Position() - debris->transform.Position();
        EXPECT_LT(Dot(way.Flat().Normalized(), front), -0.7f);
    });
}

TEST_F(Explosives, IceHoldsAPlayerUntilItsBlockBreaksAndAStunHoldsAnAlien) {
    const auto mayMove = [] { return ZelvorPlayerController::instance->movementEnabled; };
    const Ref<SceneObject> breath = ann.Ask([] {
        const Vector3 chest = ZelvorCharacter::Local()->Avatar->transform.Position() - Vector3::Up * 0.5f;
        // The source stands 3 m behind the chest and the breath 2 m, so it starts a metre ahead of
        // its parent.
        const Ref<SceneObject> source =
            network->Create("Range target", chest - Vector3::Forward * 3, Quaternion());
        return Create(*Template("Ice breath"), {.parent = source, .position = chest - Vector3::Forward * 2});
    });
    ASSERT_TRUE(ann.Sees([&] { return !mayMove(); }, 2));
    ann.game.Do([&] {
        // The breath goes first, or it could freeze the player again after the block breaks.
        breath->Destroy();
        Slay(*ZelvorCharacter::Local()->object.GetBelow<Icicle>()->object.Get<ZelvorActor>());
    });
    EXPECT_TRUE(ann.Sees(mayMove, 0.2f));

    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 12});
    // Two metres of walking prove that the alien moves at all before it is stunned.
    ASSERT_TRUE(ann.Sees([&] { return alien->transform.Position().z < 10; }, 3));
    ann.game.Do([&] { alien->AddStunStateNetworked(); });
    // Half a second to come to a stand; from there it has to stay for 9 s and be off again within
    // 3 more.
    story.peers.Run(0.5f);
    const Vector3 held = alien->transform.Position();
    story.peers.Run(9);
    EXPECT_LT(Distance(alien->transform.Position(), held), 0.1f);
    EXPECT_TRUE(ann.Sees([&] { return Distance(alien->transform.Position(), held) > 2; }, 3));
}

/*
 * Checks selection and handedness on a real rig in a small test world. The first test creates
 * droids around the player and follows them through selecting, grouping and dying. The second
 * changes the settings of a running game and looks at which hand got the pointer, the turning
 * stick and the wrist screen.
 */
#include <gtest/gtest.h>

#include "engine/network/Network.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/player/movement/VRSmooth.h"
#include "game/testing/Yard.h"

namespace {

TEST(RigSelection, OnlyOwnUnitsAreSelectedAndGroupsLoseTheirDead) {
    Story story;
    story.Alone().game.Do([] {
        using Actors = ZelvorPlayerController::Actors;
        ZelvorPlayerController& rig = Yard::Rig();
        const auto droid = [](Vector3 place) {
            return network->Create("CombatDroid", place, Quaternion())->Get<ZelvorActor>();
        };
        const Ref<ZelvorActor> ahead = droid({1, 0, 8}), behind = droid({3, 0, -5});
        // It has the same owner as the other two, but its bot id of 7 must keep it out of the
        // selection.
        droid({-1, 0, 8})->ownerBotId = 7;
        // It takes no orders.
        network->Create("RideableTank", {9, 0, 9}, Quaternion());

        rig.SelectAllUnitsOfType(ZelvorActor::ActorType::Bot, false);
        EXPECT_EQ(rig.selectedUnits, (Actors{ahead, behind}));
        rig.AssignAttackGroup(2);
        rig.SelectAllUnitsOfType(ZelvorActor::ActorType::Bot, true);
        EXPECT_EQ(rig.selectedUnits, Actors{ahead});
        // Narrowing the selection must also take the mark off the droid that dropped out.
        EXPECT_FALSE(behind->object.Get<ControllableActor>()->selected);

        // Group 2 held both droids, so selecting it now must leave one, in the selection and in
        // the stored group.
        ahead->ActorDeath();
        rig.SelectAttackGroup(2);
        EXPECT_EQ(rig.selectedUnits, Actors{behind});
        EXPECT_EQ(rig.attackGroup2, Actors{behind});
        EXPECT_TRUE(rig.contextualUIController->editActorPanel->IsActiveSelf());
        // Group 3 was never assigned, and choosing it still clears what was selected.
        rig.SelectAttackGroup(3);
        EXPECT_TRUE(rig.selectedUnits.empty());
    });
}

TEST(RigHands, HandednessDecidesWhichHandPointsAndWhichTurns) {
    const struct {
        AppSettings::MainHand mainHand;
        bool swaps, leftPoints, leftTurns;
    } cases[] = {{AppSettings::MainHand::Left, false, true, false},
                 {AppSettings::MainHand::Left, true, true, true},
                 {AppSettings::MainHand::Right, true, false, false}};
    // All cases share one yard, so each change of settings has to reach a rig that is already in
    // use.
    Yard yard;
    for (const auto& one : cases) {
        yard.Choose([&](AppSettings& settings) {
            settings.mainHand = one.mainHand;
            settings.swapControlsInLeftHandedMode = one.swaps;
        });
        yard.player.game.Do([&] {
            const ZelvorPlayerController& rig = Yard::Rig();
            for (const Ref<VRInteractor>& hand : {rig.LeftHand, rig.RightHand}) {
                EXPECT_EQ(hand->object.Get<VRPointer>()->IsEnabled(), hand->IsLeftHand() == one.leftPoints);
                EXPECT_EQ(hand->object.Get<VRSmooth>()->moveSetup == VRSmooth::MoveSetup::TURN,
                          hand->IsLeftHand() == one.leftTurns);
            }
            // The wrist screen hangs on the hand that doesn't point, so that the other can reach
            // it.
            EXPECT_EQ(rig.InterCom->Parent()->Name(),
                      one.leftPoints ? "InterComTransformR" : "InterComTransform");
        });
    }
}

}  // namespace

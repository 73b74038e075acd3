/*
 * Checks what hangs in the slots of a player's body and what the main hand holds, through drawing,
 * dropping, exchanging, rewards, match rules and resets. Most tests play gestures by script or
 * change the rig inside the game, then compare the one line of text from `Carried`. Weapons travel
 * between slot and hand, so an id that is in neither was lost, is on its way back after a drop, or
 * is in the other hand. Waits in the scripts matter, since a dropped weapon returns only after a
 * second.
 */
#include <gtest/gtest.h>

#include "engine/network/Network.h"
#include "game/actors/rewards/Loot.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/interaction/Grabbable.h"
#include "game/match/GameControllerBase.h"
#include "game/player/PersonalInventoryController.h"
#include "game/testing/Yard.h"
#include "game/weapons/carrying/ItemSlot.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

/// A player in a headset, whose weapons hang on its body.
class Inventory : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(ann.Plays("wait 1")); }

    static PersonalInventoryController& Worn() { return *Yard::Rig().inventoryController; }
    // To be called inside the player's game, with an id from the table of weapons. It creates the
    // weapon there for the network and gives back its item, still in no slot.
    static Ref<VRInteractableItem> NewWeapon(const std::string& id) {
        const std::string& prefab = AppSettings::instance->weaponConfig.FindById(id)->prefab;
        return network->Create(prefab, {0, 1, 1}, Quaternion())->Get<WeaponNetManager>()->item;
    }
    /// The ids in the order of the slots, and after a bar what the main hand holds.
    std::string Carried() {
        return ann.Ask([] {
            std::string ids;
            for (const Ref<VRInteractableItem>& item : Worn().GetInventoryItems())
                ids += item->itemId + " ";
            const Ref<VRInteractableItem> held = Yard::Rig().MainHand()->heldItem;
            return ids + "|" + (held ? " " + held->itemId : "");
        });
    }

    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
};

TEST_F(Inventory, AWeaponIsDrawnFromTheHipAndComesBackASecondAfterItsDrop) {
    EXPECT_EQ(Carried(), "AK5 AK2 Multi |");
    // The hand moves away after the grip, so that later presses don't happen at a slot.
    ASSERT_TRUE(ann.Plays("reach \"Right bottom\" right \n tap RightGrip \n hand right 0.2,-0.2,0.5"));
    EXPECT_EQ(Carried(), "AK2 Multi | AK5");
    // This button exchanges gun and multitool: the gun goes back to its slot, and the next press
    // draws it again.
    ASSERT_TRUE(ann.Plays("tap RightLower \n wait 0.3"));
    EXPECT_EQ(Carried(), "AK5 AK2 | Multi");
    ASSERT_TRUE(ann.Plays("tap RightLower \n wait 1.2"));
    EXPECT_EQ(Carried(), "AK2 Multi | AK5");

    ASSERT_TRUE(ann.Plays("tap RightGrip \n wait 0.6"));
    // Some 0.6 seconds after the drop the gun is in neither place; after 1.2 it hangs in its slot
    // again.
    EXPECT_EQ(Carried(), "AK2 Multi |");
    ASSERT_TRUE(ann.Plays("wait 0.6"));
    EXPECT_EQ(Carried(), "AK5 AK2 Multi |");
}

TEST_F(Inventory, WhoAlwaysHoldsAWeaponChangesItAtTheBodyWithEitherHandAndDropsItNowhere) {
    ann.game.Do([] { AppSettings::instance->gripType = AppSettings::GripType::Permanent; });
    // Both hands leave the body, so that the second press in `grips` finds no slot.
    const std::string away = "\n hand right 0.2,-0.2,0.5 \n hand left -0.2,-0.2,0.5 \n wait 0.2";
    const auto grips = [&](const std::string& slot, const std::string& hand) {
        const std::string button = hand == "right" ? "RightGrip" : "LeftGrip";
        ASSERT_TRUE(ann.Plays("reach \"" + slot + "\" " + hand + "\n tap " + button + away));
        // With a permanent grip this press must not drop the weapon. The wait is longer than a
        // dropped weapon needs to come back.
        ASSERT_TRUE(ann.Plays("tap " + button + "\n wait 1.5")) << "where nothing hangs";
    };
    grips("Right bottom", "right");
    EXPECT_EQ(Carried(), "AK2 Multi | AK5");
    // The second round shows that each gun has gone back to its own place, where it can be gripped
    // again.
    for (int time = 0; time < 2; ++time) {
        grips("Left bottom", "right");
        EXPECT_EQ(Carried(), "AK5 Multi | AK2");
        grips("Right bottom", "right");
        EXPECT_EQ(Carried(), "AK2 Multi | AK5");
    }
    grips("Right bottom", "right");
    EXPECT_EQ(Carried(), "AK2 Multi | AK5") << "its own place is free";

    // Some centimetres beside its grip, where the other grip of the gun in hand is nearer.
    ASSERT_TRUE(
        ann.Plays("look ~0,0,0.5 \n hand right -0.26,-0.8,0.03 0,0,0 0.3 \n wait 0.4 \n tap RightGrip" +
                  away + "\n wait 1.5 \n look ~0,1.7,5"));
    EXPECT_EQ(Carried(), "AK5 Multi | AK2");
    grips("Right bottom", "right");

    // The new gun takes a free slot, so there is one more to exchange.
    ann.game.Do([] { EXPECT_TRUE(Worn().TryStoreItem(NewWeapon("AK4"))); });
    grips("Left bottom", "left");
    // AK2 is in the left hand now, which `Carried` doesn't show.
    EXPECT_EQ(Carried(), "AK4 Multi | AK5");
    grips("Right top", "left");
    // The left hand lets AK2 go back to its hip and takes AK4 instead, while the main hand keeps
    // AK5 throughout.
    EXPECT_EQ(Carried(), "AK2 Multi | AK5");
    EXPECT_EQ(ann.Ask([] { return Yard::Rig().LeftHand->heldItem->itemId; }), "AK4");
}

TEST(InventoryAtAScreen, BeginsWithTheGunThatWasBoughtOrDrawnLast) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Mouse);
    // Resets the loadout and tells what is in the main hand a second later, or an empty text for
    // nothing.
    const auto begins = [&] {
        ann.game.Do([] { Yard::Rig().inventoryController->ResetInventory(); });
        EXPECT_TRUE(ann.Plays("wait 1"));
        const Ref<VRInteractableItem> held = ann.Ask([] { return Yard::Rig().MainHand()->heldItem; });
        return held ? held->itemId : "";
    };
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_EQ(begins(), "AK5");
    // The first key draws AK2, the second changes to the multitool. The reset must go back to AK2,
    // the last gun.
    ASSERT_TRUE(ann.Plays("tap Digit5 \n wait 0.5 \n tap E \n wait 0.5"));
    EXPECT_EQ(begins(), "AK2") << "the multitool is no gun";
    // A weapon to try goes before the one drawn last, which is still AK2.
    ann.game.Do([] { *PersonalInventoryController::weaponToTry = "AK5"; });
    EXPECT_EQ(begins(), "AK5");
}

TEST_F(Inventory, TheSelectorGivesBackAGunButLeavesABurdenWhereItWasLetGo) {
    const std::string opens = "tap LeftLower \n wait 0.3", closes = "tap LeftLower \n wait 1";
    ann.game.Do([] { Yard::Rig().SelectInventoryItem(SlotPositions::RightBottom); });
    // Opening and closing without a choice must end with the same gun in hand.
    ASSERT_TRUE(ann.Plays("wait 0.3 \n" + opens + "\n" + closes));
    EXPECT_EQ(Carried(), "AK2 Multi | AK5");

    ann.game.Do([] {
        const Ref<SceneObject> burden = network->Create("PayloadBaseObject", {0, 1, 1}, {});
        burden->Get<Grabbable>()->isGrabbable = true;
        Yard::Rig().SelectInventoryItem(burden->GetBelow<VRInteractableItem>());
    });
    ASSERT_TRUE(ann.Plays("wait 0.3 \n" + opens));
    // The player is moved four metres away while the selector is open, so that giving the burden
    // back would have to pull it along.
    ann.game.Do(
        [] { Yard::Rig().MovePlayerToPosition(Yard::Rig().transform.Position() + Vector3{4, 0, 0}); });
    ASSERT_TRUE(ann.Plays(closes));
    // The hand stays empty, and AK5 hangs in its slot rather than taking the burden's place.
    EXPECT_EQ(Carried(), "AK5 AK2 Multi |");
}

TEST_F(Inventory, HangsWhereASeatedPlayerReachesIt) {
    // In metres below the eyes: there are a lap and the arms of a chair.
    constexpr float Lap = 0.55f;
    ann.game.Do([] { AppSettings::instance->SeatedMode = true; });
    ASSERT_TRUE(ann.Plays("wait 0.1"));
    ann.game.Do([] {
        // Height is compared with the eyes, as these are what a chair lowers: a slot must be less
        // than 0.55 metres below them.
        for (const SlotPositions place : {SlotPositions::RightBottom, SlotPositions::LeftBottom})
            EXPECT_GT(Worn().GetSlot(place)->transform.Position().y,
                      Yard::Rig().centerEyeAnchor->transform.Position().y - Lap);
    });
    ASSERT_TRUE(ann.Plays("reach \"Right bottom\" right \n tap RightGrip \n hand right 0.2,-0.2,0.5"));
    EXPECT_EQ(Carried(), "AK2 Multi | AK5");
}

TEST_F(Inventory, ARaisedPalmSwapsWeaponAndMultitoolOnceForEachGesture) {
    ann.game.Do([] {
        AppSettings::instance->ironManMode = true;
        Yard::Rig().SelectInventoryItem(SlotPositions::RightBottom);
    });
    // The first pose turns the palm away again, which ends the gesture before; without it a second
    // playing would be no new one. The half second in the raised pose must still swap only once.
    const std::string gesture =
        "hand left -0.1,-0.2,0.4 0,0,0 \n hand left -0.1,-0.2,0.4 -90,90,0 \n wait 0.5";
    ASSERT_TRUE(ann.Plays(gesture));
    EXPECT_EQ(Carried(), "AK5 AK2 | Multi");
    ASSERT_TRUE(ann.Plays(gesture));
    EXPECT_EQ(Carried(), "AK2 Multi | AK5");
}

TEST_F(Inventory, RewardsTakeOnlySlotsThatTheLoadoutLeavesFree) {
    ann.game.Do([] {
        Yard::Rig().SelectInventoryItem(SlotPositions::RightBottom);
        // Three slots are free beside the loadout, so the fourth AK6 is refused and takes nobody's
        // place.
        for (const bool fits : {true, true, true, false})
            EXPECT_EQ(Worn().TryStoreItem(NewWeapon("AK6")), fits);
        Yard::Rig().AddWeaponReward(NewWeapon("AK4"));
    });
    // The reward goes straight to the hand, and AK5 from there back to its own slot.
    EXPECT_EQ(Carried(), "AK6 AK6 AK6 AK5 AK2 Multi | AK4");
    ASSERT_TRUE(ann.Plays("wait 0.5 \n tap RightGrip \n wait 1.5"));
    // With all slots taken, AK4 has none to return to and is gone after its drop.
    EXPECT_EQ(Carried(), "AK6 AK6 AK6 AK5 AK2 Multi |");
}

TEST_F(Inventory, AMatchTakesAwayWhatItForbidsAndAResetLeavesNothingBehind) {
    ann.game.Do([] {
        Yard::Rig().SelectInventoryItem(SlotPositions::RightBottom);
        // AK5 is in hand at this moment and must go all the same. The multitool stays, though it
        // isn't in the list.
        GameControllerBase::instance->allowedWeapons = {"AK2", "AK6"};
        Worn().RefreshInventory();
        // Nor do its crates hold any of that.
        for (int i = 0; i < 100; ++i) {
            const Loot loot = Loot::Draw({}, -1);
            // All hundred draws must give AK6, although AK2 is allowed as well. A negative index
            // would become a huge one here, and `at` would throw.
            EXPECT_EQ(AppSettings::instance->weaponConfig.weapons.at(std::size_t(loot.weapon)).id, "AK6");
        }
    });
    EXPECT_EQ(Carried(), "AK2 Multi |");

    ann.game.Do([] {
        // An empty list forbids nothing, so AK5 is back after the reset.
        GameControllerBase::instance->allowedWeapons.clear();
        AppSettings::instance->preloadWeapon = true;
        AppSettings::instance->mainHand = AppSettings::MainHand::Left;
        Yard::Rig().SelectInventoryItem(SlotPositions::LeftBottom);
        // The dropped gun is still on its way back when two resets follow at once. Neither may
        // leave a second AK2 in the world.
        Yard::Rig().MainHand()->Drop();
        Worn().ResetInventory();
        Worn().ResetInventory();
    });
    ASSERT_TRUE(ann.Plays("wait 1.5 \n expect count AK2_Rifle is 1"));
    // With preloading the gun drawn last is in hand from the start, here in the left one, which is
    // now the main hand.
    EXPECT_EQ(Carried(), "AK5 Multi | AK2");
}

}  // namespace

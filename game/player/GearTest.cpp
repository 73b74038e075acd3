/*
 * Takes players to and fro between headset and screen, by the key and by a headset put on or off,
 * and checks after each change that nothing else has changed. `ChangesBothWays` plays four
 * changes, compares feet, gaze and eye height with those just before, and lets `ExpectFit` check
 * hands, carried weapons and displays for the present mode. The long test repeats this with a gun,
 * the multitool and a burden in hand, each stage building on the one before. Two more tests cover
 * a gaze straight up or down and a seat in a vehicle.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/scenery/Vignette.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/interaction/Grabbable.h"
#include "game/match/GameControllerBase.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/movement/RigTravel.h"
#include "game/testing/Yard.h"
#include "game/units/testing/Riding.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

/// Has chosen all in a headset that would be in the way at a screen, which offers none of it.
void ChooseForHeadset(AppSettings& settings) {
    settings.TunnelVision = true;
    settings.jetPackMode = AppSettings::JetPackMode::Disabled;
    settings.locomotionType = AppSettings::LocomotionType::Teleport;
    settings.preferredReloadMethod = AppSettings::PreferredReloadMethod::Manual;
    settings.gripType = AppSettings::GripType::Permanent;
}

/// There and back twice: by the key, and by a headset that comes or goes.
std::vector<std::string> Changes(bool beginsFlat) {
    // From the screen this leads to the headset, the screen, the headset and the screen again, so
    // each way is gone once by the key and once by the headset itself.
    if (beginsFlat)
        return {"wear headset", "tap F6", "tap F6", "wear nothing"};
    return {"tap F6", "tap F6", "wear nothing", "wear headset"};
}

/// One player through a whole match, who changes between the headset and the screen at every turn.
class GearChange : public testing::TestWithParam<Story::Gear> {
protected:
    void SetUp() override {
        ann.game.Do([] {
            ChooseForHeadset(*AppSettings::instance);
            // The settings were written directly, so fitting the way of reloading is asked for
            // here.
            Yard::Rig().inventoryController->FitReloading();
        });
        ASSERT_TRUE(ann.Plays("wait 1.5"));
    }

    // To be called inside the player's game, as it looks up that player's rig. An empty hand gives
    // an empty text.
    static std::string HeldId() {
        const Ref<VRInteractableItem> item = Yard::Rig().RightHand->heldItem;
        return item ? item->itemId : "";
    }
    bool IsFlat() {
        return ann.Ask([] { return AppSettings::instance->FPSMode; });
    }

    /// Each way there and back. `held` is what the right hand has, or "a gun" for any.
    void ChangesBothWays(const std::string& held) {
        const bool beginsFlat = IsFlat();
        for (const std::string& change : Changes(beginsFlat)) {
            SCOPED_TRACE(held + ", " + change);
            const bool wasFlat = IsFlat();
            // Taken anew before each change, so that small shifts are measured one by one and
            // don't add up.
            const View before = ann.Ask(Seen);
            ASSERT_TRUE(ann.Plays(change + "\n wait 0.6"));
            // A change that does nothing would pass all the checks below, which only look for
            // sameness.
            ASSERT_NE(IsFlat(), wasFlat);
            // Whoever has lost the headset in a match finds it paused.
            if (ann.Ask([] { return AppSettings::instance->isPaused; }))
                ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.6"));
            const View now = ann.Ask(Seen);
            // Ten centimetres and two degrees are allowed. The eyes must be between 1.55 and 1.85
            // metres above the feet in both modes.
            EXPECT_LT(Distance(now.feet, before.feet), 0.1f);
            EXPECT_LT(Angle(now.gaze, before.gaze), 2);
            EXPECT_NEAR(now.eyes, 1.7f, 0.15f);
            ann.game.Do([&] { ExpectFit(held); });
        }
        // Four changes end where they began, so the steps that follow can still be chosen by the
        // first gear.
        EXPECT_EQ(IsFlat(), beginsFlat);
    }

    // Must stay above `ann`, which is made from it: members are set up in the order of their
    // declaration.
    Story story;
    Story::Player& ann = story.Alone(GetParam());

private:
    struct View {
        Vector3 feet, gaze;
        float eyes = 0;
    };
    static View Seen() {
        const Transform& eyes = Yard::Rig().centerEyeAnchor->transform;
        const Vector3 feet = RigTravel::Feet(Yard::Rig());
        // The gaze is flattened, so that only its heading counts and a tilt that the change takes
        // away does not.
        return {feet, eyes.Forward().Flat(), eyes.Position().y - feet.y};
    }

    static void ExpectFit(const std::string& held) {
        const AppSettings& settings = *AppSettings::instance;
        const ZelvorPlayerController& rig = Yard::Rig();
        const bool isFlat = settings.FPSMode;
        if (held == "a gun")
            EXPECT_TRUE(rig.RightHand->heldItem && rig.RightHand->heldItem->object.Get<VRGunHandler>());
        else
            EXPECT_EQ(HeldId(), held);
        // The left hand may be empty or at the second grip of a weapon, but holds no item of its
        // own.
        EXPECT_FALSE(rig.LeftHand->heldItem && !rig.LeftHand->heldItem->IsSecondGrip());

        for (const Ref<VRInteractableItem>& item : rig.inventoryController->GetInventoryItems()) {
            // What is carried hangs visibly on the body only in a headset, where it must also be
            // ready to be gripped. At a screen it is hidden.
            EXPECT_EQ(item->object.IsActive(), !isFlat) << item->itemId;
            EXPECT_TRUE(isFlat || item->CanInteract()) << item->itemId;
            const Ref<VRGunHandler> gun = item->object.Get<VRGunHandler>();
            // In a headset a gun does half as much damage again: 30 in the table becomes 45. Going
            // back must take this off, and going there twice must not add it twice. The multitool
            // is left out.
            if (const auto* known = settings.weaponConfig.FindById(item->itemId);
                gun && item->itemId != "Multi")
                EXPECT_EQ(gun->damage, known->damage + (isFlat ? 0 : known->damage / 2)) << item->itemId;
        }
        // Tunnel vision was chosen for both, but may narrow the view only in a headset.
        EXPECT_EQ(FindFirst<Vignette>()->narrows, !isFlat);
        EXPECT_EQ(rig.HUD->permanentHud->IsActive(), isFlat && !rig.contextualUIOpen);
        EXPECT_EQ(rig.InterCom->IsActive(), !isFlat);
        EXPECT_FALSE(rig.Looks()->headMeshes.front()->object.IsActive());
        // The display at a screen comes from the mode alone; the player's own choice must not be
        // overwritten by it.
        EXPECT_FALSE(settings.ShowPermanentHUD);
    }
};

INSTANTIATE_TEST_SUITE_P(Begins, GearChange, testing::Values(Story::Gear::Mouse, Story::Gear::Headset),
                         [](const auto& test) {
                             // Gives the two runs readable names in place of numbers.
                             return test.param == Story::Gear::Mouse ? "AtTheScreen" : "InAHeadset";
                         });

TEST(GearChangeLookingUpOrDown, LeavesThePlayerWalking) {
    Yard yard;
    for (const int turn : {0, 20, 45})
        for (const int pitch : {-90, 90}) {
            // The order is tilt, turn, roll. At a tilt of 90 degrees either way the gaze has no
            // heading when flattened, so the change can't simply take it from there.
            const std::string head = std::to_string(pitch) + "," + std::to_string(turn) + ",0";
            ASSERT_TRUE(yard.Plays("wear headset \n head 0,1.7,0 " + head +
                                   " 0.05 \n wait 0.2 \n wear nothing \n wait 0.2"));
            const Vector3 before = yard.Feet();
            ASSERT_TRUE(yard.Plays("tap " + std::string(pitch < 0 ? "D" : "A") + " 0.2"));
            // At the default walking speed 0.2 seconds would give 1.5 metres; less is asked for,
            // but a player who is stuck fails.
            EXPECT_GT(Distance(yard.Feet(), before), 0.3f) << head;
        }
}

}  // namespace

TEST_P(GearChange, LeavesHandsBodyWeaponsViewAndDisplaysRightAtEveryTurnOfAMatch) {
    // Who begins with empty hands draws a gun at the screen, and keeps it.
    ASSERT_TRUE(ann.Plays("headset: tap F6 \n headset: wait 0.5 \n headset: tap F6 \n headset: wait 0.5"));
    // An ASSERT inside the helper leaves only the helper. This macro carries the failure on, so
    // that later stages don't run on a broken one.
    ASSERT_NO_FATAL_FAILURE(ChangesBothWays("a gun"));
    // The gun in hand is not among the items counted.
    EXPECT_EQ(ann.Ask([] { return Yard::Rig().inventoryController->GetInventoryItems().size(); }), 2u);

    // The first such step takes the multitool into the hand, the same step after the changes
    // brings the gun back.
    ASSERT_TRUE(ann.Plays("mouse: tap E \n headset: tap RightLower \n wait 0.5"));
    ASSERT_NO_FATAL_FAILURE(ChangesBothWays("Multi"));
    ASSERT_TRUE(ann.Plays("mouse: tap E \n headset: tap RightLower \n wait 0.5"));

    ann.game.Do([] {
        GameControllerBase::instance->StartGameBase();
        const Transform& eyes = Yard::Rig().centerEyeAnchor->transform;
        // Something to grip hangs right before the eyes, yet the changes must keep the gun in
        // hand.
        network->Create("PayloadBaseObject", eyes.Position() + eyes.Forward() * 1.2f, {})
            ->Get<Grabbable>()
            ->isGrabbable = true;
    });
    ASSERT_NO_FATAL_FAILURE(ChangesBothWays("a gun"));

    ann.game.Do([] {
        Yard::Rig().SelectInventoryItem(
            FindByName("PayloadBaseObject(Clone)")->GetBelow<VRInteractableItem>());
    });
    ASSERT_TRUE(ann.Plays("wait 0.5"));
    // The burden's id is asked for rather than written here, and must come through all the
    // changes.
    const std::string burden = ann.Ask(HeldId);
    ASSERT_NO_FATAL_FAILURE(ChangesBothWays(burden));
    ASSERT_TRUE(ann.Plays("mouse: tap G \n headset: tap RightGrip \n wait 1.5"));
    EXPECT_NE(ann.Ask(HeldId), burden) << "it can be let go of";
}

TEST(GearChangeAboard, LeavesThePlayerOverTheSeatLookingAhead) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        const bool isFlat = gear == Story::Gear::Mouse;
        SCOPED_TRACE(isFlat ? "mouse" : "headset");
        Story story;
        Story::Player& ann = story.Add("Ann", gear, "gallery/vehicles");
        Riding rider(story, ann);
        // In a headset the head starts beside the middle and turned away, so boarding has
        // something to put right: a player who was centred already would prove little.
        ASSERT_TRUE(ann.Plays("until health > 0 \n wait 0.7 \n headset: head 0.5,1.7,0.4 0,108,0"));
        SceneObject& tank = *ann.Ask([] { return FindByName("Tank"); });
        ASSERT_TRUE(rider.TeleportsOnto(tank));
        // Seated means driving here, with the feet within ten centimetres of the seat and the eyes
        // within three degrees of its heading.
        const auto expectSeated = [&](const std::string& when) {
            SCOPED_TRACE(when);
            ann.game.Do([&] {
                const VehicleSeats& seats = *tank.Get<VehicleSeats>();
                const Transform& seat = seats.driverSeat.seatPosition->transform;
                EXPECT_TRUE(seats.IsDrivenHere());
                EXPECT_LT(Distance(RigTravel::Feet(Yard::Rig()), seat.Position()), 0.1f);
                EXPECT_LT(Angle(Senses::Eyes().Forward().Flat(), seat.Forward().Flat()), 3);
            });
        };
        expectSeated("boarded");
        for (const std::string& change : Changes(isFlat)) {
            ASSERT_TRUE(ann.Plays(change + "\n wait 0.6"));
            expectSeated(change);
        }
        // After four changes the handles must still be free to take, and must still steer.
        ASSERT_TRUE(rider.TakesHandles(tank));
        EXPECT_TRUE(rider.Steers("W", 0.5f));
    }
}

/*
 * Plays the weapons page as a player would, and checks what is owned, paid, carried and shown.
 * Scripts given to Plays press and read the menu, while Do and Ask run code in that player's game
 * to prepare its state or look at it. Each test has its own Story with one player. Three of them
 * first call SellOnlyKnownWeapons, because their outcome hangs on the prices and damage of all
 * that is offered.
 */
#include <gmock/gmock.h>

#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/menu/loadout/Loadout.h"
#include "game/online/opponents/SalesController.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"

namespace {

// The id must be one that the catalogue knows, since the result is dereferenced unchecked.
const Loadout::Weapon& WeaponCalled(const char* id) {
    return *AppSettings::instance->weaponConfig.FindById(id);
}

/// For what depends on all that is for sale. The game's own shop grows.
void SellOnlyKnownWeapons() {
    struct Offer {
        const char* id;
        int cost, damageASecond;
    };
    // A damage of 0 marks what WorthBuying doesn't measure against the player's guns. EnergyBlade
    // does the most by far, to show that melee weapons are passed over.
    constexpr Offer Offers[] = {{"AK2", 0, 157},     {"MK2", 300, 0},          {"KL228", 2500, 230},
                                {"AK6", 4000, 212},  {"PlasmaBow", 6000, 220}, {"EnergyBlade", 8000, 516},
                                {"AK8", 10000, 217}, {"AK9", 12000, 0},        {"AK4", 20000, 309}};
    // Goes through the catalogue and not the offers, so whatever isn't named above is taken off
    // sale. Whether a weapon is locked stays as it was.
    for (Loadout::Weapon& weapon : AppSettings::instance->weaponConfig.weapons) {
        const Offer* offer = std::ranges::find(Offers, weapon.id, &Offer::id);
        weapon.available = offer != std::end(Offers);
        if (weapon.available) {
            weapon.cost = offer->cost;
            weapon.damageASecond = offer->damageASecond;
        }
    }
}

TEST(Loadout, ABoughtWeaponIsChargedOnceAndCarriedAlsoAfterARestart) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        // Saved, or nothing would be left after the restart whatever was paid.
        AppSettings::instance->SetMinerals(2600);
        // At its usual price, so that the sums below hold.
        SalesController::instance->ManageSales(
            {{{.type = "Weapon", .itemId = "AK6", .cost = WeaponCalled("AK6").cost}}});
    });
    ASSERT_TRUE(ann.Plays(R"(
        press Weapons
        press "Slots/Back slot")"));
    // Reads the label in the armory's list, so the page must be open with its list filled.
    const auto price = [](const char* weapon) {
        return FindByPath("/Menu/Weapons/Centre/Armory/Weapons/List/" + std::string(weapon))
            ->FindChild("Price")
            ->Get<Text>()
            ->Get();
    };
    // AK6 is marked as an offer although its cost is the usual one; KL228, which isn't on sale,
    // shows a plain price.
    EXPECT_TRUE(ann.Ask([&] { return price("AK6"); }).starts_with("<icon=offer>"));
    EXPECT_TRUE(ann.Ask([&] { return price("KL228"); }).starts_with("$"));
    // AK6 can't be paid from 2600, so pressing Buy must leave it in the list. KL228 can, and once
    // owned it must offer no Buy for another slot either.
    ASSERT_TRUE(ann.Plays(R"(
        press List/AK6
        press Weapon/Buy
        expect count List/AK6 is 1
        press List/KL228
        press Weapon/Buy
        expect shown "KL228 Shotgun"
        press "Slots/Left shoulder"
        press List/KL228
        expect count Weapon/Buy is 0)"));
    ann.game.Do([] {
        // KL228 is owned by now, so a second purchase is refused and nothing more is charged.
        EXPECT_FALSE(Loadout::Buy(WeaponCalled("KL228")));
        Loadout::Assign(SlotPositions::Back, WeaponCalled("KL228"));
        // Refused because AK6 is still locked, so the slot keeps KL228 and has a single entry.
        Loadout::Assign(SlotPositions::Back, WeaponCalled("AK6"));
        EXPECT_EQ(std::ranges::count(AppSettings::instance->initialLoadout, SlotPositions::Back,
                                     &InventoryMap::position),
                  1);
    });

    // From here on the game knows only what was saved, which is what the checks below are about.
    ann.game.Restart();
    ann.game.Do([] { Game::Current()->scenes.Load("Desert"); });
    ann.game.Run(4);
    ann.game.Do([] {
        // The 2600 less one payment of 2500 for KL228. A second charge, or one for AK6, would give
        // another sum.
        EXPECT_EQ(AppSettings::instance->totalMinerals, 100);
        const PersonalInventoryController& body = *ZelvorPlayerController::instance->inventoryController;
        EXPECT_EQ(body.TryGetItem(SlotPositions::Back)->itemId, "KL228");

        Loadout::Clear(SlotPositions::Back);
        // Read from the body and not from the list, to show that Clear takes effect at once.
        EXPECT_FALSE(body.TryGetItem(SlotPositions::Back));
        // Put in directly, because Assign takes only a weapon and could not bring in an unknown
        // id. At must give null for it.
        AppSettings::instance->initialLoadout.push_back({"No such gun", SlotPositions::Back});
        EXPECT_FALSE(Loadout::At(SlotPositions::Back));
    });
}

TEST(Loadout, TheArmoryHasRoomForEachNewWeapon) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        // Makes the list as long as the catalogue allows; Offered still leaves out its two ids.
        for (Loadout::Weapon& weapon : AppSettings::instance->weaponConfig.weapons)
            weapon.available = true;
    });
    ASSERT_TRUE(ann.Plays(R"(
        press Weapons
        press "Slots/Back slot"
        wait 0.2)"));
    EXPECT_THAT(ann.Ask([] { return Misfits(*FindByPath("/Menu/Weapons/Centre")); }), testing::IsEmpty());
    // The list has to scroll for its later entries: the wheel is turned over AK8 before Axe is
    // pressed.
    EXPECT_TRUE(ann.Plays(R"(
        aim List/AK8
        wheel -10
        wait 0.2
        press List/Axe
        expect shown "Returning Axe")"));
}

TEST(Loadout, WhatIsCarriedThereIsNotOfferedAgain) {
    Story story;
    // AK2 offers Assign before it is put on the right hip. When that slot is opened again, the
    // page shows AK2 as equipped, and AK5 can then take its place.
    EXPECT_TRUE(story.Add("Ann").Plays(R"(
        press Weapons
        press "Slots/Right hip"
        expect shown Equipped
        press List/AK2
        expect count Weapon/Assign is 1
        press Weapon/Assign
        press "Slots/Right hip"
        expect shown "AK2 Pulse Rifle"
        expect shown Equipped
        press List/AK5
        press Weapon/Assign
        expect shown "AK5 Machine Pistol")"));
}

TEST(Loadout, WhoCanAffordAWeaponIsLedToIt) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        SellOnlyKnownWeapons();
        // Exactly the 300 that MK2 costs, so the test also covers a price equal to the minerals.
        // The purchase leaves 0, and the notice must go.
        AppSettings::instance->totalMinerals = WeaponCalled("MK2").cost;
        // The total was set directly, so the event is raised by hand for those who listen to it.
        AppSettings::instance->OnMineralsUpdate.Raise();
    });
    EXPECT_TRUE(ann.Plays(R"(
        press Weapons
        press Places/Home
        press Weapons
        press Slots/Notice
        expect shown "MK2 Grenade"
        press Weapon/Buy
        expect count Slots/Notice is 0)"));
    ann.game.Do([] {
        EXPECT_FALSE(Loadout::IsLocked(WeaponCalled("MK2")));
        EXPECT_TRUE(Loadout::HasMultitool());
    });
}

TEST(Loadout, TheShopPutsForwardNothingWeakerThanOnesOwn) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        SellOnlyKnownWeapons();
        AppSettings::instance->totalMinerals = 8000;
        // The blade costs all of the 8000 and is the dearest. WorthBuying passes over melee
        // weapons and takes KL228, whose 230 is more than the 212 of AK6 and the 220 of PlasmaBow.
        EXPECT_EQ(Loadout::BestAffordable()->id, "EnergyBlade");
        EXPECT_EQ(Loadout::WorthBuying()->id, "KL228");
        ASSERT_TRUE(Loadout::Buy(WeaponCalled("KL228")));
        // 5500 are left. AK6 with 212 is weaker than the owned 230, and PlasmaBow at 6000 is too
        // dear, so MK2 remains, whose damage of 0 isn't compared.
        EXPECT_EQ(Loadout::WorthBuying()->id, "MK2") << "the guns left do less";

        constexpr int DensePulses = 12;
        const Loadout::Weapon& rifle = WeaponCalled("AK2");
        AppSettings::instance->unlockedTech = {DensePulses};
        // 157 * 130 / 100 is 204, rounded down as in DamageASecond.
        EXPECT_EQ(Loadout::DamageASecond(rifle), rifle.damageASecond * 130 / 100);

        ASSERT_TRUE(Loadout::Buy(WeaponCalled("MK2")));
        // 5200 are left, and AK9, the other offer with a damage of 0, costs 12000.
        EXPECT_EQ(Loadout::WorthBuying(), nullptr);
    });
    // Though WorthBuying has nothing now, the notice still leads to AK6, at 4000 the dearest that
    // 5200 can pay.
    EXPECT_TRUE(ann.Plays(R"(
        press Weapons
        press Slots/Notice
        expect shown "AK6"
        expect shown Buy
        press List/AK2
        expect shown "+30%")"))
        << "something new, as the notice says, and what research has brought";
}

TEST(Loadout, ANewWeaponTakesThePlaceOfTheCheapestWhereNoneIsEmpty) {
    using enum SlotPositions;
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        SellOnlyKnownWeapons();
        AppSettings& settings = *AppSettings::instance;
        // Every slot is filled directly, since Assign would refuse a weapon that is still locked.
        // KL228 at 2500 is the cheapest of the offered ones here.
        settings.initialLoadout = {{"AK9", LeftTop},     {"AK4", RightTop},   {"KL228", LeftBottom},
                                   {"AK8", RightBottom}, {"PlasmaBow", Back}, {"Multi", Special}};
        settings.totalMinerals = WeaponCalled("MK2").cost;
        settings.OnMineralsUpdate.Raise();
    });
    ASSERT_TRUE(ann.Plays("press Weapons \n press Slots/Notice \n press Weapon/Buy"));
    ann.game.Do([] {
        // MK2 replaces KL228, the cheapest, and not AK9, whose damage is 0 but whose price is
        // 12000: cost decides, not damage.
        EXPECT_EQ(Loadout::At(LeftBottom)->id, "MK2");
        EXPECT_EQ(Loadout::At(LeftTop)->id, "AK9");
    });
}

}  // namespace

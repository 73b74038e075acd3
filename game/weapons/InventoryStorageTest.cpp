/*
 * Checks a store that keeps one item ready in a slot and counts the rest. The first test takes a
 * grenade, puts it back and destroys the one on show, following the count; the second looks from
 * another player's game at what the slot hides.
 */
#include "game/weapons/carrying/InventoryStorage.h"

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/carrying/ItemSlot.h"
#include "game/weapons/explosives/VRGrenade.h"

// The count leaves out the item in the slot. With one grenade in the hand and the next on show it
// is 4, and bringing the first back makes it 5.
TEST(InventoryStorage, ShowsTheNextOneAndTakesBackWhatWasNotUsed) {
    Range range(Story::Gear::Headset, "AK6");
    const auto stock = [&] {
        return range.player.Ask([] { return FindFirst<InventoryStorage>()->storedItems; });
    };
    const auto slot = [] { return FindFirst<InventoryStorage>()->object.Get<ItemSlot>(); };
    ASSERT_TRUE(range.Plays(R"(
        walk Grenades 0.7
        reach Grenades right
        wait 0.1
        hold RightGrip
        wait 0.2
        hand right 0.1,-0.2,0.4)"));
    EXPECT_TRUE(range.player.Sees([&] { return slot()->hasItem(); }, 1));
    EXPECT_EQ(stock(), 4);
    ASSERT_TRUE(range.Plays("reach Grenades right \n wait 0.1 \n release RightGrip \n wait 0.2"));
    EXPECT_EQ(stock(), 5);
    // Destroyed in the slot, this one does not return to the stock. The next takes its place and
    // the count falls from 5 to 4.
    range.player.game.Do([&] { slot()->currentItem()->item->Destroy(); });
    EXPECT_TRUE(range.player.Sees([&] { return slot()->hasItem(); }, 1));
    EXPECT_EQ(stock(), 4);
}

TEST(InventoryStorage, HidesWhatIsPutAwayFromOthersToo) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    const Ref<ItemSlot> slot = ann.Ask([] {
        const Ref<SceneObject> stand = Create(*Template("Item slot"));
        const Ref<InventoryStorage> stock = stand->Add<InventoryStorage>();
        stock->prefab = Template("MK2_Grenade");
        stock->storageCapacity = 1;
        return stand->Get<ItemSlot>();
    });
    ASSERT_TRUE(ann.Sees([&] { return slot->hasItem(); }));
    // Counts grenades by whether their visible part is active, because one that is put away still
    // exists as an object.
    const auto seen = [] {
        return std::ranges::count_if(FindAll<VRGrenade>(), [](const Ref<VRGrenade>& grenade) {
            return grenade->object.FindChild("Grenade")->IsActive();
        });
    };
    // She plays at a flat screen, where one does not see the weapons on one's body.
    EXPECT_EQ(ann.Ask(seen), 1);
    ASSERT_TRUE(bob.Sees([&] { return seen() == 0; }));

    // Bob has to see this one in the open first; otherwise a count of 0 at the end would say
    // nothing about AddItemToSlot.
    const Ref<VRGrenade> another = ann.Ask(
        [] { return network->Create("MK2_Grenade", Vector3::Up, Quaternion::Identity)->Get<VRGrenade>(); });
    ASSERT_TRUE(bob.Sees([&] { return seen() == 1; }));
    ann.game.Do([&] { slot->AddItemToSlot(another); });
    EXPECT_TRUE(bob.Sees([&] { return seen() == 0; }, 2));
}

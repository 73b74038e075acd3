#include "game/weapons/carrying/InventoryStorage.h"

#include "game/weapons/TestRange.h"
#include "game/weapons/carrying/ItemSlot.h"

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
    range.player.game.Do([&] { slot()->currentItem()->item->Destroy(); });
    EXPECT_TRUE(range.player.Sees([&] { return slot()->hasItem(); }, 1));
    EXPECT_EQ(stock(), 4);
}

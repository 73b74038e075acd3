#include <gtest/gtest.h>

#include <string>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/editor/TestMaker.h"

namespace {

/// Ann edits a map that all may join. Mal's game sends what it likes, past the checks of his own copies.
class StrangersInEditor : public testing::Test {
protected:
    void SetUp() override {
        maker.OpensFlatMap(GameType::Defense, [](const std::string& uid) { EditOwnMapTogether(uid); });
        for (int rock = 0; rock < 10; ++rock)
            maker.Finds("rock " + std::to_string(rock), "Crag 2", {float(5 * rock), 0, 10});
        ben = &Join("Ben");
        mal = &Join("Mal");
    }
    Story::Player& Join(const std::string& name) {
        Story::Player& guest = maker.story.Add(name);
        EXPECT_TRUE(guest.Plays(
            "press Editor \n press \"Tabs/Open now\" \n press Ann \n until scene is WorldEditor \n"
            "until health > 0 \n wait 2"));
        return guest;
    }
    static int Things() { return int(FindAll<EditorActor>().size()); }

    MapMaker maker;
    Story::Player &ann = maker.ann, *ben = nullptr, *mal = nullptr;
};

TEST_F(StrangersInEditor, EndNothingThatOthersHaveMade) {
    const int before = ann.Ask(Things);
    mal->game.Do([] {
        RoomClient& client = network->Client();
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
            const int view = thing->object.Get<NetworkView>()->id;
            client.SetOwner(view, client.Room().Me().number);
            client.Destroy(view);
            client.CallMaster(view, "AskForEnd", {});
        }
    });
    maker.story.peers.Run(2);
    EXPECT_EQ(ann.Ask(Things), before);
}

}  // namespace

/*
 * Plays a master, Ada, and a guest, Bo, through a simulated service and checks that the guest's
 * writes to listed names reach nobody, while other writes and the master's do. Both clients'
 * pictures are compared each time, so Bo's own must be put right too.
 */
#include "engine/rooms/MastersWord.h"

#include "engine/rooms/testing/Peers.h"

namespace {

ValueTable WithoutPerson(ValueTable properties) {
    properties.erase("Person");
    return properties;
}

TEST(MastersWordTest, NobodyElseWritesItAndWhoeverIsMasterDoes) {
    LocalWorld world;
    const ValueList names{"Map", "Score", "Bot#Score"};
    const ValueTable room{{"Map", "Dunes"}, {MastersWord, names}};
    Peer& ada = world.AddInRoom("Ada", {.properties = room});
    Peer& bo = world.Add("Bo");
    // Set before joining, so this tests what a guest brings along: "Score" must be gone after
    // entering, "Colour" must stay.
    bo.client.SetMyProperties({{"Score", 900}, {"Colour", 1}});
    world.Run(0.1);
    bo.client.JoinRoom("room");
    world.Run(0.3);
    const auto expect = [&](const ValueTable& ofRoom, const ValueTable& ofBo) {
        world.Run(0.3);
        for (const Peer* peer : {&ada, &bo}) {
            EXPECT_EQ(peer->client.Room().Options().properties, ofRoom);
            EXPECT_EQ(WithoutPerson(peer->client.Room().FindPlayer(2)->properties), ofBo);
        }
    };
    expect(room, {{"Colour", 1}});

    bo.client.SetMyProperties({{"Score", 900}, {"Colour", 2}});
    // "Bot12Score" falls under "Bot#Score" and is dropped, but "Bot12Name" is not listed and gets
    // through from the same call.
    bo.client.SetRoomProperties({{"Map", "Trap"}, {"Bot12Score", 5}, {"Bot12Name", "Rob"}});
    bo.client.SetRoomProperties({{MastersWord, Value()}});
    bo.client.SetRoomProperties({{"Map", "Trap"}});
    ValueTable changed = room;
    changed["Bot12Name"] = "Rob";
    expect(changed, {{"Colour", 2}});

    ada.client.SetPlayerProperties(2, {{"Score", 7}});
    ada.client.SetRoomProperties({{"Map", "Hills"}});
    changed["Map"] = "Hills";
    expect(changed, {{"Colour", 2}, {"Score", 7}});

    // Leaves Bo as the only player and so the master, whose "Score" now counts.
    ada.client.LeaveRoom();
    world.Run(0.3);
    bo.client.SetMyProperties({{"Score", 8}});
    world.Run(0.3);
    EXPECT_EQ(bo.client.Room().Me().properties.at("Score"), Value(8));
}

}  // namespace

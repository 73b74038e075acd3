/*
 * Puts three players into one room, one after another, and checks which team and colour each would
 * be given as properties change. The steps build on each other: every expectation depends on the
 * properties set before it, so their order matters.
 */
#include "game/foundation/settings/TeamRules.h"

#include <climits>

#include "engine/network/Classes.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/network/testing/TestPeers.h"

namespace {

TEST(TeamRules, NewcomersGetTheSmallerTeamAndTheFirstFreeColour) {
    ClassList classes;
    AddNetworkClasses(classes);
    TestPeers peers(classes);
    peers.Write("templates/Thing.json", R"({"components": {"NetworkView": {}}})");
    TestGame& ann = peers.AddInRoom("Ann");
    // Lets the peers run first, so that properties set by one have time to reach the others, then
    // asks from the view of the given game's own player.
    const auto expect = [&](TestGame& game, int team, int botTeam, int colour) {
        peers.Run(0.3f);
        game.Do([&] {
            const KnownRoom& room = network->Room();
            EXPECT_EQ(TeamRules::GetPlayerTeamIndex(room, room.Me()), team);
            EXPECT_EQ(TeamRules::GetBotTeamIndex(room), botTeam);
            EXPECT_EQ(TeamRules::GetPlayerIndexColor(room, room.Me()), colour);
        });
    };
    const auto set = [](TestGame& game, const ValueTable& properties) {
        game.Do([&] { network->Client().SetMyProperties(properties); });
    };

    set(ann, {{"Team", 0}, {"ColorIndex", 0}});
    // Ann doesn't count herself and may stay in team 0, but a bot sees her there and goes to team
    // 1.
    expect(ann, 0, 1, 0);
    TestGame& ben = peers.AddInRoom("Ben");
    // Ben has no properties yet. Ann leads for team 0 and holds colour 0, which leaves him team 1
    // and colour 1.
    expect(ben, 1, 1, 1);
    set(ben, {{"Team", 1}, {"ColorIndex", 2}});
    TestGame& cy = peers.AddInRoom("Cy");
    // One player on each side is a tie, so team 0. Colours 0 and 2 are taken, and the gap at 1
    // comes first.
    expect(cy, 0, 0, 1);

    // Bots count for bots only, and only up to their number.
    ann.Do([] { network->Client().SetRoomProperties({{"BotCount", 1}, {"Bot1Team", 0}, {"Bot2Team", 1}}); });
    // Bot 1 tips the balance for the next bot, while Cy's own team is still decided by players
    // alone.
    expect(cy, 0, 1, 1);

    int bens = 0, rooms = 0;
    ben.Do([&] { bens = network->Create("Thing", {}, {})->Get<NetworkView>()->id; });
    ann.Do([&] { rooms = network->Create("Thing", {}, {}, OwnedBy::Room)->Get<NetworkView>()->id; });
    peers.Run(0.3f);
    cy.Do([&] {
        EXPECT_EQ(TeamRules::FindPlayerIndexColor(network->Room(), bens), 2);
        EXPECT_EQ(TeamRules::FindPlayerIndexColor(network->Room(), rooms), 0);
    });

    // Nonsense from another player neither counts nor leads out of the table of colours.
    set(ben, {{"Team", "B"}, {"ColorIndex", 800}});
    ben.Do([] { network->Client().SetRoomProperties({{"BotCount", INT_MAX}}); });
    // Ben's team can't be read, so Ann alone gives team 0 a lead of 1. His index 800 takes no
    // colour, and 1 is still the first free one.
    expect(cy, 1, 1, 1);
    cy.Do([&] { EXPECT_EQ(TeamRules::FindPlayerIndexColor(network->Room(), bens), 0); });
}

}  // namespace

/*
 * Checks on two joined peers that a player's team reaches every copy, that only its owner can
 * change it, and that status lines come from the master and show only to the owner.
 */
#include "engine/panels/Text.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/spares/flags/ZelvorPlayer.h"
#include "game/units/testing/Arena.h"

namespace {

using TeamPlayers = Arena;

TEST_F(TeamPlayers, AllKnowItsTeamAndOnlyItsOwnerReadsItsLine) {
    using enum ZelvorPlayer::Team;
    TestGame& bob = Join("Bob");
    // Written before the spawn, since the player reads it in its first frame. The small "a" is not
    // "A", so it means team B.
    game.Do([] { PlayerKeys::TeamLetter.Write(network->Room().Me(), "a"); });
    const Ref<ZelvorPlayer> own = Spawn<ZelvorPlayer>("Team player", {});
    peers.Run(0.2f);
    const NetworkView& view = *own->object.Get<NetworkView>();
    const Ref<ZelvorPlayer> copy = In<ZelvorPlayer>(bob, view.id);
    EXPECT_EQ(copy->playerTeam, B);
    EXPECT_TRUE(copy->IKModel->IsActive() && !own->IKModel->IsActive());
    // Bob does not own this player and passes his own number, so the team must stay B.
    bob.Do([&] { copy->ChangePlayerTeamBase("A", network->Room().Me().number); });
    EXPECT_EQ(copy->playerTeam, B);
    game.Do([&] { own->ChangePlayerTeamBase("A", view.Owner()); });
    EXPECT_TRUE(Sees([&] { return copy->playerTeam == A; }, 1));

    for (const auto& [text, later] : {std::pair{"Start", ""}, {"Game Paused", "Game Paused"}}) {
        bob.Do([] { ZelvorPlayer::TellAll("Only the master announces"); });
        game.Do([text = text] { ZelvorPlayer::TellAll(text); });
        peers.Run(0.2f);
        EXPECT_EQ(own->gameStatusText->Get(), text);
        EXPECT_EQ(copy->gameStatusText->Get(), "");
        // With the 0.2 before it, this passes the three seconds after which "Start" is cleared,
        // while "Game Paused" must remain.
        peers.Run(3);
        EXPECT_EQ(own->gameStatusText->Get(), later);
    }
}

}  // namespace

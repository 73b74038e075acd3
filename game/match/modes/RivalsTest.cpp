/*
 * Plays matches between two peers, mostly Ann as host and Ben as her guest, and checks what each
 * of them reads. A test changes state on one peer through game.Do, lets peers.Run pass some time
 * so that the change can reach the other, and then asks either side with Ask, Plays or EndsWith.
 * Without that time in between, the other peer could still answer from its old state. Clocks are
 * pushed forward by hand, so that a wait of a minute takes seconds. Some later tests write false
 * claims into the shared properties or measure the maps instead of playing to the end.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "engine/paths/Paths.h"
#include "game/command_ui/multitool/Upkeep.h"
#include "game/match/LeftAlone.h"
#include "game/match/Lives.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/StartingPlaces.h"
#include "game/match/modes/TestModes.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/scripted/Senses.h"
#include "game/units/TalvecAISystem.h"

// How matches between players end, and that both sides read the same.

namespace {

// Waits for the menu, so that the player is out of the match before the test goes on, and stands
// where ComesBack can press its buttons.
void Leaves(Story::Player& player) {
    player.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(player.Plays("until scene is MainMenu"));
}

// Takes up where Leaves ends, in the main menu. Waiting for health as well as for the scene makes
// sure that the player has a living character and not just a loaded level.
void ComesBack(Story::Player& player, const std::string& host, const std::string& level) {
    ASSERT_TRUE(player.Plays("press \"Join a game\" \n press " + host + " \n until scene is " + level +
                             "\n until health > 0 \n wait 1"));
}

/// Lets so many seconds of the match pass at once.
void Skip(Story& story, Story::Player& player, float seconds) {
    // Only this player's clock jumps. The 2.5 seconds after it are played out, so that the match
    // can act on the new time; a Skip of 40 thus comes to about 42.5 seconds.
    player.game.Do([&] { TheHub().gameDuration += seconds; });
    story.peers.Run(2.5f);
}

/// As the master: what the loser would win by, if they stayed.
void GiveLead(const std::string& nick) {
    // The nick is looked up among those in the room, so this has to run before that player leaves.
    // For a nick that is not there, nothing is written.
    for (const auto& [number, player] : network->Room().Players())
        if (player.nick == nick)
            network->Client().SetPlayerProperties(number,
                                                  {PlayerKeys::Kills.Is(9), PlayerKeys::Score.Is(9999)});
}

/// Both stand before each other in a match that has begun.
struct Rivals {
    // Ben joins before Start is pressed, so he is a rival from the beginning. The tests rely on
    // the two being on different sides, which is checked here.
    Rivals(const char* level, GameType mode)
        : ann(HostIn(story, level, mode)), ben(JoinIn(story, "Ben", level)) {
        EXPECT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
        story.peers.Run(1);
        EXPECT_NE(ann.Ask(GameControllerBase::MyTeam), ben.Ask(GameControllerBase::MyTeam));
    }
    // Both are told that they have not won, as after a defeat, so the word on the screen is
    // checked too.
    void ExpectDraw(const std::string& reason) {
        for (Story::Player* player : {&ann, &ben}) {
            EXPECT_TRUE(EndsWith(*player, false, reason));
            EXPECT_TRUE(player->Plays("expect shown Draw"));
        }
    }

    // Has to stay above the references: members are built in this order, and HostIn and JoinIn
    // need a finished story.
    Story story;
    Story::Player &ann, &ben;
};

TEST(Rivals, WhoIsLeftAloneWinsUnlessTheOthersComeBackWithinAMinute) {
    using enum GameType;
    for (const auto& [level, mode] : {std::pair{"Quarry", DeathMatch},
                                      {"Quarry", TeamDeathMatch},
                                      {"Quarry", CaptureTheFlag},
                                      {"Icefield", Supremacy}}) {
        SCOPED_TRACE(NameOf(mode));
        Story story;
        Story::Player& ann = HostIn(story, level, mode);
        Story::Player& ben = JoinIn(story, "Ben", level);
        // Who has gone before the start was no rival.
        Leaves(ben);
        ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
        // Ninety seconds are more than the minute, so a countdown begun by Ben's early leaving
        // would have ended the match by now.
        Skip(story, ann, 90);
        ASSERT_TRUE(ann.Ask(GameControllerBase::IsRunning));

        ComesBack(ben, "Ann", level);
        Leaves(ben);
        // About 42.5 seconds are still within the minute, so the countdown must be on show and the
        // match not yet over.
        Skip(story, ann, 40);
        ASSERT_TRUE(ann.Plays("expect shown \"You win in\""));
        ComesBack(ben, "Ann", level);
        // Together with the 40 from before, more than a minute has passed since Ben left. The
        // match still runs only if his return has called the countdown off.
        Skip(story, ann, 60);
        ASSERT_TRUE(ann.Ask(GameControllerBase::IsRunning)) << "Ben has come back";

        // Now the host goes, while ahead.
        ann.game.Do([] { GiveLead("Ann"); });
        // Ann's lead has to reach Ben before she goes. Otherwise his win would not show that being
        // left alone counts for more than the score.
        story.peers.Run(0.5f);
        Leaves(ann);
        story.peers.Run(2);
        ASSERT_TRUE(ben.Plays("expect master \n expect state is GameInProgress"));
        // Ben is master by now, so it is his clock that has to be moved.
        Skip(story, ben, 60);
        EXPECT_TRUE(EndsWith(ben, true, "The rivals have left"));
    }
}

TEST(Rivals, AnAlienThatGetsLostBringsItsMasterNothing) {
    Rivals rivals("Quarry", GameType::DeathMatch);
    Ref<TalvecAISystem> alien;
    rivals.ann.game.Do([&] {
        // The alien belongs to the room, not to Ann, although her game creates it.
        alien = network->Create("BugModel2AI", Senses::Feet() + Vector3{0, 0, 6}, {}, OwnedBy::Room)
                    ->Get<TalvecAISystem>();
    });
    rivals.story.peers.Run(0.1f);
    ASSERT_FALSE(rivals.ann.Ask([&] { return alien->IsDead; }));
    // No killer is named here, so KilledById has to stay 0 and Ann, the only one who might be
    // credited as master, must gain no kill.
    rivals.ann.game.Do([&] { alien->Perish(DamageType::Bullet, 10); });
    rivals.story.peers.Run(0.5f);
    ASSERT_TRUE(rivals.ann.Ask([&] { return alien->IsDead; }));
    EXPECT_EQ(rivals.ann.Ask([&] { return alien->KilledById; }), 0);
    EXPECT_EQ(rivals.ann.Ask([] { return PlayerKeys::Kills.Of(network->Room().Me()).value_or(0); }), 0);
}

TEST(Rivals, WhoIsLeftAloneAlsoWinsWhenTimeIsUpBefore) {
    Rivals rivals("Quarry", GameType::TeamDeathMatch);
    // Ben is ahead, and the clock runs out about a second after he has gone, long before the
    // minute is over. Ann must win all the same, and for the reason that she was left alone.
    rivals.ann.game.Do([] { GiveLead("Ben"); });
    rivals.story.peers.Run(0.5f);
    Leaves(rivals.ben);
    rivals.ann.game.Do([] { TheDirector().gameCountDown = 1; });
    EXPECT_TRUE(EndsWith(rivals.ann, true, "The rivals have left"));
}

TEST(Rivals, WhoIsCutOffWhenTheyHaveLeftWinsNothing) {
    Rivals rivals("Quarry", GameType::TeamDeathMatch);
    Leaves(rivals.ben);
    rivals.story.peers.Cut(rivals.ann.game);
    // The client takes a while to notice the cut. If the minute were skipped before that, Ann
    // could still win it as an online player.
    ASSERT_TRUE(rivals.ann.Sees([] { return !network->Client().IsOnline(); }, 60));
    Skip(rivals.story, rivals.ann, 90);
    EXPECT_TRUE(rivals.ann.Ask(GameControllerBase::IsRunning));
    EXPECT_FALSE(rivals.ann.Ask([] { return LeftAlone::Find().has_value(); }));
}

TEST(Rivals, BotsRemainWhateverTheRoomSaysOfThem) {
    Rivals rivals("Quarry", GameType::TeamDeathMatch);
    rivals.ann.game.Do([] {
        TheHub().AddBot();
        TheHub().AddBot();
    });
    rivals.story.peers.Run(1);
    Leaves(rivals.ben);
    const auto isLeftAlone = [] { return LeftAlone::Find().has_value(); };
    EXPECT_FALSE(rivals.ann.Ask(isLeftAlone));
    // The room now claims that there are no bots, while the two that were added still play. The
    // answer has to stay the same, so it cannot rest on this key alone.
    rivals.ann.game.Do([] { RoomKeys::BotCount.Write(0); });
    rivals.story.peers.Run(0.5f);
    EXPECT_FALSE(rivals.ann.Ask(isLeftAlone));
}

TEST(Rivals, HaveNoGatesInTheLobby) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    ann.game.Do([] {
        AppSettings::instance->gameType = GameType::CaptureTheFlag;
        // The mode already says CaptureTheFlag, but no match has been loaded. Asking for points
        // has to give 0 and not reach for gates.
        EXPECT_EQ(MatchScores::PointsOf(0), 0);
    });
}

TEST(Rivals, EqualSidesDrawWhateverElseTheyHaveDone) {
    for (const auto& [level, mode] :
         {std::pair{"Quarry", GameType::TeamDeathMatch}, {"Icefield", GameType::Supremacy}}) {
        SCOPED_TRACE(NameOf(mode));
        Rivals rivals(level, mode);
        // Each peer holds its own settings, so both have to be told.
        for (Story::Player* player : {&rivals.ann, &rivals.ben})
            player->game.Do([&] { AppSettings::instance->durationType = DurationType::FixedTime; });
        // Both sides have 7 kills, but Ben has a score of 900 against 100. A draw shows that the
        // score is not used to break the tie.
        rivals.ann.game.Do([] {
            for (const auto& [number, player] : network->Room().Players())
                network->Client().SetPlayerProperties(
                    number,
                    {PlayerKeys::Kills.Is(7), PlayerKeys::Score.Is(player.nick == "Ben" ? 900 : 100)});
        });
        rivals.story.peers.Run(0.5f);
        rivals.ann.game.Do([] { TheDirector().gameCountDown = 0.5f; });
        rivals.ExpectDraw("Time is up");
    }
}

TEST(Rivals, BothGatesMayFallAtOnceAndSoMayTheLastOfBothSides) {
    {
        // The braces end this first match before the second one is set up below.
        Rivals rivals("Quarry", GameType::CaptureTheFlag);
        for (Story::Player* player : {&rivals.ann, &rivals.ben})
            player->game.Do([] {
                // Each peer brings down both gates within one call, so that no frame lies between
                // the two falls in which one side would already have won.
                for (const int side : {0, 1})
                    TheHub().object.Get<GameControllerCTF>()->GateOf(side)->Get<ZelvorActor>()->ActorDeath();
            });
        rivals.ExpectDraw("Both gates have fallen");
    }
    Rivals rivals("Quarry", GameType::CaptureTheFlag);
    rivals.ann.game.Do([] {
        ZelvorActor& gate = *TheHub().object.Get<GameControllerCTF>()->TeamABase->Get<ZelvorActor>();
        // Halves the health of the gate and keeps the old value. Team A is side 0, so side 1 has
        // to lead while its rival's gate is the weaker one. The health is put back afterwards, so
        // that the match goes on with equal gates.
        const int health = std::exchange(gate.CurrentHealth, gate.CurrentHealth / 2);
        EXPECT_EQ(TheHub().LeadingTeam(), 1);
        gate.CurrentHealth = health;
    });
    ASSERT_TRUE(rivals.ben.Plays("until shown \"Destroy the rival gate\""));
    for (Story::Player* player : {&rivals.ann, &rivals.ben})
        player->game.Do([] {
            // With a limit of 1, each side has a single life, which its only player then loses by
            // their own hand. Both do so without a Run in between, so neither side outlives the
            // other for long.
            TheHub().respawnLimit = 1;
            EXPECT_EQ(LivesOf(0), 1);
            EXPECT_EQ(LivesOf(1), 1);
            ZelvorCharacter& self = *ZelvorCharacter::Local();
            self.TakeDamage(1000, DamageType::KillVolume, 0, self.object, self.object);
        });
    rivals.ExpectDraw("Nobody has lives left");
}

TEST(Rivals, NobodyWinsByScoresOfTheirOwnMaking) {
    Rivals rivals("Quarry", GameType::TeamDeathMatch);
    rivals.ann.game.Do([] { TheHub().AddBot(); });
    rivals.story.peers.Run(1);
    rivals.ann.game.Do([] { network->Client().SetMyProperties({PlayerKeys::Kills.Is(1)}); });
    const int side = rivals.ben.Ask(GameControllerBase::MyTeam);
    rivals.ben.game.Do([] {
        network->Client().SetMyProperties({PlayerKeys::Kills.Is(99), PlayerKeys::Score.Is(9999)});
        // Besides his own counts, Ben writes kills for bots 1 and 2 and raises the bot count to 2,
        // although Ann has added only one. His side still has to stand at 0 for both peers.
        network->Client().SetRoomProperties(
            {BotKeys::Kills.Is(1, 99), BotKeys::Kills.Is(2, 99), RoomKeys::BotCount.Is(2)});
    });
    rivals.story.peers.Run(0.5f);
    for (Story::Player* player : {&rivals.ann, &rivals.ben})
        EXPECT_EQ(player->Ask([&] { return MatchScores::PointsOf(side); }), 0);
    // Nor does the next master take them for true.
    Leaves(rivals.ann);
    rivals.story.peers.Run(1);
    EXPECT_EQ(rivals.ben.Ask([&] { return MatchScores::PointsOf(side); }), 0);
}

TEST(Rivals, WorksCountAsFarAsOneCanHaveFoundAndEarnedTheMinerals) {
    Rivals rivals("Quarry", GameType::DeathMatch);
    const int side = rivals.ben.Ask(GameControllerBase::MyTeam);
    // Ben writes the claim, and the answer is what Ann makes of it. The amount spent goes in
    // twice, as units and as upgrades, so claim(0, 700) asks for 1400 points.
    const auto claim = [&](int gathered, int spent) {
        rivals.ben.game.Do([&] {
            network->Client().SetMyProperties({PlayerKeys::GatheredResources.Is(gathered),
                                               PlayerKeys::UnitsScore.Is(spent),
                                               PlayerKeys::UpgradesScore.Is(float(spent))});
        });
        rivals.story.peers.Run(0.3f);
        return rivals.ann.Ask([&] { return MatchScores::PointsOf(side); });
    };
    const float seconds = rivals.ann.Ask([] { return TheHub().gameDuration; });
    // After 30 seconds, for example, this is 1800. The wild claim below adds up to 2,999,997 and
    // yet has to come out under 2000.
    const double possible = 1500 + 10 * seconds;
    EXPECT_LT(claim(999'999, 999'999), possible + 200);
    EXPECT_EQ(claim(0, 700), 1400);

    // Two crates that the master has left beside him.
    const Vector3 place = rivals.ben.Ask(Senses::Feet);
    rivals.ann.game.Do([&] {
        for (int crate = 0; crate < 2; ++crate)
            network->Create("MineralsReward", place + Vector3::Up, {}, OwnedBy::Room);
    });
    rivals.story.peers.Run(1);
    // Ben's own count shows that he has picked up both crates before he claims them.
    ASSERT_EQ(rivals.ben.Ask([] { return TheHub().Stats.GatheredResources; }), 200);
    // 200 gathered and 800 spent twice make 1800. The bound on the next line is 400 higher than
    // the earlier one, twice what the crates gave.
    EXPECT_EQ(claim(200, 800), 1800);
    EXPECT_LT(claim(999'999, 999'999), possible + 600);
}

TEST(Rivals, NobodyJoinsTheWinnersInTheMiddleOfAMatch) {
    Rivals rivals("Quarry", GameType::TeamDeathMatch);
    rivals.story.peers.Run(2);
    const int side = rivals.ben.Ask(GameControllerBase::MyTeam);
    const auto sideOfBen = [&] {
        for (const auto& [number, player] : network->Room().Players())
            if (player.nick == "Ben")
                return PlayerKeys::Team.Of(player);
        // Spelled out as an optional, so that both returns of the lambda have the same type. If
        // Ben were not found, the comparison below would fail.
        return std::optional<int>();
    };
    // Sides are 0 and 1, so 1 - side is the other one. The second claim puts an empty value in
    // place of the team, so that clearing it is no way to be sorted anew.
    const std::vector<ValueTable> claims{{PlayerKeys::Team.Is(1 - side)}, {{PlayerKeys::Team.name, Value()}}};
    for (const ValueTable& claim : claims) {
        rivals.ben.game.Do([&] { network->Client().SetMyProperties(claim); });
        rivals.story.peers.Run(1);
        for (Story::Player* player : {&rivals.ann, &rivals.ben})
            EXPECT_EQ(player->Ask(sideOfBen), side);
    }
}

/// In metres, the nearest gate first.
std::vector<float> WaysToGates(int side) {
    std::vector<float> ways;
    for (const Ref<StageConfig>& stage : MatchMode::played->stages) {
        const Transform& button = stage->mainBase->FindChild("DominationPush")->transform;
        const std::vector<Vector3> corners =
            Paths::instance->Find(StartingPlace(side, 0)->transform.Position(), button.Position()).corners;
        // Adds up the stretches between neighbouring corners: corners at 0, 3 and 7 metres on a
        // line give 3 + 4 = 7. A path with fewer than two corners counts as 0.
        float metres = 0;
        for (std::size_t corner = 1; corner < corners.size(); ++corner)
            metres += Distance(corners[corner - 1], corners[corner]);
        ways.push_back(metres);
    }
    // Sorting compares nearest with nearest instead of gate by gate. If one side has 40 and 90
    // metres and the other 90 and 40 to the same gates, both lists read 40, 90.
    std::ranges::sort(ways);
    return ways;
}

TEST(Rivals, BothSidesHaveEquallyLongWaysToTheGates) {
    // The metres by which each pair of ways may differ. Pointwise also fails if the two lists
    // differ in length.
    constexpr float Steps = 3;
    for (const char* level : {"Quarry", "Icefield"}) {
        SCOPED_TRACE(level);
        Story story;
        AloneIn(story, level, GameType::Supremacy).game.Do([] {
            EXPECT_THAT(WaysToGates(0), testing::Pointwise(testing::FloatNear(Steps), WaysToGates(1)));
        });
    }
}

TEST(Rivals, OnlyPlayersAreKillsInATeamDeathmatchAndRecyclingEarnsNothing) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto score = [] { return MatchScores::TotalScoreOf(network->Room().Me()); };
    ann.game.Do([&] {
        AppSettings::instance->gameType = GameType::TeamDeathMatch;
        TheHub().AddPlayerKill(network->Room().Me().number, 70, false);
        // Kills must hold a written 0, as an empty optional would not equal it. The 70 points go
        // to the score alone.
        EXPECT_EQ(PlayerKeys::Kills.Of(network->Room().Me()), 0);
        EXPECT_EQ(score(), 70);
        network->Create("Turret", {0, 0, 5}, {});
        TheHub().Stats.AddStructureCreate("Turret");
        EXPECT_GT(score(), 70);
    });
    // Gives the new turret a few frames before it is recycled.
    story.peers.Run(0.2f);
    ann.game.Do([&] {
        // What the turret added to the score has to go again with it, which leaves exactly the 70
        // from the kill.
        Upkeep::Recycle(*FindByName("Turret(Clone)")->Get<ZelvorActor>(), false);
        EXPECT_EQ(score(), 70);
    });
}

}  // namespace

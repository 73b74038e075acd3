/*
 * Lets players leave a match and come back, and checks what returns with them (side, scores, army,
 * supply, death) and what must not, such as extra minerals or a second payment. Most stories go
 * the same way: a host starts, a guest does something and leaves, the match goes on or ends, and
 * the guest joins again from the menu. The small readers at the top look at whichever game they
 * run in, so they are handed to `Ask` or `Sees`. Later parts repeat this for each cooperative
 * mode, compare the pay of host and guest, and flood a room with strangers.
 */
#include "game/actors/ZelvorStructure.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/animators/CountUIAnimator.h"
#include "game/command_ui/multitool/Upkeep.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/MatchMemory.h"
#include "game/match/PlayerRecord.h"
#include "game/match/modes/TestModes.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/match/results/PlayedLevel.h"
#include "game/match/results/RewardsPanelController.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"

namespace {

// Waits for the main menu, since the way back in begins there with "Join a game". A failed
// assertion ends just this helper, and the test goes on.
void Leaves(Story::Player& player) {
    player.game.Do([] { CorePhotonLauncher::LeaveSession(); });
    ASSERT_TRUE(player.Plays("until scene is MainMenu"));
}

// Joins through Ann's row in the list, so she has to be the host. It waits for health above 0 and
// so suits only those who come back alive; tests with a dead player spell out their own steps.
void ComesBack(Story::Player& player, const std::string& level) {
    ASSERT_TRUE(player.Plays("press \"Join a game\" \n press Ann \n until scene is " + level +
                             "\n until health > 0 \n wait 1"));
}

float Minerals() {
    return TheHub().purse.minerals;
}

float Supply() {
    return ZelvorPlayerController::instance->currentSupply;
}

// Null as long as there is no such droid in this game. With several it is the one that FindByName
// returns, so the tests keep to one.
Ref<ControllableActor> Droid() {
    const Ref<SceneObject> droid = FindByName("CombatDroid(Clone)");
    return droid ? droid->Get<ControllableActor>() : nullptr;
}

// Asked again and again while a droid may still be on its way, hence the look for null first.
bool CommandsTheDroid() {
    return Droid() && Droid()->acceptsOrders;
}

/// What all peers read on their boards.
std::vector<int> ScoresOf(const std::string& nick) {
    // The order is kills, score, units, structures, side, and the tests index by it: [2] is the
    // units' score. -1 is a value never written. For an unknown name the list is empty and must
    // not be indexed.
    for (const auto& [number, player] : network->Room().Players())
        if (player.nick == nick)
            return {PlayerKeys::Kills.Of(player).value_or(-1), PlayerKeys::Score.Of(player).value_or(-1),
                    PlayerKeys::UnitsScore.Of(player).value_or(-1),
                    PlayerKeys::StructuresScore.Of(player).value_or(-1),
                    PlayerKeys::Team.Of(player).value_or(-1)};
    return {};
}

// Ben goes and returns twice, then someone else comes under his name, and at last Ben returns to a
// room whose host has gone. The scores are read in Ann's game too, since they must be right for
// all.
TEST(Returning, BringsNoMineralsAndNoSupplyButScoresAndArmy) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
    ann.game.Do([] {
        HoldBackWaves();
        TheHub().StartGameBase();
    });
    ben.game.Do([] { TheHub().purse.minerals = 1000; });
    ASSERT_TRUE(BuildsTurretAndDroid(ben));
    story.peers.Run(1);
    // Credits Ben, who was the second to enter the room; the check for one kill below would fail
    // if it went to another.
    ann.game.Do([&] { TheHub().AddPlayerKill(2, 70, false); });
    story.peers.Run(0.5f);
    const std::vector<int> scores = ann.Ask([] { return ScoresOf("Ben"); });
    EXPECT_EQ(scores[0], 1);
    EXPECT_GT(scores[2], 0);
    const float supply = ben.Ask(Supply);
    EXPECT_GT(supply, 0);

    // The second round starts from what the first one restored. Anything that is added on each
    // return, instead of being set, would show up here.
    for (int visit = 0; visit < 2; ++visit) {
        const float minerals = ben.Ask(Minerals);
        Leaves(ben);
        EXPECT_TRUE(ann.Sees(CommandsTheDroid, 3));
        ann.game.Do([] {
            // Ann may command what Ben has left behind, but she cannot turn it into minerals, and
            // it does not count towards her own supply.
            EXPECT_FALSE(Upkeep::CanRecycle(*Droid()->object.Get<ZelvorActor>()));
            EXPECT_EQ(Supply(), 0);
        });
        ComesBack(ben, "Desert");
        EXPECT_NEAR(ben.Ask(Minerals), minerals, 5) << "The income of a few seconds";
        EXPECT_EQ(ben.Ask(Supply), supply);
        EXPECT_TRUE(ben.Sees(CommandsTheDroid, 3));
        EXPECT_FALSE(ann.Ask(CommandsTheDroid));
        for (Story::Player* player : {&ann, &ben})
            EXPECT_EQ(player->Ask([] { return ScoresOf("Ben"); }), scores);
        // What comes now adds to that.
        EXPECT_EQ(ben.Ask([] { return TheHub().Stats.GatheredResources; }), 0);
    }
    // Taking back one turret and one droid must bring both scores to exactly 0. They would not get
    // there if the buildings had been scored again on a return, or if their prices had been
    // forgotten.
    ben.game.Do([] {
        for (const char* built : {"Turret", "CombatDroid"})
            TheHub().Stats.TakeBackStructureCreate(built);
        EXPECT_EQ(ScoresOf("Ben")[2], 0);
        EXPECT_EQ(ScoresOf("Ben")[3], 0);
    });
    // A stranger is no Ben, whatever the name.
    Leaves(ben);
    Story::Player& other = story.Join("Ben", "Ann");
    EXPECT_EQ(other.Ask(Supply), 0);
    EXPECT_EQ(ann.Ask([] { return ScoresOf("Ben")[0]; }), 0);

    // Also when who remembers was not there.
    story.peers.Remove(ann.game);
    // The new master joined after Ben had left, so what it knows about him it must have been told
    // by Ann.
    ASSERT_TRUE(other.Sees([] { return network->Room().IsMaster(); }));
    ASSERT_TRUE(
        ben.Plays("press \"Join a game\" \n press \"Room row(Clone)\" \n until scene is Desert \n until "
                  "health > 0 \n wait 1"));
    EXPECT_EQ(ben.Ask(Supply), supply);
    EXPECT_TRUE(ben.Sees(CommandsTheDroid, 3));
}

// Leaving must not be a way back to life. Ben dies, leaves and joins again, and has to find
// himself dead with the one death still counted.
TEST(Returning, TheDeadStayDead) {
    Story story;
    Story::Player& ann = HostIn(story, "WorldBuilder", GameType::Survival, SampleMap(11));
    Story::Player& ben = JoinIn(story, "Ben", "WorldBuilder");
    ann.game.Do(HoldBackWaves);
    ASSERT_TRUE(ann.Plays("press Start"));
    ASSERT_TRUE(ben.Plays("until state is GameInProgress \n wait 1"));
    ben.game.Do([] {
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
    });
    ASSERT_TRUE(ben.Plays("until health <= 0 \n wait 1"));
    Leaves(ben);
    // Waits for the death count first, then looks again after a pause, so that a revival shortly
    // after the arrival would be noticed.
    ASSERT_TRUE(ben.Plays(R"(
        press "Join a game"
        press Ann
        until scene is WorldBuilder
        until deaths is 1
        until health <= 0
        wait 2
        expect health <= 0
        expect deaths is 1)"));
    EXPECT_TRUE(ann.Ask([] {
        // Ann has to see him dead as well, not just Ben himself.
        return std::ranges::any_of(FindAll<ZelvorCharacter>(), [](const auto& one) { return one->IsDead; });
    }));
}

TEST(Returning, KeepsTheSideWhereTeamsFight) {
    Story story;
    Story::Player& ann = HostIn(story, "Quarry", GameType::TeamDeathMatch);
    Story::Player& ben = JoinIn(story, "Ben", "Quarry");
    Story::Player& cid = JoinIn(story, "Cid", "Quarry");
    ann.game.Do([] { TheHub().StartGameBase(); });
    story.peers.Run(2);
    // Names follow the order in which the characters are found, so after the return Cid stands
    // before Ben. What counts is the digit behind each name.
    const auto sides = [] {
        std::string seen;
        for (const Ref<ZelvorCharacter>& one : FindAll<ZelvorCharacter>())
            seen += network->Room().FindPlayer(one->ownerId)->nick + std::to_string(one->teamId);
        return seen;
    };
    EXPECT_EQ(ann.Ask(sides), "Ann0Ben1Cid0");
    Leaves(ben);
    Leaves(cid);
    // Cid returns first, on purpose. With Ann alone on side 0, mere balancing would put him on
    // side 1, and then Ben on 0; the expected "Ann0Cid0Ben1" needs both to be remembered.
    ComesBack(cid, "Quarry");
    ComesBack(ben, "Quarry");
    for (Story::Player* player : {&ann, &ben, &cid})
        EXPECT_EQ(player->Ask(sides), "Ann0Cid0Ben1");
    // At the starting places of the own side.
    EXPECT_LT(Distance(ann.Ask([] { return TheHub().SpawnPointsOf(1).back()->transform.Position(); }),
                       ben.Ask(Senses::Feet)),
              40);
}

// Each rival has a side of his own, and Ben's turrets stay when he goes. If he came back on
// another side, or they changed theirs, they would fire at him.
TEST(Returning, MeetsNoTurretOfOnesOwnWhereAllAreRivals) {
    Story story;
    Story::Player& ann = HostIn(story, "Quarry", GameType::DeathMatch);
    Story::Player& ben = JoinIn(story, "Ben", "Quarry");
    ann.game.Do([] { TheHub().StartGameBase(); });
    story.peers.Run(1);
    for (const int visit : {1, 2}) {
        // Wherever Ben comes back, one stands nearby.
        ben.game.Do([&] {
            const int side = TheHub().MyTeam();
            EXPECT_EQ(side, 1);
            // A turret goes to each starting place of his side, 3 units off along x and z, since
            // it is not known at which one he will appear.
            for (const Ref<SceneObject>& place : TheHub().SpawnPointsOf(side)) {
                const int turret =
                    network->Create("Turret", place->transform.Position() + Vector3{3, 0, 3}, {})
                        ->Get<ZelvorActor>()
                        ->id;
                // In the first round the turrets are given to Ben's side. In the second the new
                // ones are left as they were created.
                if (visit == 1)
                    TheHub().SetStructureParameters(side, turret);
            }
        });
        Leaves(ben);
        ComesBack(ben, "Quarry");
        // Eight seconds near the turrets, in which a hostile one would have cost him health.
        EXPECT_TRUE(ben.Plays("wait 8 \n expect health is 100 \n expect deaths is 0")) << visit;
    }
}

// Ben enters a match that already runs, first as a newcomer and then as one who returns. Both
// times he has to stand on side 1 with no scores, at one of its starting places.
TEST(Returning, ToARunningMatchLeadsToTheStartsOfOnesOwnSideWhateverThePast) {
    for (const auto& [level, mode] : {std::pair{"Quarry", GameType::CaptureTheFlag},
                                      {"Quarry", GameType::TeamDeathMatch},
                                      {"Icefield", GameType::Supremacy}}) {
        SCOPED_TRACE(NameOf(mode));
        Story story;
        Story::Player& ann = HostIn(story, level, mode);
        ann.game.Do([] { TheHub().StartGameBase(); });
        Story::Player& ben = story.Add("Ben");
        // Left over from some earlier match: side 0 and 9 kills. Were they believed, the scores
        // would read 9, 0, 0, 0, 0 instead of 0, 0, 0, 0, 1.
        ben.game.Do(
            [] { network->Client().SetMyProperties({PlayerKeys::Team.Is(0), PlayerKeys::Kills.Is(9)}); });
        const auto expectOnSecondSide = [&] {
            EXPECT_EQ(ann.Ask([] { return ScoresOf("Ben"); }), (std::vector{0, 0, 0, 0, 1}));
            ben.game.Do([] {
                EXPECT_EQ(ZelvorCharacter::Local()->teamId, 1);
                // Less than 8 units from a start counts as being there. It is asked of both sides,
                // as a place near a start of side 0 would be wrong even if one of side 1 were
                // close too.
                const auto isNear = [](const Ref<SceneObject>& place) {
                    return Distance(place->transform.Position(), Senses::Feet()) < 8;
                };
                EXPECT_TRUE(std::ranges::any_of(TheHub().SpawnPointsOf(1), isNear));
                EXPECT_TRUE(std::ranges::none_of(TheHub().SpawnPointsOf(0), isNear));
            });
        };
        ComesBack(ben, level);
        expectOnSecondSide();
        Leaves(ben);
        ComesBack(ben, level);
        expectOnSecondSide();
    }
}

// Counts characters and not players of the room, so bots are included. Four on side 0 among eight
// give "4 of 8".
std::string CountSides() {
    int first = 0, all = 0;
    for (const Ref<ZelvorCharacter>& one : FindAll<ZelvorCharacter>()) {
        first += one->teamId == 0;
        ++all;
    }
    return std::to_string(first) + " of " + std::to_string(all);
}

// Ann and Ben are filled up to eight with bots. For each friend who joins a bot must go, and on
// the right side, or the count would leave "4 of 8".
TEST(Sides, StayEqualWhenFriendsTakeThePlacesOfBotsAndTheSameWhenTheyPlayAgain) {
    Story story;
    Story::Player& ann = HostIn(story, "Quarry", GameType::TeamDeathMatch);
    Story::Player& ben = JoinIn(story, "Ben", "Quarry");
    ann.game.Do([] {
        AppSettings::instance->fillPvPWithBots = true;
        TheHub().AddBotDelayed();
    });
    ASSERT_TRUE(ann.Sees([] { return CountSides() == "4 of 8"; }));
    ann.game.Do([] { TheHub().StartGameBase(); });
    Story::Player* last = nullptr;
    for (const char* name : {"Cid", "Dan", "Eve"}) {
        last = &JoinIn(story, name, "Quarry");
        story.peers.Run(3);
        EXPECT_EQ(ann.Ask(CountSides), "4 of 8") << name;
        EXPECT_EQ(last->Ask(CountSides), "4 of 8") << name;
    }

    // Goes by the players of the room, so bots are left out and the order does not depend on the
    // characters, which are made anew when the level is loaded again.
    const auto sides = [] {
        std::string seen;
        for (const auto& [number, player] : network->Room().Players())
            seen += std::to_string(PlayerKeys::Team.Of(player).value_or(-1));
        return seen;
    };
    const std::string before = ann.Ask(sides);
    ann.game.Do([] {
        TheHub().SetGameEnded(true);
        CoreSceneLoader::instance->ReloadCurrentLevel();
    });
    ASSERT_TRUE(ann.Plays("until state is WaitingToStart \n until health > 0 \n wait 3"));
    EXPECT_EQ(ann.Ask(sides), before);
    EXPECT_EQ(ben.Ask(sides), before);
}

// Ben begins to load before the match is over and arrives after it. He sees the result, but has
// done nothing and gets no experience.
TEST(Returning, AfterTheEndShowsTheBoardAndPaysNothing) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Add("Ben");
    const int experience = ben.Ask([] { return AppSettings::instance->totalExpPoints; });
    // `Begins` hands over the steps without waiting for them, so that Ann can end the match
    // meanwhile; `Finishes` collects the outcome.
    ben.Begins(
        "press \"Join a game\" \n press Ann \n until scene is Desert \n until shown Victory! \n wait 2");
    // He is still behind the loading screen.
    ASSERT_TRUE(ann.Sees([] { return network->Room().Players().size() == 2; }));
    ann.game.Do([] {
        TheHub().StartGameBase();
        TheHub().SetGameEnded(true);
    });
    ASSERT_TRUE(ben.Finishes());
    EXPECT_EQ(ben.Ask([] { return AppSettings::instance->totalExpPoints; }), experience);
    EXPECT_TRUE(ben.Plays("press \"Play again\""));
    EXPECT_TRUE(ann.Plays("until shown \"Play again: Ben\""));
    // Ben's wish alone does not start the next match. It is still the ended one after 25 seconds,
    // and then goes on without a word from Ann.
    EXPECT_TRUE(ann.Plays("wait 25 \n expect state is GameEnded \n until state is WaitingToStart"))
        << "a host who does nothing holds nobody up for ever";
    EXPECT_TRUE(ben.Plays("until state is WaitingToStart"));
}

// The match runs out while Ben is away. He must be told the reason on his first visit, and again
// on the second, when there is nothing left to pay.
TEST(Returning, AfterTheEndTellsThatTimeWasUp) {
    Story story;
    Story::Player& ann = HostIn(story, "Quarry", GameType::TeamDeathMatch);
    Story::Player& ben = JoinIn(story, "Ben", "Quarry");
    ann.game.Do([] {
        constexpr float Minutes = 0.1f;
        // A tenth of a minute, so the countdown below starts at 0.1 * 60 = 6 seconds. The
        // settings, the director and the room must name the same length.
        AppSettings::instance->GameDuration = TheDirector().totalDurationMins = Minutes;
        TheDirector().gameCountDown = Minutes * 60;
        TheHub().StartGameBase();
        RoomKeys::GameDuration.Write(Minutes);
    });
    ASSERT_TRUE(ben.Sees(GameControllerBase::IsRunning));
    Leaves(ben);
    ASSERT_TRUE(ann.Plays("until state is GameEnded"));
    // The first time he is still paid.
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_TRUE(ben.Plays("press \"Join a game\" \n press Ann \n until shown \"Time is up\""));
        Leaves(ben);
    }
}

// Ben gathers, leaves before the end, and gets his share when he looks in afterwards. A further
// visit shows the same board but adds nothing.
TEST(Returning, AfterTheEndPaysOnceForWhatOneHasDone) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
    ann.game.Do([] { TheHub().StartGameBase(); });
    ASSERT_TRUE(ben.Sees([] { return GameControllerBase::IsRunning(); }));
    ben.game.Do([] { TheHub().Stats.AddGatheredResources(500); });
    story.peers.Run(1);
    Leaves(ben);
    ann.game.Do([] { TheHub().SetGameEnded(true); });
    const auto progress = [] {
        const AppSettings& settings = *AppSettings::instance;
        return std::vector{settings.totalMinerals, settings.totalExpPoints, settings.totalResearchPoints};
    };
    // The end came while he was away, so nothing has been paid yet. His three totals start from 0,
    // which lets them be compared with Ann's directly.
    EXPECT_EQ(ben.Ask(progress), (std::vector{0, 0, 0}));
    // Ann has won with nothing.
    std::vector<int> earned = ann.Ask(progress);
    // Ben gets what Ann got for winning, and for the 500 that he gathered 500 minerals and 100
    // experience on top.
    earned[0] += 500;
    earned[1] += 100;
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(ben.Plays("press \"Join a game\" \n press Ann \n until shown Victory! \n wait 4"));
        EXPECT_EQ(ben.Ask(progress), earned) << visit;
        // The board must repeat the 100 on the second visit too, although the totals no longer
        // grow.
        EXPECT_EQ(ben.Ask([] {
            return MultiplayerScoreBoardController::instance->rewardsPanel->experienceEarned->object
                .Get<Text>()
                ->Get();
        }),
                  "100")
            << visit;
        Leaves(ben);
    }
}

// Ben takes part in two matches and visits both twice after their ends. If only the last payment
// were remembered, going from one to the other would pay him anew.
TEST(Returning, FromOneEndedMatchToAnotherPaysEachOnce) {
    Story story;
    Story::Player &ann = story.Host("Ann"), &cid = story.Host("Cid"), &ben = story.Add("Ben");
    for (Story::Player* host : {&ann, &cid}) {
        const std::string nick = host == &ann ? "Ann" : "Cid";
        ASSERT_TRUE(ben.Plays("press \"Join a game\" \n press " + nick +
                              "\n until scene is Desert \n until health > 0 \n wait 1"));
        host->game.Do([] {
            HoldBackWaves();
            TheHub().StartGameBase();
        });
        ASSERT_TRUE(ben.Sees(GameControllerBase::IsRunning));
        ben.game.Do([] { TheHub().Stats.AddGatheredResources(500); });
        story.peers.Run(1);
        Leaves(ben);
    }
    for (Story::Player* host : {&ann, &cid})
        host->game.Do([] { TheHub().SetGameEnded(true); });
    std::vector<int> purse;
    // The order is Ann, Cid, Ann, Cid. The purse may grow at the second stop, for Cid's match, but
    // at the third and fourth it must stay where it was.
    for (Story::Player* host : {&ann, &cid, &ann, &cid}) {
        // By its name, since the list leads back only into the last one.
        const std::string room = host->Ask([] { return network->Room().Name(); });
        ASSERT_TRUE(ben.Plays("press \"Join a game\" \n wait 1"));
        ben.game.Do([&] { CorePhotonLauncher::EnterRoom({.name = room}); });
        ASSERT_TRUE(ben.Plays("until shown Victory! \n wait 4"));
        purse.push_back(ben.Ask([] { return AppSettings::instance->totalMinerals; }));
        Leaves(ben);
    }
    EXPECT_GT(purse[1], purse[0]);
    EXPECT_EQ(purse[2], purse[1]);
    EXPECT_EQ(purse[3], purse[1]);
}

// Ben finds the room still listed, but the one player who knows the result no longer answers. He
// must not be left waiting in the level.
TEST(Returning, ToAnEndedMatchThatNobodyCanTellAboutLeadsToTheMenu) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
    ann.game.Do([] {
        TheHub().StartGameBase();
        TheHub().SetGameEnded(true);
    });
    story.peers.Run(1);
    Leaves(ben);
    // The service will notice only in a while.
    story.peers.Cut(ann.game);
    // He does get as far as the level, since the room still seems to exist. The raised patience
    // covers the time until he is sent back with a message.
    EXPECT_TRUE(
        ben.Plays("press \"Join a game\" \n press Ann \n until scene is Desert \n patience 40 \n"
                  "until scene is MainMenu \n until shown \"Could not join\""));
}

/// As with the multitool, but at once.
void BuildTurret() {
    // The row must exist, as it is used without a check; the supply is taken from it, so the test
    // does not depend on its number.
    const StructureData& row = *AppSettings::instance->structuresConfig.FindByPrefabName("Turret");
    const Ref<ZelvorActor> turret =
        network->Create("Turret", ZelvorCharacter::Local()->transform.Position() + Vector3{1, 0, 1}, {})
            ->Get<ZelvorActor>();
    // The supply goes both onto the turret and onto the player who built it. After a return the
    // two have to agree again, or the supply would differ from Ann's.
    turret->actorSupply = row.supply;
    ZelvorPlayerController::instance->currentSupply += row.supply;
    TheHub().purse.minerals -= 50;
    TheHub().SetStructureParameters(0, turret->id);
}

// One case for ReturningTo. `isSquad` switches on coopMods, and with it the checks that the shared
// purse has not grown.
struct CoopMatch {
    const char* level;
    GameType mode;
    bool isSquad = false;
};

class ReturningTo : public testing::TestWithParam<CoopMatch> {};

// Ten visits take minutes, so usually there is one.
TEST_P(ReturningTo, LeavesNobodyRicherFreerOrMoreAliveThanWhoStayed) {
    const auto [level, mode, isSquad] = GetParam();
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    ann.game.Do([&] {
        AppSettings::instance->coopMods = isSquad;
        GoToWorld(level, mode, "", 7);
    });
    SettleIn(story, ann, level);
    Story::Player& ben = JoinIn(story, "Ben", level);
    Story::Player& cid = JoinIn(story, "Cid", level);
    ann.game.Do([] {
        HoldBackWaves();
        TheHub().StartGameBase();
    });
    story.peers.Run(1);
    // All three build the same turret, so Ann's supply, read below, is the right measure for Ben
    // and Cid as well.
    for (Story::Player* player : {&ann, &ben, &cid})
        player->game.Do(BuildTurret);
    cid.game.Do([] {
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
    });
    story.peers.Run(1.5f);
    const auto purse = [] { return TheHub().availableResources(); };
    const float supply = ann.Ask(Supply);
    // Whether the fallen come back depends on the mode. Cid must still be dead later only if it
    // was the last death or his return is more than 60 seconds away.
    const bool staysDead =
        cid.Ask([] { return TheHub().LastDeath() || TheHub().GetPlayerRespawnTime(false) > 60; });

    for (int visit = 0; visit < (AskedForMany() ? 10 : 1); ++visit) {
        const float shared = ann.Ask(purse);
        for (Story::Player* player : {&ben, &cid})
            Leaves(*player);
        // Waits for the count of deaths and not for health, because Cid may come back dead and
        // would never have any.
        for (Story::Player* player : {&ben, &cid})
            ASSERT_TRUE(player->Plays("press \"Join a game\" \n press Ann \n until scene is " +
                                      std::string(level) + "\n until deaths >= 0 \n wait 2"));
        ann.game.Do(HoldBackWaves);
        for (Story::Player* player : {&ben, &cid}) {
            EXPECT_EQ(player->Ask(Supply), supply) << visit;
            // Compared with Ann, who has stayed and had the same time to earn, so a new starting
            // sum for those who return would stand out.
            EXPECT_LE(player->Ask(Minerals), ann.Ask(Minerals) + 1) << visit;
        }
        if (isSquad) {
            EXPECT_LT(ann.Ask(purse), shared + 40) << "The income of a few seconds";
        }
        // Says something only where the dead stay dead; in other modes Cid may be alive by now.
        EXPECT_TRUE(!staysDead || cid.Ask([] { return ZelvorCharacter::Local()->IsDead; })) << visit;
        EXPECT_FALSE(ben.Ask([] { return ZelvorCharacter::Local()->IsDead; })) << visit;
    }

    // Who has opened the room leaves it to Ben, and comes as his guest.
    for (int visit = 0; visit < 2; ++visit) {
        // Ann's minerals are her own, but the purse is read from Ben, who stays and is master
        // while she is away.
        const float minerals = ann.Ask(Minerals), shared = ben.Ask(purse);
        Leaves(ann);
        ASSERT_TRUE(ann.Plays("press \"Join a game\" \n press Ben \n until scene is " + std::string(level) +
                              "\n until deaths >= 0 \n wait 2"));
        ben.game.Do(HoldBackWaves);
        EXPECT_EQ(ann.Ask(Supply), supply) << visit;
        EXPECT_LE(ann.Ask(Minerals), minerals + 40) << visit;
        EXPECT_TRUE(!isSquad || ben.Ask(purse) < shared + 40) << visit;
    }
}

// Defense is there twice, so the name of the squad's case gets a suffix: the names within a suite
// have to differ.
INSTANTIATE_TEST_SUITE_P(
    EachCoopMode, ReturningTo,
    testing::Values(CoopMatch{"Desert", GameType::Defense}, CoopMatch{"Desert", GameType::Defense, true},
                    CoopMatch{"DesertProtect", GameType::Protect},
                    CoopMatch{"SnowHill", GameType::Domination}, CoopMatch{"ZephyrCore", GameType::Conquer},
                    CoopMatch{"Derelict", GameType::Roguelite},
                    CoopMatch{"ZephyrTemple", GameType::Survival}),
    [](const auto& match) {
        return std::string(NameOf(match.param.mode)) + (match.param.isSquad ? "Squad" : "");
    });

// Each has played another level before: what a guest has won is that of the room.
class WonTogether : public testing::Test {
protected:
    void SetUp() override {
        story.desert = "Desert";
        ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
        // Ben's last level is set to another one than will be played. A guest who entered his own
        // level instead of the room's among the completed would be found out.
        ben.game.Do(
            [] { AppSettings::instance->currentLevel = *AppSettings::instance->GetLevel("SnowHill"); });
        ASSERT_TRUE(
            ben.Plays("press \"Join a game\" \n press Ann \n until scene is Lobby \n until health > 0"));
    }

    /// `record` is what the guest then has among the levels that it has completed.
    void ExpectAlike(const std::string& scene, GameType mode, const std::string& record,
                     const std::string& map = "") {
        SCOPED_TRACE(record);
        ann.game.Do([&] { GoToWorld(scene, mode, map, 7); });
        for (Story::Player* player : {&ann, &ben}) {
            ASSERT_TRUE(player->Plays("until scene is " + scene + "\n until health > 0 \n patience 60"));
            // Where a world is built from a map, the scene alone is not enough; the match must
            // wait until both have the whole world.
            ASSERT_TRUE(player->Sees([] { return !WorldBuilder::instance || IsWorldLoaded(); }));
        }
        const auto earned = [] {
            const AppSettings& settings = *AppSettings::instance;
            return std::vector{settings.totalMinerals, settings.totalExpPoints, settings.totalResearchPoints};
        };
        // Index 0 is Ann and 1 is Ben, in `after` too. What counts is the difference, as both keep
        // what they have won in earlier calls.
        const std::vector<int> before[] = {ann.Ask(earned), ben.Ask(earned)};
        for (Story::Player* player : {&ann, &ben})
            player->game.Do([] { TheHub().Stats.AddGatheredResources(500); });
        ann.game.Do([] { TheHub().StartGameBase(); });
        story.peers.Run(1);
        ann.game.Do([] { TheHub().SetGameEnded(true); });
        for (Story::Player* player : {&ann, &ben})
            ASSERT_TRUE(
                player->Sees([] { return AppSettings::instance->gameState == GameState::GameEnded; }));
        story.peers.Run(1);
        const std::vector<int> after[] = {ann.Ask(earned), ben.Ask(earned)};
        // Where players fight each other, only one side wins.
        const bool isVersus = ann.Ask([] { return AppSettings::instance->IsPlayingInVersusMode(); });
        // Goes through minerals, experience and research points. Both have gathered the same 500
        // and won together, so each must have grown by the same amount.
        for (int kind = 0; kind < 3 && !isVersus; ++kind)
            EXPECT_EQ(after[1][kind] - before[1][kind], after[0][kind] - before[0][kind]) << kind;
        EXPECT_GT(after[1][0], before[1][0]);
        EXPECT_TRUE(isVersus ||
                    ben.Ask([&] { return Contains(AppSettings::instance->completedLevels, record); }));
    }

    // Must stay before the two players: members are made in the order of their declaration, and
    // these are references into the story.
    Story story;
    Story::Player &ann = story.Add("Ann"), &ben = story.Add("Ben");
};

// A mission begun alone stays one if the visitor is gone before the start. If he came during the
// match, it counts as solo again once the level has been loaded anew.
TEST(Returning, WhoLooksInBeforeTheStartOrIsGoneByTheNextOneCostsAMissionNothing) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n wait 1"));
    ann.game.Do([] {
        MultiplayerMenu::instance->SelectLevel("Desert");
        MultiplayerMenu::instance->StartSinglePlayerGame(AppSettings::Difficulty::Easy, true);
    });
    // Used after a visit before the start and again after the reload, so it begins by waiting for
    // a match that has not started.
    const auto begins = [&] {
        EXPECT_TRUE(
            ann.Plays("until state is WaitingToStart \n until scene is Desert \n until health > 0 \n"
                      "wait 1 \n press Start \n until state is GameInProgress"));
    };
    ASSERT_TRUE(ann.Plays("until scene is Desert \n until health > 0"));
    Story::Player& ben = story.Join("Ben", "Ann");
    EXPECT_FALSE(ann.Ask(IsSoloMatch));
    Leaves(ben);
    begins();
    EXPECT_TRUE(ann.Ask(IsSinglePlayerMode));

    ComesBack(ben, "Desert");
    Leaves(ben);
    // Ben has left, but he was there while the match ran, so it is no longer a solo one until the
    // reload below.
    EXPECT_FALSE(ann.Ask(IsSoloMatch));
    ann.game.Do([] { CoreSceneLoader::instance->ReloadCurrentLevel(); });
    begins();
    EXPECT_TRUE(ann.Ask(IsSinglePlayerMode));
}

TEST(Returning, BringsTheHighestScoresAndNothingElse) {
    ValueTable record = FreshRecord();
    // The extremes of both kinds of numbers. Even those must fit into the space for an entry, or a
    // very high score would be lost on the way.
    for (auto& [name, value] : record)
        value = std::holds_alternative<int>(value) ? Value(std::numeric_limits<int>::min()) : Value(1e30f);
    record.insert(
        {PlayerKeys::Team.Is(std::numeric_limits<int>::max()), PlayerKeys::Color.Is({1e30f, 1e30f, 1e30f}),
         PlayerKeys::ColorIndex.Is(std::numeric_limits<int>::max()), PlayerKeys::Resources.Is(1e30f)});
    EXPECT_TRUE(ReadRecord(record) == record);
    // A text of 31,000 characters in place of the score is dropped for its size, and "Motto" for
    // its name. What remains is the record without its score.
    ValueTable said = record;
    said["Score"] = std::string(31'000, 'x');
    said["Motto"] = 1;
    record.erase("Score");
    EXPECT_TRUE(ReadRecord(said) == record);
}

// Visitors come and go with huge properties, and afterwards a real guest must still join without
// having to receive all that. Then the master itself tells tales, and the guest must not store
// them.
TEST(Returning, StrangersWhoComeAndGoBurdenNeitherTheMasterNorNewcomers) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    ann.game.Do([] {
        HoldBackWaves();
        TheHub().StartGameBase();
    });
    const std::string room = ann.Ask([] { return network->Room().Name(); }),
                      version = ann.Ask([] { return CorePhotonLauncher::instance->Version(); });
    // A game without a player, used just to open links, over which the requests are then sent by
    // hand.
    TestGame& line = story.peers.Add();
    const auto visit = [&](const std::string& score) {
        std::unique_ptr<Link> mal;
        line.Do([&] { mal = network->dial({}); });
        // The side is needed, for without one ReadRecord returns an empty record. The text stands
        // where a number belongs and is far longer than an entry may be.
        const Newcomer who{"Mal", {PlayerKeys::Team.Is(0), {PlayerKeys::UnitsScore.name, score}}};
        for (const Request& request :
             std::vector<Request>{Hello{.game = version}, JoinRoom{who, room}, SceneIsReady{}})
            mal->Send(Delivery::Reliable, Pack(request));
        story.peers.Run(0.25f);
        mal->Send(Delivery::Reliable, Pack(LeaveRoom{}));
        // Lets the farewell go out before `mal` goes out of scope and the link with it.
        story.peers.Run(0.05f);
    };
    for (int stranger = 0; stranger < 23; ++stranger)
        visit(std::string(31'000, 'x'));
    EXPECT_TRUE(ann.Ask([] { return network->Client().IsInRoom() && network->Client().IsOnline(); }));
    Story::Player& ben = story.Join("Ben", "Ann");
    // The strangers have sent 23 * 31,000 = 713,000 characters in all. Ben stays below 100,000
    // bytes, so their texts were not passed on to him.
    EXPECT_LT(story.peers.BytesReceived(ben.game), 100'000u);
    const auto countAbsent = [] { return TheHub().object.Get<MatchMemory>()->RecordsOfAbsent().size(); };
    // The strangers themselves are remembered, one record for each; just the oversized entry is
    // missing.
    EXPECT_EQ(ben.Ask(countAbsent), 23u);

    // Nor does Ben believe a master who makes up hundreds.
    const int bens = ben.Ask([] { return network->Room().Me().number; });
    ann.game.Do([&] {
        const int hub = TheHub().object.Get<NetworkView>()->id;
        // Begins behind Ben's own number, so that no real player is meant. Each gets a side, so a
        // record that was believed would raise the count above 23.
        for (int person = bens + 1; person < 500; ++person) {
            network->Client().CallPlayer(bens, hub, "TakePersons", {ValueList{person, person}});
            network->Client().CallPlayer(bens, hub, "TakeLeaver",
                                         {person, ValueTable{PlayerKeys::Team.Is(0)}, -1.0f, -1.0f});
        }
    });
    story.peers.Run(1);
    EXPECT_EQ(ben.Ask(countAbsent), 23u);
}

}  // namespace

TEST_F(WonTogether, EachLevelPaysHostAndGuestAlike) {
    // A copy, taken once, so the loop does not depend on the settings while Ann's game goes from
    // level to level.
    const auto levels = ann.Ask([] { return AppSettings::instance->levels; });
    int played = 0;
    for (const AppSettings::LevelsData& level : levels) {
        // In the first two, one learns alone.
        if (level.maxPlayers == 1 || level.sceneName == "Lobby")
            continue;
        ++played;
        ExpectAlike(level.sceneName, ValueOf<GameType>(level.defaultGameMode), level.mapName);
        EXPECT_EQ(ben.Ask([] { return AppSettings::instance->currentLevel->sceneName; }), level.sceneName);
    }
    // If the condition above passed over too many levels, the test would still succeed without
    // having played them; the number guards against that.
    EXPECT_EQ(played, 16);
}

TEST_F(WonTogether, PlayersMapsPayHostAndGuestAlike) {
    for (const int number : {1, 5}) {
        // Only a published map pays.
        const std::string id = "5a3b1e00-0000-4000-8000-0000000001" + std::to_string(10 + number);
        std::string mode;
        for (Story::Player* player : {&ann, &ben})
            player->game.Do([&] {
                // Both store the map under the same id, so that Ben can build the same world when
                // Ann goes there. The id is also the name under which the win is recorded.
                MapRecords::World map = ReadMap(SampleMap(number));
                mode = map.mainGameMode;
                map.UID = id;
                map.status = 1;
                WriteMap(map, id);
            });
        ExpectAlike("WorldBuilder", ValueOf<GameType>(mode), id, id);
    }
    // The level that SetUp gave to Ben was never played, so it must not be among those he has
    // completed.
    EXPECT_FALSE(ben.Ask([] { return Contains(AppSettings::instance->completedLevels, "Snow Hill"); }));
}

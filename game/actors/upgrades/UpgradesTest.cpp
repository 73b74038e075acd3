/*
 * Runs matches with one or more players and checks what upgrades and research do to turrets,
 * units, bunkers and walls. The fixture cuts the waiting times, lets one player buy and then runs
 * the peers until the countdown should be over. Results are mostly compared with values read
 * beforehand, so a template may change its numbers without breaking a test. Several tests let a
 * player join late or an owner leave, because finished upgrades have to reach newcomers and
 * outlast whoever bought them.
 */
#include "game/actors/TestField.h"
#include "game/actors/structures/PermanentShield.h"
#include "game/actors/turrets/VRTurretController.h"
#include "game/actors/upgrades/ArmoryController.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/units/tanks/TankTurretController.h"
#include "game/vehicles/guns/RidableCannon.h"

using testing::Contains;
using testing::Not;

namespace {

class Upgrades : public TestField {
protected:
    /// Without the long wait.
    void Buy(TestGame& buyer, int id, const std::string& kind) {
        // The shorter time goes into the copies on all peers, not only the buyer's, since an
        // upgrade starts its countdown for all. It equals the time that is run below, so the two
        // have to change together.
        Everywhere([&] {
            for (UpgradeController::UpgradeData& data : Actor<UpgradeController>(id).upgrades)
                data.seconsToUpgrade = 0.2f;
        });
        // Upgrade leaves payment to its caller, so no purse has to be filled here. The name may
        // also be empty or match no offer; tests use that for a plain turret and for a purchase
        // that must change nothing.
        Act(buyer, [&] { Actor<UpgradeController>(id).Upgrade(kind); });
        peers.Run(0.2f);
    }
    void Research(TestGame& player, int armory, int id) {
        player.Do([&] {
            // A copy, so that the shorter time does not alter the research that AppSettings holds.
            ArmoryController::UpgradesData research = *AppSettings::instance->GetUpgradeById(id);
            research.time = 1;
            // Exactly the price: the purse must be at 0 afterwards, which fails if the purchase
            // takes too little or nothing.
            GameControllerBase::instance->purse.minerals = float(research.cost);
            EXPECT_TRUE(Actor<ArmoryController>(armory).BuyResearch(research));
            EXPECT_EQ(GameControllerBase::instance->purse.minerals, 0);
        });
        // Covers the one second set above, with some room for the news to reach the other peers.
        peers.Run(1.3f);
    }
    // Handed to Ask, so that the list is the one of the player who is asked.
    static std::vector<int> Listed() {
        std::vector<int> ids;
        for (const auto& research : ArmoryController::ListedResearch())
            ids.push_back(research.id);
        return ids;
    }
};

// Each row gets a shooter and an enemy turret of its own, and all of them fight for the same time.
// The order of the rows matters: the one without an upgrade sets `plain`, by which the following
// rows of its kind are measured.
TEST_F(Upgrades, EachWeaponUpgradeShowsInAFight) {
    const struct {
        const char *kind, *upgrade;
        /// Of two enemies, the second beyond the reach that it has at first.
        bool reachesFarther;
    } cases[] = {
        {"Turret", "", false},
        {"Turret", "FasterFireRateL1", false},
        {"Turret", "FasterTurnRateL1", false},
        {"Turret", "LongerRangeL1", true},
        {"SAM", "", false},
        {"SAM", "FasterFireRateL1", false},
        {"SAM", "LongerRangeL1", true},
    };
    TestGame& ann = Join("Ann");
    StartMatch(ann);
    std::vector<int> enemies;
    for (const auto& test : cases) {
        const bool isSam = test.kind == std::string("SAM");
        // Pairs stand 150 apart, so that the fights stay separate: the row with index 3 is at x =
        // 450.
        const Vector3 place{150.0f * float(enemies.size()), 0, 100};
        // For the range upgrades the enemy stands beyond the first reach, 55 away for a SAM and 37
        // for a turret; the others have it at 15.
        const float distance = !test.reachesFarther ? 15 : isSam ? 55 : 37;
        enemies.push_back(Build(ann, "Turret", place + Vector3{0, isSam ? 8.0f : 0, distance}, 5));
        // Building and buying let time pass in which the first pairs can already fight. Their
        // targets have to last until all rows are ready.
        ann.Do([&] { Actor(enemies.back()).isIndestructible = true; });
        Buy(ann, Build(ann, test.kind, place), test.upgrade);
    }
    constexpr int Plenty = 90000;
    // All targets start from the same health at the same moment, so the losses below come from
    // equally long fights. The number is high so that no target dies early and cuts its count
    // short.
    ann.Do([&] {
        for (const int id : enemies) {
            Actor(id).isIndestructible = false;
            Actor(id).CurrentHealth = Actor(id).StartingHealth = Plenty;
        }
    });
    peers.Run(9.6f);
    int plain = 0;
    for (std::size_t i = 0; i < enemies.size(); ++i) {
        const int dealt = Plenty - Ask(ann, [&] { return Actor(enemies[i]).CurrentHealth; });
        // An empty name marks the measuring row. If that one dealt 1000, faster fire or turning
        // must deal more than 1200, while longer range needs only more than 500, as any hit at
        // that distance already takes the upgrade.
        if (!*cases[i].upgrade)
            plain = dealt;
        else
            EXPECT_GT(dealt, plain * (cases[i].reachesFarther ? 0.5 : 1.2))
                << cases[i].kind << cases[i].upgrade;
        // With `plain` at 0 a single hit would satisfy the comparison for the rows that follow.
        EXPECT_GT(plain, 0);
    }
}

// Covers how armour and research combine, whom research serves, and whether both survive a late
// arrival and the owner's departure.
TEST_F(Upgrades, ResearchAndArmourAddUpForTheOwnersThingsAloneAndNewcomersHaveThem) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    StartMatch(ann);
    const int anns = Build(ann, "Turret", {}), bobs = Build(bob, "Turret", {9, 0, 0});
    const int armory = Build(ann, "Armory", {0, 0, 20});
    const int health = Ask(ann, [&] { return Actor(anns).StartingHealth; });
    const int damage = Ask(ann, [&] { return Actor<VRTurretController>(anns).damage; });
    // Ann buys for Bob's turret, so the armour belongs to the thing and not to the buyer. The
    // unknown name after it must leave the level at 1.
    Buy(ann, bobs, "ReinforcedArmorL1");
    Buy(ann, bobs, "No such thing");
    // Bob researches at the armory that Ann built, yet her turret must keep its first values.
    for (const int id : {5, 6, 2})
        Research(bob, armory, id);
    // Research comes in steps: with 5 and 6 done 7 is listed, and with 2 done 3 is, while 4 has to
    // wait for 3.
    EXPECT_THAT(Ask(bob, Listed),
                testing::AllOf(Not(Contains(5)), Contains(7), Contains(3), Not(Contains(4))));
    const int later = Build(bob, "Turret", {18, 0, 0});
    // Not waited for, so that it is still running when Cat joins and Bob leaves. The remaining
    // peers have to bring it to its end during the run below.
    Act(bob, [&] { Actor<UpgradeController>(later).Upgrade("LongerRangeL1"); });

    Join("Cat");
    Leave(bob);
    peers.Run(5.5f);
    Everywhere([&] {
        EXPECT_EQ(Actor(anns).StartingHealth, health);
        EXPECT_EQ(Actor<VRTurretController>(anns).damage, damage);
        // Armour multiplies what research has already raised: 100 becomes 150 and then 300. Adding
        // the researched half after doubling would give only 250.
        EXPECT_EQ(Actor(bobs).StartingHealth, health * 3);
        EXPECT_EQ(Actor(bobs).CurrentHealth, health * 3);
        // Built after the research and without armour, so 100 becomes 150.
        EXPECT_EQ(Actor(later).StartingHealth, health * 3 / 2);
        for (const int id : {bobs, later}) {
            EXPECT_EQ(Actor<VRTurretController>(id).damage, damage * 5 / 4);
            EXPECT_EQ(Actor<UpgradeController>(id).level, 1);
            // At level 1 only the next step of the kind that was begun is left, armour for one and
            // range for the other.
            EXPECT_EQ(Actor<UpgradeController>(id).Offers().size(), 1u);
        }
    });
}

// Work at the armory must stand still while the wave manager waits to start, and go on while it
// spawns.
TEST_F(Upgrades, ResearchRestsOnTheWayBetweenBasesAndSaysSo) {
    prepare = [](AppSettings& settings) { settings.gameType = GameType::Protect; };
    TestGame& ann = Join("Ann");
    StartMatch(ann);
    const int armory = Build(ann, "Armory", {0, 0, 20});
    const auto researchIn = [&](WaveManager::Spawnstate state) {
        ann.Do([&] {
            GameControllerBase::instance->waveManager->state = state;
            // Nothing happens when it runs already.
            Actor<ArmoryController>(armory).StartResearch(*AppSettings::instance->GetUpgradeById(5));
        });
        peers.Run(1.5f);
        return Ask(ann, [&] {
            const auto& its = Actor<ArmoryController>(armory);
            const bool saysItRests =
                its.currentResearch.starts_with(LocalizationManager::GetText("WorkPaused"));
            // Checked both ways: the notice has to be there at no progress, and gone as soon as
            // there is some.
            EXPECT_EQ(saysItRests, its.progress == 0) << its.currentResearch;
            return its.progress;
        });
    };
    // The resting state has to come first. Both calls use the same armory and research, so 0 tells
    // something only while no work has been done.
    EXPECT_EQ(researchIn(WaveManager::Spawnstate::WaitingToStart), 0);
    EXPECT_GT(researchIn(WaveManager::Spawnstate::Spawning), 0);
}

TEST_F(Upgrades, EachSideHasAnArmoryOfItsOwn) {
    prepare = [](AppSettings& settings) { settings.gameType = GameType::TeamDeathMatch; };
    TestGame* players[] = {&Join("Ann"), &Join("Bob")};
    const int bobsBody = Ask(*players[1], [] { return ZelvorCharacter::Local()->id; });
    // Set on all peers before the armories are activated, so that each of them sees Bob on the
    // other side.
    Everywhere([&] { Actor(bobsBody).teamId = 1; });
    int armories[2];
    for (const int side : {0, 1}) {
        armories[side] = Build(*players[side], "Armory", {30.0f * float(side), 0, 20}, side);
        // Both armories are active on both peers. A controller that took just the first or the
        // last one would be wrong for one of the players.
        Everywhere([&] { Actor<ZelvorStructure>(armories[side]).ActivateStructure(); });
    }
    peers.Run(0.1f);
    for (const int side : {0, 1})
        players[side]->Do([&] {
            EXPECT_EQ(GameControllerBase::instance->armory.Get(), &Actor(armories[side]).object) << side;
        });
}

// The first half buys armour up to its last level for each structure; the second researches three
// levels and looks for the gain in health and damage.
TEST_F(Upgrades, EveryOfferAndEveryResearchReachesEachKindThatTakesIt) {
    TestGame& ann = Join("Ann");
    StartMatch(ann);
    const int armory = Build(ann, "Armory", {0, 0, -60});
    float x = -190;
    const auto make = [&](const std::string& kind) {
        const Vector3 place{x += 8, 0, 100};
        return Ask(ann, [&] { return network->Create(kind, place, {})->Get<ZelvorActor>()->id; });
    };
    for (const char* kind : {"Turret", "SAM", "Bunker", "BunkerTower", "Tower"}) {
        const int id = make(kind);
        const int health = Ask(ann, [&] { return Actor(id).StartingHealth; });
        // The template lists armour once for each level, so the count of these entries is the
        // number of levels.
        const int levels = Ask(ann, [&] {
            return int(std::ranges::count(Actor<UpgradeController>(id).upgrades,
                                          UpgradeController::UpgradeList::ReinforcedArmorL1,
                                          &UpgradeController::UpgradeData::upgradeType));
        });
        // Buys once more than there are levels; the surplus purchase must have no effect.
        for (int level = 0; level <= levels; ++level)
            Buy(ann, id, "ReinforcedArmorL1");
        EXPECT_GT(levels, 0) << kind;
        // Each level doubles the health, so two levels turn 100 into 100 << 2 = 400.
        EXPECT_EQ(Ask(ann, [&] { return Actor(id).CurrentHealth; }), health << levels) << kind;
    }

    const struct {
        const char* kind;
        bool hitsHarder;
    } cases[] = {{"Turret", true}, {"SAM", true},         {"Tank", true},  {"Mech", true},
                 {"Drone", true},  {"TRepeater", true},   {"Wall", false}, {"Bunker", false},
                 {"Tower", false}, {"CombatDroid", false}};
    std::vector<int> things;
    for (const auto& test : cases)
        things.push_back(make(test.kind));
    // Turrets and tanks have a damage field of their own, other things only the added damage. The
    // sum is good enough here, as only its growth is looked at.
    const auto strength = [&](int id) {
        return Ask(ann, [&] {
            const Ref<VRTurretController> turret = Actor(id).object.Get<VRTurretController>();
            const Ref<TankTurretController> tank = Actor(id).object.Get<TankTurretController>();
            return std::pair{Actor(id).CurrentHealth,
                             Actor<UpgradeController>(id).upgradedDamage + (turret ? turret->damage
                                                                            : tank ? tank->damage
                                                                                   : 0)};
        });
    };
    // Level 0 researches 2 and 5, level 2 ends with 4 and 7. The values before are read anew each
    // time, so every single level has to show.
    for (const int level : {0, 1, 2}) {
        std::vector<std::pair<int, int>> before;
        std::ranges::transform(things, std::back_inserter(before), strength);
        Research(ann, armory, 2 + level);
        Research(ann, armory, 5 + level);
        for (std::size_t i = 0; i < things.size(); ++i) {
            EXPECT_GT(strength(things[i]).first, before[i].first) << cases[i].kind << level;
            // An equality, so that things which should not hit harder fail the test if their
            // damage grows.
            EXPECT_EQ(strength(things[i]).second > before[i].second, cases[i].hitsHarder)
                << cases[i].kind << level;
        }
    }
}

// The same armour is bought twice, by different players, and must double the health only once,
// also for a player who joins later.
TEST_F(Upgrades, ADroidGetsItsArmourOnce) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    int id = 0;
    Act(bob, [&] { id = network->Create("CombatDroid", {0, 0, 20}, {})->Get<ZelvorActor>()->id; });
    const int health = Ask(bob, [&] { return Actor(id).StartingHealth; });
    Buy(ann, id, "TalvecArmour");
    Buy(bob, id, "TalvecArmour");
    Join("Cat");
    Everywhere([&] {
        EXPECT_EQ(Actor(id).CurrentHealth, 2 * health);
        EXPECT_EQ(Actor(id).StartingHealth, 2 * health);
        // Even with a tech unlocked nothing may be on offer, since the armour that was taken rules
        // the rest out.
        AppSettings::instance->unlockedTech = {11};
        EXPECT_TRUE(Actor<UpgradeController>(id).Offers().empty());
    });
}

// Two upgrades that change what stands on the field: one swaps the structure for another, the
// other opens a cockpit. Cat joins afterwards and has to find both.
TEST_F(Upgrades, ABunkerBecomesACannonTowerOfItsTeamAndANewcomerFindsAMechsCockpit) {
    prepare = [](AppSettings& settings) { settings.gameType = GameType::TeamDeathMatch; };
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    StartMatch(ann);
    const int bunker = Build(bob, "Bunker", {}, 1);
    int mech = 0;
    Act(bob, [&] { mech = network->Create("Mech", {0, 0, 90}, {})->Get<ZelvorActor>()->id; });
    Buy(bob, bunker, "CannonTower");
    Buy(bob, mech, "Drivable");
    Join("Cat");
    Everywhere([&] {
        EXPECT_FALSE(ZelvorActor::Find(bunker));
        // More than one would mean that several peers had each made a tower. The test stops here
        // otherwise, as the next line needs one to look at.
        ASSERT_EQ(FindAll<RidableCannon>().size(), 1u);
        const ZelvorStructure& tower = *FindFirst<RidableCannon>()->tower;
        EXPECT_EQ(tower.teamId, 1);
        EXPECT_TRUE(tower.structureActive);
        for (const Ref<TeleportSnapPoint>& stand : tower.object.GetAllBelow<TeleportSnapPoint>())
            EXPECT_EQ(stand->Team, 1);
        const Ref<TeleportSnapPoint> cockpit = Actor(mech).object.GetBelow<TeleportSnapPoint>();
        ASSERT_TRUE(cockpit);
        // The cockpit exists for all, but only the mech's owner may enter it.
        EXPECT_EQ(cockpit->IsValidPoint(), Actor(mech).IsMine());
    });
}

TEST_F(Upgrades, AWallBecomesOneShieldThatOnlyItsOwnerMends) {
    prepare = [](AppSettings& settings) { settings.gameType = GameType::TeamDeathMatch; };
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    StartMatch(ann);
    const int wall = Build(bob, "Wall", {}, 1);
    Buy(bob, wall, "WallShield");
    const int id = Ask(bob, [] { return FindFirst<PermanentShield>()->id; });
    // The shield is hurt before Cat joins, so that she also has to learn its present health.
    Act(ann, [&] { Hurt(id, 500); });
    Join("Cat");
    peers.Run(1.5f);
    const int left = Ask(bob, [&] { return Actor(id).CurrentHealth; });
    Everywhere([&] {
        PermanentShield& shield = Actor<PermanentShield>(id);
        EXPECT_FALSE(ZelvorActor::Find(wall));
        EXPECT_EQ(FindAll<PermanentShield>().size(), 1u);
        EXPECT_EQ(shield.teamId, 1);
        EXPECT_TRUE(shield.structureActive);
        // Peers may be one step of mending apart, but no more.
        EXPECT_NEAR(shield.CurrentHealth, left, shield.regenValue);
        // Allows one to three steps of mending in this time: with a step of 50, between 350 and
        // 450 are still missing. Mending by every peer would go beyond that.
        EXPECT_NEAR(shield.StartingHealth - shield.CurrentHealth, 500 - 2 * shield.regenValue,
                    shield.regenValue);
        // Shortened on all peers, because another one has to revive the shield once Bob has left.
        shield.reviveTimer = 1;
    });

    // Its light must not flicker while it is bitten.
    const auto isLit = [&] {
        return Ask(ann, [&] { return Actor<PermanentShield>(id).shieldFxGo->IsActive(); });
    };
    EXPECT_FALSE(isLit());
    for (int bite = 0; bite < 3; ++bite) {
        Act(ann, [&] { Hurt(id, 10); });
        // The next bite comes 0.4 seconds after the last and has to find the light still on. After
        // the final one 0.9 seconds pass in all, by which time it must be out.
        peers.Run(0.4f);
        EXPECT_TRUE(isLit()) << bite;
    }
    peers.Run(0.5f);
    EXPECT_FALSE(isLit());

    Act(ann, [&] { Hurt(id, 5000); });
    // The owner goes while the shield is dead, so its return to full health has to come from a
    // peer that remains.
    Leave(bob);
    EXPECT_TRUE(Ask(ann, [&] { return Actor(id).IsDead; }));
    peers.Run(1);
    Everywhere([&] { EXPECT_EQ(Actor(id).HealthShare(), 1); });
}

}  // namespace

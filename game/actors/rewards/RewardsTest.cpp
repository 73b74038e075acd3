/*
 * Plays rewards, crates and ships through with several peers in one match. Code is run as one
 * peer, time is let pass with `peers`, and the outcome is then asked of one peer or checked on all
 * of them. Most waits are tied to durations in the game code, such as the two seconds an opened
 * reward lingers, so a change there can upset tests that look unrelated. Objects are mostly found
 * as the first of their type, which is why leftovers are removed or outwaited before the next
 * round.
 */
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/paths/Paths.h"
#include "engine/paths/WalkArea.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/TestField.h"
#include "game/actors/rewards/Dropship.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/actors/rewards/ZelvorReward.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/weapons/effects/IncreaseDamagePowerUp.h"

namespace {

using Rewards = TestField;

// Hits the first T that the running peer finds, in the name of that peer's own character. It takes
// no arguments, so it can be handed to `Act` and `Do` as it is; a T must exist.
template <class T>
void ShootThe() {
    FindFirst<T>()->TakeDamage(1000, DamageType::Bullet, 0, ZelvorCharacter::Local()->Avatar, nullptr);
}

int Gathered() {
    return GameControllerBase::instance->Stats.GatheredResources;
}

// Both shots are given before the next `peers.Run`. Which of the two is paid is left open, but the
// other must get nothing, and neither must Ann, who created the reward. The 2.5 seconds outlast
// the linger after opening, so the reward must be gone everywhere.
TEST_F(Rewards, OfTwoWhoShootAtOnceOneIsPaid) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    TestGame& cat = Join("Cat");
    Act(ann, [] { network->Create("MineralsReward", {0, 1, 20}, {}, OwnedBy::Room); });
    bob.Do(ShootThe<ZelvorReward>);
    cat.Do(ShootThe<ZelvorReward>);
    peers.Run(2.5f);
    EXPECT_EQ(Ask(ann, Gathered), 0);
    EXPECT_THAT((std::array{Ask(bob, Gathered), Ask(cat, Gathered)}),
                testing::UnorderedElementsAre(0, testing::Gt(0)));
    Everywhere([] { EXPECT_FALSE(FindFirst<ZelvorReward>()); });
}

TEST_F(Rewards, EveryKindReachesItsOpener) {
    const auto held = [] { return ZelvorPlayerController::instance->MainHand()->heldItem; };
    // The order matters, as all cases share one match. The 500 minerals of the first must still be
    // 500 after the second, where the unknown id 999 falls back to the first row of structures.
    // The damage boost goes to the AK6 won in the case before it.
    const std::pair<const char*, std::function<bool()>> cases[] = {
        {"Minerals,True", [] { return Gathered() == 500; }},
        {"Unit,999,True", [] { return Gathered() == 500 && FindFirst<ZelvorStructure>()->IsMine(); }},
        {"Health,True", [] { return ZelvorCharacter::Local()->HealthShare() == 1; }},
        {"Weapon,AK6,True", [&] { return held() && held()->itemId == "AK6"; }},
        {"PowerUp,IncreasedDamage,True",
         [&] { return held()->object.Get<IncreaseDamagePowerUp>()->isBeingApplied; }},
        {"PowerUp,Invisibility,True", [] { return ZelvorCharacter::Local()->isInvisible; }},
        {"Unit,5,True", [] { return FindByName("CombatDroid(Clone)")->Get<ZelvorActor>()->IsMine(); }},
    };
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    // Without this wound the health case would pass even if nothing were restored.
    Act(bob, [] { Hurt(ZelvorCharacter::Local()->id, 40); });
    for (const auto& [words, hasArrived] : cases) {
        Act(ann, [&] {
            network->Create("Dropship_Rewards", {0, 0, 20}, {}, OwnedBy::Room)
                ->Get<DropshipParachute>()
                ->predefinedRewards = words;
        });
        Act(bob, ShootThe<DropshipParachute>);
        // A reward that brings a unit is opened by its own creation and soon removed, so there may
        // be nothing left to shoot.
        if (Ask(bob, [] { return bool(FindFirst<ZelvorReward>()); }))
            Act(bob, ShootThe<ZelvorReward>);
        // Longer than an opened reward lingers, so that the next round doesn't find the old one.
        peers.Run(2.2f);
        EXPECT_TRUE(Ask(bob, hasArrived)) << words;
    }
    EXPECT_EQ(Ask(ann, Gathered), 0);
}

// A draw doesn't repeat the kind before it, so two health crates in a row show that the wound
// overrides the draw. The first reward is destroyed, or the second round would find it again.
TEST_F(Rewards, EachCrateHoldsHealthForWhoIsBadlyHurt) {
    TestGame& ann = Join("Ann");
    Act(ann, [] { Hurt(ZelvorCharacter::Local()->id, 60); });
    for (int crate = 0; crate < 2; ++crate) {
        Act(ann, [] { network->Create("Dropship_Rewards", {0, 0, 20}, {}, OwnedBy::Room); });
        Act(ann, ShootThe<DropshipParachute>);
        EXPECT_EQ(Ask(ann, [] { return FindFirst<ZelvorReward>()->rewardType; }),
                  ZelvorReward::RewardType::Health);
        Act(ann, [] { network->Destroy(FindFirst<ZelvorReward>()->object); });
    }
}

TEST_F(Rewards, ACrateSaysHowLongItStaysAndThenGoes) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    Act(ann, [] { network->Create("Dropship_Rewards", {0, 0, 20}, {}, OwnedBy::Room); });
    const auto signs = [] { return FindFirst<DropshipParachute>()->timeText->Get(); };
    // The countdown is measured from the landing, so the fall must be over first. Ten seconds
    // later 15 are left, and 16 more go just past the end.
    peers.RunUntil(ann, [] { return FindFirst<DropshipParachute>()->landed; }, 10);
    peers.Run(10);
    EXPECT_EQ(Ask(ann, signs), "15 s");
    EXPECT_EQ(Ask(bob, signs), "15 s");
    peers.Run(16);
    Everywhere([] { EXPECT_FALSE(FindFirst<DropshipParachute>()); });
}

// Neither beside nor below the reward is there ground so far out, so the unit falls back to a
// place two metres before its opener; hence the limit of 3. The second crate is broken by damage
// that no player deals, and must leave minerals instead of a unit that nobody would own.
TEST_F(Rewards, AUnitWithoutGroundComesToItsOpenerAndWithoutAnOpenerIsMinerals) {
    TestGame& ann = Join("Ann");
    const auto dropBeyondTheEdge = [] {
        network->Create("LootBox", {900, 0, 0}, {}, OwnedBy::Room, {"Box", false, 0, "Unit,5,True"});
    };
    Act(ann, dropBeyondTheEdge);
    Act(ann, ShootThe<DropshipParachute>);
    ann.Do([] {
        EXPECT_LT(Distance(FindByName("CombatDroid(Clone)")->transform.Position(),
                           ZelvorCharacter::Local()->transform.Position()),
                  3);
    });
    peers.Run(2.2f);
    Act(ann, dropBeyondTheEdge);
    Act(ann, [] { Hurt(FindFirst<DropshipParachute>()->id, 1000); });
    EXPECT_EQ(Ask(ann, [] { return FindFirst<ZelvorReward>()->rewardType; }),
              ZelvorReward::RewardType::Minerals);
}

TEST_F(Rewards, AUnitStandsOnTheGroundBesideTheFireThatFreedIt) {
    TestGame& ann = Join("Ann");
    Act(ann, [] {
        const Ref<SceneObject> crate = network->Create("Dropship_Rewards", {0, 0, 20}, {}, OwnedBy::Room);
        crate->Get<DropshipParachute>()->predefinedRewards = "Unit,5,True";
        // Nobody is to walk on what will be gone.
        const Ref<WalkArea> area = CreateEmpty("Area")->Add<WalkArea>();
        // The area is baked while the crate stands there, to show that the crate leaves no hole or
        // step in it.
        area->usesColliders = true;
        area->size = {60, 20, 60};
        area->Bake();
    });
    Act(ann, ShootThe<DropshipParachute>);
    ann.Do([] {
        // When no walkable point is found the fallback has a height of 9, which fails the check.
        EXPECT_NEAR(Paths::instance->NearestPoint({0, 0, 20}, 3).value_or(Vector3::One * 9).y, 0, 0.3f);
        const Vector3 place = FindByName("CombatDroid(Clone)")->transform.Position();
        // The unit is put 1.5 metres to the side of the line of fire. That line runs along z here,
        // so the offset shows in x; either side will do.
        EXPECT_NEAR(std::abs(place.x), 1.5f, 0.3f);
        EXPECT_NEAR(place.y, 0, 0.3f);
    });
}

TEST_F(Rewards, ADrawNeverRepeatsAndNamesOnlyWhatThereIs) {
    Join("Ann").Do([] {
        int before = -1;
        for (int i = 0; i < 200; ++i) {
            const Loot loot = Loot::Draw({}, before);
            // `exchange` hands out the kind of the round before while it stores this one. The
            // first round compares with -1, which no kind equals.
            EXPECT_NE(static_cast<int>(loot.kind), std::exchange(before, static_cast<int>(loot.kind)));
            EXPECT_TRUE(Loot::FromData(loot.ToData()));
        }
        // In turn a weapon index past the table, a negative unit index, a kind that doesn't exist,
        // and a list of the wrong length.
        for (const ValueList& data :
             {ValueList{true, 1, 999, 0, 0, 0}, {true, 4, 0, -1, 0, 0}, {true, 9, 0, 0, 0, 0}, {"x"}})
            EXPECT_FALSE(Loot::FromData(data));
    });
}

// Ann sends the ship and leaves before the crate is out, so Bob's peer must carry on with it. Cat
// joins once the crate exists and must see the same one, landed at the same place.
TEST_F(Rewards, OneCrateComesDownWhereAllSeeItThoughTheMasterLeaves) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    Act(ann, [] { Dropship::Send(*Template("Dropship"), {0, 30, -500}, {0, 0, 40}, false); });
    Leave(ann);
    ASSERT_TRUE(peers.RunUntil(bob, [] { return bool(FindFirst<DropshipParachute>()); }, 4));
    Join("Cat");
    peers.Run(6);
    Everywhere([] {
        ASSERT_EQ(FindAll<DropshipParachute>().size(), 1u);
        EXPECT_TRUE(FindFirst<DropshipParachute>()->landed);
        // The ship was sent to z = 40 from behind; the crate comes to rest 17 metres short of
        // that.
        EXPECT_LT(Distance(FindFirst<DropshipParachute>()->transform.Position(), {0, 0, 23}), 0.5f);
        EXPECT_FALSE(FindFirst<Dropship>());
    });
}

TEST_F(Rewards, ACrateSteersClearOfStructuresAndOfTheSandAtTheFootOfRocks) {
    TestGame& ann = Join("Ann");
    const Vector3 due{0, 0, 23};
    // Sends a ship along the same course, waits out the fall and gives the resting place. The
    // crate is destroyed, so that the next call doesn't measure it again or have to avoid it.
    const auto land = [&] {
        Act(ann, [] { Dropship::Send(*Template("Dropship"), {0, 30, -500}, {0, 0, 40}, false); });
        peers.Run(10);
        return Ask(ann, [] {
            const Ref<SceneObject> crate = FindFirst<DropshipParachute>()->object;
            const Vector3 place = crate->transform.Position();
            network->Destroy(*crate);
            return place;
        });
    };
    // The turret stands exactly where the crate would land undisturbed. The crate must move clear
    // of it, but not far.
    const int turret = Build(ann, "Turret", due);
    const float gap = Distance(land(), due);
    EXPECT_GT(gap, 3);
    EXPECT_LT(gap, 6);

    // Otherwise the turret would push the crate aside in the second half too, and the rock would
    // prove nothing.
    Act(ann, [&] { network->Destroy(Actor(turret).object); });
    constexpr float Face = 22;
    ann.Do([] {
        // Four metres deep around z = 20, the rock reaches from 18 to 22. The undisturbed landing
        // place at 23 is just one metre from its face, and the crate must come down beyond 24.5.
        const Ref<SceneObject> rock = CreateEmpty("Rock", {.position = Vector3{0, 2, Face - 2}});
        rock->transform.SetLocalScale({12, 4, 4});
        rock->Add<BoxCollider>();
    });
    EXPECT_GT(land().z, Face + 2.5f);
}

TEST_F(Rewards, ACrateComesWhereTheWeakestFightsUnlessPlayersFightEachOther) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    const Vector3 front{0, 0, 60};
    Act(ann, [] {
        // The roof covers x from 1 to 39 and z from 30 to 90, so one side of the front lies under
        // it. It shares the floor's layer and is baked into the walk area, which makes its top
        // look like ground to a search from above.
        const Ref<SceneObject> roof = CreateEmpty("Roof", {.position = Vector3{20, 20, 60}});
        roof->layer = FindByName("Floor")->layer;
        roof->Add<BoxCollider>()->SetSize({38, 1, 60});
        const Ref<WalkArea> area = CreateEmpty("Area")->Add<WalkArea>();
        area->usesColliders = true;
        area->size = {200, 60, 300};
        area->Bake();
        DropshipCaller& ships = *GameControllerBase::instance->object.Add<DropshipCaller>();
        ships.dropShip = Template("Dropship");
        ships.dropShipSpawnPoint = CreateEmpty("Approach", {.position = Vector3{0, 40, 500}});
        ships.dropshipDropPoints = {FindByName("Start")};
    });
    Build(ann, "WarpGate", front + Vector3::Forward * 12, ZelvorActor::AlienTeam);
    // Waits for the landing, notes the place and clears the crate away for the next call.
    const auto landing = [&] {
        Act(ann, [] { GameControllerBase::instance->object.Get<DropshipCaller>()->CallDropShip(); });
        peers.RunUntil(
            ann, [] { return FindFirst<DropshipParachute>() && FindFirst<DropshipParachute>()->landed; }, 20);
        const Vector3 place = Ask(ann, [] { return FindFirst<DropshipParachute>()->transform.Position(); });
        Act(ann, [] { network->Destroy(FindFirst<DropshipParachute>()->object); });
        return place;
    };
    // With everybody far from the aliens, the crate goes to the set drop point.
    Everywhere([] { ZelvorPlayerController::instance->transform.SetPosition({0, 0, -90}); });
    peers.Run(1);
    const Vector3 atStart{0, 0, -83};
    EXPECT_LT(Distance(landing(), atStart), 1);

    Act(bob, [&] { ZelvorPlayerController::instance->transform.SetPosition(front); });
    // Makes Bob the weakest, so that the crate should come to him and not to Ann, who stays
    // behind.
    Act(bob, [] { Hurt(ZelvorCharacter::Local()->id, 60); });
    const Vector3 place = landing();
    // The rings of `OpenPlaceNear` lie 12 to 22 metres out; the limits leave some slack on both
    // sides. The distance to the gate repeats its least room of 8.
    EXPECT_GT(Distance(place, front), 10);
    EXPECT_LT(Distance(place, front), 25);
    EXPECT_GT(Distance(place, front + Vector3::Forward * 12), 8) << "It is amid aliens";
    EXPECT_NEAR(place.y, 0, 0.1f) << "It lies on the roof";

    // The same wounded Bob at the same front no longer draws the crate, since the game type alone
    // has changed.
    Everywhere([] { AppSettings::instance->gameType = GameType::TeamDeathMatch; });
    EXPECT_LT(Distance(landing(), atStart), 1);
}

TEST_F(Rewards, WhoWalksIntoItIsPaidThoughItWasLeftHighUp) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    Act(ann, [] { network->Create("MineralsReward", {0, 9, 20}, {}, OwnedBy::Room); });
    // From 9 metres down to the floating height of 1.2 it sinks 7.8 metres at 7 a second, about
    // 1.1 seconds. Nobody is near it yet, so nobody may be paid.
    peers.Run(1.5f);
    EXPECT_EQ(Ask(bob, Gathered), 0);
    // Half a metre aside, with the chest at 1 and the reward at 1.2, the distance is about 0.54,
    // within the reach of 1.2.
    Act(bob, [] { ZelvorPlayerController::instance->transform.SetPosition({0.5f, 0, 20}); });
    EXPECT_GT(Ask(bob, Gathered), 0);
    EXPECT_EQ(Ask(ann, Gathered), 0);
}

TEST_F(Rewards, ALandedShipTakesOffAlikeAtAnyFrameRateAndIsGoneForWhoComesLater) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    // Bob runs at another frame rate than Ann, to show that both copies, flown by time, stay
    // together.
    peers.SetFrameRate(bob, 24);
    Act(ann, [] { network->Create("Landed dropship", {0, 0, 20}, {}, OwnedBy::Room); });
    // Set on each peer, because each flies its own copy.
    Everywhere([] { FindFirst<LandedDropship>()->shipDestination = FindByName("Start"); });
    StartMatch(ann);
    peers.Run(2);
    const auto place = [] { return FindFirst<LandedDropship>()->transform.Position(); };
    // Two seconds into the match the ship still stands on the ground.
    EXPECT_EQ(Ask(ann, place).y, 0);
    EXPECT_FALSE(Ask(Join("Cat"), [] { return FindFirst<LandedDropship>(); }));
    peers.Run(22);
    EXPECT_GT(Ask(ann, place).y, 15);
    // It started at z = 20, so a negative z shows that it has turned toward its destination and
    // flown on.
    EXPECT_LT(Ask(ann, place).z, 0);
    EXPECT_LT(Distance(Ask(ann, place), Ask(bob, place)), 4);
    // Inactive objects count too, because hiding the ship isn't enough: it has to be destroyed in
    // the end.
    EXPECT_TRUE(peers.RunUntil(bob, [] { return !FindFirst<LandedDropship>(Inactive::Include); }));
}

TEST_F(Rewards, ACrateAndWhatItLeavesOfferTheirLessonsUntilTheyAreOpened) {
    using Lessons = OnBoardingManager;
    TestGame& ann = Join("Ann");
    const auto offered = [&] {
        return Ask(ann, [] {
            std::vector<int> ids;
            for (const Lessons::Alert& alert : Lessons::instance->alerts)
                ids.push_back(alert.achievementId);
            return ids;
        });
    };
    Act(ann, [] {
        CreateEmpty("Lessons")->Add<Lessons>()->achievements = {{.id = Lessons::CrateLesson},
                                                                {.id = Lessons::DropshipRewardLesson},
                                                                {.id = Lessons::EnemyRewardLesson}};
        // Created without loot data, this reward counts as one left by an enemy. It comes first
        // here and so leads the expected list.
        network->Create("MineralsReward", {9, 1, 20}, {}, OwnedBy::Room);
        network->Create("LootBox", {0, 0, 20}, {}, OwnedBy::Room, {"Box", false, 0, "Health,False"});
    });
    EXPECT_EQ(offered(), (std::vector{Lessons::EnemyRewardLesson, Lessons::CrateLesson}));
    Act(ann, [] {
        for (const char* name : {"MineralsReward(Clone)", "Box"})
            Hurt(FindByName(name)->Get<ZelvorActor>()->id, 9999);
    });
    // Both earlier lessons are withdrawn, and the reward from the box offers the one that remains.
    EXPECT_EQ(offered(), std::vector{Lessons::DropshipRewardLesson});
}

TEST_F(Rewards, WhatAMapPlacesIsSetUpByItsData) {
    TestGame& ann = Join("Ann");
    Join("Bob");
    Act(ann, [] {
        // "False" lets the box down from 3 metres to the ground, while "True" leaves the next one
        // hanging. Either way it lies there from the start, so no timer may take it away.
        network->Create("LootBox", {0, 3, 20}, {}, OwnedBy::Room, {"Box 7", false, 0, "Health,False"});
        network->Create("LootBox", {0, 3, 30}, {}, OwnedBy::Room, {"Box 8", false, 0, "Health,True"});
        network->Create("WarpGate", {0, 0, 50}, {}, OwnedBy::Room, {"Gate B", false, 1});
        // Values of the wrong types must be ignored as a whole: the gate keeps its default name
        // and team.
        network->Create("WarpGate", {0, 0, 80}, {}, OwnedBy::Room, {1, 2, "three"});
    });
    Everywhere([] {
        const DropshipParachute& box = *FindByName("Box 7")->Get<DropshipParachute>();
        EXPECT_TRUE(box.landed && box.despawnTimer == 0);
        EXPECT_EQ(box.predefinedRewards, "Health,False");
        EXPECT_NEAR(box.transform.Position().y, 0, 0.01f);
        EXPECT_EQ(FindByName("Box 8")->transform.Position().y, 3);
        EXPECT_EQ(FindByName("Gate B")->Get<ZelvorActor>()->teamId, 1);
        EXPECT_EQ(FindByName("WarpGate(Clone)")->Get<ZelvorActor>()->teamId, 0);
    });
}

TEST_F(Rewards, ABombHurtsOnceAndOnlyEnemies) {
    TestGame& ann = Join("Ann");
    Join("Bob");
    // The gates stand 4 metres to either side of the target, so both are equally exposed and the
    // team alone makes the difference.
    const int enemy = Build(ann, "WarpGate", {4, 0, 40}, 5), own = Build(ann, "WarpGate", {-4, 0, 40});
    Act(ann, [] { Dropship::Send(*Template("Eagle"), {0, 40, -200}, {0, 0, 40}, true); });
    peers.Run(3);
    Everywhere([&] {
        // Both peers see the bomb, but the damage must count once: 300, where one hit from each
        // would make 600.
        EXPECT_NEAR(Actor(enemy).StartingHealth - Actor(enemy).CurrentHealth, 300, 10);
        EXPECT_EQ(Actor(own).HealthShare(), 1);
    });
}

}  // namespace

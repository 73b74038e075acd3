/*
 * Plays small fights in an arena and checks how units behave in them: temper, choice of target,
 * rage, abilities, blocking, summoning, leaping, aiming and the debug panels. Most tests place a
 * still enemy, change a few settings on a unit, let time run and then compare the health lost or
 * the distance covered. Two of them add a second peer, to see that copies agree and that a new
 * master carries on.
 */
#include "engine/animation/Skeleton.h"
#include "engine/panels/Text.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/LivingActors.h"
#include "game/units/TalvecAICombatManager.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/UnitDefence.h"
#include "game/units/UnitSupport.h"
#include "game/units/debug/TalvecDebugUi.h"
#include "game/units/debug/UIDebugger.h"
#include "game/units/testing/Arena.h"

namespace {

class Tempers : public Arena {
protected:
    using Behavior = UnitTuning::CurrentBehavior;
    using Confidence = UnitTuning::ConfidenceType;
    using enum UnitTuning::YesOrNo;

    Ref<TalvecAISystem> Bug(Vector3 place, Behavior behavior, Confidence confidence) {
        const Ref<TalvecAISystem> bug = Spawn("BugModel2AI", place);
        bug->TalvecEventsManagerComponent->ChangeBehavior(behavior);
        bug->TalvecEventsManagerComponent->ChangeConfidence(confidence);
        return bug;
    }
    // `Bullet` is not among the types that a unit's own side is spared, so a hit from a friend
    // gets past that check as well.
    void Hit(ZelvorActor& victim, int damage, ZelvorActor& attacker) {
        game.Do([&] { victim.TakeDamage(damage, DamageType::Bullet, 1, attacker.object, attacker.object); });
    }
    void Remove(ZelvorActor& actor) {
        game.Do([&] { network->Destroy(actor.object); });
    }
};

// Each temper is watched twice against the same enemy: first when it merely stands near, then
// after a hit of one point.
TEST_F(Tempers, EachAnswersAnEnemyNearbyAndAHitInItsOwnWay) {
    enum class Answer { Stays, Bites, Flees };
    using enum Answer;
    const struct {
        Behavior behavior;
        Confidence confidence;
        Answer toSight, toHit;
    } cases[] = {
        {Behavior::Aggressive, Confidence::Foolhardy, Bites, Bites},
        {Behavior::Companion, Confidence::Foolhardy, Bites, Bites},
        {Behavior::Cautious, Confidence::Brave, Stays, Bites},
        {Behavior::Cautious, Confidence::Coward, Flees, Flees},
        {Behavior::Passive, Confidence::Brave, Stays, Bites},
        {Behavior::Passive, Confidence::Coward, Stays, Flees},
        {Behavior::Pet, Confidence::Brave, Stays, Stays},
    };
    for (const auto& [behavior, confidence, toSight, toHit] : cases) {
        SCOPED_TRACE(std::string(NameOf(behavior)) + " " + std::string(NameOf(confidence)));
        const Ref<TalvecAISystem> enemy = Dummy("CombatDroid", {}),
                                  bug = Bug({0, 0, 5}, behavior, confidence);
        const auto watch = [&] {
            // Losses are compared with those at the start of this watch, so bites from the first
            // one don't count in the second.
            const int before = Lost(*enemy);
            peers.Run(3.5f);
            // The bug starts 5 away from the enemy, so more than 10 means that it has run. A bite
            // counts first, wherever the bug is by then.
            return Lost(*enemy) > before ? Bites : Apart(*bug, {}) > 10 ? Flees : Stays;
        };
        EXPECT_EQ(watch(), toSight);
        Hit(*bug, 1, *enemy);
        EXPECT_EQ(watch(), toHit);
        // Both go, or the next case would begin with an old enemy or a bug still biting.
        Remove(*bug);
        Remove(*enemy);
    }
}

TEST_F(Tempers, TheCautiousAttackInTheEndOrFleeWhenWeakAndAPetFollows) {
    const Ref<TalvecAISystem> enemy = Dummy("CombatDroid", {}), master = Dummy("BugModel2AI", {30, 0, 40});
    const Ref<TalvecAISystem> wary = Bug({0, 0, 6}, Behavior::Cautious, Confidence::Brave),
                              weak = Bug({0, 0, -6}, Behavior::Passive, Confidence::Coward),
                              pet = Bug({8, 0, 20}, Behavior::Pet, Confidence::Brave);
    pet->TalvecEventsManagerComponent->SetFollowerTarget(master->object);
    weak->HealthPercentageToFlee = 50;
    int flights = 0;
    // Counted over the whole wait, to show that one flight raises the event once and not again and
    // again.
    weak->OnFleeEvent.Listen([&] { ++flights; });
    Hit(*weak, 50, *enemy);
    // Nothing may happen during `CautiousSeconds`, but within 4 seconds after it the wary one has
    // to bite. The other two are no biters: one flees and one follows.
    EXPECT_FALSE(Sees([&] { return Lost(*enemy) > 0; }, wary->CautiousSeconds));
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }, 4));
    EXPECT_EQ(flights, 1);
    // It starts about 30 away from its master, 22 to the side and 20 ahead, and has to come within
    // 4.
    EXPECT_TRUE(Sees([&] { return Apart(*pet, master->transform.Position()) < 4; }));
    Hit(*pet, 10, *master);
    EXPECT_EQ(Lost(*pet), 0);
}

// The three enemies differ in distance, order and sight: the first stands 18 ahead, the hidden one
// about 10 away behind a screen, and the last 8 away at the back.
TEST_F(Tempers, TheWayItLooksDecidesWhomItTakes) {
    using Method = UnitTuning::PickTargetMethod;
    const Ref<TalvecAISystem> first = Dummy("CombatDroid", {0, 0, 18}),
                              hidden = Dummy("CombatDroid", {7, 0, 7}),
                              behind = Dummy("CombatDroid", {0, 0, -8});
    game.Do([] {
        const Ref<SceneObject> screen = CreateEmpty("Screen", {.position = Vector3{5, 1, 5}});
        screen->transform.SetLocalScale({2, 4, 2});
        screen->Add<BoxCollider>();
    });
    const auto choice = [&](Method method, UnitTuning::DetectionType type) {
        const Ref<TalvecAISystem> bug = Spawn("BugModel2AI", {});
        bug->PickTargetMethodRef = method;
        bug->DetectionTypeRef = type;
        // That is 60 degrees to each side. The hidden one stands at 45, so it is the screen and
        // not the angle that rules it out, while the one at the back is outside the angle.
        bug->fieldOfViewAngle = 120;
        EXPECT_TRUE(Sees([&] { return bool(bug->TargetTalvec); }, 1.1f));
        const Ref<TalvecAISystem> chosen = bug->TargetTalvec;
        // Removed before the next choice, so that a single bug is choosing at a time.
        Remove(*bug);
        return chosen;
    };
    using enum UnitTuning::DetectionType;
    EXPECT_EQ(choice(Method::Closest, Trigger), behind);
    EXPECT_EQ(choice(Method::FirstDetected, Trigger), first);
    // The nearer two can't be seen, so the farthest is the closest that counts.
    EXPECT_EQ(choice(Method::Closest, LineOfSight), first);
    std::set<const TalvecAISystem*> drawn;
    // With equal chances for all three, 16 draws would miss a given one about 15 times in 10,000.
    for (int draw = 0; draw < 16; ++draw)
        drawn.insert(choice(Method::Random, Trigger).Get());
    EXPECT_TRUE(drawn.contains(first.Get()) && drawn.contains(hidden.Get()));
}

TEST_F(Tempers, ItRagesStrikesCriticallyAndMendsAfterTheFight) {
    for (const auto refill : {UnitTuning::RefillHealth::Instantly, UnitTuning::RefillHealth::OverTime}) {
        const Ref<TalvecAISystem> enemy = Dummy("CombatDroid", {}), bug = Spawn("BugModel2AI", {0, 0, 4});
        bug->UseRage = bug->UseCriticalHits = bug->RandomizeDamageRef = Yes;
        bug->MaxRageHits = 2;
        // The draw goes from 0 to 100 and counts up to and including the chance, so each blow is
        // critical.
        bug->CritChance = 100;
        bug->CritMultiplier = 10;
        bug->MeleeAttacks = {{.MinDamage = 7, .MaxDamage = 9}};
        bug->RefillHealthType = refill;
        ASSERT_TRUE(Sees([&] { return Lost(*enemy) > 0; }));
        // The dice leave out the upper bound, so 7 or 8 is drawn and never 9. Times 10, that makes
        // 70 or 80.
        EXPECT_TRUE(Lost(*enemy) == 70 || Lost(*enemy) == 80) << Lost(*enemy);
        for (int hit = 0; hit < 3; ++hit) {
            // Asked before each hit: no rage after none, one or two, as `MaxRageHits` allows. The
            // third sets it off.
            EXPECT_FALSE(bug->isInRageMode);
            Hit(*bug, 5, *enemy);
        }
        EXPECT_TRUE(bug->isInRageMode);
        Remove(*enemy);
        ASSERT_TRUE(Sees([&] { return !bug->IsInCombat(); }));
        // Right after the fight only the instant kind is whole again. The slow kind must still
        // lack something here, and gets the same 3.2 seconds to finish.
        EXPECT_EQ(Lost(*bug) == 0, refill == UnitTuning::RefillHealth::Instantly);
        EXPECT_TRUE(Sees([&] { return Lost(*bug) == 0; }, 3.2f));
        Remove(*bug);
    }
}

TEST_F(Tempers, AbilitiesComeInOrderByOddsOrByChance) {
    using Pick = UnitTuning::OffensiveAbilityPickTypeEnum;
    const Ref<TalvecAISystem> unit = Spawn("Arack", {});
    // The first ability has odds of 0 and the second keeps its default, so picking by odds has to
    // give 1 each time.
    unit->OffensiveAbilities = {{.AbilityAnimaition = 0, .AbilityOdds = 0}, {.AbilityAnimaition = 1}};
    const auto picks = [&](Pick type) {
        std::string clips;
        unit->OffensiveAbilityPickType = type;
        // Each pick adds one digit, so the length of the text counts the picks.
        while (clips.size() < 12)
            game.Do([&] {
                TalvecAICombatManager::GenerateOffensiveAbility(*unit);
                clips += std::to_string(unit->CurrentAnimationIndex);
            });
        return clips;
    };
    EXPECT_EQ(picks(Pick::Order), "010101010101");
    EXPECT_EQ(picks(Pick::Odds), "111111111111");
    // A plain random pick ignores the odds, so the first ability has to turn up in 12 tries.
    EXPECT_NE(picks(Pick::Random).find('0'), std::string::npos);
}

// The hit is dealt on Bob's peer, where the copy is blocking. It is softened there before it is
// sent, so both peers have to take off the same.
TEST_F(Tempers, ABlockSoftensAHitAlikeForAllWhoeverDealsIt) {
    TestGame& bob = Join("Bob");
    const Ref<TalvecAISystem> enemy = Dummy("CombatDroid", {}), brute = Spawn("ArthromahreBoss", {0, 0, 6});
    brute->defence->BlockOdds = 100;
    peers.Run(0.1f);
    const Ref<TalvecAISystem> copy = In<TalvecAISystem>(bob, brute->id);
    In<TalvecAISystem>(bob, enemy->id)->isPosessed = true;
    ASSERT_TRUE(Sees([&] { return copy->defence->IsBlocking(); }));
    bob.Do([&] {
        const Ref<SceneObject> shooter = network->Create("CombatDroid", {80, 0, 60}, Quaternion::Identity);
        copy->TakeDamage(100, DamageType::Bullet, 1, shooter, nullptr);
    });
    // Of 100 points 51 come through.
    EXPECT_EQ(Lost(*copy), 51);
    // While it attacks it does not block, so the next 100 count in full: 51 and 100 make 151.
    ASSERT_TRUE(Sees([&] { return brute->Attacking; }, 2));
    EXPECT_EQ(Lost(*brute), 51);
    Hit(*brute, 100, *enemy);
    EXPECT_EQ(Lost(*brute), 151);
}

TEST_F(Tempers, ASpiderBacksAwayFacingItsEnemyShootsAndMendsItself) {
    const Ref<TalvecAISystem> enemy = Dummy("CombatDroid", {}), spider = Spawn("Arack", {0, 0, 6});
    // It starts 6 away, so more than 9 shows that it has backed off.
    ASSERT_TRUE(Sees([&] { return spider->defence->BackingUp && Apart(*spider, {}) > 9; }, 4));
    // The enemy is at the origin and the spider on the positive side of z, so facing it means
    // looking along negative z.
    EXPECT_LT(spider->transform.Forward().z, -0.9f);
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }, 6));

    // The wound leaves it 10 points, weak enough to mend itself.
    const int wound = spider->StartingHealth - 10, healing = spider->support->SupportAbilities.at(0).healing;
    Hit(*spider, wound, *enemy);
    // An exact sum, so it must have healed once and not twice. The same sum is asked for again
    // after its next shot.
    EXPECT_TRUE(Sees([&] { return Lost(*spider) == wound - healing; }, 10));
    const int before = Lost(*enemy);
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > before; }, 10));
    EXPECT_EQ(Lost(*spider), wound - healing) << "It is still weak, but has to wait";
}

TEST_F(Tempers, ASummonerKeepsUpItsFewAlsoUnderTheNextMaster) {
    // Ids and not references, since the first peer leaves later and Bob has copies of his own.
    const int enemy = Dummy("CombatDroid", {})->id;
    const int id = Spawn("Arack", {0, 0, 30})->id;
    // The list is set on one peer's copy alone, so Bob has to be taught too before he takes over.
    const auto teach = [&](TestGame& peer) {
        In<UnitSupport>(peer, id)->SummoningAbilities = {{.summons = "BugModel2AI"}};
    };
    const auto bugs = [] {
        std::vector<Ref<ZelvorActor>> all = livingActors->All();
        std::erase_if(all, [](const auto& one) { return one->actorNameId != ZelvorActor::ActorNameId::Bug; });
        return all;
    };
    teach(game);
    ASSERT_TRUE(Sees([&] { return bugs().size() == 2; }, 12));
    TestGame& bob = Join("Bob");
    peers.Run(0.3f);
    teach(bob);
    In<TalvecAISystem>(bob, enemy)->isPosessed = true;
    peers.Remove(game);
    // For 6 seconds the number may neither drop nor grow: the new master must count the bugs that
    // it has inherited.
    EXPECT_FALSE(peers.RunUntil(bob, [&] { return bugs().size() != 2; }, 6));
    // One dies, and the new master has to replace it.
    bob.Do([&] { bugs().front()->TakeDamage(1000, DamageType::Bullet, 1, nullptr, nullptr); });
    EXPECT_TRUE(peers.RunUntil(bob, [&] { return bugs().size() == 2; }, 6));
}

TEST_F(Tempers, ALeaperSnapsAtWhatRunsFromIt) {
    const Ref<TalvecAISystem> prey = Spawn("CombatDroid", {0, 0, -30}),
                              leaper = Spawn("BugModel2AIL2", {0, 0, -33});
    // Without melee attacks the loss of exactly 5 can't come from a bite.
    leaper->MeleeAttacks.clear();
    game.Do([&] { prey->object.Get<ControllableActor>()->Move({0, 0, 60}); });
    EXPECT_TRUE(Sees([&] { return Lost(*prey) == 5; }, 12));
}

TEST_F(Tempers, AimFollowsTheTargetWithBothHandsOnTheGun) {
    const Ref<TalvecAISystem> droid = Spawn("CombatDroid", {}), first = Dummy("BugModel2AI", {0, 0, 8});
    const Ref<Skeleton> body = droid->object.GetBelow<Skeleton>();
    const auto bone = [&](const char* name) -> Transform& {
        return body->Object(body->Find(name))->transform;
    };
    ASSERT_TRUE(Sees([&] { return Lost(*first) > 0; }));
    float grip = 0, level = 0;
    // Measured while it fires at the enemy on the ground, as the measure for the shot upwards.
    game.Do([&] {
        grip = Distance(bone("Hand.L").Position(), bone("Hand.R").Position());
        level = bone("Muzzle").Position().y;
    });
    const Ref<TalvecAISystem> flyer = Dummy("Insect", {0, 0, 9});
    game.Do([&] {
        // Only the `flyingRoot` goes up by 7. The actor itself stays on the ground, so the droid
        // has to aim at the raised part.
        flyer->flyingRoot->transform.SetLocalPosition({0, 7, 0});
        droid->object.Get<ControllableActor>()->AttackEnemy(flyer->id);
    });
    ASSERT_TRUE(Sees([&] { return Lost(*flyer) > 10; }));
    game.Do([&] {
        EXPECT_GT(bone("Muzzle").Position().y, level + 0.3f);
        // The arms may turn, but the hands must stay as far apart as before, within 0.03.
        EXPECT_NEAR(Distance(bone("Hand.L").Position(), bone("Hand.R").Position()), grip, 0.03f);
    });
}

TEST_F(Tempers, DebugPanelsTellWhatItThinks) {
    game.Do([] { AppSettings::instance->GodMode = true; });
    const Ref<TalvecAISystem> bug = Spawn("BugModel2AI", {0, 0, 8});
    Ref<UIDebugger> panel;
    game.Do([&] { panel = Create(*Template("Mind panel"), {.parent = bug->object})->Get<UIDebugger>(); });
    peers.Run(0.1f);
    const Ref<TalvecDebugUi> tag = bug->object.Get<TalvecDebugUi>();
    EXPECT_EQ(tag->targetTxt->Get(), "null");
    const Ref<TalvecAISystem> enemy = Dummy("CombatDroid", {});
    // Copied now, since it is compared once more after the enemy is gone.
    const std::string name = enemy->object.Name();
    EXPECT_TRUE(Sees([&] { return tag->targetTxt->Get() == name && panel->CombatState->Get() == "Active"; }));
    Remove(*enemy);
    EXPECT_TRUE(Sees([&] { return panel->CombatState->Get() == "NotActive"; }));
    // The panel keeps the last target's name, even though the fight is over.
    EXPECT_EQ(panel->CurrentTarget->Get(), name);

    const Ref<TalvecAISystem> droid = Spawn("CombatDroid", {20, 0, 0});
    game.Do([&] { droid->object.Get<ControllableActor>()->Select(); });
    EXPECT_TRUE(Sees([&] { return bool(droid->object.GetBelow<UIDebugger>()); }, 1));
}

}  // namespace

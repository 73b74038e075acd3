/*
 * Checks what players see of units: how they turn, walk, land, flinch, fall and lie. The tests
 * change units inside `game.Do`, let time pass with `peers.Run`, and then compare the drawn model
 * or its bones with the unit or the ground. Where smoothness matters, a `MotionWatch` looks at the
 * units after every short step and sums up turns and jumps, in Bob's game as well as in Ann's.
 */
#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/actors/visuals/Remains.h"
#include "game/gallery/battle/Skirmish.h"
#include "game/units/testing/MotionWatch.h"

namespace {

/// What Ann, who owns all units, and Bob see at so many frames a second, over a bad line.
class Motion : public Arena, public testing::WithParamInterface<float> {
protected:
    Motion() {
        peers.Weather() = {.delay = 0.05f, .jitter = 0.06f, .loss = 0.02f};
        peers.SetFrameRate(game, GetParam());
        peers.SetFrameRate(bob, GetParam());
    }

    // Both games are looked at after each ninetieth of a second. At 30 frames a second several
    // looks may find the same frame; at 144 one or two frames pass between looks.
    void Watch(float seconds) {
        constexpr float Step = 1 / 90.0f;
        for (; seconds > 0; seconds -= Step) {
            peers.Run(Step);
            anns.Look();
            bobs.Look();
        }
    }

    // Declared before the watches, since members are initialised in this order and `bobs` needs
    // his game. He has also joined before the constructor's body sets the weather and the frame
    // rates.
    TestGame& bob = Join("Bob");
    MotionWatch anns{game}, bobs{bob};
};

INSTANTIATE_TEST_SUITE_P(, Motion, testing::Values(30.0f, 144.0f));

TEST_P(Motion, WhoIsSentElsewhereTurnsOnceAndQuickly) {
    std::vector<Ref<TalvecAISystem>> squad;
    for (const char* kind : {"CombatDroid", "TRepeater", "Drone", "Mech"})
        squad.push_back(Spawn(kind, {static_cast<float>(squad.size()) * 8 - 16, 0, 0}));
    const auto send = [&](Vector3 way) {
        game.Do([&] {
            for (const auto& unit : squad)
                unit->object.Get<ControllableActor>()->Move(unit->transform.Position() + way);
        });
    };
    send({0, 0, 30});
    peers.Run(2);
    // The watches get to see the units walking before their sums are cleared, so that only the
    // turn to come is counted.
    Watch(0.1f);
    anns.turned.clear();
    bobs.turned.clear();
    send(Quaternion::Euler(0, 107, 0) * Vector3{0, 0, 12});
    Watch(1.5f);
    for (const MotionWatch* watch : {&anns, &bobs}) {
        EXPECT_LT(watch->quickestTurn, 800);
        for (const auto& unit : squad) {
            const auto [right, left] = watch->turned.at(unit->id);
            // Right and left are summed apart: 107 degrees to the right may come out as 95 to 119,
            // while a swing the wrong way, or back after turning too far, shows up on the left.
            EXPECT_NEAR(right, 107, 12) << unit->object.Name();
            EXPECT_LT(left, 8) << unit->object.Name();
        }
    }
}

TEST_P(Motion, NobodyJumpsInABattle) {
    const Ref<Skirmish> skirmish = Spawn<Skirmish>("Skirmish", {}, OwnedBy::Room);
    skirmish->Resize(50);
    Watch(15);
    EXPECT_EQ(anns.jumps, 0) << anns.longestJump << " m by " << anns.jumper;
    // Bob sees these units over a bad line, so a few jumps are allowed him: 12.5 unit minutes,
    // say, permit three. Ann may see none.
    EXPECT_LT(static_cast<float>(bobs.jumps), bobs.unitMinutes * 0.3f)
        << bobs.longestJump << " m by " << bobs.jumper;
}

TEST_F(Arena, WhoIsPushedStepsThatWayAndTurnsBack) {
    const Ref<TalvecAISystem> droid = Spawn("CombatDroid", {});
    const auto heading = [&] { return droid->object.Get<UnitGait>()->model->transform.Forward(); };
    peers.Run(1);
    const Vector3 before = heading();
    for (int frame = 0; frame < 60; ++frame) {
        // Sixty pushes of 1.2/90 m move it 0.8 m in two thirds of a second, about the pace of a
        // slow walk.
        game.Do([&] { droid->m_NavMeshAgent->Move(Vector3::Right * (1.2f / 90)); });
        peers.Run(1 / 90.0f);
    }
    EXPECT_LT(Angle(heading(), Vector3::Right), 10);
    droid->isPosessed = true;
    peers.Run(1);
    EXPECT_LT(Angle(heading(), droid->transform.Forward()), 10);
    // Had the model faced right from the start, the first check would have passed without any
    // turn.
    EXPECT_GT(Angle(before, Vector3::Right), 60) << "It has to have stood otherwise.";
}

TEST_F(Arena, WhoLandsAsideHurriesThereInsteadOfJumping) {
    const Ref<TalvecAISystem> reaver = Dummy("Reaver", {});
    const Ref<RammingBody> ram = reaver->object.Get<RammingBody>();
    MotionWatch watch(game);
    peers.Run(0.5f);
    game.Do([&] { ram->Launch(Vector3::Up * 100, Vector3::One, 0); });
    peers.Run(0.2f);
    // The watch has to know where it was in the air before it is settled two metres aside.
    watch.Look();
    game.Do([&] { ASSERT_TRUE(ram->Settle(reaver->transform.Position() + Vector3::Right * 2, 1)); });
    for (int frame = 0; frame < 60; ++frame) {
        peers.Run(1 / 90.0f);
        watch.Look();
    }
    EXPECT_EQ(watch.jumps, 0) << watch.longestJump;
    // The model may trail behind its unit on the way, but has to have caught up by now.
    EXPECT_LT(Apart(*reaver, reaver->object.Get<UnitGait>()->model->transform.Position()), 0.1f);
}

TEST_F(Arena, WhoIsHitAsItAttacksFlinchesAtTheNextHit) {
    for (const auto& [kind, foe] :
         {std::pair("CombatDroid", "BugModel2AI"), {"BugModel2AI", "CombatDroid"}}) {
        SCOPED_TRACE(kind);
        const Ref<TalvecAISystem> unit = Spawn(kind, {0, 0, 0}), enemy = Dummy(foe, {0, 0, 2});
        // With this much health the unit outlives the whole exchange, as the hits cost 1 each.
        unit->StartingHealth = unit->CurrentHealth = 100000;
        const auto hit = [&] {
            game.Do([&] { unit->TakeDamage(1, DamageType::Bullet, 1, enemy->object, nullptr); });
        };
        // The first hit falls into an attack and the second comes after it. Only the second is
        // checked, so a first one that left the unit unable to react would be noticed.
        ASSERT_TRUE(Sees([&] { return unit->Attacking; }));
        hit();
        ASSERT_TRUE(Sees([&] { return !unit->Attacking; }, 2));
        hit();
        const auto flinches = [&] {
            return unit->AIAnimator->State(0) == "Hit" || unit->AIAnimator->State(1) == "Flinch";
        };
        EXPECT_TRUE(Sees(flinches, 0.1f));
        // The next pair is put in the same places, so this one has to go first.
        game.Do([&] {
            network->Destroy(unit->object);
            network->Destroy(enemy->object);
        });
    }
}

/// Whoever is about to leave its body there lies flat, or on its side or back.
TEST_F(Arena, NobodyDiesStanding) {
    // The sum of all bones' heights above the unit's place. It is only compared with another sum
    // of the same skeleton, so the number of bones cancels out.
    const auto height = [](TalvecAISystem& unit) {
        Skeleton& skeleton = *unit.object.GetBelow<Skeleton>();
        float sum = 0;
        for (int bone = 0; bone < std::ssize(skeleton.Model().bones); ++bone)
            sum += skeleton.Position(bone).y - unit.transform.Position().y;
        return sum;
    };
    const auto trunk = [](TalvecAISystem& unit) {
        Skeleton& skeleton = *unit.object.GetBelow<Skeleton>();
        // Skeletons with a bone called "Hips" are measured by that one, the others by "body".
        const bool isMachine = std::ranges::count(skeleton.Model().bones, "Hips", &Bone::name) > 0;
        return skeleton.Rotation(skeleton.Find(isMachine ? "Hips" : "body"));
    };
    for (const char* kind :
         {"CombatDroid", "TRepeater", "Mech", "BugModel2AI", "BugModel2AIL2", "SmallScorpion", "Arthromahre",
          "Gastarias", "Arack", "Reaver", "Scorpion_Big", "ArthromahreBoss"}) {
        const Ref<TalvecAISystem> unit = Dummy(kind, {});
        peers.Run(1);
        float standing = 0, lying = 0, turned = 0;
        Quaternion upright;
        game.Do([&] {
            standing = height(*unit);
            upright = trunk(*unit);
            unit->Perish(DamageType::Bullet, 10);
        });
        // As late as possible, yet before the body starts to dissolve.
        peers.Run(unit->object.Get<ActorVisualStatus>()->secondsToStartDissolving - 0.1f);
        game.Do([&] {
            lying = height(*unit);
            turned = Angle(upright, trunk(*unit));
        });
        // Either sign will do: a sum of 20 that falls to 11 is below 60 percent, and a body that
        // rolls over without sinking passes by its turn.
        EXPECT_TRUE(lying < standing * 0.6f || turned > 60)
            << kind << ", " << lying / standing << ", " << turned;
        peers.Run(1);
    }
}

TEST_F(Arena, TheDeadLieAsTheGroundDoes) {
    const Quaternion lean = Quaternion::Euler(18, 0, 0);
    const Vector3 middle{200, 0, 0}, up = lean * Vector3::Up;
    game.Do([&] {
        const Ref<SceneObject> slope =
            CreateEmpty("Slope", {.position = middle + lean * Vector3{0, -1, 0}, .rotation = lean});
        // The box is two metres thick and its centre lies one metre below `middle`, measured along
        // the lean, so its upper face runs through `middle`, where the units are put.
        slope->layer = 12;
        slope->Add<BoxCollider>()->SetSize({40, 2, 40});
    });
    for (const char* kind : {"CombatDroid", "Mech", "ArthromahreBoss", "Drone"}) {
        const Ref<TalvecAISystem> unit = Dummy(kind, middle);
        peers.Run(1);
        const Ref<Drawn> body = unit->object.Get<UnitGait>()->model;
        game.Do([&] { unit->Perish(DamageType::Bullet, 10); });
        peers.Run(1.1f);
        // The slope leans by 18 degrees, so a body that stayed level would miss this by far.
        game.Do([&] { EXPECT_LT(Angle(body->transform.Rotation() * Vector3::Up, up), 3) << kind; });
        peers.Run(1);
    }
}

TEST_F(Arena, DeadMachinesLoseTheirColoursAndAliensKeepThem) {
    const auto brightness = [&](const char* kind) {
        const Ref<TalvecAISystem> unit = Dummy(kind, {});
        const Ref<Drawn> body = unit->object.Get<UnitGait>()->model;
        game.Do([&] { unit->Perish(DamageType::Bullet, 10); });
        peers.Run(1);
        // Two green values are added, one for each material; the limits for machine and alien lie
        // well apart, at 1 and 1.5.
        return body->Wears("Accent").colour.g + body->Wears("Body").colour.g;
    };
    EXPECT_LT(brightness("CombatDroid"), 1);
    EXPECT_GT(brightness("BugModel2AI"), 1.5f);
}

TEST_F(Arena, TheDeadLieOnAfterTheirUnitsAreGoneButNotTooManyAndTheLargestLongest) {
    constexpr int Dead = 14, Most = 12;
    std::vector<Ref<TalvecAISystem>> units{Dummy("ArthromahreBoss", {0, 0, 8})};
    // Thirteen bugs in a row at z 0, from x -12 to 12, with the boss apart at z 8.
    while (units.size() < Dead)
        units.push_back(Dummy("BugModel2AI", {static_cast<float>(units.size()) * 2 - Dead, 0, 0}));
    peers.Run(0.5f);
    game.Do([&] {
        for (const auto& unit : units)
            unit->Perish(DamageType::Bullet, 10);
    });
    peers.Run(2.5f);
    EXPECT_EQ(std::ranges::count_if(units, [](const auto& unit) { return bool(unit); }), 0);
    // Fourteen died, so two of the bodies have already had to make room.
    game.Do([&] { EXPECT_EQ(std::ssize(FindAll<Remains>()), Most); });
    peers.Run(5);
    game.Do([] {
        ASSERT_EQ(FindAll<Remains>().size(), 1u);
        // Only the boss fell beyond z 6, so the place tells that the last body is the largest.
        EXPECT_GT(FindFirst<Remains>()->transform.Position().z, 6);
    });
    peers.Run(5);
    game.Do([] { EXPECT_TRUE(FindAll<Remains>().empty()); });
}

TEST_F(Arena, TheHeavierIsSeenToTurnMoreSlowly) {
    const auto yetToTurn = [](TalvecAISystem& unit) {
        return Angle(unit.transform.Forward(), unit.object.Get<UnitGait>()->model->transform.Forward());
    };
    const Ref<TalvecAISystem> droid = Dummy("CombatDroid", {}), mech = Dummy("Mech", {8, 0, 0});
    peers.Run(0.5f);
    // The unit itself is turned at once and its model follows. At 170 degrees one way round is
    // clearly the shorter, which 180 would leave open.
    game.Do([&] {
        for (const auto& unit : {droid, mech})
            unit->transform.SetRotation(unit->transform.Rotation() * Quaternion::Euler(0, 170, 0));
    });
    peers.Run(0.4f);
    // After 0.4 seconds the droid has made more than 140 of the 170 degrees, the mech fewer than
    // 110.
    EXPECT_LT(yetToTurn(*droid), 30);
    EXPECT_GT(yetToTurn(*mech), 60);
    peers.Run(0.8f);
    EXPECT_LT(yetToTurn(*mech), 5);
}

/// Where a leg ends: it meets the floor on which the model was made.
Vector3 FootOf(TalvecAISystem& unit, const std::string& leg) {
    Skeleton& skeleton = *unit.object.GetBelow<Skeleton>();
    const Transform& body = skeleton.transform;
    const int bone = skeleton.Find(leg);
    const Vector3 knee = body.PointToLocal(skeleton.Position(bone)),
                  shin = body.DirectionToLocal(skeleton.Rotation(bone) * Vector3::Up);
    // Follows the shin from the knee to height 0 in the body's own space. A knee at (1, 2, 0) with
    // a shin of (0.6, -0.8, 0) gives a factor of -2.5 and a foot at (2.5, 0, 0). The shin must not
    // be level, or the division has no result.
    return body.PointToWorld(knee - shin * (knee.y / shin.y));
}

/// The ways lead as near to it as the smallest of them may go.
TEST_F(Arena, NoFootOfALargeOneHangsOverALedge) {
    constexpr float Edge = 200, Drop = 3, Nearest = 1.4f, Slack = 0.35f;
    game.Do([&] {
        // The plateau's top lies at height 0 and ends at x 200; the ground beyond it is three
        // metres lower.
        const Ref<SceneObject> plateau = CreateEmpty("Plateau", {.position = Vector3{Edge - 10, -1, 0}});
        plateau->layer = 12;
        plateau->Add<BoxCollider>()->SetSize({20, 2, 20});
        const Ref<SceneObject> below = CreateEmpty("Below", {.position = Vector3{Edge + 10, -1 - Drop, 0}});
        below->layer = 12;
        below->Add<BoxCollider>()->SetSize({20, 2, 20});
    });
    // Facing the drop, at an angle to it, and along it, so that different legs come nearest to the
    // edge.
    for (const float heading : {90, 45, 0}) {
        const Ref<TalvecAISystem> unit = Dummy("Arack", {Edge - Nearest, 0, 0});
        game.Do([&] { unit->transform.SetRotation(Quaternion::Euler(0, heading, 0)); });
        peers.Run(2);
        game.Do([&] {
            for (const char* leg : {"first lower.L", "first lower.R", "fourth lower.L", "fourth lower.R"}) {
                const Vector3 foot = FootOf(*unit, leg);
                EXPECT_LT(foot.x, Edge + Slack) << leg << ", " << heading;
                // A foot that reached down to the lower ground would be at -3.
                EXPECT_NEAR(foot.y, 0, 0.15f) << leg << ", " << heading;
            }
            network->Destroy(unit->object);
        });
    }
}

/// In a valley the ground below the middle says nothing about the feet.
TEST_F(Arena, NoFootOfALargeOneSinksIntoTheGround) {
    constexpr float Steepness = 12;
    const Vector3 middle{200, 0, 0};
    // Both slopes rise from the line z 0, so two metres to either side the ground is 0.43 m up.
    const auto ground = [](Vector3 point) { return std::abs(point.z) * std::tan(Steepness * ToRadians); };
    game.Do([&] {
        for (const float side : {-1, 1}) {
            const Quaternion lean = Quaternion::Euler(-side * Steepness, 0, 0);
            // Each box is 20 m long and its centre lies 10 m out along its slope, so that the
            // upper faces meet at `middle`.
            const Ref<SceneObject> slope = CreateEmpty(
                "Slope", {.position = middle + lean * Vector3{0, -1, side * 10}, .rotation = lean});
            slope->layer = 12;
            slope->Add<BoxCollider>()->SetSize({40, 2, 20});
        }
    });
    const std::vector<std::string> eight{"first lower.L", "first lower.R", "fourth lower.L",
                                         "fourth lower.R"},
        six{"front lower.L", "front lower.R", "back lower.L", "back lower.R"};
    for (const auto& [kind, legs] : {std::pair("Scorpion_Big", eight), {"Arack", eight}, {"Reaver", six}})
        for (const float heading : {0, 45, 90}) {
            // Below this spot the ground is only 0.02 m high, while feet further out need far
            // more; lifting all of them by that height would leave them buried.
            const Ref<TalvecAISystem> unit = Dummy(kind, middle + Vector3::Forward * 0.1f);
            game.Do([&] { unit->transform.SetRotation(Quaternion::Euler(0, heading, 0)); });
            peers.Run(2);
            game.Do([&] {
                for (const std::string& leg : legs) {
                    const Vector3 foot = FootOf(*unit, leg);
                    // Only sinking is checked, with 0.15 m to spare; a foot above the ground
                    // passes.
                    EXPECT_GT(foot.y, ground(foot) - 0.15f) << kind << ", " << leg << ", " << heading;
                }
                network->Destroy(unit->object);
            });
        }
}

}  // namespace

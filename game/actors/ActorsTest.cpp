/*
 * Plays short matches between one or more joined games and checks that actors take damage, die,
 * heal, change teams and return alike in all of them. A player joins, something is built or hurt
 * in one game, `peers` lets time pass, and the outcome is then read in the same game, in another
 * or everywhere. Several tests let a player join late, since a newcomer has to learn from the
 * present state what the others saw happen. Settings changed through `prepare` are set before the
 * first player joins.
 */
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Model.h"
#include "game/actors/LivingActors.h"
#include "game/actors/TestField.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/actors/visuals/Floating.h"
#include "game/actors/visuals/UI_CombatText.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarNetworkSync.h"
#include "game/player/avatar/DeadCharacter.h"
#include "game/player/avatar/DeadPlayerBeacon.h"
#include "game/player/avatar/VisualStatus.h"

namespace {

using Actors = TestField;

TEST_F(Actors, RulesOfSidesDecideWhichHitsCount) {
    using enum ZelvorActor::ActorType;
    using Name = ZelvorActor::ActorNameId;
    // One hit per row: what the victim is, which team it is on, the setting for friendly fire, the
    // kind of damage, and whether it should count. The attacker is on team 0.
    const struct {
        const char* what;
        ZelvorActor::ActorType type;
        Name name;
        int team;
        bool friendlyFire;
        DamageType kind;
        bool hurts;
    } cases[] = {
        {"an enemy", Structure, Name::Turret, 1, false, DamageType::Bullet, true},
        {"a friend", Structure, Name::Turret, 0, false, DamageType::Bullet, false},
        {"a friend, with friendly fire", Structure, Name::Turret, 0, true, DamageType::Bullet, true},
        {"the own gate, with friendly fire", Structure, Name::WarpGate, 0, true, DamageType::Bullet, false},
        {"a friend that falls out of the world", Structure, Name::Turret, 0, false, DamageType::KillVolume,
         true},
        {"an own barrel", Explosive, Name::ExplosiveBarre, 0, false, DamageType::Bullet, true},
        {"an own shield", EnergyShield, Name::WallEnergyShield, 0, false, DamageType::Bullet, true},
    };
    TestGame& ann = Join("Ann");
    // A single turret plays all the victims, by having its type, name and team overwritten before
    // each hit.
    const int id = Build(ann, "Turret", {});
    ann.Do([&] {
        ZelvorActor& victim = Actor(id);
        for (const auto& hit : cases) {
            victim.actorType = hit.type;
            victim.actorNameId = hit.name;
            victim.teamId = hit.team;
            AppSettings::instance->FriendlyFire = hit.friendlyFire;
            // Taken anew for each hit, because the losses add up: five of the seven rows cost 10
            // each, 50 in all.
            const int before = victim.CurrentHealth;
            victim.TakeDamage(10, hit.kind, 0, ZelvorCharacter::Local()->Avatar, nullptr);
            EXPECT_EQ(before - victim.CurrentHealth, hit.hurts ? 10 : 0) << hit.what;
        }
    });
}

TEST_F(Actors, WhatIsEarnedAtOnceCanAllBeRead) {
    TestGame& ann = Join("Ann");
    std::vector<Ref<UI_CombatText>> texts;
    // Right, up and ahead of the eyes.
    for (const Vector3 place : {Vector3{0, 0, 10}, {0.2f, 0, 10}, {-0.3f, 0.9f, 16}, {0.1f, -0.2f, 12}}) {
        // The places are relative to the eyes, so it doesn't matter where the player stands or
        // looks.
        ann.Do([&] {
            const Transform& eyes = Viewer()->transform;
            texts.push_back(
                UI_CombatText::At(*Template("Combat text"), eyes.Position() + eyes.Rotation() * place));
        });
        // Less than the texts' lifetime, so each new one finds the earlier ones still there.
        peers.Run(0.15f);
    }
    // Nobody sees this one, so the others stay.
    ann.Do([] {
        const Transform& eyes = Viewer()->transform;
        UI_CombatText::At(*Template("Combat text"), eyes.Position() + eyes.Rotation() * Vector3{0, 0, -2});
    });
    // Looks three times, since the texts may move after they have appeared.
    for (int look = 0; look < 3; ++look) {
        peers.Run(0.15f);
        ann.Do([&] {
            const Transform& eyes = Viewer()->transform;
            std::vector<float> heights;
            for (const Ref<UI_CombatText>& text : texts) {
                const Vector3 away = text->transform.Position() - eyes.Position();
                // Height above the eyes, measured in the text's own size, so that near and far
                // texts can be compared: 0.9 metres at a scale of 2 gives 0.45.
                heights.push_back(away.y / text->transform.LocalScale().y);
            }
            std::ranges::sort(heights);
            // Sorted, so comparing neighbours is enough to find an overlap. Sideways distance
            // isn't counted, so texts have to be apart in height alone.
            for (std::size_t i = 1; i < heights.size(); ++i)
                EXPECT_GT(heights[i] - heights[i - 1], 0.38f) << "They cover each other";
            // Bounds the pile from above, as moving texts apart must not send them out of sight.
            EXPECT_LT(heights.back(), 4);
        });
    }
}

TEST_F(Actors, DiesOnceHealsUpToFullAndBearsNonsense) {
    TestGame& ann = Join("Ann");
    const int id = Build(ann, "WarpGate", {60, 0, 0});
    ann.Do([&] {
        ZelvorActor& gate = Actor(id);
        int deaths = 0;
        gate.DeathEvent.Listen([&] { ++deaths; });
        Hurt(id, 30);
        // Simply adding this to the health left would overflow an `int`; the gate has to stop at
        // its full health.
        gate.RestoreHealthToActor(std::numeric_limits<int>::max());
        // Negative damage must not heal: the gate is full already and has to stay exactly there.
        Hurt(id, -500);
        EXPECT_EQ(gate.CurrentHealth, gate.StartingHealth);
        // The first hit leaves health far below zero, and subtracting the same again would pass
        // the lowest `int`. The later hits must neither wrap it round to a positive number nor
        // count as further deaths.
        for (int hit = 0; hit < 4; ++hit)
            Hurt(id, std::numeric_limits<int>::max());
        EXPECT_LT(gate.CurrentHealth, 0);
        // Healing doesn't wake the dead; `ActorRespawn` below does.
        gate.RestoreHealthToActor(50);
        EXPECT_TRUE(gate.IsDead);
        EXPECT_EQ(deaths, 1);
        // The gate stands 10 metres from this point, well within 20, so it is missing from the
        // list just because it is dead.
        EXPECT_TRUE(livingActors->Within({50, 0, 0}, 20).empty());
        gate.ActorRespawn();
        EXPECT_EQ(livingActors->Within({50, 0, 0}, 20).size(), 1u);
        EXPECT_TRUE(gate.object.FindChild("Body")->IsActive());
        EXPECT_TRUE(gate.object.Get<Collider>()->IsOn());
    });
}

TEST_F(Actors, WhereARepairCrossesAKillTheOwnersWordHolds) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    const int id = Build(bob, "Armory", {});
    // Leaves 10 health, which both games know before the two changes below cross.
    Act(bob, [&] { Hurt(id, Actor(id).CurrentHealth - 10); });
    // The repair and the hit happen in different games with no time run between them. Bob, the
    // owner, has a repaired armory, while Ann takes 20 from the 10 she knows of and sees it fall.
    bob.Do([&] { Actor<ZelvorStructure>(id).AddHPBase(75.5f, false); });
    ann.Do([&] { Hurt(id, 20); });
    ASSERT_TRUE(Ask(ann, [&] { return Actor(id).IsDead; }));
    // Time for the owner's state to reach Ann and raise what she believed dead. Both must then
    // hold the same number.
    peers.Run(1.5f);
    Everywhere([&] {
        EXPECT_FALSE(Actor(id).IsDead);
        EXPECT_EQ(Actor(id).CurrentHealth, 56);
    });
}

TEST_F(Actors, ANewcomerLearnsAllAndAsMasterClearsTheCorpseAway) {
    // Short enough for the corpse to vanish within the five seconds waited for at the end.
    prepare = [](AppSettings& settings) { settings.StructuresDefaultDespawnTime = 4; };
    TestGame& ann = Join("Ann");
    const int hurt = Build(ann, "Turret", {}), switched = Build(ann, "Turret", {80, 0, 0}, 1);
    const int dead = Build(ann, "Turret", {-80, 0, 0});
    Act(ann, [&] {
        // Raises full health without touching the present one, so a newcomer has to learn the two
        // separately: 150 off leaves 250, not 750.
        Actor(hurt).StartingHealth = 900;
        Hurt(hurt, 150);
        Actor(switched).ChangeTeams(5);
        Hurt(dead, 1000);
    });
    TestGame& bob = Join("Bob");
    // Ann goes once Bob has joined, so what he knows can no longer be asked of her, and clearing
    // the corpse falls to him.
    Leave(ann);
    bob.Do([&] {
        EXPECT_EQ(Actor(hurt).CurrentHealth, 250);
        EXPECT_EQ(Actor(hurt).StartingHealth, 900);
        // Her turret stays behind, and no player owns it.
        EXPECT_EQ(Actor(hurt).ownerId, 0);
        EXPECT_TRUE(Actor<ZelvorStructure>(hurt).structureActive);
        EXPECT_TRUE(Actor<ActorVisualStatus>(hurt).damagedGO->IsActive());
        EXPECT_EQ(Actor(switched).teamId, 5);
        // The newcomer must also know the team from before the change, or this could not lead back
        // to 1.
        Actor(switched).RestoreTeams();
        EXPECT_EQ(Actor(switched).teamId, 1);
        EXPECT_TRUE(Actor(dead).IsDead);
    });
    EXPECT_TRUE(peers.RunUntil(
        bob, [&] { return !ZelvorActor::Find(dead); }, 5));
}

TEST_F(Actors, FriendsTellByTheBarsWhoseAnActorIs) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    const int anns = Build(ann, "Turret", {}), bobs = Build(bob, "Turret", {80, 0, 0});
    const auto pictureOf = [](int id) {
        // The name of the picture tells the bars apart, and can be compared between games.
        return Actor<ActorVisualStatus>(id).healthBarObject->Get<Drawn>()->Wears().colourMap.name;
    };
    Everywhere([&] {
        for (const int id : {anns, bobs})
            Actor<ActorVisualStatus>(id).ShowHealthBar(true);
    });
    peers.Run(0.2f);
    Everywhere([&] {
        // The picture goes by the player, not by who is looking: Ann's turret has the first and
        // Bob's the second in both games.
        const auto& pictures = AppSettings::instance->playerHealthBars;
        EXPECT_EQ(pictureOf(anns), pictures.at(0).name);
        EXPECT_EQ(pictureOf(bobs), pictures.at(1).name);
    });
}

TEST_F(Actors, OthersSeeAPlayerHitFallAndReturn) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    const int id = Ask(bob, [] { return ZelvorCharacter::Local()->id; });
    // Looked up at each call, because every game has a body of its own for Bob and may exchange it
    // when he falls or returns.
    const auto body = [&] { return Actor<VisualStatus>(id).avatar; };
    const auto headHeight = [&] { return body()->Get<AvatarModel>()->head->transform.Position().y; };
    const auto canBeHit = [&] {
        // A small ball 0.8 metres below the aiming point, about at the belly. Any collider in it
        // counts if it belongs to this actor, so a body lying on the ground is missed.
        const Vector3 belly = Actor(id).GetPreferredTargetPoint() - Vector3::Up * 0.8f;
        return std::ranges::any_of(physics->InSphere(belly, 0.1f), [&](const Ref<Collider>& collider) {
            return ZelvorActor::Of(collider->object) == ZelvorActor::Find(id);
        });
    };
    EXPECT_TRUE(Ask(ann, canBeHit));
    Act(ann, [&] { Hurt(id, 1000); });
    peers.Run(0.5f);
    // Cat comes after the fall and never saw the hit, yet must find Bob lying there just as Ann
    // does.
    TestGame& cat = Join("Cat");
    peers.Run(1.2f);
    for (TestGame* other : {&ann, &cat}) {
        EXPECT_FALSE(Ask(*other, canBeHit));
        EXPECT_LT(Ask(*other, headHeight), 0.8f) << "it lies, or sits slumped";
    }
    Act(bob, [&] { Actor(id).ActorRespawn(); });
    peers.Run(1.5f);  // It gets up.
    for (TestGame* other : {&ann, &cat})
        other->Do([&] {
            EXPECT_TRUE(canBeHit());
            EXPECT_GT(headHeight(), 1.4f);
            // The body may have been parted from the actor by the fall; it has to hang on it
            // again, without a special material left over.
            EXPECT_EQ(body()->Parent(), Ref<SceneObject>(Actor(id).object));
            EXPECT_TRUE(body()->GetBelow<Model>()->material.IsNone());
        });
}

TEST_F(Actors, ANewcomerSeesAGiantAndHelpsTheFallenUpByTheirBody) {
    prepare = [](AppSettings& settings) { settings.gameType = GameType::Survival; };
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    const auto myId = [] { return ZelvorCharacter::Local()->id; };
    const int giant = Ask(ann, myId), fallen = Ask(bob, myId);
    Act(ann, [] {
        ZelvorCharacter::Local()->SetClientAvatarPrecisionMode(true, false);
        // Done before Cat joins, so she can learn the size just from the state she is sent.
        ZelvorCharacter::Local()->PlayerScaled(Vector3::One * 12);
    });
    Act(bob, [&] {
        Hurt(fallen, 1000);
        // Leaves a body lying apart from the player, which is what others help up.
        ZelvorCharacter::Local()->UnparentBody();
    });
    TestGame& cat = Join("Cat");
    ASSERT_TRUE(Ask(cat, [] { return FindFirst<DeadCharacter>() && FindFirst<DeadPlayerBeacon>(); }));
    Act(cat, [&] {
        const Ref<Model> head = Actor<AvatarNetworkSync>(giant).TacticalHead->GetBelow<Model>();
        EXPECT_FLOAT_EQ(head->transform.WorldScale().y, 12);
        // No health is given here: the call itself, made on the body in Cat's game, has to bring
        // Bob back in all of them.
        FindFirst<DeadCharacter>()->AddHPBase(0, false);
    });
    Everywhere([&] {
        EXPECT_FALSE(Actor(fallen).IsDead);
        EXPECT_FALSE(FindFirst<DeadCharacter>());
        EXPECT_FALSE(FindFirst<DeadPlayerBeacon>());
    });
}

TEST_F(Actors, WhoJoinsAMatchThatIsOnIsSparedUntilTheyWalkOff) {
    TestGame& ann = Join("Ann");
    StartMatch(ann);
    TestGame& bob = Join("Bob");
    const int id = Ask(bob, [] { return ZelvorCharacter::Local()->id; });
    // Ann strikes, but the loss is read in Bob's own game, as it is his health that matters.
    const auto lossByAHit = [&] {
        const auto health = [&] { return Actor(id).CurrentHealth; };
        const int before = Ask(bob, health);
        Act(ann, [&] { Hurt(id, 10); });
        return before - Ask(bob, health);
    };
    peers.Run(3);
    EXPECT_EQ(lossByAHit(), 0) << "behind the loading screen";
    Act(bob, [] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        // A step of 1.5 metres is too short to count as walking off, so the protection holds.
        rig.MovePlayerToPosition(rig.transform.Position() + Vector3{1.5f, 0, 0});
    });
    EXPECT_EQ(lossByAHit(), 0) << "shoved by aliens";
    // Far from the start, which ends it: the next hit costs the full 10.
    Act(bob, [] { ZelvorPlayerController::instance->MovePlayerToPosition({2, 0, -95}); });
    peers.Run(0.3f);
    EXPECT_EQ(lossByAHit(), 10);

    TestGame& cat = Join("Cat");
    const int idler = Ask(cat, [] { return ZelvorCharacter::Local()->id; });
    // Cat never moves. Her protection has to run out by time alone.
    peers.Run(15);
    Act(ann, [&] { Hurt(idler, 10); });
    EXPECT_LT(Ask(cat, [&] { return Actor(idler).HealthShare(); }), 1) << "Nobody is safe by standing still";
}

TEST_F(Actors, ASignOnAConsoleIsNeverSeenMirrored) {
    TestGame& ann = Join("Ann");
    // The console stands once on either side of the eyes, so a sign with one fixed direction would
    // be mirrored in one of the two.
    for (const float side : {-3.0f, 3.0f}) {
        Ref<SceneObject> console;
        Act(ann, [&] {
            const Vector3 eyes = Viewer()->transform.Position();
            console = Create(*Template("Console"), {.position = eyes + Vector3{0.5f, -1, side}});
        });
        ann.Do([&] {
            // It is read along its forward axis.
            const Transform& sign = console->FindChild("Hint/Panel")->transform;
            // Positive when the sign's forward axis leads away from the eyes. The console is 3
            // metres off along z, so a sign read the right way gives about 3 and a mirrored one
            // about -3.
            EXPECT_GT(Dot(sign.Position() - Viewer()->transform.Position(), sign.Forward()), 2) << side;
        });
    }
}

TEST_F(Actors, WhoFallsBesideACrystalDoesNotLookThroughIt) {
    TestGame& ann = Join("Ann");
    // The living take it as they touch it.
    Act(ann, [] { Hurt(ZelvorCharacter::Local()->id, 1000); });
    Ref<SceneObject> crystal;
    Act(ann, [&] {
        // About 0.36 metres from the eyes, as the root of 0.09 + 0.04.
        const Vector3 beside = Viewer()->transform.Position() + Vector3{0.3f, 0, 0.2f};
        crystal = network->Create("MineralsReward", beside, {}, OwnedBy::Room);
    });
    // The loot's scale in the world, which stands for how much of it can be seen: next to nothing
    // close by, full size again from 2 metres away.
    const auto size = [&] { return crystal->FindChild("Loot")->transform.WorldScale().x; };
    EXPECT_LT(Ask(ann, size), 0.01f);
    Act(ann, [&] { crystal->transform.SetPosition(Viewer()->transform.Position() + Vector3{2, 0, 0}); });
    EXPECT_NEAR(Ask(ann, size), 1, 0.01f);
}

}  // namespace

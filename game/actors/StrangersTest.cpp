/*
 * Tests that a game ignores remote calls and creations which their sender has no right to. Each
 * test starts with `Gather`, which fills `players` in the order Ann, Bob, Cat, Dan, the order by
 * which the tests index them. `Spawn` then places actors the regular way, while Dan uses `Send`
 * for bare calls and `Conjure` for bare creations. Mostly `Looks`, a text of how the three others
 * see an actor, is compared before and after: the same text means that the call was refused. Some
 * tests also check that rightful acts still get through, as refusing everything would otherwise
 * pass.
 */
#include "engine/content/Templates.h"
#include "game/actors/TestField.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/structures/BunkerProtection.h"
#include "game/actors/structures/TwoStateDoor.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/interaction/Grabbable.h"
#include "game/multiplayer/replication/NetworkGrabManager.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/tanks/TankTurretController.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/guns/WeaponStation.h"
#include "game/weapons/effects/IceParalyzer.h"
#include "game/weapons/force/GravityGrabbable.h"

namespace {

/// Ann's room with three guests. Dan's game sends what it likes, and so past the checks of his own copies.
class Strangers : public TestField {
protected:
    // One remote call: the id of the view that it is addressed to, the name of the handler there
    // and its arguments in order. `method` is only pointed to, so it has to be a literal or
    // outlive the call.
    struct Call {
        int view;
        const char* method;
        ValueList arguments;
    };

    // Brings the four together and starts the match. The settings are put into `prepare` before
    // the first `Join`, and in versus the sides are settled before `StartMatch`.
    void Gather(bool isVersus) {
        // `isVersus` is captured by value, since the function is kept beyond this call.
        prepare = [=](AppSettings& settings) {
            settings.gameType = isVersus ? GameType::TeamDeathMatch : GameType::Defense;
        };
        for (const char* nick : {"Ann", "Bob", "Cat", "Dan"})
            players.push_back(&Join(nick));
        if (isVersus) {
            // Bob and Dan against Ann and Cat.
            Act(*players[0], [&] {
                // Ann and Cat have the odd numbers 1 and 3 and so get side 1; Bob and Dan, with 2
                // and 4, get side 0.
                for (const auto& [number, player] : network->Room().Players())
                    PlayerKeys::Team.Write(player, number % 2);
            });
            // Each game has to take the new sides over from the properties before the match
            // starts.
            Everywhere([] { GameControllerBase::instance->RefreshPlayersTeams(); });
        }
        StartMatch(*players[0]);
    }
    // Creates an actor in the owner's game and returns its id, by which the other games find their
    // copies too.
    int Spawn(TestGame& owner, const char* name, Vector3 place, int team, OwnedBy ownedBy = OwnedBy::Me) {
        int id = 0;
        Act(owner, [&] {
            const Ref<ZelvorActor> made = network->Create(name, place, {}, ownedBy)->Get<ZelvorActor>();
            id = made->id;
            made->teamId = team;
            // After the side is set, so that the others learn of it.
            made->ShareState();
            if (made->talvecRef)
                made->talvecRef->TargetDetectionActive = false;
        });
        // Switched off in each game and not just in the owner's. A unit that finds a target by
        // itself would change its look between two readings, and the change would be blamed on the
        // call under test.
        Everywhere([&] {
            if (const Ref<TalvecAISystem> unit = Actor(id).talvecRef)
                unit->TargetDetectionActive = false;
        });
        return id;
    }
    static int BodyOf(TestGame& player) {
        // Asked in that player's own game, for `Local` means somebody else in each.
        return Ask(player, [] { return ZelvorCharacter::Local()->id; });
    }
    void Send(const Call& call) {
        // Goes straight to the network client, so none of the actor's own methods run first. The
        // sender is Dan, which needs all four players to be there.
        Act(*players[3], [&] { network->Client().CallOthers(call.view, call.method, call.arguments); });
    }

    /// Dan creates what is the master's to create.
    int Conjure(const std::string& name) {
        int id = 0;
        Act(*players[3], [&] {
            // The announcement is filled in from the real template, so that it differs from a
            // rightful one in its sender and not in its form. Inactive children are counted as
            // well, since their views belong to the object too. The id comes back whether or not
            // the others accept the object, so tests have to look it up in their games.
            const Ref<SceneObject> original = Template(name);
            const NetworkView& view = *original->Get<NetworkView>();
            const int views = int(original->GetAllBelow<NetworkView>(Inactive::Include).size());
            id = network->Client().Create({.views = views,
                                           .templateName = name,
                                           .owner = network->Room().Me().number,
                                           .outlivesOwner = view.outlivesOwner,
                                           .isFree = view.isFree});
        });
        return id;
    }

    /// How a player's game sees somebody's thing.
    static std::string Look(int id) {
        const Ref<ZelvorActor> actor = ZelvorActor::Find(id);
        // An id that no game knows reads the same before and after a call. A test that relies on
        // an unchanged look therefore needs an actor that is really there.
        if (!actor)
            return "gone";
        // Parts are added only for components that the actor has, so one text serves units,
        // vehicles and buildings alike. A test notices only what is written here: a call that
        // changes something new needs that state added to the text.
        std::ostringstream look;
        look << actor->CurrentHealth << " of " << actor->StartingHealth << (actor->IsDead ? ", dead" : "")
             << ", side " << actor->teamId << (actor->object.Get<IceParalyzer>() ? ", held" : "");
        if (const Ref<TalvecAISystem> unit = actor->talvecRef)
            look << ", " << NameOf(unit->BehaviorRef) << " and " << NameOf(unit->WanderTypeRef) << ", "
                 << unit->WaypointsList.size() << " points, toward " << int(unit->SingleDestination.x)
                 << (unit->CurrentTarget ? ", fights" : "") << (unit->evading ? ", evades" : "")
                 << (unit->IsOn() ? "" : ", rests");
        if (const Ref<TankTurretController> tank = actor->object.Get<TankTurretController>())
            look << ", range " << tank->fireRange;
        if (const Ref<GravityGrabbable> body = actor->object.Get<GravityGrabbable>())
            look << (body->isGrabbed ? ", afloat" : "") << ", at "
                 << std::lround(actor->transform.Position().x / 10);
        if (const Ref<VehicleSeats> seats = actor->object.Get<VehicleSeats>())
            look << (seats->Driver() ? ", driven" : "");
        if (const Ref<WeaponStation> guns = actor->object.Get<WeaponStation>())
            look << (guns->IsFiring() ? ", fires" : "");
        if (const Ref<BunkerProtection> bunker = actor->object.Get<BunkerProtection>())
            look << (bunker->door->isOpen ? ", open" : "");
        if (const Ref<UpgradeController> upgrades = actor->object.Get<UpgradeController>())
            look << (upgrades->hasUpgrade ? ", upgraded" : "");
        return look.str();
    }
    /// In the games of the three others.
    std::string Looks(int id) {
        // Dan's game is left out, because what he does to his own copies proves nothing. The
        // others' lines are joined, so a change in a single game is enough to make the texts
        // differ.
        std::string all;
        for (int game = 0; game < 3; ++game)
            all += Ask(*players[std::size_t(game)], [&] { return Look(id); }) + "\n";
        return all;
    }

    // In the order of joining, so Dan is `players[3]`. Empty until `Gather` has run.
    std::vector<TestGame*> players;
};

// Dan may become the payload's owner, but this gives him no power to destroy, kill or end it,
// neither while he stays nor by leaving.
TEST_F(Strangers, MayCarryThePayloadButNotEndIt) {
    Gather(false);
    const int payload = Spawn(*players[0], "PayloadBaseObject", {20, 0, 0}, 0, OwnedBy::Room);
    const std::string before = Looks(payload);
    // If the payload were missing everywhere, all the comparisons below would hold without proving
    // anything.
    ASSERT_EQ(before.find("gone"), before.npos);
    const int ann = Ask(*players[0], [] { return network->Room().Me().number; });
    Act(*players[3], [&] {
        const Ref<NetworkView> view = NetworkView::Find(payload);
        // Taking it over has to succeed, so that what follows is sent by its owner and not by a
        // mere stranger. `Look` doesn't mention the owner, so this step alone leaves the text as
        // it was.
        ASSERT_TRUE(view->SetOwner(network->Room().Me().number));
        network->Client().Destroy(payload);
        network->Client().CallOthers(payload, "AskForEnd", {});
        network->Client().CallOthers(payload, "SetActorState", {0, 1, true, 0, false});
        network->Client().CallOthers(payload, "TakeNetworkDamage", {99999, DamageType::Bullet, 0.0f, 0, 0});
        view->object.Get<NetworkGrabManager>()->SetProperties({{"go", ann}});
    });
    EXPECT_EQ(Looks(payload), before);
    // Now the owner himself leaves. The payload was made for the room and has to outlast him; the
    // time that runs gives a wrongful removal a chance to show.
    peers.Remove(*players[3]);
    peers.Run(1.5f);
    EXPECT_EQ(Looks(payload), before);
    // Asked separately, because `Look` tells nothing of `Grabbable`. Dan has gone, so only the
    // first three games are asked.
    for (int game = 0; game < 3; ++game)
        EXPECT_TRUE(Ask(*players[std::size_t(game)], [&] {
            return NetworkView::Find(payload)->object.Get<Grabbable>()->isGrabbable;
        })) << "Ann doesn't hold it.";
}

// In a mode where all players are friends, Dan tries orders, hits, healing and rides on what
// belongs to Bob or the room. Each has to leave the others' games as they were, and afterwards his
// rightful acts have to work.
TEST_F(Strangers, AmongFriendsChangeNothingThatIsNotTheirs) {
    Gather(false);
    TestGame &ann = *players[0], &bob = *players[1];
    // Side 0 is that of all players here, and 5 is the alien's. The actors stand well apart, so
    // that what happens to one doesn't touch the next.
    const int droid = Spawn(bob, "CombatDroid", {20, 0, 0}, 0), tank = Spawn(bob, "Tank", {40, 0, 0}, 0),
              gate = Spawn(ann, "WarpGate", {0, 0, 40}, 0, OwnedBy::Room),
              turret = Spawn(bob, "Turret", {60, 0, 0}, 0), bunker = Spawn(bob, "Bunker", {120, 0, 0}, 0),
              car = Spawn(ann, "RideableTank", {140, 0, 0}, 0, OwnedBy::Room),
              mine = Spawn(bob, "BoobyTrap", {80, 0, 0}, 0),
              // Its loss would strand everybody.
        ship = Spawn(ann, "ExtractionShip", {0, 0, 200}, ZelvorActor::NoTeam, OwnedBy::Room),
              alien = Spawn(ann, "Scorpion_Big", {-60, 0, 0}, 5, OwnedBy::Room),
              // Made up, to strike as one of the aliens.
        own = Conjure("Scorpion_Big");
    const int bobsBody = BodyOf(bob), dansBody = BodyOf(*players[3]);
    // Lets what happens by itself after a creation settle, for it would otherwise show up as the
    // effect of a call.
    peers.Run(2);

    // Its x of 500 is far from each actor placed here, so an order that was obeyed shows in `Look`
    // as "toward 500".
    const Vector3 away{500, 0, 0};
    const DamageType bullet = DamageType::Bullet;
    // Hits on the same victim differ in whom they name: nobody, Bob, an alien, the creature that
    // Dan made up, or Dan himself against his own side. The damage is large, so that a single
    // accepted hit would be plain to see. An entry proves something only while its name and
    // arguments fit a handler that could act on them, so it has to follow when that handler
    // changes.
    const std::vector<Call> calls{
        {droid, "NetworkMove", {away}},
        {droid, "NetworkSetDestination", {away}},
        {droid, "NetworkAttackEnemy", {gate}},
        {droid, "NetworkDefendArea", {away, true}},
        {droid, "NetworkFollowMe", {dansBody}},
        {droid, "NetworkSetWaypoints", {away}},
        {droid, "NetworkClearWaypoints", {}},
        {droid, "SetNewDestinationNetworked", {away}},
        {droid, "SetDetectedTarget", {gate}},
        {droid, "SetDetectedTarget", {bobsBody}},
        {droid, "ClearTargetNetworked", {}},
        {droid, "EvasionStateNetworked", {away, 5.0f}},
        {droid, "DeadStateNetwork", {}},
        {droid, "AddStuntState", {}},
        {droid, "ChangeActorTeamNetworked", {5}},
        {droid, "AddHP", {1.0f}},
        {droid, "TakeNetworkAIDamage", {9999, false, -1, 0, true, -1}},
        {droid, "TakeNetworkAIDamage", {9999, false, bobsBody, 0, true, -1}},
        {droid, "TakeNetworkAIDamage", {9999, false, alien, 0, true, -1}},
        {droid, "TakeNetworkAIDamage", {9999, false, own, 0, true, own}},
        {tank, "NetworkBarrageMode", {away}},
        {tank, "NetworkStopBarrageMode", {}},
        {tank, "NetworkUseSpecialAbility", {}},
        {tank, "UseTankAbility", {true}},
        {gate, "TakeNetworkDamage", {99999, bullet, 0.0f, dansBody, dansBody}},
        {gate, "TakeNetworkDamage", {99999, bullet, 0.0f, alien, alien}},
        {gate, "TakeNetworkDamage", {99999, bullet, 0.0f, own, own}},
        {gate, "TakeNetworkDamage", {99999, bullet, 0.0f, 0, 0}},
        {gate, "TakeNetworkPointDamage", {99999, bullet, away, away, away, 0.0f, own, own}},
        {gate, "AddHP", {0.0f}},
        {turret, "TakeNetworkPointDamage", {99999, bullet, away, away, away, 0.0f, dansBody, dansBody}},
        {turret, "AddHP", {-1.0f}},
        // An energy pulse doesn't reach that far.
        {turret, "GravityGrabNetworked", {Vector3{0, 25, 0}}},
        // Nor has he lifted these.
        {droid, "RestoreGravityGrabNetworked", {away, away}},
        {droid, "RestoreKinematicGrabNetworked", {away, Quaternion()}},
        {bunker, "OpenDoorNetworked", {}},
        {car, "RideVehicleNetworked", {bobsBody}},
        {car, "CannonFireNetworked", {bobsBody, 0, true, true}},
        {car, "CannonFireNetworked", {dansBody, 0, true, true}},
        {mine, "ExplodeProximityNetworked", {}},
        {ship, "TakeNetworkDamage", {99999, bullet, 0.0f, dansBody, dansBody}},
        {ship, "TakeNetworkPointDamage", {99999, bullet, away, away, away, 0.0f, dansBody, dansBody}},
        {alien, "RestoreHealthToActorNetwork", {50}},
        {alien, "TakeNetworkAIDamage", {9999, false, bobsBody, 0, true, -1}},
        {bobsBody, "TakeNetworkDamage", {99999, bullet, 0.0f, dansBody, dansBody}},
        {bobsBody, "TakeNetworkDamage", {99999, DamageType::KillVolume, 0.0f, bobsBody, bobsBody}},
        {bobsBody, "AddStuntState", {}},
        {bobsBody, "ActorNetworkRespawn", {}},
    };
    // Wounds the alien in all games first. At full health a healing that was wrongly accepted
    // might change nothing and go unnoticed.
    Everywhere([&] { Actor(alien).CurrentHealth -= 20; });
    for (const Call& call : calls) {
        // Read afresh for each call, so that a failure is charged to the one call whose method is
        // named, and not to those after it.
        const std::string before = Looks(call.view);
        Send(call);
        EXPECT_EQ(Looks(call.view), before) << call.method;
    }

    // His own hand still kills aliens, mends what is his friends', and commands what is his.
    const int dansDroid = Spawn(*players[3], "CombatDroid", {100, 0, 0}, 0);
    // This time through the actors' ordinary methods in Dan's game, which send their own calls to
    // the others.
    players[3]->Do([&] {
        // Only his own copy is emptied. Adding the whole starting health to 0 then gives exactly
        // the full value, on which all four games have to agree below.
        Actor(gate).CurrentHealth = 0;
        Actor(dansDroid).object.Get<ControllableActor>()->Move(away);
        Actor<ZelvorStructure>(gate).AddHPBase(float(Actor(gate).StartingHealth));
        // The hand is an object below his character, which is enough to name him as the one who
        // attacks.
        const Ref<SceneObject> hand = ZelvorCharacter::Local()->Avatar;
        Actor(alien).TakeDamage(99999, bullet, 0, hand, nullptr);
    });
    peers.Run(0.3f);
    // Dan's game is included here, unlike in `Looks`, since these acts have to count for all.
    for (TestGame* game : players) {
        EXPECT_TRUE(Ask(*game, [&] { return Actor(alien).IsDead; }));
        // 500 is the x of `away`, where the droid was sent.
        EXPECT_EQ(Ask(*game, [&] { return int(Actor<TalvecAISystem>(dansDroid).SingleDestination.x); }), 500);
        EXPECT_TRUE(Ask(*game, [&] { return Actor(gate).CurrentHealth == Actor(gate).StartingHealth; }));
    }
}

// Dan may not put himself or his droid on a side that players can't have in this mode, nor create
// things that decide a match.
TEST_F(Strangers, MakeUpNeitherSidesNorWhatDecidesAMatch) {
    Gather(false);
    // Both are Dan's own, so being the owner doesn't excuse these calls: it is the side they name
    // that has to be refused.
    const int body = BodyOf(*players[3]), droid = Spawn(*players[3], "CombatDroid", {20, 0, 0}, 0);
    peers.Run(2);
    // One of a side without lives would end the match, and an army of another side would go to the master
    // with it.
    const int side = 7;
    for (const Call& call : std::vector<Call>{{body, "SetActorSide", {side, side, false, -1, 0.0f, -1, 0}},
                                              {body, "SetActorSide", {0, side, true, -1, 0.0f, -1, 0}},
                                              {body, "ChangeActorTeamNetworked", {side}},
                                              {droid, "SetActorSide", {5, 0, true, -1, 9e9f, -1, 0}},
                                              {droid, "ChangeActorTeamNetworked", {5}},
                                              {100, "SetStructureParametersNetworked", {droid, 5}}}) {
        // Both are read each time, because the last call is addressed to another view and names
        // the droid only in its arguments.
        const std::string before = Looks(body) + Looks(droid);
        Send(call);
        EXPECT_EQ(Looks(body) + Looks(droid), before) << call.method;
    }
    // A player can write this property about himself, so the write itself isn't what fails. The
    // games have to disregard the value, and his body stays on side 0.
    Act(*players[3], [&] { PlayerKeys::Team.Write(network->Room().Me(), side); });
    Everywhere([&] { EXPECT_EQ(Actor(body).teamId, 0); });

    // A dead gate loses a match, an ambush brings waves of its own, and a skirmish two armies.
    for (const char* name :
         {"WarpGate", "Ambush", "Skirmish", "SK_ScaramarSpawner", "ExtractionShip", "Map"}) {
        const int id = Conjure(name);
        // The id exists in any case; what matters is that none of the three others has built an
        // object for it.
        for (int game = 0; game < 3; ++game)
            players[std::size_t(game)]->Do([&] { EXPECT_FALSE(NetworkView::Find(id)) << name; });
    }
    // The counterpart: a turret from the same player by the same way is accepted, so the refusals
    // above depend on what is created and not on who sends it.
    const int turret = Conjure("Turret");
    players[0]->Do([&] { EXPECT_TRUE(NetworkView::Find(turret)); });
}

// In versus, Dan's hits count only in his own name and against the other side, and after his death
// just for a short while or through something of his that still stands.
TEST_F(Strangers, AmongRivalsStrikeWithTheirOwnHandsWhileTheyLive) {
    Gather(true);
    const int victim = BodyOf(*players[0]), friendly = BodyOf(*players[1]), dans = BodyOf(*players[3]);
    const auto sideOf = [&](int id) { return Ask(*players[0], [&] { return Actor(id).teamId; }); };
    // Makes sure that the sides from `Gather` have arrived. Were all on one side, the hits that
    // ought to count would fail for the wrong reason.
    ASSERT_EQ(sideOf(friendly), sideOf(dans));
    ASSERT_NE(sideOf(friendly), sideOf(victim));
    const int turret = Spawn(*players[3], "Turret", {300, 0, 0}, sideOf(dans)),
              rivals = Spawn(*players[0], "Turret", {340, 0, 0}, sideOf(victim));
    const std::string asBuilt = Looks(rivals);
    // Improving a turret is for its own side, and this one is on Ann's.
    Send({rivals, "NetworkUpgrade", {"FasterTurnRateL1"}});
    EXPECT_EQ(Looks(rivals), asBuilt);
    // Returns the health lost as Cat's game sees it, who neither sends nor suffers the hit: 5 when
    // it was accepted, 0 when refused. The amount is small because the victim is hit three times
    // with success, 15 in all.
    const auto strike = [&](int target, int attacker, int carrier) {
        const int before = Ask(*players[2], [&] { return Actor(target).CurrentHealth; });
        Send({target, "TakeNetworkDamage", {5, DamageType::Bullet, 0.0f, attacker, carrier}});
        return before - Ask(*players[2], [&] { return Actor(target).CurrentHealth; });
    };
    EXPECT_EQ(strike(victim, dans, dans), 5);
    // Bob is on the right side for this, but his body isn't the sender's own.
    EXPECT_EQ(strike(victim, friendly, friendly), 0);
    EXPECT_EQ(strike(friendly, dans, dans), 0);
    // Dan dies by his own game's word, which it may give about its own character.
    Act(*players[3],
        [&] { Actor(dans).TakeDamage(9999, DamageType::KillVolume, 0, Actor(dans).object, nullptr); });
    // A bullet may be on its way, and his turret fights on.
    EXPECT_EQ(strike(victim, dans, dans), 5);
    // Moves the time of death back in all games instead of waiting. With 10 seconds gone, the 5 in
    // which a fallen player's hits still count are over.
    Everywhere([&] { Actor(dans).diedAt -= 10; });
    EXPECT_EQ(strike(victim, dans, dans), 0);
    // The same dead attacker as before, yet the hit counts, because the carrier is his turret and
    // that still stands.
    EXPECT_EQ(strike(victim, dans, turret), 5);
}

// Dan claims a kill of his own, a victory for his side and an undecided end. None of these may
// raise his score or stop the match in anybody's game.
TEST_F(Strangers, ReportNoKillAndNoEndThatNobodyElseHasSeen) {
    Gather(true);
    const int dans = BodyOf(*players[3]);
    const int side = Ask(*players[0], [&] { return Actor(dans).teamId; });
    for (const Call& call : std::vector<Call>{{100, "CreditAvatarKill", {dans, 1000}},
                                              {100, "EndGame", {true, side}},
                                              {100, "EndGame", {true, int(MatchScores::Undecided)}}})
        Send(call);
    // Gives an end or a score that was wrongly accepted time to take effect before the games are
    // asked.
    peers.Run(0.5f);
    Everywhere([&] {
        EXPECT_TRUE(GameControllerBase::IsRunning());
        // Number 4 is Dan, the last to join. A score that was never written counts as 0.
        EXPECT_EQ(PlayerKeys::Score.Of(*network->Room().FindPlayer(4)).value_or(0), 0);
    });
}

}  // namespace

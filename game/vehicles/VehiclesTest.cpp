/*
 * Plays through what can happen to somebody who rides a vehicle, a mech, a manned gun or a ship,
 * and measures the outcome in the running game. The cases on the fixture run once with a mouse and
 * once with a headset, in a gallery where the vehicles already stand; the others start a scene of
 * their own. A case usually takes the rider aboard and onto the handles, sends input as a script
 * or through the riding helper, lets the simulated time run, and then reads places, headings,
 * health or shown words. State in the game is read and changed through the player's own game, and
 * time has to be run on before an effect of input or damage can be seen.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/objects/Create.h"
#include "engine/paths/Paths.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/turrets/HomingMissile.h"
#include "game/actors/turrets/MissileLauncher.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/actors/turrets/TurretShot.h"
#include "game/actors/upgrades/Research.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/command_ui/settings/Settings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/TestMatch.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/testing/Riding.h"
#include "game/vehicles/RideableMechController.h"
#include "game/vehicles/driving/FlightDrive.h"
#include "game/vehicles/driving/GroundDrive.h"
#include "game/vehicles/ships/ExtractionShipController.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"

namespace {

// Becomes the last part of the test's name, so it may hold letters and digits only and has to
// differ between the values. Whatever isn't the mouse is called a headset, so a third kind of gear
// would need a name of its own here.
std::string NameOfGear(const testing::TestParamInfo<Story::Gear>& test) {
    return test.param == Story::Gear::Mouse ? "Mouse" : "Headset";
}

// Gives a test a living player in the gallery, and the steps that nearly all of them share. The
// helpers that return nothing assert, which ends just the helper; a test that must not go on after
// that wraps the call in ASSERT_NO_FATAL_FAILURE.
class VehicleYard : public testing::TestWithParam<Story::Gear> {
protected:
    void SetUp() override {
        // Several tests step through single frames with Run(1 / 90.0f) and set limits on what may
        // happen in one of them. Those limits and steps belong to this rate and have to be changed
        // along with it.
        story.peers.SetFrameRate(ann.game, 90);
        // A failure here is fatal within SetUp, so the body of the test doesn't run at all without
        // a living player.
        ASSERT_TRUE(ann.Plays("until health > 0 \n wait 0.7"));
        // Nobody presses Start in the gallery, so the state of a running match is set by hand.
        ann.game.Do([] { AppSettings::instance->gameState = GameState::GameInProgress; });
    }

    // The name has to exist, since what is found is dereferenced at once. The reference doesn't
    // keep the object alive: a test that destroys it must not use it afterwards.
    SceneObject& Named(const std::string& name) {
        return *ann.Ask([&] { return FindByName(name); });
    }
    // Returns a copy in world space, so a place taken earlier can be compared with a later one.
    Vector3 PlaceOf(const SceneObject& object) {
        return ann.Ask([&] { return object.transform.Position(); });
    }
    Vector3 MiddleOf(Ref<ZelvorActor> actor) {
        return ann.Ask([&] { return actor->GetPreferredTargetPoint(); });
    }
    // Ends with the player in the driver's seat and both hands on the handles, ready for Steers.
    // With a mouse it first waits until the arc offers "Get on", so that the offer is tested along
    // with the ride.
    void Boards(SceneObject& vehicle) {
        if (GetParam() == Story::Gear::Mouse) {
            ASSERT_TRUE(rider.AimsArcAt(vehicle));
            ASSERT_TRUE(ann.Plays("until shown \"Get on\""));
        }
        ASSERT_TRUE(rider.TeleportsOnto(vehicle));
        // Standing on the vehicle isn't enough: the driver's seat must have been granted to this
        // player before the handles are of use.
        ASSERT_TRUE(ann.Ask([&] { return vehicle.Get<VehicleSeats>()->IsDrivenHere(); }));
        ASSERT_TRUE(rider.TakesHandles(vehicle));
    }
    /// Landed and open, in place of the other one.
    Ref<ExtractionShipController> ShipHome() {
        // The gallery's own ship goes first, so that there is one ship, and the test has the one
        // that takes players home.
        ann.game.Do([] { FindByName("Ship")->Destroy(); });
        const Ref<ExtractionShipController> ship = ann.Ask([] {
            return network->Create("ExtractionShip", {0, 0, -30}, {}, OwnedBy::Room)
                ->Get<ExtractionShipController>();
        });
        // This can't be an ASSERT, which returns without a value and so doesn't compile in a
        // function that has a result. The ship is returned even when it hasn't opened within 20
        // seconds.
        EXPECT_TRUE(ann.Sees([&] { return ship->IsBoarding(); }, 20));
        return ship;
    }
    /// Of the cabin's panel, which takes a free hand.
    void Presses(SceneObject& vehicle, const std::string& button) {
        // The order matters: a hand that holds the gun can't press, and the caller expects to
        // steer and fire again afterwards, so the handles are taken back at the end.
        ASSERT_TRUE(rider.LetsGo());
        ASSERT_TRUE(ann.Plays("press " + button));
        ASSERT_TRUE(rider.TakesHandles(vehicle));
    }

    // Members are made in the order in which they stand here. The player lives in the story, and
    // the rider refers to both, so neither may be moved above what it needs.
    Story story;
    // The parameter can be read in an initializer because the test framework sets it before it
    // constructs the fixture.
    Story::Player& ann = story.Add("Ann", GetParam(), "gallery/vehicles");
    Riding rider{story, ann};
};

// With no prefix the tests are called VehicleYard.Name/Mouse and VehicleYard.Name/Headset. A
// second instantiation would need a prefix to stay apart from this one.
INSTANTIATE_TEST_SUITE_P(, VehicleYard, testing::Values(Story::Gear::Mouse, Story::Gear::Headset),
                         NameOfGear);

// The alien has 200 health, so that one hit must leave it alive and a second must kill it. That
// shows how many shots have struck without looking at the damage itself. Afterwards the tower
// falls with the gunner still at the handles.
TEST_P(VehicleYard, ACannonKillsFromItsTowerAndFallsWithIt) {
    using enum ZelvorStructure::StructureType;
    SceneObject& tower = Named("Tower");
    const Ref<ZelvorActor> alien = rider.Dummy({7, 0, 32}, 200);
    ASSERT_TRUE(rider.TeleportsOnto(tower));
    ASSERT_TRUE(rider.TakesHandles(tower));
    // What the tower counts as depends on its handles: a turret while they are held, and a wall
    // once they are let go, which is looked at further down.
    EXPECT_EQ(tower.Get<ZelvorStructure>()->structureType, Turret);
    int shots = 0;
    ann.game.Do([&] { tower.GetBelow<TurretEffectsController>()->Fired.Listen([&] { ++shots; }); });

    ASSERT_TRUE(rider.PointsGunAt(MiddleOf(alien)));
    if (GetParam() == Story::Gear::Mouse)
        ann.game.Do([&] {
            const Transform& barrels = tower.GetBelow<GunHandles>()->verticalRotationComp->transform;
            // The eyes are measured in the space of the barrels, so the 0.45 m holds however far
            // these are raised. With a headset the player's own head decides, hence the mouse
            // alone.
            EXPECT_NEAR(barrels.PointToLocal(Senses::Eyes().Position()).y, 0.45f, 0.04f)
                << "The eyes should stay behind the sight, or the breech hides what is below.";
        });
    const std::string right = "tap " + rider.Trigger(Side::Right) + "\n";
    // Three taps in a row on the same trigger give one shot, since the second and third come while
    // that barrel is cooling.
    ASSERT_TRUE(ann.Plays(right + right + right + "wait 0.2"));
    EXPECT_EQ(shots, 1) << "A barrel has to cool.";
    EXPECT_FALSE(alien->IsDead);
    // The left barrel cools apart from the right one, so it can fire at once. Its hit is the
    // second, and takes what the first has left of the 200.
    ASSERT_TRUE(ann.Plays("tap " + rider.Trigger(Side::Left) + "\n wait 0.4"));
    EXPECT_TRUE(alien->IsDead);

    ASSERT_TRUE(rider.LetsGo());
    EXPECT_EQ(tower.Get<ZelvorStructure>()->structureType, Wall);
    ASSERT_TRUE(rider.TakesHandles(tower));
    if (GetParam() == Story::Gear::Mouse) {
        ASSERT_TRUE(ann.Plays("tap E \n wait 0.5 \n tap E \n wait 0.5"));
        EXPECT_TRUE(ann.Ask([] { return bool(ZelvorPlayerController::instance->RightHand->heldItem); }))
            << "After a menu, who has let go of the handles has a weapon again.";
        // The handles are held again, so that the tower is destroyed under somebody who is using
        // it.
        ASSERT_TRUE(rider.TakesHandles(tower));
    }
    ann.game.Do([&] {
        tower.Get<ZelvorActor>()->TakeDamage(9999, DamageType::Bullet, 0, FindByName("Land"), nullptr);
    });
    // Feet below 1 m mean that they have left the deck, and no jump in progress means that they
    // have landed and aren't still on their way.
    EXPECT_TRUE(
        ann.Sees([] { return Senses::Feet().y < 1 && !ZelvorPlayerController::instance->isJumping; }, 4));
    EXPECT_FALSE(ann.Ask([] { return GunHandles::HeldBy(*ZelvorPlayerController::instance->RightHand); }));
}

// Three ways to be on the deck: by teleport, by a fall from 5 m above it, and dead. The height
// found after the teleport is the measure for the other two.
TEST_P(VehicleYard, ATowerCarriesWhoLandsStandsAndDiesOnIt) {
    const auto height = [&] { return ann.Ask([] { return Senses::Feet().y; }); };
    const auto rig = [] { return Ref<ZelvorPlayerController>(ZelvorPlayerController::instance); };
    ASSERT_TRUE(rider.TeleportsOnto(Named("Tower")));
    const float deck = height();
    ann.game.Do([&] {
        // The deck's height was read in world space and is added to the tower's own place, which
        // gives 5 m above the deck as long as the tower stands at height 0. The 1.2 m aside keep
        // the landing away from the middle.
        rig()->transform.SetPosition(Named("Tower").transform.Position() + Vector3{1.2f, deck + 5, 0});
        rig()->object.Get<JetPack>()->Fall();
    });
    ASSERT_TRUE(ann.Sees([&] { return !rig()->isJumping; }, 3));
    // Landing alone doesn't prove that the deck carries them. A further second would show whether
    // they sink through it or slide off.
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_NEAR(height(), deck, 0.3f);
    EXPECT_EQ(ann.Ask([&] { return rig()->LocalAvatar->Get<Animator>()->State(); }), "Idle");

    // The damage is given to the character as the kind that a deadly zone deals, and is far more
    // than it can have. The death must not drop the view through the deck either.
    ann.game.Do([&] {
        ZelvorCharacter& me = *rig()->myCharacter;
        me.TakeDamage(10000, DamageType::KillVolume, 0, me.object, me.object);
    });
    ASSERT_TRUE(ann.Plays("wait 1.5"));
    EXPECT_NEAR(height(), deck, 0.3f);
}

// Here the tower is removed and not shot, so nothing dies that could put the gunner down. Both the
// fall to the ground and the right to teleport have to come from its being gone.
TEST_P(VehicleYard, AGunnerWhoseTowerIsTakenAwayComesDown) {
    SceneObject& tower = Named("Tower");
    ASSERT_TRUE(rider.TeleportsOnto(tower));
    ASSERT_TRUE(rider.TakesHandles(tower));
    ann.game.Do([&] { network->Destroy(tower); });
    EXPECT_TRUE(
        ann.Sees([] { return Senses::Feet().y < 1 && !ZelvorPlayerController::instance->isJumping; }, 4));
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->teleportEnabled; }));
}

// The vehicle vanishes with its driver in it. What it leaves behind in the rig and the character
// is looked at flag by flag, because one that stayed set would leave the player unable to move on.
TEST_P(VehicleYard, ARiderWhoseTankIsTakenAwayCanTravelAgain) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    ann.game.Do([&] { network->Destroy(tank); });
    story.peers.Run(2);
    ann.game.Do([] {
        const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        EXPECT_FALSE(rig.isOnVehicle || rig.myCharacter->isInVehicle);
        EXPECT_TRUE(rig.teleportEnabled);
        EXPECT_FALSE(rig.jetPackDisabled);
    });
}

// The test follows the left gun from a full magazine through an empty one to a full one, and then
// changes the weapon. Shots are counted by the socket from which they come.
TEST_P(VehicleYard, ATurretEmptiesItsVulcanReloadsAndFiresDoubleShots) {
    SceneObject& turret = Named("Gun turret");
    WeaponStation& station = *turret.GetBelow<WeaponStation>();
    // The times are set here so that the lengths of the waits below fit them, whatever the turret
    // has been given otherwise.
    station.magazine.firePeriod = 1.4f;
    station.magazine.reloadTimer = 1;
    const Ref<ZelvorActor> alien = rider.Dummy({-4, 0, 24}, 100);
    ASSERT_TRUE(rider.TeleportsOnto(turret));
    ASSERT_TRUE(rider.TakesHandles(turret));
    // Indexed by the current socket, which therefore has to be 0 or 1.
    std::array<int, 2> shots{};
    ann.game.Do([&] {
        station.turretController->Fired.Listen([&] { ++shots[station.turretController->currentSocket]; });
    });

    ASSERT_TRUE(rider.PointsGunAt(MiddleOf(alien)));
    const std::string left = rider.Trigger(Side::Left);
    // The magazine must show 20 before the trigger is held, or the count below would mean nothing.
    // It is held until the display says that the gun reloads, and only then released.
    ASSERT_TRUE(ann.Plays("expect shown 20 \n hold " + left + "\n until shown Reloading \n release " + left));
    EXPECT_TRUE(alien->IsDead);
    // One shot more or less is let pass. None may come from the other side.
    EXPECT_NEAR(shots[WeaponStation::Left], 20, 1);
    EXPECT_EQ(shots[WeaponStation::Right], 0);
    shots = {};
    // The tap falls into the reload, and the shown 20 marks its end, so a shot that was merely put
    // off until then would be counted too.
    ASSERT_TRUE(ann.Plays("tap " + left + "\n until shown 20"));
    EXPECT_EQ(shots[WeaponStation::Left], 0) << "It fired while it was reloading.";

    Presses(turret, "Weapons/Cannon");
    ASSERT_TRUE(ann.Plays("tap " + rider.Trigger(Side::Right) + "\n wait 0.6"));
    // One tap gives two shots, both from socket 0. The counts haven't been cleared since before
    // the reload, so this also shows that the other socket has stayed silent since then.
    EXPECT_EQ(shots, (std::array{2, 0}));
}

// A mech that is bought has no boarding point until it has been upgraded. The same mech is then
// followed through being driven, during which its own mind rests, and being left, after which it
// fights again by itself.
TEST_P(VehicleYard, AMechWithACockpitIsWalkedUpASlopeAndFightsOnAlone) {
    ann.game.Do([] { FindByName("Walker")->Destroy(); });
    SceneObject& mech = *ann.Ask([] { return network->Create("Mech", {-16, 0, 0}, {}); });
    ASSERT_TRUE(ann.Plays("walk -8,0,0 1"));
    EXPECT_FALSE(mech.GetBelow<TeleportSnapPoint>());
    ann.game.Do([&] {
        UpgradeController& upgrades = *mech.Get<UpgradeController>();
        // The offer is still locked, and the upgrade is started directly on the controller all the
        // same. At 0.1 seconds it is done within the 0.3 that are run next.
        EXPECT_TRUE(UpgradeController::IsLocked(upgrades.Offers().at(0)));
        upgrades.upgrades.at(0).seconsToUpgrade = 0.1f;
        upgrades.Upgrade("Drivable");
    });
    story.peers.Run(0.3f);
    ASSERT_NO_FATAL_FAILURE(Boards(mech));
    ASSERT_TRUE(rider.Steers("W", 3.4f));
    const Vector3 top = PlaceOf(mech);
    EXPECT_GT(top.y, 2);
    // The rider's floor has to stay 3.3 m above the mech's root while both go up the slope. A
    // centimetre of slack leaves no room for lagging behind.
    EXPECT_NEAR(ann.Ask([] { return Senses::Feet().y; }), top.y + 3.3f, 0.01f);
    // Riders are moved along and not hung on the mech, so none of its scale may reach them.
    EXPECT_EQ(ann.Ask([] { return Senses::Floor().WorldScale(); }), Vector3::One);

    const Ref<ZelvorActor> alien = rider.Dummy({-8, 0, 36}, 150);
    story.peers.Run(1);
    // A second passes with an enemy ahead and nobody at the trigger. A share of exactly 1 means
    // that the alien hasn't been hit even once.
    EXPECT_EQ(alien->HealthShare(), 1) << "Its mind should rest.";
    ASSERT_TRUE(rider.GetsOff());
    // The seat has to be empty before the wait below means anything: whatever kills the alien from
    // here on isn't the driver.
    EXPECT_FALSE(mech.Get<VehicleSeats>()->Driver());
    EXPECT_TRUE(ann.Sees([&] { return alien->IsDead; }, 8));
}

// An order would carry the mech away from somebody who is trying to board it. So it is sent off,
// seen to walk, and then pointed at with the teleport arc, without the button being released.
TEST_P(VehicleYard, AMechWithACockpitStandsForWhoPointsAtIt) {
    SceneObject& mech = *ann.Ask([] { return network->Create("Mech", {-8, 0, 8}, {}); });
    ASSERT_TRUE(ann.Plays("walk -8,0,0 1"));
    ann.game.Do([&] {
        mech.Get<RideableMechController>()->SetMechAsRideable();
        mech.Get<ControllableActor>()->AttackMove({-8, 0, 45});
    });
    // The straight distance covered in the given time, which has to run for it to be measured.
    // More than 1 m in 0.5 seconds is walking, and less than 0.1 m in 0.3 seconds is standing.
    const auto wayIn = [&](float seconds) {
        const Vector3 before = PlaceOf(mech);
        story.peers.Run(seconds);
        return Distance(before, PlaceOf(mech));
    };
    story.peers.Run(0.7f);
    EXPECT_GT(wayIn(0.5f), 1) << "It obeys.";
    ASSERT_TRUE(ann.Plays(GetParam() == Story::Gear::Mouse ? "hold MouseRight" : "hold RightUpper"));
    ASSERT_TRUE(rider.AimsArcAt(mech));
    // The mech is given time to come to rest, since the arc isn't expected to stop it at once.
    ASSERT_TRUE(ann.Plays("wait 1.2"));
    EXPECT_LT(wayIn(0.3f), 0.1f);
}

TEST_P(VehicleYard, WhoWouldGetOnAUnitReadsWhyNot) {
    const std::string button = GetParam() == Story::Gear::Mouse ? "MouseRight" : "RightUpper";
    // Makes a unit, points at it and lets go, and tells whether the words can be read. The unit is
    // removed afterwards, because the next one is put on the same spot, and 6 seconds pass so that
    // old words aren't taken for a new answer.
    const auto reads = [&](const std::string& unit, const char* words, bool hasCockpit = false) {
        const Ref<SceneObject> made = ann.Ask([&] { return network->Create(unit, {-8, 0, 8}, {}); });
        if (hasCockpit) {
            ann.game.Do([&] { made->Get<RideableMechController>()->SetMechAsRideable(); });
            story.peers.Run(0.3f);
            // As when somebody else is in it.
            ann.game.Do([&] { made->Get<VehicleSeats>()->teleportPoint->object.SetActive(false); });
        }
        EXPECT_TRUE(ann.Plays("wait 0.3 \n aim -8,1,8 \n hold " + button + " \n wait 0.2 \n release " +
                              button + " \n wait 0.2"));
        const bool isRead = ann.Ask([&] { return Senses::Reads(words); });
        ann.game.Do([&] { network->Destroy(*made); });
        story.peers.Run(6);
        return isRead;
    };
    ASSERT_TRUE(ann.Plays("walk -8,0,2 1"));
    EXPECT_TRUE(reads("Tank", "This tank drives itself"));
    EXPECT_TRUE(reads("Mech", "This mech has no cockpit yet"));
    EXPECT_FALSE(reads("Mech", "This mech has no cockpit yet", true)) << "It has one.";

    ann.game.Do([] { network->Create("Mech", {-8, 0, 9}, {}); });
    // At a height of 4 m the arc goes over the mech and not into it. The player has to be on the
    // way already, and no reason may be shown, since nothing was refused.
    ASSERT_TRUE(ann.Plays("aim -8,4,9 \n hold " + button + " \n wait 1 \n release " + button));
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->isJumping; }));
    EXPECT_TRUE(ann.Plays("wait 0.2 \n expect shown \"no cockpit yet\" is 0")) << "They fly past it.";
}

// This needs open ground in front of the player and is made in the desert, away from the gallery.
// Three aims around one tank decide between two hints: that it drives itself, or that the arc has
// to go higher.
TEST(TankThatDrivesItself, SaysSoAlsoToWhoseArcEndsBeforeIt) {
    Story story;
    Story::Player& ann = InDesert(story);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    const Vector3 ahead = ann.Ask([] { return Senses::Facing().Forward().Flat().Normalized(); });
    // The point of the tank nearest to the player, 5 m ahead on the ground. The tank is centred
    // half its length beyond that, so 7.45 m away.
    const Vector3 bow = ann.Ask([&] { return Senses::Feet() + ahead * 5; });
    ann.game.Do([&] {
        constexpr float HalfLength = 2.45f;
        // The waves are put off, so that no attack mixes with the messages.
        TheDirector().waveCountdown = 1000;
        network->Create("Tank", bow + ahead * HalfLength, Quaternion::Look(ahead));
    });
    // A ray straight down, 2 m behind the near end, finds how high the tank is there. It is known
    // to hit, as the tank has just been put below it, and so the result is dereferenced directly.
    const Vector3 top = ann.Ask([&] {
        const Vector3 above = bow + ahead * 2 + Vector3::Up * 9;
        return physics->Ray(above, -Vector3::Up, 9, LayersForRays)->point;
    });
    const char *const drives = "This tank drives itself", *const low = "Aim higher";
    // Seen from the player the aims are at 4.8 m, just short of the tank; at 2.5 m, halfway to it;
    // and a little above its roof. The first and the last are close enough to mean the tank, and
    // the middle one isn't.
    for (const auto& [aim, words] : {std::pair{bow - ahead * 0.2f, drives},
                                     {bow - ahead * 2.5f, low},
                                     {top + Vector3::Up * 0.4f, drives}}) {
        ASSERT_TRUE(ann.Plays("aim " + Riding::Words(aim) +
                              "\n hold MouseRight \n wait 0.2 \n release MouseRight \n wait 0.2"));
        EXPECT_TRUE(ann.Ask([&] { return Senses::Reads(words); })) << Riding::Words(aim - bow);
        story.peers.Run(6);
    }
}

// The first half reads the animation state after each input. The second half looks at the feet
// themselves, because a state called Walk could still be played in the wrong direction.
TEST_P(VehicleYard, AMechStepsAsItIsDriven) {
    SceneObject& mech = Named("Walker");
    ASSERT_NO_FATAL_FAILURE(Boards(mech));
    const bool isFlat = GetParam() == Story::Gear::Mouse;
    // The input isn't released here, so it goes on into the next step. The last one, backwards, is
    // still held while the feet are measured.
    const auto stateAfter = [&](const std::string& press) {
        EXPECT_TRUE(ann.Plays(press + "\n wait 0.6"));
        return ann.Ask([&] { return mech.Get<GroundDrive>()->anim->State(); });
    };
    if (isFlat) {
        EXPECT_EQ(stateAfter("hold D"), "Turn");
        EXPECT_EQ(stateAfter("release D"), "Stand");
    }
    EXPECT_EQ(stateAfter(isFlat ? "hold S" : "stick left 0 -1"), "Walk");
    // The foot that stands goes ahead below a body that backs up.
    const auto foot = [&] {
        // Both feet are taken into the mech's own space, and the lower of them is the one that
        // stands. It may be the left in one frame and the right in the next.
        return ann.Ask([&] {
            Skeleton& legs = *mech.Get<GroundDrive>()->anim->object.Get<Skeleton>();
            const Vector3 left = mech.transform.PointToLocal(legs.Position(legs.Find("Foot.L"))),
                          right = mech.transform.PointToLocal(legs.Position(legs.Find("Foot.R")));
            return left.y < right.y ? left : right;
        });
    };
    int ahead = 0, back = 0;
    for (int frame = 0; frame < 60; ++frame) {
        const Vector3 before = foot();
        story.peers.Run(1 / 90.0f);
        const float way = foot().z - before.z;
        // When the other foot becomes the lower one, the place leaps from one to the other. Such a
        // leap says nothing about the direction, so frames with 0.3 m or more are left out.
        if (std::abs(way) < 0.3f)
            ++(way > 0 ? ahead : back);
    }
    // The standing foot has to go forward in the mech's space, as the body backs away over it.
    // Some frames the other way are allowed, up to a third as many.
    EXPECT_GT(ahead, 3 * back);
}

// The first half is about the walls of a bunker, the second about the driver. Damage to the driver
// must do nothing, heavy damage to the hull must bring a warning, and the end of the hull must be
// the end of both.
TEST_P(VehicleYard, ATankTurnsStopsAtAWallAndTakesItsDriverWithIt) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    ASSERT_TRUE(rider.Steers("W", 1.5f));
    EXPECT_NEAR(PlaceOf(tank).z, 7.5f, 0.3f) << "Its nose should touch the bunker.";
    ASSERT_TRUE(rider.Steers("D", 0.6f));
    // Keys turn smoothly, and a stick in steps for as long as it is pushed.
    EXPECT_NEAR(ann.Ask([&] { return tank.transform.Rotation().ToEuler().y; }),
                GetParam() == Story::Gear::Mouse ? 33 : 40, 1.5f);
    // The limit is below the place at which the tank stood with its nose at the bunker: to turn
    // there, it has to give way backwards.
    EXPECT_LT(PlaceOf(tank).z, 7.25f) << "Its corner should stay out of the bunker.";

    const auto hit = [&](ZelvorActor& victim, int amount) {
        ann.game.Do([&] { victim.TakeDamage(amount, DamageType::Bullet, 0, FindByName("Land"), nullptr); });
    };
    ZelvorActor &hull = *tank.Get<ZelvorActor>(), &driver = *tank.Get<VehicleSeats>()->Driver();
    // Far more than a character can bear, but riders can't be hurt. The script two lines below
    // finds the player still alive.
    hit(driver, 9999);
    // It is multiplied before it is divided, so that the whole numbers don't lose the fraction. A
    // health of 1000 gives 800, and leaves a fifth.
    hit(hull, hull.StartingHealth * 4 / 5);
    EXPECT_TRUE(ann.Plays("until shown Eject \n expect health > 0"));
    hit(hull, 9999);
    // The driver was looked up while still seated. After the end of the tank its seat can't be
    // asked for them any longer.
    EXPECT_TRUE(driver.IsDead);
    EXPECT_TRUE(ann.Plays("until health > 0"));
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->teleportEnabled; }));
}

// Two things that a stick and a button with double use could get wrong: a turn that repeats or
// fails to come, and a rider who leaves by a mere touch.
TEST_P(VehicleYard, ADriverGetsOffByTheHeldButtonAndAimsByTaps) {
    if (GetParam() == Story::Gear::Mouse)
        GTEST_SKIP() << "At a screen one leaves by a key, and turns smoothly.";
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const auto heading = [&] { return ann.Ask([&] { return tank.transform.Rotation().ToEuler().y; }); };
    const float before = heading();
    ASSERT_TRUE(rider.Steers("D", 0.1f));
    // A short push gives one step of 4 degrees. The same size of step explains the 40 degrees of a
    // stick held for 0.6 seconds in the test with the bunker: ten of them.
    EXPECT_NEAR(heading() - before, 4, 0.1f);
    // The stick rests at a tenth of its way and not at 0. That must count as released, or the next
    // push wouldn't start a new step.
    const std::string atRest = "stick right 0.1 0 \n wait 0.3 \n";
    ASSERT_TRUE(ann.Plays(atRest + "stick right 1 0 \n wait 0.1 \n" + atRest + "stick right 0 0"));
    // Measured from the very start, so the 8 degrees are the first step and exactly one more.
    // Neither the lean before the push nor the one after it may add another.
    EXPECT_NEAR(heading() - before, 8, 0.1f) << "A worn stick keeps leaning a little.";

    ASSERT_TRUE(ann.Plays("tap RightUpper 0.2 \n wait 0.5"));
    EXPECT_TRUE(tank.GetBelow<GunHandles>()->IsHeldByBoth()) << "That may happen in a fight.";
    // Held for longer than the tap above, the same button aims at a place outside, and its release
    // there is what takes the driver off.
    ASSERT_TRUE(ann.Plays("hold RightUpper \n wait 0.6 \n aim ~4,-3,4 \n release RightUpper \n wait 0.8"));
    EXPECT_FALSE(ann.Ask([] { return ZelvorPlayerController::instance->isOnVehicle; }));
}

TEST_P(VehicleYard, ADriverIsToldWhichBuildingOfTheirOwnBarsTheWay) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    // Placed in the tank's own space, 5 m before its middle, so it is ahead whichever way the tank
    // faces. Standing there doesn't call for a message yet; driving against it does.
    ann.game.Do([&] { network->Create("Wall", tank.transform.PointToWorld({0, 0, 5}), {}); });
    const auto isTold = [] { return Senses::Reads("In the way: Wall"); };
    ASSERT_TRUE(ann.Plays("wait 0.5"));
    EXPECT_FALSE(ann.Ask(isTold));
    ASSERT_TRUE(rider.Steers("W", 2));
    EXPECT_TRUE(ann.Ask(isTold));
}

// Input goes on arriving while the clock stands. It must have no effect then, and it must not be
// saved up either.
TEST_P(VehicleYard, ATankNeitherTurnsNorFiresInAPause) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    int shots = 0;
    ann.game.Do([&] {
        tank.GetBelow<TurretEffectsController>()->Fired.Listen([&] { ++shots; });
        Game::Current()->clock.scale = 0;
    });
    const Vector3 ahead = ann.Ask([&] { return tank.transform.Forward(); });
    ASSERT_TRUE(rider.Steers("D", 0.5f));
    ASSERT_TRUE(ann.Plays("tap " + rider.Trigger(Side::Right)));
    // Half a second runs after the pause before anything is compared, so that a turn or a shot
    // that was only put off would show.
    ann.game.Do([] { Game::Current()->clock.scale = 1; });
    story.peers.Run(0.5f);
    EXPECT_EQ(shots, 0);
    EXPECT_LT(Angle(ann.Ask([&] { return tank.transform.Forward(); }), ahead), 1);
}

// With double shots off, one discharge counts as one. Holding for 2.5 seconds gives 3 shots, and
// so, if the first comes at once, they are between 0.83 and 1.25 seconds apart.
TEST_P(VehicleYard, AHeldTriggerFiresSingleShotsOnAndOn) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    int shots = 0;
    ann.game.Do([&] {
        tank.GetBelow<WeaponStation>()->ChangeWeaponType(int(WeaponStation::WeaponType::SoloGun));
        tank.GetBelow<WeaponStation>()->doubleShot = false;
        tank.GetBelow<TurretEffectsController>()->Fired.Listen([&] { ++shots; });
    });
    ASSERT_TRUE(ann.Plays("tap " + rider.Trigger(Side::Right) + " 2.5"));
    EXPECT_EQ(shots, 3);
    // Even at the longest of those intervals a fourth shot would fall within this wait, so the
    // count also shows that letting go stops the fire.
    ASSERT_TRUE(ann.Plays("wait 1.5"));
    EXPECT_EQ(shots, 3);
}

// The tank turns on the spot, and its corner swings into a rock. What overlaps has to be undone
// little by little and not in one frame, as the driver's view goes with the tank.
TEST_P(VehicleYard, ATankIsPushedOffARockWithoutALeap) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Vector3 start = PlaceOf(tank);
    ann.game.Do([&] {
        const Ref<SceneObject> rock = CreateEmpty(
            "Rock", {.position = start + Vector3{2.6f, 1, 2}, .rotation = Quaternion::Euler(0, 20, 0)});
        rock->layer = 12;
        rock->Add<BoxCollider>()->SetSize({0.6f, 3, 0.5f});
    });
    const bool isFlat = GetParam() == Story::Gear::Mouse;
    ASSERT_TRUE(ann.Plays(isFlat ? "hold D" : "stick right 1 0"));
    float longest = 0;
    // These are 120 frames, or one and a third seconds, and the longest way made in one of them is
    // kept.
    for (int frame = 0; frame < 120; ++frame) {
        const Vector3 before = PlaceOf(tank);
        story.peers.Run(1 / 90.0f);
        longest = std::max(longest, Distance(before, PlaceOf(tank)));
    }
    ASSERT_TRUE(ann.Plays(isFlat ? "release D" : "stick right 0 0"));
    EXPECT_GT(Distance(start, PlaceOf(tank)), 0.3f) << "It should have met the rock.";
    // At 90 frames a second, 0.05 m a frame is 4.5 m/s. A push that undid a deep overlap at once
    // would go beyond that.
    EXPECT_LT(longest, 0.05f);
}

TEST_P(VehicleYard, ATankDrivesIntoNoBoulder) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Vector3 start = PlaceOf(tank);
    ann.game.Do([&] {
        // Its flank leans away from the tank by half a right angle.
        const Ref<SceneObject> rock = CreateEmpty(
            "Rock", {.position = start + Vector3{0, 0, 6}, .rotation = Quaternion::Euler(45, 0, 0)});
        // The section of 3 by 3 m stands on its edge, so half its diagonal, 2.12 m, points at the
        // tank. The nearest edge is therefore 3.88 m ahead of the tank's middle, at the height of
        // its root, and the flank goes back from there.
        rock->Add<BoxCollider>()->SetSize({6, 3, 3});
    });
    ASSERT_TRUE(rider.Steers("W", 1.5f));
    // Without this, a tank that didn't move at all would pass.
    EXPECT_GT(PlaceOf(tank).z, start.z + 0.5f);
    EXPECT_LT(PlaceOf(tank).z, start.z + 3);
}

// A thin post could slip between the places at which a tank feels for obstacles, and then stand
// where the driver sits. It is tried at four distances from the middle line, and once beside a
// turning tank.
TEST_P(VehicleYard, NoPostComesIntoTheCockpitOfATank) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Vector3 start = PlaceOf(tank);
    const auto post = [&](Vector3 place) {
        return ann.Ask([&] {
            // The post is 3.6 m high and centred 1.7 m up, so it reaches from just below the
            // ground to 3.5 m.
            const Ref<SceneObject> lamp = CreateEmpty("Lamp", {.position = place + Vector3::Up * 1.7f});
            lamp->Add<BoxCollider>()->SetSize({0.16f, 3.6f, 0.16f});
            return lamp;
        });
    };
    // The lamp's place in the tank's own space, where x is how far it is aside and z how far it is
    // ahead.
    const auto seenFromSeat = [&](const Ref<SceneObject>& lamp) {
        return ann.Ask([&] { return tank.transform.PointToLocal(lamp->transform.Position()); });
    };
    for (const float aside : {-1.3f, -0.7f, 0.3f, 0.9f}) {
        ann.game.Do([&] { tank.transform.SetPosition(start); });
        const Ref<SceneObject> lamp = post(start + Vector3{aside, 0, 5});
        // The drive is cut into tenths of a second, so that a post which passes through the cabin
        // and out again is noticed as well.
        for (int step = 0; step < 10; ++step) {
            ASSERT_TRUE(rider.Steers("W", 0.1f));
            const Vector3 place = seenFromSeat(lamp);
            // The cockpit is taken as a box that reaches 1.4 m to each side and 3 m ahead. A lamp
            // may be beside it or before it, but not in it.
            EXPECT_TRUE(std::abs(place.x) > 1.4f || place.z > 3) << aside << " aside it is at " << place.x;
        }
        // The lamp is no longer ahead. Together with the check in the last step that puts it
        // beside the cockpit, so the tank has passed it and not merely stopped before it.
        EXPECT_LT(seenFromSeat(lamp).z, 3) << "It should slip past.";
        ann.game.Do([&] { lamp->Destroy(); });
    }
    ann.game.Do([&] { tank.transform.SetPosition(start); });
    const Ref<SceneObject> lamp = post(start + Vector3{2, 0, 1});
    ASSERT_TRUE(rider.Steers("D", 1.5f));
    const Vector3 place = seenFromSeat(lamp);
    // Without the absolute value, as the lamp stood on the right and has to stay there. Turning
    // across it would bring it out on the left.
    EXPECT_TRUE(place.x > 1.4f || place.z > 3) << "It should not turn the lamp into its side.";
}

// Twelve rounds: the tank empty and driven, at three angles, and with the collector's goal either
// at the tank's own place or 12 m beyond it. A tank in the way must be moved aside, without being
// entered and without being taken along.
TEST_P(VehicleYard, ACollectorPushesATankAside) {
    SceneObject& tank = Named("Tank");
    const Vector3 start = PlaceOf(tank);
    const auto isInHull = [&] {
        // They may touch for a frame.
        const BoxCollider& hull = *tank.Get<BoxCollider>();
        // The hull is made smaller by 0.3 m on every side, so that mere contact isn't counted.
        // Parts are recognized by the collector above them, since the colliders may be on its
        // children.
        return std::ranges::any_of(
            physics->InBox(tank.transform.PointToWorld(hull.Centre()), hull.Size() / 2 - Vector3::One * 0.3f,
                           tank.transform.Rotation(), AllLayers, Triggers::Skip),
            [](const Ref<Collider>& part) { return bool(part->object.GetAbove<CollectorAI>()); });
    };
    for (const bool isDriven : {false, true}) {
        if (isDriven)
            ASSERT_NO_FATAL_FAILURE(Boards(tank));
        // Both the long and the short side of the tank have to be pushed away, and one that is
        // askew.
        for (const float turn : {0.0f, 60.0f, 90.0f})
            for (const float beyond : {0.0f, 12.0f}) {
                const Vector3 goal = start + Vector3::Forward * beyond;
                const Ref<SceneObject> collector = ann.Ask([&] {
                    tank.transform.SetPosition(start);
                    tank.transform.SetRotation(Quaternion::Euler(0, turn, 0));
                    const Ref<SceneObject> made =
                        network->Create("Collector", start - Vector3::Forward * 12, {}, OwnedBy::Room);
                    CollectorAI& unit = *made->Get<CollectorAI>();
                    unit.isFollowingWaypoints = true;
                    unit.destination = CreateEmpty("Goal", {.position = goal});
                    unit.GoToDestination();
                    return made;
                });
                // These are 8 seconds of driving, looked at ten times a second. The message names
                // the step, which tells when the two ran into each other.
                for (int step = 0; step < 80; ++step) {
                    ASSERT_TRUE(ann.Plays("wait 0.1"));
                    ASSERT_FALSE(ann.Ask(isInHull)) << turn << " degrees, " << beyond << " m, step " << step;
                }
                // Being within 4 m is enough, since a goal at the tank's place may still be partly
                // taken up.
                EXPECT_LT(Distance(PlaceOf(*collector), goal), 4);
                EXPECT_LT(Distance(PlaceOf(tank), start), 7) << "It should not be pushed on and on.";
                const Vector3 wreck = ann.Ask([&] {
                    collector->Get<ZelvorActor>()->TakeDamage(9999, DamageType::Bullet, 0, FindByName("Land"),
                                                              nullptr);
                    // The tank is set right onto the destroyed collector, where a living one would
                    // push it out. It must still be there after 0.2 seconds.
                    tank.transform.SetPosition(collector->transform.Position());
                    return tank.transform.Position();
                });
                ASSERT_TRUE(ann.Plays("wait 0.2"));
                EXPECT_LT(Distance(PlaceOf(tank), wreck), 0.1f) << "A wreck pushes nobody.";
                ann.game.Do([&] { collector->Destroy(); });
            }
    }
}

// Unlike the collector, a driven tank doesn't push another one. It has to stop, leave the other
// where it was, and still be able to back away, with the parked one lengthwise and crosswise.
TEST_P(VehicleYard, ATankStopsAtAParkedOneAndComesAway) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Vector3 start = PlaceOf(tank), ahead = start + Vector3::Forward * 9;
    for (const float turn : {0.0f, 90.0f}) {
        const Ref<SceneObject> parked = ann.Ask([&] {
            tank.transform.SetPosition(start);
            return network->Create("RideableTank", ahead, Quaternion::Euler(0, turn, 0), OwnedBy::Room);
        });
        ASSERT_TRUE(rider.Steers("W", 2));
        // A point at the front of the driven tank, 2.7 m before its middle. It mustn't lie within
        // the bounds of the parked one.
        const Vector3 nose = ann.Ask([&] { return tank.transform.PointToWorld({0, 1.5f, 2.7f}); });
        EXPECT_FALSE(ann.Ask([&] { return parked->Get<BoxCollider>()->WorldBounds().Contains(nose); }));
        EXPECT_LT(Distance(PlaceOf(*parked), ahead), 0.1f);
        ASSERT_TRUE(rider.Steers("S", 1));
        EXPECT_GT(Distance(PlaceOf(tank), ahead), 9);
        ann.game.Do([&] { network->Destroy(*parked); });
    }
}

// Turning needs more room than standing, because the corners swing out. Where there is something
// on one side the tank moves off to the other, and where there is something on both it stays and
// says so.
TEST_P(VehicleYard, ATankMakesRoomToTurnAndTellsWhereThereIsNone) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Vector3 start = PlaceOf(tank);
    struct Thing {
        Vector3 place, size;
    };
    // Places are centres, measured from the tank. The fence begins at 2.05 - 0.25 = 1.8 m and the
    // lamp at 1.77 m, while the hull reaches 1.75 m, so both almost touch it. The second fence
    // mirrors the first and leaves a lane 3.6 m wide.
    const Thing block{{3, 1.5f, 1.5f}, {2, 3, 2}}, fence{{2.05f, 1.5f, 0}, {0.5f, 3, 8}},
        stone{{2.3f, 1.5f, 2.2f}, {1, 3, 1}}, lamp{{1.85f, 1.7f, 0.6f}, {0.16f, 3.6f, 0.16f}},
        otherFence{{-2.05f, 1.5f, 0}, {0.5f, 3, 8}};
    // Puts the tank back to its start, facing forward, sets up the things, and turns it for 2
    // seconds. Returns the angle from that first heading, and removes the things so that the next
    // call starts with free ground.
    const auto turnsAmong = [&](const std::vector<Thing>& things) {
        std::vector<Ref<SceneObject>> made;
        ann.game.Do([&] {
            tank.transform.SetPosition(start);
            tank.transform.SetRotation({});
            for (const Thing& thing : things) {
                made.push_back(CreateEmpty("Rock", {.position = start + thing.place}));
                made.back()->Add<BoxCollider>()->SetSize(thing.size);
            }
        });
        EXPECT_TRUE(rider.Steers("D", 2));
        return ann.Ask([&] {
            for (const Ref<SceneObject>& thing : made)
                thing->Destroy();
            return Angle(tank.transform.Forward(), Vector3::Forward);
        });
    };
    const auto isTold = [] { return Senses::Reads("No way through. Back up a little."); };
    for (const Thing& thing : {block, fence, stone, lamp}) {
        SCOPED_TRACE(thing.place.x);
        EXPECT_GT(turnsAmong({thing}), 45);
        EXPECT_FALSE(ann.Ask(isTold));
    }
    // Between the two fences the way out to either side is closed. The hint was absent in the
    // rounds before, so it has to come from this one.
    EXPECT_LT(turnsAmong({fence, otherFence}), 20);
    EXPECT_TRUE(ann.Ask(isTold));
}

// The posts are inside the hull from the start, 0.8 m to each side of its middle. What overlaps
// already mustn't hold the tank back, or it could never get out.
TEST_P(VehicleYard, ATankGetsAwayFromPostsAmongWhichItWasPut) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Vector3 start = PlaceOf(tank);
    ann.game.Do([&] {
        for (const float aside : {-0.8f, 0.8f})
            CreateEmpty("Lamp", {.position = start + Vector3{aside, 1.7f, 0}})
                ->Add<BoxCollider>()
                ->SetSize({0.16f, 3.6f, 0.16f});
    });
    ASSERT_TRUE(rider.Steers("S", 1.5f));
    EXPECT_GT(Distance(start, PlaceOf(tank)), 4);
}

TEST_P(VehicleYard, ADriverHasTheHandlesAgainAfterAMenu) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const GunHandles& gun = *tank.GetBelow<GunHandles>();
    // The same input opens the menu and closes it again, so the script is played twice: the hands
    // are off the handles after the first time and back after the second.
    const std::string look =
        GetParam() == Story::Gear::Mouse ? "tap E \n wait 0.5 \n" : "menu \n wait 0.5 \n";
    ASSERT_TRUE(ann.Plays(look));
    EXPECT_FALSE(gun.IsHeldByBoth());
    ASSERT_TRUE(ann.Plays(look));
    EXPECT_TRUE(gun.IsHeldByBoth());
}

TEST_P(VehicleYard, WhoGetsOffBesideRisingLandOrAtItsEndStandsOnGround) {
    if (GetParam() != Story::Gear::Mouse)
        GTEST_SKIP() << "With a headset one leaves for a place that one has seen.";
    SceneObject& tank = Named("Tank");
    // Its exit is in the slope, and then beyond the ways.
    for (const Vector3 place : {Vector3{-8.6f, 0, 17}, Vector3{-36.8f, 0, 0}}) {
        // The tank is brought back to open ground for boarding, and is moved to the difficult
        // place only once it has a driver.
        ann.game.Do([&] { tank.transform.SetPlace({9, 0, 2}, {}); });
        ASSERT_TRUE(ann.Plays("wait 1.2"));
        ASSERT_NO_FATAL_FAILURE(Boards(tank));
        ann.game.Do([&] { tank.transform.SetPosition(place); });
        ASSERT_TRUE(ann.Plays("wait 0.2"));
        ASSERT_TRUE(rider.GetsOff());
        ASSERT_TRUE(ann.Plays("wait 1"));
        ann.game.Do([&] {
            const Vector3 feet = Senses::Feet();
            // The ray starts 8 m above the feet, so that it also finds ground which they are stuck
            // below. Only the ground counts, not the tank or anything else that stands there.
            const auto ground =
                physics->Ray(feet + Vector3::Up * 8, -Vector3::Up, 20, LayersNamed({"Ground"}));
            ASSERT_TRUE(ground);
            EXPECT_NEAR(feet.y, ground->point.y, 0.3f) << place.x;
            // Ground isn't enough: it must also be within half a metre of the ways on which one
            // can walk, or the player would be cut off.
            EXPECT_TRUE(Paths::instance->NearestPoint(feet, 0.5f)) << place.x;
        });
        // The next round boards again, and for that the player has to be near the place to which
        // the tank returns.
        ann.game.Do([&] { RigTravel::StandAt(*ZelvorPlayerController::instance, {4, 0, 0}); });
    }
}

TEST_P(VehicleYard, WhoAimsAtTheFloorOfACabinStandsBesideTheTank) {
    if (GetParam() != Story::Gear::Headset)
        GTEST_SKIP() << "At a screen one leaves by a key.";
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    ASSERT_TRUE(rider.LetsGo());
    // The hands are free, and the arc goes steeply down through the cabin's floor. It would end on
    // the ground below the tank.
    ASSERT_TRUE(ann.Plays("aim ~0.5,-4,2 \n" + rider.Teleport()));
    ann.game.Do([&] {
        EXPECT_FALSE(ZelvorPlayerController::instance->isOnVehicle);
        // Half of 3.5 m is 1.75 m, so more than 2 m from the middle line is outside the hull.
        EXPECT_GT(std::abs(tank.transform.PointToLocal(Senses::Feet()).x), 2) << "It is 3.5 m wide.";
    });
}

// One alien stands right before the tank, one close to its side and one well away. First nothing
// moves, so that touching the tank can be told from being run over.
TEST_P(VehicleYard, ATankRunsOverWhoBitesItAndHurtsNobodyWhileItStands) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Vector3 here = PlaceOf(tank);
    const Ref<ZelvorActor> ahead = rider.Dummy(here + Vector3{0, 0, 3.9f}, 80),
                           beside = rider.Dummy(here + Vector3{2.6f, 0, 0}, 80),
                           farAside = rider.Dummy(here + Vector3{5, 0, 2}, 80);
    story.peers.Run(1);
    // Each share is at most 1, so a sum of 2 means that neither has been hurt.
    EXPECT_EQ(ahead->HealthShare() + beside->HealthShare(), 2);
    ASSERT_TRUE(rider.Steers("W", 1));
    EXPECT_TRUE(ahead->IsDead);
    // The one beside the tank is grazed and need not die. The one farther off shows that the harm
    // has a limit.
    EXPECT_LT(beside->HealthShare(), 1);
    EXPECT_EQ(farAside->HealthShare(), 1);
}

// The insect is met twice: once as an enemy that has reached the tank and bitten it, and once in
// the tank's own team, so that it has no wish to be there. In both cases the tank drives at it,
// and it has to give way.
TEST_P(VehicleYard, AFlyerThatIsDrivenAtStaysOutOfTheCabinWhomeverItIsAfter) {
    SceneObject& tank = Named("Tank");
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Ref<ZelvorActor> hull = tank.Get<ZelvorActor>();
    for (const bool bitesTank : {true, false}) {
        SCOPED_TRACE(bitesTank);
        const Ref<TalvecAISystem> flyer = ann.Ask([&] {
            const Vector3 ahead = tank.transform.PointToWorld({0, 0, bitesTank ? 9.0f : 6.0f});
            return network->Create("Insect", ahead, Quaternion::Euler(0, 180, 0))->Get<TalvecAISystem>();
        });
        if (bitesTank)
            ASSERT_TRUE(ann.Sees([&] { return hull->HealthShare() < 1; }, 8));
        else
            ann.game.Do([&] { flyer->teamId = hull->teamId; });
        for (int step = 0; step < 8; ++step) {
            ASSERT_TRUE(rider.Steers("W", 0.1f));
            // Measured from the flyer's own flying part and not from the object's root, as the
            // former is what the driver would see before their eyes.
            const float away = ann.Ask(
                [&] { return Distance(flyer->flyingRoot->transform.Position(), Senses::Eyes().Position()); });
            EXPECT_GT(away, 1.9f) << "That is the windscreen.";
        }
        ann.game.Do([&] { network->Destroy(flyer->object); });
    }
}

// For 1.2 seconds the tank drives at the alien, and then it stands until 6 seconds have passed.
// Keeping the alien out of the cabin must not go so far that it can't bite any more, so both are
// looked at.
TEST_P(VehicleYard, LargeAliensStayOutOfTheCabinOfWhoDrivesAtThemAndStillHurtTheHull) {
    constexpr int StepsOfDrive = 12, Steps = 60;
    SceneObject& tank = Named("Tank");
    ann.game.Do([] { FindByName("Cannon tower")->Destroy(); });
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Ref<ZelvorActor> hull = tank.Get<ZelvorActor>();
    const Vector3 start = PlaceOf(tank);
    for (const char* kind : {"Arthromahre", "ArthromahreBoss", "Reaver"}) {
        SCOPED_TRACE(kind);
        const Ref<SceneObject> alien = ann.Ask([&] {
            tank.transform.SetPosition(start);
            return network->Create(kind, start + Vector3{0, 0, 8}, Quaternion::Euler(0, 180, 0));
        });
        float nearest = 100;
        for (int step = 0; step < Steps; ++step) {
            if (step < StepsOfDrive)
                ASSERT_TRUE(rider.Steers("W", 0.1f));
            else
                story.peers.Run(0.1f);
            ann.game.Do([&] {
                // What the hull has lost while driving is given back. The harm that is asked for
                // at the end has to be done after that, to a tank that stands.
                if (step == StepsOfDrive)
                    hull->CurrentHealth = hull->StartingHealth;
                Skeleton& limbs = *alien->GetBelow<Skeleton>();
                // The nearest of all the bones counts, since a head or a limb can reach into the
                // cabin while the body is well outside.
                for (int bone = 0; bone < std::ssize(limbs.Model().bones); ++bone)
                    nearest = std::min(nearest, Distance(limbs.Position(bone), Senses::Eyes().Position()));
            });
        }
        EXPECT_GT(nearest, 1.7f) << "The windscreen is a metre away, and the last bone has claws.";
        EXPECT_TRUE(ann.Sees([&] { return hull->HealthShare() < 1; }, 6));
        ann.game.Do([&] { network->Destroy(*alien); });
    }
}

// The brute starts 8 m before the tank and is sent to a place 11 m behind it, with the tank on the
// straight line between. It is in the tank's team, so that it has no reason to stop and fight, and
// the player is far off.
TEST_P(VehicleYard, ALargeAlienWalksPastATankThatStandsInItsWay) {
    if (GetParam() != Story::Gear::Mouse)
        GTEST_SKIP() << "Nobody drives.";
    const SceneObject& tank = Named("Tank");
    const Vector3 behind = PlaceOf(tank) - Vector3{0, 0, 5};
    const Ref<TalvecAISystem> brute = ann.Ask([&] {
        FindByName("Cannon tower")->Destroy();
        RigTravel::StandAt(*ZelvorPlayerController::instance, {-36, 0, -30});
        return network->Create("ArthromahreBoss", tank.transform.PointToWorld({0, 0, 8}), {})
            ->Get<TalvecAISystem>();
    });
    ann.game.Do([&] {
        brute->teamId = tank.Get<ZelvorActor>()->teamId;
        brute->TalvecEventsManagerComponent->SetDestinationPosition(behind - Vector3{0, 0, 6});
    });
    // It counts as past once it is 5 m behind the tank's middle. The goal is 6 m farther still, so
    // it doesn't have to have arrived.
    EXPECT_TRUE(ann.Sees([&] { return brute->transform.Position().z < behind.z; }, 16));
}

// The one whom it follows sits in the tank, where it can't go. It must settle beside the hull, and
// not go on pressing against it and being put back.
TEST_P(VehicleYard, ATameBruteStandsStillBesideTheTankThatItFollows) {
    SceneObject& tank = Named("Tank");
    ann.game.Do([] { FindByName("Cannon tower")->Destroy(); });
    ASSERT_NO_FATAL_FAILURE(Boards(tank));
    const Ref<TalvecAISystem> brute = ann.Ask([&] {
        return network->Create("ArthromahreBoss", tank.transform.PointToWorld({1, 0, 8}), {})
            ->Get<TalvecAISystem>();
    });
    ann.game.Do([&] {
        brute->teamId = tank.Get<ZelvorActor>()->teamId;
        brute->isMindControlled = true;
        brute->BehaviorRef = UnitTuning::CurrentBehavior::Companion;
        brute->TalvecEventsManagerComponent->SetFollowerTarget(
            ZelvorPlayerController::instance->myCharacter->object);
    });
    // It gets 4 seconds to find its place. After that it may move by less than a centimetre in
    // each tenth of a second.
    story.peers.Run(4);
    for (int step = 0; step < 10; ++step) {
        const Vector3 before = PlaceOf(brute->object);
        story.peers.Run(0.1f);
        EXPECT_LT(Distance(before, PlaceOf(brute->object)), 0.01f);
    }
}

// For six pairs of a mount and a weapon, a wall is put where the gun points and a post in the way
// of the right barrel alone. Seen from either eye, the sight must cover the place where the shot
// ends: on the post for the right, and on the wall for the left.
TEST_P(VehicleYard, EachBarrelLandsWhereASightLiesAlsoOnWhatBarsItsWay) {
    constexpr float ToWall = 25, ToPost = 7;
    ann.game.Do([] { FindByName("Cannon tower")->Destroy(); });
    struct Case {
        const char* mount;
        WeaponStation::WeaponType weapon;
    };
    using enum WeaponStation::WeaponType;
    for (const Case& it : {Case{"Tank", SoloGun},
                           {"Tank", Missile},
                           {"Walker", SoloGun},
                           {"Ship", SoloGun},
                           {"Tower", SoloGun},
                           {"Gun turret", SoloGun}}) {
        SCOPED_TRACE(std::string(it.mount) + (it.weapon == Missile ? ", missiles" : ""));
        SceneObject& mount = Named(it.mount);
        ann.game.Do([&] {
            const Vector3 beside = mount.transform.Position().Flat() - Vector3{5, 0, 4};
            RigTravel::StandAt(*ZelvorPlayerController::instance, beside);
        });
        ASSERT_TRUE(rider.TeleportsOnto(mount));
        ASSERT_TRUE(rider.TakesHandles(mount));
        WeaponStation& station = *ann.Ask([&] { return mount.GetBelow<WeaponStation>(); });
        const Transform& pivot = station.handles->transform;
        // The weapon is changed first, and then the goal is taken 25 m straight ahead of the
        // handles' pivot, as the gun stands at that moment.
        const Vector3 goal = ann.Ask([&] {
            station.ChangeWeaponType(int(it.weapon));
            return pivot.PointToWorld({0, 0, ToWall});
        });
        ASSERT_TRUE(rider.PointsGunAt(goal));
        ann.game.Do([&] {
            // Both things are turned as the gun is, so that their faces are square to the line of
            // fire.
            const auto raise = [&](const char* name, Vector3 place, Vector3 size) {
                CreateEmpty(name, {.position = place, .rotation = pivot.Rotation()})
                    ->Add<BoxCollider>()
                    ->SetSize(size);
            };
            // Missiles leave from the launcher, and the other weapon from the turret's effects.
            // Both have sockets, and the cast gives the two branches one type.
            const Sockets& barrels =
                it.weapon == Missile ? static_cast<Sockets&>(*station.launcher) : *station.turretController;
            const Vector3 muzzle = barrels.sockets[WeaponStation::Right]->transform.Position();
            raise("Wall", goal, {12, 12, 0.1f});
            // On the line from the right muzzle to the goal, 7 m along it. At 0.2 m wide it leaves
            // the line of the left barrel free.
            raise("Post", muzzle + (goal - muzzle).Normalized() * ToPost, {0.2f, 0.2f, 0.2f});
        });
        for (const Side side : {Side::Right, Side::Left}) {
            ASSERT_TRUE(ann.Plays("wait 0.3"));
            // The sight's place is kept before the shot, as the gun may move when it goes off.
            const Vector3 sight =
                PlaceOf(*station.sights[side == Side::Right ? WeaponStation::Right : WeaponStation::Left]);
            ASSERT_TRUE(ann.Plays("hold " + rider.Trigger(side)));
            std::optional<Vector3> landing;
            for (int frame = 0; frame < 90; ++frame) {
                story.peers.Run(1 / 90.0f);
                ann.game.Do([&] {
                    // Overwritten in every frame in which a shot or a missile exists. When it has
                    // ended, what remains is the last place at which it was seen, which is taken
                    // for where it landed.
                    for (const Ref<TurretShot>& shot : FindAll<TurretShot>())
                        landing = shot->transform.Position();
                    for (const Ref<HomingMissile>& missile : FindAll<HomingMissile>())
                        landing = missile->transform.Position();
                });
                if (frame == 3)
                    ASSERT_TRUE(ann.Plays("release " + rider.Trigger(side)));
            }
            ASSERT_TRUE(landing);
            ann.game.Do([&] {
                // The post is a few metres from the gun and the wall 25, so half of that tells
                // which one was hit. The right barrel must have met the post, and the left must
                // not.
                const bool isBarred = Distance(*landing, pivot.Position()) < ToWall / 2;
                EXPECT_EQ(isBarred, side == Side::Right);
                // The two eyes are 3.2 cm to the left and right of the middle. The post is near
                // enough for them to see it in different directions, so a sight that is right for
                // one eye alone would fail.
                for (const float aside : {-0.032f, 0.032f}) {
                    const Vector3 eye = Senses::Eyes().PointToWorld({aside, 0, 0});
                    EXPECT_LT(Angle(sight - eye, *landing - eye), 0.5f) << (isBarred ? "right" : "left");
                }
            });
        }
        // The next mount looks these up by their names, so none may be left over.
        ann.game.Do([] {
            FindByName("Wall")->Destroy();
            FindByName("Post")->Destroy();
        });
        ASSERT_TRUE(rider.GetsOff());
    }
}

// One long flight in two modes. First the ship rises, meets a cliff, lands, and fires its three
// weapons; then it flies where the gun points and is left by its pilot in the air.
TEST_P(VehicleYard, AShipFliesBothWaysFiresAllItHasAndCrashesWithoutItsPilot) {
    SceneObject& ship = Named("Ship");
    FlightDrive& drive = *ship.Get<FlightDrive>();
    const RideableDropshipVFXController& effects = *ship.Get<RideableDropshipVFXController>();
    ann.game.Do([&] {
        AppSettings::instance->unlockedTech = {2};
        ship.transform.SetPosition({0, 0, -12});
    });
    ASSERT_NO_FATAL_FAILURE(Boards(ship));
    ASSERT_TRUE(rider.Steers("Space", 2.5f));
    EXPECT_FALSE(effects.gearOpened);

    // The place of the handles as the eyes see them. It shouldn't change while the ship flies, so
    // the greatest difference from the first reading is how much the cockpit trembles.
    const auto seatFromEyes = [&] {
        return Senses::Eyes().PointToLocal(ship.Get<VehicleSeats>()->handles->transform.Position());
    };
    const Vector3 still = ann.Ask(seatFromEyes);
    float tremble = 0;
    ASSERT_TRUE(rider.Steers("W", 1));
    ASSERT_TRUE(ann.Sees([&] {
        // This runs again and again until the ship has stopped, and puts the cliff up once, when
        // the ship has passed 30 m. It is made 2 m thick around z = 45, so its near face is at 44.
        tremble = std::max(tremble, Distance(seatFromEyes(), still));
        // As after a turn, it is there from one frame to the next.
        if (ship.transform.Position().z > 30 && !FindByName("Cliff"))
            CreateEmpty("Cliff", {.position = Vector3{0, 30, 45}})->Add<BoxCollider>()->SetSize({30, 60, 2});
        return drive.thrust == 0;
    }));
    story.peers.Run(0.4f);
    EXPECT_LT(tremble, 0.001f);
    // The ship's nose is 8 m before its middle, and so the middle stops at 36.
    EXPECT_NEAR(PlaceOf(ship).z, 44 - 8, 0.3f);

    ann.game.Do([&] { FindByName("Cliff")->Destroy(); });
    ASSERT_TRUE(rider.Steers("LeftControl", 3));
    EXPECT_TRUE(effects.gearOpened);
    const float ground = PlaceOf(ship).y;
    // The ground is looked up below the very place where the ship was stopped, so the test doesn't
    // depend on how high the land is there.
    EXPECT_NEAR(ground, ann.Ask([&] {
        return physics->Ray({0, 9, 36}, -Vector3::Up, 20, LayersNamed({"Ground"}))->point.y;
    }),
                0.1f);
    ASSERT_TRUE(rider.Steers("Space", 0.6f));

    for (const char* weapon : {"Missiles", "Cannon", "Vulcan"}) {
        const Ref<ZelvorActor> alien = rider.Dummy({3, 0, 60}, 40);
        ASSERT_NO_FATAL_FAILURE(Presses(ship, std::string("Panel/Weapons/") + weapon));
        ASSERT_TRUE(rider.PointsGunAt(MiddleOf(alien)));
        ASSERT_TRUE(ann.Plays("tap " + rider.Trigger(Side::Right) + " 0.8"));
        EXPECT_TRUE(alien->IsDead) << weapon;
    }

    ASSERT_NO_FATAL_FAILURE(Presses(ship, "Flying/Spaceship"));
    // In the ship's own space this is to the right, up and ahead. The full turn would bring its
    // nose to 20 / 66.3 = 0.30 in both x and y.
    ASSERT_TRUE(rider.PointsGunAt(ann.Ask([&] { return ship.transform.PointToWorld({20, 20, 60}); })));
    const Quaternion before = ann.Ask([&] { return ship.transform.Rotation(); });
    ASSERT_TRUE(rider.Steers("W", 0.7f));
    // The new heading in the space of the ship as it was before, where x is to the right and y is
    // up. The limits below are about half and a third of the full turn, since 0.7 seconds needn't
    // complete it.
    const Vector3 turned = ann.Ask([&] { return before.Inverse() * ship.transform.Forward(); });
    EXPECT_GT(turned.x, 0.15f);
    EXPECT_GT(turned.y, 0.1f);
    const Ref<ZelvorActor> hull = ship.Get<ZelvorActor>();
    ASSERT_TRUE(rider.GetsOff());
    // The ship was tilted when it was left. The rig must stand upright again, and not keep the
    // tilt.
    EXPECT_NEAR(ann.Ask([] { return ZelvorPlayerController::instance->transform.Up().y; }), 1, 1e-4f);
    EXPECT_TRUE(ann.Sees([&] { return hull->IsDead; }, 12));
    EXPECT_TRUE(ann.Plays("expect health > 0"));
}

// The pilot leaves the ship at a height of 40 m and is put right below it. It has to come down by
// itself, wait above whoever stands there, and finish its landing when the place is free.
TEST_P(VehicleYard, AShipThatIsLeftInTheAirComesDownButNotOnAnybody) {
    SceneObject& ship = Named("Ship");
    ann.game.Do([&] { ship.transform.SetPosition({0, 0, -12}); });
    ASSERT_NO_FATAL_FAILURE(Boards(ship));
    ASSERT_TRUE(rider.Steers("Space", 0.5f));
    ann.game.Do([&] {
        ship.transform.SetPosition({0, 40, -12});
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        rig.GetOffVehicle(rig.myCharacter->id);
        RigTravel::StandAt(rig, {0.5f, 0, -12});
    });
    story.peers.Run(16);
    // It hovers at about 2.8 m, above the head of the one who stands there.
    EXPECT_NEAR(PlaceOf(ship).y, 2.8f, 0.3f) << "Somebody stands there.";
    ann.game.Do([] { RigTravel::StandAt(*ZelvorPlayerController::instance, {8, 0, -12}); });
    story.peers.Run(2);
    EXPECT_NEAR(PlaceOf(ship).y, 0, 0.01f);
    ASSERT_NO_FATAL_FAILURE(Boards(ship));
    // A landing without a pilot isn't a crash, so the hull must be whole.
    EXPECT_EQ(ship.Get<ZelvorActor>()->HealthShare(), 1);
}

TEST_P(VehicleYard, AShipThatHasCreptUpComesDownToo) {
    SceneObject& ship = Named("Ship");
    ASSERT_NO_FATAL_FAILURE(Boards(ship));
    ann.game.Do([&] {
        AppSettings::instance->defaultFlyingMode = FlyingMode::Spaceship;
        // The thrust is set to a trace, as if the pilot had hardly touched it. A ship with so
        // little of it has to land when it is left, and not fly on.
        ship.Get<FlightDrive>()->thrust = 0.05f;
    });
    story.peers.Run(0.5f);
    ann.game.Do([&] {
        ship.transform.SetPosition({0, 30, -12});
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        rig.GetOffVehicle(rig.myCharacter->id);
        RigTravel::StandAt(rig, {8, 0, -12});
    });
    story.peers.Run(6);
    EXPECT_NEAR(PlaceOf(ship).y, 0, 0.01f);
}

TEST_P(VehicleYard, AShipTurnsAsItsPilotTurnsOnFoot) {
    SceneObject& ship = Named("Ship");
    ASSERT_NO_FATAL_FAILURE(Boards(ship));
    ASSERT_TRUE(rider.Steers("Space", 1));
    const auto heading = [&] { return ann.Ask([&] { return ship.transform.Rotation().ToEuler().y; }); };
    const float before = heading();
    float fastest = 0;
    // The script is begun and not waited for, so that the loop below can run the frames one by one
    // while the input is still going on.
    ann.Begins(GetParam() == Story::Gear::Mouse ? "tap D 0.5"
                                                : "stick right 1 0 \n wait 0.35 \n stick right 0 0");
    // These are 180 frames, or 2 seconds, and so the turn goes well beyond the input and is seen
    // to its end.
    for (int frame = 0; frame < 180; ++frame) {
        const float last = heading();
        story.peers.Run(1 / 90.0f);
        fastest = std::max(fastest, heading() - last);
    }
    if (GetParam() == Story::Gear::Mouse) {
        // Less than a degree a frame is less than 90 degrees a second.
        EXPECT_LT(fastest, 1);
    } else {
        EXPECT_NEAR(heading() - before, 20, 0.1f);
        // The step of 20 degrees is spread over at least ten frames, as none of them may turn the
        // ship by 2 or more.
        EXPECT_LT(fastest, 2) << "The pilot's seat, far before the pivot, would leap aside.";
        ASSERT_NO_FATAL_FAILURE(Presses(ship, "Turning/Smooth"));
        const float last = heading();
        ASSERT_TRUE(rider.Steers("D", 0.05f));
        // In the smooth mode a push of 0.05 seconds gives a small turn. A step would have given
        // the whole 20 degrees.
        EXPECT_LT(heading() - last, 1);
    }
}

// The ship is stopped 15 m below the edge, first by rising straight up and then by flying at a
// slant. The second must take away the climb and leave the way ahead.
TEST_P(VehicleYard, NoShipRisesOverTheWallsAroundALevel) {
    constexpr float Edge = 150;
    SceneObject& ship = Named("Ship");
    ASSERT_NO_FATAL_FAILURE(Boards(ship));
    ann.game.Do([&] { ship.transform.SetPosition({0, Edge - 20, -12}); });
    ASSERT_TRUE(rider.Steers("Space", 4));
    EXPECT_NEAR(PlaceOf(ship).y, Edge - 15, 0.1f);
    ASSERT_NO_FATAL_FAILURE(Presses(ship, "Flying/Spaceship"));
    ASSERT_TRUE(rider.PointsGunAt(ann.Ask([&] { return ship.transform.PointToWorld({0, 40, 60}); })));
    ASSERT_TRUE(rider.Steers("W", 1));
    story.peers.Run(12);
    EXPECT_NEAR(PlaceOf(ship).y, Edge - 15, 0.1f);
    // It began at z = -12, so it has gone more than 32 m forward while it was held down.
    EXPECT_GT(PlaceOf(ship).z, 20) << "It should fly on below that.";
}

// The player is put into the nose, 0.6 m from its middle line, as if the ship had landed on them.
// Within a second they must be moved out to the side.
TEST_P(VehicleYard, ALandedShipLetsNobodyStandInItsNose) {
    const Ref<ExtractionShipController> ship = ShipHome();
    const Transform& hull = ship->hull->transform;
    ann.game.Do(
        [&] { ZelvorPlayerController::instance->transform.SetPosition(hull.PointToWorld({0.6f, 0, 4.5f})); });
    story.peers.Run(1);
    EXPECT_GT(ann.Ask([&] { return hull.PointToLocal(Senses::Eyes().Position()).x; }), 1.8f);
}

// The player walks at the ship from 5 m beside it for 2 seconds. The eyes are measured, as these
// are what mustn't get inside.
TEST_P(VehicleYard, NobodyWalksThroughTheSideOfALandedShip) {
    const Ref<ExtractionShipController> ship = ShipHome();
    const Transform& hull = ship->hull->transform;
    ann.game.Do(
        [&] { ZelvorPlayerController::instance->transform.SetPosition(hull.PointToWorld({5, 0, -1})); });
    ASSERT_TRUE(ann.Plays("look 0,1.5,-31"));
    ASSERT_TRUE(
        ann.Plays(GetParam() == Story::Gear::Mouse ? "hold W \n wait 2" : "stick left 0 1 \n wait 2"));
    EXPECT_GT(ann.Ask([&] { return hull.PointToLocal(Senses::Eyes().Position()).x; }), 1.8f);
}

// The hull turns and tilts on its way up. A screen goes along with that, while the rig of a
// headset has to keep its rotation, and both players have to stay inside.
TEST_P(VehicleYard, TheShipHomeTurnsAndTiltsOnlyAScreen) {
    const Ref<ExtractionShipController> ship = ShipHome();
    ann.game.Do([&] { ship->TakeOff(); });
    const auto rig = [] { return ZelvorPlayerController::instance->transform.Rotation(); };
    const auto height = [&] { return ann.Ask([&] { return ship->hull->transform.Position().y; }); };
    ASSERT_TRUE(ann.Sees([&] { return ship->hull->transform.Position().y > 0.01f; }, 3));
    const Quaternion before = ann.Ask(rig);
    float turned = 0;
    for (int i = 0; i < 30; ++i) {
        story.peers.Run(0.2f);
        // The first line is the turn of the heading since take-off, the second the tilt away from
        // upright. The greatest of either is kept, so a tilt that goes back again isn't missed.
        turned = std::max(turned, Angle(before * Vector3::Forward, ann.Ask(rig) * Vector3::Forward));
        turned = std::max(turned, Angle(Vector3::Up, ann.Ask(rig) * Vector3::Up));
    }
    EXPECT_GT(height(), 20);
    ann.game.Do([&] {
        const Transform& hull = ship->hull->transform;
        const Vector3 seat = hull.PointToLocal(Senses::Eyes().Position());
        EXPECT_LT(std::abs(seat.x), 1.8f);
        EXPECT_LT(std::abs(seat.z), 4.6f);
        // Below -0.9 the view is within about 26 degrees of straight back.
        EXPECT_LT(Dot(Senses::Eyes().Forward(), hull.Forward()), -0.9f) << "They look out of the door.";
    });
    if (GetParam() == Story::Gear::Headset)
        EXPECT_LT(turned, 0.1f);
    else
        EXPECT_GT(turned, 90);
}

// The other vehicles are removed, so that the biter has the ship alone to go for. It bites the
// hull on the ground, and can do nothing more once the ship has risen.
TEST_P(VehicleYard, BitersGoForTheHullAndNotItsRiderAndCantReachItInTheAir) {
    SceneObject& ship = Named("Ship");
    for (const char* other : {"Tank", "Walker", "Tower", "Cannon tower", "Gun turret"})
        ann.game.Do([&] { FindByName(other)->Destroy(); });
    ASSERT_NO_FATAL_FAILURE(Boards(ship));
    const Vector3 nose = PlaceOf(ship) + Vector3{0, 0, 11};
    ann.game.Do([&] { network->Create("BugModel2AI", nose, Quaternion::Euler(0, 180, 0)); });
    const ZelvorActor& hull = *ship.Get<ZelvorActor>();
    ASSERT_TRUE(ann.Sees([&] { return hull.HealthShare() < 1; }, 8));
    ASSERT_TRUE(rider.Steers("Space", 2));
    // Read only after the climb, so that a bite on the way up doesn't count.
    const int health = hull.CurrentHealth;
    story.peers.Run(4);
    EXPECT_EQ(hull.CurrentHealth, health);
}

using InAMatch = testing::TestWithParam<Story::Gear>;
INSTANTIATE_TEST_SUITE_P(Vehicles, InAMatch, testing::Values(Story::Gear::Mouse, Story::Gear::Headset),
                         NameOfGear);

// Nothing is placed by hand here: the match, the tower, the mech, its cockpit and a turret come
// out of the menus. The driver uses the menu twice while aboard, and has to have the handles back
// each time.
TEST_P(InAMatch, AMechAndItsCockpitAreBoughtFromTheMenuAndATowerIsBuilt) {
    Story story;
    Story::Player& ann = story.Add("Ann", GetParam());
    ann.game.Do([] {
        AppSettings::instance->totalExpPoints = 50000;
        AppSettings::instance->UnlimitedResources = true;
    });
    // Lines that begin with a kind of gear are meant for that one alone, so one script serves
    // both. The counts make sure that a thing stands before the next is bought.
    ASSERT_TRUE(ann.Plays(R"(
        press "Custom game"
        press Right/Play
        until scene is Desert
        until health > 0
        wait 1
        look 0,1.7,40
        mouse: tap E
        headset: hand left -0.12,-0.25,0.38 -30,20,0
        headset: tap RightLower
        press "Tower card"
        click -5,0,4
        until count Tower is 1
        press "Mech card"
        click 5,0,5
        until count Mech is 1)"));
    SceneObject& mech = *ann.Ask([] { return FindByName("Mech(Clone)"); });
    // The upgrade is shortened so that it ends within the half second that the script waits after
    // buying it. The research has to be complete before that, as the cockpit depends on it.
    mech.Get<UpgradeController>()->upgrades.at(0).seconsToUpgrade = 0.2f;
    ann.game.Do([] { AskMatch::CompleteResearch(Research::MechCockpit, {}, 0, ""); });
    ASSERT_TRUE(ann.Plays(R"(
        click Mech
        press Actions/Upgrade
        press "Mech cockpit"
        wait 0.5
        mouse: tap E
        headset: tap RightLower)"));

    Riding rider(story, ann);
    ASSERT_TRUE(rider.TeleportsOnto(mech));
    ASSERT_TRUE(rider.TakesHandles(mech));
    // The menu takes the hands off the handles, and puts them back.
    ASSERT_TRUE(
        ann.Plays("mouse: tap E \n mouse: tap E \n headset: tap RightLower \n headset: tap RightLower"));
    EXPECT_TRUE(mech.GetBelow<GunHandles>()->IsHeldByBoth());
    // Also a driver may build.
    ASSERT_TRUE(ann.Plays(R"(
        mouse: tap E
        headset: tap RightLower
        press "Turret card"
        wait 0.5
        click 2,0,12
        until count Turret is 1
        mouse: tap E
        headset: tap RightLower
        wait 0.5)"));
    EXPECT_TRUE(mech.GetBelow<GunHandles>()->IsHeldByBoth());
    ASSERT_TRUE(rider.LetsGo());
    // Off the handles, the driver has to be able to teleport again, even after the menu has taken
    // the hands off and put them back.
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->teleportEnabled; }));
}

// Every vehicle gets a story of its own, so that the supply starts from the same state and nothing
// of the last one is in the way.
TEST(GodsVehicles, EachIsPlacedAndDrivenAndGivesItsSupplyBack) {
    for (const auto& [title, name] : {std::pair{"RideableTank", "RideableTank"},
                                      {"RideableWalker", "RideableWalker"},
                                      {"Dropship", "RideableDropship"}}) {
        SCOPED_TRACE(title);
        Story story;
        Story::Player& ann = InDesert(story);
        story.peers.Run(1);
        ann.game.Do([&] {
            AppSettings::instance->UnlimitedResources = true;
            // All the sheets are searched, as the test doesn't know on which of them the button
            // is. The title on it can differ from the name of what it makes, hence the pairs
            // above.
            for (const SettingsSheet& sheet : GodSheets())
                if (const Setting* button = FindIn(sheet.settings, &Setting::title, std::string(title)))
                    button->press();
        });
        ASSERT_TRUE(ann.Plays("click 0,0,8 \n wait 3 \n tap E"));
        const Ref<SceneObject> vehicle = ann.Ask([&] { return FindByName(name + std::string("(Clone)")); });
        ASSERT_TRUE(vehicle);
        const auto supply = [&] {
            return ann.Ask([] { return ZelvorPlayerController::instance->currentSupply; });
        };
        const auto place = [&] { return ann.Ask([&] { return vehicle->transform.Position(); }); };
        EXPECT_GT(supply(), 0);

        Riding rider(story, ann);
        ASSERT_TRUE(rider.TeleportsOnto(*vehicle));
        ASSERT_TRUE(rider.TakesHandles(*vehicle));
        const Vector3 before = place();
        // A vehicle that flies is tried by rising, and one on the ground by driving ahead. Either
        // has to bring it more than 1 m from its place.
        ASSERT_TRUE(rider.Steers(vehicle->Get<FlightDrive>() ? "Space" : "W", 0.8f));
        EXPECT_GT(Distance(place(), before), 1);
        ann.game.Do([&] {
            vehicle->Get<ZelvorActor>()->TakeDamage(9999, DamageType::Explosive, 0, vehicle, vehicle);
        });
        // With the vehicle destroyed, the supply that it took up has to be free again.
        EXPECT_EQ(supply(), 0);
    }
}

// The gun points from the hands through its pivot. That gives no direction when they are at the
// pivot, and a wild one when they are almost beside it, so both cases are tried after an ordinary
// aim.
TEST(MannedGuns, HandsAtThePivotOrTooFarRoundKeepTheLastAim) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "gallery/vehicles");
    Riding rider(story, ann);
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 0.7"));
    SceneObject& tower = *ann.Ask([] { return FindByName("Tower"); });
    ASSERT_TRUE(rider.TeleportsOnto(tower));
    const GunHandles& gun = *tower.GetBelow<GunHandles>();
    const auto above = [&](const Ref<GunHandle>& handle) {
        return Riding::Words(ann.Ask([&] { return handle->transform.Position() + Vector3::Up * 0.1f; }));
    };
    // The hands close 0.1 m above the handles and not on them. The gun must still point level, so
    // this distance mustn't be taken for an aim.
    ASSERT_TRUE(ann.Plays("reach " + above(gun.leftHandle) + " left \n reach " + above(gun.rightHandle) +
                          " right \n wait 0.2 \n tap LeftGrip \n tap RightGrip \n wait 0.1"));
    ASSERT_TRUE(gun.IsHeldByBoth());
    EXPECT_NEAR(gun.AimDirection().y, 0, 0.05f) << "Nobody takes them exactly where they are.";
    ASSERT_TRUE(rider.LetsGo());
    ASSERT_TRUE(rider.TakesHandles(tower));
    // Brings both hands to one point in the gun's own space and returns the heading in degrees,
    // which is positive to the right.
    const auto headingWithHandsAt = [&](Vector3 place) {
        const std::string point = Riding::Words(ann.Ask([&] { return gun.transform.PointToWorld(place); }));
        EXPECT_TRUE(ann.Plays("reach " + point + " left \n reach " + point + " right"));
        return ann.Ask([&] { return SignedAngle(Vector3::Forward, gun.AimDirection().Flat(), Vector3::Up); });
    };
    // Hands 0.3 m to the left and 0.3 m behind the pivot point the gun just as far to the right as
    // ahead, which is 45 degrees.
    EXPECT_NEAR(headingWithHandsAt({-0.3f, 0, -0.3f}), 45, 1);
    // At the pivot itself the hands give no direction, and the 45 degrees of the last aim remain.
    EXPECT_NEAR(headingWithHandsAt({0, 0, 0}), 45, 1);
    // Taken as it is, this place would turn the gun by about 87 degrees, as 0.4 m to the left is
    // twenty times the 0.02 m behind. It must stay well below that.
    EXPECT_LT(headingWithHandsAt({-0.4f, 0, -0.02f}), 75);

    // The player steps back 1.6 m without opening the hands. The handles have to be let go for
    // them, as the hands are then out of reach.
    ASSERT_TRUE(ann.Plays("head 0,1.7,-1.6 \n wait 0.1"));
    EXPECT_FALSE(gun.IsHeld());
    ASSERT_TRUE(ann.Plays("head 0,1.7,0"));
    ASSERT_TRUE(rider.GetsOff());
    EXPECT_LT(ann.Ask(Senses::Feet).y, 1);
}

}  // namespace

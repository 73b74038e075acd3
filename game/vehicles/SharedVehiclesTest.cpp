/*
 * Lets several networked players share one vehicle and checks that their worlds agree about it. A
 * test has one player make a vehicle, lets riders board, steer, shoot or leave through their own
 * peers, passes time for the messages, and then compares the copies that the peers hold. A vehicle
 * goes by its actor id, because every peer has an object of its own for it. Players are told apart
 * by number: Ann, who hosts, is 1 and Bob is 2, which the expected seats and owners rely on.
 */
#include <gmock/gmock.h>

#include "engine/animation/Skeleton.h"
#include "engine/effects/Particles.h"
#include "engine/paths/Agent.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/rewards/DropshipLandFXController.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/effects/weather/SandEffectController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/units/testing/Riding.h"
#include "game/vehicles/RideableMechController.h"
#include "game/vehicles/driving/FlightDrive.h"
#include "game/vehicles/ships/ExtractionShipController.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"
#include "game/vehicles/ships/ShipExplosionDetection.h"

namespace {

class SharedVehicles : public testing::Test {
protected:
    // This body runs after the members are built, so both players have joined before messages are
    // delayed and lost. From then on a change on one peer needs some time before another can be
    // asked about it.
    SharedVehicles() { story.peers.Weather() = {.delay = 0.05f, .loss = 0.05f}; }

    // Hands out the id and not the object, since the object belongs to the owner's world alone.
    // The half second lets the others get their copies; Of() follows what it finds without a
    // check, so an id asked for too early would fail there.
    int Make(Story::Player& owner, const std::string& name, Vector3 place, OwnedBy by = OwnedBy::Me) {
        const int id =
            owner.Ask([&] { return network->Create(name, place, {}, by)->Get<ZelvorActor>()->id; });
        story.peers.Run(0.5f);
        return id;
    }
    // Looks the id up inside the given player's game, so the same id leads to a different object
    // for Ann and for Bob. Inactive parts are included because some are meant to be found switched
    // off, such as the teleport point of a ship that has not landed.
    template <class T = ZelvorActor>
    static T& Of(Story::Player& player, int id) {
        return *player.Ask([&] { return ZelvorActor::Find(id)->object.GetBelow<T>(Inactive::Include); });
    }
    /// The players' numbers, the driver's first; 0 for a free seat.
    static std::vector<int> Seated(Story::Player& player, int id) {
        // Needs a vehicle with at least two passenger seats. Bob driving with Ann in the second
        // passenger seat would read {2, 0, 1}.
        const VehicleSeats& seats = Of<VehicleSeats>(player, id);
        return player.Ask([&] {
            std::vector<int> players;
            for (const auto& seat : {seats.driverSeat, seats.passengersSeat[0], seats.passengersSeat[1]})
                players.push_back(seat.seatedActor ? seat.seatedActor->ownerId : 0);
            return players;
        });
    }
    // Takes the player's game away without any goodbye to the vehicle. The second afterwards lets
    // the others notice; the player may not be asked anything from then on.
    void Disconnect(Story::Player& player) {
        story.peers.Remove(player.game);
        story.peers.Run(1);
    }

    // The order of these members counts: the story comes first, Ann hosts before Bob can join her,
    // and the riders are built from both.
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    Riding annRides{story, ann}, bobRides{story, bob};
};

TEST_F(SharedVehicles, TwoBoardAtOnceAThirdComesInFlightAndThePilotDropsOutFiring) {
    const int ship = Make(ann, "RideableDropship", {-2, 0, 6}, OwnedBy::Room);
    const int target = Make(ann, "WarpGate", {-2, 0, 30});
    ann.game.Do([&] { Of(ann, target).ChangeTeams(ZelvorActor::AlienTeam); });
    ASSERT_TRUE(annRides.AimsArcAt(Of(ann, ship).object));
    ASSERT_TRUE(bobRides.AimsArcAt(Of(bob, ship).object));
    // Bob's teleport is only started, not waited for, so that his request and Ann's are under way
    // together.
    bob.Begins(bobRides.Teleport());
    ASSERT_TRUE(ann.Plays(annRides.Teleport()));
    story.peers.Run(0.6f);
    const std::vector<int> seated = Seated(ann, ship);
    // Which request wins is left open. The winner drives and the other gets the first passenger
    // seat, so with Bob first it is {2, 1, 0}; both peers have to tell the same story.
    ASSERT_THAT(seated, testing::AnyOf(std::vector{1, 2, 0}, std::vector{2, 1, 0}));
    EXPECT_EQ(Seated(bob, ship), seated);

    Riding& pilot = seated[0] == 1 ? annRides : bobRides;
    Story::Player& passenger = seated[0] == 1 ? bob : ann;
    ASSERT_TRUE(pilot.TakesHandles(Of(pilot.player, ship).object));
    ASSERT_TRUE(pilot.Steers("Space", 2.5f));
    // Cat comes when everybody is seated and the ship is in the air, so she has heard none of the
    // calls that brought this about and must be told how things stand.
    Story::Player& cat = story.Join("Cat", "Ann");
    story.peers.Run(1);
    EXPECT_EQ(Seated(cat, ship), seated);
    const auto& effects = Of<RideableDropshipVFXController>(cat, ship);
    EXPECT_TRUE(effects.enginesActivated && !effects.gearOpened);
    const VehicleSeats& seats = Of<VehicleSeats>(cat, ship);
    cat.game.Do([&] {
        // The driver's avatar is hidden on other peers and the passenger's is not. The passenger
        // has to sit within a centimetre of the seat even in flight, which holds because remote
        // riders are put on their seats every frame.
        EXPECT_FALSE(seats.Driver()->object.Get<VisualStatus>()->avatar->IsActive());
        const VehicleSeats::VehicleSeat& seat = seats.passengersSeat[0];
        EXPECT_TRUE(seat.seatedActor->object.Get<VisualStatus>()->avatar->IsActive());
        EXPECT_GT(seat.seatPosition->transform.Position().y, 14);
        EXPECT_LT(Distance(seat.seatedActor->transform.Position(), seat.seatPosition->transform.Position()),
                  0.01f);
    });

    // Counted on the pilot's peer alone. The damage on all three peers must equal this count times
    // the damage of one shot, so a hit that each peer added for itself would show at once.
    int shots = 0;
    pilot.player.game.Do(
        [&] { Of<TurretEffectsController>(pilot.player, ship).Fired.Listen([&] { ++shots; }); });
    ASSERT_TRUE(pilot.PointsGunAt({-2, 1, 30}));
    ASSERT_TRUE(pilot.player.Plays("tap MouseLeft 1 \n wait 1.5"));
    for (Story::Player* player : {&ann, &bob, &cat})
        EXPECT_EQ(Of(*player, target).StartingHealth - Of(*player, target).CurrentHealth,
                  shots * Of<WeaponStation>(cat, ship).vulcanDamage);

    // The button is still held when the pilot vanishes, so no peer gets a release from him. The
    // gun must fall silent all the same, the driver's seat come free, and the passenger keep his
    // own.
    ASSERT_TRUE(pilot.player.Plays("hold MouseLeft \n wait 0.6"));
    EXPECT_TRUE(Of<WeaponStation>(cat, ship).IsFiring());
    Disconnect(pilot.player);
    story.peers.Run(1.5f);
    for (Story::Player* player : {&passenger, &cat}) {
        EXPECT_FALSE(Of<TurretEffectsController>(*player, ship).IsFiring());
        EXPECT_EQ(Seated(*player, ship), (std::vector{0, seated[1], 0}));
        EXPECT_EQ(Of(*player, ship).HealthShare(), 1);
        EXPECT_EQ(Of(*player, target).CurrentHealth, Of(cat, target).CurrentHealth);
    }
}

// Bob boards first and so becomes the driver, and the ship, which Ann made, passes into his
// ownership with that seat.
TEST_F(SharedVehicles, APassengerWhoJumpsLeavesTheShipFlyingAndNobodySpeaksForAnother) {
    const int ship = Make(ann, "RideableDropship", {-2, 0, 6});
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, ship).object));
    ASSERT_TRUE(annRides.TeleportsOnto(Of(ann, ship).object));
    ASSERT_TRUE(bobRides.TakesHandles(Of(bob, ship).object));
    EXPECT_EQ(Of(ann, ship).ownerId, 2);

    const int bobs = bob.Ask([] { return ZelvorCharacter::Local()->id; });
    // Ann now speaks for others. Her call to put Bob off is ignored, as she owns neither his
    // character nor the ship any longer. The calls to fire name Bob, herself, who is not at the
    // gun, and an id that belongs to nobody.
    ann.game.Do([&] {
        NetworkView& view = *NetworkView::Find(ship);
        view.Call(To::Others, "GetOffVehicleNetworked", {bobs});
        for (const int gunner : {bobs, ZelvorCharacter::Local()->id, 12345})
            view.Call(To::Others, "CannonFireNetworked",
                      {gunner, WeaponStation::WeaponType::Vulcan, true, true});
    });
    ASSERT_TRUE(bobRides.Steers("Space", 1.5f));
    EXPECT_FALSE(Of<WeaponStation>(bob, ship).IsFiring());
    ASSERT_TRUE(bobRides.Steers("W", 0.25f));
    ASSERT_TRUE(annRides.GetsOff());
    // Long enough for a ship without a pilot to show itself. Bob is still at the handles, so the
    // thrust he gave must be seen on Ann's peer, and her seat alone is empty.
    story.peers.Run(4.5f);
    EXPECT_GT(Of<FlightDrive>(ann, ship).thrust, 0.1f);
    for (Story::Player* player : {&ann, &bob}) {
        EXPECT_EQ(Seated(*player, ship), (std::vector{2, 0, 0}));
        EXPECT_EQ(Of(*player, ship).HealthShare(), 1);
    }
}

TEST_F(SharedVehicles, AGuestSeesNoLimbsOfWhomHeDrivesAtInHisCabin) {
    for (Story::Player* player : {&ann, &bob})
        player->game.Do([] { AppSettings::instance->gameState = GameState::GameInProgress; });
    const int tank = Make(ann, "RideableTank", {-2, 0, 6}, OwnedBy::Room);
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, tank).object));
    ASSERT_TRUE(bobRides.TakesHandles(Of(bob, tank).object));
    Skeleton& limbs = Of<Skeleton>(bob, Make(ann, "Arthromahre", {-2, 0, 15}, OwnedBy::Room));
    // Twelve steps of a tenth of a second drive the tank at the creature for 1.2 seconds. Every
    // bone is measured after each step, since a limb might reach into the cabin for a moment and
    // be gone at the end.
    for (int step = 0; step < 12; ++step) {
        ASSERT_TRUE(bobRides.Steers("W", 0.1f));
        bob.game.Do([&] {
            for (int bone = 0; bone < std::ssize(limbs.Model().bones); ++bone)
                EXPECT_GT(Distance(limbs.Position(bone), Senses::Eyes().Position()), 1.6f) << step;
        });
    }
}

TEST_F(SharedVehicles, ATanksShotRocksItsHullForOthersAndItsCabinForTheGunnerWhoseAimIsSteady) {
    const int tank = Make(ann, "RideableTank", {-2, 0, 6}, OwnedBy::Room);
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, tank).object));
    ASSERT_TRUE(bobRides.TakesHandles(Of(bob, tank).object));
    // Reads a named part in the given player's world. The hull is watched through Ann, who stands
    // outside, and the cabin through Bob, who sits in it.
    const auto turnOf = [&](Story::Player& player, const char* part) {
        return player.Ask([&] { return Of(player, tank).object.FindChild(part)->transform.Rotation(); });
    };
    const auto aim = [&] { return bob.Ask([&] { return Of<GunHandles>(bob, tank).AimDirection(); }); };
    const auto eyes = [&] { return bob.Ask([] { return Senses::Eyes().Position(); }); };
    const Quaternion hull = turnOf(ann, "Body"), cabin = turnOf(bob, "Cockpit/Inside");
    // Taken before the shot, as the measure for every frame after it.
    const Vector3 aimed = aim(), seated = eyes();
    float hullRocked = 0, cabinRocked = 0;
    bob.Begins("tap MouseLeft");
    // 45 frames of 1/90 second are the half second in which the shot rocks the tank. The greatest
    // turn is kept, because hull and cabin swing back; aim and eyes must hold still in each single
    // frame.
    for (int frame = 0; frame < 45; ++frame) {
        story.peers.Run(1 / 90.0f);
        hullRocked = std::max(hullRocked, Angle(turnOf(ann, "Body"), hull));
        cabinRocked = std::max(cabinRocked, Angle(turnOf(bob, "Cockpit/Inside"), cabin));
        ASSERT_LT(Angle(aim(), aimed), 0.01f);
        ASSERT_LT(Distance(eyes(), seated), 0.001f);
    }
    EXPECT_GT(hullRocked, 1.5f);
    EXPECT_GT(cabinRocked, 0.8f);
    // Two seconds later hull and cabin must be back where they were, or shots would add up to a
    // lasting tilt.
    story.peers.Run(2);
    EXPECT_LT(Angle(turnOf(ann, "Body"), hull), 0.05f);
    EXPECT_LT(Angle(turnOf(bob, "Cockpit/Inside"), cabin), 0.05f);
}

TEST_F(SharedVehicles, ACrashHurtsOnceAndKillsWhoStaysAboard) {
    const int ship = Make(ann, "RideableDropship", {-2, 0, 6}), target = Make(ann, "WarpGate", {2, 0, 8});
    // The gate changes sides so that the blast of Ann's ship can hurt it.
    ann.game.Do([&] { Of(ann, target).ChangeTeams(ZelvorActor::AlienTeam); });
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, ship).object));
    story.peers.Run(0.3f);
    // Both peers report the crash, as each may notice it for itself. The gate may lose 272 once;
    // counted for both reports it would be 544.
    for (Story::Player* player : {&ann, &bob})
        player->game.Do([&] { Of<ShipExplosionDetection>(*player, ship).Explode(); });
    story.peers.Run(0.7f);
    for (Story::Player* player : {&ann, &bob}) {
        EXPECT_TRUE(Of(*player, ship).IsDead);
        EXPECT_EQ(Of(*player, target).StartingHealth - Of(*player, target).CurrentHealth, 272);
    }
    // Bob has not left his seat, and the death of the ship is the death of its rider.
    EXPECT_TRUE(bob.Plays("expect health < 1"));
}

// Bob makes this mech and also drives it, so his leaving takes away pilot and owner at once.
TEST_F(SharedVehicles, APilotedMechTurnsForAllAndFightsOnWhenItsPilotIsGone) {
    const int mech = Make(bob, "Mech", {0, 0, 6});
    for (Story::Player* player : {&ann, &bob})
        player->game.Do([&] { Of<RideableMechController>(*player, mech).SetMechAsRideable(); });
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, mech).object));
    ASSERT_TRUE(bobRides.TakesHandles(Of(bob, mech).object));
    // It has looked about meanwhile.
    bob.game.Do([&] { Of(bob, mech).transform.SetRotation(Quaternion::Identity); });
    ASSERT_TRUE(bobRides.Steers("A", 0.5f));
    ASSERT_TRUE(bobRides.Steers("W", 1));
    story.peers.Run(0.7f);
    // A point 5 ahead of the mech. From x = 0 a turn on the spot could bring it to -5 at the
    // furthest, so going beyond that takes both the turn and the walk.
    const auto nose = [&](Story::Player& player) {
        return player.Ask([&] { return Of(player, mech).transform.PointToWorld({0, 0, 5}); });
    };
    EXPECT_LT(nose(bob).x, -5);
    EXPECT_LT(Distance(nose(ann), nose(bob)), 0.1f);
    Disconnect(bob);
    // With Bob gone the unit must be free for its own mind again on Ann's peer, with its agent
    // standing on the ground, from where it can find paths.
    const TalvecAISystem& unit = Of<TalvecAISystem>(ann, mech);
    EXPECT_FALSE(unit.isPosessed);
    EXPECT_TRUE(ann.Ask([&] { return unit.m_NavMeshAgent->IsOnGround(); }));
}

TEST_F(SharedVehicles, InADeathmatchATankServesAnybodyButAMechItsOwner) {
    for (Story::Player* player : {&ann, &bob})
        player->game.Do([] { AppSettings::instance->gameType = GameType::DeathMatch; });
    const int mech = Make(bob, "Mech", {0, 0, 6}), tank = Make(bob, "RideableTank", {10, 0, 6});
    for (Story::Player* player : {&ann, &bob})
        player->game.Do([&] { Of<RideableMechController>(*player, mech).SetMechAsRideable(); });
    // Asked on Ann's peer; 0 stands for nobody at the handles.
    const auto driver = [&](int id) {
        const Ref<ZelvorCharacter> seated = Of<VehicleSeats>(ann, id).Driver();
        return seated ? seated->ownerId : 0;
    };
    // The teleport itself succeeds, since the rig goes along before the owner has answered. The
    // refusal comes afterwards and leaves the seat free, so Ann can go on to the tank.
    ASSERT_TRUE(annRides.TeleportsOnto(Of(ann, mech).object));
    EXPECT_EQ(driver(mech), 0);
    ASSERT_TRUE(annRides.TeleportsOnto(Of(ann, tank).object));
    EXPECT_EQ(driver(tank), 1);
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, mech).object));
    EXPECT_EQ(driver(mech), 2);
}

TEST_F(SharedVehicles, AGuestsCannonIsSeenToTurnAndIsAWallAgainWhenTheGuestIsGone) {
    // The tower stays Ann's throughout, even while Bob turns its gun: the ownership of the
    // structure and the hold on the gun are separate things.
    const int tower = Make(ann, "Tower", {0, 0, 6});
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, tower).object));
    ASSERT_TRUE(bobRides.TakesHandles(Of(bob, tower).object));
    // Seen from the foot of the tower this lies at (100, 6.5, 100). That is nearly (1, 0, 1), with
    // a rise of about 2.6 degrees, which the tolerance of 3 leaves room for.
    ASSERT_TRUE(bobRides.PointsGunAt({100, 6.5f, 106}));
    story.peers.Run(1);
    const GunHandles& gun = Of<GunHandles>(ann, tower);
    EXPECT_LT(ann.Ask([&] { return Angle(gun.AimDirection(), {1, 0, 1}); }), 3);
    EXPECT_EQ(Of<ZelvorStructure>(ann, tower).structureType, ZelvorStructure::StructureType::Turret);
    EXPECT_EQ(Of(ann, tower).ownerId, 1);
    // Bob is gone without letting go of the handles. The tower has to turn from a turret back into
    // a wall, and the gun has to be Ann's again.
    Disconnect(bob);
    EXPECT_EQ(Of<ZelvorStructure>(ann, tower).structureType, ZelvorStructure::StructureType::Wall);
    EXPECT_TRUE(ann.Ask([&] { return gun.IsMine(); }));
}

TEST_F(SharedVehicles, WhoTakesACannonLastHasItAlone) {
    const int tower = Make(ann, "Tower", {0, 0, 6});
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, tower).object));
    ASSERT_TRUE(annRides.TeleportsOnto(Of(ann, tower).object));
    // Two rounds with the roles exchanged: Ann takes the gun from Bob, then Bob from Ann. This way
    // the owner of the tower is once the one who takes and once the one who loses.
    for (const auto& [last, first] : {std::pair{&annRides, &bobRides}, {&bobRides, &annRides}}) {
        ASSERT_TRUE(first->TakesHandles(Of(first->player, tower).object));
        story.peers.Run(0.5f);
        ASSERT_TRUE(last->TakesHandles(Of(last->player, tower).object));
        story.peers.Run(0.5f);
        EXPECT_FALSE(Of<GunHandles>(first->player, tower).IsHeld());
        EXPECT_TRUE(Of<GunHandles>(last->player, tower).IsHeldByBoth());
        ASSERT_TRUE(last->PointsGunAt({100, 6.5f, 106}));
        story.peers.Run(1);
        // Both peers must see the gun follow the last one to take it, including the peer of the
        // one who lost it.
        for (Story::Player* player : {&ann, &bob}) {
            const GunHandles& gun = Of<GunHandles>(*player, tower);
            EXPECT_LT(player->Ask([&] { return Angle(gun.AimDirection(), {1, 0, 1}); }), 3);
            EXPECT_EQ(Of<ZelvorStructure>(*player, tower).structureType,
                      ZelvorStructure::StructureType::Turret);
        }
        // Leaves the gun free, so that the next round begins like the first.
        ASSERT_TRUE(last->LetsGo());
        story.peers.Run(0.5f);
    }
}

TEST_F(SharedVehicles, TheExtractionShipLandsWithoutItsMakerAndSeatsOnlyPassengers) {
    // Made for the room and not for Ann, so that the ship outlives her leaving in the middle of
    // the approach.
    const int ship = Make(ann, "ExtractionShip", {0, 0, 10}, OwnedBy::Room);
    Of<ExtractionShipController>(bob, ship).arrivalSeconds = 5;
    // Fetched before the landing, so that the same particles can be watched from the first dust to
    // the last.
    const Particles& sand = *bob.Ask(
        [&] { return Of<DropshipLandFXController>(bob, ship).sandEffects.at(0)->object.Get<Particles>(); });
    // Nobody can board while the ship is under way.
    EXPECT_FALSE(Of<TeleportSnapPoint>(bob, ship).object.IsActive());
    Disconnect(ann);
    EXPECT_TRUE(bob.Sees([&] { return sand.IsEmitting(); }, 4));
    const auto& effects = Of<RideableDropshipVFXController>(bob, ship);
    ASSERT_TRUE(bob.Sees([&] { return effects.doorOpened; }, 3));
    EXPECT_TRUE(bob.Sees([&] { return !sand.IsEmitting(); }, 3));
    ASSERT_TRUE(bobRides.TeleportsOnto(Of(bob, ship).object));
    // The first seat stays empty although Bob came first, because this ship gives out passenger
    // seats alone.
    EXPECT_EQ(Seated(bob, ship), (std::vector{0, 2, 0}));
}

}  // namespace

/*
 * Runs the games of several players side by side and checks that what one does with a weapon comes
 * out alike for the others. Most tests share a setting in which Ann hosts and Bob acts: they arm
 * him, put an alien before him, play a script and compare the state in each game. Every game has
 * its own objects, so actors are passed between them by id and looked up anew in the current game.
 * Messages take time to arrive, which is why readings follow a run of the peers or wait through
 * Sees.
 */
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/paths/Agent.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/effects/AllySwitcher.h"
#include "game/actors/effects/StuntStateManager.h"
#include "game/player/PersonalInventoryController.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/arrows/AK2Controller.h"
#include "game/weapons/arrows/VRArrow.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/effects/FireBurn.h"
#include "game/weapons/effects/IceParalyzer.h"
#include "game/weapons/effects/Icicle.h"
#include "game/weapons/explosives/ProximityBomb.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/force/GravityGrabbable.h"
#include "game/weapons/force/GravityGunController.h"
#include "game/weapons/melee/EnergyBlade.h"
#include "game/weapons/melee/EnergyBladeDamager.h"

namespace {

/// Three in the desert, a tenth of a second apart. Bob, who is not the master, has the weapons.
class SharedArsenal : public testing::Test {
protected:
    // The members below are made before this body runs, so all three are already in the room when
    // the delay is set.
    SharedArsenal() {
        story.peers.Weather() = {.delay = 0.05f};
        bob.game.Do([] { AppSettings::instance->unlockedTech = {13}; });
        // A fatal assertion cannot stand in a constructor, hence EXPECT.
        EXPECT_TRUE(bob.Plays("wait 1 \n walk -3,0,-1.5 0.5 \n look -30,1.7,-5"));
    }

    // Leaves the player with this one weapon. The loadout has to be set before the reset, and the
    // wait lets the weapon appear before a script uses it.
    static void Arm(Story::Player& player, const std::string& weapon) {
        player.game.Do([&] {
            AppSettings::instance->initialLoadout = {{weapon, SlotPositions::RightBottom}};
            ZelvorPlayerController::instance->inventoryController->ResetInventory();
        });
        EXPECT_TRUE(player.Plays("wait 0.7"));
    }
    Vector3 BeforeBob(float metres) {
        return bob.Ask(
            [&] { return ZelvorPlayerController::instance->transform.PointToWorld({0, 0, metres}); });
    }
    /// In the place of the one before.
    void PutAlien(float metres) {
        // Asked of Bob before Ann's game is entered, since the place depends on his rig.
        const Vector3 place = BeforeBob(metres);
        ann.game.Do([&] {
            // With the old alien gone, a script that looks at BugModel2AI has just one to find.
            if (Alien())
                Alien()->object.Destroy();
            ZelvorActor& made = *network->Create("BugModel2AI", place, {}, OwnedBy::Room)->Get<ZelvorActor>();
            // Far more than a weapon here takes, so the alien survives and 10000 minus its health
            // is the damage done.
            made.CurrentHealth = made.StartingHealth = 10000;
            // The health was changed in Ann's game alone; this passes it on to the others.
            made.ShareState();
            alien = made.id;
        });
        story.peers.Run(0.3f);
    }
    /// In the current game.
    Ref<ZelvorActor> Alien() const { return ZelvorActor::Find(alien); }
    // The condition runs in each game in turn, so it must look up its objects there and not hold
    // on to those of one player. The first who does not see it ends the check.
    [[nodiscard]] bool AllSee(const std::function<bool()>& condition, float seconds = 1) {
        return ann.Sees(condition, seconds) && bob.Sees(condition, seconds) && cid.Sees(condition, seconds);
    }

    Story story;
    // Members are made in this order: the story first, then the host, then those who join her by
    // name.
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    Story::Player& cid = story.Join("Cid", "Ann");
    int alien = 0;
};

/// What one use of a weapon costs who stands so many metres before it.
struct Use {
    const char* weapon;
    float metres;
    const char* script;
    // Both limits are allowed values. Where they are equal, the weapon does a fixed damage and a
    // hit counted twice is sure to fail.
    int least, most;
    /// A player is smaller than an alien, so that less may meet them; 0 where the weapon only takes units.
    int leastForPlayers;
};
// The Axe, thrown from 5 metres, has to cost exactly 150; two counts would make 300. The
// Flamethrower may cost an alien 125 to 205, and a player as little as 60. Its row has to stay
// last, as a test looks for the fire afterwards.
const Use uses[] = {
    {"PlasmaBow", 6, "tap MouseLeft 0.7 \n wait 0.3", 220, 220, 220},
    {"EnergyBlade", 1.6f, "tap MouseLeft \n wait 0.3", 200, 200, 200},
    {"Axe", 5, "tap MouseMiddle \n wait 0.5", 150, 150, 150},
    {"AK9", 12, "tap MouseLeft \n wait 0.7", 260, 300, 260},
    {"MK2", 12, "tap MouseLeft 1.6 \n wait 1.3", 120, 200, 60},
    {"AK2", 9, "tap MouseLeft 3.1 \n wait 0.3", 175, 185, 170},
    {"Gravity", 6,
     "hold MouseLeft \n wait 0.1 \n look ~0,4,6 \n wait 1 \n look ~0,0,8 \n tap MouseMiddle \n release "
     "MouseLeft \n wait 0.6",
     5, 100, 0},
    {"AK5", 3, "tap Q \n wait 0.6", 30, 30, 30},
    {"Flamethrower", 5, "tap MouseLeft 0.5 \n wait 0.4", 125, 205, 60},
};

}  // namespace

TEST_F(SharedArsenal, EveryWeaponHurtsOnceInItsHoldersName) {
    const int bobs = bob.Ask([] { return ZelvorCharacter::Local()->id; });
    for (const Use& one : uses) {
        SCOPED_TRACE(one.weapon);
        Arm(bob, one.weapon);
        // A fresh alien for each weapon keeps damage and effects of the one before out of the
        // count.
        PutAlien(one.metres);
        ASSERT_TRUE(bob.Plays(std::string("look BugModel2AI \n wait 0.1 \n") + one.script));
        // Hits that are still under way arrive before the health is read.
        story.peers.Run(0.2f);
        const int lost = bob.Ask([&] { return 10000 - Alien()->CurrentHealth; });
        EXPECT_GE(lost, one.least);
        EXPECT_LE(lost, one.most);
        const Vector3 place = bob.Ask([&] { return Alien()->transform.Position(); });
        for (Story::Player* other : {&ann, &cid})
            other->game.Do([&] {
                // Equality with Bob's own count, not just the range, shows that no game missed a
                // hit or added one.
                EXPECT_EQ(10000 - Alien()->CurrentHealth, lost);
                EXPECT_EQ(ZelvorActor::Of(Alien()->LastHitBy), ZelvorActor::Find(bobs));
                EXPECT_LT(Distance(Alien()->transform.Position(), place), 1);
                // Tests both ways: ice after the AK2 and none after the others. The std::string
                // makes this a comparison of text instead of pointers.
                EXPECT_EQ(bool(Alien()->object.Get<IceParalyzer>()), one.weapon == std::string("AK2"));
            });
    }
    // The alien of the last row, the Flamethrower, is still there and has to burn in each game.
    EXPECT_TRUE(AllSee([&] { return bool(Alien()->object.GetBelow<FireBurn>()); }));

    ann.game.Do([&] { Alien()->AddStunStateNetworked(); });
    // A second of the stun passes before Dan joins. Had he started it from the full length, he
    // would be about a second off, well beyond the 0.3 allowed.
    story.peers.Run(1);
    const auto stunLeft = [&] { return Alien()->object.Get<StuntStateManager>()->SecondsLeft(); };
    Story::Player& dan = story.Join("Dan", "Ann");
    story.peers.Run(0.3f);
    EXPECT_NEAR(dan.Ask(stunLeft), ann.Ask(stunLeft), 0.3f);
}

TEST_F(SharedArsenal, EveryWeaponHurtsARivalPlayerAlikeForAll) {
    // Cid is the target here; his id finds his character in the other games.
    const int cids = cid.Ask([] { return ZelvorCharacter::Local()->id; });
    // In this mode nobody could say so.
    for (Story::Player* player : {&ann, &bob, &cid})
        player->game.Do([&] { ZelvorActor::Find(cids)->teamId = 1; });
    for (const Use& one : uses) {
        if (one.leastForPlayers == 0)
            continue;
        SCOPED_TRACE(one.weapon);
        Arm(bob, one.weapon);
        const Vector3 place = BeforeBob(one.metres);
        cid.game.Do([&] {
            // Cid moves himself and sets his health in his own game, then shares it.
            ZelvorPlayerController::instance->transform.SetPosition(place);
            ZelvorCharacter& me = *ZelvorCharacter::Local();
            me.CurrentHealth = me.StartingHealth = 10000;
            me.ShareState();
        });
        story.peers.Run(0.5f);
        // Aims at a point 1.2 high at the distance where Cid was put, instead of at a name as with
        // the alien.
        ASSERT_TRUE(bob.Plays("look ~0,1.2," + std::to_string(one.metres) + "\n wait 0.1 \n" + one.script));
        story.peers.Run(0.3f);
        for (Story::Player* player : {&ann, &bob, &cid}) {
            const int lost = 10000 - player->Ask([&] { return ZelvorActor::Find(cids)->CurrentHealth; });
            EXPECT_GE(lost, one.leastForPlayers);
            EXPECT_LE(lost, one.most);
        }
    }
}

TEST_F(SharedArsenal, AllSeeArrowsChargesAndTurnedUnitsAndANewcomerNothingSpent) {
    // One's own weapons are off while one is dead, or points at a panel.
    cid.game.Do([] { ZelvorPlayerController::instance->positioningObjects = true; });
    Arm(bob, "PlasmaBow");
    // Begins does not wait for the end of the script, so Cid can be asked while the arrow is in
    // flight.
    bob.Begins("tap MouseLeft 0.3");
    EXPECT_TRUE(cid.Sees([] { return bool(FindFirst<VRArrow>()); }, 1));

    const auto charges = [] {
        return std::ranges::any_of(FindAll<AK2Controller>(), [](const auto& one) { return one->charging; });
    };
    Arm(bob, "AK2");
    ASSERT_TRUE(bob.Plays("hold MouseLeft"));
    ASSERT_TRUE(AllSee(charges));
    // The button is still down at this moment, so the charge has to end because of the panel and
    // not through a release.
    bob.game.Do([] { ZelvorPlayerController::instance->positioningObjects = true; });
    EXPECT_TRUE(AllSee([&] { return !charges(); }));
    bob.game.Do([] { ZelvorPlayerController::instance->positioningObjects = false; });
    // Lets go of the button, so that it is not still held when the next weapons are used.
    ASSERT_TRUE(bob.Plays("release MouseLeft"));

    PutAlien(12);
    const Vector3 beside = bob.Ask([&] { return Alien()->transform.Position() + Vector3::Right; });
    bob.game.Do([&] { network->Create("ProximityMine", beside, {}); });
    // Waits for the first loss in each game; the short run after it lets the rest arrive before
    // the amount is checked.
    EXPECT_TRUE(AllSee([&] { return Alien()->CurrentHealth < 10000; }, 1.5f));
    story.peers.Run(0.3f);
    // Anything from 165 to 195 passes, while a mine counted twice would cost about 360.
    EXPECT_NEAR(ann.Ask([&] { return 10000 - Alien()->CurrentHealth; }), 180, 15);

    Arm(bob, "MK2Team");
    // Nobody sets off another's grenade.
    cid.game.Do([&] {
        // Cid sends the call on Bob's grenade with the alien in its list. It has to be ignored, so
        // the alien keeps its team below.
        FindFirst<VRGrenade>()->object.Get<NetworkView>()->Call(To::Others, "ExplodeNetworkedTeams",
                                                                {beside, 60.f, std::vector{alien}});
    });
    story.peers.Run(0.3f);
    EXPECT_EQ(ann.Ask([&] { return Alien()->teamId; }), ZelvorActor::AlienTeam);
    bob.game.Do([] { AppSettings::instance->unlockedTech = {8, 9}; });
    ASSERT_TRUE(bob.Plays("look BugModel2AI \n tap MouseLeft 1.6"));
    // Now Bob throws the grenade himself, and the same alien does change sides.
    EXPECT_TRUE(AllSee([&] { return Alien()->teamId == 0; }, 2));
    EXPECT_NEAR(ann.Ask([&] { return Alien()->object.Get<AllySwitcher>()->SecondsLeft(); }), 240, 5);

    ann.game.Do(
        [&] { network->Create("Icicle", beside, {}, OwnedBy::Room)->Get<Icicle>()->SetIcicleParent(alien); });
    EXPECT_TRUE(AllSee([&] { return bool(Alien()->object.Get<IceParalyzer>()); }));
    Arm(bob, "EnergyBlade");
    ASSERT_TRUE(bob.Plays("tap R"));
    // Dan joins after all this. What lasts has to reach him: the open blade, the alien's new team
    // and its ice.
    Story::Player& dan = story.Join("Dan", "Ann");
    EXPECT_TRUE(dan.Sees(
        [&] {
            return FindFirst<EnergyBladeDamager>() && Alien()->teamId == 0 &&
                   Alien()->object.Get<IceParalyzer>();
        },
        1));
    // Inactive objects are searched too, so a spent grenade or mine that is merely hidden for Dan
    // would also fail.
    EXPECT_FALSE(dan.Ask([] {
        return FindFirst<VRGrenade>(Inactive::Include) || FindFirst<ProximityBomb>(Inactive::Include);
    }));
}

// Sends each call twice, first from Cid and then from the owner, Bob. The second shows that the
// call works, so the silence after the first means that it was refused.
TEST_F(SharedArsenal, NobodyWorksAnothersWeapon) {
    const struct {
        const char *weapon, *call;
        ValueList arguments;
    } cases[] = {
        {"MK2", "ExplodeNetworked", {Vector3{}}},
        {"AK2", "InstantiateProjectile", {Vector3{0, 50, 0}, Vector3::Up}},
        {"EnergyBlade", "BladeChangedNetwork", {true, false, true}},
    };
    const int bobs = bob.Ask([] { return network->Room().Me().number; });
    // One test for all three cases: a grenade no longer armed, an arrow in flight or an open
    // blade. Traces of one case must therefore be gone before the next.
    const auto hasHappened = [] {
        const Ref<VRGrenade> grenade = FindFirst<VRGrenade>(Inactive::Include);
        return (grenade && !grenade->isArmed) || FindFirst<VRArrow>() || FindFirst<EnergyBladeDamager>();
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.call);
        Arm(bob, one.weapon);
        // Picks Bob's weapons out of those in the current game, so the same function serves Cid,
        // who has copies of them, and Bob himself.
        const auto send = [&] {
            for (const Ref<WeaponNetManager>& weapon : FindAll<WeaponNetManager>())
                if (NetworkView& view = *weapon->object.Get<NetworkView>(); view.Owner() == bobs)
                    view.Call(To::Others, one.call, one.arguments);
        };
        cid.game.Do(send);
        EXPECT_FALSE(ann.Sees(hasHappened, 0.3f));
        bob.game.Do(send);
        EXPECT_TRUE(ann.Sees(hasHappened, 0.3f));
        // An arrow left over from the AK2 would make hasHappened true at once in the next case.
        ann.game.Do([] {
            if (const Ref<VRArrow> bolt = FindFirst<VRArrow>())
                bolt->object.Destroy();
        });
    }
}

TEST_F(SharedArsenal, AFloodOfShotsOrStunsCountsAsOne) {
    constexpr int Flood = 20;
    Arm(bob, "AK2");
    PutAlien(8);
    int stuns = 0;
    // Adds 1 when a stun begins and 0 when it ends, so stuns counts beginnings.
    cid.game.Do([&] { Alien()->Stunned.Listen([&](bool begins) { stuns += begins; }); });
    const int bobs = bob.Ask([] { return network->Room().Me().number; });
    // The calls go out at one moment, past the controls of the weapon, so the limit has to come
    // from those who receive them. The arrow starts 50 up and flies upwards, away from the alien.
    bob.game.Do([&] {
        for (const Ref<WeaponNetManager>& weapon : FindAll<WeaponNetManager>())
            if (NetworkView& view = *weapon->object.Get<NetworkView>(); view.Owner() == bobs)
                for (int time = 0; time < Flood; ++time)
                    view.Call(To::Others, "InstantiateProjectile", {Vector3{0, 50, 0}, Vector3::Up});
    });
    ann.game.Do([&] {
        for (int time = 0; time < Flood; ++time)
            Alien()->object.Get<NetworkView>()->Call(To::Others, "SetActorStun", {5.0f});
    });
    story.peers.Run(0.2f);
    // Exactly one: the first shot has to get through, the other 19 must not.
    EXPECT_EQ(cid.Ask([] { return FindAll<VRArrow>().size(); }), 1u);
    EXPECT_EQ(stuns, 1);
}

TEST_F(SharedArsenal, ALiftedAlienWalksOnWhenItsHolderLeaves) {
    Arm(bob, "Gravity");
    PutAlien(8);
    // The height from which lifting is measured; the alien hangs once it is more than 3 metres
    // above it.
    const float ground = BeforeBob(8).y;
    const auto hangs = [&] { return Alien()->transform.Position().y > ground + 3; };
    // The script ends with the button held, so the alien stays up while Dan joins and the match
    // starts.
    ASSERT_TRUE(bob.Plays("look BugModel2AI \n hold MouseLeft \n wait 0.2 \n look ~0,6,8"));
    ASSERT_TRUE(AllSee(hangs, 2));
    Story::Player& dan = story.Join("Dan", "Ann");
    EXPECT_TRUE(dan.Sees([&] { return hangs() && FindFirst<GravityGunController>()->rayActive; }, 2));

    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    // Makes sure the alien is still in the air when Bob goes, or its walking afterwards would
    // prove nothing.
    ASSERT_TRUE(ann.Ask(hangs));
    bob.game.Do([] { network->Disconnect(); });
    // Falling down is not enough: the alien has to be on and its agent moving faster than 1, also
    // for Dan, who came during the lift.
    for (Story::Player* player : {&ann, &cid, &dan})
        EXPECT_TRUE(player->Sees(
            [&] { return Alien()->IsOn() && Alien()->object.Get<Agent>()->Velocity().Length() > 1; }, 4));
}

TEST(SharedParts, OthersSeeABarrelInTheHandOfWhoTakesIt) {
    Story story;
    Story::Player& ann = story.Host("Ann", Story::Gear::Headset);
    Story::Player& bob = story.Join("Bob", "Ann");
    ann.game.Do([] {
        const Transform& rig = ZelvorPlayerController::instance->transform;
        // Put to Ann's left within reach, and made kinematic so that it does not fall before her
        // hand gets there.
        network->Create("Long barrel", rig.PointToWorld({-0.2f, 1.3f, 0.5f}), rig.Rotation(), OwnedBy::Room)
            ->Get<RigidBody>()
            ->SetKinematic(true);
    });
    const auto place = [] { return FindByName("Long barrel(Clone)")->transform.Position(); };
    ASSERT_TRUE(
        ann.Plays("wait 0.3 \n reach \"Long barrel\" left \n tap LeftGrip \n wait 0.2 \n hand left "
                  "-0.2,0.2,0.5 \n wait 0.6"));
    const Vector3 held = ann.Ask(place);
    // The barrel began 1.3 above her rig, so this height shows that it went up with her hand.
    EXPECT_GT(held.y, 1.6f);
    EXPECT_LT(Distance(bob.Ask(place), held), 0.1f);
}

TEST(SharedParts, EndWithTheGunOfWhoeverHasThem) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    const auto barrel = [] { return FindByName("Long barrel(Clone)"); };
    ann.game.Do([] { network->Create("Long barrel", {0, 1, 0}, {}); });
    ASSERT_TRUE(bob.Sees([&] { return bool(barrel()); }));
    bob.game.Do([&] {
        // Bob becomes the owner before he destroys the barrel that Ann made. If that fails, the
        // inner function ends here, the barrel stays and the last check fails as well.
        ASSERT_TRUE(barrel()->Get<NetworkView>()->SetOwner(network->Room().Me().number));
        barrel()->Destroy();
    });
    EXPECT_TRUE(ann.Sees([&] { return !barrel(); }, 1));
}

TEST(SharedBlades, ClashAndRest) {
    Story story;
    Story::Player& ann = story.Host("Ann", Story::Gear::Headset);
    Story::Player& bob = story.Join("Bob", "Ann", Story::Gear::Headset);
    const Vector3 place =
        ann.Ask([] { return ZelvorPlayerController::instance->transform.PointToWorld({0, 0, 1.5f}); });
    const Quaternion facing = ann.Ask([] { return ZelvorPlayerController::instance->transform.Rotation(); });
    // Bob stands 1.5 metres before Ann, turned by half a circle to face her.
    bob.game.Do([&] {
        ZelvorPlayerController::instance->transform.SetPlace(place, facing * Quaternion::Euler(0, 180, 0));
    });
    for (Story::Player* player : {&ann, &bob}) {
        player->game.Do([] {
            AppSettings::instance->initialLoadout = {{"EnergyBlade", SlotPositions::RightBottom}};
            AppSettings::instance->preloadWeapon = true;
            ZelvorPlayerController::instance->inventoryController->ResetInventory();
        });
        // Both take the same pose of head and hand before the blade is switched on, so the moves
        // below bring the blades together from known places.
        ASSERT_TRUE(
            player->Plays("head 0,1.7,0 0,0,0 \n wait 1.2 \n hand right 0,-0.3,0.2 70,90,0 \n wait 0.1 \n "
                          "tap RightTrigger"));
    }
    const auto rests = [] { return !Range::Held()->object.Get<EnergyBlade>()->CanDamage(); };
    ASSERT_TRUE(bob.Plays("hand right 0,-0.3,0.5 0,0,0 \n wait 0.3"));
    // Ann's blade can still do damage while Bob's is merely held out, so its rest later comes from
    // her own move.
    EXPECT_FALSE(ann.Ask(rests));
    // Started without waiting for its end, so that the blades are watched while they meet.
    ann.Begins("hand right 0,-0.3,0.6 0,0,0 0.3");
    EXPECT_TRUE(ann.Sees(rests, 0.5f));
    EXPECT_TRUE(bob.Sees(rests, 0.5f));
}

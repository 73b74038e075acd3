/*
 * Checks guns across the games of several players: hits count once, a weapon shows in its owner's
 * right hand, a reward goes to its taker, and units fire on when their host is dead or gone. The
 * helpers read whatever game is current, so tests call them through Ask, Do or Sees. Weapons and
 * actors are found in another game by the id of their view or their own.
 */
#include "engine/effects/Tracer.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/effects/InvisibilityPowerUp.h"
#include "game/weapons/units/UnitsWeaponController.h"

namespace {

// These act on the current game.

/// The ids of that player's weapons that can be seen, with a question mark behind one that is not in its
/// right hand.
std::string ShownWeaponsOf(int player) {
    std::string shown;
    for (const Ref<WeaponNetManager>& weapon : FindAll<WeaponNetManager>()) {
        // Skips weapons of other owners, those that units carry, and those put away.
        if (weapon->object.Get<NetworkView>()->Owner() != player || weapon->myGun->aiWeapon ||
            !weapon->item->object.IsActive())
            continue;
        const Ref<ZelvorCharacter> holder = weapon->object.GetAbove<ZelvorCharacter>();
        // A weapon that lies loose has no holder above it and so counts as not held.
        const bool isHeld =
            holder && holder->ownerId == player && weapon->object.Parent() == holder->rightHand;
        // Ids are joined without a gap: a held AK5 gives "AK5", a loose one "AK5?". Comparing with
        // a single id thus also shows that no second weapon is visible.
        shown += weapon->item->itemId + (isHeld ? "" : "?");
    }
    return shown;
}

// The target has to exist in the current game, as it is used without a check.
int TargetDamage() {
    const ZelvorActor& target = *FindByName("Range target(Clone)")->Get<ZelvorActor>();
    return target.StartingHealth - target.CurrentHealth;
}

// The direction is flattened, so looking up or down does not change the distance. Negative metres
// lie behind the player, and height counts from the eyes: -1.7 is about the ground.
Ref<SceneObject> CreateAhead(const std::string& name, float metres, float height) {
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    return network->Create(name, eyes.Position() + eyes.Forward().Flat() * metres + Vector3::Up * height,
                           Quaternion::Look(eyes.Forward().Flat()), OwnedBy::Room);
}

}  // namespace

TEST(SharedGuns, CountEachHitOnceAndAreSeenInTheRightHandByAll) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    // Set after both have joined, so the delay and the lost messages affect the shooting but not
    // the joining.
    story.peers.Weather() = {.delay = 0.05f, .loss = 0.05f};
    const int bobsNumber = bob.Ask([] { return network->Room().Me().number; });
    ann.game.Do([] { CreateAhead("Range target", -4, 0); });
    ASSERT_TRUE(ann.Sees([&] { return ShownWeaponsOf(bobsNumber) == "AK5"; }));

    // A string that lasts longer than the others make it up.
    bob.Begins("wait 0.5 \n aim \"Range target\" \n tap MouseLeft 1.96");
    // More than 18 hits of 15, which is 270, have reached Ann while Bob is still firing.
    ASSERT_TRUE(ann.Sees([] { return TargetDamage() > 18 * 15; }));
    EXPECT_TRUE(ann.Sees([] { return bool(FindFirst<Tracer>()); }, 0.2f));
    ASSERT_TRUE(bob.Finishes());
    story.peers.Run(0.6f);
    const Ref<VRGunHandler> own = bob.Ask(Range::Held);
    const int view = bob.Ask([&] { return own->item->Get<NetworkView>()->id; });
    const Ref<VRGunHandler> seen =
        ann.Ask([&] { return NetworkView::Find(view)->object.Get<WeaponNetManager>()->myGun; });
    // The others see it at the shoulder, which lies behind on the same line.
    const Vector3 behind = own->Muzzle() - seen->Muzzle();
    // Ann's copy lies 17 cm further back along the barrel, give or take 2 cm.
    EXPECT_LT(Distance(behind, own->Barrel() * 0.17f), 0.02f);
    EXPECT_LT(Angle(own->Barrel(), seen->Barrel()), 1);
    // Each bullet gone from the 30 has to have cost 15: with 10 left that is 300. A miss, a lost
    // hit or a double one breaks the equality below.
    const int dealt = 15 * (30 - bob.Ask([] { return Range::Held()->BulletsLeft(); }));

    // Done in Ann's game alone. The weapon that Bob takes next still has to show there.
    ann.game.Do([&] {
        for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
            character->object.Add<InvisibilityPowerUp>()->BecameInvisible();
    });
    ASSERT_TRUE(bob.Plays("tap Digit5"));
    // Cid was not there for the shooting, so he must be told both the damage and the weapon now in
    // use.
    Story::Player& cid = story.Join("Cid", "Ann");
    story.peers.Run(1);
    for (Story::Player* player : {&ann, &bob, &cid})
        EXPECT_EQ(player->Ask(TargetDamage), dealt);
    for (Story::Player* other : {&ann, &cid})
        EXPECT_EQ(other->Ask([&] { return ShownWeaponsOf(bobsNumber); }), "AK2");
}

TEST(SharedGuns, PassToWhoeverTakesARewardAndToNobodyElse) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    const int bobsNumber = bob.Ask([] { return network->Room().Me().number; });
    const int reward = ann.Ask([] { return CreateAhead("AK6_AssaultRifle", 1, 0)->Get<NetworkView>()->id; });
    story.peers.Run(1.5f);
    // Ann's own gun, which has to stay hers.
    const int anns = ann.Ask([] { return Range::Held()->item->Get<NetworkView>()->id; });

    bob.game.Do([&] {
        // The regular way to a weapon. The two calls after it ask for Ann's gun and for its end,
        // and neither may succeed.
        ZelvorPlayerController::instance->AddWeaponReward(
            NetworkView::Find(reward)->object.Get<WeaponNetManager>()->item);
        NetworkView::Find(anns)->Call(To::Master, "ClaimWeaponNetworked");
        NetworkView::Find(anns)->Call(To::Others, "DestroyWeaponNetworked");
    });
    // Just "AK6" also means that Bob's earlier gun is out of sight.
    EXPECT_TRUE(ann.Sees([&] { return ShownWeaponsOf(bobsNumber) == "AK6"; }, 3));
    EXPECT_TRUE(ann.Ask([&] { return NetworkView::Find(anns) && NetworkView::Find(anns)->IsMine(); }));
}

TEST(SharedGuns, OfUnitsFireOnWhileTheHostIsDeadAndUnderANewMaster) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    const int victim = ann.Ask([] {
        CreateAhead("CombatDroid", 6, -1.7f)
            ->Get<UnitsWeaponController>()
            ->MountWeapon(UnitsWeaponController::WeaponType::AK5);
        ZelvorActor& alien = *CreateAhead("BugModel2AI", 28, -1.7f)->Get<ZelvorActor>();
        // Enough health to remain a target for the droid throughout the test.
        alien.CurrentHealth = alien.StartingHealth = 100000;
        return alien.id;
    });
    // Looks for up to five seconds for a unit's gun that is firing in that player's game.
    const auto firesIn = [](Story::Player& player) {
        return player.Sees(
            [] {
                return std::ranges::any_of(FindAll<VRGunHandler>(),
                                           [](const auto& gun) { return gun->aiWeapon && gun->isFiring; });
            },
            5);
    };
    ann.game.Do([&] {
        ZelvorCharacter::Local()->TakeDamage(100000, DamageType::Melee, 0, ZelvorActor::Find(victim)->object,
                                             {});
    });
    ASSERT_TRUE(ann.Plays("until health <= 0"));
    // Read after Ann has died, so a further loss must come from shots fired while she is dead.
    const int before = ann.Ask([&] { return ZelvorActor::Find(victim)->CurrentHealth; });
    EXPECT_TRUE(firesIn(ann));
    EXPECT_TRUE(ann.Sees([&] { return ZelvorActor::Find(victim)->CurrentHealth < before; }, 2));

    ann.game.Do([&] {
        // The raised health was set in Ann's game, and she has to share it while she is still
        // connected; then she leaves and Bob's game carries the units on.
        ZelvorActor::Find(victim)->ShareState();
        network->Disconnect();
    });
    EXPECT_TRUE(firesIn(bob));
}

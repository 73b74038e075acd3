/*
 * Plays the weapons through on a test range, as a player would, and measures what they do. Scripts
 * of aims, taps and hand movements drive the player; lines marked mouse or headset are meant for
 * that gear alone. The fixture runs its tests once with each gear and offers helpers that put up
 * targets and count their losses. The tests after it set up their own range, mostly for one gear.
 * Losses add up over a test, so later numbers include earlier hits.
 */
#include "engine/content/Templates.h"
#include "engine/effects/Particles.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
#include "engine/paths/Agent.h"
#include "engine/physics/RigidBody.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/rewards/Loot.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/PersonalInventoryController.h"
#include "game/tutorials/WeaponLessons.h"
#include "game/units/TalvecAIProjectile.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/arrows/AK2Controller.h"
#include "game/weapons/arrows/VRArrow.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/FireBurn.h"
#include "game/weapons/effects/IceParalyzer.h"
#include "game/weapons/explosives/ProximityBomb.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/fire/FlameThrowerController.h"
#include "game/weapons/force/EnergyPulse.h"
#include "game/weapons/force/EnergyShield.h"
#include "game/weapons/force/GravityGrabbable.h"
#include "game/weapons/melee/EnergyBlade.h"
#include "game/weapons/melee/EnergyBladeDamager.h"
#include "game/weapons/melee/PuncherDamager.h"
#include "game/weapons/melee/ThrowableAxe.h"
#include "game/weapons/parts/HandSliderManager.h"
#include "game/weapons/parts/VRGunSlide.h"

namespace {

using Gear = Story::Gear;

/// On the range with one weapon in the hand, by mouse or in a headset.
class Arsenal : public testing::TestWithParam<Gear> {
protected:
    void Take(const std::string& weapon, const std::vector<int>& research = {},
              const std::string& side = "right") {
        // The range is made here and not in a constructor, because weapon and research differ from
        // test to test. The helpers below dereference it, so Take comes first.
        range.emplace(GetParam(), weapon, [&](AppSettings& settings) {
            settings.unlockedTech = research;
            settings.preloadWeapon = false;
        });
        // With a headset the weapon is gripped at its place on the body and then brought before
        // the chest. With a mouse only the wait remains.
        ASSERT_TRUE(Plays("headset: reach \"Right bottom\" " + side + "\n headset: hold " +
                          (side == "right" ? "RightGrip" : "LeftGrip") + "\n headset: hand " + side +
                          " 0.15,-0.25,0.3 \n wait 0.3"));
    }
    /// The first try ends while the hand still moves.
    static std::string Aiming(const std::string& thing) {
        return "aim " + thing + "\n wait 0.3 \n aim " + thing + "\n wait 0.2 \n";
    }
    [[nodiscard]] testing::AssertionResult Plays(const std::string& script) { return range->Plays(script); }
    auto Ask(const auto& work) { return range->player.Ask(work); }
    [[nodiscard]] bool Sees(const std::function<bool()>& condition, float seconds) {
        return range->player.Sees(condition, seconds);
    }
    bool IsMouse() const { return GetParam() == Gear::Mouse; }
    // The blanks around the name let it be set between script words, as in "hold" + Trigger() +
    // "1".
    std::string Trigger() const { return IsMouse() ? " MouseLeft " : " RightTrigger "; }

    /// It stands still unless it is woken, and outlives whatever a test does to it.
    Ref<ZelvorActor> Put(const std::string& name, Vector3 place) {
        // Turned by 180 degrees, so that it looks back at the player, who starts near the origin.
        const Ref<ZelvorActor> actor = Ask([&] {
            return network->Create(name, place, Quaternion::Euler(0, 180, 0), OwnedBy::Room)
                ->Get<ZelvorActor>();
        });
        range->story.peers.Run(0.1f);
        // Both values are raised together, so that Lost begins at 0.
        actor->CurrentHealth = actor->StartingHealth = 10000;
        return actor;
    }
    static int Lost(Ref<ZelvorActor> actor) { return actor->StartingHealth - actor->CurrentHealth; }
    Vector3 Feet() {
        return Ask([] { return ZelvorPlayerController::instance->transform.Position(); });
    }
    // Looks in the right hand only and needs something to be held there. The component may sit on
    // a child of the item.
    template <class T>
    Ref<T> Held() {
        return Ask([] { return ZelvorPlayerController::instance->RightHand->heldItem->item->GetBelow<T>(); });
    }
    template <class T>
    int Count() {
        return Ask([] { return int(FindAll<T>().size()); });
    }

    // Empty until Take has run.
    std::optional<Range> range;
};

// Names the two runs of each test, so that a failure tells which gear it was.
INSTANTIATE_TEST_SUITE_P(Both, Arsenal, testing::Values(Gear::Mouse, Gear::Headset),
                         [](const auto& info) { return info.param == Gear::Mouse ? "Mouse" : "Headset"; });

}  // namespace

// Shoots half and fully drawn and compares where the arrows land, then shoots an alien.
TEST_P(Arsenal, TheBowShootsAsFarAsItIsDrawnAndItsArrowsStick) {
    Take("PlasmaBow", {}, "left");
    const auto shoot = [&](float share) {
        // The bow hand is at 0.6 and the string hand starts at 0.44. Half a draw pulls it back to
        // 0.23, a full one to 0.02. With a mouse the share becomes time: 0.3 or 0.6 seconds of
        // holding.
        const std::string back = std::to_string(0.44f - 0.42f * share);
        EXPECT_TRUE(Plays("mouse: tap MouseLeft " + std::to_string(0.6f * share) + R"(
                           headset: hand left 0,-0.15,0.6 0,0,0
                           headset: hand right 0,-0.15,0.44 0,0,0
                           headset: hold RightTrigger
                           headset: hand right 0,-0.15,)" +
                          back + R"( 0,0,0
                           headset: release RightTrigger
                           wait 0.05)"));
        // The last one found is taken to be the arrow just shot, as earlier ones may still stick
        // somewhere.
        const Ref<VRArrow> arrow = Ask([] { return FindAll<VRArrow>().back(); });
        EXPECT_TRUE(Sees([&] { return !arrow->inFlight; }, 3));
        range->story.peers.Run(0.6f);
        return arrow;
    };
    // The target would stop the arrows before they have shown how far they fly.
    range->player.game.Do([] { FindByName("Middle target")->SetActive(false); });
    const float half = shoot(0.5f)->transform.Position().z, full = shoot(1)->transform.Position().z;
    EXPECT_NEAR(half, 12, 3);
    EXPECT_NEAR(full, 29, 4);

    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 9.5f});
    // Finding the alien from the arrow's object shows that the arrow now hangs on it, and does not
    // merely lie nearby.
    EXPECT_EQ(ZelvorActor::Of(shoot(0.5f)->object), alien);
    EXPECT_EQ(Lost(alien), 220);
}

// Takes the blade through its states in order: unlit, wide, sword, then a lunge and a throw. Each
// part builds on the form and the losses that the last one left.
TEST_P(Arsenal, TheBladeCutsOnlyWhileLitChangesFormAndLunges) {
    Take("EnergyBlade", {7});
    const Ref<EnergyBlade> blade = Held<EnergyBlade>();
    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 1.3f});
    const std::string swing = R"(mouse: look BugModel2AI
                                 mouse: tap MouseLeft
                                 headset: hand right 0.2,-0.1,0.3 0,0,0 0.2
                                 headset: hand right 0,-0.8,0.6 70,0,0 0.15
                                 headset: hand right 0.2,-0.1,0.3 0,0,0 0.2
                                 wait 0.5)";
    // Only a hand can swing an unlit blade, so this is left out for the mouse. The tap at the end
    // lights it for what follows.
    if (!IsMouse()) {
        ASSERT_TRUE(Plays(swing + "\n tap RightTrigger"));
        EXPECT_EQ(Lost(alien), 0);
    }
    ASSERT_TRUE(Plays(swing));
    EXPECT_EQ(blade->currentState, EnergyBlade::BladeState::WideBlade);
    EXPECT_EQ(Lost(alien), 200);

    const std::string change = "mouse: tap R \n headset: tap RightTrigger \n wait 0.4 \n";
    // Made big only now, after the wide blade has been measured on it as it was.
    alien->actorSize = ZelvorActor::ActorSize::Big;
    ASSERT_TRUE(Plays(change + swing));
    EXPECT_EQ(blade->currentState, EnergyBlade::BladeState::Sword);
    // The loss is the sum of both swings: 200 from the wide blade and only 10 from the sword on a
    // big alien.
    EXPECT_EQ(Lost(alien), 210);
    // A plain swing must not carry the player along, as the lunge below does.
    EXPECT_LT(Feet().Length(), 0.2f);

    // The alien stands in the way of the lunge.
    range->player.game.Do([&] { alien->object.Destroy(); });
    ASSERT_TRUE(Plays(change + R"(mouse: look 0,1.7,20
                                  mouse: hold LeftShift
                                  mouse: tap MouseLeft
                                  headset: hand right 0.15,-0.25,0.15 62,0,0 0.5
                                  headset: hand right 0.15,-0.25,0.65 62,0,0 0.2
                                  wait 0.8)"));
    EXPECT_NEAR(Feet().z, 10, 1.5f);

    ASSERT_TRUE(
        Plays("mouse: look \"Middle target\" \n mouse: tap MouseMiddle \n headset: hand right 0,-0.1,0.5 "
              "62,0,0 \n wait 0.1"));
    // With a headset the throw is made by pulling the slide back 0.2 m with the other hand and
    // letting go.
    if (!IsMouse())
        ASSERT_TRUE(Plays(range->LeftHandAt("Slide") + "hold LeftTrigger \n" +
                          range->LeftHandAt("Slide", {0, 0, -0.2f}) + "release LeftTrigger"));
    ASSERT_TRUE(Plays("wait 0.8"));
    EXPECT_EQ(range->DamageOf("Middle target"), 60);
}

// Lifts an alien, draws it nearer, hurls it at a second one and sees it walk again. Then come the
// cases in which the gun must refuse or let go.
TEST_P(Arsenal, TheGravityGunLiftsAnAlienAndHurlsItIntoAnother) {
    Take("Gravity");
    const Ref<ZelvorActor> lifted = Put("BugModel2AI", {0, 0, 6}), other = Put("Scorpion_Big", {0, 0, 14});
    const Ref<GravityGrabbable> body = lifted->object.Get<GravityGrabbable>();
    // Aiming up after the grab raises the alien, which hangs where the gun points.
    ASSERT_TRUE(Plays("aim BugModel2AI \n hold" + Trigger() + "\n wait 0.2 \n aim 0,4,8 \n wait 1.5"));
    EXPECT_GT(lifted->transform.Position().y, 2);

    // Aims at the second alien already, so that the hurl will go there, and shortens the distance:
    // by two turns of the wheel, or by 8 mm on the slide.
    ASSERT_TRUE(Plays(Aiming("0,1.2,14") + "mouse: wheel -2"));
    if (!IsMouse())
        ASSERT_TRUE(Plays(range->LeftHandAt("Distance slide") + "hold LeftGrip \n" +
                          range->LeftHandAt("Distance slide", {0, 0, -0.008f}) + "release LeftGrip"));
    ASSERT_TRUE(Plays("wait 1.2"));
    // It stood at 6 m and is now held at about 4.
    EXPECT_NEAR(lifted->transform.Position().z, 4, 0.8f);

    ASSERT_TRUE(Plays(IsMouse() ? "tap MouseMiddle" : range->Racking()));
    ASSERT_TRUE(Sees([&] { return !body->isGrabbed; }, 4));
    EXPECT_GT(Lost(other), 50);
    // The blow costs both the same.
    EXPECT_EQ(Lost(lifted), Lost(other));
    // A short limit: it must be on its feet and on the ways again almost as soon as it is let go.
    EXPECT_TRUE(Sees([&] { return lifted->IsOn() && lifted->object.Get<Agent>()->IsOnGround(); }, 0.2f));

    // What is big is refused and fights on, and a gun that is destroyed lets go.
    ASSERT_TRUE(Plays("release" + Trigger() + "\n wait 2 \n" + Aiming("0,2,14") + "hold" + Trigger() +
                      "\n wait 0.03"));
    // Asked 0.03 seconds after the pull, while the short sound can still be heard.
    EXPECT_TRUE(Ask([] { return Range::Held()->audioSource->IsPlaying(); })) << "its click";
    ASSERT_TRUE(Plays("wait 0.2 \n release" + Trigger()));
    EXPECT_FALSE(other->object.Get<GravityGrabbable>()->isGrabbed);
    EXPECT_TRUE(other->IsOn());
    const Ref<GravityGrabbable> crate = Ask([] { return FindByName("Crate 1")->Get<GravityGrabbable>(); });
    ASSERT_TRUE(Plays(Aiming("\"Crate 1\"") + "hold" + Trigger() + "\n wait 0.2 \n aim -6,5,6 \n wait 1.5"));
    EXPECT_GT(crate->transform.Position().y, 3);
    // The trigger is still held, so only the loss of the gun can make the crate fall.
    range->player.game.Do([] { Range::Held()->item->Destroy(); });
    EXPECT_TRUE(Sees([&] { return !crate->isGrabbed && crate->transform.Position().y < 1; }, 3));
}

// Arms, throws and replaces grenades. The first ring comes off by the trigger; with a headset the
// second one is pulled by the other hand.
TEST_P(Arsenal, AGrenadeBurstsOnlyWithItsRingOffAndIsReplaced) {
    Take("MK2");
    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 13});
    const Ref<VRGrenade> first = Held<VRGrenade>();
    // Two presses of one second each do not add up. Only the unbroken hold of 1.6 seconds further
    // down takes the ring off.
    if (!IsMouse())
        ASSERT_TRUE(Plays("tap" + Trigger() + "1 \n tap" + Trigger() + "1"));
    EXPECT_FALSE(first->ringDetached);

    // With a mouse letting go is already the throw. With a headset this only brings the hand back
    // for the swing.
    const std::string hurl = R"(mouse: release MouseLeft
                                headset: release RightTrigger
                                headset: hand right 0.2,-0.1,0 0,0,0
                                )";
    const auto throwIt = [&] {
        ASSERT_TRUE(Plays(hurl));
        if (IsMouse())
            return;
        // The swing is begun without waiting for its end, so that the grip can open halfway, after
        // 0.1 of its 0.2 seconds. Opened at the end, the hand would no longer be moving.
        range->player.Begins("hand right 0.2,0.3,1 0,0,0 0.2");
        range->story.peers.Run(0.1f);
        range->player.scripted->body->Push(Key::RightGrip, 0);
        ASSERT_TRUE(range->player.Finishes());
    };
    ASSERT_TRUE(Plays("hold" + Trigger() + "\n wait 1.6"));
    EXPECT_TRUE(first->ringDetached);
    throwIt();
    ASSERT_TRUE(Sees([&] { return !first; }, 4));
    EXPECT_GT(Lost(alien), 80);
    // The thrower stands outside the blast.
    EXPECT_EQ(Ask([] { return ZelvorCharacter::Local()->HealthShare(); }), 1);

    ASSERT_TRUE(
        Plays("headset: reach \"Right bottom\" right \n headset: tap RightGrip 0.1 \n headset: wait 0.5"));
    // A tap has taken it, and the next grip throws.
    ASSERT_TRUE(Plays("headset: hold RightGrip \n headset: hand right 0.1,-0.25,0.35 0,0,0 \n wait 0.2"));
    const Ref<VRGrenade> second = Held<VRGrenade>();
    ASSERT_TRUE(second);
    EXPECT_FALSE(second->ringDetached);
    // With a mouse a short click arms and throws in one, so the steps by hand below do not apply.
    if (IsMouse()) {
        ASSERT_TRUE(Plays("tap MouseLeft 0.2"));
        EXPECT_TRUE(Sees([&] { return !second; }, 5)) << "A click is enough.";
        return;
    }
    // The left hand grips the ring and pulls it aside; the tap of the trigger then lets the lever
    // go.
    ASSERT_TRUE(
        Plays("hand left 0.07,-0.19,0.35 \n wait 0.1 \n hold LeftGrip \n hand left -0.2,-0.19,0.35 \n "
              "release LeftGrip \n tap RightTrigger"));
    EXPECT_TRUE(second->ringDetached && second->leverEjected);
    // With 1 health left this blast surely kills, so that the credit for the kill can be checked.
    alien->CurrentHealth = 1;
    throwIt();
    ASSERT_TRUE(Sees([&] { return alien->IsDead; }, 4));
    EXPECT_EQ(alien->KilledById, Ask([] { return network->Room().Me().number; }));
}

// Throws the axe at a walking alien, calls it back, strikes with it and throws it once more to
// kill.
TEST_P(Arsenal, TheAxeCutsSticksInAWalkingAlienAndComesHome) {
    Take("Axe");
    const Ref<ThrowableAxe> axe = Held<ThrowableAxe>();
    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0.2f, 0, 11});
    // Wakes the alien, because an axe that sticks can only be told from one that lies nearby when
    // its target moves on.
    alien->talvecRef->activeBeforeStart = true;
    ASSERT_TRUE(Sees([&] { return alien->transform.Position().z < 8.5f; }, 5));
    const auto throwIt = [&] {
        if (IsMouse())
            return Plays("look BugModel2AI \n tap MouseMiddle");
        range->player.Begins("hand right 0.15,-0.45,0 0,0,0 0.1 \n hand right 0.15,-0.65,1.2 0,0,0 0.2");
        // The hand draws back for 0.1 seconds and swings for 0.2, so the grip opens 0.12 seconds
        // into the swing.
        range->story.peers.Run(0.22f);
        range->player.scripted->body->Push(Key::RightGrip, 0);
        return range->player.Finishes();
    };
    ASSERT_TRUE(throwIt());
    ASSERT_TRUE(Sees([&] { return Lost(alien) > 0; }, 2));
    ASSERT_TRUE(Plays("headset: hand right 0.3,0,0 \n wait 1.3"));
    EXPECT_EQ(Lost(alien), 150);
    // After more than a second of walking the axe is still with the alien, so it is carried along.
    EXPECT_LT(Distance(axe->transform.Position(), alien->transform.Position()), 1.6f);
    // While it sticks it still counts as flying, until it is back in the hand.
    EXPECT_TRUE(axe->flying);

    alien->talvecRef->activeBeforeStart = false;
    const std::string call = IsMouse() ? " MouseMiddle " : " RightGrip ";
    // Two presses of half a second do not call it back; the time starts anew with each. One long
    // hold does.
    ASSERT_TRUE(Plays("tap" + call + "0.5 \n wait 0.1 \n tap" + call + "0.5"));
    EXPECT_TRUE(axe->flying);
    ASSERT_TRUE(Plays("hold" + call + "\n wait 1.5 \n mouse: release MouseMiddle"));
    ASSERT_EQ(range->HeldId(), "Axe");

    range->player.game.Do([&] { alien->object.Get<Agent>()->Warp({0.1f, 0, 1.4f}); });
    ASSERT_TRUE(
        Plays("mouse: look BugModel2AI \n mouse: tap MouseLeft \n headset: hand right 0.1,-0.8,0.6 70,0,0 "
              "0.2 \n wait 0.6"));
    // The throw cost 150 and the stroke as much again.
    EXPECT_EQ(Lost(alien), 300);

    // From the dead it comes by itself.
    ASSERT_TRUE(Plays("headset: hand right 0.15,-0.45,0 0,0,0"));
    range->player.game.Do([&] { alien->object.Get<Agent>()->Warp({0.15f, 0, 4}); });
    // Less than the 150 of a throw, so that this one kills.
    alien->CurrentHealth = 100;
    ASSERT_TRUE(throwIt());
    ASSERT_TRUE(Sees([&] { return alien->IsDead; }, 2));
    EXPECT_TRUE(Sees([&] { return bool(axe->item->heldBy); }, 1));
}

// Raises the free palm four times in all effect: it shoves, is refused because it comes too soon,
// and then holds off a shell but not the one after it.
TEST_P(Arsenal, ARaisedPalmShovesAndStopsAShell) {
    Take("AK5");
    const std::string palm = R"(mouse: tap Q
                                headset: hand left -0.15,-0.1,0.45 -90,-90,0 0.1
                                headset: wait 0.25
                                headset: hand left -0.3,-0.6,0.1 0,0,0 0.05
                                )";
    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 3});
    ASSERT_TRUE(Plays(palm + "wait 1.5"));
    EXPECT_EQ(Lost(alien), 30);
    EXPECT_GT(alien->transform.Position().z, 4.5f);
    ASSERT_TRUE(Plays(palm));
    // Little more than a second and a half after the first pulse there is no second one yet.
    EXPECT_EQ(Count<EnergyShield>(), 0);

    const auto healthAfterShell = [&] {
        const Ref<SceneObject> shell = Ask([] {
            return network->Create("ParabolicProjectile", {0, 2.6f, 7}, {}, OwnedBy::Room,
                                   {Vector3{0, 0, -14}});
        });
        // The shell is gone once it has burst, be it on the shield or on the player, and only then
        // is the health read.
        EXPECT_TRUE(Sees([&] { return !shell; }, 2));
        return Ask([] { return ZelvorCharacter::Local()->HealthShare(); });
    };
    // The alien would otherwise stand between the shell and the player.
    range->player.game.Do([&] { alien->object.Destroy(); });
    ASSERT_TRUE(Plays("wait 2 \n" + palm));
    EXPECT_EQ(healthAfterShell(), 1);
    ASSERT_TRUE(Plays("wait 1.5"));
    // The shield has ended by now, so the same shell hurts.
    EXPECT_LT(healthAfterShell(), 1);
}

// Measures two seconds of flame at 30 and at 144 frames a second, and then the fires that are left
// on the ground.
TEST_P(Arsenal, FlamesHurtAlikeAtEveryFrameRateAndLeaveFires) {
    Take("Flamethrower");
    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 5}), far = Put("BugModel2AI", {0, 0, 11});
    const Ref<FlameThrowerController> weapon = Held<FlameThrowerController>();
    std::vector<int> dealt;
    for (const float rate : {30.f, 144.f}) {
        range->story.peers.SetFrameRate(range->player.game, rate);
        // Half a second of burning before the count, so that the start of the flame is in neither
        // number.
        ASSERT_TRUE(Plays("aim BugModel2AI \n hold" + Trigger() + "\n wait 0.5"));
        const int before = Lost(alien);
        const float fuel = weapon->currentAmmo;
        ASSERT_TRUE(Plays("wait 2"));
        // With a headset the tank loses 180 in two seconds, so 90 a second; with a mouse it loses
        // nothing.
        EXPECT_NEAR(fuel - weapon->currentAmmo, IsMouse() ? 0 : 180, 12) << rate;
        dealt.push_back(Lost(alien) - before);
        ASSERT_TRUE(Plays("release" + Trigger() + "\n wait 0.2"));
    }
    EXPECT_NEAR(dealt[0], 555, 30);
    // The two rates may differ by a tenth, which damage dealt per frame would miss by far: 144 is
    // almost five times 30.
    EXPECT_NEAR(dealt[1], dealt[0], dealt[0] / 10);
    EXPECT_EQ(Lost(far), 0);
    EXPECT_TRUE(alien->object.GetBelow<FireBurn>());

    ASSERT_TRUE(Plays("aim -2,0,4 \n hold" + Trigger() + "\n wait 1.5"));
    // A fire without a parent burns on the ground, not on a unit.
    EXPECT_TRUE(Ask([] {
        return std::ranges::any_of(FindAll<FireBurn>(),
                                   [](const auto& fire) { return !fire->object.Parent(); });
    }));
    // The headset's weapon has burnt for about 6.5 seconds by now, some 585 units, and has
    // stopped. The mouse's goes on, as it uses none.
    EXPECT_EQ(weapon->shoot, IsMouse());
    if (IsMouse())
        return;
    ASSERT_TRUE(Plays("release RightTrigger \n hand right 0.15,-0.2,0.3 0,0,0 \n wait 0.1"));
    ASSERT_TRUE(Plays(range->Racking()));
    EXPECT_EQ(weapon->currentAmmo, weapon->ammo);
}

// Tells a plain shot from a fully charged one and checks the two ways in which a charge is broken
// off.
TEST_P(Arsenal, TheRifleStunsOnlyAfterAFullChargeWhichADropEnds) {
    Take("AK2", {13});
    const Ref<AK2Controller> rifle = Held<AK2Controller>();
    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 12});
    // Held for 2.8 seconds, which is just too short, so it fires as an ordinary shot.
    ASSERT_TRUE(Plays(Aiming("BugModel2AI") + "tap" + Trigger() + "2.8 \n wait 0.4"));
    EXPECT_EQ(Lost(alien), 40);
    ASSERT_TRUE(Plays("hold" + Trigger() + "\n wait 3.1"));
    // While it is charging the counter shows the charge instead of the bullets.
    EXPECT_EQ(range->Counter(), "100");
    ASSERT_TRUE(Plays("release" + Trigger() + "\n wait 0.4"));
    // The first shot's 40 are part of the 220, so the charged one costs about 180.
    EXPECT_NEAR(Lost(alien), 80 + 120 + 20, 5);
    EXPECT_TRUE(alien->object.Get<IceParalyzer>());
    EXPECT_EQ(range->Counter(), std::to_string(rifle->gunHandler->BulletsLeft()));

    // The first sound plays during a charge, so it tells whether one is under way.
    const auto sounds = [&] { return Ask([&] { return rifle->audios.at(0)->IsPlaying(); }); };
    ASSERT_TRUE(Plays("wait 0.5 \n hold" + Trigger() + "\n wait 1"));
    EXPECT_TRUE(sounds());
    // The charge must end at once when the player begins to place objects, although the trigger is
    // still held.
    range->player.game.Do([&] { ZelvorPlayerController::instance->positioningObjects = true; });
    ASSERT_TRUE(Plays("wait 0.1 \n release" + Trigger()));
    EXPECT_FALSE(sounds());
    range->player.game.Do([&] { ZelvorPlayerController::instance->positioningObjects = false; });

    ASSERT_TRUE(Plays("wait 0.5 \n hold" + Trigger() + "\n wait 3.1"));
    // Dropped with a full charge, the rifle must neither go on charging nor shoot.
    range->player.game.Do([&] { rifle->gunHandler->heldBy->Drop(); });
    EXPECT_FALSE(rifle->charging || rifle->chargeEffect->IsActive());
    EXPECT_EQ(Count<VRArrow>(), 0);
}

// Four pulls of the trigger, but only three hits of about 270, so 810 in all: the fourth finds the
// launcher reloading.
TEST_P(Arsenal, TheLauncherHasThreeRocketsAndThenTakesItsTime) {
    Take("AK9", {0, 1});
    const Ref<ZelvorActor> alien = Put("BugModel2AI", {0, 0, 15});
    for (int shot = 0; shot < 4; ++shot)
        ASSERT_TRUE(Plays("aim BugModel2AI \n tap" + Trigger() + "\n wait 1.1"));
    EXPECT_NEAR(Lost(alien), 3 * 270, 45);
    const Ref<VisualAmmo> counter = Held<VisualAmmo>();
    EXPECT_TRUE(counter->reloading);
    EXPECT_EQ(counter->cooldownOverride, 45);
}

// Opens crates with a pistol and expects the weapon inside to be held at once, even when no place
// on the body is free for it. With a mouse it also checks what is held after a throw.
TEST_P(Arsenal, WhatIsShotOutOfACrateComesIntoTheHand) {
    Take("AK5");
    const auto holds = [&](const std::string& id) {
        // Gives back a condition for Sees to ask again and again. The id is copied into it, as it
        // has to outlive this call. Either hand will do.
        return [id] {
            const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
            return std::ranges::any_of(std::array{rig.LeftHand, rig.RightHand}, [&](const auto& hand) {
                return hand->heldItem && hand->heldItem->itemId == id;
            });
        };
    };
    const Ref<VRInteractableItem> pistol = Held<VRGunHandler>();
    const auto open = [&](const std::string& id) {
        range->player.game.Do([&] {
            // The last crate put another weapon into the hand, so the pistol is taken up again
            // before each shot.
            ZelvorPlayerController::instance->SelectInventoryItem(pistol);
            network->Create("Reward", {0, 1.4f, 4}, {}, OwnedBy::Room,
                            Loot::FromText("Weapon," + id + ",True").ToData());
        });
        return Plays("wait 0.3 \n aim 0,1.4,4 \n tap" + Trigger() + "\n wait 0.2");
    };
    // More than the body has places for.
    for (const std::string id : {"Axe", "EnergyBlade", "Flamethrower", "AK9", "AK8", "PlasmaBow"}) {
        ASSERT_TRUE(open(id));
        EXPECT_TRUE(Sees(holds(id), 1)) << id;
    }
    if (!IsMouse())
        return;
    ASSERT_TRUE(open("MK2"));
    ASSERT_TRUE(Sees(holds("MK2"), 1));
    // Throws the grenade away, after which the hand must hold the pistol again.
    ASSERT_TRUE(Plays("tap MouseLeft 1.6"));
    EXPECT_TRUE(Sees(holds("AK5"), 1)) << "its throw leaves nobody unarmed";

    // Kinematic, so that it stays where it was put and can be looked at and picked up.
    range->player.game.Do(
        [] { network->Create("MK2AlliesSwitcher", {0, 0.2f, 1}, {})->Get<RigidBody>()->SetKinematic(true); });
    ASSERT_TRUE(Plays("look MK2AlliesSwitcher \n wait 0.1 \n tap G"));
    ASSERT_TRUE(Sees(holds("MK2Team"), 1));
    ASSERT_TRUE(Plays("look 0,1.7,20 \n tap MouseLeft 1.6"));
    EXPECT_TRUE(Sees(holds("AK5"), 1)) << "nor does that of one that lay about";
}

// With the left as main hand the roles are swapped: the left palm does nothing, the right one
// pulses, and the shield must face ahead and not back.
TEST(LeftHanded, ThePulseComesFromTheRightPalmAndGoesAhead) {
    Range range(Gear::Headset, "AK5", [](AppSettings& settings) {
        settings.mainHand = AppSettings::MainHand::Left;
        settings.preloadWeapon = false;
    });
    const auto shield = [&] { return range.player.Ask([] { return FindFirst<EnergyShield>(); }); };
    ASSERT_TRUE(range.Plays("hand left -0.15,-0.1,0.45 -90,-90,0 0.1 \n wait 0.3"));
    EXPECT_FALSE(shield());
    ASSERT_TRUE(range.Plays("hand right 0.15,-0.1,0.45 -90,90,0 0.1 \n wait 0.3"));
    ASSERT_TRUE(shield());
    EXPECT_GT(shield()->transform.Forward().z, 0.9f);
}

// The settings leave the main hand as it is, and yet the right hand pulses, because the left one
// has drawn the gun. What counts is which hand is free.
TEST(Pulse, ComesFromTheFreeHandOfWhoHasDrawnAGunWithTheOther) {
    Range range(Gear::Headset, "AK5", [](AppSettings& settings) { settings.preloadWeapon = false; });
    const auto shield = [&] { return range.player.Ask([] { return bool(FindFirst<EnergyShield>()); }); };
    ASSERT_TRUE(range.Plays("reach \"Right bottom\" left \n tap LeftGrip \n hand left -0.2,-0.2,0.4"));
    ASSERT_TRUE(range.player.Ask([] { return ZelvorPlayerController::instance->LeftHand->heldItem; }));
    ASSERT_TRUE(range.Plays("hand right 0.15,-0.1,0.45 -90,90,0 0.1 \n wait 0.3"));
    EXPECT_TRUE(shield());
}

// Writes down the hints that are shown one after another and compares them with the expected list.
// The cases differ in gear, weapon and research.
TEST(WeaponLessons, TellOnceAndOneByOneWhatAWeaponCanDoOnTheGearInUse) {
    const struct {
        Gear gear;
        const char* weapon;
        std::vector<int> research;
        const char* said;
    } cases[] = {
        {Gear::Mouse, "AK2", {}, ""},
        {Gear::Mouse, "AK2", {13}, "[] HintCharge;"},
        {Gear::Mouse, "EnergyBlade", {7}, "[] HintSwing;[R] HintChangeForm;[] HintThrow;[+ Shift] Lunge;"},
        {Gear::Headset, "EnergyBlade", {}, "[] HintChangeForm;[] HintPullToThrow;"},
        {Gear::Headset, "Gravity", {}, "[] HintLift;[] HintPullToHurl;[] HintSideSlide;"},
        {Gear::Headset, "MK2", {}, "[] HintArmByHand;"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.weapon);
        Range range(one.gear, one.weapon,
                    [&](AppSettings& settings) { settings.unlockedTech = one.research; });
        ASSERT_TRUE(
            range.Plays("headset: reach \"Right bottom\" right \n headset: hold RightGrip \n headset: hand "
                        "right 0.15,-0.25,0.3"));
        const auto line = [&] {
            return range.player.Ask([] {
                const SceneObject& shown = *FindFirst<WeaponLessons>()->line;
                // A hidden line counts as empty text, so a hint that came back after a pause would
                // be written down again and fail the test.
                if (!shown.IsActive())
                    return std::string();
                const Text& key = *shown.FindChild("Key")->Get<Text>();
                EXPECT_EQ(shown.FindChild("Job")->Get<Text>()->Get().find("LongName"), std::string::npos);
                // Empty brackets mean that the key is shown but has no text; a hidden key leaves
                // the brackets out.
                return (key.object.IsActive() ? "[" + key.Get() + "] " : "") +
                       shown.FindChild("Job")->Get<LocalizationUIText>()->key + ";";
            });
        };
        std::string said, last;
        // Looks 26 times, a second apart, and adds a line only when it has changed. A hint that
        // stays for several seconds is thus written once.
        for (int look = 0; look < 26; ++look, range.story.peers.Run(1))
            if (const std::string now = line(); now != last) {
                said += now;
                last = now;
            }
        EXPECT_EQ(said, one.said);
    }
}

// Draws with the left hand and drops again; the slide in use must change with the hand and go back
// to the right one.
TEST(TwoSlides, TheOneForTheHoldingHandWorks) {
    Range range(Gear::Headset, "AK8", [](AppSettings& settings) { settings.preloadWeapon = false; });
    const Ref<HandSliderManager> slides = range.player.Ask([] {
        return ZelvorPlayerController::instance->inventoryController->TryGetItem(SlotPositions::RightBottom)
            ->object.Get<HandSliderManager>();
    });
    // The handler must use this slide, and exactly one of the two may be active.
    const auto works = [&](Ref<VRGunSlide> slide) {
        return slides->object.Get<VRGunHandler>()->slide == slide && slide->object.IsActive() &&
               slides->vRGunSliderLeft->object.IsActive() != slides->vRGunSliderRight->object.IsActive();
    };
    ASSERT_TRUE(
        range.Plays("reach \"Right bottom\" left \n hold LeftGrip \n hand left -0.2,-0.2,0.3 \n wait 0.2"));
    EXPECT_TRUE(works(slides->vRGunSliderLeft));
    range.player.game.Do([] { ZelvorPlayerController::instance->LeftHand->Drop(); });
    EXPECT_TRUE(works(slides->vRGunSliderRight));
}

// Sends the same shot at the blade with two kinds of research, of which only the second may turn
// it back.
TEST(Blade, TurnsShotsAsideAfterItsResearch) {
    for (const bool deflects : {false, true}) {
        Range range(Gear::Mouse, "EnergyBlade",
                    [&](AppSettings& settings) { settings.unlockedTech = {deflects ? 10 : 7}; });
        ASSERT_TRUE(range.Plays("tap R \n wait 0.3"));
        const Ref<SceneObject> sting = range.player.Ask([] {
            const Vector3 blade = FindFirst<EnergyBladeDamager>()->transform.PointToWorld({0, 0, 0.3f});
            // Starts 3 m before the blade and flies towards the player.
            return Create(*Template("Sting"), {.position = blade + Vector3::Forward * 3,
                                               .rotation = Quaternion::Euler(0, 180, 0)});
        });
        range.story.peers.Run(0.3f);
        // After 0.3 seconds a shot that was not turned is gone or nearer than 3 m; one that was
        // turned is still there beyond it.
        EXPECT_EQ(sting && sting->IsActive() && sting->transform.Position().z > 3, deflects);
    }
}

// Lets go of a flyer and lets a runner die while it is held up. Both must leave the air in their
// own way.
TEST(Gravity, AFlyerFliesOnAndWhatDiesInTheAirComesDown) {
    Range range(Gear::Mouse, "Gravity");
    const auto lift = [&](const std::string& name) {
        const Ref<GravityGrabbable> body = range.player.Ask(
            [&] { return network->Create(name, {0, 0, 6}, {}, OwnedBy::Room)->Get<GravityGrabbable>(); });
        EXPECT_TRUE(range.Plays("wait 0.1 \n aim " + name +
                                "\n hold MouseLeft \n wait 0.2 \n aim 0,4,6 \n wait 1.2"));
        EXPECT_GT(body->transform.Position().y, 2.5f);
        return body;
    };
    const Ref<GravityGrabbable> flyer = lift("Insect");
    ASSERT_TRUE(range.Plays("release MouseLeft \n wait 1"));
    EXPECT_FALSE(flyer->isGrabbed);
    // The body itself comes down to the ground, while its Root stays in the air: the height of a
    // flyer lies in that child and not in its own place.
    EXPECT_LT(flyer->transform.Position().y, 0.3f);
    EXPECT_GT(flyer->object.FindChild("Root")->transform.Position().y, 0.5f);
    range.player.game.Do([&] { flyer->object.Destroy(); });

    const Ref<GravityGrabbable> runner = lift("BugModel2AI");
    // Dies while the trigger is still held, so the grab must end by itself.
    range.player.game.Do([&] { runner->object.Get<TalvecAISystem>()->Perish(DamageType::Bullet, 0); });
    ASSERT_TRUE(range.player.Sees([&] { return !runner || !runner->isGrabbed; }, 2));
    ASSERT_TRUE(runner);
    EXPECT_NEAR(runner->transform.Position().y, 0, 0.6f);
}

// Puts one alien far off the ways and shoves another along them. Only the first may die, and only
// after a while.
TEST(Gravity, WhatIsThrownOffTheWaysPerishesAndAGuardThatWasShovedDoesNot) {
    Range range(Gear::Mouse, "AK5");
    const auto alienAt = [&](Vector3 place) {
        return range.player.Ask(
            [&] { return network->Create("BugModel2AI", place, {}, OwnedBy::Room)->Get<ZelvorActor>(); });
    };
    const Ref<ZelvorActor> guard = alienAt({0, 0, 3}), lost = alienAt({-6, 0, -11});
    // With 1000 health the shove cannot be what kills it.
    guard->CurrentHealth = guard->StartingHealth = 1000;
    ASSERT_TRUE(range.Plays("tap Q \n wait 1"));
    ASSERT_GT(guard->transform.Position().z, 4);
    range.player.game.Do([&] {
        // Grabbed and let go by code, as no throw on the range would carry it so far.
        GravityGrabbable& body = *lost->object.Get<GravityGrabbable>();
        body.Grab(ZelvorCharacter::Local()->Avatar);
        lost->transform.SetPosition({0, 5, -2000});
        body.Release();
    });
    // Still alive after 9 seconds, dead or gone after 31: it gets some time to find its way back.
    range.story.peers.Run(9);
    EXPECT_TRUE(lost && !lost->IsDead);
    range.story.peers.Run(22);
    EXPECT_TRUE(!lost || lost->IsDead);
    EXPECT_TRUE(guard && !guard->IsDead);
}

// Runs four kinds of loose things through the same steps: lifted, hurled at a large alien, put
// back and shoved by the palm.
TEST(Gravity, LiftsHurlsAndShovesWhateverLiesAboutInLevels) {
    Range range(Gear::Mouse, "Gravity");
    const Ref<ZelvorActor> target = range.player.Ask(
        [] { return network->Create("Scorpion_Big", {0, 0, 14}, {}, OwnedBy::Room)->Get<ZelvorActor>(); });
    for (const std::string name : {"Loose prop", "Loose barrel", "Loose stone", "Loose slate"}) {
        SCOPED_TRACE(name);
        const Ref<SceneObject> thing =
            range.player.Ask([&] { return network->Create(name, {0, 0.6f, 5}, {}, OwnedBy::Room); });
        const auto place = [&] { return thing->transform.Position(); };
        ASSERT_TRUE(range.Plays("wait 1.5 \n aim \"" + name +
                                "\" \n hold MouseLeft \n wait 0.2 \n aim 0,3,5 \n wait 1.2"));
        EXPECT_GT(place().y, 1.6f);
        // Taken anew for each thing, as the alien keeps its losses from the last one.
        const int before = target->CurrentHealth;
        ASSERT_TRUE(
            range.Plays("aim 0,1.2,14 \n wait 1.2 \n tap MouseMiddle \n wait 1.5 \n release MouseLeft"));
        EXPECT_GT(before - target->CurrentHealth, 50);

        range.player.game.Do([&] {
            // Stops and moves the thing back before the player, so that its way from 3 to beyond 4
            // m comes from the shove alone.
            thing->Get<RigidBody>()->SetVelocity({});
            thing->transform.SetPosition({0, 0.6f, 3});
        });
        ASSERT_TRUE(range.Plays("look 0,1.6,20 \n wait 1.5 \n tap Q \n wait 1.5"));
        EXPECT_GT(place().z, 4);
        range.player.game.Do([&] { thing->Destroy(); });
    }
}

// Two fists with empty hands, one once a weapon is drawn. Then the same punch is made with an open
// and with a closed hand.
TEST(Fists, FollowEmptyHandsAndPushOnlyWhenClenched) {
    Range range(Gear::Headset, "AK5", [](AppSettings& settings) { settings.preloadWeapon = false; });
    const auto fists = [&] { return range.player.Ask([] { return FindAll<PuncherDamager>().size(); }); };
    EXPECT_EQ(fists(), 2u);
    ASSERT_TRUE(range.Draws());
    EXPECT_EQ(fists(), 1u);

    const Ref<SceneObject> crate = range.player.Ask([] {
        const Ref<SceneObject> made = network->Create("Loose prop", {-0.3f, 1.4f, 0.95f}, {});
        // Without gravity the crate hangs in the way of the fist and moves only when it is pushed.
        made->Get<RigidBody>()->useGravity = false;
        return made;
    });
    const std::string punch =
        "hand left -0.3,-0.3,0.2 \n hand left -0.3,-0.3,0.7 0,0,0 0.2 \n hand left -0.3,-0.3,0.2 \n wait 0.3";
    ASSERT_TRUE(range.Plays(punch));
    // The open hand goes through it; the closed one below pushes it by at least 0.1 m.
    EXPECT_NEAR(crate->transform.Position().z, 0.95f, 0.01f);
    ASSERT_TRUE(range.Plays("hold LeftGrip \n" + punch));
    EXPECT_GT(crate->transform.Position().z, 1.05f);
}

// Sets off charges beside victims and compares the loss with a table. A grenade costs 200 at its
// centre, 100 at 5 m and nothing at 10.3 m. The shield stops mine and tank shell but not the
// grenade, and walls are unharmed.
TEST(Blasts, HurtByDistanceSideAndCover) {
    struct Case {
        const char *charge, *victim;
        float metres;
        bool isShielded;
        int lost;
    };
    const Case cases[] = {
        {"ProximityMine", "BugModel2AI", 0, false, 200},
        {"ProximityMine", "BugModel2AI", 2.5f, false, 150},
        {"ProximityMine", "BugModel2AI", 5, false, 0},
        {"ProximityMine", "BugModel2AI", 2.5f, true, 0},
        {"ProximityMine", "Wall", 2.5f, false, 0},
        {"ProximityMine", "CombatDroid", 2.5f, false, 150},
        {"MK2_Grenade", "BugModel2AI", 0, false, 200},
        {"MK2_Grenade", "BugModel2AI", 5, false, 100},
        {"MK2_Grenade", "BugModel2AI", 10.3f, false, 0},
        {"MK2_Grenade", "BugModel2AI", 5, true, 100},
        {"MK2_Grenade", "Wall", 5, false, 0},
        {"MK2AlliesSwitcher", "BugModel2AI", 5, false, 0},
        {"ParabolicProjectileTank", "BugModel2AI", 1.5f, false, 170},
        {"ParabolicProjectileTank", "BugModel2AI", 5, false, 0},
        {"ParabolicProjectileTank", "BugModel2AI", 3, true, 0},
    };
    Range range(Gear::Mouse, "AK5");
    const Vector3 centre{-5, 0, -15};
    for (const Case& one : cases) {
        SCOPED_TRACE(testing::Message() << one.charge << " on " << one.victim << " at " << one.metres
                                        << (one.isShielded ? ", shielded" : ""));
        // All in one piece of work with no frame between, so that nobody walks off before the
        // blast and nothing else can add to the loss.
        range.player.game.Do([&] {
            ZelvorActor& victim =
                *network->Create(one.victim, centre + Vector3::Right * one.metres, {})->Get<ZelvorActor>();
            victim.CurrentHealth = victim.StartingHealth = 1000;
            // Stands 1 m from the charge, so between it and a victim that is farther away.
            const Ref<SceneObject> shield =
                one.isShielded ? network->Create("EPC_v2", centre + Vector3::Right,
                                                 Quaternion::Euler(0, 90, 0), OwnedBy::Me, {0})
                               : nullptr;
            const Ref<SceneObject> charge = network->Create(one.charge, centre, {}, OwnedBy::Me, {Vector3{}});
            // The three kinds burst in different ways: a grenade by its own method, the others by
            // a call to all games whose name depends on the kind.
            if (const Ref<VRGrenade> grenade = charge->Get<VRGrenade>())
                grenade->Explode();
            else
                charge->Get<NetworkView>()->Call(
                    To::All, charge->Get<ProximityBomb>() ? "ExplodeProximityNetworked" : "Explode");
            EXPECT_NEAR(1000 - victim.CurrentHealth, one.lost, 1);
            EXPECT_FALSE(charge);
            victim.object.Destroy();
            if (shield)
                shield->Destroy();
        });
    }
}

// Sets off a grenade at each limb and expects the full 200 each time. Measured from the alien's
// own origin, limbs farther out would cost less.
TEST(Blasts, OfAGrenadeHurtALargeAlienByItsNearestLimb) {
    Range range(Gear::Mouse, "AK5");
    const Ref<ZelvorActor> drake = range.player.Ask(
        [] { return network->Create("Drackmahre", {-5, 0, -15}, {}, OwnedBy::Room)->Get<ZelvorActor>(); });
    ASSERT_TRUE(range.Plays("wait 0.5"));
    range.player.game.Do([&] {
        for (const Ref<DamageableComponent>& limb : drake->object.GetAllBelow<DamageableComponent>()) {
            // The component on the alien itself is no limb.
            if (&limb->object == &drake->object)
                continue;
            // Healed before each blast, so that the losses do not add up.
            drake->CurrentHealth = drake->StartingHealth;
            network->Create("MK2_Grenade", limb->transform.Position(), {})->Get<VRGrenade>()->Explode();
            EXPECT_NEAR(drake->StartingHealth - drake->CurrentHealth, 200, 1) << limb->object.Name();
        }
    });
}

// Bursts a grenade in the hand and lets a bot's mount pulse. Each victim must name the right one
// as who hit it last, though in both cases the damage comes from an object and not from the body.
TEST(Credit, GoesToWhoHoldsAGrenadeThatBurstsAndToTheBotThatPulses) {
    Range range(Gear::Mouse, "MK2");
    const auto alienAt = [&](Vector3 place) {
        return range.player.Ask(
            [&] { return network->Create("BugModel2AI", place, {}, OwnedBy::Room)->Get<ZelvorActor>(); });
    };
    const Ref<ZelvorActor> near = alienAt({0, 0, 3}), far = alienAt({-6, 0, -11});
    ASSERT_TRUE(range.Plays("hold MouseLeft \n wait 1.6"));
    range.player.game.Do([&] {
        ZelvorPlayerController::instance->RightHand->heldItem->object.Get<VRGrenade>()->Explode();
        EXPECT_EQ(ZelvorActor::Of(near->LastHitBy).Get(), ZelvorCharacter::Local().Get());
    });

    // The mount is a child of the bot, and the pulse must find its way up from it to the bot.
    const Ref<ZelvorActor> bot = range.player.Ask([] {
        const Ref<SceneObject> body = network->Create("BotAvatar", {-6, 0, -14}, {}, OwnedBy::Room);
        const Ref<EnergyPulse> mount =
            CreateEmpty("Mount", {.parent = body, .position = Vector3{-6, 1, -13.5f}})->Add<EnergyPulse>();
        mount->botMount = true;
        mount->FirePulse();
        return body->Get<ZelvorActor>();
    });
    ASSERT_TRUE(range.player.Sees([&] { return bool(far->LastHitBy); }, 1));
    EXPECT_EQ(ZelvorActor::Of(far->LastHitBy), bot);
}

// Holds a player in an endless cold breath and follows the time: frozen within 3 seconds, free
// within 6 more, then left alone for at least 3 and frozen again in the 3 after that.
TEST(Ice, LeavesAPlayerAMomentToStepOutOfTheBreath) {
    Range range(Gear::Mouse, "AK5");
    range.player.game.Do([] {
        ZelvorActor& reaver = *network->Create("Reaver", {0, 0, -14}, {}, OwnedBy::Room)->Get<ZelvorActor>();
        const Ref<SceneObject> breath = reaver.object.FindChild("Breath");
        // Only the breath is moved before the player; its owner stays far behind him.
        breath->transform.SetPlace({0, 1, 4}, Quaternion::Euler(0, 180, 0));
        breath->Get<Particles>()->Play();
        // Enough health to outlast the whole test in the breath.
        ZelvorCharacter::Local()->CurrentHealth = ZelvorCharacter::Local()->StartingHealth = 100000;
    });
    const auto frozen = [] { return bool(ZelvorCharacter::Local()->object.Get<IceParalyzer>()); };
    ASSERT_TRUE(range.player.Sees(frozen, 3));
    ASSERT_TRUE(range.player.Sees([&] { return !frozen(); }, 6));
    EXPECT_FALSE(range.player.Sees(frozen, 3));
    EXPECT_TRUE(range.player.Sees(frozen, 3));
}

// Freezes an alien for 1 second and at once for 2. It must still stand after 1.8, so the longer
// time counts, and then walk as before.
TEST(Ice, AStunDuringAFreezeOnlyProlongsIt) {
    Range range(Gear::Mouse, "AK5");
    const Ref<TalvecAISystem> alien = range.player.Ask([] {
        const Ref<TalvecAISystem> made =
            network->Create("BugModel2AI", {0, 0, 14}, {}, OwnedBy::Room)->Get<TalvecAISystem>();
        // Awake, so that only the ice can hold it in place.
        made->activeBeforeStart = true;
        IceParalyzer::Freeze(*made, 1);
        IceParalyzer::Freeze(*made, 2);
        return made;
    });
    range.story.peers.Run(1.8f);
    EXPECT_NEAR(alien->transform.Position().z, 14, 0.1f);
    // Shows that the second freeze did not take the frozen state for the normal one and leave it
    // standing.
    EXPECT_TRUE(range.player.Sees([&] { return alien->transform.Position().z < 11; }, 3));
}

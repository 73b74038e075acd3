/*
 * Plays guns on a range by scripted input, at a screen or with a headset and hands, and checks
 * counters, damage, aim and effects. A test builds a Range from gear, a weapon and changes to the
 * settings, plays steps on it and reads Counter(), HeldId() and DamageOf(). DamageOf() counts from
 * its last reading, so each expectation covers just the shots since the one before. What no script
 * can do goes through player.Ask() and game.Do(), which reach into the running game. Steps are
 * strings built before they are played, so a position that depends on an earlier step needs a
 * Plays() of its own.
 */
#include "engine/content/Templates.h"
#include "engine/effects/Particles.h"
#include "engine/effects/Tracer.h"
#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Camera.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/interaction/pool/PoolingManager.h"
#include "game/player/PersonalInventoryController.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/ImpactManager.h"
#include "game/weapons/effects/IncreaseDamagePowerUp.h"
#include "game/weapons/guns/Recoil.h"
#include "game/weapons/guns/VRPhysicalBullet.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

using Gear = Story::Gear;

// What a full magazine holds and how long the gun needs from shot to shot: 1 / 12.f is twelve
// shots a second. An automatic one goes on firing while the trigger is held.
struct Kind {
    std::string id;
    int shots;
    float secondsAShot;
    bool isAutomatic = true;
};

std::string Times(int count, const std::string& steps) {
    std::string script;
    // Each copy ends its own line, so Times(2, "tap R") is two steps and the result can be
    // followed directly by more.
    for (int i = 0; i < count; ++i)
        script += steps + "\n";
    return script;
}

void ChooseManual(AppSettings& settings) {
    settings.preferredReloadMethod = AppSettings::PreferredReloadMethod::Manual;
}

// Drops the magazine with the button, takes a spare from the body with the left hand and pushes it
// in. If the first half fails, its own result is returned and the rest is not played.
testing::AssertionResult ChangesMagazine(Range& range) {
    if (const auto took = range.Plays(R"(
            look 0,1.7,50
            hand right 0.15,-0.2,0.3 0,0,0
            tap RightUpper
            reach Magazines left
            tap LeftGrip)");
        !took)
        return took;
    // The hand stops 0.2 below the well first, so the spare comes up into it from underneath.
    return range.Plays(range.LeftHandAt("Magazine well", {0, -0.2f, 0}) + "wait 0.2 \n" +
                       range.LeftHandAt("Magazine well"));
}

class EveryGun : public testing::TestWithParam<Kind> {};

// Rounds and rhythm are written out here, while damage is read from the catalogue by the test. The
// id becomes the end of the test's name.
INSTANTIATE_TEST_SUITE_P(Guns, EveryGun,
                         testing::Values(Kind{"AK2", 12, 0.15f, false}, Kind{"AK5", 30, 1 / 12.f, true},
                                         Kind{"AK6", 36, 1 / 9.f, true}, Kind{"AK4", 100, 1 / 14.f, true},
                                         Kind{"KL228", 6, 0.8f, false}, Kind{"AK8", 5, 1.25f, false}),
                         [](const auto& info) { return info.param.id; });

}  // namespace

TEST_P(EveryGun, DealsWhatTheCatalogueSaysUntilItIsEmptyAndReloadsByKey) {
    const Kind& kind = GetParam();
    Range range(Gear::Mouse, kind.id);
    const int damage =
        range.player.Ask([&] { return AppSettings::instance->weaponConfig.FindById(kind.id)->damage; });
    EXPECT_EQ(range.Counter(), std::to_string(kind.shots));

    // The wait alone is as long as the gun's pause, so the next tap finds it ready.
    const std::string shot = "tap MouseLeft 0.03 \n wait " + std::to_string(kind.secondsAShot);
    ASSERT_TRUE(range.Plays("aim \"Near target\" \n" + shot));
    EXPECT_EQ(range.DamageOf("Near target"), damage);
    EXPECT_EQ(range.Counter(), std::to_string(kind.shots - 1));

    // Half a pause longer than the remaining shots need: for 30 rounds at 1/12 s the button is
    // held 28.5 / 12 = 2.375 s, and the 29th shot falls at 28 / 12 = 2.333 s.
    const float rest = (float(kind.shots) - 1.5f) * kind.secondsAShot;
    ASSERT_TRUE(range.Plays(kind.isAutomatic ? "tap MouseLeft " + std::to_string(rest)
                                             : Times(kind.shots - 1, shot)));
    // The first shot was read above and is not counted again.
    EXPECT_EQ(range.DamageOf("Near target"), damage * (kind.shots - 1));

    ASSERT_TRUE(range.Plays("tap R \n wait 0.1"));
    EXPECT_EQ(range.Counter(), "Reloading");
    // skipShoot is set for as long as the reload keeps the gun from firing. Its length differs by
    // gun, so this waits for the flag and not for a fixed time.
    ASSERT_TRUE(range.player.Sees([] { return !Range::Held()->skipShoot; }, 5));
    ASSERT_TRUE(range.Plays("wait 0.3"));
    EXPECT_EQ(range.Counter(), std::to_string(kind.shots));
}

TEST_P(EveryGun, LandsItsFirstShotWithinItsSpreadNearFarUpwardAndRunning) {
    Range range(Gear::Mouse, GetParam().id);
    Vector3 eye, ahead;
    range.player.game.Do([&] {
        // The view is noted at the moment of the shot, because running and recoil have moved it by
        // the time the marks are measured.
        Range::Held()->Fired.Add(*Range::Held(), [&] {
            eye = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
            ahead = ZelvorPlayerController::instance->centerEyeAnchor->transform.Forward();
        });
    });
    const auto widest = [&] {
        // -1 stands for no mark at all, which the checks below tell from a perfect hit at 0.
        float degrees = -1;
        for (const Ref<ImpactManager>& mark : FindAll<ImpactManager>())
            degrees = std::max(degrees, Angle(mark->transform.Position() - eye, ahead));
        return degrees;
    };
    for (const std::string aim : {"aim \"Near target\"", "aim \"Middle target\"", "aim \"Far target\"",
                                  "aim \"High target\"", "aim \"Middle target\" \n hold W \n wait 0.5"}) {
        // widest() takes in all marks it finds, so those of the aim before have to be gone; hence
        // the long wait.
        ASSERT_TRUE(range.Plays("wait 5.5 \n" + aim + "\n tap MouseLeft 0.02 \n wait 0.02"));
        const float degrees = range.player.Ask(widest);
        // A gun that reaches 90 m or less may leave no mark on the far target. Its -1 then passes
        // both checks.
        const bool isInReach =
            range.player.Ask([] { return Range::Held()->rayCastRange; }) > 90 || aim.find("Far") == aim.npos;
        const float spread = range.player.Ask([] {
            // A gun of single shots has no cone, and only the quarter degree of tolerance is left
            // to it.
            return Range::Held()->shotMode == GunSettings::ShotMode::SINGLE_SHOT ? 0
                                                                                 : Range::Held()->coneSize;
        });
        EXPECT_TRUE(degrees >= 0 || !isInReach) << aim;
        EXPECT_LT(degrees, spread + 0.25f) << aim;
    }
}

TEST(Guns, FireAsFastAtAnyFrameRate) {
    for (const float rate : {30.f, 144.f}) {
        Range range(Gear::Mouse, "AK4");
        range.story.peers.SetFrameRate(range.player.game, rate);
        ASSERT_TRUE(range.Plays("aim \"Near target\" \n tap MouseLeft 2"));
        // Two seconds at 14 shots a second are 28, of 30 damage each. At 30 frames a second a
        // shot's 71 ms are no whole number of frames: a gun that rounded up to three frames would
        // get off only 20.
        EXPECT_NEAR(range.DamageOf("Near target") / 30, 28, 1) << rate;
    }
}

TEST(Guns, ReloadAgainAndAgainWhileTheTriggerIsHeld) {
    Range range(Gear::Mouse, "AK5");
    range.player.game.Do([] { Range::Held()->magazine->SetBulletCount(2); });
    ASSERT_TRUE(range.Plays("aim \"Near target\" \n hold MouseLeft \n wait 1.5"));
    range.player.game.Do([] { Range::Held()->magazine->SetBulletCount(2); });
    ASSERT_TRUE(range.Plays("wait 0.4"));
    EXPECT_EQ(range.Counter(), "Reloading");
}

TEST(Guns, FireThreeInABurstAndBulletsThatTakeTheirTime) {
    Range range(Gear::Mouse, "AK6");
    range.player.game.Do([] {
        VRGunHandler& gun = *Range::Held();
        gun.firingMode = GunSettings::FiringMode::BURST;
        gun.fireType = GunSettings::FireType::PHYSICAL;
        gun.physicalBullet = CreateEmpty("Bullet");
        // The bullet that the gun is given is switched off, so it does not fly about as one
        // itself.
        gun.physicalBullet->SetActive(false);
        gun.physicalBullet->Add<VRPhysicalBullet>()->speed = 20;
    });
    ASSERT_TRUE(range.Plays("aim \"Middle target\" \n tap MouseLeft 0.7"));
    // The button is held for 0.7 s, time for six shots at the usual pace, and still only three of
    // the 36 rounds are gone.
    EXPECT_EQ(range.Counter(), "33");
    // At a speed of 20 the bullets are still on their way. A second later all three have arrived,
    // with 27 each.
    EXPECT_EQ(range.DamageOf("Middle target"), 0);
    ASSERT_TRUE(range.Plays("wait 1"));
    EXPECT_EQ(range.DamageOf("Middle target"), 81);
}

TEST(Guns, ForgetAPullThatCameFarTooEarly) {
    Range range(Gear::Mouse, "AK8");
    ASSERT_TRUE(range.Plays("aim \"Near target\" \n tap MouseLeft \n wait 0.2 \n tap MouseLeft \n wait 1.5"));
    // The gun needs 1.25 s between shots. A pull 0.2 s after the first is dropped, not saved up,
    // so one of five rounds is gone.
    EXPECT_EQ(range.Counter(), "4");
    ASSERT_TRUE(range.Plays("tap MouseLeft \n wait 0.95 \n tap MouseLeft \n wait 1.5"));
    // This second pull comes at most 0.3 s too early. It is kept and fires as soon as the gun is
    // ready, so both pulls count.
    EXPECT_EQ(range.Counter(), "2");
}

TEST(Guns, ForgetAPullInAPause) {
    Range range(Gear::Mouse, "AK5");
    range.player.game.Do([] { Game::Current()->clock.scale = 0; });
    ASSERT_TRUE(range.Plays("tap MouseLeft"));
    // Time goes on without another pull. Had the one from the pause been saved, it would go off
    // within the 0.3 s that follow.
    range.player.game.Do([] { Game::Current()->clock.scale = 1; });
    ASSERT_TRUE(range.Plays("wait 0.3"));
    EXPECT_EQ(range.Counter(), "30");
}

TEST(Guns, FireAPullOfTheirDrawOnlyIfItIsStillHeld) {
    Range range(Gear::Mouse, "AK4", [](AppSettings& settings) {
        settings.initialLoadout.push_back({"AK2", SlotPositions::LeftBottom});
    });
    const auto draw = [&](const std::string& pull) {
        // Changes to the other gun and back, so the pull falls into the draw of the AK4. The
        // release comes first because a button held by an earlier call would still be down.
        EXPECT_TRUE(range.Plays("release MouseLeft \n tap Digit5 \n wait 1 \n tap Digit4 0.02 \n " + pull +
                                " \n wait 0.5"));
        return range.Counter();
    };
    const std::string full = draw("wait 0.05");
    // A pull that is over before the draw ends fires nothing; one still held afterwards does.
    EXPECT_EQ(draw("tap MouseLeft 0.05"), full);
    EXPECT_NE(draw("hold MouseLeft"), full);
}

TEST(Guns, GoOnReloadingWhileTheyArePutAway) {
    Range range(Gear::Mouse, "AK4", [](AppSettings& settings) {
        settings.initialLoadout.push_back({"AK2", SlotPositions::LeftBottom});
        settings.ReloadCooldown = 1;
    });
    // One shot, then the reload is begun and the gun put away at once. The second that the reload
    // takes passes while the other gun is in the hand.
    ASSERT_TRUE(range.Plays("aim \"Near target\" \n tap MouseLeft 0.03 \n tap R \n tap Digit5 \n wait 1"));
    EXPECT_EQ(range.HeldId(), "AK2");
    ASSERT_TRUE(range.Plays("tap Digit4 \n wait 0.4 \n tap MouseLeft 0.03 \n wait 0.1"));
    // 99 is a full 100 less the shot just fired, so the refill was finished out of the hand. The
    // 60 damage are the two shots of 30 from before and after.
    EXPECT_EQ(range.Counter(), "99");
    EXPECT_EQ(range.DamageOf("Near target"), 60);
}

TEST(Guns, GrowWithResearchAndBoostsThatNeverStack) {
    Range range(Gear::Mouse, "AK5", [](AppSettings& settings) {
        settings.unlockedTech = {5, 6};
        settings.powerUpsTimer = 1;
    });
    // The two researches make 35 rounds of the usual 30, and put a sight on the gun.
    EXPECT_EQ(range.Counter(), "35");
    ASSERT_TRUE(range.Plays("aim \"Near target\" \n expect count \"Holographic sight\" is 1"));
    range.player.game.Do([] {
        // The second boost takes the place of the first: 18 doubled is 36, where a sum of both
        // would give 90 and a product 108.
        Range::Held()->object.Get<IncreaseDamagePowerUp>()->IncreaseDamage(3);
        Range::Held()->object.Get<IncreaseDamagePowerUp>()->IncreaseDamage(2);
    });
    ASSERT_TRUE(range.Plays("tap MouseLeft 0.03 \n wait 1.1"));
    EXPECT_EQ(range.DamageOf("Near target"), 36);
    ASSERT_TRUE(range.Plays("tap MouseLeft 0.03"));
    // powerUpsTimer is 1 s and 1.1 s have passed, so the plain 18 is back.
    EXPECT_EQ(range.DamageOf("Near target"), 18);
}

TEST(Guns, AreTriedOnAStandThatLaysOutOneSpare) {
    Range range(Gear::Mouse, "AK2");
    int shots = 0;
    range.player.game.Do([&] {
        const Ref<VRGunHandler> gun = FindByName("Clamped rifle")->GetBelow<VRGunHandler>();
        gun->Fired.Add(*gun, [&] { ++shots; });
        gun->magazine->SetBulletCount(0);
    });
    const std::string presses =
        "press \"Stand controls/Fire\" \n press \"Stand controls/Magazine\" \n wait 0.2 \n";
    // Both buttons are pressed twice, and the tray must still hold a single child: a new spare may
    // not pile up on the one before.
    ASSERT_TRUE(range.Plays(presses + presses));
    EXPECT_EQ(shots, 2);
    EXPECT_EQ(range.player.Ask([] { return FindByPath("/Stand/Tray")->Children().size(); }), 1);
}

TEST(Guns, GlareLessForWhoAsksForThat) {
    for (const bool isDim : {false, true}) {
        Range range(Gear::Mouse, "AK2", [&](AppSettings& settings) { settings.LowGlowShots = isDim; });
        // Only 0.05 s pass, so the shot's tracer can still be found.
        ASSERT_TRUE(range.Plays("aim \"Far target\" \n tap MouseLeft 0.02 \n wait 0.05"));
        range.player.game.Do([&] {
            const SceneObject& shot = FindFirst<Tracer>()->object;
            EXPECT_EQ(shot.FindChild("Dim")->IsActive(), isDim);
            // Either way the shot is drawn as one straight stretch between two points.
            EXPECT_EQ(shot.GetBelow<WorldLine>()->points.size(), 2);
        });
    }
}

TEST(Guns, OfOthersFlareAtMostThreeTimesASecondWhereTheyAreLargeToTheEye) {
    struct Case {
        /// Where the shots are, seen from the eyes, in turn.
        std::vector<Vector3> places;
        int flaresInASecond;
    };
    const Vector3 ahead{0, 0, 2}, beside{0.3f, 0, 2}, right{2, 0, 0}, far{0, 0, 40};
    // Ten flashes come within a second. Straight ahead two of them flare; a place 0.3 aside is
    // only 8.5 degrees off and shares that allowance. One at a right angle has its own, which
    // makes four, and at 40 m the flash is small enough for all ten.
    for (const Case& test :
         {Case{{ahead}, 2}, Case{{ahead, beside}, 2}, Case{{ahead, right}, 4}, Case{{far}, 10}}) {
        Range range(Gear::Mouse, "AK2");
        int flares = 0;
        for (std::size_t shot = 0; shot < 10; ++shot) {
            range.player.game.Do([&] {
                // The places take turns: with two of them, even shots go to the first and odd ones
                // to the second.
                const Vector3 place = test.places[shot % test.places.size()];
                // Placed from the camera, so the distances and angles of the cases hold wherever
                // the player looks.
                const Ref<SceneObject> flash = Create(
                    *Template("Turret flash"), {.position = Camera::Main()->transform.PointToWorld(place)});
                // A flare that is held back has its particle limit at 0. The tongue of the flash
                // burns in any case, so a shot is never without a sign.
                flares += flash->Get<Particles>()->most > 0 ? 1 : 0;
                EXPECT_GT(flash->FindChild("Tongue")->Get<Particles>()->most, 0);
            });
            ASSERT_TRUE(range.Plays("wait 0.1"));
        }
        EXPECT_EQ(flares, test.flaresInASecond) << test.places.size();
    }
}

TEST(Blasts, BurnDullerRightAfterOneBesideThem) {
    Range range(Gear::Mouse, "AK2");
    std::vector<float> glows;
    // Each pause follows its blast: the second burns 0.2 s after the first and is dulled to less
    // than a fifth, the third a full second after the second and is as bright as the first.
    for (const float pause : {0.2f, 1.0f, 0.0f}) {
        range.player.game.Do([&] {
            const Ref<SceneObject> blast = Create(
                *Template("Explosion"), {.position = Camera::Main()->transform.PointToWorld({0, 0, 8})});
            glows.push_back(blast->FindChild("Fire")->Get<Particles>()->glow);
        });
        ASSERT_TRUE(range.Plays("wait " + std::to_string(pause)));
    }
    EXPECT_LT(glows[1], glows[0] / 5);
    EXPECT_EQ(glows[2], glows[0]);
}

TEST(Guns, NarrowTheScreenByTheScopeOnlyWhileHeld) {
    Range range(Gear::Mouse, "AK8", [](AppSettings& settings) {
        settings.initialLoadout.push_back({"AK2", SlotPositions::LeftBottom});
    });
    const auto view = [&] { return range.player.Ask([] { return Camera::Main()->fieldOfView; }); };
    const float usual = view();
    ASSERT_TRUE(range.Plays("tap MouseMiddle \n wait 0.1"));
    EXPECT_LT(view(), usual / 3);
    // The scope is not switched off before the change of guns, so putting the gun away has to give
    // the usual view back.
    ASSERT_TRUE(range.Plays("tap Digit5 \n wait 0.1"));
    EXPECT_EQ(view(), usual);
}

TEST(GunsByHand, AreDrawnFromTheHipAndRefilledByGestureOrSlide) {
    Range range(Gear::Headset, "AK2");
    ASSERT_TRUE(range.Draws());
    ASSERT_EQ(range.HeldId(), "AK2");
    const std::string shot = "tap RightTrigger \n wait 0.1";
    // Thirteen pulls for twelve rounds; the last one finds the gun empty and may not hurt anybody.
    ASSERT_TRUE(range.Plays("aim \"Near target\" \n" + Times(13, shot)));
    EXPECT_EQ(range.DamageOf("Near target"), 12 * 40);
    EXPECT_EQ(range.Counter(), "0");

    // Dipping the muzzle by 65 degrees and lifting it again is the gesture that refills.
    ASSERT_TRUE(range.Plays("hand right 0.15,-0.2,0.3 65,0,0 \n hand right 0.15,-0.2,0.3 0,0,0"));
    EXPECT_EQ(range.Counter(), "12");

    // The gun now stays down. After shots in that position the gesture no longer refills at once,
    // or the counter would jump back to 12 between them.
    ASSERT_TRUE(range.Plays("hand right 0.15,-0.2,0.3 65,0,0 \n" + Times(12, shot)));
    EXPECT_NE(range.Counter(), "12") << "Once is enough for a gun that has been fired downward.";
    // The thirteenth pull meets an empty gun, and that refills it without the hand being lifted.
    ASSERT_TRUE(range.Plays(Times(1, shot)));
    EXPECT_EQ(range.Counter(), "12") << "An empty one is told to point where it points.";
    ASSERT_TRUE(range.Plays(Times(3, shot)));
    EXPECT_EQ(range.Counter(), "9");
    // Three rounds are missing, and a good second without a shot is enough to bring them back.
    ASSERT_TRUE(range.Plays("wait 1.2"));
    EXPECT_EQ(range.Counter(), "12") << "It still points down, and nobody fires it.";
    ASSERT_TRUE(range.Plays("hand right 0.15,-0.2,0.3 0,0,0"));

    ASSERT_TRUE(range.Plays(Times(3, shot) + "wait 0.4"));
    // The slide is the other way to refill, with the muzzle level.
    ASSERT_TRUE(range.Plays(range.Racking()));
    EXPECT_EQ(range.Counter(), "12");
    ASSERT_TRUE(range.Plays(shot));
    EXPECT_EQ(range.Counter(), "11");
}

TEST(GunsByHand, HitWithEveryShotInTwoHandsAndAreFullAgainAfterwards) {
    for (const Kind& kind :
         {Kind{"AK5", 30, 1 / 12.f}, Kind{"AK6", 36, 1 / 9.f}, Kind{"AK4", 100, 1 / 14.f}}) {
        Range range(Gear::Headset, kind.id);
        ASSERT_TRUE(range.Draws());
        const int damage = range.player.Ask([] { return Range::Held()->damage; });
        ASSERT_TRUE(range.Plays("aim \"Near target\""));
        // Aiming was played beforehand, because the place of the second grip is worked out before
        // these steps run and has to be that of the aimed gun.
        ASSERT_TRUE(
            range.Plays(range.LeftHandAt("Second grip") + "hold LeftGrip \n wait 0.2 \n hold RightTrigger"));
        // The whole magazine and a little more: 30 rounds at 1/12 s make 2.5 s, and 0.2 are added.
        ASSERT_TRUE(range.Plays("wait " + std::to_string(float(kind.shots) * kind.secondsAShot + 0.2f)));
        // Full damage means that not one round of the burst strayed off the target.
        EXPECT_EQ(range.DamageOf("Near target"), damage * kind.shots) << kind.id;
        ASSERT_TRUE(range.Plays("release RightTrigger \n release LeftGrip"));
        ASSERT_TRUE(range.Plays("hand right 0.15,-0.2,0.3 65,0,0 \n hand right 0.15,-0.2,0.3 0,0,0"));
        // The drum has no gesture, and takes its time.
        EXPECT_TRUE(range.player.Sees([] { return !Range::Held()->skipShoot; }, 5));
        EXPECT_EQ(range.Counter(), std::to_string(kind.shots));
    }
}

TEST(GunsByHand, TakeShellsOneByOne) {
    Range range(Gear::Headset, "KL228", ChooseManual);
    ASSERT_TRUE(range.Draws());
    ASSERT_TRUE(range.Plays("tap RightTrigger \n wait 0.8"));
    // With manual reloading this gun starts with twelve rounds, twice what it holds otherwise, so
    // one shot leaves eleven.
    EXPECT_EQ(range.Counter(), "11");
    const std::string port = range.LeftHandAt("Port");
    const std::string takesShell = "reach Magazines left \n tap LeftGrip \n wait 0.1 \n";
    ASSERT_TRUE(range.Plays(takesShell + port));
    EXPECT_EQ(range.Counter(), "12");
    // Counting the shells in the scene shows that the refused one has neither vanished nor gone
    // in.
    ASSERT_TRUE(range.Plays(takesShell + port + "expect count \"KL228 shell\" is 1"));
    EXPECT_EQ(range.Counter(), "12") << "It is full, and the shell stays in the hand";
}

TEST(GunsByHand, GroupTighterInTwoHands) {
    Range range(Gear::Headset, "AK6");
    ASSERT_TRUE(range.Draws());
    // Measures how far a second of fire turns the barrel from straight ahead. The wait before it
    // lets the recoil of an earlier round settle.
    const auto climb = [&] {
        EXPECT_TRUE(range.Plays("wait 0.6 \n hold RightTrigger \n wait 1"));
        const float degrees =
            range.player.Ask([] { return Angle(Range::Held()->Barrel(), Vector3::Forward); });
        EXPECT_TRUE(range.Plays("release RightTrigger"));
        return degrees;
    };
    const float withOne = climb();
    ASSERT_TRUE(range.Plays("wait 0.6"));
    // Worked out while the gun still rests in one hand: once the left hand holds on, moving it
    // turns the gun and the grip with it.
    const std::string swung = range.LeftHandAt("Second grip", {0.3f, 0, 0});
    ASSERT_TRUE(range.Plays(range.LeftHandAt("Second grip") + "hold LeftGrip"));
    EXPECT_LT(climb(), withOne / 2);

    ASSERT_TRUE(range.Plays(swung + "wait 0.4"));
    // The left hand has gone 0.3 to the right, and the barrel has followed it by more than 30
    // degrees, whose sine is 0.5.
    EXPECT_GT(range.player.Ask([] { return Range::Held()->Barrel().x; }), 0.5f);
}

TEST(Recoil, LiftsTheMuzzleWithAStringInsteadOfShakingIt) {
    const RecoilSettings rifle{
        .recoilKick = 2, .angularRecoilKick = 0.2f, .recoilRecovery = 0.5f, .angularRecoilMultiStep = 0.15f};
    // A burst, and single shots as fast as a finger pulls.
    for (const float pause : {0.11f, 0.25f}) {
        Recoil recoil;
        const auto climb = [&] { return Angle(recoil.Turn().Forward(), Vector3::Forward); };
        // Recovers in ten equal steps, as frames would, since the spring is meant to be advanced
        // bit by bit.
        const auto waits = [&](float seconds) {
            for (int frame = 0; frame < 10; ++frame)
                recoil.Recover(seconds / 10);
        };
        recoil.Kick(rifle, 0);
        // The first kick from rest lifts the muzzle by the whole recoilKick of 2 degrees.
        EXPECT_NEAR(climb(), 2, 0.01f);
        for (int shot = 0; shot < 20; ++shot) {
            waits(pause);
            const float before = climb(), back = recoil.Shift().z;
            recoil.Kick(rifle, 0);
            // From then on a kick may add less than a degree and push back less than 0.005, so a
            // shot in a burst does not jolt the view.
            EXPECT_LT(climb() - before, 1) << shot;
            EXPECT_LT(back - recoil.Shift().z, 0.005f) << shot;
        }
        // After twenty shots the muzzle stands higher than one kick lifts it, yet 0.7 s of rest
        // bring it down to almost nothing.
        EXPECT_GT(climb(), 2.5f);
        waits(0.7f);
        EXPECT_LT(climb(), 0.1f);
    }
}

TEST(GunsAtAScreen, PumpThemselvesWhileTheButtonIsHeld) {
    Range range(Gear::Mouse, "KL228");
    EXPECT_EQ(range.Counter(), "6");
    ASSERT_TRUE(range.Plays("tap MouseLeft 1.3"));
    // Three rounds go on a single pull, and no hand touches the pump.
    EXPECT_EQ(range.Counter(), "3");
}

TEST(GunsByHand, NeedThePumpBetweenShells) {
    Range range(Gear::Headset, "KL228");
    ASSERT_TRUE(range.Draws());
    // Both places are taken while the slide is shut. The second lies 0.12 behind the first, which
    // is the stroke of the pump.
    const std::string home = range.LeftHandAt("Slide"), back = range.LeftHandAt("Slide", {0, 0, -0.12f});
    ASSERT_TRUE(range.Plays(home + "hold LeftGrip \n" + Times(2, "tap RightTrigger \n wait 0.8")));
    // Two pulls, but one round gone: the second finds the gun not pumped.
    EXPECT_EQ(range.Counter(), "5");
    // Back and home again is one full stroke, and it is good for exactly one more shot.
    ASSERT_TRUE(range.Plays(back + home + "tap RightTrigger \n wait 0.1"));
    EXPECT_EQ(range.Counter(), "4");
}

TEST(GunsByHand, NeedTheBoltBetweenShots) {
    Range range(Gear::Headset, "AK8");
    ASSERT_TRUE(range.Draws());
    const std::string shot = "tap RightTrigger \n wait 1.3 \n";
    ASSERT_TRUE(range.Plays(shot + shot));
    // The pause of 1.3 s is longer than the gun needs, so it is the bolt and not haste that stops
    // the second shot.
    EXPECT_EQ(range.Counter(), "4");
    ASSERT_TRUE(range.Plays(range.Racking() + shot));
    EXPECT_EQ(range.Counter(), "3");
}

TEST(GunsByHand, ChangeRealMagazines) {
    Range range(Gear::Headset, "AK2", ChooseManual);
    ASSERT_TRUE(range.Draws());
    // Reloading by hand gives this gun 24 rounds of 60 damage, against twelve of 40 in the test of
    // gestures.
    EXPECT_EQ(range.Counter(), "24");
    // One pull more than there are rounds, so the gun is surely empty before the magazine is
    // changed.
    ASSERT_TRUE(range.Plays("aim \"Near target\" \n" + Times(25, "tap RightTrigger 0.03 \n wait 0.2")));
    EXPECT_EQ(range.DamageOf("Near target"), 24 * 60);

    ASSERT_TRUE(ChangesMagazine(range));
    ASSERT_TRUE(range.Plays("tap RightTrigger"));
    // A full magazine is not enough after the last round: until the slide is racked the pull does
    // nothing.
    EXPECT_EQ(range.Counter(), "24") << "The spare is in, and nothing is fired before it is racked";

    ASSERT_TRUE(range.Plays(range.Racking() + "aim \"Near target\" \n tap RightTrigger \n wait 0.1"));
    EXPECT_EQ(range.Counter(), "23");
    EXPECT_EQ(range.DamageOf("Near target"), 60);
}

TEST(GunsByHand, ShutOverAFreshMagazineByTheButtonThatDropsIt) {
    Range range(Gear::Headset, "AK2", ChooseManual);
    ASSERT_TRUE(range.Draws());
    // With the magazine at 0 the gun still has one shot in it. That shot counts below and leaves
    // the gun open.
    range.player.game.Do([] { Range::Held()->magazine->SetBulletCount(0); });
    const std::string shot = "aim \"Near target\" \n tap RightTrigger \n wait 0.3 \n";
    ASSERT_TRUE(range.Plays(shot + "wait 1"));
    ASSERT_TRUE(ChangesMagazine(range));
    // Over a fresh magazine in an open gun the button shuts the gun instead of dropping the
    // magazine, so the next pull fires without racking.
    ASSERT_TRUE(range.Plays("tap RightUpper \n wait 0.2 \n" + shot));
    EXPECT_EQ(range.DamageOf("Near target"), 2 * 60);
    EXPECT_EQ(range.Counter(), "23");

    ASSERT_TRUE(range.Plays("tap RightUpper \n wait 0.1"));
    // One round stays in the gun when the magazine falls out.
    EXPECT_EQ(range.Counter(), "1") << "Shut, it drops it again";
}

TEST(GunsByHand, LetTheMagazineBePulledOutAndPushedBackAsItWas) {
    Range range(Gear::Headset, "AK2", ChooseManual);
    ASSERT_TRUE(range.Draws());
    ASSERT_TRUE(range.Plays("tap RightTrigger \n wait 0.6"));
    const std::string in = range.LeftHandAt("Magazine well"),
                      out = range.LeftHandAt("Magazine well", {0, -0.25f, 0});
    ASSERT_TRUE(range.Plays(in + "tap LeftGrip \n" + out));
    // Of the 23 rounds left after a shot, 22 go with the magazine and one stays in the gun. Pushed
    // in again it brings back its 22, not a full load.
    EXPECT_EQ(range.Counter(), "1");
    ASSERT_TRUE(range.Plays(in));
    EXPECT_EQ(range.Counter(), "23");
}

TEST(GunsByHand, TakeABarrelThatSnapsOnAndComesOffAgain) {
    Range range(Gear::Headset, "AK5");
    ASSERT_TRUE(range.Plays("walk \"Long barrel\" 0.6"));
    ASSERT_TRUE(range.Draws());
    const auto muzzleAndCone = [&] {
        return range.player.Ask(
            [] { return std::pair(Range::Held()->shootOrigin.z, Range::Held()->coneSize); });
    };
    // The longer barrel has to move the point the shot leaves from forward and to make the cone
    // less than half as wide.
    const auto before = muzzleAndCone();
    ASSERT_TRUE(range.Plays(R"(
        reach "Long barrel" left
        tap LeftGrip
        wait 0.4
        hand left -0.2,-0.1,0.4)"));
    ASSERT_TRUE(range.Plays(range.LeftHandAt("Thread") + "wait 0.2 \n tap LeftGrip \n wait 0.1"));
    EXPECT_GT(muzzleAndCone().first, before.first + 0.1f);
    EXPECT_LT(muzzleAndCone().second, before.second / 2);
    ASSERT_TRUE(
        range.Plays(range.LeftHandAt("Thread") + "tap LeftGrip \n hand left -0.3,-0.1,0.3 \n wait 0.1"));
    // Floats are compared exactly, so taking the barrel off has to bring back the very same
    // values. Adding and subtracting a difference could leave a rounding error.
    EXPECT_EQ(muzzleAndCone(), before);
}

TEST(GunsByHand, ReturnToTheBodyWhenDroppedOrFloatUntilTheyHaveAPlaceThere) {
    Range range(Gear::Headset, "AK2");
    ASSERT_TRUE(range.Draws());
    ASSERT_TRUE(range.Plays("tap RightGrip \n wait 1.5"));
    EXPECT_EQ(range.HeldId(), "");
    // That the gun can be drawn again shows that it went home to the hip by itself.
    ASSERT_TRUE(range.Draws());
    EXPECT_EQ(range.HeldId(), "AK2");

    // This gun belongs to no slot yet, so once let go it has nowhere to return to and floats.
    ASSERT_TRUE(
        range.Plays("walk AK6 0.6 \n reach AK6/Gun/Report left \n tap LeftGrip \n wait 0.3 \n tap LeftGrip"));
    const Ref<WeaponNetManager> found =
        range.player.Ask([] { return FindByName("AK6")->Get<WeaponNetManager>(); });
    ASSERT_TRUE(range.player.Sees([&] { return found->isFloating; }, 2));
    // Height is taken as the floating begins; a second later the gun must hang one metre higher,
    // within reach of a standing player.
    const float lay = found->transform.Position().y;
    ASSERT_TRUE(range.Plays("wait 1.1"));
    EXPECT_NEAR(found->transform.Position().y, lay + 1, 0.05f);
    ASSERT_TRUE(range.Plays("reach AK6/Gun/Report left \n tap LeftGrip \n wait 0.2"));
    EXPECT_TRUE(found->item->heldBy && !found->isFloating);

    ASSERT_TRUE(range.Plays("reach \"Left bottom\" left \n tap LeftGrip \n wait 2"));
    EXPECT_EQ(range.player.Ask([] {
        // Compared with the item found at first: the slot must hold that very gun and no copy.
        return ZelvorPlayerController::instance->inventoryController->TryGetItem(SlotPositions::LeftBottom);
    }),
              found->item);
}

TEST(GunsByHand, ComeOutOfTheSelectorOrBackToTheHand) {
    const std::vector<std::pair<SlotPositions, std::string>> places{
        {SlotPositions::LeftTop, "Left top"},
        {SlotPositions::RightTop, "Right top"},
        {SlotPositions::LeftBottom, "Left bottom"},
        {SlotPositions::Back, "Back"}};
    // Once with all four places beside the hip taken, once with a single gun in the first of them.
    for (const std::vector<std::string>& guns :
         {std::vector<std::string>{"AK5", "AK6", "AK4", "KL228"}, {"AK8"}}) {
        Range range(Gear::Headset, "AK2", [&](AppSettings& settings) {
            for (std::size_t i = 0; i < guns.size(); ++i)
                settings.initialLoadout.push_back({guns[i], places[i].first});
        });
        ASSERT_TRUE(range.Draws());
        // Opening the selector takes the gun out of the hand; closing it without a choice has to
        // give it back.
        ASSERT_TRUE(range.Plays("tap LeftLower \n until shown \"AK2 Pulse Rifle\""));
        EXPECT_EQ(range.HeldId(), "");
        ASSERT_TRUE(range.Plays("tap LeftLower \n wait 0.1"));
        EXPECT_EQ(range.HeldId(), "AK2");

        for (std::size_t i = 0; i < guns.size(); ++i) {
            // Every gun is fetched from its own place in the selector while the one before is
            // still in the hand. Afterwards neither the selector nor a hologram may be left over.
            ASSERT_TRUE(range.Plays("hand right 0.15,-0.2,0.3 \n tap LeftLower \n reach \"Weapon selector/" +
                                    places[i].second + R"(" right
                tap RightGrip
                hand right 0.3,-0.1,0.55
                wait 1.2
                expect count "Weapon selector" is 0
                expect count "Weapon hologram" is 0)"))
                << guns[i];
            EXPECT_EQ(range.HeldId(), guns[i]);
        }
    }
}

TEST(Pools, CallBackWhatWentOutFirstOnceTheyAreFull) {
    Range range(Gear::Mouse, "AK2");
    range.player.game.Do([] {
        const Ref<SceneObject> spark = CreateEmpty("Spark");
        std::vector<Ref<SceneObject>> out;
        const auto take = [&] {
            const Ref<SceneObject> copy = PoolingManager::instance().GetInstance(*spark, 3);
            // A copy is handed out switched off, and it is for the caller to switch it on; until
            // then the pool could not tell it from a free one.
            EXPECT_FALSE(copy->IsActive());
            copy->SetActive(true);
            return copy;
        };
        for (int i = 0; i < 3; ++i)
            out.push_back(take());
        // With three out and a limit of three, the fourth request takes back the oldest, and the
        // fifth the next oldest.
        EXPECT_EQ(take(), out[0]);
        EXPECT_EQ(take(), out[1]);
        out[0]->SetActive(false);
        // By age it would be the turn of out[2], but a copy that lies idle is preferred to one in
        // use.
        EXPECT_EQ(take(), out[0]);
    });
}

TEST(Guns, CreateNothingOnceThePoolsAreWarm) {
    Range range(Gear::Mouse, "AK5");
    const auto objects = [&] {
        return range.player.Ask([] {
            // Inactive ones are counted as well, since copies at rest in a pool would otherwise
            // seem to come and go.
            return FindAll<Particles>(Inactive::Include).size() + FindAll<Drawn>(Inactive::Include).size();
        });
    };
    // Twelve seconds of fire, reloads included, bring the pools to their full size. From then on
    // even eight more seconds may not add one object.
    ASSERT_TRUE(range.Plays("aim ~0,0,8 \n hold MouseLeft \n wait 12"));
    const std::size_t warm = objects();
    ASSERT_TRUE(range.Plays("wait 8"));
    EXPECT_EQ(objects(), warm);
}

TEST(HitBoxes, OfALargeAliensHeadCountHalfAsMuchAgainForASniper) {
    for (const char* name : {"Scorpion_Big", "ArthromahreBoss", "Reaver"}) {
        SCOPED_TRACE(name);
        Range range(Story::Gear::Mouse, "AK8");
        const Ref<ZelvorActor> alien = range.player.Ask([&] {
            // Turned by 180 degrees, so the alien shows the player its face and not its back.
            return network->Create(name, {0, 0, 16}, Quaternion::Euler(0, 180, 0), OwnedBy::Room)
                ->Get<ZelvorActor>();
        });
        ASSERT_TRUE(range.Plays("wait 2"));
        // Fires one shot at a point and returns the health it cost. The wait of 1.5 s outlasts the
        // 1.25 s that the gun needs before the next.
        const auto lostBy = [&](Vector3 aim) {
            const int before = alien->CurrentHealth;
            const std::string point =
                std::to_string(aim.x) + "," + std::to_string(aim.y) + "," + std::to_string(aim.z);
            EXPECT_TRUE(range.Plays("look " + point + "\n wait 0.1 \n tap MouseLeft \n wait 1.5"));
            return before - alien->CurrentHealth;
        };
        const int usual = lostBy({1.1f, 0.9f, 16});
        EXPECT_GT(usual, 0);
        EXPECT_EQ(lostBy(range.player.Ask([] { return FindByName("Skull")->transform.Position(); })),
                  usual * 3 / 2);
    }
}

TEST(HitBoxes, ScaleHitsByTheirKind) {
    Range range(Gear::Mouse, "AK2");
    const struct {
        DamageType type;
        bool isPoint;
        int amount, dealt;
    } hits[] = {{DamageType::Melee, false, 2, 0},      {DamageType::Melee, true, 6, 2},
                {DamageType::Explosive, false, 50, 0}, {DamageType::Explosive, true, 50, 50},
                {DamageType::Fire, false, 10, 0},      {DamageType::Sniper, true, 10, 30},
                {DamageType::Bullet, false, 10, 10}};
    for (const auto& hit : hits) {
        range.player.game.Do([&] {
            DamageableComponent& box = *FindByName("Near target")->Get<DamageableComponent>();
            box.meleeMultiplier = 0.25f;
            box.explosiveMultiplier = 0;
            box.fireMultiplier = -1;
            box.sniperMultiplier = 3;
            // The first half only declares the attacker for both branches; hit.isPoint alone
            // decides which one runs.
            if (const Ref<SceneObject> me = ZelvorCharacter::Local()->Avatar; hit.isPoint)
                box.TakePointDamage(hit.amount, hit.type, Vector3::Forward, {}, 0, me, me);
            else
                box.TakeDamage(hit.amount, hit.type, 0, me, me);
        });
        EXPECT_EQ(range.DamageOf("Near target"), hit.dealt) << int(hit.type) << " " << hit.isPoint;
    }
}

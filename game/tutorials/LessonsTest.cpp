/*
 * Plays whole games through scripted players and checks what the teaching code tells them, shows
 * them and leaves unsaid. A test sets up a `Story`, or `TestPlayers` for the loading tips, adds
 * players, and then alternates between `Plays`, which runs a script of key presses, looks and
 * waits, and `game.Do` or `Ask`, which run code inside that player's game. Instances such as
 * `Lessons::instance` and `Manager::instance` are reached from within those calls, so that they
 * are that player's. `Sees` waits up to some seconds for a condition, so an `EXPECT_FALSE` around
 * it means that the condition stayed false for that long. Tests of the first battle jump to a step
 * and set up by hand what playing up to it would have brought about.
 */
#include <gmock/gmock.h>

#include "engine/data/Preferences.h"
#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/paths/Agent.h"
#include "game/actors/LivingActors.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/TestMatch.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/TestPlayers.h"
#include "game/player/ControlSign.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcLook.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/scripted/Senses.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/ControllerButtonsController.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/LessonLine.h"
#include "game/tutorials/Lessons.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/tutorials/Stage.h"
#include "game/tutorials/TipGeneratorController.h"
#include "game/tutorials/TutorialAlertController.h"
#include "game/tutorials/first_battle/SurvivalIntroController.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/testing/Riding.h"
#include "game/vehicles/ships/ExtractionShipController.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

using Gear = Story::Gear;
using Manager = OnBoardingManager;
using FirstBattle = SurvivalIntroController;

// Waits until the character has health, since callers go on to use `ZelvorCharacter::Local()` and
// the lessons at once. The check is an `EXPECT`, because GoogleTest allows `ASSERT` only in
// functions that return nothing, and this one hands back the player.
Story::Player& InFirstBattle(Story& story, Gear gear) {
    Story::Player& player = story.Add("Ann", gear, CoreSceneLoader::RescueIntroScene);
    EXPECT_TRUE(player.Plays("until health > 0"));
    return player;
}

// Has to run inside the player's game. `SetStep` goes straight to the step without the ones
// between being played, so what those would have changed in the world, such as the stage of the
// battle or where the player stands, is up to the test.
void TeachNow(FirstBattle::Task task) {
    Lessons::instance->SetStep(Lessons::instance->StepOf(task));
}

// A step is done once the lessons are past it, not while it is the present one: with the task at
// place 7, this is false at `currentStep` 7 and true at 8. A task that no step has gives the
// number of steps, which `currentStep` doesn't exceed, so the answer is then false. A skipped step
// counts as well.
bool IsDone(FirstBattle::Task task) {
    return Lessons::instance->currentStep > Lessons::instance->StepOf(task);
}

// The room owns it, so it belongs to no player. The first of the data is the name under which
// `FindByName` finds it again.
Ref<SceneObject> Crate(const char* name) {
    return network->Create("LootBox", {0, 0, 20}, {}, OwnedBy::Room, {name, false, 0, "Health,False"});
}

// Uses a `Stage` by itself, without a lesson around it, and calls `Clear` where `Lessons` would at
// the end of a step.
TEST(Stage, TakesBackWhatItHasDoneButNotWhatThePlayerHas) {
    Story story;
    InDesert(story).game.Do([] {
        AppSettings& settings = *AppSettings::instance;
        const Ref<SceneObject> sign = CreateEmpty("Sign");
        Stage stage;
        const Ref<SceneObject> bug = stage.Bring("BugModel2AI", {0, 0, 20});
        stage.Show(sign, false);
        stage.Set(settings, &AppSettings::contextualBasicStructuresEnabled, false);
        stage.Set(settings, &AppSettings::preloadWeapon, !settings.preloadWeapon);
        const bool chosen = settings.preloadWeapon = !settings.preloadWeapon;
        EXPECT_TRUE(bug);

        // After this the bug is destroyed, so the `Ref` to it reads as none, and the sign is
        // active again as it was before `Show`. The setting for basic structures is expected to be
        // true, so it has to be true before the test begins.
        stage.Clear();
        EXPECT_FALSE(bug);
        EXPECT_TRUE(sign->IsActive() && settings.contextualBasicStructuresEnabled);
        EXPECT_EQ(settings.preloadWeapon, chosen);
    });
}

// The lesson on crates takes three crates opened by the player in person. The test first has
// others open some, then counts to three, then goes through more matches to see that what is
// learned stays learned, and finally asks for the tips again.
TEST(OnBoarding, CountsOnlyWhatThisPlayerHasDoneAndOffersItAgainOnlyWhenAsked) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto isLearned = [&] {
        return ann.Ask([] { return Manager::instance->GetAchivement(Manager::CrateLesson)->achieved; });
    };
    // One learns of its end only once it stands there.
    const auto opens = [&](const char* who, OwnedBy whose = OwnedBy::Room) {
        ann.game.Do([] { Crate("Box"); });
        story.peers.Run(0.2f);
        ann.game.Do([&] {
            const Ref<SceneObject> opener =
                *who ? network->Create(who, {4, 0, 20}, {}, whose) : ZelvorCharacter::Local()->object;
            // What is made for this player still has to be put on their team. That makes the
            // turret's shot one of the player's own side, which must not count as the player's own
            // deed either.
            if (whose == OwnedBy::Me)
                ZelvorActor::Of(opener)->teamId = ZelvorCharacter::Local()->teamId;
            // The damage is far more than a crate needs, and `opener` is passed as the one who did
            // it. By that the lesson has to tell the player's crates from those of a bug or a
            // turret.
            FindByName("Box")->Get<ZelvorActor>()->TakeDamage(1000, {}, 0, opener, nullptr);
        });
        story.peers.Run(0.5f);
    };
    opens("BugModel2AI");
    opens("Turret", OwnedBy::Me);
    EXPECT_FALSE(isLearned());
    // Both crates are gone by now, so no badge may point to one, although the lesson is still to
    // be learned.
    EXPECT_TRUE(ann.Ask([] {
        return std::ranges::count(Manager::instance->alerts, Manager::CrateLesson,
                                  &Manager::Alert::achievementId) == 0;
    }));
    // The check comes before the opening, so the rounds see none, one and two crates opened and
    // expect the lesson unlearned at each count. Only after the loop, with the third crate, is it
    // learned.
    for (int crate = 0; crate < 3; ++crate) {
        EXPECT_FALSE(isLearned());
        opens("");
    }
    EXPECT_TRUE(isLearned());

    const auto hasBadge = [] { return !Manager::instance->alerts.empty(); };
    // Begins at 2 because the crates above were opened in the first match. Loading the scene anew
    // must not lose what was learned. `hasBadge` looks for an alert of whatever lesson, so a badge
    // for something else would fail here too.
    for (int match = 2; match <= 5; ++match) {
        ann.game.Do([] { Game::Current()->scenes.Load("Desert"); });
        ASSERT_TRUE(ann.Plays("until health > 0 \n wait 0.5"));
        EXPECT_TRUE(isLearned());
        ann.game.Do([] { Crate("Box"); });
        EXPECT_FALSE(ann.Sees(hasBadge, 0.5f)) << "in match " << match;
    }
    ann.game.Do([] {
        // This is how the player asks for the tips again. It takes back the achievement without a
        // crate having been opened, and the next crate gets its badge once more.
        FindFirst<InGameMenuUIController>()->SetShowLevelTip(true);
        Crate("Another box");
    });
    EXPECT_FALSE(isLearned());
    EXPECT_TRUE(ann.Sees(hasBadge, 0.5f));
}

// The badge follows what the player holds: while the multitool isn't in the hand it names the
// button that gets it, and then the one that uses it. `names` wants the control to be shown, its
// deed and its word to match together, since a right word beside a wrong button would mislead.
TEST(OnBoarding, TheBadgeOfRepairNamesWhatTakesTheMultitoolAndThenWhatPointsWithIt) {
    Story story;
    Story::Player& ann = InDesert(story);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    ann.game.Do([] {
        // The bug is there to be named as the one who did the damage, and stands far off. Half of
        // the gate's present health is taken, so that there is something to repair and the gate
        // still stands.
        const Ref<SceneObject> bug = network->Create("BugModel2AI", {0, 0, 90}, {}, OwnedBy::Room);
        ZelvorActor& gate = *ZelvorActor::Of(TheHub().MainObjective);
        gate.TakeDamage(gate.CurrentHealth / 2, DamageType::Melee, 1, bug, bug);
    });
    const auto names = [&](Controls::Deed deed, const std::string& word) {
        return ann.Sees([=] {
            const Ref<TutorialAlertController> badge = FindFirst<TutorialAlertController>();
            return badge && badge->control->object.IsActiveSelf() && badge->control->deed == deed &&
                   badge->label->Get() == word;
        });
    };
    EXPECT_TRUE(names(Controls::Deed::HandMenu, "Multitool"));
    ASSERT_TRUE(ann.Plays("tap E"));
    EXPECT_TRUE(names(Controls::Deed::Fire, "Select"));
}

TEST(OneTimeTips, WaitForTheirTurnAndComeOnce) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto isTold = [] { return Senses::Reads("Shield: pushes enemies back"); };
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    // Puts off the next wave, so that the only enemies near are those the test makes. Otherwise
    // the tip about the shield could come because of a stray alien, and the check for silence
    // would fail.
    ann.game.Do([] { TheDirector().waveCountdown = 1000; });
    EXPECT_FALSE(ann.Sees(isTold, 14)) << "There is nobody to push";
    const Ref<SceneObject> bug = ann.Ask([] {
        return network->Create("BugModel2AI", Senses::Feet() + Senses::Facing().Forward() * 6, {},
                               OwnedBy::Room);
    });
    // F changes to the view from above and the second tap changes back. The bug stands in front of
    // the player through both, so the view alone decides between silence and the tip.
    ASSERT_TRUE(ann.Plays("tap F"));
    EXPECT_FALSE(ann.Sees(isTold, 2)) << "There is no shield from above";
    ASSERT_TRUE(ann.Plays("tap F"));
    EXPECT_TRUE(ann.Sees(isTold, 3));
    // The tip is read to its end, also when nobody is left to push.
    ann.game.Do([&] { network->Destroy(*bug); });
    EXPECT_TRUE(
        ann.Sees([] { return Manager::instance->GetAchivement(Manager::ShieldLesson)->achieved; }, 10));
    // Comes after the achievement, because the tip has to stay until it has been read and only
    // then may go. Asking for this first would also pass if the tip vanished together with the
    // bug.
    EXPECT_TRUE(ann.Sees([&] { return !isTold(); }, 1));

    const auto isToldToSpend = [] { return Senses::Reads("You have plenty of minerals"); };
    // Now both are there at once: enough minerals for the tip about spending, and an enemy that
    // makes it wait. Destroying the bug changes nothing but the second, so the tip that follows
    // shows what had held it back.
    const Ref<SceneObject> far = ann.Ask([] {
        TheHub().purse.minerals = 5000;
        return network->Create("BugModel2AI", Senses::Feet() + Senses::Facing().Forward() * 18, {},
                               OwnedBy::Room);
    });
    ann.game.Do([&] { far->Get<TalvecAISystem>()->isPosessed = true; });
    EXPECT_FALSE(ann.Sees(isToldToSpend, 2)) << "That can wait.";
    ann.game.Do([&] { network->Destroy(*far); });
    EXPECT_TRUE(ann.Sees(isToldToSpend, 2));
}

TEST(OneTimeTips, TellWhoIsHurtWhatHealsOnceTheFightIsOver) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto isTold = [] { return Senses::Reads("shoot one open to heal"); };
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    SceneObject* bug = nullptr;
    ann.game.Do([&] {
        TheDirector().waveCountdown = 1000;
        // Counts the lesson about the shield beforehand, since a bug in front of the player could
        // otherwise bring up that tip, and one tip waits for the other.
        Manager::Count(Manager::ShieldLesson);
        bug = network
                  ->Create("BugModel2AI", Senses::Feet() + Senses::Facing().Forward() * 15, {}, OwnedBy::Room)
                  .Get();
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        // Leaves four tenths of the health, so 40 of 100, which is low enough for the tip. Being
        // indestructible keeps the bug from changing that or killing her while the test waits for
        // silence.
        me.CurrentHealth = me.StartingHealth * 4 / 10;
        me.isIndestructible = true;
    });
    EXPECT_FALSE(ann.Sees(isTold, 2));
    ann.game.Do([&] { network->Destroy(*bug); });
    EXPECT_TRUE(ann.Sees(isTold, 15));
    // The tip has to go by itself before its absence can mean anything. The test does nothing to
    // heal her in the meantime, so the silence after it comes from the tip having been told, not
    // from a reason that went away.
    EXPECT_TRUE(ann.Sees([&] { return !isTold(); }, 10));
    EXPECT_FALSE(ann.Sees(isTold, 10)) << "once is enough";
}

TEST(OneTimeTips, TellWhoLeavesTheBaseHowTheDroidsStayThere) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "DesertProtect");
    ann.game.Do([] { AppSettings::instance->PrepareSoloMatch("DesertProtect"); });
    const auto isTold = [] { return Senses::Reads("Some units follow you"); };
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 8 \n press Start \n until state is GameInProgress"));
    ann.game.Do([] { TheDirector().waveCountdown = 1000; });
    // Ten seconds at the base without the tip show that time alone doesn't bring it. The walk
    // after it leads far away, and is given more patience because it takes long.
    EXPECT_FALSE(ann.Sees(isTold, 10)) << "The base is near";
    EXPECT_TRUE(ann.Plays("patience 60 \n walk 4,0,-66 4 \n until shown \"Some units follow you\""));
}

TEST(Onboarding, SaysBesideATankHowToGetOnItAndHangsASignOverOtherVehiclesOnly) {
    Story story;
    Story::Player& ann = InDesert(story);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    SceneObject* tank = nullptr;
    ann.game.Do([&] {
        const Vector3 place = Senses::Feet() + Senses::Facing().Forward() * 20;
        tank = network->Create("RideableTank", place, {}, OwnedBy::Room).Get();
    });
    // Scripts take a place as text, "x,y,z", so the tank's is read inside the game and written out
    // here for the `walk` below.
    const std::string place = ann.Ask([&] {
        const Vector3 at = tank->transform.Position();
        return std::to_string(at.x) + "," + std::to_string(at.y) + "," + std::to_string(at.z);
    });
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Get on"); }));
    EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::None);
    // Up to here there was a tank alone and no "Get on" was read. The walker beside it is the one
    // difference, so the sign that now appears is the walker's.
    ann.game.Do([&] {
        network->Create("RideableWalker", tank->transform.Position() + Senses::Facing().Right() * 12, {},
                        OwnedBy::Room);
    });
    ASSERT_TRUE(ann.Plays("until shown \"Get on\""));
    ASSERT_TRUE(ann.Plays("walk " + place + " 7 \n until shown \"Aim at it, hold, let go\""));
    EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::Fly);
    // F and E each change what the button for flying does, and a second tap changes it back. The
    // hint has to go with the first and return with the second, or it would name a button that
    // does something else at that moment.
    for (const std::string key : {"F", "E"}) {
        ASSERT_TRUE(ann.Plays("tap " + key + " \n wait 1"));
        EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::None) << "That button does something else.";
        ASSERT_TRUE(ann.Plays("tap " + key + " \n until shown \"Aim at it, hold, let go\" \n wait 1"));
    }
    Riding rider(story, ann);
    ASSERT_TRUE(rider.TeleportsOnto(*tank));
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->isOnVehicle; }));
    // The menu lists the controls of the moment. Aboard the tank those for the jet pack would be
    // wrong, and "Restart" shows that the menu is open before its words are judged.
    ASSERT_TRUE(ann.Plays("tap Escape \n until shown Restart"));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Jet pack: aim up"); })) << "These are keys on foot.";
}

TEST(Onboarding, TellsWhoWondersAtATankOrTowerHowToGetOnItAlsoInAFight) {
    Story story;
    Story::Player& ann = InDesert(story);
    ASSERT_TRUE(
        ann.Plays("wear headset \n wait 0.5 \n press Start \n until state is GameInProgress \n wait 1"));
    const Vector3 ahead = ann.Ask([] { return Senses::Feet() + Senses::Facing().Forward() * 7; });
    // The end that the lines for tank and tower have in common. Which of the two is told is
    // checked apart from it, by `way`, which is how the line begins.
    const auto isTold = [] { return Senses::Reads(", hold, let go"); };
    ann.game.Do([&] {
        TheDirector().waveCountdown = 1000;
        // Stands 12 beyond the thing to be looked at, 19 from the player, so that there is a fight
        // on while she looks at the tank or tower.
        network->Create("BugModel2AI", ahead + Senses::Facing().Forward() * 12, {}, OwnedBy::Room)
            ->Get<TalvecAISystem>()
            ->isPosessed = true;
    });
    const std::string look = "look " + Riding::Words(ahead + Vector3::Up);
    for (const auto& [thing, way] : {std::pair{"RideableTank", "Aim at it"}, {"Tower", "Aim at the top"}}) {
        const Ref<SceneObject> made = ann.Ask([&] { return network->Create(thing, ahead, {}); });
        ASSERT_TRUE(ann.Plays(look));
        // The two waits follow one another: nothing in the first three seconds of looking, and the
        // tip within the three after. So with an enemy about, it takes a steady look of three to
        // six seconds to be told.
        EXPECT_FALSE(ann.Sees(isTold, 3)) << thing << ": There is an enemy to look at.";
        EXPECT_TRUE(ann.Sees(isTold, 3)) << thing;
        EXPECT_TRUE(ann.Ask([&] { return Senses::Reads(way); })) << thing;
        EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::Fly);
        ASSERT_TRUE(ann.Plays("look ~-9,1,-2 \n wait 0.2"));
        EXPECT_FALSE(ann.Ask(isTold)) << thing;
        // Has to go before the next round, as the tower is put on the same spot.
        ann.game.Do([&] { network->Destroy(*made); });
    }

    const auto count = [] {
        return Manager::instance->GetAchivement(Manager::DrivingLesson)->timesCompleted;
    };
    const Ref<SceneObject> tower = ann.Ask([&] { return network->Create("Tower", ahead, {}); });
    Riding rider(story, ann);
    ASSERT_TRUE(ann.Plays("wait 1"));
    ASSERT_TRUE(rider.TeleportsOnto(*tower));
    // Exactly one, although she was told twice above and looked at both. So it is getting on that
    // counts for the lesson, and being told doesn't.
    EXPECT_EQ(ann.Ask(count), 1);
    EXPECT_FALSE(ann.Sees(isTold, 5)) << "She is up there.";
}

TEST(Onboarding, TellsNobodyOfAWayUpThatIsShutOrNotOnTheirMind) {
    Story story;
    Story::Player& ann = InDesert(story);
    ASSERT_TRUE(
        ann.Plays("wear headset \n wait 0.5 \n press Start \n until state is GameInProgress \n wait 1"));
    const auto isTold = [] { return Senses::Reads(", hold, let go"); };
    ann.game.Do([] {
        TheDirector().waveCountdown = 1000;
        network->Create("Tower", Senses::Feet() + Senses::Facing().Forward() * 7, {});
    });
    // Opens the menu at the hand while the tower stands in view. That it is really open is
    // asserted, since the silence that follows would otherwise prove nothing.
    ASSERT_TRUE(ann.Plays("tap RightLower \n wait 0.5"));
    ASSERT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->contextualUIOpen; }));
    EXPECT_FALSE(ann.Sees(isTold, 6)) << "She reads the menu.";
    ASSERT_TRUE(ann.Plays("tap RightLower"));
    EXPECT_TRUE(ann.Sees(isTold, 6));
    // As with a payload in her arms.
    ann.game.Do([] { ZelvorPlayerController::instance->teleportEnabled = false; });
    // The tip is still up when teleporting is switched off. `Sees` succeeds as soon as its
    // condition holds, so without this pause it would catch the old words in its first moment and
    // the check for silence would fail. The same goes for the pause after the end of the match
    // below.
    story.peers.Run(0.2f);
    EXPECT_FALSE(ann.Sees(isTold, 6));
    ann.game.Do([] { ZelvorPlayerController::instance->teleportEnabled = true; });
    EXPECT_TRUE(ann.Sees(isTold, 6));
    ann.game.Do([] { GameControllerBase::instance->SetGameEnded(true); });
    story.peers.Run(0.2f);
    EXPECT_FALSE(ann.Sees(isTold, 6)) << "She reads the results.";
}

TEST(Onboarding, TellsWhoIsSentToATankHowToGetOnItAtOnce) {
    Story story;
    Story::Player& ann = story.Add("Ann", Gear::Headset, "DesertProtect");
    ann.game.Do([] { AppSettings::instance->PrepareSoloMatch("DesertProtect"); });
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 8 \n press Start \n until state is GameInProgress"));
    // Two turrets, 9 to the left and 9 to the right, do what the mission asks for first. With them
    // it goes on to the tank.
    ann.game.Do([] {
        for (const float aside : {-9, 9})
            network->Create("Turret", Senses::Feet() + Vector3::Right * aside, Quaternion::Identity);
    });
    ASSERT_TRUE(ann.Plays("patience 60 \n until shown \"Drive the tank to the nests\""));
    ann.game.Do([] {
        const Vector3 tank = FindByName("RideableTank 1")->transform.Position();
        const Ref<TalvecAISystem> bug =
            network->Create("BugModel2AI", tank + Vector3::Forward * 9, {}, OwnedBy::Room)
                ->Get<TalvecAISystem>();
        // Keeps an enemy beside the tank for as long as the test lasts, whatever shoots at it.
        bug->isPosessed = bug->isIndestructible = true;
    });
    ASSERT_TRUE(ann.Plays("walk \"RideableTank 1\" 7 \n look ~-9,1,-9"));
    // Shows that this is no quiet moment in which tips are normally told. One second has to do all
    // the same, because the mission itself sends her to the tank; who merely looks at one during a
    // fight waits for more than three.
    EXPECT_FALSE(ann.Ask(Manager::HasTimeToRead));
    EXPECT_TRUE(ann.Sees([] { return Senses::Reads("Aim at it, hold, let go"); }, 1));
}

TEST(Onboarding, TellsADriverWhoHasLetGoHowToGetOffUntilTheyKnow) {
    Story story;
    Story::Player& ann = InDesert(story);
    ASSERT_TRUE(
        ann.Plays("wear headset \n wait 0.5 \n press Start \n until state is GameInProgress \n wait 1"));
    ann.game.Do([] { TheDirector().waveCountdown = 1000; });
    const Ref<SceneObject> tank = ann.Ask([] {
        const Vector3 place = Senses::Feet() + Senses::Facing().Forward() * 8;
        return network->Create("RideableTank", place, {}, OwnedBy::Room);
    });
    Riding rider(story, ann);
    const auto isTold = [] { return Senses::Reads("Get off"); };
    // Both rides go the same way. Getting off at the end of the first is what teaches it, so `ride
    // < 2` expects the tip on ride 1 and silence on ride 2.
    for (int ride = 1; ride <= 2; ++ride) {
        ASSERT_TRUE(ann.Plays("wait 1"));
        ASSERT_TRUE(rider.TeleportsOnto(*tank));
        EXPECT_FALSE(ann.Sees(isTold, 1)) << "One has only just got on.";
        ASSERT_TRUE(rider.TakesHandles(*tank));
        ASSERT_TRUE(rider.LetsGo());
        EXPECT_EQ(ann.Sees(isTold, 1), ride < 2) << "on ride " << ride;
        // Teleports to the ground beside the tank. This ends the ride so that the next can begin,
        // and is also the deed that the tip asks for.
        ASSERT_TRUE(ann.Plays("aim ~0.5,-4,2 \n" + rider.Teleport()));
        ASSERT_FALSE(ann.Ask([] { return ZelvorPlayerController::instance->isOnVehicle; }));
    }
}

/// Wears a headset, and holds the handles of a tank that they know how to steer.
struct AtTheWheel {
    // The checks are `EXPECT` because GoogleTest's `ASSERT` can't be used in a constructor. If one
    // fails, the test goes on without the handles being held, and later failures follow from that.
    AtTheWheel(Story& story, Story::Player& player) : tank(BringTankTo(player)), rider(story, player) {
        EXPECT_TRUE(player.Plays("wait 1"));
        EXPECT_TRUE(rider.TeleportsOnto(*tank));
        EXPECT_TRUE(rider.TakesHandles(*tank));
    }

    // Apart from the constructor, so that a test can have the tank and the running match without
    // getting on. The headset is put on before the match starts.
    static Ref<SceneObject> BringTankTo(Story::Player& player) {
        EXPECT_TRUE(player.Plays(
            "wear headset \n wait 0.5 \n press Start \n until state is GameInProgress \n wait 1"));
        return player.Ask([] {
            TheDirector().waveCountdown = 1000;
            // Marks steering as known, so that the next thing to tell a driver is how to get off.
            // A test about steering itself has to take this back.
            Manager::instance->GetAchivement(Manager::SteeringLesson)->achieved = true;
            const Vector3 place = Senses::Feet() + Senses::Facing().Forward() * 8;
            return network->Create("RideableTank", place, {}, OwnedBy::Room);
        });
    }

    // Declared before `rider`, and so made first, since C++ makes members in the order of their
    // declaration. By the time the rider is set up the player wears the headset and the match
    // runs.
    Ref<SceneObject> tank;
    Riding rider;
};

TEST(Onboarding, TellsADriverWhoStandsToHoldTheButtonOnlyIfThatOpensTheArc) {
    using Reloads = AppSettings::PreferredReloadMethod;
    Story story;
    Story::Player& ann = InDesert(story);
    AtTheWheel driver(story, ann);
    const auto isTold = [] { return Senses::Reads("Get off"); };
    EXPECT_TRUE(ann.Sees(isTold, 5));
    // With this choice the same button reloads and opens no arc. Holding it for a second therefore
    // leaves both hands on the handles, and advice to hold it in order to get off would be wrong.
    ann.game.Do([] { AppSettings::instance->preferredReloadMethod = Reloads::Manual; });
    ASSERT_TRUE(ann.Plays("hold RightUpper \n wait 1 \n release RightUpper"));
    EXPECT_TRUE(driver.tank->GetBelow<GunHandles>()->IsHeldByBoth()) << "It reloads.";
    EXPECT_FALSE(ann.Ask(isTold));
}

TEST(Onboarding, TellsADriverWhoStopsAgainAndAgainOnlyOnceHowToGetOff) {
    Story story;
    Story::Player& ann = InDesert(story);
    AtTheWheel driver(story, ann);
    const auto isTold = [] { return Senses::Reads("Get off"); };
    EXPECT_TRUE(ann.Sees(isTold, 5));
    // The tip has already been seen above, so this looks whether it is still there after two and a
    // half seconds, and not gone as soon as it was shown.
    ASSERT_TRUE(ann.Plays("wait 2.5"));
    EXPECT_TRUE(ann.Ask(isTold)) << "There is time to read it.";
    ASSERT_TRUE(driver.rider.Steers("S", 1));
    EXPECT_FALSE(ann.Sees(isTold, 5));
    // Whoever presses this button wants to get off, but 0.2 seconds are too short to open the arc.
    // So the tip comes again, though it had been told and stopping alone no longer brings it.
    ASSERT_TRUE(ann.Plays("tap RightUpper 0.2"));
    EXPECT_TRUE(ann.Sees(isTold, 1)) << "So short a press does nothing.";
    ASSERT_TRUE(ann.Plays("wait 5"));
    EXPECT_FALSE(ann.Ask(isTold));
    // Lets go with the left hand. Now driving isn't possible, so the words about the handles come
    // before those about getting off.
    ASSERT_TRUE(ann.Plays("tap LeftGrip"));
    EXPECT_TRUE(ann.Sees([] { return Senses::Reads("Take the handles"); }, 5))
        << "One hand alone drives nothing.";
}

TEST(Onboarding, TellsADriverAgainHowToGetOffOnceThereIsSomethingToBuild) {
    Story story;
    Story::Player& ann = story.Add("Ann", Gear::Headset, "DesertProtect");
    ann.game.Do([] { AppSettings::instance->PrepareSoloMatch("DesertProtect"); });
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 8 \n press Start \n until state is GameInProgress"));
    // Kept so that they can be destroyed later. While they stand the mission goes on to the tank,
    // and without them it goes back to building.
    std::vector<Ref<SceneObject>> turrets;
    ann.game.Do([&] {
        Manager::instance->GetAchivement(Manager::SteeringLesson)->achieved = true;
        for (const float aside : {-9, 9})
            turrets.push_back(
                network->Create("Turret", Senses::Feet() + Vector3::Right * aside, Quaternion::Identity));
    });
    ASSERT_TRUE(ann.Plays("patience 60 \n until shown \"Drive the tank to the nests\""));
    Riding rider(story, ann);
    const Ref<SceneObject> tank = ann.Ask([] { return FindByName("RideableTank 1"); });
    // Puts her 8 in front of the tank, in the tank's own space, whichever way it faces, and within
    // reach of the arc.
    ann.game.Do([&] {
        RigTravel::StandAt(*ZelvorPlayerController::instance, tank->transform.PointToWorld({0, 0, 8}));
    });
    ASSERT_TRUE(rider.TeleportsOnto(*tank));
    ASSERT_TRUE(rider.TakesHandles(*tank));
    const auto isTold = [] { return Senses::Reads("Get off"); };
    ASSERT_TRUE(ann.Sees(isTold, 8));
    ASSERT_TRUE(ann.Plays("wait 2.5"));
    // Driving on and stopping again uses up the tip, as for whoever stops again and again. That
    // silence has to be established first, or its return below could be the first tip still
    // showing.
    ASSERT_TRUE(rider.Steers("S", 1));
    ASSERT_FALSE(ann.Sees(isTold, 5));
    ann.game.Do([&] {
        for (const Ref<SceneObject>& turret : turrets)
            network->Destroy(*turret);
    });
    EXPECT_TRUE(ann.Sees(isTold, 8)) << "Two turrets are to be built.";
}

TEST(Onboarding, BeginsAnewWithWhoChangesFromAShipToATank) {
    // The first way sets her on the ground with the arc and opens it again from there, while the
    // empty one goes on from the ship with the arc that is already open. Both end with the button
    // held, which `AimsArcAt` and the release after it rely on.
    for (const std::string way : {"aim ~-4,-3,4 \n release RightUpper \n wait 0.8 \n hold RightUpper", ""}) {
        SCOPED_TRACE(way.empty() ? "straight" : "on foot");
        Story story;
        Story::Player& ann = InDesert(story);
        // Both are declared in one statement, but the tank is made first, and the ship is placed
        // 14 to its right. `BringTankTo` marks steering as achieved, and here that has to be
        // undone for there to be controls to teach.
        const Ref<SceneObject> tank = AtTheWheel::BringTankTo(ann), ship = ann.Ask([&] {
            Manager::instance->GetAchivement(Manager::SteeringLesson)->achieved = false;
            const Vector3 place = tank->transform.Position() + Senses::Facing().Right() * 14;
            return network->Create("RideableDropship", place, {}, OwnedBy::Room);
        });
        Riding rider(story, ann);
        ASSERT_TRUE(ann.Plays("wait 1"));
        ASSERT_TRUE(rider.TeleportsOnto(*ship));
        ASSERT_TRUE(rider.TakesHandles(*ship));
        // A ship has one control more than a tank.
        for (const char* key : {"Space", "W", "D"})
            ASSERT_TRUE(rider.Steers(key, 0.2f));
        ASSERT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::Fire);
        ASSERT_TRUE(ann.Plays("hold RightUpper \n wait 0.6 \n" + way));
        ASSERT_TRUE(rider.AimsArcAt(*tank));
        ASSERT_TRUE(ann.Plays("release RightUpper \n wait 0.2"));
        ASSERT_TRUE(rider.TakesHandles(*tank));
        // Aboard the ship the lesson had come as far as firing. Walking, the first of the tank's
        // controls, shows that this progress wasn't carried over, and the next check that it
        // doesn't jump ahead by itself either.
        EXPECT_EQ(ann.Ask(ControlHint::Shown), Controls::Deed::Walk) << "and not yet how to get off";
        EXPECT_FALSE(ann.Sees([] { return ControlHint::Shown() != Controls::Deed::Walk; }, 4));
    }
}

TEST(LoadingTips, TellOfRevivingFriendsOnlyToWhoHasSomeNow) {
    TestPlayers all;
    TestPlayers::Player &ann = all.Add("Ann"), &bob = all.Add("Bob");
    const auto isTold = [](TestPlayers::Player& player, GameType mode = GameType::Defense) {
        return player.Ask([&] {
            // `TipsFor` returns numbers of tips and not their words, so this has to change along
            // if the tips are renumbered.
            constexpr int Reviving = 11;
            // The loading screen isn't up while the test asks, so the search has to include what
            // is inactive.
            const auto tips = FindFirst<TipGeneratorController>(Inactive::Include)->TipsFor(mode);
            return std::ranges::count(tips, Reviving) > 0;
        });
    };
    EXPECT_FALSE(isTold(ann));
    ann.Host();
    EXPECT_TRUE(ann.ComesTo("Lobby"));
    EXPECT_FALSE(isTold(ann)) << "Nobody has come yet.";
    // A second visit shows that the tip depends on who is in the room now. One that merely
    // remembered having had company would pass the first round and fail after Bob has left.
    for (int visit = 0; visit < 2; ++visit) {
        bob.Join("Ann");
        EXPECT_TRUE(bob.ComesTo("Lobby"));
        // Ann's game learns of Bob over the network, later than his own. Without waiting for it,
        // the tip would be asked for while she still counts one player.
        EXPECT_TRUE(ann.Sees([&] { return network->Room().Players().size() == 2; }));
        EXPECT_TRUE(isTold(ann) && isTold(bob));
        EXPECT_FALSE(isTold(ann, GameType::Supremacy)) << "Nobody is revived there.";
        bob.Press("Back to the hangar");
        EXPECT_TRUE(bob.ComesTo("MainMenu"));
        EXPECT_TRUE(ann.Sees([&] { return network->Room().Players().size() == 1; }));
        EXPECT_FALSE(isTold(ann) || isTold(bob));
    }
}

TEST(Onboarding, HangsReviveOverABodyForAsLongAsThatHelps) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    bob.game.Do([] {
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
    });
    const auto isOffered = [] {
        return std::ranges::any_of(Manager::instance->alerts, [](const Manager::Alert& alert) {
            // The badge has to hang on a place of its own, the body, and not on the object that
            // the alert is about. Once the body is taken off the player it no longer helps to go
            // there, and the alert has to end.
            return alert.achievementId == Manager::ReviveLesson && alert.place &&
                   alert.place != alert.alertObject;
        });
    };
    EXPECT_TRUE(ann.Sees(isOffered, 2));
    // As a ghost who is out of lives.
    bob.game.Do([] { ZelvorCharacter::Local()->UnparentBody(); });
    EXPECT_TRUE(ann.Sees([&] { return !isOffered(); }, 2));
}

TEST(Reloading, HoldsAliensOnlyWhileTheGunIsInTheHand) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Headset);
    ann.game.Do([] {
        // Reloading has to be done by hand and count as unlearned, or there would be no
        // instructions that could hold the aliens.
        AppSettings::instance->preferredReloadMethod = AppSettings::PreferredReloadMethod::Manual;
        Manager::instance->GetAchivement(Manager::ReloadLesson)->achieved = false;
    });
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4 \n wait 0.3"));
    const auto isHeld = [] { return Manager::instance->pauseWaves; };
    // A full gun has nothing to learn.
    ann.game.Do([] { Manager::instance->ShowReloadInstructions(); });
    EXPECT_FALSE(ann.Ask(isHeld));

    Ref<Agent> idle, awake;
    ann.game.Do([&] {
        std::vector<Ref<ZelvorActor>>& aliens = TheDirector().aliveEnemies;
        idle = aliens.at(0)->talvecRef->m_NavMeshAgent;
        awake = aliens.at(1)->talvecRef->m_NavMeshAgent;
        // One agent is switched off before the aliens are held, as for an alien that stands still
        // for a reason of its own. Letting the others go must not wake this one, so both are
        // looked at in the end.
        idle->SetEnabled(false);
        VRGunHandler& gun =
            *ZelvorPlayerController::instance->MainHand()->heldItem->object.Get<VRGunHandler>();
        // Both are needed for an empty gun: a round left in the chamber would still be a shot.
        gun.magazine->SetBulletCount(0);
        gun.hasBullet = false;
    });
    EXPECT_TRUE(ann.Sees(isHeld, 1));
    EXPECT_FALSE(ann.Ask([&] { return awake->IsEnabled(); }));
    // Without the gun in her hand the player can't do what is asked, and the waves would be held
    // for ever if the pause didn't end with it.
    ann.game.Do([] { ZelvorPlayerController::instance->MainHand()->Drop(); });
    EXPECT_TRUE(ann.Sees([&] { return !isHeld(); }, 1));
    EXPECT_TRUE(ann.Ask([&] { return awake->IsEnabled() && !idle->IsEnabled(); }));
}

TEST(FirstBattle, TellsHowAGrenadeIsThrownAndNotHowToFireAfterAKill) {
    Story story;
    Story::Player& ann = story.Add("Ann", Gear::Mouse, CoreSceneLoader::RescueIntroScene);
    ann.game.Do([] {
        // The loadout is set for this test, so that there is both a gun and a grenade. In the
        // script, Digit2 brings the grenade to the hand and Digit4 the gun.
        AppSettings::instance->initialLoadout = {{"AK2", SlotPositions::RightBottom},
                                                 {"MK2", SlotPositions::Back}};
    });
    ASSERT_TRUE(
        ann.Plays("until health > 0 \n wait 2 \n tap Digit4 \n until lesson is 4 \n tap Digit2 \n wait 1"));
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("let go to throw"); }));
    ASSERT_TRUE(ann.Plays("tap Digit4 \n wait 1"));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("let go to throw"); }));

    const auto isToldToFire = [] { return ControlHint::Shown() == Controls::Deed::Fire; };
    ann.game.Do([] {
        // Puts the aliens 15 in front of the player, so that there is something to fire at and the
        // hint has its occasion.
        for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies)
            alien->transform.SetPosition(ZelvorPlayerController::instance->transform.Position() +
                                         Vector3::Forward * 15);
    });
    EXPECT_TRUE(ann.Sees(isToldToFire, 1));
    // Writes the kill without a shot, so the aliens still stand there when the hint goes. That
    // shows it is the kill that ends it, and not a lack of targets.
    ann.game.Do([] { PlayerKeys::Kills.Write(network->Room().Me(), 1); });
    EXPECT_TRUE(ann.Sees([&] { return !isToldToFire(); }, 1));
}

TEST(ControlHint, AsksForNoShotOfAnEmptyGun) {
    Story story;
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        Story::Player& ann = InFirstBattle(story, gear);
        ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
        ann.game.Do([] {
            // Everything in this block runs without a frame between. So `Shown` has to look at the
            // gun at the moment it is asked, and can't rely on something being updated later.
            ControlHint::Show(Controls::Deed::Fire, "HintFire");
            EXPECT_EQ(ControlHint::Shown(), Controls::Deed::Fire);
            VRGunHandler& gun =
                *ZelvorPlayerController::instance->MainHand()->heldItem->object.Get<VRGunHandler>();
            gun.magazine->SetBulletCount(0);
            gun.hasBullet = false;
            EXPECT_EQ(ControlHint::Shown(), Controls::Deed::None);
        });
    }
}

TEST(ControlHint, LightsTheTriggerOfTheHandThatHoldsTheGun) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Headset);
    ASSERT_TRUE(ann.Plays(
        "until lesson is 2 \n reach \"Left bottom\" left \n tap LeftGrip \n hand left -0.2,-0.2,0.4"));
    // Wants exactly one side lit: with `inLeft` true the left must be active and the right not,
    // and with false the other way round. Both lit or neither fails in either case.
    const auto isLit = [](bool inLeft) {
        const ControlHint& hint = *ControlHint::instance;
        return hint.left->object.IsActive() == inLeft && hint.right->object.IsActive() != inLeft;
    };
    ann.game.Do([] { ControlHint::ShowUrgent(Controls::Deed::Fire, "HintFire"); });
    ASSERT_TRUE(ann.Plays("wait 0.2"));
    EXPECT_TRUE(ann.Ask([&] { return isLit(true); }));
    // The deed is the same and the words differ. These are about pressing a panel, which the free
    // right hand does, while the gun stays in the left.
    ann.game.Do([] { ControlHint::ShowUrgent(Controls::Deed::Fire, "GripPress"); });
    ASSERT_TRUE(ann.Plays("wait 0.2"));
    EXPECT_TRUE(ann.Ask([&] { return isLit(false); })) << "A gun presses no panel.";
}

TEST(FirstBattle, CanBeLeftAtOnceAndLeavesEverythingAsChosen) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    // Chosen while the lessons already run, and so not to be overwritten when they put back what
    // they had changed.
    ann.game.Do([] { AppSettings::instance->preloadWeapon = true; });
    ASSERT_TRUE(ann.Plays("until lesson is 4"));
    EXPECT_FALSE(ann.Ask([] { return AppSettings::instance->contextualBasicStructuresEnabled; }));
    // Leaves in the middle of a step. The settings outlive the scene, so what the step switched
    // off has to be put back as the lessons are destroyed, and not only when a step ends in the
    // normal way.
    ann.game.Do([] { CoreSceneLoader::instance->LoadMainMenu(); });
    ASSERT_TRUE(ann.Plays("until scene is MainMenu"));
    ann.game.Do([] {
        const AppSettings& settings = *AppSettings::instance;
        EXPECT_TRUE(settings.contextualBasicStructuresEnabled && settings.contextualMenuEnabled &&
                    settings.preloadWeapon);
    });
}

TEST(FirstBattle, CanBeLeftWhileItsDroidIsToBeSelected) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("until lesson is 4"));
    // The routine of this step is still waiting for the player to select the droid when the scene
    // is left, so the lesson is torn down while it is suspended.
    ann.game.Do([] { TeachNow(FirstBattle::WinDroid); });
    ASSERT_TRUE(ann.Plays("wait 2 \n leave \n until scene is MainMenu"));
}

TEST(FirstBattle, PointsToTheCrateThatIsOutOfViewAndHidesNoSignOverIt) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Headset);
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
    ann.game.Do([] {
        ZelvorPlayerController::instance->MovePlayerTo(FindByName("Beacon 1")->transform);
        TeachNow(FirstBattle::OpenCrate);
    });
    const auto line = [] { return FindFirst<LessonLine>(); };
    // First looks where the crate is out of view, which calls for the arrow, and then at the crate
    // itself, where the arrow would be in the way.
    ASSERT_TRUE(ann.Plays("look 17,1,-60 \n wait 0.5"));
    EXPECT_TRUE(ann.Ask([&] { return line()->arrow->IsActive(); }));
    ASSERT_TRUE(ann.Plays("look /Crate \n wait 1.5"));
    ann.game.Do([&] {
        EXPECT_FALSE(line()->arrow->IsActive());
        const Transform& eyes = Viewer()->transform;
        // How high something appears, as the tangent of its angle above the line of sight: 1 up at
        // 10 ahead gives 0.1, and so does 2 up at 20. Sign and line hang at different distances,
        // so their heights in the world couldn't be compared.
        const auto height = [&](const SceneObject& thing) {
            const Vector3 place = eyes.PointToLocal(thing.transform.Position());
            return place.y / place.z;
        };
        // Half the height of the sign and half that of the line together, in the same measure as
        // `height`. With their middles further apart than this, they don't overlap.
        constexpr float HalfOfBoth = 0.02f;
        const Ref<SceneObject> sign = FindByName("Crate")->FindChild("Sign");
        EXPECT_GT(height(line()->line->object), height(*sign) + HalfOfBoth);
    });
}

TEST(FirstBattle, HasTheDroidStandInViewUntilItIsSelected) {
    Story story;
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        Story::Player& ann = InFirstBattle(story, gear);
        ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
        ann.game.Do([] {
            // Without aliens there is nothing for the droid to fight or run after, so its place
            // depends on the lesson alone.
            for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies)
                network->Destroy(alien->object);
            RigTravel::StandAt(*ZelvorPlayerController::instance, {19, 0, -37});
        });
        // The guide, beside whom a droid comes when the crate's has fallen, catches up.
        story.peers.Run(1);
        ann.game.Do([] { TeachNow(FirstBattle::WinDroid); });
        story.peers.Run(4);
        // The first on the player's team that has a `talvecRef`. Without one, the zero vector
        // stands for it.
        const auto droid = [] {
            for (const Ref<ZelvorActor>& actor : livingActors->All())
                if (actor->talvecRef && actor->IsOnLocalTeam())
                    return actor->transform.Position();
            return Vector3::Zero;
        };
        const Vector3 place = ann.Ask(droid);
        // Compares directions on the ground only, so that the droid's height plays no part. It may
        // stand up to 30 degrees to either side of straight ahead.
        EXPECT_LT(ann.Ask([&] {
            const Transform& eyes = Viewer()->transform;
            return Angle(eyes.Forward().Flat(), (place - eyes.Position()).Flat());
        }),
                  30);
        // It is looked at from all sides, and from near.
        const std::string there =
            std::to_string(place.x) + "," + std::to_string(place.y + 1) + "," + std::to_string(place.z);
        ASSERT_TRUE(ann.Plays("look 0,1,0 \n wait 2 \n look " + there + " \n wait 2 \n walk " + there +
                              " 2 \n wait 2"));
        // Measured after the player has looked away, looked back and walked up to it. None of that
        // may make it leave its place, or it would be hard to select.
        EXPECT_LT(Distance(ann.Ask(droid), place), 0.3f);
        // What follows selects the droid with a key and a click of the mouse, which has no
        // counterpart with the headset.
        if (gear == Gear::Headset)
            continue;
        // No arrow leads away from the button that is to be pressed then.
        ASSERT_TRUE(
            ann.Plays("tap Digit1 \n wait 0.5 \n click " + there + " \n until shown \"Now tell it\""));
        ann.game.Do([] {
            // Sets the selected droid behind the viewer, 6 back and about the height of the eyes
            // below them. There an arrow would have good reason to show, if the step were still
            // about the droid.
            for (const Ref<ZelvorActor>& unit : ZelvorPlayerController::instance->selectedUnits)
                unit->transform.SetPosition(Viewer()->transform.PointToWorld({0, -1.6f, -6}));
        });
        ASSERT_TRUE(ann.Plays("wait 0.1"));
        EXPECT_FALSE(ann.Ask([] { return FindFirst<LessonLine>()->arrow->IsActive(); }));
    }
}

TEST(FirstBattle, HasNoNotchOnItsWayInWhichAHeadsetSticksFast) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Headset);
    ann.game.Do([] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        RigTravel::StandAt(rig, {6.5f, 17.6f, -69.75f});
        // Steps of 0.04 are short enough that a walker can't pass over a narrow notch in one of
        // them. Fifty make 2 in all, and more than 1.5 has to be covered, which leaves room for
        // some sliding along a wall.
        const Vector3 start = RigTravel::Feet(rig), step = Quaternion::Euler(0, 60, 0) * Vector3{0, 0, 0.04f};
        for (int i = 0; i < 50; ++i)
            RigTravel::Walk(rig, step);
        EXPECT_GT(Distance(RigTravel::Feet(rig), start), 1.5f);
    });
}

TEST(FirstBattle, LetsNobodyFallShortWhoAimsAtTheSignAcrossTheGapOrAtATower) {
    Story story;
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        Story::Player& ann = InFirstBattle(story, gear);
        ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
        // The task is set before the player is moved, so the step is already being taught when
        // they arrive at the place from which they jump.
        const auto stand = [&](FirstBattle::Task task, Vector3 place) {
            ann.game.Do([&] {
                TeachNow(task);
                RigTravel::StandAt(*ZelvorPlayerController::instance, place);
            });
        };
        const std::string key = gear == Gear::Mouse ? "MouseRight" : "RightUpper";
        stand(FirstBattle::Jump, {2, 0.3f, -3.5f});
        EXPECT_TRUE(ann.Plays("wait 0.5 \n aim 2,6,14 \n hold " + key + " \n wait 1 \n release " + key));
        EXPECT_TRUE(ann.Sees([] { return IsDone(FirstBattle::Jump); }, 20));
        ann.game.Do([] {
            // `TeachNow` goes to the step but not to the stage of the battle that belongs to it,
            // so that is loaded here. Being indestructible keeps the aliens from ending the
            // attempt.
            GameControllerBase::instance->object.Get<GameControllerSurvival>()
                ->NewtworkLoadStageConfigSurvival(3, false);
            ZelvorCharacter::Local()->isIndestructible = true;
        });
        stand(FirstBattle::Tower, {5.3f, 14, 75.4f});
        EXPECT_TRUE(
            ann.Plays("wait 0.5 \n aim 16.5,19,67 \n hold " + key + " \n wait 0.5 \n release " + key));
        EXPECT_TRUE(ann.Sees([] { return IsDone(FirstBattle::Tower); }, 20));
    }
}

TEST(FirstBattle, ShowsTheLastBeaconToWhoLooksAtTheWayBelowIt) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
    ann.game.Do([] {
        // The step alone doesn't load the stage that belongs to it, so the test does.
        GameControllerBase::instance->object.Get<GameControllerSurvival>()->NewtworkLoadStageConfigSurvival(
            2, false);
        TeachNow(FirstBattle::ThirdBeacon);
    });
    for (const Vector3 place : {Vector3{10, 4, 20}, Vector3{18, 4, 26}, Vector3{6, 6.1f, 34}}) {
        ann.game.Do([&] { RigTravel::StandAt(*ZelvorPlayerController::instance, place); });
        // Looks at the beacon first, and then at the way somewhat below it. The sign has to stay
        // open for whoever watches their step, from near and from far.
        EXPECT_TRUE(ann.Plays("look \"Beacon 3\" \n wait 0.3 \n look ~0,-2,20 \n wait 0.5"));
        EXPECT_TRUE(ann.Ask([] { return FindByPath("/Beacon 3/Sign/Panel")->IsActive(); })) << place.z;
    }
}

TEST(FirstBattle, HasTheDroidFollowAlsoWhoSkipsTheOrder) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Headset);
    ASSERT_TRUE(ann.Plays("until lesson is 2 \n draw \n until lesson is 4"));
    ann.game.Do([] { TeachNow(FirstBattle::WinDroid); });
    ASSERT_TRUE(ann.Plays("until count CombatDroid is 1 \n wait 1"));
    // Skipping has to leave the world as the order would have: the droid, which nobody told to
    // follow, gets the player as its target, since the next step counts on having it along.
    ann.game.Do([] { Lessons::instance->SkipStep(); });
    EXPECT_TRUE(ann.Sees(
        [] {
            const auto orders = FindByName("CombatDroid(Clone)")->Get<TalvecAISystem>();
            return orders->CurrentFollowTarget.Get() == &ZelvorCharacter::Local()->object;
        },
        1));
}

TEST(FirstBattle, AsksWhoHoldsTheMultitoolForAGunBeforeTheCrate) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Headset);
    ASSERT_TRUE(ann.Plays("until lesson is 2 \n draw \n until lesson is 4"));
    ann.game.Do([] { TeachNow(FirstBattle::OpenCrate); });
    // Makes a condition for `Sees`. The deed is captured by value, because the parameter is gone
    // by the time the condition is run.
    const auto asksFor = [](Controls::Deed deed) { return [=] { return ControlHint::Shown() == deed; }; };
    EXPECT_TRUE(ann.Sees(asksFor(Controls::Deed::Fire), 1));
    // Takes the multitool in place of the gun. The crate is to be shot open, so the hint has to
    // change from firing to taking a gun, even though the step is still the same.
    ASSERT_TRUE(ann.Plays("tap RightLower \n wait 0.3"));
    EXPECT_TRUE(ann.Sees(asksFor(Controls::Deed::Grip), 1));
}

TEST(FirstBattle, OffersToSkipBuildingButNotBeforeTheGroundOnWhichOneBuilds) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
    ann.game.Do([] { TeachNow(FirstBattle::BuildDroid); });
    // The offer comes after a while of being stuck, which is why the script needs patience.
    EXPECT_TRUE(ann.Plays("patience 30 \n until shown Skip"));
    EXPECT_TRUE(ann.Plays("tap E \n wait 0.5 \n press \"CombatDroid card\" \n wait 0.5"));
    // First makes sure that a building is really being placed. While that is so, the offer to skip
    // would hide the ground she has to aim at.
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->IsPlacing(); }));
    EXPECT_FALSE(ann.Ask([] { return FindFirst<LessonGuide>()->skipPanel->IsActive(); }));
}

TEST(FirstBattle, CatchesWhoeverFallsShortBeforeTheyAreInTheRiver) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
    ann.game.Do([] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        TeachNow(FirstBattle::Jump);
        // Jumps first and is then set down low over the river, as someone would be whose jump has
        // fallen short. It takes both, since being caught also has to end the jump.
        rig.Jump();
        RigTravel::StandAt(rig, {2, -2.3f, 4});
    });
    EXPECT_TRUE(ann.Sees(
        [] {
            const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
            // A tenth of a second is allowed, so she has to be back up before the fall is over.
            return !rig.isJumping && RigTravel::Feet(rig).y > 0;
        },
        0.1f));
    EXPECT_TRUE(ann.Plays("until shown \"Too low. Aim higher, and try again.\""));
}

TEST(FirstBattle, HasAShipDropWhatHealsForWhoIsHurtButNotBesideTheCrateOfTheLesson) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
    ann.game.Do([] {
        for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies)
            network->Destroy(alien->object);
        RigTravel::StandAt(*ZelvorPlayerController::instance, {19, 0, -37});
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        me.CurrentHealth = me.StartingHealth * 4 / 10;
        // During this step the crate of the lesson is there to be opened, so for five seconds no
        // ship may be announced, although she is already hurt enough.
        TeachNow(FirstBattle::OpenCrate);
    });
    const auto isTold = [] { return Senses::Reads("The supply crate heals you"); };
    // Opens whichever crate is found first. It is the lesson's the first time and the dropped one
    // the second, so the first has to be gone before the ship comes.
    const auto openCrate = [&] {
        ann.game.Do([] {
            FindFirst<DropshipParachute>()->TakeDamage(1000, {}, 0, ZelvorCharacter::Local()->object,
                                                       nullptr);
        });
    };
    EXPECT_FALSE(ann.Sees(isTold, 5));
    openCrate();
    ann.game.Do([] { TeachNow(FirstBattle::Jump); });
    ASSERT_TRUE(ann.Sees(isTold, 15));
    // Opened in the air, its contents would not be lying where she can shoot at them, so the test
    // waits until it stands.
    ASSERT_TRUE(ann.Sees([] { return FindFirst<DropshipParachute>()->landed; }, 15));
    openCrate();
    EXPECT_TRUE(ann.Sees([] { return Senses::Reads("Shoot the green cross to heal"); }, 5));
}

TEST(FirstBattle, SendsWhoeverStandsRightBelowATowerBackBeforeTheyJump) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
    ann.game.Do([] {
        GameControllerBase::instance->object.Get<GameControllerSurvival>()->NewtworkLoadStageConfigSurvival(
            3, false);
        ZelvorCharacter::Local()->isIndestructible = true;
        TeachNow(FirstBattle::Tower);
        const Vector3 foot = FindByName("Tower 1")->transform.Position();
        // Puts her 1.3 from the middle of the tower, where an arc would run into it from below.
        RigTravel::StandFacing(*ZelvorPlayerController::instance, foot + Vector3{1.3f, 0, 0},
                               Quaternion::Euler(0, -90, 0));
    });
    ASSERT_TRUE(ann.Plays("until shown \"Step back first\" \n aim ~0,9,0.8 \n hold MouseRight \n wait 1.2"));
    // The button has been held for more than a second and nothing may have begun. The step asks
    // her to step back first, and a jump from here would fail.
    EXPECT_FALSE(ann.Ask([] { return ZelvorPlayerController::instance->isJumping; }));
    ASSERT_TRUE(ann.Plays("release MouseRight"));
    // From here a scripted novice plays on, going by what is shown. That the step gets done tells
    // that the advice leads out of the spot.
    ann.Begins("play novice");
    EXPECT_TRUE(ann.Sees([] { return IsDone(FirstBattle::Tower); }, 40));
}

TEST(FirstBattle, BombsWhoeverHasFelledThePlayer) {
    Story story;
    Story::Player& ann = InFirstBattle(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4 \n wait 0.5"));
    const auto aliens = [] {
        return std::ranges::count_if(TheDirector().aliveEnemies,
                                     [](const Ref<ZelvorActor>& alien) { return alien && !alien->IsDead; });
    };
    ann.game.Do([] {
        const Ref<ZelvorActor> alien = TheDirector().aliveEnemies.at(0);
        ZelvorPlayerController::instance->MovePlayerTo(alien->transform);
        ZelvorCharacter::Local()->TakeDamage(10000, {}, 0, alien->object, nullptr);
    });
    ASSERT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->IsDead(); }));
    // All three are alive when she falls, so it can't be the fight before that has cleared them.
    // That she is still dead once they are gone shows that the bombs fall before she comes back.
    EXPECT_EQ(ann.Ask(aliens), 3);
    EXPECT_TRUE(ann.Sees([&] { return aliens() == 0; }, 9));
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->IsDead(); })) << "It came too late";
}

TEST(FirstBattle, HasThoseBeatenWhomOneHasRunPastButWaitsForNoneForEver) {
    // The two rounds share one path and differ in the end: either the aliens are beaten, or the
    // lesson gives up waiting and goes on while they still stand. Each has a story of its own, as
    // the first changes the world.
    for (const bool canBeBeaten : {true, false}) {
        Story story;
        Story::Player& ann = InFirstBattle(story, Gear::Mouse);
        ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4 \n wait 0.5"));
        ann.game.Do([&] {
            // Makes sure that in the second round nothing can beat them, so that the waiting has
            // to end by itself.
            for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies)
                alien->isIndestructible = !canBeBeaten;
            ZelvorCharacter::Local()->isIndestructible = true;
            ZelvorPlayerController::instance->MovePlayerTo(FindByName("Beacon 1")->transform);
        });
        EXPECT_TRUE(ann.Plays("wait 2 \n expect lesson is 4 \n expect shown \"Beat them back\""));
        // The robot shoots, too.
        EXPECT_TRUE(ann.Sees([] { return IsDone(FirstBattle::FirstBeacon); }, 32));
        // One check for both rounds: the list is empty if they could be beaten, and still holds
        // some if not.
        EXPECT_EQ(ann.Ask([] { return TheDirector().aliveEnemies.empty(); }), canBeBeaten);
    }
}

// Asks for the mode anew at each call and has to be called inside the player's game. What it
// returns belongs to that game's scene.
Ref<GameControllerSurvival> ModeOfFirstBattle() {
    return GameControllerBase::instance->object.Get<GameControllerSurvival>();
}

/// On a tower, until the ship comes.
Story::Player& HoldingOut(Story& story, Gear gear = Gear::Headset) {
    Story::Player& ann = InFirstBattle(story, gear);
    EXPECT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
    ann.game.Do([] {
        // The stage and the end of the waiting would have come about by playing up to here. The
        // test jumps to the step, so both are set by hand before it is taught.
        ModeOfFirstBattle()->NewtworkLoadStageConfigSurvival(3, false);
        ModeOfFirstBattle()->waitingForPlayers = false;
        TeachNow(FirstBattle::HoldOut);
        ZelvorPlayerController::instance->MovePlayerTo(FindByName("Tower 1")->FindChild("Top")->transform);
        // Holds off the swarm while a test waits for the ship. Whoever wants her dead has to take
        // this back first.
        ZelvorCharacter::Local()->isIndestructible = true;
    });
    return ann;
}

/// While aliens stand around the last beacon.
void DiesAndComesBackWhereNoneIsNear(Story::Player& ann) {
    // The distance within which no alien may stand when she is back.
    constexpr float Breath = 12;
    ann.game.Do([] {
        ZelvorCharacter& me = *ZelvorCharacter::Local();
        me.isIndestructible = false;
        const Vector3 beacon = ModeOfFirstBattle()->stages.back()->mainBase->transform.Position();
        Ref<SceneObject> alien;
        // The first two stand 10 from the beacon and the others not quite 6, so all four are
        // within `Breath` of it. Coming back at the beacon would therefore fail. `alien` keeps the
        // last one, which is then named as her killer.
        for (const Vector3 aside :
             {Vector3{-6, 0, -8}, Vector3{6, 0, -8}, Vector3{-5, 0, 3}, Vector3{5, 0, 3}})
            alien = network->Create("BugModel2AI", beacon + aside, {}, OwnedBy::Room);
        me.TakeDamage(10000, {}, 0, alien, nullptr);
    });
    const auto isDead = [] { return ZelvorPlayerController::instance->IsDead(); };
    // Asserted at once, since the wait for her return would otherwise succeed before she had died.
    // She stays vulnerable afterwards, and a caller that goes on playing has to see to that.
    ASSERT_TRUE(ann.Ask(isDead));
    ASSERT_TRUE(ann.Sees([&] { return !isDead(); }, 20));
    EXPECT_TRUE(ann.Ask([] {
        return std::ranges::none_of(livingActors->Within(Senses::Feet(), Breath), [](const auto& actor) {
            return actor->actorType == ZelvorActor::ActorType::Alien;
        });
    }));
}

TEST(FirstBattle, BringsTheFallenBackAwayFromTheLastSwarm) {
    Story story;
    DiesAndComesBackWhereNoneIsNear(HoldingOut(story));
}

TEST(FirstBattle, TakesAlongWhoHasRunIntoTheShipBeforeItWasTime) {
    Story story;
    Story::Player& ann = HoldingOut(story);
    ann.game.Do([] { ModeOfFirstBattle()->extractionTimer = 2; });
    const auto ship = [] { return ModeOfFirstBattle()->extractionShip; };
    // There is no ship until the timer has run out, so `ship()` has to be tested before it is
    // asked.
    ASSERT_TRUE(ann.Sees([&] { return ship() && ship()->HasAsGoodAsLanded(); }, 40));
    story.peers.Run(1.2f);
    // Sets her inside before boarding has begun. She doesn't cross the ramp again afterwards, so
    // the ship has to notice who is already there, and not just who comes in.
    ann.game.Do([&] {
        ZelvorPlayerController::instance->MovePlayerToPosition(ship()->transform.PointToWorld({0, 1, 0}));
    });
    EXPECT_TRUE(ann.Sees([] { return !GameControllerBase::IsRunning(); }, 6));
    EXPECT_TRUE(ann.Ask([] { return GameControllerBase::instance->LastGameWon; }));
}

TEST(FirstBattle, EndsAboardTheShipAndNotOnTheTowerBesideIt) {
    Story story;
    Story::Player& ann = HoldingOut(story);
    const auto reads = [](const char* words) { return [words] { return Senses::Reads(words); }; };
    EXPECT_TRUE(ann.Sees(reads("Hold out until the ship"), 3));
    // Two lines say nearly the same, and only that of the lesson may be read. The same goes for
    // the two about boarding further down.
    EXPECT_FALSE(ann.Ask(reads("Hold out for the ship")));
    ann.game.Do([] { ModeOfFirstBattle()->extractionTimer = 2; });
    EXPECT_TRUE(ann.Sees(reads("Get on board"), 40));
    EXPECT_FALSE(ann.Ask(reads("Gather at the ship")));
    // The ship stands beside the tower by now. Three seconds there without the battle ending show
    // that being near is not enough.
    story.peers.Run(3);
    EXPECT_TRUE(ann.Ask(&GameControllerBase::IsRunning));
    // Nor is dying a way aboard.
    DiesAndComesBackWhereNoneIsNear(ann);
    story.peers.Run(1);
    EXPECT_TRUE(ann.Ask(&GameControllerBase::IsRunning));
    ann.game.Do([] {
        // `DiesAndComesBackWhereNoneIsNear` has made her vulnerable and moved her to where she
        // came back. Both are undone, so that the novice starts from the top of the tower.
        ZelvorCharacter::Local()->isIndestructible = true;
        ZelvorPlayerController::instance->MovePlayerTo(FindByName("Tower 1")->FindChild("Top")->transform);
    });
    // Along the arc that is shown. Who stays is taken along after more than a minute.
    EXPECT_TRUE(ann.Plays("play novice \n expect duration < 60"));
    EXPECT_TRUE(ann.Ask([] { return GameControllerBase::instance->LastGameWon; }));
}

TEST(FirstBattle, TakesOnlyWhoHasSetFootInTheShipAlsoIfTheyStillAim) {
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        SCOPED_TRACE(gear == Gear::Mouse ? "mouse" : "headset");
        Story story;
        Story::Player& ann = HoldingOut(story, gear);
        const auto ship = [] { return ModeOfFirstBattle()->extractionShip; };
        const auto stand = [&](Vector3 inShip) {
            ann.game.Do([&] {
                ZelvorPlayerController::instance->MovePlayerToPosition(
                    ship()->transform.PointToWorld(inShip));
            });
        };
        ann.game.Do([] { ModeOfFirstBattle()->extractionTimer = 2; });
        ASSERT_TRUE(ann.Sees([&] { return ship() && ship()->IsBoarding(); }, 40));
        // Places in the ship's own space, so they hold wherever and whichever way it lands. The
        // third is above the ramp, from where she comes down into the ship.
        constexpr Vector3 BeforeTheRamp{0, 0, -9}, BesideIt{3, 0, -7}, OverIt{0, 3, -6};
        for (const Vector3 outside : {BeforeTheRamp, BesideIt}) {
            stand(outside);
            story.peers.Run(0.5f);
            EXPECT_TRUE(ann.Ask(&GameControllerBase::IsRunning));
        }
        ASSERT_TRUE(ann.Plays(gear == Gear::Mouse ? "hold MouseRight" : "hold RightUpper"));
        stand(OverIt);
        // Begins the fall while the button is still held, so that she lands aiming. In the air
        // over the ramp she hasn't set foot in the ship, so shortly after it the battle still has
        // to run.
        ann.game.Do([] { ZelvorPlayerController::instance->object.Get<JetPack>()->Fall(); });
        story.peers.Run(0.3f);
        EXPECT_TRUE(ann.Ask(&GameControllerBase::IsRunning));
        ASSERT_TRUE(ann.Sees([] { return !GameControllerBase::IsRunning(); }, 3));
        story.peers.Run(4);
        // The end of the battle isn't enough: she has to be aboard and the hull well off the
        // ground, so that the ship hasn't left without her.
        EXPECT_TRUE(ann.Ask([&] {
            return ZelvorCharacter::Local()->isInVehicle && ship()->hull->transform.Position().y > 5;
        }));
    }
}

TEST(FirstBattle, LeadsTheArcOverTheRimForWhoAimsAtTheSignOfATower) {
    constexpr Vector3 Deck{-8.5f, 19, 67};
    constexpr float Rim = 2, Parapet = 0.8f;
    Story story;
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        Story::Player& ann = InFirstBattle(story, gear);
        ASSERT_TRUE(ann.Plays("wait 2 \n draw \n until lesson is 4"));
        ann.game.Do([] { ModeOfFirstBattle()->NewtworkLoadStageConfigSurvival(3, false); });
        const std::string key = gear == Gear::Mouse ? "MouseRight" : "RightUpper";
        // Two places near the height at which the other tests jump, and one almost 8 below the
        // deck, from which the arc has to climb most.
        for (const Vector3 place : {Vector3{-4, 14, 68}, Vector3{6, 14, 71}, Vector3{-9.7f, 11.3f, 52}}) {
            ann.game.Do([&] {
                RigTravel::StandAt(*ZelvorPlayerController::instance, place);
                TeachNow(FirstBattle::Tower);
            });
            ASSERT_TRUE(ann.Plays("look -8.5,20,67 \n wait 0.1 \n aim \"Lesson mark\" \n hold " + key +
                                  " \n wait 0.2"));
            ann.game.Do([&] {
                const auto arc = RigTravel::TeleporterOf(*ZelvorPlayerController::instance);
                const std::vector<Vector3>& line = arc->look->lines.front()->points;
                // The first point of the arc that is within 2 of the middle of the deck, seen from
                // above, is where it crosses the rim. It has to be higher than 19 + 0.8 there, or
                // the parapet would be in the way.
                const auto overRim = std::ranges::find_if(
                    line, [&](Vector3 point) { return (point - Deck).Flat().Length() < Rim; });
                // Has to come before the point is used, as an arc that doesn't reach the tower has
                // none. It leaves this block only, and the test goes on with the release.
                ASSERT_NE(overRim, line.end());
                EXPECT_GT(overRim->y, Deck.y + Parapet);
            });
            ASSERT_TRUE(ann.Plays("release " + key + " \n wait 0.2"));
            EXPECT_LT(ann.Ask([&] { return Distance(Senses::Feet(), Deck); }), 1);
        }
    }
}

TEST(FirstBattle, BringsWhoJumpsFromATowerToTheShipAndNotToItsRim) {
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        SCOPED_TRACE(gear == Gear::Mouse ? "mouse" : "headset");
        Story story;
        Story::Player& ann = HoldingOut(story, gear);
        ann.game.Do([] { ModeOfFirstBattle()->extractionTimer = 2; });
        ASSERT_TRUE(ann.Sees([] { return Senses::Reads("Get on board"); }, 40));
        const std::string key = gear == Gear::Mouse ? "MouseRight" : "RightUpper";
        ASSERT_TRUE(ann.Plays("aim 4,22,76 \n hold " + key + " \n wait 1 \n release " + key));
        EXPECT_TRUE(ann.Sees([] { return !ZelvorPlayerController::instance->isJumping; }, 6));
        // Measured to the ship's "Exit" and not to its middle, so that landing on the edge of the
        // hull doesn't pass.
        EXPECT_LT(ann.Ask([] {
            const SceneObject& ship = ModeOfFirstBattle()->extractionShip->object;
            return Distance(Senses::Feet(), ship.FindChild("Exit")->transform.Position());
        }),
                  3);
    }
}

TEST(NewcomerQuestion, ComesOnceBeforeOneMeetsOthersAndBelievesTheAnswer) {
    Story story;
    const auto comes = [&](const char* name) -> Story::Player& {
        Story::Player& player = story.Add(name);
        // Without this key she counts as someone who hasn't been through the introduction, which
        // is what makes the question come.
        player.game.Do([] { Game::Current()->preferences.Delete(AppSettings::hasCompledIntroPrefKey); });
        return player;
    };
    Story::Player &ann = comes("Ann"), &bob = comes("Bob"), &cyd = comes("Cyd");
    // Comes first because Cyd needs a room to join. Ann meets the question on the way to a game of
    // her own, the others on the way to one of someone else.
    ASSERT_TRUE(ann.Plays(R"(
        press "Custom game"
        press Head/Access right
        press Right/Play
        press "I know how to play"
        until scene is Lobby)"));
    // The delimiter has a dash because the script contains `(Clone)"`, which would end a raw
    // string without one.
    ASSERT_TRUE(cyd.Plays(R"-(
        press "Join a game"
        press "I know how to play"
        press "Room row(Clone)"
        until scene is Lobby
        until players is 2)-"));
    ASSERT_TRUE(bob.Plays("press \"Join a game\" \n press \"Learn by playing\" \n until scene is " +
                          std::string(CoreSceneLoader::RescueIntroScene)));
    // Back to the menu in the same game and on to another way of meeting people. Her answer from
    // before has to hold there as well.
    ann.game.Do([] { CoreSceneLoader::instance->LoadMainMenu(); });
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n press \"Join a game\" \n wait 0.5"));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Learn by playing"); }));
}

TEST(FirstStart, LeadsIntoTheFirstBattleOnceAndNobodyWhoHasPlayedBefore) {
    Story story;
    // Has to be set before the player is added, since it decides how her game begins.
    story.isFirstStart = true;
    Story::Player& ann = story.Add("Ann", Gear::Mouse, "SceneLoader");
    const std::string battle = CoreSceneLoader::RescueIntroScene;
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n press Accept"));
    EXPECT_TRUE(ann.Ask([] { return AppSettings::instance->VibrationActive; }));
    ASSERT_TRUE(ann.Plays("press Done \n until scene is " + battle +
                          "\n until health > 0 \n tap Escape \n press Leave \n until scene is MainMenu"));
    // The next run. The battle is the first card, also for who has said to know how to play.
    ann.game.Do([] { Game::Current()->scenes.Load("SceneLoader"); });
    // The seconds in the menu matter: if this run led into the battle again, the scene would
    // change and the campaign couldn't be opened.
    const std::string toCampaign =
        "until scene is MainMenu \n wait 3 \n press Places/Campaign \n wait 0.5 \n";
    const std::string card = "expect count Missions/" + battle + " is ";
    ASSERT_TRUE(ann.Plays(toCampaign + card + "1 \n press \"Join a game\" \n press \"I know how to play\""));
    ann.game.Do([] { Game::Current()->scenes.Load("SceneLoader"); });
    ASSERT_TRUE(ann.Plays(toCampaign + card + "1"));

    story.isFirstStart = false;
    Story::Player& veteran = story.Add("Bob");
    veteran.game.Do([] {
        // Takes away the sign of having done the introduction but leaves experience. That alone
        // has to tell that he has played before, so he isn't asked, while the battle is still
        // offered as a card.
        Game::Current()->preferences.Delete(AppSettings::hasCompledIntroPrefKey);
        AppSettings::instance->totalExpPoints = 5000;
        Game::Current()->scenes.Load("MainMenu");
    });
    ASSERT_TRUE(veteran.Plays(toCampaign + card + "1 \n press \"Join a game\" \n wait 0.5"));
    EXPECT_FALSE(veteran.Ask([] { return Senses::Reads("Learn by playing"); }));
}

TEST(ControlHint, GoesWithItsLessonAndStaysAwayWhenTheHandMenuCloses) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto strip = [] { return ControlHint::instance->strip->IsActive(); };
    ann.game.Do([] { ControlHint::Show(Controls::Deed::HandMenu, "Build"); });
    EXPECT_TRUE(ann.Sees(strip, 0.5f));
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.3"));
    EXPECT_FALSE(ann.Ask(strip));
    // The hint is taken back while the open menu hides it. When the menu closes it must not be
    // restored from before, as nobody asks for it any longer.
    ann.game.Do([] { ControlHint::Hide(); });
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.3"));
    EXPECT_FALSE(ann.Ask(strip));
}

TEST(ControlHint, NamesOnlyKeysOfGunsThatHangOnTheBody) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto key = [] { return ControlHint::instance->strip->FindChild("Key")->Get<Text>()->Get(); };
    // The first gun comes to the hand by itself, after all weapons have been made.
    ASSERT_TRUE(ann.Sees([] { return bool(ZelvorPlayerController::instance->MainHand()->heldItem); }, 3));
    ASSERT_TRUE(ann.Plays("tap Digit1 \n wait 1"));
    // The last deed is the one for a flat screen, which this player uses, so the strip shows the
    // keys of the weapons.
    ann.game.Do([] { ControlHint::Show(Controls::Deed::Grip, "GripTake", Controls::Deed::Weapons); });
    EXPECT_TRUE(ann.Sees([&] { return key() == "4 5"; }, 0.5f)) << ann.Ask(key);
    // Takes the gun of key 4 into the hand. It no longer hangs on the body, so of "4 5" only "5"
    // is left.
    ASSERT_TRUE(ann.Plays("tap Digit4 \n wait 1"));
    EXPECT_EQ(ann.Ask(key), "5");
}

}  // namespace

/*
 * Plays the command interface as a player would, and then checks the world, the purse and the
 * panels. A Story holds players with a game each: Plays runs a script of presses, clicks and
 * expectations, Do and Ask run code inside that player's game, and Sees waits for something to
 * come true. Many tests start from Commander, which gives a running match with the menu open.
 * Tests of Command run once by mouse and once by headset, where lines marked mouse: or headset:
 * count for that gear alone. Steps build on those before them, since menu, selection and minerals
 * carry over.
 */
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/paths/Agent.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/turrets/VRTurretController.h"
#include "game/actors/upgrades/Research.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/map/Blips.h"
#include "game/command_ui/map/ContextualUIMap.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIGame.h"
#include "game/command_ui/menu/ContextualUIInventory.h"
#include "game/command_ui/menu/ContextualUISpawn.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/command_ui/multitool/MultitoolBeam.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/command_ui/pointer/EdgePush.h"
#include "game/command_ui/strategy/FPSRemoteInteractor.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/command_ui/strategy/StrategyPerch.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/TestMatch.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Overflow.h"
#include "game/testing/YardRun.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/units/TalvecAISystem.h"

namespace {

using Gear = Story::Gear;

// The key toggles: played while the tool is drawn, this would put it away. The wait lets the menu
// open before the next press looks for a card.
const std::string OpenMenu = R"(
    mouse: tap E
    headset: hand left -0.2,-0.25,0.4 -10,0,0
    headset: tap RightLower
    wait 0.3
)";
// With a headset the left hand is raised first, as the page opens at that hand and has to be
// within reach of the pointer.
const std::string OpenGamePage = R"(
    mouse: tap Escape
    headset: hand left -0.2,-0.25,0.4 -10,0,0
    headset: tap LeftMenu
    wait 0.3
)";

float OwnMinerals() {
    return TheHub().purse.minerals;
}

// Things made from a template carry "(Clone)" behind its name. The result is null when there is
// none, so the tests can also wait for something to appear.
Ref<ZelvorActor> ActorCalled(const std::string& name) {
    return FindByName(name + "(Clone)") ? FindByName(name + "(Clone)")->Get<ZelvorActor>() : nullptr;
}

void Wound(ZelvorActor& actor, int damage) {
    const int before = actor.CurrentHealth;
    // Units spare themselves, and players are hurt only by somebody.
    const Ref<SceneObject> by = actor.talvecRef ? nullptr : Ref<SceneObject>(actor.object);
    actor.TakeDamage(damage, DamageType::KillVolume, 0, by, by);
    // Fails right here when the damage was refused, rather than in some later step that counts on
    // the wound.
    EXPECT_LT(actor.CurrentHealth, before);
}

bool IsReady(const std::string& card) {
    // The card is also looked for among hidden objects, because the menu may be closed when a test
    // asks.
    return FindByName(card + " card", Inactive::Include)
        ->Get<StructuresCooldownController>()
        ->canInstantiate();
}

/// Of a player, and of a base.
void LetBuildByMapWithin(float metres) {
    // Sets the three limits at once. A limit of -1 lies below any distance and so refuses every
    // place, while 15 takes in the middle of the map.
    TheHub().tacticalViewLocalPlayerSpanwDist = TheHub().tacticalViewPlayersSpanwDist =
        TheHub().tacticalViewWarpSpawnDist = metres;
}

int DroidsNear(Vector3 place, float radius = 3) {
    // Height is left out, so a slope doesn't matter. What can be ordered but has no talvecAI isn't
    // counted.
    return int(std::ranges::count_if(FindAll<ControllableActor>(), [&](const Ref<ControllableActor>& unit) {
        return unit->talvecAI && (unit->transform.Position() - place).Flat().Length() < radius;
    }));
}

/// A veteran in a match that has begun, with no income and no enemy for a long time.
Story::Player& Commander(Story& story, Gear gear, float minerals) {
    Story::Player& ann = story.Add("Ann", gear, "Desert");
    ann.game.Do([] {
        AppSettings& settings = *AppSettings::instance;
        settings.PrepareSoloMatch("Desert");
        // Without companions, the counts of units and the used supply begin at zero.
        settings.CompanionUnits.clear();
        // Enough experience that the cards used here are open.
        settings.totalExpPoints = 20000;
    });
    // EXPECT and not ASSERT, since ASSERT returns without a value and can't be used in a function
    // that gives one back.
    EXPECT_TRUE(ann.Plays("until health > 0 \n wait 1.5 \n" + OpenGamePage +
                          "press \"Start the match\" \n until state is GameInProgress \n wait 0.3 \n" +
                          OpenMenu));
    ann.game.Do([&] {
        // Routines that are already under way are stopped as well as the director itself, so that
        // no attack comes in between.
        TheDirector().SetEnabled(false);
        TheDirector().StopRoutines();
        // Set once the match runs, so that the tests know the purse to the mineral, whatever the
        // start has put in.
        TheHub().purse.minerals = minerals;
    });
    return ann;
}

// The place may be coordinates or a name, as for any click. The wait lets the thing be finished
// before the next step, and the line break at the end lets more script follow.
std::string Build(const std::string& thing, const std::string& place) {
    return "press \"" + thing + " card\" \n click " + place + "\n wait 0.4 \n";
}

// GoogleTest makes a new object of this class for each test, so no test finds the players or the
// world of another.
class Command : public testing::TestWithParam<Gear> {
protected:
    Story story;
};

TEST_P(Command, RefusesWithAReasonAndPaysOnlyForWhatStands) {
    // Chosen so that the last purchase fails: a turret for 200 and a droid for 120 leave 40, which
    // is 20 short of a wall.
    Story::Player& ann = Commander(story, GetParam(), 360);
    // Two obstacles for the clicks below: a zone around -6,10 that forbids building, and a crate
    // at 2,10 that takes up the room.
    ann.game.Do([] {
        Create(*Template("No-build zone"), {.position = Vector3{-6, 0, 10}});
        network->Create("Dropship_Rewards", {2, 0, 10}, Quaternion::Identity);
    });
    // A refused click leaves the ghost in the hand, so the next click tries again with the same
    // card. Once the turret stands, neither Materializer nor preview may be left. The last card is
    // refused at the press, before there is a ghost.
    ASSERT_TRUE(ann.Plays(R"(
        press "Turret card"
        click 2,0,8.6
        expect shown "No room here"
        click 12,0,36
        expect shown "Out of reach"
        click WarpGate
        expect shown "Aim at open ground"
        click -3,0,9
        expect shown "No building here"
        expect shown "No room" is 0
        expect count Mark is 1
        expect count Turret is 0
        click 5,0,6
        wait 0.4
        expect count Turret is 1
        expect count Materializer is 0
        expect count TurretPreview is 0

        press "CombatDroid card"
        click 6.3,0,4.8
        expect shown "No room here"
        click 3,0,3
        wait 0.4
        expect count CombatDroid is 1

        press "Wall card"
        expect shown "Minerals missing: $20"
        expect count Materializer is 0)"));
    ann.game.Do([] {
        EXPECT_EQ(OwnMinerals(), 40);
        // Both are the droid's, as the turret needs no supply.
        EXPECT_EQ(ZelvorPlayerController::instance->currentSupply, 2);
        EXPECT_TRUE(ActorCalled("Turret")->object.Get<ZelvorStructure>()->structureActive);
        TheHub().purse.minerals = 1000;
        // Leaves two places free, which is too few for a tank, while minerals are now plentiful.
        // So the refusal must come from the supply.
        ZelvorPlayerController::instance->currentSupply = TheHub().GetMaxSupply(false) - 2;
        // Nearer than those ahead, but nobody sees it.
        network->Create("Minerals", {0, 0, -9}, Quaternion::Identity);
    });
    // While the extractor is aimed elsewhere, a sign hangs over the crystals in view, and it goes
    // once the mouse is on them. The bunker is refused for being too close and then given up by
    // putting the tool away, which must take its ghost along.
    ASSERT_TRUE(ann.Plays(R"(
        press "Tank card"
        expect shown "Your army is full"
        expect count Materializer is 0

        press "MineralExtractor card"
        click 0,0,8
        expect shown "Build it on crystals"
        wait 0.5
        expect count MineralExtractorPreview/Sign@2.3,4.5,17.5 is 1
        click Turret
        expect shown "Build it on crystals"
        mouse: aim 2.3,1,17.5
        mouse: wait 0.3
        mouse: expect count MineralExtractorPreview/Sign is 0
        click 2.3,1,17.5
        wait 0.4
        expect count MineralExtractor is 1

        press "Bunker card"
        click 1,0,2
        expect shown "Too close"
        expect count Materializer is 1
        mouse: tap E
        headset: tap RightLower
        expect count Materializer is 0)"));
    // The extractor cost 150 of the 1000, and the slack of 10 is for its first yield.
    EXPECT_NEAR(ann.Ask(OwnMinerals), 850, 10) << "The extractor has begun to mine.";
    // A card has to wait after a purchase, and a refused or abandoned one must not.
    for (const char* refused : {"Tank", "Bunker"})
        EXPECT_TRUE(ann.Ask([&] { return IsReady(refused); })) << "Nothing was built: " << refused;

    ASSERT_TRUE(
        ann.Plays("wait 0.3 \n" + OpenMenu + "press \"Armory card\" \n expect count Materializer is 1"));
    // The match ends while the ghost of the armory is in the hand, so the end itself has to clear
    // it away.
    ann.game.Do([] { TheHub().SetGameEnded(true); });
    EXPECT_TRUE(ann.Plays("expect count Materializer is 0 \n until shown Victory! \n" + OpenMenu));
    EXPECT_FALSE(ann.Ask([] { return ZelvorPlayerController::instance->contextualUIOpen; }))
        << "It would lie over the end board.";
}

TEST_P(Command, BuildsAroundTheHighZonesOfAMapAndNowhereInThem) {
    Story::Player& ann = Commander(story, GetParam(), 360);
    const auto add = [&](const char* zone, Vector3 place, Vector3 size) {
        return ann.Ask([&] {
            const Ref<SceneObject> added = Create(*Template(zone), {.position = place});
            added->transform.SetLocalScale(size);
            return added;
        });
    };
    // From within, the beam meets none of its sides.
    const Ref<SceneObject> around = add("SpawnBlocked", {}, {9, 6, 9});
    // The player stands inside this zone, so the check has to ask whether the place lies in it. It
    // can't rely on the beam crossing a side.
    EXPECT_TRUE(ann.Plays("press \"Turret card\" \n click 2,0,3.5 \n expect shown \"No building here\""));
    ann.game.Do([&] { around->Destroy(); });
    // Two kinds of zone, to the left and to the right, must refuse alike. The last click goes to
    // the ground behind the first of them, which has to stay open to building.
    add("SpawnBlocked", {-4, 0, 4}, {4, 6, 2});
    add("NavVolume", {4, 0, 4}, {4, 6, 2});
    EXPECT_TRUE(ann.Plays(R"(
        click -4,0,4
        expect shown "No building here"
        click 4,0,4
        expect shown "No building here"
        expect count Turret is 0
        click -5,0,7
        wait 0.4
        expect count Turret is 1)"))
        << "behind one";
}

TEST_P(Command, SeesNoGhostOnAWallBeforeTheEyes) {
    Story::Player& ann = Commander(story, GetParam(), 360);
    ASSERT_TRUE(ann.Plays("press \"Turret card\" \n look ~0,1.6,5 \n aim ~0,1.6,5"));
    // The height tells whether the ghost is shown, since a hidden one is put far below the ground.
    const auto height = [] { return FindFirst<Materializer>()->transform.Position().y; };
    for (const float metres : {1.5f, 4.0f}) {
        // The pillar is 1 m deep and its middle lies half a metre farther, so its near face is
        // exactly this many metres from the eyes.
        ann.game.Do([&] {
            const Transform& eyes = Camera::Main()->transform;
            CreateEmpty("Pillar", {.position = eyes.Position() + eyes.Forward() * (metres + 0.5f)})
                ->Add<BoxCollider>()
                ->SetSize({1, 2, 1});
        });
        ASSERT_TRUE(ann.Plays("wait 0.2 \n expect shown \"Aim at open ground\""));
        // The place is refused at both distances, but a ghost 1.5 m away would fill the view and
        // is hidden, while at 4 m it stays visible.
        EXPECT_EQ(ann.Ask(height) > -100, metres > 2) << metres;
        ann.game.Do([] { FindByName("Pillar")->Destroy(); });
    }
}

TEST_P(Command, ShootsThroughTheSignOfACrate) {
    Story::Player& ann = Commander(story, GetParam(), 0);
    ann.game.Do([] { network->Create("Dropship_Rewards", {2, 0, 10}, Quaternion::Identity); });
    ASSERT_TRUE(ann.Plays("wait 0.5 \n aim Dropship_Rewards/Sign \n wait 0.2"));
    // While hoveringUI is set, a pull of the trigger would go to a panel. The sign over a crate
    // must not count as one, or nobody could shoot past it.
    EXPECT_FALSE(ann.Ask([] { return ZelvorPlayerController::instance->hoveringUI; }));
}

TEST_P(Command, EndsWithTheDeathOfWhoCommandsAndTheKillerIsNamed) {
    Story::Player& ann = Commander(story, GetParam(), 500);
    // A ghost is in the hand when death comes, to see that it goes away with its owner.
    ASSERT_TRUE(ann.Plays("press \"Turret card\" \n expect count Materializer is 1"));
    ann.game.Do([] {
        const Ref<SceneObject> leaper = network->Create("BugModel2AIL2", {30, 0, 30}, {}, OwnedBy::Room);
        // The killer is passed along with the damage, as the words on the screen are made from it.
        ZelvorCharacter::Local()->TakeDamage(1000, DamageType{}, 0, leaper, leaper);
    });
    EXPECT_TRUE(ann.Plays(R"(
        expect count Materializer is 0
        wait 3
        expect shown "Killed by Leaper"
        expect shown "Turret card" is 0)"));
    // While dead, the menu opens but building is refused, by card as well as by map. Turning to
    // another page takes the reason away, so the second one is a new message and not the first
    // still standing.
    ASSERT_TRUE(ann.Plays(OpenMenu + R"(
        press "Wall card"
        expect shown "You can build again once you are back."
        press "Map tab"
        expect shown "You can build again once you are back." is 0
        press "Build a turret"
        expect shown "You can build again once you are back."
        expect count Materializer is 0)"));
    // The refusal must not have made the card wait.
    EXPECT_TRUE(ann.Ask([] { return IsReady("Wall"); }));
    // Until aliens spare her no longer.
    EXPECT_TRUE(ann.Plays(R"(
        until health > 0
        wait 0.5
        expect shown "Killed by" is 0
        wait 7)"));
    const auto dieBy = [&](const char* unit) {
        ann.game.Do([&] {
            const Ref<SceneObject> killer = network->Create(unit, {30, 0, 30}, {}, OwnedBy::Room);
            // Combat droids fight on both sides, so one of the aliens' has to be called hostile.
            // Without the change of team the words would lack it.
            killer->Get<ZelvorActor>()->ChangeTeams(ZelvorActor::AlienTeam);
            ZelvorCharacter::Local()->TakeDamage(1000, DamageType{}, 0, killer, killer);
        });
    };
    dieBy("CombatDroid");
    EXPECT_TRUE(
        ann.Plays("wait 1 \n expect shown \"Killed by hostile Combat droid\" \n until health > 0 \n wait 7"));
    // None of these is ever on a player's side.
    dieBy("Droid-01_Desert");
    EXPECT_TRUE(ann.Plays("wait 1 \n expect shown \"Killed by Renegade\""));
    // Coming back from death doesn't put the tool into the hand again.
    EXPECT_FALSE(ann.Ask([] { return ZelvorPlayerController::instance->HoldsMultitool(); }));
}

TEST_P(Command, UpgradesResearchesRepairsAndRecycles) {
    Story::Player& ann = Commander(story, GetParam(), 2000);
    ASSERT_TRUE(ann.Plays(Build("Armory", "2,0,7")));
    // Read right after the purchase, when the card isn't ready for another one.
    EXPECT_FALSE(ann.Ask([] { return IsReady("Armory"); }));
    ASSERT_TRUE(ann.Plays(Build("Turret", "-3,0,9")));
    ann.game.Do([] {
        // These 50 points of health are what the repair below charges 25 minerals for.
        ActorCalled("Turret")->CurrentHealth -= 50;
        ActorCalled("Turret")->object.Get<UpgradeController>()->ApplyGlobalUpgrade(2);
        // An alert that asks for a repair hangs on the turret. Repairing it by the menu has to end
        // the lesson, as the check of alerts shows.
        OnBoardingManager& lessons = *CreateEmpty("Lessons")->Add<OnBoardingManager>();
        lessons.achievements = {{.id = OnBoardingManager::RepairLesson}};
        lessons.SpawnNewAlert({}, OnBoardingManager::RepairLesson, ActorCalled("Turret")->object);
    });
    // The order matters: the repair comes first, as its price was worked out for 50 points. The
    // research runs in the armory while the turret, in the middle of its upgrade, is sold. The
    // wall is chosen but not placed, and so costs nothing.
    ASSERT_TRUE(ann.Plays(R"(
        click Turret
        expect shown "+25%"
        expect shown "-$25"
        press Repair
        expect health-of Turret is 400
        press "Offer 1"
        expect shown UPGRADING
        click Armory
        press "Firepower I +25%"
        wait 0.1
        expect count Offers/Running/Bar is 1
        click Turret
        press Recycle
        expect count Turret is 0
        press "Wall card")"));
    ann.game.Do([] {
        const float refund = 200 * AppSettings::instance->recycleRatio;
        // Armory 400, turret 200, repair 25 and another 550 for upgrade and research leave 825, to
        // which the refund is added. That is reckoned from the turret's price of 200, and what its
        // upgrade cost is lost.
        EXPECT_EQ(OwnMinerals(), 2000 - 400 - 200 - 25 - 250 - 300 + refund);
        EXPECT_TRUE(OnBoardingManager::instance->alerts.empty());
        EXPECT_EQ(ZelvorPlayerController::instance->currentSupply, 0);
    });
}

TEST_P(Command, SaysThatATurretTakesOneKindOfUpgradeUntilItHasOne) {
    Story::Player& ann = Commander(story, GetParam(), 2000);
    // The advice is looked for three times: before the choice, while the upgrade runs and after
    // it. It belongs to the first of these alone.
    const auto isTold = [] { return Senses::Reads("Choose only one"); };
    ASSERT_TRUE(ann.Plays(Build("Turret", "-3,0,9") + "click Turret \n expect shown \"Fire rate\""));
    EXPECT_TRUE(ann.Ask(isTold));
    ASSERT_TRUE(ann.Plays("press \"Offer 2\" \n expect shown UPGRADING"));
    EXPECT_FALSE(ann.Ask(isTold));
    // The upgrade is done by now and there are offers again, so the advice is missing for its own
    // sake and not because the page is empty.
    ASSERT_TRUE(ann.Plays("wait 6.5 \n expect shown \"Fire rate\""));
    EXPECT_FALSE(ann.Ask(isTold));
}

TEST_P(Command, GivesEachOfTheSixOrders) {
    Story::Player& ann = Commander(story, GetParam(), 0);
    ann.game.Do([] {
        // Put straight into the list of finished research, to spare the test an armory and the
        // time.
        TheHub().armoryAppliedUpgrades.push_back(Research::Barrage);
        network->Create("CombatDroid", {1, 0, 6}, Quaternion::Identity);
    });
    // Orders lead in turn to two places far apart, so a droid that ignores one of them isn't found
    // at the goal by chance.
    const auto arrives = [&](Vector3 place) { return ann.Sees([=] { return DroidsNear(place) > 0; }, 12); };
    ASSERT_TRUE(ann.Plays("wait 0.5 \n click CombatDroid \n press Move \n click 5,0,13"));
    EXPECT_TRUE(arrives({5, 0, 13}));
    ASSERT_TRUE(ann.Plays("press Defend \n click 1,0,6"));
    EXPECT_TRUE(arrives({1, 0, 6}));
    ASSERT_TRUE(ann.Plays("press Attack-move \n click 5,0,13"));
    EXPECT_TRUE(arrives({5, 0, 13}));
    // A patrol takes two clicks, and has to be seen at both ends.
    ASSERT_TRUE(ann.Plays("press Patrol \n click 1,0,6 \n click 5,0,13"));
    EXPECT_TRUE(arrives({1, 0, 6}));
    EXPECT_TRUE(arrives({5, 0, 13}));
    // The new order must end the patrol, which would otherwise go on by itself.
    ASSERT_TRUE(ann.Plays("press Move \n click 1,0,6"));
    EXPECT_TRUE(arrives({1, 0, 6}));

    ann.game.Do([] {
        network->Create("AlienSentinel", {6, 0, 15}, Quaternion::Identity, OwnedBy::Room);
        network->Create("Turret", {4, 0, 7}, Quaternion::Identity);
    });
    // A click on a friend's turret is no attack. It selects the turret, so its page opens and the
    // droid has to be selected again for the next step.
    ASSERT_TRUE(ann.Plays("press Orders/Attack \n click Turret \n expect count \"Structure page\" is 1"));
    ann.game.Do([] { Selection::Show({ActorCalled("CombatDroid")}); });
    ASSERT_TRUE(ann.Plays("press Orders/Attack \n click AlienSentinel"));
    EXPECT_TRUE(
        ann.Sees([] { return ActorCalled("CombatDroid")->object.Get<TalvecAISystem>()->hasOrderedTarget; }));
    // The tank takes the droid's place, as a barrage is an order for a tank in siege.
    ann.game.Do([] {
        network->Destroy(ActorCalled("CombatDroid")->object);
        network->Create("Tank", {4, 0, 7}, Quaternion::Identity);
    });
    // The siege takes a while to set up, hence until and not expect. That a cease fire is offered
    // shows that the barrage has begun.
    ASSERT_TRUE(ann.Plays(R"(
        click Tank
        press Ability
        until shown "Siege mode"
        until count "Orders/Barrage" is 1
        press Barrage
        click 4,0,28
        until count "Cease fire" is 1)"));
}

TEST_P(Command, TakesAWeaponIntoTheChosenHand) {
    Story::Player& ann = Commander(story, GetParam(), 0);
    // Gives the id of what the hand holds, or an empty text for an empty hand, so that a failure
    // shows what was there.
    const auto held = [](bool isRight) {
        const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        const Ref<VRInteractableItem> item = (isRight ? rig.RightHand : rig.LeftHand)->heldItem;
        return item ? item->itemId : "";
    };
    ASSERT_TRUE(ann.Plays("press \"Weapon 4\" \n wait 0.3 \n expect count \"Build page\" is 0"));
    EXPECT_EQ(ann.Ask([&] { return held(true); }), "AK5");
    // The switch of hands is pressed with the headset alone. So the second weapon goes to the left
    // hand there, and by mouse it replaces the one in the right.
    ASSERT_TRUE(ann.Plays(OpenMenu + "headset: press Weapons/Hand \n press \"Weapon 5\" \n wait 0.3"));
    EXPECT_EQ(ann.Ask([&] { return held(GetParam() == Gear::Mouse); }), "AK2");
}

TEST(CommandByTheLeftHand, BuildsAndTakesWeaponsAlsoRightAfterTheChange) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Headset, 500);
    ann.game.Do([] { YardRun::ChooseMainHand(Side::Left); });
    // The hands change roles: the right one is raised with the menu and the left one points. The
    // build comes right after the change, as the test is about tools that still follow the old
    // hand.
    ASSERT_TRUE(ann.Plays("hand left -0.25,-0.45,0.3 \n hand right 0.2,-0.25,0.4 -10,0,0 \n" +
                          Build("Turret", "-3,0,5") +
                          "until count Turret is 1 \n press \"Weapon 4\" \n wait 0.3"));
    // The weapon has to come to the main hand, which is the left one here.
    EXPECT_EQ(ann.Ask([] {
        const Ref<VRInteractableItem> held = ZelvorPlayerController::instance->LeftHand->heldItem;
        return held ? held->itemId : "";
    }),
              "AK5");
}

TEST_P(Command, PausesGoesOnAndLeavesNoPauseBehind) {
    Story::Player& ann = Commander(story, GetParam(), 0);
    // A pause sets the scale of the game's clock to zero.
    const auto timeStands = [] { return Game::Current()->clock.scale == 0; };
    ASSERT_TRUE(ann.Plays("press \"Game tab\" \n press Match/Pause"));
    EXPECT_TRUE(ann.Ask(timeStands));
    ASSERT_TRUE(ann.Plays("headset: hand left -0.1,-0.15,0.45 0,10,0 \n press Continue"));
    EXPECT_FALSE(ann.Ask(timeStands));
    // Leaving asks first when there is something to lose. Time played and minerals gathered are
    // each enough, so each gear tries one of them.
    ann.game.Do([] {
        GameControllerBase& hub = *GameControllerBase::instance;
        // Either is worth a question.
        if (GetParam() == Gear::Mouse)
            hub.gameDuration = 200;
        else
            hub.Stats.AddGatheredResources(300);
    });
    // The first press asks and the second one acts. A press on Leave takes back the question about
    // the restart, so the match goes on until Leave is pressed again. By mouse, opening the page
    // has already paused the match.
    ASSERT_TRUE(ann.Plays(OpenGamePage + R"(
        headset: press Match/Pause
        press Match/Restart
        press Leave
        expect shown "Are you sure?"
        expect shown Restart
        wait 1
        expect scene is Desert
        press Leave
        until scene is MainMenu)"));
    // Left over, the pause would freeze the main menu or the next match.
    EXPECT_FALSE(ann.Ask([&] { return timeStands() || AppSettings::instance->isPaused; }));
}

TEST_P(Command, WarnsWhoWouldLoseTheCheckpointInEveryLanguage) {
    Story::Player& ann = Commander(story, GetParam(), 0);
    ann.game.Do([] { *GameControllerBase::checkpoint = 2; });
    ASSERT_TRUE(ann.Plays("press \"Game tab\" \n press Leave \n expect shown \"starts from the beginning\""));
    ann.game.Do([] {
        TheHub().gameDuration = 200;
        const ContextualUIGame& page = *FindFirst<ContextualUIGame>();
        // Counts down, so that language 0 is the last one set and the words below can be compared
        // with English.
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            // Hiding and showing the page makes it write its words anew in the language just set.
            page.object.SetActive(false);
            page.object.SetActive(true);
            // The question is the longest text of this page, so it has to be on show when the page
            // is measured.
            page.btnLeave->Get<Button>()->Pressed.Raise();
            EXPECT_THAT(Misfits(page.object), testing::IsEmpty()) << language;
        }
        EXPECT_THAT(page.missionDesc->Get(), testing::HasSubstr("gets nothing. Next time"));
    });
}

// Covers the tests of Command after this line as well as those before it, because GoogleTest
// matches them by the name of the suite.
INSTANTIATE_TEST_SUITE_P(ByEither, Command, testing::Values(Gear::Mouse, Gear::Headset),
                         [](const auto& info) { return info.param == Gear::Mouse ? "Mouse" : "Headset"; });

TEST_P(Command, LeadsBackDownFromAbove) {
    Story::Player& ann = Commander(story, GetParam(), 0);
    // With a headset one becomes a giant, and by mouse one gets a view from above. Either is
    // "above" here.
    const auto isAbove = [] {
        return ZelvorPlayerController::instance->IsGiant() || RTSViewController::instance;
    };
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Back down"); }));
    // Some 200.2 m off, so that the label is rounded and a small step of the player doesn't change
    // it.
    const Vector3 farAway = ann.Ask([] { return ZelvorPlayerController::instance->transform.Position(); }) +
                            Vector3{0, 0, 200.2f};
    EXPECT_EQ(ann.Ask([&] { return MetresTo(farAway); }), "200 m");
    ann.game.Do([] { ZelvorPlayerController::instance->SetEditorClimber(true); });
    ASSERT_TRUE(ann.Plays("wait 1"));
    ASSERT_TRUE(ann.Ask(isAbove));
    // The distance is measured from where the body stands, not from the high eyes.
    EXPECT_EQ(ann.Ask([&] { return MetresTo(farAway); }), "200 m") << "one's body has stayed";
    EXPECT_TRUE(ann.Plays("press \"Back down\" \n wait 1"));
    EXPECT_FALSE(ann.Ask(isAbove));
}

TEST(CommandFromAbove, BoxesOrdersAndSkipsTheDead) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 1000);
    // With the one built below there are two droids, at 7,3 and 4,3. The box from 2,6 to 9,0 holds
    // both.
    ann.game.Do([] { network->Create("CombatDroid", {7, 0, 3}, Quaternion::Identity); });
    // The second card takes the place of the first.
    ASSERT_TRUE(ann.Plays("tap Escape \n tap F \n wait 1.5 \n press \"Turret card\" \n wait 0.3 \n" +
                          Build("CombatDroid", "4,0,3") + R"(
        drag 2,0,6 9,0,0
        expect shown "2 units"
        tap V
        click 6,0,-4)"));
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({6, 0, -4}) == 2; }, 6));
    // A right click sends the selection without an order being chosen first.
    ASSERT_TRUE(ann.Plays("click 2,0,6 MouseRight"));
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({2, 0, 6}) == 2; }, 6));

    // The droids come from 2,6, so being near 9,4 shows that the patrol has set out.
    ASSERT_TRUE(ann.Plays("press Patrol \n click 9,0,4 \n click 0,0,4"));
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({9, 0, 4}) > 0; }, 15));
    // A press on the map's surface meets its middle, which is the origin of the world.
    ASSERT_TRUE(ann.Plays("press Move \n press \"Map tab\" \n press Surface"));
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({0, 0, 0}) == 2; }, 8));

    // One of the two selected dies before Y sells the selection.
    ann.game.Do([] { Wound(*Selection::Members().front(), 1000); });
    ASSERT_TRUE(ann.Plays("tap Y"));
    // The 1000 were spent on one droid for 120. One refund is added and not two, as the dead unit
    // brings nothing.
    EXPECT_EQ(ann.Ask(OwnMinerals), 880 + 120 * ann.Ask([] { return AppSettings::instance->recycleRatio; }));

    // A box that ends at the window's edge keeps its first corner on the ground.
    const auto view = [] { return FindFirst<StrategyPerch>()->transform.Position(); };
    const auto reachEdge = [&] {
        // The left edge at half height, where the mouse would push the view sideways.
        ann.game.Do([] { input->mouse.place = {0, Panels::Current().window.y / 2}; });
        EXPECT_TRUE(ann.Plays("wait 0.3"));
    };
    ASSERT_TRUE(ann.Plays("aim 2,0,6 \n hold MouseLeft"));
    const Vector3 before = ann.Ask(view);
    reachEdge();
    // While the button is held the view must stand still, or the box would slide off the ground
    // where it was begun.
    EXPECT_EQ(ann.Ask(view), before);
    ASSERT_TRUE(ann.Plays("release MouseLeft \n wait 0.1"));
    reachEdge();
    // The same move of the mouse, now with the button up, has to push the view. So the check above
    // didn't pass because the edge does nothing.
    EXPECT_NE(ann.Ask(view), before);
}

TEST(CommandFromAbove, FortyUnitsSoonStandWhereTheyAreSentEachAtItsOwnPlace) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 0);
    ann.game.Do([] {
        // Eight in a row and five rows, 1.5 m apart: x runs from -4 to 6.5 and z from 2 to 8.
        for (int i = 0; i < 40; ++i)
            network->Create("CombatDroid", {float(i % 8) * 1.5f - 4, 0, float(i / 8) * 1.5f + 2}, {});
    });
    ASSERT_TRUE(ann.Plays("wait 3"));
    const auto units = [] {
        std::vector<Ref<ZelvorActor>> all;
        for (const Ref<ControllableActor>& unit : FindAll<ControllableActor>())
            if (unit->talvecAI)
                all.push_back(unit->object.Get<ZelvorActor>());
        return all;
    };
    // First far away, then back to a spot where the crowd has to gather around the player.
    for (const Vector3 spot : {Vector3{4, 0, 28}, Vector3{0, 0, 5}}) {
        ann.game.Do([&] {
            Selection::Set(units());
            ASSERT_EQ(Selection::Units().size(), 40u);
            ContextualUIEditActor::Give(ContextualUIEditActor::Mode::Move, spot);
        });
        // Both are -1 until they have happened. Time goes in steps of a quarter second.
        double arrived = -1, stood = -1, seconds = 0;
        // Ends two seconds after all have come to a stand, or after 40. If the first arrives at 6
        // s and all are still from 9 s on, it stops at 11 s and the difference is 3.
        for (; seconds < 40 && (stood < 0 || seconds < stood + 2); seconds += 0.25) {
            ASSERT_TRUE(ann.Plays("wait 0.25"));
            const auto [isThere, areStill] = ann.Ask([&] {
                bool isThere = false, areStill = true;
                for (const Ref<ZelvorActor>& unit : units()) {
                    // One unit near the spot counts as arrival, while for standing still each has
                    // to be slower than 0.1 m/s.
                    isThere |= Distance(unit->transform.Position(), spot) < 3;
                    areStill &= unit->object.Get<Agent>()->Velocity().Length() < 0.1f;
                }
                return std::pair(isThere, areStill);
            });
            if (isThere && arrived < 0)
                arrived = seconds;
            // Any movement takes the standing back, so stood ends up as the start of the last
            // lasting rest and not as a short halt on the way.
            if (!areStill)
                stood = -1;
            else if (stood < 0 && arrived >= 0)
                stood = seconds;
        }
        // Some have to go around the others, and those who end before the player's eyes step aside.
        EXPECT_TRUE(stood >= 0 && stood - arrived < 10)
            << "the first arrived after " << arrived << " s, and the last stood after " << stood;
    }
}

TEST(CommandFromAbove, OffersBuildingsFromTheStartOn) {
    Story story;
    Story::Player& ann = story.Add("Ann", Gear::Mouse, "Desert");
    ann.game.Do([] { AppSettings::instance->PrepareSoloMatch("Desert"); });
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 1.5"));
    // Building from above must work without this, so it is switched off before the view changes.
    ann.game.Do([] { ZelvorPlayerController::instance->materializerEnabled = false; });
    // Before the start the page gives the reason why nothing can be built. After it the same page
    // must offer the cards, without being opened again.
    EXPECT_TRUE(ann.Plays(R"(
        tap F
        wait 1.5
        expect shown "You can build once the match has begun."
        press Start
        until state is GameInProgress
        press "Turret card")"));
}

TEST(CommandFromAbove, TheMouseMovesTheViewAtAnEdgeButNotWhereItWasLeft) {
    Story story;
    story.Add("Ann").game.Do([] {
        using enum Input::Cursor;
        const Vector2 window = Panels::Current().window, middle = window / 2, none, left{-1, 0}, corner{1, 1};
        // It keeps whether the mouse has been away from the edge, which is why the order of the
        // reads below matters.
        EdgePush edge;
        const auto pushAt = [&](Vector2 place, Input::Cursor cursor = InWindow) {
            input->mouse.place = place;
            input->cursor = cursor;
            return edge.Read();
        };
        // The mouse already lay at the edge when the view began. It may rest there, also for a
        // second read, without moving anything.
        EXPECT_EQ(pushAt({0, middle.y}), none);
        EXPECT_EQ(pushAt({0, middle.y}), none);
        // This read in the middle arms the edge, so that the same place as before now pushes to
        // the left.
        EXPECT_EQ(pushAt(middle), none);
        EXPECT_EQ(pushAt({0, middle.y}), left);
        EXPECT_EQ(pushAt(window), corner);
        EXPECT_EQ(pushAt(window, Free), none) << "a menu is open";
        // A reset forgets that the mouse was inside, as when the view is opened anew, and the
        // corner that pushed before is quiet again.
        edge.Reset();
        EXPECT_EQ(pushAt(window), none);
    });
}

TEST(HandMenu, ALockedCardNamesExactlyTheExperienceThatOpensIt) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 1000);
    const auto obstacleWith = [&](int experience) {
        return ann.Ask([&] {
            ContextualUIController& menu = *ContextualUIController::instance;
            AppSettings::instance->totalExpPoints = experience;
            // The card works out its state when its page is shown, so the page is closed and
            // opened after the experience has changed.
            menu.HidePanels();
            menu.ShowPanel(menu.inventoryPanel);
            return FindByName("ProximityMine card")->Get<StructuresCooldownController>()->Obstacle();
        });
    };
    // One point below the limit and exactly on it: the limit itself already opens the card.
    EXPECT_EQ(obstacleWith(1199), "Opens at 1,200 XP");
    EXPECT_EQ(obstacleWith(1200), "");
}

TEST(HandMenu, AnExplanationStaysWhereAHintWasEnded) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 1000);
    ann.game.Do([] {
        ContextualUIController& menu = *ContextualUIController::instance;
        menu.ShowBanner("A hint", true);
        // The hint ends and the explanation takes its banner in the same moment, so a late closing
        // of the hint would hit the wrong words.
        menu.EndHint();
        menu.Explain("What it does");
    });
    // Long enough for whatever the ended hint still had due.
    ASSERT_TRUE(ann.Plays("wait 3.2"));
    EXPECT_TRUE(ann.Ask([] { return ContextualUIController::instance->banner->object.IsActiveSelf(); }));
}

TEST(CommandByMouse, TheBeamPassesWhatStandsBesideTheTool) {
    // In degrees, as seen from the eyes.
    constexpr float OffTheCrosshair = 1;
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 0);
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.3"));
    // Close to the feet and beside the line of sight: left and ahead, far left, and right. There a
    // beacon can stand between the tool and the goal without covering the goal.
    for (const Vector3 beside : {Vector3{-0.5f, 0, 0.9f}, Vector3{-0.9f, 0, 0.3f}, Vector3{0.5f, 0, 0.8f}}) {
        ann.game.Do([&] {
            EXPECT_TRUE(VRRemoteInteractor::TakeInHand());
            network->Create("TeamBeacon", Senses::Feet() + beside, Quaternion::Identity);
        });
        ASSERT_TRUE(ann.Plays("look ~0,0,7 \n wait 0.3"));
        ann.game.Do([&] {
            const std::vector<Vector3> beam =
                VRRemoteInteractor::InMainHand()->object.Get<MultitoolBeam>()->lineRenderer->points;
            const Camera::Ray sight = Pointing::MouseRay();
            // The reach of the beam along the line of sight in metres. A beam that stops at the
            // beacon would stay below one.
            EXPECT_GT(Dot(beam.back() - beam.front(), sight.direction), 1) << beside.x;
            // The beam starts at the tool and not at the eyes, yet it has to end where the
            // crosshair points.
            EXPECT_LT(Angle(beam.back() - sight.origin, sight.direction), OffTheCrosshair) << beside.x;
            // Removed, so that the next beacon is tried alone.
            network->Destroy(*FindByName("TeamBeacon(Clone)"));
        });
    }
}

TEST(CommandFromAbove, SeesAndBuildsUnderARoof) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 1000);
    ann.game.Do([] {
        const Ref<SceneObject> roof = CreateEmpty("Roof", {.position = Vector3{0, 7, 0}});
        // On this layer the roof counts as ground, and building or ordering would hit it if the
        // view didn't look beneath.
        roof->layer = Game::Current()->content.Layer("Ground");
        roof->Add<BoxCollider>()->SetSize({60, 0.5f, 60});
    });
    // Builds, selects and sends a unit under the roof, with a turn of the wheel in between, as the
    // distance to the roof changes with the height of the view.
    ASSERT_TRUE(ann.Plays("tap Escape \n tap F \n wait 2.5 \n" + Build("CombatDroid", "4,0,3") + R"(
        wheel -3
        wait 1
        click CombatDroid
        tap V
        click 6,0,-4)"));
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({6, 0, -4}) == 1; }, 6));
    ASSERT_TRUE(ann.Plays("tap F \n wait 1"));
    // Back on foot, the view must begin close to the eyes again, or near things would be cut away.
    EXPECT_LT(ann.Ask([] { return Pointing::View()->nearest; }), 0.2f);
}

TEST(CommandByHand, LassoesOrdersAndSelectsAllByDoubleClick) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Headset, 0);
    ann.game.Do([] {
        // The lasso below runs around x from 1 to 7 and z from 3 to 8. It catches the first two,
        // and the third at 10,6 stays outside.
        for (const Vector3 place : {Vector3{3, 0, 5}, Vector3{5, 0, 5}, Vector3{10, 0, 6}})
            network->Create("CombatDroid", place, Quaternion::Identity);
    });
    // The trigger is held while the hand passes the corners, and the loop closes by itself when it
    // is released.
    ASSERT_TRUE(ann.Plays(R"(
        aim 1,0,3
        hold RightTrigger
        wait 0.1
        aim 1,0,8
        aim 7,0,8
        aim 7,0,3
        release RightTrigger
        until shown "2 units"
        press Attack-move
        click 4,0,11)"));
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({4, 0, 11}) == 2; }, 6));
    // The click and the tap right after it make the double click, which adds the third droid.
    ASSERT_TRUE(ann.Plays(R"(
        press Close
        click CombatDroid
        tap RightTrigger
        until shown "3 units"
        press "Follow me")"));
    // A wider radius, as three followers have to find room around the player.
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({0, 0, 0}, 7) == 3; }, 10));

    // What they do is lit, and not what the next click would have them do.
    const auto isLit = [&](const char* order) {
        return ann.Ask([&] {
            return FindByName("Unit page")
                ->FindChild("Orders/" + std::string(order))
                ->Get<Button>()
                ->IsSelected();
        });
    };
    ASSERT_TRUE(ann.Plays("click CombatDroid \n wait 0.3"));
    EXPECT_TRUE(isLit("Follow me"));
    EXPECT_FALSE(isLit("Defend"));
    // No order was chosen, so the click on the ground has them guard that place, and the light has
    // to move from one button to the other.
    ASSERT_TRUE(ann.Plays("click 7,0,8 \n wait 0.3"));
    EXPECT_FALSE(isLit("Follow me"));
    EXPECT_TRUE(isLit("Defend"));
}

TEST(CommandByHand, TheMapShowsWhileItsButtonIsHeldWhateverTheHandHolds) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Headset, 0);
    // The page must be there while the button is down and gone after its release. Either half
    // alone would also fit a toggle.
    const std::string holdMap = R"(
        hold LeftUpper
        wait 0.3
        expect count "Map page" is 1
        release LeftUpper
        wait 0.3
        expect count "Map page" is 0)";
    // Played with the tool put away and then again with it in the hand, and the map must not take
    // it from the hand.
    ASSERT_TRUE(ann.Plays("tap RightLower \n wait 0.5 \n" + holdMap));
    ann.game.Do([] {
        EXPECT_FALSE(VRRemoteInteractor::InMainHand());
        EXPECT_TRUE(VRRemoteInteractor::TakeInHand());
    });
    ASSERT_TRUE(ann.Plays("wait 0.5 \n" + holdMap));
    EXPECT_TRUE(ann.Ask([] { return bool(VRRemoteInteractor::InMainHand()); }));

    // The price of one turret, so that a second one can't be built by accident.
    ann.game.Do([] { TheHub().purse.minerals = 200; });
    ASSERT_TRUE(ann.Plays(OpenMenu + R"(
        press "Turret card"
        hold LeftUpper
        wait 0.3)"));
    // The ghost stays in the hand through the refusal. So once the limit is wide again, the next
    // press on the map builds it.
    ann.game.Do([] { LetBuildByMapWithin(-1); });
    ASSERT_TRUE(ann.Plays("press Surface \n expect count Turret is 0 \n expect shown \"Out of reach\""));
    ann.game.Do([] { LetBuildByMapWithin(15); });
    ASSERT_TRUE(ann.Plays("press Surface \n until count Turret is 1 \n expect count Materializer is 0"));
    // The reason of the refusal has to go when the same press succeeds.
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Out of reach"); }));
    ASSERT_TRUE(ann.Plays("release LeftUpper"));
}

/// As a giant, with a droid to be placed.
const std::string DroidFromAbove = R"(
    press "Map tab"
    press "From above"
    wait 0.5
    look 0,0,5
    hand left -0.25,-0.25,0.4 -10,0,0
    press "Build tab"
    press "CombatDroid card"
)";

TEST(CommandByHand, AGiantBuildsWithinItsRingsAndOrders) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Headset, 500);
    // The rings show how far one may build and last as long as the ghost. After the build they are
    // gone, and clicks select and send units again.
    ASSERT_TRUE(ann.Plays(DroidFromAbove + R"(
        expect count "Build limit/Ring" is 2
        click 3,0,-2
        wait 0.4
        expect count "Build limit/Ring" is 0
        click CombatDroid
        press Move
        click 7,0,4)"));
    EXPECT_TRUE(ann.Sees([] { return DroidsNear({7, 0, 4}, 4) == 1; }, 6));
    // Put away and drawn again, the tool flies to the hand, which a hidden one can't.
    const auto warnings = [] { return Game::Current()->log.Count(LogLevel::Warning); };
    // Counted beforehand, as earlier steps may have logged warnings of their own.
    const int before = ann.Ask(warnings);
    ASSERT_TRUE(ann.Plays("tap RightLower \n wait 0.5 \n tap RightLower \n wait 0.5"));
    EXPECT_TRUE(ann.Ask([] { return bool(VRRemoteInteractor::InMainHand()); }));
    EXPECT_EQ(ann.Ask(warnings), before);
}

TEST(BuildCards, SayWhatAUnitBearsInThisMatch) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 500);
    // The same mech bears three times as much in the second mode: 1,800 and 5,400. The texts are
    // compared as written, with the comma.
    for (const auto& [mode, health] :
         {std::pair{GameType::Defense, "1,800"}, {GameType::DeathMatch, "5,400"}}) {
        ann.game.Do([mode = mode] { AppSettings::instance->gameType = mode; });
        // Opening the page again makes the card read the mode that was just set.
        EXPECT_TRUE(ann.Plays("press \"Build tab\" \n wait 0.2"));
        ann.game.Do([health = health] {
            // A real mech is created next to the card, so both are held to the same number and
            // can't drift apart.
            const Ref<SceneObject> mech = network->Create("Mech", {8, 0, 5}, {});
            EXPECT_EQ(LocalizationManager::GetNumber(mech->Get<ZelvorActor>()->StartingHealth), health);
            const std::string card = FindFirst<ContextualUISpawn>()->detailsName->Get();
            EXPECT_NE(card.find(health), std::string::npos) << card;
            network->Destroy(*mech);
        });
    }
}

TEST(BuildCards, CountTheResearchThatANewThingWillHave) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 500);
    const auto card = [&](const std::string& thing) {
        // Raised by hand, as if the pointer came over the card, since that fills in the details.
        ann.game.Do([&] { FindByName(thing + " card")->Get<Button>()->Entered.Raise(); });
        ann.game.Run(0.1f);
        return ann.Ask([] { return FindFirst<ContextualUISpawn>()->detailsName->Get(); });
    };
    const auto research = [&](int id, const std::vector<int>& replaced) {
        ann.game.Do([&] { AskMatch::CompleteResearch(id, replaced, 0, ""); });
    };
    ASSERT_TRUE(ann.Plays("press \"Build tab\" \n wait 0.2"));
    EXPECT_THAT(card("Turret"), testing::EndsWith("<icon=attack>62 <icon=health>400"));
    research(2, {});
    // A quarter more than 62 is 77.5, and the card shows 77.
    EXPECT_THAT(card("Turret"), testing::EndsWith("<icon=attack>77 <icon=health>400"));
    // The second level replaces the first and doesn't add to it: half more than 62 is 93. The
    // health comes from the other research, with 400 * 1.25 = 500.
    research(3, {2});
    research(5, {});
    EXPECT_THAT(card("Turret"), testing::EndsWith("<icon=attack>93 <icon=health>500"));
    EXPECT_THAT(card("CombatDroid"), testing::EndsWith("<icon=attack>26 <icon=health>150"))
        << "it takes no firepower";
    // A mine shows its attack and no health, so the text has to end there.
    EXPECT_THAT(card("ProximityMine"), testing::EndsWith("<icon=attack>200"));

    Ref<VRTurretController> built;
    ann.game.Do([&] { built = network->Create("Turret", {8, 0, 5}, {})->Get<VRTurretController>(); });
    // Read right after the creation, before the research has reached the turret. A moment later
    // the damage must be half as much again, as the card has promised.
    const int plain = ann.Ask([&] { return built->damage; });
    ann.game.Run(0.2f);
    EXPECT_EQ(ann.Ask([&] { return built->StartingHealth; }), 500);
    EXPECT_EQ(ann.Ask([&] { return built->damage; }), plain * 3 / 2);
}

TEST(CommandByHand, AGiantBuildsWithinItsRingsAlsoAmongRivals) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Headset, 500);
    // Of a tool that is high above, each place is farther away than rivals may build.
    ann.game.Do([] {
        AppSettings::instance->gameType = GameType::DeathMatch;
        // Checks the precondition: the narrower limits among rivals must be in force, or the build
        // below would prove nothing.
        EXPECT_TRUE(AppSettings::instance->IsPlayingInVersusMode());
    });
    EXPECT_TRUE(ann.Plays(DroidFromAbove + R"(
        click 3,0,-2
        until count CombatDroid is 1)"));
}

TEST(CommandFromAbove, AttacksAliensButNoFriendAndNothingBehindTheMenu) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 0);
    ann.game.Do([] {
        network->Create("CombatDroid", {4, 0, 0}, Quaternion::Identity);
        network->Create("Turret", {8, 0, 3}, Quaternion::Identity);
        network->Create("AlienSentinel", {12, 0, 22}, Quaternion::Identity, OwnedBy::Room);
    });
    // The order that waits for a click on its goal.
    const auto waitingOrder = [] { return RTSViewController::instance->remoteInteractor->mode; };
    // V chooses the move. The press on "Group 1" stores the selection and must not pass through
    // the menu as a click on the ground, which would use up the order.
    ASSERT_TRUE(
        ann.Plays("tap Escape \n tap F \n wait 1.5 \n click CombatDroid \n tap V \n press \"Group 1\""));
    EXPECT_EQ(ann.Ask(waitingOrder), FPSRemoteInteractor::Mode::Move);
    const auto isMenuOpen = [] { return ZelvorPlayerController::instance->contextualUIOpen; };
    const bool wasMenuOpen = ann.Ask(isMenuOpen);
    ASSERT_TRUE(ann.Plays("tap E"));
    // E, which opens and closes the menu elsewhere, chooses the defence here, and the menu has to
    // stay as it was.
    EXPECT_EQ(ann.Ask(waitingOrder), FPSRemoteInteractor::Mode::Defend);
    EXPECT_EQ(ann.Ask(isMenuOpen), wasMenuOpen) << "With units selected from above, E is an order only.";
    // Neither a friend nor bare ground is a goal for an attack, so after both clicks the order
    // still waits for one.
    ASSERT_TRUE(ann.Plays("tap C \n click Turret \n click 6,0,-3"));
    EXPECT_EQ(ann.Ask(waitingOrder), FPSRemoteInteractor::Mode::AttackEnemy);
    ASSERT_TRUE(ann.Plays("click AlienSentinel"));
    EXPECT_EQ(ann.Ask(waitingOrder), FPSRemoteInteractor::Mode::None);
    // With no order waiting, a click on the ground drops the selection. The group stored earlier
    // brings it back from the map.
    ASSERT_TRUE(ann.Plays(R"(
        click 6,0,-3
        expect count "Unit page" is 0
        press "Map tab"
        press "Groups/Group 1"
        expect count "Unit page" is 1)"));
}

TEST(CommandTogether, OthersSeeGhostAndArmyAndWaitInTheMastersPause) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("wait 1 \n" + OpenGamePage + "press \"Start the match\""));
    ASSERT_TRUE(
        bob.Plays("until state is GameInProgress \n" + OpenMenu + "press \"Turret card\" \n aim 6,0,6"));
    // Half a metre of slack, as the ghost reaches Ann over the network and trails behind Bob's
    // hand.
    EXPECT_TRUE(ann.Sees([] {
        const Ref<SceneObject> ghost = FindByName("TurretPreview(Clone)");
        return ghost && Distance(ghost->transform.Position(), {6, 0, 6}) < 0.5f;
    }));
    ASSERT_TRUE(bob.Plays("click 6,0,6 \n tap E"));

    // Cal comes after the turret was built. He has to find it finished, and without a ghost left
    // over from its building.
    Story::Player& cal = story.Join("Cal", "Ann");
    for (Story::Player* peer : {&ann, &cal})
        EXPECT_TRUE(peer->Sees([] {
            const Ref<ZelvorActor> turret = ActorCalled("Turret");
            return turret && turret->object.Get<ZelvorStructure>()->structureActive &&
                   !FindFirst<Materializer>() && !FindByName("TurretPreview(Clone)");
        }));

    // In this mode the map offers the attack on the base.
    bob.game.Do([] {
        AppSettings::instance->gameType = GameType::CaptureTheFlag;
        network->Create("CombatDroid", {3, 0, 12}, Quaternion::Identity);
    });
    ASSERT_TRUE(bob.Plays("wait 0.5 \n tap E \n press \"Map tab\" \n press \"Attack the base\" \n tap E"));
    EXPECT_TRUE(ann.Sees([] {
        const Ref<ZelvorActor> droid = ActorCalled("CombatDroid");
        // Compares the goal known in Ann's game, not the droid's place, so the test needn't wait
        // for the walk.
        const Vector3 way = droid->object.Get<TalvecAISystem>()->SingleDestination -
                            TheHub().MainObjective->transform.Position();
        return way.Flat().Length() < 5;
    })) << "The order reaches every peer.";
    // Ann can select the unit, but as it is Bob's she is told whom it obeys.
    ann.game.Do([] { Selection::Show({ActorCalled("CombatDroid")}); });
    EXPECT_TRUE(ann.Plays("tap E \n wait 0.2 \n expect shown \"This unit obeys Bob\" \n tap E"));

    ASSERT_TRUE(ann.Plays(OpenGamePage + "press Match/Pause"));
    // Who didn't pause can't end the pause, and so gets no button for it.
    ASSERT_TRUE(bob.Plays("until shown \"The host has paused\" \n expect count Match/Continue is 0"));
    // Leaving has to work even while time stands still.
    ASSERT_TRUE(cal.Plays("press Leave \n until scene is MainMenu"));
    ASSERT_TRUE(ann.Plays("press Continue"));
    // Time goes on, and the menu that the pause had opened for Bob closes by itself.
    EXPECT_TRUE(bob.Sees([] {
        return Game::Current()->clock.scale == 1 && !ZelvorPlayerController::instance->contextualUIOpen;
    }));
}

TEST(CommandTogether, NobodyBuildsIntoWhatHasJustBeenBuilt) {
    // Ends with the aim, so that the place can be put behind it.
    const std::string hold = "press \"Turret card\" \n aim ";
    // Both scenes are tried, and the place differs because each has its own free ground.
    for (const bool isInLobby : {true, false}) {
        SCOPED_TRACE(isInLobby ? "in the lobby" : "in a match");
        Story story;
        Story::Player* ann = nullptr;
        Story::Player* bob = nullptr;
        if (isInLobby) {
            ann = &story.Add("Ann");
            ASSERT_TRUE(ann->Plays(Story::IntoOwnLobby));
            bob = &story.Add("Bob");
            ASSERT_TRUE(bob->Plays("press \"Join a game\" \n press Ann \n until scene is Lobby \n wait 1"));
        } else {
            ann = &story.Host("Ann");
            bob = &story.Join("Bob", "Ann");
            ASSERT_TRUE(ann->Plays("wait 1 \n" + OpenGamePage + "press \"Start the match\" \n wait 1"));
        }
        const std::string place = isInLobby ? "0.7,0,3.2" : "4,0,6";
        const std::string isOne = "expect count Turret@" + place + " is 1";
        // Bob aims first, so his ghost already stands on free ground when Ann builds there.
        ASSERT_TRUE(bob->Plays(OpenMenu + hold + place));
        ASSERT_TRUE(ann->Plays(OpenMenu + hold + place + "\n tap MouseLeft"));
        // Waits until the turret exists in Bob's game too, for otherwise his click would test the
        // delay of the network.
        ASSERT_TRUE(bob->Sees([] { return bool(ActorCalled("Turret")); }));
        ASSERT_TRUE(bob->Plays("tap MouseLeft \n wait 0.5 \n " + isOne));
        // Now the builder herself tries the same place again, and is refused like Bob.
        ASSERT_TRUE(ann->Plays("wait 0.5 \n" + hold + place + "\n tap MouseLeft \n wait 0.5"));
        EXPECT_TRUE(ann->Plays(isOne));
    }
}

TEST(CommandTogether, AFriendWhoArrivesEndsThePauseOfWhoWasAlone) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    const auto timeStands = [] { return Game::Current()->clock.scale == 0; };
    // The page is opened a second time once the match runs. For somebody alone that stops the
    // time.
    ASSERT_TRUE(
        ann.Plays("wait 1 \n" + OpenGamePage + "press \"Start the match\" \n wait 1 \n" + OpenGamePage));
    ASSERT_TRUE(ann.Ask(timeStands));

    Story::Player& bob = story.Join("Bob", "Ann");
    // Both peers are asked, as the pause must end for the host and must not reach the guest.
    for (Story::Player* player : {&ann, &bob})
        EXPECT_TRUE(player->Sees([&] { return GameControllerBase::IsRunning() && !timeStands(); }));
    EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->contextualUIOpen; }))
        << "The menu was opened for more than the pause.";
}

TEST(CommandTogether, HealsAndRevivesATeamMate) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    // Ann goes up to the view from above, where a team-mate can be selected by a click.
    ASSERT_TRUE(ann.Plays("wait 1 \n" + OpenGamePage + "press \"Start the match\" \n tap F \n wait 1.5"));
    bob.game.Do([&] {
        ZelvorPlayerController::instance->MovePlayerToPosition({6, 0, 3});
        // Done in Bob's game, as his character belongs to him.
        Wound(*ZelvorCharacter::Local(), 70);
    });
    ASSERT_TRUE(ann.Plays("wait 1 \n click 6,1,3 \n press Heal"));
    // Within a second, so that a slow recovery by itself would hardly pass for the healing.
    EXPECT_TRUE(bob.Sees([] { return ZelvorCharacter::Local()->CurrentHealth >= 80; }, 1));
    bob.game.Do([&] { Wound(*ZelvorCharacter::Local(), 1000); });
    // Bob is still selected from the healing. Cleared, the selection has to come from the click on
    // the body.
    ann.game.Do(Selection::Clear);
    ASSERT_TRUE(ann.Plays("wait 1 \n patience 2 \n click \"Dead character\" \n press Revive"));
    EXPECT_TRUE(bob.Sees([] { return !ZelvorCharacter::Local()->IsDead; }, 1));
}

TEST(CommandFromAbove, HelpsAFallenBotOfTheOwnSideUp) {
    Story story;
    // Not a Commander, since this needs a mode with teams in which bots fill the empty places.
    Story::Player& ann = InDesert(story, [](AppSettings& settings) {
        settings.SetGameConfig("TeamDeathMatch");
        settings.fillPvPWithBots = true;
    });
    // A bot on the player's side, or null as long as none has come. It is looked up anew at each
    // use, and doesn't ask whether the bot lives, so it also finds the fallen one.
    const auto friendly = [] {
        for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
            if (character->isBot && character->IsOnLocalTeam())
                return character;
        return Ref<ZelvorCharacter>();
    };
    ASSERT_TRUE(ann.Sees([&] { return bool(friendly()); }));
    ASSERT_TRUE(ann.Plays("wait 4 \n" + OpenGamePage + "press \"Start the match\" \n wait 1"));
    ann.game.Do([&] { Wound(*friendly(), 1000); });
    const std::string body = "\"Dead character\"";
    ASSERT_TRUE(ann.Plays("tap F \n wait 1.5 \n click " + body + "\n press Revive"));
    // A second is short, so that the bot's own return after its rest doesn't pass for the revival.
    EXPECT_TRUE(ann.Sees([&] { return !friendly()->IsDead; }, 1));
}

TEST(CommandFromAbove, ATankInSiegeLaysABarrageOnceThatIsResearched) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 0);
    ann.game.Do([] { network->Create("Tank", {5, 0, 2}, Quaternion::Identity); });
    // In siege the tank can't move, so that order is gone. The barrage is already shown, with a
    // note of what it needs.
    ASSERT_TRUE(ann.Plays(R"(
        tap Escape
        tap F
        wait 1.5
        click Tank
        press Ability
        until count Barrage/Needs is 1
        expect count Orders/Move is 0)"));
    // Added while the page is open: the button has to follow the research without a new selection.
    ann.game.Do([] { TheHub().armoryAppliedUpgrades.push_back(Research::Barrage); });
    // "Cease fire" is offered as long as the barrage lasts, and its end shows that the tank has
    // stopped.
    ASSERT_TRUE(ann.Plays(R"(
        press Barrage
        click 8,0,24
        press "Cease fire"
        until count "Cease fire" is 0)"));
}

TEST(HandMenu, AsksBeforeItSellsTheWholeBaseAndTellsWhatResearchIsFor) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 0);
    ann.game.Do([] {
        network->Create("Armory", {0, 0, 9}, Quaternion::Identity);
        network->Create("Turret", {-6, 0, 5}, Quaternion::Identity);
    });
    // The first press on Recycle just asks, and the turret must still stand.
    ASSERT_TRUE(ann.Plays("wait 0.3 \n press \"Map tab\" \n press Structures \n press Recycle \n wait 0.2"));
    EXPECT_TRUE(ann.Plays("expect shown \"Press again\" \n expect count Turret is 1"));
    ann.game.Do([] {
        Selection::Show({ActorCalled("Armory")});
        // Enter is what the pointer does when it comes over the offer. It explains the research
        // without buying it.
        FindByName("Offer 1")->Get<Button>()->Enter();
    });
    EXPECT_TRUE(ann.Plays("wait 0.1 \n expect shown \"shield that recharges\" \n wait 4"));
    // The wait before and the change of pages have let the first question lapse, so it takes two
    // presses again.
    ASSERT_TRUE(ann.Plays("press \"Map tab\" \n press Structures \n press Recycle \n press Recycle"));
    EXPECT_TRUE(ann.Plays("until count Turret is 0 \n expect count Armory is 0"));
}

TEST(HandMenu, MapLeadsToABunkerAndShowsTheLivingAndNestsBeyondItsRim) {
    Story story;
    Story::Player& ann = Commander(story, Gear::Mouse, 0);
    ann.game.Do([] {
        network->Create("Bunker", {0, 0, 7}, Quaternion::Identity);
        network->Create("CombatDroid", {-9, 0, 3}, Quaternion::Identity);
        network->Create("CombatDroid", {10, 0, 5}, Quaternion::Identity);
        // Hits the droid made first, the one at -9,3. The living one at 10,5 is then the dot to be
        // found.
        Wound(*ActorCalled("CombatDroid"), 1000);
        network->Create("Dropship_Rewards", {6, 0, 12}, Quaternion::Identity);
        network->Create("Reward", {3, 0, 12}, Quaternion::Identity);
        network->Create("SK_ScaramarSpawner", {-900, 0, 20}, Quaternion::Identity);
        // Without this the map would keep the nest to itself.
        ActorCalled("SK_ScaramarSpawner")->object.Get<ZelvorStructure>()->detected = true;
        // Without the effect the jump is done at once, and the distance can be checked right after
        // the press.
        AppSettings::instance->TeleportEffect = false;
    });
    bool hasArrived = false;
    ann.game.Do(
        [&] { ZelvorPlayerController::instance->teleportCompleted.Listen([&] { hasArrived = true; }); });
    // The press meets the middle of the map, close to the bunker, and the player has to end up at
    // the bunker itself.
    ASSERT_TRUE(ann.Plays("press \"Map tab\" \n press Surface \n expect distance Bunker < 2"));
    EXPECT_TRUE(hasArrived);
    ann.game.Do([] {
        std::vector<Vector2> dots, nests;
        int crates = 0;
        for (const Blips::Blip& blip : FindFirst<ContextualUIMap>()->blipsRoot->Shown()) {
            if (blip.form == Blips::Blip::Form::Dot)
                dots.push_back(blip.place);
            crates += blip.icon == "star";
            if (blip.icon == "alien")
                nests.push_back(blip.place);
        }
        // Two rewards were set out, and one star is expected for them.
        EXPECT_EQ(crates, 1);
        ASSERT_EQ(nests.size(), 1);
        // The nest lies at x = -900, so its sign has to be pulled in to the rim to be seen at all.
        EXPECT_GT(nests.front().x, -300);
        ASSERT_EQ(dots.size(), 1);
        // Blips are placed in metres by x and z, so the living droid belongs at 10,5.
        EXPECT_LT((dots.front() - Vector2{10, 5}).Length(), 2);
    });
}

TEST_P(Command, BuildsByTheMapWhatItCanPay) {
    // Pays one turret for 200 and leaves 50, which is too little for a second one but enough for a
    // beacon.
    Story::Player& ann = Commander(story, GetParam(), 250);
    ann.game.Do([] { LetBuildByMapWithin(-1); });
    ASSERT_TRUE(ann.Plays(R"(
        press "Map tab"
        press "Build a turret"
        press Surface
        expect count Turret is 0
        expect shown "Out of reach")"));
    ann.game.Do([] { LetBuildByMapWithin(15); });
    // The second turret is asked for at the same place and must not appear. The beacon after it
    // shows that the map still takes orders after the refusal.
    ASSERT_TRUE(ann.Plays(R"(
        press Surface
        until count Turret is 1
        expect minerals is 50
        press "Build a turret"
        press Surface
        expect count Turret is 1
        press "Set a beacon"
        press Surface
        until count TeamBeacon is 1)"));
    // It stands where the turret does.
    ann.game.Do([] {
        // The turret would catch the click meant for the beacon, and its page would still be open.
        Selection::Clear();
        network->Destroy(ActorCalled("Turret")->object);
    });
    EXPECT_TRUE(ann.Plays(R"(
        mouse: tap E
        mouse: tap Digit1
        wait 0.3
        click TeamBeacon
        press Recycle
        until count TeamBeacon is 0)"));
}

/// With a headset, titles have less room.
class HandMenuWords : public testing::TestWithParam<Gear> {};

TEST_P(HandMenuWords, NoneLeavesItsPlateInAnyLanguage) {
    Story story;
    Story::Player& ann = Commander(story, GetParam(), 12500);
    // One selection per kind, as each kind has a page with orders or offers of its own. They stand
    // 5 m apart.
    std::vector<Selection::Actors> selections;
    ann.game.Do([&] {
        AppSettings::instance->unlockedTech = {11, 14, 15};  // all that droids can get
        for (const char* kind : {"CombatDroid", "Tank", "Turret", "Armory"})
            selections.push_back(
                {network->Create(kind, {8, 0, 5.0f * float(selections.size())}, {})->Get<ZelvorActor>()});
    });
    // Fixed words are translated from the frame on in which they first show.
    ASSERT_TRUE(ann.Plays("wait 0.1 \n press \"Map tab\" \n press \"Score tab\" \n press \"Game tab\""));
    // As on one's own map.
    const auto offerEditor = [] { FindFirst<ContextualUIGame>()->btnEditor->SetActive(true); };
    ann.game.Do(offerEditor);
    ann.game.Run(0.02f);
    // Each page is shown for a moment before anything is measured, because its fixed words are
    // translated from then on.
    for (const Selection::Actors& selection : selections) {
        ann.game.Do([&] { Selection::Show(selection); });
        story.peers.Run(0.1f);
    }
    ann.game.Do([&] {
        ContextualUIController& menu = *ContextualUIController::instance;
        // Goes one beyond the real languages, to a pretended one.
        for (int language = 0; language <= PretendLanguage::Id; ++language) {
            SpeakLanguage(language);
            for (const ContextualUIController::Tab& tab : menu.tabPages) {
                // Showing the page sets its buttons anew, which is why the editor's button is
                // offered again afterwards.
                menu.ShowPanel(tab.page);
                if (FindFirst<ContextualUIGame>())
                    offerEditor();
                EXPECT_THAT(Misfits(*menu.canvas), testing::IsEmpty()) << language;
            }
            // Without experience a card names what opens it, and with plenty it shows its prices.
            // Both texts have to fit.
            for (const int experience : {0, 20000}) {
                AppSettings::instance->totalExpPoints = experience;
                for (const auto& card :
                     menu.inventoryPanel->GetBelow<ContextualUISpawn>()->structureButtons) {
                    // The details are filled in while the panels are hidden, and showing them lays
                    // the words out again before they are measured.
                    menu.HidePanels();
                    card->object.Get<Button>()->Entered.Raise();
                    menu.ShowPanel(menu.inventoryPanel);
                    EXPECT_THAT(Misfits(*menu.canvas), testing::IsEmpty())
                        << language << ", " << card->thisStructure.name << ", " << experience;
                }
            }
            ContextualUIInventory& page = *menu.inventoryPanel->Get<ContextualUIInventory>();
            for (const auto& weapon : AppSettings::instance->weaponConfig.weapons) {
                menu.HidePanels();
                page.Explain(weapon.id + "LongName", weapon.id + "Description");
                menu.ShowPanel(menu.inventoryPanel);
                // Shown with either gear, so that its room is counted beside the longest weapon
                // texts.
                page.handButton->object.SetActive(true);
                EXPECT_THAT(Misfits(*menu.canvas), testing::IsEmpty()) << language << ", " << weapon.id;
            }
            // At last the pages of the selected units and structures, made at the start and reused
            // for each language.
            for (const Selection::Actors& selection : selections) {
                Selection::Show(selection);
                EXPECT_THAT(Misfits(*menu.canvas), testing::IsEmpty())
                    << language << ", " << selection.front()->actorName;
            }
        }
    });
}

// Both gears are needed, as the same words have less room on the headset's panels.
INSTANTIATE_TEST_SUITE_P(ByEither, HandMenuWords, testing::Values(Gear::Mouse, Gear::Headset),
                         [](const auto& info) { return info.param == Gear::Mouse ? "Mouse" : "Headset"; });

}  // namespace

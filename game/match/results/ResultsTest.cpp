/*
 * Plays matches in a `Story` of one or more players and checks what their end brings: the board
 * and its texts, the pay, unlocked units and levels, the ways on, and what arrives at the web
 * service. Scripts given to `Plays` act for a player, while `Do` and `Ask` run code inside that
 * player's game, where `AppSettings::instance` or `network` mean the player's own. Small helpers
 * fake a score, a defeat or an end, so that few tests need a real fight. The `Uploads` tests run a
 * service with its database in a temporary folder and wait in real time.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Press.h"
#include "engine/panels/Typing.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/turrets/VRTurretController.h"
#include "game/command_ui/animators/CountUIAnimator.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/InfluencePopUpController.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/results/EndButtons.h"
#include "game/match/results/MatchPayment.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/match/results/PlayedLevel.h"
#include "game/match/results/RewardsInfoController.h"
#include "game/match/results/RewardsPanelController.h"
#include "game/match/results/ScoreSheet.h"
#include "game/match/results/SinglePlayerScorePanel.h"
#include "game/menu/AlertManager.h"
#include "game/menu/campaign/MissionDescriptionPanelController.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/online/service/WebApi.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"
#include "server/web/TestCaller.h"
#include "server/web/WebService.h"

namespace {

using testing::IsEmpty;

// Needs a loaded level, since there is no instance elsewhere, and must be called within a player's
// `Do` or `Ask` to find that player's board.
MultiplayerScoreBoardController& Board() {
    return *MultiplayerScoreBoardController::instance;
}

/// For this player, as the end of the match does; only the first time counts.
void End(bool hasWon) {
    // The payment goes first, because the board reports what it has brought.
    MatchPayment::instance->Pay(hasWon);
    Board().ShowScoreBoard(hasWon);
}

/// 400 of them are minerals.
void Score(int points) {
    // The two keys add up to the points: Score(1234) writes 834 and 400. Fewer than 400 points
    // would write a negative score.
    PlayerKeys::Score.Write(network->Room().Me(), points - 400);
    PlayerKeys::GatheredResources.Write(network->Room().Me(), 400);
}

/// It dies twice, in one frame.
void LoseTheGate() {
    ZelvorActor& gate = *ZelvorActor::Of(GameControllerBase::instance->MainObjective);
    gate.TakeDamage(gate.CurrentHealth, DamageType{}, 0, CreateEmpty("Attacker"), nullptr);
    // The damage equals the health that is left, and this raises the same event once more. The
    // tests that use the helper still expect a single defeat with a single payment.
    gate.DeathEvent.Raise();
}

void ExpectAllFitsInEveryLanguage(Story::Player& player) {
    player.game.Do([] {
        // Counts down so that language 0 is the one left behind. Scripts that go on afterwards
        // look for English texts, also with a player who was set to another language before.
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            EXPECT_THAT(Misfits(Board().object), IsEmpty()) << language;
        }
    });
}

TEST(Results, TheLinesOfTheBoardAddUpToItsTotalAndToTheScoreThatIsKept) {
    Story story;
    story.Alone().game.Do([] {
        const RoomPlayer& me = network->Room().Me();
        // The shown lines must add up in spite of rounding. Upgrades and repairs make 1200 + 457.5
        // = 1657.5, shown as 1,658; with 11,297 that is 12,955, and the exact sum of 12,954.5
        // rounds to the same. Cutting off the half anywhere would leave one line a point short.
        Score(11'297);
        PlayerKeys::UpgradesScore.Write(me, 1200);
        PlayerKeys::RepairesScore.Write(me, 457.5f);
        End(true);
        const ScoreSheet sheet = ScoreSheet::Of(me);
        const SinglePlayerScorePanel& board = *FindFirst<SinglePlayerScorePanel>();
        EXPECT_EQ(board.technologyTxt->Get(), "1,658");
        EXPECT_EQ(board.totalScoreTxt->Get(), "12,955");
        EXPECT_EQ(sheet.Total(), 12'955);
    });
}

// The parameter is the gear that the player holds, so that the board is operated once by mouse and
// once by the beam of a headset.
class EndBoard : public testing::TestWithParam<Story::Gear> {};

// Follows one win from the end of the match over the board and the hangar to a restarted game,
// where the same pay must be found, and found once.
TEST_P(EndBoard, AWinIsPaidOnceAndIsThereAfterARestart) {
    Story story;
    Story::Player& ann = story.Alone(GetParam());
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n mouse: tap F \n wait 1"));
    ann.game.Do([] {
        // Only a level that can be played is announced.
        std::ranges::find(AppSettings::instance->levels, "Nebula Mountains",
                          &AppSettings::LevelsData::mapName)
            ->sceneName = "Lobby";
        Score(12'345);
        // Who has fallen for it wins too.
        ZelvorCharacter& me = *ZelvorPlayerController::instance->myCharacter;
        // The script below expects health above 0 as soon as the victory is shown, so whoever lay
        // dead at the end must have been brought back by then.
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
        GameControllerBase::instance->SetGameEnded(true);
        // SetGameEnded has already ended the match. This second end must add nothing: the total
        // checked after the restart is 2468, not twice that.
        End(true);
    });
    // The script keeps the order in which things come: the result with no units' button yet, then
    // the unlocked level, then the new units. An `until` waits for its text, while an `expect`
    // looks once, at that moment.
    ASSERT_TRUE(ann.Plays(R"(
        until shown Victory!
        expect count Units/OK is 0
        expect health > 0
        until shown "NEBULA MOUNTAINS"
        expect shown TROOPER
        expect count "Build page" is 0
        expect shown "Missile turret"
        expect shown Mine)"));
    // Whoever still fires answers nothing.
    const auto answers = [] {
        Typing::Current().Press(PanelKey::Escape);
        return !FindByName("Units")->Get<Dialog>()->IsOpen();
    };
    // Asked right when the pop-up has come, so the key must do nothing and the dialog stay open.
    // After another 1.5 seconds the button is pressed in earnest.
    EXPECT_FALSE(ann.Ask(answers));
    ASSERT_TRUE(ann.Plays(R"(
        expect shown "2,468 / 9,600"
        wait 1.5
        press Units/OK
        expect shown 12,345
        press "Minerals tab"
        until shown 0%)"));
    ExpectAllFitsInEveryLanguage(ann);
    ASSERT_TRUE(ann.Plays(
        "press \"Back to the hangar\" \n until scene is MainMenu \n press Places/Home \n until shown 2,468"));

    // Whatever was only held in memory is lost with this, so the values read below must have been
    // saved.
    ann.game.Restart();
    ann.game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
    ann.game.Run(0.1f);
    ann.game.Do([] {
        // 12,345 points give a tenth, cut to 1234, and twice that for a win. A plain fifth would
        // be 2469, so the order of cutting and doubling shows in this number.
        EXPECT_EQ(AppSettings::instance->totalExpPoints, 2468);
        // Just the minerals that Score noted as gathered.
        EXPECT_EQ(AppSettings::instance->totalMinerals, 400);
        EXPECT_EQ(AppSettings::CompletedDifficulty("Outpost"), "Normal");
        EXPECT_THAT(AppSettings::instance->unlockedLevels, testing::Contains("Nebula Mountains"));
    });
}

INSTANTIATE_TEST_SUITE_P(ByMouseAndBeam, EndBoard, testing::Values(Story::Gear::Mouse, Story::Gear::Headset));

TEST(Results, UnlockedUnitsFitTheirNamesInEveryLanguage) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    ann.game.Do([] {
        // A lost match pays a tenth, as in the other defeats here, so 100,000 points add 10,000 to
        // these 10,000. Units that need a total in between come up on the board, and their names
        // are what has to fit.
        AppSettings::instance->totalExpPoints = 10'000;
        Score(100'000);
        GameControllerBase::instance->SetGameEnded(false);
    });
    ASSERT_TRUE(ann.Plays("until shown Mech"));
    ExpectAllFitsInEveryLanguage(ann);
}

TEST(Results, AUnitThatComesBetweenTwoRanksIsAnnounced) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    ann.game.Do([] {
        // A win pays a fifth of this, which is 1400; the total starts from nothing.
        Score(7000);
        GameControllerBase::instance->SetGameEnded(true);
        End(true);
        EXPECT_EQ(AppSettings::instance->totalExpPoints, 1400);
        std::vector<int> reached;
        // Units that need no experience were there from the start and are no news, hence the lower
        // bound.
        for (const StructureData& row : AppSettings::instance->structuresConfig.structures)
            if (row.reqExperience > 0 && row.reqExperience <= 1400)
                reached.push_back(row.id);
        // Without this, a table with no unit in that range would compare two empty lists, and the
        // test would pass without having tested anything.
        ASSERT_FALSE(reached.empty());
        EXPECT_THAT(AlertManager::instance->newStructuresUnlocked,
                    testing::UnorderedElementsAreArray(reached));
    });
}

TEST(Results, AMapOfOneDifficultyIsPlayedAgainWithoutAChoice) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    ann.game.Do([] { GameControllerBase::instance->SetGameEnded(false); });
    ASSERT_TRUE(ann.Plays("until shown \"Play again\" \n wait 2.1"));
    // The match was played on a listed level. Once a world exists, PlayedLevel asks for the map's
    // UID instead of the scene's name and finds nothing, so it counts as a players' map and
    // IsDifficultyFree follows this flag.
    ann.game.Do(
        [] { CreateEmpty("Map")->Add<WorldBuilder>()->currentWorld.supportsMultipleDifficulties = false; });
    // Elsewhere "Difficulty/Play" has to be pressed after this button. Here the match must begin
    // anew without that step.
    EXPECT_TRUE(ann.Plays("press \"Ways on/Play again\" \n until state is WaitingToStart"));
}

// Two peers go through a whole defeat: each is paid for their own score, the guest has to wait for
// the host, and her choice of difficulty applies to both.
TEST(Results, FriendsLoseTogetherAndTheMasterLeadsThemIntoAHarderMatch) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    ann.game.Do([] {
        // The languages differ between the peers, so a text that was sent ready-made instead of
        // translated by its reader would show up in the wrong one.
        LocalizationManager::instance->SetLanguageIdByCode("de");
        Score(1000);
        *GameControllerBase::checkpoint = 2;
    });
    bob.game.Do([] {
        Score(1234);
        // A text where the other scores are numbers. The total of 1,234 expected below must come
        // out in spite of it.
        NetUtils::SetPlayerCustomProperty(network->Room().Me(), "UnitsScore", "many");
    });
    // Nobody believes him but for what only he knows.
    ann.game.Do([] {
        // 834 is what Score(1234) wrote on Bob's own side, after the 400 minerals were taken off.
        // The master writes the same number for him, while the minerals stay his own word.
        for (const auto& [number, player] : network->Room().Players())
            if (player.nick == "Bob")
                PlayerKeys::Score.Write(player, 834);
    });
    // Gives the properties time to reach the other peer before the gate falls, since the end
    // counts what is known then.
    story.peers.Run(0.5f);
    ann.game.Do(LoseTheGate);
    ASSERT_TRUE(bob.Sees([] { return AppSettings::instance->gameState == GameState::GameEnded; }));
    // It pays him nothing any more, so no board must count it.
    bob.game.Do([] { GameControllerBase::instance->Stats.AddGatheredResources(77); });

    // Bob reads his own total and Ann's 1,000 on his board, and 123 is a tenth of 1234, cut off.
    // His "Play again" starts nothing by itself; he waits until the host has chosen.
    ASSERT_TRUE(bob.Plays(R"(
        until shown "Your base has been destroyed"
        expect shown 1,234
        expect shown 1,000
        expect experience is 123
        press "Play again"
        until shown "Waiting for the host")"));
    EXPECT_TRUE(ann.Plays("until shown \": Bob\""));
    ExpectAllFitsInEveryLanguage(bob);
    ExpectAllFitsInEveryLanguage(ann);
    ASSERT_TRUE(ann.Plays("press \"Ways on/Play again\" \n wait 0.3"));
    // One step to the right of the difficulty that was played, which both then read as Hard.
    ann.game.Do([] { FindControl("Choice")->Press(PanelKey::Right); });
    ASSERT_TRUE(ann.Plays("press Difficulty/Play"));
    for (Story::Player* player : {&bob, &ann})
        EXPECT_TRUE(player->Plays("until state is WaitingToStart \n until shown \"Defence · Hard\""));
    EXPECT_EQ(ann.Ask([] { return *GameControllerBase::checkpoint; }), 0)
        << "it was reached at an easier one";
    // A defeat must not mark the level as completed.
    EXPECT_FALSE(ann.Ask([] { return Saved::Has(AppSettings::CompletedKey("Outpost")); }));
    // The new match has not paid anything yet, so the totals are still a tenth of 1234 and of
    // 1000.
    EXPECT_EQ(bob.Ask([] { return AppSettings::instance->totalExpPoints; }), 123);
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->totalExpPoints; }), 100);
}

TEST(Results, WhoLosesAloneReadsWhatWouldHaveHelped) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    ann.game.Do([] {
        // With an extractor and a turret on record, advice to build these would be out of place,
        // and the unspent minerals are what is left to speak of.
        MatchStats& done = GameControllerBase::instance->Stats;
        done.AddStructureCreate("MineralExtractor(Clone)");
        done.AddStructureCreate("Turret(Clone)");
        GameControllerBase::instance->purse.minerals = 1234;
        LoseTheGate();
    });
    ASSERT_TRUE(ann.Plays("until shown \"You had $1,234 left\" \n wait 2.1"));
    ann.game.Do([] {
        // As for who tries an own map, and for who has won here before.
        Board().buttons->backToEditorBtn->SetActive(true);
        Board().buttons->nextLevelBtn->SetActive(true);
        // Eleven languages with 13 pieces of advice make 143 boards, which are written by hand
        // here because losing a match for each would take far too long. The two buttons switched
        // on above make the board as crowded as it gets in such a case.
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            for (const char* advice :
                 {"AdviceExtractors", "AdviceTurrets", "AdviceMinerals", "AdviceRepair", "AdviceEasy",
                  "AdviceCollector", "AdvicePayload", "AdviceLinger", "AdviceCrate", "AdviceDoors",
                  "AdviceWay", "AdviceBeacon", "AdviceCheckpoint"}) {
                Board().advice->SetText(LocalizationManager::GetText(advice));
                EXPECT_THAT(Misfits(Board().object), IsEmpty()) << language << advice;
            }
        }
    });
    // Leaves the board by way of the difficulty, taken as it stands, and plays on until the next
    // match runs. The first wait gives the board's buttons time before one is pressed.
    const std::string again = R"(
        wait 2.1
        press "Ways on/Play again"
        press Difficulty/Play
        until state is WaitingToStart
        until health > 0
        press Start
        until state is GameInProgress
        wait 1)";
    ASSERT_TRUE(ann.Plays(again));
    ann.game.Do(LoseTheGate);
    EXPECT_TRUE(ann.Plays("until shown \"Try it on Easy first\""));
    // Both rounds set the same checkpoint before the gate falls, yet different advice is expected:
    // first the checkpoint, then the easier level again. So the choice depends on more than the
    // state of the match that was just lost.
    for (const char* advice : {"goes on from the checkpoint", "Try it on Easy first"}) {
        ASSERT_TRUE(ann.Plays(again));
        ann.game.Do([] {
            *GameControllerBase::checkpoint = 2;
            LoseTheGate();
        });
        EXPECT_TRUE(ann.Plays("until shown \"" + std::string(advice) + "\""));
    }
}

// Plays in a made-up language, so that any text which didn't go through the translation gives
// itself away. It begins in the main menu rather than in a level, to take the usual way in.
TEST(Results, NoTextOfAMatchIsLeftInEnglish) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    // Looks at whatever canvases exist at that moment, so it is called again at each stage of the
    // match; `when` tells in a failure which stage it was.
    const auto expectTranslated = [&](const char* when) {
        ann.game.Do([&] {
            for (const Ref<Canvas>& canvas : FindAll<Canvas>())
                EXPECT_THAT(PretendLanguage::Untranslated(canvas->object), IsEmpty()) << when;
        });
    };
    ann.game.Do([] { SpeakLanguage(PretendLanguage::Id); });
    ASSERT_TRUE(ann.Plays("press Places/Create \n press Right/Play \n until health > 0 \n wait 2"));
    expectTranslated("before the start");
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    expectTranslated("at the start");
    ann.game.Do([] {
        ContextualUIController& menu = *ContextualUIController::instance;
        menu.OpenUI();
        // Each page is opened before it is looked at, as one stage of the match shows just the
        // page that happens to be open. The menu is closed again before the gate falls, so that it
        // doesn't stand in the way of the board.
        for (const ContextualUIController::Tab& tab : menu.tabPages) {
            menu.ShowPanel(tab.page);
            EXPECT_THAT(PretendLanguage::Untranslated(*menu.canvas), IsEmpty()) << tab.title;
        }
        menu.CloseUI();
        LoseTheGate();
    });
    ASSERT_TRUE(ann.Plays("wait 3"));
    expectTranslated("after the defeat");
}

TEST(Results, TheBoardComesBeforeATurretThatOneLeansOn) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("wait 4 \n press Start \n until state is GameInProgress \n look ~0,1.6,8"));
    ann.game.Do([] {
        const Vector3 ahead = Senses::Eyes().Position() + Senses::Eyes().Forward() * 0.9f;
        // The box is 1.2 deep and its middle 0.9 ahead, so seen straight on its near side is 0.9 -
        // 0.6 = 0.3 from the eyes. The board has to fit in front of that, and at such a distance
        // it must be small.
        CreateEmpty("Turret", {.position = ahead})->Add<BoxCollider>()->SetSize({1.2f, 3, 1.2f});
        LoseTheGate();
    });
    ASSERT_TRUE(ann.Plays("until shown Defeated \n wait 1"));
    constexpr float WithinReach = 0.5f;
    // The scale tells how near the board has come: at its full size it would stand behind the box.
    EXPECT_LT(ann.Ask([] { return Board().transform.LocalScale().x; }), WithinReach);
}

TEST(Results, TheBoardComesRoundToWhoLookedAwayAndStaysWhileOneReadsIt) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("wait 4 \n press Start \n until state is GameInProgress"));
    ann.game.Do([] {
        ZelvorCharacter& me = *ZelvorPlayerController::instance->myCharacter;
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
    });
    // The head is turned by 150 degrees before the end, so the board appears in that direction,
    // and is turned back only when the board is there.
    ASSERT_TRUE(ann.Plays("until health > 0 \n head 0,1.7,0 0,150,0 \n wait 1"));
    ann.game.Do(LoseTheGate);
    ASSERT_TRUE(ann.Plays("until shown Defeated \n head 0,1.7,0 \n wait 1"));
    // The angle between the way one looks and the way the board faces; near 0 when one looks
    // straight at it.
    const auto aside = [] { return Angle(Senses::Eyes().Forward(), Board().transform.Forward()); };
    // One second after the head has turned, the board must still be where it was. Two seconds
    // later it must have come round.
    EXPECT_GT(ann.Ask(aside), 100) << "it moves about";
    ASSERT_TRUE(ann.Plays("wait 2"));
    EXPECT_LT(ann.Ask(aside), 5);
    ASSERT_TRUE(ann.Plays("head 0,1.7,0 0,50,0 \n wait 4"));
    // A turn of 50 degrees counts as looking about while reading. Even after four seconds the
    // board has not followed, so the angle is still that of the head.
    EXPECT_NEAR(ann.Ask(aside), 50, 5);
}

// Only the host presses buttons here; the guest must be taken along to the lobby and find the same
// choice there.
TEST(Results, FriendsWhoHaveWonAMissionFindTheNextOneChosenInTheLobby) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    ann.game.Do([] { GameControllerBase::instance->SetGameEnded(true); });
    ASSERT_TRUE(ann.Plays(R"(
        until shown Victory!
        press "Level unlocked/OK"
        press "Back to the lobby")"));
    for (Story::Player* player : {&ann, &bob}) {
        EXPECT_TRUE(player->Plays("until scene is Lobby \n until shown \"Nebula Mountains\""));
        // The mode has to change along with the mission, or the next level would start in the mode
        // of the last one.
        EXPECT_EQ(player->Ask([] { return AppSettings::instance->gameType; }), GameType::Protect);
    }
}

// Follows GoesOnAlone through a room of one, two and again one player. The board is already open
// while this changes, so its buttons must keep up.
TEST(Results, TheWayOnFollowsWhoComesToAMissionThatWasWonAlone) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n wait 1"));
    ann.game.Do([] {
        MultiplayerMenu::instance->SelectLevel("Desert");
        MultiplayerMenu::instance->StartSinglePlayerGame(AppSettings::Difficulty::Easy, true);
    });
    ASSERT_TRUE(
        ann.Plays("until scene is Desert \n until health > 0 \n press Start \n"
                  "until state is GameInProgress \n wait 1"));
    ann.game.Do([] { GameControllerBase::instance->SetGameEnded(true); });
    // Exactly one of the two ways may be offered: the next mission to who is alone, the lobby to
    // who has company.
    const auto expect = [&](bool isAlone) {
        ann.game.Do([&] {
            EXPECT_EQ(Board().buttons->nextLevelBtn->IsActive(), isAlone);
            EXPECT_EQ(Board().buttons->backToLobbyBtn->IsActive(), !isAlone);
        });
    };
    ASSERT_TRUE(ann.Plays("until shown Victory!"));
    expect(true);
    Story::Player& bob = story.Add("Bob");
    ASSERT_TRUE(bob.Plays("until scene is MainMenu \n wait 1"));
    // The name is fetched from Ann's game first, because `network` within Bob's `Do` is his own
    // connection.
    const std::string room = ann.Ask([] { return network->Room().Name(); });
    bob.game.Do([&] { CorePhotonLauncher::EnterRoom({.name = room}); });
    ASSERT_TRUE(bob.Plays("until scene is Desert"));
    story.peers.Run(0.5f);
    expect(false);
    // Her finger was quicker than the word of him.
    ann.game.Do([] { Board().buttons->LoadNextMission(); });
    story.peers.Remove(bob.game);
    story.peers.Run(0.5f);
    expect(true);
    ann.game.Do([] { Board().buttons->LoadNextMission(); });
    EXPECT_TRUE(ann.Plays("until scene is DesertProtectVuxo"));
}

// "Not now" goes to RatingPopUpController::Later, which clears the stars, so nothing is noted as
// rated. If the map were noted anyway, the second round would wait in vain for the question.
TEST(Results, AGuestIsAskedAfterEachMatchForTheRatingOfAMap) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    for (int match = 0; match < 2; ++match) {
        ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
        bob.game.Do([] {
            CoreUser::instance->CurrentUser.UserName = "Bob";
            // Made in each round, since the world of the round before went with the reloaded
            // level. Only Bob's game gets one, which is enough as the question is his.
            WorldBuilder::World& map = CreateEmpty("Map")->Add<WorldBuilder>()->currentWorld;
            map.UID = "map";
            map.status = 1;
            map.createdBy = "Cyd";
        });
        ann.game.Do([] { GameControllerBase::instance->SetGameEnded(true); });
        EXPECT_TRUE(bob.Plays("until shown \"Rate this map\" \n press \"Not now\""));
        ann.game.Do([] { CoreSceneLoader::instance->ReloadCurrentLevel(); });
        for (Story::Player* player : {&bob, &ann})
            ASSERT_TRUE(player->Plays("until state is WaitingToStart \n until health > 0"));
    }
}

TEST(Results, InTeamsTheWinnerThatTheMasterNamedCounts) {
    Story story;
    Story::Player& ann = story.Alone();
    ann.game.Do([] {
        AppSettings::instance->SetGameConfig("TeamDeathMatch");
        for (int bot = 1; bot <= 7; ++bot) {
            BotKeys::BotName.Write(bot, "Kestrel");
            // Odd numbers go to team 1: bots 1, 3, 5 and 7 with 111 kills each make the 444 that
            // is expected on the board. Bots 2, 4 and 6 stay in team 0.
            BotKeys::Team.Write(bot, bot % 2);
            BotKeys::Kills.Write(bot, 111);
        }
        RoomKeys::BotCount.Write(7);
        LocalizationManager::instance->SetLanguageIdByCode("ja");
        Score(1234);
        // Names team 1 as the winner, which is a defeat for Ann: she reads so in Japanese, and her
        // 1234 points pay the 123 of a loser, not the 246 of a winner.
        GameControllerBase::instance->SetGameEndedTeams(1);
    });
    EXPECT_TRUE(ann.Plays("until shown 敗北 \n expect shown 444 \n expect experience is 123 \n wait 2.1"));
    ExpectAllFitsInEveryLanguage(ann);
}

TEST(Results, TheButtonsHaveTheirRoomBelowAWinnersLongName) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    ann.game.Do([] {
        AppSettings::instance->SetGameConfig("DeathMatch");
        // The mode is settled in the room before Ben enters, so that he comes into a match where
        // everybody fights alone.
        GameControllerBase::instance->SetRoomPropertiesFromConfig();
    });
    Story::Player& ben = story.Join("Konstantin Adler", "Ann");
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 1"));
    // Asked in his own game, since MyTeam answers for whoever runs it. Ann then names this number
    // as the winner.
    const int winner = ben.Ask(GameControllerBase::MyTeam);
    ann.game.Do([&] {
        // With the clock this close to its end, the reason that Ann reads is the time.
        GameControllerBase::instance->waveManager->gameCountDown = 1;
        GameControllerBase::instance->SetGameEndedTeams(winner);
    });
    ASSERT_TRUE(ben.Plays("until shown \"Konstantin Adler wins!\" \n wait 2.1 \n press \"Play again\""));
    ASSERT_TRUE(ann.Plays("until shown \": Konstantin Adler\" \n expect shown \"Time is up\""));
    ExpectAllFitsInEveryLanguage(ann);
}

// The one test in which a match is fought to its end on a level of the game, instead of being
// ended by a call.
TEST(Results, AShortMatchIsWonAndLostOnTheRealLevel) {
    Story story;
    story.desert = "Desert";
    Story::Player& ann = story.Alone();
    // Called anew for each match, because playing again loads the level afresh, with its guns and
    // its own waves.
    const auto prepare = [&](int enemies, int gateHealth) {
        ann.game.Do([&] {
            // Droids, the fort's guns and its bombers would win without the player.
            AppSettings::instance->CompanionUnits.clear();
            for (const Ref<VRTurretController>& gun : FindAll<VRTurretController>())
                network->Destroy(gun->object);
            WaveManager& director = *GameControllerBase::instance->waveManager;
            director.callEagle = false;
            // Two waves of one kind of enemy. Two of them against a gate of 1000 leave time to
            // fight; twelve against a gate with a health of 1 win with the first hit.
            director.waves.assign(2, {.enemyTypes = {"BugModel2AI"}, .enemiesToSpawn = enemies});
            director.target->Get<ZelvorActor>()->CurrentHealth = gateHealth;
        });
    };
    prepare(2, 1000);
    ASSERT_TRUE(ann.Plays(R"(
        patience 120
        press Start
        fight until state is GameEnded
        until shown Victory!
        press "Level unlocked/OK"
        press "Ways on/Play again"
        press Difficulty/Play
        until scene is loading
        until scene is Desert
        until health > 0)"));
    const int earned = ann.Ask([] { return AppSettings::instance->totalExpPoints; });
    // The score of a real fight varies, so there is no exact number to expect.
    EXPECT_GT(earned, 0);
    prepare(12, 1);
    ASSERT_TRUE(ann.Plays(R"(
        patience 120
        press Start
        until state is GameEnded
        until shown "Your base has been destroyed"
        press "Back to the hangar"
        until scene is MainMenu)"));
    ann.game.Restart();
    ann.game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
    ann.game.Run(0.1f);
    // In the second match she didn't fight, so it adds nothing. The restart shows that the pay of
    // the win was saved and that the defeat has not spoiled it.
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->totalExpPoints; }), earned);
}

TEST(Results, TheLastMissionThatIsWonEndsTheCampaign) {
    Story story;
    Story::Player& ann = story.Alone();
    ann.game.Do([] {
        // Every other mission of the campaign is marked as won, which makes the one being played
        // the last.
        for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
            if (level.campaignLevel && level.mapName != "Outpost")
                AppSettings::instance->completedLevels.push_back(level.mapName);
        GameControllerBase::instance->StartGameBase();
        GameControllerBase::instance->SetGameEnded(true);
    });
    ASSERT_TRUE(ann.Plays("until shown \"Campaign complete\""));
    ExpectAllFitsInEveryLanguage(ann);
    EXPECT_TRUE(ann.Plays("press \"Campaign complete/OK\" \n press \"Level unlocked/OK\""));
    // Paying for the same win again finds the campaign complete already and must not announce it a
    // second time.
    EXPECT_FALSE(ann.Ask([] { return MatchRewards::Pay(true).hasCompletedCampaign; })) << "it ends once";
}

TEST(Results, ABattleAndTheLastMissionOfAPlanetPayOneAfterTheOther) {
    Story story;
    Story::Player& ann = story.Alone();
    ann.game.Do([] {
        // The attack is on the very scene and difficulty that is played, so the win ends it and
        // brings its 1500 minerals.
        GalaxyBattlesController::instance->galaxyBattles.ActiveBattles = {
            {.sceneName = Game::Current()->scenes.Active().Name(),
             .difficulty = "Normal",
             .rewardType = "Minerals",
             .rewardValue = 1500}};
        AppSettings::instance->currentPlanetID = 3;
        // All other missions of the planet are marked as won, so this match completes the planet
        // as well, and a second bonus falls due.
        for (const GalaxyMission& mission : GalaxyGameController::PlayedPlanet()->missions)
            if (mission.sceneName != Game::Current()->scenes.Active().Name())
                AppSettings::instance->SetLevelCompleted(mission.MarkedAs(), "Normal");
        GameControllerBase::instance->StartGameBase();
        GameControllerBase::instance->SetGameEnded(true);
    });
    // No service was set up for this story, so the influence is shown together with the note that
    // there is no connection.
    ASSERT_TRUE(ann.Plays("until shown TITAN \n until shown \"+2\" \n until shown \"No connection\""));
    ExpectAllFitsInEveryLanguage(ann);
    ASSERT_TRUE(ann.Plays("press \"Influence/Go on\" \n until shown \"EXTRA MINERALS\""));
    ExpectAllFitsInEveryLanguage(ann);
    // No score was written, so nothing was gathered, and the whole sum is that of the attack.
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->totalMinerals; }), 1500);
    EXPECT_TRUE(ann.Plays("press \"Bonus/OK\" \n until shown \"EXTRA RESEARCH\" \n press \"Bonus/OK\""));
}

TEST(Results, ARankThatAnAttackBringsIsAnnounced) {
    Story story;
    story.Alone().game.Do([] {
        GalaxyBattlesController::instance->galaxyBattles.ActiveBattles = {
            {.sceneName = Game::Current()->scenes.Active().Name(),
             .difficulty = "Normal",
             .rewardType = "Exp",
             .rewardValue = 3000}};
        AppSettings::instance->currentPlanetID = 3;
        const MatchRewards rewards = MatchRewards::Pay(true);
        // Without any points in the match, these come from the attack alone. The rank must be
        // judged after they are added, not by the match's own experience.
        EXPECT_EQ(rewards.experience, 3000);
        EXPECT_TRUE(rewards.hasPromoted);
        EXPECT_EQ(MatchRewards::PaidLast().experience, 3000);
    });
}

TEST(Results, OnlyWhatWasLockedInTheMatchIsAnnouncedAsNew) {
    // Builds a new story for each mode. In a shared one, the units unlocked by the first win would
    // no longer be locked in the second, and the empty list would prove nothing.
    const auto announced = [](GameType mode) {
        Story story;
        return story.Alone().Ask([&] {
            AppSettings::instance->gameType = mode;
            Score(12'345);
            const MatchRewards rewards = MatchRewards::Pay(true);
            // Makes sure that in both modes there was enough experience for the mine. An empty
            // list then comes from the mode, not from poor pay.
            EXPECT_GE(rewards.experience, 1200);
            return rewards.unlockedUnits;
        });
    };
    const int mine = 2;
    EXPECT_THAT(announced(GameType::Defense), testing::Contains(mine));
    EXPECT_THAT(announced(GameType::DeathMatch), IsEmpty()) << "rivals may build everything";
}

// One panel is filled with three kinds of reward in turn, so whatever the one before has shown
// must be gone.
TEST(Results, RewardsAndTechnologiesAreExplained) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    Ref<RewardsInfoController> panel;
    ann.game.Do([&] {
        const Ref<SceneObject> canvas = CreateEmpty("Canvas");
        // There is no level here that would bring a canvas, so one is made by hand, with a size
        // for the text to fit in.
        canvas->Add<Canvas>()->size = {1440, 1300};
        panel = Create(*Template("Reward info"), {.parent = canvas})->Get<RewardsInfoController>();
        panel->object.Get<Dialog>()->Open();
    });
    const auto shows = [&](const std::string& text) {
        return ann.Ask([&] { return Senses::Reads(text) && Overflowing(panel->object).empty(); });
    };
    ann.game.Do([&] { panel->SetAvatarRewardInfo("Ranger", "New record!", "player"); });
    EXPECT_TRUE(shows("RANGER"));
    TechUpgradesConfiguration::UpgradesData tech =
        ann.Ask([] { return AppSettings::instance->techUpgradesConfig.techUpgrades.front(); });
    // Given an achievement whatever the table says, so that the line for it has to appear now and
    // to vanish again with the minerals.
    tech.reqAchievement =
        ann.Ask([] { return AppSettings::instance->achievementsConfig.achievements.front().id; });
    ann.game.Do([&] { panel->SetResearchInfo(tech); });
    EXPECT_FALSE(shows("RANGER"));
    EXPECT_TRUE(panel->achievementTxt->object.IsActive());
    ann.game.Do([&] { panel->SetMineralRewardInfo("1,500", "New record!", "minerals"); });
    EXPECT_TRUE(shows("1,500"));
    EXPECT_FALSE(panel->achievementTxt->object.IsActive());
}

// Takes one level and then one map through a row of wins without playing any. The steps build on
// each other: records, artifacts and names stay set for those that follow, so their order matters.
TEST(Results, LevelsAndMapsAreRecordedByTheRules) {
    using enum AppSettings::Difficulty;
    Story story;
    story.Alone().game.Do([] {
        AppSettings& settings = *AppSettings::instance;
        Score(1000);
        const AppSettings::LevelsData& level = *PlayedLevel();
        // Pays directly, without an end or a board. The difficulty stays set afterwards.
        const auto win = [&](AppSettings::Difficulty difficulty) {
            settings.difficulty = difficulty;
            return MatchRewards::Pay(true);
        };
        const auto promised = [&](AppSettings::Difficulty difficulty) {
            // What the menu promises before a mission is compared with what the win then pays, so
            // the two can't drift apart.
            return MissionDescriptionPanelController::RewardOf(level, difficulty).amount;
        };
        const MatchRewards withOwnWaves = win(Custom);
        EXPECT_EQ(withOwnWaves.unlockedLevel, "");
        EXPECT_EQ(withOwnWaves.research, 0);
        EXPECT_EQ(AppSettings::CompletedDifficulty("Outpost"), std::nullopt);
        EXPECT_EQ(promised(Custom), 0);
        EXPECT_EQ(settings.currentMissionsComplete, 0) << "own waves are won in seconds";
        EXPECT_EQ(promised(Hard), 20) << "half of it for the planet";
        const MatchRewards first = win(Hard);
        // With Hard on record, a harder win still promises 20, while an easier one is down to 1.
        // The second win below pays exactly that.
        EXPECT_EQ(promised(Insane), 20);
        EXPECT_EQ(promised(Easy), 1);
        const MatchRewards again = win(Easy);
        EXPECT_EQ(first.unlockedLevel, "Nebula Mountains");
        EXPECT_EQ(first.research, 20);
        EXPECT_EQ(first.influence, 4)
            << "it was not begun on the map of the galaxy, and is paid all the same";
        EXPECT_EQ(again.unlockedLevel, "");
        EXPECT_EQ(again.research, 1);
        // The later win on Easy must not lower the record.
        EXPECT_EQ(AppSettings::CompletedDifficulty("Outpost"), "Hard");
        EXPECT_FALSE(first.hasCompletedCampaign || again.hasCompletedCampaign);
        win(Custom);
        // Hard, Easy and two matches with own waves were won by now, and still it is one mission.
        EXPECT_EQ(settings.currentMissionsComplete, 1);
        GameControllerBase::instance->recoveredArtifact = {true, 0, 7};
        // The artifact adds its 7 to the 1 that a repeated win pays, which makes 8. It is still
        // set for the next line, where the win is back at 1.
        EXPECT_EQ(win(Easy).research, again.research + 7);
        EXPECT_EQ(win(Easy).research, again.research) << "it was found here before";

        // From here on a map is played: the level is forgotten and a world with its own UID takes
        // its place.
        settings.currentLevel.reset();
        const int researchOfLevels = settings.totalResearchPoints;
        WorldBuilder::World& map = CreateEmpty("Map")->Add<WorldBuilder>()->currentWorld;
        map.UID = "map";
        const MatchRewards ofDraft = win(Normal);
        EXPECT_EQ(ofDraft.experience, 0);
        EXPECT_TRUE(ofDraft.isUnpublished);
        // The 1000 points would bring a loser 100 elsewhere.
        EXPECT_EQ(MatchRewards::Pay(false).experience, 0) << "nor does it pay who loses there";
        map.status = 1;
        // Now that the map is published, 1000 points pay a fifth for a win, as on a level.
        EXPECT_EQ(win(Normal).experience, 200);
        EXPECT_EQ(AppSettings::CompletedDifficulty("map"), "Normal");
        EXPECT_EQ(settings.totalResearchPoints, researchOfLevels) << "strangers' artifacts pay nothing";
        // This UID belongs to one of the game's own maps. Its artifact does pay, and the status of
        // 0 that made the other map a draft doesn't matter here.
        map.UID = "7c0e4d52-0000-4000-8000-000000000001";
        map.status = 0;
        CoreUser::instance->CurrentUser.UserName = "Ann";
        const MatchRewards ofGame = win(Normal);
        EXPECT_EQ(ofGame.research, 7);
        EXPECT_TRUE(ofGame.offersRating);
        // The same name alone doesn't make her the author. Only the note that NoteOwnMap leaves
        // further down does so.
        map.createdBy = "Ann";
        EXPECT_TRUE(win(Normal).offersRating) << "its author had that name before her";
        CoreUser::instance->CurrentUser.UserName = "";
        EXPECT_FALSE(win(Normal).offersRating) << "nobody would count it";
        // She needs a name again, or the refusal below would come from its absence rather than
        // from the note.
        CoreUser::instance->CurrentUser.UserName = "Anna";
        map.status = 1;
        NoteOwnMap(map.UID);
        EXPECT_FALSE(win(Normal).offersRating) << "it was made here, under another name";
    });
}

TEST(Results, AMissionThatWasWonWithFriendsIsNoNews) {
    Story story;
    story.Alone().game.Do([] {
        const std::string next = PlayedLevel()->nextLevel;
        // The next mission is on record as won, though it was never unlocked on the way. It must
        // be unlocked now without being announced.
        Saved::Write(AppSettings::CompletedKey(next), next);
        EXPECT_EQ(MatchRewards::Pay(true).unlockedLevel, "");
        EXPECT_THAT(AppSettings::instance->unlockedLevels, testing::Contains(next));
    });
}

// A service of its own for each test, which listens on a free port and writes to a new database.
// Players reach it only after Connect; until then they play without one.
class Uploads : public testing::Test {
protected:
    void Connect(Story::Player& player) const {
        player.game.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(service.Port())); });
    }
    /// On one of the game's own maps, so that nothing but a record follows the rating.
    static void WinAndRate(Story::Player& player) {
        player.game.Do([&] {
            AppSettings::instance->currentLevel.reset();
            WorldBuilder::World& map = CreateEmpty("Map")->Add<WorldBuilder>()->currentWorld;
            map.UID = "7c0e4d52-0000-4000-8000-000000000001";
            map.status = 1;
            Score(1250);
            End(true);
        });
        // The second star is pressed first and then the fourth: the last choice counts, and 4 is
        // what the database must hold. A failed assertion here leaves just this function, so
        // callers wrap the call in ASSERT_NO_FATAL_FAILURE.
        ASSERT_TRUE(player.Plays("wait 0.5 \n press Stars/2 \n press Stars/4 \n press Send"));
    }
    /// The service answers in real time.
    static bool Eventually(Story::Player& player, const std::function<bool()>& condition) {
        // Lets the game go on in steps of 0.02 and sleeps 10 ms of real time after each, as the
        // service needs real time to answer. After 1000 tries, which is at least ten seconds, it
        // gives up, and the last look decides.
        for (int tries = 0; tries < 1000 && !player.Sees(condition, 0.02f); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return player.Ask(condition);
    }

    // The order matters: the file lies in the folder, and the service and the second connection
    // open the file. They are destroyed the other way round, so the players go before the service
    // they talk to, and the folder goes last.
    TemporaryFolder folder;
    const std::string file = folder.Path() + "/web.sqlite";
    WebService service{{{.port = 0}, file, CONTENT_FOLDER}};
    Database kept{file};
    Story story;
};

TEST_F(Uploads, ScoreReportAndRatingReachTheService) {
    Story::Player& ann = story.Alone();
    Connect(ann);
    ann.game.Do([&] {
        CoreUser::instance->CurrentUser.UserName = "Ann & 兵";
        // Notes an earlier score on this board under her name, since a first one would be no
        // record. The name has a character with a meaning in web addresses and one beyond ASCII,
        // and both must arrive unchanged.
        Saved::Write("Scored Ann & 兵 " + GameControllerBase::instance->leaderBoardId, 1);
    });
    ASSERT_NO_FATAL_FAILURE(WinAndRate(ann));
    ASSERT_TRUE(Eventually(ann, [] { return Senses::Reads("New record!"); }));
    ASSERT_TRUE(ann.Plays("press \"New record/OK\""));
    ASSERT_TRUE(Eventually(ann, [] { return bool(FindByName("Ranking tab")); }));
    ASSERT_TRUE(ann.Plays("press \"Ranking tab\" \n until shown \"#1\" \n expect shown \"Ann & 兵\""));
    // The three tables are combined in one query, so it finds a row only when score, rating and
    // report have all arrived.
    EXPECT_TRUE(Eventually(ann, [&] {
        return !kept.Run(
                        "SELECT 1 FROM scores, ratings, matches WHERE score = 1250 AND stars = 4 AND win = 1 "
                        "AND description LIKE '% MainHand=%; Players=1;%;Repaired=False;%'")
                    .empty();
    }));
}

TEST_F(Uploads, TheRatingNamesTheAuthorAsTheServiceDoesNow) {
    Story::Player& ann = story.Alone();
    Connect(ann);
    ann.game.Do([] {
        AppSettings::instance->currentLevel.reset();
        WorldBuilder::World& map = CreateEmpty("Map")->Add<WorldBuilder>()->currentWorld;
        map.UID = "7c0e4d52-0000-4000-8000-000000000001";
        map.status = 1;
        // The name that the map itself carries. ShowMap writes it first, and the answer of the
        // service must then replace it, in capitals as the pop-up writes them.
        map.createdBy = "Cyd";
        End(true);
    });
    EXPECT_TRUE(Eventually(ann, [] { return Senses::Reads("KELTARS"); }));
}

TEST_F(Uploads, TheBarOfAPlanetGrowsAsFarAsTheServiceHasCounted) {
    Story::Player& ann = story.Alone();
    const auto share = [] { return GalaxyGameController::PlayedPlanet()->Share(); };
    const TestCaller other{service.Port()};
    // Somebody else's win is reported before Ann connects, so the planet has a share to begin
    // with.
    ASSERT_EQ(other.Ask("/Games/Api/gameEnded.php?boardID=Desert&username=Anonymous&difficulty=Normal&win=1"),
              "OK");
    Connect(ann);
    ann.game.Do([] { GalaxyGameController::instance->Refresh(); });
    ASSERT_TRUE(Eventually(ann, [&] { return share() > 0; }));
    EXPECT_FLOAT_EQ(ann.Ask(share), 0.4f);

    const auto hearOfBen = [](int reports) {
        // Ben isn't in this story. The event is raised by hand as though player 2 had just told
        // how many matches he has reported.
        network->PropertiesChanged.Raise(2, ValueTable{PlayerKeys::Reports.Is(reports)});
    };
    ann.game.Do([&] {
        // A count that was there before the match began must not be taken for news of this one.
        hearOfBen(1);  // of the last match
        AppSettings::instance->currentPlanetID = 1;
        GameControllerBase::instance->StartGameBase();
        GameControllerBase::instance->SetGameEnded(true);
    });
    // When all costs twice as much, the 0.4 from before is worth 0.2, and Ann's own win has to
    // bring the other 0.4 for the bar to stand at 0.6.
    const auto bar = [] { return FindFirst<InfluencePopUpController>()->keltarInfluence->Value(); };
    // With two players, all cost twice as much.
    EXPECT_TRUE(Eventually(ann, [&] { return Senses::Reads("Contested") && std::abs(bar() - 0.6f) < 1e-4f; }))
        << ann.Ask(share);

    // A friend's report of the same match comes later.
    const TestCaller ben{service.Port(), 1, std::string(32, 'b')};
    ASSERT_EQ(ben.Ask("/Games/Api/gameEnded.php?boardID=Desert&username=Anonymous&difficulty=Normal&win=1"),
              "OK");
    // The count goes from 1 to 2, which tells Ann's game to ask the service again. The open bar
    // must then follow the new share.
    ann.game.Do([&] { hearOfBen(2); });
    EXPECT_TRUE(Eventually(ann, [&] { return share() > 0.61f && std::abs(bar() - share()) < 1e-4f; }))
        << ann.Ask(share);
}

TEST_F(Uploads, TheInfluenceOfARefusedMatchGoesBackUntilItCountsUnderAnotherName) {
    Story::Player& ann = story.Alone();
    const TestCaller other{service.Port()};
    // Takes the name "Ann" at the service before she reports, so that her own report under it is
    // refused.
    ASSERT_EQ(other.Ask("/Games/Api/gameEnded.php?boardID=Desert&username=Ann&difficulty=Normal&win=1"),
              "OK");
    Connect(ann);
    ann.game.Do([] {
        CoreUser::instance->CurrentUser.UserName = "Ann";
        AppSettings::instance->currentPlanetID = 1;
        GameControllerBase::instance->StartGameBase();
        GameControllerBase::instance->SetGameEnded(true);
    });
    const auto influence = [] { return AppSettings::instance->totalInfluencePoints; };
    // The line of the board is the parent of the number, and it is that line which is switched off
    // when the influence is taken back.
    const auto isOnBoard = [] {
        return FindFirst<RewardsPanelController>()->influenceEarned->object.Parent()->IsActiveSelf();
    };
    ASSERT_TRUE(Eventually(ann, isOnBoard));
    ExpectAllFitsInEveryLanguage(ann);
    EXPECT_GT(ann.Ask(influence), 0) << "nobody has refused it yet";
    // The influence is given at once, on the assumption that the match will count, and is
    // withdrawn when the refusal comes in.
    ASSERT_TRUE(Eventually(ann, [&] { return influence() == 0; }));
    EXPECT_FALSE(ann.Ask(isOnBoard));
    EXPECT_TRUE(Eventually(ann, [] { return Senses::Reads("Your last match has not counted."); }));

    // With the new name the same match is reported again. Influence and line must come back
    // without another match.
    ann.game.Do([] { CoreUser::instance->SetUserName("Anna"); });
    EXPECT_TRUE(Eventually(ann, [&] { return influence() > 0 && isOnBoard(); }));
    // Looks up whose match was kept, because a row under the old name would prove nothing.
    EXPECT_FALSE(
        kept.Run("SELECT 1 FROM matches, players ON players.id = player WHERE name = 'Anna'").empty());
}

// The counterpart of the test that expects a record: nothing was noted about an earlier score, so
// the service's good answer alone must not bring the pop-up.
TEST_F(Uploads, AFirstScoreIsNoRecord) {
    Story::Player& ann = story.Alone();
    Connect(ann);
    ann.game.Do([] { CoreUser::instance->CurrentUser.UserName = "Ann"; });
    ASSERT_NO_FATAL_FAILURE(WinAndRate(ann));
    // It comes after the service's answer, and a record would cover it.
    ASSERT_TRUE(Eventually(ann, [] { return bool(FindByName("Ranking tab")); }));
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("New record!"); }));
}

// Reports and scores part ways here: a match is kept without a name, while a place among the
// scores needs one.
TEST_F(Uploads, WhoNeverChoseANameStillReports) {
    Story::Player& ann = story.Alone();
    Connect(ann);
    ann.game.Do([] {
        CoreUser::instance->CurrentUser.UserName = "";
        End(true);
    });
    EXPECT_TRUE(Eventually(ann, [&] { return !kept.Run("SELECT 1 FROM matches WHERE win = 1").empty(); }));
}

TEST_F(Uploads, WhoHasNoNameFindsTheFieldForItOnTheBoardAndTheScoreFollows) {
    Story::Player& ann = story.Alone();
    Connect(ann);
    ann.game.Do([] {
        CoreUser::instance->CurrentUser.UserName = "";
        // Set by hand so that the query below knows which board to look at.
        GameControllerBase::instance->leaderBoardId = "Desert";
        Score(1250);
        End(true);
    });
    ASSERT_TRUE(ann.Plays("until shown \"Choose a name to be among the high scores.\""));
    ExpectAllFitsInEveryLanguage(ann);
    // The name is typed after the match was paid and its score held back. Entering it must send
    // that score and take the request off the board.
    ann.game.Do([] {
        Press("Nameless/Name field");
        Typing::Current().Type("Kestrel");
        Typing::Current().Press(PanelKey::Enter);
    });
    EXPECT_TRUE(Eventually(ann, [&] {
        return !kept.Run("SELECT 1 FROM scores WHERE score = 1250 AND board = 'Desert'").empty();
    }));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Choose a name to be among the high scores."); }));
}

// Whether a match was played alone is settled at its end. The board comes later, and by then
// somebody may have entered.
TEST_F(Uploads, AMatchAloneCountsWhoeverEntersBeforeTheBoardIsThere) {
    Story::Player& ann = story.Alone();
    Connect(ann);
    ann.game.Do([] {
        AppSettings::instance->GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
        AppSettings::instance->isSinglePlayer = false;
        GameControllerBase::instance->soloPlay = true;
        GameControllerBase::instance->leaderBoardId = "Desert";
        Score(1250);
        // Of some ends one sees and hears more before it comes.
        AppSettings::instance->gameType = GameType::Survival;
        GameControllerBase::instance->StartGameBase();
        GameControllerBase::instance->SetGameEnded(false);
        // Makes sure that there is a gap between the end and the board. Without one, the change in
        // the next line would come too late to test anything.
        ASSERT_FALSE(Board().InternalCanvas->IsActive());
        GameControllerBase::instance->soloPlay = false;
    });
    EXPECT_TRUE(Eventually(ann, [&] {
        return !kept.Run("SELECT 1 FROM scores WHERE score = 1250 AND board = 'Desert'").empty();
    }));
}

TEST_F(Uploads, ADraftOfAMapHasNoScores) {
    Story::Player& ann = story.Alone();
    Connect(ann);
    ann.game.Do([] {
        AppSettings::instance->currentLevel.reset();
        WorldBuilder& map = *CreateEmpty("Map")->Add<WorldBuilder>();
        map.currentWorld.UID = GameControllerBase::instance->leaderBoardId = "kite";
        map.currentWorld.status = 1;
        // The status above says published, so it is this flag alone that must keep the score back.
        map.isDraft = true;
        Score(1250);
        End(true);
    });
    // The report goes with it.
    EXPECT_TRUE(Eventually(ann, [&] { return !kept.Run("SELECT 1 FROM matches WHERE win = 1").empty(); }));
    // The report has arrived by now, so a score sent along with it has had its chance. Two more
    // seconds make its absence mean something.
    ASSERT_TRUE(ann.Plays("wait 2"));
    EXPECT_TRUE(kept.Run("SELECT 1 FROM scores").empty());
}

TEST_F(Uploads, StarsOfWhoeverLeavesReachAServiceThatWasAway) {
    struct : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question& question) override {
            // Any other question sets this back to 0, so the 3 stands for the right stars on the
            // right map.
            stars = question["score"] == "3" && question["mapid"] == "GAL" ? 3 : 0;
            return {Answer::Good, "OK"};
        }
        // Written while the server answers and read by the test at the same time, hence atomic.
        std::atomic<int> stars = 0;
    } ratings;
    // This server is gone at the end of the line. What remains is a port that was free a moment
    // ago and where nobody answers until the real one starts below.
    const int port = HttpServer({.port = 0}, {}).Port();
    Story::Player& ann = story.Alone();
    ann.game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(port));
        CoreUser::instance->CurrentUser.UserName = "Ann";
        AppSettings::instance->currentLevel.reset();
        WorldBuilder::World& map = CreateEmpty("Map")->Add<WorldBuilder>()->currentWorld;
        map.UID = "GAL";
        map.status = 1;
        End(true);
    });
    ASSERT_TRUE(ann.Plays("wait 0.5 \n press Stars/3"));
    // Send is not pressed: leaving the level disables the pop-up, and its OnDisabled hands over
    // the three stars while nobody listens.
    ann.game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
    ASSERT_TRUE(ann.Plays("wait 1"));
    // Starts on the port that the game has been trying, so the rating has to be sent again by
    // itself. It is declared after `ratings` and so stops before that is destroyed.
    const HttpServer server({.port = port}, {{MapsEndpoint::Path, &ratings}});
    EXPECT_TRUE(Eventually(ann, [&] { return ratings.stars == 3; }));
}

TEST_F(Uploads, OnlyASuccessfulReplyMeansARecord) {
    struct : Endpoint {
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question&) override {
            ++questions;
            // The text holds the word "true" on purpose: whoever searches the reply for it without
            // looking at its status would take this failure for a record.
            return {Answer::Failed, "It is true that this has failed"};
        }
        std::atomic<int> questions = 0;
    } broken;
    const HttpServer server({.port = 0}, {{ScoreEndpoint::Path, &broken}, {RankingEndpoint::Path, &broken}});
    Story::Player& ann = story.Alone();
    ann.game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port()));
        Score(1250);
        End(false);
    });
    // The score, and then the ranking's two views.
    ASSERT_TRUE(Eventually(ann, [&] { return broken.questions == 3; }));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("New record!"); }));
}

TEST_F(Uploads, ALostConnectionIsReportedWithItsCause) {
    Story::Player& ann = story.Host("Ann");
    Connect(ann);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    story.peers.Cut(ann.game);
    // Given up to 60, as a cut line isn't noticed at once but only when answers fail to come.
    ASSERT_TRUE(ann.Sees([] { return !network->Client().IsOnline(); }, 60));
    EXPECT_TRUE(Eventually(ann, [&] {
        // Such a match is kept with a 2 where a win has a 1, and its description ends with the
        // cause.
        return !kept.Run("SELECT 1 FROM matches WHERE win = 2 AND description LIKE '%;Lost'").empty();
    }));
}

}  // namespace

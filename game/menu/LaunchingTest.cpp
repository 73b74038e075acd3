/*
 * Goes through the menu by pressing its controls, and checks that the match, mission or map that
 * starts is the one chosen there. A test runs either one StartedGame or several TestPlayers who
 * can join each other; Do and Ask run code inside a given game, where its settings and objects can
 * be read. Two tests at the end press nothing: they check how campaign progress and stars are
 * worked out.
 */
#include <gmock/gmock.h>

#include "engine/objects/Find.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Switch.h"
#include "engine/scenery/Model.h"
#include "game/command_ui/animators/ToolTipController.h"
#include "game/editor/EditorTravel.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/menu/campaign/CampaignProgressController.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/menu/multiplayer/RulesPicker.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/TestPlayers.h"
#include "game/testing/Overflow.h"
#include "game/testing/StartedGame.h"
#include "game/world/map/MapFolder.h"

namespace {

using Difficulty = AppSettings::Difficulty;

// One row of the table below: the mode and level to press, and the duration type that must result.
struct Offer {
    GameType mode;
    const char* level;
    DurationType end;
};

// Choose and ExpectChosenMatch work from the same Offer, so the lone player, the host and the
// guest are all held to one expectation.
class CustomGame : public testing::TestWithParam<Offer>, public TestPlayers {
protected:
    /// With one step on the selector that the mode has, and aliens where they are optional.
    void Choose(Player& player) {
        const Offer& offer = GetParam();
        player.Press("Custom game");
        // Aliens and length are set while DeathMatch is chosen, and the difficulty while Defense
        // is. The mode under test comes after them, so the steps must survive the change of mode:
        // Hard is expected in each row, and a length of 10 in versus modes.
        player.Press("Modes/DeathMatch");
        player.Press("Options/Aliens");
        player.Press("Length/Choice");
        player.Press("Modes/Defense");
        player.Press("Difficulty/Choice");
        player.Press("Modes/" + std::string(NameOf(offer.mode)));
        player.Press("Cards/" + std::string(offer.level));
    }
    void ExpectChosenMatch(Player& player) {
        // A fatal failure leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(player.ComesTo(GetParam().level));
        // GetParam is static, so the lambda can use it without capturing the fixture.
        player.game.Do([] {
            const AppSettings& settings = *AppSettings::instance;
            EXPECT_EQ(settings.gameType, GetParam().mode);
            EXPECT_EQ(settings.durationType, GetParam().end);
            EXPECT_EQ(settings.difficulty, Difficulty::Hard);
            if (settings.IsPlayingInVersusMode()) {
                EXPECT_EQ(settings.GameDuration, 10);
                EXPECT_EQ(settings.waveTrigger, WaveTrigger::FixedInterval);
            }
        });
    }
};

TEST_P(CustomGame, IsTheMatchThatThePageShowedAloneAndTogether) {
    Player& solo = Add("Solo");
    Choose(solo);
    solo.game.Do([] {
        const RulesPicker& rules = *FindFirst<RulesPicker>();
        const Ref<SceneObject> mode = rules.modes->object.FindChild(std::string(NameOf(GetParam().mode)));
        // The tip is raised by hand, since no pointer moves in a test.
        mode->Get<ToolTipController>()->OnPointerEnter();
        mode->Get<ToolTipController>()->ShowTip();
        EXPECT_EQ(rules.tip->Get(), rules.description->Get()) << "whether one points at the mode or not";
    });
    solo.Press("Right/Play");
    ExpectChosenMatch(solo);
    // A match played alone must not go online by the way.
    EXPECT_FALSE(solo.Ask([] { return network->Client().IsOnline(); }));
    // Solo leaves, so that the second half begins with Ann as the only player.
    peers.Remove(solo.game);

    Player& ann = Add("Ann");
    Choose(ann);
    ann.Press("Head/Access");
    // Read after Choose, when the mode is settled. The squad option is pressed only outside versus
    // modes.
    const bool isVersus = ann.Ask([] { return AppSettings::instance->IsPlayingInVersusMode(); });
    if (!isVersus)
        ann.Press("Online/Squad");
    ann.Press("Online/Lobby first");
    ann.Press("Right/Play");
    ExpectChosenMatch(ann);
    Player& bob = Add("Bob");
    bob.Join("Ann");
    ExpectChosenMatch(bob);
    // Friendly fire must be off in versus modes and on in the others. It is read in Bob's game,
    // who joined without choosing any rules.
    EXPECT_NE(bob.Ask([] { return AppSettings::instance->FriendlyFire; }), isVersus);
    if (GetParam().mode == GameType::Roguelite) {
        const auto seed = [] { return RoomKeys::Seed.Read().value_or(0); };
        // A missing seed reads as 0 and fails here; otherwise two missing seeds would pass as
        // equal below.
        EXPECT_NE(ann.Ask(seed), 0);
        EXPECT_EQ(ann.Ask(seed), bob.Ask(seed));
    }
}

// The last argument names each case after its mode, for example "Defense". Test names must be
// unique, so a mode can stand here only once; a second level for it would need another naming.
INSTANTIATE_TEST_SUITE_P(EachMode, CustomGame,
                         testing::Values(Offer{GameType::Defense, "DesertIntro", DurationType::FixedWaves},
                                         Offer{GameType::Protect, "DesertProtect", DurationType::FixedWaves},
                                         Offer{GameType::Domination, "SnowHill", DurationType::Endless},
                                         Offer{GameType::CaptureTheFlag, "Quarry", DurationType::Endless},
                                         Offer{GameType::DeathMatch, "Quarry", DurationType::FixedTime},
                                         Offer{GameType::TeamDeathMatch, "Quarry", DurationType::FixedTime},
                                         Offer{GameType::Conquer, "Frontier", DurationType::Endless},
                                         Offer{GameType::Supremacy, "Icefield", DurationType::FixedTime},
                                         Offer{GameType::Roguelite, "Derelict", DurationType::Endless},
                                         Offer{GameType::Survival, "ZephyrTemple", DurationType::Endless}),
                         [](const auto& info) { return std::string(NameOf(info.param.mode)); });

TEST(LastGame, IsWhatCustomGameOffersAgainWhateverElseWasPlayed) {
    StartedGame game;
    game.Start();
    // Plays a level and returns to the menu. An ASSERT in here leaves only the lambda, which is
    // why the calls are wrapped in ASSERT_NO_FATAL_FAILURE.
    const auto play = [&](const std::string& level) {
        game.Press("Right/Play");
        ASSERT_TRUE(game.ArrivesIn(level, 20));
        game.Do([] { CoreSceneLoader::instance->LoadSceneLoader(CoreSceneLoader::MenuScene); });
        ASSERT_TRUE(game.ArrivesIn(CoreSceneLoader::MenuScene));
    };
    game.Press("Custom game");
    for (const char* control : {"Modes/TeamDeathMatch", "Cards/Icefield", "Length/Choice"})
        game.Press(control);
    // Insane goes straight into the settings, past the selector, and must be back at the end
    // although a campaign mission was played in between.
    game.Do([] { AppSettings::instance->difficulty = Difficulty::Insane; });
    ASSERT_NO_FATAL_FAILURE(play("Icefield"));
    game.Press("Places/Campaign");
    game.Press("Missions/DesertIntro");
    ASSERT_NO_FATAL_FAILURE(play("DesertIntro"));
    game.Press("Custom game");
    // Gives the page a moment to restore the last match before the settings are read.
    game.Pass(0.1f);
    game.Do([] {
        const AppSettings& settings = *AppSettings::instance;
        EXPECT_EQ(settings.gameType, GameType::TeamDeathMatch);
        EXPECT_EQ(settings.GameDuration, 10);
        EXPECT_EQ(settings.difficulty, Difficulty::Insane);
        EXPECT_EQ(MultiplayerMenu::instance->selectedLevel, "Icefield");
    });
}

TEST(Campaign, EachWinOpensTheNextMissionWhichStartsFromItsCard) {
    StartedGame game;
    game.Start();
    // Copied in the order of the settings, which is also the order in which the missions are
    // expected to open.
    std::vector<AppSettings::LevelsData> missions;
    game.Do([&] {
        for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
            if (level.campaignLevel)
                missions.push_back(level);
    });
    game.Press("Places/Campaign");
    game.Do([] { EXPECT_FALSE(FindControl("Missions/DesertProtect")->IsUsable()); });
    // Before any win, Play must be unusable on the next planet. Turning back leaves the first
    // planet in view for the loop.
    game.Press("Next planet");
    game.Pass(0.1f);
    game.Do([] { EXPECT_FALSE(FindControl("Right/Play")->IsUsable()); });
    game.Press("Previous planet");
    // One press leads to Hard, which each mission below is then expected to have.
    game.Press("Right/Difficulty");

    const auto hasTrophy = [&] {
        return game.Holds([] { return FindByPath("/Menu/Map table/Core shard")->IsActive(); });
    };
    const auto comesBack = [&] {
        game.Do([] { CoreSceneLoader::instance->LoadSceneLoader(CoreSceneLoader::MenuScene); });
        return game.ArrivesIn(CoreSceneLoader::MenuScene);
    };
    for (const AppSettings::LevelsData& mission : missions) {
        SCOPED_TRACE(mission.sceneName);
        // Checked before each mission, the last included, so the trophy can't come before the
        // final win.
        EXPECT_FALSE(hasTrophy());
        // This detour leaves another mode behind. The mission's card has to replace it with its
        // own, or the check of gameType fails.
        game.Press("Custom game");
        game.Press("Modes/DeathMatch");
        game.Press("Places/Campaign");
        game.Press("Missions/" + mission.sceneName);
        // More than ten models below the miniature show that the table really displays a map.
        game.Do(
            [&] { EXPECT_GT(FindByPath("/Menu/Map table/Miniature")->GetAllBelow<Model>().size(), 10u); });
        game.Press("Right/Play");
        ASSERT_TRUE(game.ArrivesIn(mission.sceneName, 20));
        game.Do([&] {
            EXPECT_EQ(NameOf(AppSettings::instance->gameType), mission.defaultGameMode);
            EXPECT_EQ(AppSettings::instance->difficulty, Difficulty::Hard);
            // The win is recorded directly instead of being fought for. The next round can start
            // only if this has opened the following card.
            AppSettings::instance->SetLevelCompleted(mission.mapName, "Hard");
            AppSettings::instance->SetExperience(1);
        });
        ASSERT_TRUE(comesBack());
    }
    EXPECT_TRUE(hasTrophy());
    EXPECT_TRUE(game.Shows("You have won the campaign, and brought home a shard of the Core."));
    game.Press("Places/Campaign");
    EXPECT_TRUE(game.Shows(StarSigns(3)));
    // A further return to the menu shows whether the greeting has given way to the stars.
    ASSERT_TRUE(comesBack());
    EXPECT_TRUE(game.Shows(StarSigns(3))) << "one is greeted once";
}

TEST(Campaign, AMissionOpenToOthersIsJoinedOrWithoutAServicePlayedAlone) {
    TestPlayers all;
    TestPlayers::Player& ann = all.Add("Ann");
    ann.Press("Places/Campaign");
    ann.Press("Missions/DesertIntro");
    ann.Press("Right/Others");
    // Both presses happen within one Do, with no time passing between them: an impatient second
    // press must not spoil the launch.
    ann.game.Do([] {
        Press("Right/Play");
        Press("Right/Play");
    });
    ASSERT_TRUE(ann.ComesTo("DesertIntro"));
    TestPlayers::Player& bob = all.Add("Bob");
    bob.Join("Ann");
    EXPECT_TRUE(bob.ComesTo("DesertIntro"));

    TestPlayers::Player& cyd = all.Add("Cyd");
    // No server of that kind runs in the test, so Cyd meets the question whether to go on alone.
    cyd.game.Do([] { ServerChoice::Choose(ServerChoice::SelfHosted); });
    cyd.Press("Places/Campaign");
    cyd.Press("Missions/DesertIntro");
    cyd.Press("Right/Others");
    cyd.Press("Right/Play");
    ASSERT_TRUE(cyd.IsTold("No server answers"));
    cyd.Press("Go on alone");
    EXPECT_TRUE(cyd.ComesTo("DesertIntro"));
}

TEST(WithoutAServer, AGameForEverybodyLeadsToTheServersOrGoesOnAlone) {
    TestPlayers all;
    TestPlayers::Player& ann = all.Add("Ann");
    ann.game.Do([] { ServerChoice::Choose(ServerChoice::SelfHosted); });
    ann.Press("Custom game");
    ann.Press("Cards/SnowCaves");
    ann.Press("Head/Access");
    ann.Press("Right/Play");
    ASSERT_TRUE(ann.IsTold("runs ./serve"));
    ann.game.Do([] {
        Dialog& question = *FindByName("Alone")->Get<Dialog>();
        // Both pieces of advice are tried in the open dialog in languages 10 down to 0, and must
        // fit in each. Counting down leaves the game in language 0 for the rest of the test.
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            for (const char* advice : {"OtherVersionAdvice", "NobodyCanJoin"}) {
                question.SetText(LocalizationManager::GetText(advice));
                EXPECT_THAT(Misfits(question.object), testing::IsEmpty()) << language;
            }
        }
    });
    ann.Press("Choose the server");
    EXPECT_TRUE(ann.Ask([] { return FindByPath("/Menu/Join/Right/Server")->IsActive(); }));
    // The card isn't pressed again, so arriving in SnowCaves also shows that the choice outlasted
    // the visit to the servers.
    ann.Press("Custom game");
    ann.Press("Right/Play");
    ASSERT_TRUE(ann.IsTold("runs ./serve"));
    ann.Press("Go on alone");
    EXPECT_TRUE(ann.ComesTo("SnowCaves"));
}

TEST(WithoutAServer, ANewMapForOthersTooIsThereOnlyOnceOneGoesToIt) {
    TestPlayers all;
    TestPlayers::Player& ann = all.Add("Ann");
    const auto maps = [&] { return ann.Ask([] { return OwnMaps(); }); };
    ann.game.Do([] { ServerChoice::Choose(ServerChoice::SelfHosted); });
    // The second "Cancel" shows that a first one leaves nothing behind that hinders another try.
    // "Go on alone" has to be last, since it leaves the menu for the editor.
    for (const char* answer : {"Cancel", "Cancel", "Choose the server", "Go on alone"}) {
        ann.Press("Editor");
        ann.game.Do([] {
            // Switched off first, so that the press below turns it on whatever the round before
            // has left.
            Cast<Switch>(*FindControl("New map/Others"))->SetOn(false);
            // Serves as a marker: if the new map's rules were applied before the answer, the check
            // below would find another type.
            AppSettings::instance->gameType = GameType::Supremacy;
        });
        ann.Press("New map/Others");
        ann.Press("New map/Create");
        ASSERT_TRUE(ann.IsTold("runs ./serve"));
        EXPECT_THAT(maps(), testing::IsEmpty()) << answer;
        EXPECT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::Supremacy)
            << "nor are its rules chosen";
        ann.Press(answer);
    }
    ASSERT_TRUE(ann.ComesTo("WorldEditor"));
    // Create was pressed four times, but only the round that was carried through may leave a map.
    ASSERT_EQ(maps().size(), 1u);
    EXPECT_EQ(ann.Ask([] { return PlayedOwnMap(); }), maps().front());
}

TEST(Campaign, ProgressIsTheShareOfWinsAndRisesWithEachOne) {
    constexpr int Missions = 12;
    const auto percent = CampaignProgressController::PercentDone;
    EXPECT_EQ(percent(false, 0, Missions), 0);
    // The figures agree with counting the first battle as an extra part once it is won: 1 of 13 is
    // 7.69 and 1 of 12 is 8.33, both cut to whole percents.
    EXPECT_EQ(percent(true, 0, Missions), 7);
    EXPECT_EQ(percent(false, 1, Missions), 8);
    for (int won = 0; won < Missions; ++won) {
        // The first battle can also be won later.
        EXPECT_GE(percent(true, won, Missions), percent(false, won, Missions));
        // Strictly greater, so rounding may not swallow a win. The loop ends at 11, where won + 1
        // is 12, the full campaign.
        for (const bool hasWonFirstBattle : {true, false})
            EXPECT_GT(percent(hasWonFirstBattle, won + 1, Missions),
                      percent(hasWonFirstBattle, won, Missions));
    }
    EXPECT_EQ(percent(false, Missions, Missions), 100);
    EXPECT_EQ(percent(true, Missions, Missions), 100);
}

TEST(Campaign, RecordsOfPlayersMapsAreMirroredAndStarsAveraged) {
    StartedGame game;
    game.Start();
    game.Do([] {
        const std::string id(36, 'a');
        AppSettings::instance->levels.push_back({.sceneName = id, .mapName = "Dunes"});
        // The record is written under the scene's name but asked for by map name, so
        // SetCompletedAndUnlockedLevels has to carry it from one to the other.
        Saved::Write(AppSettings::CompletedKey(id), id + "_Hard");
        Saved::Write(AppSettings::CompletedKey("Refinery"), "Refinery_Easy");
        Saved::Write(AppSettings::CompletedKey("Outpost"), "Outpost");
        SetCompletedAndUnlockedLevels();
        EXPECT_EQ(GetCompletedDifficulty("Dunes"), "Hard");
        // Hard and Easy must average to 2, which fits 3 and 1 stars. Outpost's record names no
        // difficulty, and beside Easy it must still give 1.
        EXPECT_EQ(CampaignProgressController::CheckDifficulty({"Dunes", "Refinery"}, 2), 2);
        EXPECT_EQ(CampaignProgressController::CheckDifficulty({"Outpost", "Refinery"}, 2), 1);
    });
}

}  // namespace

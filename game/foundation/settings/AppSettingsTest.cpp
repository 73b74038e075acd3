/*
 * Starts whole games with prepared preferences and build values, and checks what AppSettings makes
 * of them. A test that needs a game usually prepares it in the function given to Start, which runs
 * before the settings read what is saved, and then looks at the outcome in With or Do. Starting
 * the same ManagedGame again stands for a restart: what was saved is kept, while values in memory
 * are read anew. Where cases must not share saved data, the loop makes a new ManagedGame for each.
 * The tests of modes and of versions need no game and use the plain classes.
 */
#include "game/foundation/settings/AppSettings.h"

#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/content/Scenes.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/ManagedGame.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/world/WorldBuilder.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum SlotPositions;
using Difficulty = AppSettings::Difficulty;
using Store = AppSettings::Store;

// Asks for the current game at each call, so after a restart it leads to the new game's
// preferences. There has to be a current game, so it is called from inside the functions given to
// Start, Do and With.
Preferences& Prefs() {
    return Game::Current()->preferences;
}

// The number in extraExp tells the two objects apart: 7 marks the first one, 9 the template from
// which a copy is made. Reading 7 at the end proves that the first one stayed, and not merely that
// one is left.
TEST(AppSettings, CopiesGiveWayAndTheFirstOutlivesScenes) {
    ManagedGame game;
    game.Start([](AppSettings& first) { first.extraExp = 7; });
    game.Do([] {
        Template("Managers")->Get<AppSettings>()->extraExp = 9;
        // The copy has already given way when Create returns, so there is no object to hand back.
        EXPECT_FALSE(Create(*Template("Managers")));
        ASSERT_TRUE(Game::Current()->scenes.Load("gallery/ground"));
        EXPECT_EQ(AppSettings::instance->extraExp, 7);
        // The managers for sound and language are counted too, as loading a scene could bring
        // second ones of them.
        EXPECT_EQ(FindAll<AppSettings>().size(), 1);
        EXPECT_EQ(FindAll<SoundManager>().size(), 1);
        EXPECT_EQ(FindAll<LocalizationManager>().size(), 1);
    });
}

// Two switches that read each other's key would go unnoticed if all were turned on together. So
// the pattern of on and off over the five runs is different for each of them.
TEST(AppSettings, EachSwitchIsReadFromItsOwnKey) {
    using S = AppSettings;
    const std::pair<const char*, bool S::*> switches[] = {
        {"VibrationActive", &S::VibrationActive},
        {"SeatedMode", &S::SeatedMode},
        {"PermHUD", &S::ShowPermanentHUD},
        {"TeleportEffect", &S::TeleportEffect},
        {"Muted", &S::audioMuted},
        {"PushToTalk", &S::pushToTalk},
        {"MultiMenu", &S::MultitoolWithMenu},
        {"TunnelVision", &S::TunnelVision},
        {"WeaponSelectorPosition", &S::WeaponSelectorPosition},
        {"preloadWeapon", &S::preloadWeapon},
        {"mutePlayers", &S::playersMuted},
        {"headphones", &S::headphones},
        {"ironMan", &S::ironManMode},
        {"alwaysRun", &S::alwaysRun},
        {"RotateJoystick", &S::spawnRotateWithJoystick},
        {"notifyPvP", &S::alwaysNotifyPvPGames},
        {"triggerGrabs", &S::TriggerCanGrabItems},
        {"lowGlow", &S::LowGlowShots},
        {"SwapLeftHandedControls", &S::swapControlsInLeftHandedMode},
        {"ControllerForward", &S::controllerForward},
        {"showKillPoints", &S::showKillPoints},
        {"fullScreen", &S::fullScreen},
        {"minmapShowsTacticalView", &S::minmapShowsTacticalView},
        {"JoystickTeleport", &S::joystickTeleport},
        {"showLevelTips", &S::showLevelTips}};

    // Each switch gets the bits of its number in turn, so no two are the same in all runs.
    ManagedGame game;
    // Five bits are enough for the 25 switches, whose numbers run from 1 to 25. As no number is 0
    // or 31, each switch is on in one run at least and off in another. Beyond 30 switches a sixth
    // run is needed.
    for (int bit = 0; bit < 5; ++bit) {
        // For example, "Muted" has index 4 and so the number 5, in bits 00101: it is on in runs 0
        // and 2 and off in runs 1, 3 and 4.
        const auto isOn = [&](std::size_t index) { return ((index + 1) >> bit & 1) != 0; };
        game.Start([&](S&) {
            // 2 stands for on instead of 1, which shows that a switch need not be exactly 1 to
            // count.
            for (std::size_t i = 0; i < std::size(switches); ++i)
                Prefs().SetInt(switches[i].first, isOn(i) ? 2 : 0);
        });
        game.With([&](S& settings) {
            for (std::size_t i = 0; i < std::size(switches); ++i)
                EXPECT_EQ(settings.*switches[i].second, isOn(i)) << switches[i].first;
        });
    }
}

// The first start writes the defaults, then choices that differ from them are saved, and the
// second start has to find them. The last checks look beyond the settings, at the language, the
// screen, the headset and the sounds, because a value that is read but not applied would be of no
// use.
TEST(AppSettings, ChoicesAreThereAfterARestartAndAreApplied) {
    using S = AppSettings;
    ManagedGame game;
    game.Start();
    game.Do([] {
        // After a first start these two are saved although no one has chosen anything.
        EXPECT_EQ(Prefs().GetText("currentRewardType"), "Research");
        EXPECT_EQ(Prefs().GetInt("MSAA"), AppSettings::instance->msaaOverride);
        // The map is sorted by the addresses of the texts, so the order of writing is not fixed.
        // That does no harm as long as no key is listed twice.
        for (const auto& [key, text] :
             std::map<const char*, const char*>{{"TeleportType", "Dash"},
                                                {"Difficulty", "Hard"},
                                                {"turnMode", "Smooth"},
                                                {"mainHand", "Left"},
                                                {"defaultOrder", "Patrol"},
                                                {"HoldType", "Permanent"},
                                                {"JetPack", "Tunnel"},
                                                {"reloadMethod", "Manual"},
                                                {"locomotionType", "Teleport"},
                                                {"flyingMode", "Spaceship"},
                                                {"blindersMode", "Off"},
                                                {"currentRewardType", "Minerals"},
                                                {"Avatar", "Android"},
                                                {"AvatarHead", "Visor"},
                                                {"AvatarBodySkin", "Rust"},
                                                {"currentMissionsID", "a,b"},
                                                {"currentMissionsDifficulties", "Easy,Hard"}})
            Saved::Write(key, text);
        // The types matter here: these are saved as fractions, the ones below as whole numbers,
        // and the ones above as text.
        for (const auto& [key, number] : std::map<const char*, float>{{"MasterVolume", 0.1f},
                                                                      {"MusicVolume", 0},
                                                                      {"SFXVolume", 0.01f},
                                                                      {"TunnelVisionCoverage", 0.5f},
                                                                      {"TunnelVisionFeather", 0.2f},
                                                                      {"avatarScale", 1.1f},
                                                                      {"PlayerOffset", 0.4f},
                                                                      {"turnRate", 0.3f}})
            Saved::Write(key, number);
        // Some of these numbers stand for something else once they are read: 9 becomes the
        // language "de", quality 1 gives low shadows, and weaponsInmediateRestore 1 turns into a
        // restore time of 0.1 seconds.
        for (const auto& [key, number] : std::map<const char*, int>{{"Language", 9},
                                                                    {"MSAA", 2},
                                                                    {"Quality", 1},
                                                                    {"weaponsInmediateRestore", 1},
                                                                    {"tacticalViewSpeedPrefKey", 3},
                                                                    {"currentMissionsCompleted", 2}})
            Saved::Write(key, number);
    });

    // This one belongs to the build and is not among the saved keys, so it is set at the start and
    // looked for in the headset's resolutionScale.
    game.Start([](S& build) { build.superSamplingOverride = 1.25f; });
    game.With([](S& s) {
        // Comparing names lets values of many enum types stand in one list, and a failure shows
        // words instead of numbers.
        EXPECT_THAT((std::vector{NameOf(s.teleportType), NameOf(s.defaultDifficulty), NameOf(s.turnMode),
                                 NameOf(s.mainHand), NameOf(s.preferredOrder), NameOf(s.gripType),
                                 NameOf(s.jetPackMode), NameOf(s.preferredReloadMethod),
                                 NameOf(s.locomotionType), NameOf(s.defaultFlyingMode),
                                 NameOf(s.defaultBlindersMode), NameOf(s.currentRewardType)}),
                    ElementsAre("Dash", "Hard", "Smooth", "Left", "Patrol", "Permanent", "Tunnel", "Manual",
                                "Teleport", "Spaceship", "Off", "Minerals"));
        EXPECT_THAT((std::vector{s.AvatarPrefabName, s.AvatarHeadSkinName, s.AvatarBodySkinName,
                                 s.currentMissionsIDs, s.currentMissionsDifficulties}),
                    ElementsAre("Android", "Visor", "Rust", "a,b", "Easy,Hard"));
        // The 0.1 is not a saved fraction but follows from the switch weaponsInmediateRestore, and
        // the 3 at the end was saved as a whole number.
        EXPECT_THAT((std::vector{s.tunnelEffectCoverage, s.tunnelEffectFeather, s.playerScale, s.playerOffset,
                                 s.turnRate, s.weaponRestoreTime, s.tacticalViewSpeed}),
                    ElementsAre(0.5f, 0.2f, 1.1f, 0.4f, 0.3f, 0.1f, 3));
        EXPECT_EQ(s.currentMissionsComplete, 2);

        EXPECT_EQ(s.Language(), "de");
        // A translated word shows that the texts of the language were loaded as well, and not just
        // its number.
        EXPECT_EQ(LocalizationManager::GetText("Easy"), "Leicht");
        EXPECT_EQ(gameScreen->quality.antialiasing, 2);
        EXPECT_EQ(gameScreen->quality.shadows, Quality::Shadows::Low);
        EXPECT_EQ(input->headset.resolutionScale, 1.25f);
        // The mixer counts in decibels, 20 times the decimal logarithm of the level: 0.1 gives
        // -20, and 0.01 gives -40 below.
        EXPECT_NEAR(*sounds->mixer.Get("MasterVolume"), -20, 0.01f);
        // Silence has no finite number of decibels, so the music is checked by the level that
        // comes through.
        EXPECT_EQ(sounds->mixer.Through("Music").level, 0);
        // The one saved level for effects has to reach three entries of the mixer.
        for (const char* effects : {"SFXVolume", "UnitsVolume", "WeaponsVolume"})
            EXPECT_NEAR(*sounds->mixer.Get(effects), -40, 0.01f);
    });
}

// Damaged entries must neither stop the start nor spoil their neighbours. Lists lose just the bad
// pieces, while a single value falls back to the first of its enum or to 0.
TEST(AppSettings, WhatIsSavedWronglyIsSkippedOrReadsAsTheFirstValue) {
    ManagedGame game;
    game.Start([](AppSettings&) {
        // 3 and 7 remain. The empty pieces, the letter, the number too large for an int and the
        // fraction are dropped; 2.5 is not cut down to 2.
        Saved::Write("UnlockedTech", "3,,x,7,99999999999,2.5,");
        Saved::Write("FavouriteMaps", ",a,,b");
        // Names of enum values are compared with their capitals, so "hard" is not Hard and reads
        // as Easy.
        Saved::Write("Difficulty", "hard");
        // A text under a key for a number reads as 0.
        Saved::Write("MasterVolume", "loud");
    });
    game.With([](AppSettings& settings) {
        EXPECT_THAT(settings.unlockedTech, ElementsAre(3, 7));
        EXPECT_THAT(settings.favouriteMaps, ElementsAre("a", "b"));
        EXPECT_EQ(settings.defaultDifficulty, Difficulty::Easy);
        EXPECT_EQ(settings.masterVolumeLevel, 0);
    });
}

// The file that cannot be read has to survive under another name, and the new one that replaces it
// has to work over the next restart.
TEST(AppSettings, UnreadablePreferencesAreKeptAsideAndTheGameStartsFresh) {
    ManagedGame game;
    // The closing braces are left out, so this is no complete JSON. It must be there before Start,
    // which reads it.
    game.Do([] { Game::Current()->files.Write("preferences.json", R"({"ints": {"totalMinerals": 5)"); });
    game.Start();
    game.With([](AppSettings& settings) {
        EXPECT_EQ(settings.totalMinerals, 0);
        // The number in the damaged text is not used, but the text itself can still be found in
        // the file kept aside.
        EXPECT_THAT(Game::Current()->files.Read("preferences.damaged-1.json"), HasSubstr("totalMinerals"));
        settings.AddMinerals(20);
    });
    // 20 and not 25 shows that the 5 from the damaged file never comes back.
    game.Start();
    game.With([](AppSettings& settings) { EXPECT_EQ(settings.totalMinerals, 20); });
}

// Saving must not depend on the game's clock, which stands still in a pause.
TEST(AppSettings, ChangesReachTheDiskWithinASecondAlsoInAPause) {
    ManagedGame game;
    game.Start();
    game.With([](AppSettings& settings) {
        // With a scale of 0 no scaled time passes, so a delay counted in it would never end.
        Game::Current()->clock.scale = 0;
        settings.AddMinerals(120);
    });
    // A little more than the second after which changes are due to be written.
    game.Run(1.1f);
    // It is written beside the game, whose seconds pass quickly here.
    int saved = 0;
    // Waits in real time, as the writing does, for at most 1000 times 5 milliseconds, about five
    // seconds. It ends as soon as the number is found, so the long limit costs time only when the
    // test fails.
    for (int tries = 0; tries < 1000 && saved != 120; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        // A step of 0 seconds lets the game go on without adding to the 1.1 seconds that the
        // saving was given.
        game.Step(0);
        // A new Preferences object reads the files again. The game's own would give 120 from
        // memory even if nothing had been written.
        game.Do([&] { saved = Preferences(Game::Current()->files, {}).GetInt("totalMinerals"); });
    }
    EXPECT_EQ(saved, 120);
}

// One table is a file of the wrong kind and the other has no file at all. Progress, upgrades and
// the first weapon must be there all the same.
TEST(AppSettings, ADamagedTableLeavesTheRestWorking) {
    ManagedGame game;
    game.Start([](AppSettings& build) {
        build.structuresConfigJson = {"../languages/en.xml"};
        build.weaponsConfigJson = {};
        Saved::Write("totalMinerals", 5);
    });
    // Exactly one error is expected, and it names the file. That no catalogue of weapons is given
    // counts as no error.
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("en.xml")));
    game.With([](AppSettings& settings) {
        EXPECT_EQ(settings.totalMinerals, 5);
        EXPECT_TRUE(settings.GetUpgradeById(2));
        EXPECT_THAT(settings.unlockedWeapons, testing::Contains("Multi"));
        // A null in place of the list reads as an empty list.
        EXPECT_THAT(WeaponsConfiguration::LoadFromJSON(R"({"weapons": null})").weapons, IsEmpty());
    });
}

// The catalogue is written by the test itself, so that it can hold a weapon, AK99, that the rest
// of the game has no knowledge of. Its purchase must be remembered by its id alone.
TEST(AppSettings, AWeaponThatIsNewInTheCatalogueStaysBought) {
    // Declared before the game, so it is removed after it: the catalogue stays readable for both
    // starts.
    const TemporaryFolder folder;
    const std::string catalogue = folder.Path() + "/weapons.json";
    // The stream has no name and ends with this statement, which closes the file before the game
    // opens it.
    std::ofstream(catalogue) << R"({"weapons": [{"id": "Multi"}, {"id": "AK99", "locked": true}]})";
    ManagedGame game;
    const auto start = [&] {
        game.Start([&](AppSettings& build) {
            // Tables are named from the folder of texts, so the path to the temporary folder is
            // turned into one relative to it.
            build.weaponsConfigJson = {std::filesystem::relative(catalogue, CONTENT_FOLDER "/texts")};
        });
    };
    start();
    game.With([](AppSettings& settings) {
        // "PlayerName" is not in the catalogue. Weapons are saved under their bare ids, so
        // accepting any text would let it write over another setting's key.
        for (const char* id : {"AK99", "PlayerName"})
            settings.UnlockWeapon(id);
        EXPECT_FALSE(Saved::Has("PlayerName")) << "it is no weapon";
    });
    start();
    game.With([](AppSettings& settings) {
        EXPECT_THAT(settings.unlockedWeapons, testing::Contains("AK99"));
        // The catalogue on the disk still says locked, so this comes from the saved purchase.
        EXPECT_FALSE(settings.weaponConfig.FindById("AK99")->locked);
    });
}

// A purchase counts at once in the catalogue and again after a restart. The exact list also proves
// that MK2Team, though asked for, does not join the unlocked weapons, and that AK8 is still
// locked.
TEST(AppSettings, UnlockedWeaponsStayUnlocked) {
    ManagedGame game;
    game.Start();
    game.With([](AppSettings& settings) {
        EXPECT_TRUE(settings.weaponConfig.FindById("AK9")->locked);
        settings.UnlockWeapon("AK9");
        settings.UnlockWeapon("MK2Team");
        EXPECT_FALSE(settings.weaponConfig.FindById("AK9")->locked);
    });
    game.Start();
    game.With([](AppSettings& settings) {
        EXPECT_THAT(settings.unlockedWeapons, ElementsAre("Multi", "AK2", "AK5", "AK9"));
        EXPECT_FALSE(settings.weaponConfig.FindById("AK9")->locked);
        EXPECT_TRUE(settings.weaponConfig.FindById("AK8")->locked);

        // The flag is passed on when the catalogue is loaded, so it has to be set before the call.
        // AK8 then opens without having been bought.
        settings.UnlockAllWeapons = true;
        settings.LoadWeaponConfiguration();
        EXPECT_FALSE(settings.weaponConfig.FindById("AK8")->locked);
    });
}

// The build gives a loadout, and saved slots change it. A saved multitool alone is added to the
// given weapon; any other saved weapon makes the given one go. The result has a fixed order, with
// the multitool last, wherever it was saved: under "LeftT" it still ends up in the Special slot.
TEST(AppSettings, TheLoadoutComesFromTheSavedSlots) {
    const InventoryMap multitool{"Multi", Special}, given{"AK5", RightBottom};
    struct Case {
        std::map<std::string, std::string> saved;
        std::vector<InventoryMap> loadout;
    };
    const Case cases[] = {
        {{}, {given}},
        {{{"Special", "Multi"}}, {given, multitool}},
        {{{"LeftT", "AK2"}, {"Special", "Multi"}}, {{"AK2", LeftTop}, multitool}},
        {{{"Back1", "AK8"}, {"RightT", "MK2"}, {"RightB", "AK6"}, {"LeftB", "AK4"}},
         {{"AK4", LeftBottom}, {"AK6", RightBottom}, {"MK2", RightTop}, {"AK8", Back}}},
        {{{"LeftT", "Multi"}, {"Back1", "AK9"}}, {{"AK9", Back}, multitool}},
    };
    // Each case has a game of its own, or the slots saved by one case would turn up in the next.
    for (const Case& one : cases) {
        ManagedGame game;
        game.Do([&] {
            for (const auto& [key, weapon] : one.saved)
                Saved::Write(key, weapon);
        });
        // The second start finds what the first has saved, and must come to the same.
        for (int start = 0; start < 2; ++start) {
            // The build's loadout is set again for both starts, as it would be in a real build, so
            // the second start has to replace it once more from what is saved.
            game.Start([&](AppSettings& build) { build.initialLoadout = {given}; });
            game.With([&](AppSettings& settings) {
                EXPECT_EQ(settings.initialLoadout, one.loadout) << testing::PrintToString(one.saved) << start;
                // What the player carries must be usable. AK8 and AK9 are locked in the catalogue,
                // yet open once they are in a saved slot.
                for (const InventoryMap& entry : one.loadout)
                    EXPECT_FALSE(settings.weaponConfig.FindById(entry.itemId)->locked);
            });
        }
    }
}

// Without a saved choice the store decides: shown for Steam, hidden for Pico. A saved choice
// overrules the store, and a flat screen overrules both.
TEST(AppSettings, WeaponsOnTheBodyAreShownByStoreChoiceAndScreen) {
    struct Case {
        Store store;
        std::optional<bool> saved;
        bool isFlat, isShown;
    };
    for (const Case& one : {Case{Store::Steam, {}, false, true}, Case{Store::Steam, false, false, false},
                            Case{Store::Pico, {}, false, false}, Case{Store::Pico, true, false, true},
                            Case{Store::Pico, true, true, false}}) {
        ManagedGame game;
        game.Start([&](AppSettings& build) {
            build.currentStore = one.store;
            build.FPSMode = one.isFlat;
            if (one.saved)
                Saved::Write("ShowInv", *one.saved);
        });
        game.With([&](AppSettings& settings) {
            EXPECT_EQ(settings.GetShowInventoryWeapons(), one.isShown);
            // The rig brings the player's controller, whose instance the next line needs.
            Create(*Template("Player rig"));
            ZelvorPlayerController::instance->climbingEnabled = true;
            // Climbing hides the weapons whatever was decided before. That makes a difference in
            // the two cases that were shown until now.
            EXPECT_FALSE(settings.GetShowInventoryWeapons());
        });
    }
}

// The model decides first. Just for a Vive the controllers are asked as well, since it can be used
// with those of the Index.
TEST(AppSettings, TellsHeadsetsApart) {
    using enum AppSettings::HeadSetType;
    struct Case {
        const char *model, *controller;
        AppSettings::HeadSetType type;
    };
    ManagedGame game;
    // The Windows model also begins with "HP", so it checks that "windows" is looked for first.
    // "Home-made" matches nothing and keeps the type that the build has set.
    for (const Case& one :
         {Case{"Vive Pro", "valve/index_controller", Index}, Case{"Vive Pro", "htc/vive_controller", Vive},
          Case{"Index", "", Index}, Case{"Oculus Rift", "", Oculus}, Case{"HP Reverb", "", WMR2},
          Case{"HP Windows Mixed Reality", "", WMR}, Case{"Home-made", "", Vive}}) {
        game.Start([&](AppSettings& build) {
            build.currentHeadsetType = Vive;
            // The runtime must not be empty, or every case would end as Oculus before its model is
            // read. The empty first controller must be passed over in the search.
            input->headset = {.runtime = "Some", .model = one.model, .controllers = {"", one.controller}};
        });
        game.With([&](AppSettings& settings) {
            EXPECT_EQ(settings.currentHeadsetType, one.type) << one.model;
            EXPECT_EQ(input->headset.wantedRefreshRate, 72);
        });
    }
}

// The saved 9 gives way in one case: at this store, with no choice made by the player, and with a
// locale that leads to a language. The other three change one of these conditions and keep the 9.
TEST(AppSettings, OneStoreTakesTheSystemsLanguageUntilThePlayerHasChosen) {
    struct Case {
        Store store;
        const char* locale;
        bool hasChosen;
        int language;
    };
    for (const Case& one : {Case{Store::Pico, "zh_TW.UTF-8", false, 2}, Case{Store::Pico, "fr_FR", false, 9},
                            Case{Store::Pico, "ko_KR", true, 9}, Case{Store::Steam, "ko_KR", false, 9}}) {
        // Set before the game starts, as the locale is read on the way. The 1 lets it replace the
        // value of the case before.
        setenv("LC_ALL", one.locale, 1);
        ManagedGame game;
        game.Start([&](AppSettings& build) {
            build.currentStore = one.store;
            Saved::Write("Language", 9);
            if (one.hasChosen)
                Saved::Write("defaultSettings", true);
        });
        game.Do([&] {
            EXPECT_EQ(LocalizationManager::instance->currentLanguageID, one.language) << one.locale;
            // The language found is saved too, and not just used for this run.
            EXPECT_EQ(Prefs().GetInt("Language"), one.language);
        });
    }
    // The environment belongs to the whole process, so the last locale would otherwise reach the
    // tests that follow.
    unsetenv("LC_ALL");
}

// One object goes through all modes in turn, so a mode that forgot to set its end or its waves
// would show the values of the one before. The last case relies on this: "supremacy" without its
// capital is no mode, and all stays as Roguelite left it.
TEST(AppSettings, AModeBringsItsEndAndItsWaves) {
    struct Case {
        const char* mode;
        bool hasAliens;
        const char* expected;
    };
    MatchSettings match;
    for (const Case& one :
         {Case{"Protect", false, "Protect FixedWaves OnClear"},
          Case{"Conquer", false, "Conquer Endless FixedInterval"},
          Case{"DeathMatch", false, "DeathMatch FixedTime OnClear versus"},
          Case{"TeamDeathMatch", true, "TeamDeathMatch FixedTime FixedInterval versus teams"},
          Case{"Supremacy", true, "Supremacy Endless FixedInterval versus teams"},
          Case{"Roguelite", true, "Roguelite Endless External"},
          Case{"supremacy", true, "Roguelite Endless External"}}) {
        // Set before the mode, so that SetGameConfig can take it into account.
        match.allowPvPAliens = one.hasAliens;
        match.SetGameConfig(one.mode);
        // Everything is joined into one text, so a failure shows the whole outcome of the mode at
        // once.
        EXPECT_EQ(std::string(NameOf(match.gameType)) + " " + std::string(NameOf(match.durationType)) + " " +
                      std::string(NameOf(match.waveTrigger)) +
                      (match.IsPlayingInVersusMode() ? " versus" : "") +
                      (match.IsPlayingInTeams() ? " teams" : ""),
                  one.expected);
    }
    // Settings without any choice lead back to Defense, even after another mode.
    match.SetSinglePlayerLevelConfig({});
    EXPECT_EQ(match.gameType, GameType::Defense);
}

// Adds one influence after another to the same level, from the weakest to the strongest: the
// difficulty, the escort, and at last the map's own rules.
TEST(AppSettings, MapsAndEscortsOverruleTheUsualPace) {
    ManagedGame game;
    game.Start();
    game.With([](AppSettings& settings) {
        for (const auto& [difficulty, seconds] :
             {std::pair{Difficulty::Easy, 30}, {Difficulty::Normal, 20}, {Difficulty::Custom, 15}}) {
            settings.difficulty = difficulty;
            EXPECT_EQ(settings.GetWaveCoolDownTime(false), seconds);
        }
        EXPECT_EQ(settings.GetResourcesXSecond(false), 1);

        const Ref<SceneObject> level = CreateEmpty("Level");
        level->Add<GameControllerBase>();
        level->Add<GameControllerProtect>()->isEscort = true;
        // The escort does not count yet, because the type of the match is not Protect. Both are
        // needed to bring the pause down from 15 to 5.
        EXPECT_EQ(settings.GetWaveCoolDownTime(false), 15);
        settings.gameType = GameType::Protect;
        EXPECT_EQ(settings.GetWaveCoolDownTime(false), 5);

        // A reference, so the rules set below change the very world that the settings look at.
        auto& rules = level->Add<WorldBuilder>()->currentWorld.gameplayParameters;
        // With a map in the level the escort's 5 is overruled, even before the map is given a
        // number of its own.
        EXPECT_EQ(settings.GetWaveCoolDownTime(false), 15);
        rules.timeBetweenWaves = 42;
        rules.mineralRate = 4;
        EXPECT_EQ(settings.GetWaveCoolDownTime(false), 42);
        // Asking for the default passes over the map's 42 and finds the escort's 5 again.
        EXPECT_EQ(settings.GetWaveCoolDownTime(true), 5);
        settings.gameType = GameType::DeathMatch;
        EXPECT_EQ(settings.GetResourcesXSecond(false), 4);
        // The default depends on the mode: 10 in a DeathMatch, against the 1 of the usual match
        // above. The map's 4 replaces either.
        EXPECT_EQ(settings.GetResourcesXSecond(true), 10);
    });
}

// The mech needs one point more than the player has, so whenever it is unlocked, something other
// than experience has opened it.
TEST(AppSettings, StructuresTakeExperienceExceptAgainstPlayersAndInTheOldTutorial) {
    ManagedGame game;
    game.Start();
    game.With([](AppSettings& settings) {
        const StructuresConfiguration::StructureData tank{.reqExperience = 100}, mech{.reqExperience = 101};
        settings.SetExperience(100);
        // Experience equal to what is required is enough.
        EXPECT_TRUE(settings.IsStructureUnlocked(tank));
        EXPECT_FALSE(settings.IsStructureUnlocked(mech));
        settings.gameType = GameType::Supremacy;
        EXPECT_TRUE(settings.IsStructureUnlocked(mech));

        // Back to a mode without other players, or the mech would stay open for that reason and
        // the tutorial would prove nothing.
        settings.gameType = GameType::Defense;
        const Ref<SceneObject> level = CreateEmpty("Level");
        level->Add<GameControllerTutorial>()->oldTutorial = true;
        // The tutorial's controller is not enough by itself. The rule takes hold once a
        // GameControllerBase is in the level too.
        EXPECT_FALSE(settings.IsStructureUnlocked(mech));
        level->Add<GameControllerBase>();
        EXPECT_TRUE(settings.IsStructureUnlocked(mech));
    });
}

// Covers the time before any frame was counted, displays that are kept up with, and displays that
// are not.
TEST(AppSettings, ReadsTheFullFrameRateUnlessFramesAreMissed) {
    ManagedGame game;
    game.Start();
    game.With([](AppSettings& settings) {
        // Nothing is pinned, because a pinned rate would be given back in place of the measured
        // one.
        Game::Current()->clock.pinnedFrameRate = 0;
        EXPECT_EQ(settings.FPSCounter(), 90);
        Create(*Template("Player rig"));
    });
    for (int frame = 0; frame < 110; ++frame)
        game.Step(0.1f);

    // 59.5 on a display of 60 is near enough to read as 90, and so is 89 on one of 144. Lower
    // rates read as themselves without the fraction: 50.5 gives 50. The halves keep a small error
    // of the smoothing from tipping the whole number. A display of 0 has no known rate, so there
    // the measured one counts.
    const struct {
        float display, reached;
        int reads;
    } cases[] = {{60, 59.5f, 90}, {60, 50.5f, 50}, {144, 89, 90}, {144, 60.5f, 60}, {0, 60.5f, 60}};
    for (const auto& [display, reached, reads] : cases) {
        game.Do([&] { gameScreen->refreshRate = display; });
        // The average is smoothed and still holds the rate of the case before. 200 frames give it
        // time to reach the new one.
        for (int frame = 0; frame < 200; ++frame)
            game.Step(1 / reached);
        game.With([&](AppSettings& settings) { EXPECT_EQ(settings.FPSCounter(), reads) << display; });
    }
}

// Versions are compared number by number and not as text, in which "10.0.0" would come before
// "2.0.0". "2.0" counts as 2.0.0 and opens, "2.1" as 2.1.0 and does not. What cannot be read stays
// closed, but an empty version asks for nothing.
TEST(AppSettings, OpensOnlyWhatIsNotMadeForALaterVersion) {
    BuildSettings build;
    build.CurrentVersion = "2.0.0";
    for (const char* version : {"", "1.5.0", "1.10.9", "2.0.0", "2.0"})
        EXPECT_TRUE(build.CanPlayThisVersion(version)) << version;
    for (const char* version : {"2.0.1", "10.0.0", "2.1", "one.two.three"})
        EXPECT_FALSE(build.CanPlayThisVersion(version)) << version;
}

}  // namespace

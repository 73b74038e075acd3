/*
 * Plays the menu, the lobby and the ways into a match and back in whole running games, and checks
 * what a player would see, hear or reach. Tests with a StartedGame press controls by name, let
 * time pass and look inside through Do; tests with a Story give a player a script of steps,
 * separated by line breaks. Calling Start again on the same game restarts it with what it has
 * saved. Changes mostly need a moment to pass before they can be checked.
 */
#include <gmock/gmock.h>

#include <regex>
#include <set>
#include <sstream>

#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/objects/Create.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Press.h"
#include "engine/panels/Selector.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Typing.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/Model.h"
#include "engine/sound/Decibels.h"
#include "engine/sound/SoundSource.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/MenuPage.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/campaign/UILevelData.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/online/maps/MapDialogs.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/StartedGame.h"
#include "game/testing/Story.h"
#include "game/tutorials/TipGeneratorController.h"
#include "game/world/map/EditorDoorController.h"

namespace {

bool PlaysMusic(const std::string& name) {
    // Goes through all sources found in the scene, so it doesn't matter which object plays the
    // piece.
    return std::ranges::any_of(FindAll<SoundSource>(), [&](const Ref<SoundSource>& source) {
        return source->Clip().name == name && source->IsPlaying();
    });
}

TEST(MainMenu, LeadsToTheTestLevelAndBack) {
    StartedGame game;
    game.Start();
    EXPECT_TRUE(game.Holds([] { return PlaysMusic("music/hangar"); }));

    game.Press("Custom game");
    game.Press("Play");
    EXPECT_TRUE(game.IsLoading());
    EXPECT_TRUE(game.Shows("Loading · Outpost"));
    ASSERT_TRUE(game.ArrivesIn("Desert"));
    game.Pass(1);

    const auto player = std::make_shared<ScriptedInput>();
    game.Do([&] {
        EXPECT_TRUE(PlaysMusic("music/desert"));
        EXPECT_NEAR(ZelvorPlayerController::instance->transform.Position().y, 0, 0.5f);
        EXPECT_EQ(input->cursor, Input::Cursor::Bound);
        // The script replaces all other sources, so nothing else moves the player.
        input->sources = {player};
        player->Do({.seconds = 1, .hold = {Key::S}, .moveMouse = {600, 0}});
        // Begins after the walk, which ends at 1 second. The 1.5 seconds that pass below take in
        // both.
        player->Do({.at = 1.2f, .hold = {Key::Escape}});
    });
    game.Pass(1.5f);
    game.Do([] {
        EXPECT_TRUE(ZelvorPlayerController::instance->contextualUIOpen);
        EXPECT_NE(input->cursor, Input::Cursor::Bound);
    });

    game.Press("Back to the hangar");
    EXPECT_TRUE(game.ArrivesIn("MainMenu"));
    game.Do([] {
        // The match was started from the custom page, which is one of the two that the menu
        // returns to.
        EXPECT_EQ(MainMenuController::instance->currentSection, MainMenuController::Section::CreateCustom);
    });
}

TEST(MainMenu, ShowsAfterARestartAllThatWasChanged) {
    StartedGame game;
    game.Start();
    EXPECT_TRUE(game.Shows("Anonymous"));
    // The spaces around the name are to be dropped, but the tag has to stay and be shown as plain
    // text, as the check for "<b>Rook" demands.
    game.Type("Name field", " <b>Rook ");
    // A name of nothing but spaces isn't taken; the one before it stays.
    game.Type("Name field", "  ");
    game.Do([] {
        AppSettings::instance->SetMinerals(24'300);
        // Exactly the least experience of the second rank, so the border itself must already count
        // as rank 2.
        AppSettings::instance->SetExperience(AppSettings::instance->ranks.at(1).minExp);
    });
    EXPECT_TRUE(game.Shows("24,300"));
    EXPECT_TRUE(game.Shows("2"));

    game.Press("Language: English");
    game.Press("Deutsch");
    game.Press("Tabs/Sound");
    // Each step takes a tenth off the full volume: five of them leave the master at 0.5, and the
    // single one on the next row leaves the music at 0.9.
    for (int step = 0; step < 5; ++step)
        game.Do([] { FindControl("Row 1/Choice")->Press(PanelKey::Left); });
    game.Do([] { FindControl("Row 2/Choice")->Press(PanelKey::Left); });

    // The first round checks that the changes work at once, the second that they come back from
    // what was saved.
    for (const bool isRestarted : {false, true}) {
        if (isRestarted) {
            game.Start();
            EXPECT_TRUE(game.Shows("Sprache: Deutsch"));
            game.Press("Einstellungen");
            game.Press("Tabs/Sound");
        }
        // The same minerals that were "24,300" in English are grouped with a point in German.
        for (const char* text : {"<b>Rook", "24.300", "2", "Lautstärke"})
            EXPECT_TRUE(game.Shows(text)) << text;
        game.Do([] {
            EXPECT_TRUE(FindControl("Deutsch")->IsSelected());
            EXPECT_NEAR(sounds->mixer.Get("MasterVolume").value(), DecibelsOf(0.5f), 0.01f);
            EXPECT_NEAR(sounds->mixer.Get("MusicVolume").value(), DecibelsOf(0.9f), 0.01f);
        });
    }
}

TEST(MainMenu, AMessageStaysUntilThePlayerGoesToAnotherPage) {
    StartedGame game;
    game.Start();
    game.Press("Places/Settings");
    // Both calls share one Do, so the page turns right after the message has opened.
    game.Do([] {
        MainMenuController::instance->ShowMessage("ERROR", "Too short");
        MainMenuController::instance->OpenSection(MainMenuController::Section::Home);
    });
    // Long enough for a dialog to fade, so one that was closing would be gone by now.
    game.Pass(0.5f);
    EXPECT_TRUE(game.Shows("Too short")) << "though the menu itself has turned the page";
    game.Press("Places/Weapons");
    game.Pass(0.5f);
    EXPECT_FALSE(game.Shows("Too short"));
}

TEST(MainMenu, ExplainsTheRewardOfTheDifficultyThatIsChosenMeanwhile) {
    StartedGame game;
    game.Start();
    game.Press("Places/Campaign");
    game.Press("Missions/DesertIntro");
    game.Press("Picture/Reward");
    // Gathers the different promises. If two difficulties promised the same, the set would end
    // with fewer than three.
    std::set<std::string> promised;
    using enum MatchSettings::Difficulty;
    for (const MatchSettings::Difficulty difficulty : {Easy, Normal, Hard}) {
        // Changed in the settings directly while the explanation is open, which therefore has to
        // follow without being opened anew.
        game.Do([&] { AppSettings::instance->defaultDifficulty = difficulty; });
        game.Pass(0.1f);
        game.Do([&] {
            const std::string promise = FindByPath("/Menu/Campaign/Right/Picture/Reward")->Get<Text>()->Get();
            // The explanation and the mission's picture must name the same reward at each
            // difficulty.
            EXPECT_EQ(FindByName("Reward info")->FindChild("Reward")->Get<Text>()->Get(), promise);
            promised.insert(promise);
        });
    }
    EXPECT_EQ(promised.size(), 3);
    // Then nothing is left to be researched.
    game.Do([] {
        for (const auto& tech : AppSettings::instance->techUpgradesConfig.techUpgrades)
            AppSettings::instance->unlockedTech.push_back(tech.id);
    });
    game.Pass(0.5f);
    // With every tech unlocked, the explanation has to disappear without anyone closing it.
    game.Do([] { EXPECT_FALSE(FindByName("Reward info")); });
}

TEST(MainMenu, WaitsForTheAnswerToAQuestion) {
    StartedGame game;
    game.Start();
    game.Press("Places/Editor");
    bool isDeleted = false;
    // The answer comes through the callback, so the flag tells whether the deletion was really
    // confirmed.
    game.Do([&] { MapDialogs::instance->AskToDelete("Valley", false, [&] { isDeleted = true; }); });
    game.Pass(0.5f);
    game.Do([] {
        // One control of the page, one entry of the menu and one tab: while the question is open,
        // pressing any of these has to throw.
        for (const char* beside : {"New map/Create", "Places/Weapons", "Tabs/Others"})
            EXPECT_THROW(Press(beside), std::runtime_error) << beside;
    });
    game.Press("Deletion/Delete");
    EXPECT_TRUE(isDeleted);
    game.Pass(0.1f);
    // With the question answered, the same entry as before can be pressed.
    game.Press("Places/Weapons");
}

TEST(MainMenu, PagesOfOneSectionAreItsTabsAndTheLastOneStaysOpen) {
    StartedGame game;
    game.Start();
    // As a page joins that the menu knows nothing of.
    using Section = MainMenuController::Section;
    // Section and tab are given in the preparation, so they are set by the time Create returns.
    const auto add = [](Section section, const char* tab) {
        Create(*Template("Menu page"), {.parent = FindByPath("/Menu"), .prepare = [&](SceneObject& page) {
                                            page.SetName(tab);
                                            page.Get<MenuPage>()->section = section;
                                            page.Get<MenuPage>()->tab = tab;
                                        }});
    };
    const auto isOpen = [&](const char* page) {
        return game.Holds([&] { return FindByPath("/Menu/" + std::string(page))->IsActive(); });
    };
    // Two sections get one page more each, which must then appear among their tabs. Join isn't
    // given any, as it already has a second page, Players.
    game.Do([&] {
        add(Section::Campaign, "Research");
        add(Section::CreateCustom, "Avatar");
    });
    for (const char* section : {"Places/Campaign", "Places/Create", "Places/Join"}) {
        game.Press(section);
        // Counts down so that it ends with language 0, in which the test goes on.
        for (int language = 10; language >= 0; --language) {
            game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
            // Misfits lists the texts that don't fit, so an empty string is a pass.
            EXPECT_EQ(game.Misfits(), "") << language;
        }
    }
    EXPECT_TRUE(isOpen("Join"));
    game.Press("Tabs/Players");
    EXPECT_TRUE(isOpen("Players") && !isOpen("Join"));
    // Going Home in between shows that the tab is remembered for its section and not merely left
    // open.
    game.Press("Places/Home");
    game.Press("Places/Join");
    EXPECT_TRUE(isOpen("Players") && !isOpen("Join"));
}

TEST(MainMenu, AllPagesOfTheLobbyFitInEveryLanguage) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    // The galaxy, too.
    ann.game.Do([] { AppSettings::instance->UnlockAllLevels = true; });
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    // The names go into the script in quotes, because some of them contain spaces.
    for (const std::string page : {"Places/Next match", "Tabs/Players' maps", "Tabs/Galaxy", "Tabs/Editor",
                                   "Places/Weapons", "Places/Avatar", "Places/Research", "Places/Settings"}) {
        ASSERT_TRUE(ann.Plays("press \"" + page + "\" \n wait 1"));
        ann.game.Do([&] {
            for (int language = 10; language >= 0; --language) {
                LocalizationManager::instance->SetLanguage(language);
                // Looks below the menu alone; other panels in the lobby don't count here.
                EXPECT_THAT(Misfits(*FindByPath("/Menu")), testing::IsEmpty()) << page << " " << language;
            }
        });
    }
}

TEST(MainMenu, AMissionInTheLobbyIsPlayedInAModeThatItHas) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    // It is for another mode.
    ASSERT_TRUE(
        ann.Plays("press \"Tabs/Players' maps\" \n press \"Silent snow\" \n press Missions \n wait 0.2"));
    ann.game.Do([] {
        const MultiplayerMenu& menu = *MultiplayerMenu::instance;
        // After the detour over a map for another mode, the mission selected must be among the
        // levels of the mode now set.
        EXPECT_THAT(menu.LevelsFor(AppSettings::instance->gameType), testing::Contains(menu.selectedLevel));
    });
}

TEST(MainMenu, PlaySaysWhatARoomStillLacks) {
    StartedGame game;
    game.Start();
    game.Press("Custom game");
    // Each row names a choice of access, the field it requires and the hint expected there. With
    // access 3 the password is still empty, yet the room name is what is asked for.
    for (const auto& [access, field, hint] : {std::tuple{2, "Online/Password", "Password missing"},
                                              std::tuple{3, "Online/Room name", "Room name missing"}}) {
        game.Do([&] { Cast<Selector>(*FindControl("Head/Access"))->SetIndex(access); });
        game.Pass(0.1f);
        game.Press("Right/Play");
        game.Do([&] {
            // Play doesn't start a match here but puts the player into the field that is lacking,
            // so the field being edited is compared.
            const Ref<TextField> edited = Typing::Current().Field();
            EXPECT_EQ(Ref<Control>(edited), FindControl(field));
            EXPECT_EQ(edited->Hint(), hint);
        });
    }
}

TEST(MainMenu, EveryPageFitsItsTextsInEveryLanguage) {
    StartedGame game;
    game.Start();
    std::vector<Ref<MenuPage>> pages;
    std::vector<Ref<Dialog>> questions;
    // Collected once and with the inactive ones, since all but one page are hidden at a time.
    game.Do([&] {
        pages = FindAll<MenuPage>(Inactive::Include);
        questions = FindAll<Dialog>(Inactive::Include);
    });
    // Picks the buttons that fill their own page anew. The last part has no closing slash, so it
    // matches "/Slots/Left shoulder", while the groups before it match what lies below them, such
    // as "/Tabs/Sound".
    const std::regex groupsOfChoices("/(Modes|Cards|Tabs|Gear|Army|Signs)/|/Slots/(Left|Right|Back)");
    // Runs up to and including the pretended language, which gets an extra step wherever new
    // labels appear.
    for (int language = 0; language <= PretendLanguage::Id; ++language) {
        for (const Ref<MenuPage>& page : pages) {
            game.Do([&] {
                SpeakLanguage(language);
                MainMenuController::instance->OpenTab(page->section, page->tab);
            });
            game.Pass(0.1f);
            // Whatever fills the page anew, and changes nothing else.
            std::vector<Ref<Button>> choices;
            // The buttons are gathered before the first click, as clicking changes the page that
            // is being searched.
            game.Do([&] {
                for (const Ref<Button>& button : page->object.GetAllBelow<Button>(Inactive::Include))
                    if (std::regex_search(button->Path(), groupsOfChoices))
                        choices.push_back(button);
            });
            // The page is checked once as it opens, then again after each choice.
            EXPECT_EQ(game.Misfits(), "") << language;
            for (const Ref<Button>& choice : choices) {
                game.Do([&] { choice->Click(); });
                // Labels that were never shown before are translated from the next frame on.
                if (language == PretendLanguage::Id)
                    game.Step(0);
                EXPECT_EQ(game.Misfits(), "") << language;
            }
        }
        // Dialogs are opened one by one over the page left open last, and each is closed before
        // the next.
        for (const Ref<Dialog>& question : questions) {
            game.Do([&] { question->Open(); });
            if (language == PretendLanguage::Id)
                game.Step(0);
            EXPECT_EQ(game.Misfits(), "") << language;
            game.Do([&] { question->Close(); });
        }
        // The last one has to fade.
        game.Pass(0.5f);
    }
}

TEST(MainMenu, MissionsFitTheirNamesInEveryLanguage) {
    StartedGame game;
    game.Start();
    // The first round sees a new campaign, the second one in which each level is won, so that both
    // looks of the missions are measured.
    for (const bool won : {false, true}) {
        if (won) {
            game.Do([] {
                // A win is stored under the level's key as its map name and the difficulty, as in
                // "Desert_Insane" for a map named Desert.
                for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
                    Saved::Write(AppSettings::CompletedKey(level.mapName), level.mapName + "_Insane");
            });
            // The restart makes the menu read the wins that were just written.
            game.Start();
        }
        for (int language = 0; language < 11; ++language) {
            game.Do([&] {
                LocalizationManager::instance->SetLanguage(language);
                MainMenuController::instance->OpenSection(MainMenuController::Section::Campaign);
            });
            // Two planets on and two back, with the texts measured after each step.
            for (const char* arrow : {"Next planet", "Next planet", "Previous planet", "Previous planet"}) {
                game.Press(arrow);
                EXPECT_EQ(game.Misfits(), "") << language;
            }
        }
    }
}

TEST(MainMenu, TheFirstPageLeadsToTheMissionToWin) {
    StartedGame game;
    game.Start();
    std::vector<AppSettings::LevelsData> missions;
    // Keeps the order of the levels, which has to be the order in which the first page offers
    // them. Levels without a card are left out.
    game.Do([&] {
        for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
            if (HasMissionCard(level))
                missions.push_back(level);
    });
    for (const AppSettings::LevelsData& mission : missions) {
        for (int language = 10; language >= 0; --language) {
            game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
            EXPECT_EQ(game.Misfits(), "") << mission.mapName << language;
        }
        std::string title, briefing;
        game.Do([&] {
            const std::string number = UILevelData::NumberOf(mission);
            // A mission numbered 3 reads "3: " and its title; one without a number has the title
            // alone.
            title = (number.empty() ? "" : number + ": ") + LocalizationManager::GetText(mission.Title());
            briefing = LocalizationManager::GetText(mission.missionLong);
        });
        EXPECT_TRUE(game.Shows(title));
        game.Press("Next mission");
        // A first battle starts at once, while other missions show their briefing first. The
        // restart is what brings the player back from the battle.
        if (IsFirstBattle(mission)) {
            EXPECT_TRUE(game.ArrivesIn(mission.sceneName));
            game.Start();
        } else {
            EXPECT_TRUE(game.Shows(briefing)) << title;
            game.Press("Places/Home");
        }
        game.Do([&] {
            // Marks the mission as won and works out the unlocked levels anew, so that the next
            // round finds the following mission on the first page.
            Saved::Write(AppSettings::CompletedKey(mission.mapName), mission.mapName + "_Normal");
            SetCompletedAndUnlockedLevels();
        });
    }
    game.Start();
    for (int language = 10; language >= 0; --language) {
        game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
        EXPECT_EQ(game.Misfits(), "") << "after the campaign, " << language;
    }
    // With all missions won, the same button leads to the galaxy instead.
    game.Press("Next mission");
    EXPECT_TRUE(game.Holds([] { return FindByPath("/Menu/Galaxy")->IsActive(); }));
}

TEST(MainMenu, FitsIntoANarrowWindow) {
    StartedGame game;
    game.Start();
    game.Do([] {
        // The camera's screen and the panels' window are given the same size, as the panels are
        // measured through the camera below.
        gameScreen->width = 700;
        gameScreen->height = 900;
        Panels::Current().window = {700, 900};
    });
    game.Pass(0.2f);
    game.Do([] {
        int panels = 0;
        // Takes the left and right edge of each panel: with a width of 4 these lie at -2 and 2
        // from its middle. Both must fall within the 700 pixels.
        for (const Ref<Canvas>& panel : FindByPath("/Menu")->GetAllBelow<Canvas>())
            for (const float side : {-0.5f, 0.5f}) {
                const Vector3 edge = panel->transform.PointToWorld({panel->size.x * side, 0, 0});
                const float pixel = Camera::Main()->PixelOf(edge).x;
                EXPECT_TRUE(pixel > 0 && pixel < 700) << panel->object.Path() << " reaches to " << pixel;
                ++panels;
            }
        // Two edges are counted per panel, so at least two panels have to be there. Otherwise the
        // loop could pass without checking anything.
        EXPECT_GE(panels, 4);
        // The menu may widen the view for a narrow window, but a value set from elsewhere has to
        // survive the frames that follow.
        Camera::Main()->fieldOfView = 16;
    });
    game.Pass(0.2f);
    game.Do([] { EXPECT_EQ(Camera::Main()->fieldOfView, 16) << "a scope can't narrow the view"; });
}

TEST(MainMenu, CanBePlayedWithKeysAlone) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    // Taps the key until the control is hovered, at most 60 times. It looks before it taps, so a
    // control reached already costs no tap, and one that can't be reached ends in false instead of
    // an endless loop.
    const auto reach = [&](const std::string& control, const char* key) {
        for (int taps = 0; taps < 60; ++taps) {
            if (ann.Ask([&] { return FindControl(control)->IsHovered(); }))
                return true;
            if (!ann.Plays("tap " + std::string(key) + " \n wait 0.05"))
                return false;
        }
        return false;
    };
    ASSERT_TRUE(reach("Places/Create", "Tab"));
    // Waits until the mode's button exists, since it belongs to the page that Enter has just
    // opened.
    ASSERT_TRUE(ann.Plays("tap Enter \n until count Modes/Domination is 1"));
    ASSERT_TRUE(reach("Modes/Domination", "Tab"));
    ASSERT_TRUE(ann.Plays("tap Enter \n wait 0.1"));
    ASSERT_TRUE(reach("Difficulty/Choice", "Tab"));
    ASSERT_TRUE(ann.Plays("tap Right \n until shown Hard"));
    ASSERT_TRUE(reach("Right/Play", "Tab"));
    // The scene shows that the mode chosen by key has arrived, the expectation below does so for
    // the difficulty.
    ASSERT_TRUE(ann.Plays("tap Enter \n until scene is SnowHill"));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->difficulty; }), AppSettings::Difficulty::Hard);
}

TEST(MainMenu, TheHangarsDoorLeadsToTheCampaignOnce) {
    StartedGame game;
    game.Start();
    const auto player = std::make_shared<ScriptedInput>();
    // Walks for 1.5 seconds, stands for the remaining half and tells whether the door is open
    // then.
    const auto walk = [&](Key way) {
        player->Do({.seconds = 1.5f, .hold = {way}});
        game.Pass(2);
        return game.Holds(
            [] { return FindByPath("/Ship/Hangar/Door")->Get<EditorDoorController>()->isOpen; });
    };
    const auto section = [&] {
        MainMenuController::Section open{};
        game.Do([&] { open = MainMenuController::instance->currentSection; });
        return open;
    };
    game.Do([&] { input->sources = {player}; });
    EXPECT_EQ(section(), MainMenuController::Section::Home);
    // The first way to the door opens it and turns the page.
    EXPECT_TRUE(walk(Key::S));
    EXPECT_EQ(section(), MainMenuController::Section::Campaign);
    // Walking back closes the door, so that the next approach is a new one.
    EXPECT_FALSE(walk(Key::W));
    game.Do([] { MainMenuController::instance->OpenSection(MainMenuController::Section::Home); });
    EXPECT_TRUE(walk(Key::S));
    // The door opens a second time, but the menu has already led to the campaign once and stays
    // where it is.
    EXPECT_EQ(section(), MainMenuController::Section::Home);
}

TEST(MainMenu, AHeadsetThatIsPutOnAgainFindsTheFirstPage) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(
        ann.Plays("until scene is MainMenu \n press Places/Research \n until shown \"Long magazine\""));
    // The menu compares each frame with the one before, so both states need some time of their
    // own; putting on alone, without taking off first, would change nothing.
    for (const bool isWorn : {false, true}) {
        ann.game.Do([&] { input->headset.isShowing = isWorn; });
        ann.game.Run(0.1f);
    }
    // Research was open before, so Home can only come from the headset.
    EXPECT_EQ(ann.Ask([] { return MainMenuController::instance->currentSection; }),
              MainMenuController::Section::Home);
}

TEST(MainMenu, IsAheadOfWhoTurnsAroundInAHeadsetOnTheWayThere) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    // Measures the angle between gaze and panel on the level, without regard to height. Less than
    // 10 degrees counts as ahead.
    const auto isAhead = [&](const char* panel) {
        return ann.Ask([&] {
            const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
            const Vector3 way = FindByPath(panel)->transform.Position() - eyes.Position();
            return Angle(eyes.Forward().Flat(), way.Flat()) < 10;
        });
    };
    // By the menu's button also for who has strolled behind the ship.
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n wait 1 \n walk 3,0,-5 1 \n look 3,1.6,-9 \n wait 0.2"));
    // Makes sure that the player really looks away first; without this the check after the button
    // would prove nothing.
    EXPECT_FALSE(isAhead("/Menu"));
    ASSERT_TRUE(ann.Plays("tap LeftMenu \n wait 0.2"));
    EXPECT_TRUE(isAhead("/Menu"));
    // The head turns by 150 degrees after Play was pressed, so the level has to place its menu by
    // where the player looks on arrival.
    ASSERT_TRUE(ann.Plays(R"(
        press "Custom game"
        press Right/Play
        head 0.4,1.7,0.2 0,150,0 0.05
        until health > 0
        wait 1)"));
    EXPECT_TRUE(isAhead("/In-game menu"));
    // The same on the way back, with the head turned to the other side while the menu loads.
    ASSERT_TRUE(ann.Plays(R"(
        hand left -0.12,-0.25,0.38 -30,20,0
        tap LeftMenu
        press "Back to the hangar"
        head 0,1.7,0 0,-120,0 0.05
        until scene is MainMenu
        wait 1)"));
    EXPECT_TRUE(isAhead("/Menu/Campaign/Centre") || isAhead("/Menu/Create/Centre"));
}

TEST(MainMenu, BringsWhoHasStrolledAndLooksAwayBackToItsPanelsWithEscape) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("until scene is MainMenu \n wait 1 \n hold S \n wait 1 \n release S \n"
                  "hold MouseRight \n wait 0.1 \n look ~-3,8,-3 \n release MouseRight \n"
                  "tap Escape \n press Places/Research \n until shown \"Long magazine\""));
}

TEST(MainMenu, LeavesTheMouseToItsPanelsAndLetsItTurnTheViewElsewhere) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    // Moves the mouse by a fixed amount and returns by how many degrees the player's heading has
    // changed. The pause lets the movement take effect before the second look.
    const auto turned = [&] {
        const auto heading = [] { return ZelvorPlayerController::instance->transform.Forward(); };
        const Vector3 before = ann.Ask(heading);
        ann.scripted->body->MoveMouse({100, 0});
        EXPECT_TRUE(ann.Plays("wait 0.2"));
        return Angle(ann.Ask(heading), before);
    };
    ASSERT_TRUE(ann.Plays("until scene is MainMenu \n wait 1"));
    // Before the panels the mouse is a pointer, so the heading mustn't change at all.
    EXPECT_EQ(turned(), 0);
    ASSERT_TRUE(ann.Plays("hold S \n wait 1 \n release S"));
    // The same movement turns the view once the player has stepped back from the panels.
    EXPECT_GT(turned(), 5);
    ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.2"));
    // Escape brings the player back to the panels and thereby gives them the mouse again.
    EXPECT_EQ(turned(), 0);
}

TEST(MainMenu, EscapeLeadsBackFromWhatAPageHasOpened) {
    Story story;
    // Each Escape has to undo one step: the choice for a slot, then the backup page, which leads
    // back to the sheet with the volume, then the settings, which lead to the first page.
    ASSERT_TRUE(story.Add("Ann").Plays(R"(
        until scene is MainMenu
        press Places/Weapons
        press "Slots/Left shoulder"
        until shown Equip
        tap Escape
        press "Slots/Right shoulder"
        press Places/Settings
        press Tabs/Sound
        until shown Volume
        press Backup
        until shown "Save progress"
        tap Escape
        until shown Volume
        tap Escape
        until shown Commanding)"));
}

TEST(MainMenu, SettingsBeginWithAllTheirSheetsHoweverOneComes) {
    StartedGame game;
    game.Start();
    // The settings are opened from the first page, then again while one of their sheets is open,
    // then through the language entry. The sound sheet has to be within reach each time.
    for (const char* entry : {"Places/Settings", "Places/Settings", "Ways/Language"}) {
        // Compared as a string, since comparing the two literals would compare their addresses.
        // The last entry isn't on the settings page, so the way there leads through the hangar.
        if (std::string(entry) == "Ways/Language")
            game.Press("Hangar");
        game.Press(entry);
        game.Press("Tabs/Sound");
        EXPECT_TRUE(game.Shows("Volume"));
    }
}

TEST(Assistant, GlancesAtTheTableWhileItExplainsAndElseLooksAtThePlayer) {
    StartedGame game;
    game.Start();
    const auto looksAtTable = [&] {
        return game.Holds([] {
            const Transform& assistant = FindByPath("/Menu/Map table/Assistant")->transform;
            const Vector3 player = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
            // Both directions have length 1, so the product is the cosine of the angle between
            // them: less than 0.7 means turned away from the player by more than about 45 degrees.
            return Dot(assistant.Forward(), (player - assistant.Position()).Normalized()) < 0.7f;
        });
    };
    game.Press("Places/Campaign");
    EXPECT_FALSE(looksAtTable());
    game.Press("Missions/DesertIntro");
    bool hasLooked = false;
    // A glance is short and may come at any moment, so three seconds are sampled ten times a
    // second and one hit is enough.
    for (int moment = 0; moment < 30; ++moment) {
        game.Pass(0.1f);
        hasLooked |= looksAtTable();
    }
    EXPECT_TRUE(hasLooked);
    game.Press("Places/Home");
    // Leaves time to turn back to the player.
    game.Pass(2);
    EXPECT_FALSE(looksAtTable());
}

TEST(Assistant, GlowsWithItsVoiceWithoutFlickering) {
    StartedGame game;
    game.Start();
    game.Press("Places/Campaign");
    game.Press("Missions/DesertIntro");
    // Eight seconds at 90 frames make 720 samples, with changes below a tenth taken as noise.
    constexpr int FramesASecond = 90, Seconds = 8;
    constexpr float Change = 0.1f;
    float turn = 0, dimmest = 1, brightest = 0;
    int way = 0, turns = 0;
    for (int frame = 0; frame < Seconds * FramesASecond; ++frame) {
        game.Step(1.0f / FramesASecond);
        float glow = 0;
        game.Do([&] { glow = FindByPath("/Menu/Map table/Assistant/Body")->Get<Model>()->Wears().colour.r; });
        dimmest = std::min(dimmest, glow);
        brightest = std::max(brightest, glow);
        // Follows the glow to its latest peak or low, kept in turn. From a peak of 0.6, a fall to
        // 0.55 is skipped and leaves the peak in place, while one to 0.45 counts as a turn.
        // Measuring from the peak means that a slow fall is noticed as well.
        const int next = glow > turn ? 1 : -1;
        if (next != way && std::abs(glow - turn) < Change)
            continue;
        turns += next != way ? 1 : 0;
        way = next;
        turn = glow;
    }
    // A glow that hardly moves would have no turns either, so it must also be shown to vary.
    EXPECT_GT(brightest - dimmest, 2 * Change);
    // A flash is one rise and one fall, hence two turns: fewer than 16 in 8 seconds.
    EXPECT_LT(turns, 2 * Seconds) << "More than one flash a second.";
}

/// All that a player can tell about the panels.
std::string LookOfThePanels() {
    std::ostringstream look;
    // Whether a field is being edited belongs to the look, as some buttons do nothing but begin
    // typing.
    look << int(MainMenuController::instance->currentSection) << bool(Typing::Current().Field());
    // Paths are included, so the same text in another place makes a difference.
    for (const Ref<Text>& text : FindAll<Text>())
        look << text->Path() << text->Get() << "\n";
    for (const Ref<Control>& control : FindAll<Control>())
        look << control->Path() << control->IsSelected() << control->IsUsable() << "\n";
    return look.str();
}

TEST(MainMenu, NoButtonDoesNothing) {
    StartedGame game;
    game.Start();
    // A newcomer's first page starts a battle.
    game.Do([] { AppSettings::instance->SetExperience(1); });
    using enum MainMenuController::Section;
    std::vector<Ref<Button>> buttons;
    for (const auto section :
         {Home, Campaign, CreateCustom, Join, Weapons, Avatar, Research, Experience, Settings, Backup}) {
        // Brings the menu back to the same state before every click: no dialog open and the
        // section's page shown.
        const auto open = [&] {
            game.Do([&] {
                for (const Ref<Dialog>& dialog : FindAll<Dialog>())
                    dialog->Close();
                MainMenuController::instance->OpenSection(section);
            });
            game.Pass(0.1f);
        };
        open();
        // Gathered once per section. A button may be gone or hidden by its turn, which is why each
        // is tested again before its click.
        game.Do([&] { buttons = FindAll<Button>(); });
        for (const Ref<Button>& button : buttons) {
            open();
            // The path stays empty for buttons that are passed over, and those are not judged
            // below.
            std::string path, before;
            game.Do([&] {
                // What is chosen already needs no effect, and matches are started elsewhere.
                if (!button || !button->object.IsActive() || !button->IsUsable() || button->IsSelected() ||
                    button->object.Name() == "Play")
                    return;
                path = button->Path();
                before = LookOfThePanels();
                button->Click();
            });
            // Gives the effect time to show, as some changes take more than a frame.
            game.Pass(0.2f);
            // Any difference in the look will do. A failure names the button's path and spares the
            // two long descriptions.
            if (!path.empty())
                game.Do([&] { EXPECT_TRUE(LookOfThePanels() != before) << path; });
        }
    }
}

TEST(MainMenu, KeepsANameThatIsStillBeingTypedWhenTheGameEnds) {
    StartedGame game;
    game.Start();
    game.Press("Name field");
    // Typed but not confirmed: no Enter follows and no other field is chosen.
    game.Do([] { Typing::Current().Type("Rook"); });
    // The restart ends the first game in the middle of typing, so the name must have been saved on
    // the way out.
    game.Start();
    EXPECT_TRUE(game.Shows("Rook"));
}

TEST(MainMenu, EveryLanguageHasAllTextsOfTheRoad) {
    StartedGame game;
    game.Start();
    std::set<std::string> keys;
    const auto collect = [&] {
        // A label without a key of its own uses its text as the key. Inactive ones are included,
        // since hidden pages need their texts too.
        for (const Ref<LocalizationUIText>& label : FindAll<LocalizationUIText>(Inactive::Include))
            keys.insert(label->key.empty() ? label->object.Get<Text>()->Get() : label->key);
        // Tips are numbered from 0: with three of them the keys are Tip0, Tip1 and Tip2.
        for (int tip = 0; tip < FindFirst<TipGeneratorController>(Inactive::Include)->tips; ++tip)
            keys.insert("Tip" + std::to_string(tip));
    };
    game.Do(collect);
    // Collected first in the menu and then in a level, into the same set, so keys that both use
    // are checked once per language.
    game.Do([] { CoreSceneLoader::instance->LoadSyncScene("Desert"); });
    game.Do(collect);
    // Comes from labels with neither key nor text, which need no translation.
    keys.erase("");

    game.Do([&] {
        for (const auto& language : LocalizationManager::instance->languages)
            for (const std::string& key : keys)
                EXPECT_TRUE(language.texts.contains(key)) << language.languageString << " lacks " << key;
    });
}

TEST(MainMenu, LetsWhoHasPressedPlayPressNothingThatTakesTheMatchAway) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    // The last press comes while the match is already on its way, and would open the page for
    // joining another.
    ASSERT_TRUE(ann.Plays("press \"Custom game\" \n press Right/Play \n press \"Join a game\""));
    // Health above 0 shows that the player has arrived in the match and is not merely in its
    // scene.
    EXPECT_TRUE(ann.Plays("until scene is Desert \n until health > 0"));
}

}  // namespace

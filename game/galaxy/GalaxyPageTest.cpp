/*
 * Plays the galaxy page in a started game and checks what it shows, pays, saves and forgets.
 * GalaxyPage starts the game with Titan won; one fixture below it runs the real web service, the
 * other an endpoint that replies with whatever text a test gives it. Answers reach the tests
 * through one counter, which Refresh() sets back and then waits on. A test that starts the game
 * again has to call Use() before it opens the page, or the new run knows neither the host nor the
 * counter.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <fstream>
#include <mutex>
#include <optional>
#include <random>

#include "engine/data/DataFolder.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/scenery/Lamp.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/galaxy/CreateCoopGalaxyConquest.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyBoard.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyPlanetMissionController.h"
#include "game/galaxy/GalaxyReward.h"
#include "game/menu/MainMenuController.h"
#include "game/online/service/WebApi.h"
#include "game/scripted/Senses.h"
#include "game/testing/StartedGame.h"
#include "server/web/WebService.h"

namespace {

using nlohmann::json;
using testing::Contains;
using testing::Not;

GalaxyGameController& Galaxy() {
    return *GalaxyGameController::instance;
}

/// A player who has won all missions on Titan, in the hangar.
class GalaxyPage : public testing::Test {
protected:
    // The wins are entered after the start, so this run has paid nothing for them yet. The first
    // test relies on that: the payment comes with the next start.
    void SetUp() override {
        game.Start();
        game.Do([] {
            for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
                if (level.campaignLevel && level.planet == "Titan")
                    AppSettings::instance->SetLevelCompleted(level.mapName, "Normal");
        });
    }

    /// After each start of the game.
    void Use(int port) {
        game.Do([&] {
            WebApi::instance->SetHost("127.0.0.1:" + std::to_string(port));
            // Asked has to fire for failures too: once the service is stopped, Refresh() still
            // waits for this counter to move.
            Galaxy().Asked.Add(Galaxy(), [this] { ++answers; });
        });
    }
    void Open() {
        game.Press("Places/Campaign");
        game.Press("Tabs/Galaxy");
        Refresh();
    }
    void Refresh() {
        // Set back before asking, or an earlier answer would end the wait at once.
        answers = 0;
        game.Do([] { Galaxy().Refresh(); });
        EXPECT_TRUE(game.Awaits([&] { return answers > 0; }));
        // Gives the page a moment to show the answer before a test reads it.
        game.Pass(0.1f);
    }

    StartedGame game;
    int answers = 0;
};

/// With the service as it is.
class GalaxyWithService : public GalaxyPage {
protected:
    void SetUp() override {
        GalaxyPage::SetUp();
        StartService(0);
    }
    // Port 0 lets the system choose a free one. A test that stops the service passes the former
    // port instead, so that the game finds it again at the same host, with the same database in
    // the folder.
    void StartService(int port) {
        service.emplace(WebServiceSettings{{.port = port}, folder.Path() + "/web.sqlite", CONTENT_FOLDER});
        Use(service->Port());
    }

    // Declared before the service and so destroyed after it: the database keeps its folder for as
    // long as the service runs.
    TemporaryFolder folder;
    std::optional<WebService> service;
};

// Nothing is paid in the run that enters the wins. The first restart brings 40 points and the
// message; the second leaves the sum at 40 and stays silent.
TEST_F(GalaxyPage, APlanetThatWasWonBeforePlanetsPaidPaysAtTheNextStartAndOnce) {
    game.Do([] { EXPECT_EQ(AppSettings::instance->totalResearchPoints, 0); });
    for (int start = 0; start < 2; ++start) {
        game.Start();
        game.Do([] { EXPECT_EQ(AppSettings::instance->totalResearchPoints, 40); });
        game.Pass(0.5f);
        EXPECT_EQ(game.Shows("CONGRATULATIONS"), start == 0);
    }
}

// Planet 5 is marked as paid, but only 500 of its 5000 have arrived. The first start has to add
// 4500, and not 5000 on top, while the second adds nothing.
TEST_F(GalaxyPage, WhoHasGotATenthOfMarrowsExperienceGetsTheRestOnce) {
    game.Do([] {
        for (const GalaxyMission& mission : Galaxy().GetPlanetNameById(5)->missions)
            AppSettings::instance->SetLevelCompleted(mission.MarkedAs(), "Normal");
        // As it was saved then.
        Saved::Write("paidPlanets", std::vector{1, 5});
        // A tenth of 5000, the sum expected after the restart.
        AppSettings::instance->SetExperience(500);
    });
    for (int start = 0; start < 2; ++start) {
        game.Start();
        game.Pass(0.5f);
        game.Do([] {
            EXPECT_EQ(AppSettings::instance->totalExpPoints, 5000);
            EXPECT_EQ(AppSettings::instance->totalResearchPoints, 0) << "Titan has paid all of it";
        });
        EXPECT_EQ(game.Shows("CONGRATULATIONS"), start == 0);
    }
}

TEST_F(GalaxyPage, APlanetPaysOnceWhatItsPagePromises) {
    game.Press("Places/Campaign");
    game.Press("Tabs/Galaxy");
    // The planets pay in different kinds, so the test adds up all three: whichever one grows, the
    // sum must grow by the promise.
    const auto purse = [] {
        const AppSettings& settings = *AppSettings::instance;
        return settings.totalResearchPoints + settings.totalMinerals + settings.totalExpPoints;
    };
    for (const auto& [name, promise] : {std::pair{"Wake", 10'000}, {"Marrow", 5000}, {"Boreal", 60}}) {
        game.Press(std::string("Signs/") + name);
        game.Do([&] {
            // Read before the wins are entered, so that it is the promise that is compared and not
            // a payment.
            EXPECT_EQ(FindFirst<CreateCoopGalaxyConquest>()->planetReward->Get(),
                      "+" + LocalizationManager::GetNumber(promise));
            const GalaxyPlanet& planet =
                *std::ranges::find(Galaxy().config.planets, name, &GalaxyPlanet::name);
            for (const GalaxyMission& mission : planet.missions)
                AppSettings::instance->SetLevelCompleted(mission.MarkedAs(), "Normal");
            const int before = purse();
            // The first call pays and the second returns 0. The purse is compared after both, so a
            // second payment would show there even if the returned amount hid it.
            for (const int paid : {promise, 0})
                EXPECT_EQ(GalaxyReward::PayFor(planet).amount, paid);
            EXPECT_EQ(purse() - before, promise) << name;
        });
        game.Press("Head/Back");
    }
}

TEST_F(GalaxyWithService, AMissionStartsFromThePageOfItsPlanetAndIsFoughtForIt) {
    Open();
    EXPECT_TRUE(game.Shows("Day 1"));
    EXPECT_EQ(game.Misfits(), "");
    game.Press("Signs/Marrow");
    game.Pass(1);
    EXPECT_TRUE(game.Shows("The Ribs"));
    EXPECT_EQ(game.Misfits(), "");
    game.Press("Missions/The Ribs");
    game.Press("Planet/Right/Play");
    // The checks below read the settings of the match, so the test ends here if its scene doesn't
    // come.
    ASSERT_TRUE(game.ArrivesIn("WorldBuilder", 60));
    game.Do([] {
        // The id is kept as text; 5 is Marrow.
        EXPECT_EQ(AppSettings::instance->GetCurrentPlanetId(), "5");
        EXPECT_EQ(AppSettings::instance->gameType, GameType::Defense);
        EXPECT_TRUE(GalaxyGameController::IsFoughtForPlanet());
    });
}

TEST_F(GalaxyWithService, WhoHasFreedAllPlanetsReadsOnceWhyTheyAreLostHere) {
    const std::string forAll =
                          "All players on your game server fight this war together. Each win brings a planet "
                          "closer to us.",
                      again =
                          "The swarm is back in force, and holds planets again. All players on your game "
                          "server fight it together.";
    // The missions on Titan have brought some already.
    game.Do([] { AppSettings::instance->AddInfluencePoints(8); });
    // The player has influence already, but at a first visit the introduction is shown all the
    // same.
    Open();
    EXPECT_TRUE(game.Shows(forAll));
    game.Do([] {
        for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
            if (level.campaignLevel)
                AppSettings::instance->SetLevelCompleted(level.mapName, "Normal");
    });
    // Each round is a new start of the game, so that the second greeting was given must be saved
    // and not just remembered by the page.
    for (const bool isFirst : {true, false}) {
        game.Start();
        Use(service->Port());
        Open();
        EXPECT_EQ(game.Shows(again), isFirst);
        EXPECT_FALSE(game.Shows(forAll));
        // The first round checks the layout with the greeting and the second without it, each in
        // languages 0 to 10.
        for (int language = 0; language < 11; ++language) {
            game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
            game.Pass(0.1f);
            EXPECT_EQ(game.Misfits(), "") << language;
        }
        // The next round compares English words again.
        game.Do([] { LocalizationManager::instance->SetLanguage(0); });
    }
}

// The button is found by its words, so pressing it also proves that Wake was chosen as the goal.
TEST_F(GalaxyWithService, OneButtonLeadsToWhereTheNextWinCountsMost) {
    Open();
    // All of Titan is won, so that there is more to do on Wake.
    game.Press("Fight for Wake");
    game.Pass(2);
    EXPECT_TRUE(game.Shows("Derelict"));
    game.Do([] { EXPECT_EQ(FindAll<GalaxyPlanetMissionController>().size(), 2u); });
}

// Each round enters three won missions anew, takes the bonus and looks into the purse of its kind.
// The same three difficulties bring 175, 13,750 or 8000, depending on the kind.
TEST_F(GalaxyWithService, TheBonusForThreeMissionsWaitsUntilItIsTakenAndPaysWhatItShows) {
    struct Case {
        AppSettings::Reward kind;
        // A pointer to a member, so that one loop can read a different purse for each case.
        int PlayerProgress::* purse;
        int amount;
        const char* words;
    };
    const Case cases[] = {
        {AppSettings::Reward::Research, &PlayerProgress::totalResearchPoints, 175,
         "You gained extra research points"},
        {AppSettings::Reward::Minerals, &PlayerProgress::totalMinerals, 13'750, "You gained extra minerals"},
        {AppSettings::Reward::Experience, &PlayerProgress::totalExpPoints, 8000,
         "You gained extra experience"}};
    Open();
    for (const Case& one : cases) {
        game.Do([&] {
            AppSettings& settings = *AppSettings::instance;
            settings.currentMissionsComplete = 3;
            settings.currentMissionsDifficulties = "Normal,Hard,Insane,";
            settings.currentRewardType = one.kind;
        });
        // The settings were changed while the page was open. Leaving the tab and coming back makes
        // it show them.
        game.Press("Tabs/Missions");
        game.Press("Tabs/Galaxy");
        game.Pass(0.1f);
        EXPECT_TRUE(
            game.Holds([&] { return Senses::Reads("+" + LocalizationManager::GetNumber(one.amount)); }));
        game.Press("Three missions/Take");
        EXPECT_TRUE(game.Holds([&] { return Senses::Reads(one.words); }));
        // Of the three, only experience can raise the player's rank, and 8000 is enough for it.
        EXPECT_EQ(game.Holds([] { return Senses::Reads("Promoted!"); }),
                  one.kind == AppSettings::Reward::Experience);
        game.Press("Message/OK");
        // Compared with the whole purse, as each case has one of its own that was empty before. A
        // bonus paid twice would give 350 research points instead of 175.
        game.Do([&] { EXPECT_EQ((*AppSettings::instance).*one.purse, one.amount); });
        EXPECT_FALSE(game.Shows("Take your reward"));
    }
}

TEST_F(GalaxyWithService, TheWarIsAskedAboutBeforeEachMatchAndAttacksAlsoInTheLobby) {
    // The same trial is loaded twice, to see that the service is asked before each match and not
    // just before the first.
    for (const char* scene : {"trials/outpost", "trials/outpost", "Lobby"}) {
        answers = 0;
        game.Do([&] { Game::Current()->scenes.Load(scene); });
        EXPECT_TRUE(game.Awaits([&] { return answers > 0; })) << scene;
        // Made a std::string, since comparing two plain literals would compare their addresses.
        // Attacks are refreshed by themselves in the lobby but not in the trials.
        EXPECT_EQ(game.Holds([] { return GalaxyBattlesController::instance->autoRefreshBattles; }),
                  scene == std::string("Lobby"));
    }
}

TEST_F(GalaxyWithService, KeysAloneStepThroughThePlanetsAndOpenOne) {
    Open();
    // Gives -1 while no planet is pointed at.
    const auto pointed = [&] {
        int planet = -1;
        game.Do([&] { planet = FindFirst<GalaxyBoard>()->PointedPlanet(); });
        return planet;
    };
    const auto press = [&](PanelKey key) { game.Do([&] { Typing::Current().Press(key); }); };
    // Other buttons may come first, so it steps on until a planet is reached. The limit of 40 ends
    // the loop if none ever is, and the check below then fails on -1.
    for (int steps = 0; steps < 40 && pointed() < 0; ++steps)
        press(PanelKey::Next);
    const int first = pointed();
    EXPECT_GE(first, 0);
    press(PanelKey::Down);
    EXPECT_NE(pointed(), first);
    press(PanelKey::Enter);
    game.Pass(0.2f);
    EXPECT_TRUE(game.Holds([] { return bool(FindFirst<CreateCoopGalaxyConquest>()); }));
}

TEST_F(GalaxyWithService, TheHangarLiesInDuskOnlyWhileTheGalaxyIsShown) {
    // Adds up the strength of all lamps of the ship, so that a few of them dimming deeply counts
    // as much as all of them dimming a little.
    const auto brightness = [&] {
        float sum = 0;
        game.Do([&] {
            for (const Ref<Lamp>& lamp : FindByPath("/Ship")->GetAllBelow<Lamp>())
                sum += lamp->strength;
        });
        return sum;
    };
    const float before = brightness();
    Open();
    // The dusk may come gradually: after two seconds less than 60% of the light must be left.
    game.Pass(2);
    EXPECT_LT(brightness(), before * 0.6f);
    game.Press("Tabs/Missions");
    // Read without a wait like the one above: the lamps must have their full strength back as soon
    // as the tab has changed.
    EXPECT_FLOAT_EQ(brightness(), before);
}

TEST_F(GalaxyWithService, ThePageSaysWhenNobodyAnswersAndComesAliveAgain) {
    const std::string notice = "No connection: wins don’t count for the war.";
    Open();
    EXPECT_FALSE(game.Shows(notice));
    // Kept from before the stop, since afterwards there is no service to ask for it.
    const int port = service->Port();
    service.reset();
    Refresh();
    EXPECT_TRUE(game.Shows(notice));
    // Counts down so that it ends at language 0, in which the notice is looked for again below.
    for (int language = 10; language >= 0; --language) {
        game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
        EXPECT_EQ(game.Misfits(), "") << language;
    }
    StartService(port);
    Refresh();
    EXPECT_FALSE(game.Shows(notice));
}

/// With one that says whatever the test wants.
class GalaxyByHearsay : public GalaxyPage {
protected:
    class Teller : public Endpoint {
    public:
        std::size_t LongestBody(const Question&) const override { return 0; }
        Answer Reply(const Question&) override {
            // Counted before the lock is awaited, so that questions held up by FallSilent() are
            // seen as well.
            ++questions;
            const std::scoped_lock lock(turn);
            return {Answer::Good, text};
        }
        /// For as long as the caller keeps the lock.
        std::unique_lock<std::mutex> FallSilent() { return std::unique_lock(turn); }
        // Takes the same mutex as FallSilent(), so a test has to release that lock first: one
        // thread must not lock a std::mutex twice.
        void Say(const std::string& words) {
            const std::scoped_lock lock(turn);
            text = words;
        }

        // Atomic because the server replies in another thread than the one in which the test reads
        // and resets it.
        std::atomic<int> questions = 0;

    private:
        std::mutex turn;
        std::string text;
    };

    void SetUp() override {
        GalaxyPage::SetUp();
        campaign = json::parse(std::ifstream(CONTENT_FOLDER "/galaxy.json"));
        campaign["version"] = 100;
        campaign["achievementId"] = 5;
        // The teller is told directly. The fixture's own Say() would also refresh, and the game
        // doesn't have the host yet.
        teller.Say(campaign.dump());
        Use(server.Port());
    }
    // Replaces the given keys and keeps the rest, also from earlier calls, so a test that sets a
    // winner has to take it back itself. A nested value is replaced as a whole.
    void Say(const json& changes) {
        campaign.update(changes);
        teller.Say(campaign.dump());
        Refresh();
    }

    // Declared before the server, which holds a pointer to it, and so destroyed after it.
    Teller teller;
    HttpServer server{{.port = 0}, {{"/Games/Api/galaxy2.php", &teller}}};
    json campaign;
};

// Three stages: the player earns the reward in campaign 100, the service moves on to 200 while the
// game is restarted, and the page must still settle the old campaign from what was saved. Joining
// then clears what belonged to that campaign and keeps the rest.
TEST_F(GalaxyByHearsay, WhoMissedTheEndStillTakesTheRewardAndJoinsTheNextCampaignWithNothing) {
    const std::string map = "GAL00005-0000-4000-8000-000000000001";
    Open();
    Say({{"bugsKilled", 48210}});
    game.Do([&] {
        AppSettings::instance->AddInfluencePoints(30);
        AppSettings::instance->SetLevelCompleted(map, "Normal");
    });
    game.Start();
    Use(server.Port());
    // It has other numbers, which don't count for the last one.
    campaign["minContribution"] = 1000;
    campaign["achievementId"] = 6;
    Say({{"version", 200}, {"bugsKilled", 0}});
    Open();
    EXPECT_TRUE(game.Shows("Your last war is over"));
    EXPECT_TRUE(game.Shows("48,210"));
    // The 30 that the last campaign asked for. With the new one's number it would read 30 / 1000.
    EXPECT_TRUE(game.Shows("30 / 30"));
    // Until the player joins, wins don't count for the new campaign.
    EXPECT_FALSE(game.Holds([] { return Galaxy().CountsInfluence(); }));
    game.Press("Ended/Claim");
    game.Press("Message/OK");
    EXPECT_FALSE(game.Shows("Take your reward")) << "it comes once";
    game.Press("Ended/Join");
    game.Do([&] {
        const AppSettings& settings = *AppSettings::instance;
        // The achievement must be the one of the campaign that was played, 5, and not the 6 that
        // the service names now.
        EXPECT_THAT(settings.acquiredAchievements, Contains(5));
        EXPECT_THAT(settings.acquiredAchievements, Not(Contains(6)));
        std::vector<int> newAvatars;
        Saved::Read(AppSettings::newAvatarsUnlocked, newAvatars);
        EXPECT_FALSE(newAvatars.empty()) << "its sign outlasts the game";
        EXPECT_EQ(settings.totalInfluencePoints, 0);
        // Joining forgets the win on the campaign's own map, while a level of the game stays won.
        EXPECT_THAT(settings.completedLevels, Contains("Refinery"));
        EXPECT_THAT(settings.completedLevels, Not(Contains(map)));
        EXPECT_TRUE(Galaxy().CountsInfluence());
    });
    EXPECT_FALSE(game.Shows("Your last war is over"));
}

TEST_F(GalaxyByHearsay, APlanetPromisesOnlyWhatAWinThereBrings) {
    const std::string over = "This war is over", alone = "No connection: wins don’t count for the war.";
    // Looks for the influence that the planet's page offers for a win.
    const auto promises = [&] { return game.Shows("+2"); };
    Open();
    game.Press("Signs/Marrow");
    game.Pass(0.1f);
    // A planet away from the front keeps its promise, as the player's influence grows there too;
    // only the war doesn't move.
    EXPECT_TRUE(game.Shows("Far from the front: wins pay, but don’t move the war."));
    EXPECT_TRUE(promises());
    game.Press("Head/Back");
    game.Press("Signs/Titan");
    game.Pass(0.1f);
    EXPECT_FALSE(game.Shows(over) || game.Shows(alone));
    EXPECT_TRUE(promises());
    // The button switches back and forth: the first press shows the gain multiplied by players,
    // the second the plain one.
    for (const char* promise : {"+2 × <icon=player>", "+2"}) {
        game.Press("Planet/Right/Others");
        game.Do([&] { EXPECT_EQ(FindFirst<CreateCoopGalaxyConquest>()->influence->Get(), promise); });
    }

    Say({{"winner", "Bugs"}});
    EXPECT_TRUE(game.Shows(over));
    EXPECT_FALSE(promises());
    // The winner has to be taken back, since the campaign keeps earlier changes. Otherwise the
    // next check couldn't tell a lost connection from a war that is over.
    Say({{"winner", ""}});
    EXPECT_FALSE(game.Shows(over));
    // Goes to the teller directly, as the fixture's Say() would send the whole campaign.
    teller.Say("");
    Refresh();
    EXPECT_TRUE(game.Shows(alone));
}

TEST_F(GalaxyByHearsay, ThePageAwaitsALateAnswerBeforeItAsksAgain) {
    Open();
    std::unique_lock silence = teller.FallSilent();
    // Set back only once the lock is held, so that no reply given before the silence is counted.
    teller.questions = answers = 0;
    // The reply is held back for all this time. A page that asked again without waiting for it
    // would bring the count above 1.
    game.Pass(25);
    silence.unlock();
    EXPECT_TRUE(game.Awaits([&] { return answers > 0; }));
    EXPECT_EQ(teller.questions, 1);
}

TEST_F(GalaxyByHearsay, ItsTextsFitInEveryLanguage) {
    // This changes only the test's copy; the teller hears of it with the first Say() in the loop.
    for (json& planet : campaign["planets"])
        planet["controlledBy"] = planet["planetId"] == 9 ? "Keltars" : "Contested";
    Open();
    for (int language = 0; language < 11; ++language) {
        // The end of a campaign has texts of its own.
        for (const char* winner : {"Bugs", ""}) {
            // The version rises with each language, to 103 at language 3, so that a player who
            // joined in the round before is behind again.
            Say({{"winner", winner}, {"version", 100 + language}});
            game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
            // Who was away during the end has yet to join.
            for (const bool hasJoined : {false, true}) {
                game.Do([&] {
                    AppSettings::instance->currentMissionsComplete = hasJoined ? 3 : 0;
                    // Saving the current campaign as the player's own is what makes the page treat
                    // them as joined.
                    if (hasJoined)
                        Galaxy().SaveCurrentGalaxyProgress();
                    MainMenuController::instance->OpenTab(MainMenuController::Section::Campaign, "Galaxy");
                });
                game.Pass(0.2f);
                EXPECT_EQ(game.Misfits(), "") << language << winner << hasJoined;
            }
        }
        for (const char* planet : {"Titan", "Umbra"}) {
            game.Press(std::string("Signs/") + planet);
            EXPECT_EQ(game.Misfits(), "") << language << planet;
            game.Press("Head/Back");
        }
    }
}

// The first visit leaves a state to compare with. After the restart five planets have holders set
// by the test, so the page opens with the changes on display, which have to fit as well.
TEST_F(GalaxyByHearsay, WhatHasChangedSinceTheLastVisitFitsForAFewSecondsToo) {
    Open();
    game.Start();
    Use(server.Port());
    const char* const holders[]{"Keltars", "Keltars", "Contested", "Contested", "Contested"};
    for (std::size_t planet = 0; planet < std::size(holders); ++planet)
        campaign["planets"][planet]["controlledBy"] = holders[planet];
    // No refresh is needed here, since Open() asks for the new state.
    teller.Say(campaign.dump());
    Open();
    for (int language = 0; language < 11; ++language) {
        game.Do([&] { LocalizationManager::instance->SetLanguage(language); });
        // Kept short so that all eleven languages pass in little more than a second, while the
        // changes may still be on show.
        game.Pass(0.1f);
        EXPECT_EQ(game.Misfits(), "") << language;
    }
    game.Pass(6);
    // By now the display has had over seven seconds to settle. A percentage can be looked for
    // although the game is still in the last language.
    EXPECT_TRUE(game.Shows("15%"));
}

// Each reply is the intact campaign with one to six wounds. Whatever the game makes of it, the
// player's wins must survive, and an intact reply must bring the page back.
TEST_F(GalaxyByHearsay, AThousandDamagedRepliesEraseNothing) {
    Open();
    // A fixed seed, so that a reply that fails comes again at the next run.
    std::mt19937 random(47);
    // Gives 0 to count - 1, so count must not be 0.
    const auto pick = [&](std::size_t count) {
        return std::uniform_int_distribution<std::size_t>(0, count - 1)(random);
    };
    // Values of wrong kinds and sizes, and also the name of a real level: where a mission's map
    // should stand, it could lead joining to erase a win that isn't the campaign's.
    const std::vector<std::string> words{"\"Refinery\"", "-1",      "1e300",      "null",     "[]",
                                         "{}",           "\"GAL\"", "4000000000", "\"<br>\"", "1"};
    const std::string sound = campaign.dump();
    for (int reply = 0; reply < 1000; ++reply) {
        std::string text = sound;
        for (std::size_t wounds = 1 + pick(6); wounds > 0; --wounds) {
            // A value is another one, or letters are.
            const std::size_t place = text.find(':', pick(text.size()));
            // The value is taken to reach from the colon to the next comma or brace, so
            // "version":100, can become "version":null, here. Of a list only the beginning is
            // replaced, which damages the structure too.
            const std::size_t end = place == std::string::npos ? place : text.find_first_of(",}", place);
            // Every fourth reply gets single bytes changed instead of values. So does a wound that
            // found no colon or no end after its random starting place.
            if (end != std::string::npos && reply % 4 > 0)
                text.replace(place + 1, end - place - 1, words[pick(words.size())]);
            else
                text[pick(text.size())] = static_cast<char>(pick(256));
        }
        teller.Say(text);
        Refresh();
        // Joining is what erases wins, so it is tried on damaged campaigns too: at replies 0, 50
        // and so on up to 950, twenty times.
        if (reply % 50 == 0)
            game.Do([] { Galaxy().JoinNewCampaign(); });
    }
    game.Do([] {
        // The wins on Titan from SetUp() must all still be there.
        EXPECT_TRUE(AppSettings::instance->completedLevels.size() >= 4);
        EXPECT_EQ(AppSettings::CompletedDifficulty("Refinery"), "Normal");
    });
    // Changes nothing in the campaign, which the damage never touched, and so sends it whole
    // again.
    Say(json::object());
    EXPECT_TRUE(game.Shows("Day 1"));
}

}  // namespace

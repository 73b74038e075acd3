/*
 * Tries the rules of the war on a small campaign of three planets, and then on the one that comes
 * with the game. The fixture calls `War` directly and hands it the time with each call, so that
 * days pass by adding to `now`. Its helpers report wins and read the JSON that the games would
 * get; most tests compare the bar of a planet before and after. Plan and database lie in a
 * temporary folder of each test.
 */
#include "server/web/galaxy/War.h"

#include <gmock/gmock.h>

#include <array>
#include <fstream>
#include <random>

#include "engine/data/TemporaryFolder.h"
#include "server/web/galaxy/TestFront.h"

namespace {

constexpr double Day = 86400, Minute = 60;

/// Home, Near and Far lie in a row; Far is the homeworld of the Bugs.
constexpr const char* Plan = R"({
    "achievementIds": [4, 5],
    "planets": [
        {"planetId": 9, "name": "Home", "controlledBy": "Keltars", "homeworld": true},
        {"planetId": 1, "name": "Near", "controlledBy": "Bugs", "missions": [{"official": true, "sceneName": "Desert"}]},
        {"planetId": 2, "name": "Far", "controlledBy": "Bugs", "homeworld": true, "missions": [{"mapId": "GAL2"}]}
    ],
    "links": [{"planet1Id": 9, "planet2Id": 1}, {"planet1Id": 1, "planet2Id": 2}]
})";

class WarForGalaxy : public testing::Test {
protected:
    // The members are built before this body runs, so the war exists before its plan is written.
    explicit WarForGalaxy(const std::string& plan = Plan) { std::ofstream(PlanPath()) << plan; }

    // Each win brings 30 kills. Without an address the player has one of their own, and so counts
    // as a household.
    void Report(const std::string& level, const std::string& difficulty, int player, int address = -1) {
        war.Count({{level, difficulty, 30, 2},
                   "key of player " + std::to_string(player),
                   "address " + std::to_string(address < 0 ? player : address)},
                  now);
    }
    // Player 0 wins, and three minutes pass, which is long enough for the next win of the same
    // player to count.
    void Win(const std::string& level, const std::string& difficulty = "Normal") {
        Report(level, difficulty, 0);
        now += 3 * Minute;
    }
    nlohmann::json Galaxy() { return nlohmann::json::parse(war.Galaxy(now)); }
    nlohmann::json Battles() { return nlohmann::json::parse(war.Battles(now)); }
    nlohmann::json Planet(const std::string& name) {
        const nlohmann::json galaxy = Galaxy();
        // The name has to be in the plan, for the result of the search is used unchecked.
        return *std::ranges::find_if(galaxy["planets"], [&](const auto& one) { return one["name"] == name; });
    }
    /// "Contested 2/5".
    std::string Bar(const std::string& name) {
        // The second entry of `influence` holds the points of the players, and `controlledWith`
        // those that the planet costs.
        const nlohmann::json planet = Planet(name);
        return planet["controlledBy"].get<std::string>() + " " + planet["influence"][1]["influence"].dump() +
               "/" + planet["controlledWith"].dump();
    }
    std::string PlanPath() const { return folder.Path() + "/galaxy.json"; }

    double firstDay = 20'000 * Day, now = firstDay;
    TemporaryFolder folder;
    PublishedFile plan{PlanPath(), &War::Check};
    Database database{folder.Path() + "/web.sqlite"};
    War war{database, plan, Day};
};

// For a single player Near costs 5 points, and the wins bring 2 for Normal, 3 for Hard and 1 for
// Easy: 2 + 3 takes it, and opens the lane to Far.
TEST_F(WarForGalaxy, ThreeWinsOfOnePlayerTakeAPlanet) {
    EXPECT_EQ(Bar("Near"), "Bugs 0/5");
    Win("GAL2");
    EXPECT_EQ(Bar("Far"), "Bugs 0/15") << "no lane leads there yet";
    Win("Desert");
    EXPECT_EQ(Bar("Near"), "Contested 2/5");
    Win("Desert", "Hard");
    EXPECT_EQ(Bar("Near"), "Keltars 5/5");
    Win("GAL2", "Easy");
    EXPECT_EQ(Bar("Far"), "Contested 1/15");
    // Four wins of 30 kills. The first is among them, though it moved no planet.
    EXPECT_EQ(Galaxy()["bugsKilled"], 120);

    // A second war on the same database has to tell the same, so nothing that the games see may
    // live in memory alone.
    War restarted(database, plan, Day);
    EXPECT_EQ(restarted.Galaxy(now), war.Galaxy(now));
}

// Quarry is on no planet of the plan, and "Custom" is no difficulty of the war; neither adds even
// its kills.
TEST_F(WarForGalaxy, WhatIsNoWinOfTheWarMovesNothing) {
    Win("Quarry");
    Win("Desert", "Custom");
    EXPECT_EQ(Galaxy()["bugsKilled"], 0);
    Win("Desert");
    // `Win` has added three minutes, so this leaves one between the two wins.
    now -= 2 * Minute;
    Win("Desert");
    EXPECT_EQ(Bar("Near"), "Contested 2/5") << "the second came too soon";
}

// The price rises from 5 to 40, as for eight players, and not to 250 as for fifty.
TEST_F(WarForGalaxy, FiftyForgersOfOneAddressWeighAsEight) {
    for (int forger = 0; forger < 50; ++forger)
        Report("Desert", "Easy", forger, 1);
    EXPECT_EQ(Bar("Near"), "Contested 22/40")
        << "0.54 of it: a point each, at the price for so many as there were";
    // There are 480 rounds of 50 reports in the day, 24,000 in all, of which no more than 80 may
    // count.
    for (; now < firstDay + Day; now += 3 * Minute)
        for (int forger = 0; forger < 50; ++forger)
            Report("Desert", "Easy", forger, 1);
    EXPECT_LE(Galaxy()["bugsKilled"], 30 * 8 * 10) << "what eight eager players can do";
}

TEST_F(WarForGalaxy, WhereSeveralHouseholdsFightNoneTakesAPlanetInADay) {
    // For half a day eight keys of one address report the hardest win every three minutes, which
    // makes 240 rounds.
    const auto forge = [&] {
        for (const double end = now + Day / 2; now < end; now += 3 * Minute)
            for (int forger = 100; forger < 108; ++forger)
                Report("Desert", "Insane", forger, 100);
    };
    for (int home = 1; home <= 2; ++home)
        Report("Desert", "Easy", home);
    forge();
    EXPECT_EQ(Planet("Near")["controlledBy"], "Contested");
    const double bar = Planet("Near")["influence"][1]["influence"], price = Planet("Near")["controlledWith"];
    EXPECT_LT(bar / price, 0.75) << "a third, beside the others' wins";

    // Five friends behind one router have the war to themselves, but for one elsewhere.
    now += 20 * Day;
    // Without these rows a new campaign begins, and the households that fought before no longer
    // weigh in it.
    database.Run("DELETE FROM war");
    database.Run("DELETE FROM households");
    // One win from elsewhere must not bring the friends under the limit that has just held the
    // forgers.
    Report("Desert", "Easy", 1);
    for (int match = 0; match < 4; ++match, now += 20 * Minute)
        for (int friends = 10; friends < 15; ++friends)
            Report("Desert", "Normal", friends, 10);
    EXPECT_EQ(Planet("Near")["controlledBy"], "Keltars");
}

TEST_F(WarForGalaxy, AnAttackThatNobodyRepelsCostsHalfTheBar) {
    for (int day = 1; day <= 2; ++day, now += Day) {
        EXPECT_EQ(Battles().size(), 0);
        Win("Desert", "Insane");
    }
    // Goes back to three minutes after the second win, as the loop has added a day since. The
    // attack is there by then.
    now -= Day;
    const nlohmann::json battle = Battles().at(0);
    EXPECT_EQ(battle["sceneName"], "Desert");
    EXPECT_EQ(battle["planetId"], 1);
    // Asks once a minute, as a game would whose player is there to fight.
    const auto pass = [&](int minutes) {
        for (const double end = now + minutes * Minute; now < end; now += Minute)
            Battles();
    };
    // 60 and 59 watched minutes are 119, and the ten hours between them, in which nobody asks, do
    // not count. Two more make 121, and the attack, which lasts two hours, is over.
    pass(60);
    now += 10 * 60 * Minute;
    pass(59);
    EXPECT_EQ(Battles().size(), 1) << "it goes on only while somebody is there";
    pass(2);
    EXPECT_EQ(Battles().size(), 0);
    // Half of 5 is 2.5, which is shown as 3.
    EXPECT_EQ(Bar("Near"), "Contested 3/5");
}

// Home gets a mission here, without which there would be nothing to attack. Four days of wins are
// more than the two after which Near is attacked in the other tests.
TEST_F(WarForGalaxy, OurHomeIsNeverAttacked) {
    nlohmann::json changed = nlohmann::json::parse(Plan);
    changed["planets"][0]["missions"] = {{{"official", true}, {"sceneName", "Frontier"}}};
    std::ofstream(PlanPath()) << changed;
    for (int day = 1; day <= 4; ++day, now += Day) {
        Win("Frontier");
        EXPECT_EQ(Battles().size(), 0);
    }
}

TEST_F(WarForGalaxy, OneWinRepelsAnAttack) {
    for (int day = 1; day <= 2; ++day, now += Day)
        Win("Desert", "Insane");
    now -= Day;
    const std::string difficulty = Battles().at(0)["difficulty"];
    // Takes a difficulty that is surely not the one of the attack, whichever that is.
    Win("Desert", difficulty == "Easy" ? "Hard" : "Easy");
    EXPECT_EQ(Battles().size(), 1) << "it goes by difficulty";
    Report("Desert", difficulty, 1);
    EXPECT_EQ(Battles().size(), 0);
    const std::string before = Bar("Far");
    // The attack is over by now, at the same moment, and the win of the second player still has to
    // show.
    Report("Desert", difficulty, 2);
    EXPECT_NE(Bar("Far"), before) << "this player has fought beside that one";
    now += Day / 2;
    EXPECT_EQ(Planet("Near")["controlledBy"], "Keltars");
}

// A day counts when a win of the war falls on it. The 60 days of silence therefore leave the
// campaign at its first day, and the next win makes it the second.
TEST_F(WarForGalaxy, DaysOnWhichNobodyWinsDoNotCount) {
    Win("Desert");
    now += 60 * Day;
    EXPECT_EQ(Galaxy()["day"], 1);
    Win("Desert", "Easy");
    EXPECT_EQ(Galaxy()["day"], 2);
    // Near stays short of its price, so the wins on Far move no planet, but they make their days
    // count. The Bugs win once the 28th day has passed.
    for (int day = 3; day <= 28; ++day) {
        now += Day;
        Win("Quarry");
        Win("GAL2", "Easy");
        EXPECT_EQ(Galaxy()["winner"], "");
    }
    now += Day;
    EXPECT_EQ(Galaxy()["winner"], "Bugs");
}

TEST_F(WarForGalaxy, TheNextCampaignBeginsADayAfterTheEnd) {
    // This one win has to take Near, since those that follow are all on Far.
    Win("Desert", "Insane");
    while (Galaxy()["winner"] == "")
        Win("GAL2", "Insane");
    const nlohmann::json ended = Galaxy();
    EXPECT_EQ(ended["winner"], "Keltars");
    EXPECT_THAT(ended["nextCampaign"].get<std::string>(), testing::MatchesRegex("20..-..-..T..:..:..Z"));
    EXPECT_EQ(ended["achievementId"], 4);
    // Between two campaigns a win changes nothing, not even the kills.
    Win("Desert");
    EXPECT_EQ(Galaxy(), ended);

    now += Day;
    EXPECT_EQ(Bar("Near"), "Bugs 0/5");
    // The version goes on growing across campaigns, while the achievements follow the list of the
    // plan: 4, then 5.
    EXPECT_GT(Galaxy()["version"], ended["version"]);
    EXPECT_EQ(Galaxy()["achievementId"], 5);
}

TEST_F(WarForGalaxy, GoesOnWhenTheClockWasWrongBeforeARestart) {
    // Starts another war on the same database and tells whether a win of 30 kills counts there at
    // the present time.
    const auto winAfterRestart = [&] {
        War restarted(database, plan, Day);
        const auto bugsKilled = [&] { return nlohmann::json::parse(restarted.Galaxy(now))["bugsKilled"]; };
        const int before = bugsKilled();
        restarted.Count({{"Desert", "Normal", 30, 2}, "key of player 0", "address 0"}, now);
        return bugsKilled() == before + 30;
    };
    Win("Desert", "Insane");
    // The stored win now lies a day in the future, and must not keep the player from the next one.
    now -= Day;
    EXPECT_TRUE(winAfterRestart());
    while (Galaxy()["winner"] == "")
        Win("GAL2", "Insane");
    // The end of the campaign lies 100 days ahead of the clock. The pause has to be measured from
    // the new time, or the next campaign would begin only after 101 days.
    now -= 100 * Day;
    EXPECT_FALSE(winAfterRestart()) << "the next campaign begins a day later";
    now += Day;
    EXPECT_TRUE(winAfterRestart());
}

TEST_F(WarForGalaxy, AFaultyPlanChangesNothing) {
    Win("Desert");
    // The lane leads to planet 7, which the file lacks, so reading it throws and the plan before
    // it stays in force.
    std::ofstream(PlanPath())
        << R"({"planets": [{"planetId": 1, "name": "Near"}], "links": [{"planet1Id": 1, "planet2Id": 7}]})";
    now += 2 * Minute;
    EXPECT_EQ(Bar("Near"), "Contested 2/5");
    // This one is valid, and replaces the plan in the middle of the campaign. The points of Near
    // go with their planet.
    std::ofstream(PlanPath()) << R"({"planets": [{"planetId": 5, "name": "Other"}]})";
    now += 2 * Minute;
    EXPECT_EQ(Galaxy()["planets"].size(), 1) << "without the planet that was fought for";
}

/// The campaign that comes with the game.
class PublishedWar : public WarForGalaxy {
protected:
    PublishedWar() : WarForGalaxy(Published()) {}

    /// The day on which Umbra falls, or 0 if the Bugs win. Players come in the evening, repel most attacks,
    /// and else fight at the front.
    int DayOfVictory(int players, double winsOfDay) {
        // The seed is the number of players, so that a run can be repeated with the same library.
        std::mt19937 random(static_cast<unsigned>(players));
        std::discrete_distribution<std::size_t> difficulties{20, 50, 20, 10};
        std::bernoulli_distribution repels(0.6);
        const int wins = static_cast<int>(players * winsOfDay);
        for (int day = 0;; ++day)
            for (int win = 0; win < wins; ++win) {
                // Wins come half an hour apart, or closer when there are more than 48 a day, so
                // that they still fit into it. Five players with 1.5 wins each make 7 wins, and
                // players 0 and 1 fight twice.
                now = firstDay + day * Day + win * std::min(Day / wins, 30 * Minute);
                const nlohmann::json galaxy = Galaxy(), attacks = Battles();
                const bool isAttacked = !attacks.empty() && repels(random);
                Report(isAttacked ? TestFront::LevelOf(attacks[0]) : TestFront::Level(galaxy),
                       isAttacked ? attacks[0]["difficulty"].get<std::string>()
                                  : std::array{"Easy", "Normal", "Hard", "Insane"}[difficulties(random)],
                       win % players);
                if (const nlohmann::json end = Galaxy(); end["winner"] != "")
                    return end["winner"] == "Keltars" ? end["day"].get<int>() : 0;
            }
    }

private:
    static std::string Published() {
        std::ifstream file(CONTENT_FOLDER "/galaxy.json");
        return {std::istreambuf_iterator(file), {}};
    }
};

// Scenes have no record to compare with, so for them the mode alone is checked. For maps, title
// and mode have to agree with the map's own record.
TEST_F(PublishedWar, TellsOfEachMissionWhatAnAttackOnItShows) {
    for (const WarPlan::Planet& planet : WarPlan::Read(plan.Get()).planets)
        for (const WarPlan::Mission& mission : planet.missions) {
            EXPECT_NE(mission.mode, "") << mission.level;
            if (!mission.isMap)
                continue;
            std::ifstream record(CONTENT_FOLDER "/maps/" + mission.level + "/" + mission.level + ".txt");
            const nlohmann::json map = nlohmann::json::parse(record);
            EXPECT_EQ(mission.title, map["title"].get<std::string>());
            EXPECT_EQ(mission.mode, map["mainGameMode"].get<std::string>());
        }
}

TEST_F(PublishedWar, IsWonWithinThreeWeeksByOneOrByMany) {
    for (const auto& [players, wins] : {std::pair(1, 2.0), std::pair(5, 1.5), std::pair(25, 1.5)}) {
        EXPECT_THAT(DayOfVictory(players, wins), testing::AllOf(testing::Ge(7), testing::Le(20)))
            << players << " players";
        // The next group begins with a new campaign, and 100 days later, so that time never runs
        // backwards in the database.
        database.Run("DELETE FROM war");
        firstDay += 100 * Day;
    }
}

}  // namespace

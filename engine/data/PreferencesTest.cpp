/*
 * Runs Preferences against real files in a temporary folder. A test plays several runs of the game
 * by opening the same folder again and again; each object saves in its destructor, so even a
 * passing Open() can change the files for the next. Damaged files, blocked paths and killed
 * processes show what survives, and the reports gathered in `problems` show what the player would
 * be told.
 */
#include "engine/data/Preferences.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <limits>
#include <thread>

#include "engine/data/DataFolder.h"
#include "engine/data/TemporaryFolder.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class PreferencesTest : public testing::Test {
protected:
    // The result is built in place at the caller, since Preferences can't be copied. It refers to
    // this fixture and must not outlive it.
    Preferences Open() {
        return Preferences(folder, [this](const std::string& problem) { problems.push_back(problem); });
    }

    // Declared before the folder, which needs its path, and so removed after it.
    TemporaryFolder place;
    DataFolder folder{place.Path() + "/data"};
    std::vector<std::string> problems;
};

TEST_F(PreferencesTest, KeepValuesAndTheirTypesBetweenRuns) {
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    {
        Preferences preferences = Open();
        preferences.SetInt("Level", -7);
        preferences.SetFloat("Volume", 0.1f);
        // A whole number set as a float must come back as a float, which its section in the file
        // ensures.
        preferences.SetFloat("Whole", 2);
        // JSON has no number for infinity, so this checks that the float type finds a form that
        // can be read back.
        preferences.SetFloat("Range", Infinity);
        preferences.SetText("Name", "Zoë \"Z\"\n");
        preferences.SetText("Slot", "");
        // The second value has another type and must replace the first, not stand beside it in
        // another section.
        preferences.SetText("Changed", "text first");
        preferences.SetInt("Changed", 3);
        preferences.SetInt("Deleted", 1);
        preferences.Delete("Deleted");
    }
    Preferences preferences = Open();
    EXPECT_EQ(preferences.GetInt("Level"), -7);
    EXPECT_EQ(preferences.GetFloat("Volume"), 0.1f);
    EXPECT_EQ(preferences.GetFloat("Whole"), 2);
    EXPECT_EQ(preferences.GetFloat("Range"), Infinity);
    EXPECT_EQ(preferences.GetText("Name"), "Zoë \"Z\"\n");
    EXPECT_EQ(preferences.GetInt("Changed"), 3);

    EXPECT_TRUE(preferences.Has("Slot"));
    // An empty text is a value, so the replacement isn't used.
    EXPECT_EQ(preferences.GetText("Slot", "pistol"), "");
    EXPECT_FALSE(preferences.Has("Deleted"));
    EXPECT_EQ(preferences.GetInt("Deleted", 5), 5);
    // A value of another type is not the missing one.
    EXPECT_EQ(preferences.GetInt("Whole", 5), 0);
    EXPECT_EQ(preferences.GetText("Level", "x"), "");

    preferences.DeleteAll();
    preferences.Save();
    EXPECT_FALSE(Open().Has("Level"));
    EXPECT_THAT(problems, IsEmpty());
}

TEST_F(PreferencesTest, ADamagedFileIsKeptAndTheOneFromBeforeTaken) {
    // In turn: an empty file, one cut short, a list instead of an object, one without two of its
    // sections, and one whose section is no object. Each counts as unreadable as a whole.
    const std::vector<std::string> damaged{"", "{\"ints\": {\"Level\": 1", "[]", "{\"ints\": {}}",
                                           R"({"ints": 3, "floats": {}, "texts": {}})"};
    for (const std::string& content : damaged) {
        problems.clear();
        folder.Write("preferences.json", content);
        // Without this, the file left by the previous round would be taken and the state would not
        // be Lost.
        std::filesystem::remove(folder.PathOf("preferences.before.json"));
        {
            Preferences preferences = Open();
            EXPECT_EQ(preferences.StateAtStart(), Preferences::State::Lost) << content;
            EXPECT_FALSE(preferences.Has("Level"));
            preferences.SetInt("Level", 2);
            preferences.Save();
            // Saved by the destructor. The file then holds 3 and the one from before holds 2,
            // which the checks below rely on.
            preferences.SetInt("Level", 3);
        }
        EXPECT_EQ(Open().GetInt("Level"), 3) << content;
        folder.Write("preferences.json", content);
        // Taking the older value also marks a change, so this object writes a good file as it
        // goes. That is why the next one finds everything whole.
        EXPECT_EQ(Open().GetInt("Level"), 2) << content;
        EXPECT_EQ(Open().StateAtStart(), Preferences::State::Whole);
        // As after a kill before the first save.
        folder.Delete("preferences.json");
        EXPECT_EQ(Open().StateAtStart(), Preferences::State::FromBefore);
        EXPECT_THAT(problems, ElementsAre(HasSubstr("start anew"), HasSubstr("before"), HasSubstr("before")));
    }
    // Every damaged text must still be found under some name, although later rounds damaged the
    // file again.
    std::vector<std::string> kept;
    for (const std::string& name : folder.List())
        kept.push_back(folder.Read(name));
    for (const std::string& content : damaged)
        EXPECT_THAT(kept, Contains(content));
}

TEST_F(PreferencesTest, AValueThatMakesNoSenseCostsNoOther) {
    // Four values are wrong: text for a whole number, a number too large for an int, a list for a
    // float and a number for a text.
    folder.Write("preferences.json", R"({"ints": {"Level": "high", "Rank": 4, "Wide": 99999999999},
                                         "floats": {"Volume": 0.5, "Turn": []}, "texts": {"Name": "Ann", "Hat": 3}})");
    {
        const Preferences preferences = Open();
        EXPECT_EQ(preferences.StateAtStart(), Preferences::State::WithoutSomeValues);
        EXPECT_EQ(preferences.GetInt("Rank"), 4);
        EXPECT_EQ(preferences.GetFloat("Volume"), 0.5f);
        EXPECT_EQ(preferences.GetText("Name"), "Ann");
        for (const char* odd : {"Level", "Wide", "Turn", "Hat"})
            EXPECT_FALSE(preferences.Has(odd)) << odd;
    }
    // The first object has written the file anew without the odd values, so nothing is left to
    // report.
    EXPECT_EQ(Open().StateAtStart(), Preferences::State::Whole);
    EXPECT_THAT(folder.Read("preferences.damaged-1.json"), HasSubstr("high"));
    // All odd values share one report, from the first in "ints" to the last in "texts".
    EXPECT_THAT(problems, ElementsAre(AllOf(HasSubstr("Level"), HasSubstr("Hat"))));
}

TEST_F(PreferencesTest, WhatIsSavedBesideTheGameIsNeitherLostNorOvertaken) {
    for (int round = 1; round <= 20; ++round) {
        {
            Preferences preferences = Open();
            // Many of these calls find a write under way and do nothing. The destructor must then
            // save what is left: in round 1 the last Level is 1000 + 7 - 1 = 1006.
            for (int change = 0; change < round * 7; ++change) {
                preferences.SetInt("Level", round * 1000 + change);
                preferences.SetInt("Value " + std::to_string(change), round);
                preferences.SaveAside();
            }
        }
        EXPECT_EQ(Open().GetInt("Level"), round * 1000 + round * 7 - 1);
        EXPECT_EQ(Open().GetInt("Value 0"), round);
    }
    Preferences preferences = Open();
    preferences.SetInt("Level", 1);
    preferences.SaveAside();
    preferences.SetInt("Level", 2);
    // Save has to wait for the write begun above, or the 1 could reach the disk after the 2.
    preferences.Save();
    EXPECT_EQ(Open().GetInt("Level"), 2);

    // What could not be written is tried again.
    std::filesystem::remove_all(folder.PathOf("preferences.before.json"));
    // A folder now has the name under which the last file would be kept, so writing fails.
    folder.Write("preferences.before.json/in the way", "");
    preferences.SetInt("Level", 3);
    // A failure in the other thread shows only in a later call, after the write has ended, hence
    // many calls with short pauses.
    const auto saveOften = [&] {
        for (int tries = 0; tries < 200; ++tries) {
            preferences.SaveAside();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };
    EXPECT_ANY_THROW(saveOften());
    EXPECT_TRUE(folder.HasFailed());
    folder.Delete("preferences.before.json");
    EXPECT_NO_THROW(saveOften());
    EXPECT_EQ(Open().GetInt("Level"), 3);
    EXPECT_THAT(problems, IsEmpty());
}

// A child process saves without end and is killed at a different moment in each round. All names
// get the same number in a version, so a file that mixed two versions would show different
// numbers.
TEST_F(PreferencesTest, AreWholeWheneverTheGameIsKilled) {
    constexpr int Names = 300;
    const auto save = [](Preferences& preferences, int version) {
        for (int name = 0; name < Names; ++name)
            preferences.SetInt("Value " + std::to_string(name), version);
        // Odd versions are saved in this thread and even ones in another, so the kill can hit
        // either way.
        version % 2 ? preferences.Save() : preferences.SaveAside();
    };
    for (int round = 0, last = 0; round < 40; ++round) {
        const pid_t game = fork();
        if (game == 0) {
            Preferences preferences = Open();
            for (int version = last + 1;; ++version)
                save(preferences, version);
        }
        // From 8 milliseconds in the first round to about 20 in the last, to hit different steps
        // of a save.
        std::this_thread::sleep_for(std::chrono::microseconds(8'000 + round * 313));
        kill(game, SIGKILL);
        // The child must be gone before its files are opened here.
        waitpid(game, nullptr, 0);
        Preferences preferences = Open();
        // It is 0 if no save was finished yet, which fits `last` at the start.
        const int version = preferences.GetInt("Value 0");
        EXPECT_GE(version, last);
        EXPECT_EQ(preferences.GetInt("Value " + std::to_string(Names - 1)), version);
        last = version;
    }
    EXPECT_THAT(problems, IsEmpty());
}

TEST_F(PreferencesTest, ReportWhatCannotBeSaved) {
    {
        Preferences preferences = Open();
        preferences.SetInt("Level", 2);
        std::filesystem::remove_all(place.Path());
        // A file now stands where the data folder was, so nothing can be written inside it.
        DataFolder(place.Path()).Write("data", "a file where the folder was");
        // Save throws and reports nothing itself. The change stays marked, so the destructor tries
        // again, and its failure makes the one report below.
        EXPECT_ANY_THROW(preferences.Save());
    }
    EXPECT_THAT(problems, ElementsAre(HasSubstr("not saved")));
}

}  // namespace

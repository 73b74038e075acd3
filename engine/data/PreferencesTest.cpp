#include "engine/data/Preferences.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <limits>

#include "engine/data/DataFolder.h"
#include "engine/data/TemporaryFolder.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class PreferencesTest : public testing::Test {
protected:
    Preferences Open() {
        return Preferences(folder, [this](const std::string& problem) { problems.push_back(problem); });
    }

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
        preferences.SetFloat("Whole", 2);
        preferences.SetFloat("Range", Infinity);
        preferences.SetText("Name", "Zoë \"Z\"\n");
        preferences.SetText("Slot", "");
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

TEST_F(PreferencesTest, StartAnewFromADamagedFileAndKeepIt) {
    const std::vector<std::string> damaged{"", "{\"ints\": {\"Level\": 1", "[]", "{\"ints\": {}}",
                                           R"({"ints": {"Level": "high"}, "floats": {}, "texts": {}})"};
    for (const std::string& content : damaged) {
        problems.clear();
        folder.Write("preferences.json", content);
        {
            Preferences preferences = Open();
            EXPECT_THAT(problems, ElementsAre(HasSubstr("damaged"))) << content;
            EXPECT_FALSE(preferences.Has("Level"));
            EXPECT_EQ(folder.Read("preferences.json"), content);
            preferences.SetInt("Level", 2);
        }
        EXPECT_EQ(Open().GetInt("Level"), 2) << content;
        EXPECT_EQ(problems.size(), 1u);
    }
    std::vector<std::string> kept;
    for (const std::string& name : folder.List())
        kept.push_back(folder.Read(name));
    for (const std::string& content : damaged)
        EXPECT_THAT(kept, Contains(content));
}

TEST_F(PreferencesTest, ReportWhatCannotBeSaved) {
    {
        Preferences preferences = Open();
        preferences.SetInt("Level", 2);
        std::filesystem::remove_all(place.Path());
        DataFolder(place.Path()).Write("data", "a file where the folder was");
        EXPECT_ANY_THROW(preferences.Save());
    }
    EXPECT_THAT(problems, ElementsAre(HasSubstr("not saved")));
}

}  // namespace

/*
 * Puts progress records through a started game and looks at what ends up in settings, preferences
 * and files. The tests cover the way there and back, points that belong to a campaign, records
 * with odd entries and files that are no record. Preferences are read by their literal keys, so
 * the tests also hold those keys fixed. Work on the game happens inside Do, and a second Start
 * stands for the next run.
 */
#include <gmock/gmock.h>

#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/menu/saving/SaveGameController.h"
#include "game/testing/StartedGame.h"

using testing::ElementsAre;

namespace {

// Written in exactly the order and spacing that ToJSON produces, because the first test compares
// whole texts. Each field but the last two differs from its default, so a forgotten one shows up
// as a difference.
const std::string Everything =
    R"({"expPoints":9000,"totalMinerals":2,"totalResearchPoints":3,"totalInfluencePoints":4,)"
    R"("avatarPrefabName":"Android","avatarHeadSkinName":"Head","avatarBodySkinName":"Body",)"
    R"("unlockedLevels":["Protect"],"unlockedWeapons":["Multi","AK9"],"completedLevels":["Refinery_Hard","a-map_Easy"],)"
    R"("loadoutList":[{"position":"Back","itemId":"AK9"},{"position":"Special","itemId":"Multi"}],)"
    R"("favouriteMaps":["a-map"],"shownNotifications":["a","b"],"unlockedTech":[0,14],"researchStartDay":"today",)"
    R"("lastResearchId":5,"availableThemes":[1,2],"introCompleted":true,"acquiredAchievements":[6],"paidPlanets":[1,5],)"
    R"("planetsPaidInFull":[1],"influenceCampaign":0,"influenceService":""})";

// The record is emptied first, since Gather keeps an introCompleted that is already true. What
// comes out therefore stems from settings and preferences alone.
std::string Gathered() {
    SaveGameController::instance->savedGame = {};
    SaveGameController::instance->Gather();
    return SavedProgress::ToJSON(SaveGameController::instance->savedGame);
}

TEST(SavedProgress, ComesOutAsItWentInAndOutlastsTheRun) {
    StartedGame game;
    game.Start();
    game.Do([] {
        SavedProgress::WriteDataToFile(Everything);
        SaveGameController::instance->ReadDataFromFile();
        // Equal text means that each field was both applied and gathered again.
        EXPECT_EQ(Gathered(), Everything);
    });

    // The second run has only what was stored, so a value that reached the settings but not the
    // preferences is missed here.
    game.Start();
    game.Do([] {
        const Preferences& preferences = Game::Current()->preferences;
        // Lists are stored with a comma after each entry, the last included. The completed map
        // shows the split at the underscore: its key has the bare name, its value the difficulty
        // too.
        for (const auto& [key, text] : std::map<std::string, std::string>{{"FavouriteMaps", "a-map,"},
                                                                          {"UnlockedTech", "0,14,"},
                                                                          {"Protectunlocked", "Protect"},
                                                                          {"a-mapcompleted", "a-map_Easy"},
                                                                          {"Back1", "AK9"},
                                                                          {"AK9", "AK9"},
                                                                          {"AvatarHead", "Head"}})
            EXPECT_EQ(preferences.GetText(key), text);
        EXPECT_EQ(AppSettings::instance->totalExpPoints, 9000);
        EXPECT_EQ(AppSettings::instance->totalInfluencePoints, 4);
        EXPECT_THAT(AppSettings::instance->acquiredAchievements, ElementsAre(6));
    });
}

// Follows 30 points of campaign 1 through a backup: they must not leak into campaign 2, must wait
// on an installation that has joined nothing, and must not be counted twice.
TEST(SavedProgress, InfluenceCountsInItsCampaignAlone) {
    StartedGame game;
    game.Start();
    game.Do([] {
        AppSettings& settings = *AppSettings::instance;
        SaveGameController& saving = *SaveGameController::instance;
        JoinedCampaign& joined = GalaxyGameController::instance->joined;
        GalaxyConfiguration first, second;
        first.version = 1;
        second.version = 2;

        joined.Keep(first, "here");
        settings.AddInfluencePoints(30);
        saving.Gather();
        joined.Join(second, "here");
        settings.AddInfluencePoints(5);
        // The record holds 30 for campaign 1 while campaign 2 is joined, so the 5 on show stay 5
        // and the 30 wait until the first is joined again.
        saving.Apply();
        EXPECT_EQ(settings.totalInfluencePoints, 5);
        joined.Join(first, "here");
        EXPECT_EQ(settings.totalInfluencePoints, 30);

        // Another installation, whose player has yet to look at the war.
        joined = {};
        settings.totalInfluencePoints = 0;
        // With no campaign joined the 30 are kept but not shown, so the total stays 0.
        saving.Apply();
        EXPECT_EQ(settings.totalInfluencePoints, 0);
        settings.AddInfluencePoints(4);
        // The 4 new points join the 30 that wait, which makes 34. The second round proves that
        // gathering and applying again doesn't add the 4 once more.
        for (int time = 0; time < 2; ++time) {
            saving.Gather();
            EXPECT_EQ(saving.savedGame.totalInfluencePoints, 34) << "it takes the place of the other backup";
            EXPECT_EQ(saving.savedGame.influenceCampaign, 1);
            EXPECT_EQ(saving.savedGame.influenceService, "here");
            saving.Apply();
        }
        joined.Keep(first, "here");
        EXPECT_EQ(settings.totalInfluencePoints, 34);

        // Campaign 0 stands for any, so the 7 replace the 34 at once.
        saving.savedGame = {.totalInfluencePoints = 7};
        saving.Apply();
        EXPECT_EQ(settings.totalInfluencePoints, 7) << "older backups name none";
    });
}

TEST(SavedProgress, OddEntriesLandWhereTheyDoNoHarm) {
    StartedGame game;
    game.Start();
    game.Do([] {
        Preferences& preferences = Game::Current()->preferences;
        // The record below says nothing of the intro, and applying it must not take this away.
        preferences.SetInt("IntroMissionCompleted", 1);
        // Known keys make this a record in spite of the unknown one. The nulls and the text among
        // the numbers are weeded out, "back" isn't spelt like the position "Back", and the weapon
        // id is the key of another preference.
        SaveGameController::instance->savedGame = SavedProgress::LoadFromJSON(R"({
            "fromTheFuture": 1, "favouriteMaps": null, "avatarPrefabName": null, "unlockedTech": [3, "x", null, 4],
            "completedLevels": ["a_b_Hard", "plain"], "unlockedWeapons": ["PlayerName"],
            "loadoutList": [{"position": "back", "itemId": "AK4"}, {"position": "Empty", "itemId": "AK6"}]})")
                                                      .value();
        SaveGameController::instance->Apply();

        // The fallback "missing" tells an absent key from an empty one: the favourites must be
        // stored as empty, while the false weapon must leave no entry. The name "a_b_Hard" is cut
        // at its first underscore, hence the key for "a".
        for (const auto& [key, text] : std::map<std::string, std::string>{{"FavouriteMaps", ""},
                                                                          {"UnlockedTech", "3,4,"},
                                                                          {"acompleted", "a_b_Hard"},
                                                                          {"plaincompleted", "plain"},
                                                                          {"LeftT", "AK4"},
                                                                          {"PlayerName", "missing"}})
            EXPECT_EQ(preferences.GetText(key, "missing"), text);
        EXPECT_TRUE(preferences.Has("IntroMissionCompleted"));
        // Both weapons stay in the loadout, also the one whose position has no preference.
        EXPECT_EQ(AppSettings::instance->initialLoadout.size(), 2u);
    });
}

TEST(SavedProgress, AFileThatIsNoRecordIsSetAsideAndChangesNothing) {
    StartedGame game;
    game.Start();
    game.Do([] {
        DataFolder& files = Game::Current()->files;
        // Gives the player something to lose, so that a wiped record would differ from the text
        // taken next.
        AppSettings::instance->SetExperience(70);
        const std::string before = Gathered();
        // Each fails at a different point: broken text in parsing, values without a known key in
        // the check for one, and the last in reading, since its key is right but its type isn't.
        for (const char* text :
             {"", "{\"expPoints\":", "null", "[]", "{}", R"({"error":"busy"})", R"({"expPoints":"many"})"}) {
            SavedProgress::WriteDataToFile(text);
            SaveGameController::instance->ReadDataFromFile();
            EXPECT_EQ(Gathered(), before) << text;
            // Each round replaces the copy that the one before set aside.
            EXPECT_EQ(files.Read("GameData.txt.damaged"), text);
        }
        // The last bad file has been deleted by now, so this reads with no file there at all.
        SaveGameController::instance->ReadDataFromFile();
    });
    EXPECT_FALSE(game.IsLoading());
}

}  // namespace

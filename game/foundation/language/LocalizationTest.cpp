/*
 * Checks the texts from the files up to the labels that show them. The first two tests write small
 * language files into a bare test game and load a scene whose only object is a manager reading
 * them. The other two start the real game with a saved language id and look at what appears on the
 * screen and on labels. The ids stand for positions in the manager's list of codes, so 5 is "fr",
 * 9 is "de" and 10 is "it".
 */
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include "engine/content/Scenes.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/TitleScreen.h"
#include "game/testing/ManagedGame.h"
#include "game/testing/StartedGame.h"

namespace {

/// A game that has read these texts as its language files.
void Load(TestGame& game, const std::vector<std::string>& files) {
    Json names;
    for (const std::string& file : files) {
        // The size is taken before the name is added, so the files are called "0", "1" and so on,
        // in the order given.
        names.push_back(std::to_string(names.size()));
        game.Write("languages/" + names.back().get<std::string>() + ".xml", file);
    }
    // The dumped array, such as ["0","1"], goes straight into the scene as the field
    // `languageFiles`.
    game.Write(
        "scenes/first.json",
        R"({"objects": [{"components": {"LocalizationManager": {"languageFiles": )" + names.dump() + "}}}]}");
    game.Do([] { Game::Current()->scenes.Load("first"); });
}

TEST(Localization, TheFirstEntryOfTheCurrentLanguageCountsAndElseTheKey) {
    TestGame game(AllClasses());
    Load(game, {R"(<Language ID="0" LANG="English"><T key="a">one</T><T key="a">two</T>
                   <Other key="b"> x$LF$<i>y</i> &amp; z</Other></Language>)",
                R"(<Language ID="10" LANG="Italiano"><T key="a">uno</T></Language>)",
                R"(<Language ID="0" LANG="More"><T key="a">three</T><T key="c">late</T></Language>)"});
    game.Do([] {
        const auto texts = [] {
            return LocalizationManager::GetText("a") + "|" + LocalizationManager::GetText("b") + "|" +
                   LocalizationManager::GetText("c");
        };
        LocalizationManager& manager = *LocalizationManager::instance;
        // "a" stands twice in the first file and again in the third, and the very first entry
        // wins. "c" is found only in the third, which shares the id 0. The text of "b" keeps its
        // leading space and the content of its inner tag.
        EXPECT_EQ(texts(), "one| x\ny & z|late");
        manager.SetLanguageIdByCode("it");
        EXPECT_EQ(texts(), "uno|b|c");
        // No language has this id, so each key comes back as its own text.
        manager.SetLanguage(42);
        EXPECT_EQ(texts(), "a|b|c");
        // Codes are compared with their case, so "IT" is unknown and leads to 0, not to 10.
        manager.SetLanguageIdByCode("IT");
        EXPECT_EQ(manager.currentLanguageID, 0);
        // There are 11 codes, so 11 is the first id past the end.
        EXPECT_EQ(manager.GetLanguageCode(-1) + manager.GetLanguageCode(11), "");
    });
}

TEST(Localization, ADamagedFileEndsTheReadingAndKeepsThoseBefore) {
    // The damaged file always stands between two good ones: only the one before it may remain, and
    // the error must name 1.xml.
    for (const char* damaged :
         {"<Language", R"(<Other ID="1" LANG="x"/>)", R"(<Language ID="one" LANG="x"/>)",
          R"(<Language ID="1"/>)", R"(<Language ID="1" LANG="x"><T>a</T></Language>)"}) {
        TestGame game(AllClasses());
        Load(game, {R"(<Language ID="0" LANG="x"/>)", damaged, R"(<Language ID="2" LANG="x"/>)"});
        EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("1.xml"))) << damaged;
        game.Do([] { EXPECT_EQ(LocalizationManager::instance->languages.size(), 1); });
    }
}

TEST(Localization, TheFirstScreenWaitsForAKeyInTheSavedLanguage) {
    StartedGame game;
    const auto player = std::make_shared<ScriptedInput>();
    game.Do([&] {
        Saved::Write("Language", 9);
        *TitleScreen::awaitsKey = true;
        Game::Current()->scenes.Load(CoreSceneLoader::LoaderScene);
        input->sources = {player};
    });
    // Without a key press the menu must not come, however long this waits.
    EXPECT_FALSE(game.ArrivesIn(CoreSceneLoader::MenuScene));
    EXPECT_TRUE(game.Shows("Taste drücken"));
    player->Do({.seconds = 0.1f, .hold = {Key::Space}});
    EXPECT_TRUE(game.ArrivesIn(CoreSceneLoader::MenuScene));
}

TEST(Localization, LabelsFollowTheLanguage) {
    ManagedGame game;
    game.Start([](AppSettings&) { Saved::Write("Language", 5); });
    Ref<Text> byText, byKey, gone;
    game.Do([&] {
        // The text has to be set before the translating component is added, since that one takes
        // its key from the label on creation.
        for (Ref<Text>* label : {&byText, &byKey, &gone}) {
            *label = CreateEmpty("Label")->Add<Text>();
            (*label)->SetText("Easy");
            (*label)->object.Add<LocalizationUIText>();
        }
        byKey->object.Get<LocalizationUIText>()->key = "Hard";
    });
    game.Step();
    game.Do([&] {
        EXPECT_EQ(byText->Get(), "Facile");
        // A destroyed label must not disturb the event, and an inactive one must still follow it.
        // No frame passes between the change and the checks.
        gone->object.Destroy();
        byKey->object.SetActive(false);
        LocalizationManager::instance->SetLanguage(9);
        EXPECT_EQ(byText->Get(), "Leicht");
        EXPECT_EQ(byKey->Get(), "Schwer");
    });
}

}  // namespace

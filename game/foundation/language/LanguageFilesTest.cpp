/*
 * Checks that the language files agree with each other and with whatever names their keys. One
 * group of tests compares the files among themselves, with their glossary, with the signs in the
 * fonts and with the quoted names of buttons. The other collects keys from tables, source code,
 * settings, templates and scenes, and hands them to ExpectKey. The fixture starts a game for each
 * test, and the texts are read inside its Do or With, since they come from the running
 * LocalizationManager.
 */
#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/data/Xml.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "game/actors/orders/AIInitializer.h"
#include "game/command_ui/settings/Settings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/language/LocalizedHint.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/testing/ManagedGame.h"
#include "game/testing/PretendLanguage.h"
#include "game/units/TalvecAISystem.h"

// The language files that players get, and all that names their keys.

namespace {

using Language = LocalizationManager::Language;

// Holds the game that each test starts anew, and the helpers that the tests share.
class LanguageFiles : public testing::Test {
protected:
    void SetUp() override { game.Start(); }

    static const std::vector<Language>& All() { return LocalizationManager::instance->languages; }
    // An empty key passes, as many fields may go without a text. Looking in the first language is
    // enough, because the first test makes sure that the others have the same keys.
    static void ExpectKey(const std::string& key, const std::string& where) {
        EXPECT_TRUE(key.empty() || All().at(0).texts.contains(key))
            << where << " names the key \"" << key << "\", which the files of content/languages lack";
    }
    // A file that can't be opened gives an empty string and no error, so tests that read with it
    // need another sign that something was there.
    static std::string ReadFile(const std::filesystem::path& file) {
        std::ifstream stream(file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    ManagedGame game;
};

// Compares in both directions: the loop over the first language finds keys that another lacks, and
// ExpectKey finds keys that only another has.
TEST_F(LanguageFiles, AllElevenHaveTheSameKeysEachOnce) {
    game.Do([] {
        // Asserted, not just expected, since the loop below indexes up to 10.
        ASSERT_EQ(All().size(), 11);
        for (int id = 0; id < 11; ++id) {
            const Language& language = All()[id];
            const LanguageFile file{LocalizationManager::GetLanguageCode(id)};
            // The place in the list has to be the ID, as the file's code is looked up by the same
            // number.
            EXPECT_EQ(language.languageID, id);
            for (const auto& [key, text] : All()[0].texts)
                EXPECT_TRUE(language.texts.contains(key)) << file.name << " lacks \"" << key << "\"";

            std::set<std::string> seen;
            // Reads the file itself once more, because the loaded texts hold a key only once and
            // can't show that it was there twice.
            for (const XmlElement& entry :
                 ParseXml(ReadFile(Game::Current()->content.PathOf(file.File())), file.name).children) {
                const std::string& key = entry.Attribute("key");
                EXPECT_TRUE(seen.insert(key).second) << entry.place << " has \"" << key << "\" again";
                EXPECT_FALSE(entry.text.empty()) << entry.place;
                ExpectKey(key, entry.place);
            }
        }
    });
}

// Compares the rows of the glossary in the folder's README with the texts in use, so that neither
// changes alone.
TEST_F(LanguageFiles, SayWhatTheirGlossaryTells) {
    std::istringstream glossary(ReadFile(CONTENT_FOLDER "/languages/README.md"));
    std::size_t compared = 0;
    game.Do([&] {
        // A row has a key, and then its text in each language.
        for (std::string line; std::getline(glossary, line);) {
            const std::vector<std::string> cells = Split(line, '|');
            // The bars at both ends of a row add an empty cell each, and the key is one more: 11
            // languages make 14 cells. Headings and other tables drop out here, as their first
            // cell is no key.
            if (cells.size() != All().size() + 3 || !All()[0].texts.contains(std::string(Trimmed(cells[1]))))
                continue;
            const std::string key(Trimmed(cells[1]));
            for (std::size_t id = 0; id < All().size(); ++id)
                EXPECT_EQ(Trimmed(cells[id + 2]), All()[id].texts.at(key)) << key;
            ++compared;
        }
    });
    // Without this the test would pass if the README were gone or its table had another form,
    // since no row would be compared.
    EXPECT_GT(compared, 50);
}

/// Who is told to press “Start” must find a button that says so.
TEST_F(LanguageFiles, CallButtonsWhatTheySay) {
    game.Do([] {
        const auto& english = All()[0].texts;
        for (const auto& [key, text] : english)
            for (std::size_t at = text.find("“"); at != text.npos; at = text.find("“", at)) {
                // Goes past the opening quote, which takes several bytes in UTF-8. Otherwise the
                // next search would find the same one again.
                at += std::string_view("“").size();
                const std::string quoted = text.substr(at, text.find("”", at) - at);
                // A quote such as “{0}” is filled as the game runs, so there is no fixed name to
                // look for.
                if (quoted.starts_with('{'))
                    continue;
                // The quoted word leads to keys by its English text, and the translation of such a
                // key must occur in the translated sentence. If the English text says “Start”, the
                // German one must contain what German has for a key whose English text is just
                // "Start". Several keys may share that English text, and one that fits is enough.
                for (const Language& language : All())
                    EXPECT_TRUE(std::ranges::any_of(english,
                                                    [&](const auto& entry) {
                                                        return entry.second == quoted &&
                                                               language.texts.at(key).find(language.texts.at(
                                                                   entry.first)) != std::string::npos;
                                                    }))
                        << language.languageString << ", \"" << key << "\": nothing is called “" << quoted
                        << "” there";
            }
    });
}

TEST_F(LanguageFiles, SetThousandsOffTheirOwnWay) {
    // A comma, a point and a no-break space, which keeps a number from being split at the end of a
    // line.
    const std::pair<const char*, const char*> cases[] = {
        {"en", "2,400"}, {"de", "2.400"}, {"ru", "2\u00A0400"}};
    for (const auto& [code, written] : cases)
        game.Do([&] {
            // Set before the number is written, as GetNumber takes no language and goes by the
            // current one.
            LocalizationManager::instance->SetLanguageIdByCode(code);
            EXPECT_EQ(LocalizationManager::GetNumber(2400), written);
        });
}

TEST_F(LanguageFiles, TheFontsHaveEverySign) {
    game.Do([] {
        // A set, so that a sign is tried only once however many texts use it.
        std::set<char32_t> signs;
        for (const Language& language : All()) {
            // The language's own name is shown to players too, and may have signs that its texts
            // lack.
            std::string all = language.languageString;
            for (const auto& [key, text] : language.texts)
                all += text;
            // Split into whole characters, since one sign may take several bytes in UTF-8.
            const std::u32string characters = Characters(all);
            signs.insert(characters.begin(), characters.end());
        }
        // A line break is never drawn, so the fonts need no glyph for it.
        signs.erase(U'\n');

        const auto isDrawn = [](char32_t sign, bool bold) {
            const auto glyphOf = [=](char32_t character) {
                return Panels::Current().faces.Shape({&character, 1}, bold).at(0);
            };
            // A box stands for what the fonts lack.
            const Glyph glyph = glyphOf(sign), box = glyphOf(U'\u25A1');
            // Number 0 is a font's own glyph for what it lacks. The box is compared by face and
            // number together, because the same number means another glyph in another face.
            return glyph.number != 0 && (glyph.face != box.face || glyph.number != box.number);
        };
        // Tries the check itself on an emoji that the fonts are expected to lack. If that counted
        // as drawn, the loop below would prove nothing.
        ASSERT_FALSE(isDrawn(U'\U0001F600', false));
        for (const char32_t sign : signs)
            EXPECT_TRUE(isDrawn(sign, false) && isDrawn(sign, true)) << ToUtf8({&sign, 1});
    });
}

TEST_F(LanguageFiles, HaveTheKeysOfTheTables) {
    game.With([](AppSettings& settings) {
        // Takes a table and any number of ways to get a key from a row. std::invoke accepts
        // pointers to members and lambdas alike, and the fold checks one key for each of them.
        const auto expectKeys = [](const auto& rows, auto... fields) {
            for (const auto& row : rows)
                (ExpectKey(std::invoke(fields, row), "A table"), ...);
        };
        using Level = AppSettings::LevelsData;
        using Structure = StructuresConfiguration::StructureData;
        using Weapon = WeaponsConfiguration::WeaponData;
        using Upgrade = ArmoryUpgradesConfiguration::UpgradesData;
        using Tech = TechUpgradesConfiguration::UpgradesData;
        using Avatar = AvatarsConfiguration::AvatarData;
        expectKeys(settings.ranks, &AppSettings::Rank::name);
        // Only the first word of a map's title is a key: "Name 2" is looked up as "Name". A title
        // without a space is taken whole, as find then gives npos.
        expectKeys(settings.levels, &Level::Title, &Level::mission, &Level::missionLong,
                   [](const Level& level) { return level.mapTitle.substr(0, level.mapTitle.find(' ')); });
        expectKeys(AllModes(), &ModeTraits::Name, &ModeTraits::Description, &ModeTraits::task,
                   &ModeTraits::victory);
        // The names of the values are keys themselves, so a new difficulty needs a text under its
        // name.
        expectKeys(EnumerationOf<AppSettings::Difficulty>().Values(), &std::pair<std::string, int>::first);
        expectKeys(settings.structuresConfig.structures, &Structure::name, &Structure::description,
                   &Structure::unlockWith);
        expectKeys(settings.weaponConfig.weapons, &Weapon::longName, &Weapon::description);
        expectKeys(settings.armoryUpgradesConfig.armoryUpgrades, &Upgrade::name, &Upgrade::description);
        expectKeys(settings.techUpgradesConfig.techUpgrades, &Tech::name, &Tech::shortName,
                   &Tech::description);
        expectKeys(settings.avatarsConfig.avatars, &Avatar::name, &Avatar::specialUnlock);
        expectKeys(settings.achievementsConfig.achievements,
                   &AchievementsConfiguration::AchievementData::description);
    });
}

TEST_F(LanguageFiles, HaveTheKeysThatTheCodeAsksFor) {
    // Ends with the opening quote, so only calls that begin with a literal are found.
    constexpr std::string_view question = "LocalizationManager::GetText(\"";
    std::size_t asked = 0;
    game.Do([&] {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(CONTENT_FOLDER "/../game")) {
            const std::string name = entry.path().filename();
            // Leaves out tests, this one among them, as it has the searched words in it without
            // asking for a text. Headers are not searched.
            if (!name.ends_with(".cpp") || name.ends_with("Test.cpp"))
                continue;
            const std::string code = ReadFile(entry);
            for (std::size_t at = code.find(question); at != code.npos; at = code.find(question, at)) {
                at += question.size();
                // The key runs to the next quote, so one with an escaped quote in it would be cut
                // short.
                const std::size_t end = code.find('"', at);
                // Others are put together as the game runs.
                if (code.compare(end, 2, "\")") != 0)
                    continue;
                // Reached only if the bracket closes right after the literal: GetText("Start") is
                // checked, GetText("Rank" + number) is not.
                ExpectKey(code.substr(at, end - at), name);
                ++asked;
            }
        }
    });
    // Fails if the call gets another name and the search no longer finds any.
    EXPECT_GT(asked, 0);
}

TEST_F(LanguageFiles, HaveTheKeysOfTheSettings) {
    game.Do([] {
        // The sheets of the first start are a list of their own, so both are gone through.
        for (const std::vector<SettingsSheet>& sheets : {SettingsSheets(), FirstStartSheets()})
            for (const SettingsSheet& sheet : sheets) {
                ExpectKey(sheet.title, "A sheet of settings");
                for (const Setting& setting : sheet.settings) {
                    // The title is checked even for "Language", whose choices are then left out.
                    // Other choices are left out if they begin with a digit, such as "50 %".
                    ExpectKey(setting.title, sheet.title);
                    // Figures stand as they are, and languages name themselves.
                    for (const std::string& choice : setting.choices)
                        if (setting.title != "Language" && !ReadFloat(choice.substr(0, 1)))
                            ExpectKey(choice, setting.title);
                }
            }
    });
}

TEST_F(LanguageFiles, HaveTheKeysOfAllLabels) {
    game.Do([] {
        // The gallery and the displays of those who make the game speak English.
        const auto isForMakers = [](const std::string& place) {
            // Looks in the file's name and the object's path joined together, so a part may name a
            // folder or a panel.
            return std::ranges::any_of(std::array{"/gallery/", "/test-maps/", "Mind panel", "Hive debug"},
                                       [&](const char* part) { return place.find(part) != place.npos; });
        };
        // Goes through one tree of objects for the four kinds of components that name keys, and
        // for texts that have none. What is switched off is included, since panels may be hidden
        // until they are needed.
        const auto expectLabels = [&](const SceneObject& top, const std::string& file) {
            // A text without a LocalizationUIText never changes with the language, so it may hold
            // figures and signs but no words.
            for (const Ref<Text>& text : top.GetAllBelow<Text>(Inactive::Include))
                EXPECT_TRUE(text->object.Get<LocalizationUIText>() ||
                            !PretendLanguage::HasWord(text->Get()) || isForMakers(file + text->Path()))
                    << file << ": " << text->Path() << " says \"" << text->Get() << "\" in all languages";
            for (const Ref<LocalizationUIText>& label :
                 top.GetAllBelow<LocalizationUIText>(Inactive::Include)) {
                const Ref<Text> text = label->object.Get<Text>();
                // With autoRecoverKey the text that stands in the label is the key; otherwise, or
                // without a Text, it is the field `key`.
                ExpectKey(text && label->autoRecoverKey ? text->Get() : label->key,
                          file + ": " + label->Path());
            }
            for (const Ref<LocalizedHint>& hint : top.GetAllBelow<LocalizedHint>(Inactive::Include))
                ExpectKey(hint->key, file + ": " + hint->Path());
            for (const Ref<LocalizedTip>& tip : top.GetAllBelow<LocalizedTip>(Inactive::Include))
                ExpectKey(tip->key, file + ": " + tip->Path());
            // Players read who has killed them.
            for (const Ref<AIInitializer>& unit : top.GetAllBelow<AIInitializer>(Inactive::Include))
                ExpectKey(unit->object.Get<TalvecAISystem>()->AIName, file + ": " + unit->Path());
        };
        Game& whole = *Game::Current();
        // Templates are checked by themselves, as some may stand in no scene and be made only as
        // the game runs.
        for (const auto& [name, file] : whole.content.Templates())
            expectLabels(*Template(name), file);
        // Check gives the top objects of a scene as owners, so they last for the loop over them
        // and are gone before the next scene.
        for (const auto& [name, file] : whole.content.Scenes())
            for (const std::unique_ptr<SceneObject>& top : whole.scenes.Check(name))
                expectLabels(*top, file);
    });
}

}  // namespace

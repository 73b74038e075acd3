/*
 * Looks for names in the content and in the code that lead to nothing. The constructor collects
 * what exists for each kind of name. CheckContent then walks through the JSON of scenes, templates
 * and tables, and CheckCode searches the sources for calls with a literal name. Both end in
 * Expect, which logs an error and goes on, so callers learn the result from the log. Only fields
 * and calls listed in the two tables are looked at; a new one has to be entered there to be
 * checked.
 */
#include "game/NameCheck.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/data/ParseJson.h"
#include "engine/data/Xml.h"
#include "engine/log/Log.h"
#include "engine/panels/IconAsset.h"
#include "engine/panels/Panels.h"
#include "game/foundation/language/LanguageFile.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/tutorials/first_battle/SurvivalIntroController.h"
#include "game/tutorials/hall/GameControllerTutorial.h"

namespace {

using Kind = NameCheck::Kind;

/// By the class, or the table, and the field; also one of a record in it.
const std::map<std::string, Kind> NamesInFields{
    {"AppSettings.nextLevelSceneName", Kind::Level},
    {"AppSettings.nextLevel", Kind::LevelTitle},
    {"AppSettings.defaultGameMode", Kind::Mode},
    {"AppSettings.CompanionUnits", Kind::Template},
    {"BotPurse.possibleSpawnUnits", Kind::Template},
    {"Comentator.scene", Kind::Scene},
    {"ConquerIntroController.levelName", Kind::Level},
    {"EnemyVolumeSpawner.enemyTypes", Kind::Template},
    {"GameControllerProtect.levels", Kind::Scene},
    {"GameControllerProtect.finalLevel", Kind::Scene},
    {"GameControllerTutorial.task", Kind::HallTask},
    {"LevelMapViewer.sceneName", Kind::Level},
    {"LoadingSky.planet", Kind::Text},
    {"MenuPage.tab", Kind::Text},
    {"MineralPositioner.difficulty", Kind::Text},
    {"MultiplayerMenu.sceneName", Kind::Level},
    {"Onslaught.squad", Kind::Template},
    {"Onslaught.swarm", Kind::Template},
    {"Overmind.guardians", Kind::Template},
    {"Preload.templates", Kind::Template},
    {"SiegeTankAbility.AbilityName", Kind::Text},
    {"SinglePlayerMenuController.planets", Kind::Text},
    {"Skirmish.unit", Kind::Template},
    {"SpawnPointRestrictions.AllowedEnemies", Kind::Template},
    {"StageConfig.enemyTypes", Kind::Template},
    {"SurvivalIntroController.task", Kind::BattleTask},
    {"TextWritter.text", Kind::Text},
    {"TipGeneratorController.modes", Kind::Mode},
    {"WaveManager.enemyKinds", Kind::Template},
    {"WaveManager.enemyType", Kind::Template},
    {"WaveManager.enemyTypes", Kind::Template},
    {"WorldBuilder.landscapes", Kind::Template},
    {"WorldBuilder.roomTemplates", Kind::Template},
    {"WorldBuilder.skies", Kind::Template},
    {"ZelvorStructure.actorName", Kind::Text},
    {"ZelvorVehicle.actorName", Kind::Text},
    {"structures.picture", Kind::Picture},
    {"structures.prefab", Kind::Template},
    {"structures.previsPrefab", Kind::Template},
    {"weapons.icon", Kind::Icon},
    {"weapons.prefab", Kind::Template},
    // Listeners that are given one.
    {"method Visit", Kind::Scene},
    {"method LoadSceneLoader", Kind::Scene},
};

// Each ends with the opening quote, so that only literals are found. The characters before
// Template keep out longer names that merely end with that word.
const std::pair<const char*, Kind> NamesInCalls[] = {
    {"GetLevel(\"", Kind::Level},
    {"completedLevels, \"", Kind::LevelTitle},
    {"unlockedLevels, \"", Kind::LevelTitle},
    {" Template(\"", Kind::Template},
    {"(*Template(\"", Kind::Template},
    {"SetPicture(\"", Kind::Picture},
    {"SetIcon(\"", Kind::Icon},
    {"GetText(\"", Kind::Text},
};

// A file that can't be opened gives an empty string.
std::string ReadFile(const std::string& path) {
    std::ifstream stream(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

/// Of the table of levels, wherever it stands in the file.
const Json* FindLevels(const Json& json) {
    // The first entry has to be an object. A list of mere names, as in
    // GameControllerProtect.levels, is passed over and the search goes on.
    if (json.is_object() && json.contains("levels") && json["levels"].is_array() &&
        json["levels"].front().is_object())
        return &json["levels"];
    if (json.is_structured())
        for (const Json& part : json)
            if (const Json* found = FindLevels(part))
                return found;
    return nullptr;
}

}  // namespace

// The content needs a template called Settings that holds the table of levels. Each kind has to
// get its names here before Expect is asked about it.
NameCheck::NameCheck(const Content& content) : content(content) {
    for (const auto& [name, file] : content.Scenes())
        known[Kind::Scene].insert(name);
    for (const auto& [name, file] : content.Templates())
        known[Kind::Template].insert(name);
    const Json settings = Content::Read(content.Templates().find("Settings")->second);
    // One level gives two names: that of its scene and the title that is kept in lists of
    // progress.
    for (const Json& level : *FindLevels(settings)) {
        known[Kind::Level].insert(level["sceneName"]);
        known[Kind::LevelTitle].insert(level["mapName"]);
    }
    for (const ModeTraits& mode : AllModes())
        known[Kind::Mode].insert(mode.Name());
    for (const auto& [kind, enumeration] :
         {std::pair{Kind::HallTask, &EnumerationOf<GameControllerTutorial::Task>()},
          {Kind::BattleTask, &EnumerationOf<SurvivalIntroController::Task>()}})
        for (const auto& [name, value] : enumeration->Values())
            known[kind].insert(name);
    // English decides which keys exist. A text that is only in another language counts as missing.
    const LanguageFile english{"en"};
    for (const XmlElement& text : ParseXml(ReadFile(content.PathOf(english.File())), english.name).children)
        known[Kind::Text].insert(text.Attribute("key"));
    // Icons are named without their ending and pictures with it: star.png is known as "star" among
    // the icons but as "star.png" among the pictures.
    for (const auto& [kind, folder] :
         {std::pair{Kind::Picture, PictureKind::Folder}, {Kind::Icon, IconKind::Folder}})
        for (const auto& file : std::filesystem::directory_iterator(content.PathOf(folder)))
            known[kind].insert(kind == Kind::Icon ? file.path().stem().string()
                                                  : file.path().filename().string());
}

void NameCheck::Expect(Kind kind, const std::string& name, const std::string& where) const {
    // An empty name means that none was chosen and is no error. For a kind without any known
    // names, at throws instead of logging.
    if (!name.empty() && !known.at(kind).contains(name))
        LogError(where + ": there is no " + std::string(NameOf(kind)) + " \"" + name + "\"");
}

void NameCheck::CheckContent() const {
    // Scenes and templates start without an owner, since their components bring the class names.
    // In a table the file's name is the owner, so the field icon in weapons.json is found as
    // "weapons.icon".
    for (const Content::Files* files : {&content.Scenes(), &content.Templates()})
        for (const auto& [name, file] : *files)
            CheckFields(Content::Read(file), "", file);
    for (const auto& file : std::filesystem::directory_iterator(content.PathOf("texts/tables")))
        CheckFields(ParseJson(ReadFile(file.path()), file.path()), file.path().stem(), file.path());
}

// Goes down through arrays and objects and hands the owner on, so a field of a nested record is
// found under the class or table around it. Plain values end the descent.
void NameCheck::CheckFields(const Json& json, const std::string& owner, const std::string& file) const {
    if (json.is_array())
        for (const Json& entry : json)
            CheckFields(entry, owner, file);
    if (!json.is_object())
        return;
    // A listener has its method and its value side by side: the method Visit is looked up as
    // "method Visit", and the value then has to be a scene. Its fields are still gone through
    // below.
    if (json.contains("method") && json.contains("value") && json["value"].is_string())
        if (const auto found = NamesInFields.find("method " + json["method"].get<std::string>());
            found != NamesInFields.end())
            Expect(found->second, json["value"], file);
    for (const auto& [key, value] : json.items()) {
        // Here the owner changes to the component's class. Without a number there is no "#", find
        // gives npos, and substr keeps the whole name.
        if (key == "components") {
            // "SoundSource#2" is the second one of that class.
            for (const auto& [component, fields] : value.items())
                CheckFields(fields, component.substr(0, component.find('#')), file);
            continue;
        }
        // Under WaveManager the key enemyType becomes "WaveManager.enemyType", so its value has to
        // be a template. An unlisted key is searched further inside; in a listed one only a
        // string, or the strings of an array, are checked.
        const auto found = NamesInFields.find(owner + "." + key);
        if (found == NamesInFields.end())
            CheckFields(value, owner, file);
        else if (value.is_string())
            Expect(found->second, value, file + ", " + found->first);
        else if (value.is_array())
            for (const Json& name : value)
                if (name.is_string())
                    Expect(found->second, name, file + ", " + found->first);
    }
}

// Reads all folders below, but only .cpp files that aren't tests, so names made up for a test
// raise no error.
void NameCheck::CheckCode(const std::string& folder) const {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (const std::string name = entry.path().filename();
            name.ends_with(".cpp") && !name.ends_with("Test.cpp"))
            CheckCalls(ReadFile(entry.path()), entry.path());
}

void NameCheck::CheckCalls(const std::string& code, const std::string& file) const {
    // Searches the whole text once for each kind of call.
    for (const auto& [call, kind] : NamesInCalls)
        for (std::size_t at = code.find(call); at != code.npos; at = code.find(call, at)) {
            // Now at the first letter of the name, which also moves the next search past this
            // call.
            at += std::string_view(call).size();
            const std::size_t end = code.find('"', at);
            // Others are put together as the game runs.
            if (code.compare(end, 2, "\")") == 0)
                Expect(kind, code.substr(at, end - at), file);
        }
}

/*
 * Reads the language files into memory, answers requests for texts and numbers, and switches the
 * language for the whole game. The first manager created becomes the shared instance, outlives its
 * scene and loads the files in their listed order. Lookups go through that instance and take the
 * first match for the current id. Choosing a language stores its id, updates the code the shared
 * signs use and then raises the event on which labels ask again.
 */
#include "game/foundation/language/LocalizationManager.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/data/Xml.h"
#include "engine/objects/SceneObject.h"
#include "engine/panels/SharedSigns.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"

namespace {

/// By the ids of the languages.
constexpr std::array<const char*, 11> codes{"en", "es", "zh", "ja", "ko", "fr", "ca", "sv", "ru", "de", "it"};

LocalizationManager::Language Read(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream)
        throw std::runtime_error("Cannot read " + file);
    const XmlElement root = ParseXml(std::string(std::istreambuf_iterator<char>(stream), {}), file);
    const std::optional<int> id = ReadInt(root.Attribute("ID"));
    if (root.name != "Language" || !id)
        throw std::runtime_error(root.place + ": expected a Language with a number as its ID");

    LocalizationManager::Language language{root.Attribute("LANG"), *id, {}};
    // Any child counts, whatever its tag. `emplace` leaves an existing key alone, so the first of
    // two entries with one key wins.
    for (const XmlElement& entry : root.children)
        language.texts.emplace(entry.Attribute("key"), Replaced(entry.text, "$LF$", "\n"));
    return language;
}

}  // namespace

void LocalizationManager::Describe(ClassOf<LocalizationManager>& it) {
    it.Field("languageFiles", &LocalizationManager::languageFiles);
    it.Method("SetLanguage", &LocalizationManager::SetLanguage);
}

void LocalizationManager::OnCreated() {
    if (instance)
        return;
    instance = *this;
    object.Persist();
    // An exception from `Read` ends this loop: languages read before it stay, later files are not
    // tried.
    for (const LanguageFile& file : languageFiles)
        languages.push_back(Read(Game::Current()->content.PathOf(file.File())));
}

// Several files may share an id. The search goes on to the next of them when one lacks the key, so
// a later file can fill gaps but not override.
std::string LocalizationManager::GetText(const std::string& key) {
    if (instance)
        for (const Language& language : instance->languages)
            if (language.languageID == instance->currentLanguageID)
                if (const auto text = language.texts.find(key); text != language.texts.end())
                    return text->second;
    return key;
}

std::string LocalizationManager::GetNumber(double value) {
    // Getting the key back means that the language names no separator, and the commas stay.
    const std::string key = "GroupSeparator", separator = GetText(key);
    return separator == key ? Grouped(value) : Replaced(Grouped(value), ",", separator);
}

void LocalizationManager::SetLanguage(int id) {
    // The id and the code must be set before the event, because listeners look up their texts
    // while it is raised.
    currentLanguageID = id;
    *languageOfSharedSigns = GetLanguageCode(id);
    OnLanguageChanged->Raise();
}

void LocalizationManager::SetLanguageIdByCode(const std::string& code) {
    const auto known = std::ranges::find(codes, code);
    SetLanguage(known == codes.end() ? 0 : static_cast<int>(known - codes.begin()));
}

std::string LocalizationManager::GetLanguageCode(int id) {
    return id >= 0 && id < static_cast<int>(codes.size()) ? codes[id] : "";
}

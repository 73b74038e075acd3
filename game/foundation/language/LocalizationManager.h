#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "game/foundation/language/LanguageFile.h"

/// What the game says, in the player's language.
///
///     title->SetText(LocalizationManager::GetText("LOADING"));
class LocalizationManager : public Component {
public:
    static void Describe(ClassOf<LocalizationManager>& it);

    static inline Instance<LocalizationManager> instance;
    /// Raised whenever a language is chosen: who shows texts asks for them again.
    static inline PerGame<Event<>> OnLanguageChanged;

    std::vector<LanguageFile> languageFiles;

    struct Language {
        /// As those who speak it call it.
        std::string languageString;
        int languageID = 0;
        std::unordered_map<std::string, std::string> texts;
    };
    std::vector<Language> languages;
    int currentLanguageID = 0;

    /// The key itself when the current language has no text for it.
    static std::string GetText(const std::string& key);

    /// A whole number with its thousands set off as the current language does it.
    static std::string GetNumber(double value);

    void SetLanguage(int id);
    /// English for an unknown code.
    void SetLanguageIdByCode(const std::string& code);
    /// Empty for an unknown id.
    static std::string GetLanguageCode(int id);

private:
    void OnCreated() override;
};

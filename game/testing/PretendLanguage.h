#pragma once

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"

/// English without a single Latin letter. What still shows some is a key, or a text that nobody has
/// translated.
class PretendLanguage {
public:
    /// Comes after the game's own languages.
    static constexpr int Id = 11;

    static bool IsSpoken() { return spoken->has_value(); }

    /// From now on, or no longer.
    static void Speak(bool isSpoken) {
        Texts& english = LocalizationManager::instance->languages.at(0).texts;
        if (isSpoken == IsSpoken())
            return;
        if (isSpoken) {
            *spoken = english;
            for (auto& [key, text] : english)
                text = Disguised(text);
        } else {
            english = **spoken;
            spoken->reset();
        }
    }

    /// Whether a text has a Latin word of two letters or more, but for tags, names, and what is printed on
    /// keys.
    static bool HasWord(std::string_view text) {
        constexpr std::string_view Allowed[] = {"Ann", "Bob", "Keltars", "WASD", "Esc", "Shift"};
        for (std::size_t start = EndOfTag(text, 0), end; start < text.size(); start = EndOfTag(text, end)) {
            for (end = start + 1; IsLatin(text[start]) && end < text.size() && IsLatin(text[end]);)
                ++end;
            if (end > start + 1 &&
                std::ranges::find(Allowed, text.substr(start, end - start)) == std::end(Allowed))
                return true;
        }
        return false;
    }

    /// The paths of all texts below an object that have such words.
    static std::vector<std::string> Untranslated(const SceneObject& root) {
        std::vector<std::string> found;
        for (const Ref<Text>& text : root.GetAllBelow<Text>())
            if (HasWord(text->Get()) && !IsNameOfLanguage(text->Get()))
                found.push_back(text->object.Path() + ": " + text->Get());
        return found;
    }

private:
    using Texts = std::unordered_map<std::string, std::string>;

    static bool IsLatin(char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }
    /// Behind all tags that begin here, and places that are filled, such as "$WHO$".
    static std::size_t EndOfTag(std::string_view text, std::size_t start) {
        while (start < text.size() && (text[start] == '<' || text[start] == '$')) {
            const std::size_t end = text.find(text[start] == '<' ? '>' : '$', start + 1);
            if (end == text.npos)
                break;
            start = end + 1;
        }
        return start;
    }
    static bool IsNameOfLanguage(const std::string& text) {
        return std::ranges::any_of(LocalizationManager::instance->languages,
                                   [&](const auto& language) { return language.languageString == text; });
    }
    static std::string Disguised(std::string_view text) {
        std::string disguised;
        for (std::size_t i = 0; i < text.size(); ++i) {
            const std::size_t start = EndOfTag(text, i);
            disguised += text.substr(i, start - i);
            if (start < text.size())
                disguised += IsLatin(text[start]) ? "ж" : std::string(1, text[start]);
            i = start;
        }
        return disguised;
    }

    /// The true English texts meanwhile.
    static inline PerGame<std::optional<Texts>> spoken;
};

/// For all languages of the game, and for the pretended one.
inline void SpeakLanguage(int language) {
    if (std::ssize(LocalizationManager::instance->languages) != PretendLanguage::Id)
        throw std::logic_error("PretendLanguage::Id has to be the number of the game's languages");
    PretendLanguage::Speak(language == PretendLanguage::Id);
    LocalizationManager::instance->SetLanguage(language == PretendLanguage::Id ? 0 : language);
}

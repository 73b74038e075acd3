/*
 * Ties a Selector to the difficulty kept in AppSettings, while Custom is held apart in a flag for
 * the running game. Choose takes in the player's step, and OnFrame brings the selector back in
 * line with Chosen when something else has changed the answer.
 */
#include "game/menu/DifficultyChoice.h"

#include "engine/panels/Selector.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"

MatchSettings::Difficulty DifficultyChoice::Chosen() const {
    // A fixed difficulty goes before Custom, and the flag has no effect while Custom isn't
    // offered.
    if (offersCustom && *isCustom && !only)
        return MatchSettings::Difficulty::Custom;
    return only.value_or(AppSettings::instance->defaultDifficulty);
}

void DifficultyChoice::OnFirstFrame() {
    object.Get<Selector>()->Changed.Add(
        *this, [this](int index) { Choose(static_cast<MatchSettings::Difficulty>(index)); });
    LocalizationManager::OnLanguageChanged->Add(*this, &DifficultyChoice::ShowTitles);
    ShowTitles();
}

void DifficultyChoice::Choose(MatchSettings::Difficulty difficulty) {
    *isCustom = difficulty == MatchSettings::Difficulty::Custom;
    // Custom is not saved, so defaultDifficulty keeps the last ordinary choice.
    if (*isCustom)
        return;
    AppSettings& settings = *AppSettings::instance;
    settings.difficulty = settings.defaultDifficulty = difficulty;
    Saved::Write(AppSettings::difficultyPrefKey, settings.defaultDifficulty);
}

void DifficultyChoice::OnFrame() {
    // Other pages set it too.
    Selector& selector = *object.Get<Selector>();
    selector.SetUsable(!only);
    if (selector.Count() != TitleCount())
        ShowTitles();
    if (const int index = static_cast<int>(Chosen()); index != selector.Index())
        selector.ShowIndex(index);
}

int DifficultyChoice::TitleCount() const {
    // Custom must be the last enumerator, since its number is the count of those before it: if
    // that were 4, there would be 4 titles, or 5 with Custom.
    return static_cast<int>(MatchSettings::Difficulty::Custom) + offersCustom;
}

void DifficultyChoice::ShowTitles() {
    std::vector<std::string> titles;
    for (int difficulty = 0; difficulty < TitleCount(); ++difficulty)
        titles.push_back(LocalizationManager::GetText(
            std::string(NameOf(static_cast<MatchSettings::Difficulty>(difficulty)))));
    object.Get<Selector>()->SetTitles(titles);
}

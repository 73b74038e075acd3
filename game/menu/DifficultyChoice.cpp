#include "game/menu/DifficultyChoice.h"

#include "engine/panels/Selector.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"

MatchSettings::Difficulty DifficultyChoice::Chosen() const {
    return only.value_or(AppSettings::instance->defaultDifficulty);
}

void DifficultyChoice::OnFirstFrame() {
    object.Get<Selector>()->Changed.Add(*this, [](int index) {
        AppSettings& settings = *AppSettings::instance;
        settings.difficulty = settings.defaultDifficulty = static_cast<AppSettings::Difficulty>(index);
        Saved::Write(AppSettings::difficultyPrefKey, settings.defaultDifficulty);
    });
    LocalizationManager::OnLanguageChanged->Add(*this, &DifficultyChoice::ShowTitles);
    ShowTitles();
}

void DifficultyChoice::OnFrame() {
    // Other pages set it too.
    Selector& selector = *object.Get<Selector>();
    selector.SetUsable(!only);
    if (const int index = static_cast<int>(Chosen()); index != selector.Index())
        selector.ShowIndex(index);
}

void DifficultyChoice::ShowTitles() {
    std::vector<std::string> titles;
    for (const char* name : {"Easy", "Normal", "Hard", "Insane"})
        titles.push_back(LocalizationManager::GetText(name));
    object.Get<Selector>()->SetTitles(titles);
}

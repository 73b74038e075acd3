/*
 * Fills a list with the known languages and applies the one that is pressed, in the settings, on
 * the disk and in LocalizationManager. Show lights the row on OnLanguageChanged, so it also
 * follows changes made elsewhere.
 */
#include "game/menu/LanguageChoice.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"

namespace {

void Choose(int language) {
    AppSettings::instance->LanguageCode = language;
    Saved::Write(AppSettings::playerLangPrefKey, language);
    LocalizationManager::instance->SetLanguage(language);
}

}  // namespace

void LanguageChoice::OnFirstFrame() {
    List& list = *object.Get<List>();
    list.Fill(LocalizationManager::instance->languages,
              [](SceneObject& row, const LocalizationManager::Language& language) {
                  row.Get<Text>()->SetText(language.languageString);
              });
    // A row's index is a place in the list of languages, not a languageID, and has to be
    // translated first.
    list.Pressed.Add(
        *this, [](int index) { Choose(LocalizationManager::instance->languages.at(index).languageID); });
    LocalizationManager::OnLanguageChanged->Add(*this, &LanguageChoice::Show);
    Show();
}

void LanguageChoice::Show() {
    const LocalizationManager& manager = *LocalizationManager::instance;
    const auto used = std::ranges::find(manager.languages, manager.currentLanguageID,
                                        &LocalizationManager::Language::languageID);
    // An id that no language has would give languages.size(), one past the last row.
    object.Get<List>()->Choose(static_cast<int>(used - manager.languages.begin()));
}

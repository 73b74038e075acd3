#include "game/menu/LanguageChoice.h"

#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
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

void LanguageChoice::Describe(ClassOf<LanguageChoice>& it) {
    it.Field("button", &LanguageChoice::button);
}

void LanguageChoice::OnFirstFrame() {
    for (const LocalizationManager::Language& language : LocalizationManager::instance->languages) {
        const Ref<SceneObject> made = Create(*button, {.parent = object});
        made->Get<Text>()->SetText(language.languageString);
        made->Get<Button>()->Pressed.Add(*this, [id = language.languageID] { Choose(id); });
        buttons[language.languageID] = made->Get<Button>();
    }
    LocalizationManager::OnLanguageChanged->Add(*this, &LanguageChoice::Refresh);
    Refresh();
}

void LanguageChoice::Refresh() {
    for (const auto& [language, choice] : buttons)
        choice->SetSelected(language == LocalizationManager::instance->currentLanguageID);
}

#pragma once

#include <string>

#include "engine/panels/TextField.h"
#include "game/foundation/language/LocalizationManager.h"

/// Gives the text field on its object a hint in the player's language.
class LocalizedHint : public Component {
public:
    static void Describe(ClassOf<LocalizedHint>& it) { it.Field("key", &LocalizedHint::key); }

    std::string key;

    /// Also takes the place of another hint that was shown meanwhile.
    void Translate() { object.Get<TextField>()->SetHint(LocalizationManager::GetText(key)); }

private:
    void OnFirstFrame() override {
        LocalizationManager::OnLanguageChanged->Add(*this, &LocalizedHint::Translate);
        Translate();
    }
};

/*
 * Keeps a label in the current language. On creation it takes the label's text as its key, if so
 * configured, and subscribes to language changes. From then on each change replaces the text by
 * the one for the key.
 */
#include "game/foundation/language/LocalizationUIText.h"

#include "engine/objects/SceneObject.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"

void LocalizationUIText::Describe(ClassOf<LocalizationUIText>& it) {
    it.Field("key", &LocalizationUIText::key);
    it.Field("autoRecoverKey", &LocalizationUIText::autoRecoverKey);
}

void LocalizationUIText::OnCreated() {
    const Ref<Text> label = object.Get<Text>();
    // This must come before the first translation, which overwrites the label and with it the key.
    if (label && autoRecoverKey)
        key = label->Get();
    LocalizationManager::OnLanguageChanged->Add(*this, &LocalizationUIText::TranslateText);
    // Who is switched on late in a frame is drawn before its first frame.
    if (LocalizationManager::instance)
        TranslateText();
}

// Catches up when the manager was created after this label, and uses a key that was set in
// between.
void LocalizationUIText::OnFirstFrame() {
    if (LocalizationManager::instance)
        TranslateText();
}

void LocalizationUIText::TranslateText() {
    if (const Ref<Text> label = object.Get<Text>())
        label->SetText(LocalizationManager::GetText(key));
}

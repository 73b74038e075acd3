/*
 * Keeps a button in step with one level: hidden without a level, locked until custom mode is
 * unlocked there, and otherwise leading to that level's waves.
 */
#include "game/menu/CustomWavesButton.h"

#include <utility>

#include "engine/panels/Button.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/menu/CustomMode.h"
#include "game/menu/CustomWavesPage.h"

void CustomWavesButton::OnCreated() {
    object.Get<Button>()->Pressed.Add(*this, [this] { CustomWavesPage::OpenFor(level); });
}

void CustomWavesButton::ShowFor(const std::string& sceneName) {
    level = sceneName;
    object.SetActive(!level.empty());
    const bool isOpen = !level.empty() && IsCustomModeUnlocked(level);
    object.Get<Button>()->SetLocked(!isOpen);
    LocalizationUIText& text = *object.Get<LocalizationUIText>();
    text.autoRecoverKey = false;
    const std::string key = isOpen ? "WriteWaves" : "WinAtHardFirst";
    // The text is translated only when the key differs, so repeated calls cost little.
    if (std::exchange(text.key, key) != key)
        text.TranslateText();
}

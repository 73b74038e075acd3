/*
 * Compares a text typed into the menu's code field with two codes, and unlocks either all
 * configured achievements or one technology. Accepted codes are saved and answered with a sound;
 * others get a warning as the field's hint. A separate button, shown for debugging, turns on god
 * mode.
 */
#include "game/menu/HiddenCodes.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizedHint.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

constexpr int TechOfTheCode = 2;

}  // namespace

void HiddenCodes::Describe(ClassOf<HiddenCodes>& it) {
    it.Field("achievementsCode", &HiddenCodes::achievementsCode);
    it.Field("researchCode", &HiddenCodes::researchCode);
    it.Field("field", &HiddenCodes::field);
    it.Field("godMode", &HiddenCodes::godMode);
}

void HiddenCodes::OnFirstFrame() {
    field->Confirmed.Add(*this, [this] { UnlockAchievements(); });
    // Brings back the field's own hint after a refusal has replaced it.
    field->Begun.Add(*this, [this] { field->object.Get<LocalizedHint>()->Translate(); });
    godMode->Pressed.Add(*this, [this] { ActivateDebugAndGodMode(); });
    // Read once, so a later change of DebugMode neither shows nor hides the button.
    godMode->object.SetActive(AppSettings::instance->DebugMode);
}

void HiddenCodes::UnlockAchievements() const {
    AppSettings& settings = *AppSettings::instance;
    const std::string code = field->Get();
    field->SetText("");
    if (code == achievementsCode) {
        for (const AchievementsConfiguration::AchievementData& achievement :
             settings.achievementsConfig.achievements)
            AddOnce(settings.acquiredAchievements, achievement.id);
        Saved::Write(AppSettings::acquiredAchievementsPrefKey, settings.acquiredAchievements);
    } else if (code == researchCode) {
        AddOnce(settings.unlockedTech, TechOfTheCode);
        Saved::Write(AppSettings::unlockedTeckPrefKey, settings.unlockedTech);
    } else {
        field->SetHint(LocalizationManager::GetText("NoSuchCode"), "warning");
        // Returning here keeps the sound of success for accepted codes.
        return SoundManager::instance->PlayError();
    }
    SoundManager::instance->PlayTaskComplete();
}

void HiddenCodes::ActivateDebugAndGodMode() const {
    // This is not written to Saved, and a second press doesn't turn it off.
    AppSettings::instance->GodMode = true;
    godMode->SetSelected(true);
}

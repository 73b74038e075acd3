#include "game/command_ui/boards/ButtonHints.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

std::string NameOnHand(const Controls::Control& control) {
    const std::string side = control.hand == Side::Left ? "Left" : "Right";
    return (control.isPaired ? LocalizationManager::GetText(side) + " " : "") + control.name;
}

}  // namespace

void ButtonHints::Hint::Describe(ClassOf<Hint>& it) {
    it.Field("deed", &Hint::deed);
    it.Field("row", &Hint::row);
}

void ButtonHints::Describe(ClassOf<ButtonHints>& it) {
    it.Field("hints", &ButtonHints::hints);
}

void ButtonHints::OnLateFrame() {
    for (const Hint& hint : hints) {
        const Controls::Control control = Controls::For(hint.deed);
        hint.row->SetActive(bool(control));
        if (!control)
            continue;
        Text& key = *hint.row->FindChild("Key")->Get<Text>();
        key.SetIcon(control.icon);
        key.SetText(NameOnHand(control));
        // The button of the arc begins a flight too, unless that is switched off.
        const bool flies = AppSettings::instance->jetPackMode != AppSettings::JetPackMode::Disabled &&
                           !ZelvorPlayerController::instance->jetPackDisabled;
        LocalizationUIText& job = *hint.row->FindChild("Job")->Get<LocalizationUIText>();
        if (const char* const name = flies ? "Jet pack" : "Teleport";
            hint.deed == Controls::Deed::Fly && job.key != name) {
            job.key = name;
            job.TranslateText();
        }
    }
}

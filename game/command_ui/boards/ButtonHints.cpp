#include "game/command_ui/boards/ButtonHints.h"

#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ControlSign.h"
#include "game/player/ZelvorPlayerController.h"

void ButtonHints::OnLateFrame() {
    for (const Ref<ControlSign>& sign : object.GetAllBelow<ControlSign>(Inactive::Include)) {
        const Ref<SceneObject> row = sign->object.Parent();
        row->SetActive(bool(Controls::For(sign->deed)));
        // The button of the arc begins a flight too, unless that is switched off.
        const bool flies = AppSettings::instance->jetPackMode != AppSettings::JetPackMode::Disabled &&
                           !ZelvorPlayerController::instance->jetPackDisabled;
        LocalizationUIText& job = *row->FindChild("Job")->Get<LocalizationUIText>();
        if (const char* const name = flies ? "Jet pack" : "Teleport";
            sign->deed == Controls::Deed::Fly && job.key != name) {
            job.key = name;
            job.TranslateText();
        }
    }
}

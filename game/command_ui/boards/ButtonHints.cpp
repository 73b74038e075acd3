#include "game/command_ui/boards/ButtonHints.h"

#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ControlSign.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

void ButtonHints::OnLateFrame() {
    for (const Ref<ControlSign>& sign : object.GetAllBelow<ControlSign>(Inactive::Include)) {
        const Ref<SceneObject> row = sign->object.Parent();
        const bool teleports = RigTravel::Teleports();
        row->SetActive(Controls::For(sign->deed) && !(teleports && sign->deed == Controls::Deed::Walk));
        // The button of the arc begins a flight, unless that is switched off.
        const bool flies = !teleports &&
                           AppSettings::instance->jetPackMode != AppSettings::JetPackMode::Disabled &&
                           !ZelvorPlayerController::instance->jetPackDisabled;
        LocalizationUIText& job = *row->FindChild("Job")->Get<LocalizationUIText>();
        if (const char* const name = flies ? "Jet pack" : "Teleport";
            sign->deed == Controls::Deed::Fly && job.key != name) {
            job.key = name;
            job.TranslateText();
        }
    }
}

/*
 * Goes over the control signs below its object late in the frame, hides the rows whose button has
 * no work here, and names the job of the Fly button. It keeps no state of its own: the way of
 * travel, the settings and the snap points are asked anew, so a change shows without an event.
 */
#include "game/command_ui/boards/ButtonHints.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ControlSign.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TeleportSnapPoint.h"

namespace {

// One valid point is enough. With none at all the result is false.
bool HasPlacesForArc() {
    return std::ranges::any_of(FindAll<TeleportSnapPoint>(),
                               [](const Ref<TeleportSnapPoint>& point) { return point->IsValidPoint(); });
}

}  // namespace

void ButtonHints::OnLateFrame() {
    using Controls::Deed;
    // The button of the arc begins a flight, unless that is switched off.
    const bool teleports = RigTravel::Teleports();
    const bool flies = !teleports &&
                       AppSettings::instance->jetPackMode != AppSettings::JetPackMode::Disabled &&
                       !ZelvorPlayerController::instance->jetPackDisabled;
    // Who can do neither still gets onto towers with it, where there are any.
    const bool hasArc = teleports || flies || HasPlacesForArc();
    // Hidden rows must be included, or a row that was once switched off would not be found again
    // to be switched on.
    for (const Ref<ControlSign>& sign : object.GetAllBelow<ControlSign>(Inactive::Include)) {
        const bool isIdle = (sign->deed == Deed::Walk && teleports) || (sign->deed == Deed::Fly && !hasArc);
        const Ref<SceneObject> row = sign->object.Parent();
        row->SetActive(!isIdle && Controls::For(sign->deed));
        LocalizationUIText& job = *row->FindChild("Job")->Get<LocalizationUIText>();
        // The text is translated again only when its key changes, not in every frame.
        if (const char* const name = flies ? "Jet pack" : "Teleport";
            sign->deed == Deed::Fly && job.key != name) {
            job.key = name;
            job.TranslateText();
        }
    }
}

/*
 * Shows and works the ramp of the ship found above it. Press only asks the ship, and the words
 * follow doorOpened each frame, so they change when the door's state does.
 */
#include "game/vehicles/ships/RampSwitch.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"

void RampSwitch::Describe(ClassOf<RampSwitch>& it) {
    it.Field("words", &RampSwitch::words);
    it.Method("Press", &RampSwitch::Press);
}

void RampSwitch::OnCreated() {
    ship = object.GetAbove<RideableDropshipVFXController>();
}

void RampSwitch::OnLateFrame() {
    words->SetText(LocalizationManager::GetText(ship->doorOpened ? "Close ramp" : "Open ramp"));
}

void RampSwitch::Press() {
    ship->AskForDoor();
}

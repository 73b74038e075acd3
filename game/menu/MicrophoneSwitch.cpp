/*
 * Shows the opposite of the mute flag before it listens for changes, then passes each change,
 * inverted back, to the settings, the saved preference and the player's controller.
 */
#include "game/menu/MicrophoneSwitch.h"

#include "engine/panels/Switch.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/ZelvorPlayerController.h"

void MicrophoneSwitch::OnFirstFrame() {
    Switch& control = *object.Get<Switch>();
    control.SetOn(!AppSettings::instance->audioMuted);
    control.Changed.Add(*this, &MicrophoneSwitch::Set);
}

void MicrophoneSwitch::Set(bool isOpen) {
    AppSettings::instance->audioMuted = !isOpen;
    Saved::Write(AppSettings::mutedPrefKey, !isOpen);
    ZelvorPlayerController::instance->MutePushTalkMic(!isOpen);
}

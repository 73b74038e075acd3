/*
 * Sets effects to 0.2 and music to 0.5, or both to 1, skipping either one whose volume is saved,
 * and then applies the sound settings.
 */
#include "game/multiplayer/voice/RoomForVoices.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"

void LeaveRoomForVoices(bool leaves) {
    AppSettings& settings = *AppSettings::instance;
    if (!Saved::Has(AppSettings::sfxVolumePrefKey))
        settings.sfxLevel = leaves ? 0.2f : 1;
    if (!Saved::Has(AppSettings::musicVolumePrefKey))
        settings.musicLevel = leaves ? 0.5f : 1;
    settings.ApplySound();
}

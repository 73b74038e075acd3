/*
 * Counts down while the pad of the `VRInput` on the same object is held, and at the end plays a
 * sound and reloads the level. Letting go fills the countdown again, so only one unbroken hold
 * counts: two of 3 seconds do nothing.
 */
#include "game/spares/scripts/DemoReseter.h"

#include "engine/Game.h"
#include "engine/data/Preferences.h"
#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/interaction/VRInput.h"

void DemoReseter::Describe(ClassOf<DemoReseter>& it) {
    it.Field("counter", &DemoReseter::counter);
}

void DemoReseter::OnFirstFrame() {
    vrInput = object.Get<VRInput>();
}

void DemoReseter::OnFrame() {
    if (!vrInput->PadPressed()) {
        counter = HoldSeconds;
        return;
    }
    counter -= FrameTime();
    if (counter >= 0)
        return;
    // The level takes some frames to go, and in those the pad is still held.
    counter = HoldSeconds;
    Reset();
}

void DemoReseter::Reset() {
    SoundManager::instance->PlayTaskComplete();
    // This comes before the reload, so that the new level starts without the old preferences.
    if (AppSettings::instance->DebugMode)
        Game::Current()->preferences.DeleteAll();
    CoreSceneLoader::instance->ReloadCurrentLevel();
}

/*
 * Brings the intro scene into the menu for a player who is awaited and takes it out again
 * afterwards. AwaitPlayer leaves the mark, OnFirstFrame uses it up and calls LoadIntro, and
 * EndIntro, called from the intro scene on arrival, begins the way back to the plain menu.
 */
#include "game/tutorials/arrival/IntroManager.h"

#include <utility>

#include "engine/content/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/paths/WalkArea.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/world/map/EditorDoorController.h"

namespace {

constexpr const char* IntroScene = "IntroScene";
constexpr const char* AwaitedPrefKey = "ArrivalAwaited";

bool IsAwaited() {
    return AppSettings::instance->FirstTimePlaying || Saved::Has(AwaitedPrefKey);
}

}  // namespace

void IntroManager::Describe(ClassOf<IntroManager>& it) {
    it.Field("controlRoomDoorController", &IntroManager::controlRoomDoorController);
    it.Field("dock", &IntroManager::dock);
    it.Field("ways", &IntroManager::ways);
    it.Field("musicAudioSource", &IntroManager::musicAudioSource);
}

void IntroManager::OnFirstFrame() {
    if (!IsAwaited())
        return;
    // Both marks go before the loading, since either alone would bring the intro again at the next
    // visit.
    AppSettings::instance->FirstTimePlaying = false;
    Game::Current()->preferences.Delete(AwaitedPrefKey);
    LoadIntro();
}

void IntroManager::OnFrame() {
    if (AppSettings::instance->DebugMode && input->Get(Key::B).wentDown)
        LoadIntro();
}

void IntroManager::AwaitPlayer() {
    AppSettings::instance->FirstTimePlaying = true;
    Saved::Write(AwaitedPrefKey, true);
}

bool IntroManager::IsGuiding() {
    return instance && (instance->loaded || IsAwaited());
}

void IntroManager::LoadIntro() {
    // A second call while the intro is loaded or still ending does nothing, so the scene isn't
    // added twice.
    if (std::exchange(loaded, true))
        return;
    musicAudioSource->Stop();
    dock->SetActive(true);
    // From the ship one sees where to go.
    controlRoomDoorController->OpenDoor();
    // Locked after it is opened, and therefore unlocked in EndIntro before it is closed.
    controlRoomDoorController->LockDoor();
    Game::Current()->scenes.Load(IntroScene, SceneMode::Add);
}

void IntroManager::EndIntro() {
    constexpr float UntilTheDoorIsShut = 3;
    musicAudioSource->Play();
    controlRoomDoorController->UnlockDoor();
    controlRoomDoorController->CloseDoor();
    // loaded stays true until then, so IsGuiding still holds while the door shuts.
    Delay(UntilTheDoorIsShut, &IntroManager::UnloadScene);
}

void IntroManager::UnloadScene() {
    Game::Current()->scenes.Unload(IntroScene);
    ways->Bake();
    loaded = false;
}

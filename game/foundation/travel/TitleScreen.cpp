#include "game/foundation/travel/TitleScreen.h"

#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/headset/StillPicture.h"
#include "engine/input/Input.h"
#include "engine/panels/Bar.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/travel/CoreSceneLoader.h"

namespace {

/// In tenths.
constexpr int Full = 10;

/// Going up, so that panels behind this have no use for it any more.
bool WasAnyKeyPressed() {
    for (int key = 0; key < KeyCount; ++key)
        if (input->Get(Key(key)).wentUp)
            return true;
    return false;
}

}  // namespace

void TitleScreen::Describe(ClassOf<TitleScreen>& it) {
    it.Field("window", &TitleScreen::window);
    it.Field("headset", &TitleScreen::headset);
    it.Field("bars", &TitleScreen::bars);
    it.Field("prompts", &TitleScreen::prompts);
}

void TitleScreen::OnCreated() {
    // A run may begin in any scene.
    if (*CoreSceneLoader::LoadSceneName != CoreSceneLoader::FirstStart ||
        Game::Current()->scenes.Active().Name() != CoreSceneLoader::LoaderScene)
        object.Destroy();
}

void TitleScreen::OnLateFrame() {
    window->SetActive(!input->headset.isShowing);
    headset->SetActive(input->headset.isShowing);
    if (Game::Current()->scenes.Active().Name() != CoreSceneLoader::MenuScene)
        return;
    const bool isReady = gameScreen->isComplete;
    most = std::max(most, gameScreen->missing);
    if (const int tenths = isReady ? Full : Full * (most - gameScreen->missing) / most; tenths != shown)
        Show(tenths, isReady);
    isOver |= isReady && (!*awaitsKey || WasAnyKeyPressed());
}

void TitleScreen::Show(int tenths, bool isReady) {
    shown = tenths;
    for (const Ref<Bar>& bar : bars)
        bar->SetValue(float(tenths) / Full);
    for (const Ref<SceneObject>& prompt : prompts)
        prompt->SetActive(isReady && *awaitsKey);
    // The menu's music takes over from the hum of loading.
    if (isReady)
        object.GetAbove<SoundSource>()->Stop();
    // A headset keeps pictures of it.
    stillPictures->clear();
}

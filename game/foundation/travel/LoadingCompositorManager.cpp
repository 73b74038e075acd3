#include "game/foundation/travel/LoadingCompositorManager.h"

#include <cmath>

#include "engine/content/Scenes.h"
#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Group.h"
#include "engine/scenery/Camera.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingWatchdog.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/tutorials/TipGeneratorController.h"

namespace {

/// The first frames of a scene are slow, and had better not be seen.
constexpr float SecondsBeforeFading = 0.1f;

double Now() {
    return Game::Current()->clock.RealNow();
}

}  // namespace

void LoadingCompositorManager::Describe(ClassOf<LoadingCompositorManager>& it) {
    it.Field("cubemapLayer", &LoadingCompositorManager::cubemapLayer);
    it.Field("textLayer", &LoadingCompositorManager::textLayer);
    it.Field("textLayerCustom", &LoadingCompositorManager::textLayerCustom);
    it.Field("fadeOutTime", &LoadingCompositorManager::fadeOutTime);
    it.Field("fadeInTime", &LoadingCompositorManager::fadeInTime);
    it.Field("fixedTextPosition", &LoadingCompositorManager::fixedTextPosition);
}

void LoadingCompositorManager::OnCreated() {
    if (instance)
        return object.Destroy();
    instance = *this;
    object.Persist();
}

void LoadingCompositorManager::ShowLoadingScreen() {
    LogInfo("showloadingscreen - " + *CoreSceneLoader::LoadSceneName);
    object.Get<LoadingWatchdog>()->Watch();
    if (!IsVisible())
        object.Get<SoundSource>()->Play();
    if (!std::exchange(isShown, true))
        changed = Now();
    // There is nothing to fade from.
    if (Game::Current()->scenes.Active().Name() == CoreSceneLoader::LoaderScene)
        cover = 1;
    cubemapLayer->SetActive(true);
    ChoosePanel();
}

void LoadingCompositorManager::HideLoadingScreen() {
    object.Get<LoadingWatchdog>()->Rest();
    if (std::exchange(isShown, false))
        changed = Now();
}

float LoadingCompositorManager::SecondsShown() const {
    return isShown ? static_cast<float>(Now() - changed) : 0;
}

void LoadingCompositorManager::ChoosePanel() const {
    const bool isCustom = *CoreSceneLoader::LoadSceneName == "WorldBuilder";
    (isCustom ? textLayer : textLayerCustom)->SetActive(false);
    SceneObject& panel = *(isCustom ? textLayerCustom : textLayer);
    if (panel.IsActiveSelf())
        return;
    panel.SetActive(true);
    panel.Get<TipGeneratorController>()->GenerateTip();
}

void LoadingCompositorManager::OnLateFrame() {
    if (!cubemapLayer->IsActiveSelf())
        return;
    Fade();
    if (!fixedTextPosition)
        FollowHead();
    if (IsVisible())
        return;
    object.Get<SoundSource>()->Stop();
    for (const Ref<SceneObject>& layer : {cubemapLayer, textLayer, textLayerCustom})
        layer->SetActive(false);
    playerCam = nullptr;
}

void LoadingCompositorManager::Fade() {
    const Clock& clock = Game::Current()->clock;
    const auto share = [&](float seconds) { return seconds > 0 ? clock.RealFrameTime() / seconds : 1; };
    if (isShown)
        cover = Clamp01(cover + share(fadeOutTime));
    else if (clock.HasReachedReal(changed + SecondsBeforeFading))
        cover = Clamp01(cover - share(fadeInTime));

    object.Get<SoundSource>()->volume = cover;
    for (const Ref<Group>& group : object.GetAllBelow<Group>())
        if (group->Alpha() != cover)
            group->SetAlpha(cover);
}

void LoadingCompositorManager::FollowHead() {
    const Ref<Camera> camera = CoreUtils::MainCameraCached();
    if (!camera)
        return;
    transform.SetPosition(camera->transform.Position());
    // In a window it is a picture. In a headset it is a place: what turns with the head makes people ill.
    if (!input->headset.isShowing) {
        transform.SetRotation(camera->transform.Rotation());
    } else if (camera != playerCam) {
        const Vector3 ahead = camera->transform.Forward();
        transform.SetRotation(Quaternion::Euler(0, std::atan2(ahead.x, ahead.z) * ToDegrees, 0));
    }
    playerCam = camera;
}

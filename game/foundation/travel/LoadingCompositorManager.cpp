/*
 * Fades a backdrop, a panel and a sound in and out over changes of scene, through one instance
 * that persists. ShowLoadingScreen and HideLoadingScreen mostly flip a flag and note the time;
 * OnLateFrame does the work. As long as the backdrop is active, it places the layers, moves the
 * cover towards 0 or 1, gives still pictures to the headset, and switches the layers off once the
 * cover is back at 0. Times come from the real clock, so a stopped game clock doesn't hold it up.
 */
#include "game/foundation/travel/LoadingCompositorManager.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Scenes.h"
#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Group.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingStills.h"
#include "game/foundation/travel/TitleScreen.h"

namespace {

/// The first frames of a scene are slow, and had better not be seen.
constexpr float SecondsBeforeFading = 0.1f;
/// In metres, as the template has them.
constexpr float DistanceOfSides = 6;

}  // namespace

void LoadingCompositorManager::Describe(ClassOf<LoadingCompositorManager>& it) {
    it.Field("cubemapLayer", &LoadingCompositorManager::cubemapLayer);
    it.Field("front", &LoadingCompositorManager::front);
    it.Field("around", &LoadingCompositorManager::around);
    it.Field("textLayer", &LoadingCompositorManager::textLayer);
    it.Field("textLayerCustom", &LoadingCompositorManager::textLayerCustom);
    it.Field("title", &LoadingCompositorManager::title);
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
    Shown.Raise();
    // Asked before the flag is set below: the sound starts only if the screen was gone altogether,
    // and plays on if it was still fading.
    if (!IsVisible())
        object.Get<SoundSource>()->Play();
    // Only the step from hidden to shown sets the time, so repeated calls don't set SecondsShown
    // back to 0.
    if (!std::exchange(isShown, true))
        changed = Game::Current()->clock.RealNow();
    // There is nothing to fade from.
    if (Game::Current()->scenes.Active().Name() == CoreSceneLoader::LoaderScene)
        cover = 1;
    // OnLateFrame returns early while this layer is off, so nothing would fade in without it.
    cubemapLayer->SetActive(true);
    ChoosePanel();
}

void LoadingCompositorManager::ShowAtOnce() {
    ShowLoadingScreen();
    cover = 1;
}

void LoadingCompositorManager::HideLoadingScreen() {
    Hidden.Raise();
    // Hiding twice must not move the time, or the wait before fading would start again.
    if (std::exchange(isShown, false))
        changed = Game::Current()->clock.RealNow();
}

float LoadingCompositorManager::SecondsShown() const {
    return isShown ? static_cast<float>(Game::Current()->clock.RealNow() - changed) : 0;
}

void LoadingCompositorManager::ChoosePanel() const {
    if (title)
        return;
    const bool isCustom = *CoreSceneLoader::LoadSceneName == "WorldBuilder";
    (isCustom ? textLayer : textLayerCustom)->SetActive(false);
    SceneObject& panel = *(isCustom ? textLayerCustom : textLayer);
    if (panel.IsActiveSelf())
        return;
    panel.SetActive(true);
    // The stills show the panel that was just replaced. Once the list is empty, HandToHeadset
    // takes new ones.
    stillPictures->clear();
}

void LoadingCompositorManager::OnLateFrame() {
    if (!cubemapLayer->IsActiveSelf())
        return;
    if (!fixedTextPosition)
        FollowHead();
    around->SetActive(input->headset.isShowing || fixedTextPosition);
    // Fade comes first, since both HandToHeadset and the check for visibility go by the cover that
    // it has just set.
    Fade();
    HandToHeadset();
    if (IsVisible())
        return;
    object.Get<SoundSource>()->Stop();
    for (const Ref<SceneObject>& layer : {cubemapLayer, textLayer, textLayerCustom})
        layer->SetActive(false);
    if (title)
        title->object.Destroy();
    // The next time it comes up, StandInRoom takes the head's place anew.
    placeInRoom.reset();
}

void LoadingCompositorManager::Fade() {
    const Clock& clock = Game::Current()->clock;
    // The part of a fade that one frame makes up: 0.05 seconds of 0.25 are 0.2, so five such
    // frames cover the scene. A time of 0 gives 1, which ends the fade at once and avoids dividing
    // by zero.
    const auto share = [&](float seconds) { return seconds > 0 ? clock.RealFrameTime() / seconds : 1; };
    // Covering starts right away. Uncovering waits for the delay, a complete picture and the end
    // of the title, if there is one; until then the cover stays as it is.
    if (isShown)
        cover = Clamp01(cover + share(fadeOutTime));
    else if (clock.HasReachedReal(changed + SecondsBeforeFading) && gameScreen->isComplete &&
             (!title || title->IsOver()))
        cover = Clamp01(cover - share(fadeInTime));
    gameScreen->isCovered = cover >= 1;

    object.Get<SoundSource>()->volume = cover;
    for (const Ref<Group>& group : object.GetAllBelow<Group>())
        if (group->Alpha() != cover)
            group->SetAlpha(cover);
}

void LoadingCompositorManager::FollowHead() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera)
        return;
    // In a window it is a picture. In a headset it is a place: what turns with the head makes people ill.
    if (input->headset.isShowing && camera->object.Parent()) {
        StandInRoom(*camera);
    } else {
        placeInRoom.reset();
        transform.SetLocalPlace(camera->transform.Position(), camera->transform.Rotation(), Vector3::One);
    }
    FitBackdrop(*camera);
}

void LoadingCompositorManager::StandInRoom(const Camera& camera) {
    if (!placeInRoom) {
        const Vector3 ahead = camera.transform.LocalRotation().Forward();
        // Only the turn about the upright axis is kept, so the panel stays level when the player
        // looks up or down. Ahead of (1, 0, 0) gives atan2(1, 0), which is 90 degrees.
        placeInRoom = {camera.transform.LocalPosition(),
                       Quaternion::Euler(0, std::atan2(ahead.x, ahead.z) * ToDegrees, 0)};
    }
    const Transform& floor = camera.object.Parent()->transform;
    // The place is kept relative to the camera's parent and turned into world terms each frame, so
    // it moves along when the floor does.
    transform.SetLocalPlace(floor.PointToWorld(placeInRoom->position),
                            floor.Rotation() * placeInRoom->rotation, floor.WorldScale());
}

void LoadingCompositorManager::HandToHeadset() const {
    // Still pictures can't fade, so the canvases do that, in the same place.
    if (cover < 1 || !input->headset.isShowing)
        return stillPictures->clear();
    const Ref<Camera> camera = Camera::Main();
    // Pictures are taken only while the list is empty, not in every covered frame. ChoosePanel and
    // TitleScreen::Show empty it when the panel looks different.
    if (stillPictures->empty() && camera && camera->object.Parent())
        *stillPictures = StillsOfLoadingScreen(*cubemapLayer,
                                               *(title                       ? title->headset
                                                 : textLayer->IsActiveSelf() ? textLayer
                                                                             : textLayerCustom),
                                               camera->object.Parent()->transform);
}

void LoadingCompositorManager::FitBackdrop(const Camera& camera) const {
    const bool isAround = input->headset.isShowing;
    // A side is 90 degrees wide; it comes nearer to fill a window that is wider.
    const float aspect = float(gameScreen->width) / float(std::max(gameScreen->height, 1));
    // With a field of view of 90 degrees and a window of 16 to 9, this is 1 * 1.78, and the side
    // comes from 6 to about 3.4 metres. Below 1 it counts as 1, so the side is never farther away
    // than 6.
    const float reach = std::tan(camera.fieldOfView / 2 * ToRadians) * std::max(aspect, 1.0f);
    front->transform.SetLocalPosition({0, 0, DistanceOfSides / (isAround ? 1 : std::max(reach, 1.0f))});
}

/*
 * Each frame, places the plate above the head, turns it away from the camera's side and scales it
 * with distance, or hides it.
 */
#include "game/player/VisualStatus.h"

#include "engine/maths/Numbers.h"
#include "game/foundation/utilities/CoreUtils.h"

namespace {

// In metres.
constexpr float AboveEyes = 0.36f;
constexpr float ShownWithin = 30;
constexpr float DoubledAt = 70;

}  // namespace

void VisualStatus::Describe(ClassOf<VisualStatus>& it) {
    it.Field("uiRoot", &VisualStatus::uiRoot);
    it.Field("head", &VisualStatus::head);
    it.Field("isBot", &VisualStatus::isBot);
}

void VisualStatus::OnLateFrame() {
    const Ref<SceneObject> camera = CoreUtils::GetMainCameraGO();
    const Vector3 place = head->transform.Position() + Vector3::Up * AboveEyes;
    const Vector3 away = camera ? place - camera->transform.Position() : Vector3::Forward;
    // Without a camera the distance counts as 1, so the plate isn't hidden for being far.
    ShowingUI = avatar && (isBot || !IsMine()) && away.Length() <= ShownWithin;
    uiRoot->SetActive(ShowingUI);
    if (!ShowingUI)
        return;
    uiRoot->transform.SetPlace(place, Quaternion::Look(away.Flat()));
    // At 30 metres, the farthest it shows, the scale is 1 + 30 / 70, about 1.43.
    uiRoot->transform.SetLocalScale(Vector3::One * Blend(1.0f, 2.0f, away.Length() / DoubledAt));
}

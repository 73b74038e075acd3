#include "game/actors/visuals/FloatingSign.h"

#include "engine/panels/Panels.h"
#include "engine/scenery/Camera.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

/// On a flat screen, task and radar lie in the upper corners. A sign that slid under them would leave loose
/// ends.
bool IsUnderDisplays(Vector3 place) {
    constexpr float TaskWidth = 0.25f, RadarWidth = 0.18f, Height = 0.22f;
    const Ref<SceneObject> viewer =
        AppSettings::instance && AppSettings::instance->FPSMode ? Viewer() : nullptr;
    const Ref<Camera> camera = viewer ? viewer->Get<Camera>() : nullptr;
    if (!camera)
        return false;
    const Vector3 pixel = camera->PixelOf(place);
    const Vector2 window = Panels::Current().window;
    return pixel.z > 0 && pixel.y > window.y * (1 - Height) &&
           (pixel.x < window.x * TaskWidth || pixel.x > window.x * (1 - RadarWidth));
}

}  // namespace

void FloatingSign::OnLateFrame() {
    constexpr float Invisible = 0.0001f;
    const float scale = FaceViewer(transform, steadyFrom);
    const bool isOver = AppSettings::instance && AppSettings::instance->gameState == GameState::GameEnded;
    transform.SetLocalScale(size * (isOver || IsUnderDisplays(transform.Position()) ? Invisible : scale));
}

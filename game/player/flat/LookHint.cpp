#include "game/player/flat/LookHint.h"

#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "game/player/flat/FPSController.h"

namespace {

/// Some corners are in the window, and some are not.
bool IsCut(const Canvas& panel, const Camera& camera) {
    const Vector2 window = Panels::Current().window, half = panel.Extent() * 0.5f;
    int seen = 0;
    for (const float x : {-half.x, half.x})
        for (const float y : {-half.y, half.y}) {
            const Vector3 at = camera.PixelOf(panel.transform.PointToWorld({x, y, 0}));
            seen += at.z > 0 && at.x >= 0 && at.x <= window.x && at.y >= 0 && at.y <= window.y;
        }
    return seen > 0 && seen < 4;
}

}  // namespace

void LookHint::Describe(ClassOf<LookHint>& it) {
    it.Field("prompt", &LookHint::prompt);
}

void LookHint::OnFirstFrame() {
    constexpr float SecondsBetweenLooks = 0.2f;
    Repeat(SecondsBetweenLooks, SecondsBetweenLooks, &LookHint::Look);
}

bool LookHint::IsPanelCut() const {
    constexpr float InReach = 6;
    const FPSController& controller = *object.Get<FPSController>();
    if (!controller.hasUIinFront || controller.IsFromAbove())
        return false;
    const Camera& camera = *controller.playerCamera;
    for (const Ref<Canvas>& panel : FindAll<Canvas>())
        if (!panel->onScreen &&
            Distance(panel->transform.Position(), camera.transform.Position()) < InReach &&
            panel->object.GetBelow<Button>() && IsCut(*panel, camera))
            return true;
    return false;
}

/*
 * Five times a second, checks whether a near panel with buttons lies partly outside the window,
 * and shows or hides the prompt accordingly. IsPanelCut picks the canvases worth testing, and
 * IsCut projects the corners of their targets into window pixels. Without UI in front, or in the
 * view from above, no canvas is tested and the prompt is hidden.
 */
#include "game/player/flat/LookHint.h"

#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "game/player/flat/FPSController.h"

namespace {

/// Of what there is to point at, some corners are in the window, and some are not. The canvas itself may
/// reach farther.
bool IsCut(const Canvas& panel, const Camera& camera) {
    const Vector2 window = Panels::Current().window;
    bool isSeen = false, isMissed = false;
    for (const Painter::Target& target : panel.Targets()) {
        // What scrolls lies on something that doesn't.
        if (!target.limit.empty())
            continue;
        const auto& [low, high] = target.area;
        for (const Vector2 corner : {low, Vector2{low.x, high.y}, high, Vector2{high.x, low.y}}) {
            const Vector3 onPanel = target.place.Point({corner.x, corner.y, 0});
            const Vector3 at = camera.PixelOf(panel.transform.PointToWorld(onPanel));
            // With at.z at zero or below, the corner counts as missed whatever its x and y are.
            const bool isInside = at.z > 0 && at.x >= 0 && at.x <= window.x && at.y >= 0 && at.y <= window.y;
            (isInside ? isSeen : isMissed) = true;
        }
    }
    // In a window 1920 wide, corners at x 1800 and 2100 within its height make a cut panel. One
    // with all corners inside, or all outside, isn't cut.
    return isSeen && isMissed;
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

/*
 * Warnings and minerals share one canvas and pass through ShowText, which ignores anyone but the
 * owner; the way out has a canvas of its own. Show then computes place, turn and size for both. It
 * does so only when called, so a text that is to follow the view has to be shown again, and it
 * stays until it is hidden.
 */
#include "game/command_ui/multitool/MultitoolHUDController.h"

#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

/// At the lower end of the window, words would lie below the key that is shown there, behind the tool, or out
/// of view. The crosshair is always free.
Vector3 OrAtCrosshair(Vector3 place, const Camera& eyes) {
    constexpr float KeysAndTool = 0.35f;
    const Vector3 pixel = eyes.PixelOf(place);
    // A place behind the camera has no positive depth. In a window 1000 high, what lies at 350 or
    // lower moves to the crosshair.
    if (pixel.z > 0 && pixel.y > KeysAndTool * Panels::Current().window.y)
        return place;
    // At the same distance as the original place, so that the words keep their size.
    return eyes.transform.Position() + eyes.transform.Forward() * Distance(place, eyes.transform.Position());
}

}  // namespace

void MultitoolHUDController::Describe(ClassOf<MultitoolHUDController>& it) {
    it.Field("hudPanel", &MultitoolHUDController::hudPanel);
    it.Field("txtMessage", &MultitoolHUDController::txtMessage);
    it.Field("wayOut", &MultitoolHUDController::wayOut);
}

void MultitoolHUDController::Warn(const std::string& words, std::optional<Vector3> beside) {
    ShowText(words, true, beside);
}

void MultitoolHUDController::ShowMinerals(float value, Vector3 beside) {
    ShowText(LocalizationManager::GetNumber(value), false, beside);
}

void MultitoolHUDController::ShowText(const std::string& words, bool isWarning,
                                      std::optional<Vector3> beside) {
    if (!IsMine())
        return;
    txtMessage->SetText(words);
    // Empty before the first text, which therefore sets icon and colour whichever kind it is.
    if (std::exchange(showsWarning, isWarning) != isWarning) {
        txtMessage->SetIcon(isWarning ? "warning" : "minerals");
        txtMessage->SetColour(isWarning ? "warning" : "text");
    }
    Show(*hudPanel, beside);
}

void MultitoolHUDController::ShowWayOut() {
    if (IsMine() && !AppSettings::instance->FPSMode)
        Show(*wayOut, {});
}

void MultitoolHUDController::Show(SceneObject& panel, std::optional<Vector3> beside) const {
    constexpr float UnitsToTheDistance = 1800, AboveTool = 0.08f;
    const Ref<Camera> eyes = AppSettings::instance->FPSMode ? Pointing::View() : Camera::Main();
    // Without a camera there is nothing to face, and the panel stays as it was.
    if (!eyes)
        return;
    const Transform& tool = panel.Parent()->transform;
    const float size = tool.WorldScale().x;
    // Above as the viewer sees it, not along the tool's own axis, so turning the tool doesn't
    // swing the text around. The gap grows with the tool's scale.
    Vector3 place = beside.value_or(tool.Position() + eyes->transform.Up() * (AboveTool * size));
    if (AppSettings::instance->FPSMode && !IsViewerAbove())
        place = OrAtCrosshair(place, *eyes);
    const Vector3 way = place - eyes->transform.Position();
    panel.SetActive(true);
    panel.transform.SetPlace(
        place, AppSettings::instance->FPSMode ? eyes->transform.Rotation() : Quaternion::Look(way));
    // Growing with the distance keeps the apparent size. At 9 metres a unit measures 0.005; under
    // a tool of scale 2, half of that is set, since the parent doubles it.
    panel.transform.SetLocalScale(Vector3::One * (way.Length() / UnitsToTheDistance / size));
}

void MultitoolHUDController::HideText() {
    hudPanel->SetActive(false);
}

void MultitoolHUDController::Hide() {
    HideText();
    wayOut->SetActive(false);
}

#include "game/command_ui/multitool/MultitoolHUDController.h"

#include "engine/panels/Text.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

void MultitoolHUDController::Describe(ClassOf<MultitoolHUDController>& it) {
    it.Field("hudPanel", &MultitoolHUDController::hudPanel);
    it.Field("txtMessage", &MultitoolHUDController::txtMessage);
}

void MultitoolHUDController::ShowText(AlertType type, float mineralsValue, std::optional<Vector3> beside) {
    constexpr float UnitsToTheDistance = 1800, AboveTool = 0.08f;
    const Ref<Camera> eyes = AppSettings::instance->FPSMode ? Pointing::View() : Camera::Main();
    if (!IsMine() || !eyes)
        return;

    const bool isValue = type == AlertType::MineralsValue;
    constexpr const char* Words[] = {"Out of reach", "Invalid position", "", "Build it on crystals",
                                     "Too close", "Invalid position: no room", "Aim at open ground"};
    txtMessage->SetText(isValue ? LocalizationManager::GetNumber(mineralsValue)
                                : LocalizationManager::GetText(Words[int(type)]));
    if (std::exchange(shown, type) != type) {
        txtMessage->SetIcon(isValue ? "minerals" : "warning");
        txtMessage->SetColour(isValue ? "text" : "warning");
    }

    const float size = hudPanel->Parent()->transform.WorldScale().x;
    const Vector3 place =
        beside.value_or(hudPanel->Parent()->transform.Position() + eyes->transform.Up() * (AboveTool * size));
    const Vector3 way = place - eyes->transform.Position();
    hudPanel->SetActive(true);
    hudPanel->transform.SetPlace(
        place, AppSettings::instance->FPSMode ? eyes->transform.Rotation() : Quaternion::Look(way));
    hudPanel->transform.SetLocalScale(Vector3::One * (way.Length() / UnitsToTheDistance / size));
}

void MultitoolHUDController::HideText() {
    hudPanel->SetActive(false);
}

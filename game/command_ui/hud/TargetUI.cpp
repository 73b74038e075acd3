#include "game/command_ui/hud/TargetUI.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/maths/Vector.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Camera.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/player/ZelvorPlayerController.h"

void TargetUI::Describe(ClassOf<TargetUI>& it) {
    it.Field("uiRoot", &TargetUI::uiRoot);
    it.Field("panel", &TargetUI::panel);
    it.Field("hasScaleClamp", &TargetUI::hasScaleClamp);
    it.Field("scaleClamp", &TargetUI::scaleClamp);
    it.Field("distanceText", &TargetUI::distanceText);
    it.Field("distanceUnit", &TargetUI::distanceUnit);
}

void TargetUI::OnLateFrame() {
    const Ref<Camera> camera = Pointing::View();
    if (!camera)
        return;
    const Vector3 away = transform.Position() - camera->transform.Position();
    const float scale = 2.05f * away.Length();
    uiRoot->transform.SetLocalScale(Vector3::One * (hasScaleClamp ? std::min(scale, scaleClamp) : scale));
    uiRoot->transform.SetRotation(FacingOf(camera->transform));
    if (panel)
        panel->transform.SetPosition(PlaceInSky());
    if (distanceText)
        distanceText->SetText(std::to_string(RoundToNearest(away.Length())) + distanceUnit);
}

Vector3 TargetUI::PlaceInSky() const {
    constexpr float OverTheHorizon = 0.12f, BelowTheHud = 0.4f, HeightOfAGate = 10;
    const Vector3 place = transform.Position();
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return place;
    // From above too it is the player's: seen from there, the sign stays near its target.
    const Vector3 eyes = rig->centerEyeAnchor->transform.Position();
    const float distance = (place - eyes).Flat().Length();
    const float lowest = OverTheHorizon * distance, highest = std::max(BelowTheHud * distance, HeightOfAGate);
    return {place.x, eyes.y + std::clamp(place.y - eyes.y, lowest, highest), place.z};
}

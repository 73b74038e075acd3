#include "game/command_ui/hud/HeadDisplay.h"

#include "engine/panels/Canvas.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

void HeadDisplay::Describe(ClassOf<HeadDisplay>& it) {
    it.Field("flatSize", &HeadDisplay::flatSize);
    it.Field("distance", &HeadDisplay::distance);
}

void HeadDisplay::OnCreated() {
    headsetSize = object.Get<Canvas>()->size;
}

void HeadDisplay::OnLateFrame() {
    Canvas& canvas = *object.Get<Canvas>();
    canvas.onScreen = AppSettings::instance->FPSMode;
    canvas.size = canvas.onScreen ? flatSize : headsetSize;
    if (canvas.onScreen)
        return;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    transform.SetPlace(eyes.PointToWorld({0, 0, distance}), eyes.Rotation());
}

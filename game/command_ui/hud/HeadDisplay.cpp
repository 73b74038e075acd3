#include "game/command_ui/hud/HeadDisplay.h"

#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

void HeadDisplay::Describe(ClassOf<HeadDisplay>& it) {
    it.Field("flatSize", &HeadDisplay::flatSize);
    it.Field("distance", &HeadDisplay::distance);
    it.Field("lifted", &HeadDisplay::lifted);
    it.Field("liftedTo", &HeadDisplay::liftedTo);
}

void HeadDisplay::OnCreated() {
    headsetSize = object.Get<Canvas>()->size;
    if (lifted)
        headsetMargin = lifted->margin.y;
}

void HeadDisplay::OnLateFrame() {
    Canvas& canvas = *object.Get<Canvas>();
    canvas.onScreen = AppSettings::instance->FPSMode;
    canvas.size = canvas.onScreen ? flatSize : headsetSize;
    if (lifted) {
        lifted->y = canvas.onScreen ? Vertical::Top : Vertical::Bottom;
        lifted->margin.y = canvas.onScreen ? liftedTo : headsetMargin;
    }
    if (canvas.onScreen)
        return;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    transform.SetPlace(eyes.PointToWorld({0, 0, distance}), eyes.Rotation());
}

#include "game/command_ui/hud/HeadDisplay.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Canvas.h"
#include "engine/panels/Group.h"
#include "game/command_ui/hud/RoomAhead.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

void HeadDisplay::Describe(ClassOf<HeadDisplay>& it) {
    it.Field("flatSize", &HeadDisplay::flatSize);
    it.Field("distance", &HeadDisplay::distance);
}

void HeadDisplay::OnCreated() {
    headsetSize = object.Get<Canvas>()->size;
    scale = transform.LocalScale();
}

void HeadDisplay::OnLateFrame() {
    constexpr float RetreatRate = 4;
    // Who joins a match is in it before they see it.
    object.Get<Group>()->SetAlpha(RigTravel::IsBehindLoadingScreen() ? 0 : 1);
    Canvas& canvas = *object.Get<Canvas>();
    canvas.onScreen = AppSettings::instance->FPSMode;
    canvas.size = canvas.onScreen ? flatSize : headsetSize;
    if (canvas.onScreen)
        return;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // At once before a wall, and slowly back, so that a passing post doesn't have it swing.
    const float wanted = std::min(RoomAhead::instance->Now() / distance, 1.0f);
    nearness += (wanted - nearness) *
                (wanted < nearness ? 1 : 1 - std::exp(-RetreatRate * Game::Current()->clock.RealFrameTime()));
    transform.SetLocalScale(scale * nearness);
    transform.SetPlace(eyes.PointToWorld({0, 0, distance * nearness}), eyes.Rotation());
}

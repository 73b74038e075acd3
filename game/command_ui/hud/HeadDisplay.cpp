#include "game/command_ui/hud/HeadDisplay.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Canvas.h"
#include "engine/panels/Group.h"
#include "engine/physics/Physics.h"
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

float HeadDisplay::RoomAhead() const {
    constexpr float Nearest = 0.5f, Gap = 0.1f;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The frames of a cabin's windows stop no ray, and would stand before the words.
    if (rig.isOnVehicle)
        return Nearest;
    // Where lines are written: in the middle above the sight, and at both sides.
    constexpr Vector3 written[] = {{0, 0.2f, 1}, {-0.4f, 0.1f, 1}, {0.4f, 0.1f, 1}};
    const Transform& eyes = rig.centerEyeAnchor->transform;
    LayerMask solid = LayersNamed({"Default", "Ground", "EditedTerrain", "EditedThings"});
    // Units come and go, except for who lies beside a turret.
    if (rig.IsDead())
        solid |= LayersNamed({"Alive"});
    const float size = eyes.WorldScale().x;
    float room = distance;
    for (const Vector3& way : written)
        if (const std::optional<Hit> wall =
                physics->Ray(eyes.Position(), eyes.DirectionToWorld(way.Normalized()),
                             (distance + Gap) * way.Length() * size, solid, Triggers::Skip))
            room = std::min(room, wall->distance / (way.Length() * size) - Gap);
    return std::max(room, Nearest);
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
    const float wanted = RoomAhead() / distance;
    nearness += (wanted - nearness) *
                (wanted < nearness ? 1 : 1 - std::exp(-RetreatRate * Game::Current()->clock.RealFrameTime()));
    transform.SetLocalScale(scale * nearness);
    transform.SetPlace(eyes.PointToWorld({0, 0, distance * nearness}), eyes.Rotation());
}

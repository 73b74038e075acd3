#include "game/command_ui/hud/HeadDisplay.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Canvas.h"
#include "engine/panels/Group.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

namespace {

bool IsUnit(const SceneObject& object) {
    const Ref<ZelvorActor> actor = object.GetAbove<ZelvorActor>();
    return actor && actor->talvecRef;
}

}  // namespace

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
    // Where lines are written, above the sight. A post would pass between fewer of them.
    constexpr Vector3 written[] = {{0, 0.2f, 1}, {-0.45f, 0.1f, 1}, {-0.3f, 0.1f, 1}, {-0.15f, 0.1f, 1},
                                   {0, 0.1f, 1}, {0.15f, 0.1f, 1},  {0.3f, 0.1f, 1},  {0.45f, 0.1f, 1}};
    const Transform& eyes = rig.centerEyeAnchor->transform;
    // Alive are buildings too, and whoever bites. Heads and claws reach out of what stops a ray.
    constexpr float Overhang = 0.8f;
    const LayerMask solid = LayersNamed({"Default", "Ground", "EditedTerrain", "EditedThings", "Alive"});
    const auto isOwn = [&](const Hit& hit) {
        const Ref<SceneObject> top = hit.object->Root();
        return top.Get() == &rig.object || (rig.myCharacter && top.Get() == &rig.myCharacter->object);
    };
    const float size = eyes.WorldScale().x;
    float room = distance;
    for (const Vector3& way : written) {
        const float length = way.Length() * size;
        const std::vector<Hit> hits =
            physics->RayAll(eyes.Position(), eyes.DirectionToWorld(way.Normalized()),
                            (room + Gap + Overhang) * length, solid, Triggers::Skip);
        for (const Hit& hit : hits)
            if (!isOwn(hit))
                room = std::min(room, hit.distance / length - Gap - (IsUnit(*hit.object) ? Overhang : 0));
    }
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

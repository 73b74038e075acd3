/*
 * Projects plates onto one plane before the viewer, so that plates at different depths can be
 * compared for overlap and lifted clear of each other.
 */
#include "game/command_ui/hud/SeenPlate.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Box.h"

SeenPlate::SeenPlate(const Box& plate, const Transform& viewer) {
    const Vector3 place = viewer.PointToLocal(plate.transform.Position());
    // The floor keeps the divisions below finite for a plate beside or behind the viewer;
    // `isAhead` goes by the real depth.
    const float ahead = std::max(place.z, 0.01f);
    isAhead = place.z > 0;
    middle = Vector2{place.x, place.y} / ahead;
    half = plate.Extent() * (plate.transform.WorldScale().x / viewer.WorldScale().x / 2 / ahead);
}

bool SeenPlate::IsBeside(const SeenPlate& other) const {
    return std::abs(other.middle.x - middle.x) >= other.half.x + half.x;
}

float SeenPlate::LiftOver(const SeenPlate& other) const {
    constexpr float Gap = 1.3f;
    // With halves of 0.1 each, `apart` is 0.23; a middle 0.05 above the other's is lifted by 0.18.
    const float apart = other.half.y + half.y * Gap, above = middle.y - other.middle.y;
    return other.isAhead && !IsBeside(other) && std::abs(above) < apart ? apart - above : 0;
}

/*
 * Looks for the ground with a ray, and lays a copy of a template there, facing along the floor's
 * normal with a random twist; without ground, no mark is left.
 */
#include "game/gallery/look/Floor.h"

#include "engine/objects/Create.h"
#include "game/gallery/look/ShowDice.h"

std::optional<Hit> FloorAt(Vector3 place) {
    // The height of `place` doesn't count: the ray runs from 60 down to -60.
    return physics->Ray(place.Flat() + Vector3::Up * 60, -Vector3::Up, 120, LayersNamed({"Ground"}));
}

void LeaveMark(const SceneObject& mark, Vector3 place, float scale) {
    if (const std::optional<Hit> floor = FloorAt(place))
        Create(mark,
               {.position = floor->point, .rotation = Quaternion::Look(floor->normal, showDice->OnSphere())})
            ->transform.SetLocalScale(Vector3::One * scale);
}

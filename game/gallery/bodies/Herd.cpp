/*
 * On the first frame creates a grid of creatures that begins at this object, and gives each one's
 * `Rounds` two stops: first the place `way` off its own, then its own.
 */
#include "game/gallery/bodies/Herd.h"

#include "engine/objects/Create.h"
#include "game/gallery/bodies/Rounds.h"

void Herd::Describe(ClassOf<Herd>& it) {
    it.Field("creature", &Herd::creature);
    it.Field("rows", &Herd::rows);
    it.Field("columns", &Herd::columns);
    it.Field("gap", &Herd::gap);
    it.Field("way", &Herd::way);
}

void Herd::OnFirstFrame() {
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const Vector3 place = transform.PointToWorld(Vector3{float(column), 0, float(row)} * gap);
            // The stops are filled in right after creation, because `Rounds::OnFrame` can't work
            // with an empty list.
            Create(*creature, {.position = place})->Get<Rounds>()->stops = {
                place + transform.DirectionToWorld(way), place};
        }
}

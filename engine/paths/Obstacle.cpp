/*
 * Turns the box of a component into a blocker and keeps the one registered with Paths up to date.
 * Find computes the blocker anew in each frame, and Rest registers it; turning the component off
 * removes it. `seen` is last frame's result and `known` the registered one, so a moving box goes
 * on blocking where it last rested.
 */
#include "engine/paths/Obstacle.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/paths/Paths.h"

void Obstacle::Describe(ClassOf<Obstacle>& it) {
    it.Field("centre", &Obstacle::centre);
    it.Field("size", &Obstacle::size);
    it.Field("kind", &Obstacle::kind);
}

void Obstacle::OnEnabled() {
    seen = Find();
    Rest();
}

void Obstacle::OnFrame() {
    const Blocker now = Find();
    // Two equal frames in a row mean rest; without that, ground would be rebuilt all along a
    // movement.
    if (now == seen && seen != known)
        Rest();
    seen = now;
}

void Obstacle::OnDisabled() {
    Paths::instance->Unblock(*this);
}

void Obstacle::Rest() {
    known = seen;
    if (known != Blocker()) {
        Paths::instance->Block(*this, known);
        return;
    }
    Paths::instance->Unblock(*this);
    LogError(Path() + ": its size or centre is no number, so it blocks nothing");
}

Blocker Obstacle::Find() const {
    Blocker blocker;
    // The blocker left at its defaults is what Rest recognises as no box at all.
    if (!size.IsFinite() || !centre.IsFinite())
        return blocker;
    blocker.layer = object.layer;
    blocker.kind = kind;
    const Vector3 half = size * 0.5f;
    const Vector3 corners[] = {
        {-half.x, 0, -half.z}, {-half.x, 0, half.z}, {half.x, 0, half.z}, {half.x, 0, -half.z}};
    blocker.box = {transform.PointToWorld(centre), transform.PointToWorld(centre)};
    for (std::size_t i = 0; i < blocker.footprint.size(); ++i) {
        blocker.footprint[i] = transform.PointToWorld(centre + corners[i]);
        for (const float height : {-half.y, half.y}) {
            const Vector3 point = transform.PointToWorld(centre + corners[i] + Vector3::Up * height);
            WalkBox& box = blocker.box;
            box.low = {std::min(box.low.x, point.x), std::min(box.low.y, point.y),
                       std::min(box.low.z, point.z)};
            box.high = {std::max(box.high.x, point.x), std::max(box.high.y, point.y),
                        std::max(box.high.z, point.z)};
        }
    }
    return blocker;
}

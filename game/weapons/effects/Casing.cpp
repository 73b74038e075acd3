#include "game/weapons/effects/Casing.h"

#include "engine/physics/Physics.h"
#include "game/foundation/utilities/Dice.h"
#include "game/weapons/WeaponLayers.h"

void Casing::Launch(Vector3 launchVelocity) {
    velocity = launchVelocity;
    spin = dice->OnSphere() * 900;
    isFlying = true;
}

void Casing::OnFrame() {
    if (!isFlying || FrameTime() == 0)
        return;
    velocity += physics->Gravity() * FrameTime();
    const Vector3 from = transform.Position(), way = velocity * FrameTime();
    const auto floor =
        physics->Ray(from, way.Normalized(), way.Length(), WeaponLayers::Floors, Triggers::Skip);
    transform.Turn(spin * FrameTime());
    transform.SetPosition(floor ? floor->point + floor->normal * 0.006f : from + way);
    if (!floor)
        return;
    velocity = (velocity - floor->normal * (2 * Dot(velocity, floor->normal))) * 0.25f;
    isFlying = velocity.Length() > 0.4f;
}

/*
 * Moves a spent casing by hand, without a physics body. `Launch` sets its speed and spin and looks
 * up one floor height, and `OnFrame` then moves it until a bounce leaves it too slow. Before
 * `Launch` it does nothing.
 */
#include "game/weapons/effects/Casing.h"

#include <limits>

#include "engine/physics/Physics.h"
#include "game/foundation/utilities/Dice.h"
#include "game/weapons/WeaponLayers.h"

namespace {

/// Seconds from a gun's height; where it is by then, it finds its floor.
constexpr float TypicalFall = 0.7f;
constexpr float DeepestFall = 10;
constexpr float Thickness = 0.006f;

}  // namespace

void Casing::Launch(Vector3 launchVelocity) {
    velocity = launchVelocity;
    spin = dice->OnSphere() * 900;
    isFlying = true;
    const auto floor = physics->Ray(transform.Position() + velocity.Flat() * TypicalFall, -Vector3::Up,
                                    DeepestFall, WeaponLayers::Floors, Triggers::Skip);
    // With no floor in reach the height is the lowest float, so it never lands.
    floorHeight = floor ? floor->point.y + Thickness : std::numeric_limits<float>::lowest();
}

void Casing::OnFrame() {
    if (!isFlying || FrameTime() == 0)
        return;
    velocity += physics->Gravity() * FrameTime();
    Vector3 place = transform.Position() + velocity * FrameTime();
    const bool lands = place.y < floorHeight;
    place.y = std::max(place.y, floorHeight);
    transform.SetPlace(place, transform.Rotation() * Quaternion::Euler(spin * FrameTime()));
    if (!lands)
        return;
    // Landing at (1, -4, 0) leaves (0.25, 1, 0), fast enough to fly on; landing at 1.6 m/s or less
    // ends it.
    velocity = Vector3{velocity.x, -velocity.y, velocity.z} * 0.25f;
    isFlying = velocity.Length() > 0.4f;
}

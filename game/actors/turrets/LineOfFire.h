#pragma once

#include <optional>

#include "engine/physics/Physics.h"

class ZelvorActor;

/// What stops a shot of this actor, which may be none. It flies through the shooter itself, through the dead
/// and rewards, and past all of its own side but buildings. Of triggers it meets only hit boxes.
std::optional<Hit> FirstInLineOfFire(Vector3 from, Vector3 direction, float length, Ref<ZelvorActor> shooter);

#pragma once

#include <optional>

#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"

/// What the player's pointers meet in the world. They go through the player's own body, and through triggers
/// that are nobody's.
namespace Pointing {

/// The camera that the window shows.
Ref<Camera> View();
/// Through the mouse, or through the crosshair while the mouse turns the head.
Camera::Ray MouseRay();

/// Anything that can be selected, attacked or walked to.
std::optional<Hit> AtAnything(const Camera::Ray& ray, float length);
/// The same, but an actor that is narrowly missed counts as hit: from afar it is a speck, and no hand is
/// still.
std::optional<Hit> AtActor(const Camera::Ray& ray, float length);
/// Only what could be built on, and deposits.
std::optional<Hit> AtGround(const Camera::Ray& ray, float length);
/// The same, or the building that hides it.
std::optional<Hit> AtSite(const Camera::Ray& ray, float length);

}  // namespace Pointing

#pragma once

#include <memory>

#include "engine/data/Image.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

/// What lies within so many metres of a place, as seen from that place's height straight down, with north at
/// the top. It asks what is solid, so it needs no renderer.
std::shared_ptr<const Image> DrawMinimap(Vector3 above, float reach, Colour ground);

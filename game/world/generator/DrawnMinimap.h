#pragma once

#include <memory>

#include "engine/data/Image.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"
#include "engine/time/Routine.h"

/// Fills the picture, a part in each frame: what lies within so many metres of a place, as seen from that
/// place's height straight down, with north at the top. It asks what is solid, so it needs no renderer.
Routine DrawMinimap(std::shared_ptr<Image> picture, Vector3 above, float reach, Colour ground);

#pragma once

#include "engine/models/Mesh.h"
#include "engine/scenery/Shape.h"

/// The mesh of a simple body, with one white paint.
Mesh SolidMesh(Solid solid);

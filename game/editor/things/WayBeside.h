#pragma once

#include "engine/maths/Vector.h"

class EditorActor;

/// So far that a copy is seen beside a thing and its group, as near as that is possible, and on the land. In
/// metres of the played world.
Vector3 WayBeside(const EditorActor& thing);

#pragma once

#include "engine/classes/Ref.h"
#include "engine/maths/Quaternion.h"

class SceneObject;

/// Shows a copy of a template for some seconds. Copies that hide at their end are used again.
Ref<SceneObject> ShowBriefly(SceneObject& original, Vector3 place, Quaternion rotation, float seconds);

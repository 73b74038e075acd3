#pragma once

#include "engine/classes/Ref.h"

class SceneObject;
class Transform;

/// What the player looks through, which on a flat screen may be the view from above. May be none.
Ref<SceneObject> Viewer();

/// Turns a sign in the world flat to the player's eyes, also from above, and returns the size at which it
/// reads well from there. Beyond `steadyFrom` metres it looks no smaller, and within half of that no larger.
float FaceViewer(Transform& sign, float steadyFrom);

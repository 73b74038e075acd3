#pragma once

#include "engine/classes/Ref.h"

class SceneObject;
class Transform;

/// What the player looks through, which on a flat screen may be the view from above. May be none.
Ref<SceneObject> Viewer();

/// Turns a sign in the world flat to the player's eyes, also from above, and returns how much it has to grow
/// to be read from there: twice at 70 m at least, and beyond `steadyFrom` metres so that it gets no smaller.
float FaceViewer(Transform& sign, float steadyFrom);

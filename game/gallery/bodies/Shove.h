#pragma once

#include "engine/objects/SceneObject.h"

/// Throws all bodies at and below its object.
class Shove : public Component {
public:
    static void Describe(ClassOf<Shove>& it);

    /// In metres a second, in the space of the object.
    Vector3 velocity;

    void Throw();
};

#pragma once

#include "engine/objects/Transform.h"

/// What stands for a component in the drawn world.
class Likeness : public TransformWatch {
public:
    using TransformWatch::TransformWatch;
    virtual ~Likeness() = default;

    /// Takes over the place of the component.
    virtual void Follow() = 0;
};

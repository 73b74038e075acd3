#pragma once

#include "engine/objects/SceneObject.h"

/// Marks an actor that this player can select and give orders to.
class ControllableActor : public Component {
public:
    static void Describe(ClassOf<ControllableActor>&) {}
};

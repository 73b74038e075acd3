#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// Hears the game from its place, as its object is turned; it belongs on a head or a camera. The first one
/// that is on counts.
class Ears : public Component {
public:
    static void Describe(ClassOf<Ears>&) {}
};

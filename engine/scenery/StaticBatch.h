#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/scenery/Visible.h"

/// Says that the small models and shapes at and below its object stay as they are, so that neighbours can be
/// drawn as one. Whatever moves or changes all the same is drawn by itself from then on.
class StaticBatch : public Visible {
public:
    static void Describe(ClassOf<StaticBatch>&) {}
};

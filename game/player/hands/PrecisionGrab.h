#pragma once

#include "engine/objects/Component.h"

/// Marks the fine point before a controller, with which the editor grabs and from which it draws its lines.
class PrecisionGrab : public Component {
public:
    static void Describe(ClassOf<PrecisionGrab>&) {}
};

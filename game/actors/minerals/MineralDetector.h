#pragma once

#include "engine/objects/Component.h"

/// On the preview of an extractor: how near a deposit with something left has to be.
class MineralDetector : public Component {
public:
    static void Describe(ClassOf<MineralDetector>& it) { it.Field("radius", &MineralDetector::radius); }

    float radius = 2;
};

#pragma once

#include "engine/objects/SceneObject.h"
#include "game/actors/minerals/MineralSource.h"

/// Tells whether the preview of an extractor stands at a deposit that has something left.
class MineralDetector : public Component {
public:
    static void Describe(ClassOf<MineralDetector>& it) { it.Field("radius", &MineralDetector::radius); }

    float radius = 2;
    bool mineralDetected = false;

private:
    void OnFrame() override { mineralDetected = bool(MineralSource::Near(transform.Position(), radius)); }
};

#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps an object from standing dead still: it drifts and nods about its place, swells, or turns.
class Sway : public Component {
public:
    static void Describe(ClassOf<Sway>& it);

    // How far to each side: metres, degrees, and a share of its size.
    Vector3 drift;
    Vector3 nod;
    float swell = 0;
    /// For one swing, roughly; no two axes keep the same time.
    float seconds = 4;
    /// Degrees a second about its up axis.
    float spin = 0;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Vector3 position, scale;
    Quaternion rotation;
    double time = 0;
};

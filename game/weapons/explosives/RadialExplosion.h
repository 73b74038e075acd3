#pragma once

#include "engine/objects/SceneObject.h"

class Model;

/// Throws the pieces of something destroyed apart, and lets them dissolve. Pieces are the kinematic bodies on
/// the layer "Debris" below it, which may be inactive until then. It hurts nobody, and takes its object away
/// at the end.
class RadialExplosion : public Component {
public:
    static void Describe(ClassOf<RadialExplosion>& it);

    float radius = 5;
    /// In newton seconds, at the centre.
    float power = 10;
    /// The centre in the world; its own place while this is zero.
    Vector3 explodePos;

    /// Gives the pieces the paint of what they were torn off.
    void PaintLike(const Model& whole);

private:
    void OnFirstFrame() override;

    void Explode();
    void StartDissolve();
};

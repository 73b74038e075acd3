#pragma once

#include "engine/paths/WalkSource.h"

class Collider;

/// A collider as agents know it. Round ones stand in the way with the box around them.
class SolidSource : public WalkSource {
public:
    explicit SolidSource(const Collider& collider) : collider(collider) {}

    void AddTriangles(WalkTriangles& all) const override;

private:
    const Collider& collider;
};

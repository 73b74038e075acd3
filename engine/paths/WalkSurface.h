#pragma once

#include "engine/objects/Component.h"
#include "engine/paths/WalkSource.h"

enum class WalkShape {
    /// A solid box of `size` around the object's middle.
    Box,
    /// `points`, and three numbers of them for each of the `triangles`.
    Mesh,
    /// `heights` row by row from the back left corner, `columns` in a row, spread over `size` around the
    /// middle.
    Heights,
};

/// Ground or an obstacle as agents know it. It is counted when a `WalkArea` is baked, and moving it later
/// changes nothing until the next time.
class WalkSurface : public Component, public WalkSource {
public:
    static void Describe(ClassOf<WalkSurface>& it);

    WalkShape shape = WalkShape::Box;
    Vector3 size = Vector3::One;
    std::vector<Vector3> points;
    std::vector<int> triangles;
    std::vector<float> heights;
    int columns = 0;
    /// Otherwise it only stands in the way.
    bool isWalkable = true;

    void AddTriangles(WalkTriangles& all) const override;

private:
    void AddMesh(WalkTriangles& all) const;
    void AddHeights(WalkTriangles& all) const;
};

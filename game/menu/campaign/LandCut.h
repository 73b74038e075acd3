#pragma once

#include "engine/maths/Matrix.h"
#include "engine/models/Mesh.h"

class TerrainGenerator;

/// The part of a level's land that its miniature shows: a slab with rounded corners around the land's middle.
class LandCut {
public:
    /// What lies farther out than players may go is left out.
    explicit LandCut(const TerrainGenerator& land);

    /// Half its width and length, in metres.
    Vector2 Half() const { return half; }
    /// Whether a place, seen from the land's middle, lies on it and so many metres from its edge.
    bool Has(Vector2 place, float distance = 0) const;

    // All are in the land's own space, and ask for one that has been built.
    /// Above `sawnAt`, unless that is 0, is only the rock around caves, which looks as if it was sawn
    /// through.
    Mesh Top(float sawnAt) const;
    /// Beds of rock from its edge down to a base, which goes through that point and faces that way.
    Mesh Sides(Vector3 base, Vector3 up) const;
    /// What is left of something wide that stands or lies on the land, such as a cliff or a river, sawn off
    /// at the edge. Its triangles are far smaller than the land. `place` leads from it to the land's space.
    Mesh SawnOff(const Mesh& whole, const Matrix& place) const;

private:
    /// The share is 0 in the middle and 1 at the edge.
    Vector3 At(float angle, float share) const;

    const TerrainGenerator& land;
    Vector2 half;
};

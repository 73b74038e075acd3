#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/curves/Curve.h"
#include "engine/effects/EffectEnding.h"
#include "engine/effects/EffectLook.h"

/// A mark on whatever is solid behind it: a scorch, a stain, a footprint. Its forward axis points out of the
/// surface. It takes the shape that it finds at its first frame, and keeps it wherever its object goes,
/// unless it follows the surface.
class Decal : public Component, public EffectLook {
public:
    static void Describe(ClassOf<Decal>& it);

    /// Seen from the object.
    struct Corner {
        Vector3 position;
        Vector3 normal;
        /// False where it juts out over an edge.
        bool isOnSurface = true;
    };

    Vector2 size{1, 1};
    /// How far before and behind itself it looks for a surface.
    float depth = 0.5f;
    /// So much farther behind.
    float deeper = 0;
    /// Of a corner that finds nothing: the mark fades toward it; the mark keeps the shape that it had; or the
    /// corner floats `hoversAt` metres behind the object.
    enum class Edge { Fades, Refuses, Hovers };
    Edge edge = Edge::Fades;
    float hoversAt = 0;
    /// A square whose corners differ by more in depth is left out; with 0 none is.
    float highestStep = 0;
    /// Squares along a side; more follow the ground better.
    int squares = 4;
    /// It takes a new shape whenever its object has moved.
    bool follows = false;
    /// The layers that it lies on; all when none is named.
    std::vector<std::string> meets;
    float roughness = 1;

    /// Seconds, the last of which it fades; with 0 it stays.
    float lifetime = 0;
    float fade = 1;
    /// A factor, by its age in seconds: embers cool.
    Curve glowOverTime;
    EffectEnding ending = EffectEnding::Destroy;

    /// Takes the shape of what is behind it now. One that fades is flat where there is nothing at all.
    void Project();

    /// Row by row, as many rows as each has corners.
    std::span<const Corner> Corners() const { return corners; }
    /// Of the square that begins at this corner.
    bool ShowsSquare(int column, int row) const;
    /// What fading and cooling have left of it.
    EffectLook LookNow() const;

private:
    void OnEnabled() override;
    void OnLateFrame() override;

    std::vector<Corner> corners;
    int side = 0;
    bool hasLooked = false;
    Matrix lookedFrom;
    float age = 0;
};

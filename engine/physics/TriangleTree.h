#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/physics/Bounds.h"

/// Triangles sorted into ever smaller boxes, so that a ray has to look at only a few of them. It takes a
/// fraction of the time of Bullet's own, which walks along the whole ray even when it has long met something.
class TriangleTree {
public:
    /// Three corners a triangle.
    TriangleTree(std::span<const Vector3> positions, std::span<const std::uint32_t> corners);
    /// The same triangles, none of them gone far. They stay sorted as they are, which takes a tenth of the
    /// time.
    TriangleTree Bent(std::span<const Vector3> positions, std::span<const std::uint32_t> corners) const;

    struct Met {
        /// Of the way.
        float share;
        int triangle;
    };
    /// The first triangle on a straight way, up to a share of it, that shows its face to the start.
    std::optional<Met> Meet(Vector3 from, Vector3 way, float limit) const;
    /// The same for parallel ways, of which neighbours in the list start side by side. Each looks up to the
    /// share in its entry, which stays as it is when there is nothing.
    void Meet(std::span<const Vector3> from, Vector3 way, std::span<Met> met) const;

private:
    struct Triangle {
        Triangle(std::span<const Vector3> positions, std::span<const std::uint32_t> corners, int number);
        Bounds Space() const;

        Vector3 corner, toSecond, toThird;
        int number;
    };
    struct Node {
        Bounds bounds;
        /// Of its triangles or, without any, of its two parts.
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };

    void Split(std::size_t node, std::uint32_t first, std::uint32_t count);
    void MeetTogether(std::span<const Vector3> from, Vector3 way, std::span<Met> met) const;

    std::vector<Triangle> triangles;
    std::vector<Node> nodes;
};

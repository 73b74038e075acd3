#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/data/Image.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

/// All that is to be drawn of a panel, back to front, as triangles. Their colour is that of the corners times
/// that of the part's picture; how much of a pixel they cover follows from the distance in the atlas.
struct PanelMesh {
    struct Corner {
        Vector3 place;  // on the canvas: units from its middle, z away from the viewer
        Vector2 atlas;  // (0, 0) is the bottom left, also of pictures
        Vector2 picture;
        Colour colour;  // brightness on a screen
    };
    struct Part {
        std::shared_ptr<const Image> picture;  // none is plain white
        std::uint32_t first = 0;               // into triangles
        std::uint32_t count = 0;
    };

    std::vector<Corner> corners;
    std::vector<std::uint32_t> triangles;  // three corners each
    std::vector<Part> parts;

    /// Keeps the memory, since the next mesh is much like the last.
    void Clear() {
        corners.clear();
        triangles.clear();
        parts.clear();
    }
};

#pragma once

#include "engine/maths/Vector.h"

/// How the mouse at the edges of the window moves a view from above.
class EdgePush {
public:
    /// x to the right and y up, each -1, 0 or 1. Ask once in each frame while the view is open.
    Vector2 Read();
    /// The view closes. When it opens again, the mouse has to leave the edge where it may lie before it
    /// pushes.
    void Reset() { *this = {}; }

private:
    bool wasInWindow = false, hasLeftEdge = false;
};

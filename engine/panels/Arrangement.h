#pragma once

#include <span>

#include "engine/panels/Box.h"

/// Puts the children of an element in order.
class Arrangement : public PanelPart {
public:
    /// The size that they need if they may be this wide.
    virtual Vector2 Wanted(std::span<Box* const> boxes, float width) const = 0;
    virtual void Place(std::span<Box* const> boxes, const Area& room) const = 0;

    float gap = 16;
};

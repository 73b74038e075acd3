#pragma once

#include "engine/panels/Box.h"
#include "engine/panels/Painter.h"

/// Something that is drawn in the box of its element. The graphics of one element are drawn in their order,
/// then its children.
class Graphic : public PanelPart {
public:
    /// The room it needs if it may be this wide.
    virtual Vector2 Wanted(float /*width*/) { return {}; }
    /// What it takes of the room for the element's text, left (x) and right (y).
    virtual Vector2 Sides() const { return {}; }
    /// Changes what holds for the element and all below it, before anything is drawn.
    virtual void Prepare(Painter&, const Box&) {}
    virtual void Draw(Painter&, const Box&) {}
};

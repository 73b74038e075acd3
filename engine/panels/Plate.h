#pragma once

#include "engine/panels/Graphic.h"
#include "engine/panels/Tint.h"

/// The ground of a panel, control or card, and so the first of its graphics: a face with an edge, its top
/// right and bottom left corners cut. What stands on it takes colours that can be read there, and follows the
/// state of the control.
class Plate : public Graphic {
public:
    static void Describe(ClassOf<Plate>& it);

    Look look = Look::Panel;
    /// A small lamp along the cut corner.
    bool lamp = false;
    /// Pictures and whatever else is below end where the face ends.
    bool masks = false;

    /// Of the face at rest; none is the theme's. Under a pointer it looks like any other.
    void SetColour(const Tint& colour);

    void Draw(Painter& painter, const Box& box) override;

private:
    Tone ToneIn(ControlState state, const Theme& theme) const;

    Tint colour;
};

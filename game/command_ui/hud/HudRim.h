#pragma once

#include <memory>

#include "engine/panels/Graphic.h"

/// Colours the rim of the view and leaves its middle clear.
class HudRim : public Graphic {
public:
    static void Describe(ClassOf<HudRim>& it) { it.Field("colour", &HudRim::colour); }

    /// Shows its object.
    void Show(Colour shade);
    void Draw(Painter& painter, const Box& box) override;

private:
    Colour colour;
    std::shared_ptr<const Image> fade;
};

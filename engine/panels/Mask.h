#pragma once

#include "engine/panels/Graphic.h"

/// What lies below shows only within the box.
class Mask : public Graphic {
public:
    static void Describe(ClassOf<Mask>& it) { it.Field("cut", &Mask::cut); }

    float cut = 0;  // of the top right and bottom left corners

    void Draw(Painter& painter, const Box& box) override {
        painter.Limit(Painter::PlateCorners(box.Inside(), cut));
    }
};

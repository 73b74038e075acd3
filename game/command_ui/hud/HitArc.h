#pragma once

#include "engine/panels/Graphic.h"

/// A sickle and an arrow at the top of the circle that fits its box. Turn its object to point elsewhere.
class HitArc : public Graphic {
public:
    static void Describe(ClassOf<HitArc>&) {}

    void Draw(Painter& painter, const Box& box) override;
};

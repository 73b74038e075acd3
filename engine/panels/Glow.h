/*
 * Draws the glow in the picture's room of its box, with the ground's text colour as the tint's
 * fallback.
 */
#pragma once

#include "engine/panels/Graphic.h"
#include "engine/panels/Tint.h"

/// A soft light behind a picture.
class Glow : public Graphic {
public:
    static void Describe(ClassOf<Glow>& it) { it.Field("colour", &Glow::colour); }

    void Draw(Painter& painter, const Box& box) override {
        painter.Glow(box.PictureRoom(), colour.Or(painter.ground.tone.text));
    }

private:
    Tint colour = "#6FA3A860";
};

#pragma once

#include "engine/panels/Graphic.h"
#include "engine/panels/Tint.h"

/// How much there is of something: a bar that fills from the left, or a ring from the top.
class Bar : public Graphic {
public:
    static void Describe(ClassOf<Bar>& it);

    enum class Form { Line, Ring };

    /// From 0 to 1.
    void SetValue(float value);
    float Value() const { return value; }
    void SetColour(const Tint& colour);
    /// Of what is missing. It has stripes, unless it is "well".
    void SetRest(const Tint& colour);

    Vector2 Wanted(float width) override;
    void Draw(Painter& painter, const Box& box) override;

private:
    Form form = Form::Line;
    float value = 0;
    Tint colour = "own";
    Tint rest = "well";
    float thickness = 20;
};

#pragma once

#include "engine/panels/Control.h"

/// A number between two ends.
class Slider : public Control {
public:
    static void Describe(ClassOf<Slider>& it);

    /// The player has moved it.
    Event<float> Changed;

    float Value() const { return value; }
    /// Kept within its ends; no event is raised.
    void SetValue(float value);
    /// From 0 to 1.
    float Share() const;

    Vector2 Wanted(float width) override;
    void Draw(Painter& painter, const Box& box) override;
    void Press(Vector2 point) override;
    void Drag(Vector2 point) override { Press(point); }
    bool HoldsPointer() const override { return true; }
    bool Press(PanelKey key) override;

private:
    float minimum = 0, maximum = 1, value = 0;
    float step = 0;  // 0 takes every value
    void Choose(float value);
};

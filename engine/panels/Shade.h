#pragma once

#include "engine/panels/Control.h"
#include "engine/panels/Tint.h"

/// Covers the whole canvas behind what is on top, so that nothing else can be pressed. Pressing it raises its
/// event.
class Shade : public Control {
public:
    static void Describe(ClassOf<Shade>& it);

    Event<> Pressed;

    void Draw(Painter& painter, const Box& box) override;
    void Release(Vector2 point, bool isOver) override;

private:
    Tint colour = "#0A0F13C8";
    float cut = 0;
};

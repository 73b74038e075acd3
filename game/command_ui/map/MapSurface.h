#pragma once

#include "engine/panels/Box.h"
#include "engine/panels/Control.h"

/// A square that tells where it was pressed.
class MapSurface : public Control {
public:
    static void Describe(ClassOf<MapSurface>& it) { it.Inherits<Control>(); }

    /// From its middle; its edges are at -1 and 1.
    Event<Vector2> Pressed;

    void Release(Vector2 point, bool isOver) override {
        if (isOver)
            Pressed.Raise(point * (2 / object.Get<Box>()->Extent().x));
    }
};

#pragma once

#include "engine/objects/SceneObject.h"

class Canvas;

/// On a strip of words before the eyes of a headset's player: moves it above the signs in the world that it
/// would cut through, or below them. On a flat screen the signs give way.
class ClearOfSigns : public Component {
public:
    static void Describe(ClassOf<ClearOfSigns>& it);

    /// The strip's usual place, in units of the canvas.
    float height = 0;
    /// For words with others above them.
    bool sinks = false;

private:
    void OnLateFrame() override;
    /// In units of the canvas, from its usual place.
    float ShiftWanted(const Canvas& view) const;
    /// How far those have sunk that stand above it in its column.
    float ShiftOfOthersAbove() const;

    float shift = 0;
};

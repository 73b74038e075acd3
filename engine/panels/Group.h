#pragma once

#include "engine/panels/Graphic.h"

/// Fades an element with all below it, keeps pointers from it, or shows its controls as ones that can't be
/// used, while the objects stay active. What can't be seen can't be pressed either.
class Group : public Graphic {
public:
    static void Describe(ClassOf<Group>& it);

    void SetAlpha(float alpha);
    float Alpha() const { return alpha; }
    void SetTakesInput(bool takes);
    /// If not, pointers pass it by, and its controls look so, except for those that are selected or locked.
    void SetUsable(bool usable);

    void Prepare(Painter& painter, const Box& box) override;

private:
    float alpha = 1;
    bool takesInput = true, usable = true;
};

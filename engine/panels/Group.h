#pragma once

#include "engine/panels/Graphic.h"

/// Fades an element with all below it, or keeps pointers from it, while the objects stay active. What can't
/// be seen can't be pressed either.
class Group : public Graphic {
public:
    static void Describe(ClassOf<Group>& it);

    void SetAlpha(float alpha);
    float Alpha() const { return alpha; }
    void SetTakesInput(bool takes);

    void Prepare(Painter& painter, const Box& box) override;

private:
    float alpha = 1;
    bool takesInput = true;
};

#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"

/// The rectangle that the mouse draws around what it selects, on a canvas that lies on the screen.
class SelectionBox : public Component {
public:
    static void Describe(ClassOf<SelectionBox>& it);

    /// A mouse that moves fewer pixels than this while its button is down has only clicked.
    static constexpr float Smallest = 6;

    /// From where the mouse is now.
    void Begin();
    bool IsBeingDrawn() const { return isBeingDrawn; }
    /// It follows the mouse. A small one isn't seen, since that is only a click.
    void Update();
    /// It is more than a click.
    bool IsLarge() const { return (to - from).Length() >= Smallest; }
    /// Ends it. True when it was more than a click; `Holds` still tells what is in it.
    bool Finish();
    /// Compared on the screen, so that a box may reach into the sky.
    bool Holds(Vector3 place) const;
    void Cancel();

private:
    bool isBeingDrawn = false;
    Vector2 from, to;
};

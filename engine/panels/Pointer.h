#pragma once

#include <optional>

#include "engine/objects/Event.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Control.h"

/// Anything that points at panels: a hand's ray, the mouse, a finger, a test. Aim it in every frame, also
/// during a pause, then say whether it is pressed. There may be several; one that ends lets go of what it
/// holds.
class Pointer {
public:
    Pointer() = default;
    ~Pointer();
    Pointer(const Pointer&) = delete;

    /// A ray in the world. Tells how far away the panel is that it meets; none if there is none within
    /// `farthest`, for example because a wall is nearer.
    std::optional<float> Aim(Vector3 from, Vector3 direction, float farthest = 100);
    /// A pixel of the window, (0, 0) at its bottom left. False when no canvas on the screen is there; a ray
    /// from the camera through that pixel may still meet one in the world.
    bool AimAtPixel(Vector2 pixel);
    /// A point of a canvas, in units from its middle.
    bool AimAt(Canvas& canvas, Vector2 point);
    /// Points at nothing any more.
    void Rest();

    void SetPressed(bool pressed);
    /// In units; a notch of a mouse wheel is about 100. Positive shows what is further down.
    void Scroll(float way);

    bool IsOverPanel() const { return isOverPanel; }
    /// The one that it is over, or none.
    Ref<Canvas> Panel() const { return isOverPanel ? canvas : nullptr; }
    Ref<Control> Over() const { return over; }
    /// Of those that scroll, also when all of it fits in.
    bool IsOnList() const { return bool(scroll); }
    /// There is something to hear and to feel.
    Event<const Theme::Feedback&> Felt;

private:
    void Follow(Vector2 point);
    void SetOver(const Ref<Control>& control);
    void Begin();
    void End();
    Vector2 Inside() const;

    Ref<Canvas> canvas;
    Vector2 point;
    bool isOverPanel = false;
    Ref<Control> over;
    Ref<::Scroll> scroll;
    bool isPressed = false;

    // While it is pressed.
    Ref<Control> held;
    Matrix heldPlace;
    Vector2 heldMiddle;
    Vector2 start;
    bool isScrolling = false;
};

/*
 * Tracks a mouse drag in window pixels and lays a panel over it, converting pixels to canvas
 * units. Begin sets both corners and Update moves the second. Finish and Cancel hide the panel but
 * leave the corners as they are, so Holds can still be asked afterwards.
 */
#include "game/command_ui/strategy/SelectionBox.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "game/command_ui/multitool/Pointing.h"

void SelectionBox::Describe(ClassOf<SelectionBox>&) {}

void SelectionBox::Begin() {
    isBeingDrawn = true;
    from = to = input->mouse.place;
}

void SelectionBox::Update() {
    Box& box = *object.Get<Box>();
    to = input->mouse.place;
    const Vector2 window = Panels::Current().window, way = to - from;
    const float units = object.GetAbove<Canvas>(Inactive::Include)->Extent().x / window.x;
    object.SetActive(IsLarge());
    box.SetSize(Vector2{std::max(std::abs(way.x), 1.0f), std::max(std::abs(way.y), 1.0f)} * units);
    box.SetOffset((from + way * 0.5f - window * 0.5f) * units);
}

bool SelectionBox::Finish() {
    to = input->mouse.place;
    Cancel();
    return IsLarge();
}

bool SelectionBox::Holds(Vector3 place) const {
    const Vector3 pixel = Pointing::View()->PixelOf(place);
    // A product of zero or less means that the pixel lies between both corners, whichever way the
    // mouse went: drawn from 300 to 100, pixel 200 gives -100 * 100.
    return pixel.z > 0 && (pixel.x - from.x) * (pixel.x - to.x) <= 0 &&
           (pixel.y - from.y) * (pixel.y - to.y) <= 0;
}

void SelectionBox::Cancel() {
    isBeingDrawn = false;
    object.SetActive(false);
}

/*
 * Keeps a number between two ends and lets pointers and keys move it. Both go through `Choose`,
 * which snaps the number to the steps, has `SetValue` clamp it, and raises `Changed` only if the
 * value became another. `SetValue` called directly raises nothing. `Draw` turns the value into a
 * handle position by the reverse of the reckoning in `Press`, so the two must change together.
 */
#include "engine/panels/Slider.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

namespace {

constexpr float TrackHeight = 16;
constexpr Vector2 HandleSize{32, 68};
/// Without steps of its own, keys move it by this share of the whole.
constexpr float KeyShare = 0.05f;

}  // namespace

void Slider::Describe(ClassOf<Slider>& it) {
    it.Inherits<Control>();
    it.Field("minimum", &Slider::minimum);
    it.Field("maximum", &Slider::maximum);
    it.Field("value", &Slider::value);
    it.Field("step", &Slider::step);
    it.Event("Changed", &Slider::Changed);
    it.Method("SetValue", &Slider::SetValue);
}

void Slider::SetValue(float to) {
    // The minimum is applied last and wins if the two ends are the wrong way round, a case that
    // `std::clamp` does not allow.
    value = std::max(std::min(to, maximum), minimum);
    Touch();
}

float Slider::Share() const {
    return InverseBlend(minimum, maximum, value);
}

void Slider::Choose(float to) {
    const float before = value;
    // Steps count from the minimum, not from 0: a minimum of 1 with a step of 2 gives 1, 3, 5.
    SetValue(minimum + Snap(to - minimum, step));
    if (value != before)
        Changed.Raise(value);
}

void Slider::Press(Vector2 point) {
    const Area room = object.Get<Box>()->Content();
    const float length = room.Size().x - HandleSize.x;
    // The middle of the handle covers the room less one handle width. In a room 332 wide, from
    // -166, a point at 0 gives (166 - 16) / 300 = 0.5. The lower bound of 1 avoids dividing by
    // zero in a narrow box.
    Choose(Blend(minimum, maximum, (point.x - room.low.x - HandleSize.x / 2) / std::max(length, 1.0f)));
}

bool Slider::Press(PanelKey key) {
    if (key != PanelKey::Left && key != PanelKey::Right)
        return false;
    // Without steps, a range from 0 to 200 moves by 10 for each key.
    const float way = step > 0 ? step : (maximum - minimum) * KeyShare;
    Choose(value + (key == PanelKey::Right ? way : -way));
    return true;
}

Vector2 Slider::Wanted(float) {
    return {0, HandleSize.y};
}

void Slider::Draw(Painter& painter, const Box& box) {
    Control::Draw(painter, box);
    const Area room = box.Content();
    const Tone& tone = painter.ground.tone;
    const float middle = room.Middle().y, half = TrackHeight / 2;
    const float at = room.low.x + HandleSize.x / 2 + (room.Size().x - HandleSize.x) * Share();
    const bool canBeUsed = IsUsable() && painter.ground.isUsable;
    const Colour well = canBeUsed ? painter.theme.ColourOf("well") : tone.edgeTop;
    painter.Rectangle({{room.low.x, middle - half}, {room.high.x, middle + half}}, well);
    if (canBeUsed)
        painter.Rectangle({{room.low.x, middle - half}, {at, middle + half}}, painter.theme.ColourOf("own"));
    painter.Rectangle({Vector2{at, middle} - HandleSize * 0.5f, Vector2{at, middle} + HandleSize * 0.5f},
                      canBeUsed ? tone.text : painter.theme.ColourOf("line"));
}

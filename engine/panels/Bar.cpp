/*
 * Draws a share between 0 and 1 as a line or a ring. The setters store a new value or colour and
 * call Touch only if it differs from the old one. Draw keeps nothing between calls: it works out
 * all shapes anew from the fields and the room that the box leaves for pictures.
 */
#include "engine/panels/Bar.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/maths/Numbers.h"

void Bar::Describe(ClassOf<Bar>& it) {
    it.Field("form", &Bar::form);
    it.Field("value", &Bar::value);
    it.Field("colour", &Bar::colour);
    it.Field("rest", &Bar::rest);
    it.Field("thickness", &Bar::thickness);
    it.Method("SetValue", &Bar::SetValue);
}

void Bar::SetValue(float to) {
    // Clamped before the comparison, so 1.5 on a full bar counts as no change.
    to = Clamp01(to);
    if (value == to)
        return;
    value = to;
    Touch();
}

void Bar::SetColour(const Tint& to) {
    if (colour == to)
        return;
    colour = to;
    Touch();
}

void Bar::SetRest(const Tint& to) {
    if (rest == to)
        return;
    rest = to;
    Touch();
}

Vector2 Bar::Wanted(float) {
    return {0, form == Form::Line ? thickness : 0};
}

void Bar::Draw(Painter& painter, const Box& box) {
    const Area room = box.PictureRoom();
    const Colour well = painter.theme.ColourOf("well"), other = rest.Or(well),
                 full = colour.Or(painter.ground.tone.text);
    const float share = Clamp01(value);
    if (form == Form::Ring) {
        // In a room of 100 by 80, a thickness of 20 gives a radius of 30, which leaves half the
        // thickness free up to the nearer edges.
        const float radius = (std::min(room.Size().x, room.Size().y) - thickness) / 2;
        painter.Arc(room.Middle(), radius, thickness, share, 1, other);
        painter.Arc(room.Middle(), radius, thickness, 0, share, full);
        return;
    }
    const float half = thickness / 2, middle = room.Middle().y, rim = std::min(4.0f, thickness / 5);
    painter.Rectangle({{room.low.x, middle - half}, {room.high.x, middle + half}}, well);
    const float start = room.low.x + rim, end = room.high.x - rim, low = middle - half + rim,
                high = middle + half - rim, border = std::lerp(start, end, share);
    painter.Rectangle({{start, low}, {border, high}}, full);
    if (other == well)
        return;
    // In stripes: without colours, two sides could not be told apart.
    const float height = high - low;
    // The first stripe begins one height early, because its slanted top reaches further right than
    // its foot. With a height of 12 its foot is clamped away, while its top still covers 4.8 units
    // after the border.
    for (float left = border - height; left < end; left += height) {
        const auto at = [&](float x, float y) { return Vector2{std::clamp(x, border, end), y}; };
        const std::array stripe{at(left, low), at(left + height * 0.65f, low), at(left + height * 1.4f, high),
                                at(left + height * 0.75f, high)};
        // On a full bar, border equals end: all corners fall on one x, and nothing is left to
        // draw.
        if (stripe[1].x > stripe[0].x || stripe[2].x > stripe[3].x)
            painter.Shape(stripe, other);
    }
}

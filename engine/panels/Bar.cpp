#include "engine/panels/Bar.h"

#include <algorithm>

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

Vector2 Bar::Wanted(float) {
    return {0, form == Form::Line ? thickness : 0};
}

void Bar::Draw(Painter& painter, const Box& box) {
    const Area room = box.PictureRoom();
    const Colour well = rest.Or(painter.theme.ColourOf("well")), full = colour.Or(painter.ground.tone.text);
    const float share = Clamp01(value);
    if (form == Form::Ring) {
        const float radius = (std::min(room.Size().x, room.Size().y) - thickness) / 2;
        painter.Arc(room.Middle(), radius, thickness, share, 1, well);
        painter.Arc(room.Middle(), radius, thickness, 0, share, full);
        return;
    }
    const float half = thickness / 2, middle = room.Middle().y, rim = std::min(4.0f, thickness / 5);
    painter.Rectangle({{room.low.x, middle - half}, {room.high.x, middle + half}}, well);
    const float length = (room.Size().x - 2 * rim) * share;
    painter.Rectangle(
        {{room.low.x + rim, middle - half + rim}, {room.low.x + rim + length, middle + half - rim}}, full);
}

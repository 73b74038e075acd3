/*
 * Shows a part of its first child by shifting that child's offset, and draws a bar for it. The
 * position is not stored here: it is worked out from the offset and the room, which is how much
 * higher the content is than this box. Dragging by units and setting a share therefore both end in
 * `SetPosition`, which clamps.
 */
#include "engine/panels/Scroll.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

namespace {

constexpr float BarWidth = 12, BesideBar = 8;
constexpr float ShortestHandle = 60;

}  // namespace

void Scroll::Describe(ClassOf<Scroll>& it) {
    it.Method("SetPosition", &Scroll::SetPosition);
}

Ref<Box> Scroll::Content() const {
    return object.ChildCount() > 0 ? object.Child(0)->Get<Box>() : nullptr;
}

float Scroll::Room() const {
    const Ref<Box> content = Content();
    return content ? std::max(content->Extent().y - object.Get<Box>()->Extent().y, 0.0f) : 0;
}

float Scroll::Position() const {
    const float room = Room();
    return room > 0 ? Clamp01(Content()->Offset().y / room) : 0;
}

void Scroll::SetPosition(float share) {
    if (const Ref<Box> content = Content())
        content->SetOffset({content->Offset().x, Clamp01(share) * Room()});
}

void Scroll::Move(float way) {
    // Units become a share of the room: with 400 units of room, moving by 100 adds 0.25. Without
    // room there is nothing to divide by.
    if (const float room = Room(); room > 0)
        SetPosition(Position() + way / room);
}

void Scroll::MakeRoomForBar() const {
    if (Room() <= 0)
        return;
    // Content that is too high is placed again, 20 units narrower, to leave the bar and its gap
    // free.
    Area area = object.Get<Box>()->Inside();
    area.high.x -= BarWidth + BesideBar;
    Content()->Place(area);
}

void Scroll::Prepare(Painter& painter, const Box&) {
    painter.ground.scroll = *this;
    // There may be less to show than before.
    if (const Ref<Box> content = Content(); content && content->Offset().y > Room())
        SetPosition(1);
}

void Scroll::Draw(Painter& painter, const Box& box) {
    const Area area = box.Inside();
    painter.Catch(area);
    painter.Limit(Painter::PlateCorners(area, 0));
    const float room = Room(), height = area.Size().y;
    if (room <= 0)
        return;
    // The handle is to the height as the visible part is to the whole: 300 high with 600 of room
    // gives 100. With 1800 of room it would be about 43, so the shortest length of 60 is taken.
    const float length = std::max(height * height / (height + room), ShortestHandle);
    // The handle travels only the height that it leaves free, so at position 1 its lower end meets
    // the bottom.
    const float top = area.high.y - (height - length) * Position();
    painter.Rectangle({{area.high.x - BarWidth, area.low.y}, area.high}, painter.theme.ColourOf("well"));
    painter.Rectangle({{area.high.x - BarWidth, top - length}, {area.high.x, top}},
                      painter.theme.ColourOf("line"));
}

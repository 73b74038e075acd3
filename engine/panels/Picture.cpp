#include "engine/panels/Picture.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

void Picture::Describe(ClassOf<Picture>& it) {
    it.Field("picture", &Picture::picture);
    it.Field("colour", &Picture::colour);
    it.Field("fit", &Picture::fit);
    it.Field("zoom", &Picture::zoom);
    it.Field("focus", &Picture::focus);
    it.Field("from", &Picture::from);
    it.Field("fill", &Picture::fill);
    it.Method("SetPicture", &Picture::SetPicture);
    it.Method("SetFill", &Picture::SetFill);
}

void Picture::SetPicture(const std::string& to) {
    picture = {to};
    image = nullptr;
    Touch();
}

void Picture::SetImage(std::shared_ptr<const Image> to) {
    image = std::move(to);
    Touch();
}

void Picture::SetColour(const Tint& to) {
    colour = to;
    Touch();
}

void Picture::SetFill(float to) {
    fill = to;
    Touch();
}

const std::shared_ptr<const Image>& Picture::GetImage() {
    if (!image && !picture.IsNone())
        image = Panels::Current().Picture(picture);
    return image;
}

void Picture::Draw(Painter& painter, const Box& box) {
    Fill paint(colour.Or({1, 1, 1}));
    paint.top.a *= painter.ground.tone.pictures;
    paint.low = paint.top;
    paint.picture = GetImage();

    const Area room = box.PictureRoom();
    const Vector2 size = room.Size();
    Area area = room;
    if (image && fit != Fit::Stretch) {
        const Vector2 pixels{static_cast<float>(image->Width()), static_cast<float>(image->Height())};
        const float across = size.x / pixels.x, up = size.y / pixels.y;
        const Vector2 half =
            pixels * ((fit == Fit::Inside ? std::min(across, up) : std::max(across, up)) / 2);
        const Vector2 aside{(0.5f - focus.x) * half.x * 2 * zoom, (0.5f - focus.y) * half.y * 2 * zoom};
        area = {room.Middle() + aside - half * zoom, room.Middle() + aside + half * zoom};
    }
    paint.picturePlace = area;
    Area shown{{std::max(area.low.x, room.low.x), std::max(area.low.y, room.low.y)},
               {std::min(area.high.x, room.high.x), std::min(area.high.y, room.high.y)}};
    const float share = Clamp01(fill);
    const Vector2 part = shown.Size() * share;
    if (from == From::Left)
        shown.high.x = shown.low.x + part.x;
    else if (from == From::Right)
        shown.low.x = shown.high.x - part.x;
    else if (from == From::Bottom)
        shown.high.y = shown.low.y + part.y;
    else if (from == From::Top)
        shown.low.y = shown.high.y - part.y;
    if (from != From::Around || share == 1) {
        painter.Rectangle(shown, paint);
        return;
    }
    // Slices of less than half a turn have no dents.
    constexpr int Slices = 4;
    const std::vector<Vector2> limit = painter.ground.limit;
    for (int i = 0; i < Slices && share * Slices > static_cast<float>(i); ++i) {
        const auto ray = [&](float turn) {
            return room.Middle() +
                   Vector2{std::sin(turn * 2 * Pi), std::cos(turn * 2 * Pi)} * (size.x + size.y);
        };
        const float start = static_cast<float>(i) / Slices, end = std::min(start + 1.0f / Slices, share);
        const Vector2 slice[] = {room.Middle(), ray(end), ray(start)};
        const float alpha = painter.ground.alpha;
        painter.Limit(slice);
        painter.Rectangle(shown, paint);
        painter.ground.limit = limit;
        painter.ground.alpha = alpha;
    }
}

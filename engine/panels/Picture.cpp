/*
 * Draws an image, or a plain colour when there is none, fitted into the room its box leaves for
 * pictures. An image set directly wins over the named picture, which GetImage fetches on first
 * need and keeps. The setters store values and call Touch; Draw works out the placing from them.
 */
#include "engine/panels/Picture.h"

#include <algorithm>

void Picture::Describe(ClassOf<Picture>& it) {
    it.Field("picture", &Picture::picture);
    it.Field("colour", &Picture::colour);
    it.Field("fit", &Picture::fit);
    it.Field("zoom", &Picture::zoom);
    it.Field("focus", &Picture::focus);
    it.Method("SetPicture", &Picture::SetPicture);
}

void Picture::OnEnabled() {
    Graphic::OnEnabled();
    if (!image)
        Panels::Current().Expect(picture);
}

void Picture::SetPicture(const std::string& to) {
    picture = {to};
    image = nullptr;
    if (object.IsActive())
        Panels::Current().Expect(picture);
    Touch();
}

void Picture::SetImage(std::shared_ptr<const Image> to) {
    // Null falls back to the named picture at the next GetImage, if there is one.
    image = std::move(to);
    Touch();
}

void Picture::SetPart(const Area& to) {
    part = to;
    Touch();
}

void Picture::SetColour(const Tint& to) {
    colour = to;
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
        const Vector2 pixels{static_cast<float>(image->Width()) * part.Size().x,
                             static_cast<float>(image->Height()) * part.Size().y};
        const float across = size.x / pixels.x, up = size.y / pixels.y;
        const Vector2 half =
            pixels * ((fit == Fit::Inside ? std::min(across, up) : std::max(across, up)) / 2);
        // Zoom scales the shift too, so the focus stays in the middle: with focus.x 0 the left
        // edge lands there at any zoom.
        const Vector2 aside{(0.5f - focus.x) * half.x * 2 * zoom, (0.5f - focus.y) * half.y * 2 * zoom};
        area = {room.Middle() + aside - half * zoom, room.Middle() + aside + half * zoom};
    }
    // Of the whole, which reaches beyond its part.
    const Vector2 unit{area.Size().x / part.Size().x, area.Size().y / part.Size().y};
    // A part from 0.5 to 1 drawn 2 wide makes the whole 4 wide, starting 2 before the area.
    const Vector2 start = area.low - Vector2{part.low.x * unit.x, part.low.y * unit.y};
    paint.picturePlace = {start, start + unit};
    // Only the rectangle is cut to the room; picturePlace stays uncut, so the overhang is cropped,
    // not squeezed.
    const Area shown{{std::max(area.low.x, room.low.x), std::max(area.low.y, room.low.y)},
                     {std::min(area.high.x, room.high.x), std::min(area.high.y, room.high.y)}};
    painter.Rectangle(shown, paint);
}

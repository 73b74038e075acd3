/*
 * Lays out and paints a text with an icon before, above or after it. The setters store a value and
 * call Touch; those for the text also drop the shaped paragraph, which Shaped builds again when
 * next needed. The paragraph measures in shares of the text's size, so widths are divided by Size
 * on the way in and multiplied by it on the way out. Wanted and Draw each work out lines, icon
 * room and height and must stay in agreement, or the text would not fit the room it asked for.
 */
#include "engine/panels/Text.h"

#include <algorithm>

namespace {

/// Icons are a little larger than the text beside them.
constexpr float IconShare = 1.3f;
/// Between icon and text, in units.
constexpr float IconGap = 16;
/// Of icons within a text: half the height of a capital above the base line.
constexpr float InlineMiddle = 0.35f;

const std::string Lock = "lock";

}  // namespace

void Text::Describe(ClassOf<Text>& it) {
    it.Field("text", &Text::text);
    it.Field("colour", &Text::colour);
    it.Field("style", &Text::style);
    it.Field("size", &Text::size);
    it.Field("x", &Text::x);
    it.Field("y", &Text::y);
    it.Field("tags", &Text::tags);
    it.Field("icon", &Text::icon);
    it.Field("iconColour", &Text::iconColour);
    it.Field("iconSize", &Text::iconSize);
    it.Field("showsLock", &Text::showsLock);
    it.Field("iconPlace", &Text::iconPlace);
    it.Method("SetText", &Text::SetText);
    it.Method("SetIcon", &Text::SetIcon);
    it.Method("SetSize", &Text::SetSize);
}

void Text::SetText(std::string to) {
    // The same letters are shaped differently with and without tags, so both are compared before
    // the paragraph is kept.
    if (tags && text == to)
        return;
    text = std::move(to);
    tags = true;
    paragraph.reset();
    Touch();
}

void Text::SetPlainText(std::string to) {
    if (!tags && text == to)
        return;
    text = std::move(to);
    tags = false;
    paragraph.reset();
    Touch();
}

void Text::SetColour(const Tint& to) {
    if (colour == to)
        return;
    colour = to;
    Touch();
}

void Text::SetIcon(const std::string& to) {
    if (icon == IconAsset{to})
        return;
    icon = {to};
    Touch();
}

// The paragraph stays, as its measures do not depend on the size.
void Text::SetSize(float to) {
    size = to;
    Touch();
}

float Text::Size() const {
    return size > 0 ? size : Panels::Current().theme.FontOf(style).size;
}

// Without an icon it is 0; otherwise a size of its own goes before the share of the text's. A text
// of 40 gets an icon of 52, and with the gap IconRoom makes that 68.
float Text::IconSize() const {
    return icon.IsNone() ? 0 : iconSize > 0 ? iconSize : Size() * IconShare;
}

float Text::IconRoom() const {
    return icon.IsNone() ? 0 : IconSize() + (text.empty() ? 0 : IconGap);
}

const Paragraph& Text::Shaped() {
    if (!paragraph) {
        const Panels& panels = Panels::Current();
        paragraph.emplace(panels.faces, text, panels.theme.FontOf(style).bold,
                          tags ? Tags::Follow : Tags::Show);
    }
    return *paragraph;
}

// Must take away the same sides as TakenBeside, by which Wanted reckons.
Area Text::Room(const Box& box) const {
    Area room = box.Foot().Size().y > 0 ? box.Foot() : box.Content();
    for (const Ref<Graphic>& other : object.GetAll<Graphic>()) {
        room.low.x += other->Sides().x;
        room.high.x -= other->Sides().y;
    }
    return room;
}

float Text::TakenBeside() const {
    float taken = 0;
    for (const Ref<Graphic>& other : object.GetAll<Graphic>())
        taken += other->Sides().x + other->Sides().y;
    return taken;
}

bool Text::BreaksWords(float width) {
    const float iconRoom = iconPlace != IconPlace::Above ? IconRoom() : 0;
    return !text.empty() && Shaped().BreaksWords((width - TakenBeside() - iconRoom) / Size());
}

Vector2 Text::Wanted(float width) {
    const float taken = TakenBeside();
    width -= taken;
    const bool isBeside = iconPlace != IconPlace::Above;
    const float lineSize = Size();
    float widest = 0, height = 0;
    if (!text.empty()) {
        const auto lines = Shaped().Lines((width - (isBeside ? IconRoom() : 0)) / lineSize);
        for (const Paragraph::Line& line : lines)
            widest = std::max(widest, line.width * lineSize);
        height = static_cast<float>(lines.size()) * lineSize * Panels::Current().theme.lineHeight;
    }
    // Beside a text the icon adds no height, even if it is taller than the line; it counts when
    // there is no text.
    if (isBeside)
        return {widest + IconRoom() + taken, std::max(height, text.empty() ? IconSize() : 0)};
    return {std::max(widest, IconSize()) + taken, height + IconRoom()};
}

void Text::Draw(Painter& painter, const Box& box) {
    const Area room = Room(box);
    // The lock stands in for an icon and does not appear without one, since no room is kept for it
    // then.
    const std::string& sign =
        painter.ground.state == ControlState::Locked && showsLock && !icon.IsNone() ? Lock : icon.name;
    const Tone& tone = painter.ground.tone;
    // What is pointed at turns light, and letters in other colours would vanish on it.
    const ControlState state = painter.ground.state;
    const bool isLit = state == ControlState::Hovered || state == ControlState::Pressed;
    const Tint tint = isLit ? Tint() : colour;
    const Colour textColour = tint.Or(tone.text);
    // The icon's own colour goes first, then that of the text, then the ground's.
    const Colour signColour = iconColour.Or(tint.Or(tone.icon));
    const bool isBeside = iconPlace != IconPlace::Above;
    const float lineSize = Size(), lineHeight = lineSize * painter.theme.lineHeight;
    const float textRoom = room.Size().x - (isBeside ? IconRoom() : 0);

    std::vector<Paragraph::Line> lines;
    if (!text.empty())
        lines = Shaped().Lines(textRoom / lineSize);
    float widest = 0;
    for (const Paragraph::Line& line : lines)
        widest = std::max(widest, line.width * lineSize);
    // For a side of 2 it centres, for 3 it ends at high, else it starts at low: a length of 40
    // between 0 and 100 starts at 30, 60 or 0.
    const auto align = [](int side, float low, float high, float length) {
        return side == 2 ? (low + high - length) / 2 : side == 3 ? high - length : low;
    };

    const float textHeight = static_cast<float>(lines.size()) * lineHeight;
    const float height =
        isBeside ? std::max(textHeight, lines.empty() ? IconSize() : 0) : textHeight + IconRoom();
    // Heights grow upward while the text runs down from its top, so the room is mirrored and the
    // result turned back. Centred in -50 to 50, a height of 40 gives -20, thus a top of 20.
    const float top = -align(static_cast<int>(y), -room.high.y, -room.low.y, height);
    const float width = isBeside ? widest + IconRoom() : widest;
    float left = align(static_cast<int>(x), room.low.x, room.high.x, width);
    float textTop = top;
    if (!isBeside) {
        painter.Icon(sign,
                     {align(static_cast<int>(x), room.low.x, room.high.x, IconSize()), top - IconSize()},
                     IconSize(), signColour);
        textTop -= IconRoom();
    } else {
        const float signLeft = iconPlace == IconPlace::Before ? left : left + width - IconSize();
        painter.Icon(sign, {signLeft, top - (height + IconSize()) / 2}, IconSize(), signColour);
        if (iconPlace == IconPlace::Before)
            left += IconRoom();
    }

    float base = textTop - Panels::Current().faces.Ascent(painter.theme.lineHeight) * lineSize;
    for (const Paragraph::Line& line : lines) {
        // Icon and text have been placed as one block; each line is now aligned within the widest.
        float pen = align(static_cast<int>(x), left, left + widest, line.width * lineSize);
        for (std::size_t i = line.first; i < line.end; ++i) {
            const auto& [glyph, own, inlineIcon] = Shaped().Parts()[i];
            const Colour paint = own.value_or(textColour);
            // An icon within the text is drawn at the text's size. At 40 its lower edge is 6 below
            // the base line and its middle 14 above.
            if (inlineIcon.empty())
                painter.Draw(painter.atlas.Find(glyph), Vector2{pen, base} + glyph.shift * lineSize, lineSize,
                             paint);
            else
                painter.Icon(inlineIcon, {pen, base + (InlineMiddle - 0.5f) * lineSize}, lineSize, paint);
            pen += glyph.advance * lineSize;
        }
        base -= lineHeight;
    }
}

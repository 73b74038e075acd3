/*
 * Edits one line of text, stored as UTF-8 but changed and counted in whole characters, so that the
 * caret stands between two of them. A press hands the field to Typing's Edit, and leaving it calls
 * Edit with nothing; Begin and End hold what changes at those moments. Typed characters and
 * deleting keys meet in Change, which stores text and caret together and then raises Changed. Draw
 * shifts the line by moved to keep the caret in sight, and Press uses the same shift to find the
 * place that was pressed.
 */
#include "engine/panels/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/panels/Typing.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"

namespace {

constexpr TextStyle Style = TextStyle::Small;
constexpr float CaretWidth = 5;
constexpr double BlinkSeconds = 1;

/// As signs do that no font has; nobody could read the text.
bool LooksLikeBox(char32_t c) {
    // Signs that get the same glyph of the same face look alike, so the box itself is refused too.
    constexpr char32_t Box = U'\u25A1';
    const auto glyph = [](char32_t sign) { return Panels::Current().faces.Shape({&sign, 1}, false).front(); };
    return glyph(c).face == glyph(Box).face && glyph(c).number == glyph(Box).number;
}

}  // namespace

void TextField::Describe(ClassOf<TextField>& it) {
    it.Inherits<Control>();
    it.Field("text", &TextField::text);
    it.Field("hint", &TextField::hint);
    it.Field("kind", &TextField::kind);
    it.Field("longest", &TextField::longest);
    it.Field("choosesAll", &TextField::choosesAll);
    it.Event("Changed", &TextField::Changed);
    it.Event("Ended", &TextField::Ended);
    it.Event("Begun", &TextField::Begun);
    it.Event("Confirmed", &TextField::Confirmed);
    it.Method("SetText", &TextField::SetText);
}

void TextField::OnDisabled() {
    if (isEdited)
        Typing::Current().Edit({});
    Control::OnDisabled();
}

std::u32string TextField::Characters() const {
    return ::Characters(text);
}

std::optional<float> TextField::Number() const {
    return kind == Kind::WholeNumber ? ReadTypedWhole(text) : ReadTyped(text);
}

void TextField::SetText(std::string to) {
    // With given set as well, IsChanged turns false and Escape goes back to this text. A caret at
    // 9 comes to 3 in a text of three characters.
    text = given = std::move(to);
    caret = std::min(caret, CountCharacters(text));
    Touch();
}

void TextField::SetHint(std::string to, const Tint& colour) {
    hint = std::move(to);
    hintColour = colour;
    Touch();
}

void TextField::Change(const std::u32string& characters, std::size_t to) {
    isAllChosen = false;
    text = ToUtf8(characters);
    caret = to;
    Touch();
    Changed.Raise(text);
}

void TextField::Type(std::string_view typed) {
    // The chosen text is replaced when at least one character is taken; if none is, text and
    // choice stay.
    std::u32string characters = isAllChosen ? std::u32string() : Characters();
    const std::size_t at = isAllChosen ? 0 : caret;
    std::u32string added;
    for (const char32_t c : ::Characters(typed)) {
        const bool isShown = kind == Kind::Password || !LooksLikeBox(c);
        const bool fits =
            isShown && (kind != Kind::Code || (c >= U'0' && c <= U'9') || c == U'.' || c == U'-');
        // Control characters such as line breaks are dropped. With 98 characters there and a limit
        // of 100, the first two that fit go in and the rest is left out.
        if (c >= U' ' && c != 0x7F && fits &&
            characters.size() + added.size() < static_cast<std::size_t>(longest))
            added += c;
    }
    if (!added.empty())
        Change(characters.insert(at, added), at + added.size());
}

bool TextField::Press(PanelKey key) {
    if (!isEdited)
        return false;
    std::u32string characters = Characters();
    Touch();
    // A key that gets here gives up the choice, except All on a text that is not empty; the old
    // value tells whether Backspace and Delete clear everything.
    if (std::exchange(isAllChosen, key == PanelKey::All && !characters.empty()) &&
        (key == PanelKey::Backspace || key == PanelKey::Delete)) {
        Change({}, 0);
        return true;
    }
    switch (key) {
        case PanelKey::All:
            caret = characters.size();
            return true;
        case PanelKey::Left:
            caret -= caret > 0 ? 1 : 0;
            return true;
        case PanelKey::Right:
            caret += caret < characters.size() ? 1 : 0;
            return true;
        case PanelKey::Home:
            caret = 0;
            return true;
        case PanelKey::End:
            caret = characters.size();
            return true;
        case PanelKey::Backspace:
            if (caret > 0)
                Change(characters.erase(caret - 1, 1), caret - 1);
            return true;
        case PanelKey::Delete:
            if (caret < characters.size())
                Change(characters.erase(caret, 1), caret);
            return true;
        case PanelKey::Enter:
            // Before Confirmed, so that a handler can begin another field without this line ending
            // it again.
            Typing::Current().Edit({});
            Confirmed.Raise();
            return true;
        case PanelKey::Escape:
            // Put back before editing stops, so that Ended tells the old text. The comparison
            // spares listeners a Changed without a change.
            if (IsChanged())
                Change(::Characters(given), 0);
            Typing::Current().Edit({});
            return true;
        default:
            return false;
    }
}

void TextField::Begin() {
    isEdited = true;
    caret = CountCharacters(text);
    given = text;
    SetSelected(true);
    Begun.Raise();
}

void TextField::End() {
    isEdited = isAllChosen = false;
    SetSelected(false);
    Ended.Raise(text);
}

void TextField::Press(Vector2 point) {
    // Asked first, because Edit leads to Begin, which sets isEdited. A press while editing places
    // the caret instead of choosing everything.
    const bool begins = !isEdited;
    Typing::Current().Edit(*this);
    isAllChosen = begins && choosesAll && !text.empty();
    if (isAllChosen)
        return;
    // The caret goes to the nearest gap between two characters.
    const float size = Panels::Current().theme.FontOf(Style).size;
    // In shares of the size, as PlaceOf has it: with the content from 20, a shift of 30 and a size
    // of 50, a press at 120 is at 2.6.
    const float at = (point.x - object.Get<Box>()->Content().low.x + moved) / size;
    const Paragraph shown = Shown();
    float nearest = Box::Unlimited;
    // A text of n characters has n + 1 gaps, the last behind its end.
    for (std::size_t i = 0; i <= CountCharacters(text); ++i)
        if (const float way = std::abs(shown.PlaceOf(i) - at); way < nearest) {
            nearest = way;
            caret = i;
        }
}

Paragraph TextField::Shown() const {
    // One dot for each character keeps the number of caret places the same as in the text.
    const std::string shown =
        kind == Kind::Password ? ToUtf8(std::u32string(CountCharacters(text), U'\u2022')) : text;
    return {Panels::Current().faces, shown, Panels::Current().theme.FontOf(Style).bold, Tags::Show};
}

Vector2 TextField::Wanted(float) {
    const Theme& theme = Panels::Current().theme;
    return {0, theme.FontOf(Style).size * theme.lineHeight};
}

void TextField::Draw(Painter& painter, const Box& box) {
    Control::Draw(painter, box);
    const Tone& tone = painter.ground.tone;
    const Area room = box.Content();
    const bool isNumber = kind == Kind::Number || kind == Kind::WholeNumber;
    const bool isWrong = isNumber && !text.empty() && !Number();
    const char* const sign = State() == ControlState::Locked ? "lock" : isWrong ? "warning" : "edit";
    painter.Icon(sign, {room.high.x - SignSize, -SignSize / 2}, SignSize, tone.icon);

    const bool isHint = text.empty();
    const Paragraph shown = isHint ? Paragraph(Panels::Current().faces, hint, false, Tags::Show) : Shown();
    const float end = room.high.x - SignSize - 12, length = end - room.low.x - CaretWidth;
    float size = painter.theme.FontOf(Style).size;
    // Nobody can move a hint to see its end, so it is drawn as small as it takes.
    if (isHint)
        size = std::min(size, length / std::max(shown.PlaceOf(CountCharacters(hint)), 1.0f));
    const float height = size * painter.theme.lineHeight;
    const Area line{{room.low.x, -height / 2}, {end, height / 2}};
    const float place = shown.PlaceOf(caret) * size;
    // Moves no further than needed: with the caret at 500 and a length of 300, a shift of 0
    // becomes 200, and one of 350 stays.
    moved = isEdited ? std::clamp(moved, std::max(place - length, 0.0f), std::max(place, 0.0f)) : 0;

    const Painter::Ground ground = painter.ground;
    painter.Limit(Painter::PlateCorners({line.low - Vector2{CaretWidth, 0}, line.high}, 0));
    const float base = line.high.y - Panels::Current().faces.Ascent(painter.theme.lineHeight) * size;
    float pen = line.low.x - moved;
    // Choosing everything leaves the caret at the end, so place is the length of the text.
    if (isAllChosen)
        painter.Rectangle({{pen, line.low.y}, {pen + place, line.high.y}},
                          Blend(tone.faceLow, tone.icon, 0.4f));
    for (const Paragraph::Part& part : shown.Parts()) {
        painter.Draw(painter.atlas.Find(part.glyph),
                     {pen + part.glyph.shift.x * size, base + part.glyph.shift.y * size}, size,
                     isHint ? hintColour.Or(Blend(tone.text, tone.faceLow, 0.45f)) : tone.text);
        pen += part.glyph.advance * size;
    }
    if (isEdited) {
        // Counts half blinks: at 3.7 seconds it is 7, which is odd, so the caret is hidden and a
        // redraw is asked for at 4. An earlier time in redrawAt is kept.
        const double halves = std::floor(Game::Current()->clock.RealNow() / BlinkSeconds * 2);
        painter.redrawAt = std::min(painter.redrawAt, (halves + 1) * BlinkSeconds / 2);
        if (std::fmod(halves, 2) == 0) {
            const float left = line.low.x - moved + place;
            painter.Rectangle({{left - CaretWidth / 2, line.low.y}, {left + CaretWidth / 2, line.high.y}},
                              tone.icon);
        }
    }
    painter.ground = ground;
}

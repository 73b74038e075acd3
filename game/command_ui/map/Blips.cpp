/*
 * Keeps a list of marks in metres and paints them all within a single graphic. `Show` filters and
 * stores the marks, and calls `Touch` only if they or the reach have changed. `Draw` finds the
 * units a metre from the box's width and the stored reach, then paints each mark by its form.
 * Dots, squares and arrows are painted twice, first larger in ink, which leaves a rim around the
 * colour.
 */
#include "game/command_ui/map/Blips.h"

#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/panels/Box.h"
#include "engine/panels/Painter.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Paragraph.h"

namespace {

/// Around every mark, so that it stands out on sand and on snow.
constexpr float BlipRim = 5;
/// As a share of a text's size.
constexpr float CapitalHeight = 0.7f;

void DrawGround(Painter& painter, float radius) {
    constexpr int Sides = 48;
    std::vector<Vector2> corners;
    for (int i = 0; i < Sides; ++i) {
        const float angle = 2 * Pi * float(i) / Sides;
        corners.push_back(Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
    painter.Shape(corners, *Colour::Read("#0C1216"));
}

void DrawArrow(Painter& painter, Vector2 middle, float length, float heading, Colour colour) {
    // Sine goes to x and cosine to y, so heading 0 points up and 90 to the right, as on a compass.
    const Vector2 ahead = Vector2{std::sin(heading * ToRadians), std::cos(heading * ToRadians)} * length;
    // `right` is `ahead` turned a quarter clockwise: a length of 10 at heading 0 gives (4.5, 0),
    // and the back edge lies 6 below the middle.
    const Vector2 right = Vector2{ahead.y, -ahead.x} * 0.45f, back = middle - ahead * 0.6f;
    const Vector2 corners[] = {middle + ahead, back - right, back + right};
    painter.Shape(corners, colour);
}

Area SquareAround(Vector2 middle, float half) {
    return {middle - Vector2{half, half}, middle + Vector2{half, half}};
}

/// A single square: as a shape of its own it would have 50 corners, and armies have hundreds of dots.
void DrawDot(Painter& painter, Vector2 middle, float radius, Colour colour) {
    painter.Icon("dot", SquareAround(middle, radius).low, 2 * radius, colour);
}

}  // namespace

void Blips::Describe(ClassOf<Blips>& it) {
    it.Field("size", &Blips::size);
    it.Field("isRound", &Blips::isRound);
}

void Blips::Show(std::vector<Blip> now, float metres) {
    // The bound is a square, not a circle: with a reach of 100, a mark at (90, 90) stays. Only the
    // middle counts, so a large ring may pass over the edge.
    std::erase_if(now, [&](const Blip& blip) {
        return std::abs(blip.place.x) > metres || std::abs(blip.place.y) > metres;
    });
    // Compared after the filter, so that marks moving about beyond the reach cause no new drawing.
    if (now == blips && metres == reach)
        return;
    blips = std::move(now);
    reach = metres;
    Touch();
}

void Blips::Draw(Painter& painter, const Box& box) {
    const float radius = box.Extent().x / 2;
    if (isRound) {
        DrawGround(painter, radius);
        // Lines at half the reach and at the whole of it.
        for (const float share : {0.5f, 1.0f})
            painter.Arc({}, radius * share, 4, 0, 1, painter.theme.ColourOf("line"));
    }
    // A box 800 units wide with a reach of 100 m has 4 units a metre. The reach must not be 0
    // here.
    for (const Blip& blip : blips)
        Draw(painter, blip, radius / reach);
}

void Blips::Draw(Painter& painter, const Blip& blip, float unitsAMetre) const {
    const Vector2 at = blip.place * unitsAMetre;
    const Colour colour = painter.theme.ColourOf(blip.colour), ink = painter.theme.ColourOf("ink");
    switch (blip.form) {
        case Blip::Form::Dot:
            // At size 22, ink with a radius of 16 lies under colour with one of 11.
            DrawDot(painter, at, size / 2 + BlipRim, ink);
            DrawDot(painter, at, size / 2, colour);
            break;
        case Blip::Form::Square:
            painter.Rectangle(SquareAround(at, size * 0.6f + BlipRim), ink);
            painter.Rectangle(SquareAround(at, size * 0.6f), colour);
            break;
        case Blip::Form::Icon:
            DrawSign(painter, blip, at);
            break;
        case Blip::Form::Arrow:
            // Lengthening an arrow moves its long sides out by less than its tip, so it takes
            // twice the rim.
            DrawArrow(painter, at, size * 1.5f + 2 * BlipRim, blip.measure, ink);
            DrawArrow(painter, at, size * 1.5f, blip.measure, colour);
            break;
        case Blip::Form::Ring:
            // The radius grows with the map's scale, while the line stays equally thick.
            painter.Arc(at, blip.measure * unitsAMetre, BlipRim, 0, 1, colour);
            break;
    }
}

void Blips::DrawSign(Painter& painter, const Blip& blip, Vector2 middle) const {
    const Colour colour = painter.theme.ColourOf(blip.colour), ink = painter.theme.ColourOf("ink");
    const float half = size * 1.3f, ground = size * 1.6f;
    if (blip.letter.empty()) {
        DrawDot(painter, middle, ground, ink);
        return painter.Icon(blip.icon, SquareAround(middle, half).low, 2 * half, colour);
    }
    // With an icon the plate grows to both sides by the icon's half: the letter stands left of the
    // middle and the icon right. At size 22 the plate then reaches 63.8 units to each side rather
    // than 35.2.
    const Vector2 aside{blip.icon.empty() ? 0 : half, 0}, corner = Vector2{ground, ground} + aside;
    painter.Plate({middle - corner, middle + corner}, size / 2, ink);
    if (!blip.icon.empty())
        painter.Icon(blip.icon, SquareAround(middle + aside, half).low, 2 * half, colour);
    const Paragraph letter(Panels::Current().faces, blip.letter, true, Tags::Show);
    // The paragraph measures in shares of the text's size, so its place after the last letter,
    // times the height, is the width in units.
    const float height = 2 * half, width = letter.PlaceOf(blip.letter.size()) * height;
    // The left end of the line the letters stand on. It lies half a capital's height below the
    // middle, so that capitals look centred.
    const Vector2 foot = middle - aside - Vector2{width, CapitalHeight * height} / 2;
    for (const Paragraph::Part& part : letter.Parts())
        painter.Draw(painter.atlas.Find(part.glyph), foot + part.glyph.shift * height, height, colour);
}

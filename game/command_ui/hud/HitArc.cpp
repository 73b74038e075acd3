#include "game/command_ui/hud/HitArc.h"

#include <cmath>

#include "engine/maths/Numbers.h"

namespace {

/// `rim` makes it larger all around.
void DrawSickle(Painter& painter, float radius, float rim, Colour colour) {
    constexpr int Pieces = 16;
    constexpr float HalfAngle = 26 * ToRadians, Thickest = 40;
    // `along` goes from -1 at the left tip to 1 at the right one.
    const auto edge = [&](float along, float side) {
        const float out = radius + side * (2 + rim + Thickest / 2 * (1 - along * along));
        const float angle = along * (HalfAngle + rim / radius);
        return Vector2{std::sin(angle), std::cos(angle)} * out;
    };
    // Pieces overlap, or their soft edges would show as seams.
    for (int piece = 0; piece + 1 < Pieces; ++piece) {
        const float from = static_cast<float>(piece) * 2 / Pieces - 1, to = from + 4.0f / Pieces;
        const Vector2 corners[] = {edge(from, -1), edge(to, -1), edge(to, 1), edge(from, 1)};
        painter.Shape(corners, colour);
    }
    const float foot = radius + 48 - rim, half = 34 + 2 * rim;
    const Vector2 arrow[] = {{-half, foot}, {half, foot}, {0, foot + 48 + 3 * rim}};
    painter.Shape(arrow, colour);
}

}  // namespace

void HitArc::Draw(Painter& painter, const Box& box) {
    // Red alone is lost on sand.
    DrawSickle(painter, box.Extent().y / 2, 6, painter.theme.ColourOf("ink"));
    DrawSickle(painter, box.Extent().y / 2, 0, painter.theme.ColourOf("danger"));
}

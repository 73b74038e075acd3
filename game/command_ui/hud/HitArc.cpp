#include "game/command_ui/hud/HitArc.h"

#include <cmath>

#include "engine/maths/Numbers.h"

void HitArc::Draw(Painter& painter, const Box& box) {
    constexpr int Pieces = 16;
    constexpr float HalfAngle = 26 * ToRadians, Thickest = 40;
    const float radius = box.Extent().y / 2;
    const Colour colour = painter.theme.ColourOf("danger");
    // `along` goes from -1 at the left tip to 1 at the right one.
    const auto edge = [&](float along, float side) {
        const float out = radius + side * (2 + Thickest / 2 * (1 - along * along));
        return Vector2{std::sin(along * HalfAngle), std::cos(along * HalfAngle)} * out;
    };
    // Pieces overlap, or their soft edges would show as seams.
    for (int piece = 0; piece + 1 < Pieces; ++piece) {
        const float from = static_cast<float>(piece) * 2 / Pieces - 1, to = from + 4.0f / Pieces;
        const Vector2 corners[] = {edge(from, -1), edge(to, -1), edge(to, 1), edge(from, 1)};
        painter.Shape(corners, colour);
    }
    const Vector2 arrow[] = {{-34, radius + 44}, {34, radius + 44}, {0, radius + 92}};
    painter.Shape(arrow, colour);
}

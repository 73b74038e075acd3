/*
 * Draws a strip of slanted stripes that run for 1.2 seconds after Play and then stand still. Play
 * only notes the clip and the start time; Draw works out the position from the real time passed
 * and asks for further frames until the run is over.
 */
#include "game/command_ui/hud/BannerStripes.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "game/foundation/settings/AppSettings.h"

void BannerStripes::Play(Clip next) {
    clip = next;
    began = Game::Current()->clock.RealNow();
    Touch();
}

void BannerStripes::Draw(Painter& painter, const Box& box) {
    constexpr float RunSeconds = 1.2f, StripesPassed = 4, Period = 52, Width = 28;
    const float progress = Clamp01(static_cast<float>(Game::Current()->clock.RealNow() - began) / RunSeconds);
    if (progress < 1)
        painter.KeepMoving();

    const bool isThreat = clip == Clip::EnemiesIncomming;
    const char* threat = AppSettings::instance->IsPlayingInVersusMode() ? "rival" : "alien";
    const Colour colour = painter.theme.ColourOf(isThreat ? threat : "own");
    // A full run is 4 * 52 = 208 units, a whole number of periods, so both directions end with the
    // stripes in the same place.
    const float run = Eased(Ease::Out, progress) * StripesPassed * Period * (isThreat ? 1 : -1);
    const Area room = box.Inside();
    const float slant = room.Size().y / 2;
    painter.Limit(Painter::PlateCorners(room, 0));
    // Starting a slant and a period left of the box leaves no gap at its edge, whatever the
    // wrapped run is.
    for (float x = room.low.x - slant - Period + ::Repeat(run, Period); x < room.high.x; x += Period) {
        Vector2 corners[] = {{x, room.low.y},
                             {x + Width, room.low.y},
                             {x + Width + slant, room.high.y},
                             {x + slant, room.high.y}};
        if (isRight) {
            for (Vector2& corner : corners)
                corner.x = -corner.x;
            // Mirroring turns the order of the corners round, and reversing them restores it.
            std::ranges::reverse(corners);
        }
        painter.Shape(corners, colour);
    }
}

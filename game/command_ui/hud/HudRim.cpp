/*
 * Makes one white picture whose opacity grows from the middle outward, and paints it in the colour
 * last given to Show over a rectangle three times as far out as the box. The first Draw makes the
 * picture and later ones share it, so a new colour costs no new picture.
 */
#include "game/command_ui/hud/HudRim.h"

#include "engine/data/Image.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"

namespace {

/// It reaches so many times as far as its box, for headsets that see more than most.
constexpr float RimReach = 3;

Image ClearInTheMiddle() {
    constexpr int Side = 192;
    constexpr float Clear = 0.55f, Full = 1.35f;
    Image image(Side, Side);
    const auto across = [](int pixel) {
        return ((static_cast<float>(pixel) + 0.5f) / Side * 2 - 1) * RimReach;
    };
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x) {
            // Measured from the middle, after the reach is counted in: up to 0.55 stays clear,
            // from 1.35 on is full. Column 96 of the middle row lies about 0.016 out and gets 0,
            // while column 0 lies about 2.98 out and gets 255.
            const float out = Clamp01(InverseBlend(Clear, Full, Vector2{across(x), across(y)}.Length()));
            image.At(x, y) = {255, 255, 255, static_cast<std::uint8_t>(Eased(Ease::Smooth, out) * 255)};
        }
    return image;
}

}  // namespace

void HudRim::Show(Colour shade) {
    colour = shade;
    object.SetActive(true);
    Touch();
}

void HudRim::Draw(Painter& painter, const Box& box) {
    if (!fade)
        fade = std::make_shared<const Image>(ClearInTheMiddle());
    Fill fill(colour);
    fill.picture = fade;
    fill.picturePlace = {box.Inside().low * RimReach, box.Inside().high * RimReach};
    painter.Rectangle(fill.picturePlace, fill);
}

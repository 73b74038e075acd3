/*
 * Shoots one ray straight down for each pixel and paints a shade of the ground colour: land by its
 * slope, other solids in one middle tone, and a dark tone where nothing is hit. The width serves
 * for both directions, so the picture has to be square.
 */
#include "game/world/generator/DrawnMinimap.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorActor.h"

Routine DrawMinimap(std::shared_ptr<Image> picture, Vector3 above, float reach, Colour ground) {
    constexpr int RowsInAFrame = 16;
    constexpr float Deepest = 1000, OfNothing = 0.12f, OfProps = 0.42f, OfRelief = 0.6f;
    const LayerMask walked = LayersNamed({"Ground"}), solid = LayersNamed({"Ground", "Default"});
    const int side = picture->Width();
    for (int y = 0; y < side; ++y) {
        // True for row 0 too, so nothing is drawn before the next frame.
        if (y % RowsInAFrame == 0)
            co_await NextFrame();
        for (int x = 0; x < side; ++x) {
            // The middle of a pixel: with a side of 4, x from 0 to 3 gives -3, -1, 1, 3 quarters
            // of the reach.
            const Vector3 place =
                above + Vector3{float(2 * x + 1 - side), 0, float(2 * y + 1 - side)} * (reach / float(side));
            const std::optional<Hit> hit = physics->Ray(place, -Vector3::Up, Deepest, solid, Triggers::Skip);
            // Newcomers already find actors there, which have marks of their own on the map.
            const bool isLand =
                hit && (LayerBit(hit->object->layer) == walked || ZelvorActor::Of(hit->object));
            // Flat ground gets 0.9; slopes that face z are brighter, those that face x darker.
            const float light = !hit     ? OfNothing
                                : isLand ? 0.9f + OfRelief * (hit->normal.z - hit->normal.x)
                                         : OfProps;
            const auto shown = [&](float share) {
                return std::uint8_t(std::clamp(share * light, 0.0f, 1.0f) * 255);
            };
            picture->At(x, y) = {shown(ground.r), shown(ground.g), shown(ground.b)};
        }
    }
}

#include "game/world/generator/DrawnMinimap.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"

std::shared_ptr<const Image> DrawMinimap(Vector3 above, float reach, Colour ground) {
    constexpr int Side = 256;
    constexpr float Deepest = 1000, OfNothing = 0.12f, OfProps = 0.42f, OfRelief = 0.6f;
    const LayerMask walked = LayersNamed({"Ground"}), solid = LayersNamed({"Ground", "Default"});
    const auto picture = std::make_shared<Image>(Side, Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x) {
            const Vector3 place =
                above + Vector3{float(2 * x + 1 - Side), 0, float(2 * y + 1 - Side)} * (reach / Side);
            const std::optional<Hit> hit = physics->Ray(place, -Vector3::Up, Deepest, solid, Triggers::Skip);
            const float light = !hit ? OfNothing
                                : LayerBit(hit->object->layer) != walked
                                    ? OfProps
                                    : 0.9f + OfRelief * (hit->normal.z - hit->normal.x);
            const auto shown = [&](float share) {
                return std::uint8_t(std::clamp(share * light, 0.0f, 1.0f) * 255);
            };
            picture->At(x, y) = {shown(ground.r), shown(ground.g), shown(ground.b)};
        }
    return picture;
}

/*
 * Looks names up in the current game's content and joins their bits into one mask.
 */
#include "engine/physics/Layers.h"

#include "engine/Game.h"
#include "engine/content/Content.h"

LayerMask LayersNamed(const std::vector<std::string>& names, bool inverted) {
    if (names.empty())
        return AllLayers;
    LayerMask mask = 0;
    for (const std::string& name : names) {
        const int layer = Game::Current()->content.Layer(name);
        if (layer < 0)
            LogWarning("There is no layer \"" + name + "\"; see layers.json");
        // LayerBit keeps the lowest five bits, so -1 becomes 31.
        mask |= LayerBit(layer);
    }
    return inverted ? ~mask : mask;
}

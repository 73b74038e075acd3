#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Picture.h"

/// Shows around the player, on the loading screen's sides, the planet of the level or map to which the player
/// travels or from which the player comes back. Behind and above there is only space, and everywhere on the
/// way to a place on no planet, or to a map that isn't here yet.
class LoadingSky : public Component {
public:
    static void Describe(ClassOf<LoadingSky>& it);

    struct Sky {
        /// As the table of levels names it, or empty for space; and the biome of the maps that look like it.
        std::string planet, biome;
        PictureAsset front, right, left, bottom;

        static void Describe(ClassOf<Sky>& it);
    };
    /// The first also serves for all other places.
    std::vector<Sky> skies;

private:
    void OnCreated() override;
    void OnEnabled() override;
    /// The picture that whoever leaves this place will see: to read it then would be felt.
    void ReadWayBack();
};

#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Picture.h"

/// Shows on the loading screen's six sides the planet to which the player travels, or from which the player
/// comes back.
class LoadingSky : public Component {
public:
    static void Describe(ClassOf<LoadingSky>& it);

    struct Sky {
        /// As the table of levels names it.
        std::string planet;
        PictureAsset front, right, back, left, top, bottom;

        static void Describe(ClassOf<Sky>& it);
    };
    /// The first also serves for all other places.
    std::vector<Sky> skies;

private:
    void OnEnabled() override;
};

#pragma once

#include <string>
#include <vector>

#include "engine/panels/Picture.h"

/// Shows how this player looks, on the picture beside it.
class AvatarPortrait : public Component {
public:
    static void Describe(ClassOf<AvatarPortrait>& it);

    struct Portrait {
        std::string avatar;
        PictureAsset picture;

        static void Describe(ClassOf<Portrait>& it);
    };
    std::vector<Portrait> portraits;

private:
    void OnEnabled() override;
};

#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/panels/IconAsset.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"

/// The button of one technology, with a star while it can begin. Also a locked one can be chosen, to read
/// what opens it.
class TechUpgrade : public Component {
public:
    static void Describe(ClassOf<TechUpgrade>& it);

    int upgradeId = 0;
    IconAsset upgradeImage;

    /// `running` is the research that goes on; a null pointer when none does.
    void Show(bool isChosen, const TechUpgradesConfiguration::UpgradesData* running) const;
};

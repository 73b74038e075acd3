#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/panels/IconAsset.h"

/// The button of one technology. Also a locked one can be chosen, to read what opens it.
class TechUpgrade : public Component {
public:
    static void Describe(ClassOf<TechUpgrade>& it);

    int upgradeId = 0;
    IconAsset upgradeImage;

    void Show(bool isChosen, bool isInProgress) const;
};

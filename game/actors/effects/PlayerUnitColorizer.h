#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Model.h"

/// Where players fight each other, gives a unit its owner's colour.
class PlayerUnitColorizer : public Component {
public:
    static void Describe(ClassOf<PlayerUnitColorizer>& it) { it.Field("packs", &PlayerUnitColorizer::packs); }

    /// Those whose accent it becomes.
    std::vector<Ref<Model>> packs;

private:
    void OnFirstFrame() override;
};

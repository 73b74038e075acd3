#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Drawn.h"
#include "engine/scenery/Material.h"

/// On a map, which may hold it by the hundred, lets a mesh wear a cheaper material. Kept for maps with more
/// things than today's.
class LODMaterial : public Component {
public:
    static void Describe(ClassOf<LODMaterial>& it);

    MaterialAsset matLod1;
    Ref<Drawn> objRenderer;

private:
    void OnFirstFrame() override;
};

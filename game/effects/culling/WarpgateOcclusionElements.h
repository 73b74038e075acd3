#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Names what of a gate is seen only from near.
class WarpgateOcclusionElements : public Component {
public:
    static void Describe(ClassOf<WarpgateOcclusionElements>& it) {
        it.Field("occlusionObjects", &WarpgateOcclusionElements::occlusionObjects);
    }

    std::vector<Ref<SceneObject>> occlusionObjects;
};

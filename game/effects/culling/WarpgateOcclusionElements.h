#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Names what of a gate is seen only by who stands before it, and what closes it for all others.
class WarpgateOcclusionElements : public Component {
public:
    static void Describe(ClassOf<WarpgateOcclusionElements>& it) {
        it.Field("occlusionObjects", &WarpgateOcclusionElements::occlusionObjects);
        it.Field("lids", &WarpgateOcclusionElements::lids);
    }

    std::vector<Ref<SceneObject>> occlusionObjects, lids;
};

#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class OcclusionGroup;

/// Once a map is built, gives the inner parts of each of its gates to a group.
class WarpgateOcclusionManager : public Component {
public:
    static void Describe(ClassOf<WarpgateOcclusionManager>& it);

    /// In the order of the match's gates. Those that have no gate get nothing.
    std::vector<Ref<OcclusionGroup>> occlusionGroups;

private:
    void OnFirstFrame() override;
    void SetWarpgateOcclusion();
};

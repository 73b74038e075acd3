#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class OcclusionGroup;

/// Once the gates of a match stand, gives the inner parts of each to a group.
class WarpgateOcclusionManager : public Component {
public:
    static void Describe(ClassOf<WarpgateOcclusionManager>& it);

    /// In the order of the match's gates. Those that have no gate get nothing.
    std::vector<Ref<OcclusionGroup>> occlusionGroups;
    /// A template with a group for each further gate, at which it stands.
    Ref<SceneObject> doorstep;

private:
    void OnFirstFrame() override;
    void SetWarpgateOcclusion();
};

#pragma once

#include "engine/objects/Component.h"

/// Hangs its object on a bone of the `Skeleton` above: a gun in a hand, a hit box around a head. The object's
/// place is then seen from the bone.
class BoneAttachment : public Component {
public:
    static void Describe(ClassOf<BoneAttachment>& it);

    std::string bone;

private:
    void OnFirstFrame() override;
};

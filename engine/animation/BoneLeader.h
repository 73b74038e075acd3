#pragma once

#include "engine/objects/SceneObject.h"

class Skeleton;

/// The reverse of a `BoneAttachment`: a bone takes the place of this object, after all clips. So templates
/// can refer to the moving parts of a model, and code moves plain objects.
class BoneLeader : public Component {
public:
    static void Describe(ClassOf<BoneLeader>& it);

    /// The nearest one above unless set.
    Ref<Skeleton> skeleton;
    std::string bone;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    int number = 0;
};

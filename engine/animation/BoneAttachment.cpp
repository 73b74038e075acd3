/*
 * Hangs its object below the bone's own scene object on the first frame; from then on the
 * hierarchy carries it along.
 */
#include "engine/animation/BoneAttachment.h"

#include "engine/animation/Skeleton.h"

void BoneAttachment::Describe(ClassOf<BoneAttachment>& it) {
    it.Field("bone", &BoneAttachment::bone);
}

void BoneAttachment::OnFirstFrame() {
    const Ref<Skeleton> skeleton = object.GetAbove<Skeleton>(Inactive::Include);
    if (!skeleton)
        throw std::runtime_error("it needs a Skeleton above");
    // A copy hangs there already.
    const Ref<SceneObject> holder = skeleton->Object(skeleton->Find(bone));
    // Keep::Local makes the old local place the offset from the bone.
    object.SetParent(holder, SceneObject::Keep::Local);
}

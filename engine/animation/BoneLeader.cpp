/*
 * Looks up its bone's number once, when created, and hands that bone the object's rotation and
 * position late in each frame. Changing the bone's name later has no effect.
 */
#include "engine/animation/BoneLeader.h"

#include "engine/animation/Skeleton.h"

void BoneLeader::Describe(ClassOf<BoneLeader>& it) {
    it.Field("skeleton", &BoneLeader::skeleton);
    it.Field("bone", &BoneLeader::bone);
}

void BoneLeader::OnCreated() {
    if (!skeleton)
        skeleton = object.GetAbove<Skeleton>(Inactive::Include);
    if (!skeleton)
        throw std::runtime_error("it needs a Skeleton");
    number = skeleton->Find(bone);
}

void BoneLeader::OnLateFrame() {
    if (!skeleton)
        return;
    skeleton->SetRotation(number, transform.Rotation());
    skeleton->SetPosition(number, transform.Position());
}

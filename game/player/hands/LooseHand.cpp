/*
 * Poses a single hand by shaping its fingers, then moving the forearm until the wrist sits where
 * the pose wants it relative to the object. An unknown pose name gives the closed hand, though
 * `pose` keeps that name.
 */
#include "game/player/hands/LooseHand.h"

#include "engine/scenery/Model.h"
#include "game/player/hands/HandPoses.h"

void LooseHand::Describe(ClassOf<LooseHand>& it) {
    it.Field("isLeft", &LooseHand::isLeft);
    it.Field("pose", &LooseHand::pose);
}

void LooseHand::SetPose(const std::string& poseName) {
    pose = poseName;
    const NamedHandPose* named = NamedHandPose::Find(pose);
    const HandPose& shape = named ? *named : NamedHandPose::Closed();
    const float sign = isLeft ? -1 : 1;
    Skeleton& skeleton = *object.Get<Skeleton>();
    Fingers(skeleton, sign).Shape(skeleton, shape);

    const std::string& forearm = object.Get<Model>()->onlyBone = isLeft ? "LowerArm.L" : "LowerArm.R";
    const int elbow = skeleton.Find(forearm), wrist = skeleton.Find(isLeft ? "Hand.L" : "Hand.R");
    skeleton.SetRotation(elbow, transform.Rotation() * shape.wrist.Rotation(sign) *
                                    Fingers::MadeHand(skeleton.Model(), sign)->Inverse() *
                                    skeleton.Model().bones[std::size_t(elbow)].madeTurn);
    // Turning the elbow has swung the wrist along, so the offset is measured only now and the
    // whole forearm shifted by it.
    skeleton.SetPosition(elbow, skeleton.Position(elbow) - skeleton.Position(wrist) +
                                    transform.PointToWorld(shape.wrist.Position(sign)));
}

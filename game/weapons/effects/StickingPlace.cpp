/*
 * Finds what a stuck point should move along with: the hit object and the tip itself, unless the
 * target belongs to an actor with a talvecRef and has a skeleton with bones, where the nearest
 * bone replaces both.
 */
#include "game/weapons/effects/StickingPlace.h"

#include "engine/animation/Skeleton.h"
#include "game/actors/ZelvorActor.h"

StickingPlace::StickingPlace(SceneObject& target, Vector3 tip) : part(target), point(tip) {
    const Ref<ZelvorActor> actor = ZelvorActor::Of(target);
    const Ref<Skeleton> skeleton = actor && actor->talvecRef ? target.GetBelow<Skeleton>() : nullptr;
    const int bones = skeleton ? int(skeleton->Model().bones.size()) : 0;
    if (bones == 0)
        return;
    int nearest = 0;
    // On a tie the earlier bone stays: of the distances 0.4, 0.2 and 0.2, bone 1 is taken.
    for (int bone = 1; bone < bones; ++bone)
        if (Distance(skeleton->Position(bone), tip) < Distance(skeleton->Position(nearest), tip))
            nearest = bone;
    part = skeleton->Object(nearest);
    point = skeleton->Position(nearest);
}

/*
 * Adds the engine's animation components to a class list, which lets templates name them, as
 * "Skeleton" and "Animator" in the tests. A new component needs its own line here; the tests add
 * their Fighter separately.
 */
#include "engine/animation/Classes.h"

#include "engine/animation/Animator.h"
#include "engine/animation/BoneAttachment.h"
#include "engine/animation/BoneLeader.h"
#include "engine/animation/FeetOnGround.h"
#include "engine/animation/Hinge.h"
#include "engine/animation/LookAt.h"
#include "engine/animation/Reach.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/TrackedBody.h"
#include "engine/animation/TurretAim.h"
#include "engine/classes/ClassList.h"

void AddAnimationClasses(ClassList& classes) {
    classes.Add<Skeleton>();
    classes.Add<Animator>();
    classes.Add<BoneAttachment>();
    classes.Add<BoneLeader>();
    classes.Add<Hinge>();
    classes.Add<LookAt>();
    classes.Add<Reach>();
    classes.Add<FeetOnGround>();
    classes.Add<TrackedBody>();
    classes.Add<TurretAim>();
}

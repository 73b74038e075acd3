/*
 * Enters the concrete components of this folder in the list it is given, from colliders and joints
 * to the mover. `Collider` itself is missing because it is abstract: its `MakeShape` has no body.
 */
#include "engine/physics/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/physics/BallJoint.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CapsuleMover.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/physics/SpringJoint.h"

void AddPhysicsClasses(ClassList& classes) {
    classes.Add<BoxCollider>();
    classes.Add<SphereCollider>();
    classes.Add<CapsuleCollider>();
    classes.Add<MeshCollider>();
    classes.Add<RigidBody>();
    classes.Add<SpringJoint>();
    classes.Add<FixedJoint>();
    classes.Add<HingeJoint>();
    classes.Add<BallJoint>();
    classes.Add<CapsuleMover>();
}

#pragma once

#include "engine/maths/Quaternion.h"

class Collider;
struct btBroadphaseProxy;
class btCollisionObject;
class btQuaternion;
class btTransform;
class btVector3;

// Bullet's numbers mean the same as ours: its formulas hold in a left-handed space too.

btVector3 ToBullet(Vector3 vector);
btQuaternion ToBullet(Quaternion rotation);
btTransform ToBullet(Vector3 position, Quaternion rotation);
Vector3 FromBullet(const btVector3& vector);
Quaternion FromBullet(const btQuaternion& rotation);

/// To whom something in Bullet's world belongs.
Collider& ColliderOf(const btCollisionObject& object);
Collider& ColliderOf(const btBroadphaseProxy& proxy);

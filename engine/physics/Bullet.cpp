/*
 * Converts vectors, rotations and places between the engine's types and Bullet's, and finds the
 * collider behind a Bullet object.
 */
#include "engine/physics/Bullet.h"

#include <btBulletDynamicsCommon.h>

btVector3 ToBullet(Vector3 vector) {
    return {vector.x, vector.y, vector.z};
}

btQuaternion ToBullet(Quaternion rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

btTransform ToBullet(Vector3 position, Quaternion rotation) {
    return btTransform(ToBullet(rotation), ToBullet(position));
}

Vector3 FromBullet(const btVector3& vector) {
    return {vector.x(), vector.y(), vector.z()};
}

Quaternion FromBullet(const btQuaternion& rotation) {
    return {rotation.x(), rotation.y(), rotation.z(), rotation.w()};
}

Collider& ColliderOf(const btCollisionObject& object) {
    // The user pointer carries no type, so it must have been set from a Collider pointer, not from
    // one to a derived class.
    return *static_cast<Collider*>(object.getUserPointer());
}

Collider& ColliderOf(const btBroadphaseProxy& proxy) {
    return ColliderOf(*static_cast<const btCollisionObject*>(proxy.m_clientObject));
}

#pragma once

#include <cstdint>
#include <vector>

#include "engine/maths/Matrix.h"

class Component;
class SceneObject;
class TransformWatch;

/// Where an object stands, how it is turned and how large it is: below its parent ("local") and in the world.
class Transform {
public:
    explicit Transform(SceneObject& object) : object(object) {}
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    SceneObject& object;

    Vector3 Position() const { return World().origin; }
    Quaternion Rotation() const;
    /// All scales from here up, multiplied; exact while no turned object lies below an uneven scale.
    Vector3 WorldScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetPlace(Vector3 position, Quaternion rotation);

    Vector3 LocalPosition() const { return position; }
    Quaternion LocalRotation() const { return rotation; }
    Vector3 LocalScale() const { return scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalPlace(Vector3 position, Quaternion rotation, Vector3 scale);

    Vector3 Right() const { return Rotation().Right(); }
    Vector3 Up() const { return Rotation().Up(); }
    Vector3 Forward() const { return Rotation().Forward(); }

    /// Points feel position, rotation and scale; directions only the rotation; vectors rotation and scale.
    Vector3 PointToWorld(Vector3 local) const { return World().Point(local); }
    Vector3 PointToLocal(Vector3 world) const { return World().Inverse().Point(world); }
    Vector3 DirectionToWorld(Vector3 local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(Vector3 world) const { return Rotation().Inverse() * world; }
    Vector3 VectorToWorld(Vector3 local) const { return World().Vector(local); }
    Vector3 VectorToLocal(Vector3 world) const { return World().Inverse().Vector(world); }

    /// Turns +z toward a point.
    void LookAt(Vector3 point, Vector3 up = Vector3::Up);
    /// Turns about its own axes, the angles added in the order of `Quaternion::Euler`.
    void Turn(Vector3 degrees);
    /// Turns about an axis of the world through its own place.
    void TurnInWorld(float degrees, Vector3 axis);
    /// Swings around an axis that goes through a point.
    void TurnAround(Vector3 point, Vector3 axis, float degrees);

    const Matrix& World() const;
    /// Another number whenever the place in the world may have changed since it was last asked.
    std::uint32_t Version() const;

private:
    friend class Scene;
    friend class SceneObject;
    friend class TransformWatch;

    const Transform* Parent() const;
    void Changed();
    void Update() const;

    Vector3 position;
    Quaternion rotation;
    Vector3 scale = Vector3::One;

    // Computed when asked for. While a transform is outdated, all below it are too.
    mutable bool outdated = true;
    mutable std::uint32_t version = 0;
    mutable Quaternion worldRotation;
    mutable Matrix world;
    TransformWatch* watches = nullptr;
};

/// Lands on a list when the transform of its component may have moved. Whoever follows many of them then
/// looks only at these.
class TransformWatch {
public:
    TransformWatch(Component& follower, std::vector<TransformWatch*>& moved);
    ~TransformWatch();
    TransformWatch(const TransformWatch&) = delete;

    Component& follower;

    /// To be called when it was taken off the list; the next move puts it there again.
    void Reset();

private:
    friend class Transform;

    std::vector<TransformWatch*>& moved;
    TransformWatch* next;
    bool isListed = false;
};

#pragma once

#include "engine/physics/Collider.h"

/// An upright pillar with round ends. Turn a child object for one that lies.
class CapsuleCollider : public Collider {
public:
    static void Describe(ClassOf<CapsuleCollider>& it);

    float Radius() const { return radius; }
    void SetRadius(float metres);
    /// From end to end; never less than a ball of that radius.
    float Height() const { return height; }
    void SetHeight(float metres);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale) override;

    float radius = 0.5f;
    float height = 2;
};

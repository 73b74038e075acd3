#pragma once

#include "engine/physics/Collider.h"

/// Always round: of an uneven scale the largest part counts.
class SphereCollider : public Collider {
public:
    static void Describe(ClassOf<SphereCollider>& it);

    float Radius() const { return radius; }
    void SetRadius(float metres);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale) override;

    float radius = 0.5f;
};
